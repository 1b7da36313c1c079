// Where words have room in a drawn form, which is less than its box.
#pragma once

#include "service/reading/slidecontent.h"

// `words`: those that stand in it.
QRectF roomInForm(const SlideShape& shape, const QRectF& box, const QRectF& words);
