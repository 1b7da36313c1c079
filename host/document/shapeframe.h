// Frames of shapes at any depth of groups, in EMU. Everything that moves a shape goes through here, so that groups
// always reach around their members.
#pragma once

#include "host/drawing/placement.h"

#include <optional>

class Shape;

namespace shapeframe
{

// The frame in the coordinates of the group or page around the shape; placeholders ask their layout and master.
drawing::Placement inContainer(const Shape& shape);
drawing::Placement onPage(const Shape& shape);

// The inside of the group around a shape's element, as it shows on the page. No value at top level.
std::optional<drawing::GroupSpace> spaceAround(pugi::xml_node shape);
drawing::GroupSpace spaceInside(pugi::xml_node group);

// --- edits; each stands inside the caller's change ---
void place(Shape& shape, const drawing::Placement& onPage);
void writeInContainer(package::Journal& journal, pugi::xml_node shape, const drawing::Placement& placement);
// The frame of a group follows its members; nothing moves on the page. Goes on to the groups around it.
void refitGroup(package::Journal& journal, pugi::xml_node group);

} // namespace shapeframe
