/*
 * Compares a picture on its former ground with the picture on its present one, and tells whether
 * some part of it has sunk in. Both are turned into luminances per pixel, and neighbours that once
 * stood apart are looked at again. One square with enough lost edges decides for the whole
 * picture.
 */
#include "zenpando/theme/colour/engine/seen_parts.h"

#include "host/drawing/contrast.h"

#include <algorithm>

namespace theme_color
{

namespace
{

// Of each pixel, as it is seen on the ground.
std::vector<float> luminancesOf(const PictureOnGround& seen)
{
    const QImage image = seen.picture.convertToFormat(QImage::Format_ARGB32);
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    std::vector<float> luminances(size_t(image.width()) * size_t(image.height()));
    // A clear pixel shows the bare ground, so the first value is right before the loop. Runs of
    // one colour are worked out once.
    QRgb last = 0;
    float ofLast = drawing::relativeLuminance(drawing::blended(last, seen.ground));
    for (size_t i = 0; i < luminances.size(); ++i) {
        if (pixels[i] != last) {
            last = pixels[i];
            ofLast = drawing::relativeLuminance(drawing::blended(last, seen.ground));
        }
        luminances[i] = ofLast;
    }
    return luminances;
}

float contrastOf(float one, float other)
{
    constexpr float flare = 0.05f; // as in drawing::contrast
    const auto [dark, light] = std::minmax(one, other);
    // Black and white give 1.05 / 0.05 = 21, and two equal luminances give 1.
    return (light + flare) / (dark + flare);
}

} // namespace

bool losesParts(const PictureOnGround& before, const PictureOnGround& now)
{
    constexpr int side = 24, step = 3; // of a part; across soft edges
    constexpr int fewest = 20;         // pixels at edges; fewer are specks
    constexpr float hardlySeen = 2.5f;
    constexpr double most = 0.6;
    const std::vector<float> former = luminancesOf(before), present = luminancesOf(now);
    // The size of the former picture serves for both, so the present one must have as many pixels
    // in each row.
    const int width = before.picture.width(), height = before.picture.height();
    for (int top = 0; top < height; top += side)
        for (int left = 0; left < width; left += side) {
            int edges = 0, lost = 0;
            const auto compare = [&](size_t one, size_t other) {
                if (contrastOf(former[one], former[other]) < drawing::visibleContrast)
                    return;
                ++edges;
                lost += contrastOf(present[one], present[other]) < hardlySeen;
            };
            for (int y = top; y < std::min(top + side, height); ++y)
                for (int x = left; x < std::min(left + side, width); ++x) {
                    const auto at = size_t(y) * size_t(width) + size_t(x);
                    // A neighbour may lie in the next square; just the border of the picture stops
                    // the comparison.
                    if (x + step < width)
                        compare(at, at + step);
                    if (y + step < height)
                        compare(at, at + size_t(step) * size_t(width));
                }
            // With 20 edges, 12 lost ones are still borne and 13 are too many.
            if (edges >= fewest && lost > most * edges)
                return true;
        }
    return false;
}

} // namespace theme_color
