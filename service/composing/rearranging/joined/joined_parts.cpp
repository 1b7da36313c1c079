/*
 * Recognises a diagram of boxes joined by lines among the shapes in the body of a slide, and
 * measures the area it may take. A Finder first sorts the shapes into boxes, joints, marks and
 * panels, then narrows the room by what is left over, and at last widens loose words into boxes.
 * Any doubt on the way gives no result. Joints, marks and panels refer to boxes by index, so the
 * list of boxes may not change without them. squareUp() works later on finished parts, and turns
 * round boxes with long texts into square ones with new starting places.
 */
#include "service/composing/rearranging/joined/joined_parts.h"

#include "service/composing/setting/objects.h"
#include "service/composing/tidying/drawing.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;
using Box = JoinedParts::Box;
using Mark = JoinedParts::Mark;
using Frame = JoinedParts::Frame;

// In points, on a slide of the usual size.
constexpr double beside = 16;  // a box that no line joins
// Boxes with panels that are closer than this are taken for one object, such as a table, and the
// drawing is refused.
constexpr double touching = 4; // with their outlines
constexpr double padding = JoinedParts::padding, aroundBoxes = JoinedParts::aroundBoxes;

// The upper limit counts only the boxes that stay after words without lines have been sorted out;
// before that, four times as many may pass.
constexpr int fewestBoxes = 3, mostBoxes = 24;
constexpr int mostLetters = 110; // in a box; more is a text

// Only reads the drawing; all findings go to m_parts and m_others.
class Finder
{
public:
    explicit Finder(const Drawing& drawing)
        : m_drawing(drawing)
        , m_scale(drawing.scale)
    {
    }

    // The order matters: findRoom() needs the leftovers of collect(), and both compare the words
    // as they stand, so they are widened only at the end.
    std::optional<JoinedParts> run()
    {
        if (!collect() || !findRoom())
            return {};
        alignLooseWords();
        return m_parts;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // A rotation of 359.5 gives -0.5 and counts as upright; 180 does not.
    bool isUpright(const SlideShape& one) const { return std::abs(std::remainder(one.rotation, 360)) < 1; }

    // Fills all of m_parts but the room. After a false result the contents are incomplete and
    // run() drops them.
    bool collect()
    {
        QVector<int> lines, others;
        // Members of a group are taken only when the group has been opened already, so this relies
        // on groups coming before their members in the body.
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            if (one.isHidden || m_drawing.forgotten.contains(shape) ||
                (one.group >= 0 && !m_parts.opened.contains(one.group)) ||
                (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            // Asked first, so that a group with boxes and lines in it is opened and not kept as
            // one thing.
            if (isOpen(shape))
                m_parts.opened.insert(shape);
            else if (one.kind == Kind::Line)
                lines += shape;
            else if (isBox(shape))
                m_parts.boxes += boxOf(shape);
            else
                others += shape;
        }
        if (lines.size() < 2 || m_parts.boxes.size() < fewestBoxes || m_parts.boxes.size() > 4 * mostBoxes)
            return false; // too few lines or boxes
        QVector<QRectF> boxes;
        // Loose words and names on lines, which jointOf() gets told apart from real boxes.
        QVector<bool> areNames;
        QVector<int> ids;
        for (const Box& box : qAsConst(m_parts.boxes)) {
            boxes += box.was;
            areNames += box.isLoose || isNameOfLine(box, lines);
            ids += idOf(at(box.shape).node);
        }
        QVector<int> loose;
        QVector<Joint> loops;
        // Sorts the lines in three: those between two boxes, those that begin and end at the same
        // one, and those without a joint.
        for (const int line : qAsConst(lines)) {
            const std::optional<Joint> joint = jointOf(at(line), line, boxes, ids, areNames, m_scale);
            if (!joint)
                loose += line;
            else if (joint->from == joint->to)
                loops += *joint;
            else
                m_parts.joints += *joint;
        }
        QSet<int> joined;
        // Lines from a box to itself do not count, as they join nothing.
        for (const Joint& joint : qAsConst(m_parts.joints))
            joined += {joint.from, joint.to};
        if (joined.size() < fewestBoxes)
            return false; // few boxes are joined
        // Holds only the joined boxes at first. The tests for stray lines and words below depend
        // on that.
        for (const int box : qAsConst(joined))
            m_parts.all |= m_parts.boxes[box].was;
        // A line that starts and ends at one box becomes a mark of it. The last value is true only
        // for a straight line that lies within the box, such as one below a heading.
        for (const Joint& loop : qAsConst(loops)) {
            const QRectF line = QRectF(loop.start, loop.end).normalized();
            m_parts.marks +=
                Mark{loop.shape,
                     loop.from,
                     -1,
                     {},
                     loop.former.points.size() == 2 && grown(m_parts.boxes[loop.from].was, 2).contains(line)};
        }
        // A level or upright line away from the drawing may separate other things, so it is left
        // to the others. A slanting one, or one that meets the drawing, shows that the drawing was
        // not understood.
        for (const int line : qAsConst(loose)) {
            const QRectF way = at(line).bounds();
            const bool isRule = std::min(way.width(), way.height()) < 1.5;
            if (!isRule || m_parts.all.intersects(grown(way, 1)))
                return false; // a line that leads nowhere
        }
        others += loose;
        // Words that no line reaches say something about a line or box, or stand for themselves.
        for (int i = m_parts.boxes.size() - 1; i >= 0; --i)
            if (m_parts.boxes[i].isJoined = joined.contains(i);
                !m_parts.boxes[i].isJoined &&
                (!m_parts.boxes[i].was.intersects(m_parts.boxes[i].isLoose ? m_parts.all
                                                                           : grown(m_parts.all, beside * m_scale)) ||
                 isMark(m_parts.boxes[i].shape))) {
                others += m_parts.boxes[i].shape;
                m_parts.boxes.remove(i);
                // The comparison gives 1 or 0, so without box 3 an index of 5 becomes 4 and 2
                // stays. No joint can name the removed box, as no line reaches it.
                for (Joint& joint : m_parts.joints) {
                    joint.from -= joint.from > i;
                    joint.to -= joint.to > i;
                }
                // Marks of the removed box go first, so that those left over can be renumbered.
                // Going backwards keeps the places of the marks still to be seen.
                for (int mark = m_parts.marks.size() - 1; mark >= 0; --mark)
                    if (m_parts.marks[mark].box == i) // a line below its words
                        others += m_parts.marks.takeAt(mark).shape;
                for (Mark& mark : m_parts.marks)
                    mark.box -= mark.box > i;
            }
        if (m_parts.boxes.size() > mostBoxes)
            return false; // too many boxes
        // Loose words and round boxes may be this close, as their frames reach further than what
        // is seen of them.
        for (const Gap& gap : gapsBetween(boxesOf(m_parts.boxes)))
            if (const Box& one = m_parts.boxes[gap.one], &other = m_parts.boxes[gap.other];
                gap.width < touching * m_scale && !one.isLoose && !other.isLoose && !one.isRound && !other.isRound)
                return false; // boxes that touch are one thing
        // A shape is tried as a mark first, then as a panel; what is neither stays in place and
        // limits the room.
        for (const int other : qAsConst(others))
            if (!takeMark(other) && !takeFrame(other))
                m_others += other;
        // Done when all marks are known, since a line may get its words late.
        for (const Mark& mark : qAsConst(m_parts.marks))
            if (mark.joint >= 0)
                m_parts.joints[mark.joint].isNamed = true;
        if (areMovedInShow())
            return false; // the show moves them
        return true;
    }

    static QVector<QRectF> boxesOf(const QVector<Box>& all)
    {
        QVector<QRectF> boxes;
        for (const Box& box : all)
            boxes += box.was;
        return boxes;
    }

    // Groups that hold some of the boxes and lines; others, such as icons, are one thing.
    bool isOpen(int group) const
    {
        if (at(group).kind != Kind::Group || !isUpright(at(group)))
            return false;
        // writeMembers() later writes page measures into the group without regard to mirroring, so
        // mirrored groups stay closed.
        const pugi::xml_node frame = at(group).node.child("p:grpSpPr").child("a:xfrm");
        const QVector<int> members = m_drawing.content.membersOf(group);
        const auto count = [&](auto holds) { return std::count_if(members.begin(), members.end(), holds); };
        // Without nested groups, and with at least two members with words and one line; an icon of
        // several forms fails this.
        return !frame.attribute("flipH").as_bool() && !frame.attribute("flipV").as_bool() &&
               std::none_of(members.begin(), members.end(),
                            [&](int member) { return m_drawing.isDeepInGroup(member); }) &&
               count([&](int member) { return at(member).hasText(); }) > 1 &&
               count([&](int member) { return at(member).kind == Kind::Line; }) > 0;
    }

    // Also words without a panel.
    bool isBox(int shape) const
    {
        // Turned shapes and long texts are left out. Upright East Asian writing is accepted only
        // on a panel; it is set level later.
        const SlideShape& one = at(shape);
        const QString way = Inheritance(m_drawing.slide, one.node).ofFrame("vert").value();
        return one.kind == Kind::Text && one.hasText() && isUpright(one) && is(one.node, "p:sp") &&
               widthOf(one.text()) <= mostLetters &&
               (QStringList{"", "horz"}.contains(way) || (one.isPainted && way == "eaVert"));
    }

    Box boxOf(int shape) const
    {
        const SlideShape& one = at(shape);
        // A shape without a preset form counts as a rectangle.
        const QString form = one.node.child("p:spPr").child("a:prstGeom").attribute("prst").as_string("rect");
        Box box{shape, m_drawing.shownBox(shape), form, !one.isPainted};
        // An ellipse without paint shows nothing but its words, so it is treated like other loose
        // words.
        box.isRound = one.isPainted && (form == "ellipse" || form == "flowChartConnector");
        return box;
    }

    // A short word on a panel that hides a piece of its line.
    bool isNameOfLine(const Box& box, const QVector<int>& lines) const
    {
        // Hides the limit of the same name above; here it is for words on a line.
        constexpr int mostLetters = 16;
        return !box.isLoose && widthOf(at(box.shape).text()) <= mostLetters &&
               std::any_of(lines.begin(), lines.end(), [&](int line) {
                   // The line has to lie below the words, pass through their middle and stick out
                   // on both sides. A level line from 100 to 300 carries words from 180 to 220: it
                   // covers their whole width and goes on to the left and right.
                   const QRectF way = grown(at(line).bounds(), 1), common = way & box.was;
                   return box.shape > line && way.contains(box.was.center()) && way.width() * way.height() > 0 &&
                          (common.width() > 0.9 * box.was.width() || common.height() > 0.9 * box.was.height()) &&
                          (way.left() < box.was.left() || way.top() < box.was.top()) &&
                          (way.right() > box.was.right() || way.bottom() > box.was.bottom());
               });
    }

    // Asks takeMark() and takes back the one mark it has added, so the list is as before.
    bool isMark(int shape)
    {
        const bool isOne = takeMark(shape);
        if (isOne)
            m_parts.marks.removeLast();
        return isOne;
    }

    // Looks for an owner in this order: a box on which the shape lies, a line nearby, a box right
    // above or below. Adds one mark and returns true, or leaves all as it is.
    bool takeMark(int shape)
    {
        constexpr double onBox = 0.7;
        constexpr double nearLine = 1.3; // of the letters' size
        const QRectF box = m_drawing.shownBox(shape);
        // The first box that fits wins: it must hold over 70 percent of the shape, be more than
        // twice as large and lie below it.
        for (int i = 0; i < m_parts.boxes.size(); ++i)
            if (shape != m_parts.boxes[i].shape && shareIn(box, m_parts.boxes[i].was) > onBox &&
                areaOf(box) < 0.5 * areaOf(m_parts.boxes[i].was) && shape > m_parts.boxes[i].shape) {
                m_parts.marks += Mark{shape, i, -1, {}};
                return true;
            }
        const SlideShape& one = at(shape);
        if (!one.hasText() || one.lines.size() > 2 || widthOf(one.text()) > 30)
            return false;
        // Words on a panel must practically touch the line; others may be 1.3 letters away, which
        // is 15.6 for a size of 12.
        const double nearest = one.isPainted ? 1 : nearLine * one.size();
        Mark mark{shape, -1, -1, {}};
        double best = 1e9;
        for (int i = 0; i < m_parts.joints.size(); ++i) {
            const double away = distanceTo(box, m_parts.joints[i].former);
            const double along = QLineF(box.center(), halfwayOn(m_parts.joints[i].former)).length();
            // The distance to the middle of a line decides between lines that are equally near. Of
            // two that touch the words, with their middles 20 and 100 away, the first costs 4 and
            // the second 20.
            if (away < nearest && away + 0.2 * along < best) { // several may end in one
                best = away + 0.2 * along;
                mark.joint = i;
            }
        }
        if (mark.joint < 0) {
            mark.box = namedBy(shape);
            mark.isName = true;
        }
        if (mark.joint >= 0 || mark.box >= 0)
            m_parts.marks += mark;
        return mark.joint >= 0 || mark.box >= 0;
    }

    // The box that a line of words stands right above or below, within its sides. -1 where something else is as near.
    int namedBy(int text) const
    {
        constexpr double near = 2, spare = 0.5; // sizes of letters
        const double size = at(text).size();
        const QRectF words = m_drawing.shownBox(text);
        int named = -1;
        // Falls to the gap of each nearer box, so in the end the nearest one has decided.
        double least = near * size;
        for (int i = 0; i < m_parts.boxes.size(); ++i) {
            const QRectF& box = m_parts.boxes[i].was;
            const double away = gapBetween(box, words);
            if (m_parts.boxes[i].shape == text || m_parts.boxes[i].isLoose || away > least)
                continue;
            least = away;
            const bool isWithin =
                words.left() > box.left() - spare * size && words.right() < box.right() + spare * size;
            // A nearer box beside which the words do not fit takes the name away again, rather
            // than leaving it to a box further off.
            named = isWithin && away > 0 ? i : -1;
        }
        // The height makes sure that it is a single line: at a size of 10 it must be below 18.
        return m_drawing.isPlainText(text) && words.height() < 1.8 * size ? named : -1;
    }

    // A line of words below the drawing goes down with it.
    bool takeNote(int shape)
    {
        const SlideShape& one = at(shape);
        const QRectF words = m_drawing.shownBox(shape);
        // Words with another leftover shape within one letter of them probably belong to that, so
        // they stay.
        const bool isAlone = std::none_of(m_others.begin(), m_others.end(), [&](int other) {
            return other != shape && grown(words, one.size()).intersects(grown(m_drawing.shownBox(other), 1));
        });
        if (!m_drawing.isPlainText(shape) || !isAlone || one.lines.size() > 1 || words.height() > 1.8 * one.size())
            return false;
        // The note has no line and no box of its own; the nearest box only tells how far it moves
        // sideways later.
        const auto above = std::min_element(m_parts.boxes.begin(), m_parts.boxes.end(), [&](auto& a, auto& b) {
            return gapBetween(a.was, words) < gapBetween(b.was, words);
        });
        Mark note{shape, int(above - m_parts.boxes.begin()), -1, {}};
        note.isNote = true;
        m_parts.marks += note;
        return true;
    }

    // A panel below some of the boxes.
    bool takeFrame(int shape)
    {
        const SlideShape& one = at(shape);
        Frame frame{shape, m_drawing.boxes[shape], {}, {}};
        if (one.kind != Kind::Text || one.hasText() || !isUpright(one) || one.group >= 0)
            return false;
        // Each box must lie in the panel almost wholly or not touch it at all; one that is cut by
        // its edge shows that it is no panel for boxes. The panel must lie below its boxes, unless
        // one can see through it.
        for (int i = 0; i < m_parts.boxes.size(); ++i)
            if ((shape < m_parts.boxes[i].shape || !one.isOpaque) && shareIn(m_parts.boxes[i].was, frame.was) > 0.95)
                frame.boxes += i;
            else if (m_parts.boxes[i].was.intersects(frame.was))
                return false;
        if (!frame.boxes.isEmpty())
            m_parts.frames += frame;
        return !frame.boxes.isEmpty();
    }

    // A motion path anywhere on the slide is enough. Other effects count only when they address
    // single paragraphs in one of the boxes.
    bool areMovedInShow() const
    {
        const pugi::xml_node slide = m_drawing.slide.root(m_drawing.slide.slide());
        const auto targets = descendants(slide, "p:spTgt");
        return !descendants(slide, "p:animMotion").empty() ||
               std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
                   return target.child("p:txEl") &&
                          std::any_of(m_parts.boxes.begin(), m_parts.boxes.end(), [&](const Box& box) {
                              return idOf(at(box.shape).node) == target.attribute("spid").as_int();
                          });
               });
    }

    // What the drawing may take: the free area without all else.
    bool findRoom()
    {
        constexpr double margin = 0.035; // of the page's width
        constexpr double clear = 14;
        const QRectF& page = m_drawing.page;
        // At the sides 3.5 percent of the page's width stay free, which is 25.2 of 720.
        m_parts.room = m_drawing.room & page.adjusted(margin * page.width(), 0, -margin * page.width(), 0);
        m_parts.room.setBottom(std::min(m_parts.room.bottom(), page.bottom() - 0.06 * page.height()));
        m_parts.room.setTop(m_parts.room.top() + 4 * m_scale);
        for (const Joint& joint : qAsConst(m_parts.joints))
            m_parts.all |= QRectF(joint.start, joint.end).normalized();
        // Kept from before the leftovers cut the room, since notes may move down and are measured
        // from here.
        const double bottom = m_parts.room.bottom();
        QRectF notes;
        for (const int other : qAsConst(m_others)) {
            const QRectF box = m_drawing.shownBox(other), core = m_parts.all;
            // Judged by the box, not by the other shape: more than 15 percent of a box below it is
            // too much, however large the shape is.
            const bool touches = std::any_of(m_parts.boxes.begin(), m_parts.boxes.end(),
                                             [&](const Box& one) { return shareIn(one.was, box) > 0.15; });
            // Left, right, above and below, in the order of the numbers used for side. A negative
            // gap is an overlap.
            const double gaps[] = {core.left() - box.right(), box.left() - core.right(), core.top() - box.bottom(),
                                   box.top() - core.bottom()};
            // The side with the largest gap is the one on which the shape stands clearest, so the
            // room loses the least there.
            const int side = int(std::max_element(gaps, gaps + 4) - gaps);
            // An overlap of up to a fifth of the drawing's width or height is accepted, as frames
            // are often larger than what they show.
            if (touches || gaps[side] < -0.2 * (side < 2 ? core.width() : core.height()))
                return false; // something else stands among it
            // The former gap is kept between 7 and 14 at scale 1: 10 stays, 30 becomes 14, and an
            // overlap becomes 7.
            const double kept = std::clamp(gaps[side], clear * m_scale / 2, clear * m_scale);
            if (side == 0)
                m_parts.room.setLeft(std::max(m_parts.room.left(), box.right() + kept));
            else if (side == 1)
                m_parts.room.setRight(std::min(m_parts.room.right(), box.left() - kept));
            else if (side == 2)
                m_parts.room.setTop(std::max(m_parts.room.top(), box.bottom() + kept));
            else if (takeNote(other))
                notes |= box;
            else
                m_parts.room.setBottom(std::min(m_parts.room.bottom(), box.top() - kept));
        }
        // The strip is as high as the notes at their largest, which is why the notes may not grow
        // beyond that factor later.
        if (!notes.isEmpty())
            m_parts.room.setBottom(
                std::min(m_parts.room.bottom(), bottom - Mark::mostRaised * notes.height() - clear * m_scale));
        // Without a title the drawing may keep what it already takes, even outside the usual area.
        if (m_drawing.order.drawing.title.isEmpty())
            m_parts.room |= m_parts.all & grown(page, -margin * page.width());
        // Leaves the space into which frameAgain() lets the panels reach.
        if (!m_parts.frames.isEmpty())
            m_parts.room = grown(m_parts.room, -aroundBoxes / 2 * m_scale);
        // A frame around the whole drawing may belong to the head; the drawing must not grow out
        // of it.
        for (const int shape : m_drawing.order.drawing.head) // a frame around all
            if (const QRectF& box = at(shape).box; box.contains(m_parts.all) && !at(shape).hasText())
                m_parts.room &= grown(box, -aroundBoxes / 2 * m_scale);
        // Beside the headline, where some of it stands already.
        QRectF higher = m_parts.room;
        higher.setTop(std::min(higher.top(), m_parts.all.top()));
        const QVector<SlideShape>& shapes = m_drawing.content.shapes;
        // Visible shapes outside the body must not stand in the higher room, except those behind
        // the whole drawing, such as a background.
        const bool isFree = std::none_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            const int index = int(&shape - shapes.constData());
            return !shape.isHidden && !m_drawing.body.contains(index) && higher.intersects(m_drawing.shownBox(index)) &&
                   !shape.seen().contains(m_parts.all);
        });
        if (isFree && m_drawing.isCalmIn(higher))
            m_parts.room = higher;
        QRectF boxes, named;
        for (const Box& box : qAsConst(m_parts.boxes))
            boxes |= box.was;
        // Starts from the boxes, so the differences below are zero where no name sticks out.
        named = boxes;
        for (const Mark& mark : qAsConst(m_parts.marks))
            if (mark.isName)
                named |= m_drawing.shownBox(mark.shape);
        // Names grow beyond the outer boxes. If they stick out 15 above, the top of the room goes
        // down by 15 times their largest growth.
        m_parts.room.adjust(0, Mark::mostRaised * (boxes.top() - named.top()), 0,
                            Mark::mostRaised * (boxes.bottom() - named.bottom()));
        // For lines that go around the boxes.
        double around[4] = {};
        for (const Joint& joint : qAsConst(m_parts.joints))
            for (const QPointF& point : joint.former.points) {
                const double beyond[] = {boxes.left() - point.x(), boxes.top() - point.y(), point.x() - boxes.right(),
                                         point.y() - boxes.bottom()};
                // A line that goes more than 3 beyond the boxes needs a lane on that side; one
                // lane is kept however many lines use it.
                for (int side = 0; side < 4; ++side)
                    if (beyond[side] > 3 * m_scale)
                        around[side] = 18 * m_scale;
            }
        m_parts.room.adjust(around[0], around[1], -around[2], -around[3]);
        // Too many cuts can turn the sides around; then there is no room and the drawing stays.
        return m_parts.room.isValid();
    }

    // -- their places ------------------------------------------------------------------------------------------------

    // Words that begin on one line become boxes of one width.
    void alignLooseWords()
    {
        const double near = 4 * m_scale;
        // A copy, because the loop widens and moves the boxes, and later ones must be compared
        // with the places as found.
        const QVector<Box> found = m_parts.boxes;
        for (Box& box : m_parts.boxes) {
            if (!box.isLoose)
                continue;
            // Words 80 and 120 wide that begin on one line both become 120 wide, and then get the
            // padding on both sides.
            double widest = box.was.width();
            for (const Box& other : found)
                if (other.isLoose && std::abs(other.was.left() - box.was.left()) < near)
                    widest = std::max(widest, other.was.width());
            box.was.setWidth(widest);
            box.was =
                box.was.adjusted(-padding * m_scale, -padding * m_scale / 2, padding * m_scale, padding * m_scale / 2);
        }
    }

    const Drawing& m_drawing;
    const double m_scale;
    JoinedParts m_parts;
    // Filled by collect() and then read by takeNote() and findRoom(). Notes stay in this list as
    // well as among the marks.
    QVector<int> m_others; // that stay where they are
};

} // namespace

std::optional<JoinedParts> findJoined(const Drawing& drawing)
{
    return Finder(drawing).run();
}

QVector<bool> JoinedParts::areRound() const
{
    QVector<bool> round;
    for (const Box& box : boxes)
        round += box.isRound;
    return round;
}

// Returns false before any change when a box is not round or when all texts are short; otherwise
// it always changes the parts.
bool squareUp(const Drawing& drawing, JoinedParts& parts)
{
    constexpr int fewestLetters = 20; // in some of them
    const auto saysMuch = [&](const Box& box) { return widthOf(drawing.at(box.shape).text()) > fewestLetters; };
    if (!std::all_of(parts.boxes.begin(), parts.boxes.end(), [](const Box& box) { return box.isRound; }) ||
        std::none_of(parts.boxes.begin(), parts.boxes.end(), saysMuch))
        return false;
    for (Box& box : parts.boxes) {
        box.isRound = false;
        box.wasRound = true;
    }
    // Words without a panel that stand higher than the main words of the box, such as a number,
    // become its sign. It is stored as an index, so the order of the marks must stay from here on.
    for (int i = 0; i < parts.marks.size(); ++i)
        if (const JoinedParts::Mark& mark = parts.marks[i];
            mark.box >= 0 && drawing.at(mark.shape).hasText() && !drawing.at(mark.shape).isPainted &&
            drawing.letters[mark.shape].center().y() < drawing.letters[parts.boxes[mark.box].shape].top())
            parts.boxes[mark.box].sign = i;
    const int count = parts.boxes.size();
    // True when the words of this box are less than half as wide as those of each other box, as
    // with a short heading.
    const auto saysLess = [&](const Box& hub) {
        return std::all_of(parts.boxes.begin(), parts.boxes.end(), [&](const Box& box) {
            return box.shape == hub.shape ||
                   widthOf(drawing.at(hub.shape).text()) < 0.5 * widthOf(drawing.at(box.shape).text());
        });
    };
    for (int hub = 0; hub < count; ++hub) {
        // A hub is a box that every line touches. With one line fewer than boxes, such as 3 lines
        // for 4 boxes, it is the middle of a star.
        const bool isHub = std::all_of(parts.joints.begin(), parts.joints.end(),
                                       [&](const Joint& joint) { return joint.from == hub || joint.to == hub; });
        // Larger stars and hubs with long words keep their places and only become square.
        if (!isHub || parts.joints.size() != count - 1 || count > 5 ||
            (saysMuch(parts.boxes[hub]) && !saysLess(parts.boxes[hub])))
            continue;
        QVector<int> others;
        for (int i = 0; i < count; ++i)
            if (i != hub)
                others += i;
        // Compared with the first one: all middles lie within a quarter of the narrower width, so
        // they form a column.
        const bool areStacked = std::all_of(others.begin(), others.end(), [&](int other) {
            const QRectF &one = parts.boxes[others.first()].was, &box = parts.boxes[other].was;
            return std::abs(one.center().x() - box.center().x()) < 0.25 * std::min(one.width(), box.width());
        });
        // The reading order goes into the row: a column from top to bottom, anything else from
        // left to right.
        std::stable_sort(others.begin(), others.end(), [&](int a, int b) {
            const QPointF one = parts.boxes[a].was.center(), other = parts.boxes[b].was.center();
            return areStacked ? one.y() < other.y() : one.x() < other.x();
        });
        // An equal share of the width less one gap: 700 for three boxes at scale 1 gives 217.3
        // each.
        const QSizeF size(parts.room.width() / others.size() - beside * drawing.scale, 0.4 * parts.room.height());
        for (int i = 0; i < others.size(); ++i)
            parts.boxes[others[i]].was = {
                {parts.room.left() + i * (size.width() + beside * drawing.scale), parts.room.center().y()}, size};
        // The hub lies across the top of the room and the others in a row from its middle down, so
        // that the lines can run downwards between them.
        parts.boxes[hub].was = {parts.room.left(), parts.room.top(), parts.room.width() - beside * drawing.scale,
                                0.2 * parts.room.height()};
        // The lines now lead from above to below, so a former way out at the side no longer holds.
        for (Joint& joint : parts.joints)
            joint.leavesSideways = false;
    }
    // True also when there is no hub; the boxes then keep their places and have only become
    // square.
    return true;
}
