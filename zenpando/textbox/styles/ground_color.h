#pragma once

#include <QColor>
#include <QRectF>

class Shape;
class _Slide;

// What the words of a text box stand on, as it looks: all that lies below them, apart from the box itself and its
// ornaments. Not valid beside the slide.
QColor groundColorBehind(_Slide& slide, Shape& box, const QRectF& words);
