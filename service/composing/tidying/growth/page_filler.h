// What all ways to let a drawing fill its page start from.
#pragma once

#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include <algorithm>

class PageFiller
{
protected:
    // `bare`: the page without the drawing.
    PageFiller(Drawing& drawing, const QImage& bare)
        : m_drawing(drawing)
        , m_calm(bare, drawing.page)
        , m_page(drawing.page)
        , m_scale(drawing.scale)
    {
    }
    ~PageFiller() = default;

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // The sheet without margins, which are shares of the page.
    QRectF within(double margin) const
    {
        constexpr double widest = 2; // page, against its height
        const double atSides = margin * std::min(m_page.width(), widest * m_page.height());
        QRectF inner = m_drawing.sheet.adjusted(atSides, margin * m_page.height(), -atSides, -margin * m_page.height());
        inner.setLeft(std::max(inner.left(), m_drawing.leftOfHeadlineBesideBar()));
        return inner;
    }

    // What a drawing that takes that place could grow into at all sides, up to others, edges on the page and margins.
    QRectF freeAround(const QRectF& used);

    void setAreaAround(const QRectF& drawn)
    {
        const QRectF belowTitle(0, m_drawing.room.top(), m_page.width(), m_page.height());
        m_drawing.area = (m_drawing.withinMargins() & belowTitle) | drawn;
    }

    Drawing& m_drawing;
    const CalmGround m_calm;
    const QRectF m_page;
    const double m_scale;
    QVector<int> m_among; // that stay, in a corner that the drawing leaves free
};
