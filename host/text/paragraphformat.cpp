/*
 * Reads and changes paragraph properties over a range of characters. Getters go through common(),
 * which gives one value if all touched paragraphs agree and TriMixed if not; setters check their
 * input and go through applyValue() or apply() to the body. Indents are kept in twips and spacings
 * packed with their unit into one int, and the helpers convert both from and to what callers see.
 * Several helpers tell TriMixed from real values by its being negative.
 */
#include "host/text/textframe.h"

#include "host/text/textbody.h"

#include <cmath>

namespace
{

constexpr double twipsPerPoint = 20;

using text::PropertySet;

int common(text::TextBody* body, int start, int length, quint32 id)
{
    if (!body || body->paragraphAt(start) < 0)
        return TriMixed;
    const int first = body->paragraphAt(start);
    // Looks at the last character inside the range, so a range that ends where a paragraph begins
    // leaves that one out. An empty range could land in the paragraph before; the maximum holds it
    // at the first.
    const int last = std::max(first, body->paragraphAt(std::min(start + length, body->length()) - 1));
    const int value = body->paragraphProperties(start).get(id);
    for (int number = first + 1; number <= last; ++number)
        if (body->paragraphProperties(body->paragraph(number).start).get(id) != value)
            return TriMixed;
    return value;
}

HRESULT apply(text::TextBody* body, int start, int length, const PropertySet& set)
{
    // A range that reaches past the end is cut to what the body has left.
    return body ? body->apply(set, start, std::min(length, body->length() - start)) : E_FAIL;
}

HRESULT applyValue(text::TextBody* body, int start, int length, quint32 id, int value)
{
    // When all paragraphs have the value already, the body is not touched, so no needless edit
    // arises.
    if (common(body, start, length, id) == value)
        return S_OK;
    PropertySet set(PropertySet::Kind::Paragraph);
    set.set(id, value);
    return apply(body, start, length, set);
}

float indent(text::TextBody* body, int start, int length, quint32 id)
{
    return static_cast<float>(common(body, start, length, id) / twipsPerPoint);
}

HRESULT setIndent(text::TextBody* body, int start, int length, quint32 id, float points)
{
    // Rounds to the nearest twip instead of cutting off: 0.37 points are 7.4 twips and become 7,
    // 0.38 are 7.6 and become 8.
    return applyValue(body, start, length, id, static_cast<int>(std::lround(points * twipsPerPoint)));
}

int rule(text::TextBody* body, int start, int length, text::ParagraphProperty which)
{
    const int packed = common(body, start, length, which);
    // A mixed result is passed on before unpacking, as it is no packed spacing.
    return packed < 0 ? packed : triState(text::Spacing::unpacked(packed, which).inLines);
}

// The distance stays as it is seen. A line of a text is 1.2 times as high as its letters, one between paragraphs as
// high as they are.
HRESULT setRule(text::TextBody* body, int start, int length, text::ParagraphProperty which, bool inLines)
{
    const int packed = common(body, start, length, which);
    // Without a body common() answers TriMixed, which is negative, so this test keeps a null body
    // from the use further down.
    if (packed < 0 && !body)
        return E_FAIL;
    text::Spacing spacing = text::Spacing::unpacked(std::max(0, packed), which);
    if (spacing.inLines == inLines)
        return S_OK;
    // The size at the start of the range stands for all of it. With 20-point letters, 1.5 lines
    // become 1.5 * 1.2 * 20 = 36 points within a paragraph, but 1.5 * 20 = 30 before or after one.
    const double line = body->runProperties(start).size() / twipsPerPoint * (which == text::LineSpacing ? 1.2 : 1);
    spacing.value = inLines ? spacing.value / line : spacing.value * line;
    spacing.inLines = inLines;
    return applyValue(body, start, length, which, spacing.packed(which));
}

float space(text::TextBody* body, int start, int length, text::ParagraphProperty which)
{
    const int packed = common(body, start, length, which);
    return packed < 0 ? static_cast<float>(packed) : static_cast<float>(text::Spacing::unpacked(packed, which).value);
}

HRESULT setSpace(text::TextBody* body, int start, int length, text::ParagraphProperty which, float value)
{
    // Written as a negation so that NaN is refused along with negative values.
    if (!(value >= 0))
        return E_INVALIDARG;
    // The number is taken in the unit now in force, lines or points; where paragraphs differ in
    // it, it counts as lines. To change both, set the rule first.
    const bool inLines = rule(body, start, length, which) != TriFalse;
    return applyValue(body, start, length, which, text::Spacing{value, inLines}.packed(which));
}

} // namespace

// Keeps the pointer and the range as given, without checking them. The body may be null; the
// helpers test for it.
ParagraphFormat::ParagraphFormat(text::TextBody* body, int start, int length)
    : m_body(body)
    , m_start(start)
    , m_length(length)
{
}

int ParagraphFormat::alignment() const
{
    return common(m_body, m_start, m_length, text::ParagraphAlignment);
}

HRESULT ParagraphFormat::setAlignment(int alignment)
{
    if (alignment < AlignLeft || alignment > 7)
        return E_INVALIDARG;
    return applyValue(m_body, m_start, m_length, text::ParagraphAlignment, alignment);
}

int ParagraphFormat::level() const
{
    const int level = common(m_body, m_start, m_length, text::OutlineLevel);
    // Levels are stored from 0 and shown from 1; a mixed result must not be shifted.
    return level < 0 ? level : level + 1;
}

HRESULT ParagraphFormat::setLevel(int level)
{
    if (level < 1 || level > 9)
        return E_INVALIDARG;
    return applyValue(m_body, m_start, m_length, text::OutlineLevel, level - 1);
}

float ParagraphFormat::leftIndent() const
{
    return indent(m_body, m_start, m_length, text::LeftIndent);
}

HRESULT ParagraphFormat::setLeftIndent(float points)
{
    return setIndent(m_body, m_start, m_length, text::LeftIndent, points);
}

float ParagraphFormat::firstLineIndent() const
{
    return indent(m_body, m_start, m_length, text::FirstLineIndent);
}

HRESULT ParagraphFormat::setFirstLineIndent(float points)
{
    return setIndent(m_body, m_start, m_length, text::FirstLineIndent, points);
}

int ParagraphFormat::lineRule() const
{
    return rule(m_body, m_start, m_length, text::LineSpacing);
}

HRESULT ParagraphFormat::setLineRule(bool lines)
{
    return setRule(m_body, m_start, m_length, text::LineSpacing, lines);
}

float ParagraphFormat::spaceWithin() const
{
    return space(m_body, m_start, m_length, text::LineSpacing);
}

HRESULT ParagraphFormat::setSpaceWithin(float value)
{
    return setSpace(m_body, m_start, m_length, text::LineSpacing, value);
}

int ParagraphFormat::ruleBefore() const
{
    return rule(m_body, m_start, m_length, text::SpaceBefore);
}

HRESULT ParagraphFormat::setRuleBefore(bool lines)
{
    return setRule(m_body, m_start, m_length, text::SpaceBefore, lines);
}

float ParagraphFormat::spaceBefore() const
{
    return space(m_body, m_start, m_length, text::SpaceBefore);
}

HRESULT ParagraphFormat::setSpaceBefore(float value)
{
    return setSpace(m_body, m_start, m_length, text::SpaceBefore, value);
}

int ParagraphFormat::ruleAfter() const
{
    return rule(m_body, m_start, m_length, text::SpaceAfter);
}

HRESULT ParagraphFormat::setRuleAfter(bool lines)
{
    return setRule(m_body, m_start, m_length, text::SpaceAfter, lines);
}

float ParagraphFormat::spaceAfter() const
{
    return space(m_body, m_start, m_length, text::SpaceAfter);
}

HRESULT ParagraphFormat::setSpaceAfter(float value)
{
    return setSpace(m_body, m_start, m_length, text::SpaceAfter, value);
}

int ParagraphFormat::bulletKind() const
{
    return common(m_body, m_start, m_length, text::BulletKindProperty);
}

HRESULT ParagraphFormat::setBulletKind(int kind)
{
    // The bounds rely on the kinds being numbered without gaps from BulletNone to BulletPicture.
    if (kind < BulletNone || kind > BulletPicture)
        return E_INVALIDARG;
    return applyValue(m_body, m_start, m_length, text::BulletKindProperty, kind);
}

QString ParagraphFormat::bulletCharacter() const
{
    const int character = common(m_body, m_start, m_length, text::BulletCharacterProperty);
    // Covers both an unset character, 0, and a mixed one; neither is a code to convert.
    if (character <= 0)
        return {};
    const auto code = static_cast<uint>(character);
    return QString::fromUcs4(&code, 1);
}

HRESULT ParagraphFormat::setBulletCharacter(const QString& character)
{
    // Whole code points are counted, so a character outside the 16-bit range stays in one piece.
    // Of a longer text only the first is used: "ab" sets "a".
    const QVector<uint> codes = character.toUcs4();
    if (codes.isEmpty())
        return E_INVALIDARG;
    if (bulletKind() == BulletCharacter && character == bulletCharacter())
        return S_OK;
    // Kind and character go in one set, so a single call to the body changes both.
    PropertySet set(PropertySet::Kind::Paragraph);
    set.set(text::BulletKindProperty, BulletCharacter);
    set.set(text::BulletCharacterProperty, static_cast<int>(codes.first()));
    return apply(m_body, m_start, m_length, set);
}
