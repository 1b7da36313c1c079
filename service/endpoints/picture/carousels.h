// The carousels that a page offers for the pictures of a slide.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"

void addCarouselRoute(Routes& routes, const Designs& designs); // outlives the routes
