// Remarks in a column beside their figure.
#include "service/composing/rearranging/remarks/remarks_places.h"

#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Remark = Remarks::Remark;

// A speech bubble's, which reaches out of its box.
double RemarksPlaces::tailBelow(int remark, double height) const
{
    constexpr double usual = 0.15; // of its height
    return tipOf(at(remark), at(remark).node) && !m_remarks.leaderOf(remark) ? usual * height : 0;
}

// False where their lines would break badly.
bool RemarksPlaces::measure(Column& column, const Sizes& sizes, Places& places)
{
    constexpr double ofLoneWords = 0.05, ofPoorEnd = 0.15, ofBrokenLines = 0.1; // against larger letters
    constexpr double air = 1.4; // of the padding, above and below together
    const double inner = column.width - 2 * padding * m_scale;
    for (const int one : column.remarks) {
        const double by = sizes.letters / at(one).size();
        m_column.texts = {m_remarks.all[one].shape};
        if (!m_column.keepsWords(inner, by) || m_column.partsUnits(inner, by) || m_column.breaksHeadings(inner, by))
            return false;
        places.merit -= ofLoneWords * m_column.leavesLoneWords(inner, by) + ofPoorEnd * m_column.poorEnds(inner, by) +
                        ofBrokenLines * m_column.brokenLines(inner, by);
        places.raised[one] = by;
        column.heights += m_column.heightIn(inner, by) + air * padding * m_scale;
        column.hasLines |= m_remarks.leaderOf(one) != nullptr;
    }
    return true;
}

double RemarksPlaces::heightOf(const Column& column) const
{
    double height = -between * m_scale;
    for (int i = 0; i < column.remarks.size(); ++i)
        height += column.heights[i] + tailBelow(column.remarks[i], column.heights[i]) + between * m_scale;
    return height;
}

// Panels of one height, level with the figure, unless that leaves them half empty.
void RemarksPlaces::fill(Column& column, double height) const
{
    constexpr double mostFilled = 1.5, flat = 0.6; // times what its words need; of its width
    constexpr double halfFilled = 0.5;             // of the figure's height, which a pair has then
    const auto [least, most] = std::minmax_element(column.heights.begin(), column.heights.end());
    const double highest = *most, free = height - heightOf(column);
    if (column.isPaired && highest < height && highest > halfFilled * height) {
        column.heights = {height};
        return;
    }
    if (highest > mostFilled * *least)
        return;
    Column even = column;
    even.heights.fill(highest);
    if (heightOf(even) > height || highest > flat * column.width)
        return;
    column.heights = even.heights;
    const double wanted = std::min(mostFilled * highest, flat * column.width);
    if (!column.hasLines && free > 0 && wanted > highest)
        column.heights.fill(std::min(wanted, highest + (height - heightOf(even)) / column.remarks.size()));
}

// One at each side, with nothing that tells them to stand apart.
bool RemarksPlaces::arePair(const Column& left, const Column& right) const
{
    constexpr double level = 0.5; // of the lower one's words
    if (left.remarks.size() != 1 || right.remarks.size() != 1 || left.hasLines || right.hasLines)
        return false;
    const QRectF &one = m_remarks.all[left.remarks.first()].was, &other = m_remarks.all[right.remarks.first()].was;
    return sharedHeight(one, other) > level * std::min(one.height(), other.height());
}

// Those at both sides stand in rows, unless lines lead from them. True where some need more lines than those beside.
bool RemarksPlaces::level(Column& left, Column& right) const
{
    const bool areRows = left.remarks.size() > 1 && left.remarks.size() == right.remarks.size();
    left.isPaired = right.isPaired = arePair(left, right);
    if (!(areRows || left.isPaired) || left.hasLines || right.hasLines)
        return false;
    bool areUneven = false;
    for (int i = 0; i < left.heights.size(); ++i) {
        areUneven |= std::abs(left.heights[i] - right.heights[i]) > 1;
        left.heights[i] = right.heights[i] = std::max(left.heights[i], right.heights[i]);
    }
    return areUneven || left.isPaired; // painted lines may be fewer than measured ones
}

bool RemarksPlaces::place(Column& column, const Sizes& sizes, Places& places)
{
    if (column.remarks.isEmpty())
        return true;
    const QRectF &room = sizes.room, &figure = places.figure;
    const double needed = column.heights.first();
    fill(column, figure.height());
    places.spareAbove = column.isPaired ? (column.heights.first() - needed) / 2 : 0;
    const double all = heightOf(column);
    if (all > room.height())
        return false;
    const int count = column.remarks.size();
    const double high = std::max(all, figure.height());
    const double top =
        std::clamp(figure.center().y() - high / 2, room.top(), std::max(room.top(), room.bottom() - high));
    const bool areSpread = !column.hasLines && count > 1;
    const double air = between * m_scale + (areSpread ? (high - all) / (count - 1) : 0);
    double next = top;
    for (int i = 0; i < count; ++i) {
        const int one = column.remarks[i];
        const double level = column.isPaired ? figure.center().y() : levelOfRow(one, places);
        const double wanted = areSpread ? next : std::max(next, level - column.heights[i] / 2);
        places.remarks[one] = {column.left, wanted, column.width, column.heights[i]};
        next = places.remarks[one].bottom() + tailBelow(one, column.heights[i]) + air;
    }
    double bottom = top + high;
    for (int i = count - 1; i >= 0; --i) {
        QRectF& box = places.remarks[column.remarks[i]];
        box.moveBottom(std::min(box.bottom(), bottom - tailBelow(column.remarks[i], box.height())));
        bottom = box.top() - between * m_scale;
    }
    return true;
}

// What has stood level at both sides still does.
double RemarksPlaces::levelOfRow(int remark, const Places& places) const
{
    constexpr double inLine = 6, nearly = 16; // points; the latter where no lines tell what they stand beside
    const Remark& one = m_remarks.all[remark];
    const double most = m_remarks.leaders.isEmpty() ? nearly : inLine;
    double sum = 0, count = 0;
    for (int other = 0; other < m_remarks.all.size(); ++other) {
        const Remark& there = m_remarks.all[other];
        const double apart = there.was.center().y() - one.was.center().y();
        if (other != remark && (there.side == one.side || !there.isAside() || std::abs(apart) > most * m_scale))
            continue;
        const Remarks::Leader* leader = m_remarks.leaderOf(other);
        sum += leader ? levelOf(*leader, places) : moveTo(places).map(there.was.center()).y();
        ++count;
    }
    return sum / count;
}

// From the side of its panel, past words on the figure; as level as these allow.
double RemarksPlaces::levelOf(const Remarks::Leader& leader, const Places& places) const
{
    constexpr double step = 8, farthest = 120; // points
    const Remarks::Side side = m_remarks.all[leader.remark].side;
    const QTransform move = moveTo(places);
    const QPointF spot = move.map(leader.spot);
    const double from = side == Remarks::Left ? places.figure.left() - besideFigure(side, move.m11())
                                              : places.figure.right() + besideFigure(side, move.m11());
    const auto isClear = [&](double level) {
        return std::none_of(m_remarks.labels.begin(), m_remarks.labels.end(), [&](const QRectF& label) {
            return gapBetween(move.mapRect(label), QLineF({from, level}, spot)) < 1;
        });
    };
    for (double away = 0; away < farthest * m_scale; away += step * m_scale)
        for (const double level : {spot.y() - away, spot.y() + away})
            if (isClear(level))
                return level;
    return spot.y();
}
