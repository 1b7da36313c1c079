// Where a click on a shape leads, and what those are told who can't see it. Both belong to what the shape shows, so
// they go along when that moves to another shape. See also Shape::takeLinkAndDescription.
#pragma once

#include "host/base/result.h"

class Shape;

HRESULT swapLinksAndDescriptions(Shape& one, Shape& other); // of one page
HRESULT removeLinkAndDescription(Shape& shape);
