// Empty tables that clients insert.
#pragma once

#include "service/http/routes.h"

void addTableUnitsRoute(Routes& routes, const QString& designsFolder);
