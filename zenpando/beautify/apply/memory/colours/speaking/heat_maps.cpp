/*
 * Finds tables shaded in one hue, with the textless samples in the same shades outside them, and
 * returns the looks they are to keep. Coloured cells are gathered by table, and a table has to
 * pass a test of its colours and one of its layout. The shades of the tables that pass then decide
 * which samples go along, so the tables are judged before the first sample is looked at.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/heat_maps.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <QColor>

#include <algorithm>
#include <map>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

static double lightnessOf(QRgb color)
{
    return QColor(color).lightnessF();
}

static bool isWhite(QRgb color)
{
    // A grey of 248 has a lightness of 248 / 255 = 0.973 and is white; one of 247, with 0.969, is
    // not.
    constexpr double white = 0.97;
    return lightnessOf(color) >= white;
}

static bool areShadesOfOne(const std::set<QRgb>& colors)
{
    constexpr size_t fewest = 3;
    constexpr double whole = 0.2; // of lightness, from the palest to the darkest
    // The colours mustn't be empty, as minmax runs before their number is tested. heatMapsAmong
    // makes an entry for a table when it has a cell to put in, so there is at least one.
    const auto [darkest, palest] = std::ranges::minmax(colors, {}, lightnessOf);
    return colors.size() >= fewest && lightnessOf(palest) - lightnessOf(darkest) >= whole &&
           std::ranges::all_of(colors, [darkest = darkest](QRgb color) {
               return chromaOf(color) >= leastTint && hueDistance(color, darkest) < otherHue;
           });
}

// Rows by turns and marked columns are each in one colour, beside the names of the rows in another.
static bool differInRowsAndColumns(const Things& cells)
{
    // Cells A B above B A are just enough: two mixed rows and two mixed columns. Bands A A above B
    // B have no mixed row.
    constexpr ptrdiff_t fewest = 2;
    std::map<int, std::set<QRgb>> rows, columns;
    for (const Thing* cell : cells) {
        if (cell->column == 1)
            continue;
        rows[cell->row].insert(cell->ground->color);
        columns[cell->column].insert(cell->ground->color);
    }
    const auto countMixed = [](const std::map<int, std::set<QRgb>>& lines) {
        return std::ranges::count_if(lines, [](const auto& line) { return line.second.size() > 1; });
    };
    return countMixed(rows) >= fewest && countMixed(columns) >= fewest;
}

KeptLooks heatMapsAmong(const std::vector<Thing>& things, const drawing::SchemeColorInterpreter& theme)
{
    std::map<int, Things> tables;
    for (const Thing& cell : things)
        if (cell.row > 1 && cell.ground && cell.ground->isPicked && !isWhite(cell.ground->color))
            tables[cell.place.first].push_back(&cell);
    std::set<QRgb> shades;
    Things kept;
    for (const auto& [table, cells] : tables) {
        std::set<QRgb> colors;
        for (const Thing* cell : cells)
            colors.insert(cell->ground->color);
        if (!areShadesOfOne(colors) || !differInRowsAndColumns(cells))
            continue;
        // This moves the colours out of the set, which isn't read again for this table.
        shades.merge(colors);
        kept.insert(kept.end(), cells.begin(), cells.end());
    }
    for (const Thing& sample : things)
        if (!sample.isOfTable() && sample.ground && sample.text.trimmed().isEmpty() &&
            shades.contains(sample.ground->color))
            kept.push_back(&sample);
    KeptLooks looks;
    for (const Thing* one : kept) {
        // A copy, so that the things passed in stay as they are.
        Thing thing = *one;
        thing.fill = thing.ground;
        thing.line = thing.isOfTable() ? std::nullopt : thing.stroke;
        fixWords(thing.words, theme);
        looks.emplace(thing.place, lookOf(thing));
    }
    return looks;
}

} // namespace colored
