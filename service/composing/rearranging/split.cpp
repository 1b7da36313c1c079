/*
 * Puts a slide's words on a painted panel and gives the figures the room that this leaves. The
 * methods that return a list of Split only propose panels and places; takeBest has placeFigures
 * and setLetters fill in the rest, drops what fails a test and keeps the highest merit. Up to
 * there the drawing is only measured, and setFigures and setTexts change it once an arrangement
 * and a look for it are found. The proposals come in an order of preference, so most kinds are
 * tried only while nothing before them has passed. Words, figures and their boxes are shared
 * through the base class, and collect() has to succeed before anything reads them.
 */
#include "service/composing/rearranging/photo_row.h"
#include "service/composing/rearranging/split_ground.h"
#include "service/composing/rearranging/words_and_figures.h"

#include "service/composing/objects.h"
#include "service/composing/workpiece.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double usualPadding = 26, leastPadding = 18, thinPadding = 11, leastBeside = 14, besidePhoto = 22;
// Indexed by step % 3 in the loops below, so that one counter runs through widths and paddings
// together. A change in their number has to be made in those loops too.
constexpr double paddings[] = {usualPadding, leastPadding, thinPadding};
// Like the paddings it is multiplied by m_scale wherever it is used, so that slides of other sizes
// keep the same proportions.
constexpr double gap = 15;
constexpr int few = 80; // letters

// AtSide is a panel at the left or right that the ground shapes, Across a strip over the page's
// whole width above or below the figures. In a Block the panel shares a box with the figures, or
// stands beside figures that stay in place.
enum class Form { AtSide, Across, Block };

// One candidate. Its proposer sets form, padding, panel and place; placeFigures adds figures and
// scale and may still change the panel; setLetters adds raised and merit. Empty figures mean that
// nothing was found, which is what arrange() and run() test.
struct Split {
    Form form = Form::AtSide;
    QRectF panel;
    QRectF place;            // that it leaves for the figures
    bool keeps = false;      // figures, which only move there
    // The y of the headline's lower edge; 0 means that the panel leaves the headline out. Words
    // then begin below this line, see innerOf.
    double below = 0;        // the headline, where the panel takes it in
    QVector<QRectF> figures; // their new boxes; of a drawing one for the whole
    PhotoRow::Frames photos; // that fill their place
    bool fills = false;      // with them
    bool isWhole = false;    // page: panel and photos leave nothing of it
    QRectF card;             // also below them, where it holds their captions
    double padding = 0;
    // Factor for the size of the letters, chosen by setLetters; 1 leaves them as they are.
    double raised = 1;
    double scale = 1; // of the figures
    // So low that the first candidate with a real merit beats an empty Split.
    double merit = -1e9;

    // What is really coloured, and so what has to stay clear of the art and needs a look: the card
    // where there is one, since it reaches beyond the panel and under the photos.
    const QRectF& painted() const { return card.isNull() ? panel : card; }
    // Both hold only for what inPlace() proposes: besideKept() also keeps the figures, but with
    // the form AtSide.
    bool isInPlace() const { return keeps && form == Form::Block; }
};

class Splitter : WordsAndFigures
{
public:
    Splitter(Drawing& drawing, Heights& heights)
        : WordsAndFigures(drawing, heights)
    {
    }

    // Returns false before setFigures and setTexts where there is no arrangement or no look for
    // it, so the caller can go on to something else.
    bool run()
    {
        if (m_drawing.bare.isNull() || m_drawing.order.caution >= keepsPlaces || !collect())
            return false;
        // Needs the figures that collect() has found, and has to come before arrange(), which
        // chooses its proposals by whether there are photos.
        m_photos = PhotoRow::among(m_drawing, m_figures);
        const Split best = arrange();
        // Only the winner is asked for a look. If it gets none, the whole attempt ends; the second
        // best isn't tried.
        const QString look = best.figures.isEmpty() ? QString() : lookOf(best.painted());
        if (look.isEmpty())
            return false;
        setFigures(best);
        setTexts(best, look);
        return true;
    }

private:
    // The words alone would leave it, with a panel that begins below it.
    bool isHeadlineBeside() const
    {
        // True where the middle of the headline's letters lies lower than the top of the figures,
        // so that it stands next to them and not above.
        const Passages& title = m_drawing.order.drawing.title;
        return standBeside() && !title.isEmpty() &&
               lettersOf(title.first().parts.first().shape).center().y() > m_shown.top();
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    Split arrange()
    {
        const SplitGround ground(m_drawing.bare, m_drawing.page);
        const bool isLeft = isTextLeft();
        QRectF room = m_drawing.room;
        // The panel begins a little below the headline: at a scale of 1 by 0.6 * 15 = 9 points.
        if (!m_headline.isNull())
            room.setTop(std::max(room.top(), m_headline.bottom() + 0.6 * gap * m_scale));
        Split best;
        if (room.isEmpty())
            return best;
        // Shrunk by 1, so that figures which just touch the page's edge count as being at it.
        const bool isAtEdge = !grown(m_drawing.page, -1).contains(m_shown); // where it stays
        // Photos come first, as they can be cut to fill their place. They may run to the page's
        // edges only without captions; with captions the last resort is a card that holds photos
        // and captions together. That card has to be there from the start, so it is left out where
        // the words enter later.
        if (m_photos && standBeside() && !isAtEdge) {
            if (m_photos->captions().isEmpty())
                takeBest(best, besideFullPhotos(ground, room, isLeft));
            if (best.figures.isEmpty())
                takeBest(best, inPhotoBlock(room, isLeft, false));
            if (best.figures.isEmpty() && !m_photos->captions().isEmpty() && !entersLater(m_column.texts.first()))
                takeBest(best, inPhotoBlock(room, isLeft, true));
        }
        // The second round gives up the deck's margin beside the panel, and only runs where the
        // first found nothing.
        for (const bool keepsMargin : {true, false})
            if (best.figures.isEmpty() && !(m_photos && isOnSheet()))
                takeBest(best, atSide(ground, room, isLeft, keepsMargin));
        // Not bound to an empty best: words above or below the figures may become a column or stay
        // a strip, and the two compete by merit.
        if (!standBeside())
            takeBest(best, across(ground, room));
        // From here on each kind is a fallback. What an earlier kind has found stands, even if a
        // later one would have more merit.
        if (best.figures.isEmpty())
            takeBest(best, inBlock(room, isLeft));
        if (best.figures.isEmpty())
            takeBest(best, besideKept(ground, room, isLeft));
        // First a panel exactly as high as the drawing, then one that may reach further up and
        // down.
        for (const bool isLevel : {true, false})
            if (best.figures.isEmpty())
                takeBest(best, inPlace(room, isLeft, isLevel));
        return best;
    }

    // The order of the tests matters. placeFigures has to come before isHeavy and hidesArt, since
    // it may change the panel and fills in the boxes they look at, and before setLetters, which
    // reads the scale. Of two candidates with equal merit the earlier stays.
    void takeBest(Split& best, const QVector<Split>& all)
    {
        // A headline beside the figures would be cut off from its words, so then a panel has to
        // take it in, or nothing may move at all.
        const bool partsHeadline = isHeadlineBeside();
        for (Split tried : all)
            if ((tried.below > 0 || !partsHeadline || tried.isInPlace()) && !jutsOut(tried) && placeFigures(tried) &&
                !isHeavy(tried) && !hidesArt(tried) && setLetters(tried) && tried.merit > best.merit)
                best = tried;
    }

    // Before a headline above it, with which the words have begun. It may hang from a band behind the headline.
    bool jutsOut(const Split& tried) const
    {
        constexpr double visible = 1.3; // contrast
        const Passages& title = m_drawing.order.drawing.title;
        // The question arises only for a panel at the sheet's left edge that leaves the headline
        // out.
        if (title.isEmpty() || !isBelowHeadline(tried) || tried.below > 0 || !m_drawing.keepsLeft(m_words) ||
            entersLater(m_column.texts.first())) // with the panel, which can't hold the headline
            return false;
        // The strip from the sheet's left edge to the headline's first letter. If its ground looks
        // like the one under the panel, there is no band for the panel to hang from, and it would
        // stick out to the left of the headline.
        const QRectF& words = lettersOf(title.first().parts.first().shape);
        const QRectF before(m_drawing.sheet.left(), words.top(), words.left() - m_drawing.sheet.left(), words.height());
        const Inks& inks = m_drawing.order.inks;
        return contrast(inks.groundOf(before), inks.groundOf(tried.panel)) < visible;
    }

    // A narrow panel with few words on it outweighs all else.
    bool isHeavy(const Split& tried) const
    {
        // On a page 960 wide this is 336: a panel of 330 with 79 letters is turned down, with 80
        // letters it passes.
        constexpr double narrow = 0.35; // of the page
        return tried.form != Form::Across && tried.panel.width() < narrow * m_drawing.page.width() &&
               lettersInAll() < few;
    }

    // The painted area may go up to the art, while moved pictures and captions have to keep 8
    // points away from it. Figures that keep their size, and drawings that aren't pictures, are
    // not tested for that distance.
    bool hidesArt(const Split& tried) const
    {
        const double clear = 8 * m_scale;
        const auto isNearArt = [&](const QRectF& box) { return m_drawing.art.isHiddenBy(grown(box, clear)); };
        const QVector<QRectF> moved =
            (m_arePictures || tried.fills) && !tried.keeps ? tried.figures + tried.photos.captions : QVector<QRectF>();
        return m_drawing.art.isHiddenBy(tried.painted()) || std::any_of(moved.begin(), moved.end(), isNearArt);
    }

    // Such as a torn piece of paper, whose edges a panel would run over.
    bool isOnSheet() const { return m_drawing.sheet != m_drawing.page; }

    // What stands beside a panel with the headline is as far from this as from the page's edge: by the deck's margin,
    // or by less.
    QVector<Split> atSide(const SplitGround& ground, const QRectF& room, bool isLeft, bool keepsMargin)
    {
        const double between = gap * m_scale;
        // On a sheet the panel keeps a gap from its edges; on a bare page it may run up to them.
        const QRectF sheet = isOnSheet() ? grown(m_drawing.sheet, -between) : m_drawing.sheet;
        // Figures that already run over the edge away from the words go on doing so, and then need
        // no gap there.
        const bool bleeds = isLeft ? m_shown.right() > sheet.right() - 1 : m_shown.left() < sheet.left() + 1;
        const double outside = bleeds ? 0 : between;
        QVector<Split> found;
        // 21 widths with three paddings each: steps 0 to 2 take 0.24 of the sheet's width, steps
        // 60 to 62 take 0.24 + 0.02 * 20 = 0.64.
        for (int step = 0; step < 63; ++step) {
            const double width = (0.24 + 0.02 * (step / 3)) * sheet.width();
            Split tried;
            tried.padding = paddings[step % 3] * m_scale;
            const QRectF part(isLeft ? sheet.left() : sheet.right() - width, room.top(), width, room.height());
            tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top());
            if (!reachesFoot(tried.panel))
                continue;
            // Has to come before the place is worked out: a panel that takes in the headline
            // begins at 0, and the figures may then rise to one gap below the page's top.
            takeInTitle(tried, ground);
            tried.place = {
                QPointF(isLeft ? tried.panel.right() + between : sheet.left() + outside,
                        std::min(room.top(), tried.panel.top() + between)),
                QPointF(isLeft ? sheet.right() - outside : tried.panel.left() - between,
                        std::min(sheet.bottom() - between, std::max(room.bottom(), tried.panel.bottom() - between)))};
            // Where the headline goes into the panel, the place may be wider than the headline's
            // line. To keep the margin, the side next to the panel moves in as well: on a sheet
            // that ends at 960, with a line that ends at 920 and a gap of 15, by 960 - 920 - 15 =
            // 25, which with the gap makes 40 on both sides.
            const QRectF inLine = m_drawing.inLineWithHeadline(tried.place, m_shown);
            if (tried.below <= 0 || bleeds)
                tried.place = inLine;
            else if (keepsMargin)
                tried.place = isLeft ? inLine.adjusted(sheet.right() - inLine.right() - outside, 0, 0, 0)
                                     : inLine.adjusted(0, 0, sheet.left() + outside - inLine.left(), 0);
            withinGround(tried, ground, room);
            found += tried;
        }
        return found;
    }

    // Or the line of footers. What ends above something else looks cut off.
    bool reachesFoot(const QRectF& panel) const
    {
        // On a sheet 540 high that begins at 0, the panel has to end below 467.1.
        constexpr double foot = 0.865; // of the page
        return panel.bottom() > m_drawing.sheet.top() + foot * m_drawing.sheet.height();
    }

    // Wide pictures leave more room above or below them.
    QVector<Split> across(const SplitGround& ground, const QRectF& room)
    {
        const QRectF page = m_drawing.page;
        // On a page 960 wide, up to 19.2 off the edge still counts as reaching it. The figures
        // bleed only if they do so on both sides.
        const auto reaches = [&](double edge, double shown) { return std::abs(edge - shown) < 0.02 * page.width(); };
        const bool bleeds = reaches(page.left(), m_shown.left()) && reaches(page.right(), m_shown.right());
        const double between = gap * m_scale, beside = bleeds ? 0 : between;
        // The strip stays on the side of the figures where the words have been.
        const bool isAbove = m_words.center().y() < m_shown.center().y();
        QVector<Split> found;
        // 15 heights with two paddings each, from 0.08 to 0.08 + 0.025 * 14 = 0.43 of the room's
        // height. The widest padding is left out, as it would take too much of so low a strip.
        for (int step = 0; step < 30; ++step) {
            const double height = (0.08 + 0.025 * (step / 2)) * room.height();
            Split tried;
            tried.form = Form::Across;
            tried.padding = (step % 2 == 0 ? leastPadding : thinPadding) * m_scale;
            const QRectF part(0, isAbove ? room.top() : room.bottom() - height, page.width(), height);
            tried.panel = ground.panelFrom(part, m_headline.isNull() ? 0 : room.top(), isAbove, !isAbove);
            if (tried.panel.isEmpty())
                continue;
            // A strip above leaves what is between it and the page's foot, a strip below what is
            // between the room's top and itself.
            tried.place =
                QRectF(QPointF(beside, isAbove ? tried.panel.bottom() + between : room.top()),
                       QPointF(page.right() - beside, isAbove ? page.bottom() - between : tried.panel.top() - between));
            if (!bleeds)
                tried.place = m_drawing.inLineWithHeadline(tried.place, m_shown);
            withinGround(tried, ground, room);
            found += tried;
        }
        return found;
    }

    // Figures that are large already stay so, and at most move away from the words.
    QVector<Split> besideKept(const SplitGround& ground, const QRectF& room, bool isLeft)
    {
        const QRectF page = m_drawing.page;
        const double between = gap * m_scale, margin = between / 2;
        // How far the figures can move away from the words before they come within half a gap of
        // the page's edge. It is negative where they are nearer already, and then they don't move.
        const double free = isLeft ? page.right() - margin - m_shown.right() : m_shown.left() - margin;
        QVector<Split> found;
        constexpr double large = 0.12; // of the page
        const double area = std::accumulate(m_figures.begin(), m_figures.end(), 0.0, [&](double sum, int figure) {
            return sum + areaOf(m_drawing.shownBox(figure));
        });
        // Pictures that together cover less than 12% of the page are too small to be left at their
        // size. Drawings of other kinds are let through at any size.
        if (!standBeside() || isOnSheet() || (m_arePictures && area < large * areaOf(page)))
            return found;
        const bool isFlush = m_arePictures && fillsSide(isLeft);
        // One counter for three choices: step / 9 moves the figures by none, half or all of the
        // free way, step / 3 % 3 sets the distance to the panel, and step % 3 the padding. At a
        // scale of 1 the distance is 15 * 4 / 5 = 12, then 15, then 18 points.
        for (int step = 0; step < 27; ++step) {
            const double away = std::max(0.0, free) * (step / 9) / 2,
                         clear = isFlush ? 0 : between * (4 + step / 3 % 3) / 5;
            Split tried;
            tried.keeps = true;
            tried.padding = paddings[step % 3] * m_scale;
            tried.place = m_shown.translated(isLeft ? away : -away, 0);
            // Begins with the page's full width and is then cut off at the near side of the
            // figures.
            QRectF part(0, room.top(), page.width(), room.height());
            if (isLeft)
                part.setRight(tried.place.left() - clear);
            else
                part.setLeft(tried.place.right() + clear);
            // Figures that stay where they are need no free ground; moved ones do.
            if (!part.isValid() || (away > 0 && !ground.isFree(tried.place)))
                continue;
            tried.panel =
                isFlush ? belowHeadlineIn(part, ground) : ground.panelFrom(part, m_headline.isNull() ? 0 : room.top());
            // The place is shrunk by 1, so that a panel which just meets the figures isn't taken
            // for one that overlaps them.
            if (tried.panel.isEmpty() || tried.panel.intersects(grown(tried.place, -1)) || !reachesFoot(tried.panel))
                continue;
            takeInTitle(tried, ground);
            // Lets setLetters accept a panel that the words fill far less, since nothing of the
            // page is left bare.
            tried.isWhole = isFlush;
            found += tried;
        }
        return found;
    }

    // On a bare page, which it takes down to the foot; `takeInTitle` adds the rest.
    QRectF belowHeadlineIn(QRectF part, const SplitGround& ground) const
    {
        // Returns an empty box without a headline or where the ground above isn't bare;
        // besideKept() then drops the candidate.
        const Passages& title = m_drawing.order.drawing.title;
        const QRectF words = title.isEmpty() ? QRectF() : lettersOf(title.first().parts.first().shape);
        part.setTop(words.bottom());
        part.setBottom(m_drawing.page.bottom());
        return !title.isEmpty() && ground.isBareAbove(part.bottom(), words) ? part : QRectF();
    }

    // Up to the page's edges: a panel beside them joins them there.
    bool fillsSide(bool isLeft) const
    {
        // Grown by 1 to forgive small differences: on a page 540 high, pictures that end at 539.5
        // count as reaching the foot, those that end at 538 don't. The side towards the words
        // isn't looked at.
        const QRectF shown = grown(m_shown, 1), &page = m_drawing.page;
        return shown.top() < page.top() && shown.bottom() > page.bottom() &&
               (isLeft ? shown.right() > page.right() : shown.left() < page.left());
    }

    // The deck's art takes the edges: pictures and a panel of their height make one block.
    QVector<Split> inBlock(const QRectF& room, bool isLeft)
    {
        // Stays 4% of the page's height away from its edges, which is 21.6 on a page 540 high.
        const QRectF free = belowOrnaments(m_drawing.inLineWithHeadline(
            room & grown(m_drawing.page, -0.04 * m_drawing.page.height()), m_words | m_shown));
        QVector<Split> found;
        // 20 widths with three paddings each, from 0.22 to 0.22 + 0.02 * 19 = 0.6 of the page's
        // width.
        for (int step = 0; step < 60; ++step) {
            const double width = (0.22 + 0.02 * (step / 3)) * m_drawing.page.width();
            Split tried;
            tried.form = Form::Block;
            tried.padding = paddings[step % 3] * m_scale;
            // Panel and place share an edge and together make up the free box. Only joinPanel or
            // placePhotos finds their final height, when the size of the figures is known.
            tried.panel = {isLeft ? free.left() : free.right() - width, free.top(), width, free.height()};
            tried.place = isLeft ? free.adjusted(width, 0, 0, 0) : free.adjusted(0, 0, -width, 0);
            if (tried.place.width() > 0)
                found += tried;
        }
        return found;
    }

    // Panel and photos share the page up to its edges.
    QVector<Split> besideFullPhotos(const SplitGround& ground, const QRectF& room, bool isLeft)
    {
        QVector<Split> found;
        if (isOnSheet())
            return found;
        // Takes over the panels of atSide(), with their headline and padding, and only replaces
        // the place: all of the page beside the panel, at the panel's height and without a gap.
        for (Split tried : atSide(ground, room, isLeft, true)) {
            tried.fills = true;
            tried.place = m_drawing.page;
            tried.place.setTop(tried.panel.top());
            tried.place.setBottom(tried.panel.bottom());
            if (isLeft)
                tried.place.setLeft(tried.panel.right());
            else
                tried.place.setRight(tried.panel.left());
            if (ground.isFree(tried.place))
                found += tried;
        }
        return found;
    }

    // Or the room between its margins, as one block.
    QVector<Split> inPhotoBlock(QRectF room, bool isLeft, bool isOneCard)
    {
        constexpr double lowest = 0.6, step = 0.08;            // of the room
        constexpr double leastStrip = 8, strip = 12, most = 5; // below the captions, in points; steps
        // Measured from the headline's letters and not from its box, which may end lower or higher
        // than they do.
        room.setTop(std::max(room.top(), belowHeadline() + gap * m_scale));
        room.setLeft(std::min({room.left(), m_words.left(), m_shown.left()})); // as far as anything stands there
        room.setRight(std::max({room.right(), m_words.right(), m_shown.right()}));
        QVector<Split> found;
        for (Split tried : inBlock(room, isLeft)) {
            // The height that there is, and the height that the row of photos asks for at this
            // width.
            const double all = tried.place.height(), whole = m_photos->heightIn(tried.place.width());
            QVector<double> heights;
            // A card is higher than the photos and their captions need, by 8, 20, 32, 44 or 56
            // points at a scale of 1, so that a strip of it shows below the captions.
            for (int i = 0; isOneCard && i < most; ++i)
                heights += whole + (leastStrip + i * strip) * m_scale;
            if (!isOneCard)
                heights += whole;
            // Lower blocks, in steps of 0.08 while more than 0.6 of the room is left, for photos
            // that fit better into a lower place.
            for (double share = 1; !isOneCard && share > lowest; share -= step)
                heights += share * all;
            tried.fills = true;
            // The thin padding of 11 becomes 14 here, since the words stand right beside a photo.
            tried.padding = std::max(tried.padding, leastBeside * m_scale);
            for (const double height : qAsConst(heights)) {
                tried.place.setHeight(height);
                tried.panel.setHeight(height);
                tried.card = isOneCard ? tried.panel | tried.place : QRectF();
                // Heights beyond the room are passed over here, so the lists above needn't look at
                // it.
                if (height <= all)
                    found += tried;
            }
        }
        return found;
    }

    // Nothing moves: the words get a panel in a full colour between the headline's line and the figures.
    QVector<Split> inPlace(const QRectF& room, bool isLeft, bool isLevel) const
    {
        const double between = gap * m_scale;
        const QRectF bare = bareDrawing(), free = belowOrnaments(room & grown(m_drawing.page, -between));
        QVector<Split> found;
        if (!standBeside() || bare.isEmpty())
            return found;
        // Neither above the free room nor nearer to the headline's letters than one gap.
        const double head = std::max(free.top(), belowHeadline() + between);
        // With the bullets and the like that stand before the words, as the panel has to hold them
        // too.
        const QRectF own = m_drawing.withMarks(m_column.texts.first(), m_words);
        const double line = lineOfHeadline();
        // The side of the panel away from the figures. At the left it follows the headline's line,
        // if there is one, and else the words; at the right it goes as far as the words or the
        // room do.
        const double outer = !isLeft ? std::max(own.right(), free.right()) : line > 0 ? line : own.left();
        const double top = isLevel ? std::max(head, bare.top()) : head;
        const double bottom = isLevel ? bare.bottom() : std::max(bare.bottom(), free.bottom());
        Split tried;
        tried.form = Form::Block;
        tried.keeps = true;
        tried.padding = leastPadding * m_scale;
        tried.place = m_shown;
        tried.panel = isLeft ? QRectF(QPointF(outer, top), QPointF(bare.left() - between, bottom))
                             : QRectF(QPointF(bare.right() + between, top), QPointF(outer, bottom));
        // The differences at top and bottom are added up: 1 at each end still passes, 3 at one end
        // doesn't.
        if (m_photos && std::abs(tried.panel.top() - bare.top()) + std::abs(tried.panel.bottom() - bare.bottom()) > 2)
            return found; // it would be out of line with them
        // A quiet look isn't enough here: with nothing moved or enlarged, the panel itself has to
        // be the change.
        if (tried.panel.isValid() && isCalmFor(tried.panel) &&
            !m_drawing.strongLook(m_column.texts, tried.panel).isEmpty())
            found += tried;
        return found;
    }

    // Without a title among the passages the headline's box has to do.
    double belowHeadline() const
    {
        const Passages& title = m_drawing.order.drawing.title;
        return title.isEmpty() ? m_headline.bottom() : lettersOf(title.first().parts.first().shape).bottom();
    }

    static void withinGround(Split& tried, const SplitGround& ground, const QRectF& room)
    {
        // The first cut only takes the height of the room: it begins no further right than the
        // place and is ten times as wide as the room, so the sides stay. Only if that isn't enough
        // are the sides cut as well.
        QRectF& place = tried.place;
        if (!ground.isFree(place))
            place &= QRectF(std::min(room.left(), place.left()), room.top(), 10 * room.width(), room.height());
        if (!ground.isFree(place))
            place &= room;
    }

    // On bare pages, where the headline ends within the panel.
    void takeInTitle(Split& tried, const SplitGround& ground) const
    {
        const Passages& title = m_drawing.order.drawing.title;
        if (title.isEmpty() || entersLater(m_column.texts.first()))
            return;
        // The headline has to be plain text, fit into the panel's inner width, stick out at the
        // sides by no more than the padding, and end at most 2 below the panel's top. It may stick
        // out because setTitle moves its box into line with the words. Otherwise the panel stays
        // as it is.
        const int shape = title.first().parts.first().shape;
        const QRectF words = lettersOf(shape);
        const double pad = tried.padding;
        if (!m_drawing.isPlainText(shape) || words.width() > innerOf(tried).width() ||
            words.left() < tried.panel.left() - pad || words.right() > tried.panel.right() + pad ||
            words.bottom() > tried.panel.top() + 2 || !ground.isBareAbove(tried.panel.top(), words))
            return;
        // Both go together: the panel grows up to the page's top, and `below` tells innerOf to
        // keep the words off the headline.
        tried.below = words.bottom();
        tried.panel.setTop(0);
    }

    // Finds the boxes of the figures and how much they grow; false turns the candidate down. For
    // pictures, box i belongs to m_figures[i], on which setFigures relies.
    bool placeFigures(Split& tried)
    {
        constexpr double keeps = 0.97, most = 2.2, leastFilled = 0.65;
        constexpr double mostLifted = 0.2;                // else there is a hole below them
        constexpr double larger = 1.15, muchLarger = 1.2; // what makes up for shorter lines, or for a loud band
        const double between = gap * m_scale;
        const QRectF& place = tried.place;
        if (place.isEmpty())
            return false;
        if (tried.fills)
            return placePhotos(tried);
        // The scale stays at 1, as these figures only move by the distance between their old place
        // and the new one.
        if (tried.keeps) {
            const QPointF away = place.topLeft() - m_shown.topLeft();
            for (const int figure : qAsConst(m_figures))
                if (m_arePictures)
                    tried.figures += m_drawing.shownBox(figure).translated(away);
            if (!m_arePictures)
                tried.figures = {place};
            return true;
        }
        QVector<QRectF> boxes;
        if (m_arePictures) {
            QVector<double> forms;
            QVector<QRectF> former;
            double area = 0, bestSum = 0;
            for (const int figure : m_figures) {
                const QRectF box = m_drawing.shownBox(figure);
                former += box;
                forms += box.width() / std::max(1.0, box.height());
                area += areaOf(box);
            }
            // n pictures in a fixed order can be cut into rows in 2^(n-1) ways, so three of them
            // give four tries. There has to be at least one picture.
            for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
                const QVector<QRectF> found = inRows(forms, breaks, {place, 0.7 * between});
                double sum = 0, least = 100;
                for (int i = 0; i < found.size(); ++i) {
                    // The root of the areas' ratio gives the growth in length: from 400 by 300 to
                    // 440 by 330 it is 1.1.
                    const double by =
                        std::sqrt(areaOf(found[i]) / std::max(1.0, areaOf(m_drawing.shownBox(m_figures[i]))));
                    sum += areaOf(found[i]);
                    least = std::min(least, by);
                }
                // Among several pictures one may shrink to 0.9 if the rest gain by it; a single
                // one has to keep 0.97. Of the rows that pass, those that cover the most win.
                if (least >= (forms.size() > 1 ? 0.9 : keeps) && sum > bestSum && stayEqual(former, found)) {
                    bestSum = sum;
                    boxes = found;
                }
            }
            if (boxes.isEmpty())
                return false;
            tried.scale = std::sqrt(bestSum / area);
        } else {
            tried.scale = scaleBetween(m_shown.size(), place.size());
            boxes = {centredIn(place, m_shown.size() * tried.scale)};
        }
        // Words that stood beside the figures already lose nothing in a column, so the figures may
        // even shrink a little. Where lines become shorter, or a strip crosses the page, the
        // figures have to grow by 15% or 20% to be worth it.
        if (tried.scale < (tried.form == Form::Across ? muchLarger : standBeside() ? keeps : larger))
            return false;
        if (tried.scale > most) {
            // Shrinks the boxes together around the middle of the place, with the gaps between
            // them: a scale of 2.75 is brought to 2.2 by a factor of 0.8.
            for (QRectF& box : boxes)
                box = transformBetween(place, centredIn(place, place.size() * most / tried.scale)).mapRect(box);
            tried.scale = most;
        }
        QRectF all;
        for (const QRectF& box : boxes)
            all |= box;
        // Filling the place in one direction is enough; only figures that fall short in both are
        // turned down.
        if (all.width() < leastFilled * place.width() && all.height() < leastFilled * place.height())
            return false;
        // Beside a panel at the left the figures move up to the place's top, or to where they
        // began if that is lower. With a place 400 high they rise by up to 80; from there on they
        // stay centred.
        if (const double lower = all.top() - std::max(m_shown.top(), place.top());
            isBelowHeadline(tried) && lower > 0 && lower < mostLifted * place.height())
            for (QRectF& box : boxes)
                box.translate(0, -lower);
        tried.figures = boxes;
        // `all` still fits the boxes here: they are lifted only for the form AtSide, and only a
        // Block goes on to joinPanel.
        return tried.form != Form::Block || joinPanel(tried, all);
    }

    // The panel ends with them.
    bool placePhotos(Split& tried)
    {
        constexpr double keeps = 0.99, widest = 0.62; // of the block
        QRectF place = tried.place;
        // The row gets just the height it needs, so that the rest of the card stays free below the
        // captions.
        if (!tried.card.isNull())
            place.setHeight(m_photos->heightIn(place.width()));
        tried.photos = m_photos->framesIn(place);
        tried.figures = tried.photos.photos;
        tried.scale = tried.photos.scale;
        if (tried.figures.isEmpty() || tried.scale < keeps)
            return false;
        // Photos may end higher than their place, and the panel has to be level with them. A card
        // keeps its own height.
        if (tried.card.isNull())
            tried.panel.setBottom(tried.figures.first().bottom());
        return tried.panel.width() < widest * (tried.panel | tried.place).width() && isCalmFor(tried.painted());
    }

    // It takes the height of the figures, and the width that they leave. Pictures have edges to join it.
    bool joinPanel(Split& tried, const QRectF& all) const
    {
        const bool isLeft = tried.panel.left() < all.left();
        const QRectF block = tried.panel | tried.place;
        // A little above the middle, by 4% of the block's height, but within the block. For a
        // block from 100 to 500 and figures 300 high this is 300 - 150 - 16 = 134.
        const double top = std::clamp(block.center().y() - all.height() / 2 - 0.04 * block.height(), block.top(),
                                      block.bottom() - all.height());
        // Moves the figures to the far side of the block, so that the width they don't need goes
        // to the panel.
        QRectF place(isLeft ? block.right() - all.width() : block.left(), top, all.width(), all.height());
        const QTransform move = transformBetween(all, place);
        for (QRectF& box : tried.figures)
            box = move.mapRect(box);
        // A drawing may have labels around it, so the panel takes the height of the bare drawing,
        // carried over to the new place, and keeps a gap. Pictures touch the panel.
        const QRectF beside = m_arePictures ? place : transformBetween(m_shown, place).mapRect(bareDrawing());
        const double apart = m_arePictures ? 0 : gap * m_scale;
        tried.panel =
            isLeft ? QRectF(QPointF(block.left(), beside.top()), QPointF(place.left() - apart, beside.bottom()))
                   : QRectF(QPointF(place.right() + apart, beside.top()), QPointF(block.right(), beside.bottom()));
        constexpr double widest = 0.62; // of the block
        return tried.panel.width() < widest * block.width() && isCalmFor(tried.panel);
    }

    int lettersInAll() const
    {
        return std::accumulate(m_column.texts.begin(), m_column.texts.end(), 0,
                               [&](int sum, int text) { return sum + widthOf(at(text).text()); });
    }

    // The factor to begin with: towards 26 points, or 36 where there are few letters, but not
    // beyond the headline's size. Letters of 18 under a headline of 24 get 24 / 18 = 1.33; under
    // one of 44 they get 26 / 18 = 1.44.
    double lettersWanted() const
    {
        constexpr double good = 26, largest = 36; // points
        constexpr double most = 1.7;
        const double size = std::max(1.0, m_drawing.content.usualSize(m_column.texts));
        const Passages& title = m_drawing.order.drawing.title;
        const double ofTitle = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        const double wanted = (lettersInAll() < few ? largest : good) * m_scale;
        const double by = std::clamp((ofTitle > 0 ? std::min(wanted, ofTitle) : wanted) / size, 1.0, most);
        // With more caution the letters grow less: by the root of the factor, so 1.15 instead of
        // 1.33, or not at all.
        return m_drawing.order.caution >= keepsLetters ? 1 : m_drawing.order.caution >= raisesNone ? std::sqrt(by) : by;
    }

    // Judged by the form and the left edge alone; whether there is a headline is for the callers
    // to ask.
    bool isBelowHeadline(const Split& one) const
    {
        return one.form == Form::AtSide && one.panel.left() < m_drawing.sheet.left() + 1;
    }

    // Its first letter stands where its length has it.
    bool isCentred(const Passage& title) const
    {
        const SlideShape& shape = at(title.parts.first().shape);
        return !shape.lines.isEmpty() && QString(Inheritance(m_drawing.slide, shape.node)
                                                     .ofParagraph(shape.lines.first().paragraph, "algn")
                                                     .as_string("l")) == "ctr";
    }

    // Where its first letter stands, and all else that begins at the page's left; without one there, where the words
    // have begun so far.
    double lineOfHeadline() const
    {
        // On a page 960 wide, a line beyond 115.2 doesn't count as the page's left. The result is
        // 0 where there is no such line, which has no effect where callers take the larger value.
        const double farthest = 0.12 * m_drawing.page.width();
        const Passages& title = m_drawing.order.drawing.title;
        const double first =
            title.isEmpty() || isCentred(title.first()) ? 0 : lettersOf(title.first().parts.first().shape).left();
        const double own = m_drawing.withMarks(m_column.texts.first(), m_words).left();
        return first > 0 && first < farthest ? first : own < farthest ? own : 0;
    }

    // The room for the words. setLetters measures with it and setTexts places with it, so whatever
    // changes here holds for both. Its width doesn't depend on `below`, so takeInTitle can ask for
    // it before that is set.
    QRectF innerOf(const Split& one) const
    {
        constexpr double ofLetters = 1.3; // beside photos
        const double pad = one.padding;
        // At the sides at least 14 points, or 10 beside figures that stay: a padding of 11 gives
        // 11 above and below but 14 at the sides.
        const double beside = std::max(pad, (one.keeps ? thinPadding - 1 : leastBeside) * m_scale);
        QRectF inner = one.panel.adjusted(beside, pad, -beside, -pad);
        if (one.fills && one.panel.left() > one.place.left()) // they begin beside a photo
            inner.setLeft(one.panel.left() + std::max({beside, besidePhoto * m_scale,
                                                       ofLetters * m_drawing.content.usualSize(m_column.texts)}));
        if (one.form == Form::Across) {
            const double usual = usualPadding * m_scale;
            inner.setLeft(std::max(usual, lineOfHeadline()));
            inner.setRight(one.panel.right() - usual);
        } else if (isBelowHeadline(one)) {
            inner.setLeft(std::max(inner.left(), lineOfHeadline()));
        }
        // Below a headline in the panel: with one that ends at 90 and a padding of 18, the words
        // begin at 90 + 10.8 = 100.8.
        inner.setTop(std::max(inner.top(), one.below > 0 ? one.below + 0.6 * pad : 0));
        return inner;
    }

    // It needs no more room than it has, whatever measuring its words says.
    bool keepsLines(double width, double by) const
    {
        // Only for a single text that, once enlarged, is still narrower than the room, so that no
        // line has a reason to break anew.
        return m_column.texts.size() == 1 && by * m_words.width() < 0.99 * width;
    }

    // Tries sizes from the wanted one downwards and keeps the one with the most merit; false means
    // that none of them passes.
    bool setLetters(Split& tried)
    {
        constexpr double least = 0.99, leastFull = 0.4, leastGain = 0.99;
        constexpr double leastFullAlone = 0.55; // where the panel is all that is new
        constexpr double leastFullSide = 0.25;  // of the page, whose other side photos fill
        constexpr double mostBroken = 0.25;     // in panels that stand by themselves
        constexpr double fewBroken = 0.15;      // beside figures, without clearly larger letters
        constexpr double clearly = 1.05;
        constexpr double mostLonger = 1.4;       // columns, without visibly larger letters
        constexpr double mostLongerAlone = 1.25; // the same where the panel is all that is new
        constexpr double leastAir = 0.5;         // around these, of the letters' size
        constexpr double muchLarger = 1.3;       // figures, for which lines across the page may become a column
        constexpr double spare = 0.03;           // texts may need more than they seem to
        constexpr double filled = 0.9;           // of a panel at the side, by letters that grow
        constexpr double airy = 0.95;            // the same where photos end it
        // Lines that ran above or below the figures become a column here. Unless the figures grow
        // by 30%, half a broken line on this measure is too much.
        const bool isSentence = !standBeside() && tried.form != Form::Across && tried.scale < muchLarger;
        const bool hasNotes = !m_column.boxed.isEmpty(); // they hardly grow: no line above them breaks for that
        const double width = innerOf(tried).width(), all = innerOf(tried).height();
        double best = -1e9;
        // Goes down by 0.03 and ends with exactly 0.99, such as 1.07, 1.04, 1.01, 0.99.
        for (double by = lettersWanted(); by > 0; by = by > least ? std::max(least, by - 0.03) : 0) {
            const bool isKept = keepsLines(width, by);
            const double high = tried.fills ? airy * all : isKept ? all : (1 - spare) * all;
            // Where the lines stay as they are, the measured height is capped at 3% above the
            // present one times the factor, so that a cautious estimate doesn't turn down words
            // that fit.
            const double needed = isKept ? std::min(m_column.heightIn(width, by), 1.03 * by * m_words.height())
                                         : m_column.heightIn(width, by);
            const double broken = m_column.brokenLines(width, by);
            const double gained = by * tried.scale;
            // Letters and figures count together: if their joint growth can't be seen, the panel
            // is all that is new, and stricter limits hold.
            const bool isPanelAlone = tried.form != Form::Across && gained < visiblyLarger;
            const double leastAround = tried.fills ? leastBeside : leastPadding;
            if ((isPanelAlone || hasNotes) && tried.padding < leastAround * m_scale)
                continue;
            if (tried.isInPlace() && by < clearly) // the same words in a box are no gain
                continue;
            // How much longer the column gets than enlarging alone explains. Words 100 high at a
            // factor of 1.1 that need 176 have 176 / 110 = 1.6, which is 0.2 over the limit of
            // 1.4.
            const double longer =
                tried.form == Form::AtSide
                    ? std::max(0.0, needed / (by * m_words.height()) - (isPanelAlone ? mostLongerAlone : mostLonger))
                    : 0;
            if (longer > 0 && by < visiblyLarger)
                continue;
            const double air = leastAir * by * m_drawing.content.usualSize(m_column.texts);
            const double leastPad = tried.form == Form::AtSide ? std::min(air, leastPadding * m_scale) : air;
            if ((tried.form != Form::Across && tried.padding < leastPad) ||
                (tried.form == Form::Block && broken > mostBroken) || (isSentence && broken >= 0.5) ||
                (tried.form != Form::Across && broken > fewBroken && (by < clearly || hasNotes)) ||
                !m_column.keepsTypedIndents(width, by))
                continue;
            // Enlarged letters at the side have to leave a tenth of the panel free. Broken words
            // and code needn't be looked for where the lines stay as they are.
            if (needed > (tried.form == Form::AtSide && by > clearly ? filled * all : high) ||
                (!isKept && (!m_column.keepsWords(width, by) || !m_column.keepsCode(width, by))))
                continue;
            const double full = needed / high;
            // Stops instead of going on to the next size: smaller letters would fill the panel
            // still less and gain less.
            if (full < (tried.isWhole  ? leastFullSide
                        : isPanelAlone ? leastFullAlone
                                       : leastFull) ||
                gained < leastGain)
                break;
            // The logarithm makes growth and loss by the same factor weigh the same. Bad line ends
            // cost at most 0.45, an emptier panel what it lacks to 0.65, and broken lines far less
            // in a strip than in a column.
            const double merit = std::log(by) - 0.3 * longer - 0.15 * std::min(3, m_column.poorEnds(width, by)) -
                                 std::max(0.0, 0.65 - full) -
                                 (tried.form == Form::Across ? 0.1 : 0.7) * m_column.brokenLines(width, by);
            if (merit > best) {
                best = merit;
                tried.raised = by;
            }
        }
        // Prefers the wide padding among near equals: at 26 points it costs nothing, at 18 points
        // 0.04 and at 11 points 0.075.
        const double tight = 0.005 * (usualPadding - tried.padding / m_scale);
        // Figures gain nothing by growing beyond 1.8, so their size can't make up for poor text.
        // Photos lose merit by what is cut off them.
        tried.merit = std::log(std::min(tried.scale, 1.8)) + std::log(tried.photos.kept) + best - tight;
        return best > -1e9;
    }

    // -- what changes ------------------------------------------------------------------------------------------------

    // Words that would be too faint on it take another ink.
    QString lookOf(const QRectF& panel) const
    {
        // A strong look is preferred, then a quiet one that suits the words outside boxes, then a
        // quiet one chosen without regard to the words, whose ink setTexts adapts. An empty result
        // makes run() give up.
        const QString strong = m_drawing.strongLook(m_column.texts, panel);
        if (!strong.isEmpty())
            return strong;
        QVector<int> bare = m_column.texts;
        takeWhere(bare, [&](int text) { return m_column.boxed.contains(text); });
        const QString quiet = m_drawing.quietLook(bare, panel);
        return quiet.isEmpty() ? m_drawing.quietLook({}, panel) : quiet;
    }

    void setFigures(const Split& chosen)
    {
        if (chosen.fills)
            return m_photos->set(chosen.photos, m_heights);
        if (m_arePictures) {
            for (int i = 0; i < m_figures.size(); ++i) {
                // Worked out from what shows of the picture but applied to its whole box, as the
                // two may differ.
                const QTransform move = transformBetween(m_drawing.shownBox(m_figures[i]), chosen.figures[i]);
                m_drawing.place(m_figures[i], move.mapRect(m_drawing.boxes[m_figures[i]]));
            }
            return;
        }
        // One transform for all parts, so that the drawing keeps its inner proportions; the
        // letters in it grow by the same scale.
        const QTransform move = transformBetween(m_shown, chosen.figures.first());
        for (const int figure : m_figures) {
            m_drawing.place(figure, move.mapRect(m_drawing.boxes[figure]));
            if (at(figure).kind == Kind::Text)
                m_drawing.raised[figure] = chosen.scale;
        }
    }

    void setTexts(const Split& chosen, const QString& look)
    {
        const double pad = chosen.padding;
        QRectF inner = innerOf(chosen);
        m_drawing.panel = chosen.painted();
        m_drawing.keepsHeadline = true;
        for (const int text : qAsConst(m_column.texts))
            dropUnseenMarks(text, chosen.painted());
        // Words that enter later bring the panel with them as the ground of their own shape. A
        // card of its own would stand there empty until they come.
        const bool isBrought = entersLater(m_column.texts.first());
        const pugi::xml_node card =
            isBrought ? at(m_column.texts.first()).node : m_drawing.addCard(chosen.painted(), look);
        if (chosen.below > 0) { // which may lie behind all else
            const pugi::xml_node title = at(m_drawing.order.drawing.title.first().parts.first().shape).node;
            // Later siblings are drawn on top. If the headline comes before the card it would be
            // hidden, so the card moves to just before it.
            for (pugi::xml_node below = card.previous_sibling(); below; below = below.previous_sibling())
                if (below == title) {
                    m_drawing.slide.shapeTree().insert_move_before(card, title);
                    break;
                }
        }
        const QColor ground = m_drawing.order.inks.groundOf(chosen.panel);
        if (chosen.below > 0)
            setTitle(inner, ground);
        if (!chosen.card.isNull())
            for (const int caption : m_photos->captions())
                m_drawing.keepReadable(caption, ground);
        double spare = std::max(0.0, inner.height() - m_column.heightIn(inner.width(), chosen.raised));
        // The words stay near their former height, with at most half of the spare room above them.
        // With an inner top of 120, words at 130 and 60 to spare, 10 goes above and 10 below, and
        // they begin at 130 as before. Otherwise they are centred.
        if (isBelowHeadline(chosen) && chosen.below == 0) { // a gap between them would tear them apart
            const double above = std::clamp(m_words.top() - inner.top(), 0.0, spare / 2);
            inner.setBottom(inner.bottom() - spare + 2 * above);
            spare = 2 * above;
        }
        double top = inner.top() + spare / 2;
        QVector<double> heights, gaps;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            heights += m_column.heightOf(m_column.texts[i], inner.width(), chosen.raised);
            gaps += i + 1 < m_column.texts.size() ? m_column.between(i + 1) * chosen.raised : 0;
        }
        const bool isAlone = m_column.texts.size() == 1;
        for (int i = 0; i < m_column.texts.size(); ++i) {
            const int text = m_column.texts[i];
            // A single text gets the whole inner box, several are stacked with their gaps enlarged
            // like the letters.
            const QRectF place = isAlone ? inner : QRectF(inner.left(), top, inner.width(), heights[i]);
            m_column.set(text, place, chosen.raised, isAlone);
            m_heights[idOf(at(text).node)] = place.height() + (isAlone ? pad / 2 : 2);
            top += heights[i] + gaps[i];
            // Texts in boxes of their own keep their alignment and ink, since they don't stand
            // directly on the panel.
            if (m_column.boxed.contains(text))
                continue;
            if (chosen.form != Form::Across)
                m_column.alignLeft(text);
            m_drawing.keepReadable(text, ground);
        }
        if (isBrought) {
            const int text = m_column.texts.first();
            // The shape now has the panel's size, so the distances to the inner box become its
            // insets at left and right; the words keep the width they were measured with.
            m_drawing.bringPanel(text, chosen.panel, look, inner.left() - chosen.panel.left());
            set(textBodyOf(at(text).node).child("a:bodyPr"), "rIns", emu(chosen.panel.right() - inner.right()));
        }
    }

    // Above the words, where theirs begin.
    void setTitle(const QRectF& inner, const QColor& ground)
    {
        const int title = m_drawing.order.drawing.title.first().parts.first().shape;
        QRectF box = m_drawing.boxes[title];
        const QRectF within = m_drawing.withoutInsets(title, box);
        // The box begins further left by its inset, so that the letters and not the box are in
        // line with the words below. On the right it gets 2 more than it needs, so that the line
        // doesn't break.
        box.setLeft(inner.left() - (within.left() - box.left()));
        box.setRight(inner.right() + (box.right() - within.right()) + 2);
        setBox(at(title).node, box);
        m_column.alignLeft(title);
        m_drawing.keepReadable(title, ground);
    }

    // Set in run(). Code that uses it without a test is reached only for candidates with `fills`
    // or a card, which arrange() asks for only where there are photos.
    std::unique_ptr<PhotoRow> m_photos; // null where the figures are anything else
};

} // namespace

// The panel is tried only where layPhotoAtEdge has returned false; true means that one of the two
// has laid out the slide.
bool Drawing::laySplit(Heights& heights)
{
    return layPhotoAtEdge(heights) || Splitter(*this, heights).run();
}
