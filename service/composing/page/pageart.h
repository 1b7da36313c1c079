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

    // Something opaque there. `former`: where it was; of a faint pattern that it hid there it may hide more.
    bool isHiddenBy(const QRectF& area, const QRectF& former = {}) const;
    bool hasWordsIn(const QRectF& area) const;

private:
    struct Outline {
        QPoint at;
        QPoint step; // to the other side
        QRgb colours[2];
        int strength() const; // of 255
    };

    int outlinesIn(const QRect& place, int least = 0) const;

    QTransform m_toPixels;
    int m_width;
    QVector<QRect> m_texts;                    // in pixels
    std::vector<Outline> m_outlines, m_hidden; // by what somebody has put there
};
