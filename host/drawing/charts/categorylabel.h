// What a chart writes below its categories.
#pragma once

#include "host/drawing/charts/chartmodel.h"

namespace chart
{

// By the format of the axis, which may be null. Empty when the series doesn't name that category.
QString categoryLabel(const Series& series, const Axis* axis, int index);

} // namespace chart
