/*
 * Enlarges the title of a page and the lines above and below it as far as the ground and the other
 * shapes leave room. Each try gathers the parts, paints them out of a picture of the page, notes
 * what each stood on, and then lays them out in falling sizes until isFree() accepts them all.
 * m_grounds and m_edges run parallel to m_parts, so its order and length must not change once
 * these are filled. Boxes are written after the last test, so a failed try leaves them as they
 * were.
 */
#include "service/composing/tidying/coverletters.h"

#include "service/composing/harm.h"
#include "service/composing/tidying/page_marks.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

#include <QRegularExpression>

namespace
{

constexpr double boldStep = 1.25, clearStep = 1.15;
constexpr double boldest = 1.6, boldestOfSmall = 2.4;
constexpr double step = 0.05;
constexpr double goodGrowthOfLines = 1.3;
constexpr double largestTitle = 96; // points, on a slide of the usual size
constexpr double goodTitle = 54, goodLine = 28, readableLine = 24;
constexpr double ofTitle = 0.42; // the line below it
constexpr double wholePage = 0.9;
constexpr double nearMiddle = 0.02, farOff = 0.04; // of the page's width
constexpr int art = 24, edge = 14;                 // of 255, between neighbours
constexpr double comfortable = 0.8;                // air above and below, of the size of letters

bool isRectangle(const SlideShape& shape)
{
    const QString form = shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
    return shape.kind == SlideShape::Kind::Picture || form == "rect" || form == "roundRect";
}

// The width that a line needs when it is broken in its middle, of what it has; 0 where that reads badly.
double shareInTwoLines(const QString& text, const Face& face)
{
    constexpr double spare = 1.03, further = 0.1; // of the letters' size
    Measure measure;
    const Measure::Text& words = measure.of(text, face);
    // Begins with half the line, but no less than its widest word, and widens until two lines are
    // enough. A text of width 20 that breaks well at 10 gets 1.03 * 10 + 0.1 = 10.4, a share of
    // 0.52.
    double width = std::max(words.width() / 2, words.widestWord());
    while (words.linesIn(width) > 2)
        width += further;
    width = spare * width + further;
    int end = text.size(); // of the first line
    while (end > 0 && measure.of(text.left(end), face).width() > width)
        end = text.lastIndexOf(' ', end - 1);
    static const QRegularExpression lonely("[.?!] \\S+$"); // the first word of a sentence, away from the others
    // Also 0 where the text fits in one line or its first word does not fit at all. A first line
    // such as "Who are we? We" is refused, as it ends with the beginning of the next sentence.
    return words.linesIn(width) < 2 || end <= 0 || text.left(end).contains(lonely) ? 0 : width / words.width();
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
    // First with lines up to twice the title's size away, then with those within 1.1 of it: fewer
    // parts may find room where more do not.
    return enlarge(least, onlyOnArt, 2) || enlarge(least, onlyOnArt, 1.1);
}

bool CoverLetters::enlarge(double least, bool onlyOnArt, double farthest)
{
    // All this belongs to one try. m_legible holds answers about the pixels of m_art and must not
    // outlast that picture. The bare page serves as m_art at first, since hasNeighbour() looks at
    // it while the parts are gathered.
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
    // Has to follow addLines(), which takes the first and last parts for the outermost lines.
    // lay() in turn expects the companions behind all lines.
    findCompanions();
    m_grain = grainOf(m_drawing.bare);
    m_art = withoutParts();
    // One ground and one EdgesBelow for each part, at the same index. They describe the former
    // places, and all places tried later are measured against them.
    for (const Part& part : qAsConst(m_parts)) {
        m_grounds += groundIn(part.former, at(part.shape).hasText() ? at(part.shape).lines.first().ink : QColor());
        findAir(part, m_grounds.last());
        m_edges.emplace_back(m_art, m_page, part.former);
    }
    m_isInBand = standsInBand();
    if (onlyOnArt && m_grounds[m_title].edge < art)
        return false;
    // The title's bold step comes first. Where it fails, the lines around it may still grow,
    // unless just titles on art are wanted. In a band, `least` does not raise what is asked of the
    // title.
    if (!search(m_isInBand ? boldStep : std::max(least, boldStep)) &&
        (onlyOnArt || !enlargeLines(std::max(least, clearStep))))
        return false;
    // The area is narrowed before gainMoreByThemselves() makes its comparison and put back if the
    // plan is dropped; otherwise it stays so for raiseLetters().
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

// Such as "Part 2" on a panel of its own, above a title that is nearly as large.
bool CoverLetters::isLabel(int shape) const
{
    constexpr double nearly = 0.65;
    constexpr int longest = 12;
    const auto isOnPanel = [&](int text) { return at(text).isPainted || m_drawing.liesOnPanel(text); };
    // A label of size 40 needs a text larger than 26 below it that stands on no panel.
    return at(shape).hasText() && !isSign(at(shape).text()) && isOnPanel(shape) &&
           widthOf(at(shape).text()) <= longest &&
           std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
               return m_drawing.isPlainText(other) && !isOnPanel(other) &&
                      at(other).size() > nearly * at(shape).size() &&
                      m_drawing.letters[other].top() > m_drawing.shownBox(shape).bottom();
           });
}

bool CoverLetters::findTitle()
{
    constexpr double nearly = 0.9; // then the upper one
    int title = -1;
    m_isBelowLabel = std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int one) { return isLabel(one); });
    for (const int shape : qAsConst(m_drawing.body)) {
        if (!at(shape).hasText() || at(shape).isHidden || isSign(at(shape).text()) || m_drawing.isBackdrop(shape) ||
            isLabel(shape))
            continue;
        const bool isAbove = title >= 0 && m_drawing.letters[shape].top() < m_drawing.letters[title].top();
        // An upper text replaces the title found so far with more than 0.9 of its weight, while a
        // lower one needs more than 1.11 times as much.
        if (title < 0 ||
            m_drawing.weightAsTitle(shape) > (isAbove ? nearly : 1 / nearly) * m_drawing.weightAsTitle(title))
            title = shape;
    }
    // If the winner is not plain text there is no title; the next best is not tried.
    if (title < 0 || !m_drawing.isPlainText(title))
        return false;
    m_parts = {{title, Kind::Text, m_drawing.letters[title], at(title).size()}};
    return true;
}

// A sign or lines at its sides or another text in its row, to which it belongs.
bool CoverLetters::hasNeighbour(int shape) const
{
    const double near = 26 * m_scale;
    const QRectF& letters = m_drawing.letters[shape];
    const QRectF before(letters.left() - near, letters.top(), near, letters.height());
    const double pixel = m_page.height() / m_art.height(); // each other row is looked at
    const auto hasArt = [&](const QRectF& area) {
        return std::max(groundIn(area, {}).edge, groundIn(area.translated(0, pixel), {}).edge) >= art;
    };
    // Art at both sides is taken for ornaments of the line, but just where the title's own ground
    // has none: on a page full of art it would say nothing.
    if (!hasArt(title().former) && hasArt(before) && hasArt(before.translated(letters.width() + near, 0)))
        return true;
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
        const QRectF box = m_drawing.shownBox(other);
        // A text in the same row counts at any distance, a shape without text just within `near`.
        // What holds four fifths of the letters or more is their ground and no neighbour.
        if (other != shape && m_drawing.isSeen(other) && !m_drawing.isLine(other) &&
            sharedHeight(box, letters) > 0.4 * std::min(box.height(), letters.height()) &&
            shareIn(letters, box) < 0.8 &&
            (at(other).hasText() ? !isSign(at(other).text())
                                 : std::max(box.left() - letters.right(), letters.left() - box.right()) < near))
            return true;
    }
    return false;
}

// A thin line without dots or the like at its ends.
bool CoverLetters::isFreeRule(int shape) const
{
    const double thin = 5 * m_scale;
    const QRectF box = m_drawing.shownBox(shape);
    if (at(shape).hasText() || at(shape).group >= 0 || box.height() > thin || box.width() < 4 * thin)
        return false;
    // Both boxes are grown by 1, so shapes that merely touch the line count too.
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
        if (other != shape && m_drawing.isSeen(other) && !at(other).hasText() &&
            m_drawing.shownBox(other).height() < 4 * thin &&
            grown(m_drawing.shownBox(other), 1).intersects(grown(box, 1)))
            return false;
    return true;
}

void CoverLetters::addLines(bool below, double farthest)
{
    for (;;) {
        // Goes outwards from the last part found, so the reach counts from line to line and not
        // from the title.
        const Part& last = below ? m_parts.last() : m_parts.first();
        int next = -1;
        double nearest = farthest * title().size;
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            const QRectF box = m_drawing.shownBox(shape);
            const double gap = below ? box.top() - last.former.bottom() : last.former.top() - box.bottom();
            const bool isKnown = std::any_of(m_parts.begin(), m_parts.end(), [&](auto& p) { return p.shape == shape; });
            if (isKnown || !m_drawing.isSeen(shape) || gap > nearest || gap < -0.3 * last.former.height() ||
                box.left() > title().former.right() || box.right() < title().former.left())
                continue;
            next = shape;
            nearest = gap;
        }
        if (next < 0)
            return;
        const QRectF box = m_drawing.shownBox(next);
        const bool isRule = isFreeRule(next);
        const bool isLine =
            m_drawing.isPlainText(next) && !hasNeighbour(next) && !isSign(at(next).text()); // some have a badge
        // The nearest shape ends the search if it is no such line; it is not skipped in favour of
        // one farther out.
        if (!m_drawing.body.contains(next) || !(isRule || isLine))
            return;
        const Part part{next, isRule ? Kind::Rule : Kind::Text, box, isRule ? 0 : at(next).size()};
        if (below)
            m_parts.append(part);
        else
            m_parts.prepend(part);
        // A part put in front moves the title one place on.
        m_title += !below;
    }
}

// A stroke of the brush behind the title; its number beside it.
void CoverLetters::findCompanions()
{
    constexpr double largestNumber = 2.5; // of the title's size
    // Copied, as m_parts grows in the loop below and title() refers to one of its elements.
    const QRectF letters = title().former;
    const double size = title().size;
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        const QRectF box = m_drawing.shownBox(shape);
        const bool isStroke = one.kind == SlideShape::Kind::Text && one.isPainted && !one.hasText() && !one.isHidden &&
                              one.group < 0 && box.height() < letters.height() &&
                              box.height() > 0.15 * letters.height() && box.intersects(letters) &&
                              box.width() > 0.7 * letters.width() && box.width() < 1.4 * letters.width();
        const double apart = std::max(box.left() - letters.right(), letters.left() - box.right());
        if (isStroke)
            m_parts += {shape, Kind::Behind, box};
        else if (m_drawing.isPlainText(shape) && isNumeral(one.text()) && one.size() < largestNumber * size &&
                 apart > 0 && apart < 1.5 * size && sharedHeight(box, letters) > 0.5 * letters.height())
            m_parts += {shape, Kind::Beside, box, one.size()};
    }
}

void CoverLetters::findEdge()
{
    constexpr double nearlyOneWidth = 0.01; // of the page
    const QRectF letters = title().former;
    const QString align = Inheritance(m_drawing.slide, at(title().shape).node)
                              .ofParagraph(at(title().shape).lines.first().paragraph, "algn")
                              .as_string("l");
    m_edge = align == "ctr" ? Edge::Middle : align == "r" ? Edge::Right : Edge::Left;
    double atLeft = 0, atMiddle = 0, atRight = 0;
    const auto apart = [&](double one, double other) { // one that stands elsewhere says nothing about the rest
        return std::min(std::abs(one - other), farOff * m_page.width());
    };
    // On a page 1000 wide, a line adds at most 40 to each sum, and the edge that the alignment
    // names gets 10 off. A title without lines ends at -10 in all and so keeps the edge of its
    // alignment, unless it stands in the middle.
    for (const Part& part : qAsConst(m_parts))
        if (part.kind == Kind::Text) {
            atLeft += apart(part.former.left(), letters.left());
            atMiddle += apart(part.former.center().x(), letters.center().x());
            atRight += apart(part.former.right(), letters.right());
        }
    (m_edge == Edge::Middle  ? atMiddle
     : m_edge == Edge::Right ? atRight
                             : atLeft) -= nearlyOneWidth * m_page.width(); // such lines stand alike at all edges
    const bool isInMiddle = std::abs(letters.center().x() - m_page.center().x()) < nearMiddle * m_page.width();
    // A left-aligned title in the page's middle counts as centred unless the left ends agree
    // better than the middles.
    if (isInMiddle && !(align == "l" && atLeft < atMiddle)) // as wide by chance
        m_edge = Edge::Middle;
    else if (atLeft + atMiddle + atRight > 0)
        m_edge = atLeft <= std::min(atMiddle, atRight) ? Edge::Left : atMiddle <= atRight ? Edge::Middle : Edge::Right;
}

// Where they stand on nothing but the page, that is known; else what surrounds them goes on behind them.
QImage CoverLetters::withoutParts() const
{
    constexpr int margin = 3, alike = 12; // pixels, of 255
    const QImage& bare = m_drawing.bare;
    QImage art = m_drawing.order.users.picture.scaled(bare.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                     .convertToFormat(QImage::Format_RGB32);
    const auto isBare = [&](int x, int y) {
        const QRgb one = art.pixel(x, y), other = bare.pixel(x, y);
        return std::abs(qRed(one) - qRed(other)) < alike && std::abs(qGreen(one) - qGreen(other)) < alike &&
               std::abs(qBlue(one) - qBlue(other)) < alike;
    };
    // The parts are painted out one after another in the same picture, so a later one sees the
    // repaired pixels of those before it.
    for (const Part& part : m_parts) {
        const QRect pixels = transformBetween(m_page, art.rect())
                                 .mapRect(grown(part.former, 0.1))
                                 .toAlignedRect()
                                 .adjusted(-margin, -margin, margin, margin) &
                             art.rect();
        for (int y = pixels.top(); y <= pixels.bottom(); ++y) {
            // The pixels just outside both ends of the row tell what is behind it. If both look as
            // on the bare page, that page is copied; else the colours run evenly from one end to
            // the other, so halfway between 100 and 200 becomes 150.
            const int before = std::max(0, pixels.left() - 1), after = std::min(art.width() - 1, pixels.right() + 1);
            const QRgb left = art.pixel(before, y), right = art.pixel(after, y);
            const bool showsPage = isBare(before, y) && isBare(after, y);
            for (int x = pixels.left(); x <= pixels.right(); ++x) {
                const double share = double(x - before) / std::max(1, after - before);
                const auto mix = [&](int one, int other) { return int(one + share * (other - one)); };
                art.setPixel(x, y,
                             showsPage ? bare.pixel(x, y)
                                       : qRgb(mix(qRed(left), qRed(right)), mix(qGreen(left), qGreen(right)),
                                              mix(qBlue(left), qBlue(right))));
            }
        }
    }
    return art;
}

CoverLetters::Ground CoverLetters::groundIn(const QRectF& area, const QColor& ink) const
{
    constexpr int step = 2; // pixels
    constexpr double readable = 2.5;
    const QRect pixels =
        transformBetween(m_page, m_art.rect()).mapRect(grown(area, 0.1)).toAlignedRect() & m_art.rect();
    Ground ground;
    int all = 0, unread = 0;
    // Whether a pixel leaves the letters readable is kept for each ink, since a search asks for
    // the same pixels many times. An invalid ink, as `{}` gives, skips this.
    QByteArray* const inked = ink.isValid() ? &m_legible[ink.rgba()] : nullptr;
    if (inked && inked->isEmpty())
        inked->fill(Unknown, m_art.width() * m_art.height());
    for (int y = pixels.top(); y <= pixels.bottom(); y += step)
        for (int x = pixels.left(); x <= pixels.right(); x += step) {
            const QRgb here = m_art.pixel(x, y);
            const int channels[] = {qRed(here), qGreen(here), qBlue(here)};
            // At the border of the area a sample is compared with itself and adds 0, so what lies
            // outside has no say.
            for (const QRgb other : {m_art.pixel(std::max(pixels.left(), x - step), y),
                                     m_art.pixel(x, std::max(pixels.top(), y - step))}) {
                const int others[] = {qRed(other), qGreen(other), qBlue(other)};
                for (int i = 0; i < 3; ++i)
                    ground.edge = std::max(ground.edge, std::abs(channels[i] - others[i]));
            }
            for (int i = 0; i < 3; ++i) {
                ground.least[i] = std::min(ground.least[i], channels[i]);
                ground.most[i] = std::max(ground.most[i], channels[i]);
            }
            ++all;
            if (!inked)
                continue;
            char& pixel = inked->data()[y * m_art.width() + x];
            if (pixel == Unknown)
                pixel = contrast(QColor(here), ink) < readable ? Unreadable : Readable;
            unread += pixel == Unreadable;
        }
    ground.unread = double(unread) / std::max(1, all);
    return ground;
}

void CoverLetters::findAir(const Part& part, Ground& ground) const
{
    const double further = 2 * m_scale, strip = 6 * m_scale;
    // No more air is measured than isFree() can ask for: 0.8 of the letters at their largest
    // growth of 2.4, which is 76.8 for a size of 40. For a rule, whose size is 0, the limit is 0.
    const double most = comfortable * boldestOfSmall * part.size;
    const auto isFree = [&](double top) {
        return groundIn({part.former.left(), top, part.former.width(), strip}, {}).edge <= ground.edge + edge;
    };
    // The strips are 6 high but move by 2, so they overlap, and the first that has a clearly
    // stronger edge than the text's own ground ends the air.
    while (ground.above < most && isFree(part.former.top() - ground.above - strip))
        ground.above += further;
    while (ground.below < most && isFree(part.former.bottom() + ground.below))
        ground.below += further;
}

// Names can be as large as the title, but have another look.
bool CoverLetters::isOfTitle(const Part& part) const
{
    constexpr double least = 0.75; // of its size
    // Needs parts with lines of text, so callers test for Kind::Text before.
    const SlideLine &one = at(part.shape).lines.first(), &other = at(title().shape).lines.first();
    return part.size >= least * title().size && one.ink == other.ink && one.bold == other.bold;
}

// In line with the title at neither end, such as a name in the page's other corner.
bool CoverLetters::standsAside(const Part& part) const
{
    const QRectF letters = title().former;
    const double least = farOff * m_page.width();
    // One end or middle that agrees with the title's is enough to be in line with it.
    return part.kind == Kind::Text && std::abs(part.former.left() - letters.left()) > least &&
           std::abs(part.former.center().x() - letters.center().x()) > least &&
           std::abs(part.former.right() - letters.right()) > least;
}

// Stacks the parts from height 0 on and moves them to their final height at the end. `by` is the
// growth of the title, `others` the share of their own growth that smaller lines take, `move` a
// shift of the block. It changes growth and place and leaves the former boxes alone, so it can be
// called again for each size.
void CoverLetters::lay(double by, double others, const QPointF& move)
{
    constexpr double most = 2, largerLine = 1.6, shortRule = 1.5, farthest = 0.6, largestLine = 0.6;
    const QRectF letters = title().former;
    const double size = title().size * by;
    const auto leftOf = [&](const Part& part, double width) {
        const double middle = m_page.center().x();
        const bool isInMiddle = std::abs(part.former.center().x() - middle) < nearMiddle * m_page.width();
        const bool beginsAtEdge = std::abs(part.former.left() - letters.left()) < part.size;
        // A line in the page's middle stays there although the title stands at a side, unless it
        // begins where the title does and is centred by chance.
        if (m_edge != Edge::Middle && isInMiddle && !beginsAtEdge)
            return middle - width / 2;
        // It keeps its outer end, the one away from the title, and grows towards the title.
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
            // Say the scale is 1 and a title grows from 40 to 60 above a line of 14. Readable is
            // 22.4, which is more than 14 * 1.5 = 21 and below the limits of 28 and 36; but 0.42 *
            // 60 = 25.2 is larger and wins. That is 1.8 times its size, and with `others` at 0.5
            // the line grows by 1.4.
            const double readable = std::min(part.size * largerLine, readableLine * m_scale);
            const double wanted = std::max(
                ofTitle * size, std::min({std::max(part.size * by, readable), goodLine * m_scale, largestLine * size}));
            part.by = 1 + others * (std::clamp(wanted / part.size, 1.0, most) - 1);
        } else if (part.kind == Kind::Rule && part.former.width() > shortRule * letters.width()) {
            part.by = 1;
        }
        const double gap = part.former.top() - former;
        // Overlaps grow with the letters, while wide gaps give up some room: with a title of 60, a
        // gap of 30 stays and one of 100 becomes 80.
        top += gap < 0 ? gap * by : std::min(gap, std::max(farthest * size, 0.8 * gap));
        const QSizeF shown = part.broken.isEmpty() ? part.former.size() : part.broken;
        const QSizeF seen(shown.width() * part.by, shown.height() * (part.kind == Kind::Rule ? 1 : part.by));
        const bool isKept = part.kind == Kind::Rule && part.by == 1;
        part.place = {QPointF(isKept ? part.former.left() : leftOf(part, seen.width()), top), seen};
        former = part.former.bottom();
        top = part.place.bottom();
    }
    // Below a label the block keeps its top, in a band the title keeps its middle, and else the
    // block keeps its own: if it went from 200 to 300 and is 140 high now, it begins at (500 -
    // 140) / 2 = 180.
    const double down = (m_isBelowLabel ? begin
                         : m_isInBand   ? letters.center().y() - title().place.center().y()
                                        : (begin + former - top) / 2) +
                        move.y();
    // Companions are mapped from the title's old box to its new one, so the title has to be moved
    // before. This holds as they come after it in m_parts.
    for (Part& part : m_parts)
        if (part.kind == Kind::Text || part.kind == Kind::Rule) {
            part.place.translate(0, down);
        } else {
            part.by = by;
            part.place = transformBetween(letters, title().place).mapRect(part.former);
        }
}

// By itself: what is above and below it stands outside.
bool CoverLetters::standsInBand() const
{
    constexpr double near = 1.2; // of the title's height
    const QRectF letters = title().former;
    // The band's edges are looked for within 1.2 heights of the title, and no farther than the
    // next line of text on each side.
    double top = letters.top() - near * letters.height(), bottom = letters.bottom() + near * letters.height();
    for (const Part& part : qAsConst(m_parts))
        if (part.kind == Kind::Text && part.former.bottom() < letters.center().y())
            top = std::max(top, part.former.bottom());
        else if (part.kind == Kind::Text && part.former.top() > letters.center().y())
            bottom = std::min(bottom, part.former.top());
    return EdgesBelow(m_drawing.bare, m_page, letters).areAboveAndBelow(top, bottom);
}

// Which stands above or below it, in its middle: they look like one as long as they have about one width.
bool CoverLetters::outgrowsPicture(const Part& part) const
{
    constexpr double about = 1.25;
    const double near = nearMiddle * m_page.width();
    return std::any_of(m_drawing.content.shapes.begin(), m_drawing.content.shapes.end(), [&](const SlideShape& one) {
        const QRectF box = one.seen();
        // Above or below a picture 400 wide, a text that was narrower than 500 may not become
        // wider than that.
        return one.kind == SlideShape::Kind::Picture && !one.isHidden && shareIn(m_page, box) < wholePage &&
               sharedHeight(box, part.former) <= 0 && std::abs(box.center().x() - part.former.center().x()) < near &&
               part.former.width() < about * box.width() && part.place.width() > about * box.width();
    });
}

bool CoverLetters::isFree(const Part& part) const
{
    constexpr int shaded = 24, photo = 40; // of 255
    constexpr double nearlyNone = 0.03, newOutline = 0.002;
    constexpr double drawn = 0.4, byAThird = 1.34; // grain that is as strong as a drawing
    constexpr double air = 0.5;                    // above and below words on a panel, of their size
    constexpr double besidePicture = 0.4;          // and the like, above and below it
    constexpr double besideForm = 0.9;             // of lines below the title, at their side
    const double margin = 0.055 * m_page.width(), atFoot = 0.05 * m_page.height(), clear = 5 * m_scale;
    const double beside = std::max(12 * m_scale, 0.6 * part.size * part.by);
    const QRectF place = grown(part.place, 0.1), former = grown(part.former, 0.1);
    // An unchanged part passes whatever the tests below would say, so one that already stands
    // badly does not hold up the others.
    if (part.place == part.former)
        return true;
    if (m_grain > drawn && part.by > byAThird)
        return false; // it would cover the figure that such a page shows, as the rings of a tree
    // United with the former place, the margins do not forbid room that the text already had.
    if (!(m_drawing.sheet.adjusted(margin, margin, -margin, -atFoot) | former).contains(place) ||
        !m_drawing.order.marks.leaveAir(part.former, part.place, part.size, part.by) || outgrowsPicture(part))
        return false;
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
        if (!m_drawing.isSeen(other) ||
            std::any_of(m_parts.begin(), m_parts.end(), [&](auto& one) { return one.shape == other; }))
            continue;
        const QRectF box = m_drawing.shownBox(other);
        // The box of a slanting line is mostly empty and says little about where the line runs.
        if (shareIn(m_page, box) > wholePage ||
            (m_drawing.isLine(other) && std::min(box.width(), box.height()) > clear))
            continue;
        const double covered = shareIn(former, box);
        if (covered > 0.8 && !isRectangle(at(other)))
            continue; // its colours tell
        // The distance wanted is cut to the one there was: if 12 is wanted but 8 was there, 8 is
        // enough. A text that already touched the box has no gap to keep; for it, the share that
        // overlaps must not grow.
        const double gap = std::max(0.0, gapBetween(former, box)),
                     atSide = std::min(part.kind == Kind::Text && part.shape != title().shape
                                           ? std::max(beside, besideForm * part.size * part.by)
                                           : beside,
                                       gap),
                     above = std::min(std::max(clear, besidePicture * part.size * part.by), gap);
        const double within = std::max(clear, air * part.size * part.by);
        if (covered > 0.8 ? !(box.adjusted(beside, within, -beside, -within) | former).contains(place)
                          : gap > 0 && box.adjusted(-atSide, -above, atSide, above).intersects(place))
            return false;
        if (covered > 0 && covered <= 0.8 && shareIn(place, box) > covered)
            return false;
    }
    if (part.size == 0)
        return true;
    // Found by its address, so `part` has to be an element of m_parts itself and not a copy.
    const int index = int(&part - m_parts.data());
    const QRectF around = part.place.adjusted(-beside, 0, beside, 0);
    if (m_edges[index].areCrossedBy(around))
        return false;
    if (straddlesArt(m_art, m_page, former, place))
        return false;
    const Ground& known = m_grounds[index];
    const bool isOnPanel = m_drawing.liesOnPanel(part.shape); // what shines through it is everywhere there
    // On a panel the share is set to 1, which turns this test off. Elsewhere, a text that stood
    // almost clear of outlines must not reach new ones, beyond what grain may add.
    if (const double outlines = isOnPanel ? 1 : artIn(former, m_page, m_art, faintOutline);
        outlines < nearlyNone && artIn(around, m_page, m_art, faintOutline) > outlines + std::max(newOutline, m_grain))
        return false; // it would leave the cloud or the like that it stands on
    if (m_grain > newOutline && artBelowLines(part, place) > artBelowLines(part, former) + moreArt)
        return false; // such as the joint between two boards
    const Ground found = groundIn(place.adjusted(-beside, 0, beside, 0), at(part.shape).lines.first().ink);
    // Letters that were hard to read may move to where fewer pixels spoil them, even if these are
    // still more than 0.03.
    if (found.unread > nearlyNone && found.unread >= known.unread && !(isOnPanel && known.unread > nearlyNone))
        return false;
    // On such strong edges the limits below would mean little, so the share of art alone decides.
    if (known.edge >= photo)
        return artIn(place, m_page, m_art) <= artIn(former, m_page, m_art) + moreArt;
    const double clearly = comfortable * part.size * part.by;
    // The air grows with the letters, but no more is asked for than was found around the former
    // place.
    if (groundIn(place.adjusted(0, -std::min(clearly, known.above), 0, std::min(clearly, known.below)), {}).edge >
        known.edge + edge)
        return false; // it would sit on what is below it, or hang from what is above
    for (int i = 0; i < 3; ++i)
        if (found.least[i] < known.least[i] - shaded - known.edge ||
            found.most[i] > known.most[i] + shaded + known.edge)
            return false;
    // An even ground with an edge of 5 allows 19, a livelier one of 20 allows 40.
    return found.edge <= known.edge + std::max(edge, known.edge);
}

double CoverLetters::artBelowLines(const Part& part, const QRectF& place) const
{
    constexpr double usual = 1.2, air = 0.15; // a line's height, of its letters' size; what they leave free of it
    // A text 96 high with letters of 40 has 2 lines of 48, and of each the part from 7.2 to 40.8
    // is looked at. The size must not be 0, so isFree() lets rules go before it gets here.
    const int lines = std::max(1, int(std::lround(part.former.height() / (usual * part.size))));
    const double height = place.height() / lines;
    double art = 0;
    for (int line = 0; line < lines; ++line)
        art += artIn({place.left(), place.top() + (line + air) * height, place.width(), (1 - 2 * air) * height}, m_page,
                     m_drawing.bare);
    return art / lines;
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

bool CoverLetters::search(double least)
{
    QVector<QPointF> moves;
    const bool isInLine =
        m_edge == Edge::Middle
            ? std::abs(title().former.center().x() - m_page.center().x()) < 0.02 * m_page.width()
            : m_edge == Edge::Left && (m_drawing.order.marks.beginAt(title().former.left()) || beginsAsAnother());
    const bool isOnPanel = m_drawing.liesOnPanel(title().shape);
    // In steps of 0.02 of the page's width: up to 0.24 to each side where the letters are hard to
    // read, up to 0.08 where the title is in line with nothing, and else none. In line on a panel
    // it stays, however hard to read.
    const int aside = isInLine && isOnPanel ? 0 : m_grounds[m_title].unread > 0.02 ? 12 : isInLine ? 0 : 4;
    const int upOrDown = isOnPanel || m_isInBand || isInRow() ? 0 : 5;
    for (int x = -aside; x <= aside; ++x)
        for (int y = -upOrDown; y <= upOrDown; ++y)
            moves += QPointF(x * 0.02 * m_page.width(), y * 0.02 * m_page.height());
    // Nearest first, as largest() takes the first move that is free; staying in place leads.
    std::stable_sort(moves.begin(), moves.end(), [](const QPointF& one, const QPointF& other) {
        return one.manhattanLength() < other.manhattanLength();
    });
    // On a scale of 1, a title of 25 reaches 54 at 2.16 times its size, which whole steps from 1.6
    // cut to 2.15. One of 80 may grow to 96, 1.2 times its size; that is less than a bold step, so
    // no size is tried for it.
    const double good = std::clamp(goodTitle * m_scale / title().size, boldest, boldestOfSmall);
    const double bold = boldest + step * std::floor((good - boldest) / step);
    const double most = std::clamp(largestTitle * m_scale / title().size, 1.0, bold);
    const QVector<Part> former = m_parts;
    const auto [gain, found] = largest(least, most, moves);
    // largest() leaves its last try in m_parts, so the former parts are put back before the next
    // round.
    m_parts = former;
    title().broken = inTwoLines();
    if (!title().broken.isEmpty()) {
        const double ofAll = least / clearStep; // what all letters may gain together
        // Breaking the title has to gain clearly more than leaving it whole. With `least` at 1.25,
        // `known` is at least 1.18, so the gain has to be above 1.36, and the small lines must
        // have grown too.
        const double known = std::max(gain, ofAll * std::min(ofAll, goodGrowthOfLines));
        const auto [ofBroken, broken] = largest(least, most, moves);
        m_parts = broken;
        if (ofBroken > clearStep * known && growthOfLines() > 1)
            return true;
    }
    m_parts = gain > 0 ? found : former;
    return gain > 0;
}

std::pair<double, QVector<CoverLetters::Part>> CoverLetters::largest(double least, double most,
                                                                     const QVector<QPointF>& moves)
{
    double best = 0;
    QVector<Part> found;
    // The growth of lines counts for 1.3 at most, so once a size falls short even with that, no
    // smaller one can win. The 0.01 takes up the rounding of repeated steps.
    for (double by = most; by > least - 0.01 && by * goodGrowthOfLines > best; by -= step)
        for (const double others : {1.0, 0.5, 0.0})
            for (const QPointF& move : qAsConst(moves)) {
                lay(by, others, move);
                const double gain = by * growthOfLines();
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

// What the title would take in two lines, where its only one is so wide that it can hardly grow; else nothing.
QSizeF CoverLetters::inTwoLines() const
{
    constexpr double wide = 0.5; // of the page
    const SlideShape& shape = at(title().shape);
    const QRectF letters = title().former;
    // lay() fits a stroke or number to the title's new box, and the shape of two lines would
    // distort it.
    const bool goesAlone = std::all_of(m_parts.begin(), m_parts.end(), [](const Part& part) {
        return part.kind == Kind::Text || part.kind == Kind::Rule;
    });
    // A single entry in `lines` may still be shown in several rows, which the height gives away.
    if (!goesAlone || shape.lines.size() != 1 || letters.height() > 1.45 * title().size ||
        letters.width() < wide * m_page.width() ||
        qstrcmp(Inheritance(m_drawing.slide, shape.node).ofFrame("wrap").value(), "none") == 0)
        return {};
    const SlideLine& line = shape.lines.first();
    const std::vector<pugi::xml_node> runs = runsOf(line.paragraph);
    const bool isInCapitals =
        !runs.empty() &&
        qstrcmp(Inheritance(m_drawing.slide, shape.node).ofRun(runs.front(), "cap").value(), "all") == 0;
    // Measured as it is shown, since capitals take more width than the letters stored.
    const QString text = isInCapitals ? line.text.simplified().toUpper() : line.text.simplified();
    const double share = shareInTwoLines(text, {line.face, {}, line.bold});
    return share > 0 ? QSizeF(share * letters.width(), 2 * letters.height()) : QSizeF();
}

// Of the small ones around the title; more than a good step says no more.
double CoverLetters::growthOfLines() const
{
    double growth = 0;
    int lines = 0;
    for (const Part& part : m_parts)
        if (part.kind == Kind::Text && !isOfTitle(part)) {
            // Lines that grow by 1.5 and 1.1 count as (1.3 + 1.1) / 2 = 1.2. A title without small
            // lines gets the full 1.3, so their absence costs it nothing.
            growth += std::min(part.by, goodGrowthOfLines);
            ++lines;
        }
    return lines > 0 ? growth / lines : goodGrowthOfLines;
}

// Where the title can't take a bold step, small lines around it still may.
bool CoverLetters::enlargeLines(double least)
{
    // From 1.2 down to 1, and the first that fits is kept, so the title takes what it can.
    for (double by = boldStep - step; by > 1 - step; by -= step)
        for (const double others : {1.0, 0.75, 0.5}) {
            lay(std::max(1.0, by), others, {});
            // lay() may have shifted the title while it placed the block; all parts move back with
            // it, so its middle stays where it was.
            const double back = title().former.center().y() - title().place.center().y();
            for (Part& part : m_parts)
                part.place.translate(0, back);
            if (std::any_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return part.by >= least; }) &&
                std::all_of(m_parts.begin(), m_parts.end(), [&](auto& part) { return isFree(part); }))
                return true;
        }
    return false;
}

// Where no part takes a bold step, and there are no other texts.
bool CoverLetters::gainMoreByThemselves() const
{
    double gain = 0;
    QSet<int> parts;
    for (const Part& part : m_parts) {
        if (part.by >= boldStep)
            return false;
        // Weighed by the width of the text: 20 wide at 1.2 times its size counts 4, so long lines
        // matter more than short ones.
        gain += (part.by - 1) * widthOf(at(part.shape).text());
        parts += part.shape;
    }
    return std::all_of(m_drawing.body.begin(), m_drawing.body.end(),
                       [&](int shape) { return !at(shape).hasText() || parts.contains(shape); }) &&
           m_drawing.gainOfLetters(m_heights) > gain;
}

void CoverLetters::write(const Part& part)
{
    const int shape = part.shape;
    if (part.size == 0) {
        // A shape that lies on its side has its frame stored unturned, so width and height are
        // swapped around the same middle.
        m_drawing.boxes[shape] =
            liesOnSide(at(shape)) ? centredIn(part.place, part.place.size().transposed()) : part.place;
        return;
    }
    const QRectF box = m_drawing.boxes[shape], inner = m_drawing.withoutInsets(shape, box);
    // What is within the insets grows with the letters; the insets are added again below in their
    // old size.
    QRectF frame = part.broken.isEmpty() ? transformBetween(part.former, part.place).mapRect(inner) : part.place;
    const bool isUnbroken = part.former.height() < 1.45 * part.size * at(shape).lines.size();
    const double spare = isUnbroken ? 0.2 * part.size * part.by : 0; // programs measure letters differently
    const QString align = Inheritance(m_drawing.slide, at(shape).node)
                              .ofParagraph(at(shape).lines.first().paragraph, "algn")
                              .as_string("l");
    // Letters of 40 that grow 1.5 times get 12 to spare, on the side away from their alignment or
    // on both if centred, so that the words do not shift.
    frame.adjust(align == "l" ? 0 : -spare, 0, align == "r" ? 0 : spare, 0);
    m_drawing.boxes[shape] = frame.adjusted(box.left() - inner.left(), box.top() - inner.top(),
                                            box.right() - inner.right(), box.bottom() - inner.bottom());
    m_drawing.letters[shape] = part.place;
    m_drawing.parted.insert(shape);
    m_drawing.raised[shape] = part.by;
    // This and the growth above have to be set for all parts before enlarge() calls raiseLetters()
    // with these heights.
    m_heights[idOf(at(shape).node)] = part.place.height() + 0.6 * part.size * part.by;
}
