#pragma once

#include "zenpando/core/siblinglibraries.h"

// The template service may bring theme classes of its own; they must be there before a widget reads them.
inline void registerExtendedThemeResources()
{
    if (IKPomraCore* core = getPomraCore())
        core->call(QStringLiteral("registerExtendResource"), {});
}
