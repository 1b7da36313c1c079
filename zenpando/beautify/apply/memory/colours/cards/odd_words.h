// The one figure in another colour among equal ones, as a red 68 on the first of four cards. Where a look gives the
// others its hue, they become plain: it goes on being seen first.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <utility>
#include <vector>

class _Slide;

class OddWords
{
public:
    OddWords() = default;
    OddWords(const std::vector<colored::Thing>& things, const drawing::SchemeColorInterpreter& theme); // as it is seen

    void keep(_Slide& slide) const;

private:
    using Place = std::pair<int, int>; // by shape and cell
    struct Odd {
        Place own;
        std::vector<Place> others;
    };
    std::vector<Odd> m_odd;
};
