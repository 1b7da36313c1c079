// Designs for the slides of a whole deck. A skin and a family of layouts are each one look of the designs; its number
// names them.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"

void addDeckMatchingRoutes(Routes& routes, const Designs& designs); // which outlive them
