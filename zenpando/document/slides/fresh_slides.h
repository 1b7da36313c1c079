// Slides that nobody has touched since their presentation was made. Numbers count from 1.
#pragma once

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

bool slideHasNoAnimation(_Presentation* presentation, int number);
// Like a title slide that has just been added beside it.
bool slideMatchesFreshSlide(_Presentation* presentation, int number);

// Makes room when a title slide has come from a template: an untouched one goes, one with another layout moves
// behind the next slide. True when one of the two happened. Stands inside the caller's step.
bool removeUntouchedTitleSlide(_Presentation* presentation, int number);

} // namespace BEAUTIFYDOCUMENT
