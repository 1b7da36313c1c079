// What is reported of the use of text box styles. E_FAIL for a kind that has no event.
#pragma once

#include "host/base/result.h"

#include <QString>

enum class ButtonReport : int { Shown = 0, Clicked = 1 };
HRESULT reportQuickStyleButton(ButtonReport kind);

enum class HierarchyReport : int { Shown = 0, LevelChosen = 1 };
HRESULT reportOutlineHierarchy(HierarchyReport kind, int level = 0);

enum class StyleReport : int { Shown = 0, Preview = 1, Apply = 2 };
HRESULT reportMoreStyle(StyleReport kind, const QString& typeName, const QString& templateId = {});
