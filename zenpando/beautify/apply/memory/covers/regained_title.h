// Designs break the titles of covers where their art begins, also on slides that it has left.
#pragma once

class _Slide;

// Inside the caller's step: a title that stood on one line does so again where the page has room beside it, or takes
// two.
void regainTitleLine(_Slide& former, _Slide& now);
// One that stood on more lines, apart from a photo, does so again where it would run up to this now. One that the look
// has moved towards the photo goes back with all words.
void keepAirBesideTitle(_Slide& former, _Slide& now);
