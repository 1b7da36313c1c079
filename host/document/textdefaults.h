// What a presentation says of all texts about which nothing else is said.
#pragma once

#include "host/base/result.h"

class _Master;
class _Presentation;

// Between presentations with the same defaults, slides and designs are copied without a change.
HRESULT copyTextDefaults(const _Presentation& source, _Presentation& target);

// Where the presentation leaves the size of texts outside of placeholders open, it comes from the slide's master.
// Inside the caller's step: one that is new takes the sizes of the former one, so that these texts keep theirs under
// it.
void takeFreeTextSizes(const _Master& former, _Master& master);
