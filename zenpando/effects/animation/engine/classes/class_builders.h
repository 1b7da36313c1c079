// Animations that do more than give effects to the user's shapes: they add shapes of the template, or put the user's
// content into them. All of it stands inside the caller's step, which takes a failure back.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"
#include "host/document/shaperange.h"

class _Slide;

// The template's decorations come below the shapes, in their size (class 1).
HRESULT placeDecorationShape(_Slide* slide, _Slide* templateSlide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
// The template's pen writes along the first shape's text (class 25).
HRESULT attachDecorationPenPath(_Slide* slide, _Slide* templateSlide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

// Lays the shapes over each other, ordered by their size. Pictures take the size of the middle one (class 17).
HRESULT stackShapesAtCentre(_Slide* slide, BEAUTIFYDOCUMENT::DrawingShapes& shapes);

// Titles and subtitles get the effects of the template's, and copies of themselves for its decorations (classes 22 and
// 24). With the flag a copy takes its decoration's text colour.
HRESULT animateLetterGroups(_Slide* slide, _Slide* templateSlide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes,
                            bool takesTextColour);

// Pictures move into the frames that were copied from the template; the shapes go (class 20). Where there are too few
// frames, more follow in their rhythm, and with each click all pictures move on by one.
HRESULT replaceShapesWithTemplate(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes, const ShapeRange& frames);

// Each text, or each top-level paragraph of a single one, moves into a copy of the template's shapes (classes 18, 19).
HRESULT animateParagraphGroups(_Slide* slide, _Slide* templateSlide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

// Titles come letter by letter (class 23).
HRESULT animateCharacterPieces(_Slide* slide, _Slide* templateSlide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
