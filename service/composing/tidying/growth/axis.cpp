/*
 * Sorts items into places by their middles, then spreads these places over a length. The
 * constructor fixes the order; spread() finds the earliest and the latest position of each place
 * and takes the middle between them.
 */
#include "service/composing/tidying/growth/axis.h"

#include <algorithm>
#include <numeric>

Axis::Axis(const QVector<double>& middles, double alike)
    : m_places(middles.size())
{
    QVector<int> order(middles.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return middles[a] < middles[b]; });
    double first = 0;
    for (const int item : order) {
        // Compared with the first of the place, not with the one before, so a place can't drift:
        // with `alike` 5, the middles 0, 4 and 8 give two places.
        if (m_count == 0 || middles[item] - first > alike) {
            first = middles[item];
            ++m_count;
        }
        m_places[item] = m_count - 1;
    }
}

std::optional<QVector<double>> Axis::spread(const QVector<double>& halves, const QVector<Apart>& apart,
                                            double length) const
{
    // As near to the beginning as they can stand, and as near to the end.
    QVector<double> first(m_count, 0), last(m_count, length);
    for (int item = 0; item < m_places.size(); ++item) {
        first[m_places[item]] = std::max(first[m_places[item]], halves[item]);
        last[m_places[item]] = std::min(last[m_places[item]], length - halves[item]);
    }
    // Goes upwards, so `before` has to be on a lower place than `after`, whose position builds on
    // it.
    for (int place = 0; place < m_count; ++place) {
        first[place] = std::max(first[place], place > 0 ? first[place - 1] : 0);
        for (const Apart& pair : apart)
            if (m_places[pair.after] == place)
                first[place] = std::max(first[place], first[m_places[pair.before]] + pair.by);
    }
    for (int place = m_count - 1; place >= 0; --place) {
        last[place] = std::min(last[place], place + 1 < m_count ? last[place + 1] : length);
        for (const Apart& pair : apart)
            if (m_places[pair.before] == place)
                last[place] = std::min(last[place], last[m_places[pair.after]] - pair.by);
    }
    QVector<double> middles;
    for (const int place : m_places) {
        if (first[place] > last[place] + 0.01)
            return {};
        // Two items with halves of 10, 30 apart on a length of 100, can start at 10 and 40 or end
        // at 60 and 90, and get 35 and 65. As both extremes keep the distances, their mean does
        // too.
        middles += (first[place] + last[place]) / 2;
    }
    return middles;
}
