/*
 * Cuts from rectangles of art what the panels of a slide cover. Each panel works on what those
 * before it have left, and places with nothing left are dropped at the end.
 */
#include "zenpando/document/shapes/seen_art.h"

#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <array>

namespace BEAUTIFYDOCUMENT
{

// A panel that hides one end of it leaves the rest, one in its middle leaves all.
static QRectF partBeside(const QRectF& art, const QRectF& panel)
{
    const QRectF hidden = art & panel;
    if (hidden.isEmpty())
        return art;
    // What remains to the left, to the right, above and below. The partition moves empty sides to
    // the front and returns the others: with art from 0 to 100 and a panel over its end from 60,
    // the part from 0 to 60 is left.
    std::array sides{QRectF(art.topLeft(), QPointF(hidden.left(), art.bottom())),
                     QRectF(QPointF(hidden.right(), art.top()), art.bottomRight()),
                     QRectF(art.topLeft(), QPointF(art.right(), hidden.top())),
                     QRectF(QPointF(art.left(), hidden.bottom()), art.bottomRight())};
    const auto free = std::ranges::partition(sides, &QRectF::isEmpty);
    return free.empty() ? QRectF() : free.size() == 1 ? free.front() : art;
}

std::vector<QRectF> seenBesidePanels(std::vector<QRectF> art, SlideBase& slide)
{
    for (const Shape* panel : slide.shapes().range()) {
        const drawing::Fill fill = panel->fill();
        // Whatever lets art shine through or isn't an upright rectangle of plain colour by these
        // signs hides nothing.
        if (!isShown(*panel) || panel->drawing().hasText() || panel->rotation() != 0 ||
            fill.kind() != drawing::FillType::Solid || fill.color().transparency() > 0)
            continue;
        for (QRectF& one : art)
            one = partBeside(one, panel->frame());
    }
    std::erase_if(art, [](const QRectF& one) { return one.isEmpty(); });
    return art;
}

} // namespace BEAUTIFYDOCUMENT
