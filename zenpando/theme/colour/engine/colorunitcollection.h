// A slide from the back to the front: its plain shapes, members of groups included, and its diagrams, each as one unit
// in the place of its foremost shape.
#pragma once

#include <variant>
#include <vector>

class Shape;
class _Slide;

namespace theme_color
{

using ShapeList = std::vector<Shape*>;

// All lists go from the back.
struct DiagramUnit {
    ShapeList shapes; // of no section
    std::vector<ShapeList> sections;
    bool hasNewestTags = false;
    bool lacksItem = false; // one of several equal shapes was not read as a part of it

    ShapeList allShapes() const;
};

using ColorUnit = std::variant<Shape*, DiagramUnit>;

struct ColorUnitCollection {
    // A diagram that is found among untagged shapes gets its tags.
    static ColorUnitCollection buildFromSlide(_Slide& slide);

    std::vector<ColorUnit> units;
    ShapeList leaves; // all shapes but the groups
};

} // namespace theme_color
