/*
 * Sorts the shapes of a drawing into parts and decides how each behaves when the drawing is
 * stretched: as a line, as words, as a box that takes new proportions, or as a form that keeps its
 * own. Collecting walks the body, opens groups whose members can be stretched one by one, and
 * gives each part its way and its bounds. Kept forms are then joined with what touches them into
 * clusters. The result is false where the drawing has nothing to gain or can't be stretched.
 */
#include "service/composing/tidying/growth/stretcher.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <numeric>

using Kind = SlideShape::Kind;

namespace
{

bool isUprightOrLevel(const SlideShape& shape)
{
    // The remainder is the distance to the nearest quarter turn, so 89.95 and 270.05 both pass.
    return std::abs(std::remainder(shape.rotation, 90)) < 0.1;
}

bool isTurnedOver(const pugi::xml_node& group)
{
    const pugi::xml_node frame = frameOf(group);
    return frame.attribute("rot").as_double() != 0 || frame.attribute("flipH").as_bool() ||
           frame.attribute("flipV").as_bool();
}

} // namespace

bool Stretcher::isLineLike(const SlideShape& shape)
{
    return shape.kind == Kind::Line || (shape.kind == Kind::Text && formOf(shape).contains("Connector"));
}

QString Stretcher::formOf(const SlideShape& shape)
{
    // Empty for a free path, which has no preset form; the choice of a way relies on that.
    return shape.node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
}

bool Stretcher::collect()
{
    constexpr int fewest = 4, many = 400;
    for (const int shape : qAsConst(m_drawing.body)) {
        const SlideShape& one = at(shape);
        if (one.kind == Kind::Table || isIcon(one))
            return false;
        // This relies on a group coming before its members in the body. Members of a group that
        // stays closed match no branch, as the group stands for them.
        if (one.group >= 0 && m_opened.contains(one.group))
            add(shape);
        else if (one.kind == Kind::Group && mayBeOpened(shape))
            m_opened.insert(shape);
        else if (one.group < 0)
            add(shape);
    }
    // Lines and stretched boxes with words count as drawn; loose words and kept forms don't. This
    // comes before the joining, which turns some of these parts into kept ones.
    const int drawn = std::count_if(m_parts.begin(), m_parts.end(), [&](const Part& part) {
        return part.way == Way::Line || (part.way == Way::Stretched && at(part.shape).hasText());
    });
    if (drawn < fewest || m_parts.size() > many)
        return false;
    joinKept();
    return true;
}

void Stretcher::add(int shape)
{
    // A group counts as a part even if it isn't seen itself, unless it is forgotten.
    if ((!m_drawing.isSeen(shape) && at(shape).kind != Kind::Group) || m_drawing.forgotten.contains(shape)) {
        m_unseen += shape;
        return;
    }
    Part part{shape, wayOf(shape), {}, -1, {}};
    // Loose words are measured by their letters, as their box may be much larger.
    part.box = part.way == Way::Words ? m_drawing.letters[shape] : boundsOf(shape, m_drawing.boxes[shape]);
    m_parts += part;
}

// Its members have measures that a stretched drawing can give them.
bool Stretcher::mayBeOpened(int group) const
{
    constexpr double even = 0.02;
    const pugi::xml_node node = at(group).node;
    if (!is(node, "p:grpSp") || isTurnedOver(node))
        return false;
    for (const pugi::xml_node inner : descendants(node, "p:grpSp"))
        if (isTurnedOver(inner))
            return false;
    int kept = 0, words = 0;
    const QVector<int> members = m_drawing.content.membersOf(group);
    for (const int member : members) {
        // Compares the proportions in the group's own measures with those on the page. 100 by 50
        // shown as 200 by 100 gives 1, which is even; shown as 200 by 50 it gives 0.5. A turned
        // member of an uneven group has no plain box to stretch, so the group stays closed. Empty
        // boxes count as even, which also avoids a division by zero.
        const QRectF own = boxOf(at(member).node), shown = at(member).box;
        const bool isEven = own.isEmpty() || shown.isEmpty() ||
                            std::abs(own.width() * shown.height() / own.height() / shown.width() - 1) < even;
        if (at(member).rotation != 0 && !isEven)
            return false;
        kept += wayOf(member) == Way::Kept;
        words += at(member).hasText();
    }
    // At most half of the members may be kept forms: 2 of 4 will do, 3 of 5 won't.
    return words > 0 && 2 * kept <= members.size();
}

Stretcher::Way Stretcher::wayOf(int shape) const
{
    const SlideShape& one = at(shape);
    // Lines come first, because connectors can also be of the text kind, which is handled below.
    if (isLineLike(one))
        return Way::Line;
    if (one.kind == Kind::Chart && one.rotation == 0)
        return Way::Stretched;
    if (one.kind != Kind::Text || !isUprightOrLevel(one) || is(one.node, "mc:AlternateContent"))
        return Way::Kept;
    if (one.hasText() && !one.isPainted)
        return one.rotation == 0 ? Way::Words : Way::Kept;
    const QString form = formOf(one);
    if (form.isEmpty())
        return one.isOpaque || one.hasText() ? Way::Kept : Way::Stretched; // a free line
    return isBox(form) || isNearlyBox(one, form) ? Way::Stretched : Way::Kept;
}

bool Stretcher::isBox(const QString& form)
{
    // The ending without its first letter matches both "rect" and "roundRect".
    return form.endsWith("ect") || form.contains("Brace") || form.contains("Bracket") || form == "flowChartProcess" ||
           form == "flowChartAlternateProcess" || form == "flowChartPredefinedProcess" || form == "bracePair" ||
           form == "bracketPair";
}

// They look well a little higher or wider.
bool Stretcher::isNearlyBox(const SlideShape& shape, const QString& form)
{
    static const QSet<QString> arrows{"leftArrow",      "rightArrow",  "upArrow",  "downArrow",
                                      "leftRightArrow", "upDownArrow", "homePlate"};
    // Forms within a tenth of equal sides stay as they are: an ellipse of 100 by 95 is kept as a
    // circle, one of 120 by 80 is stretched.
    constexpr double round = 1.1;
    const double ratio = shape.box.width() / std::max(0.1, shape.box.height());
    return arrows.contains(form) || form == "can" || form == "cube" || form.startsWith("wedgeR") ||
           (std::max(ratio, 1 / ratio) > round &&
            (form.startsWith("flowChart") || form == "parallelogram" || form == "diamond" || form == "ellipse"));
}

QRectF Stretcher::boundsOf(int shape, const QRectF& box) const
{
    const SlideShape& one = at(shape);
    if (isLineLike(one)) {
        const auto [start, end] = m_drawing.endsOf(shape);
        // A line can run to the left or upwards, so the box is normalized to keep its measures
        // positive.
        return QRectF(start, end).normalized();
    }
    QRectF bounds = transformBetween(one.box, box).mapRect(one.rotation != 0 ? one.bounds() : one.box);
    // A shape on its side stores its box as if upright, so width and height change places around
    // the same centre.
    if (liesOnSide(one) && isUprightOrLevel(one))
        bounds = centredIn(box, box.size().transposed());
    // Members may reach beyond the group's own box.
    if (one.kind == Kind::Group)
        for (const int member : m_drawing.content.membersOf(shape))
            if (m_drawing.isSeen(member))
                bounds |= m_drawing.shownBox(member);
    return bounds;
}

// Most of its box is empty, and others stand there.
bool Stretcher::isOpen(const SlideShape& shape)
{
    const QString form = formOf(shape);
    return form == "arc" || form == "blockArc" || form == "circularArrow" ||
           (form.startsWith("curved") && form.endsWith("Arrow"));
}

// Where forms that keep their proportions touch each other, or have something on them, they do so afterwards.
void Stretcher::joinKept()
{
    constexpr double near = 3; // points
    // Holds a cluster's label for each part, at first its own index. Joining gives all parts of
    // one label the other label, so chains of touching forms end up with the same one.
    QVector<int> of(m_parts.size());
    std::iota(of.begin(), of.end(), 0);
    const auto join = [&](int one, int other) {
        const int from = of[one], to = of[other];
        std::replace(of.begin(), of.end(), from, to);
    };
    for (int i = 0; i < m_parts.size(); ++i)
        for (int j = 0; j < m_parts.size() && m_parts[i].way == Way::Kept; ++j) {
            const Part &kept = m_parts[i], &other = m_parts[j];
            if (i == j || of[i] == of[j])
                continue;
            // Words near an open form such as an arc don't count as touching it, since they may
            // stand in its empty part.
            const bool touches = gapBetween(kept.box, other.box) < near * m_scale &&
                                 !(isOpen(at(kept.shape)) && at(other.shape).hasText());
            if (other.way == Way::Kept   ? touches
                : other.way == Way::Line ? holds(kept.box, other.box)
                                         : touches && shareIn(other.box, kept.box) > 0.1 && !holds(other.box, kept.box))
                join(j, i);
        }
    // A kept form that touches nothing becomes a cluster of its own.
    for (int i = 0; i < m_parts.size(); ++i)
        if (m_parts[i].way == Way::Kept)
            for (int j = 0; j < m_parts.size(); ++j)
                if (of[j] == of[i])
                    m_parts[j].cluster = of[i];
    // Ways change only after all joining, or else a box that was joined would pull in its own
    // neighbours as a kept form does.
    for (Part& part : m_parts)
        if (part.cluster >= 0)
            part.way = Way::Kept;
}
