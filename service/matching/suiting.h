// What makes a design suit a slide, by what it holds and in which order.
#pragma once

#include "service/reading/reading.h"
#include "service/store/design.h"

#include <algorithm>

template<class Holds>
bool allItems(const Reading& reading, Holds holds)
{
    return std::all_of(reading.items.begin(), reading.items.end(), holds);
}

bool isCollage(const Design& design);
bool isCarousel(const Design& design);
// One text takes all of its points, with the words that lead to them.
bool holdsPassage(const Design& design);
// Each picture has a caption or a point of its own, and stays beside it.
bool areCaptioned(const Reading& reading);
// Steps only count; arrows and timelines say that one point leads to the next.
bool hasOrderFor(const Design& design, const Reading& reading);
