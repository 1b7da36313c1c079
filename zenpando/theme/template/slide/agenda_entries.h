// What the entries of an agenda say beside their words. All changes stand inside the caller's step.
#pragma once

#include <QString>

class SlideRecContext;
class _Slide;

namespace theme_template
{

// The entry that shows where the talk stands: it alone is heavier than the others, or it or its box has another colour.
// Empty without one.
QString currentEntryOf(_Slide& slide, const SlideRecContext* reading = nullptr);
void markEntry(_Slide& slide, const QString& words); // bold, in an accent, or on a card in other colours

int firstNumberOf(_Slide& slide);     // that the entries show, beside their words or before them; 0 without one
void dropTypedNumbers(_Slide& slide); // where the theme has numbers of its own

} // namespace theme_template
