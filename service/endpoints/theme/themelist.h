// The list of themes to choose from, for the strip in the ribbon and for the pages.
#pragma once

#include "service/endpoints/recommendations.h"

class Keys;
class Themes;

// The body has "position", "offset", "limit"; it may have the deck's first slide ("kv", "token", "encrypt_data",
// "background_index"), by which the themes are ranked then. Without it neighbours differ as much as they can.
void addThemeLists(Recommendations& recommendations, const Themes& themes, const Keys& keys);
