// What the pages of timelines and number diagrams choose from: styles with their files, and icons.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"
#include "service/store/animations.h"

// What they refer to outlives the routes.
void addSceneDiagramRoutes(Routes& routes, const Keys& keys, const Designs& designs, const Animations& animations);
