// Numbers as a spreadsheet's format codes want them: "0.0%", "#,##0", "\"$\"0;-0", "m/d/yyyy".
#pragma once

#include <QString>

namespace chart
{

// Unknown codes and "General" give the plain number.
QString formattedNumber(double value, const QString& code);
bool isDateFormat(const QString& code);

} // namespace chart
