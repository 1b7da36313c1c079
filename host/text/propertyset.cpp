/*
 * Keeps the properties of characters or of a paragraph under identifiers and looks them up in the
 * own values first, then in a shared inherited map that is never written to. Numbers pass through
 * get and set, which translate the few paragraph properties that are stored in another form, while
 * put stores a value as it is. Spacing turns lines or points into one whole number and back.
 */
#include "host/text/propertyset.h"

#include <cmath>

namespace text
{

namespace
{

constexpr int defaultSize = 360; // 18 points

// Lines are counted in hundredths, points in twips. Line spacing needs three bits for the unit, the others two.
constexpr int lineSpacingFactor = 8;
constexpr int lineSpacingInLines = 1;
constexpr int lineSpacingInPoints = 7;
constexpr int paragraphSpacingFactor = 4;
constexpr int paragraphSpacingInPoints = 2;

} // namespace

// 1.5 lines as line spacing become 150 * 8 + 1 = 1201, and 12 points 240 * 8 + 7 = 1927. 6 points
// before a paragraph become 120 * 4 + 2 = 482.
int Spacing::packed(ParagraphProperty which) const
{
    const int number = static_cast<int>(std::lround(value * (inLines ? 100 : 20)));
    if (which == LineSpacing)
        return number * lineSpacingFactor + (inLines ? lineSpacingInLines : lineSpacingInPoints);
    return number * paragraphSpacingFactor + (inLines ? 0 : paragraphSpacingInPoints);
}

Spacing Spacing::unpacked(int value, ParagraphProperty which)
{
    // The -1 that get answers for a value set nowhere ends here, as a Spacing whose value is -1.
    if (value < 0)
        return {};
    const int factor = which == LineSpacing ? lineSpacingFactor : paragraphSpacingFactor;
    const int unit = value % factor;
    // 1201 leaves the unit 1 and the number 150, hence 1.5 lines. For paragraph spacing, a unit
    // other than 2 counts as lines.
    const bool inLines = which == LineSpacing ? unit == lineSpacingInLines : unit != paragraphSpacingInPoints;
    return {value / factor / (inLines ? 100.0 : 20.0), inLines};
}

PropertySet::PropertySet(Kind kind, Values own, std::shared_ptr<const Values> inherited)
    : m_kind(kind)
    , m_own(std::move(own))
    , m_inherited(std::move(inherited))
{
}

const PropertyValue* PropertySet::find(quint32 id) const
{
    if (const auto own = m_own.find(id); own != m_own.end())
        return &own->second;
    if (!m_inherited)
        return nullptr;
    const auto inherited = m_inherited->find(id);
    return inherited == m_inherited->end() ? nullptr : &inherited->second;
}

int PropertySet::get(quint32 id, bool* present) const
{
    // The distance from a bullet to its text is the hanging indent, seen from the other side.
    const bool isDistance = m_kind == Kind::Paragraph && id == TextDistance;
    const PropertyValue* found = find(isDistance ? quint32(FirstLineIndent) : id);
    if (present)
        *present = found != nullptr;
    const int* number = found ? std::get_if<int>(found) : nullptr;
    // A first line indent of -360 reads as a distance of 360; an indent to the right gives 0.
    if (number)
        return isDistance ? std::max(0, -*number) : *number;
    // A value of another type also ends here: "present" is then true, though the answer is no
    // number.
    return m_kind == Kind::Run && id == RunSize ? defaultSize : -1;
}

void PropertySet::set(quint32 id, int value)
{
    // Sets of characters go first, since the same identifiers mean other things there. For
    // paragraphs, setting the list index that is already in force writes nothing and leaves the
    // bullet kind as it is.
    if (m_kind == Kind::Run)
        put(id, value);
    else if (id == TextDistance)
        put(FirstLineIndent, -value);
    else if (id != BulletListIndex)
        put(id, value);
    else if (value != get(BulletListIndex))
        setNumberingList(value);
}

QString PropertySet::text(quint32 id) const
{
    return value<QString>(id);
}

void PropertySet::setText(quint32 id, const QString& value)
{
    put(id, value);
}

bool PropertySet::isOwn(quint32 id) const
{
    return m_own.count(m_kind == Kind::Paragraph && id == TextDistance ? quint32(FirstLineIndent) : id) > 0;
}

void PropertySet::pin(quint32 id)
{
    if (const PropertyValue* found = find(id))
        m_own[id] = *found;
}

void PropertySet::clear(quint32 id)
{
    // The inherited value shows again. Unlike ClearProps, this does not mark the value as left
    // alone.
    m_own.erase(id);
}

void PropertySet::put(quint32 id, PropertyValue value)
{
    m_own[id] = std::move(value);
    // A new value ends the mark that ClearProps made, so the later of the two calls decides.
    m_leftAlone.erase(id);
}

void PropertySet::setNumberingList(int index)
{
    // The kind changes along with the index, so a paragraph that had a character as its bullet
    // becomes a numbered one.
    put(BulletKindProperty, 2);
    put(BulletListIndex, index);
}

} // namespace text

void KTextPropBase::ClearProps(text::PropertySet& set, const std::vector<quint32>& ids)
{
    for (const quint32 id : ids) {
        set.m_own.erase(id);
        set.m_leftAlone.insert(id);
    }
}
