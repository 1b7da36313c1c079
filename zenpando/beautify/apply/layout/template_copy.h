// A template's slide as a guest behind the user's, where it takes his content before its shapes move over. Whoever
// inserts one deletes it within the same step.
#pragma once

#include "zenpando/document/recognition/recognition_store.h"

class _Slide;

// Null on failure. A design that comes along and that the document has already is used again.
_Slide* insertTemplateCopy(_Slide& userSlide, _Slide& templateSlide, bool bringsDesign);

// The recognition in force as it holds for the slide that is worked on, which is the given one or a copy of it. Null
// when it tells of another slide of the document, or of shapes that a design has replaced since.
BEAUTIFYDOCUMENT::RecognitionStore recognitionFor(const _Slide& given, _Slide& worked);
