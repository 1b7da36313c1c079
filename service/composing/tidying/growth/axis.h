// Rows or columns along one side of the page, which keep their order.
#pragma once

#include <QVector>

#include <optional>

class Axis
{
public:
    // Middles that are nearly the same share a place. `alike`: how near that is.
    Axis(const QVector<double>& middles, double alike);

    int placeOf(int item) const { return m_places[item]; }
    int count() const { return m_count; }

    struct Apart {
        int before = 0, after = 0; // items
        double by = 0;             // between their middles, at least
    };
    // Of the items, in the middle of the length; what has room on both sides stands between its neighbours. `halves`:
    // of the items' own lengths. Nothing where they don't fit.
    std::optional<QVector<double>> spread(const QVector<double>& halves, const QVector<Apart>& apart,
                                          double length) const;

private:
    QVector<int> m_places;
    int m_count = 0;
};
