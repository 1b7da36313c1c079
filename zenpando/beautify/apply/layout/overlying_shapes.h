// A shape that lies on another one follows it through a layout apply: it keeps its place and size on it, and stays
// above it. Tags remember the two meanwhile. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"

class KPandoBeautifyUnit;
class _Slide;

HRESULT tagOverlyingPairs(_Slide& slide); // as the "group" reading of the recognition in force tells them
HRESULT copyOverlyingTags(KPandoBeautifyUnit& place, const KPandoBeautifyUnit& unit);
HRESULT restoreOverlyingPairs(_Slide& slide); // the tags go
