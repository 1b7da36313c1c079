/*
 * Gives a table on a slide new measures or a new dress by editing its XML in place, while its text
 * stays as it is. layTable writes a computed fit into grid, rows, margins and paragraphs.
 * dressTable builds a Dresser, whose constructor first counts the fills and inks below the head
 * and whose run then copies the look of the matching model cells. The counts have to be complete
 * before the first cell is changed, because they decide which colours are rare enough to be the
 * user's marks.
 */
#include "service/composing/tables.h"

#include "service/package/markup.h"

namespace
{

constexpr double mostMarked = 0.2; // share of the cells or words; more are no exception but the dress
constexpr int longCell = 120;      // letters

std::vector<pugi::xml_node> childrenOf(const pugi::xml_node& node, const char* name)
{
    return {node.children(name).begin(), node.children(name).end()};
}

// The schema wants a:tcPr behind a:txBody, so a missing one is inserted right there, ahead of
// whatever else follows.
pugi::xml_node propertiesOf(pugi::xml_node cell)
{
    if (const pugi::xml_node known = cell.child("a:tcPr"))
        return known;
    return cell.child("a:txBody") ? cell.insert_child_after("a:tcPr", cell.child("a:txBody"))
                                  : cell.prepend_child("a:tcPr");
}

void resizeParagraph(pugi::xml_node paragraph, double size)
{
    pugi::xml_node properties = paragraph.child("a:pPr");
    for (const char* name : {"a:lnSpc", "a:spcBef", "a:spcAft"})
        properties.remove_child(name);
    // A negative indent is a hanging bullet, whose step has to follow the letters: at 10 points
    // the text starts at 11 on the first level and at 22 on deeper ones, with the bullet 11 to its
    // left.
    if (properties.attribute("indent").as_int() < 0) {
        set(properties, "marL", emu(size * (properties.attribute("lvl").as_int() > 0 ? 2.2 : 1.1)));
        set(properties, "indent", -emu(size * 1.1));
    }
    for (const pugi::xml_node run : runsOf(paragraph))
        set(lettersOf(run), "sz", std::lround(size * 100));
    paragraph.remove_child("a:endParaRPr"); // its faces would make a blank line higher than the others
    set(paragraph.append_child("a:endParaRPr"), "sz", std::lround(size * 100));
}

class Dresser
{
public:
    Dresser(const pugi::xml_node& shape, const pugi::xml_node& model, const Theme& former, const Inks& inks)
        : m_table(tableOf(shape))
        , m_rows(childrenOf(m_table, "a:tr"))
        , m_models(childrenOf(tableOf(model), "a:tr"))
        , m_former(former)
        , m_inks(inks)
        , m_ground(inks.groundOf(boxOf(shape)))
        , m_heads(countHeads())
    {
        for (size_t row = m_heads; row < m_rows.size(); ++row)
            for (const pugi::xml_node cell : m_rows[row].children("a:tc")) {
                ++m_fills[fillOf(cell).rgba()];
                ++m_cells;
                int letters = 0;
                for (const pugi::xml_node run : descendants(cell, "a:r")) {
                    letters += textOfRun(run).size();
                    m_colors[former.fillIn(run.child("a:rPr")).rgba()] += textOfRun(run).size();
                }
                m_letters += letters;
                m_hasLongCells |= letters > longCell;
            }
    }

    void run()
    {
        if (m_models.size() < 4)
            return;
        pugi::xml_node properties = m_table.child("a:tblPr");
        properties.remove_children();
        for (size_t row = 0; row < m_rows.size(); ++row) {
            // The first row below the head gets model row 1 however many heads there are, as row +
            // m_heads is even there: with one head, rows 1, 2, 3 take models 1, 2, 1.
            const size_t last = m_models.size() - 1, band = 1 + (row + m_heads) % 2;
            const pugi::xml_node model = m_models[row < m_heads ? 0 : band];
            // The last row keeps its band and borrows just the bottom line from the model's last
            // row.
            const pugi::xml_node foot = row + 1 == m_rows.size() ? m_models[last] : pugi::xml_node();
            bool isFirst = true;
            for (const pugi::xml_node cell : m_rows[row].children("a:tc")) {
                const auto cellIn = [&](const pugi::xml_node& line) {
                    return isFirst ? line.child("a:tc") : line.last_child();
                };
                dress(cell, cellIn(model), cellIn(foot), row >= m_heads && !isFirst);
                isFirst = false;
            }
        }
    }

private:
    QColor fillOf(const pugi::xml_node& cell) const { return m_former.fillIn(cell.child("a:tcPr")); }

    // A first row of one cell is a title above the head.
    size_t countHeads() const
    {
        if (m_rows.size() < 2)
            return 0;
        const pugi::xml_node first = m_rows[0].child("a:tc"), below = m_rows[1].child("a:tc");
        // The last cell is asked, since a bold first column would make each row look like a head.
        const auto isBold = [](const pugi::xml_node& row) {
            return bool(row.last_child().select_node(".//a:rPr[@b='1']"));
        };
        const size_t columns = childrenOf(m_rows[0], "a:tc").size();
        if (columns > 1 && m_rows.size() > 2 && first.attribute("gridSpan").as_uint() == columns)
            return 2;
        // Two or three head rows are taken from the first cell's rowSpan as long as a row remains
        // below; a span of 4 falls through to the signs of a single head.
        if (const size_t span = first.attribute("rowSpan").as_uint(); span > 1 && span < m_rows.size() && span <= 3)
            return span;
        const bool hasStyle = m_table.child("a:tblPr").child("a:tableStyleId");
        return m_table.child("a:tblPr").attribute("firstRow").as_bool() || fillOf(first) != fillOf(below) ||
               (isBold(m_rows[0]) && !isBold(m_rows[1])) || !hasStyle;
    }

    void dress(pugi::xml_node cell, const pugi::xml_node& model, const pugi::xml_node& foot, bool mayBeMarked) const
    {
        // The old fill has to be read before remove_children below. It counts as a mark when it is
        // tinted and rare: among 20 cells up to 4 may share it, and among 3 cells, where the share
        // is 0.6, one still may.
        const QColor fill = fillOf(cell);
        const bool isMarked = mayBeMarked && fill.isValid() && fill.alpha() > 0 && fill.hsvSaturationF() > 0.1 &&
                              m_fills.value(fill.rgba()) <= std::max(1.0, m_cells * mostMarked);
        pugi::xml_node properties = propertiesOf(cell);
        properties.remove_children();
        for (const pugi::xml_node child : model.child("a:tcPr").children())
            properties.append_copy(foot && is(child, "a:lnB") ? foot.child("a:tcPr").child("a:lnB") : child);
        replaceAccent(properties, m_inks.accentOn(m_ground));
        // Set after the model's fill so that the mark wins; name() drops the alpha, hence the
        // blending with white first.
        if (isMarked)
            setFill(properties, over(fill, Qt::white).name());
        set(properties, "anchor", m_hasLongCells && cell.parent() != m_rows[0] ? "t" : "ctr");

        // Taken once the new fill is in place, as the letters are fitted to what will lie behind
        // them.
        const QColor ground = over(m_inks.theme().fillIn(properties), m_ground);
        const pugi::xml_node look = descendants(model, "a:rPr").front();
        for (const pugi::xml_node paragraph : textBodyOf(cell).children("a:p")) {
            paragraph.child("a:pPr").remove_child("a:buClr");
            for (const pugi::xml_node run : runsOf(paragraph)) {
                pugi::xml_node letters = lettersOf(run);
                const QColor ink = m_former.fillIn(letters);
                // Saturation times value keeps near-black tints out: #000033 gives 0.2 and is
                // plain, #C00000 gives 0.75 and stands out if at most a fifth of the letters wear
                // it.
                const bool standsOut = mayBeMarked && ink.isValid() && ink.hsvSaturationF() * ink.valueF() > 0.25 &&
                                       m_colors.value(ink.rgba()) <= m_letters * mostMarked;
                setFill(letters, m_inks.readable(standsOut ? ink.name() : inkOf(look), ground));
                // A highlight that suited the old ink may swallow the new one, so it is checked
                // after the ink is set.
                const QColor marker = m_former.colorIn(letters.child("a:highlight"));
                if (marker.isValid() && contrast(m_inks.theme().fillIn(letters), marker) < readableContrast)
                    letters.remove_child("a:highlight");
                if (look.attribute("b").as_bool())
                    set(letters, "b", 1);
                // Without a face of their own the letters follow the theme; monospaced ones keep
                // theirs, as their columns would lose their alignment.
                if (!isMonospaced(letters.child("a:latin").attribute("typeface").value()))
                    for (const char* name : {"a:latin", "a:ea", "a:effectLst"})
                        letters.remove_child(name);
            }
        }
    }

    const pugi::xml_node m_table;
    const std::vector<pugi::xml_node> m_rows;
    const std::vector<pugi::xml_node> m_models;
    const Theme& m_former;
    const Inks& m_inks;
    const QColor m_ground;
    // Members are initialised in the order declared, and countHeads reads m_table, m_rows and
    // m_former, so this has to stay below them.
    const size_t m_heads;
    QHash<QRgb, int> m_fills;  // cells below the head, by their colour
    QHash<QRgb, int> m_colors; // letters there
    int m_cells = 0;
    int m_letters = 0;
    bool m_hasLongCells = false;
};

} // namespace

pugi::xml_node tableOf(const pugi::xml_node& shape)
{
    return shownForm(shape).child("a:graphic").child("a:graphicData").child("a:tbl");
}

void layTable(const pugi::xml_node& shape, const QPointF& corner, const TableFit& fit)
{
    const pugi::xml_node table = tableOf(shape);
    setBox(shape, {corner, fit.total()});
    int column = 0, row = 0;
    for (const pugi::xml_node node : table.child("a:tblGrid").children("a:gridCol"))
        set(node, "w", emu(fit.widths.value(column++)));
    for (const pugi::xml_node node : table.children("a:tr"))
        set(node, "h", emu(fit.heights.value(row++)));
    for (const pugi::xml_node cell : descendants(table, "a:tc")) {
        for (const char* side : {"marL", "marR"})
            set(propertiesOf(cell), side, emu(fit.padding.width()));
        for (const char* side : {"marT", "marB"})
            set(propertiesOf(cell), side, emu(fit.padding.height()));
        // Level settings of the cell's own would otherwise still apply beside what is written on
        // its paragraphs.
        textBodyOf(cell).child("a:lstStyle").remove_children();
        for (const pugi::xml_node paragraph : textBodyOf(cell).children("a:p"))
            resizeParagraph(paragraph, fit.size);
    }
}

void dressTable(const pugi::xml_node& shape, const pugi::xml_node& model, const Theme& former, const Inks& inks)
{
    Dresser(shape, model, former, inks).run();
}
