#include "service/composing/tidying/letters/raiser.h"

#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double readable = 18;
constexpr double inOneLine = 19; // from there on a sentence that has one keeps it

constexpr double worthNewLines = 1.1; // larger letters
constexpr double besideLine = 2;      // sizes of letters; a label there names it

} // namespace

// One line stays one, at its height: lines may lead to it.
bool Raiser::fitsInPlace(Text& text, double by)
{
    constexpr double nearly = 0.1; // of the letters' size
    return fits(text, by, !text.isBound && !text.mayBreak && isOneLine(text)) &&
           (text.isBound || (text.place.top() < text.letters.top() + nearly * text.size &&
                             text.place.bottom() > text.letters.bottom() - nearly * text.size));
}

double Raiser::cautionOf(const Text& text) const
{
    const TidyingOrder& order = m_drawing.order;
    return std::max({order.caution, order.cautions.value(m_drawing.at(text.shape).id, 1), text.wider});
}

// What is free around the letters, or in their frame.
QRectF Raiser::reachOf(const Text& text, const RoomForLetters& room) const
{
    if (text.isBound)
        return room.inFrame(text.shape, text.letters, text.size);
    if (text.isNote) {
        const QRectF& frame = m_drawing.boxes[text.shape];
        return m_drawing.withoutInsets(text.shape, room.around({text.shape}, frame));
    }
    const QRectF reach = levelWithPictures(room.around({text.shape}, text.letters), text);
    const TidyingOrder& order = m_drawing.order;
    return order.drawing.isCover() ? order.marks.withinLines(text.letters, reach, text.size) : reach;
}

// Nearer to others, or to the sides of their box.
QRectF Raiser::nearerReachOf(const Text& text, const RoomForLetters& room) const
{
    QRectF reach = reachOf(text, room);
    if (text.isNote)
        return reach;
    const QRectF form = m_drawing.withinForm(text.shape), inner = m_drawing.withoutInsets(text.shape, form);
    const double inset = leastInset * m_drawing.scale;
    // Unless something else stands at that side.
    if (m_drawing.at(text.shape).isPainted && text.align != "r" && reach.right() >= inner.right())
        reach.setRight(std::max(reach.right(), form.right() - inset));
    if (m_drawing.at(text.shape).isPainted && text.align != "l" && reach.left() <= inner.left())
        reach.setLeft(std::min(reach.left(), form.left() + inset));
    return reach;
}

// What stands beside a picture or chart, within its height, doesn't stick out above or below it, nor does a caption at
// its sides.
QRectF Raiser::levelWithPictures(QRectF reach, const Text& text) const
{
    constexpr double least = 0.2;    // of the page's height; others are icons
    constexpr double shortest = 0.5; // of a picture's width; single words may stand at its corner
    const QRectF &letters = text.letters, named = pictureAbove(m_drawing, text.shape);
    if (named.height() >= least * m_drawing.page.height() && letters.width() > shortest * named.width()) {
        reach.setLeft(std::max(reach.left(), std::min(named.left(), letters.left())));
        reach.setRight(std::min(reach.right(), std::max(named.right(), letters.right())));
    }
    const double nearly = 3 * m_drawing.scale;
    for (const int other : qAsConst(m_drawing.body)) {
        const QRectF picture = m_drawing.shownBox(other);
        const bool isBeside = picture.right() <= letters.left() || picture.left() >= letters.right();
        const Kind kind = m_drawing.at(other).kind;
        if ((kind != Kind::Picture && kind != Kind::Chart) || picture.height() < least * m_drawing.page.height() ||
            !isBeside || letters.top() < picture.top() - nearly || letters.bottom() > picture.bottom() + nearly)
            continue;
        reach.setTop(std::max(reach.top(), std::min(picture.top(), letters.top())));
        reach.setBottom(std::min(reach.bottom(), std::max(picture.bottom(), letters.bottom())));
    }
    return reach;
}

const Measure::Text& Raiser::measured(const Text& text, const SlideLine& line)
{
    return m_measure.of(text.isShifted ? line.text.trimmed() : line.text, {line.face, {}, line.bold});
}

// Behind where the first one begins; signs before them grow along.
double Raiser::marginOf(const Text& text, const SlideLine& line, double by) const
{
    return (line.margin * grownBy(text.shape) - text.hang) * by;
}

int Raiser::rowsOf(const Text& text, double width, double by, double caution)
{
    int rows = 0;
    for (const SlideLine& line : m_drawing.at(text.shape).lines) {
        const double size = std::max(1.0, line.size * grownBy(text.shape)) * by * caution;
        rows += text.wraps ? measured(text, line).linesIn((width - marginOf(text, line, by)) / size) : 1;
    }
    return rows;
}

// The last line is a lone character or short word, which wasn't so before. Where lines can end behind each
// character, neither does a short one go on in the next.
bool Raiser::breaksBadly(const Text& text, double former, double width, double by)
{
    constexpr double lone = 2.2, loneWord = 1.2; // sizes of letters
    constexpr double ofSentence = 3.2;           // labels may end with a word
    constexpr double shortLine = 16, goesOn = 5;
    constexpr int fewLines = 3;
    constexpr ushort eastAsian = 0x2E80;
    const SlideShape& shape = m_drawing.at(text.shape);
    return text.wraps && std::any_of(shape.lines.begin(), shape.lines.end(), [&](const SlideLine& line) {
               const bool endsAnywhere = std::any_of(line.text.begin(), line.text.end(),
                                                     [](QChar one) { return one.unicode() >= eastAsian; });
               const double size = std::max(1.0, line.size * grownBy(text.shape));
               const Measure::Text& measured = this->measured(text, line);
               const double before = (former - marginOf(text, line, 1)) / size,
                            now = (width - marginOf(text, line, by)) / (size * by);
               const bool isSentence = !endsAnywhere && measured.width() > shortLine;
               const auto endsAlone = [&](double wide) {
                   const int lines = measured.linesIn(wide);
                   const double least = !endsAnywhere && lines > fewLines ? loneWord : isSentence ? ofSentence : lone;
                   return lines > 1 && measured.lastLineIn(wide) < least;
               };
               const double shown = now + spareFor(text, by, true) / (size * by); // of its frame
               const bool isTorn = endsAnywhere && measured.linesIn(before) == 1 &&
                                   (measured.width() < shortLine || measured.lastLineIn(now) < goesOn);
               return (measured.linesIn(now) > 1 && (isTorn || (endsAlone(now) && !endsAlone(before)))) ||
                      addsPoorLine(m_drawing, text, line, measured, {shown, by >= clearlyRaised});
           });
}

// On a last line, where the user's slide has none.
bool Raiser::leavesWordsAlone(const Text& text, double former, double width, double by)
{
    const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
    return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
        const double size = std::max(1.0, line.size * grownBy(text.shape));
        const double now = (width - marginOf(text, line, by)) / (size * by);
        const Measure::Text& measured = this->measured(text, line);
        return !endsWithLoneWord(measured, (former - marginOf(text, line, 1)) / size) &&
               (endsWithLoneWord(measured, now) ||
                endsWithLoneWord(measured, now + spareFor(text, by) / (size * by))); // of its frame
    });
}

// Of a list in a narrow column: its short points no longer look like such.
bool Raiser::breaksWholeLine(const Text& text, double former, double width, double by)
{
    const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
    return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
        const double size = std::max(1.0, line.size * grownBy(text.shape));
        const Measure::Text& measured = this->measured(text, line);
        return measured.linesIn(1.01 * (former - marginOf(text, line, 1)) / size) == 1 &&
               measured.linesIn((width - marginOf(text, line, by)) / (size * by)) > 1;
    });
}

// Before what it counts.
bool Raiser::leavesNumberAlone(const Text& text, double width, double by)
{
    const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
    return std::any_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
        const double size = std::max(1.0, line.size * grownBy(text.shape)) * by;
        const QStringList rows = m_measure.rowsIn((width - marginOf(text, line, by)) / size, line.text.trimmed(),
                                                  {line.face, {}, line.bold});
        return rows.size() > 1 && isNumeral(rows.first().trimmed());
    });
}

bool Raiser::breaksHeading(const Text& text, double width, double by)
{
    const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
    return std::any_of(lines.begin(), lines.end() - 1, [&](const SlideLine& line) {
        const double size = std::max(1.0, line.size * grownBy(text.shape)) * by * cautionOf(text);
        return measured(text, line).linesIn((width - marginOf(text, line, by)) / size) > 1;
    });
}

// Of a title in which each sentence has its line: one no longer does.
bool Raiser::breaksSentences(const Text& text, double width, double by)
{
    const SlideShape& shape = m_drawing.at(text.shape);
    const QVector<PaintedLine> rows = m_drawing.order.users.lines.value(idOf(shape.node));
    const SlideLine& line = shape.lines.first();
    const double size = std::max(1.0, line.size * grownBy(text.shape)) * by;
    QString above;
    for (int row = 1; row < rows.size() && shape.lines.size() == 1; ++row) {
        above += rows[row - 1].text;
        const auto rowsWith = [&](const QString& more, double wide) {
            return m_measure.of((above + more).trimmed(), {line.face, {}, line.bold}).linesIn(wide / size);
        };
        if (endsSentence(above.trimmed()) &&
            (rowsWith({}, width / cautionOf(text)) > row ||
             rowsWith(rows[row].text.section(' ', 0, 0), width + spareFor(text, by)) <= row))
            return true;
    }
    return false;
}

double Raiser::spareFor(const Text& text, double by, bool isBroken) const
{
    const SlideShape& shape = m_drawing.at(text.shape);
    const bool isHeading = !isBroken && !shape.hasMarks() && !m_drawing.order.drawing.isCover() &&
                           text.letters.height() < 2 * text.size * shape.lines.size();
    const double forBold = isHeading && !shape.lines.first().bold ? 0.08 * text.letters.width() : 0;
    return text.isBound ? 0 : std::max(0.35 * text.size, forBold) * by;
}

// Words in the middle of a box don't reach its sides, unless they did.
bool Raiser::leavesAirAside(const Text& text, double width, double by) const
{
    constexpr double ofLines = 0.6;                     // that break anew anyway
    const double least = text.isBroken ? ofLines : 0.8; // letters' sizes, on both sides together
    const double frame = m_drawing.boxes[text.shape].width();
    return !m_drawing.at(text.shape).isPainted || text.isNote || text.align != "ctr" ||
           frame - width >= std::min(least * text.size * by, frame - text.letters.width());
}

// A frame that can be seen has some, or what it had.
bool Raiser::leavesAir(const Text& text, double height, double by, bool hasNewLine) const
{
    constexpr double aroundNewLine = 1.6, few = 4.5;
    const double lines = height / (text.size * by);
    const double least = hasNewLine && lines < few ? aroundNewLine : lines > 1.9 ? 1 : 0.5; // lines
    const double frame = m_drawing.boxes[text.shape].height();
    return !m_drawing.at(text.shape).isPainted || text.isNote ||
           frame - height >= std::min(least * text.size * by, frame - text.letters.height());
}

// What keeps letters away from where their frame holds them grows along.
double Raiser::blankLinesOf(const Text& text, const QString& anchor) const
{
    constexpr double least = 0.3; // of the letters' size
    const QRectF &letters = text.letters, &frame = text.reach;
    const double away = anchor == "ctr" ? 2 * std::abs(letters.center().y() - frame.center().y())
                        : anchor == "b" ? frame.bottom() - letters.bottom()
                                        : letters.top() - frame.top();
    return text.isBound && away > least * text.size ? away : 0;
}

// Short lines in the middle of a box, without marks: one that goes on below would look like another of them.
bool Raiser::isEnumeration(const Text& text) const
{
    const QVector<SlideLine>& lines = m_drawing.at(text.shape).lines;
    return text.align == "ctr" && !text.isBroken && lines.size() > 1 && !m_drawing.at(text.shape).hasMarks() &&
           text.letters.height() < 1.7 * text.size * lines.size();
}

bool Raiser::fits(Text& text, double by, bool keepsLines)
{
    const SlideShape& shape = m_drawing.at(text.shape);
    if (!text.isLevel || m_drawing.order.mayNotGrow(idOf(shape.node)) ||
        by * grownBy(text.shape) > m_drawing.largestGrowthOf({text.shape}))
        return false;
    Lines lines = linesOf(text);
    text.isBroken = lines.rows != shape.lines.size();
    const double added = roomBeside(text) - spareFor(text, by) - text.hang * (by - 1);
    lines.most = text.letters.width() + (text.isBroken ? added : std::max(0.0, added)); // broken ones fill their frame
    const QString anchor = Inheritance(m_drawing.slide, shape.node).ofFrame("anchor").as_string("t");
    int found = 0; // rows; as many without a lone last word are better
    for (const double width : widthsFor(text, by, lines)) {
        const std::optional<int> rows = rowsIn(width, text, by, lines, keepsLines);
        if (!rows)
            continue;
        const double height = text.letters.height() * by * *rows / std::max(1, lines.rows);
        if (height + blankLinesOf(text, anchor) * by > text.reach.height() ||
            !leavesAir(text, height, by, *rows > lines.rows))
            continue;
        const QRectF place = offLines(text, placeFor(text, {width, height}, anchor));
        if (place.isNull() || (!text.isBound && m_room.isCut(place, text.letters | m_room.onPaper(text.shape))))
            continue;
        const bool endsAlone = leavesWordsAlone(text, lines.former * 1.01, width * 1.01, by);
        if (found > 0 && (shape.hasMarks() ? *rows >= found : endsAlone || *rows > found))
            continue;
        text.place = place;
        found = *rows;
        if (!endsAlone && !shape.hasMarks()) // points of a list may end with a word, and have as few lines as they can
            break;
    }
    text.isBroken |= found > lines.rows;
    return found > 0;
}

// A label that is in line with nothing grows away from the lines beside it. Null where a text would come over one.
QRectF Raiser::offLines(const Text& text, const QRectF& place) const
{
    if (text.isBound || !hidesLines(text, place))
        return place;
    const QRectF& letters = text.letters;
    const QSizeF added = place.size() - letters.size();
    for (const double aside : {0.0, 0.5, 1.0})
        for (const double above : {0.5, 0.0, 1.0}) {
            const QRectF moved(letters.topLeft() - QPointF(aside * added.width(), above * added.height()),
                               place.size());
            if ((text.mayShift || text.mayGiveWay) && !text.isNote && holds(text.reach, moved) &&
                !hidesLines(text, moved))
                return moved;
        }
    return {};
}

// The letters there, or the box of a note around them, lie on a line or come nearer to it than they were.
bool Raiser::hidesLines(const Text& text, const QRectF& letters) const
{
    constexpr int steps = 100;
    constexpr double near = 4, nearly = 0.5; // points, to letters
    const QRectF inner = m_drawing.withoutInsets(text.shape, letters);
    const QRectF frame = text.isNote ? m_drawing.boxes[text.shape] : text.letters;
    const QRectF now = text.isNote
                           ? letters.adjusted(letters.left() - inner.left(), letters.top() - inner.top(),
                                              letters.right() - inner.right(), letters.bottom() - inner.bottom())
                           : letters;
    return std::any_of(m_drawing.content.shapes.begin(), m_drawing.content.shapes.end(), [&](const SlideShape& one) {
        const int line = int(&one - m_drawing.content.shapes.begin());
        if (!m_drawing.isLine(line) || one.isHidden)
            return false;
        const auto [from, to] = m_drawing.endsOf(line);
        const QLineF way(from, to);
        const auto gapTo = [&](const QRectF& box) {
            double gap = std::numeric_limits<double>::infinity();
            for (int step = 0; step <= steps; ++step)
                gap = std::min(gap, gapBetween(box, {way.pointAt(double(step) / steps), QSizeF(0, 0)}));
            return gap;
        };
        const double air = text.isNote ? nearly : near * m_drawing.scale;
        const double gap = gapTo(now);
        return gap < air && gap < gapTo(frame) - nearly;
    });
}

Raiser::Lines Raiser::linesOf(Text& text)
{
    const QVector<SlideLine>& all = m_drawing.at(text.shape).lines;
    const double inset = 7.2;
    Lines lines;
    lines.former = std::max(text.letters.width(),
                            text.wraps ? m_drawing.withinForm(text.shape).width() - 2 * inset - text.hang : 0);
    lines.isOneRow = all.size() == 1 && text.letters.height() < 1.7 * text.size; // some fill their frame exactly
    lines.rows = lines.isOneRow ? 1 : rowsOf(text, lines.former * 1.01, 1, 1);
    // What is painted tells how wide the words are in their face, in the frame that the user has given them.
    constexpr double mostWider = 1.1, step = 0.02;
    const int painted = lines.isOneRow ? 0 : linesOfUsers(m_drawing, text.shape);
    const double frame =
        lines.former + m_drawing.at(text.shape).box.width() * m_drawing.growth - m_drawing.boxes[text.shape].width();
    for (double wider = 1; painted > 0 && wider < mostWider; wider += step)
        if (rowsOf(text, frame * 1.01, 1, wider) == painted) {
            text.wider = wider;
            lines.rows = painted;
            break;
        }
    for (const SlideLine& line : all) {
        const Measure::Text& measured = this->measured(text, line);
        const double size = line.size * grownBy(text.shape);
        lines.widestWord = std::max(lines.widestWord, measured.widestWord() * size);
        lines.widest = std::max(lines.widest, marginOf(text, line, 1) + measured.width() * size);
    }
    return lines;
}

// At both sides of where the letters are held.
double Raiser::roomBeside(const Text& text) const
{
    const double left = text.letters.left() - text.reach.left(), right = text.reach.right() - text.letters.right();
    const double moved = text.middle - text.letters.center().x();
    return text.mayShift        ? left + right
           : text.held == "ctr" ? 2 * std::min(left + moved, right - moved)
           : text.held == "r"   ? left
                                : right;
}

// The first one that fits is taken.
QVector<double> Raiser::widthsFor(const Text& text, double by, const Lines& lines) const
{
    const double needed = text.letters.width() * by * cautionOf(text), most = lines.most;
    QVector<double> widths;
    if (text.isBroken) {
        for (const double wider : {1.0, 1.07, 1.14, 1.21, 1.33, 1.45})
            widths += std::min(lines.former * wider, most);
        if (!text.isBound)
            for (const double narrower : {0.94, 0.88, 0.82, 0.76}) // a last word takes another one along
                widths += narrower * std::min(lines.former, most);
        return widths;
    }
    widths = {needed + 1, std::max(needed, lines.widest * by * cautionOf(text)) + 1}; // with blanks
    const bool isSmall = by * text.size <= readable * m_drawing.scale;
    const bool mayBreak =
        m_drawing.at(text.shape).lines.size() > 1 ? most > comfortable * text.size : lines.isOneRow && isSmall;
    const bool isSentence = lines.isOneRow && !text.isInRow && text.letters.width() > comfortable * text.size &&
                            text.size < inOneLine * m_drawing.scale && !isBelowPicture(m_drawing, text.shape);
    // Sentences, and small words on a card, may take another line. Two are best of about the same length.
    if (isSentence || text.mayBreak || (mayBreak && m_drawing.liesOnPanel(text.shape))) {
        if (!text.isBound && (isSentence || text.mayBreak || text.letters.width() > narrow * text.size))
            for (const double share : {0.62, 0.69, 0.76, 0.83})
                widths += std::min(share * needed, most);
        widths += most;
    }
    return widths;
}

// Nothing where they would break badly.
std::optional<int> Raiser::rowsIn(double width, const Text& text, double by, const Lines& lines, bool keepsLines)
{
    if (width > lines.most + 0.5 || lines.widestWord * by > width)
        return {};
    const int now = rowsOf(text, width * 1.01, by, cautionOf(text)), rows = lines.rows;
    const double aside = besideLine * text.size;
    const bool isBesideLine =
        now > rows && !text.isBound && hidesLines(text, text.letters.adjusted(-aside, 0, aside, 0));
    const bool isTower = now > std::max(isBesideLine ? rows : rows + 1, int(1.3 * rows)) &&
                         width < narrow * text.size * by &&
                         !m_drawing.liesOnPanel(text.shape); // which has that form already
    const bool keepsRows = keepsLines || (isEnumeration(text) && !text.mayBreak) || m_drawing.order.drawing.isCover();
    if (keepsRows ? now > rows : isTower || (text.mayBreak && breaksHeading(text, width * 1.01, by)))
        return {};
    if (now > rows && leavesNumberAlone(text, width * 1.01, by))
        return {};
    if (m_drawing.order.drawing.isCover() && breaksSentences(text, width * 1.01, by))
        return {};
    if (now > rows && m_drawing.at(text.shape).hasMarks() && width < narrow * text.size * by &&
        breaksWholeLine(text, lines.former, width, by))
        return {};
    if (now > rows && by < (lines.isOneRow && !text.mayBreak ? clearlyRaised : worthNewLines))
        return {};
    if (!text.isBroken && now == rows && rowsOf(text, (width + spareFor(text, by)) * 1.01, by, 1) > rows)
        return {}; // there are more spaces than can be seen
    if ((text.isBroken || now > rows) && breaksBadly(text, lines.former * 1.01, width * 1.01, by))
        return {};
    if (width < 0.99 * std::min(lines.former, lines.most) && text.isBroken &&
        leavesWordsAlone(text, lines.former, width, by))
        return {};
    const double needed = text.letters.width() * by * cautionOf(text);
    if (now <= rows && !leavesAirAside(text, text.isBroken ? std::min(width, needed) : needed, by))
        return {};
    return now;
}

// Held where the letters are, and within their reach.
QRectF Raiser::placeFor(const Text& text, const QSizeF& size, const QString& anchor)
{
    const QRectF &letters = text.letters, &reach = text.reach;
    QRectF place({}, size);
    place.moveTop(letters.top());
    if (anchor == "ctr")
        place.moveTop(letters.center().y() - size.height() / 2);
    else if (anchor == "b")
        place.moveBottom(letters.bottom());
    place.moveTop(std::clamp(place.top(), reach.top(), std::max(reach.top(), reach.bottom() - size.height())));
    place.moveLeft(letters.left());
    if (text.held == "ctr")
        place.moveLeft(text.middle - size.width() / 2);
    else if (text.held == "r")
        place.moveRight(letters.right());
    if (text.mayShift)
        place.moveLeft(std::clamp(place.left(), reach.left(), std::max(reach.left(), reach.right() - size.width())));
    return place;
}
