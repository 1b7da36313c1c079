// The effects that can be made anew, each with the behaviours that make it play the same everywhere.
#pragma once

#include <pugixml.hpp>

#include <string>

namespace animation
{

// As callers number them. In the file a number counts within its class.
enum class EffectType : int {
    Other = 0, // kept, copied and played, but never made
    Appear = 1,
    Fade = 10,
    Stretch = 17,
    Wheel = 21,
    Wipe = 22,
    FillColor = 54,
    FontColor = 56,
    LineColor = 60,
    ColorBlend = 68,
    PathLeft = 120,
    PathUp = 148,
    PathRight = 149,
    Count = 153, // a number runs up to its value
};

enum class EffectClass : int { Other = -1, Entrance = 1, Emphasis = 2, Exit = 3, Path = 4 };

// The side where an effect starts.
enum class Direction : int { None = 0, Top = 1, Right = 2, Bottom = 3, Left = 4, BottomToo = 11 };

EffectType typeOf(pugi::xml_node effect);
EffectClass classOf(pugi::xml_node effect);

// Empty for pairs that there are none of. It waits for a click and holds its end. Its numbers are 0.
std::string presetXml(EffectType type, EffectClass effectClass, int shape);

// What a direction writes into the effect: its subtype, and the filter or the values that follow from it.
struct DirectionValues {
    int subtype = 0;
    std::string filter;              // of a wipe
    std::string x, y, width, height; // where a stretched shape starts
};
DirectionValues valuesFor(EffectType type, Direction direction); // subtype 0 when the effect has no directions

} // namespace animation
