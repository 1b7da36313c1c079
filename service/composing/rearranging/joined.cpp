/*
 * Enlarges a drawing of boxes joined by lines, so that its boxes and letters fill the free room
 * while the boxes keep their order and the lines their ends. The shapes are first sorted into
 * boxes, joints, marks, frames and other things, then the room is measured and colours are chosen.
 * After that, sizes are searched on both axes, boxes are nudged into line, ways for the lines are
 * found and marks are placed. Only an arrangement that passes all of these checks is written to
 * the drawing. Joints, marks and frames refer to boxes by their index, so boxes may be removed
 * only while collecting.
 */
#include "service/composing/tidying/axis.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/joints.h"

#include "service/composing/objects.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double alongLine = 28, acrossLine = 26; // between boxes that a line joins, beside and above each other
// Both these and the gaps for joined boxes are multiplied by the scale of the drawing and by a
// factor for gaps, so they are a starting point and not a minimum.
constexpr double beside = 16, above = 14;         // and between others
constexpr double padding = 8, aroundBoxes = 16;
constexpr double largestLetters = 32;
constexpr double strongLine = 2.25;

// setRows() goes down from 1 in steps of 0.1, so 0.7 is the tightest it tries before it gives up.
constexpr double leastGaps = 0.65; // of these
constexpr double mostWider = 4;
constexpr double mostRaised = 2.3;
constexpr double leastRaised = 1.15;
// The upper limit holds for what is left after stray words were taken out; before that, collect()
// lets four times as many pass.
constexpr int fewestBoxes = 3, mostBoxes = 24;
constexpr int mostLetters = 110; // in a box; more is a text

// One candidate of the search. The factors are relative to the boxes and letters as found, and the
// middles are measured from the corner of the room, so arrange() has to shift them. The factor for
// gaps counts between columns only; setRows() finds its own for the rows.
struct Sizes {
    double wider = 1, raised = 1, gaps = 1;
    QVector<QSizeF> boxes;
    QVector<double> lefts, tops; // middles
};

// One object serves one attempt: run() is called once, and its steps fill the fields that later
// steps read.
class Joiner
{
public:
    Joiner(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_scale(drawing.scale)
    {
    }

    bool run()
    {
        if (!collect() || !findRoom())
            return false;
        // The room is measured with the words as they stand, before their boxes are widened and
        // padded here.
        alignLooseWords();
        const Colours colours = chooseColours();
        if (arrange(colours))
            return true;
        // Squaring changes the boxes for good, so it waits until the circles have failed. The
        // colours still fit afterwards, as it neither adds, removes nor reorders boxes.
        return squareUp() && arrange(colours);
    }

private:
    struct Box {
        int shape = 0;
        // The place that the search starts from. At first it is where the shape stands;
        // alignLooseWords() widens it for loose words and squareUp() may replace it altogether.
        QRectF was;
        bool isLoose = false; // words without a panel
        bool isRound = false;
        bool isJoined = true;
        bool wasRound = false;
        // An index into m_marks, or -1. It is set in squareUp(), so marks may not be added,
        // removed or reordered after that.
        int sign = -1; // a mark above its words
    };
    // What lies on a box, or beside a line.
    struct Mark {
        int shape = 0;
        // One of the two is set and the other stays -1: a mark belongs either to a box or to a
        // line.
        int box = -1, joint = -1;
        QRectF now;
        bool isRule = false; // between the words in a box
        double by = 1;       // its letters
    };
    struct Frame {
        int shape = 0;
        QRectF was, now;
        QVector<int> boxes;
    };
    struct Colours {
        // Both lists run parallel to m_boxes.
        QVector<QString> fills, inks; // empty where they stay
        bool isNew = false;
    };

    bool arrange(const Colours& colours)
    {
        // The first round refuses lines that would newly leave and arrive on the same side; the
        // second allows them. Within a round the ceiling for the letters falls from 2.3 to 1.4, as
        // smaller words leave more space for lines and marks.
        for (const bool mayGoAround : {false, true}) // lines that were straight
            for (const double most : {mostRaised, 1.8, 1.4}) {
                m_mostRaised = most;
                const std::optional<Sizes> sizes = sizesOfAlike();
                // This ends the whole search and not just the current try: if the gain is too
                // small under one ceiling, neither a lower ceiling nor the second round is tried.
                if (!sizes || !gains(*sizes, colours))
                    return false; // letters hardly grow
                QVector<QRectF> boxes;
                // The rectangle without a size is only a point, the middle around which the box is
                // laid.
                for (int i = 0; i < m_boxes.size(); ++i)
                    boxes += centredIn({sizes->lefts[i], sizes->tops[i], 0, 0}, sizes->boxes[i])
                                 .translated(m_room.topLeft());
                // Both steps move or stretch finished boxes, so they must come before the ways are
                // found, which start and end at the boxes.
                centreBranches(boxes);
                spanAgain(boxes);
                const QVector<Way> ways = waysBetween(m_joints, boxes, isRound(), m_scale);
                // A failed check leaves only new places in the frames and marks, and the next try
                // overwrites them before they are used.
                if (frameAgain(boxes) && areClear(ways, boxes, mayGoAround) && placeMarks(boxes, ways, sizes->raised)) {
                    write(boxes, ways, *sizes, colours);
                    return true;
                }
            }
        return false;
    }

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    void write(const QVector<QRectF>& boxes, const QVector<Way>& ways, const Sizes& sizes, const Colours& colours)
    {
        for (const Frame& frame : qAsConst(m_frames))
            m_drawing.place(frame.shape, frame.now);
        for (int i = 0; i < m_boxes.size(); ++i)
            set(i, boxes[i], raisedIn(i, sizes.raised), colours);
        writeMarks();
        // Lines of several colours tell something by them. The empty Colours has isNew unset, so
        // drawLine() changes their course and width but not their ink.
        const bool saysMore = hasSeveralInks(m_joints);
        for (int i = 0; i < ways.size(); ++i)
            drawLine(m_joints[i], ways[i], saysMore ? Colours() : colours);
        // Groups come last, because writeMembers() reads the boxes and raised letters that the
        // steps above have stored.
        for (const int group : qAsConst(m_opened))
            writeMembers(group);
    }

    bool hasSeveralInks(const QVector<Joint>& joints) const
    {
        QSet<QRgb> inks;
        for (const Joint& joint : joints)
            inks.insert(m_drawing.order.inks.theme()
                            .fillIn(shownForm(at(joint.shape).node).child("p:spPr").child("a:ln"))
                            .rgb());
        return inks.size() > 1;
    }

    static QString formOf(const SlideShape& shape)
    {
        // A shape without a preset form counts as a rectangle here.
        return shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").as_string("rect");
    }

    // The remainder lies between -180 and 180, so 359.5 becomes -0.5 and is upright, while 180 is
    // not.
    bool isUpright(const SlideShape& one) const { return std::abs(std::remainder(one.rotation, 360)) < 1; }

    // -- what there is -----------------------------------------------------------------------------------------------

    bool collect()
    {
        QVector<int> lines, others;
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = at(shape);
            // Members of a group are let in only once the group is in m_opened, so the loop needs
            // a group to come before its members in the body.
            if (one.isHidden || m_drawing.forgotten.contains(shape) ||
                (one.group >= 0 && !m_opened.contains(one.group)) ||
                (one.kind != Kind::Group && !m_drawing.isSeen(shape)))
                continue;
            if (isOpen(shape))
                m_opened.insert(shape);
            else if (one.kind == Kind::Line)
                lines += shape;
            else if (isBox(shape))
                m_boxes += boxOf(shape);
            else
                others += shape;
        }
        // The limit on boxes is loose at this point, since words that no line reaches still count
        // among them.
        if (lines.size() < 2 || m_boxes.size() < fewestBoxes || m_boxes.size() > 4 * mostBoxes)
            return false; // too few lines or boxes
        QVector<QRectF> boxes;
        // Loose words and short names on a line are marked for jointOf(), so that it can tell them
        // from boxes with a panel.
        QVector<bool> areNames;
        QVector<int> ids;
        for (const Box& box : qAsConst(m_boxes)) {
            boxes += box.was;
            areNames += box.isLoose || isNameOfLine(box, lines);
            ids += idOf(at(box.shape).node);
        }
        QVector<int> loose;
        QVector<Joint> loops;
        for (const int line : qAsConst(lines)) {
            const std::optional<Joint> joint = jointOf(at(line), line, boxes, ids, areNames, m_scale);
            // A line without a joint is loose, and one that returns to its own box is a loop; only
            // the rest join two boxes.
            if (!joint)
                loose += line;
            else if (joint->from == joint->to)
                loops += *joint;
            else
                m_joints += *joint;
        }
        QSet<int> joined;
        for (const Joint& joint : qAsConst(m_joints))
            joined += {joint.from, joint.to};
        if (joined.size() < fewestBoxes)
            return false; // few boxes are joined
        // So far this is the area of the joined boxes alone, against which stray lines and words
        // are judged below. findRoom() adds the lines to it.
        for (const int box : qAsConst(joined))
            m_all |= m_boxes[box].was;
        // A loop travels with its box as a mark. It counts as a rule between words if it is
        // straight and lies within the box, give or take 2.
        for (const Joint& loop : qAsConst(loops)) {
            const QRectF line = QRectF(loop.start, loop.end).normalized();
            m_marks += Mark{loop.shape,
                            loop.from,
                            -1,
                            {},
                            loop.former.points.size() == 2 && grown(m_boxes[loop.from].was, 2).contains(line)};
        }
        for (const int line : qAsConst(loose)) {
            const QRectF way = at(line).bounds();
            // Only a level or upright line, thinner than 1.5 one way, that stays clear of the
            // joined boxes may be left over. With any other loose line the drawing is not
            // understood well enough to be moved.
            const bool isRule = std::min(way.width(), way.height()) < 1.5;
            if (!isRule || m_all.intersects(grown(way, 1)))
                return false; // a line that leads nowhere
        }
        others += loose;
        // Words that no line reaches say something about a line or box, or stand for themselves.
        for (int i = m_boxes.size() - 1; i >= 0; --i)
            if (m_boxes[i].isJoined = joined.contains(i);
                !m_boxes[i].isJoined &&
                (!m_boxes[i].was.intersects(m_boxes[i].isLoose ? m_all : grown(m_all, beside * m_scale)) ||
                 isMark(m_boxes[i].shape))) {
                others += m_boxes[i].shape;
                m_boxes.remove(i);
                // Indices above the removed box move down by one: without box 3, a joint from 5 to
                // 1 becomes one from 4 to 1.
                for (Joint& joint : m_joints) {
                    joint.from -= joint.from > i;
                    joint.to -= joint.to > i;
                }
                for (int mark = m_marks.size() - 1; mark >= 0; --mark)
                    if (m_marks[mark].box == i) // a line below its words
                        others += m_marks.takeAt(mark).shape;
                for (Mark& mark : m_marks)
                    mark.box -= mark.box > i;
            }
        if (m_boxes.size() > mostBoxes)
            return false; // too many boxes
        // Panels less than a point apart count as touching. Circles and loose words are exempt.
        for (const Gap& gap : gapsBetween(boxesOf(m_boxes)))
            if (const Box& one = m_boxes[gap.one], &other = m_boxes[gap.other];
                gap.width < m_scale && !one.isLoose && !other.isLoose && !one.isRound && !other.isRound)
                return false; // boxes that touch are one thing
        // The order matters: a small label is first tried as a mark, then a panel as a frame, and
        // what is neither stays in its place and limits the room.
        for (const int other : qAsConst(others))
            if (!takeMark(other) && !takeFrame(other))
                m_others += other;
        // This waits until the marks are final, because isMark() adds marks for a trial and takes
        // them away again.
        for (const Mark& mark : qAsConst(m_marks))
            if (mark.joint >= 0)
                m_joints[mark.joint].isNamed = true;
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
        const pugi::xml_node frame = at(group).node.child("p:grpSpPr").child("a:xfrm");
        const QVector<int> members = m_drawing.content.membersOf(group);
        // Counts members that fulfil a condition. To be opened, a group needs at least two members
        // with words and one line among them.
        const auto count = [&](auto holds) { return std::count_if(members.begin(), members.end(), holds); };
        // A flipped group stays closed, as do turned and nested ones: writeMembers() later sets
        // its members in the measures of the page and takes no account of flips or turns.
        return !frame.attribute("flipH").as_bool() && !frame.attribute("flipV").as_bool() &&
               std::none_of(members.begin(), members.end(),
                            [&](int member) { return m_drawing.isDeepInGroup(member); }) &&
               count([&](int member) { return at(member).hasText(); }) > 1 &&
               count([&](int member) { return at(member).kind == Kind::Line; }) > 0;
    }

    // Also words without a panel.
    bool isBox(int shape) const
    {
        const SlideShape& one = at(shape);
        const QString way = Inheritance(m_drawing.slide, one.node).ofFrame("vert").value();
        // Upright East Asian text is accepted only on a painted panel, and set() turns it level.
        // Other turned directions of writing are refused.
        return one.kind == Kind::Text && one.hasText() && isUpright(one) && is(one.node, "p:sp") &&
               widthOf(one.text()) <= mostLetters &&
               (QStringList{"", "horz"}.contains(way) || (one.isPainted && way == "eaVert"));
    }

    Box boxOf(int shape) const
    {
        const SlideShape& one = at(shape);
        Box box{shape, m_drawing.shownBox(shape), !one.isPainted, false};
        const QString form = formOf(one);
        // A circle without paint counts as loose words, not as round, since its outline cannot be
        // seen.
        box.isRound = one.isPainted && (form == "ellipse" || form == "flowChartConnector");
        return box;
    }

    // A short word on a panel that hides a piece of its line.
    bool isNameOfLine(const Box& box, const QVector<int>& lines) const
    {
        // This hides the wider limit of the same name at the top of the file: here the words must
        // be really short.
        constexpr int mostLetters = 16;
        return !box.isLoose && widthOf(at(box.shape).text()) <= mostLetters &&
               std::any_of(lines.begin(), lines.end(), [&](int line) {
                   // The panel must lie above the line in the order of shapes, and the line must
                   // stick out on both sides of it. For a level line from 100 to 300 and a panel
                   // from 180 to 220, the shared width of 40 exceeds 90 percent of the panel, so
                   // it is a name.
                   const QRectF way = grown(at(line).bounds(), 1), common = way & box.was;
                   return box.shape > line && way.contains(box.was.center()) && way.width() * way.height() > 0 &&
                          (common.width() > 0.9 * box.was.width() || common.height() > 0.9 * box.was.height()) &&
                          (way.left() < box.was.left() || way.top() < box.was.top()) &&
                          (way.right() > box.was.right() || way.bottom() > box.was.bottom());
               });
    }

    bool isMark(int shape)
    {
        // Asks by trial: takeMark() appends at most one mark, so removing the last one restores
        // the list.
        const bool isOne = takeMark(shape);
        if (isOne)
            m_marks.removeLast();
        return isOne;
    }

    bool takeMark(int shape)
    {
        constexpr double onBox = 0.7;
        constexpr double nearLine = 0.9; // of the letters' size
        const QRectF box = m_drawing.shownBox(shape);
        // A mark on a box lies within it by more than 70 percent, has less than half its area and
        // comes later in the order of shapes. The first box that fits takes it.
        for (int i = 0; i < m_boxes.size(); ++i)
            if (shape != m_boxes[i].shape && shareIn(box, m_boxes[i].was) > onBox &&
                areaOf(box) < 0.5 * areaOf(m_boxes[i].was) && shape > m_boxes[i].shape) {
                m_marks += Mark{shape, i, -1, {}};
                return true;
            }
        const SlideShape& one = at(shape);
        // What is not on a box can only belong to a line, and for that it must be a short text of
        // one or two lines.
        if (!one.hasText() || one.lines.size() > 2 || widthOf(one.text()) > 30)
            return false;
        // A painted label has to touch its line almost, within 1. Bare words may stand off by 0.9
        // of their size, which is 10.8 for letters of 12.
        const double nearest = one.isPainted ? 1 : nearLine * one.size();
        Mark mark{shape, -1, -1, {}};
        double best = 1e9;
        for (int i = 0; i < m_joints.size(); ++i) {
            const double away = distanceTo(box, m_joints[i].former);
            const double along = QLineF(box.center(), halfwayOn(m_joints[i].former)).length();
            // A fifth of the way to the middle of the line is added to the distance. Of two lines
            // that are both 5 away, with middles 100 and 40 away, the second wins with 13 against
            // 25.
            if (away < nearest && away + 0.2 * along < best) { // several may end in one
                best = away + 0.2 * along;
                mark.joint = i;
            }
        }
        if (mark.joint >= 0)
            m_marks += mark;
        return mark.joint >= 0;
    }

    // A panel below some of the boxes.
    bool takeFrame(int shape)
    {
        const SlideShape& one = at(shape);
        Frame frame{shape, m_drawing.boxes[shape], {}, {}};
        // A frame is a panel without words that is upright and in no group.
        if (one.kind != Kind::Text || one.hasText() || !isUpright(one) || one.group >= 0)
            return false;
        // The panel must hold a box almost wholly or not touch it at all. One that cuts through a
        // box is no frame, and takes its place among the other things instead. An opaque panel
        // must also lie below the boxes it holds.
        for (int i = 0; i < m_boxes.size(); ++i)
            if ((shape < m_boxes[i].shape || !one.isOpaque) && shareIn(m_boxes[i].was, frame.was) > 0.95)
                frame.boxes += i;
            else if (m_boxes[i].was.intersects(frame.was))
                return false;
        if (!frame.boxes.isEmpty())
            m_frames += frame;
        return !frame.boxes.isEmpty();
    }

    bool areMovedInShow() const
    {
        const pugi::xml_node slide = m_drawing.slide.root(m_drawing.slide.slide());
        const auto targets = descendants(slide, "p:spTgt");
        // Motion anywhere on the slide rules the drawing out, as do effects on single paragraphs
        // of one of its boxes.
        return !descendants(slide, "p:animMotion").empty() ||
               std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
                   return target.child("p:txEl") && std::any_of(m_boxes.begin(), m_boxes.end(), [&](const Box& box) {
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
        // The sides keep 3.5 percent of the page's width free, and the lines below add a margin at
        // the bottom and at the top.
        m_room = m_drawing.room & page.adjusted(margin * page.width(), 0, -margin * page.width(), 0);
        m_room.setBottom(std::min(m_room.bottom(), page.bottom() - 0.06 * page.height()));
        m_room.setTop(m_room.top() + 4 * m_scale);
        for (const Joint& joint : qAsConst(m_joints))
            m_all |= QRectF(joint.start, joint.end).normalized();
        for (const int other : qAsConst(m_others)) {
            const QRectF box = m_drawing.shownBox(other), core = m_all;
            // A thing that covers more than 15 percent of a box is entangled with the drawing,
            // wherever the rest of it lies.
            const bool touches = std::any_of(m_boxes.begin(), m_boxes.end(),
                                             [&](const Box& one) { return shareIn(one.was, box) > 0.15; });
            const double gaps[] = {core.left() - box.right(), box.left() - core.right(), core.top() - box.bottom(),
                                   box.top() - core.bottom()};
            // The largest of the four gaps tells on which side the thing stands: left, right,
            // above or below. It may reach into the drawing by up to a fifth of its width or
            // height, which makes the gap negative.
            const int side = int(std::max_element(gaps, gaps + 4) - gaps);
            if (touches || gaps[side] < -0.2 * (side < 2 ? core.width() : core.height()))
                return false; // something else stands among it
            // The present distance is kept, but within 7 to 14 points. A thing that ends at 90,
            // with the drawing starting at 100, keeps its 10, so the room starts at 100 again.
            const double kept = std::clamp(gaps[side], clear * m_scale / 2, clear * m_scale);
            if (side == 0)
                m_room.setLeft(std::max(m_room.left(), box.right() + kept));
            else if (side == 1)
                m_room.setRight(std::min(m_room.right(), box.left() - kept));
            else if (side == 2)
                m_room.setTop(std::max(m_room.top(), box.bottom() + kept));
            else
                m_room.setBottom(std::min(m_room.bottom(), box.top() - kept));
        }
        // Without a headline, the place that the drawing takes up already counts as free, within
        // the margins of the page.
        if (m_drawing.order.drawing.title.isEmpty())
            m_room |= m_all & grown(page, -margin * page.width());
        // Panels reach beyond their boxes. These 8 points are taken off on each side here and
        // given back to the panels in frameAgain().
        if (!m_frames.isEmpty())
            m_room = grown(m_room, -aroundBoxes / 2 * m_scale);
        for (const int shape : m_drawing.order.drawing.head) // a frame around all
            if (const QRectF& box = at(shape).box; box.contains(m_all) && !at(shape).hasText())
                m_room &= grown(box, -aroundBoxes / 2 * m_scale);
        // Beside the headline, where some of it stands already.
        QRectF higher = m_room;
        // The room may begin as high as the drawing itself did, if nothing outside the body stands
        // there. A shape that shows behind the whole drawing is a backdrop and does not count.
        higher.setTop(std::min(higher.top(), m_all.top()));
        const QVector<SlideShape>& shapes = m_drawing.content.shapes;
        const bool isFree = std::none_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            // The index comes from the address, so the shape must be taken by reference; a copy
            // would lie elsewhere.
            const int index = int(&shape - shapes.constData());
            return !shape.isHidden && !m_drawing.body.contains(index) && higher.intersects(m_drawing.shownBox(index)) &&
                   !shape.seen().contains(m_all);
        });
        if (isFree && m_drawing.isCalmIn(higher))
            m_room = higher;
        // For lines that go around the boxes.
        QRectF boxes;
        for (const Box& box : qAsConst(m_boxes))
            boxes |= box.was;
        double around[4] = {};
        for (const Joint& joint : qAsConst(m_joints))
            for (const QPointF& point : joint.former.points) {
                // Left, top, right and bottom, in the order of around and of adjust() below. A
                // line that once ran more than 3 points outside the boxes on a side reserves 18
                // points there.
                const double beyond[] = {boxes.left() - point.x(), boxes.top() - point.y(), point.x() - boxes.right(),
                                         point.y() - boxes.bottom()};
                for (int side = 0; side < 4; ++side)
                    if (beyond[side] > 3 * m_scale)
                        around[side] = 18 * m_scale;
            }
        m_room.adjust(around[0], around[1], -around[2], -around[3]);
        return m_room.isValid();
    }

    // -- their places ------------------------------------------------------------------------------------------------

    // Words that begin on one line become boxes of one width.
    void alignLooseWords()
    {
        const double near = 4 * m_scale;
        // Widths are compared on a copy. Otherwise the padding added to one box would shift its
        // left edge before the next is compared with it.
        const QVector<Box> found = m_boxes;
        for (Box& box : m_boxes) {
            if (!box.isLoose)
                continue;
            double widest = box.was.width();
            for (const Box& other : found)
                if (other.isLoose && std::abs(other.was.left() - box.was.left()) < near)
                    widest = std::max(widest, other.was.width());
            // With left edges at 100, 102 and 101 and widths of 60, 80 and 50, all three become 80
            // wide. The padding then makes that 96 at a scale of 1, with the first one starting at
            // 92.
            box.was.setWidth(widest);
            box.was =
                box.was.adjusted(-padding * m_scale, -padding * m_scale / 2, padding * m_scale, padding * m_scale / 2);
        }
    }

    // Sorts the boxes into kinds that will share one size. Both width and height may differ from
    // the first box of the kind by less than the given factor, and loose, round and other boxes do
    // not mix.
    void makeAlike(double alike)
    {
        const auto ratio = [](double one, double other) { return std::max(one, other) / std::min(one, other); };
        m_kinds.fill(-1, m_boxes.size());
        m_sizes.clear();
        for (int i = 0; i < m_boxes.size(); ++i) {
            if (m_kinds[i] >= 0)
                continue;
            // The kind takes the largest width and height in it, but others are compared with its
            // first box only, so that a kind does not creep from small to large.
            QSizeF size = m_boxes[i].was.size();
            m_kinds[i] = i;
            for (int j = i + 1; j < m_boxes.size(); ++j) {
                const QSizeF other = m_boxes[j].was.size();
                if (m_kinds[j] < 0 && m_boxes[i].isLoose == m_boxes[j].isLoose &&
                    m_boxes[i].isRound == m_boxes[j].isRound && ratio(other.width(), m_boxes[i].was.width()) < alike &&
                    ratio(other.height(), m_boxes[i].was.height()) < alike) {
                    m_kinds[j] = i;
                    size = size.expandedTo(other);
                }
            }
            m_sizes.insert(i, size);
        }
    }

    // Words fill boxes better than circles. Two to four that hang on one stand in a row below it.
    bool squareUp()
    {
        constexpr int fewestLetters = 20; // in some of them
        const auto saysMuch = [&](const Box& box) { return widthOf(at(box.shape).text()) > fewestLetters; };
        // Circles are given up only if all boxes are circles and at least one has more than 20
        // letters; otherwise nothing is changed.
        if (!std::all_of(m_boxes.begin(), m_boxes.end(), [](const Box& box) { return box.isRound; }) ||
            std::none_of(m_boxes.begin(), m_boxes.end(), saysMuch))
            return false;
        for (Box& box : m_boxes) {
            box.isRound = false;
            box.wasRound = true;
        }
        // Bare words on a circle whose middle lies above the circle's own letters become its sign.
        // Later steps keep them at the top of the box and make room for them above the words.
        for (int i = 0; i < m_marks.size(); ++i)
            if (const Mark& mark = m_marks[i];
                mark.box >= 0 && at(mark.shape).hasText() && !at(mark.shape).isPainted &&
                m_drawing.letters[mark.shape].center().y() < m_drawing.letters[m_boxes[mark.box].shape].top())
                m_boxes[mark.box].sign = i;
        const int count = m_boxes.size();
        const auto saysLess = [&](const Box& hub) {
            return std::all_of(m_boxes.begin(), m_boxes.end(), [&](const Box& box) {
                return box.shape == hub.shape || widthOf(at(hub.shape).text()) < 0.5 * widthOf(at(box.shape).text());
            });
        };
        // Looks for a hub that has a part in all joints, with as many joints as there are other
        // boxes and no more than four of those. A hub with many letters is accepted only if it has
        // less than half the letters of each other box.
        for (int hub = 0; hub < count; ++hub) {
            const bool isHub = std::all_of(m_joints.begin(), m_joints.end(),
                                           [&](const Joint& joint) { return joint.from == hub || joint.to == hub; });
            if (!isHub || m_joints.size() != count - 1 || count > 5 ||
                (saysMuch(m_boxes[hub]) && !saysLess(m_boxes[hub])))
                continue;
            QVector<int> others;
            for (int i = 0; i < count; ++i)
                if (i != hub)
                    others += i;
            // If the others stood above each other, they are set in the row from top to bottom,
            // else from left to right.
            const bool areStacked = std::all_of(others.begin(), others.end(), [&](int other) {
                const QRectF &one = m_boxes[others.first()].was, &box = m_boxes[other].was;
                return std::abs(one.center().x() - box.center().x()) < 0.25 * std::min(one.width(), box.width());
            });
            std::stable_sort(others.begin(), others.end(), [&](int a, int b) {
                const QPointF one = m_boxes[a].was.center(), other = m_boxes[b].was.center();
                return areStacked ? one.y() < other.y() : one.x() < other.x();
            });
            // These are only starting places, which the search then refines. A room of 400 with
            // four boxes gives a width of 84 and a step of 100 at a scale of 1; the boxes begin
            // halfway down, and the hub takes the upper fifth.
            const QSizeF size(m_room.width() / others.size() - beside * m_scale, 0.4 * m_room.height());
            for (int i = 0; i < others.size(); ++i)
                m_boxes[others[i]].was = {{m_room.left() + i * (size.width() + beside * m_scale), m_room.center().y()},
                                          size};
            m_boxes[hub].was = {m_room.left(), m_room.top(), m_room.width() - beside * m_scale, 0.2 * m_room.height()};
            // The boxes now hang below the hub, so setColumns() may no longer force them beside
            // it.
            for (Joint& joint : m_joints)
                joint.leavesSideways = false;
        }
        return true;
    }

    double heightOfSign(int box) const
    {
        const int sign = m_boxes[box].sign;
        // A tenth is added as a gap between the sign and the words. The height is the one before
        // the letters are raised, so callers multiply it.
        return sign < 0 ? 0 : 1.1 * m_drawing.letters[m_marks[sign].shape].height();
    }

    QVector<bool> isRound() const
    {
        QVector<bool> round;
        for (const Box& box : m_boxes)
            round += box.isRound;
        return round;
    }

    bool areJoined(int one, int other) const
    {
        return std::any_of(m_joints.begin(), m_joints.end(), [&](const Joint& joint) {
            return (joint.from == one && joint.to == other) || (joint.from == other && joint.to == one);
        });
    }

    // Beside their line there is room for its words.
    double roomForMarks(int one, int other, double by) const
    {
        double room = 0;
        for (const Mark& mark : m_marks)
            if (mark.joint >= 0) {
                const Joint& joint = m_joints[mark.joint];
                // Ordering both pairs makes the direction of the line irrelevant.
                if (std::minmax(joint.from, joint.to) == std::minmax(one, other))
                    room = std::max(room, m_drawing.shownBox(mark.shape).width() * by + 10 * m_scale);
            }
        return room;
    }

    double heightOfMarks(int one, int other) const
    {
        double height = 0;
        for (const Mark& mark : m_marks)
            if (mark.joint >= 0 &&
                std::minmax(m_joints[mark.joint].from, m_joints[mark.joint].to) == std::minmax(one, other))
                height = std::max(height, 1.2 * m_drawing.shownBox(mark.shape).height() + 18 * m_scale);
        return height;
    }

    std::optional<Sizes> sizesOfAlike()
    {
        std::optional<Sizes> sizes;
        // Starts with few kinds and tightens the likeness only while the letters do not grow by
        // more than 1.15. A finer sorting has to beat the sizes found so far by more than 0.1, so
        // small gains do not break up the kinds.
        for (const double alike : {1.7, 1.35, 1.1}) { // fewer kinds look calmer
            makeAlike(alike);
            for (const double overlap : {0.33, 0.1}) {
                // Tells areBeside() how much two boxes must overlap to count as neighbours in a
                // row. The smaller share finds more neighbours and so asks for more gaps.
                m_leastBeside = overlap;
                const std::optional<Sizes> found = bestSizes();
                if (found && (!sizes || found->raised > sizes->raised + 0.1))
                    sizes = found;
            }
            if (sizes && sizes->raised > leastRaised)
                break;
        }
        return sizes;
    }

    std::optional<Sizes> bestSizes()
    {
        std::optional<Sizes> best;
        // Tries widths from 4 times down to about 0.8, in coarser steps above 2. For each width
        // the letters come down from the ceiling until the rows fit.
        for (double wider = mostWider; wider > 0.7; wider -= wider > 2 ? 0.2 : 0.1) {
            Sizes sizes;
            sizes.wider = wider;
            if (!setColumns(sizes))
                continue;
            for (sizes.raised = m_mostRaised; sizes.raised >= 0.98; sizes.raised -= 0.04) {
                // A width is given up as soon as it can no longer beat the best by more than 0.03,
                // which saves the costly search in setRows().
                if (best && sizes.raised <= best->raised + 0.03)
                    break;
                if (setRows(sizes)) {
                    best = sizes;
                    break;
                }
            }
        }
        // The size of the letters is settled now. The boxes widen in steps of 0.02 as long as both
        // axes still fit; a step that fails is dropped with its copy.
        while (best) { // they fill the room
            Sizes sizes = *best;
            sizes.wider += 0.02;
            if (sizes.wider > mostWider || !setColumns(sizes) || !setRows(sizes))
                break;
            best = sizes;
        }
        // What is left goes into the gaps between the columns, up to twice the usual, or four
        // times for circles.
        while (best) {
            Sizes sizes = *best;
            sizes.gaps += 0.1;
            if (sizes.gaps > (m_boxes.first().isRound ? 4 : 2) || !setColumns(sizes) || !setRows(sizes))
                break;
            best = sizes;
        }
        return best;
    }

    double widthIn(int box, double wider) const
    {
        constexpr double beyondWords = 1.25;
        const QSizeF size = m_sizes[m_kinds[box]];
        double words = 0; // in one line
        // The widest line of the whole kind counts, so that alike boxes get the same width.
        for (int i = 0; i < m_boxes.size(); ++i)
            if (m_kinds[i] == m_kinds[box])
                words = std::max(words, widestLineOf(i));
        // Boxes do not grow far beyond their words. With a widest line of 100, a ceiling of 2.3
        // and a scale of 1, the limit is 1.25 * 230 + 24 = 311.5, so a box of 120 that is to be 4
        // times as wide gets 311.5 and not 480.
        const double most = std::max(size.width() * (m_boxes[box].isRound ? m_mostRaised : 1),
                                     beyondWords * m_mostRaised * words + 3 * padding * m_scale);
        return std::min(size.width() * wider, most);
    }

    bool setColumns(Sizes& sizes) const
    {
        QVector<double> middles, halves;
        QVector<Axis::Apart> apart;
        double narrowest = 1e9;
        for (int i = 0; i < m_boxes.size(); ++i) {
            middles += m_boxes[i].was.center().x();
            narrowest = std::min(narrowest, m_boxes[i].was.width());
            halves += widthIn(i, sizes.wider) / 2;
        }
        // For two boxes in one row, the distance between their middles is at least half of both
        // widths and a gap, or the room for the words on their line if that is more. A frame
        // around just one of them adds 20 points for its edge.
        for (int i = 0; i < m_boxes.size(); ++i)
            for (int j = 0; j < m_boxes.size(); ++j)
                if (i != j && middles[i] < middles[j] && areBeside(m_boxes[i].was, m_boxes[j].was))
                    apart += {i, j,
                              halves[i] + halves[j] +
                                  std::max(roomForMarks(i, j, 1.2),
                                           sizes.gaps * (areJoined(i, j) || m_boxes[i].isRound ? alongLine : beside) *
                                               m_scale) +
                                  (isFramedApart(i, j) ? 20 * m_scale : 0)};
        // Joined boxes may stand beside each other without sharing a row, and the loop above
        // passes over those. If they did not stay apart, their line could no longer run sideways.
        for (const Joint& joint : m_joints) { // lines from side to side still are
            const QRectF &from = m_boxes[joint.from].was, &to = m_boxes[joint.to].was;
            const bool isRight = from.center().x() < to.center().x();
            if (joint.leavesSideways && joint.around < 0 &&
                std::max(to.left() - from.right(), from.left() - to.right()) > 0)
                apart += {isRight ? joint.from : joint.to, isRight ? joint.to : joint.from,
                          halves[joint.from] + halves[joint.to] + alongLine * m_scale};
        }
        const auto found = Axis(middles, 0.3 * narrowest).spread(halves, apart, m_room.width());
        if (!found)
            return false;
        sizes.lefts = *found;
        return true;
    }

    bool areBeside(const QRectF& one, const QRectF& other) const
    {
        // Boxes of 40 and 60 that overlap by 10 are not in one row at a share of 0.33, which asks
        // for 13.2, but they are at 0.1, which asks for 4.
        return std::min(one.bottom(), other.bottom()) - std::max(one.top(), other.top()) >
               m_leastBeside * std::min(one.height(), other.height());
    }

    // Finds heights and rows for widths that are settled: setColumns() must have filled the
    // middles of the columns before, as they tell which boxes stand above each other.
    bool setRows(Sizes& sizes)
    {
        constexpr double mostHigher = 3; // than its words need
        constexpr double flat = 0.6;     // height by width
        QVector<double> middles, widths;
        double lowest = 1e9;
        for (int i = 0; i < m_boxes.size(); ++i) {
            middles += m_boxes[i].was.center().y();
            widths += widthIn(i, sizes.wider);
            lowest = std::min(lowest, m_boxes[i].was.height());
        }
        QHash<int, double> needed;
        // A single box whose words do not fit rules out this size of letters. The others of its
        // kind get the height of the one that needs most.
        for (int i = 0; i < m_boxes.size(); ++i) {
            const std::optional<double> height = heightOf(i, widths[i], sizes.raised);
            if (!height)
                return false;
            needed[m_kinds[i]] = std::max(needed[m_kinds[i]], *height);
        }
        const Axis rows(middles, 0.4 * lowest);
        // Tries one factor for heights and one for gaps, and writes into sizes only if all rows
        // fit the room.
        const auto fit = [&](double higher, double gaps) {
            QVector<double> halves;
            for (int i = 0; i < m_boxes.size(); ++i) {
                const double least = needed[m_kinds[i]], was = m_sizes[m_kinds[i]].height();
                const double low = was < m_sizes[m_kinds[i]].width() ? was : 0; // else its words stood upright
                // Circles keep their shape. Others get the old height times the factor, but no
                // more than three times what the words need or 0.6 of the width, and no less than
                // the words need. With a need of 30, an old height of 50, a new width of 200 and a
                // factor of 1.5, the limits are 75, 90 and 120, so the box becomes 75 high.
                halves +=
                    (m_boxes[i].isRound ? std::max(least, widths[i] * was / m_sizes[m_kinds[i]].width())
                                        : std::max(least, std::min({was * higher, std::max(least * mostHigher, low),
                                                                    std::max(flat * widths[i], low)}))) /
                    2;
            }
            QVector<Axis::Apart> apart;
            for (int i = 0; i < m_boxes.size(); ++i)
                for (int j = 0; j < m_boxes.size(); ++j) {
                    // Negative where the boxes overlap sideways. Such boxes need a distance
                    // between their rows, and so do those that are less than 8 points apart; in
                    // one row an overlap cannot be mended by the rows.
                    const double sideways = std::abs(sizes.lefts[i] - sizes.lefts[j]) - (widths[i] + widths[j]) / 2;
                    if (i != j && rows.placeOf(i) < rows.placeOf(j) && sideways < beside * m_scale / 2)
                        apart += {
                            i, j,
                            halves[i] + halves[j] +
                                std::max(gaps * (areJoined(i, j) ? acrossLine : above) * m_scale, heightOfMarks(i, j)) +
                                (isFramedApart(i, j) ? 20 * m_scale : 0)};
                    else if (i < j && rows.placeOf(i) == rows.placeOf(j) && sideways < 0)
                        return false;
                }
            const auto found = rows.spread(halves, apart, m_room.height());
            if (!found)
                return false;
            sizes.tops = *found;
            sizes.boxes.clear();
            for (int i = 0; i < m_boxes.size(); ++i)
                sizes.boxes += QSizeF(widths[i], 2 * halves[i]);
            return true;
        };
        // Starts with low boxes and squeezes the gaps if need be. Then heights and gaps grow in
        // turns, so that neither takes up all the room before the other had its share.
        double higher = 0.5, gaps = 1;
        while (!fit(higher, gaps))
            if (gaps -= 0.1; gaps < leastGaps)
                return false;
        while (higher < 1 && fit(higher + 0.1, gaps))
            higher += 0.1;
        while (gaps < 1.6 && fit(higher, gaps + 0.1))
            gaps += 0.1;
        while (higher < 2.5 && fit(higher + 0.1, gaps))
            higher += 0.1;
        while (gaps < 2.5 && fit(higher, gaps + 0.1))
            gaps += 0.1;
        return fit(higher, gaps);
    }

    // Those of one row that hang on the same box stand in its middle, or it in theirs.
    void centreBranches(QVector<QRectF>& boxes) const
    {
        constexpr double margin = 0.025; // of the page's width
        const auto isAbove = [](const QRectF& a, const QRectF& b) {
            return std::abs(a.center().x() - b.center().x()) < 0.5;
        };
        // A move is refused if a box would leave the margins of the page, come within 7 points of
        // one that stays, or slip sideways from a joined box that is straight above or below it,
        // as their line would then bend.
        const auto canMove = [&](const QVector<int>& moved, double by) {
            for (const int one : moved)
                for (int other = 0; other < boxes.size(); ++other)
                    if (const QRectF box = boxes[one].translated(by, 0);
                        box.left() < margin * m_drawing.page.width() ||
                        box.right() > (1 - margin) * m_drawing.page.width() ||
                        (!moved.contains(other) && (grown(boxes[other], above * m_scale / 2).intersects(box) ||
                                                    (areJoined(one, other) && isAbove(boxes[one], boxes[other])))))
                        return false;
            return true;
        };
        // Looks at the boxes below and those above separately. Only branches level with the first
        // one found count, and lines that leave sideways do not.
        for (int box = 0; box < boxes.size(); ++box)
            for (const bool isBelow : {true, false}) {
                QVector<int> branches;
                for (const Joint& joint : m_joints) {
                    const int other = joint.from == box ? joint.to : joint.to == box ? joint.from : -1;
                    if (other >= 0 && !joint.leavesSideways && !branches.contains(other) &&
                        (isBelow ? boxes[other].top() > boxes[box].bottom()
                                 : boxes[other].bottom() < boxes[box].top()) &&
                        (branches.isEmpty() ||
                         std::abs(boxes[other].center().y() - boxes[branches.first()].center().y()) < 1))
                        branches += other;
                }
                QRectF all;
                for (const int branch : branches)
                    all |= boxes[branch];
                // A box with its middle at 300 over branches from 100 to 400 gives 50: either the
                // branches go right by 50 or the box goes left by 50. Shifts of more than half the
                // width of the branches are left alone, as the drawing was meant to be uneven
                // there.
                const double by = boxes[box].center().x() - all.center().x();
                if (m_boxes[box].isRound || branches.size() < 2 || std::abs(by) < 0.5 ||
                    std::abs(by) > 0.5 * all.width())
                    continue;
                if (canMove(branches, by)) {
                    for (const int branch : branches)
                        boxes[branch].translate(by, 0);
                } else if (canMove({box}, -by)) {
                    boxes[box].translate(-by, 0);
                } else if (branches.size() == 2) { // they come nearer to each other
                    // Moving one of two branches by twice the distance shifts their common middle
                    // by just that distance. It is the left one that goes right, or the right one
                    // that goes left, so the two come closer.
                    const int nearer =
                        (by > 0) == (boxes[branches[0]].left() < boxes[branches[1]].left()) ? branches[0] : branches[1];
                    const double most =
                        std::copysign(gapBetween(boxes[branches[0]], boxes[branches[1]]) - above * m_scale, by);
                    const double moved = std::abs(2 * by) < std::abs(most) ? 2 * by : most;
                    if (moved * by > 0 && canMove({nearer}, moved))
                        boxes[nearer].translate(moved, 0);
                }
            }
    }

    // What stood beside several others still does.
    void spanAgain(QVector<QRectF>& boxes) const
    {
        // Spans are taken from the places before any box was stretched, so the result does not
        // depend on the order of the boxes.
        const QVector<QRectF> found = boxes;
        for (int i = 0; i < boxes.size(); ++i) {
            const QRectF& was = m_boxes[i].was;
            QRectF beside, below; // what it spans
            int rows = 0, columns = 0;
            for (int j = 0; j < boxes.size(); ++j) {
                const QRectF& other = m_boxes[j].was;
                if (j == i || m_boxes[i].isRound || m_boxes[i].isLoose)
                    continue;
                // Judged by the old places: the other must lie within the height of this box, give
                // or take 0.3 of its own, and this box must be more than 1.8 times as high. A box
                // of 100 spans two of 40, since 72 is less than 100.
                if (other.top() > was.top() - 0.3 * other.height() &&
                    other.bottom() < was.bottom() + 0.3 * other.height() && 1.8 * other.height() < was.height()) {
                    beside |= found[j];
                    ++rows;
                }
                if (other.left() > was.left() - 0.3 * other.width() &&
                    other.right() < was.right() + 0.3 * other.width() && 1.8 * other.width() < was.width()) {
                    below |= found[j];
                    ++columns;
                }
            }
            QRectF box = boxes[i];
            if (rows > 1 && beside.height() > box.height())
                box = {box.left(), beside.top(), box.width(), beside.height()};
            if (columns > 1 && below.width() > box.width())
                box = {below.left(), box.top(), below.width(), box.height()};
            // The box itself is told apart by its address. A stretched box that comes within 7
            // points of another is given up, and the former one stays.
            const bool isFree = std::none_of(boxes.begin(), boxes.end(), [&](const QRectF& other) {
                return &other != &boxes[i] && grown(other, above * m_scale / 2).intersects(box);
            });
            if (isFree)
                boxes[i] = box;
        }
    }

    // Panels stay around the same boxes.
    bool frameAgain(const QVector<QRectF>& boxes)
    {
        for (Frame& frame : m_frames) {
            QRectF was;
            frame.now = {};
            for (const int box : qAsConst(frame.boxes)) {
                was |= m_boxes[box].was;
                frame.now |= boxes[box];
            }
            // The old margins of a panel stay within 8 and 16 points: one of 30 becomes 16 and one
            // of 3 becomes 8.
            const auto kept = [&](double margin) { return std::clamp(margin, 8 * m_scale, aroundBoxes * m_scale); };
            frame.now.adjust(-kept(was.left() - frame.was.left()), -kept(was.top() - frame.was.top()),
                             kept(frame.was.right() - was.right()), kept(frame.was.bottom() - was.bottom()));
            // Back to the room as it was before findRoom() took off the space for panels.
            frame.now &= grown(m_room, aroundBoxes / 2 * m_scale);
            for (int i = 0; i < boxes.size(); ++i)
                if (!frame.boxes.contains(i) && grown(boxes[i], 4).intersects(frame.now))
                    return false; // a panel would reach other boxes
        }
        return true;
    }

    bool isFramedApart(int one, int other) const
    {
        return std::any_of(m_frames.begin(), m_frames.end(), [&](const Frame& frame) {
            // True where one of the boxes is in a panel and the other is not, so that an edge has
            // to pass between them.
            return frame.boxes.contains(one) != frame.boxes.contains(other);
        });
    }

    // -- their words -------------------------------------------------------------------------------------------------

    const Measure::Text& measured(const SlideLine& line) const
    {
        // The measure is for letters of size 1; callers multiply by the size of the line or divide
        // the width by it.
        return m_measure.of(line.text, {line.face, {}, line.bold});
    }

    double widestLineOf(int box) const
    {
        double widest = 0;
        for (const SlideLine& line : at(m_boxes[box].shape).lines)
            widest = std::max(widest, measured(line).width() * line.size);
        return widest;
    }

    // Large ones already are.
    double raisedIn(int box, double by) const
    {
        const double size = at(m_boxes[box].shape).size();
        // Letters of 20 at a scale of 1 stop at 32 / 20 = 1.6, and those of 40 stay as they are.
        // Words from circles that became boxes may go to 1.3 times that limit.
        return size > 0
                   ? std::min(by, std::max(1.0, (m_boxes[box].wasRound ? 1.3 : 1) * largestLetters * m_scale / size))
                   : by;
    }

    // That its words need; nothing where one would break.
    std::optional<double> heightOf(int box, double width, double by)
    {
        constexpr double mostBroken = 1.25;
        constexpr double inCircle = 0.72, inRhomb = 0.55;
        const SlideShape& one = at(m_boxes[box].shape);
        const QString form = formOf(one);
        by = raisedIn(box, by);
        // The share of width and height that words can use within the form.
        const double share = m_boxes[box].isRound                                                    ? inCircle
                             : form == "diamond" || form == "flowChartDecision" || form == "hexagon" ? inRhomb
                                                                                                     : 1;
        const double caution = std::clamp(m_drawing.order.caution, 1.0, 1.3);
        // Slanted and round forms lose so much to their share that they need hardly any padding.
        const double inner = width * share - (share < 1 ? 2 : 2 * padding) * m_scale;
        double height = heightOfSign(box) * by;
        for (const SlideLine& line : one.lines) {
            const Measure::Text& words = measured(line);
            const double size = std::max(1.0, line.size) * by * caution;
            // The free width counted in letters of this line. A rectangle 216 wide has 200 inside
            // at a scale of 1, which is 10 for letters of 20 without caution; of that 97 percent
            // is used, as a reserve.
            const double free = (inner - line.margin * by) / size;
            if (words.widestWord() > 0.97 * free)
                return {};
            const int rows = words.linesIn(0.97 * free);
            // The width that the line had before. If it stood in one row there and would now need
            // two, growth beyond 1.25 is refused, and the search goes on with smaller letters.
            const double former = (m_boxes[box].was.width() * share - 2 * padding * m_scale) / std::max(1.0, line.size);
            if (rows > 1 && by > mostBroken && !m_boxes[box].wasRound && words.linesIn(former) == 1)
                return {}; // rather smaller letters than some boxes with two lines
            if (rows > 1 && words.lastLineIn(0.97 * free) < 1.3)
                return {}; // a lone sign
            height += rows * words.lineHeight * size;
        }
        // The words may use only a share of the height too, so 72 of words in a circle need a
        // height of 72 / 0.72 = 100 and a little more.
        return height / share + (share < 1 ? 2 : padding) * m_scale;
    }

    // -- colours -----------------------------------------------------------------------------------------------------

    // Black letters on strong colours read badly.
    void darken(Colours& colours, const QVector<QColor>& fills, const QColor& ground) const
    {
        constexpr double strong = 2.8; // contrast to white
        // Acts only on saturated panels on an almost white ground whose first line is almost
        // black. The panel is made dark enough for white letters and keeps its colour otherwise,
        // and isNew stays unset, so the lines are not painted.
        for (int i = 0; i < fills.size(); ++i)
            if (const QColor ink = at(m_boxes[i].shape).lines.value(0).ink;
                contrast(fills[i], Qt::white) > strong && fills[i].hsvSaturation() > 100 && !m_boxes[i].isLoose &&
                contrast(ground, Qt::white) < 2 && ink.isValid() && contrast(ink, Qt::white) > 10) {
                colours.fills[i] = m_drawing.order.inks.readable(fills[i].name(), Qt::white);
                colours.inks[i] = "#FFFFFF";
            }
    }

    Colours chooseColours() const
    {
        const Theme& theme = m_drawing.order.inks.theme();
        Inks& inks = m_drawing.order.inks;
        const QColor ground = inks.groundOf(m_all);
        Colours colours;
        // Empty entries mean no change, so returning early leaves all boxes as they are.
        colours.fills.resize(m_boxes.size());
        colours.inks.resize(m_boxes.size());
        QVector<QColor> fills, outlines;
        for (const Box& box : m_boxes) {
            const pugi::xml_node look = shownForm(at(box.shape).node).child("p:spPr");
            QColor fill = theme.fillOf(shownForm(at(box.shape).node));
            // Pictures, gradients, patterns, mixed inks and panels that let something show through
            // cannot be judged by one colour. A single such box keeps the colours of the whole
            // drawing.
            if (look.child("a:blipFill") || look.child("a:gradFill") || look.child("a:pattFill") ||
                !m_drawing.hasPlainInk(box.shape, fill.isValid() && fill.alpha() > 0 ? over(fill, ground) : ground) ||
                m_drawing.showsThrough(box.shape))
                return colours;
            // What is seen is compared: a half transparent fill is mixed with the ground, and a
            // missing one is the ground.
            fill = fill.isValid() && fill.alpha() > 0 ? over(fill, ground) : ground;
            fills += fill;
            if (const QColor outline = theme.fillIn(look.child("a:ln")); outline.isValid() && outline.alpha() > 0)
                outlines += outline;
        }
        const bool isAlike = std::all_of(fills.begin(), fills.end(), [&](auto& one) { return one == fills.first(); });
        const bool areOutlinesAlike =
            std::all_of(outlines.begin(), outlines.end(), [&](auto& one) { return one == outlines.first(); });
        if (!isAlike || !areOutlinesAlike || contrast(fills.first(), ground) > 2) {
            darken(colours, fills, ground);
            return colours; // they say something, or are strong already
        }
        const QString white = theme.isDark() ? "tx1" : "bg1";
        const QString accent = inks.accentOn(ground, m_drawing.headlineInk());
        // The accent is adjusted to the light letters first, and then checked against the ground:
        // if panel and ground would hardly differ, nothing is painted.
        const QString fill = inks.readable(accent, theme.color(white));
        if (contrast(theme.color(fill), ground) < 1.3)
            return colours;
        colours.fills.fill(fill);
        colours.inks.fill(inks.readable(white, theme.color(fill)));
        colours.isNew = true;
        return colours;
    }

    bool gains(const Sizes& sizes, const Colours& colours) const
    {
        constexpr double large = 20; // letters for which colour is enough
        // The smallest starts at 20 points, so the test below for large letters holds only if no
        // box has smaller ones.
        double smallest = large * m_scale, raised = 0, letters = 0;
        for (int i = 0; i < m_boxes.size(); ++i) {
            smallest = std::min(smallest, at(m_boxes[i].shape).size());
            const int count = widthOf(at(m_boxes[i].shape).text());
            // An average by letters: 10 letters raised by 1.8 and 30 by 1.0 give 48 / 40 = 1.2.
            raised += raisedIn(i, sizes.raised) * count;
            letters += count;
        }
        raised /= letters;
        // Without new colours the letters must grow by 1.15. With them 1.08 is enough, and where
        // all letters are large already they may even shrink slightly.
        const double least = !colours.isNew ? leastRaised : smallest >= large * m_scale ? 0.98 : 1.08;
        return raised >= least;
    }

    // -- all else ----------------------------------------------------------------------------------------------------

    bool areClear(const QVector<Way>& ways, const QVector<QRectF>& boxes, bool mayGoAround) const
    {
        // A line that leaves and arrives on the same side takes a detour. It passes in the first
        // round only if it went around before.
        for (int i = 0; i < ways.size(); ++i)
            if (!mayGoAround && ways[i].leaves == ways[i].arrives && m_joints[i].around < 0)
                return false; // a line would go around
        QVector<Way> former;
        for (const Joint& joint : m_joints)
            former += joint.former;
        // The two boxes at the ends of a line are left out, since it has to touch them.
        for (int i = 0; i < ways.size(); ++i)
            for (int box = 0; box < boxes.size(); ++box)
                if (box != m_joints[i].from && box != m_joints[i].to &&
                    crosses(ways[i], grown(boxes[box], 2), m_boxes[box].isRound))
                    return false; // a line would cross a box
        if (crossings(ways) > crossings(former))
            return false; // more lines would cross
        return true;
    }

    // Beside a part of the line, or on it where its own ground lies below the words; nothing where no place is free.
    std::optional<QRectF> placeOn(int joint, int mark, const QSizeF& size, const QVector<Way>& ways,
                                  const QVector<QRectF>& taken) const
    {
        constexpr double clear = 2, end = 8; // points
        const Joint& former = m_joints[joint];
        const QRectF was = m_drawing.shownBox(mark);
        const QLineF chord(former.start, former.end);
        const QPointF away = was.center() - chord.center();
        std::optional<QRectF> best;
        double least = 1e9;
        for (const QLineF& part : partsOf(ways[joint]))
            for (const double share : {0.5, 0.35, 0.65, 0.2, 0.8})
                for (const int side : {-1, 1}) {
                    const QPointF along = (part.p2() - part.p1()) / std::max(1.0, part.length());
                    const QPointF across(along.y() * side, -along.x() * side);
                    // The extent of the words along the line with 8 points at both ends. A painted
                    // label that is shorter than the part sits on the line and hides a piece of
                    // it.
                    const double length =
                        std::abs(along.x()) * size.width() + std::abs(along.y()) * size.height() + 2 * end * m_scale;
                    const bool isOnLine = at(mark).isPainted && length < part.length();
                    // On the line both sides give the same box, so one try in the middle is
                    // enough.
                    if (isOnLine && (share != 0.5 || side > 0))
                        continue;
                    // For bare words of 60 by 20 at a level line, the middle lies 10 + 2 = 12
                    // points off the line at a scale of 1.
                    const double by = isOnLine ? 0
                                               : std::abs(across.x()) * size.width() / 2 +
                                                     std::abs(across.y()) * size.height() / 2 + clear * m_scale;
                    const QRectF box = centredIn({part.pointAt(share) + across * by, QSizeF()}, size);
                    const bool isBeyond = std::abs(along.x()) > 0.9 && part.length() < size.width();
                    const bool isSameSide = QPointF::dotProduct(away, across) > -0.2 * size.height();
                    // On a part 100 long, the middle costs -30 and a share of 0.35 costs -15. The
                    // wrong side adds 15, and words wider than their level part add 60, as they
                    // would stick out over its ends.
                    const double cost = std::abs(share - 0.5) * 100 - part.length() * 0.3 + (isSameSide ? 0 : 15) +
                                        (isBeyond ? 60 : 0) + (across.y() > 0.5 ? 5 : 0);
                    if (cost >= least || !m_room.adjusted(-8, -8, 8, 8).contains(box))
                        continue;
                    const bool isFree = std::none_of(taken.begin(), taken.end(), [&](const QRectF& other) {
                        return grown(box, 1).intersects(other);
                    });
                    bool isCrossed = false;
                    // The words may not lie on another line, nor on their own unless they are
                    // meant to cover it.
                    for (int i = 0; i < ways.size(); ++i)
                        isCrossed |= (i != joint || !isOnLine) && crosses(ways[i], box);
                    if (isFree && !isCrossed) {
                        least = cost;
                        best = box;
                    }
                }
        return best;
    }

    // All of them in one size: the largest for which there is room.
    bool placeMarks(const QVector<QRectF>& boxes, const QVector<Way>& ways, double by)
    {
        // With letters raised by 1.6, the marks are tried at 1.6, 1.28, 1.04 and 1. They do not
        // get smaller than they were.
        for (const double share : {1.0, 0.8, 0.65, 0.5})
            if (m_raisedMarks = std::max(1.0, share * by); placeMarksIn(boxes, ways, by))
                return true;
        return false; // no room for marks
    }

    bool placeMarksIn(const QVector<QRectF>& boxes, const QVector<Way>& ways, double by)
    {
        // Labels that have found a place are added to the boxes, so that later ones keep clear of
        // them.
        QVector<QRectF> taken = boxes;
        for (Mark& mark : m_marks) {
            const QRectF box = m_drawing.shownBox(mark.shape);
            mark.by = m_raisedMarks;
            // Marks without words, such as icons, follow the growth of the boxes' letters up to
            // 1.5 and do not shrink with the other marks.
            const double larger = at(mark.shape).hasText() ? m_raisedMarks : std::min(by, 1.5);
            if (mark.isRule) {
                const Box& owner = m_boxes[mark.box];
                const QRectF& now = boxes[mark.box];
                // The rule keeps its place between the lines of text: 10 below the middle of the
                // letters becomes 15 below when they are raised by 1.5. Its share of the width of
                // the box stays too.
                const double above = box.center().y() - m_drawing.letters[owner.shape].center().y();
                const double share = std::min(1.0, box.width() / owner.was.width());
                mark.now = centredIn(now.translated(0, above * raisedIn(mark.box, by)), {now.width() * share, 0});
                continue;
            }
            // The distance of the addresses is the index of the mark, which needs the loop to run
            // by reference. A sign grows with the words of its box and not with the other marks.
            if (mark.box >= 0 && m_boxes[mark.box].sign == &mark - m_marks.constData()) {
                const QRectF& owner = boxes[mark.box];
                mark.by = raisedIn(mark.box, by);
                mark.now = centredIn(owner, box.size() * mark.by);
                mark.now.moveTop(owner.top() + padding * m_scale);
                continue;
            }
            if (mark.box >= 0) {
                const QTransform move = transformBetween(m_boxes[mark.box].was, boxes[mark.box]);
                if (isLine(mark)) {
                    // The smaller of both factors is used for width and height, so that a slanting
                    // line keeps its angle.
                    const double grown = std::min(move.m11(), move.m22());
                    mark.now =
                        centredIn({move.map(box.center()), QSizeF()}, m_drawing.boxes[mark.shape].size() * grown);
                    continue;
                }
                mark.now = centredIn(move.mapRect(box), box.size() * larger);
                // A mark may stick out of its box by a fifth of its own former height.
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

    void writeMarks()
    {
        for (const Mark& mark : qAsConst(m_marks)) {
            if (isLine(mark)) {
                m_drawing.boxes[mark.shape] = mark.now;
                continue;
            }
            const QRectF box = m_drawing.shownBox(mark.shape);
            const bool isText = at(mark.shape).hasText();
            // The place was found for what is seen of the mark. The same change is applied to the
            // box of the shape, which can differ from that.
            m_drawing.place(mark.shape, transformBetween(box, mark.now).mapRect(m_drawing.boxes[mark.shape]));
            if (isText && at(mark.shape).kind == Kind::Text) {
                m_drawing.raised[mark.shape] = mark.by;
                m_heights[idOf(at(mark.shape).node)] = mark.now.height() * 1.2;
            }
        }
    }

    bool isLine(const Mark& mark) const { return at(mark.shape).kind == Kind::Line; }

    void set(int i, const QRectF& box, double by, const Colours& colours)
    {
        const Box& one = m_boxes[i];
        const pugi::xml_node node = at(one.shape).node;
        pugi::xml_node frame = textBodyOf(node).child("a:bodyPr");
        // Fitting by the program that shows the slide would change the size of the box or letters
        // that were worked out here.
        for (const char* fitting : {"a:spAutoFit", "a:normAutofit", "a:noAutofit"})
            frame.remove_child(fitting);
        ::set(frame, "wrap", "square");
        ::set(frame, "anchor", "ctr");
        ::set(frame, "vert", "horz"); // there is room for whole words
        for (const char* side : {"lIns", "rIns"})
            ::set(frame, side, emu((one.isRound ? 1 : padding / 2) * m_scale));
        // The inset at the top is set a second time below, with the raised height of the sign
        // added, so that the centred words begin beneath it.
        for (const char* side : {"tIns", "bIns"})
            ::set(frame, side, emu((one.isRound ? 1 : padding / 4) * m_scale));
        ::set(frame, "tIns", emu((one.isRound ? 1 : padding / 4) * m_scale + heightOfSign(i) * by));
        closeUp(textBodyOf(node));
        if (one.wasRound)
            turnIntoBox(node);
        m_drawing.boxes[one.shape] = box;
        // The area of the letters is estimated by scaling the old one, though their lines may now
        // break elsewhere.
        m_drawing.letters[one.shape] = centredIn(box, m_drawing.letters[one.shape].size() * by);
        m_drawing.raised[one.shape] = by;
        m_drawing.parted.insert(one.shape);
        m_heights[idOf(node)] = box.height();
        // Words that no line reaches keep their alignment. The properties of a paragraph must come
        // first in it, so missing ones are put in front.
        if (one.isJoined)
            for (pugi::xml_node paragraph : textBodyOf(node).children("a:p"))
                ::set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn",
                      "ctr");
        // Loose words without a line get no panel, even when the boxes are painted.
        if (colours.fills[i].isEmpty() || (one.isLoose && !one.isJoined))
            return;
        paint(node, colours.fills[i], one.isLoose);
        setBox(node, box);
        m_drawing.order.inks.cover(node);
        m_drawing.setInk(one.shape, colours.inks[i]);
        // The sign stands on the same panel, so it needs the same readable ink.
        if (one.sign >= 0) {
            m_drawing.setInk(m_marks[one.sign].shape, colours.inks[i]);
            m_drawing.inked.insert(m_marks[one.sign].shape);
        }
        m_drawing.inked.insert(one.shape);
    }

    static void turnIntoBox(const pugi::xml_node& node)
    {
        pugi::xml_node form = node.child("p:spPr").child("a:prstGeom");
        ::set(form, "prst", QString("roundRect"));
        // The adjustments of the old form do not apply to the new one.
        form.remove_children();
        appendMarkup(form, R"(<a:avLst><a:gd name="adj" fmla="val 6000"/></a:avLst>)");
    }

    // Lines before and behind the words, by which somebody has moved them.
    static void closeUp(pugi::xml_node text)
    {
        for (pugi::xml_node paragraph : text.children("a:p"))
            for (const char* spacing : {"a:lnSpc", "a:spcBef", "a:spcAft"})
                paragraph.child("a:pPr").remove_child(spacing);
        const auto isBlank = [](const pugi::xml_node& paragraph) {
            // A paragraph counts as blank if it holds nothing but properties and breaks. One
            // without children is not taken for blank.
            return !paragraph.child("a:r") && !paragraph.child("a:fld") && paragraph.first_child() &&
                   !paragraph.find_child([](const pugi::xml_node& one) {
                       return !is(one, "a:pPr") && !is(one, "a:endParaRPr") && !is(one, "a:br");
                   });
        };
        // Both loops stop at the last paragraph that is left, since a body of text needs at least
        // one.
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
            // The box of a level or upright line has no height or width. The hair around it gives
            // the group some extent both ways, even if it held nothing else.
            all |= grown(box, 0.01);
            if (at(member).hasText() && m_drawing.raised[member] != 1)
                scaleLetters(m_drawing.slide, at(member).node, m_drawing.raised[member]);
            // The growth has been written into the letters, and the factor goes back to 1 so that
            // it does not count twice.
            m_drawing.raised[member] = 1;
        }
        // The box of the group and its inner frame become the same rectangle, so the group no
        // longer shifts or scales its members.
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
        // The old outline goes as well, as the new panels stand without one.
        for (const char* fill : {"a:noFill", "a:solidFill", "a:ln"})
            look.remove_child(fill);
        // Loose words get a rounded panel, unless they have a drawn form of their own. The place
        // and then the form are moved to the front, as the format asks for this order.
        if (isLoose && !look.child("a:custGeom")) {
            look.remove_child("a:prstGeom");
            const pugi::xml_node form = appendMarkup(
                look,
                R"(<a:prstGeom prst="roundRect"><a:avLst><a:gd name="adj" fmla="val 10000"/></a:avLst></a:prstGeom>)");
            look.prepend_move(form);
            if (const pugi::xml_node place = look.child("a:xfrm"))
                look.prepend_move(place);
        }
        const pugi::xml_node outline = outlineIn(look);
        appendMarkup(outline, "<a:noFill/>");
        // The fill has to stand before the outline in the markup, so it is moved there after both
        // exist.
        look.insert_move_before(appendMarkup(look, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>"), outline);
    }

    void drawLine(const Joint& joint, const Way& way, const Colours& colours)
    {
        const pugi::xml_node node = at(joint.shape).node;
        m_drawing.boxes[joint.shape] = layLine(node, way);
        pugi::xml_node outline = outlineIn(node.child("p:spPr"));
        // A line without a width of its own counts as 9525 / 12700 = 0.75 points. Thin lines are
        // raised to 2.25 at a scale of 1 and thicker ones stay.
        const double width = std::max(outline.attribute("w").as_double(9525) / emuPerPoint, strongLine * m_scale);
        ::set(outline, "w", emu(width));
        const Inks& inks = m_drawing.order.inks;
        const QColor ink = inks.theme().fillIn(outline);
        // A line that has a colour of its own keeps it; only plain ones take the colour of the
        // boxes.
        if (!colours.isNew || (ink.isValid() && !isPlain(ink)))
            return;
        outline.remove_child("a:solidFill");
        // With new colours the fills are all the same, so the first stands for them. It goes to
        // the front of the outline, before dashes and arrowheads, as the format asks.
        outline.prepend_move(
            appendMarkup(outline, "<a:solidFill>" + colorMarkup(colours.fills.first()) + "</a:solidFill>"));
    }

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    // Mutable, so that the const methods can measure words with it.
    mutable Measure m_measure;
    QVector<Box> m_boxes;
    QVector<Joint> m_joints;
    QVector<Mark> m_marks;
    QVector<Frame> m_frames;
    QVector<int> m_others; // that stay where they are
    QVector<int> m_kinds;  // the first box of those that are alike
    // The common size of a kind, by the index of its first box. It is read through m_kinds and
    // made anew with it in makeAlike().
    QHash<int, QSizeF> m_sizes;
    QSet<int> m_opened; // groups
    // The ceiling for the letters in the current try. arrange() sets it before the search, and
    // both the widths and the sizes of letters depend on it.
    double m_mostRaised = mostRaised, m_raisedMarks = 1;
    double m_leastBeside = 0.1; // share of the lower one's height by which boxes are in one row
    QRectF m_all, m_room;
};

} // namespace

// True if the drawing was laid anew; heights then holds entries for its boxes and worded marks, by
// the id of the shape.
bool Drawing::layJoined(Heights& heights)
{
    return Joiner(*this, heights).run();
}
