/*
 * Looks for a better arrangement of a slide: words on a coloured panel, with the figures beside or
 * across from them, and writes it into the drawing. Candidate splits come from the base class as
 * rough places; takeBest() fits figures and letters into a copy of each, drops those that fail a
 * test and keeps the one with the highest merit. The search works on these copies, while the set
 * methods, which move shapes, run after both an arrangement and a look for its panel were found.
 * Hence collect() has to come first, then arrange(), lookOf() and at last setFigures() and
 * setTexts().
 */
#include "service/composing/rearranging/split/split_places.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// Below this the words count as few: isHeavy() then refuses a narrow panel, and lettersWanted()
// aims at 36 points instead of 26.
constexpr int few = 80;              // letters
constexpr double besideCaption = 12; // points, on a card

// Private inheritance leaves run() as the one way in. laySplit() makes an object for a single run,
// so what is collected and arranged here needs no resetting.
class Splitter : SplitPlaces
{
public:
    Splitter(Drawing& drawing, Heights& heights)
        : SplitPlaces(drawing, heights)
    {
    }

    bool run()
    {
        // The order matters: becomesMain() reads the figures, so it has to stand after collect().
        // The cheap tests before it spare the collecting.
        if (m_drawing.bare.isNull() || m_drawing.order.caution >= keepsPlaces || !collect() || becomesMain())
            return false;
        m_photos = PhotoRow::among(m_drawing, m_figures);
        Split best = arrange();
        QString look = best.figures.isEmpty() ? QString() : lookOf(best.painted());
        // A photo that melts into the panel needs to stand apart, which changes the gaps and sizes
        // the search works with. So the whole arrangement is made anew, and the look with it,
        // since the new panel may lie on another ground.
        if (m_photos && !look.isEmpty() && meltsIntoPanel(best, look)) {
            m_photos->standApart();
            best = arrange();
            look = best.figures.isEmpty() ? QString() : lookOf(best.painted());
        }
        // Catches both failures, no arrangement and no look for it. None of the set methods has
        // run yet, so the caller may go on with another layout.
        if (look.isEmpty())
            return false;
        setFigures(best);
        setTexts(best, look);
        return true;
    }

private:
    bool meltsIntoPanel(const Split& one, const QString& look) const
    {
        // The look is markup. It is parsed into a document of its own so that the theme can tell
        // its fill, which is then laid over the ground the panel will cover.
        pugi::xml_document fill;
        appendMarkup(fill, look);
        const Inks& inks = m_drawing.order.inks;
        return m_photos->meltsInto(over(inks.theme().fillIn(fill), inks.groundOf(one.panel)),
                                   one.panel.left() < one.figures.first().left());
    }

    // A logo or the like, which has half of the page only where it stands beside the words already.
    bool becomesMain() const
    {
        // One figure that is neither badge nor plate is enough to go on. Without any figures
        // std::all_of gives true, so a slide whose words stand alone ends here too.
        return !standBeside() && std::all_of(m_figures.begin(), m_figures.end(),
                                             [&](int one) { return m_drawing.isBadge(one) || m_drawing.isPlate(one); });
    }

    // The words alone would leave it, with a panel that begins below it.
    bool isHeadlineBeside() const
    {
        const Passages& title = m_drawing.order.drawing.title;
        // y grows downwards. With figures that begin at 100, a headline centred at 120 stands
        // beside them, and one centred at 80 stands above.
        return standBeside() && !title.isEmpty() &&
               lettersOf(title.first().parts.first().shape).center().y() > m_shown.top();
    }

    // -- the arrangement ---------------------------------------------------------------------------------------------

    Split arrange()
    {
        const SplitGround ground(m_drawing.bare, m_drawing.page);
        const bool isLeft = isTextLeft();
        QRectF room = m_drawing.room;
        // The headline keeps its place here, so the room begins below it with six tenths of the
        // usual gap, unless it began lower already.
        if (!m_headline.isNull())
            room.setTop(std::max(room.top(), m_headline.bottom() + 0.6 * gap * m_scale));
        room = roomBetween(room, gap * m_scale);
        Split best;
        // An empty Split has no figures, and that is how arrange() tells run() that nothing fits.
        if (room.isEmpty())
            return best;
        // True where the figures come within 1 of the page's edge or pass it. Such figures are not
        // joined with a panel into a photo block.
        const bool isAtEdge = !grown(m_drawing.page, -1).contains(m_shown); // where it stays
        const bool isCode = std::any_of(m_column.texts.begin(), m_column.texts.end(),
                                        [&](int text) { return hasListing(at(text)); }); // no picture's caption
        const bool mayJoin = m_photos && standBeside() && !isAtEdge && !isCode;
        const bool isBlock = mayJoin && m_photos->isSingle() && !isHeadlineBeside(); // else it floats beside a panel
        if (mayJoin) {
            // From here the order is a ranking: most later forms are tried while best still has no
            // figures, so a form further down doesn't replace an earlier one even if its merit
            // would be higher.
            if (m_photos->captions().isEmpty() && !hasAcross())
                takeBest(best, besideFullPhotos(ground, room, isLeft));
            if (best.figures.isEmpty())
                takeBest(best, inPhotoBlock(room, isLeft, false));
            if (best.figures.isEmpty() && !m_photos->captions().isEmpty() && !entersLater(m_column.texts.first()))
                takeBest(best, inPhotoBlock(room, isLeft, true));
        }
        // The second pass, without the margin, counts only if the first found nothing.
        for (const bool keepsMargin : {true, false})
            if (best.figures.isEmpty() && !isBlock && !hasAcross() && !(m_photos && isOnSheet()))
                takeBest(best, atSide(ground, room, isLeft, keepsMargin));
        // No test for an empty best here: a split across the page competes by merit with one at
        // the side. Photo blocks can't be in best at this point, as mayJoin asks for
        // standBeside().
        if (!standBeside() && m_rule < 0 && !hasAcross())
            takeBest(best, across(ground, room));
        if (best.figures.isEmpty())
            takeBest(best, inBlock(room, isLeft));
        if (best.figures.isEmpty() && !isBlock && !hasAcross())
            takeBest(best, besideKept(ground, room, isLeft));
        // The last resort, level places first and the others if none of those holds.
        for (const bool isLevel : {true, false})
            if (best.figures.isEmpty())
                takeBest(best, inPlace(room, isLeft, isLevel));
        return best;
    }

    // Works on a copy of each candidate, because the tests also fill it in. placeFigures() has to
    // run before the tests that read its figures, scale and final panel, and setLetters() last,
    // since it sets the merit from that scale. Of two with equal merit the earlier one stays.
    void takeBest(Split& best, const QVector<Split>& all)
    {
        // If the headline stands beside the figures, a candidate must have room for it on the
        // panel, which below > 0 tells; setTexts() then calls setTitle().
        const bool partsHeadline = isHeadlineBeside();
        for (Split tried : all)
            if ((tried.below > 0 || !partsHeadline) && !jutsOut(tried) && placeFigures(tried) && !isHeavy(tried) &&
                !hangsAtEdge(tried) && !hidesArt(tried) && setLetters(tried) && tried.merit > best.merit)
                best = tried;
    }

    // Before a headline above it, with which the words have begun. It may hang from a band behind the headline.
    bool jutsOut(const Split& tried) const
    {
        constexpr double visible = 1.3; // contrast
        const Passages& title = m_drawing.order.drawing.title;
        if (title.isEmpty() || !isBelowHeadline(tried) || tried.below > 0 || !m_drawing.keepsLeft(m_words) ||
            entersLater(m_column.texts.first())) // with the panel, which can't hold the headline
            return false;
        const QRectF& words = lettersOf(title.first().parts.first().shape);
        // The strip from the sheet's left edge to the headline's first letter, as high as its
        // line. If its ground hardly differs from that of the panel's place, no band is there from
        // which the panel could hang.
        const QRectF before(m_drawing.sheet.left(), words.top(), words.left() - m_drawing.sheet.left(), words.height());
        const Inks& inks = m_drawing.order.inks;
        return contrast(inks.groundOf(before), inks.groundOf(tried.panel)) < visible;
    }

    // A painted one among the words, at their top or foot: where they end can be seen.
    bool isBoxInLine() const
    {
        const double near = 5 * m_scale;
        return std::any_of(m_column.boxed.begin(), m_column.boxed.end(), [&](int text) {
            const QRectF box = m_drawing.shownBox(text);
            return std::abs(box.top() - m_shown.top()) < near || std::abs(box.bottom() - m_shown.bottom()) < near;
        });
    }

    // Of the page, beside a chart, a drawing or a cut-out picture that stays, whose top and foot it ignores, or tearing
    // a box out of line with a picture. A whole side of the page may do so.
    bool hangsAtEdge(const Split& tried) const
    {
        const QRectF &panel = tried.panel, &sheet = m_drawing.sheet;
        const bool isAlone = isDrawn() || isBoxInLine() || (tried.keeps && !m_photos);
        // Counts the ends, top and foot, that stop short of the sheet's edge by more than 1. A
        // panel from the very top that ends 100 above the foot gives 1: refused beside a chart,
        // but allowed beside enlarged pictures if no box is in line, as it doesn't begin in the
        // air either.
        const int open = int(panel.top() > sheet.top() + 1) + int(panel.bottom() < sheet.bottom() - 1); // ends
        return tried.form == Form::AtSide &&
               (isAlone ? open > 0 : beginsInAir(tried) || (open > 1 && !m_photos && tried.scale < visiblyLarger));
    }

    // Below no band or line: a slab stuck in the page's corner, unless a picture reaches the edges beside it.
    bool beginsInAir(const Split& tried) const
    {
        const double around = 6 * m_scale;
        const QRectF &panel = tried.panel, inside = grown(m_drawing.sheet, -1);
        // A strip around the panel's upper end, from 6 above it to 6 below at scale 1. A band or
        // line that crosses it makes it not free, and then the panel has something to hang from.
        const QRectF end(panel.left(), panel.top() - around, panel.width(), 2 * around);
        return panel.top() > inside.top() && SplitGround(m_drawing.bare, m_drawing.page).isFree(end) &&
               std::all_of(tried.figures.begin(), tried.figures.end(),
                           [&](const QRectF& figure) { return inside.contains(figure); });
    }

    // A narrow panel with few words on it outweighs all else.
    bool isHeavy(const Split& tried) const
    {
        // On a page 960 wide the limit is 336. Both must hold, a narrow panel and few letters; a
        // panel across the page is exempt.
        constexpr double narrow = 0.35; // of the page
        return tried.form != Form::Across && tried.panel.width() < narrow * m_drawing.page.width() &&
               lettersInAll() < few;
    }

    bool hidesArt(const Split& tried) const
    {
        const double clear = 8 * m_scale;
        const auto isNearArt = [&](const QRectF& box) { return m_drawing.art.isHiddenBy(grown(box, clear)); };
        // Figures that move are tested along with their captions, and with some air around them,
        // while the painted area may come right up to the art. A drawing that is moved as a whole
        // and figures that keep their size are left out.
        const QVector<QRectF> moved =
            (m_arePictures || tried.fills) && !tried.keeps ? tried.figures + tried.photos.captions : QVector<QRectF>();
        return m_drawing.art.isHiddenBy(tried.painted()) || std::any_of(moved.begin(), moved.end(), isNearArt);
    }

    // Fills in tried.figures and, where sizes change, tried.scale; false means that the candidate
    // can't be used. There are three ways: photos that fill their place, figures that keep their
    // size and are merely shifted, and figures enlarged into the place.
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
        if (tried.keeps) {
            const QPointF away = place.topLeft() - m_shown.topLeft();
            for (const int figure : qAsConst(m_figures))
                if (m_arePictures)
                    tried.figures += m_drawing.shownBox(figure).translated(away);
            // A chart or drawing counts as one box, whatever number of shapes it has. setFigures()
            // relies on this when it reads the first box.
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
            // Tries each way to break the pictures into rows: with n pictures there are n - 1
            // spots for a break, so 3 pictures give 4 ways. It needs at least one picture, as the
            // shift would be negative otherwise.
            for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
                const QVector<QRectF> found = inRows(forms, breaks, {place, 0.7 * between});
                double sum = 0, least = 100;
                for (int i = 0; i < found.size(); ++i) {
                    // The growth of a side, taken from the areas: from 400 x 300 to 600 x 450 the
                    // area grows 2.25 times, so this is 1.5. The least of these decides, so that
                    // one picture can't pay for the gain of the others by shrinking more than 3
                    // percent.
                    const double by =
                        std::sqrt(areaOf(found[i]) / std::max(1.0, areaOf(m_drawing.shownBox(m_figures[i]))));
                    sum += areaOf(found[i]);
                    least = std::min(least, by);
                }
                if (least >= keeps && sum > bestSum && stayEqual(former, found)) {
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
        // Figures that stood beside the words already may stay about as they are, since the panel
        // is the gain. Those that were not have to grow by 15 percent, and by 20 if the panel runs
        // across.
        if (tried.scale < (tried.form == Form::Across ? muchLarger : standBeside() ? keeps : larger))
            return false;
        if (tried.scale > most) {
            // Shrinks the group about the middle of its place, gaps included. A scale of 2.75 is
            // brought to 2.2 by a factor of 0.8.
            for (QRectF& box : boxes)
                box = transformBetween(place, centredIn(place, place.size() * most / tried.scale)).mapRect(box);
            tried.scale = most;
        }
        QRectF all;
        for (const QRectF& box : boxes)
            all |= box;
        // One direction that is filled well is enough. In a place of 500 x 400 the figures must be
        // 325 wide or 260 high.
        if (all.width() < leastFilled * place.width() && all.height() < leastFilled * place.height())
            return false;
        // Lifts the figures to where they began before, or to the top of the place if that is
        // lower. In a place from 100 to 500, figures that begin at 160 and once began at 120 go up
        // by 40, which is below the limit of 80.
        if (const double lower = all.top() - std::max(m_shown.top(), place.top());
            isBelowHeadline(tried) && lower > 0 && lower < mostLifted * place.height())
            for (QRectF& box : boxes)
                box.translate(0, -lower);
        tried.figures = boxes;
        return tried.form != Form::Block || joinPanel(tried, all);
    }

    // The panel ends with them.
    bool placePhotos(Split& tried)
    {
        constexpr double keeps = 0.99, widest = 0.62, besideWhole = 0.75; // of the block
        QRectF place = tried.place;
        // With a card the photos' height follows from the width they get, not from the height of
        // the candidate's place.
        if (!tried.card.isNull())
            place.setHeight(m_photos->heightIn(place.width()));
        tried.photos = m_photos->framesIn(place);
        tried.figures = tried.photos.photos;
        tried.scale = tried.photos.scale;
        if (tried.figures.isEmpty() || tried.scale < keeps)
            return false;
        if (tried.card.isNull())
            tried.panel.setBottom(tried.figures.first().bottom());
        else
            m_photos->insetCaptions(tried.photos, besideCaption * m_scale);
        // Photos that stay nearly whole leave more of the block to the panel. In a block 800 wide
        // it must stay below 600 then, otherwise below 496.
        const double most = tried.photos.kept > wholePhoto ? besideWhole : widest;
        return tried.panel.width() < most * (tried.panel | tried.place).width() && isCalmFor(tried.painted());
    }

    // It takes the height of the figures, and the width that they leave.
    bool joinPanel(Split& tried, const QRectF& all) const
    {
        const bool isLeft = tried.panel.left() < all.left();
        const QRectF block = tried.panel | tried.place;
        // Centred, then lifted by 4 percent of the block's height, but kept within it. In a block
        // from 100 to 500, figures 200 high begin at 184. std::clamp needs ordered bounds, so the
        // figures must not be higher than the block.
        const double top = std::clamp(block.center().y() - all.height() / 2 - 0.04 * block.height(), block.top(),
                                      block.bottom() - all.height());
        // The figures go to the block's far side, so that whatever width they leave falls to the
        // panel in one piece.
        QRectF place(isLeft ? block.right() - all.width() : block.left(), top, all.width(), all.height());
        const QTransform move = transformBetween(all, place);
        for (QRectF& box : tried.figures)
            box = move.mapRect(box);
        // The panel lines up with the drawing that bareDrawing() gives, not with the whole extent
        // of m_shown, which is what gets moved.
        const QRectF beside = m_arePictures ? place : transformBetween(m_shown, place).mapRect(bareDrawing());
        const double apart = m_photos ? m_photos->gapBeside() : gap * m_scale;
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

    // The factor by which setLetters() starts. Letters of 18 points aiming at 26 give 1.44, or
    // 1.2, its root, under the caution raisesNone. Few words aim at 36, but not beyond the
    // headline's size: with a headline of 32 that is 1.78, cut to 1.7. It is at least 1.
    double lettersWanted() const
    {
        constexpr double good = 26, largest = 36; // points
        constexpr double most = 1.7;
        const double size = std::max(1.0, m_drawing.content.usualSize(m_column.texts));
        const Passages& title = m_drawing.order.drawing.title;
        const double ofTitle = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        const double wanted = (lettersInAll() < few ? largest : good) * m_scale;
        const double by = std::clamp((ofTitle > 0 ? std::min(wanted, ofTitle) : wanted) / size, 1.0, most);
        return m_drawing.order.caution >= keepsLetters ? 1 : m_drawing.order.caution >= raisesNone ? std::sqrt(by) : by;
    }

    // It needs no more room than it has, whatever measuring its words says.
    bool keepsLines(double width, double by)
    {
        return m_column.texts.size() == 1 && m_column.keepsLines(m_column.texts.first(), width, by);
    }

    // Finds the letters' size for a candidate whose figures are placed, and sets raised and merit.
    // It tries sizes downwards and keeps the one with the highest merit, which need not be the
    // largest: a smaller size may break fewer lines.
    bool setLetters(Split& tried)
    {
        constexpr double least = 0.99, leastFull = 0.4;
        constexpr double aroundCaptions = 1.08; // what makes up for a card there
        const double leastGain = tried.photos.kept <= wholePhoto ? visiblyLarger
                                 : tried.card.isNull()           ? 0.999
                                                                 : aroundCaptions;
        constexpr double leastFullAlone = 0.55; // where the panel is all that is new
        constexpr double leastFullSide = 0.25;  // of the page, whose other side photos fill
        constexpr double mostBroken = 0.25;     // in panels that stand by themselves
        constexpr double mostForMuch = 0.5;     // where letters and figures gain much by it
        constexpr double fewBroken = 0.15;      // beside figures, without clearly larger letters
        constexpr double clearly = 1.05;
        constexpr double mostLonger = 1.1;       // columns, without visibly larger letters
        constexpr double mostLongerAlone = 1.25; // beside charts
        constexpr double leastAir = 0.5;         // around these, of the letters' size
        constexpr double muchLarger = 1.3;       // figures, for which lines across the page may become a column
        constexpr double spare = 0.03;           // texts may need more than they seem to
        constexpr double filled = 0.9;           // of a panel at the side, by letters that grow
        constexpr double airy = 0.95;            // the same where photos end it
        const bool isSentence = !standBeside() && tried.form != Form::Across && tried.scale < muchLarger;
        const bool hasNotes = !m_column.boxed.isEmpty(); // they hardly grow: no line above them breaks for that
        const double width = innerOf(tried).width(), all = innerOf(tried).height();
        double best = -1e9;
        // Steps down by 0.03 and ends exactly at 0.99: from 1.05 it tries 1.05, 1.02 and 0.99. The
        // 0 after that ends the loop.
        for (double by = lettersWanted(); by > 0; by = by > least ? std::max(least, by - 0.03) : 0) {
            const bool isKept = keepsLines(width, by);
            const double high = isKept ? all : tried.fills ? airy * all : (1 - spare) * all;
            // Where the lines are known to hold, the height is capped near the former one times
            // the growth, so that a cautious measurement doesn't refuse a size that fits.
            const double needed = isKept ? std::min(m_column.heightIn(width, by), 1.03 * by * m_words.height())
                                         : m_column.heightIn(width, by);
            const double broken = m_column.brokenLines(width, by);
            const double gained = by * tried.scale;
            // Letters and figures count together: if the product of their growth isn't visible,
            // the panel is all that changes, and it has to meet stricter limits for padding and
            // filling.
            const bool isPanelAlone = tried.form != Form::Across && gained < visiblyLarger;
            const double leastAround = tried.fills ? leastBeside : leastPadding;
            if ((isPanelAlone || hasNotes) && tried.padding < leastAround * m_scale)
                continue;
            if (tried.form == Form::Block && isDrawn() && needed > mostLongerAlone * by * m_words.height())
                continue;
            if (tried.isInPlace() && by < clearly) // the same words in a box are no gain
                continue;
            // How far the column outgrows its former height, beyond what larger letters explain. A
            // need of 260 for words once 200 high at factor 1 gives 1.3 - 1.1 = 0.2. It takes
            // visibly larger letters to allow that, and it still costs merit below.
            const double longer =
                tried.form == Form::AtSide ? std::max(0.0, needed / (by * m_words.height()) - mostLonger) : 0;
            if (longer > 0 && by < visiblyLarger)
                continue;
            // Half a letter's size: letters of 20 points raised by 1.2 want 12 around them. At the
            // side the demand stops at the least padding.
            const double air = leastAir * by * m_drawing.content.usualSize(m_column.texts);
            const double leastPad = tried.form == Form::AtSide ? std::min(air, leastPadding * m_scale) : air;
            if ((tried.form != Form::Across && tried.padding < leastPad) ||
                (tried.form == Form::Block && broken > (gained < muchLarger ? mostBroken : mostForMuch)) ||
                (isSentence && broken >= 0.5) ||
                (tried.form != Form::Across && broken > fewBroken && (by < clearly || hasNotes)) ||
                (tried.form != Form::Across && by < visiblyLarger && m_column.leavesLoneWords(width, by)) ||
                !m_column.keepsTypedIndents(width, by))
                continue;
            // At the side, letters that grow may take 0.9 of the height: 270 of 300. Otherwise up
            // to 291 may be used, 285 beside photos that fill, and 300 if the lines are known to
            // hold.
            if (needed > (tried.form == Form::AtSide && by > clearly ? filled * all : high) ||
                (!isKept && (!m_column.keepsWords(width, by) || !m_column.keepsCode(width, by))))
                continue;
            const double full = needed / high;
            // Ends the search instead of going on: smaller letters gain less and, as a rule, fill
            // less of the panel, so the next sizes would fare no better.
            if (full < (tried.isWhole  ? leastFullSide
                        : isPanelAlone ? leastFullAlone
                                       : leastFull) ||
                gained < leastGain)
                break;
            // Rewards growth and takes off for longer columns, poor line ends, an emptier panel
            // and broken lines. At 1.2, with one poor end, half filled and 0.1 broken, it is 0.18
            // - 0.15 - 0.15 - 0.07, about -0.19. Breaks weigh far less across the page.
            const double merit = std::log(by) - 0.3 * longer - 0.15 * std::min(3, m_column.poorEnds(width, by)) -
                                 std::max(0.0, 0.65 - full) -
                                 (tried.form == Form::Across ? 0.1 : 0.7) * m_column.brokenLines(width, by);
            if (merit > best) {
                best = merit;
                tried.raised = by;
            }
        }
        // Each point of padding short of the usual costs 0.005, so this settles near ties and
        // hardly more. Padding beyond the usual adds a little.
        const double tight = 0.005 * (usualPadding - tried.padding / m_scale);
        tried.merit = std::log(std::min(tried.scale, 1.8)) + std::log(tried.photos.kept) + best - tight;
        // Still the starting value if no size passed, and then the candidate is dropped.
        return best > -1e9;
    }

    // -- what changes ------------------------------------------------------------------------------------------------

    // In a full colour the two would merge into one heavy form.
    bool hangsFromBand(const QRectF& panel) const
    {
        constexpr double visible = 1.3, high = 8, line = 4; // contrast; points
        const Inks& inks = m_drawing.order.inks;
        // A strip 8 high that ends 4 above the panel, so a thin gap between the two doesn't
        // matter: for a panel that begins at 100 at scale 1 it runs from 88 to 96.
        const QRectF above(panel.left(), panel.top() - (high + line) * m_scale, panel.width(), high * m_scale);
        return above.top() > m_drawing.sheet.top() && contrast(inks.groundOf(above), inks.groundOf(panel)) > visible;
    }

    // A picture whose top or foot has the page's colour, and no line around it.
    bool fadesIntoPage(int figure) const
    {
        constexpr int alike = 12, around = 2; // of 255; pixels
        constexpr double nearlyAll = 0.9;
        const QImage& painted = m_drawing.order.users.picture;
        // From page units to pixels of the painted page, cut to the image, as pixels outside it
        // can't be read.
        const QRect box =
            transformBetween(m_drawing.page, painted.rect()).mapRect(at(figure).box).toRect() & painted.rect();
        const auto isEdgeless = [&](int x, int y) {
            // Five pixels downwards through the edge, compared with the uppermost. At the image's
            // own border the cut leaves fewer, three for the topmost row.
            const QRect across = QRect(x, y - around, 1, 2 * around + 1) & painted.rect();
            const QColor first = painted.pixelColor(across.topLeft());
            for (int next = across.top() + 1; next <= across.bottom(); ++next)
                if (const QColor one = painted.pixelColor(x, next);
                    std::max({std::abs(one.red() - first.red()), std::abs(one.green() - first.green()),
                              std::abs(one.blue() - first.blue())}) > alike)
                    return false;
            return true;
        };
        const auto fadesAt = [&](int y) {
            int edgeless = 0;
            // QRect::right() is the last pixel inside, so <= is right here. Of a picture 200
            // pixels wide more than 180 columns must show no edge.
            for (int x = box.left(); x <= box.right(); ++x)
                edgeless += isEdgeless(x, y);
            return edgeless > nearlyAll * box.width();
        };
        return at(figure).kind == Kind::Picture && !box.isEmpty() && (fadesAt(box.top()) || fadesAt(box.bottom()));
    }

    // Words that would be too faint on it take another ink. Beside what fades a full colour would end in the air.
    QString lookOf(const QRectF& panel) const
    {
        // One such figure is enough to rule out the strong look for the whole split.
        const bool fades = std::any_of(m_figures.begin(), m_figures.end(),
                                       [&](int figure) { return m_drawing.melts(figure) || fadesIntoPage(figure); });
        const QString strong = m_drawing.strongLook(m_column.texts, panel);
        if (!strong.isEmpty() && !fades && !hangsFromBand(panel))
            return strong;
        // Boxed texts have a ground of their own, so the panel's colour needn't suit their
        // letters.
        QVector<int> bare = m_column.texts;
        takeWhere(bare, [&](int text) { return m_column.boxed.contains(text); });
        const QString quiet = m_drawing.quietLook(bare, panel);
        // If no quiet look suits the words, one is chosen without regard to them, and setTexts()
        // has their ink made readable afterwards. It may be empty too, and then run() gives up.
        return quiet.isEmpty() ? m_drawing.quietLook({}, panel) : quiet;
    }

    void setFigures(const Split& chosen)
    {
        if (chosen.fills)
            return m_photos->set(chosen.photos, m_heights);
        if (m_arePictures) {
            for (int i = 0; i < m_figures.size(); ++i) {
                // A shape's stored box may differ from the part that shows. The move is worked out
                // between the shown boxes and applied to the stored one, so the two keep their
                // relation. chosen.figures must have the order of m_figures.
                const QTransform move = transformBetween(m_drawing.shownBox(m_figures[i]), chosen.figures[i]);
                m_drawing.place(m_figures[i], move.mapRect(m_drawing.boxes[m_figures[i]]));
            }
            return;
        }
        const QTransform move = transformBetween(m_shown, chosen.figures.first());
        for (const int figure : m_figures) {
            m_drawing.place(figure, move.mapRect(m_drawing.boxes[figure]));
            // Text within a drawing takes on its growth, so that labels keep their proportion to
            // the shapes around them.
            if (at(figure).kind == Kind::Text)
                m_drawing.raised[figure] = chosen.scale;
        }
    }

    // Paints the panel and sets the words on it. The rule is moved first, while m_words still
    // tells on which side of them it stood, and the card exists before its place among the shapes
    // is settled.
    void setTexts(const Split& chosen, const QString& look)
    {
        const double pad = chosen.padding;
        QRectF inner = innerOf(chosen);
        m_drawing.panel = chosen.painted();
        m_drawing.keepsHeadline = true;
        if (m_rule >= 0)
            setRule(chosen.panel);
        for (const int text : qAsConst(m_column.texts))
            dropUnseenMarks(text, chosen.painted());
        // Words that enter later bring the panel as the fill of their own box. A separate card
        // would stand there empty until they come.
        const bool isBrought = entersLater(m_column.texts.first());
        const pugi::xml_node card =
            isBrought ? at(m_column.texts.first()).node : m_drawing.addCard(chosen.painted(), look);
        if (chosen.below > 0) { // which may lie behind all else
            const pugi::xml_node title = at(m_drawing.order.drawing.title.first().parts.first().shape).node;
            // Later siblings are painted over earlier ones. If the headline is found before the
            // card, the card would cover it, so it moves to just before the headline; if it isn't
            // found, nothing needs to change.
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
        // Limits the air above the words to what they had, and the same below. With 300 of height,
        // 200 needed and words that began 20 below the top, the spare 100 becomes 40, the area 240
        // high, and the words begin at 20.
        if (isBelowHeadline(chosen) || chosen.below > 0) { // a gap between them would tear them apart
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
            // A single text gets the whole area as its box. Several are stacked from top, each
            // with its own height and the gap after it, grown like the letters.
            const QRectF place = isAlone ? inner : QRectF(inner.left(), top, inner.width(), heights[i]);
            m_column.set(text, place, chosen.raised, isAlone);
            m_heights[idOf(at(text).node)] = place.height() + (isAlone ? pad / 2 : 2);
            // Has to come before the skip for boxed texts, which take up height like the others
            // but keep their alignment and ink.
            top += heights[i] + gaps[i];
            if (m_column.boxed.contains(text))
                continue;
            if (chosen.form != Form::Across)
                m_column.alignLeft(text);
            m_drawing.keepReadable(text, ground);
        }
        // The text's box grows to the whole panel, so its insets must hold the words where they
        // are: with a panel from 600 to 900 and an inner area from 620 to 880 they are 20 on
        // either side.
        if (isBrought) {
            const int text = m_column.texts.first();
            m_drawing.bringPanel(text, chosen.panel, look, inner.left() - chosen.panel.left());
            set(textBodyOf(at(text).node).child("a:bodyPr"), "rIns", emu(chosen.panel.right() - inner.right()));
        }
    }

    // It becomes an edge of the panel.
    void setRule(const QRectF& panel)
    {
        QRectF& line = m_drawing.boxes[m_rule];
        // The rule keeps its side of the words and its width, and takes the panel's height.
        const bool isLeft = line.center().x() < m_words.center().x();
        line = {isLeft ? panel.left() : panel.right() - line.width(), panel.top(), line.width(), panel.height()};
    }

    // Above the words, where theirs begin.
    void setTitle(const QRectF& inner, const QColor& ground)
    {
        const int title = m_drawing.order.drawing.title.first().parts.first().shape;
        QRectF box = m_drawing.boxes[title];
        const QRectF within = m_drawing.withoutInsets(title, box);
        // Works back from the letters to the box: an inner area that begins at 620 and an inset of
        // 7 put the box at 613. The 2 added at the right is slack against a new line break. Top
        // and bottom stay as they were.
        box.setLeft(inner.left() - (within.left() - box.left()));
        box.setRight(inner.right() + (box.right() - within.right()) + 2);
        setBox(at(title).node, box);
        m_column.alignLeft(title);
        m_drawing.keepReadable(title, ground);
    }
};

} // namespace

// The photo at the edge goes first; a Splitter is made only if that returns false. True means that
// one of the two has laid out the slide.
bool Drawing::laySplit(Heights& heights)
{
    return layPhotoAtEdge(heights) || Splitter(*this, heights).run();
}
