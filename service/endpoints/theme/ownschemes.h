// The colour schemes and font groups that users have made. They are kept for good: a file for each user who is signed
// in, and one for all who aren't.
#pragma once

#include "service/http/routes.h"

void addOwnSchemeRoutes(Routes& routes, const QString& dataFolder);
