/*
 * Finds the rectangles in which shapes can be seen, remembers them and gathers shapes that lie
 * close together. takeCluster asks SeenRects for the same shapes again and again, so each is
 * measured once.
 */
#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/shape_geometry.h"

namespace BEAUTIFYDOCUMENT
{

QRectF seenRect(Shape& shape)
{
    drawing::AbstractShape& drawn = shape.drawing();
    if (shape.visible() != TriTrue || (shape.isPlaceholder() && !placeholder::hasContent(shape)))
        return {};
    // Without fill and line the box itself is invisible, and just its letters count.
    const bool showsOnlyText =
        drawn.textBody() && shape.fillFormat().visible() != TriTrue && shape.lineFormat().visible() != TriTrue;
    if (showsOnlyText && !drawn.hasText())
        return {};
    // The text rectangle is relative to the shape, hence the shift. Turned text takes the outer
    // bounds below instead.
    if (showsOnlyText && drawn.rotation() == 0)
        return rectTwipsToPoints(drawn.textBody()->textRectangle()).translated(shape.frame().topLeft());
    return rectTwipsToPoints(drawing::CalcOutRect(drawn)).adjusted(-0.5, -0.5, 0.5, 0.5); // lines have no width
}

std::vector<QRectF> seenLines(const drawing::AbstractShape& text)
{
    const text::TextBody& body = *text.textBody();
    // For turned text each result is the upright rectangle around the turned line.
    const QTransform toPage = shapeToPage(text);
    std::vector<QRectF> lines;
    for (const text::TextSpan& line : linesWithWords(body))
        lines.push_back(toPage.mapRect(body.layout().rectangle(line.start, line.length)));
    return lines;
}

const QRectF& SeenRects::of(Shape& shape)
{
    // A null rectangle is remembered, too. References stay valid when the map grows, which
    // takeCluster needs as it holds two at once.
    const auto [rect, isNew] = m_rects.try_emplace(&shape);
    if (isNew)
        rect->second = seenRect(shape);
    return rect->second;
}

std::vector<Shape*> takeCluster(std::vector<Shape*>& shapes, std::vector<Shape*>::iterator first, SeenRects& rects)
{
    constexpr double near = 4; // points
    return takeHeap(shapes, first, [&](Shape* one, Shape* other) {
        // Shapes with a gap of 3 points between them belong together, those with 5 don't touch
        // directly.
        return rects.of(*other).intersects(rects.of(*one).adjusted(-near, -near, near, near));
    });
}

} // namespace BEAUTIFYDOCUMENT
