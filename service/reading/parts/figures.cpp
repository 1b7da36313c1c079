/*
 * Sorts the shapes of a slide into figures, free texts and leftovers, and puts lists of texts into
 * reading order. The survey first replaces simple groups by their members, then gives the shapes
 * roles, joins those that hold together into clusters, and at last decides for whole clusters
 * whether they are figures. These steps build on one another through shared lists of roles and
 * leaders, so their order matters. Shapes are passed around as indexes into the slide's list. The
 * two sorting functions at the end work without the survey and rearrange the given indexes in
 * place.
 */
#include "service/reading/parts/figures.h"

#include "service/package/geometry.h"
#include "service/reading/texts/points.h"

#include <map>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double thin = 7;
constexpr double touching = 5;
constexpr double reachOfLine = 14;
// For drawn shapes other than lines: one that ends 20 points from a text still belongs to it,
// while a line at that distance doesn't.
constexpr double reachOfArrow = 26;
constexpr int mostShapes = 400; // more are a drawing

// Rows are cut after a first sort by top, since a comparison with a tolerance built in would be no
// consistent order for std::stable_sort. A row is measured from its first box: with top 100 and
// height 40, a box of height 20 joins it at 109 but not at 110. Boxes that descend in small steps
// thus can't chain into one row.
template<class Element, class BoxOf>
void sortByRows(QVector<Element>& elements, BoxOf boxOf)
{
    std::stable_sort(elements.begin(), elements.end(),
                     [&](auto& a, auto& b) { return boxOf(a).top() < boxOf(b).top(); });
    for (int start = 0, end = 1; start < elements.size(); start = end++) {
        const QRectF first = boxOf(elements[start]);
        while (end < elements.size() &&
               boxOf(elements[end]).top() < first.top() + std::min(first.height(), boxOf(elements[end]).height()) * 0.5)
            ++end;
        std::stable_sort(elements.begin() + start, elements.begin() + end,
                         [&](auto& a, auto& b) { return boxOf(a).left() < boxOf(b).left(); });
    }
}

// Where the words lie as seen from the object.
enum class Side { Below, Above };

// The nearest object that has the words in its own column; -1 without one.
int objectAt(const QRectF& words, Side side, const QVector<SlideObject>& objects)
{
    const QPointF middle = words.center();
    int nearest = -1;
    double least = 1e9;
    for (int i = 0; i < objects.size(); ++i) {
        const QRectF& box = objects[i].box;
        const double gap = side == Side::Below ? middle.y() - box.bottom() : box.top() - middle.y();
        // The middle of the words decides, so they may overlap the object a little on the other
        // axis but not have their middle past its edge. Of two objects equally near, the earlier
        // stays.
        if (gap < 0 || gap >= least || middle.x() < box.left() || middle.x() > box.right())
            continue;
        nearest = i;
        least = gap;
    }
    return nearest;
}

class Surveyor
{
public:
    Surveyor(const SlideContent& content, const QVector<int>& shapes)
        : m_content(content)
        , m_scale(content.scale())
        , m_leader(content.shapes.size())
    {
        // At first every shape leads itself. The list spans the whole slide, not just the given
        // shapes, because it is looked up by slide index.
        std::iota(m_leader.begin(), m_leader.end(), 0);
        for (const int shape : shapes) {
            const QVector<int> members = membersOf(shape);
            // A shape without members has no text among them, so it doesn't open up and is taken
            // as it is.
            if (!opensUp(shape, members)) {
                m_shapes += shape;
                continue;
            }
            m_shapes += members;
            m_opened += shape;
        }
    }

    Survey run()
    {
        // All roles must be known before any pair is compared: a missing key in m_roles would
        // silently read as Role::Text, the first value.
        for (const int shape : qAsConst(m_shapes))
            m_roles[shape] = roleOf(shape);
        // Pairs are tried both ways round, since holdsTogether judges by the role of its first
        // argument; one yes is enough. Above mostShapes the test is skipped and everything lands
        // in one cluster.
        for (const int one : qAsConst(m_shapes))
            for (const int other : qAsConst(m_shapes))
                if (one != other && (m_shapes.size() > mostShapes || holdsTogether(one, other)))
                    m_leader[leaderOf(one)] = leaderOf(other);
        keepGroupsWhole();

        std::map<int, QVector<int>> clusters;
        for (const int shape : qAsConst(m_shapes))
            clusters[leaderOf(shape)] += shape;
        Survey found;
        for (const auto& [leader, shapes] : clusters) {
            // One drawn or solid shape takes its whole cluster along, texts included. In other
            // clusters the texts go free, and panels and rules are spent.
            if (isFigure(shapes)) {
                found.objects += objectOf(m_content, outermost(shapes));
                continue;
            }
            for (const int shape : shapes)
                (m_roles[shape] == Role::Text ? found.texts : found.spent) += shape;
        }
        // In a figure the group already stands for its members through outermost; elsewhere its
        // own index would be lost. first() is fine here, as a group opens only with a text in it.
        for (const int group : qAsConst(m_opened))
            if (!isFigure(clusters[leaderOf(membersOf(group).first())]))
                found.spent += group;
        sortByRows(found.objects, [](const SlideObject& object) { return object.box; });
        return found;
    }

private:
    // Solid: pictures, tables and the like. Drawn: arrows, connectors, frames and other shapes that mean something.
    enum class Role { Text, Panel, Rule, Solid, Drawn };

    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }

    QVector<int> membersOf(int group) const { return m_content.membersOf(group); }

    // Texts in several boxes with a fill may be joined by lines that a description doesn't tell of.
    bool opensUp(int group, const QVector<int>& members) const
    {
        const auto count = [&](auto holds) {
            return std::count_if(members.begin(), members.end(), [&](int shape) { return holds(at(shape)); });
        };
        // Numerals don't count as filled boxes: a group with painted "1" and "2" and one painted
        // sentence opens, one with two painted sentences stays whole.
        return at(group).rotation == 0 && count([](auto& shape) { return shape.hasText(); }) > 0 &&
               count([](auto& shape) { return shape.kind != Kind::Text && shape.kind != Kind::Line; }) == 0 &&
               count([](auto& shape) { return shape.hasText() && shape.isPainted && !isNumeral(shape.text()); }) <= 1 &&
               count([](auto& shape) { return !shape.hasText() && shape.kind == Kind::Text; }) <= 2;
    }

    bool isPlainText(int shape) const
    {
        const QVector<SlideLine>& lines = at(shape).lines;
        const auto code = std::count_if(lines.begin(), lines.end(), [](auto& line) { return isMonospaced(line.face); });
        // remainder brings a turn of 358 degrees to -2, which counts as upright. Text that is
        // turned by 5 or more, or mostly monospaced, becomes Solid and so makes a figure.
        const double turn = std::abs(std::remainder(at(shape).rotation, 360));
        return at(shape).hasText() && turn < 5 && code * 2 <= lines.size();
    }

    // A rule runs along what it sets off; a connector ends at it.
    bool isRule(int shape) const
    {
        const QRectF box = at(shape).bounds();
        if (std::min(box.width(), box.height()) > thin * m_scale)
            return false;
        const bool isLevel = box.width() > box.height();
        // Being thin, the shape has its ends close to these two corners, whichever way it was
        // drawn.
        const QRectF ends[] = {{box.topLeft(), QSizeF(0, 0)}, {box.bottomRight(), QSizeF(0, 0)}};
        for (const int other : m_shapes) {
            const QRectF there = at(other).seen();
            if (other == shape || at(other).kind == Kind::Line)
                continue;
            if (at(other).kind != Kind::Text && gapBetween(box, there) < touching * m_scale)
                return false;
            // Whether the line, if made longer, would run into the box: a level line at 100 points
            // at a box from 80 to 120, but an underline at 121 doesn't. Such a line with an end
            // near the box is a connector.
            const bool isInLine = isLevel ? there.top() + 2 < box.top() && box.bottom() < there.bottom() - 2
                                          : there.left() + 2 < box.left() && box.right() < there.right() - 2;
            if (at(shape).kind == Kind::Line && isInLine && shareIn(box, there) < 0.5 &&
                std::min(gapBetween(ends[0], there), gapBetween(ends[1], there)) < reachOfLine * m_scale)
                return false;
        }
        // With no text around there is nothing to set off, and the shape counts as drawn.
        return std::any_of(m_shapes.begin(), m_shapes.end(), [&](int other) { return at(other).hasText(); });
    }

    Role roleOf(int shape) const
    {
        if (at(shape).kind != Kind::Text && at(shape).kind != Kind::Line)
            return Role::Solid;
        if (at(shape).hasText())
            return isPlainText(shape) ? Role::Text : Role::Solid;
        if (isRule(shape))
            return Role::Rule;
        const QRectF box = at(shape).bounds();
        // Lines of mere signs don't count, so a shape behind a lone symbol stays Drawn. A line
        // without a box of its own is measured by the box of its shape.
        const bool carriesText = std::any_of(m_shapes.begin(), m_shapes.end(), [&](int other) {
            return std::any_of(at(other).lines.begin(), at(other).lines.end(), [&](const SlideLine& line) {
                return !hasOnlySigns(line.text) && shareIn(line.box.isEmpty() ? at(other).box : line.box, box) > 0.6;
            });
        });
        return at(shape).kind == Kind::Text && carriesText ? Role::Panel : Role::Drawn;
    }

    // Tells a mark that sits on the words from one that lies in an empty part of the text's box.
    bool meetsLine(int text, const QRectF& box) const
    {
        return std::any_of(at(text).lines.begin(), at(text).lines.end(),
                           [&](const SlideLine& line) { return shareIn(box, line.box) > 0.2; });
    }

    // Asks from the side of the first shape only, so the answer may change when the two are
    // swapped.
    bool holdsTogether(int one, int other)
    {
        const QRectF box = at(one).seen(), there = at(other).seen();
        const double gap = gapBetween(box, there) / m_scale;
        // A list is likely the slide's own text, so it takes more to pull it into a figure: an
        // arrow beside it isn't enough, it must lie within the list and on one of its lines.
        const bool isList = m_roles[other] == Role::Text && !at(other).isPainted &&
                            (!at(other).placeholder.isEmpty() || at(other).lines.size() > 3);
        switch (m_roles[one]) {
        case Role::Drawn:
            return isList ? shareIn(box, there) > 0.9 && meetsLine(other, box)
                          : gap < (at(one).kind == Kind::Line ? reachOfLine : reachOfArrow);
        case Role::Solid: {
            // What a picture hides was there before, and is none of it.
            const bool hides = at(one).kind == Kind::Picture && m_roles[other] == Role::Text && other < one;
            const double within = hides ? 0 : shareIn(there, box);
            if (isList)
                return within > 0.6;
            // Two solids join at a slight overlap, a tenth for instance, while a text with a fifth
            // of itself in a picture stays free. Taking the larger share lets a small shape inside
            // a large one count from either side.
            return std::max(within, shareIn(box, there)) > (m_roles[other] == Role::Solid ? 0.08 : 0.3) ||
                   (gap < touching && at(one).hasText() && at(other).isPainted);
        }
        case Role::Panel:
            // A list on a panel is left out, or the background of a text would tie it to whatever
            // else lies there.
            return !isList && shareIn(there, box) > 0.5;
        case Role::Rule:
            return gap < touching && m_roles[other] != Role::Text;
        case Role::Text:
            return at(one).isPainted && !isList && shareIn(there, box) > 0.5;
        }
        return false;
    }

    // Follows the leaders up to the shape that leads itself and shortens the path on the way.
    // Clusters are merged by changing the entry of such a top shape; changing another's would tear
    // its branch off.
    int leaderOf(int shape)
    {
        while (m_leader[shape] != shape)
            shape = m_leader[shape] = m_leader[m_leader[shape]];
        return shape;
    }

    // Counts on the members standing right behind their group, so that group + 1 is one of them.
    // If one member belongs to a figure, the others follow it there.
    void keepGroupsWhole()
    {
        for (const int group : qAsConst(m_opened))
            for (const int member : membersOf(group))
                m_leader[leaderOf(member)] = leaderOf(group + 1);
    }

    // Boxes within boxes say what contains what.
    bool isFigure(const QVector<int>& shapes)
    {
        // Three filled boxes with words make a figure, two don't, and numerals aren't counted.
        int boxes = 0;
        for (const int shape : shapes) {
            if (m_roles[shape] == Role::Solid || m_roles[shape] == Role::Drawn)
                return true;
            boxes += m_roles[shape] == Role::Text && at(shape).isPainted && !isNumeral(at(shape).text());
        }
        return boxes > 2;
    }

    QVector<int> outermost(const QVector<int>& shapes) const
    {
        // Members give way to their group, listed once, so an opened group is described as the one
        // object it is on the slide.
        QVector<int> found;
        for (const int shape : shapes)
            if (const int top = at(shape).group < 0 ? shape : at(shape).group; !found.contains(top))
                found += top;
        return found;
    }

    const SlideContent& m_content;
    const double m_scale;
    QVector<int> m_shapes;
    QVector<int> m_opened; // groups whose members are among the shapes
    QHash<int, Role> m_roles;
    QVector<int> m_leader;
};

} // namespace

Survey survey(const SlideContent& content, const QVector<int>& shapes)
{
    return Surveyor(content, shapes).run();
}

void sortAsRead(const SlideContent& content, QVector<int>& shapes)
{
    // A frame that lies around another text says little about where its own words are.
    sortByRows(shapes, [&, all = shapes](int shape) {
        const SlideShape& one = content.shapes[shape];
        // Searches the copy, as the list itself is being rearranged while this runs.
        const bool holdsOther = std::any_of(all.begin(), all.end(), [&](int other) {
            return other != shape && shareIn(content.shapes[other].box, one.box) > 0.7;
        });
        return holdsOther ? one.seen() : one.box;
    });
}

// Turns texts listed column by column into rows across the objects: with a1, a2 under the first
// and b1, b2 under the second, the result is a1, b1, a2, b2. Words below their objects are tried
// first, then words above. If neither fits, the texts keep their order.
void sortByObjects(const SlideContent& content, const QVector<SlideObject>& objects, QVector<int>& texts)
{
    for (const Side side : {Side::Below, Side::Above}) {
        QVector<QVector<int>> columns(objects.size());
        // Stops at the first text without an object; the columns are then half filled, but
        // isComplete keeps them from being used.
        const bool isComplete = std::all_of(texts.begin(), texts.end(), [&](int text) {
            const int object = objectAt(content.shapes[text].seen(), side, objects);
            if (object >= 0)
                columns[object] += text;
            return object >= 0;
        });
        const auto isLikeFirst = [&](const QVector<int>& column) { return column.size() == columns.first().size(); };
        // Columns of unequal length, among them an object with no text, give no clear rows. The
        // check for empty texts also keeps first() below from being called when there are no
        // columns.
        if (!isComplete || texts.isEmpty() || !std::all_of(columns.begin(), columns.end(), isLikeFirst))
            continue;
        // Safe to empty only now, when the columns hold all the indexes.
        texts.clear();
        for (int rank = 0; rank < columns.first().size(); ++rank)
            for (const QVector<int>& column : qAsConst(columns))
                texts += column[rank];
        return;
    }
}
