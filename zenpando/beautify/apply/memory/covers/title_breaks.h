// Chinese titles may be broken between any two letters.
#pragma once

class _Slide;

// Inside the caller's step: one on two lines is broken between its phrases, where both have room.
void breakTitleBetweenPhrases(_Slide& slide);
