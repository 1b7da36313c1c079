// Things that hang together, by way of others or at once.
#pragma once

#include <algorithm>
#include <vector>

namespace BEAUTIFYDOCUMENT
{

// Takes the first one out, with all that hang on it.
template<typename Thing, typename HangTogether>
std::vector<Thing> takeHeap(std::vector<Thing>& things, typename std::vector<Thing>::iterator first,
                            const HangTogether& hangTogether)
{
    std::vector<Thing> heap{*first};
    things.erase(first);
    for (size_t i = 0; i < heap.size(); ++i) {
        const auto joining =
            std::ranges::stable_partition(things, [&](const Thing& other) { return !hangTogether(heap[i], other); });
        heap.insert(heap.end(), joining.begin(), joining.end());
        things.erase(joining.begin(), joining.end());
    }
    return heap;
}

} // namespace BEAUTIFYDOCUMENT
