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
constexpr int mostDense = 6;

// Letters that are large anyway may become a little smaller: rows are read more easily then.
constexpr double largeAnyway = 26; // points, on a slide of the usual size
constexpr double hardlySmaller = 0.84;

struct Rhythm {
    double height = 0; // of a row
    double pitch = 0;  // from one to the next
};

// Null when they aren't rows.
Rhythm rhythmOf(const QRectF& room, const QVector<PlannedText>& headings, const QVector<PlannedText>& texts)
{
    constexpr double same = 1; // point
    if (texts.size() < 2)
        return {};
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

} // namespace

QVector<PlannedRow> setInRows(const SlideContent& content, const QRectF& room, QVector<PlannedText>& headings,
                              QVector<PlannedText>& texts, TextFitter& fitter)
{
    const auto [height, pitch] = rhythmOf(room, headings, texts);
    const double users = usersSize(content, texts);
    if (height <= 0 || height > pitch || users <= 0)
        return {};
    double largest = 1000;
    for (const PlannedText& text : qAsConst(texts))
        largest = std::min(largest, fitter.largestFor(text));
    const double drawn = texts.first().place.spacing;
    const auto heightAt = [&](PlannedText text, double size, const Density& density) { // of the row
        text.place.box.setHeight(10 * room.height());
        text.place.spacing = std::min(text.place.spacing, density.spacing);
        const double air = density.leastAir * size;
        return fitter.set(text, size)
                   ? text.height + std::max(density.isDense() ? 0 : fitter.airAround(text), air) + 2 * density.padding
                   : 1e4;
    };
    // Larger letters are no gain where a point that was one line takes two.
    const auto isLine = [&](PlannedText text, double size) {
        return fitter.set(text, size) && text.height < 1.7 * size;
    };
    const auto linesAt = [&](double size) {
        return std::count_if(texts.begin(), texts.end(), [&](const PlannedText& text) { return isLine(text, size); });
    };
    const auto single = std::count_if(texts.begin(), texts.end(), [&](PlannedText text) {
        const double former = content.shapes[text.paragraphs.first().parts.first().shape].box.width();
        text.place.box.setWidth(std::min(former, text.place.box.width()));
        return isLine(text, users);
    });
    const auto rowsAt = [&](const Density& density, double least) -> QVector<PlannedRow> {
        const double gap = std::min(pitch - height, density.mostGap);
        const double all = room.height() - (texts.size() - 1) * gap;
        for (double size = density.isDense() ? least : std::max(largest, least); size >= least - 0.1; size -= 0.5) {
            QVector<double> heights;
            for (int i = 0; i < texts.size(); ++i)
                heights += std::max(heightAt(texts[i], size, density),
                                    headings.isEmpty() ? 0 : heightAt(headings[i], size, density));
            const double spare = all - std::accumulate(heights.begin(), heights.end(), 0.0);
            if (spare < 0 || (size > users && linesAt(size) < single))
                continue;
            QVector<PlannedRow> rows;
            double top = room.top();
            for (int i = 0; i < texts.size(); ++i) {
                const QRectF row(room.left(), top, room.width(), heights[i] + spare / texts.size());
                rows += {transformBetween({room.left(), room.top() + i * pitch, room.width(), height}, row), row};
                for (QVector<PlannedText>* all : {&headings, &texts})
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
        return {};
    };
    QVector<double> leastSizes{users};
    if (const double lowest = std::max(largeAnyway * content.scale(), hardlySmaller * users);
        headings.isEmpty() && lowest < users)
        leastSizes += lowest;
    for (const double least : qAsConst(leastSizes))
        for (const Density& density : {Density{3, 0.4, 1000, drawn}, {3, 0.4, 1000, closest}, {2, 0.3, 5, closest}}) {
            if (density.isDense() && (texts.size() > mostDense || !headings.isEmpty()))
                break; // they would look like a table
            if (const QVector<PlannedRow> rows = rowsAt(density, least); !rows.isEmpty())
                return rows;
        }
    return {};
}
