// Cells and equal shapes that are told apart by colours of several hues, as the shifts of a plan are, or who says what.
// Where two of these would look nearly alike, all stay as they were.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <vector>

class _Slide;

class ToldApart
{
public:
    ToldApart() = default;
    explicit ToldApart(const std::vector<colored::Thing>& things); // before a change
    void keep(_Slide& slide) const;                                // when all has its colours but the words

private:
    std::vector<std::map<std::pair<int, int>, colored::Paint>> m_sets; // by shape and cell
};
