// Margins of a text that grew for one look only, and come back for the next.
#pragma once

#include <QStringList>

class Shape;
class TextFrame;
class _Slide;

QStringList marginsOf(const TextFrame& frame);

// All inside the caller's step.
void noteLentMargins(Shape& text, const QStringList& before);
void returnLentMargins(_Slide& slide); // those that nobody has changed since
