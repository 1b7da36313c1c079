// Whether an area is seen in another colour, as clearly as now or clearly enough, and whether its words can be read.
#pragma once

#include <QRgb>

class Shape;
class _Slide;

constexpr float leastSeen = 1.5f; // contrast to the page
bool isSeenIn(_Slide& slide, const Shape& area, QRgb now, QRgb next, float leastOnDark = leastSeen);
bool areWordsReadOn(_Slide& slide, const Shape& area, QRgb now, QRgb next);
bool canWordsTurnOn(_Slide& slide, const Shape& area, QRgb now, QRgb next); // plain ones, from dark to light or back
