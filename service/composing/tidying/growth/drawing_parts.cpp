/*
 * Picks one bunch of neighbouring shapes on a slide and enlarges it, boxes and letters together,
 * about a point that stays where it is. Candidates come from groupings by gaps, with the whole
 * drawing as the last one. Each is measured for the room around it, and the one with the greatest
 * gain in letters wins. Measuring only fills in the candidate; boxes, insets, letters and heights
 * are written in the last step alone, once a winner is known.
 */
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/letters/room_for_letters.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

constexpr double leastGrown = 1.2; // nobody sees less
constexpr double mostGrown = 1.8;
constexpr double goodLetters = 36; // points, on a slide of the usual size

// Shapes that stand together, such as a list with its signs.
struct Part {
    QVector<int> shapes; // without the members of groups
    QRectF box;
    double by = 1;
    QPointF fixed;   // the point that stays, in shares of the box
    int letters = 0; // in Latin ones
    // Weighs growth by how many letters share in it: 80 letters at 1.5 give 40, 150 at 1.2 only
    // 30. A part that grow() turned down keeps by at 1 and so gains nothing.
    double gain() const { return (by - 1) * letters; }
};

class PartGrower
{
public:
    PartGrower(Drawing& drawing, Heights& heights)
        : m_drawing(drawing)
        , m_heights(heights)
        , m_room(drawing)
    {
        // Members of groups are left out because the group stands for them: boxOf() takes in their
        // boxes, and topOf() leads from a member's text to it.
        for (const int shape : drawing.body)
            if (drawing.at(shape).group < 0 && !drawing.at(shape).isHidden && !holdsSeveral(shape))
                m_shapes += shape;
    }

    bool run(double gained)
    {
        Part best;
        for (Part& part : parts()) {
            grow(part);
            if (part.gain() > best.gain())
                best = part;
        }
        if (best.by < leastGrown || best.gain() <= gained)
            return false;
        take(best);
        return true;
    }

private:
    // A panel with texts and signs of its own: they grow within it.
    bool holdsSeveral(int shape) const
    {
        return isPanel(m_drawing.at(shape)) &&
               std::count_if(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
                   return m_drawing.topOf(other) != shape && m_drawing.isSeen(other) && !m_drawing.isLine(other) &&
                          shareIn(m_drawing.shownBox(other), m_drawing.boxes[shape]) > 0.8;
               }) > 1;
    }

    QRectF boxOf(int shape) const
    {
        QRectF box = m_drawing.shownBox(shape);
        for (const int member : m_drawing.body)
            if (m_drawing.at(member).group == shape && m_drawing.isSeen(member))
                box |= m_drawing.shownBox(member);
        return m_drawing.isLine(shape) ? grown(box, 0.5) : box;
    }

    // By gaps that are clearly smaller than those around them.
    QVector<Part> parts() const
    {
        constexpr int most = 60;
        constexpr double clearer = 1.3;
        constexpr double least = 4; // points
        const int count = m_shapes.size();
        if (count > most)
            return {};
        QVector<QRectF> boxes;
        for (const int shape : m_shapes)
            boxes += boxOf(shape);
        QVector<Part> parts;
        // partOf holds a part's number for each shape: {0, 0, 1} makes two parts, the first with
        // two shapes and the box around both.
        const auto add = [&](const QVector<int>& partOf) {
            QMap<int, Part> all;
            for (int i = 0; i < count; ++i) {
                all[partOf[i]].shapes += m_shapes[i];
                all[partOf[i]].box |= boxes[i];
            }
            parts += all.values().toVector();
        };
        for (const QVector<int>& partOf : groupingsOf(boxes, clearer, least * m_drawing.scale))
            add(partOf);
        add(QVector<int>(count)); // all of them together
        return parts;
    }

    // As far as there is room, and below the headline. Not when the same letters stand elsewhere, too.
    void grow(Part& part) const
    {
        constexpr double leastOfAll = 0.35; // letters
        double largest = 0;
        int all = 0, texts = 0;
        QSet<int> within, others; // sizes
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = m_drawing.at(shape);
            if (!one.hasText() || one.isHidden)
                continue;
            const bool isPart = part.shapes.contains(m_drawing.topOf(shape));
            const int letters = widthOf(one.text());
            all += letters;
            (isPart ? within : others).insert(int(std::lround(one.size())));
            // One text that must keep its size holds back the whole part, since its shapes grow by
            // one factor. Leaving here keeps by at 1, so the letters counted so far do no harm.
            if (isPart && (m_drawing.parted.contains(shape) || m_drawing.order.mayNotGrow(idOf(one.node))))
                return;
            if (isPart) {
                ++texts;
                part.letters += letters;
                largest = std::max(largest, one.size() * m_drawing.growth);
            }
        }
        // Sizes were rounded to whole points, so 17.6 and 18.4 count as the same. If one of them
        // also stands outside the part, growing would set equals apart. Of 100 letters in all, the
        // part must hold 35.
        if (texts < 2 || part.letters < leastOfAll * all || within.intersects(others))
            return;
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        // Letters that now stand at 24 points may grow 36 / 24 = 1.5 times on a slide of scale 1.
        // A headline of 30 points cuts that to 0.9 * 30 / 24 = 1.125.
        double most = std::min({mostGrown, goodLetters * m_drawing.scale / largest,
                                m_drawing.largestGrowthOf(part.shapes) / m_drawing.growth});
        if (headline > 0)
            most = std::min(most, 0.9 * headline / largest);

        const QRectF box = part.box, reach = m_drawing.betweenDecksMargins(m_room.around(part.shapes, box), box);
        // Room on one side counts against the share of the box that grows towards it. With 30
        // points free on the left, a box 200 wide that stays at its middle may grow 1 + 30 / 100 =
        // 1.3 times.
        const auto growthIn = [](double room, double length) { return length > 0 ? 1 + room / length : mostGrown; };
        for (const double x : {0.0, 0.5, 1.0})
            for (double y = 0; y < 1.01; y += 0.1) {
                const double by = std::min({most, growthIn(box.left() - reach.left(), x * box.width()),
                                            growthIn(reach.right() - box.right(), (1 - x) * box.width()),
                                            growthIn(box.top() - reach.top(), y * box.height()),
                                            growthIn(reach.bottom() - box.bottom(), (1 - y) * box.height())});
                // The left edge is tried first and kept unless the middle or the right gives over
                // 0.05 more: 1.33 does not beat 1.30, 1.36 does.
                if (by > part.by + (x == 0 ? 0 : 0.05)) {
                    part.by = by;
                    part.fixed = {x, y};
                }
            }
    }

    // Lines below each other come out in one size, unless one of them would become smaller than it was.
    double levelOf(const Part& part, int shape) const
    {
        constexpr double alike = 1.3;
        const SlideShape& one = m_drawing.at(shape);
        double least = one.size();
        for (const int other : qAsConst(m_drawing.body))
            if (const SlideShape& next = m_drawing.at(other);
                next.hasText() && !next.isHidden && part.shapes.contains(m_drawing.topOf(other)) &&
                next.lines.size() == 1 && one.lines.size() == 1 && alike * next.size() > one.size() &&
                std::abs(m_drawing.letters[other].left() - m_drawing.letters[shape].left()) < 0.2 * one.size())
                least = std::min(least, next.size());
        // With growth at 1, a line of 20 points over one of 16 gets 0.8, so at 1.5 both come out
        // at 24. At 1.2 it would fall to 19.2; the floor of 1 / 1.2 keeps it at 20.
        return std::max(least / one.size(), std::min(1.0, 1 / (part.by * m_drawing.growth)));
    }

    void take(const Part& part)
    {
        const QPointF stays(part.box.left() + part.fixed.x() * part.box.width(),
                            part.box.top() + part.fixed.y() * part.box.height());
        // Qt applies these from left to right: the fixed point goes to the origin, all is scaled,
        // and the point goes back.
        const QTransform move = QTransform::fromTranslate(-stays.x(), -stays.y()) *
                                QTransform::fromScale(part.by, part.by) *
                                QTransform::fromTranslate(stays.x(), stays.y());
        for (const int shape : part.shapes)
            m_drawing.place(shape, move.mapRect(m_drawing.boxes[shape]));
        const bool hasGroups = std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int shape) {
            return m_drawing.at(shape).group >= 0 && m_drawing.at(shape).hasText() &&
                   part.shapes.contains(m_drawing.topOf(shape));
        });
        for (const int shape : qAsConst(m_drawing.body)) {
            const SlideShape& one = m_drawing.at(shape);
            if (!part.shapes.contains(m_drawing.topOf(shape)) || !one.hasText())
                continue;
            if (one.group < 0) {
                const Inheritance inherited(m_drawing.slide, one.node);
                // The insets grow by the same factor as the box, or the words would get more than
                // their share of the width. A side without a value has 7.2 points, the default of
                // the format.
                for (const char* side : {"lIns", "rIns"}) { // lines break where they did
                    const pugi::xml_attribute inset = inherited.ofFrame(side);
                    set(textBodyOf(one.node).child("a:bodyPr"), side,
                        long(part.by * (inset ? inset.as_double() : 7.2 * emuPerPoint)));
                }
                m_drawing.raised[shape] *= part.by * levelOf(part, shape);
            }
            // grow() turns down a part with a text in parted, so a part that holds texts in groups
            // grows just once.
            if (hasGroups)
                m_drawing.parted.insert(shape); // the others' letters grow with their groups
            m_heights[idOf(one.node)] = m_drawing.letters[shape].height() + 0.6 * one.size();
        }
    }

    Drawing& m_drawing;
    Heights& m_heights;
    RoomForLetters m_room;
    QVector<int> m_shapes;
};

} // namespace

// gained has to be in the measure of Part::gain(), growth beyond 1 times letters, or the two
// cannot be compared.
bool Drawing::growPart(Heights& heights, double gained)
{
    return PartGrower(*this, heights).run(gained);
}
