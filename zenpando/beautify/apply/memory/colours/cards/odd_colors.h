// The one with a colour of its own among shapes that are equal otherwise, as the last of some steps. Another look may
// give it any other, but not that of its like, nor a red or a green: it would warn, or agree. Where each has its own
// and most have kept it, all do.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <functional>
#include <map>
#include <optional>
#include <utility>
#include <vector>

class _Slide;

namespace colored
{
// Equal shapes with words, as the layers of something, each in another colour.
std::vector<Things> setsInColorsOfTheirOwn(const std::vector<Thing>& things,
                                           const std::function<bool(const Thing&)>& isMeant);
} // namespace colored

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
    void findSets(const std::vector<colored::Thing>& things);
    using Colors = std::map<std::pair<int, int>, QRgb>;
    using Former = std::map<std::pair<int, int>, const Look*>; // those that come back
    void addTorn(const Colors& present, Former& former) const;

    std::vector<Odd> m_odd;
    std::vector<std::vector<Look>> m_sets; // each in a colour of its own
};
