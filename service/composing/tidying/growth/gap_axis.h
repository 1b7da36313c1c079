// One direction of the page. What stands in one span of it grows as one; the gaps between them give way.
#pragma once

#include <QMap>
#include <QRectF>
#include <QVector>

class GapAxis
{
public:
    struct Span {
        double from = 0, to = 0;
        double length() const { return to - from; }
    };
    static Span spanOf(const QRectF& box, bool isLevel);

    void cover(const Span& added);
    int gaps() const { return m_spans.size() - 1; }
    Span gap(int i) const { return {m_spans[i].to, m_spans[i + 1].from}; }
    Span used() const { return {m_spans.first().from, m_spans.last().to}; }
    void keepGap(int i, double least) { m_least[i] = std::max(m_least.value(i), least); }
    void level();
    double covered() const;
    double leastLength(double by) const;
    bool lay(const Span& room, double by, double widest, bool isLevel);
    double map(double at) const;

private:
    double least(int i) const { return std::min(gap(i).length(), m_least.value(i)); }

    QVector<Span> m_spans;
    QMap<int, double> m_least;                   // by gaps
    QVector<std::pair<double, double>> m_points; // from, to
    double m_by = 1;
};
