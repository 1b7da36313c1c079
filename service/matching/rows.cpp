/*
 * Gives rows the height their texts need instead of equal heights, with the largest letters that
 * fit. rhythmOf checks that the places are evenly spaced rows, usersSize finds the size to stay
 * above, and setInRows tries sizes from large to small. On success it changes boxes, spacing and
 * sizes in both lists and returns a transform for each row. An empty result means that they aren't
 * rows or nothing fits, and leaves the lists unchanged.
 */
#include "service/matching/rows.h"

#include "service/package/geometry.h"

#include <numeric>

namespace
{

constexpr double padding = 3;    // points, above and below each text
constexpr double leastAir = 0.4; // of the letters' size
constexpr double closest = 0.9;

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
    // The first two rows set the pitch, and the others may be a point off. A heading whose middle
    // lies above its text makes a card, not a row.
    for (int i = 0; i < texts.size(); ++i) {
        const QRectF box = texts[i].place.box, above = texts[std::max(0, i - 1)].place.box;
        if (pitch < same || std::abs(box.left() - above.left()) > same ||
            std::abs(box.right() - above.right()) > same ||
            (i > 0 && std::abs(box.top() - above.top() - pitch) > same) ||
            (!headings.isEmpty() && headings[i].place.box.center().y() < box.top()))
            return {};
    }
    // In a room 400 high, four rows at a pitch of 105 are 85 high, with 20 between them.
    return {room.height() - (texts.size() - 1) * pitch, pitch};
}

// Of the lines that lead their points, on an average.
double usersSize(const SlideContent& content, const QVector<PlannedText>& texts)
{
    // 30 letters at 20 and 10 at 16 give 19.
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

QVector<QTransform> setInRows(const SlideContent& content, const QRectF& room, QVector<PlannedText>& headings,
                              QVector<PlannedText>& texts, TextFitter& fitter)
{
    const auto [height, pitch] = rhythmOf(room, headings, texts);
    const double users = usersSize(content, texts);
    // Rows higher than their pitch would overlap.
    if (height <= 0 || height > pitch || users <= 0)
        return {};
    double largest = 1000;
    for (const PlannedText& text : qAsConst(texts))
        largest = std::min(largest, fitter.largestFor(text));
    // The room without its gaps: 340 of 400 with three gaps of 20.
    const double all = room.height() - (texts.size() - 1) * (pitch - height), drawn = texts.first().place.spacing;
    const auto heightAt = [&](PlannedText text, double size, double spacing) { // of the row
        // Far higher than the room, so that the box doesn't limit the height to be measured.
        text.place.box.setHeight(10 * room.height());
        text.place.spacing = std::min(text.place.spacing, spacing);
        return fitter.set(text, size) ? text.height + std::max(fitter.airAround(text), leastAir * size) + 2 * padding
                                      : 1e4;
    };
    // Larger letters are no gain where a point that was one line takes two.
    const auto linesAt = [&](double size) {
        return std::count_if(texts.begin(), texts.end(), [&](PlannedText text) {
            fitter.set(text, size);
            return text.height < 1.7 * size;
        });
    };
    const auto single = linesAt(users);
    // Closer lines are tried only after the drawn spacing has failed at each size down to the
    // user's, even if they would allow larger letters.
    for (const double spacing : {drawn, closest})
        for (double size = std::max(largest, users); size >= users - 0.1; size -= 0.5) {
            QVector<double> heights;
            for (int i = 0; i < texts.size(); ++i)
                heights += std::max(heightAt(texts[i], size, spacing),
                                    headings.isEmpty() ? 0 : heightAt(headings[i], size, spacing));
            const double spare = all - std::accumulate(heights.begin(), heights.end(), 0.0);
            if (spare < 0 || (size > users && linesAt(size) < single))
                continue;
            QVector<QTransform> rows;
            double top = room.top();
            for (int i = 0; i < texts.size(); ++i) {
                // With 40 to spare, four rows get 10 more each and fill the room.
                const QRectF row(room.left(), top, room.width(), heights[i] + spare / texts.size());
                // Takes the row from its even place in the drawing to its new one.
                rows += transformBetween({room.left(), room.top() + i * pitch, room.width(), height}, row);
                for (QVector<PlannedText>* all : {&headings, &texts})
                    if (!all->isEmpty()) {
                        Place& place = (*all)[i].place;
                        place.box = {place.box.left(), top + padding, place.box.width(), row.height() - 2 * padding};
                        place.spacing = std::min(place.spacing, spacing);
                        (*all)[i].size = size;
                    }
                top = row.bottom() + pitch - height;
            }
            return rows;
        }
    return {};
}
