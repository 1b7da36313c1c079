// Units of diagrams keep in their tags which theme colours they used when they came, so that a later change of colours
// finds each one's role again.
#pragma once

class _Slide;

namespace BEAUTIFYDOCUMENT
{

// Writes what isn't written yet. Stands inside the caller's step.
void recordSlideSchemeColors(_Slide* slide);

} // namespace BEAUTIFYDOCUMENT
