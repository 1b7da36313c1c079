/*
 * Drops from a map each set that another one in it includes, by comparing all pairs.
 */
#include "zenpando/document/base/contained_sets.h"

#include <algorithm>
#include <iterator>

namespace BEAUTIFYDOCUMENT
{

void removeContainedSets(std::map<int, std::set<int>>& sets)
{
    for (auto one = sets.begin(); one != sets.end();) {
        const bool isContained = std::any_of(sets.begin(), sets.end(), [&](const auto& other) {
            // Keeps a set from counting as its own container, and of two equal sets lets only the
            // lower key find one.
            return (other.first > one->first || other.second != one->second) &&
                   std::includes(other.second.begin(), other.second.end(), one->second.begin(), one->second.end());
        });
        one = isContained ? sets.erase(one) : std::next(one);
    }
}

} // namespace BEAUTIFYDOCUMENT
