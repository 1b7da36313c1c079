// What a page is painted with, seen on a picture of it. Lines and letters are no areas.
#pragma once

#include <QColor>
#include <QImage>

QColor paperOf(const QImage& page);      // of most of it
double shareOfPaper(const QImage& page); // 0 to 1
QColor darkPanelsOf(const QImage& page); // dark blue, green and the like; invalid without any
bool hasAreaOf(const QImage& page, const QColor& colour);
bool isBareWhite(const QImage& page); // white paper with nothing but words on it
