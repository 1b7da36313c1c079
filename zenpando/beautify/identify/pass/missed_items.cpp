#include "zenpando/beautify/identify/pass/missed_items.h"

#include "zenpando/beautify/identify/model/decoration_numbers.h"

#include <algorithm>
#include <cmath>

namespace identify::diagram
{

namespace
{

constexpr double farthestOff = 20; // points; people place items by eye

bool isNear(double a, double b)
{
    return std::abs(a - b) <= farthestOff;
}

// Does the shape do for its item what the other one does for an item that stands so far away?
bool isCounterpart(const OriginalShape& shape, const OriginalShape& other, const QPointF& way)
{
    const QRectF place = other.rect.translated(way);
    if (shape.hasText() != other.hasText())
        return false;
    if (!shape.hasText())
        return isSimilarSize(shape.rect, place, 0.2) && isNear(shape.rect.center().x(), place.center().x()) &&
               isNear(shape.rect.center().y(), place.center().y());
    return shape.fontSize == other.fontSize && isNear(shape.rect.top(), place.top()) &&
           (isNear(shape.rect.left(), place.left()) || isNear(shape.rect.center().x(), place.center().x()));
}

bool liesMostlyIn(const OriginalShape& shape, const QRectF& place)
{
    return area(shape.rect & place) > 0.8 * area(shape.rect);
}

// What stands there as the shapes of the item do here: all its texts and no others, and one of its other shapes at
// least. Else nothing.
ShapeList likeItem(const Section& item, const QPointF& way, const ShapeList& pool)
{
    ShapeList found;
    bool hasPlainShapes = false;
    bool hasFoundPlainShape = false;
    for (const OriginalShape* shape : item.shapes) {
        const auto counterpart = std::ranges::find_if(pool, [&](const OriginalShape* one) {
            return isCounterpart(*one, *shape, way) && std::ranges::find(found, one) == found.end();
        });
        hasPlainShapes |= !shape->hasText();
        if (counterpart == pool.end()) {
            if (shape->hasText())
                return {};
            continue;
        }
        hasFoundPlainShape |= !shape->hasText();
        found.push_back(*counterpart);
    }
    if (hasPlainShapes != hasFoundPlainShape)
        return {};

    const QRectF place = item.rect.translated(way);
    for (OriginalShape* shape : pool) {
        if (!liesMostlyIn(*shape, place) || std::ranges::find(found, shape) != found.end())
            continue;
        if (shape->hasText())
            return {};
        found.push_back(shape);
    }
    return found;
}

// The ways from one item to another, and half of them: the missed one may stand between two.
Points waysBetween(const std::vector<Section>& items)
{
    Points ways;
    for (const Section& from : items)
        for (const Section& to : items)
            if (&from != &to)
                for (const double share : {1.0, 0.5})
                    ways.push_back((to.rect.center() - from.rect.center()) * share);
    return ways;
}

ShapeList findMissedItem(const Diagram& diagram, const ShapeList& pool)
{
    for (const QPointF& way : waysBetween(diagram.sections))
        for (const Section& item : diagram.sections)
            if (ShapeList found = likeItem(item, way, pool); !found.empty())
                return found;
    return {};
}

} // namespace

void takeMissedItems(Diagram& diagram, const ShapeList& all)
{
    const size_t before = diagram.sections.size();
    for (ShapeList found; !(found = findMissedItem(diagram, freeShapes(all, &diagram))).empty();) {
        diagram.sections.push_back({.shapes = found});
        diagram.sections.back().updateBound();
    }
    if (diagram.sections.size() > before)
        identifyDecorationNumbers(diagram, true); // and their order
}

} // namespace identify::diagram
