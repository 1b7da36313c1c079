// Cards that look the same stay the same, and so do the parts of equal drawings and of one bar. On a photo, a texture
// or a gradient, which is lighter here than there, some of them would sink into their ground and others would not.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <set>
#include <vector>

class Shape;
class _Slide;

class EqualCards
{
public:
    explicit EqualCards(const std::vector<colored::Thing>& things); // before a change, in the look that it has
    // When all has its colours but the words. The others go with those that lead.
    HRESULT keep(_Slide& slide, const std::set<const Shape*>& leading = {}) const;

private:
    std::vector<std::vector<int>> m_sets; // of shapes, by their ids
};
