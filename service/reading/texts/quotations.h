// Words that somebody said, with a short line below that names who it was or where they stand.
#pragma once

#include "service/reading/reading.h"

bool isQuotationWithSource(const QString& text); // of two lines
// Makes one item of each two.
void joinSources(const SlideContent& content, QVector<SlideItem>& items);
