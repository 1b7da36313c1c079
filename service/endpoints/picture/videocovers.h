// Covers for a video, made for its poster.
#pragma once

#include "service/http/routes.h"

void addVideoCoverRoute(Routes& routes);
