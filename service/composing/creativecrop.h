// One photo seen through the windows of a design, in the place where it was.
#pragma once

#include "service/reading/slidecontent.h"
#include "service/store/design.h"

// The whole picture on the slide, with what is cut away.
QRectF wholeBoxOf(const SlideShape& picture);
// The group takes the picture's number, so that its effects go on.
void showThroughWindows(SlideFile& slide, const SlideShape& picture, const Design& design, const SlideFile& designFile);
