/*
 * Reads connecting lines back into joints, finds ways for them between boxes, and writes a way
 * into the line's XML. jointOf() takes the corners from the line's frame and looks for the two
 * boxes; waysBetween() has a Router choose a way for each joint; layLine() stores it as a
 * connector and returns its frame. Joints name their boxes by index, so the lists that go with the
 * boxes must keep the same order throughout. The tests for crossings and distances use the
 * straight parts between a way's points, for curves as well.
 */
#include "service/composing/tidying/joints.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

// The order matters: (side + 2) % 4 is the opposite side, and layLine() writes these numbers as
// connection sites, doubled for round forms, which have further sites between them.
enum Side { Top, Left, Bottom, Right };

QString formOf(const pugi::xml_node& line)
{
    return line.child("p:spPr").child("a:prstGeom").attribute("prst").value();
}

QPointF onSide(const QRectF& box, int side)
{
    return side == Top      ? QPointF(box.center().x(), box.top())
           : side == Left   ? QPointF(box.left(), box.center().y())
           : side == Bottom ? QPointF(box.center().x(), box.bottom())
                            : QPointF(box.right(), box.center().y());
}

// Where the line from a circle's middle leaves it.
QPointF onCircle(const QRectF& box, const QPointF& towards)
{
    // Tells in radii how far the point is off: for a circle 100 wide and a point 100 to the right
    // of its middle it is 2, so half the way, 50, lies on the edge. A point inside gives the
    // middle. The box must have a width and a height.
    const QPointF middle = box.center(), away = towards - middle;
    const double by = std::hypot(away.x() / (box.width() / 2), away.y() / (box.height() / 2));
    return by < 1 ? middle : middle + away / by;
}

// Measures to the middles of the sides, not to their nearest points. On a tie the earlier one in
// the enum stays.
int nearestSide(const QRectF& box, const QPointF& point)
{
    int best = Top;
    for (const int side : {Left, Bottom, Right})
        if (QLineF(onSide(box, side), point).length() < QLineF(onSide(box, best), point).length())
            best = side;
    return best;
}

// The one that it had, where that lies towards the point.
int sideTowards(const QRectF& box, const QPointF& point, int former)
{
    const bool isBeyond = former == Top      ? point.y() < box.top()
                          : former == Left   ? point.x() < box.left()
                          : former == Bottom ? point.y() > box.bottom()
                                             : point.x() > box.right();
    return isBeyond ? former : nearestSide(box, point);
}

// Keeps references only, so the vectors must outlive it. The ways come in the order of the joints,
// and the steps in run() rely on that when they compare both by one index.
class Router
{
public:
    Router(const QVector<Joint>& joints, const QVector<QRectF>& boxes, const QVector<bool>& areRound, double scale)
        : m_joints(joints)
        , m_boxes(boxes)
        , m_areRound(areRound)
        , m_scale(scale)
    {
    }

    QVector<Way> run() const
    {
        QVector<Way> ways;
        for (const Joint& joint : m_joints)
            ways += wayOf(joint);
        partParallels(ways);
        // Where several lines share a part, one can't tell any more which leads where.
        for (int i = 0; i < ways.size(); ++i)
            for (int j = 0; j < i; ++j)
                if (shareTrunk(ways[i], ways[j]) && !meet(m_joints[i], m_joints[j]))
                    for (Way& way : ways)
                        if (way.form != Way::Straight) {
                            // One pair that shares a stretch without a common box is enough to
                            // straighten all ways with corners, not just these two. With two
                            // points left, they no longer match in shareTrunk().
                            way.points = {way.points.first(), way.points.last()};
                            way.form = Way::Straight;
                        }
        return ways;
    }

private:
    // Those there and back between the same boxes.
    void partParallels(QVector<Way>& ways) const
    {
        constexpr double apart = 12, least = 3; // points
        for (int i = 0; i < ways.size(); ++i) {
            const Joint& one = m_joints[i];
            // Runs from the box with the lower index to the other, so that lines there and back
            // are measured in the same direction. The 1.0 avoids a division by zero where both
            // centres are the same.
            const QPointF along =
                m_boxes[std::max(one.from, one.to)].center() - m_boxes[std::min(one.from, one.to)].center();
            const QPointF across = QPointF(-along.y(), along.x()) / std::max(1.0, std::hypot(along.x(), along.y()));
            // Each parallel line adds or takes half a place, depending on the side where it lay:
            // two get 0.5 and -0.5, at scale 1 6 points each way, and three get 1, 0 and -1. So
            // they keep their order. Lines whose middles were no more than 3 points apart don't
            // push each other.
            double place = 0;
            for (int j = 0; j < ways.size(); ++j)
                if (const Joint& other = m_joints[j];
                    std::minmax(one.from, one.to) == std::minmax(other.from, other.to) && ways[i].form == Way::Straight)
                    if (const double by = QPointF::dotProduct(halfwayOn(one.former) - halfwayOn(other.former), across);
                        std::abs(by) > least * m_scale)
                        place += by > 0 ? 0.5 : -0.5;
            for (QPointF& point : ways[i].points)
                point += across * place * apart * m_scale;
            ways[i].isBeside = place != 0;
        }
    }

    bool isClear(const Joint& joint, const Way& way) const
    {
        for (int box = 0; box < m_boxes.size(); ++box)
            if (box != joint.from && box != joint.to && crosses(way, grown(m_boxes[box], 3), m_areRound[box]))
                return false;
        return true;
    }

    // From one side of both, past all that stands between them.
    Way around(const Joint& joint, int side) const
    {
        constexpr double clear = 14;  // points
        constexpr double deep = 0.15; // of the way; curves are flat
        const bool isUpright = side == Top || side == Bottom, isFirst = side == Top || side == Left;
        const QPointF start = onSide(m_boxes[joint.from], side), end = onSide(m_boxes[joint.to], side);
        const auto along = [&](const QPointF& point) { return isUpright ? point.y() : point.x(); };
        const QRectF between = QRectF(start, end).normalized();
        // Starts at the outer one of the two sides and is pushed out by boxes in the strip between
        // the ends. A box that lies wholly beyond the turn, with 14 points to spare, is left
        // alone, as the line passes on this side of it.
        double turn = isFirst ? std::min(along(start), along(end)) : std::max(along(start), along(end));
        for (const QRectF& box : m_boxes)
            if (isUpright ? box.right() > between.left() && box.left() < between.right()
                          : box.bottom() > between.top() && box.top() < between.bottom()) {
                const double edge = along(onSide(box, side)), other = along(onSide(box, (side + 2) % 4));
                if (isFirst ? other > turn - clear * m_scale : other < turn + clear * m_scale)
                    turn = isFirst ? std::min(turn, edge) : std::max(turn, edge);
            }
        // A curve over a width of 400 goes 60 deep at scale 1, as 0.15 of the way is more than the
        // 14 that a bent line gets.
        const double depth =
            std::max(clear * m_scale, joint.isCurved ? deep * (isUpright ? between.width() : between.height()) : 0);
        turn += isFirst ? -depth : depth;
        Way way;
        way.isCurved = joint.isCurved;
        way.form = isUpright ? Way::Upright : Way::Sideways;
        way.leaves = way.arrives = side;
        way.leavesRound = m_areRound[joint.from];
        way.arrivesRound = m_areRound[joint.to];
        way.points = isUpright ? QVector<QPointF>{start, {start.x(), turn}, {end.x(), turn}, end}
                               : QVector<QPointF>{start, {turn, start.y()}, {turn, end.y()}, end};
        // The turn is kept as a share of the distance between the ends. Where both lie at 100 and
        // the line turns at 86 above them, there is no distance; the last point then moves 1 into
        // its box, and the share is -14.
        double length = along(end) - along(start);
        if (std::abs(length) < 1) { // shares of nothing can't be told
            length = isFirst ? 1 : -1;
            way.points.last() += isUpright ? QPointF(0, along(start) + length - along(end))
                                           : QPointF(along(start) + length - along(end), 0);
        }
        way.turn = (turn - along(start)) / length;
        return way;
    }

    Way cornerWay(const Joint& joint) const
    {
        const QRectF &from = m_boxes[joint.from], &to = m_boxes[joint.to];
        const QPointF first = joint.former.points[1] - joint.former.points[0];
        const bool isUpright = std::abs(first.y()) > std::abs(first.x());
        const QPointF middle = from.center(), other = to.center();
        Way way;
        way.isCurved = joint.isCurved;
        way.form = isUpright ? Way::Upright : Way::Sideways;
        way.leaves = isUpright ? (other.y() > middle.y() ? Bottom : Top) : (other.x() > middle.x() ? Right : Left);
        way.arrives = isUpright ? (other.x() > middle.x() ? Left : Right) : (other.y() > middle.y() ? Top : Bottom);
        const QPointF start = onSide(from, way.leaves), end = onSide(to, way.arrives);
        // From a bottom side at (50, 20) to a left side at (120, 80) the corner is (50, 80). If it
        // comes within 8 points of either box, the points stay empty, which directWay() takes for
        // no way.
        const QPointF corner = isUpright ? QPointF(start.x(), end.y()) : QPointF(end.x(), start.y());
        if (!grown(from, 8 * m_scale).contains(corner) && !grown(to, 8 * m_scale).contains(corner))
            way.points = {start, corner, end};
        return way;
    }

    // Tries the side round which the line went before, then the direct way, then a way past each
    // side. If all of them cross a box, the direct one is returned nevertheless, so there is a way
    // for every joint.
    Way wayOf(const Joint& joint) const
    {
        if (joint.around >= 0)
            if (const Way way = around(joint, joint.around); isClear(joint, way))
                return way;
        const Way direct = directWay(joint);
        if (isClear(joint, direct))
            return direct;
        for (const int side : {Top, Bottom, Left, Right})
            if (const Way way = around(joint, side); isClear(joint, way))
                return way;
        return direct;
    }

    static bool meet(const Joint& one, const Joint& other)
    {
        return one.from == other.from || one.to == other.to || one.from == other.to || one.to == other.from;
    }

    static bool shareTrunk(const Way& one, const Way& other)
    {
        if (one.points.size() != 4 || other.points.size() != 4 || one.form != other.form)
            return false;
        // Compares the middle stretches only, where both run in the same direction. They are grown
        // because a rectangle without width or height intersects nothing.
        const QRectF first = QRectF(one.points[1], one.points[2]).normalized(),
                     second = QRectF(other.points[1], other.points[2]).normalized();
        return grown(first, 2).intersects(grown(second, 2));
    }

    // Tries the plainest ways first: a single upright or level stretch, the former single corner,
    // a line to the edge of a circle, and at last two corners. The result may still cross a box,
    // which wayOf() has to test.
    Way directWay(const Joint& joint) const
    {
        constexpr double corner = 0.08; // of the side, which a line keeps clear
        constexpr double leastGap = 14; // points; for a line with corners
        const QRectF &from = m_boxes[joint.from], &to = m_boxes[joint.to];
        const bool hasRound = m_areRound[joint.from] || m_areRound[joint.to];
        const bool isRound = hasRound && !joint.isAtMiddles;
        Way way;
        way.leavesRound = m_areRound[joint.from];
        way.arrivesRound = m_areRound[joint.to];
        way.isCurved = joint.isCurved;
        const double beside = std::max(to.left() - from.right(), from.left() - to.right());
        const double above = std::max(to.top() - from.bottom(), from.top() - to.bottom());
        const auto common = [&](double a, double b, double c, double d, double one, double other) {
            // The middle of the shorter side, where the longer one is there, too.
            const bool isFirst = b - a <= d - c;
            // For sides from 0 to 100 and from 40 to 80, the middle of the shorter one is 60; it
            // lies between 8 and 92, so the line can run there. Too close to a corner, the answer
            // is NAN, and the caller goes on to the next kind of way.
            const double middle = isFirst ? one : other, clear = corner * (isFirst ? d - c : b - a);
            const double low = isFirst ? c : a, high = isFirst ? d : b;
            return middle > low + clear && middle < high - clear ? middle : NAN;
        };
        // A circle touches its frame only in the middle of a side. Unless the centres are level
        // within 1, a straight line to the frame would end off its edge.
        if (const double x =
                common(from.left(), from.right(), to.left(), to.right(), from.center().x(), to.center().x());
            above > 0 && !std::isnan(x) && (!hasRound || std::abs(from.center().x() - to.center().x()) < 1)) {
            const bool isDown = to.top() > from.top();
            way.leaves = isDown ? Bottom : Top;
            way.arrives = isDown ? Top : Bottom;
            way.points = {{x, isDown ? from.bottom() : from.top()}, {x, isDown ? to.top() : to.bottom()}};
            return way;
        }
        if (const double y =
                common(from.top(), from.bottom(), to.top(), to.bottom(), from.center().y(), to.center().y());
            beside > 0 && !std::isnan(y) && (!hasRound || std::abs(from.center().y() - to.center().y()) < 1)) {
            const bool isRight = to.left() > from.left();
            way.leaves = isRight ? Right : Left;
            way.arrives = isRight ? Left : Right;
            way.points = {{isRight ? from.right() : from.left(), y}, {isRight ? to.left() : to.right(), y}};
            return way;
        }
        if (joint.former.points.size() == 3 && !isRound) // with one corner
            if (const Way corner = cornerWay(joint); !corner.points.isEmpty() && isClear(joint, corner))
                return corner;
        if (isRound) {
            // The other end is aimed at this start and not at the middle of the box, so the start
            // has to be found first. The sides are then told from the points, for the glue.
            const QPointF start = m_areRound[joint.from] ? onCircle(from, to.center())
                                                         : onSide(from, sideTowards(from, to.center(), joint.leaves));
            way.points = {start, m_areRound[joint.to] ? onCircle(to, start)
                                                      : onSide(to, sideTowards(to, start, joint.arrives))};
            way.leaves = nearestSide(from, way.points.first());
            way.arrives = nearestSide(to, way.points.last());
            return way;
        }
        // Sideways needs more than 14 points between the boxes, and then either a former line that
        // ran so or too little room above and below.
        const bool isSideways = beside > leastGap * m_scale && (joint.leavesSideways || above < leastGap * m_scale);
        way.leaves = isSideways ? (to.left() > from.left() ? Right : Left) : (to.top() > from.top() ? Bottom : Top);
        way.arrives = (way.leaves + 2) % 4;
        const QPointF start = onSide(from, way.leaves), end = onSide(to, way.arrives);
        if (joint.isNamed && joint.former.points.size() == 2) { // there is room for a word on it
            way.points = {start, end};
            return way;
        }
        way.form = isSideways ? Way::Sideways : Way::Upright;
        // The middle first, then closer to one box or the other: between 100 and 200 it tries 150,
        // 120, 180, 110 and 190. If none is clear, a straight line remains.
        for (const double share : {0.5, 0.2, 0.8, 0.1, 0.9}) { // where it turns
            const QPointF turn = start + (end - start) * share;
            way.points = isSideways ? QVector<QPointF>{start, {turn.x(), start.y()}, {turn.x(), end.y()}, end}
                                    : QVector<QPointF>{start, {start.x(), turn.y()}, {end.x(), turn.y()}, end};
            way.turn = share;
            if (isClear(joint, way))
                return way;
        }
        way.points = {start, end};
        way.form = Way::Straight;
        return way;
    }

    const QVector<Joint>& m_joints;
    const QVector<QRectF>& m_boxes;
    const QVector<bool>& m_areRound;
    const double m_scale;
};

// Its corners, as shares of its frame.
QVector<QPointF> cornersOf(const pugi::xml_node& line)
{
    // A guide of "val 30000" gives 0.3, and missing ones count as 0.5, the middle. Shares below 0
    // or above 1 are possible, where a line goes round its boxes.
    QVector<double> turns;
    for (const pugi::xml_node guide : descendants(line, "a:gd"))
        turns += QString(guide.attribute("fmla").value()).section(' ', 1).toDouble() / 1e5;
    while (turns.size() < 3)
        turns += 0.5;
    const QString form = formOf(line);
    // The endings fit bent and curved forms alike. The digit is the number of stretches, one less
    // than the points, and layLine() builds its names by the same rule.
    const auto ends = [&](const char* name) { return form.endsWith(name); };
    if (ends("Connector2"))
        return {{0, 0}, {1, 0}, {1, 1}};
    if (ends("Connector3"))
        return {{0, 0}, {turns[0], 0}, {turns[0], 1}, {1, 1}};
    if (ends("Connector4"))
        return {{0, 0}, {turns[0], 0}, {turns[0], turns[1]}, {1, turns[1]}, {1, 1}};
    if (ends("Connector5"))
        return {{0, 0}, {turns[0], 0}, {turns[0], turns[1]}, {turns[2], turns[1]}, {turns[2], 1}, {1, 1}};
    return {{0, 0}, {1, 1}};
}

} // namespace

QVector<QLineF> partsOf(const Way& way)
{
    QVector<QLineF> parts;
    for (int i = 1; i < way.points.size(); ++i)
        parts += QLineF(way.points[i - 1], way.points[i]);
    return parts;
}

// Gives nothing for a line with a custom geometry, or if one of its ends leads to no box.
std::optional<Joint> jointOf(const SlideShape& line, int shape, const QVector<QRectF>& boxes, const QVector<int>& ids,
                             const QVector<bool>& areNames, double scale)
{
    constexpr double farthest = 16; // points, from loose ends
    const QString form = formOf(line.node);
    if (line.node.child("p:spPr").child("a:custGeom"))
        return {};
    const pugi::xml_node frame = line.node.child("p:spPr").child("a:xfrm");
    const QPointF middle = line.box.center();
    // The frame describes the line before it is flipped and turned, so the corner is flipped about
    // the middle first and turned after that.
    const auto onPage = [&](QPointF corner) {
        corner -= middle;
        if (frame.attribute("flipH").as_bool())
            corner.setX(-corner.x());
        if (frame.attribute("flipV").as_bool())
            corner.setY(-corner.y());
        return QTransform().rotate(line.rotation).map(corner) + middle;
    };
    Joint joint;
    joint.shape = shape;
    for (const QPointF& corner : cornersOf(line.node))
        joint.former.points +=
            onPage(line.box.topLeft() + QPointF(corner.x() * line.box.width(), corner.y() * line.box.height()));
    joint.start = joint.former.points.first();
    joint.end = joint.former.points.last();
    joint.isCurved = form.startsWith("curved");
    const pugi::xml_node glue = line.node.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
    // Glue decides if it names a known box. Otherwise the nearest one within 16 points is taken,
    // where names count as 16 further off: at scale 1 a name 2 away counts as 18 and loses to a
    // box 15 away, but wins if it is alone.
    const auto boxAt = [&](const char* end, const QPointF& point) {
        if (const int known = ids.indexOf(glue.child(end).attribute("id").as_int(-1)); known >= 0)
            return known;
        int best = -1;
        double nearest = 2 * farthest * scale;
        for (int i = 0; i < boxes.size(); ++i)
            if (const double away = gapBetween(boxes[i], {point, QSizeF(0, 0)}), most = farthest * scale;
                away < most && away + areNames[i] * most < nearest) {
                nearest = away + areNames[i] * most;
                best = i;
            }
        return best;
    };
    joint.from = boxAt("a:stCxn", joint.start);
    joint.to = boxAt("a:endCxn", joint.end);
    // A loose one that points at a box.
    const auto boxBehind = [&](const QPointF& from, const QPointF& end) {
        // Walks on from the end in the line's direction. The boxes are grown by as much as one
        // step, so that a flat one across the way isn't stepped over.
        constexpr double farther = 72, step = 4; // points
        const QPointF way = (end - from) / std::max(1.0, QLineF(from, end).length());
        for (double by = step; by < farther * scale; by += step)
            for (int i = 0; i < boxes.size(); ++i)
                if (grown(boxes[i], step).contains(end + way * by))
                    return i;
        return -1;
    };
    if (joint.from < 0 && !form.startsWith("bent") && !joint.isCurved)
        joint.from = boxBehind(joint.end, joint.start);
    if (joint.to < 0 && !form.startsWith("bent") && !joint.isCurved)
        joint.to = boxBehind(joint.start, joint.end);
    if (joint.from < 0 || joint.to < 0)
        return {};
    const auto awayFrom = [&](int first, int last) {
        return gapBetween(boxes[first], {joint.start, QSizeF()}) + gapBetween(boxes[last], {joint.end, QSizeF()});
    };
    // If the ends are 30 off their boxes as glued, but 0 with the boxes swapped, 0 + 16 is less
    // than 30 and they are swapped. The sides below depend on it, so this comes first.
    if (awayFrom(joint.to, joint.from) + farthest * scale < awayFrom(joint.from, joint.to))
        std::swap(joint.from, joint.to); // its arrow is seen to lead the other way than it is glued
    const int side = nearestSide(boxes[joint.from], joint.start), other = nearestSide(boxes[joint.to], joint.end);
    const QRectF both = boxes[joint.from] | boxes[joint.to];
    for (const QPointF& corner : qAsConst(joint.former.points))
        for (const int past : {Top, Left, Bottom, Right}) {
            const double beyond = past == Top      ? both.top() - corner.y()
                                  : past == Left   ? both.left() - corner.x()
                                  : past == Bottom ? corner.y() - both.bottom()
                                                   : corner.x() - both.right();
            // A corner more than 3 points outside both boxes shows that the line went round them.
            // If there are several such sides, the last one found stays.
            if (beyond > 3 * scale)
                joint.around = past;
        }
    const auto isAtMiddle = [&](const QRectF& box, int which, const QPointF& end) {
        // For a box of 200 by 50, less than 20 from the middle of the side is near enough. If both
        // ends are, directWay() treats a circle like a box.
        constexpr double nearly = 0.1; // of the box
        return QLineF(onSide(box, which), end).length() < nearly * std::max(box.width(), box.height());
    };
    joint.leaves = side;
    joint.arrives = other;
    joint.isAtMiddles =
        isAtMiddle(boxes[joint.from], side, joint.start) && isAtMiddle(boxes[joint.to], other, joint.end);
    joint.leavesSideways = side == Left || side == Right || other == Left || other == Right;
    return joint;
}

QVector<Way> waysBetween(const QVector<Joint>& joints, const QVector<QRectF>& boxes, const QVector<bool>& areRound,
                         double scale)
{
    return Router(joints, boxes, areRound, scale).run();
}

bool crosses(const Way& way, const QRectF& box, bool isRound)
{
    constexpr double step = 2; // points
    const auto holds = [&](const QPointF& point) {
        const QPointF away = point - box.center();
        // As shares of width and height, the edge of an oval lies at 0.5. In a circle 100 wide, a
        // point 45 to the right and 45 below the middle is within the box, but at 0.64 and so
        // outside.
        return box.contains(point) && (!isRound || std::hypot(away.x() / box.width(), away.y() / box.height()) < 0.5);
    };
    for (const QLineF& part : partsOf(way))
        for (double at = 0; at <= part.length(); at += step)
            if (holds(part.pointAt(part.length() > 0 ? at / part.length() : 0)))
                return true;
    return false;
}

// Counts pairs of ways, so two that cross twice count once. A crossing within 2 of an end of
// either part doesn't count. The intersection has to be tested first, as it sets the point that
// isEnd() reads.
int crossings(const QVector<Way>& ways)
{
    int count = 0;
    for (int i = 0; i < ways.size(); ++i)
        for (int j = 0; j < i; ++j) {
            bool cross = false;
            for (const QLineF& one : partsOf(ways[i]))
                for (const QLineF& other : partsOf(ways[j])) {
                    QPointF at;
                    const auto isEnd = [&](const QLineF& line) {
                        return QLineF(at, line.p1()).length() < 2 || QLineF(at, line.p2()).length() < 2;
                    };
                    cross = cross ||
                            (one.intersects(other, &at) == QLineF::BoundedIntersection && !isEnd(one) && !isEnd(other));
                }
            count += cross;
        }
    return count;
}

// Halfway by length, not by corners: of stretches of 30 and 70 the half is 50, which leaves 20 for
// the second one, so the point lies at 20/70 of it. The way needs at least one point.
QPointF halfwayOn(const Way& way)
{
    double length = 0;
    for (const QLineF& part : partsOf(way))
        length += part.length();
    double left = length / 2;
    for (const QLineF& part : partsOf(way)) {
        if (left <= part.length())
            return part.length() > 0 ? part.pointAt(left / part.length()) : part.p1();
        left -= part.length();
    }
    return way.points.last();
}

double distanceTo(const QRectF& box, const Way& way)
{
    double nearest = 1e9;
    for (const QLineF& line : partsOf(way))
        nearest = std::min(nearest, gapBetween(box, line));
    return nearest;
}

QRectF layLine(const pugi::xml_node& line, const Way& way)
{
    const QPointF start = way.points.first(), end = way.points.last();
    const QSizeF size(std::abs(end.x() - start.x()), std::abs(end.y() - start.y()));
    const QRectF around = QRectF(start, end).normalized();
    const bool turns = way.form == Way::Upright;
    pugi::xml_node frame = line.child("p:spPr").child("a:xfrm");
    for (const char* attribute : {"flipH", "flipV", "rot"})
        frame.remove_attribute(attribute);
    if (turns)
        set(frame, "rot", 5400000);
    // Unturned, a connector leads from the top left to the bottom right. The quarter turn sends
    // its right end down and its bottom to the left, so an upright way from (0, 0) to (100, 50)
    // needs flipV, but no flipH.
    if (turns ? start.y() > end.y() : start.x() > end.x())
        set(frame, "flipH", 1);
    if (turns ? start.x() < end.x() : start.y() > end.y())
        set(frame, "flipV", 1);
    pugi::xml_node form = line.child("p:spPr").child("a:prstGeom");
    const QString name = way.form != Way::Straight ? (way.isCurved ? "curvedConnector" : "bentConnector") +
                                                         QString::number(way.points.size() - 1)
                         : formOf(line) == "line" ? "line"
                                                  : "straightConnector1";
    set(form, "prst", name);
    form.remove_child("a:avLst");
    pugi::xml_node guides = form.append_child("a:avLst");
    // Only a way with two corners has a turn to store: 0.5 is written as 50000, and -14 as
    // -1400000, which cornersOf() reads back as shares.
    if (way.points.size() == 4) {
        const pugi::xml_node turn = guides.append_child("a:gd");
        set(turn, "name", "adj1");
        set(turn, "fmla", "val " + QString::number(std::lround(way.turn * 100000)));
    }
    // Lines that were moved side by side no longer end at the connection sites, so their glue is
    // taken away.
    pugi::xml_node glue = line.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
    if (way.isBeside)
        glue.remove_children();
    set(glue.child("a:stCxn"), "idx", way.leavesRound ? 2 * way.leaves : way.leaves);
    set(glue.child("a:endCxn"), "idx", way.arrivesRound ? 2 * way.arrives : way.arrives);
    // The frame is stored as it is before its quarter turn about the centre: 40 by 100 on the page
    // is 100 by 40 here.
    const QRectF box = turns ? centredIn(around, size.transposed()) : around;
    setBox(line, box);
    return box;
}
