/*
 * Lays a plain panel below the drawing where a chart, diagram or picture that lets the ground show
 * through stands on restless art. laySheet() first rules out slides that don't qualify, then fits
 * the panel between title, footers and page edge. Only once its inside proves large enough does it
 * add the panel and pass the new ground on to the inks and the room.
 */
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QPainter>

using Kind = SlideShape::Kind;

bool Drawing::isCrossedByArt(const CalmGround& calm) const
{
    constexpr double least = 0.04; // of the page
    return std::any_of(body.begin(), body.end(), [&](int shape) {
        const SlideShape& one = at(shape);
        const bool showsPage = one.kind == Kind::Chart || one.kind == Kind::Diagram || one.kind == Kind::Picture;
        return showsPage && !one.isHidden && areaOf(one.box) > least * areaOf(page) && showsGround(one) &&
               !calm.isCalmIn(boxes[shape]);
    });
}

bool Drawing::laySheet()
{
    constexpr double padding = 14, least = 6; // points
    constexpr double leastScale = 0.96;
    const QRectF used = shownArea();
    const QColor ground = bare.isNull() ? QColor() : order.inks.groundOf(used);
    if (bare.isNull() || order.drawing.isCover() || !order.drawing.grounds.isEmpty() || order.drawing.title.isEmpty() ||
        order.inks.theme().isDark() || contrast(ground, Qt::white) > contrast(ground, Qt::black))
        return false;
    const CalmGround calm(bare, page, 1.15);
    if (!isCrossedByArt(calm))
        return false;
    const QRectF words = letters[order.drawing.title.first().parts.first().shape];
    if (words.center().y() > used.top())
        return false;
    // The panel reaches 14 points beyond the content but stays 6 points inside the page, both
    // times the scale.
    sheet = (order.area | grown(used, padding * scale)) & grown(page, -least * scale);
    sheet.setTop(std::max(sheet.top(), std::min(words.bottom() + least * scale, used.top())));
    for (const int footer : order.drawing.footers + order.drawing.fixed) // beside it, or on it
        if (const QRectF& line = letters[footer]; line.intersects(sheet) && !sheet.contains(line) && isSeen(footer))
            sheet.setBottom(line.top() > used.bottom() + least * scale ? line.top() - least * scale : line.bottom());
    sheet &= page;
    if (page.bottom() - sheet.bottom() < padding * scale)
        sheet.setBottom(page.bottom());
    // Content that would have to shrink below 96 percent, say from 800 points to less than 768, is
    // worth more than the panel.
    const QRectF inner = sheet.adjusted(padding * scale, least * scale, -padding * scale, -least * scale);
    if (std::min(inner.width() / used.width(), inner.height() / used.height()) < leastScale) {
        sheet = {};
        return false;
    }
    addPanel(sheet, lookOfPanel("bg1"));
    // The panel is painted into the bare page before the inks are made from it, or they would
    // still measure the art.
    QPainter(&bare).fillRect(transformBetween(page, bare.rect()).mapRect(sheet), order.inks.theme().color("bg1"));
    order.inks = Inks(order.inks.theme(), page.size(), bare);
    order.inks.takeColoursOf(content);
    room = inner;
    return true;
}
