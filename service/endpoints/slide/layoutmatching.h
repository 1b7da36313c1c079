// Layouts for a slide, and a whole look for a deck: slides are known by the units that a client tells of.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"

void addLayoutMatchingRoutes(Routes& routes, Designs& designs);
