/*
 * Finds larger places for the boxes of a joined drawing, so that its words can grow while all
 * still fits the room. sizes() sorts the boxes into kinds and tries widths and letter sizes:
 * setColumns() spreads the boxes from left to right, then setRows() reads those columns to spread
 * them from top to bottom. The helpers read the kinds, the branches, the least overlap and the
 * most raised letters from members that sizes() sets, so these must be set before any search.
 * boxesAt() turns the chosen Sizes into rectangles, centres branches and stretches boxes that used
 * to span several others.
 */
#include "service/composing/rearranging/joined/joined_places.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/growth/axis.h"
#include "service/package/geometry.h"

using Box = JoinedParts::Box;
using Sizes = JoinedPlaces::Sizes;

// In points, on a slide of the usual size.
static constexpr double alongLine = 28, acrossLine = 26; // between boxes that a line joins, beside and above each other
// The searches multiply these by the gaps they try and by the scale: at gaps of 0.7 and a scale of
// 1, unjoined boxes above each other keep 0.7 * 14 = 9.8 between them.
static constexpr double beside = 16, above = 14;         // and between others
static constexpr double ofLine = 0.8;                    // that it had
static constexpr double padding = JoinedParts::padding;
static constexpr double largestLetters = 32;

static constexpr double leastGaps = 0.65; // of these
static constexpr double mostWider = 4;
static constexpr double enoughRaised = 1.15; // with boxes of few sizes

JoinedPlaces::JoinedPlaces(const Drawing& drawing, const JoinedParts& parts)
    : m_drawing(drawing)
    , m_parts(parts)
    , m_scale(drawing.scale)
{
}

// A kind is named by the index of its first box, and others are compared with that box as it was,
// not with the size grown so far, so a kind can't creep. With 1.35 and widths of 100, 130 and 170,
// the second joins the first, but the third starts its own kind, though it is near the second.
void JoinedPlaces::makeAlike(double alike)
{
    const auto ratio = [](double one, double other) { return std::max(one, other) / std::min(one, other); };
    m_kinds.fill(-1, m_parts.boxes.size());
    m_sizes.clear();
    for (int i = 0; i < m_parts.boxes.size(); ++i) {
        if (m_kinds[i] >= 0)
            continue;
        QSizeF size = m_parts.boxes[i].was.size();
        m_kinds[i] = i;
        for (int j = i + 1; j < m_parts.boxes.size(); ++j) {
            const QSizeF other = m_parts.boxes[j].was.size();
            if (m_kinds[j] < 0 && m_parts.boxes[i].isLoose == m_parts.boxes[j].isLoose &&
                m_parts.boxes[i].isRound == m_parts.boxes[j].isRound &&
                ratio(other.width(), m_parts.boxes[i].was.width()) < alike &&
                ratio(other.height(), m_parts.boxes[i].was.height()) < alike) {
                m_kinds[j] = i;
                // Width and height grow separately, so the size of a kind may come from two
                // different boxes.
                size = size.expandedTo(other);
            }
        }
        m_sizes.insert(i, size);
    }
}

double JoinedPlaces::heightOfSign(int box) const
{
    const int sign = m_parts.boxes[box].sign;
    return sign < 0 ? 0 : 1.1 * m_drawing.letters[m_parts.marks[sign].shape].height();
}

bool JoinedPlaces::areJoined(int one, int other) const
{
    return std::any_of(m_parts.joints.begin(), m_parts.joints.end(), [&](const Joint& joint) {
        return (joint.from == one && joint.to == other) || (joint.from == other && joint.to == one);
    });
}

// By a line from above to below, as in a tree, also where they stand aside.
bool JoinedPlaces::hangsOn(int upper, int lower) const
{
    // This looks at the former places, so the answer stays the same whatever widths are being
    // tried.
    return m_parts.boxes[upper].was.bottom() < m_parts.boxes[lower].was.top() &&
           std::any_of(m_parts.joints.begin(), m_parts.joints.end(), [&](const Joint& joint) {
               return !joint.leavesSideways && joint.around < 0 &&
                      std::minmax(joint.from, joint.to) == std::minmax(upper, lower);
           });
}

// Two that stand above each other lead to a box from one side, or it to them, and it stands between them.
void JoinedPlaces::findBranches()
{
    m_branches.clear();
    // The strict order of upper and lower means that a pair is found once for a box, not again
    // with its two swapped. setRows() later holds the box between them.
    const auto areBranches = [&](int upper, int lower, int box) {
        const QRectF &top = m_parts.boxes[upper].was, &bottom = m_parts.boxes[lower].was, &was = m_parts.boxes[box].was;
        const bool areAtOneSide = (top.right() < was.left() && bottom.right() < was.left()) ||
                                  (top.left() > was.right() && bottom.left() > was.right());
        return areAtOneSide && top.bottom() < bottom.top() && top.center().y() < was.center().y() &&
               was.center().y() < bottom.center().y() && areJoined(upper, box) && areJoined(lower, box);
    };
    for (int box = 0; box < m_parts.boxes.size(); ++box)
        for (int upper = 0; upper < m_parts.boxes.size(); ++upper)
            for (int lower = 0; lower < m_parts.boxes.size(); ++lower)
                if (areBranches(upper, lower, box))
                    m_branches += {upper, lower, box};
}

// Beside their line there is room for its words.
double JoinedPlaces::roomForMarks(int one, int other, double by) const
{
    double room = 0;
    for (const JoinedParts::Mark& mark : m_parts.marks)
        if (mark.joint >= 0) {
            const Joint& joint = m_parts.joints[mark.joint];
            // Sorting both pairs makes the direction of the line irrelevant. Of several marks the
            // widest counts, and without marks the room is 0, so the usual gap decides.
            if (std::minmax(joint.from, joint.to) == std::minmax(one, other))
                room = std::max(room, m_drawing.shownBox(mark.shape).width() * by + 10 * m_scale);
        }
    return room;
}

double JoinedPlaces::heightOfMarks(int one, int other) const
{
    double height = 0;
    for (const JoinedParts::Mark& mark : m_parts.marks)
        if (mark.joint >= 0 &&
            std::minmax(m_parts.joints[mark.joint].from, m_parts.joints[mark.joint].to) == std::minmax(one, other))
            height = std::max(height, 1.2 * m_drawing.shownBox(mark.shape).height() + 18 * m_scale);
    return height;
}

// Below the one and above the other.
double JoinedPlaces::heightOfNames(int upper, int lower) const
{
    double below = 0, above = 0;
    for (const JoinedParts::Mark& mark : m_parts.marks) {
        if (!mark.isName)
            continue;
        // A name on the other side of its box gives a negative distance, which the maximum with 0
        // drops. If a name ends 20 below the upper box and another starts 10 above the lower one,
        // 1.3 * 30 = 39 is kept free, as names may grow that much.
        const QRectF words = m_drawing.shownBox(mark.shape), &box = m_parts.boxes[mark.box].was;
        if (mark.box == upper)
            below = std::max(below, words.bottom() - box.bottom());
        if (mark.box == lower)
            above = std::max(above, box.top() - words.top());
    }
    return JoinedParts::Mark::mostRaised * (below + above);
}

std::optional<Sizes> JoinedPlaces::sizes(double mostRaised)
{
    // Both must be ready before bestSizes(): widthIn() limits widths by the most raised letters,
    // and setRows() reads the branches.
    m_mostRaised = mostRaised;
    findBranches();
    std::optional<Sizes> sizes;
    for (const double alike : {1.7, 1.35, 1.1}) { // fewer kinds look calmer
        makeAlike(alike);
        // With 0.1 more pairs count as beside each other and are held apart sideways. That takes
        // width, but spares setRows() from finding them in one row and overlapping.
        for (const double overlap : {0.33, 0.1}) {
            m_leastBeside = overlap;
            const std::optional<Sizes> found = bestSizes();
            // A later try must raise the letters by clearly more, so a calmer arrangement wins
            // over a slightly larger one. The members stay as the last try left them, which may
            // not be the one returned; boxesAt() therefore relies on Sizes alone for the outcome.
            if (found && (!sizes || found->raised > sizes->raised + 0.1))
                sizes = found;
        }
        if (sizes && sizes->raised > enoughRaised)
            break;
    }
    return sizes;
}

std::optional<Sizes> JoinedPlaces::bestSizes()
{
    std::optional<Sizes> best;
    // From wide to narrow, in finer steps below 2, where a step changes more in proportion.
    for (double wider = mostWider; wider > 0.7; wider -= wider > 2 ? 0.2 : 0.1) {
        Sizes sizes;
        sizes.wider = wider;
        if (!setColumns(sizes))
            continue;
        // The first size that fits is the largest for this width. Narrower boxes replace wider
        // ones only if they raise the letters by more than 0.03, so the loop stops as soon as that
        // is out of reach.
        for (sizes.raised = m_mostRaised; sizes.raised >= 0.98; sizes.raised -= 0.04) {
            if (best && sizes.raised <= best->raised + 0.03)
                break;
            if (setRows(sizes)) {
                best = sizes;
                break;
            }
        }
    }
    while (best) { // they fill the room
        // Each step works on a copy, because setColumns() and setRows() write into it and a failed
        // step must leave the best one whole. The raise of the letters stays as found.
        Sizes sizes = *best;
        sizes.wider += 0.02;
        if (sizes.wider > mostWider || !setColumns(sizes) || !setRows(sizes))
            break;
        best = sizes;
    }
    while (best) {
        Sizes sizes = *best;
        sizes.gaps += 0.1;
        // Here only the gaps between columns grow; setRows() chooses its own gaps again for each
        // try. Reading the first box needs a drawing that has boxes.
        if (sizes.gaps > (m_parts.boxes.first().isRound ? 4 : 2) || !setColumns(sizes) || !setRows(sizes))
            break;
        best = sizes;
    }
    return best;
}

double JoinedPlaces::widthIn(int box, double wider) const
{
    constexpr double beyondWords = 1.25;
    const QSizeF size = m_sizes[m_kinds[box]];
    double words = 0; // in one line
    for (int i = 0; i < m_parts.boxes.size(); ++i)
        if (m_kinds[i] == m_kinds[box])
            words = std::max(words, widestLineOf(i));
    // Wider than its longest line at the largest letters, with a quarter to spare, a box would
    // only gain emptiness. For a kind 100 wide with a line of 80, a raise of 1.5 and a scale of 1,
    // this is 1.25 * 1.5 * 80 + 24 = 174, so twice as wide still gives 174. Taking the longest
    // line of the whole kind keeps its boxes equally wide.
    const double most = std::max(size.width() * (m_parts.boxes[box].isRound ? m_mostRaised : 1),
                                 beyondWords * m_mostRaised * words + 3 * padding * m_scale);
    return std::min(size.width() * wider, most);
}

bool JoinedPlaces::setColumns(Sizes& sizes) const
{
    QVector<double> middles, halves;
    QVector<Axis::Apart> apart;
    double narrowest = 1e9;
    for (int i = 0; i < m_parts.boxes.size(); ++i) {
        middles += m_parts.boxes[i].was.center().x();
        narrowest = std::min(narrowest, m_parts.boxes[i].was.width());
        halves += widthIn(i, sizes.wider) / 2;
    }
    // Distances are between middles, hence both halves plus the gap. The left box comes first, so
    // a pair is added once, and boxes with the same middle get no distance here. Words beside a
    // line are given room for 1.2 times their width, and a frame around just one of the two needs
    // 20 points more.
    for (int i = 0; i < m_parts.boxes.size(); ++i)
        for (int j = 0; j < m_parts.boxes.size(); ++j)
            if (i != j && middles[i] < middles[j] && areBeside(m_parts.boxes[i].was, m_parts.boxes[j].was))
                apart += {i, j,
                          halves[i] + halves[j] +
                              std::max(roomForMarks(i, j, 1.2),
                                       sizes.gaps * (areJoined(i, j) || m_parts.boxes[i].isRound ? alongLine : beside) *
                                           m_scale) +
                              (isFramedApart(i, j) ? 20 * m_scale : 0)};
    // These pairs may not be beside each other, so the loop above can have missed them. With a
    // former gap of 100, a slanting line or one with words keeps at least 80 at a scale of 1, a
    // plain level one 28.
    for (int i = 0; i < m_parts.joints.size(); ++i) { // lines from side to side still are
        const Joint& joint = m_parts.joints[i];
        const QRectF &from = m_parts.boxes[joint.from].was, &to = m_parts.boxes[joint.to].was;
        const bool isRight = from.center().x() < to.center().x();
        // One of the two differences is positive when the boxes are clear of each other sideways;
        // if they overlap, neither is, and nothing is asked.
        const double gap = std::max(to.left() - from.right(), from.left() - to.right());
        const double least = std::max(alongLine * m_scale, needsLength(i) ? ofLine * gap : 0);
        if (joint.leavesSideways && joint.around < 0 && gap > 0)
            apart += {isRight ? joint.from : joint.to, isRight ? joint.to : joint.from,
                      halves[joint.from] + halves[joint.to] + least};
    }
    const auto found = Axis(middles, 0.3 * narrowest).spread(halves, apart, m_parts.room.width());
    if (!found)
        return false;
    // These are the middles of the boxes, despite the name: setRows() subtracts half widths from
    // their distances, and boxesAt() centres boxes on them.
    sizes.lefts = *found;
    return true;
}

// Slanting lines would become a tangle, and words on them larger than they are.
bool JoinedPlaces::needsLength(int joint) const
{
    const QRectF& from = m_parts.boxes[m_parts.joints[joint].from].was;
    const QRectF& to = m_parts.boxes[m_parts.joints[joint].to].was;
    return !areBeside(from, to) || std::any_of(m_parts.marks.begin(), m_parts.marks.end(),
                                               [&](const JoinedParts::Mark& mark) { return mark.joint == joint; });
}

bool JoinedPlaces::areBeside(const QRectF& one, const QRectF& other) const
{
    // The lower box sets the measure: for heights of 40 and 100 and a least overlap of 0.33, they
    // must share more than 13.2.
    return sharedHeight(one, other) > m_leastBeside * std::min(one.height(), other.height());
}

bool JoinedPlaces::setRows(Sizes& sizes)
{
    constexpr double mostHigher = 3; // than its words need
    constexpr double flat = 0.6;     // height by width
    QVector<double> middles, widths;
    double lowest = 1e9;
    for (int i = 0; i < m_parts.boxes.size(); ++i) {
        middles += m_parts.boxes[i].was.center().y();
        widths += widthIn(i, sizes.wider);
        lowest = std::min(lowest, m_parts.boxes[i].was.height());
    }
    // The most demanding box decides for its kind, so that boxes of one kind stay equally high. A
    // single box whose words don't fit ends the try for all.
    QHash<int, double> needed;
    for (int i = 0; i < m_parts.boxes.size(); ++i) {
        const std::optional<double> height = heightOf(i, widths[i], sizes.raised);
        if (!height)
            return false;
        needed[m_kinds[i]] = std::max(needed[m_kinds[i]], *height);
    }
    const Axis rows(middles, 0.4 * lowest);
    // Writes tops and boxes only when everything fits, so a failed try leaves the result of the
    // last good one in sizes.
    const auto fit = [&](double higher, double gaps) {
        QVector<double> halves;
        for (int i = 0; i < m_parts.boxes.size(); ++i) {
            const double least = needed[m_kinds[i]], was = m_sizes[m_kinds[i]].height();
            const double low = was < m_sizes[m_kinds[i]].width() ? was : 0; // else its words stood upright
            // Round ones keep the proportions of their kind, whatever higher is. Others grow by
            // higher, but not beyond three times what the words need or 0.6 of the width, unless
            // they were that high before. A kind of 120 by 60, now 150 wide, needing 20, with
            // higher at 1.5: the least of 90, 60 and 90 gives 60.
            halves +=
                (m_parts.boxes[i].isRound ? std::max(least, widths[i] * was / m_sizes[m_kinds[i]].width())
                                          : std::max(least, std::min({was * higher, std::max(least * mostHigher, low),
                                                                      std::max(flat * widths[i], low)}))) /
                2;
        }
        QVector<Axis::Apart> apart;
        for (int i = 0; i < m_parts.boxes.size(); ++i)
            for (int j = 0; j < m_parts.boxes.size(); ++j) {
                // The free space between both sideways, negative where they overlap. With less
                // than half the usual gap they must clear each other in height; boxes that hang on
                // one another must too, even when far aside.
                const double sideways = std::abs(sizes.lefts[i] - sizes.lefts[j]) - (widths[i] + widths[j]) / 2;
                if (i != j && rows.placeOf(i) < rows.placeOf(j) && (sideways < beside * m_scale / 2 || hangsOn(i, j)))
                    apart +=
                        {i, j,
                         halves[i] + halves[j] +
                             std::max(gaps * (areJoined(i, j) ? acrossLine : above) * m_scale, heightOfMarks(i, j)) +
                             heightOfNames(i, j) + (isFramedApart(i, j) ? 20 * m_scale : 0)};
                else if (i < j && rows.placeOf(i) == rows.placeOf(j) && sideways < 0)
                    return false;
            }
        for (const auto& [upper, lower, box] : qAsConst(m_branches))
            if (rows.placeOf(upper) < rows.placeOf(box) && rows.placeOf(box) < rows.placeOf(lower)) {
                // Half of what both branches need between their middles goes to each side of the
                // box, so that it can stand halfway. With halves of 20 and 30 and a gap of 14,
                // that is 32 to each side, together the 64 the two need anyway.
                const double half = (halves[upper] + halves[lower] + gaps * above * m_scale) / 2;
                apart += {{upper, box, half}, {box, lower, half}};
            }
        const auto found = rows.spread(halves, apart, m_parts.room.height());
        if (!found)
            return false;
        sizes.tops = *found;
        sizes.boxes.clear();
        for (int i = 0; i < m_parts.boxes.size(); ++i)
            sizes.boxes += QSizeF(widths[i], 2 * halves[i]);
        return true;
    };
    // Starts with low boxes and normal gaps, and gives up gaps only if even that is too high. In
    // steps of 0.1, the tightest gap tried is 0.7.
    double higher = 0.5, gaps = 1;
    while (!fit(higher, gaps))
        if (gaps -= 0.1; gaps < leastGaps)
            return false;
    // Spare height is shared out in turns: first boxes regain their former height, then gaps
    // widen, then boxes grow beyond it, then gaps again. In one go, the boxes would take all of it
    // and leave the lines short.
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

QVector<QRectF> JoinedPlaces::boxesAt(const Sizes& sizes) const
{
    QVector<QRectF> boxes;
    // The axes count from 0, so the boxes are moved to the corner of the room afterwards.
    for (int i = 0; i < m_parts.boxes.size(); ++i)
        boxes += centredIn({sizes.lefts[i], sizes.tops[i], 0, 0}, sizes.boxes[i]).translated(m_parts.room.topLeft());
    // Branches move first, because spanAgain() measures what a box spans at the places it is
    // given.
    centreBranches(boxes);
    spanAgain(boxes);
    return boxes;
}

// Those of one row that hang on the same box stand in its middle, or it in theirs.
void JoinedPlaces::centreBranches(QVector<QRectF>& boxes) const
{
    constexpr double margin = 0.025; // of the page's width
    const auto isAbove = [](const QRectF& a, const QRectF& b) {
        return std::abs(a.center().x() - b.center().x()) < 0.5;
    };
    // A move must keep clear of the page's edges and of boxes that don't move along, and must not
    // pull a box away from a joined one exactly above or below it, as their straight line would
    // become slanted.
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
    for (int box = 0; box < boxes.size(); ++box)
        for (const bool isBelow : {true, false}) {
            QVector<int> branches;
            // The first branch found sets the row: later ones count only if their middles are
            // within 1 of its height. A box joined by several lines is taken once.
            for (const Joint& joint : m_parts.joints) {
                const int other = joint.from == box ? joint.to : joint.to == box ? joint.from : -1;
                if (other >= 0 && !joint.leavesSideways && !branches.contains(other) &&
                    (isBelow ? boxes[other].top() > boxes[box].bottom() : boxes[other].bottom() < boxes[box].top()) &&
                    (branches.isEmpty() ||
                     std::abs(boxes[other].center().y() - boxes[branches.first()].center().y()) < 1))
                    branches += other;
            }
            QRectF all;
            for (const int branch : branches)
                all |= boxes[branch];
            // How far the branches must go to stand under or over the middle of the box. With the
            // box at 300 and branches from 100 to 400, their middle is 250 and this is 50. Beyond
            // half their common width, 150 here, they are left where they are.
            const double by = boxes[box].center().x() - all.center().x();
            if (m_parts.boxes[box].isRound || branches.size() < 2 || std::abs(by) < 0.5 ||
                std::abs(by) > 0.5 * all.width())
                continue;
            // Moving the branches together comes first, as this keeps the distances between them;
            // the box itself moves the other way only if they can't.
            if (canMove(branches, by)) {
                for (const int branch : branches)
                    boxes[branch].translate(by, 0);
            } else if (canMove({box}, -by)) {
                boxes[box].translate(-by, 0);
            } else if (branches.size() == 2) { // they come nearer to each other
                // The one that lags behind moves towards the other: the left one if the pair
                // should go right. Moving one alone shifts their common middle by half as much,
                // hence twice the distance.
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
void JoinedPlaces::spanAgain(QVector<QRectF>& boxes) const
{
    // Spans are taken from a copy, so a box stretched earlier in this loop doesn't stretch the
    // next one.
    const QVector<QRectF> found = boxes;
    for (int i = 0; i < boxes.size(); ++i) {
        const QRectF& was = m_parts.boxes[i].was;
        QRectF beside, below; // what it spans
        int rows = 0, columns = 0;
        for (int j = 0; j < boxes.size(); ++j) {
            const QRectF& other = m_parts.boxes[j].was;
            if (j == i || m_parts.boxes[i].isRound || m_parts.boxes[i].isLoose)
                continue;
            // The other must lie within the former height of this box, give or take 0.3 of its
            // own, and be clearly lower. A box 100 high spans ones of 45, as 1.8 * 45 = 81, but
            // not ones of 60, which give 108.
            if (other.top() > was.top() - 0.3 * other.height() &&
                other.bottom() < was.bottom() + 0.3 * other.height() && 1.8 * other.height() < was.height()) {
                beside |= found[j];
                ++rows;
            }
            if (other.left() > was.left() - 0.3 * other.width() && other.right() < was.right() + 0.3 * other.width() &&
                1.8 * other.width() < was.width()) {
                below |= found[j];
                ++columns;
            }
        }
        QRectF box = boxes[i];
        // One neighbour is no span, and a box is only stretched, not shrunk to what it spans.
        if (rows > 1 && beside.height() > box.height())
            box = {box.left(), beside.top(), box.width(), beside.height()};
        if (columns > 1 && below.width() > box.width())
            box = {below.left(), box.top(), below.width(), box.height()};
        // A stretched box that would come too near to another keeps its place and size. The box
        // itself is skipped by its address, so this must run over the same vector, not a copy.
        const bool isFree = std::none_of(boxes.begin(), boxes.end(), [&](const QRectF& other) {
            return &other != &boxes[i] && grown(other, above * m_scale / 2).intersects(box);
        });
        if (isFree)
            boxes[i] = box;
    }
}

bool JoinedPlaces::isFramedApart(int one, int other) const
{
    // Two boxes inside the same frames, or outside all of them, need no extra room; one frame that
    // holds just one of them is enough.
    return std::any_of(m_parts.frames.begin(), m_parts.frames.end(), [&](const JoinedParts::Frame& frame) {
        return frame.boxes.contains(one) != frame.boxes.contains(other);
    });
}

// -- their words -------------------------------------------------------------------------------------------------

const Measure::Text& JoinedPlaces::measured(const SlideLine& line) const
{
    // The widths are for letters of size 1, so callers multiply by the size or divide the room by
    // it.
    return m_measure.of(line.text, {line.face, {}, line.bold});
}

double JoinedPlaces::widestLineOf(int box) const
{
    double widest = 0;
    for (const SlideLine& line : m_drawing.at(m_parts.boxes[box].shape).lines)
        widest = std::max(widest, measured(line).width() * line.size);
    return widest;
}

// Large ones already are.
double JoinedPlaces::raisedIn(int box, double by) const
{
    // Letters of 24 asked to grow by 1.5 get 32 / 24 = 1.33 at a scale of 1. Letters of 40 are
    // already above the limit and keep their size, though a factor below 1 still shrinks them.
    // Without a size there is nothing to compare, and the factor stays.
    const double size = m_drawing.at(m_parts.boxes[box].shape).size();
    return size > 0
               ? std::min(by, std::max(1.0, (m_parts.boxes[box].wasRound ? 1.3 : 1) * largestLetters * m_scale / size))
               : by;
}

// That its words need; nothing where one would break.
std::optional<double> JoinedPlaces::heightOf(int box, double width, double by)
{
    constexpr double mostBroken = 1.25;
    constexpr int fewWords = 3; // labels may break anywhere
    constexpr double inCircle = 0.72, inRhomb = 0.55;
    constexpr double air = 0.8; // above and below all lines together, of their letters' size
    const SlideShape& one = m_drawing.at(m_parts.boxes[box].shape);
    const QString& form = m_parts.boxes[box].form;
    by = raisedIn(box, by);
    // The part of the width and height that words can use inside the form; the height is divided
    // by it at the end.
    const double share = m_parts.boxes[box].isRound                                              ? inCircle
                         : form == "diamond" || form == "flowChartDecision" || form == "hexagon" ? inRhomb
                                                                                                 : 1;
    // Lines are measured as if their letters were up to 1.3 times larger, which leaves room where
    // the measured widths may fall short.
    const double caution = std::clamp(m_drawing.order.caution, 1.0, 1.3);
    const double inner = width * share - (share < 1 ? 2 : 2 * padding) * m_scale;
    double height = heightOfSign(box) * by, largest = 0;
    for (const SlideLine& line : one.lines) {
        const Measure::Text& words = measured(line);
        const double size = std::max(1.0, line.size) * by * caution;
        // The room in a row counted in letter sizes, as the measured words are. 3 percent of it
        // stay unused below.
        const double free = (inner - line.margin * by) / size;
        if (words.widestWord() > 0.97 * free)
            return {};
        const int rows = words.linesIn(0.97 * free);
        // The same room before the change, to see whether the line stood in one row then.
        const double former =
            (m_parts.boxes[box].was.width() * share - 2 * padding * m_scale) / std::max(1.0, line.size);
        // Up to three words may go onto a second row, and only while the letters grow by at most a
        // quarter.
        const bool mayBreak = by <= mostBroken && line.text.trimmed().count(' ') < fewWords;
        if (rows > 1 && !mayBreak && !m_parts.boxes[box].wasRound && words.linesIn(former) == 1)
            return {}; // rather smaller letters than some boxes with two lines
        if (rows > 1 && words.lastLineIn(0.97 * free) < 1.3)
            return {}; // a lone sign
        height += rows * words.lineHeight * size;
        largest = std::max(largest, size);
    }
    // Two rows of size 20 with a line height of 1.2 take 48. In a plain box the air adds 0.8 * 20
    // = 16, which makes 64; in a circle it is 48 / 0.72 + 2, about 69. Without lines, a plain box
    // still gets its padding.
    return height / share + (share < 1 ? 2 * m_scale : std::max(padding * m_scale, air * largest));
}
