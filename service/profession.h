// What users do for a living, told from their device.
#pragma once

#include "service/routes.h"

void addProfessionRoute(Routes& routes);
