#pragma once

#include "host/base/result.h"
#include "host/drawing/pictureatom.h"

class Shape;

// What stands for an embedded object until its own program paints it anew.
HRESULT setObjectPicture(Shape& object, const drawing::PictureAtomPtr& atom);
