/*
 * Finds where a drawn line begins and ends, and straightens arrows between boxes that have moved
 * or grown. turnOf gives the flips and rotation that endsOf applies and lineBetween undoes, so
 * those two must stay in step. centreArrows tells from the shapes' own boxes which arrow joined
 * which two, then writes to the drawing's boxes, where the joined ones must already have their new
 * places.
 */
#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// Swaps the axes, so that upright arrows can use the reckoning for level ones; a second call gives
// the box back.
QRectF transposed(const QRectF& box)
{
    return {box.y(), box.x(), box.height(), box.width()};
}

QTransform turnOf(const SlideShape& line)
{
    const pugi::xml_node frame = frameOf(line.node);
    // The left factor acts first: the flips happen within the unturned box, the rotation after
    // them.
    return QTransform::fromScale(frame.attribute("flipH").as_bool() ? -1 : 1,
                                 frame.attribute("flipV").as_bool() ? -1 : 1) *
           QTransform().rotate(line.rotation);
}

} // namespace

std::pair<QPointF, QPointF> Drawing::endsOf(int line) const
{
    const QPointF half(boxes[line].width() / 2, boxes[line].height() / 2), middle = boxes[line].center();
    const QTransform turn = turnOf(at(line));
    // Unturned, a line runs from the top left corner to the bottom right; with flipH, one 100 wide
    // and 0 high starts at its right end.
    return {middle + turn.map(-half), middle + turn.map(half)};
}

std::optional<QRectF> Drawing::lineBetween(int line, const QPointF& from, const QPointF& to) const
{
    constexpr double crossed = -0.5; // points
    const QPointF across = turnOf(at(line)).inverted().map(to - from);
    // A size can't be negative, so a line that would need another flip gets no box; up to half a
    // point is taken as 0.
    if (std::min(across.x(), across.y()) < crossed)
        return {};
    return centredIn({(from + to) / 2, QSizeF()}, {std::max(0.0, across.x()), std::max(0.0, across.y())});
}

// Straight ones that led from the middle of a box's side to that of the next still do so, when boxes have grown to one
// side only.
void Drawing::centreArrows()
{
    constexpr double reach = 8, near = 6; // points
    const auto isBox = [&](int shape) {
        return at(shape).group < 0 && at(shape).kind == Kind::Text && at(shape).isPainted && at(shape).rotation == 0;
    };
    for (const int arrow : qAsConst(body)) {
        if (!isLine(arrow) || at(arrow).group >= 0 || at(arrow).rotation != 0)
            continue;
        for (const bool isLevel : {true, false}) {
            const auto seen = [&](const QRectF& box) { return isLevel ? box : transposed(box); };
            const QRectF line = seen(at(arrow).box);
            if (line.height() > near * scale || line.width() < line.height())
                continue;
            const auto endsAt = [&](double end, int shape, double side) {
                return std::abs(side - end) < reach * scale &&
                       std::abs(seen(at(shape).box).center().y() - line.center().y()) < near * scale;
            };
            int from = -1, to = -1;
            for (const int shape : qAsConst(body))
                if (isBox(shape)) {
                    from = endsAt(line.left(), shape, seen(at(shape).box).right()) ? shape : from;
                    to = endsAt(line.right(), shape, seen(at(shape).box).left()) ? shape : to;
                }
            if (from < 0 || to < 0)
                continue;
            const double start = seen(boxes[from]).center().y(), end = seen(boxes[to]).center().y();
            if (std::abs(start - end) > 1)
                continue;
            // Shortened to the gap, never lengthened: from 100 to 200, between boxes that now end
            // at 110 and begin at 190, it becomes 110 to 190.
            const QRectF now = seen(boxes[arrow]);
            const double left = std::max(now.left(), seen(boxes[from]).right());
            const double right = std::min(now.right(), seen(boxes[to]).left());
            if (left < right)
                boxes[arrow] = seen({left, start, right - left, 0});
        }
    }
}
