/*
 * Finds the largest letters at which a table goes into a room, trying sizes downwards in half
 * points until one fits. For each size the columns are divided first, because the heights of the
 * rows follow from the lines that those widths give. Texts are measured in letters and become
 * points when multiplied by the size. When the first answer breaks lines, the search is repeated
 * with stricter limits on breaking; when there is none, sizes below the usual smallest are tried.
 */
#include "service/matching/fitting/tablefit.h"

#include <numeric>

namespace
{

constexpr double largestLetters = 24;
constexpr double smallestLetters = 11;
constexpr double tiniestLetters = 5;
constexpr double tallestRow = 2.9; // in letters, where its text asks for less
constexpr double widestName = 8;   // in letters: a text that is read at a glance
constexpr double longestWord = 16; // in letters: others may break
constexpr double longName = 10.5;  // so is this, but it may break where larger letters need that

double sum(const QVector<double>& values, int from = 0, int count = -1)
{
    return std::accumulate(values.begin() + from, count < 0 ? values.end() : values.begin() + from + count, 0.0);
}

class TableFitter
{
public:
    TableFitter(const SlideShape& table, const TableWish& wish, Measure& measure)
        : m_table(table)
        , m_wish(wish)
        , m_measure(measure)
    {
        for (const TableCell& cell : table.cells) {
            m_rows = std::max(m_rows, cell.row + cell.rows);
            m_columns = std::max(m_columns, cell.column + cell.columns);
        }
        // Compares the given widths with m_columns, so the cells have to be counted first.
        findAlike();
    }

    // The first size that fits is the answer. Clamping makes sure that smallest itself is tried:
    // from 24 to 11.3 the last steps are 11.5 and 11.3. A table without cells gets nothing, which
    // also keeps the later divisions by m_rows and m_columns from zero.
    std::optional<TableFit> largestIn(const QSizeF& room, double largest, double smallest, double widestWhole = 0,
                                      double longest = longestWord)
    {
        m_widestWhole = widestWhole;
        m_longest = longest;
        for (double size = largest; m_rows > 0 && size > smallest - 0.5; size -= 0.5) {
            TableFit fit{std::max(size, smallest), {}, {}, {}};
            fit.padding = fit.size > largestLetters * m_wish.scale ? QSizeF(0.4, 0.1) * fit.size
                          : fit.size > 13 * m_wish.scale           ? QSizeF(0.55, 0.28) * fit.size
                                                                   : QSizeF(0.45, 0.2) * fit.size;
            if (divideWidth(fit, room.width()) && divideHeight(fit, room.height()))
                return fit;
        }
        return {};
    }

private:
    const Measure::Text& textOf(const TableCell& cell, const QString& line)
    {
        // Cells of the first row and column are measured bold whether or not they say so.
        const bool isOwn = m_wish.keepsFaces && !cell.face.isEmpty();
        return m_measure.of(line, {isOwn ? cell.face : m_wish.face.latin, m_wish.face.eastAsian,
                                   cell.isBold || cell.row == 0 || cell.column == 0});
    }

    // Such as the days of a week, beside one for the hours. New tables have nothing but equal columns, whatever they
    // say.
    void findAlike()
    {
        constexpr int fewest = 3;
        constexpr double nearly = 0.02;
        const QVector<double>& widths = m_table.columnWidths;
        if (widths.size() != m_columns)
            return;
        for (const double width : widths) {
            QVector<int> alike;
            for (int i = 0; i < m_columns; ++i)
                if (std::abs(widths[i] - width) < nearly * width)
                    alike += i;
            // Widths of 60, 150, 150 and 150 give the last three columns. Of two equally large
            // groups the first stays.
            if (alike.size() >= fewest && alike.size() < m_columns && alike.size() > m_alike.size())
                m_alike = alike;
        }
    }

    void letAlikeHave(QVector<double>& widths, double width) const
    {
        for (const int column : m_alike)
            widths[column] = width;
    }

    double mostOfAlike(const QVector<double>& widths) const
    {
        double most = 0;
        for (const int column : m_alike)
            most = std::max(most, widths[column]);
        return most;
    }

    // Each column gets its widest word; the rest goes to those that have most to say.
    bool divideWidth(TableFit& fit, double room)
    {
        const double sides = 2 * fit.padding.width() + 1, letters = fit.size * m_wish.caution;
        QVector<double> least(m_columns, sides + fit.size), wanted = least, amount(m_columns, 0);
        // Cells that span columns have no say in the widths; divideHeight breaks their texts to
        // what they get.
        for (const TableCell& cell : m_table.cells)
            for (const QString& line : cell.columns == 1 ? cell.lines : QStringList()) {
                const Measure::Text& text = textOf(cell, line);
                // A text narrower than m_widestWhole counts as one word, so its column keeps it in
                // one line unless m_longest cuts that short.
                const double word = text.width() < m_widestWhole ? text.width() : text.widestWord();
                least[cell.column] = std::max(least[cell.column], std::min(word, m_longest) * letters + sides);
                wanted[cell.column] = std::max(wanted[cell.column], text.width() * letters + sides);
                amount[cell.column] += text.width();
            }
        // Has to come before the sums, which then contain what the levelling adds.
        for (QVector<double>* widths : {&least, &wanted, &amount})
            letAlikeHave(*widths, mostOfAlike(*widths));
        if (sum(least) > room)
            return false;
        // A table with little to say doesn't spread over the whole room: columns that want 200
        // points of 800 get 300 more, not 600, in equal shares. With keepsWidth they get all.
        if (const double spare = room - sum(wanted); spare >= 0) {
            for (const double width : qAsConst(wanted))
                fit.widths += width + (m_wish.keepsWidth ? spare : std::min(spare, sum(wanted) * 1.5)) / m_columns;
            return true;
        }
        // What the least widths leave goes out in hundredths, each to the neediest column. Need
        // falls as a column widens and is -1 once it has its wanted width. The power damps long
        // texts: four times the text at the same width counts only 2.3 times as much.
        constexpr int portions = 100;
        fit.widths = least;
        for (int portion = 0; portion < portions; ++portion) {
            const auto need = [&](int i) {
                return fit.widths[i] >= wanted[i] ? -1 : std::pow(amount[i], 0.6) / fit.widths[i];
            };
            int neediest = 0;
            for (int i = 1; i < m_columns; ++i)
                neediest = need(i) > need(neediest) ? i : neediest;
            fit.widths[neediest] += (room - sum(least)) / portions;
        }
        // The mean leaves the total as it is, and since alike columns have the same least width,
        // none falls below it.
        double ofAlike = 0;
        for (const int column : qAsConst(m_alike))
            ofAlike += fit.widths[column] / m_alike.size();
        letAlikeHave(fit.widths, ofAlike);
        return true;
    }

    bool divideHeight(TableFit& fit, double room)
    {
        fit.heights.fill(fit.size * 1.25 + 2 * fit.padding.height(), m_rows);
        // Cells of a single row come first, so that a cell over several rows adds only what these
        // lack, and adds it to the last: 75 points over two rows of 30 give the second 15 more.
        for (const bool spansRows : {false, true})
            for (const TableCell& cell : m_table.cells) {
                if (spansRows != (cell.rows > 1))
                    continue;
                const double width = sum(fit.widths, cell.column, cell.columns) - 2 * fit.padding.width() - 1;
                const double indent = cell.lines.size() > 2 ? 1.2 : 0; // such lines mostly have bullets
                double height = 2 * fit.padding.height();
                for (const QString& line : cell.lines) {
                    const Measure::Text& text = textOf(cell, line);
                    const int lines = text.linesIn(width / fit.size / m_wish.caution - indent);
                    height += lines * text.lineHeight * fit.size;
                    fit.broken += lines - 1;
                }
                height = height * m_wish.caution + 0.5;
                fit.heights[cell.row + cell.rows - 1] += std::max(0.0, height - sum(fit.heights, cell.row, cell.rows));
            }
        if (sum(fit.heights) > room)
            return false;
        // A row of one line is about 1.8 letters high, so at most 1.1 letters more bring it to
        // tallestRow; at 20 points that is 22. Room beyond that stays free.
        const double more = std::min((room - sum(fit.heights)) / m_rows, fit.size * tallestRow - fit.size * 1.8);
        for (double& height : fit.heights)
            height += more;
        return true;
    }

    const SlideShape& m_table;
    const TableWish& m_wish;
    Measure& m_measure;
    int m_rows = 0;
    int m_columns = 0;
    double m_widestWhole = 0; // texts up to it aren't broken
    double m_longest = 0;     // but where they are longer than this
    QVector<int> m_alike;     // columns that somebody has made equally wide, unlike others
};

} // namespace

QSizeF TableFit::total() const
{
    return {sum(widths), sum(heights)};
}

std::optional<TableFit> fitTable(const SlideShape& table, const TableWish& wish, Measure& measure)
{
    TableFitter fitter(table, wish, measure);
    double smallest = smallestLetters * std::min(1.0, wish.scale);
    const double largest = std::max(std::round(largestLetters * wish.scale), table.cellSize);
    const auto fit = fitter.largestIn(wish.room, largest, smallest);
    if (fit && fit->broken > 0) {
        constexpr double whole = 1000; // in letters: no text breaks, and all rows are of one height
        const double users = std::max(smallest, table.cellSize);
        // From strict to mild; the first that breaks fewer lines wins. After a first fit at 20
        // points, with the user's letters at 12, whole texts may cost letters down to 15.6 points,
        // but names up to longName only down to 16.8.
        for (const auto& [widest, longest, asLarge] :
             {std::tuple(whole, whole, 0.78), std::tuple(whole, longestWord, 0.78),
              std::tuple(longName, longestWord, 0.84)})
            if (const auto other =
                    fitter.largestIn(wish.room, largest, std::max(users, asLarge * fit->size), widest, longest);
                other && other->broken < fit->broken)
                return other;
        // Here as many broken lines will do, since names up to widestName stay whole in return.
        if (const auto other = fitter.largestIn(wish.room, largest, users, widestName);
            other && other->broken <= fit->broken)
            return other;
    }
    if (fit)
        return fit;
    // The user's letters: where they aren't told, or don't fit the user's own frame, the largest that do.
    const auto own = fitter.largestIn(table.box.size(), smallest, tiniestLetters);
    // With 11 as smallest, cells of 9 points and a fit of 10 in the user's frame, sizes from 11
    // down to 9 are tried. If neither is below smallest, there is no answer.
    const double least = std::min(table.cellSize > 0 ? table.cellSize : smallest, own ? own->size : smallest);
    return least < smallest ? fitter.largestIn(wish.room, smallest, least) : std::nullopt;
}
