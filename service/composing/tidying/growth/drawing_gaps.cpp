/*
 * Makes the contents of a slide larger at the cost of the empty gaps between its rows and columns.
 * Drawing::growInPlace first lets growAsWhole try, and then accepts a GapFiller result on the
 * whole page or on one panel if the letters become clearly larger than that. GapFiller measures
 * the gaps on two axes, lays them out anew for smaller and smaller factors, moves the shapes and
 * checks the outcome. The attempts write straight into the Drawing's boxes, letters, raised and
 * growth, so whatever is rejected has to be undone before the next one.
 */
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/growth/gap_axis.h"

#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;
using Span = GapAxis::Span;

// The two bounds of the factors that run() tries.
constexpr double leastGrown = 1.14; // nobody sees less
constexpr double mostGrown = 1.6;
constexpr double leastGap = 10; // points, on a slide of the usual size
constexpr double ofLine = 0.8;  // of a gap with an arrow in it

class GapFiller
{
public:
    explicit GapFiller(Drawing& drawing)
        : m_drawing(drawing)
    {
        for (const int shape : drawing.outermost())
            if (!drawing.forgotten.contains(shape))
                m_shapes += shape;
    }

    // Panels with texts on them, the one with the most first: these may grow within it.
    QVector<int> panels() const
    {
        constexpr double least = 0.12, most = 0.9; // of the page
        constexpr int fewest = 3;
        QVector<std::pair<int, int>> found;
        for (const int shape : m_shapes) {
            const double share = areaOf(boxOf(shape)) / areaOf(m_drawing.page);
            const QVector<int> contents = contentsOf(shape);
            // Counts words in groups too, through the outermost shape they belong to.
            const int texts = std::count_if(m_drawing.body.begin(), m_drawing.body.end(), [&](int one) {
                return at(one).hasText() && contents.contains(m_drawing.topOf(one));
            });
            if (share > least && share < most && texts >= fewest && !hasTwin(shape))
                found += {-texts, shape};
        }
        // The counts are negative, so sorting puts the most texts first; with equal counts, the
        // lower shape index wins.
        std::sort(found.begin(), found.end());
        QVector<int> panels;
        for (const auto& one : qAsConst(found))
            panels += one.second;
        return panels;
    }

    bool runOn(int panel, double wanted)
    {
        const QVector<int> all = m_shapes;
        // contentsOf searches m_shapes, so it is asked before the list is narrowed. Everything
        // else, the panel included, becomes m_others.
        m_shapes = contentsOf(panel);
        m_panel = panel;
        m_others.clear();
        for (const int shape : all)
            if (!m_shapes.contains(shape))
                m_others += shape;
        return run(wanted);
    }

    // Larger letters than these are wanted.
    bool run(double wanted)
    {
        constexpr int fewest = 3, many = 80;
        constexpr double step = 0.03;
        constexpr double widest = 1.25; // gaps, against what is between them
        if (m_shapes.size() < fewest || m_shapes.size() > many || m_drawing.bare.isNull() ||
            std::all_of(m_shapes.begin(), m_shapes.end(), [&](int shape) { return m_drawing.isLine(shape); }))
            return false;
        const QRectF room = m_panel < 0 ? this->room() : roomOnPanel();
        if (room.isEmpty())
            return false;
        for (const bool isLevel : {true, false})
            measure(isLevel);
        // What a try changes, kept for the undo at the end of the loop. `parted` isn't among it
        // and is therefore touched on success alone.
        const QVector<QRectF> boxes = m_drawing.boxes, letters = m_drawing.letters;
        const QVector<double> raised = m_drawing.raised;
        const QSet<std::pair<int, int>> lines = m_drawing.linesAtBoxes();
        int sound = 0;
        // After three sound layouts whose letters were still too small the search ends, as the
        // factors that follow are smaller yet.
        for (double by = std::min({mostGrown, belowHeadline(), m_drawing.largestGrowthOf(m_shapes)});
             by >= leastGrown && sound < 3; by -= step) {
            // lay() works on the axes, so the Drawing is unchanged at this point and needs no
            // undo.
            if (!m_x.lay(GapAxis::spanOf(room, true), by, widest, true) ||
                !m_y.lay(GapAxis::spanOf(room, false), by, widest, false))
                continue;
            // The lines found at boxes now have to be among those found before. A line may lose
            // its box, but none may arrive at a new one.
            if (move(by) && isSound(boxes, letters) && lines.contains(m_drawing.linesAtBoxes())) {
                ++sound;
                // Has to be set before the letters are measured, and keepOthers before that too,
                // as its division answers this growth.
                m_drawing.growth = by;
                keepOthers(by);
                const double scale = m_drawing.scaleOfLetters();
                if (scale >= wanted) {
                    for (const int shape : qAsConst(m_drawing.body))
                        if (at(shape).group >= 0 && m_others.contains(at(shape).group))
                            m_drawing.parted.insert(shape);
                    return true;
                }
            }
            // Also covers a move() that stopped halfway, so a result of false leaves these four as
            // they were.
            m_drawing.growth = 1;
            m_drawing.boxes = boxes;
            m_drawing.letters = letters;
            m_drawing.raised = raised;
        }
        return false;
    }

private:
    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // Another card of its size, with words on it: letters that grew on only one of them would no longer be alike.
    bool hasTwin(int panel) const
    {
        constexpr double nearly = 4; // points
        const auto areNear = [&](double one, double other) { return std::abs(one - other) < nearly * m_drawing.scale; };
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
            return other != panel && areNear(boxOf(other).width(), boxOf(panel).width()) &&
                   areNear(boxOf(other).height(), boxOf(panel).height()) && !contentsOf(other).isEmpty();
        });
    }

    // What lies on it, without what touches its edge.
    QVector<int> contentsOf(int panel) const
    {
        constexpr double edge = 3; // points
        // A panel that bears words itself is given no contents, and so is no candidate in panels()
        // and no twin.
        const bool isFree = isPanel(at(panel)) &&
                            !std::any_of(m_drawing.body.begin(), m_drawing.body.end(),
                                         [&](int one) { return m_drawing.topOf(one) == panel && at(one).hasText(); });
        const QRectF inner = grown(boxOf(panel), -edge * m_drawing.scale);
        QVector<int> contents;
        // A higher index means that it is drawn later, so above the panel. QRectF::contains is
        // false for a box without height, so level lines are grown a little.
        for (const int shape : m_shapes)
            if (isFree && shape > panel && inner.contains(grown(boxOf(shape), 0.1)))
                contents += shape;
        return contents;
    }

    // The letters beside the panel stay as they are.
    void keepOthers(double by)
    {
        // `growth` applies to the letters of the slide, so dividing by the same factor leaves
        // these at their size: 1.3 / 1.3 = 1.
        for (const int shape : qAsConst(m_drawing.body))
            if (at(shape).hasText() && at(shape).group < 0 && m_others.contains(shape))
                m_drawing.raised[shape] /= by;
    }

    QRectF roomOnPanel() const
    {
        constexpr double margin = 0.06, clear = 18; // of the page's height; points
        QRectF used;
        for (const int shape : m_shapes)
            if (!m_drawing.isLine(shape))
                used |= boxOf(shape);
        // Lines count for the height alone, as one that runs across the panel would make the
        // contents seem as wide as the panel.
        for (const int shape : m_shapes)
            if (m_drawing.isLine(shape)) {
                used.setTop(std::min(used.top(), boxOf(shape).top()));
                used.setBottom(std::max(used.bottom(), boxOf(shape).bottom()));
            }
        const double edge = margin * m_drawing.page.height(), away = clear * m_drawing.scale;
        QRectF room = grown(boxOf(m_panel) & m_drawing.page, -edge);
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            // Each visible thing that isn't part of the contents cuts the room on the side where
            // it stands, less some distance. What holds all the contents, such as the panel, is
            // passed over; what overlaps them ends the attempt.
            const QRectF box = m_drawing.shownBox(shape);
            if (!m_drawing.isSeen(shape) || m_shapes.contains(m_drawing.topOf(shape)) || !box.intersects(room) ||
                box.contains(used))
                continue;
            if (box.bottom() <= used.top())
                room.setTop(std::max(room.top(), box.bottom() + away));
            else if (box.top() >= used.bottom())
                room.setBottom(std::min(room.bottom(), box.top() - away));
            else if (box.right() <= used.left())
                room.setLeft(std::max(room.left(), box.right() + away));
            else if (box.left() >= used.right())
                room.setRight(std::min(room.right(), box.left() - away));
            else
                return {};
        }
        room.setLeft(room.left() + mostGrown * std::min(m_drawing.hangOfMarks(used), edge)); // others hang elsewhere
        // In a direction where the room is no larger than the contents, it is widened to take them
        // in, so they aren't pressed together.
        const bool isWide = room.width() > used.width(), isHigh = room.height() > used.height();
        const QRectF both = room | used;
        return {QPointF(isWide ? room.left() : both.left(), isHigh ? room.top() : both.top()),
                QPointF(isWide ? room.right() : both.right(), isHigh ? room.bottom() : both.bottom())};
    }

    // Its letters don't outgrow the headline's by much.
    double belowHeadline() const
    {
        constexpr double larger = 1.2;
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        double size = 0;
        // Letters larger than the headline are left out, or they would push the limit below 1.2.
        for (const int shape : qAsConst(m_drawing.body))
            if (at(shape).hasText() && at(shape).size() <= headline)
                size = std::max(size, at(shape).size());
        // With a headline of 28 and letters of 24, the limit is 1.4. The 10 means no limit, as it
        // is far above mostGrown.
        return size > 0 ? larger * headline / size : 10;
    }

    // Where it stands, and what is free around that, up to the page's margins.
    QRectF room() const
    {
        constexpr double margin = 0.06;                      // of the page's height
        constexpr double clear = 18, ofCards = 14, step = 2; // points
        constexpr double headZone = 0.18;
        const double cards = m_drawing.longTexts().isEmpty() ? 0 : ofCards * m_drawing.scale;
        QRectF used;
        for (const int shape : m_shapes)
            used |= grown(boxOf(shape), 0.1);
        const QRectF inner =
            m_drawing.betweenDecksMargins(grown(m_drawing.page, -margin * m_drawing.page.height()), used);
        if (!grown(m_drawing.page, -0.5).contains(used)) // a panel ends with the page
            return {};
        QRectF free = used & inner;
        const QColor ground = m_drawing.order.inks.groundOf(free);
        // On ornaments it belongs to them, and nobody knows the headline that is among the rest.
        if (!m_drawing.isEvenIn(free, ground) ||
            (m_drawing.order.drawing.title.isEmpty() && used.top() < headZone * m_drawing.page.height()))
            return {};
        // Pushes one side outwards in steps while the strip that is added shows nothing but the
        // ground. Testing just that strip is enough, as the rest was tested before.
        const auto reach = [&](const QMarginsF& outwards) {
            const QRectF former = free;
            const auto added = [&] {
                const QRectF next = free.marginsAdded(outwards);
                return outwards.left() > 0    ? QRectF(next.topLeft(), free.bottomLeft())
                       : outwards.right() > 0 ? QRectF(free.topRight(), next.bottomRight())
                       : outwards.top() > 0   ? QRectF(next.topLeft(), free.topRight())
                                              : QRectF(free.bottomLeft(), next.bottomRight());
            };
            while (inner.contains(free.marginsAdded(outwards)) && m_drawing.isEvenIn(added(), ground))
                free = free.marginsAdded(outwards);
            // It stopped short of the margin, so something is in the way. The side steps back to
            // keep a distance, but not behind where it began.
            if (inner.contains(free.marginsAdded(outwards))) // it has met something
                for (double back = 0; back < clear * m_drawing.scale && free != former; back += step)
                    free = free.marginsRemoved(outwards);
        };
        // Down, up, left, right. Height comes first, so the strips at the sides are tested over
        // the full new height.
        for (const QMarginsF& outwards :
             {QMarginsF(0, 0, 0, step), QMarginsF(0, step, 0, 0), QMarginsF(step, 0, 0, 0), QMarginsF(0, 0, step, 0)})
            reach(outwards);
        const auto isAboveFooter = [&] { // which stands in the margin
            const QRectF below(free.left(), free.bottom(), free.width(), clear * m_drawing.scale);
            return !m_drawing.isEvenIn(below & m_drawing.page, ground);
        };
        // Rises until the strip below is even, but not into what is already used.
        while (free.bottom() > used.bottom() + step && isAboveFooter())
            free.setBottom(free.bottom() - step);
        // The room for cards is taken from the free space around the contents, not from the
        // contents.
        QRectF within = grown(free, -cards) | (used & free);
        within.setLeft(std::max(within.left(), inner.left() + mostGrown * m_drawing.hangOfMarks(used)));
        return m_drawing.inLineWithHeadline(within, used);
    }

    QRectF boxOf(int shape) const
    {
        // A group counts as large as its visible members, not as its own box; that box is the
        // answer when none is visible.
        QRectF box = at(shape).kind == Kind::Group ? QRectF() : m_drawing.shownBox(shape);
        for (const int member : m_drawing.body)
            if (at(member).group == shape && m_drawing.isSeen(member))
                box |= m_drawing.shownBox(member);
        return box.isNull() ? m_drawing.boxes[shape] : box;
    }

    void measure(bool isLevel)
    {
        constexpr double mostOfAll = 0.55;
        GapAxis& axis = isLevel ? m_x : m_y;
        QVector<std::pair<int, Span>> spans;
        Span used{1e9, -1e9};
        // On a panel, a level line parts the rows and is a row itself; elsewhere lines don't count
        // as contents.
        const auto isRule = [&](int shape) { return m_panel >= 0 && !isLevel && m_drawing.boxes[shape].height() < 1; };
        for (const int shape : qAsConst(m_shapes))
            if (!m_drawing.isLine(shape) || isRule(shape)) {
                const Span span = GapAxis::spanOf(boxOf(shape), isLevel);
                spans += {shape, span};
                used = {std::min(used.from, span.from), std::max(used.to, span.to)};
            }
        // Short spans come first, as reachesOver can find a gap only between spans that the axis
        // already has.
        std::stable_sort(spans.begin(), spans.end(),
                         [](auto& a, auto& b) { return a.second.length() < b.second.length(); });
        for (const auto& [shape, span] : qAsConst(spans)) {
            // Covering a long span that bridges a gap would close that gap, and nothing could be
            // gained from it.
            if (span.length() > mostOfAll * used.length() && reachesOver(axis, span))
                continue;
            axis.cover(span);
        }
        // Adds spans without length at the ends of those left out, so the axis reaches as far as
        // the contents do without losing gaps.
        for (const auto& [shape, span] : qAsConst(spans)) { // it ends where nothing else does
            if (span.from < axis.used().from)
                axis.cover({span.from, span.from});
            if (span.to > axis.used().to)
                axis.cover({span.to, span.to});
        }
        axis.level();
        for (int i = 0; i < axis.gaps(); ++i) {
            axis.keepGap(i, isLevel ? gapOfColumns() : leastGap * m_drawing.scale);
            // A line that crosses the gap, such as an arrow between two boxes, needs its length: a
            // gap of 50 is to keep 40.
            for (const int shape : qAsConst(m_shapes))
                if (const Span line = GapAxis::spanOf(m_drawing.boxes[shape], isLevel);
                    m_drawing.isLine(shape) && line.from < axis.gap(i).to && line.to > axis.gap(i).from)
                    axis.keepGap(i, ofLine * axis.gap(i).length());
        }
    }

    // Words beside words need more of it than lines below lines.
    double gapOfColumns() const
    {
        constexpr double ofLetters = 1.5;
        double largest = 0;
        for (const int shape : qAsConst(m_shapes))
            if (m_drawing.isPlainText(shape))
                largest = std::max(largest, at(shape).size());
        // With letters of 20, columns stay 30 apart, while rows may come as near as 10 at a scale
        // of 1.
        return std::max(leastGap * m_drawing.scale, ofLetters * largest);
    }

    // Such as a frame around several columns, or a line of words below them.
    bool reachesOver(const GapAxis& axis, const Span& span) const
    {
        // The gap has to lie wholly inside the span. Those up to half of leastGap are too narrow
        // to matter.
        for (int i = 0; i < axis.gaps(); ++i)
            if (const Span gap = axis.gap(i);
                gap.from > span.from && gap.to < span.to && gap.length() > 0.5 * leastGap * m_drawing.scale)
                return true;
        return false;
    }

    QRectF mapped(const QRectF& box) const
    {
        return {QPointF(m_x.map(box.left()), m_y.map(box.top())), QPointF(m_x.map(box.right()), m_y.map(box.bottom()))};
    }

    bool isBox(int shape) const
    {
        const QString form = at(shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        return at(shape).kind == Kind::Text && at(shape).rotation == 0 && form.endsWith("ect");
    }

    bool move(double by)
    {
        constexpr double nearly = 0.02, alike = 0.9;
        for (const int shape : qAsConst(m_shapes)) {
            const QRectF shown = boxOf(shape);
            QRectF there = mapped(shown);
            // What has no width or no height sets no limit in that direction.
            const double wide = shown.width() > 0 ? there.width() / shown.width() : by;
            const double high = shown.height() > 0 ? there.height() / shown.height() : by;
            const double least = std::min({wide, high, by});
            // Lines and empty boxes may change their proportions, so they are stretched to the new
            // grid and follow what they join or frame.
            if (m_drawing.isLine(shape) || (isBox(shape) && !at(shape).hasText())) {
                if (m_panel >= 0 && shown.height() < 1) // it runs across the panel
                    there = {shown.left(), there.top(), shown.width(), there.height()};
                m_drawing.place(shape, transformBetween(shown, there).mapRect(m_drawing.boxes[shape]));
                continue;
            }
            // What can't be stretched, such as a picture, has to grow nearly as much as the rest.
            // Groups are let off, and words have their own limit below.
            if (least < by - nearly && !at(shape).hasText() && at(shape).kind != Kind::Group)
                return false;
            // Keeps the proportions by using the smaller factor, in the middle of the new place.
            const QRectF form = centredIn(there, shown.size() * least);
            m_drawing.place(shape, transformBetween(shown, form).mapRect(m_drawing.boxes[shape]));
            if (at(shape).hasText() && least < alike * by)
                return false;
            // `growth` will be `by` for the slide, so a text that grew less is corrected: with 1.5
            // and 1.4, it passes the limit of 1.35 and is raised by 0.93.
            if (at(shape).hasText())
                m_drawing.raised[shape] *= least / by;
        }
        return true;
    }

    // Nothing comes over anything else.
    bool isSound(const QVector<QRectF>& formerBoxes, const QVector<QRectF>& formerLetters) const
    {
        constexpr double near = 4;       // points
        constexpr double covered = 0.03; // of the smaller one
        // Unpainted text is judged by its letters, as its box may well lie over others unseen.
        const auto former = [&](int shape) {
            return at(shape).hasText() && !at(shape).isPainted ? formerLetters[shape] : formerBoxes[shape];
        };
        const auto overlap = [](const QRectF& one, const QRectF& other) {
            // The lower bound of 1 avoids a division by zero for shapes without area.
            return areaOf(one & other) / std::max(1.0, std::min(areaOf(one), areaOf(other)));
        };
        for (const int one : qAsConst(m_shapes))
            for (const int other : qAsConst(m_shapes)) {
                if (one >= other || m_drawing.isLine(one) || m_drawing.isLine(other))
                    continue;
                const QRectF box = m_drawing.shownBox(one), next = m_drawing.shownBox(other);
                const double gap = gapBetween(former(one), former(other));
                // Things that overlapped before may go on doing so, with 3% more at most. At a
                // scale of 1, a gap of 20 may shrink to 3.5, and one of 2 to 1.5.
                if (overlap(box, next) > overlap(former(one), former(other)) + covered ||
                    gapBetween(box, next) < std::min(gap, near * m_drawing.scale) - 0.5)
                    return false;
            }
        return true;
    }

    Drawing& m_drawing;
    QVector<int> m_shapes;
    // Negative while the whole page is filled; runOn sets it.
    int m_panel = -1;
    QVector<int> m_others; // beside it, with the panel itself
    GapAxis m_x, m_y;
};

} // namespace

bool Drawing::growInPlace()
{
    constexpr double visibly = 1.15, good = 1.2; // larger letters
    constexpr double more = 1.05, muchMore = 1.12;
    // std::tuple copies the values, so later changes to the members don't reach what is kept.
    const auto places = [&] { return std::tuple(boxes, letters, raised, growth, area, parted); };
    const auto former = places();
    const bool changes = growAsWhole();
    if (order.drawing.isCover())
        return changes;
    const double scale = scaleOfLetters();
    const auto whole = places();
    // The attempts start from the state before growAsWhole; just `area` stays as that left it.
    std::tie(boxes, letters, raised, growth, std::ignore, parted) = former;
    // Moving things apart has to pay: if the whole already gives 1.1, then 1.155 is wanted, and
    // with 1.3 it is 1.456. With no gain at all it is 1.15.
    const double wanted = std::max(visibly, (scale < good ? more : muchMore) * scale);
    if (GapFiller(*this).run(wanted))
        return true;
    // Each attempt gets a new GapFiller, as measuring adds to the axes and runOn narrows the list
    // of shapes, and neither is reset.
    for (const int panel : GapFiller(*this).panels())
        if (GapFiller(*this).runOn(panel, wanted))
            return true;
    // No attempt was good enough, so the result of growAsWhole is put back.
    std::tie(boxes, letters, raised, growth, area, parted) = whole;
    return changes;
}
