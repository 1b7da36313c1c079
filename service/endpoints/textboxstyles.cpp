#include "service/endpoints/textboxstyles.h"

#include "service/http/answers.h"
#include "service/reading/quicktext.h"
#include "service/secrets/block.h"

namespace
{

HttpReply recogniseText(const HttpRequest& request, const Keys& keys)
{
    const std::optional<Block> block = openBlock(request.body, keys);
    if (!block)
        return recognitionFailure("the block can't be opened: wrong key or damaged");
    const QJsonObject reading = quickTextJson(QJsonDocument::fromJson(block->payload).object());
    return reading.isEmpty() ? recognitionFailure("text: none") : jsonReply(recognitionAnswer(reading));
}

} // namespace

void addTextboxStyleRoutes(Routes& routes, const Keys& keys, const Designs&)
{
    routes.on("POST", "/proxy/biz/api/recognition/quick_text",
              [keys](const HttpRequest& request) { return recogniseText(request, keys); });
}
