// The one with a colour of its own among shapes that are equal otherwise, as the last of some steps. Another look may
// give it any other, but not a red or a green: it would warn, or agree.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <utility>
#include <vector>

class _Slide;

class OddColors
{
public:
    OddColors() = default;
    explicit OddColors(const std::vector<colored::Thing>& things);

    void keep(_Slide& slide) const;

private:
    struct Odd {
        colored::Paint fill;
        std::optional<colored::Paint> line;
        std::pair<int, int> other; // one of those, by shape and cell
    };
    std::map<std::pair<int, int>, Odd> m_odd;
};
