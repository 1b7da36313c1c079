// Keeps texts readable and inside their room when they get a theme's fonts and places. All of it stands inside the
// caller's step.
#pragma once

#include "host/base/result.h"

#include <QHash>

class Shape;
class _Slide;

namespace theme_template
{

// Before the change: texts that fit now go on fitting.
void fitShapeTextToBoxes(_Slide& slide);

using TextFeet = QHash<int, double>; // how low texts reach, in points, by the ids of their shapes
TextFeet textFeetOf(_Slide& slide);

// After it: shapes grow and texts shrink for the fonts that they have now; no text runs off the slide, and no word of a
// label is broken. Texts that reached lower before may do so again.
void refitTexts(_Slide& slide, const TextFeet& before = {});

// All its sizes shrink alike, so that most of its letters are no larger than this. Points.
HRESULT limitFontSize(Shape& shape, float largest);
// A title in a new place: blanks that pushed its words about in the old one go, and what the user has typed as lines
// stays in them where somewhat smaller letters do that. The last one is no letter or two, nor a single short word.
void keepTypedLines(Shape& title);
void trimEmptyLastParagraphs(Shape& shape); // nobody sees them, but they make a text shrink

} // namespace theme_template
