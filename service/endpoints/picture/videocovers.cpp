#include "service/endpoints/picture/videocovers.h"

#include "service/http/answers.h"
#include "service/package/theme.h"

#include <QImage>
#include <QRectF>

#include <algorithm>
#include <array>

namespace
{

constexpr int longestPoster = 256 * 1024; // letters
constexpr QSize seenPixels(32, 18);
constexpr double leastOpacity = 0.2;
constexpr double mostOpacity = 0.9;
constexpr double opacityStep = 0.05;

enum class Tint { None, Black, Main };

struct Style {
    const char* id;
    const char* caption; // a place in the video, or a side of the button after '@'; empty for none
    int size;            // points
    const char* button;
    const char* buttonPlace;
    Tint tint;
    QRectF captionArea; // as shares of the poster
};

const Style styles[] = {
    {"below", "@b", 18, "ring", "c", Tint::Black, {0.2, 0.55, 0.6, 0.25}},
    {"headline", "lb", 20, "light", "rb", Tint::Main, {0, 0.75, 0.8, 0.25}},
    {"plain", "", 0, "disc", "c", Tint::Black, {}},
    {"middle", "c", 28, "pill", "cb", Tint::Main, {0.1, 0.3, 0.8, 0.4}},
    {"beside", "@r", 18, "tile", "lb", Tint::Black, {0.1, 0.7, 0.8, 0.3}},
    {"clear", "cb", 18, "light", "c", Tint::None, {}},
    {"corner", "lt", 26, "bare", "c", Tint::Main, {0, 0, 0.9, 0.3}},
    {"top", "ct", 20, "disc", "c", Tint::Black, {0.1, 0, 0.8, 0.25}},
};

// A bright ground stands for a poster that can't be seen: what can be read there can be read anywhere.
QImage posterIn(const QString& address)
{
    const QString data = address.size() > longestPoster ? QString() : address.section(',', 1);
    const QImage image = QImage::fromData(QByteArray::fromBase64(data.toLatin1()));
    if (!image.isNull())
        return image.convertToFormat(QImage::Format_RGB32)
            .scaled(seenPixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QImage bright(seenPixels, QImage::Format_RGB32);
    bright.fill(Qt::white);
    return bright;
}

// The hue that colours most of the picture, dark enough for a ground. Grey pictures have none: black.
QColor darkMainColor(const QImage& poster)
{
    constexpr int hues = 12;
    std::array<double, hues> weights{};
    std::array<double, hues> sums{};
    for (int y = 0; y < poster.height(); ++y)
        for (int x = 0; x < poster.width(); ++x) {
            const QColor color = poster.pixelColor(x, y);
            if (color.hsvHue() < 0)
                continue;
            const double strength = chroma(color);
            const size_t part = size_t(color.hsvHue() * hues / 360);
            weights[part] += strength;
            sums[part] += strength * color.hsvHue();
        }
    const auto strongest = std::ranges::max_element(weights);
    constexpr double faint = 0.05; // for each dot
    if (*strongest < faint * poster.width() * poster.height())
        return Qt::black;
    return QColor::fromHsv(int(sums[size_t(strongest - weights.begin())] / *strongest), 170, 70);
}

// The least that lets white letters be read in the area.
double opacityFor(const QImage& poster, const QRectF& area, const QColor& tint)
{
    const QRect dots = QRectF(area.x() * poster.width(), area.y() * poster.height(), area.width() * poster.width(),
                              area.height() * poster.height())
                           .toAlignedRect() &
                       poster.rect();
    double opacity = leastOpacity;
    for (int y = dots.top(); y <= dots.bottom(); ++y)
        for (int x = dots.left(); x <= dots.right(); ++x)
            while (opacity < mostOpacity) {
                QColor veil = tint;
                veil.setAlphaF(opacity);
                if (contrast(Qt::white, over(veil, poster.pixelColor(x, y))) >= readableContrast)
                    break;
                opacity += opacityStep;
            }
    return opacity;
}

QJsonObject recordOf(const Style& style, const QImage& poster, const QColor& mainColor)
{
    QJsonObject record{
        {"id", style.id},
        {"btn",
         QJsonObject{{"btn_pos", style.buttonPlace},
                     {"url", QStringLiteral("/pomra-beautifypando/v1/videocover/buttons/%1.png").arg(style.button)}}}};
    if (const QString caption = style.caption; !caption.isEmpty()) {
        QJsonObject font{{"size", QString::number(style.size)}};
        if (caption.startsWith('@')) {
            font["rel_btn_pos"] = caption.mid(1);
            font["rel_btn_dist"] = "12";
        } else {
            font["rel_video_pos"] = caption;
        }
        record["font"] = font;
    }
    if (style.tint != Tint::None) {
        const QColor tint = style.tint == Tint::Main ? mainColor : QColor(Qt::black);
        record["filter"] =
            QJsonObject{{"color", tint.name().mid(1)},
                        {"transparency", QString::number(opacityFor(poster, style.captionArea, tint), 'g', 2)}};
    }
    return record;
}

} // namespace

void addVideoCoverRoute(Routes& routes)
{
    routes.on("POST", "/beautify/scene/v1/covers", [](const HttpRequest& request) {
        const QImage poster = posterIn(request.json()["picture"].toString());
        const QColor mainColor = darkMainColor(poster);
        QJsonArray list;
        for (const Style& style : styles)
            list.append(recordOf(style, poster, mainColor));
        return resultReply(list);
    });
}
