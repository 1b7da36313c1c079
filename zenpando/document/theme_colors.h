// The colours of themes as pages and services write them: "#rrggbb".
#pragma once

#include <QStringList>

class SlideBase;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

QStringList themeColorNames(SlideBase* page);              // all twelve, in the order of the colour scheme
QStringList accentColorNames(_Presentation* presentation); // the six accents of the first slide

} // namespace BEAUTIFYDOCUMENT
