// The words of a cover or an end that stood beside or above the art of their page. Without it they would leave half a
// page empty.
#pragma once

class _Slide;

// Inside the caller's step: they take the room where the new look has nothing in its place.
void takeRoomOfArt(_Slide& former, _Slide& now);
