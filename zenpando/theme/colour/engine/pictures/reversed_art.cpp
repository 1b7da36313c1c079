#include "zenpando/theme/colour/engine/pictures/reversed_art.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/pictures/drawing_sample.h"
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include <QColor>

#include <algorithm>
#include <vector>

using BEAUTIFYDOCUMENT::weakestChannel;

namespace theme_color
{

namespace
{

// A person has several, and would be a negative.
bool isInOneHue(std::vector<QRgb> pixels)
{
    constexpr int leastChroma = 24, reach = 30; // degrees
    constexpr double mostly = 0.97;
    std::erase_if(pixels, [](QRgb pixel) { return BEAUTIFYDOCUMENT::chromaOf(pixel) < leastChroma; });
    if (pixels.empty())
        return true;
    const auto middle = pixels.begin() + long(pixels.size() / 2);
    std::ranges::nth_element(pixels, middle, {}, [](QRgb pixel) { return QColor(pixel).hslHue(); });
    const auto near = std::ranges::count_if(
        pixels, [hue = *middle](QRgb pixel) { return BEAUTIFYDOCUMENT::hueDistance(pixel, hue) <= reach; });
    return double(near) >= mostly * double(pixels.size());
}

bool isPlainArt(const QImage& art)
{
    constexpr int side = 320; // pixels
    const std::vector<QRgb> pixels = opaquePixels(
        art.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation).convertToFormat(QImage::Format_ARGB32));
    return isInOneHue(pixels) && hasFewColors(pixels);
}

} // namespace

QImage reversedArt(const QImage& picture, QRgb ground)
{
    if (picture.isNull() || !isPlainArt(picture))
        return {};
    QImage art = picture.convertToFormat(QImage::Format_ARGB32);
    constexpr int full = 255;
    const auto onGround = [](int channel, int below) { return below + (full - below) * channel / full; };
    auto* pixels = reinterpret_cast<QRgb*>(art.bits());
    std::transform(pixels, pixels + size_t(art.width()) * size_t(art.height()), pixels, [&](QRgb pixel) {
        const int change = full - weakestChannel(pixel) - strongestChannel(pixel);
        return qRgba(onGround(qRed(pixel) + change, qRed(ground)), onGround(qGreen(pixel) + change, qGreen(ground)),
                     onGround(qBlue(pixel) + change, qBlue(ground)), qAlpha(pixel));
    });
    return art;
}

} // namespace theme_color
