// Small ornaments beside the place that a page has for its title.
#pragma once

#include "host/base/result.h"

class _Slide;

// Where all words stand elsewhere they mark nothing: this slide goes without them. Inside the caller's step.
HRESULT removeLoneMarks(_Slide& slide);
