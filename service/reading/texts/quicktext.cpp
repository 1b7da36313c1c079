/*
 * Turns the description of one text box into JSON: the kind of text it holds and the character
 * range of each point. quickTextJson reads the box into a content of one shape and asks
 * TitleReader for a kind first; an empty answer means no title. Text that is neither a title nor
 * turned then goes through PointReader, which cuts off typed numbers, groups the passages into
 * items and flattens these to points with levels; titles and turned texts get one point for each
 * line. rangesOf comes last and turns line positions into offsets within the shape, so points and
 * shape must come from the same content.
 */
#include "service/reading/texts/quicktext.h"

#include "service/reading/parts/covers.h"
#include "service/reading/recognition.h"
#include "service/reading/texts/points.h"

#include <QJsonArray>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace
{

constexpr int centredTitle = 3; // placeholder type
constexpr int horizontal = 1;   // text orientation
constexpr int longestTitle = 60;
constexpr double titleArea = 0.2; // of the slide's height
constexpr double titleSize = 24;

// A paragraph, or one half of it.
struct Point {
    TextParts parts;
    int level = 1;
    int from = 0; // where it begins in its first line, with what was typed before it
    // More text follows in the same line, so the range has to stop short of the paragraph's mark.
    bool endsEarly = false;
};

// --- Titles -------------------------------------------------------------------------------------------------------

bool hasFullStop(const QString& text)
{
    // The Chinese stop counts anywhere, the Latin one at the end alone: "It rains." has one,
    // "Version 2.5" and "To be continued..." have none.
    return text.contains(u'。') || (text.endsWith('.') && !text.endsWith(QLatin1String("..")));
}

// Keeps references to both arguments, which must outlive it; the slide's attributes are a copy.
class TitleReader
{
public:
    TitleReader(const QJsonObject& told, const SlideShape& shape)
        : m_told(told)
        , m_around(told["slideAttribute"].toObject())
        , m_shape(shape)
    {
    }

    QString kind() const // empty for texts that are no titles
    {
        // The index counts from 1, so index == count is the last slide. A missing value reads as 0
        // and fits neither the first slide nor the last.
        const int index = m_around["activeSlideIndex"].toInt(), count = m_around["slideCount"].toInt();
        const bool isPlaceholder = m_shape.placeholder == "title" || m_shape.unitType == "a";
        if (!isPlaceholder && !isShort())
            return {};
        // Without a title placeholder or another tagged title on the slide, a large text or one at
        // the top can take that part.
        const bool isOnly = !m_around["isHasTitlePlaceHold"].toBool() && !m_around["isHasOtherTitleTag"].toBool();
        const bool isLarge = m_shape.size() >= titleSize;
        const bool isOfSlide = isPlaceholder || (isOnly && (isLarge || isAtTop()));
        // Has to come before the cover: a closing "Thank you!" on slide 9 of 9 may have the
        // centred type too, and would end as "CoverTitle". In a deck of one slide, count > 1
        // leaves the title to the cover.
        if (isOfSlide && count > 1 && index == count && thanksTheAudience(m_shape.text()))
            return "BottomTitle";
        if ((isOfSlide && index == 1) || m_told["placeholderType"].toInt() == centredTitle)
            return "CoverTitle";
        // A large text further down is not enough here, though it was for the first and the last
        // slide; it becomes "OtherTitle".
        if (isPlaceholder || (isOnly && isAtTop()))
            return "TextTitle";
        return isLarge ? "OtherTitle" : "SmallTextTitle";
    }

private:
    bool isAtTop() const { return m_shape.box.center().y() < titleArea * outlookSize.height(); }

    bool isShort() const
    {
        // Two lines still make one paragraph if a line break parts them. The check of the line
        // count stands first in the condition below, so that lines[0] exists when its mark is
        // read.
        const QString text = m_shape.text().trimmed();
        const bool isOneParagraph =
            m_shape.lines.size() == 1 || (m_shape.lines.size() == 2 && m_shape.lines[1].followsBreak);
        return isOneParagraph && m_told["lineCount"].toInt() <= 2 && text.size() <= longestTitle &&
               !hasFullStop(text) && m_shape.lines[0].mark == Mark::None;
    }

    const QJsonObject& m_told;
    const QJsonObject m_around;
    const SlideShape& m_shape;
};

// --- Points -------------------------------------------------------------------------------------------------------

class PointReader
{
public:
    explicit PointReader(const SlideContent& content)
        : m_content(content)
        , m_lines(content.shapes[0].lines)
    {
    }

    // Typed numbers go before itemsOf groups the passages, so that it gets the words without them.
    // The lead is read after refineItems, which is given the whole reading to change.
    QVector<Point> run()
    {
        Passages passages = passagesOf(m_content, 0);
        takeTypedNumbers(passages);
        Reading reading;
        reading.items = itemsOf(passages);
        refineItems(m_content, reading);
        for (const Passage& passage : reading.lead)
            add(passage, 1);
        // A lead takes level 1 and pushes all items down to 2.
        const int top = reading.lead.isEmpty() ? 1 : 2;
        for (const SlideItem& item : reading.items) {
            for (const Passage& passage : item.heading)
                add(passage, top);
            // A detail lies one below its heading, if there is one, plus its own level: with top
            // 1, level 0 and a heading that is 1 + 0 + 1 = 2.
            for (const Passage& passage : item.detail)
                add(passage, top + passage.level + !item.heading.isEmpty());
        }
        return m_points;
    }

private:
    QString typedBefore(const Passage& passage) const
    {
        // Empty when the passage begins its line, blanks aside.
        const TextPart& first = passage.parts.first();
        return m_lines[first.line].text.left(first.start).trimmed();
    }

    // One number alone can be a part of its sentence.
    void takeTypedNumbers(Passages& passages) const
    {
        // Serves as a test and as the length to cut. It is 0 if the number is all there is, which
        // would leave an empty part, or if something else stands before it.
        const auto lengthOf = [&](const Passage& passage) {
            const int length = typedNumberLength(textOf(m_content, passage.parts.first()));
            return length < passage.parts.first().length && typedBefore(passage).isEmpty() ? length : 0;
        };
        if (std::count_if(passages.begin(), passages.end(), lengthOf) < 2)
            return;
        for (Passage& passage : passages) {
            // Moves the start past the number without losing it: add() still begins the range at
            // the line's start, and rangesOf finds the number in between.
            const int length = lengthOf(passage);
            passage.parts.first().start += length;
            passage.parts.first().length -= length;
        }
    }

    void add(const Passage& passage, int level)
    {
        Point point{passage.parts, level};
        const TextPart& first = passage.parts.first();
        const TextPart& last = passage.parts.last();
        // The second half of a line begins at its own text, or it would repeat what the first half
        // holds. In "Spring: sow" the first point starts at 0 and the second at 8. Just the point
        // before is compared, so points must be added in reading order.
        const bool goesOn = !m_points.isEmpty() && m_points.last().parts.last().line == first.line;
        const QString& line = m_lines[first.line].text;
        point.from = goesOn ? first.start : 0;
        while (point.from < first.start && line[point.from].isSpace())
            ++point.from;
        // Blanks at the end don't count as text left over, so such a range still reaches the mark.
        point.endsEarly = !m_lines[last.line].text.midRef(last.start + last.length).trimmed().isEmpty();
        m_points += point;
    }

    const SlideContent& m_content;
    const QVector<SlideLine>& m_lines;
    QVector<Point> m_points;
};

// What was typed as a bullet or a number, with the blanks behind it. Letters name choices, and stay.
QJsonObject typedMark(const QString& typed, int position)
{
    enum Bullet { Sign = 1, Number = 2 };
    static const QRegularExpression letter("[A-Za-z]");
    if (typed.trimmed().isEmpty() || typed.contains(letter))
        return {};
    // The 'x' gives the mark a text to stand before, as a number in a line has.
    if (typedNumberLength(typed + 'x') == 0)
        return {{"bulletCustom", typed}, {"bulletType", Sign}};
    static const QRegularExpression digits("\\d+");
    // Without Latin digits, as in "二、", the match is empty and gives 0, and the position among its
    // siblings steps in: 2 for the second point.
    const int number = digits.match(typed).captured().toInt();
    return {{"bulletCustom", typed}, {"bulletType", Number}, {"bulletNum", number > 0 ? number : position}};
}

// Ends are inclusive; that of a whole paragraph is its mark.
QJsonArray rangesOf(const SlideShape& shape, const QVector<Point>& points)
{
    QJsonArray ranges;
    QMap<int, int> counts; // by level
    for (const Point& point : points) {
        const TextPart& first = point.parts.first();
        const TextPart& last = point.parts.last();
        const SlideLine& line = shape.lines[first.line];
        const SlideLine& lastLine = shape.lines[last.line];
        // Back on a higher level, the counts below it are dropped, so that numbering starts anew
        // under the next parent. Levels 1, 2, 2, 1, 2 get the positions 1, 1, 2, 2, 1.
        while (!counts.isEmpty() && counts.lastKey() > point.level)
            counts.remove(counts.lastKey());
        const int position = ++counts[point.level];
        // "Spring: sow" in the first line gives 0 to 5 for "Spring", which ends early, and 8 to 11
        // for "sow", where 11 is the paragraph's mark just behind the last letter.
        const int end = point.endsEarly ? last.start + last.length - 1 : lastLine.text.size();
        QJsonArray range{line.start + point.from, lastLine.start + end, point.level};
        QJsonObject more = typedMark(line.text.mid(point.from, first.start - point.from), position);
        if (point.endsEarly)
            more["split"] = true;
        if (!more.isEmpty())
            range.append(more);
        ranges.append(range);
    }
    return ranges;
}

// As they are, each by itself.
QVector<Point> wholeLines(const SlideShape& shape)
{
    QVector<Point> points;
    // An empty line gets a point too, which holds its mark alone. Nothing is cut off here, so
    // typed bullets stay part of the text.
    for (int i = 0; i < shape.lines.size(); ++i)
        points += Point{{{0, i, 0, shape.lines[i].text.size()}}};
    return points;
}

} // namespace

QJsonObject quickTextJson(const QJsonObject& told)
{
    const SlideContent content = readShapeDescription(told);
    const SlideShape& shape = content.shapes.first();
    if (!shape.hasText())
        return {};

    QString kind = TitleReader(told, shape).kind();
    const bool isTitle = !kind.isEmpty();
    // The remainder lies between -180 and 180: 359.5 becomes -0.5 and passes for upright, 90
    // counts as turned. A missing orientation is horizontal.
    const bool isTurned = std::abs(std::remainder(shape.rotation, 360.0)) > 1 ||
                          told["textAttribute"]["textOrientation"].toInt(horizontal) != horizontal;
    QVector<Point> points = isTitle || isTurned ? wholeLines(shape) : PointReader(content).run();
    // Fewer than two points are no list. This also keeps points.first() below from an empty
    // vector.
    if (!isTitle && (isTurned || points.size() < 2))
        kind = "OtherText";
    else if (!isTitle) {
        const bool hasLevels = std::any_of(points.begin(), points.end(),
                                           [&](const Point& point) { return point.level != points.first().level; });
        kind = hasLevels || told["slideAttribute"]["isMultOutline"].toBool() ? "MultOutline" : "MultPara";
    }

    QJsonArray texts;
    // One list of ranges for each shape, and here there is one shape.
    texts.append(rangesOf(shape, points));
    return {{"label", QJsonObject{{"OVO_VQ_UNIT_TYPE", isTitle ? "a" : "f"}, {"OVO_VQ_UNIT_INDEX", "1"}}},
            {"shape_id", shape.id},
            {"slide_index", told["slideAttribute"]["activeSlideIndex"]},
            {"type", kind},
            {"sub_type", ""},
            {"text_range", texts}};
}
