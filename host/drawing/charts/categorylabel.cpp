/*
 * Writes a category that reads as a number in the format of its axis or, where the axis has none,
 * of its source; other text stays as it is.
 */
#include "host/drawing/charts/categorylabel.h"

#include "host/drawing/numberformat.h"

namespace chart
{

QString categoryLabel(const Series& series, const Axis* axis, int index)
{
    const QString text = series.categories.value(index);
    const bool isFromSource = !axis || axis->formatFromSource || axis->format.isEmpty();
    const QString format = isFromSource ? series.categoryFormat : axis->format;
    bool isPlainNumber = false;
    const double number = text.toDouble(&isPlainNumber);
    return isPlainNumber && !format.isEmpty() ? formattedNumber(number, format) : text;
}

} // namespace chart
