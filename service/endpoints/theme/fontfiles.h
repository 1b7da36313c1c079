// The pairs of faces to choose from, and where the fonts lie that clients must fetch.
#pragma once

#include "service/http/routes.h"

class FontGroups;
class Keys;
class Themes;

// All outlive the routes. A theme's number also stands for the group of its fonts.
void addFontRoutes(Routes& routes, const Keys& keys, const Themes& themes, const FontGroups& groups);
