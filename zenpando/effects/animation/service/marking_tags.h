// The marks of shapes that an animation has made to more than animated ones: pictures that take turns, numbers that
// count. By them commands and pages know such shapes again. Inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QString>

class Shape;

// S_FALSE for shapes that have such tags for what they are.
HRESULT markFlashPicture(Shape& shape);
// Counting up has its own kind; a count of seconds was given one with its effect.
HRESULT markDynamicNumber(Shape& shape, const QString& index, bool countsUp);
// Only from shapes that have such marks, else S_FALSE: all others need the same tags for what they are.
HRESULT clearAnimationMarks(Shape& shape);
