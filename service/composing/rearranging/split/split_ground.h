// Where the ground of a slide lets a panel reach up to the page's edges.
#pragma once

#include <QImage>
#include <QRectF>
#include <QTransform>

class SplitGround
{
public:
    SplitGround(const QImage& bare, const QRectF& page);

    // That part of the page, which also takes what is free above and below it: from the headline or a band to the
    // page's foot. Empty where something stands in its way.
    QRectF panelFrom(const QRectF& part, double top, bool goesUp = true, bool goesDown = true) const;
    bool isFree(const QRectF& area) const;
    bool isBareAbove(double bottom, const QRectF& headline) const; // but for its words

private:
    bool isCalm(const QRect& pixels, const QColor& ground) const;
    QColor groundOf(const QRect& pixels) const;

    const QImage& m_bare;
    QTransform m_toPixels;
    double m_clear;
};
