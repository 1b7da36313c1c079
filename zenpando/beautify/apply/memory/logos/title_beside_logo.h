// The title of a design may reach to where the user's logo stands.
#pragma once

#include <QRectF>

class _Slide;

// Inside the caller's step: where its words would touch the logo, the title ends before it. Not where that would cost
// words or much of its width, or break a line.
void keepTitleOff(const QRectF& logo, _Slide& slide);

// For one that is too large to stand above the words of a cover as it did. They make room for it; itself where they
// can't.
QRectF placeAboveCover(const QRectF& logo, _Slide& slide);

QRectF wordsOfTitle(_Slide& slide); // empty without one

// The same for a wide picture that bore the title, as a drawn line or a ribbon does: its words are as high as they
// were, and no wider. Not where other words stand there.
void keepTitleOn(const QRectF& formerWords, _Slide& slide);
