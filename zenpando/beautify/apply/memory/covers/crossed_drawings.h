// Whether ornaments of a new look lie across something that stood free on the former slide.
#pragma once

class _Slide;

bool crossesDrawings(_Slide& former, _Slide& now); // large ones
bool crossesSketches(_Slide& former, _Slide& now); // on a cover or an end, however small
