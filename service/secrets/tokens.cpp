#include "service/secrets/tokens.h"

#include "service/http/answers.h"
#include "service/secrets/keys.h"

#include <QDateTime>

namespace
{

HttpReply reply(const HttpRequest& request, int code, const QString& message, const QJsonObject& data)
{
    return jsonReply({{"code", code},
                      {"result", code == 0 ? "ok" : "fail"},
                      {"msg", message},
                      {"time-stamp", QDateTime::currentMSecsSinceEpoch()},
                      {"quarx-pomra-request-id", QString::fromLatin1(request.header("quarx-pomra-request-id"))},
                      {"data", data}});
}

} // namespace

bool hasRightToken(const HttpRequest& request, const Keys& keys)
{
    const QJsonObject body = request.json();
    const QByteArray token = QByteArray::fromBase64(request.header("token"));
    const std::optional<QByteArray> text = request.header("caller") == "pc_windows"
                                               ? decryptAesEcb(keys.text("ecb"), token)
                                               : decryptRsa(keys.pair("rsa.token").privateKey, token);
    return text && !body.isEmpty() && QJsonDocument::fromJson(*text).object() == body;
}

HttpReply tokenReply(const HttpRequest& request, const QJsonObject& data)
{
    return reply(request, 0, "", data);
}

HttpReply tokenFailure(const HttpRequest& request, int code, const QString& message)
{
    return reply(request, code, message, {});
}
