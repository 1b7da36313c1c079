// Boxes in the very colour of the page that hide what lies below them, such as the end of a handle behind a basket, or
// cut a gap into it, such as the bed of a river into the earth. Nobody saw where they end, and nobody does on another
// page.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <set>
#include <vector>

class _Slide;

class HidingBoxes
{
public:
    HidingBoxes() = default;
    // Before a change, from the back. `seen` is the slide in the look that it has.
    HidingBoxes(const std::vector<colored::Thing>& things, _Slide& seen);
    bool isOne(const colored::Thing& thing) const;
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    std::set<int> m_boxes; // by the ids of their shapes
};
