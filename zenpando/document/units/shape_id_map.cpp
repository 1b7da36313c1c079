/*
 * Walks a page once to map shape ids to their shapes, and answers lookups from that map without
 * going back to the page.
 */
#include "zenpando/document/units/shape_id_map.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/animation_copies.h"

#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

namespace BEAUTIFYDOCUMENT
{

ShapeIdMap collectSlideShapeIdMap(SlideBase& page)
{
    ShapeIdMap shapes;
    for (drawing::AbstractShape* shape : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (!isAnimationCopy(shape->api()))
            shapes.emplace(shape->id(), &shape->api());
    return shapes;
}

Shape* shapeOfId(const ShapeIdMap& shapes, int id)
{
    const auto found = shapes.find(id);
    return found == shapes.end() ? nullptr : found->second;
}

} // namespace BEAUTIFYDOCUMENT
