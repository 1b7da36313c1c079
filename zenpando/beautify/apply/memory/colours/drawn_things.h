// What a user has drawn of shapes has its colours from the world: a house, cars on a crossing, a person at a desk, road
// signs. It keeps them in any look, lighter or darker where they would not be seen.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

class _Slide;

class DrawnThings
{
public:
    DrawnThings() = default;
    // Before a change, in the look that the slide has.
    DrawnThings(const std::vector<colored::Thing>& things, const colored::Dress& dress, _Slide& slide);
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    struct Look {
        std::optional<colored::Paint> fill;
        std::optional<colored::Paint> line;
        float contrast = 0; // to the page, where it stands on that
    };
    std::map<int, Look> m_parts; // by the ids of their shapes
};
