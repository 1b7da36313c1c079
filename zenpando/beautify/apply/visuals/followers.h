// A shape of a diagram can name others that keep their place beside it when it moves or grows: its followers.
#pragma once

#include "host/base/result.h"

#include <vector>

class KPandoBeautifyUnit;
class Shape;

// Followers are looked for below the unit; without one there are none.

// Followers of followers come along; each shape moves once at most. S_FALSE, with nothing moved, when the leader names
// none or its lists don't fit together. Stands inside the caller's step.
HRESULT followLeader(const KPandoBeautifyUnit* anchor, Shape& leader);
// Appends its own followers. E_FAIL where the above answers S_FALSE.
HRESULT followerShapes(const KPandoBeautifyUnit* anchor, Shape& leader, std::vector<Shape*>& followers);
