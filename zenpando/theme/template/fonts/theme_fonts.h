// Makes texts follow the theme's fonts: titles those for headings, all else those for texts. A shape that fails doesn't
// stop the others. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QString>

#include <vector>

class Designs;
class Shape;
class Shapes;
class _Master;
class _Presentation;
class _Slide;

namespace drawing
{
class ThemeFontScheme;
}

// By the categories of font_extraction.h: the reference, then the face, as in "+mj-ltCarlito".
using ThemeFontTable = QHash<QString, QString>;

void buildThemeFontTable(const drawing::ThemeFontScheme& scheme, ThemeFontTable& table);
HRESULT presentationThemeFontScheme(_Presentation* presentation,
                                    drawing::ThemeFontScheme* scheme); // of its first slide

HRESULT applyThemeFonts(_Presentation& presentation, bool skipTitlesOnTitleSlides); // designs and slides
HRESULT applyThemeFontsToSlides(_Presentation& presentation, const std::vector<int>& slideIndexes); // from 0; none: all
// The same for slides of several designs, once all else has changed: their words keep their places and sizes.
HRESULT followThemeFonts(const std::vector<_Slide*>& slides);
HRESULT applyThemeFontsToDesigns(Designs& designs, const ThemeFontTable& table);
HRESULT applyThemeFontsToMaster(_Master& master, const ThemeFontTable& table); // with its layouts
HRESULT applyThemeFontsToShapes(Shapes& shapes, const ThemeFontTable& table, bool skipTitleUnits);
HRESULT applyThemeFontsToShape(Shape& shape, const ThemeFontTable& table, bool skipTitleUnits);

// With two values of the table. A script that follows the theme already stays as it is.
HRESULT setTextFrameThemeFonts(Shape& shape, const QString& latin, const QString& eastAsian); // also of a table
HRESULT setChartThemeFonts(Shape& chart, const QString& latin, const QString& eastAsian);
