// A slide takes another layout, as with each other look.
#pragma once

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

struct OtherLayout {
    Deck made;
    _Slide& slide;
    CustomLayout& other; // so far like its own
};

inline OtherLayout slideWithOtherLayout(int layoutCode = LayoutBlank)
{
    const Deck made = deck().slide(layoutCode);
    _Slide& slide = made.on(1);
    return {made, slide, *slide.layout()->copyTo(*slide.master(), -1)};
}

inline HRESULT moveTo(CustomLayout& layout, _Slide& slide)
{
    return slide.presentation().transactionTool().change(
        [&] { return changeLook({&slide}, SlideMemory::Colors, [&] { return slide.setLayoutOnly(layout); }); });
}
