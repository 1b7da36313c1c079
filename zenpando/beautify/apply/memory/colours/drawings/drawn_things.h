// What a user has drawn of shapes has its colours from the world: a house, cars on a crossing, a person at a desk, road
// signs. It keeps them in any look.
#pragma once

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/drawings/parts_apart.h"

#include "host/base/result.h"

#include <vector>

class NamedColors;
class _Slide;

class DrawnThings
{
public:
    DrawnThings() = default;
    // Before a change, in the look that the slide has.
    DrawnThings(const std::vector<colored::Thing>& things, const colored::Dress& dress, const NamedColors& named,
                _Slide& slide);
    bool has(int shapeId) const { return m_looks.has(shapeId); }
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    DrawnLooks m_looks;
    PartsApart m_apart;
};
