// Small signs before the names of a cover or an end, or above its headline. Its new look has places for the words
// alone.
#pragma once

class _Slide;

// Inside the caller's step, when the words have their places and sizes: beside the same words, in their colour. Names
// that stood in one row do so again.
void regainIcons(_Slide& former, _Slide& now);
