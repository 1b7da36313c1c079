/*
 * Gives colour to slides of plain outlined boxes. colourPlainBoxes lets a BoxPainter run on light
 * slides only; it gathers the text boxes that have a visible outline but no visible fill, and
 * looks for the one from which the arrows start. Each box is then filled with a tint of its
 * outline's colour, the starting one with a strong shade and light letters. Black outlines turn to
 * the accent, and black lines follow them. The result tells whether the slide has changed.
 */
#include "service/composing/tidying/drawing.h"

#include "service/composing/objects.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

// The shape's own line wins over that of its style; the colour is invalid if neither gives one.
QColor outlineOf(const Theme& theme, const SlideShape& shape)
{
    const pugi::xml_node node = shownForm(shape.node);
    const QColor own = theme.fillIn(node.child("p:spPr").child("a:ln"));
    return own.isValid() ? own : theme.colorIn(node.child("p:style").child("a:lnRef"));
}

namespace
{

constexpr const char* tint = " 85";

void paint(pugi::xml_node holder, const QString& ink)
{
    for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill", "a:pattFill"})
        holder.remove_child(fill);
    // Appended at the end and then moved, since the format wants the fill right behind the
    // geometry of a shape, but first within a line, which has no geometry.
    const pugi::xml_node made = appendMarkup(holder, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>");
    const pugi::xml_node form = holder.child("a:prstGeom") ? holder.child("a:prstGeom") : holder.child("a:custGeom");
    if (form)
        holder.insert_move_after(made, form);
    else
        holder.prepend_move(made);
}

bool hasHead(const pugi::xml_node& line, const char* end)
{
    // A missing line, end or type reads as "none" too, as empty nodes can be asked for children.
    return QString(line.child("p:spPr").child("a:ln").child(end).attribute("type").as_string("none")) != "none";
}

// Holds references into the drawing, so it must not outlive it; it is made for a single run.
class BoxPainter
{
public:
    explicit BoxPainter(Drawing& drawing)
        : m_drawing(drawing)
        , m_theme(drawing.order.inks.theme())
        , m_accent(drawing.order.inks.accentOn(m_theme.color("bg1")))
    {
    }

    bool run()
    {
        constexpr int fewest = 3;
        QVector<int> boxes;
        // All are gathered before the first is painted, because a painted box no longer counts as
        // empty.
        for (const int shape : m_drawing.body)
            if (isEmptyBox(shape))
                boxes += shape;
        // Nothing has been touched up to here: with too few boxes, or one filled box of the same
        // form and size, the slide stays as it is.
        if (boxes.size() < fewest ||
            std::any_of(boxes.begin(), boxes.end(), [&](int box) { return hasFilledTwin(box); }))
            return false;
        const int first = startOf(boxes);
        bool hasBlackOnes = false, changes = false;
        for (const int box : boxes) {
            const QColor outline = outlineOf(m_theme, m_drawing.at(box));
            // A coloured outline keeps its hue, by its name among the inks where it has one, else
            // by its value.
            const QStringList names = isPlain(outline) ? QStringList{m_accent} : m_drawing.order.inks.namesOf(outline);
            const QString ink = names.isEmpty() ? outline.name() : names.first();
            pugi::xml_node properties = shownForm(m_drawing.at(box).node).child("p:spPr");
            hasBlackOnes |= isPlain(outline);
            changes |= isPlain(outline);
            if (isPlain(outline))
                paint(outlineIn(properties), ink);
            // A box through which something can be seen stays unfilled, though its outline may
            // have got the accent just now.
            if (fillOf(box).alpha() < 255 && m_drawing.showsThrough(box))
                continue;
            changes = true;
            paint(properties, box == first ? m_drawing.order.inks.readable(ink, Qt::white) : ink + tint);
            if (box == first)
                m_drawing.setInk(box, "bg1");
        }
        // Black lines change only together with black outlines, so that boxes and arrows still
        // match.
        for (const int shape : m_drawing.body)
            if (hasBlackOnes && m_drawing.isLine(shape) && isPlain(outlineOf(m_theme, m_drawing.at(shape))))
                paint(outlineIn(shownForm(m_drawing.at(shape).node).child("p:spPr")), m_accent);
        return changes;
    }

private:
    QColor fillOf(int shape) const { return m_theme.fillOf(shownForm(m_drawing.at(shape).node)); }

    // With a line around it that can be seen.
    bool isEmptyBox(int shape) const
    {
        const SlideShape& one = m_drawing.at(shape);
        if (one.kind != Kind::Text || !one.hasText() || !one.isPainted || one.isHidden)
            return false;
        const pugi::xml_node look = shownForm(one.node).child("p:spPr");
        // Pictures, gradients and patterns aren't judged by one colour; paint wouldn't remove the
        // first two of these kinds either.
        if (look.child("a:blipFill") || look.child("a:grpFill") || look.child("a:gradFill") || look.child("a:pattFill"))
            return false;
        const QColor outline = outlineOf(m_theme, one), fill = fillOf(shape);
        // Almost white outlines don't count as lines, while an almost white fill counts as none.
        return outline.isValid() && outline.alpha() > 0 && contrast(outline, Qt::white) > 1.3 &&
               (!fill.isValid() || fill.alpha() == 0 || contrast(fill, Qt::white) < 1.05);
    }

    // From which it shall differ.
    bool hasFilledTwin(int box) const
    {
        constexpr double tolerance = 0.1;
        const QSizeF size = m_drawing.boxes[box].size();
        const QString form = formOf(box);
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            // Sizes may differ by less than a tenth of the box's own: for one 200 wide, 185 is a
            // match and 175 is not.
            const QSizeF there = m_drawing.boxes[other].size();
            return other != box && m_drawing.at(other).kind == Kind::Text && m_drawing.at(other).hasText() &&
                   m_drawing.at(other).isPainted && !isEmptyBox(other) && formOf(other) == form &&
                   std::abs(size.width() - there.width()) < tolerance * size.width() &&
                   std::abs(size.height() - there.height()) < tolerance * size.height();
        });
    }

    QString formOf(int shape) const
    {
        // Empty for a shape without a preset form, so that two such shapes count as alike.
        return shownForm(m_drawing.at(shape).node).child("p:spPr").child("a:prstGeom").attribute("prst").value();
    }

    // The only one that no arrow reaches, if arrows lead from there to most others; else -1.
    int startOf(const QVector<int>& boxes) const
    {
        constexpr int mostLetters = 40;
        QMultiHash<int, int> arrows; // by ids
        for (const int shape : m_drawing.body) {
            const pugi::xml_node line = shownForm(m_drawing.at(shape).node);
            const pugi::xml_node joins = line.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
            const int from = joins.child("a:stCxn").attribute("id").as_int();
            const int to = joins.child("a:endCxn").attribute("id").as_int();
            // Only lines joined to shapes at both ends count. The tail end is the one at endCxn,
            // so a head there leads forwards; a line with two heads is entered in both directions.
            if (from && to && hasHead(line, "a:tailEnd"))
                arrows.insert(from, to);
            if (from && to && hasHead(line, "a:headEnd"))
                arrows.insert(to, from);
        }
        const QList<int> ends = arrows.values();
        int start = -1;
        for (const int box : boxes) {
            const int id = idOf(m_drawing.at(box).node);
            if (!arrows.contains(id) || ends.contains(id))
                continue;
            // A second box with arrows out and none in means that there is no single start.
            if (start >= 0)
                return -1;
            start = box;
        }
        if (start < 0 || widthOf(m_drawing.at(start).text()) > mostLetters || !m_drawing.hasPlainInk(start, Qt::white))
            return -1;
        QVector<int> reached{idOf(m_drawing.at(start).node)};
        // The list grows while it is walked, until no new shape can be reached; the check for
        // known ids ends it where arrows form a circle.
        for (int i = 0; i < reached.size(); ++i)
            for (const int next : arrows.values(reached[i]))
                if (!reached.contains(next))
                    reached += next;
        // The start itself counts: of 5 boxes, 3 reached are enough (6 > 5), of 6 they are not.
        return 2 * reached.size() > boxes.size() ? start : -1;
    }

    Drawing& m_drawing;
    const Theme& m_theme;
    const QString m_accent;
};

} // namespace

bool Drawing::colourPlainBoxes()
{
    return !order.inks.theme().isDark() && !content.isDark() && BoxPainter(*this).run();
}
