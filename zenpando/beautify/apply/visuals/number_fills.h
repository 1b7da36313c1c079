// The colours of a shape that shows a value: its main colour reaches as far as the value, its second one fills the
// rest. All stand inside the caller's step, and answer S_FALSE for a shape whose tags or fill don't allow it.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"

HRESULT applyNumVisualFill(Shape& shape, float percent, const ColorLists& colorLists);
HRESULT applyNumVisualTransparency(Shape& shape, float percent); // 100 is opaque
HRESULT applyIconFillStyle(Shape& icon, IconFillStyle style, const ColorLists& colorLists);
HRESULT recolorNumVisual(Shape& shape, const QStringList& colors); // one that is partly filled
