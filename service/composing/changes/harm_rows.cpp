/*
 * Judges from the painted lines of a slide, before and after a change, whether its texts have come
 * off worse: torn names, wrapped or squeezed lines, another order, or captions, signs and figures
 * that lost their place or size. rowsOf first joins the wrapped lines of a paragraph into one Row,
 * so that the same words can be found again wherever they now wrap. Some checks compare these rows
 * by their text; the others go through movedRows, which pairs the old and the new box of a text.
 * The checks keep no state between calls and can run in any order.
 */
#include "service/composing/changes/harm.h"

#include "service/reading/slidecontent.h"
#include "service/reading/texts/listings.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

#include <limits>

using Kind = SlideShape::Kind;

namespace
{

// What stands between two marks or breaks.
struct Row {
    QString text;
    double height = 0; // of one line
    // The union of the boxes of its lines, so a row that wraps grows higher.
    QRectF box;
    int lines = 0;
    QString last; // line
    // Names that the end of a line cuts in two, joined again as they read unbroken.
    QStringList tornNames;
};

// A path, a link or a command, which nobody can read in two parts. Words with hyphens may end a line, and so may the
// first of two with a stroke between them.
bool isName(const QString& word)
{
    // A hyphen counts just beside a digit or another hyphen: 4.1-beans is a name, well-known is
    // not.
    static const QRegularExpression signs("[/\\\\_@=]|\\w[.]\\w|\\d-\\w|\\w-\\d|--");
    // Takes back what the stroke alone would catch: Design/construction is two words, while mg/mL
    // has too few letters on each side and stays a name.
    static const QRegularExpression twoWords("^\\W*[A-Za-z]{3,}/[A-Za-z]{3,}\\W*$");
    return word.contains(signs) && !word.contains(twoWords);
}

QVector<Row> rowsOf(const PaintedLines& texts)
{
    // The first piece must reach the very end of its line. A line that ends in a space gives an
    // empty capture, and its break then lies between words.
    static const QRegularExpression lastWord("[!-~]+$"), firstWord("^[!-~]+"); // others end anywhere
    QVector<Row> rows;
    for (const QVector<PaintedLine>& lines : texts) {
        Row row;
        for (int i = 0; i < lines.size(); ++i) {
            // False for the first line of a row, so a break between two paragraphs tears nothing.
            if (row.lines++ > 0) {
                const QString before = lastWord.match(lines[i - 1].text).captured();
                const QString after = firstWord.match(lines[i].text).captured();
                // "seeds/4.1-" above "beans-2.1" gives seeds/4.1-beans-2.1, which is a name and is
                // noted as torn.
                if (!before.isEmpty() && !after.isEmpty() && isName(before + after))
                    row.tornNames += before + after;
            }
            row.text += lines[i].text;
            row.height = std::max(row.height, lines[i].box.height());
            row.box |= lines[i].box;
            if (i + 1 < lines.size() && !endsParagraph(lines[i]))
                continue;
            // Drops the paragraph mark and doubled spaces. Rows are compared by this text, so it
            // must not depend on where the lines end.
            row.text = row.text.simplified();
            row.last = lines[i].text.trimmed();
            rows += row;
            row = {};
        }
    }
    return rows;
}

} // namespace

// True if a line of code or of typed columns that stood on one line now takes several. Both sides
// of the comparison are simplified, but isTypedInColumns gets the raw text, as its runs of spaces
// would be gone afterwards.
bool breaksRows(const SlideContent& content, const PaintedLines& before, const PaintedLines& after)
{
    QSet<QString> typed;
    for (const SlideShape& shape : content.shapes)
        for (const SlideLine& line : shape.lines)
            if (isMonospaced(line.face) || isTypedInColumns(line.text))
                typed += line.text.simplified();
    if (typed.isEmpty())
        return false;
    // The same words may stand more than once. The highest count is kept, so words that already
    // wrapped somewhere are not taken as newly broken.
    QHash<QString, int> former;
    for (const Row& row : rowsOf(before))
        former.insert(row.text, std::max(row.lines, former.value(row.text)));
    const QVector<Row> rows = rowsOf(after);
    return std::any_of(rows.begin(), rows.end(), [&](const Row& row) {
        // value() gives 0 for words that were not there before, so new text does not count.
        return row.lines > 1 && former.value(row.text) == 1 && typed.contains(row.text);
    });
}

namespace
{

struct MovedRow {
    QRectF was, now;
};

// Those whose words stand on both slides, and only once.
QVector<MovedRow> movedRows(const PaintedLines& before, const PaintedLines& after)
{
    constexpr int fewest = 3; // letters that tell which text it is
    const QVector<Row> rows = rowsOf(after);
    // Either text may contain the other, and the closest in length wins: for "Beans", a row "•
    // Beans" has a share of 5/7 and beats "Beans and peas" with 5/14.
    const auto placeOf = [&](const QString& text) { // where its words are now; typed marks may have gone
        const Row* found = nullptr;
        double most = 0;
        for (const Row& row : rows) {
            const auto [less, more] = std::minmax(row.text.size(), text.size());
            if (const double share = double(less) / std::max(1, more);
                less >= fewest && share > most && (row.text.contains(text) || text.contains(row.text))) {
                found = &row;
                most = share;
            }
        }
        return found ? found->box : QRectF();
    };
    // Of two equal texts on the former slide nobody can tell which went where, so both are left
    // out.
    QHash<QString, int> times;
    QVector<MovedRow> places;
    const QVector<Row> former = rowsOf(before);
    for (const Row& row : former)
        ++times[row.text];
    for (const Row& row : former)
        if (const QRectF now = times[row.text] == 1 ? placeOf(row.text) : QRectF(); !now.isEmpty())
            places += {row.box, now};
    return places;
}

} // namespace

bool turnsOrder(const PaintedLines& before, const PaintedLines& after)
{
    constexpr double near = 0.3; // of a line's height
    // Boxes may overlap by less than 0.3 of the lower one's height, which is 6 points for lines of
    // 20, but they must share some width. Columns side by side are thus in no order.
    const auto isAbove = [](const QRectF& one, const QRectF& other) {
        return one.bottom() < other.top() + near * std::min(one.height(), other.height()) &&
               one.left() < other.right() && other.left() < one.right();
    };
    const QVector<MovedRow> rows = movedRows(before, after);
    return std::any_of(rows.begin(), rows.end(), [&](const MovedRow& one) {
        return std::any_of(rows.begin(), rows.end(), [&](const MovedRow& other) {
            return isAbove(one.was, other.was) && isAbove(other.now, one.now);
        });
    });
}

bool partsComparison(const PaintedLines& before, const PaintedLines& after)
{
    constexpr int fewest = 3;    // lines of each column
    constexpr double most = 0.2; // of all lines, which stand by themselves
    constexpr double near = 0.3; // of a line's height
    const auto areLevel = [](const QRectF& one, const QRectF& other) {
        return std::abs(one.top() - other.top()) < near * std::min(one.height(), other.height()) &&
               (one.right() < other.left() || other.right() < one.left());
    };
    // Each pair is counted once. Rows whose words are gone have dropped out already and count
    // neither as pairs nor as rows.
    const QVector<MovedRow> rows = movedRows(before, after);
    int pairs = 0, kept = 0;
    for (int i = 0; i < rows.size(); ++i)
        for (int other = 0; other < i; ++other)
            if (areLevel(rows[i].was, rows[other].was)) {
                ++pairs;
                kept += areLevel(rows[i].now, rows[other].now);
            }
    // Two columns of three rows give 3 pairs among 6 rows, which fits. Three such columns give 9
    // pairs among 9 rows, too many for two columns.
    const bool areTwoColumns = 2 * pairs <= rows.size() && 2 * pairs >= (1 - most) * rows.size();
    return pairs >= fewest && areTwoColumns && 2 * kept < pairs;
}

bool leavesCaption(const LaidOutSlide& before, const LaidOutSlide& after)
{
    constexpr double near = 2.5; // lines
    constexpr double widest = 1.2;
    // For words 20 points high the gap may run from -10 to 50 points. The width limit keeps out
    // text that runs well past the picture.
    const auto isBelow = [](const QRectF& words, const QRectF& picture) {
        const double gap = words.top() - picture.bottom();
        return gap > -0.5 * words.height() && gap < near * words.height() && words.width() < widest * picture.width() &&
               words.center().x() > picture.left() && words.center().x() < picture.right();
    };
    const auto isBeside = [](const QRectF& words, const QRectF& picture) {
        return words.center().x() < picture.left() || words.center().x() > picture.right();
    };
    const auto mayHaveCaption = [](const SlideShape& shape) {
        return shape.kind == Kind::Picture || shape.kind == Kind::Table;
    };
    // A picture that is gone from the new slide, or is there as another kind, cannot be left by
    // its caption.
    QHash<int, QRectF> pictures;
    for (const SlideShape& shape : after.content.shapes)
        if (mayHaveCaption(shape))
            pictures.insert(shape.id, shape.box);
    const auto shown = [&](const SlideShape& shape) { // rows of tables may be higher than their frame says
        return shape.bounds() | before.painted.bounds.value(shape.id);
    };
    for (const MovedRow& row : movedRows(before.painted.lines, after.painted.lines))
        for (const SlideShape& shape : before.content.shapes)
            if (mayHaveCaption(shape) && pictures.contains(shape.id) && isBelow(row.was, shown(shape)) &&
                isBeside(row.now, pictures[shape.id]))
                return true;
    return false;
}

bool leavesSign(const LaidOutSlide& before, const LaidOutSlide& after)
{
    constexpr double largest = 1.5, largestWithSign = 2.5, near = 1.5; // of a line
    // The sign may reach into the words by less than 1.5 points, whatever their size; to the left
    // the limit grows with their height.
    const auto standsBefore = [](const QRectF& sign, const QRectF& words) {
        const double gap = words.left() - sign.right();
        return gap > -near && gap < near * words.height() && sign.center().y() > words.top() &&
               sign.center().y() < words.bottom();
    };
    const auto isSign = [](const SlideShape& shape) { return shape.isPainted && hasOnlySigns(shape.text()); };
    QHash<int, QRectF> signs;
    for (const SlideShape& shape : after.content.shapes)
        if (isSign(shape))
            signs.insert(shape.id, shape.box);
    // A sign that is still there is lost if it no longer stands before the words. One that is gone
    // counts just if it had text, as a mere dot can be replaced.
    const auto isLost = [&](const SlideShape& sign, const QRectF& words) { // new marks may take the place of dots
        return signs.contains(sign.id) ? !standsBefore(signs[sign.id], words) : sign.hasText();
    };
    const QVector<MovedRow> rows = movedRows(before.painted.lines, after.painted.lines);
    return std::any_of(rows.begin(), rows.end(), [&](const MovedRow& row) {
        return std::any_of(before.content.shapes.begin(), before.content.shapes.end(), [&](const SlideShape& sign) {
            return isSign(sign) &&
                   sign.box.height() < (sign.hasText() ? largestWithSign : largest) * row.was.height() &&
                   standsBefore(sign.box, row.was) && isLost(sign, row.now);
        });
    });
}

bool shrinksFigures(const PaintedLines& before, const PaintedLines& after)
{
    constexpr double large = 1.4, least = 0.8; // of other lines, of what they were
    constexpr int fewest = 2, longest = 12;    // figures, letters
    const QVector<Row> rows = rowsOf(after), former = rowsOf(before);
    // The lowest row of the former slide is the measure of what is large. With no rows the loops
    // below do nothing and the answer is false.
    double lowest = std::numeric_limits<double>::max();
    for (const Row& row : former)
        lowest = std::min(lowest, row.height);
    int figures = 0, smaller = 0;
    for (const Row& row : former) {
        // Looks for the very same text, so "38 %" is not found in "below 38 %".
        const auto now = std::find_if(rows.begin(), rows.end(), [&](const Row& one) { return one.text == row.text; });
        if (row.height < large * lowest || row.text.size() > longest || now == rows.end() ||
            std::none_of(row.text.begin(), row.text.end(), [](QChar one) { return one.isDigit(); }))
            continue;
        ++figures;
        smaller += now->height < least * row.height;
    }
    return figures >= fewest && 2 * smaller > figures;
}

bool breaksLines(const PaintedLines& before, const PaintedLines& after)
{
    constexpr double larger = 1.05; // letters
    const QVector<Row> former = rowsOf(before);
    const auto wasTorn = [&](const QString& name) {
        return std::any_of(former.begin(), former.end(), [&](const Row& row) { return row.tornNames.contains(name); });
    };
    QVector<PaintedLine> lines;
    for (const QVector<PaintedLine>& text : before)
        lines += text;
    // Units are checked first, against the lines of all former texts together, as words may have
    // moved to another shape.
    if (std::any_of(after.begin(), after.end(), [&](const auto& text) { return breaksUnits(lines, text); }))
        return true;
    const auto isAmount = [](const QString& words) {
        return !words.contains(' ') && std::any_of(words.begin(), words.end(), [](QChar one) { return one.isDigit(); });
    };
    constexpr int several = 2; // then a list of amounts is no longer one
    int whole = 0, broken = 0, amounts = 0;
    double gain = 0;
    for (const Row& row : rowsOf(after)) {
        // One name that was whole before is enough, however few other lines break.
        if (!std::all_of(row.tornNames.begin(), row.tornNames.end(), wasTorn))
            return true;
        // Without the test for empty text a blank row would match any former line, since every
        // string contains the empty one.
        const auto was = std::find_if(former.begin(), former.end(), [&](const Row& one) {
            return one.lines == 1 && !row.text.isEmpty() && one.text.contains(row.text);
        });
        if (was == former.end())
            continue;
        ++whole;
        if (row.lines > 1) {
            ++broken;
            amounts += isAmount(row.last);
            gain += row.height / std::max(1.0, was->height);
        }
    }
    // Either amounts that slipped to a line of their own are over half of the rows, or over half
    // of the rows wrap while their letters grew by less than 5 % on average.
    return (amounts >= several && 2 * amounts > whole) || (2 * broken > whole && gain < larger * broken);
}

bool squeezesLines(const PaintedLines& before, const PaintedLines& after)
{
    constexpr double most = 1.5; // times as many lines, for letters of one size
    const QVector<Row> former = rowsOf(before);
    double lines = 0, needed = 0;
    for (const Row& row : rowsOf(after)) {
        const auto was = std::find_if(former.begin(), former.end(), [&](const Row& one) {
            return !row.text.isEmpty() && one.text.contains(row.text);
        });
        if (was == former.end())
            continue;
        lines += row.lines;
        // Larger letters excuse more lines: 2 lines whose height grows from 20 to 30 may need 3.
        // Smaller letters do not lower the need, as the factor is at least 1.
        needed += was->lines * std::max(1.0, row.height / std::max(1.0, was->height));
    }
    return lines > most * needed;
}
