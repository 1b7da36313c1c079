#include "service/matching/fitting/rows.h"

#include "service/package/geometry.h"

#include <numeric>

namespace
{

// How much air the rows have; dense lists make do with less rather than with smaller letters.
struct Density {
    double padding;  // points, above and below each text
    double leastAir; // of the letters' size
    double mostGap;  // points, between rows
    double spacing;

    bool isDense() const { return mostGap < 10; }
};
constexpr double closest = 0.9;
constexpr int mostDense = 8;

// Rather than stand close to each other, letters that are large anyway become a little smaller: rows are read more
// easily then.
constexpr double largeAnyway = 22; // points, on a slide of the usual size
constexpr double hardlySmaller = 0.8, clearlyLarger = 1.07;

struct Rhythm {
    double height = 0; // of a row
    double pitch = 0;  // from one to the next
};

// Null when they aren't rows.
Rhythm rhythmOf(const QRectF& room, const QVector<PlannedText>& headings, const QVector<PlannedText>& texts)
{
    constexpr double same = 1; // point
    if (texts.size() == 1)
        return {room.height(), room.height()};
    const double pitch = texts[1].place.box.top() - texts[0].place.box.top();
    for (int i = 0; i < texts.size(); ++i) {
        const QRectF box = texts[i].place.box, above = texts[std::max(0, i - 1)].place.box;
        if (pitch < same || std::abs(box.left() - above.left()) > same ||
            std::abs(box.right() - above.right()) > same ||
            (i > 0 && std::abs(box.top() - above.top() - pitch) > same) ||
            (!headings.isEmpty() && headings[i].place.box.center().y() < box.top()))
            return {};
    }
    return {room.height() - (texts.size() - 1) * pitch, pitch};
}

// Of the lines that lead their points, on an average.
double usersSize(const SlideContent& content, const QVector<PlannedText>& texts)
{
    double letters = 0, sizes = 0;
    for (const PlannedText& text : texts)
        for (const PlannedParagraph& paragraph : text.paragraphs)
            if (paragraph.level == 0) {
                const int length = widthOf(textOf(content, paragraph.parts));
                letters += length;
                sizes += length * lineOf(content, paragraph.parts.first()).size;
            }
    return letters > 0 ? sizes / letters : 0;
}

class RowSetter
{
public:
    RowSetter(const SlideContent& content, const QRectF& room, QVector<PlannedText>& headings,
              QVector<PlannedText>& texts, TextFitter& fitter)
        : m_content(content)
        , m_room(room)
        , m_headings(headings)
        , m_texts(texts)
        , m_fitter(fitter)
    {
    }

    QVector<PlannedRow> run()
    {
        m_rhythm = rhythmOf(m_room, m_headings, m_texts);
        m_users = usersSize(m_content, m_texts);
        if (m_rhythm.height <= 0 || m_rhythm.height > m_rhythm.pitch || m_users <= 0)
            return {};
        m_single = singleLines();
        for (const PlannedText& text : qAsConst(m_texts))
            m_largest = std::min(m_largest, m_fitter.largestFor(text));
        const Density airy{3, 0.4, 1000, m_texts.first().place.spacing}, close{3, 0.4, 1000, closest},
            dense{2, 0.3, 5, closest};
        // Lines rather move together than that letters become clearly smaller, unless points take more of them.
        const double withAir = sizeAt(airy), size = withAir < m_users ? sizeAt(close) : 0;
        if (size > 0 && size >= clearlyLarger * withAir && linesAt(size) >= linesAt(withAir))
            return rowsAt(close, size);
        if (withAir > 0)
            return rowsAt(airy, withAir);
        // More of them, or those with headings, would look like a table.
        const double least = m_texts.size() > mostDense || !m_headings.isEmpty() ? 0 : sizeAt(dense);
        return least > 0 ? rowsAt(dense, least) : QVector<PlannedRow>();
    }

private:
    static constexpr double step = 0.5; // points, from one size to the next
    static constexpr double aroundOne =
        1; // air above and below a text that has a panel by itself, by its letters' size

    double leastSize() const
    {
        return m_headings.isEmpty()
                   ? std::min(m_users, std::max(largeAnyway * m_content.scale(), hardlySmaller * m_users))
                   : m_users;
    }

    bool isLine(PlannedText text, double size) const { return m_fitter.set(text, size) && text.height < 1.7 * size; }

    int linesAt(double size) const
    {
        return int(
            std::count_if(m_texts.begin(), m_texts.end(), [&](const PlannedText& text) { return isLine(text, size); }));
    }

    // Points that the user has in one line.
    int singleLines() const
    {
        return int(std::count_if(m_texts.begin(), m_texts.end(), [&](PlannedText text) {
            const double former = m_content.shapes[text.paragraphs.first().parts.first().shape].box.width();
            text.place.box.setWidth(std::min(former, text.place.box.width()));
            return isLine(text, m_users);
        }));
    }

    double heightAt(PlannedText text, double size, const Density& density) const // of the row
    {
        constexpr double tooHigh = 1e4;
        text.place.box.setHeight(10 * m_room.height());
        text.place.spacing = std::min(text.place.spacing, density.spacing);
        if (!m_fitter.set(text, size))
            return tooHigh;
        const double least = m_texts.size() == 1 ? aroundOne : density.leastAir;
        const double air = std::max(density.isDense() ? 0 : m_fitter.airAround(text), least * size);
        return text.height + air + 2 * density.padding;
    }

    double gapAt(const Density& density) const { return std::min(m_rhythm.pitch - m_rhythm.height, density.mostGap); }

    QVector<double> heightsAt(const Density& density, double size) const
    {
        QVector<double> heights;
        for (int i = 0; i < m_texts.size(); ++i)
            heights += std::max(heightAt(m_texts[i], size, density),
                                m_headings.isEmpty() ? 0 : heightAt(m_headings[i], size, density));
        return heights;
    }

    double spareAt(const Density& density, const QVector<double>& heights) const
    {
        return m_room.height() - (m_texts.size() - 1) * gapAt(density) -
               std::accumulate(heights.begin(), heights.end(), 0.0);
    }

    // The largest letters that have room; 0 where they would be too small.
    double sizeAt(const Density& density) const
    {
        for (double size = density.isDense() ? m_users : std::max(m_largest, m_users); size >= leastSize() - 0.1;
             size -= step)
            // Larger letters are no gain where a point that was one line takes two.
            if (spareAt(density, heightsAt(density, size)) >= 0 && (size <= m_users || linesAt(size) >= m_single))
                return size;
        return 0;
    }

    QVector<PlannedRow> rowsAt(const Density& density, double size)
    {
        constexpr double mostAroundOne = 2; // of the letters' size
        QVector<double> heights = heightsAt(density, size);
        const double spare = spareAt(density, heights);
        const double more = m_texts.size() == 1 ? std::min(spare, mostAroundOne * size) : spare / m_texts.size();
        for (double& height : heights)
            height += more;
        return lay(heights, gapAt(density), size, density);
    }

    QVector<PlannedRow> lay(const QVector<double>& heights, double gap, double size, const Density& density)
    {
        QVector<PlannedRow> rows;
        double top = m_room.top();
        for (int i = 0; i < m_texts.size(); ++i) {
            const QRectF former(m_room.left(), m_room.top() + i * m_rhythm.pitch, m_room.width(), m_rhythm.height);
            const QRectF row(m_room.left(), top, m_room.width(), heights[i]);
            rows += {transformBetween(former, row), row};
            for (QVector<PlannedText>* all : {&m_headings, &m_texts})
                if (!all->isEmpty()) {
                    Place& place = (*all)[i].place;
                    place.box = {place.box.left(), top + density.padding, place.box.width(),
                                 row.height() - 2 * density.padding};
                    place.spacing = std::min(place.spacing, density.spacing);
                    (*all)[i].size = size;
                }
            top = row.bottom() + gap;
        }
        return rows;
    }

    const SlideContent& m_content;
    const QRectF m_room;
    QVector<PlannedText>& m_headings;
    QVector<PlannedText>& m_texts;
    TextFitter& m_fitter;
    Rhythm m_rhythm;
    double m_users = 0; // size
    double m_largest = 1000;
    int m_single = 0;
};

} // namespace

QVector<PlannedRow> setInRows(const SlideContent& content, const QRectF& room, QVector<PlannedText>& headings,
                              QVector<PlannedText>& texts, TextFitter& fitter)
{
    return RowSetter(content, room, headings, texts, fitter).run();
}
