// Pictures in the places that somebody has given them to each other, as one block with even sides and gaps: what stands
// side by side becomes equally high, what stands one above the other equally wide. Each keeps its form.
#pragma once

#include <QRectF>
#include <QVector>

#include <optional>

class Slices
{
public:
    // Nothing where no straight line parts them.
    static std::optional<Slices> of(const QVector<QRectF>& pictures, double gap);

    // Of the pictures, in the middle of that room. `largest`: their heights.
    QVector<QRectF> in(const QRectF& room, const QVector<double>& largest) const;

private:
    // As wide as its height times `form`, and `more`.
    struct Part {
        int picture = -1;
        bool isRow = false;
        double form = 1, more = 0;
        QVector<Part> parts;
    };
    static std::optional<Part> divide(const QVector<QRectF>& pictures, const QVector<int>& all, double gap, bool isRow,
                                      bool isTriedAgain);
    void place(const Part& part, const QRectF& box, QVector<QRectF>& places) const;

    Part m_whole;
    double m_gap = 0;
};
