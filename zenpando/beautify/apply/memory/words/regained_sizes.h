// The few words of a cover or an end are made for a design's own letters, and were often larger before.
#pragma once

#include "host/base/result.h"

#include <QHash>

class Shape;
class _Slide;

using TextSizes = QHash<QString, double>; // of paragraphs, by their words

// As they are, or as they were before the looks that the slide has had, unless they were changed since then.
TextSizes sizesBeforeLooks(_Slide& slide);

// Inside the caller's step: as large as they were, as far as there is room beside all else. The texts
// remember the sizes for the next look. A title may take as many lines for that as it had.
void regainSizes(const TextSizes& former, _Slide& now, int linesOfTitle = 0);

// Lines below the first one of a heading that were smaller are so again.
void regainSteps(_Slide& former, _Slide& now);

// Lines of one text that a look has parted are as large as each other again.
void levelLines(_Slide& former, _Slide& now);

// Bold words among others are so again where the look has made all alike.
void regainWeights(_Slide& former, _Slide& now);
// So is a bold line among plain ones below the title.
void regainStress(_Slide& former, _Slide& now);

// Inside the caller's step: the words of a text stay where they begin, or about their middle.
HRESULT changeWidth(Shape& text, double more);

// Inside the caller's step: the letters of a label, and most of all of a title, shrink until no line begins within a
// word.
void keepWordsWhole(Shape& label);
