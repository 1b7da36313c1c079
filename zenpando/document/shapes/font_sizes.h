// Texts that belong together and look alike. They stand inside the caller's step.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

namespace BEAUTIFYDOCUMENT
{

// The titles among the units get one size, and so do their texts.
HRESULT unifyTitleAndBodyFontSizes(const DrawingShapes& units);
// The largest size in which each text fits into its shape. When that gets hard to read, only the texts take it that
// don't fit otherwise. Texts that shrink by themselves or have several sizes stay as they are; example texts of
// templates don't count.
HRESULT unifyAutoFitFontSize(const DrawingShapes& shapes);

} // namespace BEAUTIFYDOCUMENT
