// A pale bar on which a line of text lies with the upper or lower half of its letters alone, or a pale area from which
// one runs out onto the page, as from the sea on a map. On a dark page no colour could be read on both, so they turn
// dark with it.
#pragma once

#include <QRectF>

class Shape;
class _Slide;

void darkenCrossedBars(_Slide& slide); // on a dark page, before its texts are made readable

// A line of a text, with at least a letter on the area, and more beside it, or as a shore that goes through most of the
// letters. A card may grow with them.
bool runsOutOf(const Shape& area, const QRectF& line);
