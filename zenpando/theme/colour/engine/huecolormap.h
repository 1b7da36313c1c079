// Which theme colour each hue becomes: the most used one takes the first of an order, the next one the second ...
// Shades of one hue that were picked by hand are a family, and become shades of one theme colour.
#pragma once

#include "zenpando/theme/colour/engine/colordata.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include <QSet>

namespace theme_color
{

struct HueShade {
    int index = NoThemeColor;
    float brightness = 0; // of a lighter one in its family
};
using HueToIndex = QHash<QRgb, HueShade>;
using ColorModMap = QHash<QPair<QRgb, QRgb>, ColorData>; // by ground and hue: what highlighted words became

struct HueColorMap {
    QSet<QRgb> seenHues; // on a slide's shapes, their texts included
    HueToIndex hueToIndex;
    QVector<int> themeIndexes; // the order that was asked for; empty = none
    ColorModMap colorModMap;
};

bool areOfOneFamily(QRgb one, QRgb other);
// No brown and orange: as light as each other, they would be one and the same in another hue.
bool areShadesOfOne(QRgb one, QRgb other);
bool isDarkGrey(QRgb hue); // as an accent a slate would shout: it takes the theme's dark colour
bool isTint(QRgb color);   // a mint or a rose; white and what is nearly grey are none
bool isAsLightAsTint(QRgb color);
bool isFaintTint(QRgb color); // nearly grey, but for somebody who sees it beside the strong colour
// Picked by hand, as brown letters on gold. On another strong colour they would be a remnant.
bool areInShadeOf(QRgb ground, const TextRun& words);
// How much lighter than the darkest of its family, where that can be seen at a glance.
float brightnessBeside(QRgb darkest, QRgb color);

HueShade asDark(const SchemeColorInterpreterEx& scheme, QRgb color, int index); // a shade of the theme's colour

const QVector<int>& accentOrder();
QVector<int> readColorOrder(const QString& templateColorScheme); // JSON; empty when it tells none

HueColorMap buildSlideHueMap(const SchemeColorInterpreterEx& scheme, const std::vector<Shape*>& shapes,
                             const QVector<int>& themeIndexes);
// Series come before all else.
HueColorMap buildChartHueMap(const SchemeColorInterpreterEx& scheme, std::vector<chart::Element> elements,
                             const QVector<int>& themeIndexes);
// The hues of the table's style keep their theme colours, and the others take those that are left first. Pale bands of
// one hue go with the head.
HueColorMap buildCellHueMap(const SchemeColorInterpreterEx& scheme, std::vector<CellFillAgent>& cells,
                            const QVector<int>& themeIndexes);

} // namespace theme_color
