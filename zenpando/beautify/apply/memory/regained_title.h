// Designs break the titles of covers where their art begins, also on slides that it has left.
#pragma once

class _Slide;

// Inside the caller's step: a title that stood on one line does so again, where the page has room beside it.
void regainTitleLine(_Slide& former, _Slide& now);
