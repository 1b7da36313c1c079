// Points in rows below each other, once they are painted: only then it is known how many lines their words take.
#pragma once

#include "service/composing/setting/composition.h"
#include "service/matching/plan.h"

struct PaintedSlide;

// What the words of each row take; nothing where all rows have about as much air.
QVector<double> unevenRows(const QVector<PlannedRow>& rows, const PaintedSlide& painted, const Heights& texts);

// Shares the same room out anew: each row gets what its words take, and all as much air.
void fitRows(Plan& plan, const QVector<double>& words);
