// Where shapes stand, as the builders of animations count: frames with their edges and centres, in points.
#pragma once

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/base/result.h"

#include <QRectF>
#include <QVector>

class Shape;
class ShapeRange;

struct ShapeGeometry {
    float width = 0;
    float height = 0;
    float top = 0;
    float left = 0;
    float centreX = 0;
    float centreY = 0;
    float right = 0;
    float bottom = 0;

    static ShapeGeometry of(const QRectF& frame);
    void derive(); // centre, right and bottom from the others
};
using ShapeGeometries = QVector<ShapeGeometry>;

HRESULT readShapeGeometry(const drawing::AbstractShape* shape, ShapeGeometry* out);
HRESULT readApiShapeGeometry(const Shape* shape, ShapeGeometry* out);
// Adds a record for each shape, and unites the rectangle with what they cover together. Unless they are to stay
// absolute, the records' lefts and tops then tell how far each centre lies from the common one.
HRESULT readRangeGeometries(const ShapeRange& range, QRectF* bounds, ShapeGeometries* out, bool keepAbsolute);

QRectF drawingShapeBounds(const drawing::AbstractShape* shape); // twips, around the turned shape; null without one
QRectF drawingShapeTextBounds(drawing::AbstractShape* shape);   // points; null for shapes without text
