// Lines that stood close together below the title of a cover, and those that stood apart.
#pragma once

class _Slide;

// Inside the caller's step: where a look has put them into several texts, these keep the former distances, as far as
// there is room.
void regainGaps(_Slide& former, _Slide& now);
