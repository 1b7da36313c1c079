// Equal things, or the parts of one bar, that are told apart by the theme's accents. Where a look has brought two of
// them into one hue, all go by their own names again, if these have as many hues in it as before.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <map>
#include <utility>
#include <vector>

class _Slide;

class AccentsApart
{
public:
    AccentsApart() = default;
    // Before a change. What keeps its fill is left alone.
    AccentsApart(const std::vector<colored::Thing>& things, const colored::KeptLooks& kept);
    void keep(_Slide& slide) const; // when all else has its colours

private:
    using Set = std::map<std::pair<int, int>, colored::Paint>; // by shape and cell
    std::vector<Set> m_sets;
};
