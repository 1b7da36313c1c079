// Logos that came along stand free of the bars of a look.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <vector>

class _Slide;

namespace theme_template
{

// By a step that nobody notices: else this slide alone would go without the bar.
HRESULT moveLogosOffBars(_Slide& slide, const std::vector<QRectF>& bars);

} // namespace theme_template
