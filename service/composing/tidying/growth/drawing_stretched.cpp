/*
 * Stretches a drawing into the free room around it, with one scale for width and one for height,
 * and lets boxes take a share of the gaps between them as rims. Stretcher tries ever smaller rooms
 * and, within each, ever smaller rims until an attempt passes its tests; each attempt aims first,
 * which sets the transform that the measuring methods read. Drawing::stretch() runs it repeatedly
 * from one saved state to find the thinnest rims that still serve the letters.
 * Drawing::writeStretched() brings the groups concerned into the measure of the page.
 */
#include "service/composing/tidying/growth/stretcher.h"

#include "service/composing/tidying/growth/rims.h"
#include "service/composing/tidying/growth/ring.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double flat = 0.62; // height by width
constexpr double leastArea = 1.2, leastWithRims = 1.12;
constexpr double leastRim = 2;       // points
constexpr double aboveMiddle = 0.45; // of what is left

} // namespace

bool Stretcher::run(double ofRims)
{
    m_ofRims = ofRims;
    if (!collect())
        return false;
    for (const Part& part : qAsConst(m_parts))
        m_used |= part.box;
    const QRectF free = freeAround(m_used);
    if (free.isEmpty())
        return false;
    // Each side goes the same share of its way to the free edge: with 100 points free on the right
    // and 50 below, 0.8 takes 80 and 40.
    for (const double share : {1.0, 0.8, 0.6}) {
        const auto between = [&](double from, double to) { return from + share * (to - from); };
        const QRectF room(QPointF(between(m_used.left(), free.left()), between(m_used.top(), free.top())),
                          QPointF(between(m_used.right(), free.right()), between(m_used.bottom(), free.bottom())));
        if (takes(room))
            return true;
    }
    return false;
}

bool Stretcher::takes(const QRectF& room)
{
    for (const double share : {1.0, 0.5, 0.0}) {
        // rims() maps the boxes through m_all, so this aim at the whole room has to come first.
        // fills() aims again at what the rims leave.
        aimAt(room);
        m_rims = share > 0 ? share * m_ofRims * rims() : QSizeF(0, 0);
        // With ofRims at 0 the first two shares end here, and only the plain stretch is tried.
        if (share > 0 && m_rims.width() < leastRim * m_scale && m_rims.height() < leastRim * m_scale)
            continue;
        if (fills(room.adjusted(m_rims.width(), m_rims.height(), -m_rims.width(), -m_rims.height())))
            return true;
    }
    return false;
}

bool Stretcher::fills(const QRectF& room)
{
    const QRectF to = aimAt(room);
    const QRectF around = to.adjusted(-m_rims.width(), -m_rims.height(), m_rims.width(), m_rims.height());
    // The first two tests only measure, so move() is asked just when both have passed. With rims
    // 1.12 times the area will do, without them it takes 1.2.
    if (areaGrown() < (m_rims.isNull() ? leastArea : leastWithRims) || shrinksOthers() || !move())
        return false;
    m_drawing.growth = m_by;
    setAreaAround(around);
    return true;
}

// Boxes grow at the cost of pictures, or of circles with words. Dots on a line may give a little.
bool Stretcher::shrinksOthers() const
{
    constexpr double nearly = 0.98;
    return std::min(m_all.m11(), m_all.m22()) < nearly &&
           std::any_of(m_parts.begin(), m_parts.end(), [&](const Part& part) {
               return part.way == Way::Kept && (at(part.shape).hasText() || at(part.shape).kind != Kind::Text);
           });
}

double Stretcher::areaGrown() const
{
    double before = 0, after = 0;
    // A box of 100 by 40, stretched 1.1 by 1.2 and given rims of 3, becomes 116 by 54 and counts
    // as 1.57 times the area. If no box can take rims, the product of the two scales decides.
    for (const Part& part : m_parts)
        if (hasRims(part)) {
            before += areaOf(part.box);
            after += areaOf(grownBox(part));
        }
    return before > 0 ? after / before : m_all.m11() * m_all.m22();
}

QRectF Stretcher::aimAt(const QRectF& room)
{
    const QSizeF by = scalesIn(room);
    m_by = std::max(m_rims.isNull() ? 0.0 : 1.0, std::min(by.width(), by.height()));
    const QSizeF size(m_used.width() * by.width(), m_used.height() * by.height());
    QRectF to = centredIn(m_used, size);
    // The inner max keeps the bounds of clamp in order when the drawing is larger than the room;
    // it then starts at the room's left edge.
    to.moveLeft(std::clamp(to.left(), room.left(), std::max(room.left(), room.right() - size.width())));
    to.moveTop(std::clamp(to.top(), room.top(), std::max(room.top(), room.bottom() - size.height())));
    // Of 100 points left over, 45 go above and 55 below, wherever the drawing stood before.
    if (size.height() < room.height() - 1)
        to.moveTop(room.top() + (room.height() - size.height()) * aboveMiddle);
    m_all = transformBetween(m_used, to);
    return to;
}

// Boxes grow into the gaps between them, all by the same.
bool Stretcher::hasRims(const Part& part) const
{
    constexpr double least = 14; // points
    return part.way == Way::Stretched && at(part.shape).kind == Kind::Text && at(part.shape).isPainted &&
           !formOf(at(part.shape)).isEmpty() && std::min(part.box.width(), part.box.height()) > least * m_scale;
}

QRectF Stretcher::grownBox(const Part& part) const
{
    const QRectF box = m_all.mapRect(part.box);
    return hasRims(part) ? box.adjusted(-m_rims.width(), -m_rims.height(), m_rims.width(), m_rims.height()) : box;
}

QSizeF Stretcher::rims() const
{
    constexpr double near = 1; // sizes of letters
    QVector<Rimmed> all;
    for (const Part& part : m_parts) {
        Rimmed one{m_all.mapRect(part.box), hasRims(part) ? Rimmed::Grows : Rimmed::Stays};
        if (part.way == Way::Line)
            continue;
        // One such box gives up the rims of the whole drawing, not just its own, because all boxes
        // share them.
        if (one.way == Rimmed::Grows && part.box.height() >= flat * part.box.width() &&
            !std::isinf(m_drawing.largestGrowthOf({part.shape})))
            return {0, 0}; // it has been too large already
        const double size = at(part.shape).size();
        // Words nearer to a box with rims than the size of their letters go along with it, others
        // stand. Gap and size are both taken before the stretch, so they are in one measure.
        if (part.way == Way::Words)
            one.way = std::any_of(m_parts.begin(), m_parts.end(),
                                  [&](const Part& other) {
                                      return hasRims(other) && gapBetween(other.box, part.box) < near * size;
                                  })
                          ? Rimmed::Follows
                          : Rimmed::Stands;
        all += one;
    }
    return rimsOf(all, m_scale);
}

QSizeF Stretcher::scalesIn(const QRectF& room) const
{
    constexpr double ofMost = 0.7, ofEach = 0.75;        // the heights of boxes, against their widths
    constexpr double keepsForm = 1.3, slantsLines = 1.5; // between both scales
    constexpr double largest = 28, smallest = 10;        // letters
    double most = 3;
    for (const Part& part : m_parts)
        if (at(part.shape).kind == Kind::Picture)
            most = std::min(most, m_drawing.largestGrowthOf({part.shape}));
    double wide = std::min(most, room.width() / m_used.width());
    double high = std::min(most, room.height() / m_used.height());
    QVector<double> forms;
    QVector<QRectF> boxes;
    for (const Part& part : m_parts)
        if (at(part.shape).isPainted)
            boxes += part.box;
    // ratio bounds how far the two scales may differ. A ring must not be drawn out, so 1 makes
    // them equal.
    double ratio = haveRing(boxes) ? 1 : most, letters = 1;
    for (const Part& part : m_parts) {
        const SlideShape& one = at(part.shape);
        if (one.hasText())
            letters = std::max(letters, m_drawing.content.usualSize({part.shape}));
        if (part.way == Way::Kept || (part.way == Way::Stretched && !isBox(formOf(one)) && one.kind == Kind::Text))
            ratio = std::min(ratio, keepsForm);
        if (part.way == Way::Line && part.box.width() > 2 * m_scale && part.box.height() > 2 * m_scale &&
            (formOf(one) == "line" || formOf(one) == "straightConnector1"))
            ratio = std::min(ratio, slantsLines);
        if (part.way == Way::Stretched && one.hasText() && isBox(formOf(one)))
            forms += part.box.height() / std::max(1.0, part.box.width());
    }
    std::sort(forms.begin(), forms.end());
    const bool haveOutgrown = std::any_of(m_parts.begin(), m_parts.end(), [&](const Part& part) { // their letters
        return at(part.shape).isPainted && m_drawing.order.largest.contains(at(part.shape).id);
    });
    const double mostOfEach = haveOutgrown ? flat : ofEach;
    const double form = forms.isEmpty() ? 0 : forms[forms.size() / 2];
    // With a middle form of 0.35 and a highest of 0.5, height may gain min(0.7 / 0.35, 0.75 / 0.5)
    // = 1.5 times as much as width, which brings the highest box to 0.75. The max lets boxes that
    // are high already grow evenly instead of being pressed flat.
    if (form > 0)
        high = std::min(high, std::max(1.0, std::min(ofMost / form, mostOfEach / forms.last())) * wide);
    high = std::min(high, ratio * wide);
    wide = std::min(wide, ratio * high);
    const double mostLetters = std::max(1.2, largest * m_scale / std::max(letters, smallest));
    // Letters of 14 points may double, those of 24 still get 1.2. Both scales shrink by one
    // factor, so their ratio stays: 2.5 and 3 under a limit of 2 become 2 and 2.4.
    if (const double least = std::min(wide, high); least > mostLetters) {
        wide *= mostLetters / least;
        high *= mostLetters / least;
    }
    return {wide, high};
}

bool Drawing::stretch()
{
    if (bare.isNull() || !order.drawing.grounds.isEmpty() || order.drawing.isCover() || order.caution >= keepsLetters)
        return false;
    constexpr double nearlyAll = 0.9; // of what letters gain
    const QImage ground = withClearRules(order.inks.groundOf(shownArea()));
    // Returns copies, not references. A field that attempts change has to stand here and in both
    // calls of std::tie, in the same order, or the next attempt starts from leftovers.
    const auto places = [&] { return std::tuple(boxes, letters, raised, growth, area, parted, stretched); };
    const auto former = places();
    if (!Stretcher(*this, ground).run(1))
        return false;
    const auto widest = places();
    // If full rims bring the letters to 1.5, thinner ones must reach 1.45 to be taken.
    const double wanted = 1 + nearlyAll * (scaleOfLetters() - 1);
    for (const double ofRims : {0.0, 0.25, 0.5, 0.75}) { // boxes take from the gaps only what their letters need
        std::tie(boxes, letters, raised, growth, area, parted, stretched) = former;
        if (Stretcher(*this, ground).run(ofRims) && scaleOfLetters() >= wanted)
            return true;
    }
    // No thinner rims were enough. The last attempt has overwritten the fields, so the first
    // result is put back.
    std::tie(boxes, letters, raised, growth, area, parted, stretched) = widest;
    return true;
}

// From now on the measures of all that is in them are those of the page.
void Drawing::writeStretched()
{
    // Calls itself for inner groups before it sets the outer one, as a group's box is the union of
    // its members' boxes.
    const std::function<QRectF(const pugi::xml_node&)> reach = [&](const pugi::xml_node& group) {
        QRectF all;
        for (const pugi::xml_node member : shapesIn(group))
            all |= grown(is(member, "p:grpSp") ? reach(member) : boxOf(member), 0.01);
        setBox(group, all);
        pugi::xml_node frame = frameOf(group);
        // Read back from what was just written, so the inner measure equals the outer one to the
        // unit and the group scales its members by 1.
        const pugi::xml_node corner = frame.child("a:off"), size = frame.child("a:ext");
        for (const char* side : {"x", "y"})
            set(frame.child("a:chOff"), side, long(corner.attribute(side).as_llong()));
        for (const char* side : {"cx", "cy"})
            set(frame.child("a:chExt"), side, long(size.attribute(side).as_llong()));
        return all;
    };
    for (const int group : qAsConst(stretched)) {
        // Members come first, because reach() takes their boxes from the markup.
        for (const int member : content.membersOf(group))
            setBox(at(member).node, boxes[member]);
        reach(at(group).node);
    }
}
