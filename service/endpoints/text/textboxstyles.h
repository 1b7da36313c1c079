// Styles for one text box: what kind of text it holds, and the styles for that kind.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"

void addTextboxStyleRoutes(Routes& routes, const Keys& keys, const Designs& designs);
