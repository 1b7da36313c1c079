// The one with a colour of its own among shapes that are equal otherwise, as the last of some steps. Another look may
// give it any other, but not that of its like, nor a red or a green: it would warn, or agree.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <optional>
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
    struct Look {
        std::pair<int, int> place; // by shape and cell
        colored::Paint fill;
        std::optional<colored::Paint> line;
    };
    struct Odd {
        Look own;
        std::vector<Look> others;
    };
    static Look lookOf(const colored::Thing& thing);

    std::vector<Odd> m_odd;
};
