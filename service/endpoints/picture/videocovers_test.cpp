#include "service/endpoints/picture/videocovers.h"

#include "service/package/theme.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QImage>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{

QJsonArray coversFor(const QColor& poster)
{
    QImage image(132, 74, QImage::Format_RGB32);
    image.fill(poster);
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    image.save(&png, "png");
    HttpRequest request;
    request.method = "POST";
    request.path = "/beautify/scene/v1/covers";
    request.body =
        QJsonDocument(QJsonObject{{"picture", "data:image/png;base64," + QString::fromLatin1(png.data().toBase64())}})
            .toJson();
    Routes routes;
    addVideoCoverRoute(routes);
    return QJsonDocument::fromJson(routes.answer(request).body)["data"].toArray();
}

} // namespace

TEST(VideoCovers, captionsCanBeReadOnAnyPoster)
{
    for (const QColor& poster : {QColor(Qt::white), QColor(Qt::black), QColor(230, 80, 60), QColor(250, 240, 120)}) {
        const QJsonArray covers = coversFor(poster);
        ASSERT_EQ(covers.size(), 8);
        int withoutCaption = 0, withoutTint = 0;
        for (const QJsonValue cover : covers) {
            withoutCaption += cover["font"].isUndefined();
            withoutTint += cover["filter"].isUndefined();
            if (cover["font"].isUndefined() || cover["filter"].isUndefined())
                continue;
            QColor tint('#' + cover["filter"]["color"].toString());
            const double opacity = cover["filter"]["transparency"].toString().toDouble();
            EXPECT_GE(opacity, 0.2);
            tint.setAlphaF(opacity);
            EXPECT_GE(contrast(Qt::white, over(tint, poster)), 4.45) << poster.name().toStdString();
        }
        EXPECT_EQ(withoutCaption, 1);
        EXPECT_EQ(withoutTint, 1);
    }
    EXPECT_EQ(coversFor(Qt::black).first().toObject()["filter"].toObject()["transparency"], "0.2");
}
