// Some slides have the deck's colours for grounds and letters the other way round, and a sheet in that for letters over
// the whole page: they look like all others. Where a look makes the deck dark, the sheet takes that for grounds.
#pragma once

#include "host/base/result.h"

class _Slide;

bool hasSheetInColorOfLetters(_Slide& slide); // over the whole page

class ReversedSheet
{
public:
    explicit ReversedSheet(_Slide& before);
    HRESULT keep(_Slide& slide) const; // before anything else gets its colours

private:
    bool m_isOne;
};
