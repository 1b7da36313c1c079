// Designs break the titles of covers where their art begins, also on slides that it has left.
#pragma once

#include <vector>

class _Slide;

// Inside the caller's step: a title that stood on one line does so again where the page has room beside it, or takes
// two.
void regainTitleLine(_Slide& former, _Slide& now);
// One that stood on more lines, apart from a photo, does so again where it would run up to this now. One that the look
// has moved towards the photo goes back with all words.
void keepAirBesideTitle(_Slide& former, _Slide& now);

// The same for the slides of one deck, as they were and are: their titles began in line with what stands below them on
// some of them, and begin a little further in. Those that stood in one place do so again, unless all have left it.
struct SlideBeforeAndNow {
    _Slide* former;
    _Slide* now;
};
void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides);
