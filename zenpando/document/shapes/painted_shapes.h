// Shapes painted by themselves, without the page below them.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QImage>

class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// From the back to the front; premultiplied. In the colours of the page that they are seen on, else of their own.
QImage paintShapes(const DrawingShapes& shapes, const QRectF& area, int longestSide, SlideBase* seenOn = nullptr);

} // namespace BEAUTIFYDOCUMENT
