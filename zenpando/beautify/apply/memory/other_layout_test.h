// A slide takes another layout, as with each other look.
#pragma once

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"

inline HRESULT moveTo(CustomLayout& layout, _Slide& slide)
{
    return slide.presentation().transactionTool().change(
        [&] { return changeLook({&slide}, SlideMemory::Colors, [&] { return slide.setLayoutOnly(layout); }); });
}
