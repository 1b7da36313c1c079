/*
 * Judges whether two texts or shapes could belong to one series, and whether sections place their
 * parts alike. The pair tests weigh extent, numbering and wording, and isSimilarItem() accepts a
 * pair on one of the three. The section tests reduce a section to a list of corner points and
 * compare such lists index by index, so the order of a section's texts matters. Nothing here keeps
 * state or changes its arguments.
 */
#include "zenpando/beautify/identify/pass/shape_likeness.h"

#include "zenpando/beautify/identify/model/text_measures.h"

#include <QLineF>

#include <algorithm>

namespace identify::diagram
{

namespace
{

template<class Number>
bool haveSameRest(const QString& a, const QString& b, bool (*split)(const QString&, Number*, QString*))
{
    // Both calls write into the same number because its value plays no part: the remainders
    // decide.
    Number number{};
    QString restOfA;
    QString restOfB;
    return split(a, &number, &restOfA) && split(b, &number, &restOfB) && restOfA == restOfB;
}

bool hasSimilarFont(const OriginalShape& a, const OriginalShape& b, double sizeTolerance)
{
    return a.fontName == b.fontName && isNearlyEqual(a.fontSize, b.fontSize, sizeTolerance);
}

bool hasSimilarExtent(const OriginalShape& a, const OriginalShape& b)
{
    return (isSimilarSize(a.rect, b.rect, 0.1) || isSimilarWidthSameHeight(a.rect, b.rect, 0.2) ||
            isSimilarHeightSameWidth(a.rect, b.rect, 0.2)) &&
           isSimilarTextLength(a.text, b.text, 0.2);
}

bool hasSimilarWording(const OriginalShape& a, const OriginalShape& b)
{
    const int length = a.text.size();
    if (length < 10)
        return false;
    // When the sizes are alike, the wording alone decides and the font is not looked at.
    if (isSimilarSize(a.rect, b.rect, length < 16 ? 0.33 : 0.31))
        return isSimilarText(a.text, b.text, 0.2);
    // Where the sizes differ, a like font and a stricter match of the texts can make up for it,
    // from 12 characters on.
    return length >= 12 && hasSimilarFont(a, b, 0.3) && isSimilarText(a.text, b.text, 0.1);
}

} // namespace

bool isSmallDecoration(const OriginalShape& shape)
{
    constexpr double side = 65;
    constexpr double largestArea = 3600;
    // The area limit also drops shapes that pass both side limits: 64 by 64 gives 4096 and fails,
    // 64 by 56 gives 3584 and passes.
    return !shape.hasText() && shape.rect.width() < side && shape.rect.height() < side &&
           area(shape.rect) < largestArea;
}

bool isContentsTitle(const OriginalShape& shape)
{
    // Each string contains the empty one, so hasText() has to rule that out first.
    return shape.hasText() && QStringLiteral("目录").contains(shape.text);
}

bool isNumberTwin(const OriginalShape& a, const OriginalShape& b)
{
    return a.text.size() == b.text.size() && isAllDigits(a.text) && isAllDigits(b.text);
}

bool isSameNumberKind(const OriginalShape& a, const OriginalShape& b)
{
    if (!a.hasText() || !b.hasText())
        return false;
    if (haveSameRest(a.text, b.text, splitLeadingInteger) || haveSameRest(a.text, b.text, splitLeadingDecimal))
        return true;
    if (a.text.size() == b.text.size() && isNumberText(a.text) && isNumberText(b.text))
        return true;
    // A numeral may stand first or after one character. In the second case that leading character
    // must be the same in both texts.
    const std::optional<ParsedNumber> first = parseChineseNumeral(a.text);
    if (!first || first->position > 1)
        return false;
    const std::optional<ParsedNumber> second = parseChineseNumeral(b.text);
    return second && second->position == first->position && (first->position == 0 || a.text[0] == b.text[0]);
}

bool isSameNumberingTemplate(const OriginalShape& a, const OriginalShape& b, NumberParser parse)
{
    const std::optional<ParsedNumber> first = parse(a.text);
    const std::optional<ParsedNumber> second = parse(b.text);
    if (!first || !second || first->position != second->position)
        return false;
    // Works on copies, so the records keep their texts. What is left after taking out the
    // numeral's character must be identical.
    return QString(a.text).remove(first->position, 1) == QString(b.text).remove(first->position, 1);
}

bool isSimilarItem(const OriginalShape& a, const OriginalShape& b)
{
    // Two textless shapes can match by extent alone, since the other two tests need text.
    return a.hasText() == b.hasText() && (hasSimilarExtent(a, b) || isSameNumberKind(a, b) || hasSimilarWording(a, b));
}

bool isSameStyleItem(const OriginalShape& a, const OriginalShape& b)
{
    return a.hasText() && b.hasText() && a.fontFlag == b.fontFlag && hasSimilarFont(a, b, 0.3) && isSimilarItem(a, b);
}

Points sectionAnchors(const Section& section)
{
    Points anchors;
    QRectF textless;
    for (const OriginalShape* shape : section.shapes) {
        if (shape->hasText())
            anchors.push_back(shape->rect.topLeft());
        else
            textless |= shape->rect;
    }
    // A flat line has an empty rectangle, so textless shapes that amount to no more than that add
    // no anchor.
    if (!textless.isEmpty())
        anchors.push_back(textless.topLeft());
    return anchors;
}

bool hasSameArrangement(const Section& a, const Section& b)
{
    constexpr double smallestCosine = 0.985; // about 10 degrees
    const Points first = sectionAnchors(a);
    const Points second = sectionAnchors(b);
    if (first.size() != second.size())
        return false;
    for (size_t i = 1; i < first.size(); ++i) {
        // Compares directions without dividing: (100, 0) and (200, 20) have the dot product 20000,
        // above 0.985 * 20100, so they agree although one is twice as long. Anchors that coincide
        // have no direction and fail. With fewer than two anchors the loop doesn't run and the
        // sections count as alike.
        const double lengths = QLineF(first[0], first[i]).length() * QLineF(second[0], second[i]).length();
        if (lengths <= 0 || QPointF::dotProduct(first[i] - first[0], second[i] - second[0]) < smallestCosine * lengths)
            return false;
    }
    return true;
}

bool hasSameArrangements(const Diagram& diagram)
{
    return std::all_of(diagram.sections.begin() + 1, diagram.sections.end(),
                       [&](const Section& section) { return hasSameArrangement(diagram.sections.front(), section); });
}

bool isSameLayout(const Points& a, const Points& b)
{
    constexpr size_t mostAnchors = 12;
    if (a.size() != b.size() || a.size() > mostAnchors)
        return false;
    Points offsets;
    std::transform(a.begin(), a.end(), b.begin(), std::back_inserter(offsets), std::minus<>());
    return areAlikeOffsets(offsets);
}

bool isUniformDiagram(const Diagram& diagram)
{
    // Also keeps begin() + 1 below valid, which needs at least one section. A single section is
    // uniform by itself.
    if (diagram.sections.empty() || !diagram.shapes.empty())
        return false;
    const Points first = sectionAnchors(diagram.sections.front());
    return std::all_of(diagram.sections.begin() + 1, diagram.sections.end(),
                       [&](const Section& section) { return isSameLayout(sectionAnchors(section), first); });
}

} // namespace identify::diagram
