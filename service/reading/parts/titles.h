// Which text is the title of a slide, also where no placeholder says so.
#pragma once

#include "service/reading/slidecontent.h"

constexpr int longestTitle = 130; // widths, in Latin letters

// One of these shapes, or the member of a group that says little more; -1 for none.
int findTitle(const SlideContent& content, const QVector<int>& shapes);
bool isCount(const QString& text); // "02", "Part 2"
