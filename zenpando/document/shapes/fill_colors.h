// The colours of a fill, whatever its kind.
#pragma once

#include "host/drawing/fill.h"

#include <functional>
#include <optional>
#include <vector>

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

std::vector<drawing::Color> colorsOf(const drawing::Fill& fill); // none of a picture

std::optional<QRgb> plainColor(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme);
std::optional<QRgb> opaqueColor(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme); // plain, too

// Each colour becomes what it is mapped to: that of a plain fill, both of a pattern, all stops of a gradient.
drawing::Fill withColors(drawing::Fill fill, const std::function<drawing::Color(const drawing::Color&)>& next);

} // namespace BEAUTIFYDOCUMENT
