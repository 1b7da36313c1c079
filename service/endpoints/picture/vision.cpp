#include "service/endpoints/picture/vision.h"

#include "service/http/answers.h"
#include "service/reading/sight.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QJsonArray>
#include <QMessageAuthenticationCode>
#include <QPainter>
#include <QUrl>

namespace
{

HttpReply classify(const HttpRequest& request, const Keys& keys)
{
    QJsonArray items;
    for (const QJsonValue entry : request.json()["imgs"].toArray()) {
        const QByteArray secret = QByteArray::fromBase64(entry["data"].toString().toLatin1());
        const auto text = decryptAesCbc(keys.text("picture.key"), keys.text("picture.iv"), secret);
        if (!text)
            return jsonReply({{"status", 403}, {"msg", "imgs: can't be decrypted"}});
        const QImage picture = QImage::fromData(QByteArray::fromBase64(*text));
        if (picture.isNull()) {
            items.append(QJsonObject{{"cr", QJsonObject{{"status", "fail"}, {"msg", "no picture"}}},
                                     {"sd", QJsonObject{{"code", 400}, {"msg", "no picture"}}}});
            continue;
        }
        const Sight sight = lookAt(picture);
        QJsonObject object{{"code", 404}, {"msg", "nothing stands out"}, {"time", 0}};
        if (!sight.object.isNull())
            object = {{"code", 200},
                      {"msg", ""},
                      {"time", 0},
                      {"coordinate",
                       QJsonArray{sight.object.x(), sight.object.y(), sight.object.width(), sight.object.height()}}};
        items.append(
            QJsonObject{{"cr", QJsonObject{{"status", "ok"}, {"res", sight.kind}, {"msg", ""}}}, {"sd", object}});
    }
    return jsonReply({{"status", 0}, {"time", 0}, {"data", items}});
}

bool isPermitted(const HttpRequest& request, const Keys& keys)
{
    const QByteArray digest = QCryptographicHash::hash(request.body, QCryptographicHash::Md5).toHex();
    const QByteArray text =
        QByteArrayList{"POST", digest, request.header("content-type"), request.header("date"), request.path.toUtf8()}
            .join('\n');
    const QByteArray signature =
        QMessageAuthenticationCode::hash(text, keys.text("cutout.secret"), QCryptographicHash::Sha1).toBase64();
    return request.header("content-md5") == digest &&
           request.header("authorization") ==
               keys.text("cutout.scheme") + ':' + keys.text("cutout.id") + ':' + signature;
}

HttpReply cutOut(const HttpRequest& request, const Keys& keys, Uploads& uploads)
{
    const auto fail = [](int code, const QString& message) { return jsonReply({{"code", code}, {"msg", message}}); };
    if (!isPermitted(request, keys))
        return fail(403, "Authorization: wrong signature");
    const auto data = uploads.object(QUrl(request.json()["image"].toString()).path().mid(1));
    QImage picture = data ? QImage::fromData(*data) : QImage();
    if (picture.isNull())
        return fail(404, "image: no such picture, or it has expired");
    const Sight sight = lookAt(picture);
    if (sight.object.isNull())
        return fail(422, "nothing stands out from the background");

    picture = picture.convertToFormat(QImage::Format_ARGB32);
    const QImage own = picture.convertToFormat(QImage::Format_Alpha8);
    picture.setAlphaChannel(sight.mask);
    QPainter painter(&picture);
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn); // what was transparent stays so
    painter.drawImage(0, 0, own);
    painter.end();
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    picture.copy(sight.object).save(&png, "PNG");

    const QByteArray digest = QCryptographicHash::hash(*data, QCryptographicHash::Sha256).toHex();
    const QString folder = "objects/" + QString::fromLatin1(digest) + "/cutout";
    if (!uploads.store(folder + "/object.png", png.data()))
        return fail(500, "the result can't be kept");
    return jsonReply(
        {{"code", 200},
         {"data", QJsonObject{{"eff_dir", Uploads::address(request, folder)},
                              {"output_shape", QJsonArray{sight.object.width(), sight.object.height()}}}}});
}

} // namespace

void addVisionRoutes(Routes& routes, const Keys& keys, Uploads& uploads)
{
    routes.on("POST", "/proxy/ai-quibo/cr_sd/v2", [keys](auto& request) { return classify(request, keys); });
    routes.on("POST", "/Interface/cv/salient-object-detection/dist",
              [keys, &uploads](auto& request) { return cutOut(request, keys, uploads); });
}
