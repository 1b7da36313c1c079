/*
 * Enlarges the words of a diagram whose boxes are joined by lines, and moves its boxes, lines,
 * panels and marks to make room for them. layJoined() gets the parts from findJoined() and hands
 * them to a Joiner, which chooses colours once and then tries falling sizes until everything has a
 * place. While it tries, the results gather in its own copy of the parts, as the new places of
 * panels and marks. Only write() and what it calls change the shapes, so it must run right after a
 * try in which all tests held.
 */
#include "service/composing/rearranging/joined/joined_places.h"
#include "service/composing/rearranging/rearranger.h"

#include "service/composing/setting/objects.h"
#include "service/composing/tidying/growth/ring.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;
using Box = JoinedParts::Box;
using Mark = JoinedParts::Mark;
using Frame = JoinedParts::Frame;
using Sizes = JoinedPlaces::Sizes;

// In points, on a slide of the usual size.
constexpr double padding = JoinedParts::padding, aroundBoxes = JoinedParts::aroundBoxes;
// A least width, not a fixed one: drawLine() raises thinner lines to it and leaves thicker ones as
// they are.
constexpr double strongLine = 2.25;

// The first limit on growth that arrange() tries; the lower ones stand in its loop.
constexpr double mostRaised = 2.3;
// The average growth that is worth a change when the colours stay. gains() asks for less where new
// colours come with it.
constexpr double leastRaised = 1.15;

// Somebody has chosen it for them, though it is pale.
bool haveOtherHue(const QColor& fill, const QColor& accent)
{
    constexpr int nearHue = 40;
    // Below this a fill is too grey for its hue to count, so the accent may replace it whatever
    // its hue is.
    constexpr double leastChroma = 0.1;
    return chroma(fill) > leastChroma && hueDistance(fill, accent) > nearHue;
}

// Works on a copy of the found parts, so a failed try can leave half-filled places behind: the
// next try overwrites them.
class Joiner : Rearranger
{
public:
    Joiner(Drawing& drawing, Heights& heights, const JoinedParts& parts)
        : Rearranger(drawing, heights)
        , m_parts(parts)
        , m_places(drawing, m_parts)
    {
    }

    // True only when an arrangement was written. A false result means that the shapes stand as
    // they stood.
    bool run()
    {
        QVector<QRectF> boxes;
        for (const Box& box : m_parts.boxes)
            boxes += box.was;
        if (haveRing(boxes) || haveStairs(boxes))
            return false; // rows would squash them
        // Chosen once for both tries. This holds because squareUp() keeps the number and order of
        // the boxes, by which the colours are indexed.
        const Colours colours = chooseColours();
        // squareUp() changes m_parts for good, so it comes only after the round boxes have failed
        // at each size.
        return arrange(colours) || (squareUp(m_drawing, m_parts) && arrange(colours));
    }

private:
    // Both lists run parallel to the boxes, except in a default Colours, which has no entries and
    // may only go where isNew is asked first, as in drawLine().
    struct Colours {
        QVector<QString> fills, inks; // empty where they stay
        // Set only when all entries of fills hold the same new fill, so drawLine() can take the
        // first one for the lines.
        bool isNew = false;
    };

    bool arrange(const Colours& colours)
    {
        // A limit whose layout fails on panels, lines or marks leads on to the next lower one. Too
        // little gain ends the search at once, as lower limits are meant for smaller letters.
        for (const double most : {mostRaised, 1.8, 1.4}) {
            const std::optional<Sizes> sizes = m_places.sizes(most);
            if (!sizes || !gains(*sizes, colours))
                return false; // letters hardly grow
            const QVector<QRectF> boxes = m_places.boxesAt(*sizes);
            const QVector<Way> ways = waysBetween(m_parts.joints, boxes, m_parts.areRound(), m_scale);
            // All three are asked about the same boxes and lines, so when they hold, the places
            // stored in panels and marks fit what write() gets.
            if (frameAgain(boxes) && areClear(ways, boxes) && placeMarks(boxes, ways, sizes->raised)) {
                write(boxes, ways, *sizes, colours);
                return true;
            }
        }
        return false;
    }

    // The opened groups come last, because writeMembers() reads the places and sizes that the
    // steps before it have stored.
    void write(const QVector<QRectF>& boxes, const QVector<Way>& ways, const Sizes& sizes, const Colours& colours)
    {
        for (const Frame& frame : qAsConst(m_parts.frames))
            m_drawing.place(frame.shape, frame.now);
        for (int i = 0; i < m_parts.boxes.size(); ++i)
            set(i, boxes[i], m_places.raisedIn(i, sizes.raised), colours);
        writeMarks();
        // Lines in different colours tell things apart, so they get an empty Colours and keep
        // their own; their width may still grow.
        const bool saysMore = hasSeveralInks(m_parts.joints);
        for (int i = 0; i < ways.size(); ++i)
            drawLine(m_parts.joints[i], ways[i], saysMore ? Colours() : colours);
        for (const int group : qAsConst(m_parts.opened))
            writeMembers(group);
    }

    bool hasSeveralInks(const QVector<Joint>& joints) const
    {
        // rgb() leaves the alpha out, so lines that differ only in transparency count as one
        // colour.
        QSet<QRgb> inks;
        for (const Joint& joint : joints)
            inks.insert(m_drawing.order.inks.theme()
                            .fillIn(shownForm(at(joint.shape).node).child("p:spPr").child("a:ln"))
                            .rgb());
        return inks.size() > 1;
    }

    // Panels stay around the same boxes.
    bool frameAgain(const QVector<QRectF>& boxes)
    {
        for (Frame& frame : m_parts.frames) {
            QRectF was;
            // Emptied first, since arrange() may come here several times and the union below would
            // keep the boxes of the last try.
            frame.now = {};
            for (const int box : qAsConst(frame.boxes)) {
                was |= m_parts.boxes[box].was;
                frame.now |= boxes[box];
            }
            // Each side keeps its former margin within these limits: at scale 1 a margin of 3
            // becomes 8. std::clamp needs the lower limit not to exceed aroundBoxes.
            const auto kept = [&](double margin) { return std::clamp(margin, 8 * m_scale, aroundBoxes * m_scale); };
            frame.now.adjust(-kept(was.left() - frame.was.left()), -kept(was.top() - frame.was.top()),
                             kept(frame.was.right() - was.right()), kept(frame.was.bottom() - was.bottom()));
            // A panel may reach half a margin out of the room, which is what findRoom() takes off
            // the room when there are panels.
            frame.now &= grown(m_parts.room, aroundBoxes / 2 * m_scale);
            for (int i = 0; i < boxes.size(); ++i)
                if (!frame.boxes.contains(i) && grown(boxes[i], 4).intersects(frame.now))
                    return false; // a panel would reach other boxes
        }
        return true;
    }

    // -- colours -----------------------------------------------------------------------------------------------------

    // Black letters on strong colours read badly.
    void darken(Colours& colours, const QVector<QColor>& fills, const QColor& ground) const
    {
        constexpr double strong = 2.8; // contrast to white
        // All conditions must hold: a strong, saturated fill on a panel, a nearly white ground,
        // and nearly black letters. Only the ink of the first line is asked; where there is none
        // it is invalid and the box stays.
        for (int i = 0; i < fills.size(); ++i)
            if (const QColor ink = at(m_parts.boxes[i].shape).lines.value(0).ink;
                contrast(fills[i], Qt::white) > strong && fills[i].hsvSaturation() > 100 && !m_parts.boxes[i].isLoose &&
                contrast(ground, Qt::white) < 2 && ink.isValid() && contrast(ink, Qt::white) > 10) {
                // isNew stays false here, so the lines keep their colour and gains() still asks
                // for the larger growth.
                colours.fills[i] = m_drawing.order.inks.readable(fills[i].name(), Qt::white);
                colours.inks[i] = "#FFFFFF";
            }
    }

    // Ends in one of three ways: nothing changes, single strong boxes get white letters, or all
    // boxes get one new fill made from the accent.
    Colours chooseColours() const
    {
        const Theme& theme = m_drawing.order.inks.theme();
        Inks& inks = m_drawing.order.inks;
        const QColor ground = inks.groundOf(m_parts.all);
        Colours colours;
        // Empty strings stand for boxes that stay, so each early return below is a valid answer
        // that set() can index.
        colours.fills.resize(m_parts.boxes.size());
        colours.inks.resize(m_parts.boxes.size());
        QVector<QColor> fills, outlines;
        for (const Box& box : m_parts.boxes) {
            const pugi::xml_node look = shownForm(at(box.shape).node).child("p:spPr");
            QColor fill = theme.fillOf(shownForm(at(box.shape).node));
            // One box with a picture, gradient, pattern, mixed ink or something showing through it
            // is enough to leave the colours of all boxes alone.
            if (look.child("a:blipFill") || look.child("a:gradFill") || look.child("a:pattFill") ||
                !m_drawing.hasPlainInk(box.shape, fill.isValid() && fill.alpha() > 0 ? over(fill, ground) : ground) ||
                m_drawing.showsThrough(box.shape))
                return colours;
            // Compared as seen: a half transparent fill is mixed with the ground, and a box
            // without a visible fill counts as the ground itself.
            fill = fill.isValid() && fill.alpha() > 0 ? over(fill, ground) : ground;
            fills += fill;
            if (const QColor outline = theme.fillIn(look.child("a:ln")); outline.isValid() && outline.alpha() > 0)
                outlines += outline;
        }
        const bool isAlike = std::all_of(fills.begin(), fills.end(), [&](auto& one) { return one == fills.first(); });
        // Boxes without a visible outline add nothing to the list. When it is empty, all_of is
        // true and first() is never called.
        const bool areOutlinesAlike =
            std::all_of(outlines.begin(), outlines.end(), [&](auto& one) { return one == outlines.first(); });
        if (!isAlike || !areOutlinesAlike || contrast(fills.first(), ground) > 2) {
            darken(colours, fills, ground);
            return colours; // they say something, or are strong already
        }
        const QString white = theme.isDark() ? "tx1" : "bg1";
        const QString accent = inks.accentOn(ground, m_drawing.headlineInk());
        const QString fill = inks.readable(accent, theme.color(white));
        // The new fill is dropped when it would hardly stand out from the ground, when the accent
        // turns brown, or when the boxes have a hue of their own.
        if (contrast(theme.color(fill), ground) < 1.3 || turnsBrown(theme.color(accent)) ||
            haveOtherHue(fills.first(), theme.color(fill)))
            return colours;
        colours.fills.fill(fill);
        colours.inks.fill(inks.readable(white, theme.color(fill)));
        colours.isNew = true;
        return colours;
    }

    // Compares the average growth, weighted by the width of each text, with what is asked. Widths
    // of 10 and 30 raised by 1.0 and 1.3 give 49 of 40, or 1.225, which passes 1.15.
    bool gains(const Sizes& sizes, const Colours& colours) const
    {
        constexpr double withColour = 1.08;
        double raised = 0, letters = 0;
        for (int i = 0; i < m_parts.boxes.size(); ++i) {
            const int count = widthOf(at(m_parts.boxes[i].shape).text());
            raised += m_places.raisedIn(i, sizes.raised) * count;
            letters += count;
        }
        return raised >= (colours.isNew ? withColour : leastRaised) * letters;
    }

    // -- all else ----------------------------------------------------------------------------------------------------

    bool areClear(const QVector<Way>& ways, const QVector<QRectF>& boxes) const
    {
        // A line that leaves and arrives on the same side has to bend back, which is allowed only
        // where around is not negative.
        for (int i = 0; i < ways.size(); ++i)
            if (ways[i].leaves == ways[i].arrives && m_parts.joints[i].around < 0)
                return false; // a line would go around
        QVector<Way> former;
        for (const Joint& joint : m_parts.joints)
            former += joint.former;
        // The two boxes at its ends are left out, as a line has to touch them. The others are
        // grown by 2, so a line that just grazes one counts too.
        for (int i = 0; i < ways.size(); ++i)
            for (int box = 0; box < boxes.size(); ++box)
                if (box != m_parts.joints[i].from && box != m_parts.joints[i].to &&
                    crosses(ways[i], grown(boxes[box], 2), m_parts.boxes[box].isRound))
                    return false; // a line would cross a box
        // Crossings that were there before are accepted; only a higher number fails.
        if (crossings(ways) > crossings(former))
            return false; // more lines would cross
        return true;
    }

    // Beside a part of the line, or on it where its own ground lies below the words; nothing where no place is free.
    std::optional<QRectF> placeOn(int joint, int mark, const QSizeF& size, const QVector<Way>& ways,
                                  const QVector<QRectF>& taken) const
    {
        // The first two limit the gap between words and line; the last is the piece of line that
        // must stay visible at each end of words that lie on it.
        constexpr double least = 5, most = 10, end = 8; // points
        const Joint& former = m_parts.joints[joint];
        const QRectF was = m_drawing.shownBox(mark);
        const QLineF chord(former.start, former.end);
        // Points from the middle of the straight line between the old ends to the words, which
        // tells the side on which they stood.
        const QPointF away = was.center() - chord.center();
        // The old gap is kept within the limits: at scale 1 words that stood 2 away get 5, and
        // words 30 away get 10.
        const double clear = std::clamp(distanceTo(was, former.former), least * m_scale, most * m_scale);
        std::optional<QRectF> best;
        double lowest = 1e9;
        // Tries five spots on both sides of each part and keeps the cheapest that is free.
        for (const QLineF& part : partsOf(ways[joint]))
            for (const double share : {0.5, 0.35, 0.65, 0.2, 0.8})
                for (const int side : {-1, 1}) {
                    // A vector of length one along the part. The lower limit of 1 avoids a
                    // division by zero where a part has no length.
                    const QPointF along = (part.p2() - part.p1()) / std::max(1.0, part.length());
                    // At a right angle to the part. For a line to the right, side -1 gives (0, 1),
                    // which is below it, since y grows downwards.
                    const QPointF across(along.y() * side, -along.x() * side);
                    // What the words take up along the part, with the visible ends: on a level
                    // line, words 60 wide need 76 at scale 1.
                    const double length =
                        std::abs(along.x()) * size.width() + std::abs(along.y()) * size.height() + 2 * end * m_scale;
                    const bool isOnLine = at(mark).isPainted && length < part.length();
                    // On the line both sides are the same place, so only the middle with the first
                    // side is tried.
                    if (isOnLine && (share != 0.5 || side > 0))
                        continue;
                    // From the line to the middle of the words: half their extent across it and
                    // the gap. On a level line, words 20 high with a gap of 5 stand 15 away.
                    const double by = isOnLine ? 0
                                               : std::abs(across.x()) * size.width() / 2 +
                                                     std::abs(across.y()) * size.height() / 2 + clear;
                    const QRectF box = centredIn({part.pointAt(share) + across * by, QSizeF()}, size);
                    const bool isBeyond = std::abs(along.x()) > 0.9 && part.length() < size.width();
                    // The tolerance lets words that stood almost on the line count as being on
                    // either side.
                    const bool isSameSide = QPointF::dotProduct(away, across) > -0.2 * size.height();
                    // Lower is better. A share of 0.35 costs 15, as much as changing sides; a part
                    // 100 long saves 30; a level part shorter than the words costs 60, and a place
                    // below costs 5.
                    const double cost = std::abs(share - 0.5) * 100 - part.length() * 0.3 + (isSameSide ? 0 : 15) +
                                        (isBeyond ? 60 : 0) + (across.y() > 0.5 ? 5 : 0);
                    // Places that cannot win are skipped before the tests against all boxes and
                    // lines. On a tie the earlier place stays.
                    if (cost >= lowest || !m_parts.room.adjusted(-8, -8, 8, 8).contains(box))
                        continue;
                    const bool isFree = std::none_of(taken.begin(), taken.end(), [&](const QRectF& other) {
                        return grown(box, 1).intersects(other);
                    });
                    bool isCrossed = false;
                    // Its own line may run through the words only where they are meant to lie on
                    // it.
                    for (int i = 0; i < ways.size(); ++i)
                        isCrossed |= (i != joint || !isOnLine) && crosses(ways[i], box);
                    if (isFree && !isCrossed) {
                        lowest = cost;
                        best = box;
                    }
                }
        return best;
    }

    // All of them in one size: the largest for which there is room.
    bool placeMarks(const QVector<QRectF>& boxes, const QVector<Way>& ways, double by)
    {
        // For a growth of 2 this tries 2, 1.6, 1.3 and 1, never less than the present size.
        // m_raisedMarks keeps the value that fitted.
        for (const double share : {1.0, 0.8, 0.65, 0.5})
            if (m_raisedMarks = std::max(1.0, share * by); placeMarksIn(boxes, ways, by))
                return true;
        return false; // no room for marks
    }

    bool placeMarksIn(const QVector<QRectF>& boxes, const QVector<Way>& ways, double by)
    {
        // Starts afresh with the boxes at each size; names and words beside lines are added as
        // they are placed, so earlier marks have the first choice.
        QVector<QRectF> taken = boxes;
        for (Mark& mark : m_parts.marks) {
            const QRectF box = m_drawing.shownBox(mark.shape);
            mark.by = m_raisedMarks;
            // Marks without words, such as icons, follow the boxes but grow by 1.5 at most.
            const double larger = at(mark.shape).hasText() ? m_raisedMarks : std::min(by, 1.5);
            if (mark.isRule) {
                const Box& owner = m_parts.boxes[mark.box];
                const QRectF& now = boxes[mark.box];
                // How far the line stood from the middle of the words. It is scaled by the growth
                // of that box, so it keeps its place relative to the larger letters.
                const double above = box.center().y() - m_drawing.letters[owner.shape].center().y();
                // A line half as wide as its box stays half as wide as the new one; it never gets
                // wider than the box.
                const double share = std::min(1.0, box.width() / owner.was.width());
                mark.now =
                    centredIn(now.translated(0, above * m_places.raisedIn(mark.box, by)), {now.width() * share, 0});
                continue;
            }
            if (mark.isNote) {
                // Limited because findRoom() has kept a strip below the drawing for this growth
                // and no more.
                mark.by = std::min(m_raisedMarks, Mark::mostRaised);
                mark.now = placeOfNote(box, mark, boxes);
                continue;
            }
            if (mark.isName) {
                mark.by = std::min(m_raisedMarks, Mark::mostRaised);
                mark.now = besideNamed(mark, boxes[mark.box]);
                // Names stand outside their boxes, so a taller neighbour or a line may now be in
                // their way; then the whole size fails.
                const bool isFree =
                    std::none_of(taken.begin(), taken.end(),
                                 [&](const QRectF& other) { return other.intersects(mark.now); }) &&
                    std::none_of(ways.begin(), ways.end(), [&](const Way& way) { return crosses(way, mark.now); });
                if (!isFree)
                    return false;
                taken += mark.now;
                continue;
            }
            // The sign of a box is an index into the marks, compared here with the position of
            // this mark in the same list.
            if (mark.box >= 0 && m_parts.boxes[mark.box].sign == &mark - m_parts.marks.constData()) {
                const QRectF& owner = boxes[mark.box];
                mark.by = m_places.raisedIn(mark.box, by);
                mark.now = centredIn(owner, box.size() * mark.by);
                // At the top of the box, while set() makes the upper inset larger by its height,
                // so that the words begin below it.
                mark.now.moveTop(owner.top() + padding * m_scale);
                continue;
            }
            if (mark.box >= 0) {
                const QTransform move = transformBetween(m_parts.boxes[mark.box].was, boxes[mark.box]);
                if (isLine(mark)) {
                    // The smaller factor for both directions keeps the slope. A box that grows
                    // from 100 by 50 to 150 by 60 gives 1.2.
                    const double grown = std::min(move.m11(), move.m22());
                    mark.now =
                        centredIn({move.map(box.center()), QSizeF()}, m_drawing.boxes[mark.shape].size() * grown);
                    continue;
                }
                mark.now = centredIn(move.mapRect(box), box.size() * larger);
                // A fifth of its former height may stick out of the box, as badges on a corner do.
                if (!grown(boxes[mark.box], 0.2 * box.height()).contains(mark.now))
                    return false; // a mark has no room on its box
                continue;
            }
            const std::optional<QRectF> place = placeOn(mark.joint, mark.shape, box.size() * larger, ways, taken);
            if (!place)
                return false; // words have no room beside their line
            mark.now = *place;
            taken += mark.now;
        }
        return true;
    }

    // As near to it as it was, and as far from its middle.
    QRectF besideNamed(const Mark& name, const QRectF& box) const
    {
        const QRectF was = m_drawing.shownBox(name.shape), &former = m_parts.boxes[name.box].was;
        QRectF place = centredIn({transformBetween(former, box).map(was.center()), QSizeF()}, was.size() * name.by);
        // The inner maximum keeps the limits in order when the words are wider than the box; they
        // then begin at its left side.
        place.moveLeft(std::clamp(place.left(), box.left(), std::max(box.left(), box.right() - place.width())));
        // The gap to the box stays as it was and does not grow with the words.
        if (was.center().y() < former.center().y())
            place.moveBottom(box.top() - (former.top() - was.bottom()));
        else
            place.moveTop(box.bottom() + was.top() - former.bottom());
        return place;
    }

    // The note follows the nearest box sideways and the lowest box downwards.
    QRectF placeOfNote(const QRectF& was, const Mark& note, const QVector<QRectF>& boxes) const
    {
        double former = 0, bottom = 0;
        for (int i = 0; i < boxes.size(); ++i) {
            former = std::max(former, m_parts.boxes[i].was.bottom());
            bottom = std::max(bottom, boxes[i].bottom());
        }
        const double aside = boxes[note.box].center().x() - m_parts.boxes[note.box].was.center().x();
        QRectF place = centredIn(was.translated(aside, 0), was.size() * note.by);
        // The gap grows with the words: a note 10 below the lowest box, raised by 1.5, stands 15
        // below the new lowest one.
        place.moveTop(bottom + (was.top() - former) * note.by);
        place.moveLeft(std::clamp(place.left(), m_parts.room.left(),
                                  std::max(m_parts.room.left(), m_parts.room.right() - place.width())));
        return place;
    }

    void writeMarks()
    {
        for (const Mark& mark : qAsConst(m_parts.marks)) {
            // placeMarksIn() has already worked out the place of a line in the measures of boxes,
            // not of the shown box, so it is stored as it is.
            if (isLine(mark)) {
                m_drawing.boxes[mark.shape] = mark.now;
                continue;
            }
            const QRectF box = m_drawing.shownBox(mark.shape);
            const bool isText = at(mark.shape).hasText();
            // The new place is that of the shown box, so the stored box goes through the same
            // change from shown to new.
            m_drawing.place(mark.shape, transformBetween(box, mark.now).mapRect(m_drawing.boxes[mark.shape]));
            if (isText && at(mark.shape).kind == Kind::Text) {
                m_drawing.raised[mark.shape] = mark.by;
                m_heights[idOf(at(mark.shape).node)] = mark.now.height() * 1.2;
            }
        }
    }

    bool isLine(const Mark& mark) const { return at(mark.shape).kind == Kind::Line; }

    // Writes one box into the drawing and its node. The size is stored in raised, not applied to
    // the letters here.
    void set(int i, const QRectF& box, double by, const Colours& colours)
    {
        const Box& one = m_parts.boxes[i];
        const pugi::xml_node node = at(one.shape).node;
        pugi::xml_node frame = centreWordsOf(one.shape);
        ::set(frame, "vert", "horz"); // there is room for whole words
        for (const char* side : {"lIns", "rIns"})
            ::set(frame, side, emu((one.isRound ? 1 : padding / 2) * m_scale));
        for (const char* side : {"tIns", "bIns"})
            ::set(frame, side, emu((one.isRound ? 1 : padding / 4) * m_scale));
        ::set(frame, "tIns", emu((one.isRound ? 1 : padding / 4) * m_scale + m_places.heightOfSign(i) * by));
        closeUp(textBodyOf(node));
        if (one.wasRound)
            turnIntoBox(node);
        m_drawing.boxes[one.shape] = box;
        // Centred in the box, which is the place that placeMarksIn() assumes for the words when it
        // sets lines beside them.
        m_drawing.letters[one.shape] = centredIn(box, m_drawing.letters[one.shape].size() * by);
        m_drawing.raised[one.shape] = by;
        m_drawing.parted.insert(one.shape);
        m_heights[idOf(node)] = box.height();
        // Words that a line reaches are centred in a box that may be wider than they are. The
        // properties must be the first child of a paragraph, hence the prepending.
        if (one.isJoined)
            for (pugi::xml_node paragraph : textBodyOf(node).children("a:p"))
                ::set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn",
                      "ctr");
        // Loose words that no line reaches get no panel, even when all other boxes are filled.
        if (colours.fills[i].isEmpty() || (one.isLoose && !one.isJoined))
            return;
        paint(node, colours.fills[i], one.isLoose);
        setBox(node, box);
        m_drawing.order.inks.cover(node);
        m_drawing.setInk(one.shape, colours.inks[i]);
        // Words on the box without a panel of their own would otherwise keep an ink chosen for the
        // former fill.
        for (const Mark& mark : qAsConst(m_parts.marks)) // such as its number
            if (mark.box == i && at(mark.shape).hasText() && !at(mark.shape).isPainted) {
                m_drawing.setInk(mark.shape, colours.inks[i]);
                m_drawing.inked.insert(mark.shape);
            }
        m_drawing.inked.insert(one.shape);
    }

    static void turnIntoBox(const pugi::xml_node& node)
    {
        pugi::xml_node form = node.child("p:spPr").child("a:prstGeom");
        ::set(form, "prst", QString("roundRect"));
        // The old adjustments belong to the former shape. The new value counts in 100000ths of the
        // shorter side, so 6000 rounds the corners by 6 percent of it.
        form.remove_children();
        appendMarkup(form, R"(<a:avLst><a:gd name="adj" fmla="val 6000"/></a:avLst>)");
    }

    // Lines before and behind the words, by which somebody has moved them.
    static void closeUp(pugi::xml_node text)
    {
        for (pugi::xml_node paragraph : text.children("a:p"))
            for (const char* spacing : {"a:lnSpc", "a:spcBef", "a:spcAft"})
                paragraph.child("a:pPr").remove_child(spacing);
        // Blank means only breaks and properties. A paragraph without any child does not count.
        const auto isBlank = [](const pugi::xml_node& paragraph) {
            return !paragraph.child("a:r") && !paragraph.child("a:fld") && paragraph.first_child() &&
                   !paragraph.find_child([](const pugi::xml_node& one) {
                       return !is(one, "a:pPr") && !is(one, "a:endParaRPr") && !is(one, "a:br");
                   });
        };
        // At least one paragraph has to stay, so this stops when no other follows.
        while (text.child("a:p").next_sibling("a:p") && isBlank(text.child("a:p")))
            text.remove_child("a:p");
        while (text.last_child() != text.child("a:p") && isBlank(text.last_child()))
            text.remove_child(text.last_child());
    }

    // From now on its measures are those of the page.
    void writeMembers(int group)
    {
        QRectF all;
        for (const int member : m_drawing.content.membersOf(group)) {
            const QRectF& box = m_drawing.boxes[member];
            setBox(at(member).node, box);
            // Qt leaves a rectangle without width and height out of a union. The small margin
            // keeps such a member in and gives the group an extent.
            all |= grown(box, 0.01);
            if (at(member).hasText() && m_drawing.raised[member] != 1)
                scaleLetters(m_drawing.slide, at(member).node, m_drawing.raised[member]);
            // The letters have been scaled in the node, so the factor goes back to 1 and nothing
            // scales them a second time.
            m_drawing.raised[member] = 1;
        }
        // The group gets the same offset and extent outside and inside, so a member at 250 in the
        // group lies at 250 on the page.
        setBox(at(group).node, all);
        pugi::xml_node frame = at(group).node.child("p:grpSpPr").child("a:xfrm");
        ::set(frame.child("a:chOff"), "x", emu(all.x()));
        ::set(frame.child("a:chOff"), "y", emu(all.y()));
        ::set(frame.child("a:chExt"), "cx", emu(all.width()));
        ::set(frame.child("a:chExt"), "cy", emu(all.height()));
    }

    void paint(const pugi::xml_node& node, const QString& ink, bool isLoose) const
    {
        pugi::xml_node look = node.child("p:spPr");
        for (const char* fill : {"a:noFill", "a:solidFill", "a:ln"})
            look.remove_child(fill);
        // Loose words have had no visible shape, so they get a rounded one; a drawn outline of
        // their own is kept.
        if (isLoose && !look.child("a:custGeom")) {
            look.remove_child("a:prstGeom");
            const pugi::xml_node form = appendMarkup(
                look,
                R"(<a:prstGeom prst="roundRect"><a:avLst><a:gd name="adj" fmla="val 10000"/></a:avLst></a:prstGeom>)");
            // The format wants the place first, then the form, then the fill and the outline, so
            // the form goes to the front and the place before it.
            look.prepend_move(form);
            if (const pugi::xml_node place = look.child("a:xfrm"))
                look.prepend_move(place);
        }
        const pugi::xml_node outline = outlineIn(look);
        appendMarkup(outline, "<a:noFill/>");
        look.insert_move_before(appendMarkup(look, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>"), outline);
    }

    // Widens each line, but recolours only plain ones and those without a colour, and only when
    // the boxes have a new fill.
    void drawLine(const Joint& joint, const Way& way, const Colours& colours)
    {
        const pugi::xml_node node = at(joint.shape).node;
        m_drawing.boxes[joint.shape] = layLine(node, way);
        const pugi::xml_node glue = node.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
        // The ends name the boxes between which the line was laid.
        for (const auto& [end, box] : {std::pair("a:stCxn", joint.from), std::pair("a:endCxn", joint.to)})
            ::set(glue.child(end), "id", idOf(at(m_parts.boxes[box].shape).node));
        pugi::xml_node outline = outlineIn(node.child("p:spPr"));
        // A missing width counts as 9525 units, which is 0.75 points, so at scale 1 such a line
        // becomes 2.25 wide, while one of 3 points stays.
        const double width = std::max(outline.attribute("w").as_double(9525) / emuPerPoint, strongLine * m_scale);
        ::set(outline, "w", emu(width));
        const Inks& inks = m_drawing.order.inks;
        const QColor ink = inks.theme().fillIn(outline);
        if (!colours.isNew || (ink.isValid() && !isPlain(ink)))
            return;
        // Taken out before the new one goes in, which has to stand before dashes and arrow heads
        // in the outline.
        outline.remove_child("a:solidFill");
        outline.prepend_move(
            appendMarkup(outline, "<a:solidFill>" + colorMarkup(colours.fills.first()) + "</a:solidFill>"));
    }

    // Declared before m_places, which the constructor builds from this member and not from its
    // argument.
    JoinedParts m_parts;
    JoinedPlaces m_places;
    // The growth for words beside lines, set by placeMarks() for each try and read by
    // placeMarksIn().
    double m_raisedMarks = 1;
};

} // namespace

bool Drawing::layJoined(Heights& heights)
{
    const std::optional<JoinedParts> parts = findJoined(*this);
    return parts && Joiner(*this, heights, *parts).run();
}
