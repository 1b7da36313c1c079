/*
 * Reads ordinal numbers from short texts in four writings and uses them to number and order the
 * sections of a diagram. identifyDecorationNumbers() tries one parser after the other until
 * findNumberColumn() finds a place at which the shapes of the sections hold usable numbers. That
 * step sets the sections' numbers and number shapes. The sections are then sorted by number, or by
 * position where neither of two has one. The parsers keep no state and can be used alone.
 */
#include "zenpando/beautify/identify/model/decoration_numbers.h"

#include "zenpando/beautify/identify/model/diagram.h"
#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/number_words.h"

#include <set>

namespace identify::diagram
{

namespace
{

bool isSmallOrdinal(quint32 value)
{
    return value < 13;
}

// Lets a timeline count as numbered: 2024 is accepted in the first section, while 100 is neither a
// year nor a small ordinal.
bool isYearNumber(quint32 value)
{
    return value >= 1971 && value < 2100;
}

// A column is the same place in the shapes of all sections. The first section is not compared.
bool hasDistinctNumbers(const Diagram& diagram, NumberParser parse, size_t column)
{
    std::set<quint32> values;
    return std::all_of(diagram.sections.begin() + 1, diagram.sections.end(), [&](const Section& section) {
        const std::optional<ParsedNumber> number = parse(section.shapes[column]->text);
        // A text without a number or a value seen before rules the column out.
        return number && values.insert(number->value).second;
    });
}

// Leaves the diagram unchanged when it returns false, so the next parser starts afresh. There must
// be at least one section.
bool findNumberColumn(Diagram& diagram, NumberParser parse, bool strict)
{
    constexpr int longText = 6;
    const ShapeList& first = diagram.sections.front().shapes;
    // Only places that even the smallest section has can be compared, which keeps the indexing
    // below within bounds.
    size_t columnCount = first.size();
    for (const Section& section : diagram.sections)
        columnCount = std::min(columnCount, section.shapes.size());

    std::vector<size_t> columns;
    for (size_t column = 0; column < columnCount; ++column) {
        const std::optional<ParsedNumber> number = parse(first[column]->text);
        if (number && (isSmallOrdinal(number->value) || isYearNumber(number->value)) &&
            hasDistinctNumbers(diagram, parse, column))
            columns.push_back(column);
    }
    if (columns.empty())
        return false;

    // Exact numbers win, as false sorts before true; then the shorter text in the first section;
    // then the earlier column. "01" is preferred to "Phase 1 of the work".
    const size_t best = std::ranges::min(columns, {}, [&](size_t column) {
        return std::pair(!parse(first[column]->text)->exact, first[column]->text.size());
    });
    for (Section& section : diagram.sections) {
        OriginalShape* shape = section.shapes[best];
        // Can't be empty: the column was kept only because each section's text there could be
        // parsed.
        const ParsedNumber number = *parse(shape->text);
        section.number = int(number.value);
        section.longNumberText = shape->text.size() >= longText;
        // When strict, an inexact number still orders its section, but its shape isn't marked as
        // the number's.
        if (!strict || number.exact)
            section.numberShape = shape;
    }
    return true;
}

bool isRowMajorLayout(const Diagram& diagram)
{
    const Rects rects = sectionRects(diagram);
    if (rects.size() >= 3 && rects.size() <= 12) {
        QPointF travelled;
        for (size_t i = 1; i < rects.size(); ++i)
            travelled +=
                {std::abs(rects[i].left() - rects[i - 1].left()), std::abs(rects[i].top() - rects[i - 1].top())};
        // Sections in one column, say with tops 130, 245 and 360, move 0 across and 230 down and
        // are sorted from the top. Those in one row are sorted from the left. Only a layout that
        // moves both ways goes on to the test of its proportions.
        if (travelled.x() < 1 || travelled.y() < 1)
            return travelled.x() < 1;
    }
    constexpr double wide = 1.2;
    QSizeF sum(0, 0);
    for (const QRectF& rect : rects)
        sum += rect.size();
    return sum.width() > wide * sum.height();
}

// Corners are given with the axis first that counts first.
bool sectionLess(const Section& a, const QPointF& cornerA, const Section& b, const QPointF& cornerB)
{
    // Position decides only when neither section has a number.
    if (a.number != Section::baseNumber || b.number != Section::baseNumber)
        return a.number < b.number;
    return isNearlyEqual(cornerA.x(), cornerB.x(), 0.1) ? cornerA.y() < cornerB.y() : cornerA.x() < cornerB.x();
}

bool sectionLessByRow(const Section& a, const Section& b)
{
    return sectionLess(a, a.rect.topLeft().transposed(), b, b.rect.topLeft().transposed());
}

bool sectionLessByColumn(const Section& a, const Section& b)
{
    return sectionLess(a, a.rect.topLeft(), b, b.rect.topLeft());
}

} // namespace

std::optional<ParsedNumber> parseDigitNumber(const QString& text)
{
    const int start = int(std::find_if(text.begin(), text.end(), isAsciiDigit) - text.begin());
    quint32 value = 0;
    QString rest;
    if (!splitLeadingInteger(text.mid(start), &value, &rest) || rest.startsWith(QLatin1Char('%')))
        return {};
    const bool standsAlone = start == 0 && (rest.isEmpty() || rest == QLatin1String("."));
    // The position is that of the last digit: 3 in "No.3". That text isn't exact, because it
    // doesn't start with the digit.
    return ParsedNumber{value, text.size() - rest.size() - 1, standsAlone && isSmallOrdinal(value)};
}

std::optional<ParsedNumber> parseChineseNumeral(const QString& text)
{
    constexpr int longestLabel = 5;
    // The whole text is searched for financial numerals first, so one of these wins over a common
    // numeral further ahead.
    for (const QString& numerals : {financialNumerals, commonNumerals})
        for (int position = 0; position < text.size(); ++position)
            if (const int place = numerals.indexOf(text[position]); place >= 0)
                return ParsedNumber{quint32(place + 1), position, text.size() <= longestLabel};
    return {};
}

std::optional<ParsedNumber> parseLetterNumber(const QString& text)
{
    // The length test also keeps out the empty text, which indexOf() would find at 0. "b" stands
    // at 8, and 8 % 7 + 1 = 2.
    const int place = text.size() == 1 ? QStringLiteral("ABCDEFGabcdefg").indexOf(text) : -1;
    if (place < 0)
        return {};
    return ParsedNumber{quint32(place % 7 + 1), 0, true};
}

std::optional<ParsedNumber> parseEnglishNumberWord(const QString& text)
{
    constexpr int longestLabel = 11;
    if (text.size() > longestLabel)
        return {};
    for (int value = 1; value <= 10; ++value) {
        const QString word = englishNumberWord(value);
        // Goes on behind a hit that is only part of a longer word: "two" in "twofold" is refused
        // for the "f" after it.
        for (int at = -1; (at = text.indexOf(word, at + 1, Qt::CaseInsensitive)) >= 0;) {
            const int end = at + word.size();
            if ((at == 0 || text[at - 1] == u' ') && (end == text.size() || QStringLiteral(" .、").contains(text[end])))
                return ParsedNumber{quint32(value), at, true};
        }
    }
    return {};
}

void identifyDecorationNumbers(Diagram& diagram, bool strict)
{
    if (diagram.sections.empty())
        return;
    for (NumberParser parse : {parseDigitNumber, parseChineseNumeral, parseLetterNumber, parseEnglishNumberWord})
        if (findNumberColumn(diagram, parse, strict))
            break;
    // Runs even when no numbers were found. Near equality of corners isn't transitive, which
    // std::sort doesn't permit in a comparison; an insertion sort still ends.
    insertionSort(diagram.sections, isRowMajorLayout(diagram) ? sectionLessByRow : sectionLessByColumn);
}

} // namespace identify::diagram
