// Colour and font schemes as single files, as the galleries keep them.
#pragma once

#include "host/drawing/scheme.h"

#include <memory>

namespace drawing
{

class SimpleThemeExport
{
public:
    // False when the file can't be written; an older one then stays as it was.
    static bool exportColorScheme(const ThemeColorScheme& scheme, const QString& path);
    static bool exportFontScheme(const ThemeFontScheme& scheme, const QString& path);
};

class SimpleThemeParse
{
public:
    // Null when the file holds no such scheme.
    static std::unique_ptr<ThemeColorScheme> readColorScheme(const QString& path);
    static std::unique_ptr<ThemeFontScheme> readFontScheme(const QString& path);

    // The folder of the user's own schemes, with a slash at its end.
    static QString customThemePath(bool colors);
};

} // namespace drawing
