/*
 * Converts positions between the XML of a shape, a Placement and the coordinates inside or outside
 * a group. Reading yields a centre, a size, an angle and flips; GroupSpace carries these through
 * one group at a time, so nested groups need chained calls; writing goes through the journal, back
 * to the unturned rectangle that the XML holds. toInside undoes toOutside step by step, so a
 * change to one needs its counterpart in the other.
 */
#include "host/drawing/placement.h"

#include "host/package/journal.h"

#include <algorithm>
#include <cmath>

namespace drawing
{

namespace
{

constexpr double unitsPerDegree = 60000;
constexpr long long farthest = 27273042316900; // the format's own limit for coordinates

double coordinate(pugi::xml_node node, const char* name)
{
    // A missing node or attribute reads as 0.
    return double(std::clamp(node.attribute(name).as_llong(), -farthest, farthest));
}

double length(pugi::xml_node node, const char* name)
{
    // Negative lengths become 0, so readTransform never yields a negative size.
    return double(std::clamp(node.attribute(name).as_llong(), 0LL, farthest));
}

// A member that lies on its side shows its width where the group's height is.
bool isSideways(double degrees)
{
    const double angle = normalizedDegrees(degrees);
    // The upper bounds are open: 45 degrees counts as sideways, 135 does not.
    return (angle >= 45 && angle < 135) || (angle >= 225 && angle < 315);
}

QPointF turned(const QPointF& point, double degrees)
{
    return QTransform().rotate(degrees).map(point);
}

QPointF flipped(const QPointF& point, const Placement& by)
{
    return {by.isFlippedHorizontally ? -point.x() : point.x(), by.isFlippedVertically ? -point.y() : point.y()};
}

bool mirrors(const Placement& placement)
{
    // One flip reverses the sense of rotation; both together equal a half turn and keep it.
    return placement.isFlippedHorizontally != placement.isFlippedVertically;
}

} // namespace

double normalizedDegrees(double degrees)
{
    // fmod keeps the sign: -30 stays -30 here and becomes 330 below.
    const double rest = std::fmod(degrees, 360.0);
    return rest < 0 ? rest + 360 : rest;
}

QRectF Placement::rectangle() const
{
    return {center.x() - size.width() / 2, center.y() - size.height() / 2, size.width(), size.height()};
}

QRectF Placement::outerRectangle() const
{
    // Without a turn the matrix and its rounding can be spared, as flips about the centre leave
    // the rectangle where it is.
    if (normalizedDegrees(rotation) == 0)
        return rectangle();
    return transform().mapRect(QRectF(QPointF(0, 0), size));
}

QTransform Placement::transform() const
{
    // Each call acts on a point before those made earlier, so read them upwards: the shape is
    // centred on the origin, flipped, turned, then moved to its place.
    QTransform transform;
    transform.translate(center.x(), center.y());
    transform.rotate(rotation);
    transform.scale(isFlippedHorizontally ? -1 : 1, isFlippedVertically ? -1 : 1);
    transform.translate(-size.width() / 2, -size.height() / 2);
    return transform;
}

Placement Placement::of(const QRectF& rectangle)
{
    return {rectangle.center(), rectangle.size()};
}

// The scales start at 1 and are replaced only by positive ratios, so toInside can divide by them.
// A group 400 wide with an inner width of 200 gives 2.
GroupSpace::GroupSpace(const Placement& group, const QRectF& inner)
    : m_group(group)
    , m_inner(inner)
{
    // A side without length can't be scaled; its members keep theirs.
    if (inner.width() > 0 && group.size.width() > 0)
        m_scaleX = group.size.width() / inner.width();
    if (inner.height() > 0 && group.size.height() > 0)
        m_scaleY = group.size.height() / inner.height();
}

Placement GroupSpace::toOutside(const Placement& member) const
{
    Placement result;
    const bool sideways = isSideways(member.rotation);
    // The scales belong to the group's axes, so a sideways member takes them crosswise.
    result.size = {member.size.width() * (sideways ? m_scaleY : m_scaleX),
                   member.size.height() * (sideways ? m_scaleX : m_scaleY)};
    const QPointF fromCenter = {(member.center.x() - m_inner.center().x()) * m_scaleX,
                                (member.center.y() - m_inner.center().y()) * m_scaleY};
    result.center = m_group.center + turned(flipped(fromCenter, m_group), m_group.rotation);
    // A mirrored group turns its members the other way: with the group at 80 degrees and one flip,
    // a member at 20 ends at 60.
    result.rotation = normalizedDegrees(m_group.rotation + (mirrors(m_group) ? -member.rotation : member.rotation));
    result.isFlippedHorizontally = member.isFlippedHorizontally != m_group.isFlippedHorizontally;
    result.isFlippedVertically = member.isFlippedVertically != m_group.isFlippedVertically;
    return result;
}

Placement GroupSpace::toInside(const Placement& outside) const
{
    Placement result;
    const double angle = outside.rotation - m_group.rotation;
    result.rotation = normalizedDegrees(mirrors(m_group) ? -angle : angle);
    // This must be the inner angle, the one toOutside decides by; the outer angle could pick the
    // other scales.
    const bool sideways = isSideways(result.rotation);
    result.size = {outside.size.width() / (sideways ? m_scaleY : m_scaleX),
                   outside.size.height() / (sideways ? m_scaleX : m_scaleY)};
    // The turn is undone before the flip, the reverse of toOutside.
    const QPointF fromCenter = flipped(turned(outside.center - m_group.center, -m_group.rotation), m_group);
    result.center = m_inner.center() + QPointF(fromCenter.x() / m_scaleX, fromCenter.y() / m_scaleY);
    result.isFlippedHorizontally = outside.isFlippedHorizontally != m_group.isFlippedHorizontally;
    result.isFlippedVertically = outside.isFlippedVertically != m_group.isFlippedVertically;
    return result;
}

Placement readTransform(pugi::xml_node xfrm)
{
    const pugi::xml_node offset = xfrm.child("a:off");
    const pugi::xml_node extent = xfrm.child("a:ext");
    Placement result =
        Placement::of({coordinate(offset, "x"), coordinate(offset, "y"), length(extent, "cx"), length(extent, "cy")});
    // A stated 5400000 becomes 90 degrees.
    result.rotation = normalizedDegrees(xfrm.attribute("rot").as_int() / unitsPerDegree);
    result.isFlippedHorizontally = xfrm.attribute("flipH").as_bool();
    result.isFlippedVertically = xfrm.attribute("flipV").as_bool();
    return result;
}

QRectF readInnerRectangle(pugi::xml_node xfrm)
{
    const pugi::xml_node offset = xfrm.child("a:chOff");
    const pugi::xml_node extent = xfrm.child("a:chExt");
    // If either element is missing, both are ignored; the inner rectangle then equals the outer
    // one and members aren't scaled.
    if (!offset || !extent)
        return readTransform(xfrm).rectangle();
    return {coordinate(offset, "x"), coordinate(offset, "y"), length(extent, "cx"), length(extent, "cy")};
}

namespace
{

void writeRectangle(package::Journal& journal, pugi::xml_node xfrm, const QRectF& rectangle, const char* offsetName,
                    const char* extentName)
{
    const pugi::xml_node offset = journal.ensure(xfrm, offsetName);
    journal.setAttribute(offset, "x", std::llround(rectangle.x()));
    journal.setAttribute(offset, "y", std::llround(rectangle.y()));
    const pugi::xml_node extent = journal.ensure(xfrm, extentName);
    journal.setAttribute(extent, "cx", std::llround(std::max(0.0, rectangle.width())));
    journal.setAttribute(extent, "cy", std::llround(std::max(0.0, rectangle.height())));
}

void writeFlag(package::Journal& journal, pugi::xml_node node, const char* name, bool value)
{
    // An absent flag reads as false, so false is never written out, and an unchanged flag leaves
    // the journal alone.
    if (node.attribute(name).as_bool() == value)
        return;
    if (value)
        journal.setAttribute(node, name, "1");
    else
        journal.removeAttribute(node, name);
}

} // namespace

void writeTransform(package::Journal& journal, pugi::xml_node xfrm, const Placement& placement)
{
    // Rounding can reach a full turn: 359.999999 degrees gives 21600000, which the remainder
    // brings back to 0.
    const long long rotation = std::llround(normalizedDegrees(placement.rotation) * unitsPerDegree) % 21600000;
    // Compared in whole file units, so rounding noise in the degrees doesn't count as a change.
    if (rotation != std::llround(readTransform(xfrm).rotation * unitsPerDegree)) {
        if (rotation != 0)
            journal.setAttribute(xfrm, "rot", rotation);
        else
            journal.removeAttribute(xfrm, "rot");
    }
    writeFlag(journal, xfrm, "flipH", placement.isFlippedHorizontally);
    writeFlag(journal, xfrm, "flipV", placement.isFlippedVertically);
    writeRectangle(journal, xfrm, placement.rectangle(), "a:off", "a:ext");
}

void writeInnerRectangle(package::Journal& journal, pugi::xml_node xfrm, const QRectF& inner)
{
    writeRectangle(journal, xfrm, inner, "a:chOff", "a:chExt");
}

} // namespace drawing
