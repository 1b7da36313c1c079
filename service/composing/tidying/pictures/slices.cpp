/*
 * Cuts a set of rectangles into nested rows and columns and fits them into a room as one block.
 * `of` has `divide` build a tree of parts, in which a part's width is its height times `form` plus
 * `more`, since gaps don't grow with the pictures. `in` solves this for the root to find the
 * height that fits, and `place` hands boxes down the tree to the pictures. The tree holds indices
 * into the vector given to `of`, so `largest` must have the same order and length.
 */
#include "service/composing/tidying/pictures/slices.h"

#include <algorithm>
#include <numeric>

std::optional<Slices> Slices::of(const QVector<QRectF>& pictures, double gap)
{
    QVector<int> all(pictures.size());
    std::iota(all.begin(), all.end(), 0);
    const std::optional<Part> whole = divide(pictures, all, gap, true, false);
    if (!whole)
        return {};
    Slices slices;
    slices.m_whole = *whole;
    slices.m_gap = gap;
    return slices;
}

std::optional<Slices::Part> Slices::divide(const QVector<QRectF>& pictures, const QVector<int>& all, double gap,
                                           bool isRow, bool isTriedAgain)
{
    constexpr double mostShared = 0.15; // of the smaller one: they hardly overlap
    if (all.size() == 1) {
        const double form = pictures[all.first()].width() / std::max(1.0, pictures[all.first()].height());
        return Part{all.first(), isRow, form, 0, {}};
    }
    const auto from = [&](int one) { return isRow ? pictures[one].left() : pictures[one].top(); };
    const auto length = [&](int one) { return isRow ? pictures[one].width() : pictures[one].height(); };
    QVector<int> sorted = all;
    std::sort(sorted.begin(), sorted.end(), [&](int one, int other) { return from(one) < from(other); });
    QVector<QVector<int>> groups;
    double end = 0, smallest = 0;
    for (const int one : sorted) {
        // With two pictures 100 wide, the first ending at 100, one that starts at 90 opens a new
        // group (90 > 85), while one that starts at 80 joins the first.
        if (groups.isEmpty() || from(one) > end - mostShared * std::min(smallest, length(one))) {
            groups += QVector<int>();
            end = from(one);
            smallest = length(one);
        }
        groups.last() += one;
        end = std::max(end, from(one) + length(one));
        smallest = std::min(smallest, length(one));
    }
    // A single group means that no line parts them in this direction. The other one is tried once,
    // and the flag ends the recursion if that fails too.
    if (groups.size() == 1)
        return isTriedAgain ? std::nullopt : divide(pictures, all, gap, !isRow, true);
    Part part{-1, isRow, 0, 0, {}};
    double heights = 0, more = 0; // of a column, by its width
    for (const QVector<int>& group : qAsConst(groups)) {
        const std::optional<Part> inner = divide(pictures, group, gap, !isRow, false);
        if (!inner)
            return {};
        part.parts += *inner;
        part.form += inner->form;
        part.more += inner->more;
        heights += 1 / inner->form;
        more += inner->more / inner->form;
    }
    const double gaps = gap * (groups.size() - 1);
    // A column shares its width w, and its height is w * heights - more + gaps; solved for w this
    // gives both values. Two squares with a gap of 10 get form 0.5 and more -5: 210 high, they are
    // 100 wide.
    part.form = isRow ? part.form : 1 / heights;
    part.more = isRow ? part.more + gaps : (more - gaps) / heights;
    return part;
}

QVector<QRectF> Slices::in(const QRectF& room, const QVector<double>& largest) const
{
    double height = std::min(room.height(), (room.width() - m_whole.more) / m_whole.form);
    QVector<QRectF> places(largest.size());
    // Gaps stay as they are when the block shrinks, so heights don't follow exactly and are
    // measured again after each step. A room too narrow for the gaps leaves all places empty.
    for (int step = 0; step < 8 && height > 0; ++step) {
        const QSizeF size(height * m_whole.form + m_whole.more, height);
        place(m_whole, {room.center() - QPointF(size.width(), size.height()) / 2, size}, places);
        double by = 1;
        for (int i = 0; i < places.size(); ++i)
            by = std::min(by, largest[i] / std::max(1.0, places[i].height()));
        if (by > 0.999)
            break;
        height *= by;
    }
    return places;
}

void Slices::place(const Part& part, const QRectF& box, QVector<QRectF>& places) const
{
    if (part.picture >= 0)
        places[part.picture] = box;
    QPointF corner = box.topLeft();
    for (const Part& inner : part.parts) {
        const QSizeF size = part.isRow ? QSizeF(box.height() * inner.form + inner.more, box.height())
                                       : QSizeF(box.width(), (box.width() - inner.more) / inner.form);
        place(inner, {corner, size}, places);
        corner += part.isRow ? QPointF(size.width() + m_gap, 0) : QPointF(0, size.height() + m_gap);
    }
}
