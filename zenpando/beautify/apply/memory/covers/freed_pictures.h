// Photos and signs that filled the places which an old layout had drawn for them.
#pragma once

class _Slide;

// Without these places they stand in line with the words: below them at their left, or beside them at their height.
void alignFreedPictures(_Slide& former, _Slide& now);
