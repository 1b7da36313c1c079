// Shorthands for widgets that paint themselves in the look of the skin.
#pragma once

#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

// Whole pixels, which grow with the screen.
inline int scaled(double pixels)
{
    return int(KQUARXStyle::dpiScaled(pixels));
}

// A colour that all widgets share: "text", "hover", "line".
inline QColor commonColor(const char* entry)
{
    return KDrawHelper::getColorFromTheme(QStringLiteral("common"), QLatin1String(entry));
}
