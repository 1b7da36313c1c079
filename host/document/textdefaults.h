// What a presentation says of all texts about which nothing else is said.
#pragma once

#include "host/base/result.h"

class _Presentation;

// Between presentations with the same defaults, slides and designs are copied without a change.
HRESULT copyTextDefaults(const _Presentation& source, _Presentation& target);
