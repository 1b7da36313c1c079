/*
 * Tells whether a piece of art belongs to the slide's title, and which way it has to go to stand
 * beside the title's words. The first is judged by the frame of the title's placeholder source,
 * the second by the words as they stand on the slide. Nothing is moved here; the caller gets the
 * way.
 */
#include "zenpando/theme/template/slide/title_marks.h"

#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/title_place.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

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

// Wide lines have their air above the letters.
static QRectF lettersOf(const Shape& title)
{
    QRectF letters = BEAUTIFYDOCUMENT::shapeWordBounds(title);
    const text::Spacing lines = title.drawing().textBody()->paragraphProperties(0).spacing(text::LineSpacing);
    // At 1.5 lines, a third of the first line's height comes off the top, 10 of 30 points.
    if (!letters.isEmpty() && lines.inLines && lines.value > 1)
        letters.setTop(letters.top() +
                       (1 - 1 / lines.value) * BEAUTIFYDOCUMENT::seenLines(title.drawing()).front().height());
    return letters;
}

std::optional<QPointF> wayToTitle(const QRectF& mark, _Slide& slide, const std::vector<QRectF>& others)
{
    constexpr double hardlySeen = 8, far = 60; // points
    constexpr double air = 16, rim = 4;        // before the words, at the edge of the page
    const Shape* title = titleOf(slide);
    const QRectF words = title ? lettersOf(*title) : QRectF();
    if (words.isEmpty()) { // it waits for them, unless the slide does without
        const auto isSeen = [](const QRectF& other) { return !other.isEmpty(); };
        const auto isMarked = [&](const QRectF& other) { return other.intersects(mark.adjusted(0, 0, far, 0)); };
        // Without words the mark stays if nothing else is seen on the slide, or if something
        // touches it or the 60 points to its right.
        return std::ranges::none_of(others, isSeen) || std::ranges::any_of(others, isMarked) ? std::optional(QPointF())
                                                                                             : std::nullopt;
    }
    const double gap = words.left() - mark.right();
    if (gap < 0 || gap > far || title->textFrame().textRange().paragraphFormat().alignment() == AlignCenter)
        return {};
    const double down = words.center().y() - mark.center().y();
    // It goes left by what the gap lacks of 16 points, but stops 4 points from the edge: with a
    // gap of 6 and its left at 9 it goes 5, not 10.
    const QPointF way(-std::clamp(air - gap, 0.0, std::max(0.0, mark.left() - rim)),
                      std::abs(down) < hardlySeen ? 0 : down);
    const QRectF place = mark.translated(way);
    // A mark that needn't move stays even where it touches something. The others must not include
    // the mark itself, or a short way would end on its own old place.
    if (!way.isNull() && std::ranges::any_of(others, [&](const QRectF& other) { return other.intersects(place); }))
        return {};
    return way;
}

} // namespace theme_template
