// Equal things, or the parts of one bar, that are told apart by the theme's accents. Where a look has brought two of
// them into one hue, all go by their own names again, if these have as many hues in it as before.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <utility>
#include <vector>

class _Slide;

class AccentsApart
{
public:
    AccentsApart() = default;
    explicit AccentsApart(const std::vector<colored::Thing>& things); // before a change
    void keep(_Slide& slide) const;                                   // when all else has its colours

private:
    using Set = std::map<std::pair<int, int>, colored::Paint>; // by shape and cell
    std::vector<Set> m_sets;
};
