// Pale boxes that belong together, as steps of one size or rooms of a plan: a dark look turns the grey and white ones
// dark and leaves the coloured ones pale.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class _Slide;

class PaleSets
{
public:
    PaleSets() = default;
    PaleSets(const std::vector<colored::Thing>& things, _Slide& slide); // before a change
    // When all has its colours but the words: where most are still pale, all are, and walls between dark rooms are
    // seen.
    void keep(_Slide& slide) const;

private:
    struct Box {
        int id;
        colored::Paint fill;
        std::optional<colored::Paint> line;
        bool isRoom; // it touches others
    };
    std::vector<std::vector<Box>> m_sets;
};
