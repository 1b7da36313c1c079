/*
 * Puts panels behind the listings of a slide and raises their letters as far as the bare page
 * around them allows. For each text with a listing, find splits the paragraphs into blocks,
 * takeRoom settles the area that its panels may fill, and levelWith and findScale adjust its top
 * and find the scale of its letters. layListing passes the smallest scale of all texts to set,
 * which moves frames, adds cards and changes the markup. The calls have to keep this order, as
 * each reads what the former ones left in the members, and every check comes before the first set.
 */
#include "service/composing/rearranging/rearranger.h"

#include "service/composing/tidying/letters/whole_lines.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/listings.h"

namespace
{

// In points, on a slide of the usual size.
constexpr double beside = 18, leastBeside = 8, besideSmaller = 12; // letters
constexpr double spare = 3;                                        // lines that fill their frame exactly would break
constexpr double padding = 14, leastPadding = 6;
constexpr double apart = 12, leastApart = 8; // panels and other lines
constexpr double belowTitle = 18;

// What stands between blank lines or lines of another kind.
struct Block {
    // Both ends are included. Blank lines within a block lie in this span, those after its last
    // visible paragraph do not.
    int first = 0, last = 0; // paragraphs
    bool isListing = false;
    QRectF lines; // where they stand on the user's slide
};

// A text with its listings, which stand as large as its room allows; or where they are, if something lies on them.
class ListedText : private Rearranger
{
public:
    ListedText(Drawing& drawing, Heights& heights, int text)
        : Rearranger(drawing, heights)
        , m_text(text)
    {
    }

    // Where this is false, layListing gives up on the whole slide. It adds to m_blocks, m_blanks
    // and m_lines without clearing them, so it may run only once for each object, and before all
    // other calls.
    bool find()
    {
        if (entersLater(m_text) || at(m_text).group >= 0 || !isWritable())
            return false;
        const QVector<QRectF> places = placesOfParagraphs(m_drawing.order.users.lines.value(idOf(at(m_text).node)));
        const QVector<bool> belong = linesOfListings(at(m_text));
        const auto paragraphs = textBodyOf(at(m_text).node).children("a:p");
        m_paragraphs = {paragraphs.begin(), paragraphs.end()};
        // Each place is matched with the paragraph of the same index, so more places than
        // paragraphs would read past the end of m_paragraphs.
        if (belong.isEmpty() || places.size() > int(m_paragraphs.size()))
            return false;
        const Inheritance inherited(m_drawing.slide, at(m_text).node);
        for (int i = 0; i < places.size(); ++i) {
            if (places[i].isEmpty()) {
                // Blank lines before the first block are not noted, as m_above accounts for them,
                // nor are those that are low already.
                if (!m_blocks.isEmpty() && !isLow(m_paragraphs[i]))
                    m_blanks += i;
                continue;
            }
            bool isListing = false;
            for (int line = 0; line < belong.size(); ++line)
                isListing |= at(m_text).lines[line].paragraph == m_paragraphs[i] && belong[line];
            // Panel and frame are reckoned from one common left edge, which a listing set in any
            // other way does not have.
            if (isListing && QString(inherited.ofParagraph(m_paragraphs[i], "algn").as_string("l")) != "l")
                return false;
            // A blank line alone opens no new block: listing, blank, listing is one block, but
            // listing, words, listing makes three.
            if (m_blocks.isEmpty() || m_blocks.last().isListing != isListing)
                m_blocks += Block{i, i, isListing, {}};
            m_blocks.last().last = i;
            m_blocks.last().lines |= places[i];
            m_lines |= places[i];
        }
        const QRectF frame = m_drawing.withoutInsets(m_text, m_drawing.boxes[m_text]);
        // A single block remembers how far it stands in from its frame, 14 for a frame at 50 and
        // lines at 64, so that set can place the frame by it. Several blocks are taken to begin at
        // the frame's edge or left of it, and m_hang stays 0.
        if (m_blocks.size() == 1)
            m_hang = std::max(0.0, m_lines.left() - frame.left());
        else
            m_lines.setLeft(std::min(m_lines.left(), frame.left()));
        if (!places.isEmpty() && places.first().isEmpty())
            m_above = std::max(0.0, m_lines.top() - frame.top());
        m_whole = widthOfWholeLines();
        // The frame of a painted text gives way to the panel, so the text must be one listing
        // throughout; other words would be left without their frame.
        return !m_blocks.isEmpty() && (!at(m_text).isPainted || (m_blocks.size() == 1 && m_blocks.first().isListing));
    }

    bool isMixed() const { return m_blocks.size() > 1; }
    bool hasPanel() const // that can be seen
    {
        // A fill of its own counts as a panel only if it stands out from the ground around it by
        // more than unseen.
        const QColor fill = m_drawing.order.inks.theme().fillOf(at(m_text).node);
        return m_drawing.liesOnPanel(m_text) ||
               (fill.isValid() && fill.alpha() > 0 &&
                contrast(fill, m_drawing.order.inks.groundOf(m_drawing.boxes[m_text])) > unseen);
    }

    // Panels begin below the headline, reach around the lines where the page is bare, and keep off all else.
    void takeRoom(const QVector<int>& others)
    {
        constexpr double near = 0.04; // of the page's width
        const Passages& title = m_drawing.order.drawing.title;
        const double width = m_drawing.page.width();
        m_room = m_drawing.room;
        QRectF around = m_lines.adjusted(-leastBeside * m_scale, -leastPadding * m_scale,
                                         (leastBeside + spare) * m_scale, leastPadding * m_scale);
        // Where unbroken lines would not fit into the room even with the least air, the indent of
        // the lines may be used as well.
        if (m_whole + (2 * leastBeside + spare) * m_scale > m_room.width())
            around.setLeft(around.left() - m_hang);
        // The strip is higher than 0 only if the lines with their padding begin above the room:
        // for 90 against a room from 100 it is 10 high, and if it is bare the room begins at 90.
        if (const QRectF strip(QPointF(m_room.left(), around.top()), m_room.topRight());
            strip.height() > 0 && m_drawing.isEvenIn(strip, m_drawing.order.inks.groundOf(strip)))
            m_room.setTop(strip.top());
        // Takes the wider area as the room only if its ground is even, and otherwise leaves the
        // room as it was. To reach further down, some page below it must be bare too, which is
        // checked but not taken.
        const auto reachTo = [&](double left, double right, double bottom) {
            const QRectF wider(QPointF(left, m_room.top()), QPointF(right, bottom));
            const double air = bottom > m_room.bottom() ? leastApart * m_scale : 0;
            const QRectF withAir = wider.adjusted(0, 0, 0, air) & m_drawing.page;
            const bool isBare = m_drawing.isEvenIn(withAir, m_drawing.order.inks.groundOf(wider));
            if (isBare)
                m_room = wider;
            return isBare;
        };
        // The room lines up with the headline's letters if they begin within 4 per cent of the
        // page's width, 38.4 on a page 960 wide.
        if (!title.isEmpty())
            if (const double left = lettersOf(title.first().parts.first().shape).left();
                std::abs(left - m_room.left()) < near * width)
                reachTo(left, m_room.right(), m_room.bottom());
        const double left = std::min(m_room.left(), std::max(around.left(), near / 2 * width));
        const double wide = std::max(m_room.right(), around.right());
        // The first right edge with bare ground wins: one that mirrors the left margin, then one
        // with 10 points to spare, then the narrowest. None goes beyond 98 per cent of the page's
        // width.
        for (const double right : {std::max(wide, width - left), wide + (beside - leastBeside) * m_scale, wide})
            if (reachTo(left, std::min(right, (1 - near / 2) * width), m_room.bottom()))
                break;
        // Tests the room as it stands by now. If it is not bare, its left edge draws in towards
        // the lines.
        if (!reachTo(m_room.left(), m_room.right(), m_room.bottom())) // words of the page at its edge
            m_room.setLeft(std::max(m_room.left(), around.left()));
        const double height = m_drawing.page.height(); // as low as the lines stood
        // Starts between 96 and 98 per cent of the page's height, 518.4 to 529.2 of 540, and
        // climbs by 3 points at a time until the ground is bare or the room's present bottom is
        // reached.
        for (double bottom = std::clamp(around.bottom(), (1 - near) * height, (1 - near / 2) * height);
             bottom > m_room.bottom(); bottom -= spare * m_scale)
            if (reachTo(m_room.left(), m_room.right(), bottom))
                break;
        // This has to follow the widening, which would otherwise undo the cuts, and precede the
        // loop below, since keepOff fills m_beside and m_onIt.
        for (const int other : others)
            keepOff(other);
        QVector<QRectF> among; // notes that move along with the lines
        double end = m_drawing.page.right();
        for (const int other : qAsConst(m_beside)) {
            if (!at(other).isPainted || !at(other).hasText())
                continue;
            // About where the note will stand once the lines have moved to the room's left edge.
            const QRectF note = m_drawing.coveredBy(other).translated(m_room.left() - m_lines.left(), 0);
            const bool isAmong = note.top() > around.top() && note.bottom() < around.bottom();
            if (isAmong || m_onIt.contains(other))
                among += note;
            else if (note.left() > m_room.left()) { // it is higher than their panel, which ends before it
                end = std::min(end, note.left());
                m_room.setTop(m_room.top() + std::max(0.0, around.top() - note.top()));
            }
        }
        m_room.setRight(std::min(m_room.right(), end));
        double right = 0;
        for (const QRectF& note : qAsConst(among))
            if (note.right() < end)
                right = std::max(right, note.right());
        // The room should hold the furthest note that moves along, with 26 points of air. As
        // reachTo asks for even ground, the edge is set without it where the room has no such
        // ground anyway.
        if (right += (beside + leastBeside) * m_scale; right > m_room.right() && right < m_drawing.page.right())
            if (!reachTo(m_room.left(), right, m_room.bottom()) &&
                !m_drawing.isEvenIn(m_room, m_drawing.order.inks.groundOf(m_room))) // as on a pattern
                m_room.setRight(right);
        m_look = lookIn(m_room);
    }

    // Panels side by side begin in one line.
    void levelWith(const ListedText& other)
    {
        constexpr double near = 0.1; // of the page's height
        const QRectF& there = other.m_room;
        // Applies only to panels of which neither stands above the other. The higher one comes
        // down, by less than a tenth of the page's height, so it stays within the room that was
        // found for it.
        if ((there.left() >= m_room.right() || there.right() <= m_room.left()) && there.top() > m_room.top() &&
            there.top() < m_room.top() + near * m_drawing.page.height())
            m_room.setTop(there.top());
    }

    // The largest letters, and with them the most air. 0 where there is no room for it.
    double findScale()
    {
        double by = 0;
        if (m_look.isEmpty())
            return 0;
        // Lines that lie within the room may lose up to 4.5 per cent of their size, those that
        // stick out of it up to a quarter.
        m_least = m_room.contains(m_lines) ? hardlySmaller : smallest;
        const double broken = m_lines.width();
        // Tries the lines unbroken first. If their letters had to fall below 0.955 for it, they
        // may break as they did.
        m_lines.setWidth(m_whole);
        if (raisedWith(0) < hardlySmaller)
            m_lines.setWidth(broken);
        if (m_blocks.size() == 1 && !m_staysInPlace && m_drawing.order.caution < keepsLetters) {
            // Lower blank lines have to bring at least 5 per cent: where the letters reach 1.2
            // without them, 1.26 is needed, or else the blank lines stay.
            const double former = raisedWith(0);
            m_spared = spareBlankLines();
            if (raisedWith(0) < visibly * std::max(m_least, former))
                m_spared = 0;
        }
        // More air may cost up to 7 per cent of the largest letters found so far, but no growth
        // may turn into a loss. After 1.4, a share that still allows 0.93 * 1.4 = 1.302 is taken.
        for (const double tried : {0.0, 0.3, 0.6, 1.0, 1.5, 2.0})
            if (const double found = raisedWith(tried);
                found >= std::max(m_least, by > 1 ? std::max(1.0, nearly * by) : by)) {
                by = std::max(by, found);
                m_share = tried;
            }
        // A text held by its neighbours keeps its letters: 1 means that its panel has room, 0
        // makes layListing give up.
        if (m_staysInPlace) // all moves a little at most
            by = by >= 1 && m_blocks.size() == 1 && holdsWhatLiesOnIt() ? 1 : 0;
        // So far by holds the largest letters of all tries, which may belong to a share with less
        // air, so it is worked out again for the share chosen.
        m_share = m_staysInPlace ? std::min(1.0, m_share) : m_share;
        by = by == 0 ? 0 : m_staysInPlace ? 1 : raisedWith(m_share);
        if (by > 0)
            standApartFromHeadline(by);
        return by;
    }

    // Where there is room for it below.
    void standApartFromHeadline(double by)
    {
        const Passages& title = m_drawing.order.drawing.title;
        // The top moves down by no more than the height left over, so the text still fits into the
        // room.
        const double free = m_room.height() - heightAt(by, m_share);
        if (title.isEmpty() || free <= 0)
            return;
        const double nearest = lettersOf(title.first().parts.first().shape).bottom() + belowTitle * m_scale;
        m_room.setTop(std::max(m_room.top(), std::min(nearest, m_room.top() + free)));
    }

    // More room than the lines have between them by themselves.
    double addedBefore(int block, double by, double share) const
    {
        if (block == 0)
            return m_blocks[block].isListing ? paddingAt(share) : 0;
        // The gap that is there grows with the letters, and only what it lacks is added. At a
        // share of 0 and m_scale 1, 6 + 8 = 14 are wanted; a gap of 10 with letters at 1.2 gives
        // 12, so 2 are added.
        const double own = (m_blocks[block].lines.top() - m_blocks[block - 1].lines.bottom()) * by;
        return std::max(0.0, paddingAt(share) + mix(leastApart, apart, share) - own);
    }

    double paddingAt(double share) const { return mix(leastPadding, padding, share); }
    double sideAt(double share) const // less where the lines need the room
    {
        // Half of what the lines leave. In a room of 500, with m_scale 1 and a share of 0, lines
        // of 300 get 18 at each side, lines of 470 get the free 13.5, and lines of 520, which must
        // shrink, get 12.
        const double free = (m_room.width() - m_lines.width() - spare * m_scale) / 2;
        share = m_staysInPlace ? 0 : share;
        const double least = free < 0 ? besideSmaller : leastBeside;
        return std::max(least * m_scale, std::min(free, mix(beside, 1.3 * beside, share)));
    }
    // Shares above 1 run on beyond high: the padding for a share of 2 is 6 + 2 * 8 = 22 points.
    double mix(double low, double high, double share) const { return (low + share * (high - low)) * m_scale; }

    double heightAt(double by, double share) const
    {
        double height = (m_lines.height() - m_spared) * by + (m_blocks.last().isListing ? paddingAt(share) : 0);
        for (int block = 0; block < m_blocks.size(); ++block)
            height += addedBefore(block, by, share);
        return height;
    }

    // The largest scale of the letters with this much air, or 0 where the height does not suffice.
    // Narrow rooms can give less than m_least, so findScale compares the result with it.
    double raisedWith(double share) const
    {
        const QRectF& room = m_room;
        const double side = sideAt(share);
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : at(title.first().parts.first().shape).size();
        // Lines of 400 in a room of 500 with 18 at each side give (500 - 36 - 3) / 400 = 1.1525.
        // Of a gain only 0.985 is used, here 1.135, which leaves a margin before lines break.
        const double wider = (room.width() - 2 * side - spare * m_scale) / m_lines.width();
        double by = std::min(most, wider > 1 ? std::max(1.0, surely * wider) : wider);
        if (headline > 0)
            by = std::min(by, std::max(1.0, headline / at(m_text).size()));
        // The height is no plain multiple of by, since addedBefore gives less as the gaps
        // themselves grow, so the fit is searched downwards in small steps.
        while (by > m_least && heightAt(by, share) > room.height())
            by = std::max(m_least, by - 0.01);
        return heightAt(by, share) > room.height() ? 0 : by;
    }

    // Of the height, by lower blank lines.
    double spareBlankLines() const
    {
        // Takes all paragraphs as equally high: 4 blank ones among 20 that are 400 high count for
        // 80, of which the part 1 - ofBlankLines is won. It looks at the first block only, so
        // findScale asks for it only where there is no other.
        const Block& block = m_blocks.first();
        const int count = block.last - block.first + 1;
        return (1 - ofBlankLines) * m_blanks.size() * m_lines.height() / count;
    }

    void addSpaceAbove(int paragraph, double points) const
    {
        const Inheritance inherited(m_drawing.slide, at(m_text).node);
        // The space is put below the paragraph before, so the index must be at least 1; set calls
        // this only for blocks after the first.
        pugi::xml_node former = m_paragraphs[paragraph - 1];
        pugi::xml_node own = former.child("a:pPr") ? former.child("a:pPr") : former.prepend_child("a:pPr");
        // The space that was there, inherited or not, is counted in, because the new element takes
        // its place. The value is in hundredths of a point: 7.5 points become 750.
        const double all = inherited.spaceBelow(former) + points;
        own.remove_child("a:spcAft");
        putInOrder(
            appendMarkup(own, QString("<a:spcAft><a:spcPts val=\"%1\"/></a:spcAft>").arg(std::lround(all * 100))));
    }

    // The scale may be smaller than the one this text found for itself, while m_share is still its
    // own.
    void set(double by)
    {
        const double share = m_share;
        const QRectF room = m_room;
        const double side = sideAt(share), pad = paddingAt(share);
        const double height = heightAt(by, share);
        const TidyingOrder& order = m_drawing.order;
        // Without measured lines the panels go where the sums below put them, and needsLines asks
        // for the measured ones.
        if (!order.lines && order.needsLines)
            *order.needsLines = true; // to see where they really stand
        const QVector<QRectF> places =
            order.lines ? placesOfParagraphs(order.lines->value(idOf(at(m_text).node))) : QVector<QRectF>();
        double added = 0;
        const double top = room.top();
        for (int i = 0; i < m_blocks.size(); ++i) {
            const Block& block = m_blocks[i];
            const double more = addedBefore(i, by, share);
            added += more;
            if (i > 0 && more > 0)
                addSpaceAbove(block.first, more / by); // it grows along with the letters
            if (!block.isListing)
                continue;
            // A block that began 50 below the first line, with letters at 1.2 and 14 added so far,
            // begins 50 * 1.2 + 14 = 74 below the top.
            const double from = top + added + (block.lines.top() - m_lines.top()) * by;
            QRectF lines(room.left(), from, room.width(), block.lines.height() * by);
            // Measured lines take precedence if they reach as far as this block, but only for its
            // height; the width remains that of the room.
            if (places.size() > block.last) {
                QRectF seen;
                for (int paragraph = block.first; paragraph <= block.last; ++paragraph)
                    seen |= places[paragraph];
                lines = {room.left(), seen.top(), room.width(), seen.height()};
            }
            const QRectF panel = lines.adjusted(0, -pad, 0, pad);
            m_drawing.addCard(panel, m_look);
        }
        // The frame's first line stands where the user's did in his.
        const double above = m_blocks.first().isListing ? pad : 0;
        const QPointF first(room.left() + side, top + above);
        // The frame begins left of and above the first visible line, by the indent and the blank
        // lines at its top, both grown with the letters.
        const QRectF inner(first.x() - m_hang * by, first.y() - m_above * by, room.width() - 2 * side + 2 + m_hang * by,
                           height + m_above * by);
        for (const int other : qAsConst(m_beside))
            m_drawing.place(other, m_drawing.boxes[other].translated(first - m_lines.topLeft()));
        // The insets are the difference between box and frame. Both are read before the box is
        // replaced, so the new box keeps the same insets.
        const QRectF frame = m_drawing.withoutInsets(m_text, m_drawing.boxes[m_text]), &box = m_drawing.boxes[m_text];
        m_drawing.boxes[m_text] = inner.adjusted(box.left() - frame.left(), box.top() - frame.top(),
                                                 box.right() - frame.right(), box.bottom() - frame.bottom());
        m_drawing.letters[m_text] = {first, QSizeF(m_lines.width() * by, height)};
        if (m_spared > 0)
            for (const int blank : qAsConst(m_blanks))
                lowerBlankLine(m_paragraphs[blank], at(m_text).size());
        m_drawing.raised[m_text] = by;
        m_drawing.parted.insert(m_text);
        m_drawing.keepsHeadline = true;
        // All places here are reckoned from the first line down, so the text has to hang from the
        // top of its frame.
        pugi::xml_node body = textBodyOf(at(m_text).node).child("a:bodyPr");
        ::set(body, "anchor", "t");
        m_heights[idOf(at(m_text).node)] = inner.height() + pad;
        dropFrame();
    }

private:
    // Letters, against the user's: with a panel and air around them, or to stay on the page at all.
    static constexpr double most = 1.6, hardlySmaller = 0.955, smallest = 0.75;
    static constexpr double visibly = 1.05, nearly = 0.93, surely = 0.985;

    // A blank line that somebody has lowered himself.
    bool isLow(const pugi::xml_node& paragraph) const
    {
        constexpr double nearly = 0.9;
        // Sizes in the markup are hundredths of a point: for letters of 18 the usual is 1800, and
        // a blank line below 1620 is low. One without a size of its own counts as usual.
        const double usual = 100 * at(m_text).size();
        return paragraph.child("a:endParaRPr").attribute("sz").as_double(usual) < nearly * usual;
    }

    // The widest line of all listings, as if none had broken at the edge of its frame.
    double widthOfWholeLines() const
    {
        const QVector<PaintedLine> lines = m_drawing.order.users.lines.value(idOf(at(m_text).node));
        const QVector<double> ends = endsOfWholeLines(lines);
        // Starting from the painted width, the result is never narrower than the lines are now.
        // Blocks of other words do not widen it.
        double widest = m_lines.width();
        for (const Block& block : m_blocks)
            for (int i = 0; i < lines.size(); ++i)
                if (block.isListing && block.first <= lines[i].paragraph && lines[i].paragraph <= block.last)
                    widest = std::max(widest, ends[i] - m_lines.left());
        return widest;
    }

    // Of the page's own tint, but never pink, which looks like a warning.
    QString lookIn(const QRectF& area) const
    {
        const Inks& inks = m_drawing.order.inks;
        const QColor ground = inks.groundOf(area);
        const bool isPink =
            inks.isLight(ground) && isRed(inks.theme().color(inks.accentOn(ground, m_drawing.headlineInk())));
        return isPink ? lookOfPanel("tx1 @8") : m_drawing.clearLook({m_text}, area);
    }

    bool holdsWhatLiesOnIt() const
    {
        // Anything but texts and lines on the listing makes this fail, and so does a plain text
        // that would stick out of the panel.
        return std::all_of(m_onIt.begin(), m_onIt.end(), [&](int other) {
            return (at(other).kind == SlideShape::Kind::Text || m_drawing.isLine(other)) &&
                   (!m_drawing.isPlainText(other) || m_room.contains(m_drawing.shownBox(other)));
        });
    }

    // In a frame of its own it may stand, which the panel replaces. A colour was chosen.
    bool isWritable() const
    {
        const QColor fill = at(m_text).isPainted ? m_drawing.order.inks.theme().fillOf(at(m_text).node) : QColor();
        if (fill.isValid() && fill.alpha() > 0 && !isPlain(fill))
            return false;
        const pugi::xml_node properties = at(m_text).node.child("p:spPr");
        // A missing attribute reads as "", so a frame that names no preset shape passes as a
        // rectangle. Turned or freely drawn frames do not, as the panel is an upright rectangle.
        return m_drawing.isPlainText(m_text) ||
               (at(m_text).isPainted && at(m_text).rotation == 0 && !properties.child("a:custGeom") &&
                QStringList{"", "rect", "roundRect"}.contains(
                    properties.child("a:prstGeom").attribute("prst").value()));
    }

    void dropFrame() const
    {
        if (!at(m_text).isPainted)
            return;
        // Removing fill and outline is not enough, since a shape without its own can still take
        // them from its style; so empty ones are written.
        pugi::xml_node properties = at(m_text).node.child("p:spPr");
        for (const char* fill :
             {"a:solidFill", "a:gradFill", "a:pattFill", "a:blipFill", "a:grpFill", "a:noFill", "a:ln", "a:effectLst"})
            properties.remove_child(fill);
        appendMarkup(properties, "<a:noFill/><a:ln><a:noFill/></a:ln><a:effectLst/>");
    }

    // What lies on its lines keeps them in their place, and so does what may point at one of them.
    void keepOff(int other)
    {
        const SlideShape& one = at(other);
        const bool isListing = hasListing(one);
        const bool isPicture = one.kind == SlideShape::Kind::Picture || one.kind == SlideShape::Kind::Media;
        // Another listing counts with its letters only, because its frame will be set anew as
        // well.
        const QRectF box = one.kind == SlideShape::Kind::Group ? m_drawing.boxes[other]
                           : isListing                         ? lettersOf(other)
                                                               : m_drawing.coveredBy(other);
        const bool isBeside = box.top() < m_lines.bottom() && box.bottom() > m_lines.top();
        const bool isOnIt = isBeside && box.left() < m_lines.right() && box.right() > m_lines.left();
        // Pictures and other listings at the side merely cut the room, while other shapes at the
        // same height hold the text in place and move along with it.
        const bool pins = isOnIt || (isBeside && !isPicture && !isListing);
        m_staysInPlace |= pins;
        if (pins)
            m_beside += other;
        if (isOnIt) {
            m_onIt += other;
            return;
        }
        // Two listings share what is between them.
        const auto edge = [&](double own, double others) {
            // For lines that end at 300 and a shape from 360, with m_scale 1, the edge is 352. If
            // that is a listing it is (300 + 360 - 12) / 2 = 324, and 336 seen from the other one,
            // which leaves 12 between the two panels.
            const double side = (own < others ? 1 : -1) * m_scale;
            return isListing ? (own + others - side * apart) / 2 : others - side * leastApart;
        };
        QRectF right = m_room, left = m_room, below = m_room, above = m_room;
        right.setRight(std::min(m_room.right(), edge(m_lines.right(), box.left())));
        left.setLeft(std::max(m_room.left(), edge(m_lines.left(), box.right())));
        below.setBottom(std::min(m_room.bottom(), edge(m_lines.bottom(), box.top())));
        above.setTop(std::max(m_room.top(), edge(m_lines.top(), box.bottom())));
        QVector<QRectF> rooms;
        if (box.left() >= m_lines.right())
            rooms += right;
        if (box.right() <= m_lines.left())
            rooms += left;
        if (box.top() >= m_lines.bottom())
            rooms += below;
        if (box.bottom() <= m_lines.top())
            rooms += above;
        // A shape that is not on the lines is clear of them on at least one side, so rooms has an
        // entry here. The cut that leaves the largest area wins.
        if (box.intersects(m_room))
            m_room =
                *std::max_element(rooms.begin(), rooms.end(), [](auto& a, auto& b) { return areaOf(a) < areaOf(b); });
    }

    const int m_text;
    QRectF m_room;
    QRectF m_lines;
    QVector<Block> m_blocks;
    std::vector<pugi::xml_node> m_paragraphs;
    QVector<int> m_blanks;          // paragraphs, too
    double m_spared = 0;            // of the lines' height, by these
    double m_share = 0;             // of the most air
    double m_least = 1;             // letters
    double m_hang = 0, m_above = 0; // from the frame to the first of them
    double m_whole = 0;             // the widest line, if none broke
    bool m_staysInPlace = false;
    QVector<int> m_beside, m_onIt; // other shapes
    QString m_look;                // of its panels
};

} // namespace

bool Drawing::layListing(Heights& heights)
{
    if (bare.isNull() || order.caution >= keepsPlaces || room.isEmpty())
        return false;
    QVector<ListedText> listed;
    QVector<int> all, texts;
    for (const int shape : order.drawing.fixed)
        if (at(shape).kind == SlideShape::Kind::Picture || at(shape).kind == SlideShape::Kind::Media)
            all += shape;
    for (const int shape : qAsConst(body)) {
        if (at(shape).isHidden || (!isSeen(shape) && at(shape).kind != SlideShape::Kind::Group))
            continue;
        // Members of a group are left out, since the group itself counts as one shape.
        if (at(shape).group < 0 && !forgotten.contains(shape))
            all += shape;
        if (!hasListing(at(shape)))
            continue;
        if (isTypedAsTable(at(shape)))
            return false;
        listed += ListedText(*this, heights, shape);
        texts += shape;
        if (!listed.last().find())
            return false;
    }
    for (int i = 0; i < listed.size(); ++i) {
        QVector<int> others = all;
        // A text left among the others would lie on its own lines and so hold itself in place.
        others.removeOne(texts[i]);
        listed[i].takeRoom(others);
    }
    double by = listed.isEmpty() ? 0 : 10;
    // A loop of its own, because levelWith needs the rooms of all texts. It comes before
    // findScale, as a lower top leaves less height for the letters.
    for (ListedText& one : listed) {
        for (const ListedText& other : qAsConst(listed))
            one.levelWith(other);
        by = std::min(by, one.findScale());
    }
    // Another panel in place of somebody's own is no gain.
    constexpr double larger = 1.15;
    // Without any listing by is 0 and all_of holds for the empty list, so such slides end here
    // too.
    if (by < larger && std::all_of(listed.begin(), listed.end(), [](auto& one) { return one.hasPanel(); }))
        return false;
    const bool hasFailed = order.lines && order.lines->isEmpty(); // nobody knows where panels among words would lie
    if (by == 0 || (hasFailed && std::any_of(listed.begin(), listed.end(), [](auto& one) { return one.isMixed(); })))
        return false;
    for (ListedText& text : listed)
        text.set(by);
    return true;
}
