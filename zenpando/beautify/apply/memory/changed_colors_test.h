// Slides whose colours change, as with each other look.
#pragma once

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <functional>

inline HRESULT changeColors(Deck& made, const std::function<HRESULT()>& change) // of the first slide
{
    return made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Colors, change); });
}
