// Shapes and layouts that come over from another slide or presentation. Copies follow the target's theme and stand
// above everything that is there. They never touch the user's clipboard.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

class SlideRange;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

drawing::AbstractShape* copyShapeToSlide(_Slide* slide, drawing::AbstractShape* shape); // null on failure
// Selects the copies. Whoever takes their range keeps the user's selection as it is.
HRESULT pasteToSlideAndSelect(_Slide* slide, const ShapeRange& source, ShapeRange* copies = nullptr);

// The placeholder becomes an ordinary shape with the same content, animations and connectors. Null when that fails;
// then all is as it was.
Shape* replacePlaceholderByCopy(Shape* placeholder);

// Gives the slide's master the layouts of the given slides, each once; one with the same name counts as the same.
HRESULT copyMissingLayouts(_Slide* slide, const SlideRange& sources);

} // namespace BEAUTIFYDOCUMENT
