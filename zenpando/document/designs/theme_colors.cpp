#include "zenpando/document/designs/theme_colors.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/designs/background_styles.h"

#include "host/document/design.h"
#include "host/drawing/theme.h"
#include "host/shell/widgets/kcolorcombobox.h"

#include <QJsonArray>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

QVector<QColor> themeColorsOfAgent(const drawing::IThemeAgent* agent)
{
    QVector<QColor> colors;
    const drawing::ThemeColorScheme* scheme = agent ? agent->colorScheme() : nullptr;
    if (!scheme)
        return colors;
    const drawing::SchemeColorInterpreter interpreter = agent->interpreter();
    for (int slot = 0; slot < scheme->count(); ++slot)
        colors.append(QColor(scheme->getColor(slot).toRgb(interpreter)));
    return colors;
}

QVector<QColor> themeColorsOfModel(SlideBase* page)
{
    return page ? themeColorsOfAgent(&page->themeAgent()) : QVector<QColor>();
}

QStringList themeColorNames(SlideBase* page)
{
    QStringList names;
    for (const QColor& color : themeColorsOfModel(page))
        names.append(color.name());
    return names;
}

QStringList accentColorNames(_Presentation* presentation)
{
    constexpr int accents = 6;
    return themeColorNames(getSlideByIndex(presentation, 1)).mid(drawing::Color::Accent1, accents);
}

HRESULT setThemeSchemeColors(SlideBase* page, const QJsonArray& colors)
{
    if (!page || colors.size() != drawing::ThemeColorScheme::fullCount)
        return E_FAIL;
    drawing::ThemeColorScheme scheme = page->hasOwnColorScheme() ? page->colorScheme() : drawing::ThemeColorScheme();
    for (int slot = 0; slot < colors.size(); ++slot) {
        const QColor color(colors[slot].toString());
        if (!color.isValid())
            return E_FAIL;
        scheme.setColor(slot, drawing::Color::fromQColor(color));
    }
    return page->setColorScheme(scheme);
}

QString themeColorKey(const Design* design)
{
    if (!design || design->isFree())
        return {};
    return themeColorNames(&design->master()).join(QString()) +
           QString::number(std::max(0, backgroundStyleIndex(&design->master())));
}

drawing::Color themeColorAt(int row, int column)
{
    KColorCombobox::updateThemeColorVector();
    return KColorCombobox::getThemeColorVector().value(row * KColorCombobox::Columns + column).color();
}

} // namespace BEAUTIFYDOCUMENT
