// Covers and ends that their user has arranged: a photo by the speaker's name, a line high above the title.
#pragma once

class _Slide;

// Another look has moved a picture away or made it smaller, parted it from its words, or changed their order.
bool leavesOwnPlaces(_Slide& former, _Slide& now);
bool movesWords(_Slide& former, _Slide& now); // clearly to the side
