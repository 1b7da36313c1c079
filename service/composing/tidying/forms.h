// What the forms of drawn shapes mean for the words and things on them.
#pragma once

#include "service/reading/slidecontent.h"

// Where words have room in it, which is less than its box. `words`: those that stand in it.
QRectF roomInForm(const SlideShape& shape, const QRectF& box, const QRectF& words);

// What words beside it can meet of it: circles and rhombs leave the corners of their box free.
QRectF besideWords(const QString& form, const QRectF& box, const QRectF& words);

// A box on which things can be moved. On other forms, such as the outline of a country, each has its place.
bool isPanel(const SlideShape& shape);
