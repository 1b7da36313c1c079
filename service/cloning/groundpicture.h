// What lies behind the texts of a page, as a small picture: enough to choose a colour that can be read on it.
#pragma once

#include "service/cloning/sourcedeck.h"

#include <QImage>

class GroundPicture
{
public:
    GroundPicture(const SlideFile& file, const PageLook& look);

    QColor average(const QRectF& box) const;
    QColor commonest(const QRectF& box) const;
    // The lowest contrast that the ink has anywhere in the box, but for a few specks.
    double contrastIn(const QRectF& box, const QColor& ink) const;
    // The ink as it can be read there, changed as little as possible. Where nothing can be read: the better of black
    // and white.
    QColor readable(const QColor& ink, const QRectF& box, double enough = readableContrast) const;
    void veil(const QRectF& box, const QColor& color); // of the colour's opacity

private:
    QRect pixelsOf(const QRectF& box) const;
    QVector<QColor> extremesOf(const QRectF& box) const;

    QSizeF m_page;
    QImage m_picture;
};

// A page's ground picture of which one tile covers the page is stretched over it from now on, so that the same part of
// it is seen when the page gets another form.
void stretchGround(const SlideFile& file, const QString& part);
