#pragma once

class _Slide;

// Inside the caller's step: where a look has moved the title of a cover, the user's logo above or below it stays in one
// line with it, as far as there is room.
void keepLogoByTitle(_Slide& former, _Slide& now);
