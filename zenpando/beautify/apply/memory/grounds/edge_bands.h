// A new look may have a band along an edge of the page, where the user's words begin or end. They move off it a little,
// together with those that stand in one line with them.
#pragma once

#include <QHash>
#include <QRectF>
#include <QSet>

#include <array>
#include <vector>

class Shape;
class _Slide;

class EdgeBands
{
public:
    explicit EdgeBands(_Slide& slide);

    void keepOff(_Slide& slide) const; // inside the caller's step, where there is room

private:
    enum Edge { Top, Left, Bottom };
    using Gaps = std::array<double, 3>; // to the nearest band, in points

    std::vector<QRectF> bandsOf(_Slide& slide, Edge edge) const;
    static double gapTo(const std::vector<QRectF>& bands, const QRectF& words, Edge edge);
    static bool shrink(Shape& text, const std::vector<QRectF>& bands, const std::vector<QRectF>& others);
    bool move(_Slide& slide, Edge edge) const;

    QHash<int, Gaps> m_gaps; // of texts
    QSet<int> m_shapes;
};
