// Places and pictures compared with tolerances.
#pragma once

#include <QImage>
#include <QRectF>

bool isRectMostlyInside(const QRectF& inner, const QRectF& outer);
bool isNearlyEqualRelative(double a, double b, double size, double tolerance); // a share of the size

// Equal ones; or both as large as slides, about of one size, and nearly all pixels equal.
bool isImageSimilar(const QImage& a, const QImage& b);
