// Parts that lie on one another are told apart by their colours: the stripes of a vest, the brim of a helmet. Where two
// of them would run into one, what they belong to keeps its own colours, and so does what is like it.
#pragma once

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include <utility>
#include <vector>

class PartsApart
{
public:
    PartsApart() = default;
    // Before a change. `page` is without what stands on it.
    PartsApart(std::vector<colored::Things> heaps, const SlideGrounds& page);
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    struct Set { // of heaps that are alike
        DrawnLooks looks;
        std::vector<std::pair<int, int>> apart; // by the ids of their shapes
    };
    std::vector<Set> m_sets;
};
