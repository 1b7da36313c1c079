// The four standard backgrounds of a theme: its two light and its two dark colours, with text that can be read on them.
#pragma once

#include "host/base/result.h"
#include "host/document/fillformat.h"
#include "host/drawing/shapestyle.h"

#include <array>

class SlideBase;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

const std::array<drawing::ShapeStyle, 4>& standardBackgroundStyles(); // light 1, light 2, dark 1, dark 2
int backgroundStyleIndex(SlideBase* page);                            // among them; -1 for all other backgrounds

// The same as templates and services number them: 1 light 1, 2 light 2, 3 dark 2, 4 dark 1; 0 for other backgrounds.
int backgroundStyleNumber(SlideBase* page);
int currentViewBackgroundStyleNumber();

// Of the master that the first slide follows.
FillFormatType masterBackgroundFillType(_Presentation* presentation); // Mixed when it can't be had
HRESULT copyMasterBackgroundFill(_Presentation* source, _Presentation* target);

// A plain or gradient background of a fixed colour follows the theme from then on. Others stay.
HRESULT setBackgroundFillThemeColor(SlideBase* page, int themeColorIndex);

} // namespace BEAUTIFYDOCUMENT
