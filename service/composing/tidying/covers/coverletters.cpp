/*
 * Enlarges a page's title together with the lines, rules and other parts around it, and writes the
 * new boxes back to the drawing. Each attempt gathers the parts, notes the ground behind them,
 * then lays them out at many sizes and places until every one of them is free. All trials work on
 * m_parts: lay() fills in each part's factor and place from its unchanged former rectangle, the
 * searches keep the best state, and write() carries it to m_drawing and m_heights. So lay() must
 * have left its final result in m_parts before anything is written.
 */
#include "service/composing/tidying/covers/coverletters.h"

#include "service/composing/changes/harm.h"
#include "service/composing/tidying/page_marks.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <QRegularExpression>

namespace
{

constexpr double boldStep = 1.25, clearStep = 1.15;
// The title's usual limit; search() goes beyond it only for a title that would still be smaller
// than goodTitle.
constexpr double boldest = 1.6;
constexpr double step = 0.05;
// Small lines may grow further than this, but it earns them nothing more in growthOfLines().
constexpr double goodGrowthOfLines = 1.3;
constexpr double largestTitle = 96; // points, on a slide of the usual size
constexpr double goodTitle = 54, goodLine = 28, readableLine = 24;
constexpr double ofTitle = 0.42;     // the line below it
constexpr double highestLine = 1.45; // of its letters' size
constexpr double apart = 0.35;       // paragraphs, too

// The width that a line needs when it is broken in its middle, of what it has; 0 where that reads badly.
double shareInTwoLines(const QString& text, const Face& face)
{
    constexpr double spare = 1.03, further = 0.1; // of the letters' size
    constexpr double alike = 0.5;                 // the shorter line, of the longer one
    constexpr int shortWord = 3;
    Measure measure;
    const Measure::Text& words = measure.of(text, face);
    // Neither half the text nor its widest word can be undercut, so the widening starts from the
    // larger of them.
    double width = std::max(words.width() / 2, words.widestWord());
    while (words.linesIn(width) > 2)
        width += further;
    width = spare * width + further;
    // Drops words from the end until the rest fits the width, which shows where the first line
    // will break. Without a space left, end becomes negative and the text is refused below.
    int end = text.size(); // of the first line
    while (end > 0 && measure.of(text.left(end), face).width() > width)
        end = text.lastIndexOf(' ', end - 1);
    static const QRegularExpression lonely("[.?!] \\S+$"); // the first word of a sentence, away from the others
    if (words.linesIn(width) < 2 || end <= 0 || text.left(end).contains(lonely))
        return 0;
    const auto widthOfPart = [&](int from, int to) { return measure.of(text.mid(from, to - from), face).width(); };
    // Looks at the last word of the first line: if it has three letters at most and would also fit
    // on the second line, the break is an accident of the width.
    const int last = text.lastIndexOf(' ', end - 1) + 1;
    if (end - last <= shortWord && text[end - 1].isLetter() && widthOfPart(last, text.size()) < width)
        return 0; // such as "of", which could as well begin the second line
    const auto [shorter, longer] = std::minmax({widthOfPart(0, end), widthOfPart(end + 1, text.size())});
    // Lines of 4 and 9 are too uneven, as 4 is less than 4.5; lines of 5 and 9 pass.
    return shorter < alike * longer ? 0 : width / words.width();
}

} // namespace

CoverLetters::CoverLetters(Drawing& drawing, Heights& heights)
    : m_drawing(drawing)
    , m_heights(heights)
    , m_scale(drawing.scale)
    , m_page(drawing.page)
{
}

bool CoverLetters::run(double least, bool onlyOnArt)
{
    // The second try begins afresh with a nearer reach for companions, since a part that was
    // gathered from further away may be what blocked the first.
    return enlarge(least, onlyOnArt, 2) || enlarge(least, onlyOnArt, 1.1);
}

bool CoverLetters::enlarge(double least, bool onlyOnArt, double farthest)
{
    m_title = 0;
    m_grounds.clear();
    m_edges.clear();
    m_legible.clear();
    m_art = m_drawing.bare;
    if (!findTitle())
        return false;
    addLines(false, farthest);
    addLines(true, farthest);
    findEdge();
    findCompanions();
    m_grain = grainOf(m_drawing.bare);
    m_art = withoutParts();
    // Grounds and edges are appended in the order of m_parts, so that an index such as m_title
    // fits all three lists. The parts have to be gone from m_art by now, or each would meet its
    // own picture there.
    for (const Part& part : qAsConst(m_parts)) {
        m_grounds += groundIn(part.former, at(part.shape).hasText() ? at(part.shape).lines.first().ink : QColor());
        findAir(part, m_grounds.last());
        m_edges.emplace_back(m_art, m_page, part.former);
    }
    m_isInBand = standsInBand();
    if (onlyOnArt && m_grounds[m_title].edge < art)
        return false;
    // The title's bold step comes first. Only if that fails, and art isn't required, do the small
    // lines get their turn, and then once more with the space between their paragraphs tightened.
    if (!search(m_isInBand ? boldStep : std::max(least, boldStep)) &&
        (onlyOnArt ||
         !(enlargeLines(std::max(least, clearStep)) || (tightenLines() && enlargeLines(std::max(least, clearStep))))))
        return false;
    // The area within the margins has to be set before the comparison and stays set on success;
    // where the attempt is given up, the former one is put back.
    const QRectF area = std::exchange(m_drawing.area, m_drawing.withinMargins());
    if (gainMoreByThemselves()) {
        m_drawing.area = area;
        return false;
    }
    for (const Part& part : qAsConst(m_parts))
        write(part);
    m_drawing.raiseLetters(m_heights);
    return true;
}

// Names can be as large as the title, but have another look.
bool CoverLetters::isOfTitle(const Part& part) const
{
    constexpr double least = 0.75; // of its size
    const SlideLine &one = at(part.shape).lines.first(), &other = at(title().shape).lines.first();
    return part.size >= least * title().size && one.ink == other.ink && one.bold == other.bold;
}

// In line with the title at neither end, such as a name in the page's other corner.
bool CoverLetters::standsAside(const Part& part) const
{
    const QRectF letters = title().former;
    const double least = farOff * m_page.width();
    return part.kind == Kind::Text && std::abs(part.former.left() - letters.left()) > least &&
           std::abs(part.former.center().x() - letters.center().x()) > least &&
           std::abs(part.former.right() - letters.right()) > least;
}

double CoverLetters::mostFor(double size) const
{
    constexpr double margin = 0.06; // of the page's width
    const QRectF page = m_page.adjusted(margin * m_page.width(), 0, -margin * m_page.width(), 0);
    double most = boldestOfSmall;
    for (const Part& part : m_parts) {
        const QRectF& line = part.former;
        if (part.kind != Kind::Text || std::abs(part.size - size) > 0.5 || isOfTitle(part))
            continue;
        const double room = m_edge == Edge::Left ? page.right() - line.left()
                            : m_edge == Edge::Right
                                ? line.right() - page.left()
                                : 2 * std::min(page.right() - line.center().x(), line.center().x() - page.left());
        most = std::min(most, room / line.width());
    }
    return std::max(1.0, most);
}

// Places every part for one trial: the title grows by "by", small lines go the share "others" of
// the way to their wanted size, and "move" shifts the whole. It relies on m_parts holding texts
// and rules first, since the first loop stops at another kind. Nothing is checked here; callers
// ask isFree() afterwards.
void CoverLetters::lay(double by, double others, const QPointF& move)
{
    constexpr double most = 2, largerLine = 1.6, shortRule = 1.5, farthest = 0.6, largestLine = 0.6;
    const QRectF letters = title().former;
    const double size = title().size * by;
    const auto leftOf = [&](const Part& part, double width) {
        const double middle = m_page.center().x();
        const bool isInMiddle = std::abs(part.former.center().x() - middle) < nearMiddle * m_page.width();
        const bool beginsAtEdge = std::abs(part.former.left() - letters.left()) < part.size;
        // A line in the page's middle stays there though the title keeps to a side. Like a line
        // that stands aside, it ignores the sideways move; only those in line with the title
        // follow it.
        if (m_edge != Edge::Middle && isInMiddle && !beginsAtEdge)
            return middle - width / 2;
        if (standsAside(part))
            return part.former.center().x() < letters.center().x() ? part.former.left() : part.former.right() - width;
        return move.x() + (m_edge == Edge::Left    ? letters.left()
                           : m_edge == Edge::Right ? letters.right() - width
                                                   : letters.center().x() - width / 2);
    };
    double top = 0, former = m_parts.first().former.top();
    const double begin = former;
    for (Part& part : m_parts) {
        if (part.kind != Kind::Text && part.kind != Kind::Rule)
            break;
        part.by = by;
        if (part.kind == Kind::Text && !isOfTitle(part)) {
            const double readable = std::min(part.size * largerLine, readableLine * m_scale);
            // With a title of 40 points at 1.5 and a scale of 1, a line of 14 points is wanted at
            // 25.2, which is 0.42 of 60. That is a factor of 1.8, or 1.4 where "others" is 0.5,
            // unless mostFor() allows less.
            const double wanted = std::max(
                ofTitle * size, std::min({std::max(part.size * by, readable), goodLine * m_scale, largestLine * size}));
            part.by = std::min(1 + others * (std::clamp(wanted / part.size, 1.0, most) - 1), mostFor(part.size));
        } else if (part.kind == Kind::Rule && part.former.width() > shortRule * letters.width()) {
            part.by = 1;
        }
        const double gap = part.former.top() - former;
        // Gaps don't grow with the letters, and shrink by a fifth at most: below a title of now 60
        // points, 50 becomes 40, while 30 stays. Overlaps are scaled, as the letters are.
        top += gap < 0 ? gap * by : std::min(gap, std::max(farthest * size, 0.8 * gap));
        QSizeF shown = part.broken.isEmpty() ? part.former.size() : part.broken;
        if (part.by > 1 && part.broken.isEmpty())
            shown.rheight() -= part.loose;
        // A rule grows in length only; its thickness stays.
        const QSizeF seen(shown.width() * part.by, shown.height() * (part.kind == Kind::Rule ? 1 : part.by));
        const bool isKept = part.kind == Kind::Rule && part.by == 1;
        part.place = {QPointF(isKept ? part.former.left() : leftOf(part, seen.width()), top), seen};
        former = part.former.bottom();
        top = part.place.bottom();
    }
    // The stack was built from 0 downwards and is now put in its place: from its former top below
    // a label, with the title's centre kept in a band, else around its former middle. A stack from
    // 100 to 300 that is now 260 high goes down by 70 and so keeps its centre at 200.
    const double down = (m_isBelowLabel ? begin
                         : m_isInBand   ? letters.center().y() - title().place.center().y()
                                        : (begin + former - top) / 2) +
                        move.y();
    for (Part& part : m_parts)
        if (part.kind == Kind::Text || part.kind == Kind::Rule) {
            part.place.translate(0, down);
        } else {
            part.by = by;
            // Other parts follow the title's own change of place and size, so the title has to be
            // moved down before they are mapped.
            part.place = transformBetween(letters, title().place).mapRect(part.former);
        }
}

// With another text beside the title.
bool CoverLetters::isInRow() const
{
    constexpr double level = 0.25; // of the title's size
    const QVector<SlideShape>& shapes = m_drawing.content.shapes;
    for (int other = 0; other < shapes.size(); ++other)
        if (other != title().shape && at(other).hasText() && m_drawing.isSeen(other) &&
            std::abs(m_drawing.letters[other].center().y() - title().former.center().y()) < level * title().size)
            return true;
    return false;
}

// With a text that stays where it is.
bool CoverLetters::beginsAsAnother() const
{
    constexpr double near = 3; // points
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
        if (at(other).hasText() && m_drawing.isSeen(other) &&
            std::abs(m_drawing.letters[other].left() - title().former.left()) < near * m_scale &&
            std::none_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return part.shape == other; }))
            return true;
    return false;
}

// Further down than the page's middle: they would look heavy there, and leave what points at them.
bool CoverLetters::letsLinesFall(const QPointF& move) const
{
    constexpr double little = 0.03; // of the page's height
    QRectF lines;
    for (const Part& part : m_parts)
        if (part.kind == Kind::Text || part.kind == Kind::Rule)
            lines |= part.former;
    return move.y() > little * m_page.height() && lines.center().y() + move.y() > m_page.center().y();
}

bool CoverLetters::search(double least)
{
    QVector<QPointF> moves;
    const bool isInLine =
        m_edge == Edge::Middle
            ? std::abs(title().former.center().x() - m_page.center().x()) < 0.02 * m_page.width()
            : m_edge == Edge::Left && (m_drawing.order.marks.beginAt(title().former.left()) || beginsAsAnother());
    const bool isOnPanel = m_drawing.liesOnPanel(title().shape);
    // Steps of 2% of the page's width to either side. A title that is in line with something stays
    // in its column, unless its ground makes it hard to read and it isn't on a panel.
    const int aside = isInLine && isOnPanel ? 0 : m_grounds[m_title].unread > 0.02 ? 12 : isInLine ? 0 : 4;
    const int upOrDown = isOnPanel || m_isInBand || isInRow() ? 0 : 5;
    for (int x = -aside; x <= aside; ++x)
        for (int y = -upOrDown; y <= upOrDown; ++y)
            moves += QPointF(x * 0.02 * m_page.width(), y * 0.02 * m_page.height());
    // Nearest moves come first, so that largest(), which takes the first free one, moves the parts
    // no further than needed.
    std::stable_sort(moves.begin(), moves.end(), [](const QPointF& one, const QPointF& other) {
        return one.manhattanLength() < other.manhattanLength();
    });
    const double good = std::clamp(goodTitle * m_scale / title().size, boldest, boldestOfSmall);
    // Rounded down to whole steps above 1.6: a title of 29 points could take 1.86 to reach 54 and
    // gets 1.85, if boldestOfSmall allows it. One of 80 points is held to 1.2 by largestTitle,
    // which is below boldStep, so nothing is found for it.
    const double bold = boldest + step * std::floor((good - boldest) / step);
    const double most = std::clamp(largestTitle * m_scale / title().size, 1.0, bold);
    const QVector<Part> former = m_parts;
    const auto [gain, found] = largest(least, most, moves);
    m_parts = former;
    title().broken = inTwoLines();
    if (!title().broken.isEmpty()) {
        // Breaking the title has to beat the unbroken result by 1.15, or, where there was none,
        // what plain growth might bring. With least at 1.25 and no gain so far, that asks for more
        // than about 1.36.
        const double ofAll = least / clearStep; // what all letters may gain together
        const double known = std::max(gain, ofAll * std::min(ofAll, goodGrowthOfLines));
        moves.erase(std::remove_if(moves.begin(), moves.end(), [&](auto& move) { return letsLinesFall(move); }),
                    moves.end());
        const auto [ofBroken, broken] = largest(least, most, moves);
        // growthOfLines() reads m_parts, so the broken layout has to be in place before it is
        // asked.
        m_parts = broken;
        if (ofBroken > clearStep * known && (rowsOfTitle() == 1 || growthOfLines() >= clearStep))
            return true;
    }
    // Both states were copied before the title was broken, so this also takes back its two-line
    // size.
    m_parts = gain > 0 ? found : former;
    return gain > 0;
}

std::pair<double, QVector<CoverLetters::Part>> CoverLetters::largest(double least, double most,
                                                                     const QVector<QPointF>& moves)
{
    double best = 0;
    QVector<Part> found;
    // Goes from large to small and stops when even the best growth of the lines couldn't win: with
    // 1.9 found, 1.45 could reach only 1.885. The last trial stays in m_parts, so callers must set
    // it anew.
    for (double by = most; by > least - 0.01 && by * goodGrowthOfLines > best; by -= step)
        for (const double others : {1.0, 0.5, 0.0})
            for (const QPointF& move : qAsConst(moves)) {
                lay(by, others, move);
                const double gain = by * growthOfLines();
                // A move changes places but no sizes, so the gain is the same for all the other
                // moves too.
                if (gain <= best)
                    break; // wherever it stands
                if (std::all_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return isFree(part); })) {
                    best = gain;
                    found = m_parts;
                    break;
                }
            }
    return {best, found};
}

// What the title would take in two even lines; nothing where it reads badly so.
QSizeF CoverLetters::inTwoLines() const
{
    constexpr double nearlyAsWide = 0.85; // as its lines are by now
    const SlideShape& shape = at(title().shape);
    const QRectF letters = title().former;
    const bool goesAlone = std::all_of(m_parts.begin(), m_parts.end(), [](const Part& part) {
        return part.kind == Kind::Text || part.kind == Kind::Rule;
    });
    if (!goesAlone || shape.lines.size() != 1 ||
        qstrcmp(Inheritance(m_drawing.slide, shape.node).ofFrame("wrap").value(), "none") == 0)
        return {};
    const SlideLine& line = shape.lines.first();
    const std::vector<pugi::xml_node> runs = runsOf(line.paragraph);
    // Capitals are wider, so the text is measured as it is shown.
    const bool isInCapitals =
        !runs.empty() &&
        qstrcmp(Inheritance(m_drawing.slide, shape.node).ofRun(runs.front(), "cap").value(), "all") == 0;
    const QString text = isInCapitals ? line.text.simplified().toUpper() : line.text.simplified();
    const int rows = rowsOfTitle();
    if (rows == 1 && text.count(' ') < 2)
        return {}; // a greeting or a name is said in one breath
    const Face face{line.face, {}, line.bold};
    const double share = shareInTwoLines(text, face);
    // A title that is already broken shows only its widest row in its letters, so its full length
    // is measured instead.
    const double width = rows == 1 ? letters.width() : Measure().of(text, face).width() * title().size;
    const bool isEven = rows > 1 && share * width > nearlyAsWide * letters.width();
    // The height is that of two rows: three rows 120 high become 80. A title whose present rows
    // are already about as narrow gains nothing by this.
    return share > 0 && !isEven ? QSizeF(share * width, 2 * letters.height() / rows) : QSizeF();
}

// Takes the rows known for the shape, or judges by height: letters of 40 points that stand more
// than 58 high count as two rows. The result is at least 1.
int CoverLetters::rowsOfTitle() const
{
    const int rows = m_drawing.order.users.lines.value(at(title().shape).id).size();
    return std::max(rows, title().former.height() > highestLine * title().size ? 2 : 1);
}

// Of the small ones around the title; more than a good step says no more.
double CoverLetters::growthOfLines() const
{
    double growth = 0;
    int lines = 0;
    for (const Part& part : m_parts)
        if (part.kind == Kind::Text && !isOfTitle(part)) {
            growth += std::min(part.by, goodGrowthOfLines);
            ++lines;
        }
    // Without small lines this gives the full 1.3, so a title alone isn't held back by lines that
    // don't exist.
    return lines > 0 ? growth / lines : goodGrowthOfLines;
}

// Where the title can't take a bold step, small lines around it still may.
bool CoverLetters::enlargeLines(double least)
{
    // Tries the title from 1.2 down to its own size, and leaves the first layout that is free in
    // m_parts for write(). The title's own growth can satisfy "least" too.
    for (double by = boldStep - step; by > 1 - step; by -= step)
        for (const double others : {1.0, 0.75, 0.5}) {
            lay(std::max(1.0, by), others, {});
            // lay() centres the whole stack, which would shift the title when only its lines grow;
            // this puts its centre back at its former height.
            const double back = title().former.center().y() - title().place.center().y();
            for (Part& part : m_parts)
                part.place.translate(0, back);
            if (std::any_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return part.by >= least; }) &&
                std::all_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return isFree(part); }))
                return true;
        }
    return false;
}

// Where the title takes no bold step, and there are no other texts.
bool CoverLetters::gainMoreByThemselves() const
{
    double gain = 0;
    QSet<int> parts;
    if (title().by >= boldStep)
        return false;
    for (const Part& part : m_parts) {
        gain += (part.by - 1) * widthOf(at(part.shape).text());
        parts += part.shape;
    }
    return std::all_of(m_drawing.body.begin(), m_drawing.body.end(),
                       [&](int shape) { return !at(shape).hasText() || parts.contains(shape); }) &&
           m_drawing.gainOfLetters(m_heights) > gain;
}

// For more room. False where all are near each other.
bool CoverLetters::tightenLines()
{
    for (Part& part : m_parts)
        part.loose = part.kind == Kind::Text ? looseIn(part.shape) : 0;
    return std::any_of(m_parts.begin(), m_parts.end(), [](const Part& part) { return part.loose > 0; });
}

// Sums what the gaps between paragraphs have beyond 0.35 of the letters' size: at 20 points, a gap
// of 16 is loose by 9. Lines of one paragraph don't count, and tight gaps offset loose ones, but
// the sum isn't less than 0.
double CoverLetters::looseIn(int text) const
{
    const Inheritance inherited(m_drawing.slide, at(text).node);
    const QVector<SlideLine>& lines = at(text).lines;
    double loose = 0;
    for (int line = 1; line < lines.size(); ++line)
        if (lines[line].paragraph != lines[line - 1].paragraph)
            loose += inherited.spaceAbove(lines[line].paragraph) + inherited.spaceBelow(lines[line - 1].paragraph) -
                     apart * at(text).size();
    return std::max(0.0, loose);
}

void CoverLetters::write(const Part& part)
{
    const int shape = part.shape;
    // Parts without letters just take their new place; one that lies on its side gets a box with
    // width and height swapped around the same centre.
    if (part.size == 0) {
        m_drawing.boxes[shape] =
            liesOnSide(at(shape)) ? centredIn(part.place, part.place.size().transposed()) : part.place;
        return;
    }
    // The frame without insets is scaled as the letters were, and the insets are added again at
    // their former size below. A title in two lines takes its new place as its frame, since its
    // old frame would give another break.
    const QRectF box = m_drawing.boxes[shape], inner = m_drawing.withoutInsets(shape, box);
    QRectF frame = part.broken.isEmpty() ? transformBetween(part.former, part.place).mapRect(inner) : part.place;
    const bool isUnbroken = part.former.height() < highestLine * part.size * at(shape).lines.size();
    const double spare =
        isUnbroken || !part.broken.isEmpty() ? 0.2 * part.size * part.by : 0; // programs measure letters differently
    const QString align = Inheritance(m_drawing.slide, at(shape).node)
                              .ofParagraph(at(shape).lines.first().paragraph, "algn")
                              .as_string("l");
    if (align == "r") // its margin hasn't grown
        frame.setRight(part.place.right() + std::max(0.0, inner.right() - part.former.right()));
    // The spare width goes to the side where the text ends, or to both if centred, so that the
    // aligned edge stays put. At 20 points and a factor of 1.4 it is 5.6.
    frame.adjust(align == "l" ? 0 : -spare, 0, align == "r" ? 0 : spare, 0);
    m_drawing.boxes[shape] = frame.adjusted(box.left() - inner.left(), box.top() - inner.top(),
                                            box.right() - inner.right(), box.bottom() - inner.bottom());
    // lay() has already taken the loose space off the height, so the paragraphs must really be set
    // closer.
    if (part.loose > 0 && part.by > 1)
        m_drawing.spaces[shape] = apart * part.size * part.by;
    m_drawing.letters[shape] = part.place;
    m_drawing.parted.insert(shape);
    m_drawing.raised[shape] = part.by;
    // raiseLetters() is given these heights after all parts are written, so each raised text needs
    // its entry by then.
    m_heights[idOf(at(shape).node)] = part.place.height() + 0.6 * part.size * part.by;
}
