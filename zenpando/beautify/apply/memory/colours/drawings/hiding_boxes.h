// Boxes in the very colour of the page that hide what lies below them, such as the end of a handle behind a basket.
// Nobody saw where they end, and nobody does on another page.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <set>
#include <vector>

class SlideGrounds;
class _Slide;

class HidingBoxes
{
public:
    HidingBoxes() = default;
    HidingBoxes(const std::vector<colored::Thing>& things, const SlideGrounds& page); // before a change, from the back
    bool isOne(const colored::Thing& thing) const;
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    std::set<int> m_boxes; // by the ids of their shapes
};
