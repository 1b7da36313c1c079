/*
 * Finds the green and blue areas of a slide and the captions that belong to them, provided that
 * uncoloured bars cross on it. Bars are heaped by areStreets, and without a heap of at least three
 * of them the result is empty. The result points into the caller's vector, which must outlive it
 * unchanged.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/street_maps.h"

#include "zenpando/document/base/color_contrast.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

namespace
{

// Thinner ones are lines of a diagram.
bool isBar(const Thing& thing)
{
    // A bar of 640 by 26 passes, as 640 is more than 4 * 26 = 104; one of 90 by 24 falls short of
    // 96.
    constexpr double thinnest = 8, longer = 4; // points, times its width
    const auto [width, length] = std::minmax({thing.frame.width(), thing.frame.height()});
    return !thing.isOfTable() && thing.ground && width >= thinnest && length >= longer * width;
}

bool isAcross(const Thing& bar)
{
    return bar.frame.width() > bar.frame.height();
}

bool hasStreets(const std::vector<Thing>& things)
{
    constexpr size_t fewest = 3; // two may be the cross between four fields
    Things bars;
    for (const Thing& thing : things)
        if (isBar(thing) && !isColored(thing.ground->color))
            bars.push_back(&thing);
    return std::ranges::any_of(heapsOf(std::move(bars), areStreets),
                               [](const Things& heap) { return heap.size() >= fewest; });
}

bool isOfLand(QRgb color)
{
    constexpr int greenest = 80, bluest = 225; // degrees
    const int hue = QColor(color).hslHue();
    return isColored(color) && hue >= greenest && hue <= bluest;
}

} // namespace

bool areStreets(const Thing& one, const Thing& other)
{
    // Rectangles that merely touch do not intersect in Qt, so the margin of 1 also joins a street
    // that ends at the edge of another.
    return isBar(one) && isBar(other) && isAcross(one) != isAcross(other) && one.hasColorsOf(other) &&
           one.frame.adjusted(-1, -1, 1, 1).intersects(other.frame);
}

Things landOnMaps(const std::vector<Thing>& things, const Dress& dress)
{
    Things land;
    if (!hasStreets(things))
        return land;
    // One thing with words in a colour is enough to rule out all areas of that colour.
    const auto isOfBoxes = [&](QRgb color) {
        return std::ranges::any_of(things, [&](const Thing& other) {
            return other.ground && other.ground->color == color && !other.text.trimmed().isEmpty();
        });
    };
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked && isOfLand(thing.fill->color) &&
            !dress.has(thing.fill->color) && !isOfBoxes(thing.fill->color))
            land.push_back(&thing);
    // Names are compared with a copy, since land grows in the loop and its iterators would not
    // survive that.
    const Things areas = land;
    for (const Thing& name : things)
        if (!name.ground && std::ranges::any_of(areas, [&](const Thing* area) { return name.isCaptionOf(*area); }))
            land.push_back(&name);
    return land;
}

} // namespace colored
