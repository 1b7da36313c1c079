/*
 * Drops sets that lie within another set of the map; of equal sets the one with the highest key
 * stays. With 1:{5}, 2:{5,6}, 3:{6}, key 1 goes because 2 holds it, then 2 removes 3.
 */
#include "zenpando/document/contained_sets.h"

#include <algorithm>
#include <iterator>

namespace BEAUTIFYDOCUMENT
{

void removeContainedSets(std::map<int, std::set<int>>& sets)
{
    const auto isIn = [](const std::set<int>& inner, const std::set<int>& outer) {
        return std::includes(outer.begin(), outer.end(), inner.begin(), inner.end());
    };
    for (auto one = sets.begin(); one != sets.end();) {
        const bool isContained =
            std::any_of(std::next(one), sets.end(), [&](const auto& later) { return isIn(one->second, later.second); });
        const auto next = std::next(one);
        if (isContained)
            sets.erase(one);
        else
            std::erase_if(
                sets, [&](const auto& other) { return other.first > one->first && isIn(other.second, one->second); });
        // The next element may have just been erased, so it is looked up anew by key.
        one = isContained ? next : sets.upper_bound(one->first);
    }
}

} // namespace BEAUTIFYDOCUMENT
