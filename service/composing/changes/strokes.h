// Lines, curves and edges at words, however they are drawn: as it is painted, each crosses the outline of the words.
#pragma once

#include "service/painting/painters.h"

// How many there are. Some pixels wider ones count once.
int strokesAcross(const QVector<PaintedLine>& words, const QImage& painted, const QSizeF& page);

// Of the side of the words that is the least on their ground: how much of it lies in other colours, right beside them.
double outsideOfGround(const QRectF& words, const QImage& painted, const QSizeF& page);
