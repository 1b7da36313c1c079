#include "service/composing/tidying/covers/coversetter.h"

#include "service/composing/tidying/page_marks.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

using Kind = SlideShape::Kind;

namespace
{

constexpr double leastShare = 0.8; // of the page's width, for a band
constexpr double leastAround = 0.45;
constexpr double leastHeight = 0.38;
constexpr double clearOfBars = 0.125, bold = 0.02; // of the page's height; fine lines may be nearer
constexpr double nearTitle = 0.06;                 // too
constexpr double highestBand = 0.5;                // too; a page that is nearly full looks cut off
constexpr double leastBand = 0.36;                 // of the page's height, so that sections of one deck come out alike

} // namespace

CoverSetter::CoverSetter(Drawing& drawing, Heights& heights, const QVector<QRectF>& rules,
                         const QVector<double>& others)
    : m_drawing(drawing)
    , m_heights(heights)
    , m_scale(drawing.scale)
    , m_page(drawing.page)
    , m_pageRules(rules)
    , m_others(others)
    , m_ground(drawing.bare, drawing.page)
{
}

bool CoverSetter::run(bool isEmptyPage)
{
    if (!collect())
        return false;
    return isEmptyPage ? fill() : fillAboveArt() || layBand();
}

bool CoverSetter::layBand()
{
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    if (!m_ground.hasNoEdgeIn(title) || m_ground.heightAround(title) < leastHeight * m_page.height())
        return false; // it has a band
    if (isNearBar(title, nearTitle, 0))
        return false; // it stands on a line, which would be left alone
    const QRectF around = m_ground.strip(title.top(), title.bottom(), title.center().x(), 0);
    const bool isAnchored = around.left() < 1 || around.right() > m_page.width() - 1;
    if (around.width() < (isAnchored ? leastAround : leastShare) * m_page.width())
        return false; // it stands in a drawing
    const std::optional<Colours> colours = coloursOn(title);
    if (!colours)
        return false;
    m_colours = *colours;
    Band best;
    for (const double more : isDarkAndBare() ? QVector<double>{1.3, 1.15, 1} : QVector<double>{1}) {
        m_more = more;
        best = bestBand();
        if (best.score > 0)
            break;
    }
    m_margin = best.margin;
    if (best.score <= 0 || isNearBar(best.box, clearOfBars, bold))
        return false;
    m_words = best.words;
    if (!endWithUpright(best))
        return false;
    // There may be more room than was needed.
    if (setSizes(columnIn(best.box).width()) && heightOf(0, best.texts) + 32 * m_scale < best.box.height())
        best.words = m_words;
    return paint(best);
}

// A line of the page at the band's side is its edge, or would stick out above and below it.
bool CoverSetter::endWithUpright(Band& band) const
{
    constexpr double near = 8, leastPadding = 10; // points
    constexpr double lowest = 0.95;               // of the page's height
    for (const QRectF& line : m_drawing.order.marks.uprights()) {
        if (!grown(line, near * m_scale).intersects(band.box) || line.height() > highestBand * m_page.height())
            continue;
        const double words = heightOf(0, band.texts), names = heightOf(band.texts, m_words.size());
        if (words + 2 * leastPadding * m_scale > line.height() ||
            line.bottom() + belowBand * m_scale + names > lowest * m_page.height())
            return false;
        band.box.setTop(line.top());
        band.box.setBottom(line.bottom());
    }
    return true;
}

CoverSetter::Band CoverSetter::bestBand()
{
    Band best;
    for (const double margin : {1.0, 0.75, 0.5}) {
        if (best.score > 0 && best.added <= 0)
            break;
        m_margin = margin;
        for (const double share : {1.0, 0.85, 0.7, leastAround})
            for (const int inBand : {inBandAtFirst(), int(m_words.size())})
                for (const double least : {leastBand, 0.0})
                    findBand(share * m_page.width(), inBand, least * m_page.height(), best);
    }
    return best;
}

int CoverSetter::lowestOn(const QRectF& panel) const
{
    int lowest = -1;
    for (int shape = 0; shape < m_drawing.content.shapes.size() && lowest < 0; ++shape)
        if (at(shape).group < 0 && !at(shape).isHidden && m_drawing.boxes[shape].intersects(panel) &&
            isAmongWords(shape))
            lowest = shape;
    return lowest;
}

bool CoverSetter::isAmongWords(int shape) const
{
    return std::any_of(m_words.begin(), m_words.end(), [&](auto& words) { return words.shape == shape; });
}

// What lies above the lowest of the words, such as a card, would hide a panel below them.
bool CoverSetter::wouldBeHidden(const QRectF& panel) const
{
    constexpr double least = 0.02; // of the panel
    const int lowest = lowestOn(panel);
    for (int shape = lowest + 1; lowest >= 0 && shape < m_drawing.content.shapes.size(); ++shape)
        if (const SlideShape& one = at(shape);
            one.group < 0 && !one.isHidden && (one.isPainted || one.kind != Kind::Text) && !m_rules.contains(shape) &&
            !m_badge.contains(shape) && !isAmongWords(shape) && !one.node.child("p:spPr").child("a:noFill") &&
            shareIn(panel, one.bounds()) > least)
            return true;
    return false;
}

// Pictures, drawings and other words that lie below the title, such as a logo on a photo, would vanish under a panel.
bool CoverSetter::wouldHide(const QRectF& panel) const
{
    constexpr double mostOfIt = 0.5;
    for (int shape = 0; shape < m_words[m_title].shape && panel != m_page; ++shape)
        if (const SlideShape& one = at(shape);
            one.group < 0 && !one.isHidden && (one.hasText() || (one.kind != Kind::Text && one.kind != Kind::Line)) &&
            !m_badge.contains(shape) && !isAmongWords(shape) && shareIn(m_drawing.shownBox(shape), panel) > mostOfIt)
            return true;
    return false;
}

void CoverSetter::findAxis()
{
    constexpr double nearMiddle = 0.04, atSide = 0.16; // of the page's width
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    const double width = m_page.width();
    const QString align = m_drawing.alignmentOnCover(m_words[m_title].shape);
    if (m_badge.isEmpty() && align != "ctr") // as the deck's layout has it
        m_align = align == "r" ? "r" : "l";
    else if (m_badge.isEmpty() && std::abs(title.center().x() - width / 2) > nearMiddle * width)
        m_align = title.left() < atSide * width ? "l" : title.right() > (1 - atSide) * width ? "r" : "ctr";
    if (m_align == QLatin1String("l") && title.left() > sideMargin * m_scale / 2)
        m_side = title.left(); // in line with the deck's other slides
}

int CoverSetter::inBandAtFirst() const
{
    const int next = m_title + 1;
    const auto isOneLine = [&](int words) { return at(m_words[words].shape).lines.size() == 1; };
    const bool hasEqual =
        next + 1 < m_words.size() && isOneLine(next + 1) && std::abs(m_words[next].size - m_words[next + 1].size) < 0.5;
    return next < m_words.size() && isOneLine(next) && !hasEqual ? next + 1 : next;
}

// One that stops short of the right edge looks like a mistake.
bool CoverSetter::reachesEdges(const QRectF& band) const
{
    return band.right() > m_page.width() - 1 && band.width() > leastShare * m_page.width();
}

bool CoverSetter::isNearBar(const QRectF& used, double near, double thinnest) const
{
    const double high = near * m_page.height();
    const int pixels = std::max(1, int(thinnest * m_drawing.bare.height()));
    return m_drawing.barIn(used.adjusted(0, -high, 0, high), pixels).isValid();
}

QRectF CoverSetter::stripAt(double top, double bottom) const
{
    const QRectF title = m_drawing.letters[m_words[m_title].shape];
    const double none = m_page.width(); // art without a straight edge leaves no room: a band would look cut off there
    QRectF strip = m_ground.strip(top, bottom, title.center().x(), none);
    if (strip.left() < 2 * m_scale) // pages may have a fine edge of their own
        strip.setLeft(0);
    return strip;
}

void CoverSetter::findBand(double width, int inBand, double least, Band& best)
{
    constexpr double farthest = 0.12;               // from the middle or the title's place, of the page's height
    constexpr double lowest = 0.95, highest = 0.06; // of the page's height
    constexpr double near = 0.08;                   // too
    constexpr double aroundBand = 16;               // points to art above and below it
    constexpr double clear = 12;                    // and between names and the page's art
    const double padding = (least > 0 ? 28 : 18) * m_scale, height = m_page.height();
    const double column = columnIn({0, 0, width, 1}).width();
    const QColor panel = m_drawing.order.inks.theme().color(m_colours.panel);
    if (!setSizes(column) || !std::all_of(m_words.begin(), m_words.begin() + inBand,
                                          [&](const Words& words) { return mayStandOn(panel, words); }))
        return;
    const double band = std::max(heightOf(0, inBand) + 2 * padding, least);
    if (band > highestBand * height)
        return;
    const double names = inBand < m_words.size() ? heightOf(inBand, m_words.size()) + belowBand * m_scale : 0;
    double widest = 0;
    for (int i = inBand; i < m_words.size(); ++i)
        widest = std::max(widest, widthOf(m_words[i], column));
    const double badge = heightOfBadge();
    const double ideal = 0.5 * (height - badge - band - names) + badge;
    const int added = rowsIn(m_words[m_title], column, m_words[m_title].by) - m_words[m_title].rows;
    if (added > 1)
        return;
    const double place = m_drawing.letters[m_words[m_title].shape].center().y() - band / 2;
    for (double by = -0.3 * height; by < 0.3 * height; by += 4 * m_scale) {
        const double top = ideal + by;
        if (std::min(std::abs(by), std::abs(top - place)) > farthest * height)
            continue;
        if (top - badge < highest * height || top + band + names > lowest * height)
            continue;
        const double room = aroundBand * m_scale;
        const QRectF strip = stripAt(top - room, top + band + room).adjusted(0, room, 0, -room);
        const QRectF used(0, top, m_page.width(), band + names);
        const double score = strip.width() / m_page.width() - 2 * std::abs(by) / height +
                             (inBand < m_words.size() ? 0.1 : 0) + (least > 0 ? 0.1 : 0) - 0.1 * std::max(0, added) -
                             0.1 * (1 - m_margin);
        if (!std::all_of(m_pageRules.begin(), m_pageRules.end(),
                         [&](const QRectF& rule) { return strip.contains(grown(rule, 0.1) & m_page); }))
            continue; // some of it would be left alone
        if (!reachesEdges(strip) || strip.width() < width - 1 || score <= best.score || isNearBar(used, near, 0) ||
            wouldHide(strip))
            continue;
        QRectF below(columnIn(strip).left(), strip.bottom(), widest, names);
        if (m_align != QLatin1String("l"))
            below.moveRight(columnIn(strip).right());
        if (m_align == QLatin1String("ctr"))
            below.moveLeft(strip.center().x() - widest / 2);
        below = grown(below, clear * m_scale);
        if (!leavesRoomForKept(strip, names == 0 ? QRectF() : below))
            continue;
        if (names == 0 || m_ground.hasNoEdgeIn(below))
            best = {strip, inBand, score, m_words, m_margin, added};
    }
}

// Of the band and of the names below it. What stood above or below the title still does.
bool CoverSetter::leavesRoomForKept(const QRectF& band, const QRectF& names) const
{
    const double title = m_drawing.letters[m_words[m_title].shape].center().y();
    return std::none_of(m_kept.begin(), m_kept.end(), [&](int kept) {
        const QRectF box = grown(m_drawing.shownBox(kept), 0.1); // also a line
        return box.intersects(band) || box.intersects(names) ||
               (box.center().y() < title) != (box.center().y() < band.center().y());
    });
}

bool CoverSetter::fill()
{
    return setSizes(m_page.width() - 2 * sideMargin * m_scale) &&
           heightOf(0, m_words.size()) < 0.86 * m_page.height() && paint({m_page, int(m_words.size()), 1, m_words});
}
