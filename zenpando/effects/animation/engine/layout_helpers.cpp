/*
 * Looks up the title and picture of a slide, measures shapes by the room their text takes, and
 * extends a row, column or diagonal of places by one more.
 */
#include "zenpando/effects/animation/engine/layout_helpers.h"

#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

TitleAndPicture findTitleAndPicture(_Slide* slide)
{
    TitleAndPicture found;
    if (!slide || slide->isFree())
        return found;
    for (Shape* shape : slide->shapes().range()) {
        const KBeautifyShapeUnit unit(shape);
        if (unit.isUnitTypeI())
            found.picture = shape;
        else if (unit.isUnitTypeAOrB())
            found.title = shape;
    }
    return found;
}

QRectF textAwareBoundingRect(const BEAUTIFYDOCUMENT::DrawingShapes& shapes)
{
    QRectF all;
    // Text bounds are in points already, the others in twips; they must be converted before the
    // two can be united.
    for (drawing::AbstractShape* shape : shapes)
        all |= shape && shape->hasText() ? drawingShapeTextBounds(shape)
                                         : BEAUTIFYDOCUMENT::rectTwipsToPoints(drawingShapeBounds(shape));
    return all;
}

HRESULT appendGhostItemGeometry(GeometryAlignment alignment, ShapeGeometries& places)
{
    if (places.isEmpty())
        return E_FAIL;
    const int count = places.size();
    const ShapeGeometry first = places.first();
    const ShapeGeometry last = places.last();
    const ShapeGeometry& second = places[count > 1 ? 1 : 0];
    const ShapeGeometry& previous = places[count > 1 ? count - 2 : 0];
    // Without an alignment both steps apply, so the places continue along a diagonal.
    const bool stepsDown = alignment == GeometryAlignment::None || isColumn(alignment);
    const bool stepsRight = !isColumn(alignment);
    // Each insertion flips the parity, which makes the sides alternate from call to call.
    const bool isBehind = count % 2 == 0;

    ShapeGeometry ghost = first;
    if (stepsDown) {
        // A single place is its own neighbour, so it gets no gap.
        const float gap = count > 1 ? second.top - first.bottom : 0;
        ghost.top = isBehind ? last.top + (last.bottom - previous.bottom) : first.top - gap - first.height;
    }
    if (stepsRight) {
        const float gap = count > 1 ? second.left - first.right : 0;
        ghost.left = isBehind ? last.left + (last.right - previous.right) : first.left - gap - first.width;
    }
    // The copy still has the right and bottom edges of the first place, and the next call measures
    // from those.
    ghost.derive();
    places.insert(isBehind ? count : 0, ghost);
    return S_OK;
}
