// How the lines of a cover stand to each other and to its logo.
#pragma once

class _Slide;

// Inside the caller's step: where a look has put them into several texts, these keep the former distances, as far as
// there is room.
void regainGaps(_Slide& former, _Slide& now);

// The same for a logo that stood in one column with the title, which a look has put in the middle.
void centreLogoAboveTitle(_Slide& former, _Slide& now);
