// Small pictures as the marks of lists. In the white of the page that they were made for, they would stand in boxes on
// a dark one: there it becomes clear. A light page shows them as they were.
#pragma once

#include "host/base/result.h"

class _Slide;

HRESULT clearWhiteOfMarks(_Slide& slide); // stands inside the caller's step
