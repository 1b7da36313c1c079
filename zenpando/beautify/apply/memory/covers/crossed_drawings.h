// Drawings that a new look harms: its ornaments lie across what stood free on the former slide, or parts of a sketch
// come apart. Sketches can move out of the way.
#pragma once

#include "host/base/result.h"

class _Slide;

bool crossesDrawings(_Slide& former, _Slide& now); // large ones
bool crossesSketches(_Slide& former, _Slide& now); // on a cover or an end, however small
// Tears or loses them, lifts a landscape off its place, or lays them across the edges of the look's art.
bool spoilsSketches(_Slide& former, _Slide& now);

// To the free room of the new look, if there is any.
HRESULT moveCrossedSketches(_Slide& former, _Slide& now);
