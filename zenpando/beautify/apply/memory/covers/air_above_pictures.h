#pragma once

class _Slide;

// Inside the caller's step: words of a cover that stood a line above a picture, and have slid down to it in the places
// of a look, go up again together, with the rule of the look.
void keepAirAbovePictures(_Slide& former, _Slide& now);
