#include "zenpando/theme/template/slide/title_marks.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/title_place.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <cmath>

namespace theme_template
{

bool isMarkOfTitle(const QRectF& art, _Slide& slide)
{
    const Shape* title = titleOf(slide);
    if (!title)
        return false;
    const QRectF place = title->placeholderSource()->frame();
    const double middle = art.center().y();
    return art.right() <= place.left() && middle > place.top() && middle < place.bottom() &&
           art.height() < place.height();
}

std::optional<double> wayToTitle(const QRectF& mark, _Slide& slide, const std::vector<QRectF>& others)
{
    constexpr double hardlySeen = 8, far = 60; // points
    const Shape* title = titleOf(slide);
    const QRectF words = title ? BEAUTIFYDOCUMENT::shapeWordBounds(*title) : QRectF();
    if (words.isEmpty()) { // it waits for them, unless the slide does without
        const auto isSeen = [](const QRectF& other) { return !other.isEmpty(); };
        const auto isMarked = [&](const QRectF& other) { return other.intersects(mark.adjusted(0, 0, far, 0)); };
        return std::ranges::none_of(others, isSeen) || std::ranges::any_of(others, isMarked) ? std::optional(0.0)
                                                                                             : std::nullopt;
    }
    const double gap = words.left() - mark.right();
    if (gap < 0 || gap > far || title->textFrame().textRange().paragraphFormat().alignment() == AlignCenter)
        return {};
    const double way = words.center().y() - mark.center().y();
    if (std::abs(way) < hardlySeen)
        return 0;
    const QRectF level = mark.translated(0, way);
    if (std::ranges::any_of(others, [&](const QRectF& other) { return other.intersects(level); }))
        return {};
    return way;
}

} // namespace theme_template
