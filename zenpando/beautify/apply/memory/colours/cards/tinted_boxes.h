// A pale box in the hue of its red edge, as the first step of a flow chart in red. An edge that warns takes other ways
// than what is pale, and so does one in an accent of the theme, as the box above it: where they have come apart, the
// box takes the tint that goes with its edge. A note in the colour of the one step that is marked among others goes
// with that step.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <map>
#include <vector>

class _Slide;

namespace colored
{
bool isTintOfEdge(const Thing& box); // picked by hand to go with the theme's accent around it
}

class TintedBoxes
{
public:
    explicit TintedBoxes(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                               // when all edges have their colours

private:
    struct Box {
        colored::Paint ground;
        int step = 0; // marked in the colour of its edge
    };
    std::map<int, Box> m_boxes; // by shape
};
