// Before a theme is put on, the slides are moved onto standard layouts that are made of their own looks: from then on
// each has a layout of a name that the theme has too, and its title is a placeholder.
#pragma once

#include "host/base/result.h"

#include <vector>

class PageKindMapping;
class _Presentation;

namespace theme_template
{

struct StandardLayoutContext {
    _Presentation& presentation;
    std::vector<int> slideIndexes; // from 0, ascending; all other slides are looked at, and stay as they are
    unsigned flags;                // see StandardLayoutFlag
    PageKindMapping& pageMapping;  // analysed
};

// The new design is the presentation's first. Stands inside the caller's step; the first failure ends it.
HRESULT applyStandardLayouts(const StandardLayoutContext& context);

} // namespace theme_template
