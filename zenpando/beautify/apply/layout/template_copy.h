// A template's slide as a guest behind the user's, where it takes his content before its shapes move over. Whoever
// inserts one deletes it within the same step.
#pragma once

#include "zenpando/document/recognition/recognition_store.h"

#include "host/document/shaperange.h"

#include <QRectF>

class _Slide;

// Null on failure. A design that comes along and that the document has already is used again.
_Slide* insertTemplateCopy(_Slide& userSlide, _Slide& templateSlide, bool bringsDesign);

// Its shapes and tags on a new slide of the user's design.
_Slide* insertRebuiltCopy(_Slide& userSlide, _Slide& templateSlide, ShapeRange::Look look);

// Keeps the slide's content within what the template's slide allows. For a diagram that was moved: the room that it had
// on the template's copy and the one that it has now, in twips.
HRESULT fitToConstraint(_Slide& slide, _Slide& templateSlide, const QRectF& from = {}, const QRectF& to = {});

// The recognition in force as it holds for the slide that is worked on, which is the given one or a copy of it. Null
// when it tells of another slide of the document, or of shapes that a design has replaced since.
BEAUTIFYDOCUMENT::RecognitionStore recognitionFor(const _Slide& given, _Slide& worked);
