#include "zenpando/online/pictures/kimagecreativecutout.h"

#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>
#include <QNetworkRequest>

namespace aicutoutapi
{

namespace
{
constexpr int Success = 200;

const QString path = QStringLiteral("/Interface/cv/salient-object-detection/dist");
const QByteArray contentType = "application/json";

ImageHttpResult readAnswer(int error, const QByteArray& body)
{
    ImageHttpResult result;
    if (error != QNetworkReply::NoError) {
        result.code = error;
        return result;
    }
    const QJsonDocument answer = QJsonDocument::fromJson(body);
    result.code = answer[QLatin1String("code")].toInt(result.code);
    const QJsonValue data = answer[QLatin1String("data")];
    if (result.code != Success || !data.isObject())
        return result;
    result.effectDirectory = data[QLatin1String("eff_dir")].toString();
    const QJsonArray size = data[QLatin1String("output_shape")].toArray();
    if (!size.isEmpty()) {
        result.outputSize = {size.at(0).toInt(), size.at(1).toInt()};
        result.time = int(currentSecsSinceEpoch());
    }
    return result;
}
} // namespace

KImageCreativeCutout::KImageCreativeCutout()
{
    connect(&m_request, &LatestRequest::finished, this,
            [this](int error, const QByteArray& body) { emit callback(readAnswer(error, body)); });
}

void KImageCreativeCutout::cutout(const QString& pictureUrl, int timeoutMs)
{
    const QByteArray body =
        QJsonDocument(QJsonObject{{"image", pictureUrl}, {"ftype", 1}, {"storageImage", 0}, {"outpusize", true}})
            .toJson();
    const QByteArray digest = md5Hex(body);
    const QByteArray date = httpDateNow().toLatin1();
    const QByteArray key = secretNamed("cutout.secret");
    const QByteArray text = QByteArrayList{"POST", digest, contentType, date, path.toLatin1()}.join('\n');

    QNetworkRequest request;
    if (!key.isEmpty())
        request.setUrl(getDomainUrlWithPath(QStringLiteral("aiquarx"), path));
    request.setRawHeader("Content-Type", contentType);
    request.setRawHeader("Content-MD5", digest);
    request.setRawHeader("Date", date);
    request.setRawHeader("Authorization", secretNamed("cutout.scheme") + ':' + secretNamed("cutout.id") + ':' +
                                              hmacSha1(key, text).toBase64());
    m_request.post(request, body, timeoutMs);
}

} // namespace aicutoutapi
