/*
 * Works out what a table's style says about one cell by stacking layers. The constructor finds the
 * style's node once and counts rows and columns. After that, each question about text, fill or
 * border lists the style's parts that cover the cell, weakest first, and walks the list so that a
 * later part replaces what an earlier one said. Without a style the list is empty, and so are the
 * answers. The background stands apart from the layers, as it belongs to the whole table.
 */
#include "host/drawing/tablestyle.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/builtintablestyles.h"
#include "host/package/package.h"

namespace objtable
{

namespace
{

// Whichever stands there: a fill of its own or a reference to the theme's list.
std::optional<drawing::Fill> fillIn(pugi::xml_node node, const package::Part* part, const drawing::IThemeAgent& agent)
{
    // The fill written here goes before the reference. In pugixml a null node has only null
    // children, so a missing parent ends in the empty result, which tells the callers to keep what
    // they have.
    if (const pugi::xml_node own = drawing::Fill::elementIn(node.child("a:fill")))
        return drawing::Fill::fromElement(own, part);
    if (const pugi::xml_node reference = node.child("a:fillRef"))
        return agent.fill(drawing::StyleMatrixReference::read(reference));
    return {};
}

std::optional<drawing::Outline> lineIn(pugi::xml_node node, const package::Part* part,
                                       const drawing::IThemeAgent& agent)
{
    if (const pugi::xml_node own = node.child("a:ln"))
        return drawing::Outline::fromElement(own, part);
    if (const pugi::xml_node reference = node.child("a:lnRef"))
        return agent.outline(drawing::StyleMatrixReference::read(reference));
    return {};
}

int count(pugi::xml_node parent, const char* name)
{
    const auto children = parent.children(name);
    return int(std::distance(children.begin(), children.end()));
}

// An edge on the rim of the part that a layer covers is called otherwise than one between two of its cells.
const char* edgeName(const CellBlock& cell, const CellBlock& area, CellEdge edge)
{
    // For a layer over the first row of four columns, the left edge of column 0 is a:left, its
    // right edge a:insideV, and the right edge of column 3 a:right.
    switch (edge) {
    case CellEdge::Left:
        return cell.firstColumn == area.firstColumn ? "a:left" : "a:insideV";
    case CellEdge::Right:
        return cell.endColumn == area.endColumn ? "a:right" : "a:insideV";
    case CellEdge::Top:
        return cell.firstRow == area.firstRow ? "a:top" : "a:insideH";
    case CellEdge::Bottom:
        return cell.endRow == area.endRow ? "a:bottom" : "a:insideH";
    }
    return "";
}

} // namespace

TableStyle::TableStyle(const Table& table)
    : m_properties(table.node().child("a:tblPr"))
{
    findStyle(table);
    // The counts may stay 0 here: layersOf finds no nodes in a null style, whatever the area.
    if (isEmpty())
        return;
    // Not by the table's grid: cells ask for their style after each edit, and it would be made anew each time.
    m_rows = count(table.node(), "a:tr");
    m_columns = count(table.node().child("a:tblGrid"), "a:gridCol");
}

void TableStyle::findStyle(const Table& table)
{
    // A style written inside the table goes first, then the presentation's list by id, then the
    // built-in ones.
    if (const pugi::xml_node own = m_properties.child("a:tableStyle")) {
        m_style = own;
        m_part = table.shape().part();
        return;
    }
    const char* id = m_properties.child_value("a:tableStyleId");
    if (const package::Part* list = table.shape().presentation().package().mainPart()->firstTarget("/tableStyles")) {
        m_part = list;
        m_style = list->root().find_child_by_attribute("a:tblStyle", "styleId", id);
    }
    if (!m_style)
        m_style = builtInTableStyle(id);
}

bool TableStyle::isOn(const char* attribute) const
{
    // A missing attribute reads as false, so a part that is not mentioned is off.
    return m_properties.attribute(attribute).as_bool();
}

std::vector<TableStyle::Layer> TableStyle::layersOf(int row, int column) const
{
    const int r = row - 1;
    const int c = column - 1;
    const bool firstRow = isOn("firstRow") && r == 0;
    const bool lastRow = isOn("lastRow") && r == m_rows - 1;
    const bool firstColumn = isOn("firstCol") && c == 0;
    const bool lastColumn = isOn("lastCol") && c == m_columns - 1;
    const CellBlock wholeRow{r, r + 1, 0, m_columns};
    const CellBlock wholeColumn{0, m_rows, c, c + 1};
    const CellBlock oneCell{r, r + 1, c, c + 1};

    std::vector<Layer> layers;
    const auto add = [&](bool applies, const char* name, const CellBlock& area) {
        // A part that the style does not define adds no layer, and the weaker ones show through.
        if (const pugi::xml_node node = applies ? m_style.child(name) : pugi::xml_node())
            layers.push_back({node, area});
    };
    // Bands are counted from behind a header that is switched on: with firstRow on, r = 1 is odd
    // and r = 2 even; with it off, r = 0 is odd. The header itself would count as -1, but it is in
    // no band.
    const bool oddColumn = (c - (isOn("firstCol") ? 1 : 0)) % 2 == 0;
    const bool oddRow = (r - (isOn("firstRow") ? 1 : 0)) % 2 == 0;
    const bool inColumnBand = isOn("bandCol") && !firstColumn && !lastColumn;
    const bool inRowBand = isOn("bandRow") && !firstRow && !lastRow;

    // The order of these calls is the precedence: row bands over column bands, rows over columns,
    // corners over both. In a table of one row with both switches on, a:lastRow wins over
    // a:firstRow.
    add(true, "a:wholeTbl", {0, m_rows, 0, m_columns});
    add(inColumnBand && oddColumn, "a:band1V", wholeColumn);
    add(inColumnBand && !oddColumn, "a:band2V", wholeColumn);
    add(inRowBand && oddRow, "a:band1H", wholeRow);
    add(inRowBand && !oddRow, "a:band2H", wholeRow);
    add(firstColumn, "a:firstCol", wholeColumn);
    add(lastColumn, "a:lastCol", wholeColumn);
    add(firstRow, "a:firstRow", wholeRow);
    add(lastRow, "a:lastRow", wholeRow);
    add(firstRow && firstColumn, "a:nwCell", oneCell);
    add(firstRow && lastColumn, "a:neCell", oneCell);
    add(lastRow && firstColumn, "a:swCell", oneCell);
    add(lastRow && lastColumn, "a:seCell", oneCell);
    return layers;
}

CellTextStyle TableStyle::text(int row, int column) const
{
    CellTextStyle style;
    const auto take = [](std::optional<bool>& value, pugi::xml_attribute attribute) {
        const std::string_view text = attribute.value();
        // Other values, or none, leave what a weaker layer said.
        if (text == "on" || text == "off")
            value = text == "on";
    };
    for (const Layer& layer : layersOf(row, column)) {
        const pugi::xml_node node = layer.node.child("a:tcTxStyle");
        take(style.bold, node.attribute("b"));
        take(style.italic, node.attribute("i"));
        if (const pugi::xml_node color = drawing::Color::elementIn(node))
            style.color = drawing::Color::fromElement(color);
        const std::string_view font = node.child("a:fontRef").attribute("idx").value();
        if (font == "major")
            style.font = drawing::ShapeStyle::FontKind::Major;
        if (font == "minor")
            style.font = drawing::ShapeStyle::FontKind::Minor;
    }
    return style;
}

std::optional<drawing::Fill> TableStyle::fill(int row, int column, const drawing::IThemeAgent& agent) const
{
    std::optional<drawing::Fill> fill;
    for (const Layer& layer : layersOf(row, column))
        if (std::optional<drawing::Fill> own = fillIn(layer.node.child("a:tcStyle"), m_part, agent))
            fill = own;
    return fill;
}

std::optional<drawing::Outline> TableStyle::border(const CellBlock& cell, CellEdge edge,
                                                   const drawing::IThemeAgent& agent) const
{
    std::optional<drawing::Outline> line;
    // A merged cell takes its layers from its top-left cell, while its whole block decides which
    // edges lie on the rim.
    for (const Layer& layer : layersOf(cell.firstRow + 1, cell.firstColumn + 1)) {
        const pugi::xml_node borders = layer.node.child("a:tcStyle").child("a:tcBdr");
        const pugi::xml_node written = borders.child(edgeName(cell, layer.area, edge));
        if (std::optional<drawing::Outline> own = lineIn(written, m_part, agent))
            line = own;
    }
    return line;
}

std::optional<drawing::Fill> TableStyle::background(const drawing::IThemeAgent& agent) const
{
    return fillIn(m_style.child("a:tblBg"), m_part, agent);
}

} // namespace objtable
