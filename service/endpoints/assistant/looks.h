// Looks for whole decks, by the words that people have for colours and styles.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"
#include "service/store/themes.h"

void addLookRoutes(Routes& routes, const Designs& designs, const Themes& themes);
