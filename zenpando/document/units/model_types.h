// Which feature a selected shape belongs to: its page and its commands go by the model type.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QString>

namespace BEAUTIFYDOCUMENT
{

// "smartTable", "placingPicture", "timeline", "numdgm", "stripeEnum", "flashPicture", "normal", what a combination's
// own tag says, or "invalid model type".
QString shapeModelType(drawing::AbstractShape* shape);
QString shapesModelType(const DrawingShapes& shapes); // the first special one; "normal" without one
bool hasStripeEnumShape(const DrawingShapes& shapes);

// The add-on with the table styles is an optional one.
bool isOnlineTableStyleAvailable();

enum class DiagramType : int { None = 0, Graphic = 1, TimelineItem = 2, NumberDiagram = 3, Combination = 4 };
// Of the diagram that holds the item to which the shape belongs.
DiagramType diagramTypeOfShape(drawing::AbstractShape* shape);

} // namespace BEAUTIFYDOCUMENT
