/*
 * Finds how far the box of a drawing can grow on its page before it meets something else. Shapes
 * that are not part of the drawing are first turned into blocked areas, with some distance added.
 * Then the sides move outwards in small steps, lower and upper before right and left, as long as
 * the next strip is free. Shapes that already overlap the drawing are noted in m_among on the way.
 */
#include "service/composing/tidying/growth/page_filler.h"

#include "service/package/geometry.h"

QRectF PageFiller::freeAround(const QRectF& used)
{
    constexpr double margin = 0.05;                  // of the page
    constexpr double belowHeadline = 30, clear = 14; // points
    constexpr double step = 3;
    const QRectF inner = within(margin);
    // An empty result means no room: there is nothing to grow, or the drawing reaches more than 2
    // scaled points beyond the page.
    if (used.isEmpty() || !holds(grown(m_page, 2 * m_scale), used))
        return {};
    QVector<QRectF> others;
    const Passages& title = m_drawing.order.drawing.title;
    const int headline = title.isEmpty() ? -1 : title.first().parts.first().shape;
    for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
        const SlideShape& one = at(shape);
        if (m_drawing.order.drawing.body.contains(m_drawing.topOf(shape)) || !m_drawing.isSeen(shape) ||
            m_drawing.order.drawing.grounds.contains(m_drawing.topOf(shape)))
            continue;
        const QRectF box = m_drawing.shownBox(shape);
        if (holds(box, used))
            continue;                          // a panel, whose edges the ground shows
        // Shrunk by 1, so that a shape merely touching the drawing does not count. For one that
        // does overlap, the whole page above or below the drawing is blocked, which stops growth
        // on that side.
        if (grown(box, -1).intersects(used)) { // such as a headline beside which the drawing has a corner
            m_among += shape;
            if (box.center().y() < used.center().y())
                others += QRectF(0, 0, m_page.width(), used.top());
            else
                others += QRectF(0, used.bottom(), m_page.width(), m_page.height());
            continue;
        }
        QRectF taken = grown(box, (shape == headline ? belowHeadline : clear) * m_scale);
        // Text above blocks the full width of the page, not just its own. With its lower edge at
        // 80, the drawing's top at 100 and a scale of 1, the blocked area ends at 94, and the top
        // moves up two steps to 94.
        if (one.hasText() && box.bottom() <= used.top() + 1) // what is near already comes no nearer
            taken = {0, 0, m_page.width(), std::min(taken.bottom(), used.top())};
        else if (one.hasText() && box.top() >= used.bottom() - 1)
            taken = {0, std::max(taken.top(), used.bottom()), m_page.width(), m_page.height()};
        others += taken;
    }
    // It keeps away from the page's own rules, bands and art.
    const auto isFree = [&](const QRectF& strip, const QPointF& ahead) {
        // Looking ahead by `clear` ends the growth before an edge in the background gets that
        // near, not only once it is reached.
        return inner.contains(strip) && m_calm.hasNoEdgeIn(strip | strip.translated(ahead * m_scale)) &&
               std::none_of(others.begin(), others.end(), [&](const QRectF& other) { return other.intersects(strip); });
    };
    QRectF free = used;
    const double by = step * m_scale;
    // Cut to the inner page, since strips as wide as a drawing that overhangs the margin would
    // never lie within it.
    const QRectF within = used & inner;
    while (free.bottom() + by < inner.bottom() &&
           isFree({within.left(), free.bottom(), within.width(), by}, {0, clear}))
        free.setBottom(free.bottom() + by);
    while (free.top() - by > inner.top() && isFree({within.left(), free.top() - by, within.width(), by}, {0, -clear}))
        free.setTop(free.top() - by);
    // The sides are tried over the full new height, so height gained first can cost width: a shape
    // beside the added part stops them as well.
    const QRectF high = free & inner;
    while (free.right() + by < inner.right() && isFree({free.right(), high.top(), by, high.height()}, {clear, 0}))
        free.setRight(free.right() + by);
    while (free.left() - by > inner.left() && isFree({free.left() - by, high.top(), by, high.height()}, {-clear, 0}))
        free.setLeft(free.left() - by);
    if (free.left() - by > inner.left() && m_drawing.keepsLeft(used)) // art stands there
        free.setLeft(used.left());
    return m_drawing.inLineWithHeadline(free, used);
}
