// One figure in the middle, and what somebody has remarked on it: the remarks come into columns beside it, in larger
// letters on panels of one width, and their lines still lead to the same spots.
#include "service/composing/rearranging/rearranger.h"
#include "service/composing/rearranging/remarks/remarks_places.h"

#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/joints.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Places = RemarksPlaces::Places;
using Remark = Remarks::Remark;
using Leader = Remarks::Leader;

// Carries out what RemarksPlaces has found. run() decides first and changes the slide afterwards;
// m_move, m_looks, m_beginLevel and m_spareAbove pass its choices on to the steps that set panels
// and lines, so each has to be filled before those run.
class Remarker : Rearranger
{
public:
    Remarker(Drawing& drawing, Heights& heights, const Remarks& remarks)
        : Rearranger(drawing, heights)
        , m_remarks(remarks)
    {
    }

    bool run()
    {
        constexpr double hardlyLarger = 1.05; // which does along with the new order
        const ColumnOfTexts texts(m_drawing);
        if (std::any_of(m_remarks.all.begin(), m_remarks.all.end(),
                        [&](const Remark& one) { return texts.countsBlanks(one.shape); }))
            return false;
        RemarksPlaces arranger(m_drawing, m_remarks);
        const std::optional<Places> places = arranger.best();
        if (!places)
            return false;
        m_move = arranger.moveTo(*places);
        // Either gain is enough: with 1.03 from gainOf() the new order still goes ahead if the
        // figure becomes 1.15 times as large.
        if (arranger.gainOf(*places) < hardlyLarger && m_move.m11() < visiblyLarger)
            return false;
        // The ways go through m_move, which therefore has to be known by now. They have the same
        // order as the leaders, on which areClear() and the drawing of lines below rely.
        const QVector<QLineF> ways = waysIn(*places);
        if (!areClear(ways, *places) || isHiddenByFigure(*places))
            return false;
        // All refusals lie above. From here on the slide changes, and there is no way back to the
        // former order.
        m_drawing.magnify(m_remarks.figure, m_move, false);
        choosePanels(*places);
        m_beginLevel = places->beginLevel;
        m_spareAbove = places->spareAbove;
        // The panels are chosen before, as set() looks them up, and the lines are drawn after, as
        // draw() reads the remarks' boxes from the drawing.
        for (int i = 0; i < m_remarks.all.size(); ++i)
            set(i, places->remarks[i], places->raised[i]);
        for (int i = 0; i < ways.size(); ++i)
            draw(m_remarks.leaders[i], ways[i]);
        return true;
    }

private:
    // From the middle of the panel's side to the spot.
    QVector<QLineF> waysIn(const Places& places) const
    {
        QVector<QLineF> ways;
        for (const Leader& leader : m_remarks.leaders) {
            const QRectF& panel = places.remarks[leader.remark];
            const bool isLeft = m_remarks.all[leader.remark].side == Remarks::Left;
            ways += QLineF({isLeft ? panel.right() : panel.left(), panel.center().y()}, m_move.map(leader.spot));
        }
        return ways;
    }

    // No line crosses another, a remark or, unless it did so before, words on the figure.
    bool areClear(const QVector<QLineF>& ways, const Places& places) const
    {
        for (int i = 0; i < ways.size(); ++i) {
            const Leader& leader = m_remarks.leaders[i];
            // A leader without a line of its own counts as a mere point at its spot. It was on a
            // label before only if that spot lies on it.
            const auto [from, to] =
                leader.line < 0 ? std::pair(leader.spot, leader.spot) : m_drawing.endsOf(leader.line);
            // Each pair is compared once. Only crossings within both lines count, not those of
            // their extensions.
            for (int other = 0; other < i; ++other)
                if (ways[i].intersects(ways[other], nullptr) == QLineF::BoundedIntersection)
                    return false;
            for (int other = 0; other < places.remarks.size(); ++other)
                if (other != leader.remark && gapBetween(places.remarks[other], ways[i]) < 1)
                    return false;
            // A label is an obstacle only if the new way touches it and the former line did not.
            // Labels move with the figure, so the new way is compared with the moved label and the
            // old line with the old one.
            for (const QRectF& label : m_remarks.labels)
                if (gapBetween(m_move.mapRect(label), ways[i]) <= 0 && gapBetween(label, QLineF(from, to)) > 0)
                    return false;
        }
        return true;
    }

    // By an empty edge of the picture, which looks like the page.
    bool isHiddenByFigure(const Places& places) const
    {
        const int figure = m_remarks.figure.first();
        const QRectF whole = m_move.mapRect(m_drawing.boxes[figure]);
        // Shapes with a lower index are painted earlier and so lie under the figure. The figure's
        // whole box counts here, also where it is empty, since it would still cover the words of
        // such a remark.
        for (int i = 0; i < places.remarks.size(); ++i)
            if (m_remarks.all[i].shape < figure && whole.intersects(places.remarks[i]))
                return true;
        return false;
    }

    // That all of them have which stand in boxes. Null where they differ.
    pugi::xml_node fillOfOthers() const
    {
        const Theme& theme = m_drawing.order.inks.theme();
        pugi::xml_node found;
        for (const Remark& one : m_remarks.all) {
            const pugi::xml_node fill = at(one.shape).node.child("p:spPr").child("a:solidFill");
            if (!one.isBoxed || !one.isAside())
                continue;
            // Colours are compared as the theme resolves them, so a fill named by the theme equals
            // the same colour given directly. A box without a plain fill of its own ends the
            // search, too. The node returned still belongs to its shape and has to be copied for
            // use elsewhere.
            if (!fill || (found && theme.fillIn(fill.parent()) != theme.fillIn(found.parent())))
                return {};
            found = fill;
        }
        return found;
    }

    bool canBeReadOn(int text, const QColor& fill) const
    {
        const QVector<SlideLine>& lines = at(text).lines;
        // What lies behind a fill that lets something through would change the contrast, so only
        // an opaque one is considered, and every line has to be readable on it.
        return fill.alpha() == 255 && std::all_of(lines.begin(), lines.end(), [&](const SlideLine& line) {
                   return contrast(line.ink, fill) >= readableContrast;
               });
    }

    // Such as that of the curve which each explains: a panel in yet another colour would contradict it.
    bool speakByColours() const
    {
        constexpr int another = 25; // degrees between hues
        QVector<QColor> inks;
        for (const Remark& one : m_remarks.all)
            if (const QColor ink = at(one.shape).lines.first().ink; !one.isBoxed && ink.isValid() && !isPlain(ink))
                inks += ink;
        // Inks are compared with the first one. Hues of 10 and 30 degrees still pass as one
        // colour, 10 and 40 do not. Boxed remarks and plain inks have no say.
        return std::any_of(inks.begin(), inks.end(),
                           [&](const QColor& ink) { return hueDistance(ink, inks.first()) > another; });
    }

    // All that are bare get one, or none does.
    void choosePanels(const Places& places)
    {
        if (speakByColours())
            return;
        for (int i = 0; i < m_remarks.all.size(); ++i) {
            const Remark& one = m_remarks.all[i];
            const QRectF& box = places.remarks[i];
            if (one.isBoxed || !one.isAside())
                continue;
            const QString look = m_drawing.art.isHiddenBy(box) ? QString() : m_drawing.quietLook({one.shape}, box);
            // A single remark for which no look is found, or whose place is hidden by the art,
            // takes the panels from all the others again.
            if (look.isEmpty()) {
                m_looks.clear();
                return;
            }
            m_looks.insert(i, look);
        }
    }

    // Boxed remarks keep their shape, which is fitted to the new place, while bare ones are set as
    // text within it and get a panel if one was chosen. Marks go first, while the ground is still
    // that of the page.
    void set(int i, const QRectF& box, double by)
    {
        const Remark& one = m_remarks.all[i];
        const double pad = RemarksPlaces::padding * m_scale;
        dropUnseenMarks(one.shape, box);
        if (one.isBoxed) {
            centreWordsOf(one.shape);
            m_drawing.fill(one.shape, box, pad);
            m_drawing.letters[one.shape] = grown(box, -pad / 2);
            m_drawing.raised[one.shape] = by;
            m_drawing.parted.insert(one.shape);
        } else {
            // With a pad of 10, a place of 200 by 60 leaves 180 by 50 for the words. A remark that
            // does not stand aside uses the full width.
            const double beside = one.isAside() ? pad : 0;
            ColumnOfTexts(m_drawing).set(one.shape, box.adjusted(beside, beside / 2, -beside, -beside / 2), by,
                                         one.isAside());
            if (m_looks.contains(i))
                bringPanel(i, box);
        }
        if (m_beginLevel && one.isAside()) { // so are their lines
            // This has to come last, as it replaces the middle anchor from centreWordsOf(). The
            // words begin at the top instead, pushed down by the same inset in each such remark,
            // so that their first lines are level.
            pugi::xml_node frame = textBodyOf(at(one.shape).node).child("a:bodyPr");
            ::set(frame, "anchor", "t");
            ::set(frame, "tIns", emu(0.7 * pad + m_spareAbove));
        }
        m_heights[idOf(at(one.shape).node)] = box.height();
    }

    // The new panel takes the fill of the boxes that were there already, if they agree on one and
    // this text can be read on it. Otherwise it keeps the chosen look.
    void bringPanel(int i, const QRectF& box)
    {
        const int text = m_remarks.all[i].shape;
        m_drawing.bringPanel(text, box, m_looks[i], RemarksPlaces::padding * m_scale);
        const pugi::xml_node others = fillOfOthers();
        pugi::xml_node look = at(text).node.child("p:spPr");
        if (!others || !canBeReadOn(text, m_drawing.order.inks.theme().fillIn(others.parent())))
            return;
        // The copy goes in beside the old fill before that is removed, because the format
        // prescribes the order of these elements. remove_child() takes the first match, which is
        // the old one. A look without a plain fill stays as it is.
        look.insert_copy_after(others, look.child("a:solidFill"));
        look.remove_child("a:solidFill");
    }

    void draw(const Leader& leader, const QLineF& way)
    {
        const int text = m_remarks.all[leader.remark].shape;
        // Here the remark's own shape points at the spot, so no connector has to be laid.
        if (leader.line < 0)
            return pointAt(at(text).node, m_drawing.boxes[text], way.p2());
        const pugi::xml_node line = at(leader.line).node;
        const pugi::xml_node glue = line.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
        constexpr int left = 1, right = 3; // sides of a box, as its connectors count them
        // A remark on the left is joined at its right side, which faces the figure, and the other
        // way round.
        const int side = m_remarks.all[leader.remark].side == Remarks::Left ? right : left;
        Way drawn;
        drawn.points = {way.p1(), way.p2()};
        drawn.leaves = side;
        drawn.arrives = glue.child("a:endCxn").attribute("idx").as_int();
        // A line that was drawn from the figure to the remark keeps that direction, so that
        // whatever its two ends look like stays at the same end. Points and sides are swapped
        // together; the end at the figure keeps the connection index it had.
        if (!leader.leavesRemark) {
            drawn.points = {way.p2(), way.p1()};
            drawn.leaves = glue.child("a:stCxn").attribute("idx").as_int();
            drawn.arrives = side;
        }
        m_drawing.boxes[leader.line] = layLine(line, drawn);
    }

    // Held by reference, so it has to outlive this object. layRemarks() keeps it in a local for
    // that time.
    const Remarks& m_remarks;
    bool m_beginLevel = false;
    double m_spareAbove = 0;
    QTransform m_move;           // of the figure
    QHash<int, QString> m_looks; // of new panels, by remarks
};

} // namespace

// Returns true only when the slide has been set anew. It does not try without the bare picture of
// the page, where caution forbids raising letters, or where something in the order is marked as
// harmed.
bool Drawing::layRemarks(Heights& heights)
{
    if (bare.isNull() || order.caution >= raisesNone || !order.harmed.isEmpty())
        return false;
    const std::optional<Remarks> remarks = findRemarks(*this);
    return remarks && Remarker(*this, heights, *remarks).run();
}
