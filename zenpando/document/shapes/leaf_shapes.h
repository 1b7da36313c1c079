// Walks over all shapes of slides, masters and layouts, into their groups.
#pragma once

#include <functional>
#include <set>

class Shape;
class SlideBase;
class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// What a walk does. Groups are not visited, their members are. False ends the walk.
class EnumLeafShapeOp
{
public:
    virtual ~EnumLeafShapeOp() = default;
    virtual bool visitShape(Shape& shape) = 0;
    virtual bool visitBackground(Shape&) { return true; } // a shape that has only a fill
};

// All answer false when the walk was ended.
bool visitLeafShapes(Shape& shape, EnumLeafShapeOp& operation);
bool visitSlideLeafShapes(_Slide& slide, EnumLeafShapeOp& operation); // with its own background
bool visitPageLeafShapes(SlideBase& page, EnumLeafShapeOp& operation); // the same of a layout or master, too
// The slide's master with its layouts; not again when the master's id is in the set.
bool visitSlideMasterLeafShapes(_Slide& slide, EnumLeafShapeOp& operation, std::set<int>& visitedMasters);
bool visitPresentationMasterLeafShapes(_Presentation& presentation, EnumLeafShapeOp& operation); // no slide

// Groups too, each after its members.
using ShapeCallback = std::function<bool(Shape&)>;
bool visitShapeTree(Shape& shape, const ShapeCallback& callback);
bool visitSlideShapeTree(_Slide& slide, const ShapeCallback& callback);

} // namespace BEAUTIFYDOCUMENT
