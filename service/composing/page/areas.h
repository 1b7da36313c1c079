// What a page is painted with, seen on a picture of it. Lines and letters are no areas.
#pragma once

#include <QColor>
#include <QImage>

QColor paperOf(const QImage& page);      // of most of it
double shareOfPaper(const QImage& page); // 0 to 1
// Dark blue, green and the like; invalid without any. `least`: of the page.
QColor darkPanelsOf(const QImage& page, double least = 0.015);
bool hasAreaOf(const QImage& page, const QColor& colour);
bool isBareWhite(const QImage& page); // white paper with nothing but words on it
