#include "service/reading/texts/boxreader.h"

#include "service/reading/texts/counts.h"

#include <algorithm>

namespace
{

constexpr double marginStep = 8; // points; margins that differ less are one level

} // namespace

// Whether the passage stands below the other in the outline.
bool BoxReader::isBelow(const Passage& passage, const Passage& other) const
{
    const SlideLine& line = first(passage);
    const SlideLine& above = first(other);
    if (line.level != above.level)
        return line.level > above.level;
    const QString text = textOf(m_content, other.parts);
    const bool isHeading = other.mark == Mark::None && !counts(text);
    if (above.bold && !line.bold && m_hasBoldHeadings)
        return true;
    if (line.bold && m_hasBoldHeadings && beginsAlike(passage, m_passages.first()))
        return false;
    if (hangsBelow(line, above) && passage.mark == Mark::None && other.mark == Mark::Bullet)
        return true;
    if (m_hasBulletHeadings)
        return passage.mark == Mark::None && other.mark == Mark::Bullet;
    if (passage.mark != other.mark && passage.mark != Mark::None && isHeading)
        return true;
    if (((line.followsBreak && !above.followsBreak) || isIndentedBelow(passage, other)) && other.mark != Mark::None &&
        passage.mark == Mark::None)
        return !isTypedNumber(passage) || formOfMark(typedMarkOf(passage)) != formOfMark(typedMarkOf(other));
    return line.margin > above.margin + marginStep && (passage.mark != Mark::Number || other.mark != Mark::Number) &&
           !counts(textOf(m_content, passage.parts));
}

// It begins where the words of the bullet above it do, not where the bullet stands.
bool BoxReader::hangsBelow(const SlideLine& line, const SlideLine& above)
{
    constexpr double near = 2; // points
    return !line.box.isEmpty() && !above.box.isEmpty() && std::abs(line.margin + line.indent - above.margin) < near &&
           above.margin > marginStep && std::abs(line.box.left() - above.box.left()) < near;
}

bool BoxReader::beginsAlike(const Passage& one, const Passage& other) const
{
    return one.mark == other.mark && std::abs(first(one).margin - first(other).margin) <= marginStep;
}

// Where bullets stand before all lines, bold ones lead when none of them follows another.
bool BoxReader::hasBoldHeadings() const
{
    const auto isBold = [&](const Passage& passage) { return first(passage).bold; };
    if (m_passages.isEmpty() || !isBold(m_passages.first()) || isBold(m_passages.last()))
        return false;
    const Passage& model = m_passages.first();
    if (model.mark == Mark::None || model.mark != m_passages.last().mark)
        return true;
    int headings = 0;
    for (int i = 0; i < m_passages.size(); ++i) {
        if (first(m_passages[i]).level != first(model).level)
            return false;
        if (!isBold(m_passages[i]))
            continue;
        if (isBold(m_passages[i + 1]) || !beginsAlike(m_passages[i], model))
            return false;
        ++headings;
    }
    return headings > 1;
}

// Where some bullets stand further in than others, those that stand alike are equals, bold or not.
bool BoxReader::hasMargins() const
{
    const auto isMarked = [](const Passage& passage) { return passage.mark != Mark::None; };
    const auto model = std::find_if(m_passages.begin(), m_passages.end(), isMarked);
    return std::any_of(model, m_passages.end(), [&](const Passage& one) {
        return isMarked(one) && std::abs(first(one).margin - first(*model).margin) > marginStep;
    });
}

// Short bullets, each with a plain paragraph of its own below it.
bool BoxReader::hasBulletHeadings() const
{
    int bullets = 0;
    for (int i = 0; i < m_passages.size(); ++i) {
        if (m_passages[i].mark == Mark::None || (i == 0 && first(m_passages[i]).bold))
            continue;
        if (m_passages[i].mark != Mark::Bullet || i + 1 == m_passages.size() || m_passages[i + 1].mark != Mark::None ||
            !isHeadingOf(textOf(m_content, m_passages[i].parts), textOf(m_content, m_passages[i + 1].parts)))
            return false;
        ++bullets;
    }
    return bullets >= 2;
}

// A count that was typed under the words of a bullet belongs to it.
bool BoxReader::countsBelow(const Passage& passage, const Passage& before) const
{
    return m_hasMargins && before.mark == Mark::Bullet && isTypedNumber(passage) && beginsCount(typedMarkOf(passage)) &&
           first(passage).margin > first(before).margin - marginStep;
}

// Where margins tell the levels, a bullet has that of an earlier one that stands alike, whatever came between them;
// typed numbers go on where their count began.
bool BoxReader::goesOnWith(const Passage& passage, const Passage& earlier) const
{
    if (!m_hasMargins || first(passage).level != first(earlier).level)
        return false;
    if (passage.mark != Mark::None)
        return beginsAlike(passage, earlier);
    const QString mark = typedMarkOf(passage);
    return isTypedNumber(passage) && isTypedNumber(earlier) && !beginsCount(mark) &&
           formOfMark(mark) == formOfMark(typedMarkOf(earlier));
}

// The plain text below a bullet ends where the next one begins that stands alike.
bool BoxReader::endsTextBelow(const Passages& open, const Passage& passage) const
{
    if (open.size() < 2 || passage.mark == Mark::None || open.last().mark != Mark::None)
        return false;
    const Passage& bullet = open[open.size() - 2];
    return beginsAlike(passage, bullet) && first(passage).level == first(bullet).level;
}

void BoxReader::findLevels()
{
    m_hasBulletHeadings = hasBulletHeadings();
    m_hasBoldHeadings = hasBoldHeadings();
    m_hasMargins = hasMargins();
    Passages open; // the passages above the current one
    for (Passage& passage : m_passages) {
        const auto equal = std::find_if(open.rbegin(), open.rend(),
                                        [&](const Passage& earlier) { return goesOnWith(passage, earlier); });
        if (equal != open.rend())
            open.resize(open.rend() - equal - 1);
        else if (open.isEmpty() || !countsBelow(passage, open.last()))
            while (!open.isEmpty() && (endsTextBelow(open, passage) || !isBelow(passage, open.last())))
                open.removeLast();
        passage.level = open.size();
        open.append(passage);
    }
}

bool BoxReader::isTypedNumber(const Passage& passage) const
{
    return passage.mark == Mark::None && counts(textOf(m_content, passage.parts));
}

// What was typed before it.
QString BoxReader::typedMarkOf(const Passage& passage) const
{
    const TextPart& part = passage.parts.first();
    const QString text = textOf(m_content, part), bullet = m_lines[part.line].text.left(part.start).trimmed();
    const int length = typedNumberLength(text);
    return bullet.isEmpty() && length < text.size() && counts(text) ? text.left(length).trimmed() : bullet;
}

// "For whom: beginners", "What it does:", "1. ...", "2. ...": the plain lines are equals, the numbered ones belong
// to the one before them.
bool BoxReader::colonsLeadToNumbers(const QStringList& marks) const
{
    bool doesOne = false;
    for (int i = 0; i < marks.size(); ++i) {
        if (!marks[i].isEmpty())
            continue;
        const bool leads = i + 1 < marks.size() && !marks[i + 1].isEmpty() && beginsCount(marks[i + 1]);
        if ((leads || (i > 0 && !marks[i - 1].isEmpty())) && !endsInColon(textOf(m_content, m_passages[i].parts)))
            return false;
        doesOne |= leads;
    }
    return doesOne;
}

// In outlines that were typed or pasted, all lines can have the same bullet of their frame, or none: "一、" stands
// above "1.", and above plain lines that follow each of them. Plain lines above "1." or "-" are headings.
void BoxReader::findLevelsByMarks()
{
    QStringList marks, forms;
    for (const Passage& passage : qAsConst(m_passages)) {
        if (passage.level > 0)
            return;
        marks += typedMarkOf(passage);
        forms += formOfMark(marks.last());
    }
    const int count = m_passages.size();
    if (count - forms.count(QString()) < 2) // one number alone can be a part of its sentence
        return;
    int followed = 0;
    bool areHeadings = forms.first().isEmpty();
    for (int i = 0; i < count; ++i) {
        const bool isPlain = forms[i].isEmpty();
        followed += i > 0 && isPlain && !forms[i - 1].isEmpty();
        areHeadings &= !isPlain || (i + 1 < count && !marks[i + 1].isEmpty() && marks[i + 1] == marks[1]);
    }
    areHeadings |= colonsLeadToNumbers(marks);
    const bool hasLead = forms.first().isEmpty() && endsInColon(textOf(m_content, m_passages.first().parts));
    if (!areHeadings && forms[hasLead].isEmpty())
        return;
    QStringList open;
    for (int i = hasLead && !areHeadings; i < count; ++i) {
        if (forms[i].isEmpty()) {
            m_passages[i].level = areHeadings ? 0 : hasLead + (followed > 1 ? open.size() : 0);
            open = areHeadings ? QStringList() : open;
            continue;
        }
        if (const int known = open.indexOf(forms[i]); known >= 0)
            open = open.mid(0, known + 1);
        else if (open.isEmpty() || beginsCount(marks[i]))
            open += forms[i];
        m_passages[i].level = (hasLead || areHeadings) + open.size() - 1;
    }
}

// Plain lines in blocks with blank lines between them: the first of each leads, unless it goes on, as verses do.
// Sentences may stand alone before an address.
void BoxReader::findBlocks()
{
    QVector<int> starts;
    for (int i = 0; i < m_passages.size(); ++i) {
        const int line = m_passages[i].parts.first().line;
        if (m_passages[i].level > 0 || m_passages[i].mark != Mark::None)
            return;
        if (i == 0 || m_lines[line].start > m_lines[line - 1].start + m_lines[line - 1].text.size() + 1)
            starts += i;
    }
    const auto standsAlone = [&](int start) { return starts.contains(start + 1) || start + 1 == m_passages.size(); };
    const bool endsInAddress = !starts.isEmpty() && starts.last() + 2 < m_passages.size();
    const bool areHeadings = std::all_of(starts.begin(), starts.end(), [&](int start) {
        const QString text = textOf(m_content, m_passages[start].parts);
        return standsAlone(start) ? endsInAddress : widthOf(text) <= shortLine && !text.endsWith(',');
    });
    for (int i = 0; starts.size() > 1 && areHeadings && i < m_passages.size(); ++i)
        m_passages[i].level = starts.contains(i) ? 0 : 1;
}

// "Note:" among plain paragraphs belongs to the one below it.
void BoxReader::findNotes()
{
    if (std::any_of(m_passages.begin(), m_passages.end(),
                    [](const Passage& one) { return one.level > 0 || one.mark != Mark::None; }))
        return;
    const auto announces = [&](int i) { return endsInColon(textOf(m_content, m_passages[i].parts)); };
    for (int i = 1; i + 1 < m_passages.size(); ++i)
        if (announces(i) && !announces(i + 1) && (i + 2 == m_passages.size() || announces(i + 2)) &&
            isHeadingOf(textOf(m_content, m_passages[i].parts), textOf(m_content, m_passages[i + 1].parts)))
            m_passages[i + 1].level = 1;
}
