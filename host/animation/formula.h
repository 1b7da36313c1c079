// The formulas of animation values: "#ppt_x+0.25", "2/3*#ppt_w", "#ppt_h*sin(2*pi*$)".
#pragma once

#include <QHash>
#include <QString>

#include <optional>

namespace animation
{

// Names without a value, and texts that are no formulas, give nothing.
std::optional<double> evaluate(const QString& formula, const QHash<QString, double>& values);

} // namespace animation
