/*
 * Finds the pale colours that fill separate areas of a drawing, and gives them back only if at
 * least three clearly different hues are among them. The drawing is shrunk if it is large and
 * split into areas of like neighbours, of which the too small, too dark and too grey ones are
 * dropped. The rest are summed by colour, so that gaps in one area count against all others of its
 * colour.
 */
#include "zenpando/theme/colour/engine/pictures/pale_signs.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace theme_color
{

namespace
{

bool isPaleColor(QRgb color)
{
    constexpr int weakest = 110, leastChroma = 24; // of 255
    return std::min({qRed(color), qGreen(color), qBlue(color)}) >= weakest &&
           BEAUTIFYDOCUMENT::chromaOf(color) >= leastChroma;
}

struct Area {
    QRgb color = 0;
    int size = 0;
    int spanned = 0; // from the first to the last pixel of each of its rows
};

std::vector<Area> paleAreasOf(const QImage& image)
{
    // In a picture of 480 by 360 pixels, an area needs at least 346 of them.
    constexpr double smallest = 0.002; // of the picture
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const BEAUTIFYDOCUMENT::PixelAreas found = BEAUTIFYDOCUMENT::areasOf(
        image.size(), [&](int one, int other) { return differenceBetween(pixels[one], pixels[other]) <= noise; });
    std::vector<Area> areas(found.sizes.size());
    std::vector<int> firsts(areas.size()), rows(areas.size(), -1);
    const int width = image.width();
    for (int at = 0; at < int(found.numbers.size()); ++at) {
        const auto number = size_t(found.numbers[size_t(at)]);
        Area& area = areas[number];
        // Pixels come row by row, so each further one adds its distance from the one before:
        // columns 3, 4 and 7 of a row add 1 + 1 + 3 = 5, while size grows by 3. Rows start at -1,
        // so that row 0 is new as well.
        if (rows[number] != at / width) {
            rows[number] = at / width;
            firsts[number] = at;
            ++area.spanned;
        } else {
            area.spanned += at - firsts[number];
            firsts[number] = at;
        }
        area.color = pixels[at];
        ++area.size;
    }
    std::erase_if(areas, [&](const Area& area) {
        return area.size < smallest * double(found.numbers.size()) || !isPaleColor(area.color);
    });
    return areas;
}

} // namespace

std::vector<QRgb> paleSignsIn(const QImage& drawing)
{
    constexpr int longest = 480, otherHue = 25;
    constexpr size_t fewest = 3;
    constexpr double bare = 0.997; // of what is spanned
    const QImage small = std::max(drawing.width(), drawing.height()) > longest
                             ? drawing.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                             : drawing;
    std::vector<Area> colors; // all areas in each
    for (const Area& area : paleAreasOf(small.convertToFormat(QImage::Format_RGB32))) {
        const auto same = std::ranges::find_if(
            colors, [&](const Area& one) { return differenceBetween(one.color, area.color) <= noise; });
        if (same == colors.end()) {
            colors.push_back(area);
            continue;
        }
        same->size += area.size;
        same->spanned += area.spanned;
    }
    std::vector<QRgb> signs, hues;
    // Letters or lines inside an area leave gaps in its rows: of 5000 spanned pixels, only about
    // 15 may be missing.
    for (const Area& color : colors)
        if (color.size >= bare * color.spanned) {
            // Further shades of a hue that is already held are signs too, but don't count towards
            // the three.
            signs.push_back(color.color);
            if (std::ranges::none_of(
                    hues, [&](QRgb one) { return BEAUTIFYDOCUMENT::hueDistance(one, color.color) < otherHue; }))
                hues.push_back(color.color);
        }
    return hues.size() >= fewest ? signs : std::vector<QRgb>();
}

} // namespace theme_color
