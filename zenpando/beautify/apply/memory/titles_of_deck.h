// The slides of one deck, as they were and are. Titles that stood in one place would jump from slide to slide if only
// some had left it.
#pragma once

#include <vector>

class Shape;
class _Slide;

struct SlideBeforeAndNow {
    _Slide* former;
    _Slide* now;
};

// Inside the caller's step: those that stood in one place do so again, unless all have left it. They begin in line with
// what stands below them where they did on some of the slides, and the texts in their places go along.
void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides);

bool isInLineWithArt(const Shape& title); // a rule of the look below it, or a bar above
