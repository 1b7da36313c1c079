// The text of a unit, which may stand in a shape of its own, in a part of one, or in several.
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr QChar paragraphMark{0x000D};

const text::TextBody* bodyOf(Shape* shape)
{
    return getShapeTextBody(getDrawingShape(shape));
}

int textLengthOf(Shape* shape)
{
    const text::TextBody* body = bodyOf(shape);
    // Leaves out the last character, the mark that ends the last paragraph. Without a text body
    // the length is 0.
    return body ? body->length() - 1 : 0;
}

QString shapeText(Shape* shape)
{
    if (textLengthOf(shape) <= 0)
        return {};
    const QString text = bodyOf(shape)->text(0, textLengthOf(shape));
    // Runs of white space don't matter in the comparison, so example text that merely wraps
    // differently still counts as none. Text that does differ is returned with its white space as
    // it stands.
    return text.simplified() == shapePresetText(shape).simplified() ? QString() : text;
}

QString textOf(const text::TextBody& body, int start, int length)
{
    // Callers may come with 0 or less, for instance when the mark is taken off a range that held
    // nothing else.
    return length > 0 ? body.text(start, length) : QString();
}

bool hasSplit(const BeautifyTextRanges& ranges)
{
    return std::any_of(ranges.begin(), ranges.end(), [](const BeautifyTextRange& range) { return range.split; });
}

// Words of the shape that belong to another unit.
bool leavesWordsOut(Shape* shape, const BeautifyTextRanges& ranges)
{
    // Blanks the unit's ranges in a copy of the text and looks for what remains. The end of a
    // range is inclusive: with "abc def" and the range 0 to 3, "def" is left and the answer is
    // true. Without body or ranges nothing is left, so the answer is false.
    const text::TextBody* body = bodyOf(shape);
    QString rest = body && !ranges.isEmpty() ? body->text() : QString();
    for (const BeautifyTextRange& range : ranges)
        for (int i = std::max(range.start, 0); i <= range.end && i < rest.size(); ++i)
            rest[i] = QChar::Space;
    return !rest.trimmed().isEmpty();
}

int lengthOf(const BeautifyTextRanges& ranges)
{
    int length = 0;
    for (const BeautifyTextRange& range : ranges)
        length += range.length();
    return length;
}

QString hostText(const text::TextBody* body, const BeautifyTextRanges& ranges)
{
    QString all;
    for (const BeautifyTextRange& range : ranges) {
        // A single range that ends before it starts empties the whole result, including text
        // already gathered.
        if (!body || range.start > range.end)
            return {};
        const QString text = textOf(*body, range.start, range.length());
        all += text;
        // A split range gets its mark only if it gave text, so empty ranges add no blank
        // paragraphs.
        if (range.split && !text.isEmpty())
            all += paragraphMark;
    }
    return all;
}

} // namespace

// The last paragraph goes without its mark, unless one is to be set there.
QString KPandoBeautifyUnit::textRangeText(int position) const
{
    const text::TextBody* body = bodyOf(extInfoShape(position));
    if (!body || position >= m_extInfo.paragraphs.size())
        return {};
    QString all;
    const BeautifyTextRanges& ranges = m_extInfo.paragraphs[position];
    for (int i = 0; i < ranges.size(); ++i) {
        const BeautifyTextRange& range = ranges[i];
        // Only the last range loses its final character. Two unsplit ranges, "ab" and "cd" each
        // with its mark, give "ab", mark, "cd". A split last range keeps all its characters and
        // gets a mark added.
        const bool dropsMark = i == ranges.size() - 1 && !range.split;
        all += textOf(*body, range.start, range.length() - (dropsMark ? 1 : 0));
        if (range.split)
            all += paragraphMark;
    }
    return all;
}

// The recognition says which paragraphs of the unit's own shape belong to it.
bool KPandoBeautifyUnit::isOwnRecord(int position) const
{
    // The test for a shape comes first, so that two nulls never pass as a match. Callers read the
    // first paragraphs right after this and rely on the size check here.
    return shape() && position < m_extInfo.paragraphs.size() && extInfoShape(position) == shape();
}

QString KPandoBeautifyUnit::unitText() const
{
    // The order decides: a text host goes before the unit's own shape, and the recognition's
    // shapes count only when there is neither.
    if (m_textHost)
        return hostText(bodyOf(m_textHost), m_textRanges);
    if (shape()) {
        // The recorded ranges are used when the record names this one shape or splits its text.
        // Otherwise the whole text of the shape is taken, less example text.
        const bool isRecorded = isOwnRecord(0) && (m_extInfo.shapeIds.size() == 1 || hasSplit(m_extInfo.paragraphs[0]));
        return isRecorded ? textRangeText(0) : shapeText(shape());
    }
    QString all;
    // Ranges within one shape are joined as they stand; no mark is dropped or added.
    if (m_extInfoState == ExtInfoState::PartOfShape && !m_extInfo.paragraphs.isEmpty()) {
        if (const text::TextBody* body = bodyOf(extInfoShape(0)))
            for (const BeautifyTextRange& range : m_extInfo.paragraphs[0])
                all += textOf(*body, range.start, range.length());
        return all;
    }
    if (m_extInfoState != ExtInfoState::SeveralShapes)
        return {};
    for (int i = 0; i < m_extInfo.shapeIds.size(); ++i) {
        // The mark goes between shapes even if one has no text: an empty second of three leaves
        // two marks in a row.
        if (i > 0)
            all += paragraphMark;
        // A shape without recorded paragraphs gets an empty list here, counts as not divided and
        // is read whole.
        const BeautifyTextRanges ranges = m_extInfo.paragraphs.value(i);
        const bool isPart = hasSplit(ranges) || leavesWordsOut(extInfoShape(i), ranges);
        all += isPart ? textRangeText(i) : shapeText(extInfoShape(i));
    }
    return all;
}

int KPandoBeautifyUnit::textLength() const
{
    if (shape()) {
        const bool isRecorded = isOwnRecord(0) && m_extInfo.shapeIds.size() == 1 && !hasSplit(m_extInfo.paragraphs[0]);
        return isRecorded ? textRangeText(0).size() : textLengthOf(shape());
    }
    // Each split range adds one for the mark set behind it: lengths 3 and 4, the first split, give
    // 8.
    if (m_textHost)
        return lengthOf(m_textRanges) + int(std::count_if(m_textRanges.begin(), m_textRanges.end(),
                                                          [](const auto& range) { return range.split; }));
    int length = 0;
    for (const BeautifyTextRanges& ranges : m_extInfo.paragraphs)
        length += lengthOf(ranges);
    return length;
}

bool KPandoBeautifyUnit::hasUserContent(bool contentsWordCounts, bool promptOnly) const
{
    // These count as content whatever their text and whatever the flags, so they must be sorted
    // out before any text is read.
    if (!isBeautifyUnit() || isTextLikeUnit() || isUnitTypeTheta() || hasTextHost())
        return true;
    if (isUnitTypeI())
        return false;
    // One child with content is enough; a parent without children has none.
    if (isTypeHOrGraphic())
        return std::any_of(children().begin(), children().end(), [&](const KPandoBeautifyUnit* child) {
            return child->hasUserContent(contentsWordCounts, promptOnly);
        });
    if (!shape())
        return !promptOnly && !unitText().trimmed().isEmpty();
    if (textLengthOf(shape()) <= 0)
        return false;
    // Must stand before the last test, which promptOnly or unchanged preset text would turn to
    // false. The word has to be the whole text, apart from white space around it.
    if (contentsWordCounts && bodyOf(shape())->text(0, textLengthOf(shape())).simplified() == QStringLiteral("目录"))
        return true;
    return !promptOnly && !isPresetTextUnchanged();
}
