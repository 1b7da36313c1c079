/*
 * Walks shapes and hands them to an operation or callback until one returns false, which ends the
 * walk and is passed up as its result. The leaf walks open groups without reporting the groups
 * themselves; the tree walks report groups too, after their members. Walks over pages and masters
 * also visit a background where the page has its own. An empty range counts as walked to the end
 * and gives true.
 */
#include "zenpando/document/shapes/leaf_shapes.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool visitPage(SlideBase& page, EnumLeafShapeOp& operation)
{
    // Kept in a local so that both iterators come from the same range.
    const ShapeRange shapes = page.shapes().range();
    return std::all_of(shapes.begin(), shapes.end(), [&](Shape* shape) { return visitLeafShapes(*shape, operation); });
}

bool visitOwnBackground(SlideBase& page, EnumLeafShapeOp& operation)
{
    // A page that follows its master has no background of its own to visit; the master's is
    // reached by the walks over masters.
    Shape* background = page.followMasterBackground() == TriTrue ? nullptr : page.background().item(1);
    return !background || operation.visitBackground(*background);
}

bool visitMaster(_Master& master, EnumLeafShapeOp& operation)
{
    // Background first, then shapes, and the layouts last; visitPageLeafShapes takes the shapes
    // before the background.
    if (!visitOwnBackground(master, operation) || !visitPage(master, operation))
        return false;
    const std::vector<CustomLayout*> layouts = master.layouts();
    return std::all_of(layouts.begin(), layouts.end(), [&](CustomLayout* layout) {
        return visitOwnBackground(*layout, operation) && visitPage(*layout, operation);
    });
}

} // namespace

bool visitLeafShapes(Shape& shape, EnumLeafShapeOp& operation)
{
    if (shape.type() != ShapeType::Group)
        return operation.visitShape(shape);
    const ShapeRange members = shape.groupItems();
    return std::all_of(members.begin(), members.end(),
                       [&](Shape* member) { return visitLeafShapes(*member, operation); });
}

bool visitSlideLeafShapes(_Slide& slide, EnumLeafShapeOp& operation)
{
    return visitPageLeafShapes(slide, operation);
}

bool visitPageLeafShapes(SlideBase& page, EnumLeafShapeOp& operation)
{
    return visitPage(page, operation) && visitOwnBackground(page, operation);
}

bool visitSlideMasterLeafShapes(_Slide& slide, EnumLeafShapeOp& operation, std::set<int>& visitedMasters)
{
    _Master* master = slide.master();
    // Without a master the answer is the same false as when the operation stops the walk.
    if (!master)
        return false;
    // A master whose id is already in the set gives true without a visit, so one set passed along
    // for several slides has their shared master visited once. The id goes in before the visit and
    // stays there even if the operation cuts it short.
    return !visitedMasters.insert(master->id()).second || visitMaster(*master, operation);
}

bool visitPresentationMasterLeafShapes(_Presentation& presentation, EnumLeafShapeOp& operation)
{
    const std::vector<_Master*> masters = presentation.designs().masters();
    return std::all_of(masters.begin(), masters.end(),
                       [&](_Master* master) { return visitMaster(*master, operation); });
}

bool visitShapeTree(Shape& shape, const ShapeCallback& callback)
{
    // For a shape that is no group this relies on groupItems being empty, so that just the
    // callback runs. If a member stops the walk, its group isn't reported.
    const ShapeRange members = shape.groupItems();
    return std::all_of(members.begin(), members.end(),
                       [&](Shape* member) { return visitShapeTree(*member, callback); }) &&
           callback(shape);
}

bool visitSlideShapeTree(_Slide& slide, const ShapeCallback& callback)
{
    const ShapeRange shapes = slide.shapes().range();
    return std::all_of(shapes.begin(), shapes.end(), [&](Shape* shape) { return visitShapeTree(*shape, callback); });
}

} // namespace BEAUTIFYDOCUMENT
