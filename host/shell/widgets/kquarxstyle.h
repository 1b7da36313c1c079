// Sizes on the screen of the current main window: 1.0 at 96 dots an inch. The functions take and give doubles;
// whoever needs whole pixels cuts them.
#pragma once

#include <QFont>
#include <QMarginsF>
#include <QPointF>
#include <QRectF>
#include <QSizeF>

class KQUARXStyle
{
public:
    static double dpi();
    static double dpiScaled(double value) { return value * dpi(); }
    static QSizeF dpiScaledSize(const QSizeF& size) { return size * dpi(); }
    static QPointF dpiScaledPoint(const QPointF& point) { return point * dpi(); }
    static QRectF dpiScaledRect(const QRectF& rect);
    static QMarginsF dpiScaledMargins(const QMarginsF& margins) { return margins * dpi(); }
    static double uiFontDpiScaled(double pixels) { return dpiScaled(pixels); }
    static int pixelMetric(int number); // 0 for a number without a meaning

    // For tests: the same answer whatever the screen says; 0 = ask the screen again.
    static void setDpiForTests(double dpi);
};

using KQuarxStyle = KQUARXStyle;
using KLiteStyle = KQUARXStyle;
