// Do two shapes, of any slides or presentations, look the same? All answers come from what the document says; nothing
// is changed or painted.
#pragma once

class ShapeRange;
class SlideBase;

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

// Alike enough to be taken for the same decoration on two slides: the same kind, picture, fill, line and effects, at
// about the same place and size. Texts don't count.
bool shapesEquivalent(drawing::AbstractShape* a, drawing::AbstractShape* b);
// Equal in everything but id, name and tags: place, text and its formats, and all that the shapes inherit.
bool drawingShapesEqual(drawing::AbstractShape* a, drawing::AbstractShape* b);

// Tolerant: about the same place, and sizes that differ by less than a quarter.
bool shapeRectsMatch(const drawing::AbstractShape& a, const drawing::AbstractShape& b, bool tolerant);

// Two backgrounds, for example. Ranges of several shapes are never equal, empty ones are.
bool singleShapeRangesEqual(const ShapeRange& a, const ShapeRange& b);
// The ground and all shapes, one by one from the back. A page with comments or effects equals only itself.
bool contentTreesEqual(SlideBase* a, SlideBase* b);

} // namespace BEAUTIFYDOCUMENT
