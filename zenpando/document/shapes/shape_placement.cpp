/*
 * Turns a move of several shapes into one rule that gives a new rectangle for an old one, and
 * applies it to the shapes in turn. Stretching maps rectangles from the block's frame to the
 * target's, and centring adds the same shift to each. A table that changes its size goes through
 * the table fitting service, while other shapes just get a new anchor rectangle. Mirroring works
 * on page positions directly. A failure ends the loop at once, so the shapes before it have
 * already moved.
 */
#include "zenpando/document/shapes/shape_placement.h"

#include "zenpando/core/services/itablefitting.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace BEAUTIFYDOCUMENT
{

namespace
{

QRectF blockOf(const ShapeRange& shapes, const QRectF& source)
{
    // A source without width or height is not valid either, so a flat one falls back to the
    // shapes' own outline.
    return source.isValid() ? source : shapes.outerRectangle();
}

// The largest rectangle of the block's shape inside the target, scaled around its middle.
QRectF fitted(const QRectF& target, const QSizeF& block, double scale)
{
    QRectF place;
    // A level line has an infinite aspect and still gets a width. Without any extent 0 / 0 would
    // give no aspect, so the place stays a point in the middle of the target.
    if (block.width() > 0 || block.height() > 0)
        place.setSize(fitSizeToAspect(block.width() / block.height(), target.size()) * scale);
    place.moveCenter(target.center());
    return place;
}

QRectF stretched(const QRectF& target, double scale)
{
    return {target.topLeft(), target.size() * scale};
}

// A table that changes its size takes letters and margins that suit the new one.
HRESULT moveTo(Shape& shape, const QRectF& place)
{
    drawing::Frame frame = shape.drawing().frame();
    const QSizeF change = place.size() - frame.anchorRectangle().size();
    // A difference of up to 1 twip does not count, so a table that is just moved keeps its
    // letters.
    const bool isResized = std::abs(change.width()) > 1 || std::abs(change.height()) > 1; // twips
    if (!shape.table() || !isResized || !tableFitting())
        return frame.setAnchorRectangle(place);
    const QRectF points = rectTwipsToPoints(place);
    const HRESULT code = tableFitting()->fitInto(shape, points);
    return failed(code) ? code : shape.setFrame(points);
}

// All new places are known before the first shape moves: the place of a group follows that of its members.
HRESULT place(const ShapeRange& shapes, const std::function<QRectF(const QRectF&)>& newPlace)
{
    // Looked for before anything moves, so a null entry leaves the shapes as they were.
    if (std::find(shapes.begin(), shapes.end(), nullptr) != shapes.end())
        return E_FAIL;
    std::vector<QRectF> places;
    for (const Shape* shape : shapes)
        places.push_back(newPlace(shape->drawing().frame().anchorRectangle()));
    for (int i = 0; i < shapes.count(); ++i) {
        Shape* shape = shapes.shapes()[i];
        if (shape->isFree())
            continue;
        if (const HRESULT code = moveTo(*shape, places[i]); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT layoutShapesInRect(const QRectF& target, const ShapeRange& shapes, bool keepAspect, const QRectF& source,
                           double scale)
{
    const QRectF from = blockOf(shapes, source);
    // With its aspect kept, a 200 × 100 block goes into a 100 × 100 target at (0, 0) as 100 × 50
    // at (0, 25).
    const QRectF to = keepAspect ? fitted(target, from.size(), scale) : stretched(target, scale);
    return place(shapes, [&](const QRectF& old) { return mapRectBetweenFrames(old, to, from); });
}

HRESULT centerShapesInRect(const QRectF& target, const ShapeRange& shapes, const QRectF& source, double scale)
{
    const QPointF way = stretched(target, scale).center() - blockOf(shapes, source).center();
    return place(shapes, [&](const QRectF& old) { return old.translated(way); });
}

HRESULT mirrorOnPage(const ShapeRange& shapes)
{
    for (Shape* shape : shapes) {
        // The room on the right becomes the room on the left: on a page 960 wide, a shape from 100
        // to 150 gets its left side at 810.
        HRESULT code = shape->setLeft(float(shape->page().size().width() - shape->frame().right()));
        if (!failed(code) && !shape->isPlaceholder() && isDrawnOnly(*shape))
            code = shape->flip(Shape::Horizontal);
        if (failed(code))
            return code;
    }
    return S_OK;
}

QRectF shapesOuterRect(const DrawingShapes& shapes)
{
    return makeShapeRange(shapes, true).outerRectangle();
}

QRectF shownPlace(Shape& shape)
{
    // A point is 12700 EMU or 20 twips.
    constexpr double emuPerTwip = 635;
    const QRectF place = ShapeRange({&shape}).outerRectangle();
    const Table* table = shape.table();
    return table ? QRectF(place.topLeft(), table->shownSize() / emuPerTwip) : place;
}

} // namespace BEAUTIFYDOCUMENT
