// The few strong colours that a deck shows again and again. What its theme names may be far from them.
#pragma once

#include <vector>

struct SeenColour {
    unsigned rgb = 0; // 0xrrggbb
    double share = 0; // of the page that it fills
};
using SeenColours = std::vector<SeenColour>; // of the areas on one slide, and on its layout

constexpr int mostColouredSlides = 40; // that are looked at, the first ones

// The most seen first. Tints, greys and what only one slide shows aren't among them.
std::vector<unsigned> coloursOfDeck(const std::vector<SeenColours>& slides);
