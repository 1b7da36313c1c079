// Finding the shapes of a slide that belong together, and showing them to the user as his selection.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shaperange.h"

#include <QStringList>

class KPandoBeautifyUnit;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// Shapes of one slide, layout or master. Top level: groups stand for their members. Whoever takes the range keeps the
// user's selection as it is.
HRESULT selectSlideShapes(const DrawingShapes& shapes, bool topLevel, ShapeRange* out = nullptr);
HRESULT selectUnitShapes(const std::vector<KPandoBeautifyUnit*>& units, ShapeRange* out = nullptr);

// The shapes of the units and of all below them, those included that only a recognition names.
DrawingShapes collectUnitTree(const std::vector<KPandoBeautifyUnit*>& units);

// Shapes of a diagram or of a part of it, from the back, groups included. Key: template category, template index, group
// code, start of the type and start of the index, joined by '*'. E_FAIL for a key of another form.
HRESULT collectSlideUnits(_Slide* slide, const QString& key, DrawingShapes* out);

// Has the slide shapes that neither tags nor the recognition in force call units? Dates, numbers and footers don't
// count.
// allPlain: there is nothing else on it.
bool hasPlainShapes(_Slide* slide, bool* allPlain = nullptr);

// Null without one. A member of a group answers with the outermost group.
Shape* findShapeById(_Slide* slide, int id);
// Top-level shapes only. What belongs to a picture is found only when it is a picture itself.
Shape* findShapeByTagValue(_Slide* slide, const QString& name, const QString& value);

// Ungroups everything. Stands inside the caller's step.
HRESULT processSlideShapeTrees(_Slide* slide);
HRESULT processShapeTree(Shape* shape);
// Dissolves all groups around the shape, and the shape itself when it is one.
HRESULT ungroupWithAncestors(Shape* shape);

} // namespace BEAUTIFYDOCUMENT
