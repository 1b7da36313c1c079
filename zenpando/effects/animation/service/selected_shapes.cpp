/*
 * Turns the selection of the active window into what animation code works on, and tells whether it
 * can be animated.
 */
#include "zenpando/effects/animation/service/selected_shapes.h"

#include "zenpando/document/base/active_document.h"

#include "host/animation/timeline.h"
#include "host/document/selection.h"
#include "host/document/shape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

HRESULT selectedDrawingShapes(DrawingShapes* out)
{
    if (!out || !getSelection())
        return E_FAIL;
    // Only adds to the list: what the caller had in it stays in front.
    for (Shape* shape : getSelectionShapeRange())
        out->push_back(&shape->drawing());
    return S_OK;
}

bool hasSelectedShapes()
{
    return getSelectionShapeRange().count() > 0;
}

bool canAnimateSelection()
{
    const ShapeRange shapes = getSelectionShapeRange();
    // all_of is true for no shapes at all, so without the count an empty selection would pass.
    return shapes.count() > 0 &&
           std::all_of(shapes.begin(), shapes.end(), [](const Shape* shape) { return AllowAddAnimation(*shape); });
}
