// The colours of a fill, whatever its kind.
#pragma once

#include "host/drawing/fill.h"

#include <functional>
#include <vector>

namespace BEAUTIFYDOCUMENT
{

std::vector<drawing::Color> colorsOf(const drawing::Fill& fill); // none of a picture

// Each colour becomes what it is mapped to: that of a plain fill, both of a pattern, all stops of a gradient.
drawing::Fill withColors(drawing::Fill fill, const std::function<drawing::Color(const drawing::Color&)>& next);

} // namespace BEAUTIFYDOCUMENT
