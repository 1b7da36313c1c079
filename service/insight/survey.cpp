/*
 * Finds out how a table or a chart's data is to be read: where the names stand, which columns hold
 * comparable figures, and whether the labels are times. surveyed() passes the cells to a Survey,
 * whose run() drops title rows, turns the rows if times lead across, and lets grid() build the
 * result. There each column becomes a series or is refused, and then totals, nameless series and
 * closing sums are sorted out. The chosen rows are shared by labels and series, so that a figure's
 * index is also its label's.
 */
#include "service/insight/survey.h"

#include "service/insight/times.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace
{

bool isTotal(const QString& label)
{
    // The word must open the label and end there or take an s: "Total sales" and "Subtotals"
    // match, "Totally new" doesn't. The Chinese words need no boundary behind them.
    static const QRegularExpression words(
        "^(?:grand |sub-?)?(?:total|sum|overall|all|gesamt|summe)s?\\b|^(?:合计|总计|总和|小计|共计|总数)",
        QRegularExpression::CaseInsensitiveOption);
    return words.match(label.trimmed()).hasMatch();
}

bool isAverage(const QString& label)
{
    // Unlike a total, an average may also be named at the end, as in "Price avg."
    static const QRegularExpression words("^(?:average|avg|mean)\\b|\\b(?:average|avg|mean)\\.?$|^平均",
                                          QRegularExpression::CaseInsensitiveOption);
    return words.match(label.trimmed()).hasMatch();
}

// Numbers that name or order things. Nobody draws a chart of those without saying so.
bool isNoMeasure(const Series& series, bool isInChart)
{
    // The whole name has to match: "Year" names no measure, "Year-end stock" may be one.
    static const QRegularExpression names("^(?:no\\.|nr\\.?|#|id|rank|ranking|position|year|code|zip|phone|"
                                          "序号|编号|排名|名次|年份|年度|电话)$",
                                          QRegularExpression::CaseInsensitiveOption);
    if (names.match(series.name.trimmed()).hasMatch())
        return true;
    if (isInChart)
        return false;
    // In a table the figures themselves can give it away, as years or as a running count. seriesIn
    // has already made sure of two figures, so an empty series can't pass for years here.
    bool areYears = true, areCounted = true;
    int expected = 0;
    for (const std::optional<Figure>& figure : series.figures)
        if (figure) {
            areYears &=
                figure->unit.isEmpty() && figure->value >= 1900 && figure->value <= 2100 && isTime(figure->written);
            // The first figure sets the start and each later one must be one more; gaps are
            // skipped. 1, 2, 3 is a count if the 1 stands in the first row, but 1, 2 is too short
            // to tell.
            expected = expected == 0 ? int(figure->value) : expected + 1;
            areCounted &= figure->unit.isEmpty() && figure->value == expected && figure->value <= 100;
        }
    return areYears ||
           (areCounted && series.count() > 2 && series.figures.first() && series.figures.first()->value == 1);
}

bool saysPercent(const QString& text)
{
    static const QRegularExpression words("%|％|\\bpercent|\\bper cent|百分",
                                          QRegularExpression::CaseInsensitiveOption);
    return words.match(text).hasMatch();
}

class Survey
{
public:
    Survey(QVector<QStringList> rows, const QString& title, bool isChart)
        : m_rows(std::move(rows))
        , m_isChart(isChart)
        , m_arePercentages(saysPercent(title))
    {
        // Decided once for all cells, because one such as "1,234" can't tell by itself whether its
        // comma marks decimals or thousands.
        QStringList all;
        for (const QStringList& row : qAsConst(m_rows))
            all += row;
        m_decimalComma = hasDecimalCommas(all);
    }

    Grid run()
    {
        if (!m_isChart) // its names stand in the first row, or nothing does
            dropTitles(m_rows);
        if (m_rows.size() < 2)
            return {};
        const QStringList head = m_rows.first().mid(1);
        const QStringList side = turned(m_rows).value(0).mid(1);
        // Turned if more than half of the heads are times and at most half of the side labels are.
        // Q1 to Q4 above "Sales" and "Costs" gives 4 > 2 and 0 <= 1, so it turns; with times on
        // both sides the table stays as it is.
        const bool turns = timesIn(head) > head.size() / 2 && timesIn(side) <= side.size() / 2;
        if (turns)
            m_rows = turned(m_rows); // times lead down, whichever way they were
        Grid found = grid();
        found.isTurned = turns;
        found.areOnOneScale = m_isChart;
        return found;
    }

private:
    static int timesIn(const QStringList& cells) { return int(std::count_if(cells.begin(), cells.end(), isTime)); }

    // Years above a table are read as figures too, so times don't count. A row is a head if at
    // most half of the cells behind its first are other figures: two of three make it data.
    bool isHead(const QStringList& row) const
    {
        int figures = 0;
        for (const QString& cell : row.mid(1))
            figures += readFigure(cell, m_decimalComma) && !isTime(cell);
        return figures * 2 <= row.size() - 1;
    }

    // The first column that calls each row otherwise; what stands before it only counts them. Behind all where none
    // does.
    int namesIn(const QVector<QStringList>& columns) const
    {
        const auto areNames = [&](QStringList cells) {
            if (cells.size() > 2 && cells.last().trimmed().isEmpty())
                cells.removeLast(); // a sum
            // removeDuplicates returns how many it took out, so 0 means that the names all differ.
            // In a table a name must not be a figure unless it is a time, which passes over a
            // column of row numbers.
            return cells.removeDuplicates() == 0 && std::ranges::all_of(cells, [&](const QString& cell) {
                       return !cell.trimmed().isEmpty() &&
                              (m_isChart || isTime(cell) || !readFigure(cell, m_decimalComma));
                   });
        };
        return int(std::ranges::find_if(columns, areNames) - columns.begin());
    }

    // Without sums and averages, unless there is nothing else.
    static QVector<int> entriesIn(const QStringList& labels)
    {
        // Collects row numbers, not labels, since seriesIn picks the same rows out of the other
        // columns.
        QVector<int> all, single;
        for (int row = 0; row < labels.size(); ++row) {
            all.append(row);
            if (!labels[row].trimmed().isEmpty() && !isTotal(labels[row]) && !isAverage(labels[row]))
                single.append(row);
        }
        return single.isEmpty() ? all : single;
    }

    // Empty where nobody has given it one.
    QString nameOf(int column) const
    {
        // "Series 1" or "Column 2" is what a program fills in and counts as no name; "Series A"
        // stays. The first row must be a head, which the callers see to.
        static const QRegularExpression byDefault("^(?:column|series|列|系列) ?\\d+$",
                                                  QRegularExpression::CaseInsensitiveOption);
        const QString name = m_rows.first().value(column).simplified();
        return byDefault.match(name).hasMatch() ? QString() : name;
    }

    // Bars that stand out by their colour are a series of their own, in the gaps of the others.
    void fillGaps(QVector<QStringList>& columns, int names) const
    {
        int first = -1;
        for (int i = 0; i < columns.size(); ++i) {
            if (i == names || !nameOf(i).isEmpty())
                continue;
            if (first < 0) {
                first = i;
                continue;
            }
            // Works on a copy, so that a column that clashes halfway leaves the first one
            // untouched. 5, -, 7 and -, 6, - with blanks for the dashes become 5, 6, 7.
            QStringList together = columns[first];
            bool fits = true;
            for (int row = 0; row < together.size() && fits; ++row)
                if (const QString& cell = columns[i][row]; !cell.isEmpty()) {
                    fits = together[row].isEmpty();
                    together[row] = cell;
                }
            if (fits) {
                columns[first] = together;
                // Emptied, not removed: the column numbers must go on matching the heads in
                // m_rows. seriesIn refuses it later for want of figures.
                std::ranges::fill(columns[i], QString());
            }
        }
    }

    std::optional<Series> seriesIn(const QStringList& cells, const QVector<int>& entries, const QString& name) const
    {
        Series series;
        series.name = name;
        for (const int row : entries) {
            const QString cell = cells[row].trimmed();
            series.figures.append(readFigure(cell, m_decimalComma));
            // Blanks and dashes are gaps; other words that aren't a figure make the whole column
            // unfit.
            if (!series.figures.last() && !cell.isEmpty() && cell != "-" && cell != u"–")
                return {};
        }
        // haveOneUnit also sets the series' unit, which the lines below rely on.
        if (series.count() < 2 || !haveOneUnit(series) || isNoMeasure(series, m_isChart))
            return {};
        if (series.unit.isEmpty() && saysPercent(name))
            series.unit = "%";
        // The page's title alone doesn't prove percentages, so the unit stays empty and the series
        // is merely kept from being added up.
        series.mayBeShares = series.unit.isEmpty() && m_arePercentages;
        return series;
    }

    Grid grid() const
    {
        const bool hasHead = m_isChart || isHead(m_rows.first());
        QVector<QStringList> columns = turned(m_rows.mid(hasHead));
        // In a chart the names have to be in the first column. Found further on they count as not
        // found, and the grid stays empty.
        const int names = m_isChart && namesIn(columns) > 0 ? int(columns.size()) : namesIn(columns);
        Grid grid;
        if (names == columns.size()) // nobody could say which row is meant
            return grid;
        if (m_isChart)
            fillGaps(columns, names);
        const QVector<int> entries = entriesIn(columns[names]);
        for (const int row : entries)
            grid.labels.append(columns[names][row]);
        for (int i = 0; i < columns.size(); ++i)
            if (i != names)
                if (const std::optional<Series> series = seriesIn(columns[i], entries, hasHead ? nameOf(i) : QString()))
                    grid.series.append(*series);
        // Has to come before areShares: a total of 100 beside 60 and 40 would make the row 200.
        dropTotals(grid.series);
        dropNameless(grid.series);
        const bool areTimes = timesIn(grid.labels) == grid.labels.size();
        // Times are spared, because a last month may equal the sum of those before it by chance.
        for (Series& series : grid.series)
            if (!areTimes)
                dropSum(series);
        if (areShares(grid))
            for (Series& series : grid.series)
                series.unit = "%";
        if (areTimes)
            putInOrder(grid);
        return grid;
    }

    // The sum of others stands beside them, and counts what they count.
    static void dropTotals(QVector<Series>& all)
    {
        // remove_if moves elements while it runs, so the others are looked up in a copy. A total
        // stays if no other series has its unit.
        const QVector<Series> before = all;
        all.erase(std::remove_if(all.begin(), all.end(),
                                 [&](const Series& one) {
                                     return isTotal(one.name) && std::ranges::any_of(before, [&](const Series& other) {
                                                return !isTotal(other.name) && other.unit == one.unit;
                                            });
                                 }),
                  all.end());
    }

    // Of several, nobody could say which is meant, unless one is the picture and the others mark some of it.
    static void dropNameless(QVector<Series>& all)
    {
        // Nameless series with 12, 2 and 1 figures give 24 > 15, so the one with 12 stays and the
        // others go. Two with 12 each give 24 <= 24, and both go. A single one stays.
        int fullest = 0, together = 0;
        for (const Series& one : std::as_const(all))
            if (one.name.isEmpty()) {
                fullest = std::max(fullest, one.count());
                together += one.count();
            }
        all.erase(std::remove_if(all.begin(), all.end(),
                                 [&](const Series& one) {
                                     return one.name.isEmpty() && (one.count() < fullest || 2 * fullest <= together);
                                 }),
                  all.end());
    }

    static void putInOrder(Grid& grid)
    {
        // Empty places mean that the order can't be told: areTimes is then false, and labels and
        // figures stay as they were. Both must be reordered alike, or figures would move to other
        // labels.
        const QVector<int> places = inOrderOfTime(grid.labels);
        grid.areTimes = !places.isEmpty();
        const auto ordered = [&](const auto& former) {
            auto list = former;
            for (int i = 0; i < places.size(); ++i)
                list[i] = former[places[i]];
            return list;
        };
        grid.labels = ordered(grid.labels);
        for (Series& series : grid.series)
            series.figures = ordered(series.figures);
    }

    // What makes a hundred in each row are percentages, also without a word about it.
    static bool areShares(const Grid& grid)
    {
        // Three shares of 33 make 99 and pass. A gap counts as 0, while a negative figure or one
        // with a unit rules shares out.
        constexpr double whole = 100, rounding = 1.5;
        bool are = grid.series.size() > 1 && grid.labels.size() > 1;
        for (int row = 0; row < grid.labels.size() && are; ++row) {
            double sum = 0;
            for (const Series& series : grid.series) {
                const std::optional<Figure>& figure = series.figures[row];
                are &= !figure || (figure->value >= 0 && series.unit.isEmpty());
                sum += figure ? figure->value : 0;
            }
            are &= std::abs(sum - whole) <= rounding;
        }
        return are;
    }

    static bool haveOneUnit(Series& series)
    {
        // An empty unit is a valid one, so a flag marks the first figure. Otherwise 5 followed by
        // 6 kg would pass as one unit.
        bool isFirst = true;
        for (const std::optional<Figure>& figure : qAsConst(series.figures)) {
            if (!figure)
                continue;
            if (!isFirst && figure->unit != series.unit)
                return false;
            series.unit = figure->unit;
            isFirst = false;
        }
        return true;
    }

    // A last figure that is the sum of all others takes no part, whatever its label.
    static void dropSum(Series& series)
    {
        // With three figures such as 1, 2, 3 the last would too easily be a sum by chance.
        // Percentages aren't added at all.
        if (series.count() < 4 || !series.figures.last() || !series.canBeAdded())
            return;
        double sum = 0;
        for (int i = 0; i + 1 < series.figures.size(); ++i)
            sum += series.figures[i] ? series.figures[i]->value : 0;
        // 10, 20, 30 and 60 lose the 60. The tolerance grows with the sum to allow for rounding of
        // decimals. Only the figure is cleared, so the list stays as long as the labels.
        if (std::abs(sum - series.figures.last()->value) < 1e-6 * std::max(1.0, std::abs(sum))) {
            series.figures.last().reset();
            series.endedInSum = true;
        }
    }

    QVector<QStringList> m_rows;
    const bool m_isChart;
    const bool m_arePercentages;
    bool m_decimalComma = false;
};

} // namespace

// Short rows are filled with empty cells, so the columns all have the same length and can be
// indexed by row.
QVector<QStringList> turned(const QVector<QStringList>& rows)
{
    int width = 0;
    for (const QStringList& row : rows)
        width = std::max(width, int(row.size()));
    QVector<QStringList> columns(width);
    for (const QStringList& row : rows)
        for (int i = 0; i < width; ++i)
            columns[i].append(row.value(i));
    return columns;
}

void dropTitles(QVector<QStringList>& rows)
{
    const auto isTitle = [](const QStringList& row) { return row.mid(1).join(QString()).trimmed().isEmpty(); };
    // Two rows are left in any case, as a head and its figures need that many.
    while (rows.size() > 2 && isTitle(rows.first()))
        rows.removeFirst();
}

Grid surveyed(QVector<QStringList> rows, const QString& title, bool isChart)
{
    return Survey(std::move(rows), title, isChart).run();
}
