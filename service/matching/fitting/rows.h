// Points of a list are seldom alike. In rows below each other each gets the height that its text needs.
#pragma once

#include "service/matching/fitting/textfit.h"

// Gives the texts their places in such rows, and their size. Answers the rows, by item; nothing when the items are no
// rows, or when even so their letters would be smaller than the user's.
QVector<PlannedRow> setInRows(const SlideContent& content, const QRectF& room, QVector<PlannedText>& headings,
                              QVector<PlannedText>& texts, TextFitter& fitter);
