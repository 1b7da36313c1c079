#include "service/composing/tidying/letters/whole_lines.h"

QVector<double> endsOfWholeLines(const QVector<PaintedLine>& lines)
{
    constexpr double blank = 0.5; // of a line's height
    QVector<double> ends;
    for (int i = 0; i < lines.size(); ++i) {
        const QRectF& box = lines[i].box;
        const bool goesOn = i > 0 && lines[i].paragraph == lines[i - 1].paragraph;
        ends += goesOn ? ends.last() + blank * box.height() + box.width() : box.right();
    }
    return ends;
}
