// Figures of a picture and what is drawn to it, as a lamp of a paper ball with its cap and cord.
#pragma once

#include <vector>

class Shape;

namespace BEAUTIFYDOCUMENT
{

// The shapes without words that hang on this picture or hold it: without them it would be half a thing.
std::vector<Shape*> drawnPartsOf(Shape& picture);

} // namespace BEAUTIFYDOCUMENT
