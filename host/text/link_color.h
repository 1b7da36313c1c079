// Links take the theme's colour unless they say that the text's own counts.
#pragma once

#include "host/text/propertyset.h"

namespace text
{

extern const char ownLinkColor[]; // the "a:extLst" by which they say so

WrittenElement withOwnColor(WrittenElement link);

} // namespace text
