/*
 * Turns the spans that boxes cover along one axis into a map from old places to new ones, straight
 * between its points. Spans are kept sorted and apart; lay() scales them all by one factor, lets
 * the gaps shrink until the whole fits, and notes where both ends of each span went. map() reads
 * between these points, so lay() must have returned true before. Least gaps are kept by number, so
 * all spans have to be covered before keepGap() is called.
 */
#include "service/composing/tidying/growth/gap_axis.h"

#include <algorithm>
#include <numeric>

namespace
{

constexpr double lowDrawing = 0.4; // of the room
// Also a share of the room: the middle of a low drawing comes to 0.42 of it.
constexpr double slightlyAbove = 0.08;

} // namespace

GapAxis::Span GapAxis::spanOf(const QRectF& box, bool isLevel)
{
    return isLevel ? Span{box.left(), box.right()} : Span{box.top(), box.bottom()};
}

void GapAxis::cover(const Span& added)
{
    Span all = added;
    // Runs from the back, so that removing a span leaves the numbers still to come as they are.
    // Spans that merely touch are joined too: 10 to 20 added to 0 to 10 and 20 to 30 leaves one
    // span, 0 to 30.
    for (int i = m_spans.size() - 1; i >= 0; --i)
        if (m_spans[i].from <= all.to && m_spans[i].to >= all.from) {
            all = {std::min(all.from, m_spans[i].from), std::max(all.to, m_spans[i].to)};
            m_spans.removeAt(i);
        }
    const auto behind = std::find_if(m_spans.begin(), m_spans.end(), [&](auto& span) { return span.from > all.to; });
    m_spans.insert(behind, all);
}

// What stands in even steps still does so.
void GapAxis::level()
{
    constexpr double uneven = 0.06;
    const auto centre = [&](int i) { return (m_spans[i].from + m_spans[i].to) / 2; };
    double widest = 0, least = 1e9, most = 0;
    for (int i = 0; i < m_spans.size(); ++i) {
        widest = std::max(widest, m_spans[i].length());
        if (i > 0) {
            least = std::min(least, centre(i) - centre(i - 1));
            most = std::max(most, centre(i) - centre(i - 1));
        }
    }
    // The steps between centres may differ by 6 percent of the largest. The widest span must be
    // shorter than the least step, or spans of equal width would run into each other. So 0 to 10,
    // 19 to 31 and 40 to 50, with steps of 20, all become 12 wide around their centres.
    if (m_spans.size() < 3 || most - least > uneven * most || widest >= least)
        return;
    for (Span& span : m_spans) {
        const double middle = (span.from + span.to) / 2;
        span = {middle - widest / 2, middle + widest / 2};
    }
}

double GapAxis::covered() const
{
    return std::accumulate(m_spans.begin(), m_spans.end(), 0.0,
                           [](double sum, const Span& span) { return sum + span.length(); });
}

double GapAxis::leastLength(double by) const
{
    double length = by * covered();
    for (int i = 0; i < gaps(); ++i)
        length += least(i);
    return length;
}

// False when there is no room for it.
bool GapAxis::lay(const Span& room, double by, double widest, bool isLevel)
{
    // Checked with every gap at its least, so the loop below may let the share run down to nothing
    // and still end with a length that fits.
    if (leastLength(by) > room.length() + 0.1)
        return false;
    const auto lengthWith = [&](double share) {
        double length = by * covered();
        for (int i = 0; i < gaps(); ++i)
            length += std::max(least(i), share * gap(i).length());
        return length;
    };
    // The share is of each gap's old length. Two spans of 100 with a gap of 50, grown by 1.5 into
    // a room of 340, leave 40 for the gap, so the share falls from 1.5 to about 0.8.
    double share = by * widest;
    while (share > 0 && lengthWith(share) > room.length())
        share -= 0.01;
    const double length = lengthWith(share);
    const bool isLow = !isLevel && length < lowDrawing * room.length(); // it hangs there, with nothing under it
    const double middle = isLow ? room.from + (0.5 - slightlyAbove) * room.length() : (used().from + used().to) / 2;
    // The inner max keeps the upper bound from falling below the lower one when the length exceeds
    // the room by the tolerance above; std::clamp requires that.
    double at = std::clamp(middle - length / 2, room.from, std::max(room.from, room.to - length));
    m_points.clear();
    for (int i = 0; i < m_spans.size(); ++i) {
        m_points += {m_spans[i].from, at};
        at += by * m_spans[i].length();
        m_points += {m_spans[i].to, at};
        if (i < gaps())
            at += std::max(least(i), share * gap(i).length());
    }
    m_by = by;
    return true;
}

double GapAxis::map(double at) const
{
    // Beyond the outermost points there is no gap to give way, so distances simply grow by the
    // factor of the spans.
    if (at <= m_points.first().first)
        return m_points.first().second + m_by * (at - m_points.first().first);
    // With 100 laid at 150 and the next point 150 at 190, a place at 125 goes to 170. A span
    // without length gives two points with the same old place, which must not be divided by.
    for (int i = 1; i < m_points.size(); ++i)
        if (const auto& before = m_points[i - 1], &next = m_points[i]; at <= next.first)
            return next.first - before.first < 0.001
                       ? next.second
                       : before.second +
                             (next.second - before.second) * (at - before.first) / (next.first - before.first);
    return m_points.last().second + m_by * (at - m_points.last().first);
}
