// The words with which templates ask for the user's own.
#pragma once

#include "host/base/result.h"

class SlideRange;

// They become prompts, in the user's language: gone with the first letter, and never shown to an audience. What stays on
// such slides, as "Contents", is translated. Stands inside the caller's step.
HRESULT turnSamplesIntoPrompts(const SlideRange& slides);
