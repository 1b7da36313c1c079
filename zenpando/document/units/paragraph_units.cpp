/*
 * Turns the paragraphs of a text body into a list outline or into units for its items. The body is
 * first copied into plain records, and the helpers work out the top level, the list type and the
 * groups from these. For units, a reader then walks the groups, leaves out the blank ones and
 * makes a text, or a title and a text, from each of the rest. The outline comes from the same
 * helpers without the reader, so its count can exceed the number of items made.
 */
#include "zenpando/document/units/paragraph_units.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace
{

struct Paragraph {
    int start = 0;
    int length = 0; // without its mark
    int level = 0;
    int bulletKind = BulletNone;
    bool isBlank = true;
};

using Paragraphs = std::vector<Paragraph>;
using Position = Paragraphs::const_iterator;

// Level and bullet are read once here, so the rest of the reading no longer asks the body. A text
// of blanks counts as blank, because simplified() strips them before the test.
Paragraphs paragraphsOf(text::TextBody& body)
{
    Paragraphs paragraphs;
    for (int i = 0; i < body.paragraphCount(); ++i) {
        const text::TextSpan span = body.paragraph(i);
        const ParagraphFormat format(&body, span.start, span.length);
        paragraphs.push_back({span.start, span.length - 1, format.level(), format.bulletKind(),
                              body.text(span.start, span.length).simplified().isEmpty()});
    }
    return paragraphs;
}

bool isBlank(Position first, Position end)
{
    return std::all_of(first, end, [](const Paragraph& one) { return one.isBlank; });
}

// Each but the last ends in a mark of its own.
BeautifyTextRanges rangesOf(Position first, Position end)
{
    BeautifyTextRanges ranges;
    for (; first != end; ++first) {
        // Blank paragraphs leave no range, and a paragraph is marked as split only once another
        // that isn't blank follows it. The last range therefore stays unmarked.
        if (first->isBlank)
            continue;
        if (!ranges.isEmpty())
            ranges.last().split = true;
        BeautifyTextRange range;
        range.start = first->start;
        // The end is the last character itself: a paragraph that starts at 4 with 3 characters
        // ends at 6.
        range.end = first->start + first->length - 1;
        ranges.append(range);
    }
    return ranges;
}

// These three need a paragraph at least.

int topLevelOf(const Paragraphs& paragraphs)
{
    const auto isHigher = [](const Paragraph& a, const Paragraph& b) { return a.level < b.level; };
    return std::min_element(paragraphs.begin(), paragraphs.end(), isHigher)->level;
}

QString listTypeOf(const Paragraphs& paragraphs)
{
    const int top = topLevelOf(paragraphs);
    // Deeper paragraphs pass whatever their bullets are. A single top-level one without a number,
    // even a blank one, makes the whole list an "l".
    const auto isNumbered = [&](const Paragraph& one) { return one.level != top || one.bulletKind == BulletNumbered; };
    return std::all_of(paragraphs.begin(), paragraphs.end(), isNumbered) ? QStringLiteral("m") : QStringLiteral("l");
}

// Where the groups begin, and the end of the last one. Each top-level paragraph begins one.
std::vector<Position> groupsOf(const Paragraphs& paragraphs)
{
    const int top = topLevelOf(paragraphs);
    // The first paragraph opens a group even when it is deeper than the top level. Levels 2, 1, 1
    // thus give three groups, and the loop starts at the second paragraph so that the first isn't
    // entered twice.
    std::vector<Position> starts = {paragraphs.begin()};
    for (Position one = paragraphs.begin() + 1; one != paragraphs.end(); ++one)
        if (one->level == top)
            starts.push_back(one);
    starts.push_back(paragraphs.end());
    return starts;
}

class ListReader
{
public:
    explicit ListReader(const KPandoBeautifyUnit& textUnit)
        : m_textUnit(textUnit)
    {
    }

    // Without paragraphs, or with blank ones only, there is one item all the same.
    std::vector<std::unique_ptr<KPandoBeautifyUnit>> read(const Paragraphs& paragraphs)
    {
        if (!paragraphs.empty())
            addItems(paragraphs);
        // Also reached when each group was blank. The list type found by then is kept, so blank
        // numbered lines give an "m_h_f" unit.
        if (m_units.empty())
            addUnit(text, 1, {});
        // The units are moved out, so a reader serves for one reading.
        return std::move(m_units);
    }

private:
    static constexpr char title = 'a';
    static constexpr char text = 'f';

    void addItems(const Paragraphs& paragraphs)
    {
        // Both fields must be set before the groups are walked: haveTitles compares with the top
        // level, and addUnit puts the list type into each unit type.
        m_topLevel = topLevelOf(paragraphs);
        m_listType = listTypeOf(paragraphs);
        const std::vector<Position> groups = groupsOf(paragraphs);
        const bool hasTitles = haveTitles(groups);
        for (size_t i = 0; i + 1 < groups.size(); ++i)
            addItem(groups[i], groups[i + 1], hasTitles);
    }

    // Headings are headings only when each has something below it.
    bool haveTitles(const std::vector<Position>& groups) const
    {
        // One heading without points turns titles off for the whole list: with "A", " a", "B" the
        // B stands alone, so "A/a" becomes one text. Blank lone paragraphs don't count against it.
        for (size_t i = 0; i + 1 < groups.size(); ++i)
            if (groups[i]->level == m_topLevel && groups[i + 1] - groups[i] == 1 && !groups[i]->isBlank)
                return false;
        return true;
    }

    void addItem(Position first, Position end, bool hasTitle)
    {
        if (isBlank(first, end))
            return;
        // Counted after the blank test, so the numbers have no gaps: "one", "", "two" become items
        // 1 and 2.
        ++m_items;
        if (hasTitle)
            addUnit(title, m_items, rangesOf(first, first + 1));
        // A title and its text share the item number and differ in the letter alone. The text unit
        // is added even when all its points are blank; it then has no ranges.
        addUnit(text, m_items, rangesOf(hasTitle ? first + 1 : first, end));
    }

    void addUnit(char letter, int item, const BeautifyTextRanges& ranges)
    {
        UnitIdentity identity;
        identity.unitType = m_listType + QStringLiteral("_h_") + QLatin1Char(letter);
        identity.unitIndex = QStringLiteral("1_%1_1").arg(item);
        identity.altUnitIndex = identity.unitIndex;
        identity.templateCategory = m_textUnit.templateCategory();
        identity.templateIndex = m_textUnit.templateIndex();
        identity.unitId = m_textUnit.unitId();
        identity.layerLevel = QStringLiteral("1_1_1");
        auto unit = std::make_unique<KPandoBeautifyUnit>(nullptr, identity);
        unit->setPage(m_textUnit.page());
        // The unit has no shape of its own, so its ranges refer to the text in the shape of the
        // unit that was read.
        unit->setTextHost(m_textUnit.shape());
        unit->setTextRanges(ranges);
        m_units.push_back(std::move(unit));
    }

    // Held by reference, so the unit that was read must outlive the reader.
    const KPandoBeautifyUnit& m_textUnit;
    QString m_listType = QStringLiteral("l");
    int m_topLevel = 0;
    int m_items = 0;
    std::vector<std::unique_ptr<KPandoBeautifyUnit>> m_units;
};

} // namespace

ListOutline listOutlineOf(text::TextBody& body)
{
    const Paragraphs paragraphs = paragraphsOf(body);
    if (paragraphs.empty())
        return {};
    // groupsOf also returns the end of the last group, hence one less.
    return {listTypeOf(paragraphs), int(groupsOf(paragraphs).size()) - 1};
}

std::vector<std::unique_ptr<KPandoBeautifyUnit>> makeParagraphUnits(const KPandoBeautifyUnit& textUnit)
{
    text::TextBody* body = BEAUTIFYDOCUMENT::getShapeTextBody(BEAUTIFYDOCUMENT::getDrawingShape(textUnit.shape()));
    if (!body)
        return {};
    // An unchanged example is passed on as no paragraphs at all, which makes the reader answer
    // with its single empty item.
    return ListReader(textUnit).read(textUnit.isPresetTextUnchanged() ? Paragraphs() : paragraphsOf(*body));
}
