/*
 * Sets one smaller size throughout a paragraph, and lays the wrapped lines of a paragraph end to
 * end to measure them.
 */
#include "service/composing/tidying/letters/whole_lines.h"

#include "service/package/markup.h"

void lowerBlankLine(pugi::xml_node paragraph, double letters)
{
    const char* end = "a:endParaRPr";
    const long size = std::lround(100 * ofBlankLines * letters);
    set(paragraph.child(end) ? paragraph.child(end) : paragraph.append_child(end), "sz", size);
    for (const pugi::xml_node blanks : descendants(paragraph, "a:rPr"))
        set(blanks, "sz", size);
}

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
