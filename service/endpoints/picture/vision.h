// Tells clients what their pictures show, and cuts the main object out.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"
#include "service/store/uploads.h"

void addVisionRoutes(Routes& routes, const Keys& keys, Uploads& uploads);
