// The two faces of a shape and what can be asked of either: automation side (Shape, points) and drawing side
// (drawing::AbstractShape, twips). Lists stay valid while the page's shapes are unchanged. Null is allowed everywhere.
#pragma once

#include <QRectF>

#include <vector>

class Shape;
class ShapeRange;
class Shapes;

namespace drawing
{
class AbstractShape;
class GroupShape;
} // namespace drawing

namespace text
{
class TextBody;
}

namespace BEAUTIFYDOCUMENT
{

using DrawingShapes = std::vector<drawing::AbstractShape*>;

drawing::AbstractShape* getDrawingShape(Shape* shape);
Shape* getApiShape(drawing::AbstractShape* shape);
drawing::AbstractShape* individualShapeOf(Shape* shape); // as getDrawingShape, but null when the shape is deleted

bool isGroupDrawingShape(drawing::AbstractShape* shape);
bool isGroupApiShape(Shape* shape);
Shape* titlePlaceholderOf(Shapes& shapes); // the first one, in no group

enum class Collect {
    TopLevel,       // groups stand for their members
    Leaves,         // members at any depth in place of their groups
    GroupsAndLeaves // as Leaves, with each top-level group before its members
};
// From the back; members in their group's place.
DrawingShapes collectSlideShapes(Shapes& shapes, Collect what);
DrawingShapes collectRangeShapes(const ShapeRange& range, Collect what);
// Here GroupsAndLeaves has the inner groups too, at any depth. The group itself is not among the answers.
DrawingShapes collectGroupChildren(drawing::GroupShape& group, Collect what);

drawing::AbstractShape* getTopLevelShape(drawing::AbstractShape* shape);
DrawingShapes toTopLevelShapes(const DrawingShapes& shapes); // each once, in the order of its first member

text::TextBody* getShapeTextBody(drawing::AbstractShape* shape);
// Paragraphs with more than blanks; one that holds a line break between words counts twice.
int countShapeTextLines(drawing::AbstractShape* shape);

// 0 video, 2 audio, -1 no media.
int getDrawingShapeKindProp(drawing::AbstractShape* shape);
bool isDrawingShapeKindZero(drawing::AbstractShape* shape);
bool isMediaShape(drawing::AbstractShape* shape);
bool isVideoShape(Shape* shape); // a video that carries no tags

QRectF getShapeOutRect(Shape* shape); // twips, around the turned shape

} // namespace BEAUTIFYDOCUMENT
