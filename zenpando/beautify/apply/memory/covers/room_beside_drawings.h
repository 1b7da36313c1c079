#pragma once

class _Slide;

// Inside the caller's step: a design has words in the middle of the page. Where these come close to what the user has
// drawn beside them, they go to the middle of the room that it leaves.
void takeRoomBesideDrawings(_Slide& former, _Slide& now);
