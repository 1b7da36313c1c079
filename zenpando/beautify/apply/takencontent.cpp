/*
 * Decides what of a slide is still the user's after parts of it were taken, and deletes the rest.
 * Callers note whole shapes or spans of text first; holdsContent then judges a shape and its group
 * members, and removeFrom follows that judgement down to single paragraphs. Taken spans are
 * overwritten with a marker letter in a copy of the text, which both the check and the removal
 * read. The notes go by the address of a shape, so they hold for that very object.
 */
#include "zenpando/beautify/apply/takencontent.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/units/animation_copies.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <QRegularExpression>

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using text::TextSpan;

namespace
{

constexpr QChar takenLetter{0x0001}; // stands in no text

// One half of a surrogate pair can't be judged as a letter, so all characters beyond the basic
// plane count as words, emoji too.
bool hasWords(const QString& text)
{
    return std::any_of(text.begin(), text.end(), [](QChar c) { return c.isLetterOrNumber() || c.isSurrogate(); });
}

// One letter replaces one letter, so positions in the copy still fit the body; removeTakenText
// relies on it. Spans are cut to the text: start -2 with length 5 marks 0 to 2.
QString withoutSpans(const text::TextBody& body, const std::vector<TextSpan>& spans)
{
    QString text = body.text();
    for (const TextSpan& span : spans)
        for (int at = std::max(0, span.start); at < std::min(text.size(), span.start + span.length); ++at)
            text[at] = takenLetter;
    return text;
}

// What stands directly before a taken text may be its number.
bool hasWordsLeft(const QString& paragraph)
{
    // With # for a taken letter, "2. ###" leaves nothing, because "2. " stands before a taken text
    // and is a counter. In "### 2" the rest stands behind, so any letter or digit in it counts as
    // words. The same goes for a paragraph without a mark, which is its own last rest.
    QStringList rests = paragraph.split(takenLetter, Qt::SkipEmptyParts);
    const bool endsTaken = paragraph.endsWith(takenLetter);
    const QString last = endsTaken || rests.isEmpty() ? QString() : rests.takeLast();
    return hasWords(last) || std::any_of(rests.begin(), rests.end(),
                                         [](const QString& rest) { return hasWords(rest) && !isCounter(rest); });
}

bool isOrnamentLetter(const QString& letter)
{
    // The size has to be checked as well, since contains() is true for an empty string.
    return letter.size() == 1 && QStringLiteral("ixyz").contains(letter);
}

bool isTemplateOrnament(Shape& shape)
{
    const KBeautifyShapeUnit unit(&shape);
    return unit.isUnitTypeIWithSubTypeH() || (unit.isBeautifyUnit() && isOrnamentLetter(unit.unitTypeLetter()));
}

bool isRecognizedOrnament(const Shape& shape)
{
    const QString type = currentRecognition().tagValueForShape(shape.page().id(), shape.id(), TagKey::unitType, false);
    return isOrnamentLetter(lastPathPart(type));
}

// The order matters: a link counts even on an ornament, but not on an animation copy. What
// recognition calls an ornament is doubted once it has real text: "3" in it is no content, "Sales"
// is.
bool hasOwnContent(Shape& shape)
{
    if (isAnimationCopy(shape))
        return false;
    if (shape.hasLink())
        return true;
    if (isTemplateOrnament(shape))
        return false;
    const drawing::AbstractShape& drawn = shape.drawing();
    const text::TextBody* body = drawn.textBody();
    if (!shape.picture().isNull() || drawn.isPicture() || drawn.isEquation() || drawn.hasTable() || drawn.hasChart() ||
        drawn.hasSmartArt() || drawn.isEmbeddedObject() || drawn.isWebShape() || shape.type() == ShapeType::Control)
        return true;
    const QString text = body ? body->text().trimmed() : QString();
    if (text.isEmpty() || KBeautifyShapeUnit(&shape).isPresetTextUnchanged())
        return false;
    return !isRecognizedOrnament(shape) || !isCounter(text);
}

} // namespace

bool hasWordsOutside(const text::TextBody& body, const std::vector<TextSpan>& spans)
{
    const QStringList paragraphs = withoutSpans(body, spans).split(QChar::CarriageReturn);
    return std::any_of(paragraphs.begin(), paragraphs.end(), hasWordsLeft);
}

bool isCounter(const QString& text)
{
    // "12", "xvii" and "Step 02" match, "123" doesn't. Without the Unicode option letters of other
    // scripts would be \W, and "第3章" would pass as a counter.
    static const QRegularExpression counter(
        QStringLiteral("^\\W*((step|part|no)\\W*)?(\\d{1,2}|[a-z]|[ivx]{2,4}|[一二三四五六七八九十]{1,3}|[①-⑳])\\W*$"),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return counter.match(text).hasMatch();
}

static bool isAmount(const QString& text)
{
    // "5%" and "$3" get through isCounter, whose \W takes the signs for punctuation, so
    // countersAmong needs this test too.
    static const QRegularExpression sign(QStringLiteral("[%‰°+\\p{Sc}]"));
    return text.contains(sign);
}

// "03", "4.", "(5)" and "Step 6" are. "3" may as well say how many there are.
static bool isWrittenAsCounter(const QString& text)
{
    static const QRegularExpression written(QStringLiteral("^\\W*(0\\d|[a-z]+\\W*\\d+|\\d+\\s*[.)）、:：．])\\W*$"),
                                            QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::UseUnicodePropertiesOption);
    return written.match(text).hasMatch();
}

QStringList countersAmong(const QStringList& texts)
{
    static const QRegularExpression digits(QStringLiteral("\\d+"));
    // A set, so that repeated numbers don't break a series: "1", "1" and "2" give 2 - 1 = 1, one
    // less than the two numbers in it, and all three texts are returned.
    std::set<int> numbers;
    QStringList numbered;
    QStringList counters;
    for (const QString& text : texts) {
        if (!isCounter(text) || isAmount(text))
            continue;
        // Counters without digits, such as "b" or "IV", needn't form a series.
        if (const QString number = digits.match(text).captured(); !number.isEmpty()) {
            numbers.insert(number.toInt());
            numbered.append(text);
        } else {
            counters.append(text);
        }
    }
    // One follows the other. They begin with 1, unless the way they are written tells that they go on.
    const bool areSeries = !numbers.empty() && *numbers.rbegin() - *numbers.begin() == int(numbers.size()) - 1 &&
                           (*numbers.begin() == 1 ||
                            (numbers.size() > 1 && std::all_of(numbered.begin(), numbered.end(), isWrittenAsCounter)));
    return areSeries ? counters + numbered : counters;
}

bool isHeaderOrFooter(const Shape& shape)
{
    return placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
}

void TakenContent::add(const TakenContent& other)
{
    m_whole += other.m_whole;
    m_units += other.m_units;
    for (auto part = other.m_parts.begin(); part != other.m_parts.end(); ++part)
        for (const TextSpan& span : *part)
            take(*part.key(), span);
}

bool TakenContent::isTouched(const Shape& shape) const
{
    const ShapeRange members = shape.groupItems();
    return m_whole.contains(&shape) || m_parts.contains(&shape) ||
           std::any_of(members.begin(), members.end(), [this](const Shape* member) { return isTouched(*member); });
}

bool TakenContent::holdsContent(Shape& shape) const
{
    // Being taken whole outweighs a wish to keep the shape, and both come before the look at its
    // text. Spans may be noted only for shapes with a text body, which is used below without a
    // check.
    if (m_whole.contains(&shape))
        return false;
    if (m_kept.contains(&shape) || shape.tags().contains(TagKey::usersDrawing))
        return true;
    if (const auto parts = m_parts.find(&shape); parts != m_parts.end())
        return !shape.picture().isNull() || hasWordsOutside(*shape.drawing().textBody(), *parts);
    if (!shape.drawing().isGroup())
        return hasOwnContent(shape);
    const ShapeRange members = shape.groupItems();
    // An untouched ornament group goes whatever its members hold, unless it has a link. Once
    // something was taken from a group, its members are judged one by one.
    if (!isTouched(shape) && (shape.hasLink() || isTemplateOrnament(shape)))
        return shape.hasLink();
    return std::any_of(members.begin(), members.end(), [this](Shape* member) { return holdsContent(*member); });
}

HRESULT TakenContent::removeFrom(Shape& shape) const
{
    if (!holdsContent(shape))
        return shape.remove();
    if (m_parts.contains(&shape))
        return removeTakenText(shape);
    if (!isTouched(shape))
        return S_OK; // a drawing of the user's stays whole
    // Left here are groups from which something was taken: members with content stay, the others
    // go.
    for (Shape* member : shape.groupItems())
        if (const HRESULT code = removeFrom(*member); failed(code))
            return code;
    return S_OK;
}

HRESULT TakenContent::removeTakenText(Shape& shape) const
{
    text::TextBody& body = *shape.drawing().textBody();
    const QString marked = withoutSpans(body, m_parts.value(&shape));
    // From the last paragraph to the first, so that a removal doesn't shift the positions of those
    // still to come.
    for (int number = body.paragraphCount(); number-- > 0;) {
        const TextSpan paragraph = body.paragraph(number);
        const QString text = marked.mid(paragraph.start, paragraph.length - 1);
        // S_FALSE says that the paragraph stays and needs its taken runs cut out. Paragraphs that
        // were empty before go as well.
        HRESULT code = hasWordsLeft(text) ? S_FALSE : body.remove(paragraph.start, paragraph.length);
        // Runs go from right to left for the same reason. In "ab###cd##" end is 9 and start 7,
        // then 5 and 2, which leaves "abcd"; without another mark end becomes 0.
        for (int end = text.lastIndexOf(takenLetter) + 1; code == S_FALSE && end > 0;) {
            int start = end;
            while (start > 0 && text[start - 1] == takenLetter)
                --start;
            if (const HRESULT removed = body.remove(paragraph.start + start, end - start); failed(removed))
                return removed;
            end = text.leftRef(start).lastIndexOf(takenLetter) + 1;
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}
