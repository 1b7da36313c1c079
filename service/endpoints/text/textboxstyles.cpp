#include "service/endpoints/text/textboxstyles.h"

#include "service/http/answers.h"
#include "service/reading/texts/quicktext.h"
#include "service/secrets/block.h"

#include <QFile>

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

// The group of a kind; "_icon" stands behind that of a list whose points can have marks.
QString groupFor(const QString& kind)
{
    static const QStringList titles{"CoverTitle", "BottomTitle", "TextTitle", "OtherTitle", "SmallTextTitle"};
    static const QStringList lists{"MultPara", "MultOutline", "MultPara_icon", "MultOutline_icon"};
    return titles.contains(kind) ? "title" : lists.contains(kind) ? "list" : kind == "OtherText" ? "text" : "";
}

HttpReply stylesFor(const HttpRequest& request, const Designs& designs, const QJsonArray& catalogue)
{
    constexpr int firstWithMarks = 8; // of the types: icons and numbers beside the points
    const QString kind = request.json()["textboxType"].toString();
    const QString group = groupFor(kind);
    if (group.isEmpty())
        return resultFailure("textboxType: unknown");
    QJsonArray styles;
    for (const QJsonValue style : catalogue) {
        const Design* design = style["for"] == group ? designs.byFile(style["file"].toString()) : nullptr;
        if (design && (style["type"].toInt() < firstWithMarks || kind.endsWith("_icon")))
            styles.append(QJsonObject{{"id", design->id},
                                      {"name", style["names"]["en"]},
                                      {"names", style["names"]},
                                      {"type", style["type"]},
                                      {"thumbUrl", Designs::address(request, design->thumbnail)}});
    }
    return resultReply(styles);
}

} // namespace

void addTextboxStyleRoutes(Routes& routes, const Keys& keys, const Designs& designs)
{
    QFile file(designs.folder() + "/text-styles.json");
    file.open(QIODevice::ReadOnly);
    const QJsonArray catalogue = QJsonDocument::fromJson(file.readAll()).array();
    routes.on("POST", "/beautify/textbox/v1/styles",
              [&designs, catalogue](const HttpRequest& request) { return stylesFor(request, designs, catalogue); });
    routes.on("POST", "/proxy/biz/api/recognition/quick_text",
              [keys](const HttpRequest& request) { return recogniseText(request, keys); });
}
