/*
 * Sorts groups of shapes by where they stand. Each group is reduced to one bounding rectangle; if
 * the rectangles share an edge or a centre line, they are sorted along it, otherwise by distance
 * and angle from the middle of them all. The caller's vector is rewritten in place.
 */
#include "zenpando/effects/stripe/item_order.h"

#include "zenpando/effects/animation/timeline/shape_geometries.h"

#include <algorithm>
#include <cmath>
#include <functional>

using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

struct Item {
    DrawingShapes shapes;
    QRectF bounds; // twips
};

enum class Arrangement { Around, InRow, InColumn };

bool isSame(double a, double b)
{
    constexpr double tolerance = 1e-6;
    return std::abs(a - b) <= tolerance;
}

// An earlier line counts before a later one.
Arrangement itemGroupArrangement(const std::vector<Item>& items)
{
    // Two items with the same horizontal centre that reach from 0 to 100 and from 50 to 100 also
    // share their bottom. The centre comes earlier here, so they count as a column.
    const struct {
        Arrangement arrangement;
        std::function<double(const QRectF&)> line;
    } lines[] = {{Arrangement::InRow, &QRectF::top},
                 {Arrangement::InRow, [](const QRectF& one) { return one.center().y(); }},
                 {Arrangement::InColumn, [](const QRectF& one) { return one.center().x(); }},
                 {Arrangement::InRow, &QRectF::bottom},
                 {Arrangement::InColumn, &QRectF::left},
                 {Arrangement::InColumn, &QRectF::right}};
    // Comparing with the first item needs a list that isn't empty, which orderItemGroups makes
    // sure of.
    for (const auto& [arrangement, line] : lines)
        if (std::ranges::all_of(items,
                                [&](const Item& one) { return isSame(line(one.bounds), line(items[0].bounds)); }))
            return arrangement;
    return Arrangement::Around;
}

} // namespace

void orderItemGroups(std::vector<DrawingShapes>& groups)
{
    if (groups.empty())
        return;
    std::vector<Item> items;
    // A null rectangle adds nothing to a union, so the bounds can grow from it.
    QRectF all;
    for (const DrawingShapes& group : groups) {
        Item& item = items.emplace_back(Item{group, {}});
        for (const drawing::AbstractShape* shape : group)
            item.bounds |= drawingShapeBounds(shape);
        all |= item.bounds;
    }
    const auto centre = [](const Item& item) { return item.bounds.center(); };
    const auto way = [&](const Item& item) { return centre(item) - all.center(); };
    // Whole twips, so that a trifle doesn't decide.
    const auto outwards = [&](const Item& item) {
        // The y axis points down, so at equal distance the order is up, right, down, left.
        // Distances of 99.8 and 100.2 both round to 100 and leave the choice to the angle.
        const QPointF from = way(item);
        return std::pair(std::lround(std::hypot(from.x(), from.y())), std::atan2(from.y(), from.x()));
    };
    switch (itemGroupArrangement(items)) {
    case Arrangement::InRow:
        // Items with equal centres keep the order they came in.
        std::ranges::stable_sort(items, {}, [&](const Item& item) { return centre(item).x(); });
        break;
    case Arrangement::InColumn:
        std::ranges::stable_sort(items, {}, [&](const Item& item) { return centre(item).y(); });
        break;
    case Arrangement::Around:
        std::ranges::stable_sort(items, {}, outwards);
        break;
    }
    for (size_t place = 0; place < items.size(); ++place)
        groups[place] = items[place].shapes;
}
