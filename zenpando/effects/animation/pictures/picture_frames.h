// Pictures that go into frames of another size: they cover them, in their own proportions. These stand inside the
// caller's step; a failure leaves the frame as it was.
#pragma once

#include "host/base/result.h"
#include "host/drawing/pictureatom.h"

namespace drawing
{
class AbstractShape;
}

// The frame takes the source's picture, whole and centred, with what belongs to it: changes of colour, link and
// description. E_FAIL for a source that is more than a picture (film, text), and for a frame that can't have one.
HRESULT replaceShapePicture(drawing::AbstractShape* source, drawing::AbstractShape* frame);
HRESULT setShapePictureCropToFit(drawing::AbstractShape* frame, const drawing::PictureAtomPtr& picture);
// Each frame then shows what the other one did, with all that belongs to it.
HRESULT swapShapePictures(drawing::AbstractShape& one, drawing::AbstractShape& other);
