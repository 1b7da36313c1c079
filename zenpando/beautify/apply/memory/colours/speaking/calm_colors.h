// What stands beside a red warning and is no warning itself: a look in red would hide the one among the others.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <vector>

class CalmColors
{
public:
    CalmColors() = default;
    // Before a change. `kept`: what will have its own colours after it.
    CalmColors(const std::vector<colored::Thing>& things, const colored::KeptLooks& kept, const colored::Dress& dress);
    void keep(_Slide& slide) const;

private:
    colored::KeptLooks m_warnings; // which may have left their red to it
    colored::KeptLooks m_former;
    colored::KeptLooks m_ofArt; // in the colours of the deck's art, which are gone with that
};
