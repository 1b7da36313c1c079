// The words with which templates ask for the user's own.
#pragma once

#include "host/base/result.h"

#include <functional>
#include <vector>

class _Slide;
class SlideRange;

// They become prompts, in the user's language: gone with the first letter, and never shown to an audience. What stays
// on such slides, as "Contents", is translated. Stands inside the caller's step.
HRESULT turnSamplesIntoPrompts(const SlideRange& slides);

// For a picture of the slides, which shows no prompts.
HRESULT translateSamples(const SlideRange& slides);

// Makes prompts of the samples that a change of the slide brings. Words that stood there before are the user's own, and
// stay.
HRESULT changeWithPrompts(_Slide& slide, const std::function<HRESULT()>& change);
HRESULT changeWithPrompts(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change);

// The same for a picture of the slide, which shows no prompts: there the samples are words in the user's language.
HRESULT changeForPicture(_Slide& slide, const std::function<HRESULT()>& change);
