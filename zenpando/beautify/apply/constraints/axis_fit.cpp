/*
 * Fits an extent into its limits in a fixed order: size, start, end, centre. Each step works on
 * what the one before left, and an edge once fixed is held by the later steps, which stretch the
 * extent instead of moving it. The size step also yields the free length, which the other steps
 * share out as room before and after. At the end both edges are checked again, since a later step
 * may have upset an earlier one.
 */
#include "zenpando/beautify/apply/constraints/axis_fit.h"

#include <cmath>

namespace constraints
{

namespace
{

double wholeTwips(double value)
{
    // For example, 99.5 and 100.4 both give 100, so a range between them counts as fixed.
    return std::trunc(value + 0.5);
}

Range ordered(const Range& range)
{
    return wholeTwips(range.low) > wholeTwips(range.high) ? Range{range.high, range.low} : range;
}

class Fitting
{
public:
    Fitting(double start, double end)
    {
        m_fit.start = start;
        m_fit.end = end;
    }

    const AxisFit& result() const { return m_fit; }

    void fitSize(const Range& range)
    {
        // The centre stays: 0 to 100 with a size fixed at 60 becomes 20 to 80.
        if (range.isFixed() && isOff(range.low, m_fit.size()))
            put(m_fit.centre() - range.low / 2, m_fit.centre() + range.low / 2);
        // A size above the lower limit counts as the least, so the free length is only what can be
        // added. A size of 100 in 60 to 150 leaves 50, 25 on each side.
        const double least = wholeTwips(range.low) < wholeTwips(m_fit.size()) ? m_fit.size() : range.low;
        m_fit.needsRoom = Range{least, range.high}.excludes(m_fit.size());
        m_free = range.high - least;
        setRoomBefore(m_free / 2);
    }

    void fitStart(const Range& range)
    {
        if (range.low - m_fit.start > tolerance) {
            move(range.low - m_fit.start);
            // At the lowest start there is nothing left to grow into before it, so the whole free
            // length goes after.
            setRoomBefore(0);
        }
        if (m_fit.start - range.high > tolerance) {
            move(range.high - m_fit.start);
            setRoomBefore(m_fit.start - range.low);
        }
        if (!range.isFixed())
            return;
        m_fit.startFixed = true;
        setRoomBefore(0);
        if (isOff(range.low, m_fit.start))
            move(range.low - m_fit.start);
    }

    void fitEnd(const Range& range)
    {
        if (range.low - m_fit.end > tolerance) {
            putEnd(range.low);
            setRoomAfter(range.high - m_fit.end);
        }
        if (m_fit.end - range.high > tolerance) {
            putEnd(range.high);
            setRoomAfter(0);
        }
        if (!range.isFixed())
            return;
        m_fit.endFixed = true;
        setRoomAfter(0);
        // With both edges fixed there is no room at all, but setRoomAfter(0) has just given the
        // free length to the front.
        if (m_fit.startFixed)
            m_fit.roomBefore = 0;
        if (m_fit.startFixed || isOff(range.low, m_fit.end))
            putEnd(range.low);
    }

    void fitCentre(const Range& range)
    {
        if (range.low - m_fit.centre() > tolerance) {
            putCentre(range.low);
            setRoomAfter(range.high - range.low);
        }
        if (m_fit.centre() - range.high > tolerance) {
            putCentre(range.high);
            setRoomAfter(0);
        }
        if (!range.isFixed())
            return;
        m_fit.centreFixed = true;
        if (!isOff(range.low, m_fit.centre()) || !putCentre(range.low))
            return;
        m_fit.roomBefore = m_fit.roomAfter = m_fit.startFixed || m_fit.endFixed ? 0 : m_free / 2;
    }

private:
    void put(double start, double end)
    {
        m_fit.start = start;
        m_fit.end = end;
        m_fit.changed = true;
    }
    void move(double way) { put(m_fit.start + way, m_fit.end + way); }
    // For an end of 130, the extent 0 to 100 becomes 0 to 130 if its start is fixed, else 30 to
    // 130.
    void putEnd(double end) { put(m_fit.startFixed ? m_fit.start : end - m_fit.size(), end); }

    // False when the centre would have to pass a fixed edge.
    bool putCentre(double centre)
    {
        if ((m_fit.startFixed && centre <= m_fit.start) || (m_fit.endFixed && centre >= m_fit.end))
            return false;
        // A fixed edge stays and the other one gives way: with the start fixed at 0, a centre of
        // 70 puts the end at 140.
        const double half = m_fit.startFixed ? centre - m_fit.start
                            : m_fit.endFixed ? m_fit.end - centre
                                             : m_fit.size() / 2;
        put(centre - half, centre + half);
        return true;
    }

    // What one side does not take of the free length is the other's.
    void setRoomBefore(double room)
    {
        m_fit.roomBefore = room;
        m_fit.roomAfter = m_free - room;
    }
    void setRoomAfter(double room) { setRoomBefore(m_free - room); }

    AxisFit m_fit;
    double m_free = 0;
};

} // namespace

bool isOff(double one, double other)
{
    return std::abs(one - other) > tolerance;
}

bool Range::isFixed() const
{
    return wholeTwips(low) == wholeTwips(high);
}

AxisFit fitAxis(double start, double end, const AxisLimits& limits)
{
    // Both ranges are taken before any step moves the extent, so a limit that is set without a
    // range holds its edge at the place it came in with.
    const Range starts = ordered(limits.start.orAt(start));
    const Range ends = ordered(limits.end.orAt(end));
    Fitting fitting(start, end);
    const AxisFit& now = fitting.result();
    if (limits.size.isSet)
        fitting.fitSize(limits.size.orAt(end - start));
    if (limits.start.isSet)
        fitting.fitStart(starts);
    if (limits.end.isSet)
        fitting.fitEnd(ends);
    // Two fixed edges already settle the centre.
    if (limits.centre.isSet && !(now.startFixed && now.endFixed))
        fitting.fitCentre(ordered(limits.centre.orAt(now.centre())));

    AxisFit fit = now;
    // Adds to what the size step found. With 0 to 100, a start range of 0 to 20 and an end range
    // of 150 to 200, the end step gives 50 to 150, and the start is out of its range again.
    fit.needsRoom |= starts.excludes(fit.start) || ends.excludes(fit.end);
    return fit;
}

} // namespace constraints
