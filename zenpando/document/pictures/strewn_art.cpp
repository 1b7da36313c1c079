/*
 * Judges from the pixels alone whether a picture is a grid of dots, a few long thin lines, or
 * things strewn about. Each test first splits the picture into connected areas of painted pixels
 * and then compares the sizes and frames of these. The grid test takes the top left pixel for the
 * ground, the strewn test full transparency, and the line test looks at alpha only. Nothing is
 * kept from one call to the next.
 */
#include "zenpando/document/pictures/strewn_art.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"

#include <QImage>
#include <QRect>

#include <algorithm>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

namespace
{

struct PaintedArea {
    QRect frame;
    int size = 0; // in pixels
};

// isPainted gets the number of a pixel, counted row by row from the top left. Two neighbours join
// only if both are painted, so an area never mixes paint and ground.
template<class IsPainted>
std::vector<PaintedArea> paintedAreas(const QImage& picture, IsPainted isPainted)
{
    const int width = picture.width();
    const PixelAreas areas =
        areasOf(picture.size(), [&](int one, int other) { return isPainted(one) && isPainted(other); });
    std::vector<PaintedArea> painted(areas.sizes.size());
    for (int at = 0; at < width * picture.height(); ++at)
        if (isPainted(at)) {
            const size_t area = size_t(areas.numbers[size_t(at)]);
            painted[area].frame |= QRect(at % width, at / width, 1, 1);
            painted[area].size = areas.sizes[area];
        }
    // Areas without a painted pixel were never given a size, so this leaves the painted ones.
    std::erase_if(painted, [](const PaintedArea& one) { return one.size == 0; });
    return painted;
}

// What stands out from its ground, without the specks beside larger ones.
std::vector<QRect> thingsIn(const QImage& picture, QRgb ground)
{
    constexpr int painted = 100;   // of 255
    constexpr double speck = 0.15; // of the largest
    const int width = picture.width();
    const std::vector<PaintedArea> areas = paintedAreas(picture, [&](int at) {
        const QRgb color = picture.pixel(at % width, at / width);
        // Colours are compared only where the ground has some alpha. On a ground of 0, a pixel of
        // alpha 101 counts and one of 100 does not.
        return std::abs(qAlpha(color) - qAlpha(ground)) > painted ||
               (qAlpha(ground) > 0 && differenceBetween(color, ground) > painted);
    });
    int largest = 0;
    for (const PaintedArea& area : areas)
        largest = std::max(largest, area.size);
    std::vector<QRect> things;
    // If the largest has 200 pixels, one of 20 is dropped and one of 40 stays.
    for (const PaintedArea& area : areas)
        if (area.size > speck * largest)
            things.push_back(area.frame);
    return things;
}

// The wider of the gaps across and down, 0 where frames overlap. As right() is the last column
// inside, frames that touch have a gap of 1.
int gapBetween(const QRect& one, const QRect& other)
{
    return std::max({one.left() - other.right(), other.left() - one.right(), one.top() - other.bottom(),
                     other.top() - one.bottom(), 0});
}

bool areInLine(const QRect& one, const QRect& other)
{
    constexpr double slack = 0.1; // of the height
    const double near = std::max(1.0, slack * std::max(one.height(), other.height()));
    return std::abs(one.top() - other.top()) <= near || std::abs(one.bottom() - other.bottom()) <= near ||
           std::abs(one.center().y() - other.center().y()) <= near;
}

} // namespace

// In rows: letters stand in one.
bool isGridOfDots(const QImage& picture)
{
    constexpr size_t fewest = 6;
    constexpr double alike = 0.25, apart = 0.3; // of their size
    const std::vector<QRect> dots = thingsIn(picture, picture.pixel(0, 0));
    // The count is looked at first, which keeps front() and back() off an empty list.
    if (dots.size() < fewest || areInLine(dots.front(), dots.back()))
        return false;
    const double size = dots.front().width();
    return std::ranges::all_of(dots, [&](const QRect& dot) {
        // For a size of 20, sides from 15 to 25 pass, and each gap must be over 6.
        return std::abs(dot.width() - size) <= alike * size && std::abs(dot.height() - size) <= alike * size &&
               std::ranges::all_of(
                   dots, [&](const QRect& other) { return &other == &dot || gapBetween(dot, other) > apart * size; });
    });
}

bool isOfLongLines(const QImage& picture)
{
    constexpr int painted = 100;                               // of 255
    constexpr double longest = 0.5, most = 0.1, specks = 0.01; // of a side, of the picture, of what is painted
    const int width = picture.width(), all = width * picture.height();
    int ink = 0, beside = 0;
    for (const PaintedArea& area :
         paintedAreas(picture, [&](int at) { return qAlpha(picture.pixel(at % width, at / width)) > painted; })) {
        ink += area.size;
        if (area.frame.width() < longest * width && area.frame.height() < longest * picture.height())
            beside += area.size;
    }
    // Without ink there are no lines, so an empty picture fails here.
    return ink > 0 && ink < most * all && beside <= specks * ink;
}

bool isStrewn(const QImage& picture)
{
    constexpr size_t fewest = 6, most = 2000; // more are grains or a pattern
    constexpr double apart = 0.15;            // of the height
    const std::vector<QRect> things = picture.hasAlphaChannel() ? thingsIn(picture, 0) : std::vector<QRect>();
    if (things.size() < fewest || things.size() > most)
        return false;
    size_t strewn = 0;
    for (const QRect& thing : things) {
        const QRect& next = *std::ranges::min_element(things, {}, [&](const QRect& other) {
            // Farther than any gap, so that no thing is its own nearest.
            return &other == &thing ? picture.width() + picture.height() : gapBetween(thing, other);
        });
        strewn += gapBetween(thing, next) > apart * thing.height() && !areInLine(thing, next);
    }
    // More than a third must be strewn: of 9 things, 3 are too few and 4 enough.
    return 3 * strewn > things.size();
}

} // namespace BEAUTIFYDOCUMENT
