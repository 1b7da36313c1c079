/*
 * Recognises a figure with a few short texts around it, and gives nothing as soon as some other
 * thing stands there. A finder picks the largest figure, parts the other shapes into those on it
 * and remarks around it, then ties lines and the tips of bubbles to these. The steps fill one
 * shared result and must keep their order: texts are judged against the figure's visible box,
 * lines against both.
 */
#include "service/composing/rearranging/remarks/remarks_found.h"

#include "service/composing/creativecrop.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;
using Remark = Remarks::Remark;
using Leader = Remarks::Leader;

namespace
{

class Finder
{
public:
    explicit Finder(const Drawing& drawing)
        : m_drawing(drawing)
    {
    }

    std::optional<Remarks> run()
    {
        m_shapes = m_drawing.outermost();
        if (!findFigure() || !findTexts() || !findLeaders())
            return {};
        findTips();
        // Before the counting: a line or tip turns a remark above or below the figure into one
        // beside it, so both limits depend on this.
        bringAside();
        const auto aside =
            std::count_if(m_found.all.begin(), m_found.all.end(), [](auto& one) { return one.isAside(); });
        if (aside < fewest || aside > most || m_found.all.size() - aside > mostAcross)
            return {};
        return m_found;
    }

private:
    static constexpr double onFigure = 12; // points
    static constexpr int fewest = 2, most = 8, mostAcross = 2;

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // Without the empty edges that nobody can tell from the page.
    QRectF drawnBox(int shape) const
    {
        constexpr double alike = 1.07; // contrast
        const QRectF& box = m_drawing.boxes[shape];
        if (!is(at(shape).node, "p:pic"))
            return m_drawing.shownBox(shape);
        const Subject subject = m_drawing.order.subjectOf(at(shape));
        const QColor ground = subject.edges.ground;
        const bool melts = ground.isValid() && !at(shape).node.child("p:spPr").child("a:ln").child("a:solidFill") &&
                           (ground.alpha() == 0 || contrast(ground, m_drawing.order.inks.groundOf(box)) < alike);
        // The drawn part comes in fractions of the picture: from 0.1 to 0.9 across a box 200 wide
        // is the 160 in its middle. Where nothing would be left, the whole box stands.
        const QRectF drawn = transformBetween({0, 0, 1, 1}, box).mapRect(subject.edges.drawn) & box;
        return melts && !drawn.isEmpty() ? drawn : box;
    }

    bool mayBeFigure(int shape) const
    {
        const SlideShape& one = at(shape);
        return one.rotation == 0 && (one.kind == Kind::Picture || one.kind == Kind::Group ||
                                     (one.kind == Kind::Text && one.isPainted && !one.hasText()));
    }

    bool findFigure()
    {
        constexpr double small = 0.05, whole = 0.7; // of the page
        int figure = -1;
        for (const int shape : qAsConst(m_shapes))
            if (mayBeFigure(shape) && (figure < 0 || areaOf(m_drawing.boxes[shape]) > areaOf(m_drawing.boxes[figure])))
                figure = shape;
        if (figure < 0)
            return false;
        m_found.shown = drawnBox(figure);
        m_found.figure = {figure};
        // Around the full box as well as the visible one, so a line that stops at the frame or
        // shortly before it still points to the figure.
        m_reach = grown(m_drawing.boxes[figure] | m_found.shown, onFigure * m_drawing.scale);
        // Else findTexts would meet the figure itself, fit it in nowhere and end the search.
        m_shapes.removeOne(figure);
        const double share = areaOf(m_found.shown) / areaOf(m_drawing.page);
        return share > small && share < whole && m_drawing.page.contains(m_found.shown);
    }

    // On the figure, or around it. False where something else stands there.
    bool findTexts()
    {
        // What lies between these shares ends the search: a text with 0.4 of its box on the figure
        // is neither a label nor a remark.
        constexpr double on = 0.7, off = 0.12; // of a shape
        QVector<int> texts;
        for (const int shape : qAsConst(m_shapes)) {
            if (m_drawing.isLine(shape))
                continue;
            const QRectF box = m_drawing.shownBox(shape);
            const double share = shareIn(box, m_found.shown);
            // Only what comes after the figure in the drawing lies on it; a shape listed before it
            // and covered as much ends the search.
            if (share > on && shape > m_found.figure.first()) {
                m_found.figure += shape;
                if (at(shape).hasText())
                    m_found.labels += m_drawing.letters[shape];
            } else if (share < off && mayBeRemark(shape)) {
                texts += shape;
            } else {
                return false;
            }
        }
        // Remarks keep this order from here on, and the columns are stacked by it.
        std::sort(texts.begin(), texts.end(),
                  [&](int a, int b) { return m_drawing.letters[a].top() < m_drawing.letters[b].top(); });
        m_found.headline = m_drawing.takeHeadline(texts);
        for (const int text : qAsConst(texts))
            if (!addRemark(text))
                return false;
        return haveOneSize();
    }

    bool mayBeRemark(int shape) const
    {
        constexpr int longest = 180; // in Latin letters
        static const QStringList forms{"", "rect", "roundRect", "wedgeRectCallout", "wedgeRoundRectCallout"};
        const SlideShape& one = at(shape);
        const pugi::xml_node look = one.node.child("p:spPr");
        return one.kind == Kind::Text && one.hasText() && one.group < 0 && one.rotation == 0 && is(one.node, "p:sp") &&
               !look.child("a:custGeom") && forms.contains(look.child("a:prstGeom").attribute("prst").value()) &&
               widthOf(one.text()) <= longest &&
               QStringList{"", "horz"}.contains(Inheritance(m_drawing.slide, one.node).ofFrame("vert").value());
    }

    bool addRemark(int text)
    {
        constexpr double touching = 0.25; // of a line
        const QRectF words = m_drawing.shownBox(text), &figure = m_found.shown;
        // Words may reach a little into the figure's box and still count as outside it, 4 points
        // with letters of 16.
        const double reach = touching * at(text).size();
        // Left is what remains when no other side fits; the last check of the chain makes sure
        // that it does.
        Remark remark{text, Remarks::Left, words, at(text).isPainted};
        if (words.bottom() < figure.top() + reach)
            remark.side = Remarks::Above;
        else if (words.top() > figure.bottom() - reach)
            remark.side = Remarks::Below;
        else if (words.left() > figure.right() - reach)
            remark.side = Remarks::Right;
        else if (words.right() >= figure.left() + reach)
            return false;
        // Beside the figure there is room above and below it, too.
        if (!remark.isAside() && (words.left() > figure.right() || words.right() < figure.left()))
            remark.side = words.left() > figure.right() ? Remarks::Right : Remarks::Left;
        m_found.all += remark;
        return true;
    }

    // Headings with their notes, or a text and its caption, are more than remarks.
    bool haveOneSize() const
    {
        constexpr double mostApart = 1.5;
        // Sizes of 12 and 18 points still pass, 12 and 20 don't. With no remark aside the start
        // values let it pass, and the count in run decides.
        double least = 1e9, largest = 0;
        for (const Remark& one : m_found.all)
            if (one.isAside()) {
                least = std::min(least, at(one.shape).size());
                largest = std::max(largest, at(one.shape).size());
            }
        return largest <= mostApart * least;
    }

    bool findLeaders()
    {
        constexpr double near = 40; // points
        if (hasForeignLines())
            return false;
        for (const int line : qAsConst(m_shapes)) {
            if (!m_drawing.isLine(line))
                continue;
            const auto [from, to] = m_drawing.endsOf(line);
            const bool isFromSpot = m_reach.contains(from), isToSpot = m_reach.contains(to);
            // With both ends at the figure and none at a remark, the line is part of the figure
            // and goes along with it.
            if (isFromSpot && isToSpot && nearestTo(from) < 0 && nearestTo(to) < 0) {
                m_found.figure += line;
                continue;
            }
            // The end at the remark: the line's start if only its other end reaches the figure, or
            // if both do and the start is near a remark; else the other one.
            const QPointF end = isToSpot && (!isFromSpot || nearestTo(from) >= 0) ? from : to;
            const bool leaves = end == from;
            const int remark = nearestTo(end, near * m_drawing.scale);
            // A remark has one leader at most, a connector outside groups whose far end is at the
            // figure. Any other line gives up the whole arrangement.
            if (remark < 0 || !(leaves ? isToSpot : isFromSpot) || m_found.leaderOf(remark) || at(line).group >= 0 ||
                !is(at(line).node, "p:cxnSp"))
                return false;
            m_found.leaders += Leader{line, remark, leaves, leaves ? to : from};
        }
        return true;
    }

    // They would stay where they are.
    bool hasForeignLines() const
    {
        const QVector<SlideShape>& shapes = m_drawing.content.shapes;
        for (int line = 0; line < shapes.size(); ++line)
            if (m_drawing.isLine(line) && !shapes[line].isHidden && !m_drawing.body.contains(line))
                if (const auto [from, to] = m_drawing.endsOf(line); nearestTo(from) >= 0 || nearestTo(to) >= 0)
                    return true;
        return false;
    }

    void findTips()
    {
        // A tip is a leader without a line, hence the -1. It counts only if it reaches the figure
        // and no line has been tied to its remark.
        for (int i = 0; i < m_found.all.size(); ++i)
            if (const std::optional<QPointF> tip = tipOf(at(m_found.all[i].shape), at(m_found.all[i].shape).node);
                tip && m_reach.contains(*tip) && !m_found.leaderOf(i))
                m_found.leaders += Leader{-1, i, true, *tip};
    }

    // Above and below the figure there is less room for words than beside it.
    void bringAside()
    {
        for (const Leader& leader : qAsConst(m_found.leaders))
            if (Remark& one = m_found.all[leader.remark]; !one.isAside())
                one.side = one.was.center().x() < m_found.shown.center().x() ? Remarks::Left : Remarks::Right;
    }

    // Short words end long before their frame, at which lines begin.
    double gapTo(const Remark& one, const QRectF& end) const
    {
        constexpr double further = 4; // points
        // The frame counts as 4 points further away, so the words win when both are near. At scale
        // 1 a line that starts at the frame, 30 points from the last word, has a gap of 4, still
        // within the usual 5.
        return std::min(gapBetween(one.was, end),
                        gapBetween(m_drawing.boxes[one.shape], end) + further * m_drawing.scale);
    }

    int nearestTo(const QPointF& end, double near = 5) const
    {
        // The limit shrinks with each find, which leaves the nearest, and the earlier of two
        // equally near. It stays -1 if none is nearer than asked.
        int nearest = -1;
        for (int i = 0; i < m_found.all.size(); ++i)
            if (const double gap = gapTo(m_found.all[i], {end, QSizeF(0, 0)}); gap < near) {
                nearest = i;
                near = gap;
            }
        return nearest;
    }

    const Drawing& m_drawing;
    QVector<int> m_shapes;
    QRectF m_reach; // of the figure, for what points to it
    Remarks m_found;
};

} // namespace

QVector<int> Remarks::at(Side side) const
{
    // Indices into all, not shape numbers, still from the top.
    QVector<int> found;
    for (int i = 0; i < all.size(); ++i)
        if (all[i].side == side)
            found += i;
    return found;
}

const Leader* Remarks::leaderOf(int remark) const
{
    // The pointer leads into leaders, so it holds only until that list changes.
    const auto found = std::find_if(leaders.begin(), leaders.end(), [&](auto& one) { return one.remark == remark; });
    return found == leaders.end() ? nullptr : &*found;
}

std::optional<Remarks> findRemarks(const Drawing& drawing)
{
    return Finder(drawing).run();
}
