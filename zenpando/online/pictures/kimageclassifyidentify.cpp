#include "zenpando/online/pictures/kimageclassifyidentify.h"

#include "host/runtime/codecs.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/online/pictures/picture_sizes.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>
#include <QNetworkRequest>
#include <QPainter>

#include <algorithm>

namespace aiapi
{

namespace
{
constexpr int LongestSide = 416; // pixels
constexpr int UnreadableAnswer = -1;

QString encrypted(const QImage& picture)
{
    // JPEG knows no transparency: black marks on nothing would become all black.
    QImage onWhite(picture.size(), QImage::Format_RGB32);
    onWhite.fill(Qt::white);
    QPainter(&onWhite).drawImage(0, 0, picture);

    QString text;
    const QByteArray data = BEAUTIFYDOCUMENT::saveImageToBuffer(onWhite, "JPG").toBase64();
    return KAesCodec::aesEncryptCBCMode(secretNamed("picture.key"), secretNamed("picture.iv"), data, text) ? text
                                                                                                           : QString();
}

std::array<double, 4> readCoordinate(const QJsonValue& value)
{
    const QJsonArray list = value.toArray();
    std::array<double, 4> coordinate{};
    if (list.size() == int(coordinate.size()) &&
        std::all_of(list.begin(), list.end(), [](const QJsonValue& number) { return number.isDouble(); }))
        std::transform(list.begin(), list.end(), coordinate.begin(),
                       [](const QJsonValue& number) { return number.toDouble(); });
    return coordinate;
}

ClassifyItem readItem(const QJsonValue& value)
{
    const QJsonValue kind = value[QLatin1String("cr")];
    const QJsonValue object = value[QLatin1String("sd")];
    ClassifyItem item;
    item.classified = kind[QLatin1String("status")] == QLatin1String("ok");
    item.label = kind[QLatin1String("res")].toString();
    item.classMessage = kind[QLatin1String("msg")].toString();
    item.detectionCode = int(object[QLatin1String("code")].toDouble());
    item.detectionMessage = object[QLatin1String("msg")].toString();
    item.detectionTime = object[QLatin1String("time")].toDouble();
    item.coordinate = readCoordinate(object[QLatin1String("coordinate")]);
    return item;
}

ApiResult readAnswer(int error, const QByteArray& body)
{
    ApiResult result;
    result.status = error;
    if (error != QNetworkReply::NoError)
        return result;

    QJsonParseError problem;
    const QJsonDocument document = QJsonDocument::fromJson(body, &problem);
    if (!document.isObject()) {
        result.status = UnreadableAnswer;
        result.message = problem.error == QJsonParseError::NoError ? QStringLiteral("response data is not object")
                                                                   : problem.errorString();
        KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                                QStringLiteral("KImageClassifyIdentify onFinished reply is data error. error : ") +
                                    result.message);
        return result;
    }
    result.status = int(document[QLatin1String("status")].toDouble());
    result.time = document[QLatin1String("time")].toDouble();
    for (const QJsonValue item : document[QLatin1String("data")].toArray())
        result.items.append(readItem(item));
    return result;
}
} // namespace

KImageClassifyIdentify* KImageClassifyIdentify::instance()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module ? module->service<KImageClassifyIdentify>([] { return new KImageClassifyIdentify; }) : nullptr;
}

KImageClassifyIdentify::KImageClassifyIdentify()
{
    connect(&m_request, &LatestRequest::finished, this,
            [this](int error, const QByteArray& body) { emit callback(readAnswer(error, body)); });
}

void KImageClassifyIdentify::identify(int type, const QVector<QImage>& pictures, const QJsonArray& extras,
                                      const QString& recognizeId, int timeoutMs)
{
    emit requestBegins();
    bool hasKey = true;
    QJsonArray images;
    for (int i = 0; i < pictures.size(); ++i) {
        if (pictures[i].isNull())
            continue;
        const QString data = encrypted(scaledTo(pictures[i], LongestSide));
        hasKey = hasKey && !data.isEmpty();
        QJsonObject image{{"data", data}};
        const QJsonObject more = extras.at(i).toObject();
        for (auto member = more.begin(); member != more.end(); ++member)
            image.insert(member.key(), member.value());
        images.append(image);
    }

    QJsonObject body{{"type", type}, {"imgs", images}};
    if (!recognizeId.isEmpty())
        body.insert(QLatin1String("recognize_id"), recognizeId);
    QNetworkRequest request;
    if (hasKey)
        request.setUrl(
            getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QStringLiteral("/proxy/ai-quibo/cr_sd/v2")));
    request.setRawHeader("Content-Type", "application/json");
    m_request.post(request, QJsonDocument(body).toJson(), timeoutMs);
}

} // namespace aiapi
