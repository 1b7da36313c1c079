// Texts of one kind look alike after an apply. They stand inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/shapes/drawing_shapes.h"

class _Slide;

// Twips. No text is made smaller; one that needs it shrinks by itself, if it did so before.
enum SmallestSize : int { SmallestInDiagram = 80, SmallestInLayout = 200 };

// Titles, subtitles and texts take the sizes, level by level, of the smallest one of their unit type.
HRESULT unifyUnitFontSizes(const BEAUTIFYDOCUMENT::DrawingShapes& shapes, SmallestSize smallest);

// The same for what stands in places for points, but no text has its lines closer together than the others either.
// They are as large as the user's text was, where there is room.
HRESULT setItemTextsAlike(_Slide& slide, float formerSize);
// So are those below headings, which stay no smaller than their texts.
HRESULT growHeadedTexts(_Slide& slide, float formerSize);
// In another look, headings that had to shrink are as large as their texts again, which may give them room and a point
// or two.
HRESULT raiseHeadings(_Slide& slide, float formerSize);
// And those that stand alone in their design, as far as its title stays the largest.
HRESULT growPlainTexts(_Slide& slide, float formerSize);
// By a point, as long as none gets smaller than the least.
HRESULT shrinkItemTexts(_Slide& slide, float least, bool* areSmaller);
// The only text of a slide grows less where its lines keep their air by that, and no more of them than before are left
// with a word or two.
HRESULT loosenLoneText(_Slide& slide, float formerSize, int formerShortLines);

// Both of what stands beside the title.
float usualTextSize(_Slide& slide); // of most letters, as shown; twips
int shortLineCount(_Slide& slide);

// In the one family of diagrams that has room for it, a text of three lines or more makes its shape grow.
HRESULT fitDiagramTextAutoSize(_Slide& slide);
