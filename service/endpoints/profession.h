// What users do for a living, told from their device.
#pragma once

#include "service/http/routes.h"

void addProfessionRoute(Routes& routes);
