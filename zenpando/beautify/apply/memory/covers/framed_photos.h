// A photo with the frame drawn around it and the caption in its column. They are one thing, wherever a look puts the
// photo.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;
class _Slide;

std::vector<Shape*> framesAndCaptionsOn(_Slide& slide);

// Frames and captions go where their photo is now, which gets smaller where there is no room for them around it. Inside
// the caller's step.
HRESULT bringFramesAlong(_Slide& former, _Slide& now);
