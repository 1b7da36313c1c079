// A title at the foot of a cover or an end, with the lines that lead to it above. Looks have their titles in the
// middle, for lines below them, and would leave half a page empty.
#pragma once

class _Slide;

// Inside the caller's step: all go down to where they stood, with the rule of the look.
void lowerTitleToFoot(_Slide& former, _Slide& now);
