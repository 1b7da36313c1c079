// How large letters and ornaments are beside each other, as anybody sees it. An arrangement may let all of them grow,
// but no note past what it explains, and no small figure past the words that it adorns.
#pragma once

#include "service/composing/changes/harm.h"

using Growths = QHash<int, double>; // against the user's slide, by shape id

// The most that those may have grown which have grown more than that.
Growths outgrown(const LaidOutSlide& before, const LaidOutSlide& after);

// Half of what the letters of these texts have clearly grown by, and the others' by no more.
Growths halfOfGrowth(const QSet<int>& texts, const PaintedLines& before, const PaintedLines& after);

// For slides that are set anew: most words are smaller on the page than they were, and not large. `scale`: of letters.
bool shrinksLetters(const PaintedLines& before, const PaintedLines& after, double scale);

// Lines that stand on new panels reach their edges, or over them.
bool leavesPanels(const LaidOutSlide& before, const LaidOutSlide& after);

// Words on new panels reach almost to their edges.
bool fillsPanels(const LaidOutSlide& before, const LaidOutSlide& after);
