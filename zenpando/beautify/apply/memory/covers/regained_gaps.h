// Lines that stood close together below the title of a cover, and those that stood apart.
#pragma once

#include <functional>

class _Slide;

// A design has a place for the date far below the title, with others between them. The first text below the title
// takes the highest of these that nothing stands in, before it grows where it has more room. Inside the caller's step.
void closeUpToTitle(_Slide& slide);

// A place for two lines, which begin at its top, leaves a gap below a title of one. What stands below comes up by what
// is missing, wherever the words come from: the same look is the same the next time. Inside the caller's step.
void closeGapOfShortTitle(_Slide& slide);

// Inside the caller's step: the title and all above it come down by as much, but no closer to the words below than they
// stood.
void lowerToWordsBelow(_Slide& former, _Slide& now, double way);

// Inside the caller's step: where a look has put them into several texts, these keep the former distances, as far as
// there is room.
void regainGaps(_Slide& former, _Slide& now);
bool areGroupsJoined(_Slide& former, _Slide& now); // lines that stood clearly apart

// The same within its texts alone, for a slide that keeps no copy of how it was.
std::function<void(_Slide& now)> airOfCover(_Slide& former);
