// Of two equal things one is red, as what goes wrong often is, and the other isn't. Where the look's colours have
// turned that about, they change places, with all that goes with either.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <utility>

class _Slide;

class TurnedReds
{
public:
    TurnedReds() = default;
    explicit TurnedReds(const std::vector<colored::Thing>& things); // before a change

    void keep(_Slide& slide) const; // when all else has its colours

private:
    std::map<std::pair<int, int>, QRgb> m_fills, m_lines, m_words; // in either colour, by shape and cell
    QRgb m_red = 0, m_other = 0;
};
