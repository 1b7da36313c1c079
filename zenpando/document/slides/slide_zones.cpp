/*
 * Computes the free rectangles around a shape or unit. The public functions find the region to
 * start from; wallsAround then turns the slide's edges and the other shapes into walls, and
 * zoneAround pushes the four sides of the region outwards, one after the other, until each meets
 * one. computeSlideZones does so in four orders and keeps the results that differ in size.
 * Coordinates are cut to whole points on the way from QRectF to Span.
 */
#include "zenpando/document/slides/slide_zones.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/shape.h"

#include <algorithm>
#include <limits>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int gap = 3; // kept to other shapes

// Both ends are inside.
struct Span {
    int from;
    int to;

    // As both ends are inside, 0 to 10 and 10 to 20 meet. A shape that shares just a border line
    // with the front stands in the way, too.
    bool meets(const Span& other) const { return from <= other.to && to >= other.from; }
};

// An edge that stands in the way of a growing rectangle.
struct Wall {
    // On the axis along which the side moves; the span lies on the other one.
    int at;
    Span span;
};

// Named by the side of the zone that they stop: the left side, moving left, is stopped by the
// right edges of shapes.
struct Walls {
    std::vector<Wall> left;
    std::vector<Wall> top;
    std::vector<Wall> right;
    std::vector<Wall> bottom;
};

Span horizontalSpan(const QRectF& rectangle)
{
    return {int(rectangle.left()), int(rectangle.right())};
}

Span verticalSpan(const QRectF& rectangle)
{
    return {int(rectangle.top()), int(rectangle.bottom())};
}

void addShape(Walls& walls, const QRectF& rectangle)
{
    const Span across = horizontalSpan(rectangle);
    const Span down = verticalSpan(rectangle);
    // A level line has no height and so stops nothing that grows sideways, only what comes from
    // above or below. The same goes for shapes that have no height left in whole points.
    if (down.from != down.to) {
        walls.left.push_back({across.to, down});
        walls.right.push_back({across.from, down});
    }
    if (across.from != across.to) {
        walls.top.push_back({down.to, across});
        walls.bottom.push_back({down.from, across});
    }
}

// Shapes that overlap the region belong to it; those that only touch it stand in its way.
Walls wallsAround(_Slide& slide, const QRectF& region)
{
    constexpr Span everywhere = {std::numeric_limits<int>::min(), std::numeric_limits<int>::max()};
    const QSizeF page = slide.size();
    Walls walls = {
        {{0, everywhere}}, {{0, everywhere}}, {{int(page.width()), everywhere}}, {{int(page.height()), everywhere}}};
    for (Shape* shape : slide.shapes().range()) {
        QRectF rectangle;
        // The region's own shapes overlap it and drop out here. For QRectF touching isn't
        // overlapping, so a neighbour that begins where the region ends becomes a wall at distance
        // 0.
        if (shape->visible() == TriTrue && succeeded(shapeTextRect(shape, TextRectMode::TextOrTurned, &rectangle)) &&
            !rectangle.intersects(region))
            addShape(walls, rectangle);
    }
    return walls;
}

// The values are factors: they give a distance its sign in grown.
enum Direction : int { Backward = -1, Forward = 1 };

// Where an edge comes to when it moves up to the first wall before its front. Without one it stays: it lies outside
// the slide.
int grown(int edge, Direction direction, const Span& front, const std::vector<Wall>& walls)
{
    constexpr int unlimited = std::numeric_limits<int>::max();
    int way = unlimited;
    // From 200 backward, walls at 100 and 0 are 100 and 200 away, so the edge comes to 100. A
    // negative distance means that the wall lies behind the edge.
    for (const Wall& wall : walls)
        if (const int distance = (wall.at - edge) * direction; distance >= 0 && wall.span.meets(front))
            way = std::min(way, distance);
    return way == unlimited ? edge : edge + way * direction;
}

// The order names the sides by their first letters. Empty when there is no room.
QRect zoneAround(const QRectF& region, const char* order, const Walls& walls, const QSize& page)
{
    Span across = horizontalSpan(region);
    Span down = verticalSpan(region);
    // Each side grows along the front that the earlier ones have reached, which is why the order
    // matters. From (400, 200, 100 × 50) with a shape at (600, 50, 100 × 50), "brtl" first widens
    // to 960 and then stops below the shape; "ltbr" first goes up to 0 and then stops to the left
    // of it.
    for (const char* side = order; *side; ++side) {
        switch (*side) {
        case 'l':
            across.from = grown(across.from, Backward, down, walls.left);
            break;
        case 'r':
            across.to = grown(across.to, Forward, down, walls.right);
            break;
        case 't':
            down.from = grown(down.from, Backward, across, walls.top);
            break;
        case 'b':
            down.to = grown(down.to, Forward, across, walls.bottom);
            break;
        }
    }
    // The gap is kept to shapes, not to the edge of the slide: a side stopped at 100 moves back to
    // 103, one at 0 stays.
    if (across.from > 0)
        across.from += gap;
    if (down.from > 0)
        down.from += gap;
    if (across.to < page.width())
        across.to -= gap;
    if (down.to < page.height())
        down.to -= gap;
    return {across.from, down.from, across.to - across.from, down.to - down.from};
}

HRESULT computeSlideZones(_Slide* slide, const QRectF& region, QVector<QRect>* zones)
{
    if (!slide || slide->isFree() || !zones)
        return E_FAIL;
    const Walls walls = wallsAround(*slide, region);
    const QSize page(int(slide->size().width()), int(slide->size().height()));
    for (const char* order : {"brtl", "ltbr", "rblt", "tlrb"}) {
        const QRect zone = zoneAround(region, order, walls, page);
        // Zones that the caller already had in the list are compared as well.
        const bool isKnown =
            std::any_of(zones->begin(), zones->end(), [&](const QRect& other) { return other.size() == zone.size(); });
        if (!zone.isEmpty() && !isKnown)
            zones->append(zone);
    }
    return S_OK;
}

} // namespace

HRESULT getSlideZoneInfos(Shape* shape, QVector<QRect>* zones)
{
    QRectF region;
    const HRESULT code = shapeTextRect(shape, TextRectMode::TextOrTurned, &region);
    return failed(code) ? code : computeSlideZones(querySlideInterface(shape), region, zones);
}

// The unit's rectangle is written before the zones are computed, so it is set even when those
// fail. It must not be null.
HRESULT getUnitZoneInfos(const QString& key, const KBeautifySlide& units, QRect* unitRect, QVector<QRect>* zones)
{
    QVector<QRectF> rectangles;
    if (KPandoBeautifyUnit* unit = units.findUnitByKey(key, true))
        for (drawing::AbstractShape* shape : collectUnitTree({unit})) {
            QRectF rectangle;
            // Shapes of the unit without a rectangle are left out of the union.
            if (succeeded(shapeTextRect(getApiShape(shape), TextRectMode::TextOrTurned, &rectangle)))
                rectangles.append(rectangle);
        }
    const QRectF region = unitedRect(rectangles);
    *unitRect = QRect(int(region.x()), int(region.y()), int(region.width()), int(region.height()));
    return computeSlideZones(units.slide(), region, zones);
}

HRESULT getCurrentSlideZoneInfos(const QString& key, QRect* unitRect, QVector<QRect>* zones)
{
    // Units have to be built before the key is looked up; they live as long as this call.
    KBeautifySlide units(getCurrentSlide());
    units.buildUnits();
    return getUnitZoneInfos(key, units, unitRect, zones);
}

} // namespace BEAUTIFYDOCUMENT
