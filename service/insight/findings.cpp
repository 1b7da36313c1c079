/*
 * Turns the text of a table or chart into two or three short sentences in English or Chinese.
 * findingsIn splits the text into rows and has them surveyed into a grid of labels and series. A
 * Teller then words what the figures show, while countsIn takes over for a table in which no
 * series was found. The tell methods share one growing list of findings, so their order decides
 * what is kept and when fillers are needed. Whether the text may be cut limits which claims are
 * made.
 */
#include "service/insight/findings.h"

#include "service/insight/figures.h"
#include "service/insight/survey.h"
#include "service/insight/times.h"

#include <QMap>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace
{

// Caps the findings of both Teller::run and countsIn. A local in tellLeader has the same name and
// hides it there.
constexpr int most = 3;
constexpr int longestDescription = 750; // letters, that clients send
constexpr int plainRow = 190;           // at most, of a table of figures
constexpr int longestLabel = 28;

QString shortened(const QString& label)
{
    const QString plain = label.simplified();
    // A label of 29 letters or more keeps its first 27 and gets the ellipsis, so the result never
    // exceeds 28.
    return plain.size() > longestLabel ? plain.left(longestLabel - 1) + QChar(u'…') : plain;
}

// What one thing has or reaches; the sum of that over several things means nothing.
bool isOfEach(const QString& name)
{
    // The word boundaries hold for the English words only, so "ages" is found but "sausages" is
    // not. The Chinese ones match anywhere in a name.
    static const QRegularExpression words("\\b(?:scores?|ratings?|grades?|rates?|ratios?|averages?|avg|means?|medians?|"
                                          "ind(?:ex|ices)|ages?|prices?|temperatures?|speeds?|heights?|levels?|per)\\b|"
                                          "分数|得分|评分|率|平均|指数|年龄|单价|价格|温度|速度|高度|人均",
                                          QRegularExpression::CaseInsensitiveOption);
    return words.match(name).hasMatch();
}

QString rounded(double value)
{
    const double size = std::abs(value);
    // 66.7 becomes "67", 3.25 keeps one decimal, and 3 loses its ".0". A tiny negative value comes
    // out as "-0", which changeBetween has to catch.
    return QString::number(value, 'f', size >= 10 || size < 0.05 ? 0 : 1).remove(QRegularExpression("\\.0$"));
}

// Words the findings of one grid. It keeps only a reference, so the grid must outlive it.
class Teller
{
public:
    Teller(const Grid& grid, bool isChinese, bool isCut)
        : m_grid(grid)
        , m_isChinese(isChinese)
        , m_lacksSeries(isCut && grid.isTurned)
    {
        // A cut text lacks its last rows. Where rows are labels, each sentence can still be true
        // if it names the range it covers, such as "Bonn to Trier: ". In a turned grid whole
        // series may be absent instead, and m_lacksSeries rules out comparing them.
        if (isCut && !grid.isTurned && !grid.labels.isEmpty())
            m_scope = isChinese
                          ? QString("%1至%2：").arg(shortened(grid.labels.first()), shortened(grid.labels.last()))
                          : QString("%1 to %2: ").arg(shortened(grid.labels.first()), shortened(grid.labels.last()));
    }

    // Calls the tell methods by weight, since the end of the list is cut off at three. Some of
    // them add nothing when their claim doesn't hold.
    QVector<Finding> run()
    {
        if (m_grid.series.isEmpty())
            return {};
        // The series that says most comes first; among rivals it is the one that has moved most.
        const QVector<const Series*> alike = rivals();
        // Without rivals, several series over time can't be compared, so each of the first three
        // gets a sentence on its change and nothing else is said.
        if (m_grid.areTimes && alike.isEmpty() && m_grid.series.size() > 1) { // each is told for itself
            for (const Series& series : m_grid.series)
                if (m_findings.size() < most)
                    tellChange(series);
            return m_findings;
        }
        // changeOf is used only on rivals, which have no gaps. Otherwise the series with the
        // highest count wins, and the first one among equals.
        const Series& main = m_grid.areTimes && !alike.isEmpty()
                                 ? **std::max_element(alike.begin(), alike.end(),
                                                      [](auto a, auto b) { return changeOf(*a) < changeOf(*b); })
                                 : *std::max_element(m_grid.series.begin(), m_grid.series.end(),
                                                     [](auto& a, auto& b) { return a.count() < b.count(); });
        if (m_grid.areTimes)
            tellChange(main);
        tellLeader(alike);
        // With three or more rivals, how they stand at the end says more than the extremes of one.
        // With two, or none, the extremes of the main series are told.
        if (m_grid.areTimes && alike.size() > 2)
            tellLatest(alike);
        else
            tellExtremes(main);
        if (!m_grid.areTimes)
            tellShare(main);
        if (m_grid.areTimes)
            tellStep(main);
        // Other series only fill up: they are asked while there are fewer than two findings,
        // because findingsIn drops a lone one.
        for (const Series& series : m_grid.series)
            if (&series != &main && m_findings.size() < 2) {
                m_grid.areTimes ? tellChange(series) : tellExtremes(series);
            }
        // The last resort for a second finding, where times play no part.
        if (m_findings.size() == 1 && !m_grid.areTimes)
            tellCount(main);
        return m_findings.mid(0, most);
    }

private:
    QString words(const char* english, const char* chinese) const
    {
        return m_isChinese ? QString::fromUtf8(chinese) : QString::fromUtf8(english);
    }
    void tell(const QString& title, const QString& text)
    {
        // A nameless series puts "the value" at the start of a sentence, which then needs a
        // capital. After a scope it stands mid-sentence and stays small.
        const bool begins = m_scope.isEmpty() && text.startsWith(words("the value ", "数值"));
        m_findings.append({title, m_scope + (begins ? text[0].toUpper() + text.mid(1) : text)});
    }
    QString nameOf(const Series& series) const
    {
        return series.name.isEmpty() ? words("the value", "数值") : shortened(series.name);
    }
    // Places of the figures that are there, in grid order. Callers take the first and last of them
    // unchecked, so a series must hold at least one figure.
    QVector<int> known(const Series& series) const
    {
        QVector<int> places;
        for (int i = 0; i < series.figures.size(); ++i)
            if (series.figures[i])
                places.append(i);
        return places;
    }

    // Empty where it can't be told, or is next to nothing.
    QString changeBetween(const Figure& from, const Figure& to, const Series& series) const
    {
        const double change = to.value - from.value;
        const bool inPoints = series.unit == "%";
        // A percentage needs a positive base: from -5 to 8 there is none. Figures that may be
        // shares without saying so get none either.
        if (!inPoints && (from.value <= 0 || series.mayBeShares))
            return {};
        // Percentages change by plain difference, 12 % to 9 % being -3 points. Other values change
        // relative to the first: 10 to 25 gives 100 * 15 / 10, so "+150 %".
        const QString size = rounded(inPoints ? change : 100 * change / from.value);
        if (size == "0" || size == "-0")
            return {};
        return (change > 0 ? "+" : "") + size + (inPoints ? words(" points", "个百分点") : " %");
    }

    // Compares the first known figure with the last, and relies on the labels running forward in
    // time. What happens between them isn't looked at: 5, 7, 5 counts as the same.
    void tellChange(const Series& series)
    {
        const QVector<int> places = known(series);
        const Figure &first = *series.figures[places.first()], &last = *series.figures[places.last()];
        const QString from = shortened(m_grid.labels[places.first()]), to = shortened(m_grid.labels[places.last()]);
        const QString change = changeBetween(first, last, series);
        const QString more = change.isEmpty() ? QString() : m_isChinese ? "（" + change + "）" : " (" + change + ")";
        if (first.value == last.value)
            return tell(words("Change", "变化"), words("%1 is the same in %2 and %3: %4", "%1在%2和%3相同：%4")
                                                     .arg(nameOf(series), from, to, first.written));
        // The numbered places let the Chinese sentence put the time before the value.
        const QString sentence = last.value > first.value
                                     ? words("%1 rose from %2 in %3 to %4 in %5", "%1由%3的%2上升到%5的%4")
                                     : words("%1 fell from %2 in %3 to %4 in %5", "%1由%3的%2下降到%5的%4");
        // One call of arg fills all places at once, so a "%1" inside a label or cell is not
        // replaced in turn.
        tell(words("Change", "变化"), sentence.arg(nameOf(series), first.written, from, last.written, to) + more);
    }

    // Names all places that share a value. Comparing doubles exactly works here because the value
    // passed in comes from the same figures.
    QString labelsWith(const Series& series, double value) const
    {
        QStringList names;
        for (const int place : known(series))
            if (series.figures[place]->value == value)
                names.append(shortened(m_grid.labels[place]));
        return joined(names);
    }

    QString joined(const QStringList& names) const
    {
        // Of five names, English says the first "and 4 others", while the Chinese form counts all
        // 5.
        if (names.size() > 2)
            return names.first() + words(" and %1 others", "等%1项").arg(m_isChinese ? names.size() : names.size() - 1);
        return names.join(words(" and ", "和"));
    }

    void tellExtremes(const Series& series)
    {
        const QVector<int> places = known(series);
        // Orders places rather than values, so that the label and the written form can be looked
        // up afterwards.
        const auto byValue = [&](int a, int b) { return series.figures[a]->value < series.figures[b]->value; };
        const auto [lowest, highest] = std::minmax_element(places.begin(), places.end(), byValue);
        const Figure &low = *series.figures[*lowest], &high = *series.figures[*highest];
        // Also the case for a series with a single known figure.
        if (low.value == high.value)
            return tell(words("Equal", "相同"),
                        words("%1 is %2 throughout", "%1均为%2").arg(nameOf(series), low.written));
        tell(words("Highest and lowest", "最高与最低"),
             words("%1 is highest for %2 (%3) and lowest for %4 (%5)", "%1最高的是%2（%3），最低的是%4（%5）")
                 .arg(nameOf(series), labelsWith(series, high.value), high.written, labelsWith(series, low.value),
                      low.written));
    }

    // Says what part the largest value has in the sum, but only where adding makes sense: nothing
    // negative, a series that can be added, and a name that doesn't speak of averages, rates or
    // the like.
    void tellShare(const Series& series)
    {
        const QVector<int> places = known(series);
        double sum = 0, largest = 0;
        for (const int place : places) {
            const double value = series.figures[place]->value;
            if (value < 0 || !series.canBeAdded() || series.name.isEmpty() || isOfEach(series.name))
                return;
            sum += value;
            largest = std::max(largest, value);
        }
        // The largest must reach 1.5 times the average. For 5, 20 and 15 that is 20 * 3 = 60
        // against 1.5 * 40 = 60, which just passes, and the share is 50 %.
        if (largest * places.size() < 1.5 * sum) // hardly more than the others
            return;
        const QString names = labelsWith(series, largest);
        // A gap would make the sum too small, so all places must be known, except one where the
        // series ended in its own sum. Names joined by "and" mean a tie, where no single label has
        // that share; a label that itself contains the word is passed over too.
        if (places.size() < 3 || sum <= 0 || places.size() + series.endedInSum != series.figures.size() ||
            names.contains(words(" and ", "和")))
            return;
        tell(words("Share", "占比"), words("%1 makes up %2 % of the sum of %3", "%1占%3总和的%2%")
                                         .arg(names, rounded(100 * largest / sum), nameOf(series)));
    }

    void tellCount(const Series& series)
    {
        if (series.name.isEmpty())
            return tell(words("Entries", "条目"), words("There are %1 values", "共有%1个数值").arg(series.count()));
        tell(words("Entries", "条目"),
             words("%1 entries have a value for %2", "%1条有%2").arg(series.count()).arg(nameOf(series)));
    }

    // Finds the largest move between neighbouring known figures; a gap between them is skipped
    // over.
    void tellStep(const Series& series)
    {
        const QVector<int> places = known(series);
        int best = -1;
        double largest = 0;
        bool isAlone = true;
        for (int i = 1; i < places.size(); ++i) {
            const double step = std::abs(series.figures[places[i]]->value - series.figures[places[i - 1]]->value);
            // Must come before largest is updated. A new record stands alone, an equal step ends
            // that, and a smaller one changes nothing: steps of 5, 5, 8 give true, false, true.
            isAlone = step > largest || (isAlone && step < largest);
            if (step > largest)
                std::tie(best, largest) = std::pair(i, step);
        }
        // best stays -1 if no figure differs from the one before. Two equally large steps leave no
        // single one to name.
        if (places.size() < 4 || best < 0 || !isAlone)
            return;
        const Figure &from = *series.figures[places[best - 1]], &to = *series.figures[places[best]];
        tell(words("Largest step", "最大变动"),
             words("%1 moves most from %2 (%3) to %4 (%5)", "%1变动最大的是从%2（%3）到%4（%5）")
                 .arg(nameOf(series), shortened(m_grid.labels[places[best - 1]]), from.written,
                      shortened(m_grid.labels[places[best]]), to.written));
    }

    // Reads both ends unchecked, so it may be given only what rivals() returns.
    static double changeOf(const Series& series)
    {
        return std::abs(series.figures.last()->value - series.figures.first()->value);
    }

    // Only like is compared with like. Empty unless all series are.
    QVector<const Series*> rivals() const
    {
        QVector<const Series*> alike;
        // A rival has the unit of the first series, a name and a figure for every label. One
        // series that fails empties the whole result, as a leader among only some would be a false
        // claim.
        for (const Series& series : m_grid.series)
            if (series.unit == m_grid.series.first().unit && series.count() == m_grid.labels.size() &&
                !series.name.isEmpty())
                alike.append(&series);
        const bool areAll = alike.size() > 1 && alike.size() == m_grid.series.size() && !m_lacksSeries;
        return areAll && (m_grid.areOnOneScale || areOfOneKind(alike)) ? alike : QVector<const Series*>();
    }

    // Of the rivals at the last time.
    void tellLatest(const QVector<const Series*>& alike)
    {
        const auto value = [](const Series* series) { return series->figures.last()->value; };
        const auto [lowest, highest] =
            std::minmax_element(alike.begin(), alike.end(), [&](auto a, auto b) { return value(a) < value(b); });
        const auto namesWith = [&](double wanted) {
            QStringList names;
            for (const Series* series : alike)
                if (value(series) == wanted)
                    names.append(nameOf(*series));
            return joined(names);
        };
        // If all stand equal at the end, nobody is highest.
        if (value(*lowest) == value(*highest))
            return;
        tell(words("Highest and lowest", "最高与最低"),
             words("In %1, %2 is highest (%3) and %4 lowest (%5)", "%1最高的是%2（%3），最低的是%4（%5）")
                 .arg(shortened(m_grid.labels.last()), namesWith(value(*highest)), (*highest)->figures.last()->written,
                      namesWith(value(*lowest)), (*lowest)->figures.last()->written));
    }

    void tellLeader(const QVector<const Series*>& alike)
    {
        if (alike.isEmpty())
            return;
        QMap<int, int> wins;
        for (int place = 0; place < m_grid.labels.size(); ++place) {
            // ties counts the series that equal the current record, and a new record sets it back
            // to 0. For 5, 7, 7 the second takes the lead and the third ties with it, so nobody
            // wins this place.
            int best = 0, ties = 0;
            for (int i = 1; i < alike.size(); ++i) {
                const double value = alike[i]->figures[place]->value, record = alike[best]->figures[place]->value;
                ties = value > record ? 0 : ties + (value == record);
                best = value > record ? i : best;
            }
            // Adds 0 on a tie, which still creates the entry, so the map isn't empty when its
            // maximum is read.
            wins[best] += ties == 0;
        }
        const auto most = std::max_element(wins.begin(), wins.end());
        const int count = int(m_grid.labels.size());
        // More than half is needed: 2 of 3 will do, 2 of 4 won't. So at most one series can
        // qualify.
        if (*most * 2 <= count)
            return;
        if (*most == count)
            return tell(words("Lead", "领先"),
                        words("%1 is ahead throughout", "%1始终领先").arg(nameOf(*alike[most.key()])));
        tell(words("Lead", "领先"), words("%1 is ahead in %2 of %3", "%1在%3项中有%2项领先")
                                        .arg(nameOf(*alike[most.key()]))
                                        .arg(*most)
                                        .arg(count));
    }

    // Columns of different things are no rivals; times across or a common unit tell that these are.
    static bool areOfOneKind(const QVector<const Series*>& series)
    {
        // Looking at the first unit is enough, since rivals() has already checked that the others
        // share it.
        return std::all_of(series.begin(), series.end(), [](auto one) { return isTime(one->name); }) ||
               !series.first()->unit.isEmpty();
    }

    const Grid& m_grid;
    const bool m_isChinese;
    const bool m_lacksSeries;
    QString m_scope;
    QVector<Finding> m_findings;
};

// A table of words: how much there is of what.
QVector<Finding> countsIn(QVector<QStringList> rows, bool isChinese)
{
    const auto words = [&](const char* english, const char* chinese) {
        return QString::fromUtf8(isChinese ? chinese : english);
    };
    // Changes the rows, which is why they are taken by value. From here on row 0 is read as the
    // heading.
    dropTitles(rows);
    // A heading and at least two entries are needed.
    if (rows.size() < 3)
        return {};
    const int count = int(rows.size()) - 1;
    const QVector<QStringList> columns = turned(rows);
    QVector<Finding> findings{
        {words("Entries", "条目"), words("The table lists %1 entries", "表中共有%1条").arg(count)}};
    for (int i = 0; i < columns.size() && findings.size() < most; ++i) {
        QMap<QString, int> counts;
        for (const QString& cell : columns[i].mid(1))
            if (!cell.trimmed().isEmpty())
                ++counts[cell.simplified()];
        if (counts.isEmpty())
            continue;
        const auto commonest = std::max_element(counts.begin(), counts.end());
        // A cell text is told only if it repeats and no other is as frequent. With two "Sales" and
        // two "Design" the column is left out.
        if (*commonest > 1 && std::count(counts.begin(), counts.end(), *commonest) == 1)
            findings.append(
                {shortened(columns[i].first()),
                 words("“%1” stands there %2 times", "“%1”出现%2次").arg(shortened(commonest.key())).arg(*commonest)});
    }
    // Reached with the bare number of entries if no column had a clear favourite. The length of
    // texts needs a column beside the first.
    if (findings.size() > 1 || columns.size() < 2)
        return findings;

    // Then the entry about which most is said.
    const auto lettersOf = [&](int row) { return int(rows[row].mid(1).join(QString()).size()); };
    int longest = 1, second = 0;
    for (int row = 2; row <= count; ++row) {
        // The runner-up must be updated before the leader. For lengths 7, 16, 8 second goes 7,
        // then 8, and longest is row 2. The other way round, a new leader would be measured
        // against itself and look like a tie.
        second = std::max(second, std::min(lettersOf(row), lettersOf(longest)));
        longest = lettersOf(row) > lettersOf(longest) ? row : longest;
    }
    // A first column that only counts names nothing.
    static const QRegularExpression letter("\\p{L}");
    const QStringList& cells = rows[longest];
    // With "1", "Write letters", "Ben" the number is passed over and the task gives the name.
    const auto name = std::find_if(cells.begin(), cells.end(), [](auto& cell) { return cell.contains(letter); });
    if (lettersOf(longest) > second && name != cells.end())
        findings.append({words("Longest text", "最长的说明"),
                         words("Most is written about “%1”", "关于“%1”的说明最长").arg(shortened(*name))});
    return findings;
}

// An empty cell inside a row needs a space between its bars, as two bars together end the row.
// Even an empty text yields one row with one cell, so callers may rely on a first row.
QVector<QStringList> rowsOf(const QString& description)
{
    QVector<QStringList> rows;
    for (const QString& row : description.split("||")) {
        rows.append(QStringList());
        for (const QString& cell : row.split('|'))
            rows.last().append(cell.trimmed());
    }
    return rows;
}

// Clients leave out what doesn't fit; a next row may be longer than those that are there.
bool mayBeCut(const QString& description)
{
    int longest = 0;
    for (const QString& row : description.split("||"))
        longest = std::max(longest, int(row.size()));
    // Cautious on purpose of truth: a text counts as cut once the room left is smaller than a
    // likely next row. With rows of up to 63 letters that is above 560 letters; with one of 100 it
    // is above 450.
    return description.size() + std::max(plainRow, 3 * longest) > longestDescription;
}

} // namespace

bool isInChinese(const QString& text)
{
    static const QRegularExpression ideograph("\\p{Han}");
    // A single ideograph is enough.
    return ideograph.match(text).hasMatch();
}

QVector<Finding> findingsIn(const QString& description, const QString& title)
{
    // Clients write this above the names of a chart, whatever their language is.
    static const QString categories = QStringLiteral("类别|");
    const bool isChart = description.startsWith(categories);
    // Keeps the bar, so that the heading row begins with an empty cell. Without the Chinese word,
    // an English chart isn't taken for a Chinese one.
    const QString cells = isChart ? description.mid(categories.size() - 1) : description;
    QVector<QStringList> rows = rowsOf(cells);
    const auto isEmpty = [](const QStringList& row) { return row.join(QString()).isEmpty(); }; // still to be filled in
    // Starts after the first row, because the heading stays even when it is blank.
    rows.erase(std::remove_if(rows.begin() + 1, rows.end(), isEmpty), rows.end());
    const bool isChinese = isInChinese(cells);
    const Grid grid = surveyed(rows, title, isChart);
    // Measures the whole description, as the limit applies to it and not to the shortened cells.
    const bool isCut = mayBeCut(description);
    if (grid.series.isEmpty() && (isChart || isCut)) // who knows how many entries there are
        return {};
    const QVector<Finding> findings =
        grid.series.isEmpty() ? countsIn(rows, isChinese) : Teller(grid, isChinese, isCut).run();
    return findings.size() < 2 ? QVector<Finding>() : findings;
}
