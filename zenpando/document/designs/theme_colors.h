// The colours of themes. Pages and services write them as "#rrggbb", in the order of the colour scheme: dark 1, light
// 1, dark 2, light 2, six accents, link, followed link.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <QColor>
#include <QStringList>

class Design;
class QJsonArray;
class SlideBase;
class _Presentation;

namespace drawing
{
class IThemeAgent;
}

namespace BEAUTIFYDOCUMENT
{

QVector<QColor> themeColorsOfAgent(const drawing::IThemeAgent* agent);
QVector<QColor> themeColorsOfModel(SlideBase* page); // a slide's own ones, when it has any

QStringList themeColorNames(SlideBase* page);
QStringList accentColorNames(_Presentation* presentation); // the six accents of the first slide

// All twelve, as names; for a slide they are its own from then on. E_FAIL for another number or an unknown name.
HRESULT setThemeSchemeColors(SlideBase* page, const QJsonArray& colors);

// Equal for designs of the same colours and background. Empty without a design.
QString themeColorKey(const Design* design);

// As the colour picker shows them: ten in each row. Black outside of it.
drawing::Color themeColorAt(int row, int column);

} // namespace BEAUTIFYDOCUMENT
