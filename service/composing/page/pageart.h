// What a page itself shows below a slide's content: ornaments, logos, footers. It has to stay in sight.
#pragma once

#include "service/painting/painters.h"

#include <QPoint>
#include <QTransform>

#include <vector>

class PageArt
{
public:
    // `bare`: the page without the content but for its headline, `users`: the slide as somebody has made it. What that
    // hides doesn't count, nor do patterns and photos that fill the page. `texts`: where the page has words of its own.
    PageArt(const QImage& bare, const PaintedSlide& users, const QSizeF& page, const QRectF& headline,
            const QVector<QRectF>& texts);

    bool isHiddenBy(const QRectF& area) const; // something opaque there
    bool hasWordsIn(const QRectF& area) const;

private:
    struct Outline {
        QPoint at;
        QPoint step; // to the other side
        QRgb colours[2];
    };

    int outlinesIn(const QRect& place) const;

    QTransform m_toPixels;
    int m_width;
    QVector<QRect> m_texts; // in pixels
    std::vector<Outline> m_outlines;
};
