/*
 * Copies the kind and the tags out of the document into plain values. The copy does not follow the
 * slide: tags written later must be entered in both, and joined shapes call for a new snapshot.
 */
#include "zenpando/theme/template/pages/slidetagsnapshot.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

SlideTagSnapshot::SlideTagSnapshot(_Slide& slide)
    : slideType(slide.tags().value(TagKey::slideType))
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        ShapeTagSnapshot shape{leaf->id(), {}, leaf->parentGroup() != nullptr};
        const Tags& tags = leaf->api().tags();
        for (int position = 0; position < tags.count(); ++position)
            shape.tags.insert(tags.name(position), tags.value(position));
        shapes.push_back(std::move(shape));
    }
}

ShapeTagSnapshot* SlideTagSnapshot::findShapeSnapshot(int id)
{
    // The result points into the vector and is void once that grows or the snapshot is replaced.
    const auto found = std::find_if(shapes.rbegin(), shapes.rend(), [id](const auto& shape) { return shape.id == id; });
    return found == shapes.rend() ? nullptr : &*found;
}
