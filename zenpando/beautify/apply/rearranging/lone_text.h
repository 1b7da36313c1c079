// Other arrangements for a slide that holds nothing but a title and one text: in two columns, or beside its title.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

class Shape;

// With its letters as large as they are. Tries it on the shape, which has to stand on a copy. Null where the text
// wouldn't fit or a point would be torn.
ShapeFrame inTwoColumns(Shape& text, const QRectF& room);

// The title in the left part of the room, the text at the same height in the right one. Null frames where they don't
// fit or words would break.
std::pair<ShapeFrame, ShapeFrame> besideEachOther(Shape& title, Shape& text, const QRectF& room, bool isFromRight);
