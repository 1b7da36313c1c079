// New colours for a master, with one of the four standard backgrounds. Each call happens wholly or not at all and
// stands in the caller's step.
#pragma once

#include "host/base/result.h"
#include "zenpando/theme/colour/art_pictures.h"

#include <QColor>
#include <QVector>

class SlideBase;
class _Master;

enum BackgroundMode : int { BackgroundLight1, BackgroundLight2, BackgroundDark1, BackgroundDark2 };

constexpr bool isBackgroundMode(int mode)
{
    return mode >= BackgroundLight1 && mode <= BackgroundDark2;
}

constexpr bool isDarkBackgroundMode(int mode)
{
    return mode == BackgroundDark1 || mode == BackgroundDark2;
}

// The colours in the scheme's order; places beyond the list keep theirs. Background pictures stay, and so do the
// layouts' own grounds, each with the text colours that it had. Texts that master and layouts colour by an accent stay
// readable. E_FAIL for an invalid colour or mode.
HRESULT applyColorSchemeToMaster(_Master* master, const QVector<QColor>& colors, int mode,
                                 theme_color::PagesInUse inUse = theme_color::PagesInUse::OfSlides);

// Before a scheme that is to come next: whatever the master's slides have in colours like those of the theme changes
// with them, and so do grounds that run from one of these to others. Nothing looks much different yet.
HRESULT joinColorsOfTheme(_Master& master, const QVector<QColor>& coming);

// As applyColorSchemeToMaster, for exactly twelve colours; decorations that ask for it get the brightness that suits
// the new background.
HRESULT applyThemeColorsToMaster(_Master* master, const QVector<QColor>& colors, int mode);

void updateBrightShapes(SlideBase& page, int mode);
