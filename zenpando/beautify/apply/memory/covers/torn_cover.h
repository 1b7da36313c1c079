// The words of a cover that stood here and there in its picture, or among its drawings. On a plain page nothing would
// hold them together.
#pragma once

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"

class TornCover
{
public:
    explicit TornCover(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: they look as the new layout says where that has nothing like the picture.
    // False for all other slides.
    bool takeLayout(_Slide& slide) const;

private:
    page_shares::Ornaments m_art; // none behind words that stand in a line
};
