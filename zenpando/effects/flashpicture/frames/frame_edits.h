// A carousel gets more pictures, or loses one. New frames are copies of the first one. Inside the caller's step.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include "host/drawing/pictureatom.h"

#include <vector>

// They are shown after all others.
HRESULT addFlashPictures(Carousel& carousel, const std::vector<drawing::PictureAtomPtr>& pictures);
HRESULT deleteFlashPicture(Carousel& carousel, int frame); // never the only one
HRESULT deleteSpareFrame(Carousel& carousel, int spare);
// The user deletes this shape himself: what belongs to its frame goes with it, in his step. With the last picture that
// is left go the frames that nobody has filled.
HRESULT removeFrameCompanions(drawing::AbstractShape& picture);
// From one place in the show to another, both from 0.
HRESULT moveFlashPicture(const Carousel& carousel, int from, int to);

// Pictures of the user's, in the order in which they are to be shown. Frames that are left keep what they show, as
// spares; where there are too few, more follow. In a strip a single picture stands between frames that are left.
HRESULT fillFramesWithPictures(Carousel& carousel, const BEAUTIFYDOCUMENT::DrawingShapes& pictures);
