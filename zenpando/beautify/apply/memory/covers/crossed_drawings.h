// Drawings that a new look harms: its ornaments lie across what stood free on the former slide, or parts of a sketch
// come apart. Sketches can move out of the way.
#pragma once

#include "host/base/result.h"

class _Slide;

bool crossesDrawings(_Slide& former, _Slide& now);   // large ones
bool crossesSketches(_Slide& former, _Slide& now);   // on a cover or an end, however small
bool laysSketchesOnArt(_Slide& former, _Slide& now); // across the edges of a large disc, which holds most of the page
bool tearsSketches(_Slide& former, _Slide& now);     // or loses them, or lifts a landscape off its place

// To the free room of the new look, if there is any.
HRESULT moveCrossedSketches(_Slide& former, _Slide& now);
