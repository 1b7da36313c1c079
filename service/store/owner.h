// Whose records a request is about.
#pragma once

#include "service/http/http.h"

// A name for files: the same for all requests of one user, and one for all who aren't signed in.
QString ownerOf(const HttpRequest& request);
