/*
 * Rearranges the drawing on one slide so that it stands straighter, fills its room and can be
 * read. Positions are worked out in vectors that run parallel to the content's shapes; first rows
 * and columns, then the growth of the whole, then the letters, since each step starts from the
 * boxes the one before has left. Fills and inks go straight into the slide's nodes, while boxes
 * and letter sizes reach them at the very end, and not at all if nothing worth it has changed. The
 * caller gets the heights that raised texts need, by the ids of their nodes. A second function
 * prepares the reading that says which shapes belong to the drawing.
 */
#include "service/composing/tidying.h"

#include "service/composing/objects.h"
#include "service/composing/ownlook.h"
#include "service/matching/measure.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/points.h"

#include <QRegularExpression>

#include <map>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double clearance = 6;
constexpr double goodLetters = 21;
constexpr double goodHeading = 26;
constexpr double goodTitle = 54; // on covers
// Measured between centres, across the row, and multiplied by the slide's scale before use.
constexpr double nearlyInLine = 6;
constexpr double besideRow = 60;
constexpr double reachOfLine = 8;
// Not scaled, and the sum of both directions. Smaller shifts don't count as a change, but they are
// written along once something else does.
constexpr double leastMoved = 2;

// Share of the step between neighbours, less half the smallest gap, by which gaps may differ and
// still be evened out.
constexpr double unevenGaps = 0.4;
constexpr double mostGrown = 1.3; // of the drawing
constexpr double leastGrown = 1.05;
constexpr double leastMargin = 0.075; // of the page's height
constexpr double mostRaised = 1.7;    // of letters
// Below this factor a size is left alone rather than raised by a trifle.
constexpr double leastRaised = 1.06;

// A text, where its letters stand, and what lies around them.
struct Text {
    // Index into the content's shapes, not into m_body.
    int shape = 0;
    QRectF letters;
    // Already multiplied by the growth of the drawing, so factors from raising come on top.
    double size = 0;
    // "l", "ctr" or "r" decide which edge stays put when the letters widen; other values are
    // treated like "l".
    QString align;
    bool isBound = false; // its frame can be seen, or is a part of a group
    bool wraps = true;
    bool isLevel = true; // else its letters stand in columns
    QRectF reach;        // that it may take
    // Set by fits() for the factor it last accepted, and read by raise(). Nothing else fills it.
    QRectF place;        // that it takes with larger letters
};

// Holds the state of a single run. It keeps references to the slide and the order, so both must
// outlive it, and run() is meant to be called once, as the boxes aren't reset.
class Tidier
{
public:
    Tidier(SlideFile& slide, const TidyingOrder& order)
        : m_slide(slide)
        , m_order(order)
        , m_content(order.content)
        , m_page(QPointF(), order.content.size)
        , m_scale(order.content.scale())
        , m_raised(order.content.shapes.size(), 1)
    {
        // Filled for all shapes in their order, not just for the drawing, because texts must also
        // keep clear of what lies outside it.
        for (const SlideShape& shape : m_content.shapes) {
            m_boxes += shape.box;
            // Bounds handed in with the order win over the shape's own estimate.
            const QRectF letters = order.users.bounds.value(idOf(shape.node), shape.seen());
            m_letters +=
                is(shape.node, "mc:AlternateContent") ? shape.box : letters; // formulas are larger than they say
        }
        // A member of a group joins through its top shape, so a group and its members are in
        // m_body together. place() counts on that.
        for (int i = 0; i < m_content.shapes.size(); ++i)
            if (order.drawing.body.contains(topOf(i)))
                m_body += i;
    }

    // Empty if nothing has changed. An engaged but empty map means that things changed without a
    // letter being raised.
    std::optional<Heights> run()
    {
        // Alignment compares boxes of nearly equal size in points, so it comes before growth.
        // Raising needs the final boxes and m_area, which grow() sets even when it enlarges
        // nothing.
        align();
        grow();
        if (m_order.caution < keepsLetters)
            raiseLetters();
        // With |= both calls are made whatever has changed before; || would skip them.
        m_changes |= mendInks();
        m_changes |= colourPlainBoxes();
        if (!m_changes)
            return {};
        write();
        return m_heights;
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }
    // A negative group marks a shape that stands on the slide itself.
    int topOf(int shape) const { return at(shape).group < 0 ? shape : at(shape).group; }

    bool isLine(int shape) const { return at(shape).kind == Kind::Line; }

    // What can be seen of it, where it stands by now.
    QRectF shownBox(int shape) const
    {
        const SlideShape& one = at(shape);
        // The frame of a text without paint may be far larger than its words, so the words count
        // for overlaps and gaps.
        if (one.hasText() && !one.isPainted)
            return m_letters[shape];
        // The box of a shape that lies on its side is stored unturned; width and height change
        // places around the same centre.
        return liesOnSide(one) ? centredIn(m_boxes[shape], m_boxes[shape].size().transposed()) : m_boxes[shape];
    }

    // Both rectangles go through the same transform, so letters keep their relative place in the
    // frame. Moving one alone would break later gaps.
    void moveBy(int shape, const QTransform& move)
    {
        m_boxes[shape] = move.mapRect(m_boxes[shape]);
        m_letters[shape] = move.mapRect(m_letters[shape]);
    }

    // A top shape, with the members of a group.
    void place(int shape, const QRectF& box)
    {
        // Taken before the loop, which changes m_boxes[shape] itself: a top shape is its own
        // topOf() and moves along with its members.
        const QTransform move = transformBetween(m_boxes[shape], box);
        for (const int one : qAsConst(m_body))
            if (topOf(one) == shape)
                moveBy(one, move);
    }

    // -- rows and columns --------------------------------------------------------------------------------------------

    // What nearly stands in a row or column does so. All else keeps its place beside it, lines their ends.
    void align()
    {
        static const QRegularExpression bent("^(bent|curved)Connector");
        QVector<int> free; // of any shape below them
        QHash<int, int> carriers;
        for (const int shape : qAsConst(m_body)) {
            if (at(shape).group >= 0 || isLine(shape) || at(shape).isHidden)
                continue;
            // The smallest shape that is over 1.3 times as large and covers more than 80% of this
            // one. An icon of 40 by 40 on a card of 200 by 100 rides on the card, not on a panel
            // behind both.
            int carrier = -1;
            for (const int other : qAsConst(m_body))
                if (other != shape && at(other).group < 0 && !isLine(other) &&
                    areaOf(shownBox(other)) > 1.3 * areaOf(shownBox(shape)) &&
                    shareIn(shownBox(shape), shownBox(other)) > 0.8 &&
                    (carrier < 0 || areaOf(shownBox(other)) < areaOf(shownBox(carrier))))
                    carrier = other;
            if (carrier < 0)
                free += shape;
            else
                carriers[shape] = carrier;
        }
        // Only straight lines can follow.
        for (const int shape : qAsConst(m_body))
            if (isLine(shape) && at(shape).group < 0 &&
                (at(shape).rotation != 0 ||
                 QString(at(shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").value()).contains(bent)))
                return;
        // Kept for three uses: to tell how far carriers went, to find what the ends of lines
        // touched, and to undo it all if shapes collide.
        const QVector<QRectF> former = m_boxes, formerLetters = m_letters;
        // Columns are sought in the boxes that the rows have already moved.
        for (const bool isLevel : {true, false})
            alignRows(free, isLevel);

        const auto moved = [&](int shape) { return m_boxes[shape].center() - former[shape].center(); };
        for (auto rider = carriers.begin(); rider != carriers.end(); ++rider) {
            int carrier = rider.value();
            // Goes down to the lowest carrier, since that one was free to be aligned. The chain
            // ends because a carrier is always larger than its rider.
            while (carriers.contains(carrier))
                carrier = carriers[carrier];
            // Riders are shifted but not resized, even if the carrier got a new size: a card whose
            // centre went 3 points right takes its icon 3 points right.
            const QPointF by = m_boxes[carrier].center() - former[carrier].center();
            place(rider.key(), m_boxes[rider.key()].translated(by));
        }
        // Lines come last, as their ends need the final boxes of what they touch.
        for (const int shape : qAsConst(m_body))
            if (isLine(shape) && at(shape).group < 0)
                followEnds(shape, former);
        // All or nothing: one new overlap between free shapes undoes rows, columns, riders and
        // lines together.
        if (bringsTogether(free, former, formerLetters)) {
            m_boxes = former;
            m_letters = formerLetters;
        }
        for (const int shape : qAsConst(m_body))
            m_changes |= moved(shape).manhattanLength() >= leastMoved;
    }

    // Shapes that lie over each other, but didn't before.
    bool bringsTogether(const QVector<int>& shapes, const QVector<QRectF>& boxes, const QVector<QRectF>& letters) const
    {
        // The share of the smaller one that is covered: two boxes of 10 by 10 sharing a strip of 2
        // by 10 give 0.2. The lower bound of 1 keeps empty boxes from dividing by zero.
        const auto overlap = [](const QRectF& one, const QRectF& other) {
            return areaOf(one & other) / std::max(1.0, std::min(areaOf(one), areaOf(other)));
        };
        const auto formerBox = [&](int shape) {
            return at(shape).hasText() && !at(shape).isPainted ? letters[shape] : boxes[shape];
        };
        // Each pair is looked at once. Overlaps that were there before are accepted, with 0.03 to
        // spare for small shifts.
        for (const int one : shapes)
            for (const int other : shapes)
                if (one < other &&
                    overlap(shownBox(one), shownBox(other)) > overlap(formerBox(one), formerBox(other)) + 0.03)
                    return true;
        return false;
    }

    // Works for rows and columns alike: "along" is the direction in which the shapes follow one
    // another, "across" the one in which they should agree.
    void alignRows(const QVector<int>& free, bool isLevel)
    {
        const auto along = [&](const QPointF& point) { return isLevel ? point.x() : point.y(); };
        const auto across = [&](const QPointF& point) { return isLevel ? point.y() : point.x(); };
        const auto length = [&](const QRectF& box) { return isLevel ? box.width() : box.height(); };
        // Takes a copy because it sorts. Of an even number it gives the upper middle value:
        // centres at 100 and 104 meet at 104. The values must not be empty.
        const auto median = [](QVector<double> values) {
            std::sort(values.begin(), values.end());
            return values[values.size() / 2];
        };
        const auto largestOf = [](const QVector<double>& values) {
            return *std::max_element(values.begin(), values.end());
        };
        QVector<int> open = free;
        // Largest first, so that the tolerance of areAlike() is a share of the largest shape in
        // the row.
        std::sort(open.begin(), open.end(), [&](int a, int b) { return areaOf(m_boxes[a]) > areaOf(m_boxes[b]); });
        QVector<int> settled;
        while (!open.isEmpty()) {
            const int first = open.takeFirst();
            // All are compared with the first, not with each other: around 100, both 95 and 105
            // belong to the row at scale 1.
            QVector<int> row{first};
            for (const int other : qAsConst(open))
                if (areAlike(first, other) &&
                    std::abs(across(m_boxes[first].center() - m_boxes[other].center())) < nearlyInLine * m_scale)
                    row += other;
            // A shape left alone here is out of "open" but not "settled", so it can still go along
            // beside another row.
            if (row.size() < 2 || at(first).rotation != 0)
                continue;
            for (const int one : qAsConst(row))
                open.removeOne(one);
            std::sort(row.begin(), row.end(),
                      [&](int a, int b) { return along(m_boxes[a].center()) < along(m_boxes[b].center()); });

            QVector<double> lines, widths, heights, gaps, centres, shifts;
            for (int i = 0; i < row.size(); ++i) {
                const QRectF& box = m_boxes[row[i]];
                lines += across(box.center());
                widths += box.width();
                heights += box.height();
                centres += along(box.center());
                // Subtracting one length from the distance of centres is enough, as the shapes are
                // nearly equally long. Overlapping neighbours give a negative gap.
                if (i > 0)
                    gaps += centres[i] - centres[i - 1] - length(box);
            }
            const double line = median(lines);
            // Painted texts all take the largest width and height of the row; others keep their
            // own size.
            const bool isFrame = at(first).kind == Kind::Text && at(first).isPainted;
            const auto [least, most] = std::minmax_element(gaps.begin(), gaps.end());
            // The two outermost centres stay, and the rest is spread between them. At least two
            // shapes are certain here, so it never divides by zero.
            const double step = (centres.last() - centres.first()) / (row.size() - 1);
            // Boxes 80 wide with centres at 0, 110 and 200 have gaps of 30 and 10 and a step of
            // 100. The difference of 20 is below 0.4 * (100 - 5) = 38, so the middle one goes to
            // 100. Two shapes, or shapes that touch, keep their distances.
            const bool isEven = row.size() > 2 && *least > 0 && *most - *least < unevenGaps * (step - *least / 2);
            for (int i = 0; i < row.size(); ++i) {
                const double centre = isEven ? centres.first() + i * step : centres[i];
                const QSizeF size = isFrame ? QSizeF(largestOf(widths), largestOf(heights)) : m_boxes[row[i]].size();
                const QPointF middle = isLevel ? QPointF(centre, line) : QPointF(line, centre);
                // Only the move along the row is noted; what stands beside the row doesn't follow
                // the move across it.
                shifts += centre - centres[i];
                place(row[i], {middle - QPointF(size.width(), size.height()) / 2, size});
            }
            settled += row;
            // Captions, icons and arrows along the row.
            QRectF band;
            for (const int one : qAsConst(row))
                band |= m_boxes[one];
            for (const int other : free) {
                // Measured from the row as it stands now. Shapes that a row has settled in this
                // direction aren't moved again as company.
                if (settled.contains(other) || gapBetween(band, shownBox(other)) > besideRow * m_scale)
                    continue;
                const double centre = along(shownBox(other).center());
                int after = 0;
                while (after < row.size() && centres[after] < centre)
                    ++after;
                // Finds the two neighbours by their former centres. Before the first or after the
                // last, both indices become the same, and the shape takes over the shift of that
                // end.
                const int before = std::max(0, after - 1);
                after = std::min(after, row.size() - 1);
                // A caption at 55 between centres 0 and 110, with shifts of 0 and -10, has a share
                // of 0.5 and moves by -5. The lower bound covers centres that coincide.
                const double share =
                    after == before ? 0 : (centre - centres[before]) / std::max(1.0, centres[after] - centres[before]);
                const double by = shifts[before] + share * (shifts[after] - shifts[before]);
                place(other, m_boxes[other].translated(isLevel ? by : 0, isLevel ? 0 : by));
            }
        }
    }

    // The tolerance is a share of the first shape's size, so the order of arguments matters:
    // beside a width of 100, 93 is alike and 92 is not. Whether the first is turned is for the
    // caller to check.
    bool areAlike(int one, int other) const
    {
        constexpr double tolerance = 0.08;
        const QSizeF size = m_boxes[one].size(), there = m_boxes[other].size();
        return at(one).kind == at(other).kind && at(one).hasText() == at(other).hasText() &&
               at(one).isPainted == at(other).isPainted && at(other).rotation == 0 &&
               std::abs(size.width() - there.width()) < tolerance * size.width() &&
               std::abs(size.height() - there.height()) < tolerance * size.height();
    }

    void followEnds(int line, const QVector<QRectF>& former)
    {
        const pugi::xml_node frame = frameOf(at(line).node);
        const QRectF box = former[line];
        // A single flip makes the line rise from bottom left to top right; two flips cancel out
        // for the diagonal, just like none.
        const bool isFlipped = frame.attribute("flipH").as_bool() != frame.attribute("flipV").as_bool();
        const QPointF ends[] = {isFlipped ? box.bottomLeft() : box.topLeft(),
                                isFlipped ? box.topRight() : box.bottomRight()};
        QPointF moved[2];
        bool isHeld[2] = {false, false};
        for (int end = 0; end < 2; ++end) {
            // An end farther than this from any shape hangs free. Within it, the nearest shape
            // holds the end.
            double nearest = reachOfLine * m_scale;
            for (const int shape : qAsConst(m_body)) {
                if (at(shape).group >= 0 || isLine(shape))
                    continue;
                // Against the former boxes, since the present ones may already have moved away
                // from the line.
                const double gap = gapBetween({ends[end], QSizeF(0, 0)}, former[shape]);
                if (gap >= nearest)
                    continue;
                nearest = gap;
                isHeld[end] = true;
                // The end keeps its relative place on the shape, even when that was resized: on
                // the right edge of a box that widens from 80 to 90 around its centre, it moves by
                // 5.
                moved[end] = transformBetween(former[shape], m_boxes[shape]).map(ends[end]) - ends[end];
            }
        }
        // With one end held, the whole line is shifted by that end's move, so its length and slope
        // stay. With none held, both moves are zero.
        if (!isHeld[0] || !isHeld[1] || at(line).rotation != 0)
            moved[0] = moved[1] = isHeld[0] ? moved[0] : moved[1];
        const QPointF from = ends[0] + moved[0], to = ends[1] + moved[1];
        // The ends may come in either order, but a QRectF needs its smaller coordinates first.
        place(line, QRectF(QPointF(std::min(from.x(), to.x()), std::min(from.y(), to.y())),
                           QPointF(std::max(from.x(), to.x()), std::max(from.y(), to.y()))));
    }

    // -- the drawing as a whole --------------------------------------------------------------------------------------

    void grow()
    {
        QRectF used;
        // Groups are left out since their members are counted, and what hangs over the page's edge
        // doesn't take part in the measure.
        for (const int shape : qAsConst(m_body))
            if (at(shape).kind != Kind::Group && !at(shape).isHidden)
                used |= grown(shownBox(shape), 0.1) & m_page; // lines have no area
        // The margin comes from the height on all four sides: on a page 540 high it is 40.5
        // points.
        const QRectF room = m_order.room & grown(m_page, -leastMargin * m_page.height());
        // Must be set before the returns below: reachOf() starts from it even when the drawing
        // doesn't grow.
        m_area = room | used;
        if (used.isEmpty())
            return;
        // One factor for both directions, so nothing is distorted. A drawing of 640 by 250 in a
        // room of 800 by 400 could grow by 1.25 and 1.6; it takes 1.25.
        const double by = std::min({room.width() / used.width(), room.height() / used.height(), mostGrown});
        // This also catches factors below 1: a drawing too large for its room isn't shrunk.
        if (by < leastGrown)
            return;
        // As near to where it is as the room allows.
        QRectF box = centredIn(used, used.size() * by);
        // std::clamp needs its lower bound not above the upper one; std::max sees to that when
        // rounding makes the box a hair wider than the room.
        box.moveLeft(std::clamp(box.left(), room.left(), std::max(room.left(), room.right() - box.width())));
        box.moveTop(std::clamp(box.top(), room.top(), std::max(room.top(), room.bottom() - box.height())));
        const QTransform whole = transformBetween(used, box);
        for (const int shape : qAsConst(m_body))
            moveBy(shape, whole);
        // From here on, sizes of letters read from the content must be multiplied by this.
        m_grown = by;
        m_changes = true;
    }

    // -- letters -----------------------------------------------------------------------------------------------------

    void raiseLetters()
    {
        // Texts of one kind are raised by the same factor or not at all, so equal sizes stay
        // equal. Sizes are rounded to whole points first.
        std::map<std::pair<int, bool>, QVector<Text>> kinds; // by size; letters on cards apart
        // A full turn counts as none: the remainder of 360 is 0. Turned texts are left out, as
        // reaches and places are upright rectangles.
        for (const int shape : qAsConst(m_body))
            if (const SlideShape& one = at(shape); one.hasText() && one.kind == Kind::Text && !one.isHidden &&
                                                   std::abs(std::remainder(one.rotation, 360)) < 1)
                kinds[{int(std::lround(one.size())), one.isPainted}] += textOf(shape);
        for (auto& [kind, texts] : kinds)
            for (Text& text : texts)
                text.reach = reachOf(text);
        const double heading = m_order.drawing.isCover() ? goodTitle : goodHeading;
        double largest = heading * m_scale;
        // From the largest size down, because "largest" caps what follows: smaller letters can't
        // overtake larger ones.
        for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind) {
            const double size = kind->first.first * m_grown;
            // A single kind isn't a heading, however large it is.
            const bool isHeading = kind == kinds.rbegin() && kinds.size() > 1;
            const double wanted = std::min(largest, (isHeading ? heading : goodLetters) * m_scale);
            // Letters of 14 points that want 21 start at a factor of 1.5 and try 1.46, 1.42 and so
            // on. If they are larger than wanted, the factor is below 1 and the loop doesn't run.
            double by = std::min(mostRaised, wanted / size);
            // One text that doesn't fit holds back its whole kind. When the loop breaks, the last
            // round has set the place of every text for just this factor.
            for (; by >= leastRaised; by -= 0.04)
                if (std::all_of(kind->second.begin(), kind->second.end(), [&](Text& text) { return fits(text, by); }))
                    break;
            if (by < leastRaised) {
                // Letters that stay as they are still limit the smaller kinds.
                largest = std::min(largest, size);
                continue;
            }
            largest = std::min(largest, size * by);
            for (const Text& text : qAsConst(kind->second))
                raise(text, by);
            m_changes = true;
        }
    }

    // Such texts are treated as bound: a turned group or one within another can't be resized by
    // the plain mapping from box to box that write() uses.
    bool isDeepInGroup(int shape) const
    {
        return at(shape).group >= 0 &&
               (at(at(shape).group).rotation != 0 || at(shape).node.parent() != at(at(shape).group).node);
    }

    Text textOf(int shape) const
    {
        const SlideShape& one = at(shape);
        const Inheritance inherited(m_slide, one.node);
        Text text;
        text.shape = shape;
        text.letters = m_letters[shape];
        text.size = one.size() * m_grown;
        // Needs at least one line, which is why callers ask hasText() first.
        text.align = inherited.ofParagraph(one.lines.first().paragraph, "algn").as_string("l");
        text.isBound = one.isPainted || isDeepInGroup(shape);
        // Without the attribute, pugixml gives an empty value, which means level text.
        text.isLevel = QStringList{"", "horz"}.contains(inherited.ofFrame("vert").value());
        text.wraps = qstrcmp(inherited.ofFrame("wrap").value(), "none") != 0;
        return text;
    }

    QRectF withoutInsets(int shape, const QRectF& box) const
    {
        const Inheritance inherited(m_slide, at(shape).node);
        // The attributes are in EMU: 91440 become 7.2 points. Without one, the format's usual
        // inset holds.
        const auto inset = [&](const char* name, double usual) {
            const pugi::xml_attribute found = inherited.ofFrame(name);
            return found ? found.as_double() / emuPerPoint : usual;
        };
        const double by = at(shape).group < 0 ? 1 : m_grown; // within groups they grow along
        return box.adjusted(by * inset("lIns", 7.2), by * inset("tIns", 3.6), -by * inset("rIns", 7.2),
                            -by * inset("bIns", 3.6));
    }

    // What is free around the letters.
    QRectF reachOf(const Text& text) const
    {
        const double margin = clearance * m_scale;
        const QRectF& letters = text.letters;
        // The frame stays, so the neighbours don't matter, just the space inside.
        if (text.isBound) {
            const QRectF box = m_boxes[text.shape];
            const QString form =
                at(text.shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").as_string("rect");
            // In shapes with slanted or round edges the corners are of no use, so the middle 70%
            // count: of 100 by 60 remain 70 by 42.
            const bool isPlain = form == "rect" || form.endsWith("Rect") || form == "flowChartProcess";
            return withoutInsets(text.shape, isPlain ? box : centredIn(box, box.size() * 0.7));
        }
        QRectF reach = m_area;
        // Goes through all shapes of the slide, not only m_body. Each one cuts the reach down
        // further.
        for (int other = 0; other < m_content.shapes.size(); ++other) {
            const SlideShape& one = at(other);
            const QRectF box = shownBox(other);
            if (other == text.shape || one.kind == Kind::Group || one.isHidden ||
                !(one.hasText() || one.isPainted || one.kind != Kind::Text))
                continue;
            if (one.kind == Kind::Line && std::min(box.width(), box.height()) > margin)
                continue; // it crosses its box somewhere
            // The text lies on this shape and must stay within it, a little away from its edges.
            if (shareIn(letters, box) > 0.8) {
                reach &= grown(box, -margin * 0.7);
                continue;
            }
            const double gap = gapBetween(letters, box);
            if (gap <= 0) { // it reaches no further into that
                const QPointF towards = box.center() - letters.center();
                // Offsets are weighed against the size of the letters. For letters of 200 by 20
                // and a centre 60 to the right and 15 below, 60 * 20 is less than 15 * 200, so the
                // obstacle lies below and the bottom edge is held.
                if (std::abs(towards.x()) * letters.height() > std::abs(towards.y()) * letters.width())
                    towards.x() > 0 ? reach.setRight(std::min(reach.right(), letters.right()))
                                    : reach.setLeft(std::max(reach.left(), letters.left()));
                else
                    towards.y() > 0 ? reach.setBottom(std::min(reach.bottom(), letters.bottom()))
                                    : reach.setTop(std::max(reach.top(), letters.top()));
                continue;
            }
            // A neighbouring text may grow as well, so each takes at most 35% of the gap: of 20
            // points both take 7, and 6 remain between them.
            const double kept = one.hasText() && !one.isPainted ? gap * 0.65 : std::min(margin, gap);
            reach = without(reach, grown(box, kept), letters);
        }
        // However much was cut off, the present place of the letters stays part of the reach.
        return reach | letters;
    }

    // The side of the obstacle on which the letters stand; the larger one, if there are two.
    static QRectF without(const QRectF& area, const QRectF& obstacle, const QRectF& letters)
    {
        if (!area.intersects(obstacle))
            return area;
        QRectF best;
        // The strips left of, above, right of and below the obstacle, of full height or width.
        // With an area of 400 by 300 and an obstacle from (200, 100), letters near the top left
        // could have 200 by 300 or 400 by 100; they get the first.
        for (const QRectF& part : {QRectF(area.topLeft(), QPointF(obstacle.left(), area.bottom())),
                                   QRectF(area.topLeft(), QPointF(area.right(), obstacle.top())),
                                   QRectF(QPointF(obstacle.right(), area.top()), area.bottomRight()),
                                   QRectF(QPointF(area.left(), obstacle.bottom()), area.bottomRight())})
            if (part.width() > 0 && part.height() > 0 && grown(part, 0.5).contains(letters) &&
                areaOf(part) > areaOf(best))
                best = part;
        // If no strip holds the letters, they may not spread at all.
        return best.isNull() ? letters : best;
    }

    // Counts the rows after wrapping at a factor "by" over the present size, paragraph by
    // paragraph.
    int rowsOf(const Text& text, double width, double by)
    {
        int rows = 0;
        for (const SlideLine& line : at(text.shape).lines) {
            const double size = std::max(1.0, line.size * m_grown) * by * m_order.caution;
            const Measure::Text& measured = m_measure.of(line.text, {line.face, {}, line.bold});
            // Widths are measured in units of the letters' size: 210 points less a margin of 10,
            // at size 20, leave 10. A caution above 1 makes letters count as larger, so lines
            // break sooner.
            rows += text.wraps ? measured.linesIn((width - line.margin) / size) : 1;
        }
        return rows;
    }

    bool fits(Text& text, double by)
    {
        // Texts in columns never fit, and so they keep all texts of their kind at the present
        // size.
        if (!text.isLevel)
            return false;
        const QRectF& letters = text.letters;
        const QRectF box = m_boxes[text.shape];
        const double inset = 7.2;
        // The width in which the text wraps now, and at least that of its letters, should they
        // stick out.
        const double former = std::max(letters.width(), (text.wraps ? box.width() - 2 * inset : 0));
        const int rows = rowsOf(text, former * 1.01, 1);
        // The longest word, at the present size. A narrower width would break it in the middle.
        double widest = 0;
        for (const SlideLine& line : at(text.shape).lines)
            widest = std::max(widest,
                              m_measure.of(line.text, {line.face, {}, line.bold}).widestWord() * line.size * m_grown);
        // The room at both sides of where the letters are held.
        const double left = letters.left() - text.reach.left(), right = text.reach.right() - letters.right();
        // Centred letters spread to both sides alike, so the narrower side counts twice: with 30
        // on the left and 50 on the right, the width can grow by 60.
        const double most = letters.width() + (text.align == "ctr" ? 2 * std::min(left, right)
                                               : text.align == "r" ? left
                                                                   : right);
        const double needed = letters.width() * by * m_order.caution;
        QVector<double> widths;
        // As many rows as lines means that nothing wraps now, and it should stay so: the sole
        // width tried holds the enlarged text in full.
        if (rows == at(text.shape).lines.size())
            widths = {needed + 1}; // no line is broken
        else
            widths = {std::min(former, most), std::min(most, former * 1.2), std::min(most, former * 1.45)};
        for (const double width : qAsConst(widths)) {
            if (width > most + 0.5 || widest * by > width)
                continue;
            const int now = rowsOf(text, width * 1.01, by);
            // One row more is accepted, or 30% more in long texts: 2 may become 3, and 10 may
            // become 13.
            if (now > std::max(rows + 1, int(1.3 * rows)))
                continue; // a tower
            // Scales with the letters and with the number of rows: 40 points in 2 rows, raised by
            // 1.5 into 3 rows, need 40 * 1.5 * 3 / 2 = 90.
            const double height = letters.height() * by * now / std::max(1, rows);
            if (height > text.reach.height())
                continue;
            QRectF place(0, 0, width, height);
            place.moveTop(letters.top());
            // The edge at which the text is anchored stays where it is, so the text grows away
            // from it, until the clamp below pushes it back into its reach.
            const QString anchor = Inheritance(m_slide, at(text.shape).node).ofFrame("anchor").as_string("t");
            if (anchor == "ctr")
                place.moveTop(letters.center().y() - height / 2);
            else if (anchor == "b")
                place.moveBottom(letters.bottom());
            place.moveTop(
                std::clamp(place.top(), text.reach.top(), std::max(text.reach.top(), text.reach.bottom() - height)));
            place.moveLeft(letters.left());
            if (text.align == "ctr")
                place.moveLeft(letters.center().x() - width / 2);
            else if (text.align == "r")
                place.moveRight(letters.right());
            text.place = place;
            return true;
        }
        return false;
    }

    // Takes a copy of the text, as its place is widened here. It must be one that fits() has
    // accepted at this factor.
    void raise(Text text, double by)
    {
        m_raised[text.shape] = by;
        const double height = text.isBound ? text.reach.height() : text.place.height();
        // The size already holds the drawing's growth. The allowance on top is a share of the
        // raised letters, smaller where a frame limits them.
        m_heights[idOf(at(text.shape).node)] = height + text.size * by * (text.isBound ? 0.2 : 0.6);
        // The frame of a bound text keeps its size; larger letters simply fill more of it.
        if (text.isBound)
            return;
        // A little more than the letters need: programs measure them differently.
        const double spare = 0.6 * text.size * by;
        // The spare width goes to the side where the letters end, so the edge they are aligned to
        // doesn't move. Centred text gets half on each side.
        text.place.adjust(text.align == "r"     ? -spare
                          : text.align == "ctr" ? -spare / 2
                                                : 0,
                          0,
                          text.align == "r"     ? 0
                          : text.align == "ctr" ? spare / 2
                                                : spare,
                          0);
        // The place is that of the letters, but m_boxes holds frames. Taking the insets off once
        // shows how wide they are, and the frame is then put that much outside the place.
        const QRectF inner = withoutInsets(text.shape, text.place);
        m_boxes[text.shape] =
            text.place.adjusted(text.place.left() - inner.left(), text.place.top() - inner.top(),
                                text.place.right() - inner.right(), text.place.bottom() - inner.bottom());
    }

    // -- colours -----------------------------------------------------------------------------------------------------

    QColor outlineOf(int shape) const
    {
        const pugi::xml_node node = shownForm(at(shape).node);
        const QColor own = m_order.inks.theme().fillIn(node.child("p:spPr").child("a:ln"));
        // The style's reference counts when the shape names no colour of its own for the line.
        // With neither, the result may be invalid, which isBlack() turns down.
        return own.isValid() ? own : m_order.inks.theme().colorIn(node.child("p:style").child("a:lnRef"));
    }

    static void paint(pugi::xml_node holder, const QString& ink)
    {
        // Old fills go first, since a shape or line may have just one.
        for (const char* fill : {"a:noFill", "a:solidFill", "a:gradFill"})
            holder.remove_child(fill);
        const pugi::xml_node made = appendMarkup(holder, "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>");
        // The format fixes the order of children: in a shape's properties the fill follows the
        // geometry, while in an outline, which has none, it comes first.
        const pugi::xml_node form =
            holder.child("a:prstGeom") ? holder.child("a:prstGeom") : holder.child("a:custGeom");
        if (form)
            holder.insert_move_after(made, form);
        else
            holder.prepend_move(made);
    }

    // Boxes that nobody has given a colour, black lines around white, take the deck's accent.
    bool colourPlainBoxes()
    {
        // Fewer such boxes are left as they are, and the black lines with them.
        constexpr int fewest = 3;
        constexpr int dark = 70;
        const Theme& theme = m_order.inks.theme();
        if (theme.isDark() || m_content.isDark())
            return false;
        // Dark and hardly coloured, on Qt's scale up to 255. A missing or fully transparent line
        // doesn't count as black.
        const auto isBlack = [](const QColor& color) {
            return color.isValid() && color.alpha() > 0 && qGray(color.rgb()) < dark && color.hsvSaturation() < dark;
        };
        QVector<int> boxes, lines;
        for (const int shape : qAsConst(m_body)) {
            const SlideShape& one = at(shape);
            if (one.kind == Kind::Line && isBlack(outlineOf(shape)))
                lines += shape;
            if (one.kind != Kind::Text || !one.hasText() || !one.isPainted || !isBlack(outlineOf(shape)))
                continue;
            const QColor fill = theme.fillOf(shownForm(one.node));
            // No fill, a transparent one and one that can hardly be told from white all count as
            // plain.
            if (!fill.isValid() || fill.alpha() == 0 || contrast(fill, Qt::white) < 1.05)
                boxes += shape;
        }
        if (boxes.size() < fewest)
            return false;
        const QString accent = m_order.inks.accentOn(theme.color("bg1"));
        // Black lines between the boxes take the accent too, but just on their outline.
        for (const int shape : boxes + lines) {
            pugi::xml_node properties = shownForm(at(shape).node).child("p:spPr");
            if (boxes.contains(shape))
                paint(properties, accent + " 85");
            pugi::xml_node outline = properties.child("a:ln");
            if (!outline) {
                outline = properties.append_child("a:ln");
                // The outline must stand before these, which are listed in the order the format
                // demands, so the first one found is the right place.
                for (const char* behind : {"a:effectLst", "a:effectDag", "a:scene3d", "a:sp3d", "a:extLst"})
                    if (const pugi::xml_node next = properties.child(behind)) {
                        properties.insert_move_before(outline, next);
                        break;
                    }
            }
            paint(outline, accent);
        }
        return true;
    }

    // Words that nobody can read, unless somebody has put them out of sight below others.
    bool mendInks()
    {
        // Contrasts below which letters are taken for unreadable.
        constexpr double lost = 1.3;
        constexpr double lostColour = 1.2;
        constexpr double pale = 3; // of greys
        bool hasOne = false;
        for (const int shape : qAsConst(m_body)) {
            const SlideShape& one = at(shape);
            if (!one.hasText() || one.kind != Kind::Text || std::any_of(m_body.begin(), m_body.end(), [&](int other) {
                    return other != shape && at(other).hasText() && shareIn(m_letters[shape], m_letters[other]) > 0.4;
                }))
                continue;
            const QColor ground =
                groundWithin(m_content, m_body, shape, m_order.inks.theme(), m_order.inks.groundOf(one.seen()));
            const Inheritance inherited(m_slide, one.node);
            // Without a known ground nothing can be judged, so an empty list skips the shape.
            for (const pugi::xml_node run :
                 ground.isValid() ? descendants(textBodyOf(one.node), "a:r") : std::vector<pugi::xml_node>()) {
                const QColor ink = inherited.inkOf(run, m_order.inks.theme());
                const bool isGrey = ink.hsvSaturationF() < 0.1 && ink.value() > 100 && ink.value() < 200;
                // A mid grey with a contrast of 2.5 is mended when all texts of its size look the
                // same, but left alone beside others in a different ink. Clearly coloured words
                // are given the most leeway.
                const double least = isGrey && !hasStrongerLetters(shape) ? pale
                                     : ink.hsvSaturationF() > 0.3         ? lostColour
                                                                          : lost;
                if (contrast(ink, ground) >= least)
                    continue;
                setFill(lettersOf(run), m_order.inks.readable(ink.name(), ground));
                hasOne = true;
            }
        }
        return hasOne;
    }

    // Pale words among others of their size are meant to step back.
    bool hasStrongerLetters(int shape) const
    {
        // Any different ink in the first line is enough, at a size less than one point apart. The
        // shape itself can't match, as its ink equals its own.
        return std::any_of(m_body.begin(), m_body.end(), [&](int other) {
            return at(other).hasText() && std::abs(at(other).size() - at(shape).size()) < 1 &&
                   at(other).lines.first().ink != at(shape).lines.first().ink;
        });
    }

    // -- the file ----------------------------------------------------------------------------------------------------

    void write()
    {
        for (const int shape : qAsConst(m_body)) {
            const SlideShape& one = at(shape);
            if (one.group >= 0 && one.hasText() && m_raised[shape] != 1 && !one.isPainted && !isDeepInGroup(shape)) {
                // Its measures are those of the group.
                const int group = one.group;
                // First back from the grown drawing to where the group stood on the page, then
                // from page to the group's own measures, by the pair of boxes known for this
                // member.
                const QRectF former = transformBetween(m_boxes[group], at(group).box).mapRect(m_boxes[shape]);
                setBox(one.node, transformBetween(one.box, boxOf(one.node)).mapRect(former));
                // Its own frame must now reach around the larger text; that waits until all
                // members are written.
                m_stretched.insert(group);
            }
            // Must come before the comparison below, so that the trimmed frame is the one written.
            if (one.group < 0 && one.hasText() && !one.isPainted)
                m_boxes[shape] = onPage(shape);
            // Members of groups aren't written here, as they follow the frame of their group.
            if (one.group < 0 && m_boxes[shape] != one.box) {
                if (one.kind == Kind::Text || one.kind == Kind::Line || one.kind == Kind::Picture)
                    setBox(one.node, m_boxes[shape]);
                else
                    moveObject(m_slide, m_content, {{shape}, one.box, {}}, m_boxes[shape]);
            }
            // A text raised by 1.2 in a drawing grown by 1.25 gets letters 1.5 times as large.
            // Members of groups and other kinds get just their raise here.
            const double by = m_raised[shape] * (one.group < 0 && one.kind == Kind::Text ? m_grown : 1);
            if (one.hasText() && std::abs(by - 1) > 0.001)
                scaleLetters(m_slide, one.node, by);
        }
        // After the loop, when all members have their final boxes, and once for each group however
        // many of its texts have grown.
        for (const int group : qAsConst(m_stretched))
            reachAroundMembers(at(group).node);
    }

    // The frame around letters, without what has grown over the page's edge. The letters stay where they are.
    QRectF onPage(int shape) const
    {
        QRectF box = m_boxes[shape];
        const Inheritance inherited(m_slide, at(shape).node);
        const QString align = inherited.ofParagraph(at(shape).lines.first().paragraph, "algn").as_string("l");
        const QString anchor = inherited.ofFrame("anchor").as_string("t");
        // How far the frame hangs over each edge of the page, and zero where it doesn't.
        const double left = std::max(0.0, -box.left()), right = std::max(0.0, box.right() - m_page.right());
        const double above = std::max(0.0, -box.top()), below = std::max(0.0, box.bottom() - m_page.bottom());
        const double sides = std::max(left, right), ends = std::max(above, below);
        // The edges of a turned frame aren't those seen on the page, so it isn't trimmed.
        if (at(shape).rotation != 0)
            return box;
        // Trims so that the line the letters hold on to stays. A centred frame that hangs over by
        // 10 on the right loses 10 on both sides; a left-aligned one loses them on the right
        // alone.
        box.adjust(align == "ctr" ? sides
                   : align == "r" ? left
                                  : 0,
                   anchor == "ctr" ? ends
                   : anchor == "b" ? above
                                   : 0,
                   align == "ctr" ? -sides
                   : align == "r" ? 0
                                  : -right,
                   anchor == "ctr" ? -ends
                   : anchor == "b" ? 0
                                   : -below);
        // A frame that would vanish keeps its full size instead.
        return box.width() > 0 && box.height() > 0 ? box : m_boxes[shape];
    }

    static void reachAroundMembers(const pugi::xml_node& group)
    {
        const pugi::xml_node frame = frameOf(group);
        const auto point = [&](const char* child, const char* x, const char* y) {
            return QPointF(frame.child(child).attribute(x).as_double(), frame.child(child).attribute(y).as_double()) /
                   emuPerPoint;
        };
        const QPointF extent = point("a:chExt", "cx", "cy");
        const QRectF inner(point("a:chOff", "x", "y"), QSizeF(extent.x(), extent.y()));
        // Starting from the present extent, the group can widen but never shrink.
        QRectF all = inner;
        for (const pugi::xml_node member : shapesIn(group))
            all |= boxOf(member);
        // The outer frame widens in the same ratio as the inner one: if 100 inside are 200 on the
        // page, 120 become 240. Changing just one of the two would rescale and shift all members.
        setBox(group, transformBetween(inner, boxOf(group)).mapRect(all));
        set(frame.child("a:chOff"), "x", emu(all.x()));
        set(frame.child("a:chOff"), "y", emu(all.y()));
        set(frame.child("a:chExt"), "cx", emu(all.width()));
        set(frame.child("a:chExt"), "cy", emu(all.height()));
    }

    SlideFile& m_slide;
    const TidyingOrder& m_order;
    const SlideContent& m_content;
    const QRectF m_page;
    const double m_scale;
    QVector<int> m_body;       // with the members of groups
    QVector<QRectF> m_boxes;   // of all shapes, as they will be
    QVector<QRectF> m_letters; // where they stand in these
    QVector<double> m_raised;  // letters, by so much more than the drawing
    QRectF m_area;             // room and drawing
    // Stays 1 if the drawing doesn't grow, so it can be multiplied in everywhere.
    double m_grown = 1;
    QSet<int> m_stretched; // groups, by texts that have grown
    bool m_changes = false;
    Measure m_measure;
    // By the id of the text's node; texts that weren't raised have no entry.
    Heights m_heights;
};

} // namespace

// Reduces a reading to what tidying may move. The shapes end up in the body as one single object,
// and the passages that played other parts are emptied.
Reading drawingOn(const SlideContent& content, const Reading& reading)
{
    Reading drawing = reading;
    // A cover has its title as part of the drawing, so the body is gathered anew from the shapes
    // that can go, without hidden ones, and from those of its objects.
    if (reading.isCover()) {
        drawing.body.clear();
        for (const int shape : shapesThatGo(content, withTitleInBody(content, reading), true))
            if (!content.shapes[shape].isHidden)
                drawing.body += shape;
        for (const SlideObject& object : reading.objects)
            drawing.body += object.shapes;
        // What is now in the body must leave the head, or a shape would belong to both.
        drawing.head.erase(std::remove_if(drawing.head.begin(), drawing.head.end(),
                                          [&](int shape) { return drawing.body.contains(shape); }),
                           drawing.head.end());
        drawing.title.clear();
    }
    for (Passages* texts : {&drawing.subtitle, &drawing.byline, &drawing.number, &drawing.lead, &drawing.note})
        texts->clear();
    drawing.items.clear();
    drawing.spent.clear();
    drawing.objects.clear();
    // An empty body gives no object at all, rather than one without shapes.
    if (!drawing.body.isEmpty())
        drawing.objects += objectOf(content, drawing.body);
    return drawing;
}

// Changes the slide in place. Without a value in the result, neither boxes nor colours were
// touched.
std::optional<Heights> tidy(SlideFile& slide, const TidyingOrder& order)
{
    return Tidier(slide, order).run();
}
