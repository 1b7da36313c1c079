// Boxes that lines lead to from other boxes: parts of a drawing, however large their words are.
#pragma once

#include "service/reading/slidecontent.h"

QVector<int> joinedBy(const SlideContent& content, int line, const QVector<int>& shapes);
// Those among the shapes at which such a line ends.
QVector<int> joinedAmong(const SlideContent& content, const QVector<int>& shapes);
bool mayBeJoined(const SlideContent& content); // there are enough texts and lines for that
