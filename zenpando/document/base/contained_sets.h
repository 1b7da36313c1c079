#pragma once

#include <map>
#include <set>

namespace BEAUTIFYDOCUMENT
{

// Leaves only sets that no other set contains. Of two equal ones the one with the higher key stays.
void removeContainedSets(std::map<int, std::set<int>>& sets);

} // namespace BEAUTIFYDOCUMENT
