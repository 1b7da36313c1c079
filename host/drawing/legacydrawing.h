// Files of older programs keep the pictures of embedded objects and controls in a drawing beside the page.
#pragma once

#include "host/drawing/pictureatom.h"

#include <QRectF>

namespace package
{
class Part;
} // namespace package

namespace drawing
{

struct LegacyPicture {
    PictureAtomPtr picture; // null when there is none
    QRectF rectangle;       // twips on the page; empty when the drawing doesn't say
};

// The shape of that drawing: "_x0000_s1026", or the number alone.
LegacyPicture legacyPicture(const package::Part& page, const QString& shapeId);

} // namespace drawing
