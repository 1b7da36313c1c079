/*
 * Works out how much larger a table can be drawn in a given room, and writes the result into the
 * slide. The GrowingTable constructor reduces the cells to measured lines, margins and their
 * present line counts. in() then tries scales from the largest down, and grownBy() either finds
 * widths and heights for one scale or gives nothing. growTable() applies the growth that was
 * chosen. Lengths are in points, while text widths and line heights are in letter sizes and have
 * to be multiplied by the size before the two are compared.
 */
#include "service/composing/tables/tablegrowth.h"

#include "service/composing/setting/objects.h"
#include "service/composing/tables/tables.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

constexpr double usualAside = 7.2, usualAbove = 3.6; // points, where a cell says nothing
constexpr double borders = 1;
constexpr double leastAside = 0.6; // in letters: columns without lines between them must not run together

double sum(const QVector<double>& values, int from = 0, int count = -1)
{
    return std::accumulate(values.begin() + from, count < 0 ? values.end() : values.begin() + from + count, 0.0);
}

// Each as large as it must be, and else a share of the room in proportion to what it has had.
QVector<double> divided(double room, const QVector<double>& least, const QVector<double>& former)
{
    const auto with = [&](double scale) {
        QVector<double> sizes;
        for (int i = 0; i < least.size(); ++i)
            sizes += std::max(least[i], scale * former[i]);
        return sizes;
    };
    // With room 300, least 50 and 200, and former 100 and 100, the scale settles at 1 and gives
    // 100 and 200. The callers have checked that least fits the room; former must not be empty, as
    // its smallest value is read.
    double low = 0, high = room / std::max(1.0, *std::min_element(former.begin(), former.end()));
    // Forty halvings, with low kept as the side whose sum stays within the room.
    for (int step = 0; step < 40; ++step) {
        const double middle = (low + high) / 2;
        (sum(with(middle)) > room ? high : low) = middle;
    }
    return with(low);
}

} // namespace

QSizeF TableGrowth::size() const
{
    return {sum(widths), sum(heights)};
}

GrowingTable::GrowingTable(const SlideFile& file, const SlideShape& table, const QString& face)
    : m_widths(table.columnWidths)
    , m_size(table.cellSize)
    , m_air(0)
{
    Measure measure;
    const pugi::xml_node grid = tableOf(table.node);
    const bool hasHead = grid.child("a:tblPr").attribute("firstRow").as_bool();
    for (const pugi::xml_node line : grid.children("a:tr")) {
        int column = -1;
        for (const pugi::xml_node node : line.children("a:tc")) {
            // A merged cell still takes up a column of the grid, so it is counted before it is
            // skipped.
            ++column;
            if (node.attribute("hMerge").as_bool() || node.attribute("vMerge").as_bool())
                continue;
            const auto span = [&](const char* name) { return std::clamp(node.attribute(name).as_int(1), 1, 1000); };
            const pugi::xml_node properties = node.child("a:tcPr");
            const auto margin = [&](const char* side, double usual) {
                return properties.attribute(side).as_double(usual * emuPerPoint) / emuPerPoint;
            };
            Cell cell{m_heights.size(),
                      column,
                      span("rowSpan"),
                      span("gridSpan"),
                      {margin("marL", usualAside), margin("marT", usualAbove), margin("marR", usualAside),
                       margin("marB", usualAbove)},
                      {},
                      0};
            const Inheritance inherited(file, node);
            // m_cells holds just the cells that are not merged away, so table.cells must list the
            // same ones in the same order.
            const QString own = table.cells.value(m_cells.size()).face;
            for (const pugi::xml_node paragraph : textBodyOf(node).children("a:p")) {
                QString text;
                double size = 0;
                bool isBold = hasHead && cell.row == 0;
                for (const pugi::xml_node run : runsOf(paragraph)) {
                    text += textOfRun(run);
                    size = std::max(size, inherited.sizeOf(run));
                    isBold |= inherited.ofRun(run, "b").as_bool();
                }
                // Each part between vertical tabs is a line of its own; an empty paragraph still
                // gives one part and so keeps its height.
                for (const QString& part : text.split('\v'))
                    cell.lines += Line{measure.of(part, {own.isEmpty() ? face : own, {}, isBold}),
                                       size > 0 ? size : m_size, inherited.spacingOf(paragraph),
                                       inherited.ofParagraph(paragraph, "marL").as_double() / emuPerPoint,
                                       inherited.spaceBelow(paragraph)};
            }
            m_cells += cell;
        }
        // Appended after the row's cells, because m_heights.size() served as their row number.
        m_heights += line.attribute("h").as_double() / emuPerPoint;
    }
    constexpr double spare = 1.01; // what just fits is no second line
    QVector<double> air;
    for (Cell& cell : m_cells) {
        // A span that reaches beyond the grid would make the sums run past the lists; with no
        // cells left, in() gives nothing.
        if (cell.column + cell.columns > m_widths.size() || cell.row + cell.rows > m_heights.size()) {
            m_cells.clear();
            return;
        }
        // Counted with the margins as they were, before the next lines widen them; the larger
        // scales are held against this count.
        cell.count = linesOf(cell, spare * sum(m_widths, cell.column, cell.columns), 1);
        cell.margins.setLeft(std::max(cell.margins.left(), leastAside * m_size));
        cell.margins.setRight(std::max(cell.margins.right(), leastAside * m_size));
        if (cell.count == 1 && cell.rows == 1 && m_size > 0)
            air += m_heights[cell.row] / m_size - cell.lines.first().text.lineHeight;
    }
    // The median, so that a few tall rows do not set the air for the whole table.
    std::sort(air.begin(), air.end());
    m_air = air.isEmpty() ? 0 : air[air.size() / 2];
}

int GrowingTable::rowsOf(const Cell& cell, const Line& line, double width, double by)
{
    // Margins grow with the letters, the border does not: a width of 201 at scale 2 with margins
    // of 5 leaves 180, which is 90 unscaled, or 6 letters of 15 points.
    const double inner = width - by * (cell.margins.left() + cell.margins.right()) - borders;
    return line.text.linesIn((inner / by - line.indent) / line.size);
}

int GrowingTable::linesOf(const Cell& cell, double width, double by)
{
    return std::accumulate(cell.lines.begin(), cell.lines.end(), 0,
                           [&](int lines, const Line& line) { return lines + rowsOf(cell, line, width, by); });
}

// It reads as well in two lines.
bool GrowingTable::isSentence(const Cell& cell)
{
    constexpr double least = 11; // letters' sizes
    return cell.count == 1 && cell.lines.first().text.width() > least;
}

// It goes on in a last line that is hardly there.
bool GrowingTable::leavesWordOver(const Cell& cell, double width, double by)
{
    constexpr double least = 0.4; // of the width
    // The same inner width as in rowsOf, so the two have to be changed together.
    const double inner = (width - borders) / by - cell.margins.left() - cell.margins.right();
    const Line& line = cell.lines.first();
    const double wide = (inner - line.indent) / line.size;
    return line.text.linesIn(wide) > 1 && line.text.lastLineIn(wide) < least * wide;
}

double GrowingTable::leastWidthOf(const Cell& cell, double by, double widest, int lines)
{
    double word = 0;
    for (const Line& line : cell.lines)
        word = std::max(word, line.text.widestWord() * line.size + line.indent);
    // Starts from the widest word, which must not be broken. If even the widest width takes too
    // many lines, high does not move and comes back unchanged.
    double low = by * (word + cell.margins.left() + cell.margins.right()) + borders, high = std::max(low, widest);
    if (linesOf(cell, low, by) <= lines)
        return low;
    while (high - low > 0.5) {
        const double middle = (low + high) / 2;
        (linesOf(cell, middle, by) <= lines ? high : low) = middle;
    }
    return high;
}

// A table whose rows were even would look restless with many that take another line.
bool GrowingTable::keepsMostRows(const QVector<double>& widths, double by) const
{
    constexpr double most = 0.34; // of the rows
    QSet<int> higher;
    for (const Cell& cell : m_cells)
        if (linesOf(cell, sum(widths, cell.column, cell.columns), by) > cell.count)
            higher += cell.row;
    // With 10 rows up to 3 may gain a line, with 2 rows none.
    return higher.size() <= most * m_heights.size();
}

std::optional<TableGrowth> GrowingTable::grownBy(double by, const QSizeF& room, double caution,
                                                 bool breaksSentences) const
{
    constexpr double leastAir = 0.35, enoughAir = 0.55, tallest = 2.7; // in letters
    TableGrowth growth{by, by * leastAside * m_size, {}, {}};
    QVector<double> least(m_widths.size(), 0), whole = least;
    for (const Cell& cell : m_cells)
        if (cell.columns == 1) {
            const auto widthIn = [&](int lines) {
                // One point more than the room is offered: in a room of 700, a cell that cannot
                // keep to its lines comes back as 701 and so fails the sum below.
                return leastWidthOf(cell, by * caution, room.width() + borders, lines);
            };
            const double own = widthIn(cell.count);
            whole[cell.column] = std::max(whole[cell.column], own);
            least[cell.column] =
                std::max(least[cell.column], breaksSentences && isSentence(cell) ? widthIn(cell.count + 1) : own);
        }
    // From left to right: with room 400, least 100, 150, 120 and whole 120, 200, 120, the first
    // column widens for a sum of 390, and the second, which would make 440, does not.
    for (int column = 0; column < least.size(); ++column) // where there is room, none breaks
        if (sum(least) - least[column] + whole[column] <= room.width())
            least[column] = whole[column];
    if (sum(least) > room.width())
        return {};
    growth.widths = divided(room.width(), least, m_widths);
    if (breaksSentences && !keepsMostRows(growth.widths, by * caution))
        return {};
    if (std::any_of(m_cells.begin(), m_cells.end(), [&](const Cell& cell) {
            return cell.count == 1 && leavesWordOver(cell, sum(growth.widths, cell.column, cell.columns), by * caution);
        }))
        return {};

    const double air = by * m_size * std::clamp(m_air, leastAir, enoughAir);
    QVector<double> needed(m_heights.size(), by * m_size);
    // Cells within one row go first, so that a spanning cell adds just what is lacking, and to its
    // last row: 70 needed over two rows of 30 makes the last 40.
    for (const bool spansRows : {false, true})
        for (const Cell& cell : m_cells) {
            if (spansRows != (cell.rows > 1))
                continue;
            const double width = sum(growth.widths, cell.column, cell.columns);
            double height = std::max(air, by * (cell.margins.top() + cell.margins.bottom()));
            // Caution enters the number of lines but not their height.
            for (const Line& line : cell.lines)
                height +=
                    by * (rowsOf(cell, line, width, by * caution) * line.text.lineHeight * line.size * line.spacing +
                          line.below);
            double& last = needed[cell.row + cell.rows - 1];
            last += std::max(0.0, height - sum(needed, cell.row, cell.rows));
        }
    if (sum(needed) > room.height())
        return {};
    const QVector<double> even(needed.size(), 1);
    growth.heights = divided(room.height(), needed, even);
    // Spare height is not spent on gaping rows: 16-point letters at scale 1.25 allow 54 points,
    // unless the rows were higher on average or need more.
    const double most = std::max(tallest * by * m_size, sum(m_heights) / m_heights.size());
    for (int row = 0; row < needed.size(); ++row)
        growth.heights[row] = std::max(needed[row], std::min(growth.heights[row], most));
    return growth;
}

std::optional<TableGrowth> GrowingTable::in(const QSizeF& room, double most, double caution) const
{
    constexpr double step = 0.02, visibly = 1.1, worthLines = 1.2;
    if (m_cells.isEmpty() || m_size <= 0)
        return {};
    const auto largestFrom = [&](double least, bool breaksSentences) -> std::optional<TableGrowth> {
        // The first scale that fits is the largest. Half a step of slack lets least itself be
        // tried in spite of rounding, and max keeps the scale from slipping below 1.
        for (double by = std::max(1.0, most); by > least - step / 2; by -= step)
            if (const auto growth = grownBy(std::max(1.0, by), room, caution, breaksSentences))
                return growth;
        return {};
    };
    const std::optional<TableGrowth> growth = largestFrom(1, false);
    // Breaking sentences has to pay: it is tried if the plain way gains less than a tenth, and
    // then from a scale of 1.2 up.
    const bool isEnough = (growth && growth->by >= visibly) || most < worthLines;
    const std::optional<TableGrowth> larger = isEnough ? std::nullopt : largestFrom(worthLines, true);
    return larger ? larger : growth;
}

void growTable(const SlideFile& file, const pugi::xml_node& shape, const QPointF& corner, const TableGrowth& growth)
{
    setMeasures(shape, {corner, growth.size()}, growth.widths, growth.heights);
    for (const pugi::xml_node cell : descendants(tableOf(shape), "a:tc")) {
        scaleText(file, cell, growth.by);
        // A margin that is not stated reads as 0, so growth.aside wins there.
        for (const char* side : {"marL", "marR"})
            set(propertiesOfCell(cell), side,
                std::max(emu(growth.aside), long(cell.child("a:tcPr").attribute(side).as_llong())));
    }
    anchorCells(shape);
}
