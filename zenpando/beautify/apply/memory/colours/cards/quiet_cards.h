// Dark cards and cells that hardly stand out from a dark page. In a plain accent they would shout, so they take a shade
// that is as quiet on the new page: of the page, if they had its hue, else of the accent. Lines between cells that
// looked like gaps go on doing so.
#pragma once

#include "host/base/result.h"

#include <map>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

class Shape;
class _Slide;

class QuietCards
{
public:
    explicit QuietCards(_Slide& slide); // before a change, in the look that it has
    HRESULT keep(_Slide& slide) const;  // when all has its colours but the words

private:
    void keepEqual(int table, const std::vector<int>& cells);
    void leaveSetsOfColors(const std::vector<Shape*>& filled);

    struct Card {
        float contrast = 0; // to the page
        bool isLighter = false;
        bool isShadeOfPage = false;
    };
    std::map<std::pair<int, int>, Card> m_cards; // by shape and cell, 0 for the shape itself
    std::set<std::pair<int, int>> m_hidden;      // cells in the colour of the page
    std::set<std::tuple<int, int, int>> m_gaps;  // by shape, cell and border
};
