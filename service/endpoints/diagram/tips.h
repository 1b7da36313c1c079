// How often clients may show tips about what a slide could become, as the build has written it down.
#pragma once

#include "service/http/routes.h"

void addTipsRoute(Routes& routes, const QString& designsFolder);
