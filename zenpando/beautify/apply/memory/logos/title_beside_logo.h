// The title of a design may reach to where the user's logo stands.
#pragma once

#include <QRectF>

class _Slide;

// Inside the caller's step: where its words would touch the logo, the title ends before it. Not where that would cost
// words or much of its width, or break a line.
void keepTitleOff(const QRectF& logo, _Slide& slide);
