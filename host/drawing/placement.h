// Where things stand that may lie in groups. A group scales, turns and flips its members; none of that shears them,
// so every shape has a centre, a size, an angle and flips of its own on the page.
#pragma once

#include <pugixml.hpp>

#include <QPointF>
#include <QRectF>
#include <QSizeF>
#include <QTransform>

namespace package
{
class Journal;
}

namespace drawing
{

// EMU and degrees. The angle is applied after the flips.
struct Placement {
    QPointF center;
    QSizeF size{0, 0};
    double rotation = 0;
    bool isFlippedHorizontally = false;
    bool isFlippedVertically = false;

    QRectF rectangle() const;      // before rotation
    QRectF outerRectangle() const; // around the turned shape
    // From the shape's own rectangle, whose top-left corner is (0, 0), to what the placement is measured in.
    QTransform transform() const;

    static Placement of(const QRectF& rectangle);
    bool operator==(const Placement&) const = default;
};

// The inside of a group: its members' own coordinates, and how they come out.
class GroupSpace
{
public:
    GroupSpace(const Placement& group, const QRectF& inner);

    Placement toOutside(const Placement& member) const;
    Placement toInside(const Placement& outside) const;

private:
    Placement m_group;
    QRectF m_inner;
    double m_scaleX = 1;
    double m_scaleY = 1;
};

double normalizedDegrees(double degrees); // 0 to below 360

// "a:xfrm" and "p:xfrm".
Placement readTransform(pugi::xml_node xfrm);
QRectF readInnerRectangle(pugi::xml_node xfrm); // of a group; its outer one when it states none
void writeTransform(package::Journal& journal, pugi::xml_node xfrm, const Placement& placement);
void writeInnerRectangle(package::Journal& journal, pugi::xml_node xfrm, const QRectF& inner);

} // namespace drawing
