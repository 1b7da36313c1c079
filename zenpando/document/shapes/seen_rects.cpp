#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

QRectF seenRect(Shape& shape)
{
    drawing::AbstractShape& drawn = shape.drawing();
    if (shape.visible() != TriTrue || (shape.isPlaceholder() && !placeholder::hasContent(shape)))
        return {};
    const bool showsOnlyText =
        drawn.textBody() && shape.fillFormat().visible() != TriTrue && shape.lineFormat().visible() != TriTrue;
    if (showsOnlyText && !drawn.hasText())
        return {};
    if (showsOnlyText && drawn.rotation() == 0)
        return rectTwipsToPoints(drawn.textBody()->textRectangle()).translated(shape.frame().topLeft());
    return rectTwipsToPoints(drawing::CalcOutRect(drawn)).adjusted(-0.5, -0.5, 0.5, 0.5); // lines have no width
}

const QRectF& SeenRects::of(Shape& shape)
{
    const auto [rect, isNew] = m_rects.try_emplace(&shape);
    if (isNew)
        rect->second = seenRect(shape);
    return rect->second;
}

std::vector<Shape*> takeCluster(std::vector<Shape*>& shapes, std::vector<Shape*>::iterator first, SeenRects& rects)
{
    constexpr double near = 4; // points
    std::vector<Shape*> cluster{*first};
    shapes.erase(first);
    for (size_t i = 0; i < cluster.size(); ++i) {
        const QRectF reach = rects.of(*cluster[i]).adjusted(-near, -near, near, near);
        const auto joined =
            std::ranges::stable_partition(shapes, [&](Shape* other) { return !rects.of(*other).intersects(reach); });
        cluster.insert(cluster.end(), joined.begin(), joined.end());
        shapes.erase(joined.begin(), joined.end());
    }
    return cluster;
}

} // namespace BEAUTIFYDOCUMENT
