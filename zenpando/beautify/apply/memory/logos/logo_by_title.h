#pragma once

class _Slide;

// Inside the caller's step: a logo that stood above the title of a cover, and had to leave to below it, stands there
// again where the words can go down for it.
void putLogoAboveTitle(_Slide& former, _Slide& now);
// Inside the caller's step: where a look has moved the title of a cover, the user's logo above or below it stays in one
// line with it, as far as there is room. So does what he has drawn above it.
void keepLogoByTitle(_Slide& former, _Slide& now);
