// The title of a new slide stands where the slides around have theirs, in their letters, whether those are titles of
// their layouts or were typed into text boxes.
#pragma once

#include "host/base/result.h"

class Shape;
class _Slide;
struct Neighbours;

bool hasHeading(_Slide& slide); // at its top

// Those that stand where their layouts have them don't tell where that of another layout should.
enum class TellingTitles { All, Moved };

// What the nearest one has in common with another. Stands inside the caller's step.
HRESULT takeTitleOf(const Neighbours& neighbours, Shape& title, TellingTitles telling = TellingTitles::All);
