// Number diagrams show values from 0 to 100. A shape that shows one is a "visual"; the visuals of an item stand in
// containers inside it, and are bound to one of its numbers by an id.
#pragma once

#include <vector>

class KBeautifyUnitBase;
class KBeautifyUnitRoot;
class KPandoBeautifyUnit;
class Shape;

// What a value changes in its visual, as the tags of templates number it.
enum class NumChange { Fill = 1, Transparency = 2, Size = 4 | 8, Arc = 16, Text = 32 };
bool valueChanges(const KBeautifyUnitBase& visual, NumChange what);

enum class IconFillStyle : int { None = 0, Filled = 1, Outlined = 2 };

bool isNumVisualIcon(Shape* shape); // an icon that fills up with its value
bool hasNumberVisualItem(const KPandoBeautifyUnit& item);
std::vector<KPandoBeautifyUnit*> numVisualsBelow(const KPandoBeautifyUnit& unit); // deeper ones after all children
float numberValueOf(const KPandoBeautifyUnit& item);                              // its first; 0 without one

// The visual itself when it is an icon, else the first icon two levels above it; null without one.
KPandoBeautifyUnit* iconOfVisual(const KBeautifyUnitRoot& slide, KPandoBeautifyUnit& visual);

int maxItemNumber(const KPandoBeautifyUnit& diagram); // the highest third part of its shapes' indexes; -1 without one
