/*
 * Shares out the air between rows evenly, going by the heights of texts as painted. unevenRows
 * gives the height of the words in each row, or nothing if the rows are even enough, and fitRows
 * takes those heights to move the rows and their texts.
 */
#include "service/composing/changes/painted_rows.h"

#include "service/package/geometry.h"
#include "service/painting/painters.h"

#include <numeric>

QVector<double> unevenRows(const QVector<PlannedRow>& rows, const PaintedSlide& painted, const Heights& texts)
{
    constexpr double visible = 0.2; // of the fewest words
    if (rows.isEmpty())
        return {};
    QVector<double> words, air;
    for (const PlannedRow& row : rows) {
        words += 0;
        for (const int text : texts.keys())
            if (const QRectF lines = painted.bounds.value(text); row.box.contains(lines.center()))
                words.last() = std::max(words.last(), lines.height());
        air += row.box.height() - words.last();
    }
    const auto [least, most] = std::minmax_element(air.begin(), air.end());
    // Rows of 100 with words of 20 and 60 have 80 and 40 of air. The difference of 40 exceeds 0.2
    // * 20 = 4, so they are uneven.
    return *most - *least > visible * *std::min_element(words.begin(), words.end()) ? words : QVector<double>();
}

void fitRows(Plan& plan, const QVector<double>& words)
{
    const QVector<PlannedRow> former = plan.rows;
    const int count = former.size();
    // Needs at least two rows, and takes the first gap for all.
    const double gap = former[1].box.top() - former[0].box.bottom();
    const double all = former.last().box.bottom() - former.first().box.top() - (count - 1) * gap;
    // In that example each row gets (200 - 80) / 2 = 60 of air, so they become 80 and 120 high.
    const double air = (all - std::accumulate(words.begin(), words.end(), 0.0)) / count;
    double top = former.first().box.top();
    for (int i = 0; i < count; ++i) {
        const QRectF& was = former[i].box;
        const QRectF now(was.left(), top, was.width(), words[i] + air);
        plan.rows[i] = {former[i].way * transformBetween(was, now), now};
        top = now.bottom() + gap;
    }
    for (PlannedText& text : plan.texts) {
        // Items count from 1 here, so 0 belongs to no row.
        const int row = text.place.item - 1;
        if (row < 0 || row >= count)
            continue;
        const QRectF &was = former[row].box, &now = plan.rows[row].box;
        text.place.box.adjust(0, now.top() - was.top(), 0, now.bottom() - was.bottom());
    }
}
