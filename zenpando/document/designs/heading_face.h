// A design's face for headings may lack the script that a deck is written in. Its letters would come from another face,
// beside figures and signs in this one.
#pragma once

#include "host/base/result.h"

#include <vector>

class _Master;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// Inside the caller's step: headings take the design's face for texts where that has all letters of the deck's titles,
// and their own hasn't.
HRESULT completeHeadingFaces(const std::vector<_Master*>& designs, _Presentation& deck);

} // namespace BEAUTIFYDOCUMENT
