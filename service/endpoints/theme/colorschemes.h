// The colour schemes to choose from, new ones made of a few colours, and those that a user has chosen last.
#pragma once

#include "service/http/routes.h"

class ColorCatalogue;

void addColorSchemeRoutes(Routes& routes, const QString& dataFolder, const ColorCatalogue& catalogue); // outlives them
