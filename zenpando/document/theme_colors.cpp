/*
 * Reads a page's colour scheme slot by slot into names; a null page gives an empty list.
 */
#include "zenpando/document/theme_colors.h"

#include "zenpando/document/active_document.h"

#include "host/drawing/scheme.h"

namespace BEAUTIFYDOCUMENT
{

QStringList themeColorNames(SlideBase* page)
{
    QStringList names;
    for (int slot = 0; page && slot < drawing::ThemeColorScheme::fullCount; ++slot)
        names.append(page->colorScheme().getColor(slot).toQColor().name());
    return names;
}

QStringList accentColorNames(_Presentation* presentation)
{
    // The names stand in slot order, so six taken from Accent1 on are the accents.
    constexpr int accents = 6;
    return themeColorNames(getSlideByIndex(presentation, 1)).mid(drawing::Color::Accent1, accents);
}

} // namespace BEAUTIFYDOCUMENT
