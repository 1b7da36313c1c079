// Pictures of parts that are made alike come in whatever size they were saved; on cards each fills a cell like the
// others.
#pragma once

#include "service/composing/rearranging/same_parts/same_parts_found.h"

#include <QColor>

// By how much each grows for that, as a whole. `isAbove`: side by side above their texts. Empty where they would still
// look uneven there.
QVector<double> growthToCells(const Drawing& drawing, const QVector<SameParts::Part>& parts, bool isAbove);

// Of pictures that nobody could tell from the page, and that would stand out from cards. Invalid without any.
QColor paperOf(const Drawing& drawing, const QVector<SameParts::Part>& parts);
