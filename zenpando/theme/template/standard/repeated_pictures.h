// Text slides often carry the same small pictures in the same places: ornaments of the old design.
#pragma once

#include "zenpando/theme/template/pages/pagerecord.h"

namespace theme_template
{

// Finds, among the first page's pictures, those that are together and at the same places on as many pages as can be,
// and deletes them from the pages with these indexes (from 0, ascending); with them go the marks that were drawn at the
// head of several slides. What stands by a title belongs to it, and stays. Stands inside the caller's step.
void removeRepeatedPictures(const PageRecords& pages, const std::vector<int>& slideIndexes);

} // namespace theme_template
