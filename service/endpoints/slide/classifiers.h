// The classifiers: they get a picture and an outlook of each page, and name what they find by its place in the picture.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"
#include "service/store/uploads.h"

void addClassifierRoutes(Routes& routes, const Keys& keys, const Uploads& uploads);
