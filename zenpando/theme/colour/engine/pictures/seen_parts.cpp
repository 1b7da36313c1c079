#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/drawing/contrast.h"

#include <algorithm>

namespace theme_color
{

namespace
{

QImage smallCopyOf(const QImage& picture) // larger ones would have softer edges
{
    constexpr int side = 480;
    return (std::max(picture.width(), picture.height()) <= side
                ? picture
                : picture.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation))
        .convertToFormat(QImage::Format_ARGB32);
}

struct SeenPixels {
    std::vector<QRgb> colors; // as they are seen on the ground
    std::vector<float> luminances;
};

SeenPixels seenOn(const QImage& image, QRgb ground)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const size_t count = size_t(image.width()) * size_t(image.height());
    SeenPixels seen{std::vector<QRgb>(count), std::vector<float>(count)};
    QRgb last = 0, ofLast = drawing::blended(last, ground);
    float luminance = drawing::relativeLuminance(ofLast);
    for (size_t i = 0; i < count; ++i) {
        if (pixels[i] != last) {
            last = pixels[i];
            ofLast = drawing::blended(last, ground);
            luminance = drawing::relativeLuminance(ofLast);
        }
        seen.colors[i] = ofLast;
        seen.luminances[i] = luminance;
    }
    return seen;
}

float contrastOf(float one, float other)
{
    constexpr float flare = 0.05f; // as in drawing::contrast
    const auto [dark, light] = std::minmax(one, other);
    return (light + flare) / (dark + flare);
}

constexpr float hardlySeen = 2.5f;

// An axis below a bar is seen from its other side, and parts of a bar by their hues. Letters have neither.
bool staysApart(const SeenPixels& now, size_t one, size_t way)
{
    constexpr int alike = 12, clearly = 100; // between the channels
    constexpr size_t wide = 4;               // ways that an area goes on
    const size_t other = one + way;
    if (one < wide * way || other + wide * way >= now.colors.size())
        return false;
    const auto isEdge = [&](size_t from, size_t to) {
        return contrastOf(now.luminances[from], now.luminances[to]) >= hardlySeen;
    };
    const auto difference = [&](size_t from, size_t to) {
        return BEAUTIFYDOCUMENT::differenceBetween(now.colors[from], now.colors[to]);
    };
    const bool isOneWide = difference(one - wide * way, one) <= alike;
    const bool isOtherWide = difference(other, other + wide * way) <= alike;
    return (isOneWide && isEdge(other, other + way)) || (isOtherWide && isEdge(one - way, one)) ||
           (isOneWide && isOtherWide && difference(one, other) > clearly);
}

} // namespace

bool losesParts(const PictureOnGround& before, const PictureOnGround& now, PartsOf kind)
{
    constexpr int side = 24, step = 3; // of a part; across soft edges
    constexpr int fewest = 20;         // pixels at edges; fewer are specks
    constexpr double most = 0.6;
    const QImage small = smallCopyOf(before.picture);
    const std::vector<float> former = seenOn(small, before.ground).luminances;
    const SeenPixels present = seenOn(smallCopyOf(now.picture), now.ground);
    const int width = small.width(), height = small.height();
    for (int top = 0; top < height; top += side)
        for (int left = 0; left < width; left += side) {
            int edges = 0, lost = 0;
            const auto compare = [&](size_t one, size_t way) {
                const size_t other = one + way;
                if (contrastOf(former[one], former[other]) < drawing::visibleContrast)
                    return;
                ++edges;
                lost += contrastOf(present.luminances[one], present.luminances[other]) < hardlySeen &&
                        !(kind == PartsOf::Drawing && staysApart(present, one, way));
            };
            for (int y = top; y < std::min(top + side, height); ++y)
                for (int x = left; x < std::min(left + side, width); ++x) {
                    const auto at = size_t(y) * size_t(width) + size_t(x);
                    if (x + step < width)
                        compare(at, step);
                    if (y + step < height)
                        compare(at, size_t(step) * size_t(width));
                }
            if (edges >= fewest && lost > most * edges)
                return true;
        }
    return false;
}

bool hasWhiteBoxes(const QImage& alone)
{
    constexpr int clear = 20, opaque = 235, nearlyWhite = 245; // of 255
    constexpr int step = 2;                                    // pixels, across soft edges
    constexpr double much = 0.5, large = 0.25;                 // of half its outline, of the picture: letters are less
    const auto isClear = [](QRgb pixel) { return qAlpha(pixel) <= clear; };
    const auto isWhite = [](QRgb pixel) {
        return qAlpha(pixel) >= opaque && std::min({qRed(pixel), qGreen(pixel), qBlue(pixel)}) >= nearlyWhite;
    };
    int edges = 0, area = 0;
    for (int y = 0; y + step < alone.height(); ++y)
        for (int x = 0; x + step < alone.width(); ++x) {
            const QRgb pixel = alone.pixel(x, y);
            area += isWhite(pixel);
            for (const QRgb other : {alone.pixel(x + step, y), alone.pixel(x, y + step)})
                edges += (isClear(pixel) && isWhite(other)) || (isWhite(pixel) && isClear(other));
        }
    return area > large * alone.width() * alone.height() && edges > much * step * (alone.width() + alone.height());
}

} // namespace theme_color
