// What is added to a text box from outside its style: an icon for each point, and the title in English.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"

void addTextAdditionRoutes(Routes& routes, const Keys& keys, const QString& designsFolder);
