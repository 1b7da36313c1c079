// A broad band in a strong colour at one side of a light page, with what is drawn on it. Words stand beside it or on
// it, and would stand beside nothing in another look. So would a caption on a band at its foot.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <optional>

class _Slide;

bool hasSidePanel(_Slide& slide);
bool takesSidePanel(_Slide& former, _Slide& now); // as bringSidePanel does

// Inside the caller's step. S_FALSE where there was none, where the look has something there, or where words would
// cross its edge.
HRESULT bringSidePanel(_Slide& former, _Slide& now);

// In a look that is light or has something there. The logos that it showed are seen again.
void removeNeedlessSidePanel(_Slide& slide);

// The new look's own for a panel that was coloured so, as dark or light as what stands on it needs it. Pale greys stay.
std::optional<drawing::Color> panelColorInLook(QRgb former, _Slide& now);
