// A look has places for a subtitle, for names and for a date. What stands in them below the title of a cover keeps the
// order that it had from top to bottom.
#pragma once

class _Slide;

void regainOrder(_Slide& former, _Slide& now); // inside the caller's step, where there is room
