// The shapes of a slide by their ids, for those who look many of them up. Valid while none is added or deleted.
#pragma once

#include <map>

class Shape;
class SlideBase;

namespace BEAUTIFYDOCUMENT
{

using ShapeIdMap = std::map<int, Shape*>;

ShapeIdMap collectSlideShapeIdMap(SlideBase& page); // members of groups at any depth, not the groups
Shape* shapeOfId(const ShapeIdMap& shapes, int id); // null without one

} // namespace BEAUTIFYDOCUMENT
