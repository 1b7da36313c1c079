// What users have arranged themselves: on covers and ends a photo by the speaker's name or a line high above the title,
// on all slides how large their pictures are.
#pragma once

class _Slide;

// Another look has moved a picture away or made it smaller, parted it from its words, or changed their order.
bool leavesOwnPlaces(_Slide& former, _Slide& now);
bool movesWords(_Slide& former, _Slide& now); // clearly to the side
