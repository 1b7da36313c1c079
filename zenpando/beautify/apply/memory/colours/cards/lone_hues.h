// The one box in another hue than all else on its slide, as an orange note beside a blue table. It was seen first, and
// another look may give it any hue but that of the others. An amber one warns, which no green or purple does.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <vector>

class _Slide;

class LoneHues
{
public:
    LoneHues() = default;
    LoneHues(const std::vector<colored::Thing>& things, const colored::Dress& dress); // before a change
    void keep(_Slide& slide) const;

private:
    colored::KeptLooks m_former; // one at most
};
