#include "service/composing/tables/tablemarks.h"

#include "service/package/markup.h"

#include <QSet>

namespace
{

using Fills = std::vector<QColor>; // invalid where nothing is painted

bool areAlike(const QColor& one, const QColor& other)
{
    constexpr double visible = 1.03; // contrast
    const auto shown = [](const QColor& fill) { return fill.isValid() ? over(fill, Qt::white) : QColor(Qt::white); };
    return contrast(shown(one), shown(other)) < visible;
}

// That of more than half of them, or none.
QColor usualOf(const Fills& fills)
{
    for (const QColor& fill : fills)
        if (2 * std::count(fills.begin(), fills.end(), fill) > int(fills.size()))
            return fill;
    return {};
}

// The first column may have a dress of its own.
QColor shadeOf(const Fills& row)
{
    return row.size() < 2 ? usualOf(row) : usualOf({row.begin() + 1, row.end()});
}

// The stripe that every other row has, and so this one, too; none where it leaves one of them out.
QColor stripeAt(const std::vector<Fills>& rows, size_t heads, size_t row)
{
    Fills shades;
    for (size_t other = heads + (row - heads) % 2; other < rows.size(); other += 2)
        shades.push_back(shadeOf(rows[other]));
    const bool areAllPainted = std::all_of(shades.begin(), shades.end(), [](auto& shade) { return shade.isValid(); });
    return areAllPainted ? usualOf(shades) : QColor();
}

// From red to green: a dress has one colour, or two that take turns.
bool speaksInFirstColumn(const std::vector<Fills>& rows, size_t heads)
{
    constexpr int ofDress = 2;
    QSet<QRgb> colours;
    for (size_t row = heads; row < rows.size(); ++row)
        if (!rows[row].empty() && rows[row].front().isValid())
            colours.insert(rows[row].front().rgb());
    return colours.size() > ofDress;
}

} // namespace

TableMarks::TableMarks(const std::vector<pugi::xml_node>& rows, size_t heads, const Theme& theme)
{
    constexpr double leastColour = 0.1; // saturation
    constexpr double mostSingle = 0.2;  // share of the cells
    std::vector<Fills> painted;
    for (const pugi::xml_node& row : rows) {
        painted.emplace_back();
        for (const pugi::xml_node cell : row.children("a:tc")) {
            const QColor fill = theme.fillIn(cell.child("a:tcPr"));
            painted.back().push_back(fill.isValid() && fill.alpha() > 0 ? fill : QColor());
        }
    }
    const size_t firstToSpeak = speaksInFirstColumn(painted, heads) ? 0 : 1;
    int cells = 0, single = 0;
    for (size_t row = 0; row < rows.size(); ++row) {
        const QColor shade = shadeOf(painted[row]);
        const bool isSum = row >= heads && shade.isValid() && !areAlike(shade, stripeAt(painted, heads, row));
        m_fills.emplace_back(painted[row].size());
        for (size_t cell = 0; cell < painted[row].size(); ++cell) {
            const QColor fill = painted[row][cell];
            const bool isSingle =
                cell >= firstToSpeak && fill.isValid() && fill.hsvSaturationF() > leastColour && fill != shade;
            if (isSum || isSingle)
                m_fills[row][cell] = fill;
            cells += row >= heads;
            single += row >= heads && isSingle;
        }
        m_speak |= isSum;
    }
    m_speak |= single > mostSingle * cells;
}

QColor TableMarks::fillAt(size_t row, size_t cell) const
{
    return m_fills[row][cell];
}
