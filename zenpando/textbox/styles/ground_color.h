#pragma once

#include <QColor>
#include <QRectF>

class Shape;

// What the words of a text box stand on, apart from the box itself and its ornaments: the topmost shape below them,
// else the slide's ground. Not valid when it has no single colour, as on a picture.
QColor groundColorBehind(Shape& box, const QRectF& words);
