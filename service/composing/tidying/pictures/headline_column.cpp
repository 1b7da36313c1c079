/*
 * Finds places where a single headline from the top of the page could stand as a side column, and
 * moves it there. places() first asks mayMove(), then measures the face, searches for calm ground
 * and tries letter sizes against column widths, giving at most one place for a size. set() carries
 * out one such place, in the slide's nodes as well as in the drawing's own records. It uses the
 * m_ground that calmArea() painted, so places() has to run first on the same object.
 */
#include "service/composing/tidying/pictures/headline_column.h"

#include "service/composing/setting/objects.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QPainter>

namespace
{

// In points, on a slide of the usual size.
constexpr double padding = 14;
constexpr double gap = 14;
constexpr double beside = 9;  // the edges of a paper
constexpr double margin = 20; // of the page
constexpr double goodLetters = 32, smallestLetters = 22;

constexpr double leastSize = 0.88; // of its letters
constexpr double widest = 0.36;    // of the page
constexpr double highest = 0.6;    // of the column

} // namespace

HeadlineColumn::HeadlineColumn(Drawing& drawing)
    : m_drawing(drawing)
    , m_column(drawing)
{
    // Without a title m_title stays -1 and still goes into the column's texts; mayMove() then
    // refuses, so places() returns before that index is used.
    const Passages& title = drawing.order.drawing.title;
    if (!title.isEmpty())
        m_title = title.first().parts.first().shape;
    m_column.texts = {m_title};
}

bool HeadlineColumn::mayMove() const
{
    constexpr double headZone = 0.3;
    const Reading& reading = m_drawing.order.drawing;
    // The index is tested first, because later conditions look up shapes and letters by it.
    return m_title >= 0 && reading.title.size() == 1 && !reading.isCover() && reading.head.isEmpty() &&
           reading.grounds.isEmpty() && !m_drawing.bare.isNull() && m_drawing.order.caution < raisesNone &&
           m_drawing.isPlainText(m_title) && !m_drawing.entering.contains(idOf(m_drawing.at(m_title).node)) &&
           m_drawing.letters[m_title].center().y() < headZone * m_drawing.page.height();
}

QRectF HeadlineColumn::calmArea()
{
    constexpr int steps = 72; // of the page's height
    const QRectF &page = m_drawing.page, &words = m_drawing.letters[m_title];
    m_ground = m_drawing.bare;
    const QRect letters =
        transformBetween(page, m_ground.rect()).mapRect(grown(words, 4 * m_drawing.scale)).toAlignedRect() &
        m_ground.rect();
    // One flat colour, picked at the left end of the letters' rectangle at half its height,
    // replaces the headline, so the search below reads an image without it. The painter is a
    // temporary and has finished before CalmGround gets the image.
    QPainter(&m_ground).fillRect(letters, m_ground.pixelColor(letters.left(), letters.center().y()));
    const CalmGround calm(m_ground, page);
    QRectF best;
    // Tops run down to the headline's lower edge, bottoms stay in the last quarter: on a page 540
    // high, steps are 7.5 and bottoms go from 540 to 412.5. Of equal areas the first found stays.
    for (int from = 0; from * page.height() / steps < words.bottom(); ++from)
        for (int to = steps; to > 0.75 * steps; --to) {
            const QRectF strip = calm.strip(from * page.height() / steps, to * page.height() / steps,
                                            words.center().x(), gap * m_drawing.scale);
            if (areaOf(strip) > areaOf(best))
                best = strip;
        }
    return best;
}

// Another face may stand in for the one that is measured.
double HeadlineColumn::faceScale()
{
    constexpr double unknown = 1.05, most = 1.3;
    const QVector<SlideLine>& lines = m_drawing.at(m_title).lines;
    const QRectF& painted = m_drawing.letters[m_title];
    if (lines.size() != 1 || painted.height() > 1.8 * lines.first().size)
        return unknown;
    const SlideLine& line = lines.first();
    const double width = line.size * m_measure.of(line.text, {line.face, {}, line.bold}).width();
    // Painted 330 wide where 300 was measured gives 1.1. A narrower painting counts as 1, so the
    // measured width is never reduced.
    return std::clamp(painted.width() / std::max(1.0, width), 1.0, most);
}

bool HeadlineColumn::keepsWords(double width, double by)
{
    constexpr double leastInLine = 4.5; // letters' sizes
    constexpr int mostRows = 4;
    const QVector<SlideLine>& lines = m_drawing.at(m_title).lines;
    int rows = 0;
    return std::all_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
        const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
        // The line's room in units of its letters' size, less 2% in reserve: 200 points for
        // letters of 20, with by at 1 and a face scale of 1.05, leave about 9.3.
        const double free = 0.98 * width / (std::max(1.0, line.size) * by * m_faceScale);
        rows += measured.linesIn(free);
        // A short line needs no more room than its own width. Rows add up over all lines, so the
        // title as a whole may take four.
        return measured.widestWord() < free && std::min(leastInLine, measured.width()) < free && rows <= mostRows;
    });
}

QVector<HeadlineColumn::Place> HeadlineColumn::places()
{
    constexpr double step = 0.06;
    if (!mayMove())
        return {};
    // keepsWords() divides by this, so it has to be set before the sizes are tried.
    m_faceScale = faceScale();
    const double scale = m_drawing.scale, size = std::max(1.0, m_drawing.at(m_title).size());
    const QRectF area = calmArea(), &page = m_drawing.page;
    if (area.isEmpty() || m_drawing.bandBelow(m_title, m_drawing.order.inks.groundOf(area)).isEmpty())
        return {};
    const QRectF inner = area & grown(page, -margin * scale);
    // Where the page's margin has not cut the area, its own edge is the limit and gets extra
    // distance; a side cut by the margin has enough already.
    const auto clear = [&](double found, double own) { return found == own ? beside * scale : 0; };
    // The column reaches the page's edges unless there is art, or a paper with edges of its own.
    const bool isPage = area.left() < 1 && area.top() < 1 && area.bottom() > page.bottom() - 1;
    const QRectF within = inner.adjusted(clear(inner.left(), area.left()), clear(inner.top(), area.top()),
                                         -clear(inner.right(), area.right()), -clear(inner.bottom(), area.bottom()));
    const bool isRight = m_drawing.at(m_title).text().isRightToLeft();
    QVector<Place> found;
    // Letters of 20 start at 1.6 times their size, those of 32 or more at 1. Below 1 the search
    // ends once they would fall under 22 points.
    for (double by = std::clamp(goodLetters * scale / size, 1.0, 1.8); by >= leastSize; by -= step) {
        if (by < 1 && by * size < smallestLetters * scale)
            break;
        // Narrowest column first; the break after the first fit leaves the widest remainder for
        // the pictures at this letter size.
        for (double share = 0.2; share <= widest; share += 0.01) {
            const double width = share * page.width(), free = width - 2 * padding * scale;
            if (!keepsWords(free, by) || m_column.heightIn(free, by) > highest * within.height())
                continue;
            // Both start as whole areas and are then divided: with a scale of 1, a panel from 20
            // to 220 lets the rest begin at 234. For right-to-left titles the sides are swapped.
            Place place{isPage ? area : within, within, by, isPage};
            place.panel.setWidth(width);
            if (isRight)
                place.panel.moveRight(isPage ? area.right() : within.right());
            if (isRight)
                place.beside.setRight(place.panel.left() - gap * scale);
            else
                place.beside.setLeft(place.panel.right() + gap * scale);
            found += place;
            break;
        }
    }
    return found;
}

void HeadlineColumn::set(const Place& place, const QRectF& pictures)
{
    const QRectF panel =
        place.isPage ? place.panel : QRectF(place.panel.left(), pictures.top(), place.panel.width(), pictures.height());
    // The drawing's ground and its inks are renewed from the same image, so that both describe the
    // page without the headline in its old place.
    m_drawing.bare = m_ground;
    m_drawing.order.inks = Inks(m_drawing.order.inks.theme(), m_drawing.page.size(), m_ground);
    m_drawing.order.inks.takeColoursOf(m_drawing.content);
    const pugi::xml_node title = m_drawing.at(m_title).node;
    const QRectF inner = grown(panel, -padding * m_drawing.scale);
    const double height = m_column.heightIn(inner.width(), place.by);
    m_column.set(m_title, inner, place.by, true);
    m_drawing.letters[m_title] = centredIn(inner, {inner.width(), height});
    setBox(title, m_drawing.boxes[m_title]);
    scaleLetters(m_drawing.slide, title, place.by);
    m_drawing.headArea = panel;
}
