#pragma once

#include <algorithm>
#include <iterator>

namespace identify
{

// For orders with tolerances or scores. They can run in a circle, which the standard sorts must never be given. What
// the order doesn't tell apart stays as it stood.
template<class Iterator, class Before>
void insertionSort(Iterator first, Iterator last, Before before)
{
    for (Iterator next = first; next != last; ++next) {
        Iterator place = next;
        while (place != first && before(*next, *std::prev(place)))
            --place;
        std::rotate(place, next, std::next(next));
    }
}

template<class List, class Before>
void insertionSort(List& list, Before before)
{
    insertionSort(list.begin(), list.end(), before);
}

} // namespace identify
