// Moves shapes as one block into another place of their page. Rectangles are twips. These are parts of an edit: a
// failure leaves the shapes half way, and the caller's step takes them back.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"
#include "host/document/shaperange.h"

namespace BEAUTIFYDOCUMENT
{

// Moves and stretches the shapes from the source, which is the block they fill unless another is given, to the target.
// The scale applies to the target: from its middle when the block keeps its aspect, else from its top left corner.
HRESULT layoutShapesInRect(const QRectF& target, const ShapeRange& shapes, bool keepAspect = false,
                           const QRectF& source = {}, double scale = 1);
// Moves the shapes so that the middle of the source comes to the middle of the target. Sizes stay.
HRESULT centerShapesInRect(const QRectF& target, const ShapeRange& shapes, const QRectF& source = {}, double scale = 1);
// To the other side of their page. What is only drawn is turned over, too.
HRESULT mirrorOnPage(const ShapeRange& shapes);

QRectF shapesOuterRect(const DrawingShapes& shapes); // turned shapes as they are seen; selects nothing
QRectF shownPlace(Shape& shape);                     // the same; a table may be higher than its file states

} // namespace BEAUTIFYDOCUMENT
