// Colours and fonts for a deck by a few words of a chat. The words rank, and never exclude; unknown ones count for
// nothing, so there is always a result. Equal requests get equal answers.
#pragma once

#include "service/http/routes.h"

class ColorCatalogue;
class FontGroups;
class Themes;

void addChatSchemeRoutes(Routes& routes, const ColorCatalogue& colors, const FontGroups& fonts,
                         const Themes& themes); // all outlive them
