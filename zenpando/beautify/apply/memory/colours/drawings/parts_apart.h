// Parts that lie on one another are told apart by their colours: the stripes of a vest, the brim of a helmet. Where two
// of them would run into one, what they belong to keeps its own colours, and so does what is like it. The same goes for
// a bare figure that has kept most of its colours: the head of a bee stays as black as its stripes.
#pragma once

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include <map>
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
    using Colors = std::map<int, QRgb>; // by the ids of shapes
    struct Set {                        // of heaps that are alike
        DrawnLooks looks;
        std::vector<std::pair<int, int>> apart; // by the ids of their shapes
        std::vector<Colors> figures;            // as they were
    };
    static bool isTorn(const Colors& figure, const Colors& colors);

    std::vector<Set> m_sets;
};
