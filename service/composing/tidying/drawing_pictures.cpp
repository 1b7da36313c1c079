#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"
#include "service/reading/figures.h"

#include <numeric>

using Kind = SlideShape::Kind;

QVector<QRectF> inRows(const QVector<double>& forms, uint breaks, const QRectF& room, double gap)
{
    QVector<QVector<double>> rows(1);
    for (int i = 0; i < forms.size(); ++i) {
        rows.last() += forms[i];
        if (i + 1 < forms.size() && (breaks >> i & 1))
            rows += QVector<double>();
    }
    const auto heightOf = [&](const QVector<double>& row) { // as wide as the room
        return (room.width() - gap * (row.size() - 1)) / std::accumulate(row.begin(), row.end(), 0.0);
    };
    double height = 0;
    for (const QVector<double>& row : qAsConst(rows))
        height += heightOf(row);
    const double scale = std::min(1.0, (room.height() - gap * (rows.size() - 1)) / height);
    QVector<QRectF> boxes;
    double top = room.center().y() - (height * scale + gap * (rows.size() - 1)) / 2;
    for (const QVector<double>& row : qAsConst(rows)) {
        const double high = heightOf(row) * scale;
        double left =
            room.center().x() - (std::accumulate(row.begin(), row.end(), 0.0) * high + gap * (row.size() - 1)) / 2;
        for (const double form : row) {
            boxes += QRectF(left, top, form * high, high);
            left = boxes.last().right() + gap;
        }
        top += high + gap;
    }
    return boxes;
}

bool Drawing::layPictures()
{
    constexpr int most = 8;
    constexpr double small = 0.03;  // of the page
    constexpr double gap = 14;      // points
    constexpr double uneven = 0.03; // of the page's height
    constexpr double within = 0.5;  // of the smaller one: it says something about the other
    constexpr double leastOfCovered = 0.6, leastOfUneven = 0.85, leastGrown = 1.08, mostGrown = 1.35; // of their sides
    QVector<int> pictures, others;
    for (const int shape : qAsConst(body)) {
        const SlideShape& one = at(shape);
        const bool isPicture = (one.kind == Kind::Picture || one.kind == Kind::Media) && one.rotation == 0;
        if (one.group < 0 && !one.isHidden)
            (isPicture && areaOf(one.box) > small * areaOf(page) ? pictures : others) += shape;
    }
    if (pictures.size() < 2 || pictures.size() > most || others.size() > 1)
        return false;
    QRectF free = room & withinMargins();
    for (const int other : qAsConst(others))
        free = clearOf(free, grown(shownBox(other), gap * scale));
    sortAsRead(content, pictures);

    bool areUneven = false, areCovered = false;
    double area = 0;
    QVector<double> forms;
    for (const int one : qAsConst(pictures)) {
        const QRectF& box = boxes[one];
        forms += box.width() / std::max(1.0, box.height());
        area += areaOf(box);
        for (const int other : pictures + others) {
            const QRectF there = shownBox(other);
            const double covered = one == other ? 0 : areaOf(box & there) / std::min(areaOf(box), areaOf(there));
            if (covered > within || (covered > 0 && others.contains(other)))
                return false;
            areCovered |= covered > 0.02;
            const bool isBeside = std::min(box.bottom(), there.bottom()) - std::max(box.top(), there.top()) >
                                  0.5 * std::min(box.height(), there.height());
            areUneven |=
                isBeside && !others.contains(other) &&
                std::abs(box.top() - there.top()) + std::abs(box.bottom() - there.bottom()) > uneven * page.height();
        }
    }
    const double least = areCovered ? leastOfCovered : areUneven ? leastOfUneven : leastGrown;
    QVector<QRectF> best;
    double largest = least * least * area;
    for (uint breaks = 0; breaks < 1u << (pictures.size() - 1); ++breaks) {
        QVector<QRectF> tried = inRows(forms, breaks, free, gap * scale);
        double sum = 0, smallest = mostGrown, greatest = mostGrown; // by which they grow
        for (int i = 0; i < tried.size(); ++i) {
            const double by = tried[i].height() / std::max(1.0, boxes[pictures[i]].height());
            smallest = std::min(smallest, by);
            greatest = std::max(greatest, by);
        }
        for (QRectF& box : tried) { // else some would be blurred
            box = transformBetween(free, centredIn(free, free.size() * mostGrown / greatest)).mapRect(box);
            sum += areaOf(box);
        }
        if (smallest * mostGrown / greatest >= std::min(leastOfCovered, least) && sum > largest) {
            largest = sum;
            best = tried;
        }
    }
    for (int i = 0; i < best.size(); ++i)
        place(pictures[i], best[i]);
    if (!best.isEmpty())
        this->area = (withinMargins() & QRectF(0, room.top(), page.width(), page.height())) | shownArea();
    return !best.isEmpty();
}
