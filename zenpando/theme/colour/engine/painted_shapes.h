// Shapes painted by themselves, without the page below them.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QImage>

namespace theme_color
{

// From the back to the front; premultiplied.
QImage paintShapes(const BEAUTIFYDOCUMENT::DrawingShapes& shapes, const QRectF& area, int longestSide);

} // namespace theme_color
