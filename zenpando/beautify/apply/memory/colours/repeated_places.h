// Where slides have something in common: a headline, the line below it, a mark beside it.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <tuple>
#include <utility>
#include <vector>

class Shape;

class RepeatedPlaces
{
public:
    void add(const std::vector<colored::Thing>& things); // of one slide more

    bool comesBack(const Shape& shape) const; // whatever colour it had
    // On a good part of the slides, and in this colour each time: the deck is dressed in it.
    bool isDress(const QRectF& formerFrame, QRgb former) const;

private:
    using Frame = std::tuple<int, int, int, int>;
    static Frame placeOf(const QRectF& frame);

    int m_slides = 0;
    std::map<Frame, int> m_frames;                   // on how many slides
    std::map<std::pair<Frame, QRgb>, int> m_colored; // the same, in this colour
};
