// Words that stood out from others by their size, or were larger.
#pragma once

class _Slide;

// The few words of a cover or an end are small letters now, or what was the largest text by far isn't any more.
bool losesHeading(_Slide& former, _Slide& now);
bool shrinksWords(_Slide& former, _Slide& now); // to about half of their size
