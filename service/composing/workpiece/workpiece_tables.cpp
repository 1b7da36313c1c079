#include "service/composing/workpiece/workpiece.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/workpiece/body_facts.h"
#include "service/matching/choice.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

bool isMostlyFirstColumn(const SlideShape& table)
{
    int balance = 0;
    for (const TableCell& cell : table.cells)
        balance += cell.lines.join(QString()).size() * (cell.column == 0 ? 3 : -2);
    return balance > 0;
}

} // namespace

// Where they can't be set anew, they stay as they are, with all around them.
bool Workpiece::mayKeepTables() const
{
    return m_design->tidies() && !tidies() && !m_users.picture.isNull();
}

// It has more to say than its frame holds, and runs over what stands below it, or off the page.
bool Workpiece::hasTableOnWords() const
{
    constexpr double touching = 3; // points
    const QList<int> all = m_users.bounds.keys();
    return std::any_of(m_content.shapes.begin(), m_content.shapes.end(), [&](const SlideShape& table) {
        const QRectF box = grown(m_users.bounds.value(table.id), -touching);
        return table.kind == Kind::Table &&
               (box.bottom() > m_content.size.height() || std::any_of(all.begin(), all.end(), [&](int other) {
                    return other != table.id && m_users.bounds[other].intersects(box);
                }));
    });
}

// In the deck's own look tables keep their colour.
TableColour Workpiece::tableColour(const Reading& reading) const
{
    const Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    for (const SlideObject& object : reading.objects)
        if (const SlideShape& table = m_content.shapes[object.shapes.first()];
            table.kind == Kind::Table && isForOwnLook(*m_design) && featureOf(*m_design) == Feature::wholeSlide)
            return colourOf(table, m_users.bounds.value(idOf(table.node), table.box), m_users.picture, m_content.size,
                            inks);
    return {};
}

// Else a head in it would be foreign to the deck.
bool Workpiece::showsAccentAt(const QRectF& box) const
{
    const Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    return shows(m_bare.picture, inks.theme().color(inks.accentOn(inks.groundOf(box))));
}

// Tables in a whole design take one of its look's dresses; neighbours among the offers differ. One with a head of its
// own keeps that.
std::optional<SlideFile> Workpiece::tableModelFile(const Reading& reading, const TableColour& shown) const
{
    const auto table = std::find_if(reading.objects.begin(), reading.objects.end(),
                                    [&](auto& object) { return kindOf(m_content, object) == Kind::Table; });
    if (table == reading.objects.end())
        return {};
    const SlideShape& shape = m_content.shapes[table->shapes.first()];
    const bool isOwn = isForOwnLook(*m_design);
    const bool hasHead = shown.isOfHead;
    const bool hasColour = hasHead || !shown.accent.isEmpty(); // the deck shows it here at least
    const bool isQuiet =
        isOwn && (speaksByInks(shape.node, Theme(*m_file)) || (!hasColour && !showsAccentAt(shape.box)));
    const auto suits = [&](const QString& dress) {
        if (isQuiet)
            return dress == "table-lines" && !hasHead;
        return isOwn || hasHead ? dress == "table-banded" : dress != "table-column" || !isMostlyFirstColumn(shape);
    };
    QVector<const Design*> dresses;
    for (const Design& other : m_designs.all())
        if (other.kind == "table" && other.look == m_design->look && other.screen == m_design->screen &&
            suits(other.arrangement))
            dresses += &other;
    if (dresses.isEmpty())
        return {};
    const Design* dress =
        m_design->kind == "table" ? m_design : dresses[(m_design->index + m_design->number) % dresses.size()];
    return SlideFile::open(m_designs.contentOf(*dress));
}

// Styles are made for white pages, and often in a grey that the deck shows nowhere else.
void Workpiece::suitTablesToPage(const Inks& inks) const
{
    if (m_order.keepsTableLook || m_keepsPaper || isToBeFilledIn(m_content, m_reading))
        return;
    TableColour colour = tableColour(m_reading);
    const bool isGrey = colour.isOfHead && isPlain(inks.theme().color(colour.accent));
    if (isGrey)
        colour.accent.clear();
    for (const SlideShape& table : m_content.shapes) {
        if (table.kind != Kind::Table || hasFilledCells(table.node, inks.theme()) ||
            !((isGrey && showsAccentAt(table.box)) ||
              glares(m_users.bounds.value(table.id, table.box), m_users.picture, m_content.size, inks)))
            continue;
        if (const std::optional<SlideFile> dress = tableModelFile(m_reading, colour))
            dressTable(table.node, {dress->shapeTree().child("p:graphicFrame"), colour.accent, true}, inks.theme(),
                       inks);
    }
}

bool Workpiece::leavesLookOfTable()
{
    if (m_lookOfTable != Tried)
        return false;
    m_lookOfTable = Left;
    m_keepsTables = false;
    m_caution = 1;
    return true;
}
