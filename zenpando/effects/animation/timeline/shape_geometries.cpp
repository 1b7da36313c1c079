/*
 * Turns the frames of shapes into records of edges and centres. Reads of a single shape, by
 * drawing or by API object, end in readApiShapeGeometry, which refuses null and freed shapes and
 * completes the record with derive. The read of a range repeats this for its members while it
 * gathers their common rectangle, and only then can it count from the common centre.
 */
#include "zenpando/effects/animation/timeline/shape_geometries.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/drawing/abstractshape.h"

void ShapeGeometry::derive()
{
    // Width, height, left and top must be set before. Left 10 and width 40 give centre 30 and
    // right 50; a later change to left doesn't move them.
    centreX = left + width * 0.5f;
    centreY = top + height * 0.5f;
    right = left + width;
    bottom = top + height;
}

ShapeGeometry ShapeGeometry::of(const QRectF& frame)
{
    ShapeGeometry geometry;
    geometry.width = float(frame.width());
    geometry.height = float(frame.height());
    geometry.top = float(frame.top());
    geometry.left = float(frame.left());
    geometry.derive();
    return geometry;
}

HRESULT readApiShapeGeometry(const Shape* shape, ShapeGeometry* out)
{
    if (!shape || shape->isFree() || !out)
        return E_FAIL;
    out->width = shape->width();
    out->height = shape->height();
    out->top = shape->top();
    out->left = shape->left();
    out->derive();
    return S_OK;
}

HRESULT readShapeGeometry(const drawing::AbstractShape* shape, ShapeGeometry* out)
{
    return shape ? readApiShapeGeometry(&shape->api(), out) : E_FAIL;
}

HRESULT readRangeGeometries(const ShapeRange& range, QRectF* bounds, ShapeGeometries* out, bool keepAbsolute)
{
    if (!bounds || !out)
        return E_FAIL;
    // The list may already hold records of an earlier call; those before this index keep their
    // values.
    const int first = out->size();
    for (const Shape* shape : range) {
        ShapeGeometry geometry;
        // A shape that can't be read leaves no record, so indexes in the list may fall behind
        // those in the range.
        if (failed(readApiShapeGeometry(shape, &geometry)))
            continue;
        out->append(geometry);
        *bounds |= BEAUTIFYDOCUMENT::rectTwipsToPoints(drawingShapeBounds(&shape->drawing()));
    }
    if (keepAbsolute)
        return S_OK;
    // A second pass, since the common centre is known only when all shapes are united. A centre at
    // 300 with the common one at 400 gives left -100; centreX and right stay absolute.
    for (int i = first; i < out->size(); ++i) {
        ShapeGeometry& geometry = (*out)[i];
        geometry.left = float(geometry.centreX - bounds->center().x());
        geometry.top = float(geometry.centreY - bounds->center().y());
    }
    return S_OK;
}

QRectF drawingShapeBounds(const drawing::AbstractShape* shape)
{
    if (!shape || shape->isFree())
        return {};
    QTransform toPage;
    const QRectF own = shape->frame().boundingRectangle(&toPage);
    return toPage.mapRect(own);
}

QRectF drawingShapeTextBounds(drawing::AbstractShape* shape)
{
    return BEAUTIFYDOCUMENT::shapeTextBounds(BEAUTIFYDOCUMENT::getApiShape(shape));
}
