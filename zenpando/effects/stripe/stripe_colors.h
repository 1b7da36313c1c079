// The colours of single shapes of a diagram, as places of the theme (drawing::Color::SchemeColor). What a template has
// recorded of a shape's colours tells its role.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

class Shape;
struct TextBackgroundPair;

constexpr int noSchemeColor = drawing::Color::LeaveUnchanged; // nothing is on record; setters do nothing then
constexpr bool isAccent(int schemeIndex)
{
    return schemeIndex >= drawing::Color::Accent1 && schemeIndex <= drawing::Color::Accent6;
}

int fillSchemeIndex(Shape* shape); // as recorded
int lineSchemeIndex(Shape* shape);
int textSchemeIndex(Shape* shape);

bool shapeHasFill(Shape* shape);
bool shapeHasLine(Shape* shape);
bool shapeUsesAccentColor(Shape* shape); // as it looks now

// The first row of variants below a theme colour, as the colour picker shows them.
drawing::Color lighterVariant(int schemeIndex);

// All below stand inside the caller's step and do nothing without a shape. A new colour keeps its part as transparent
// as it was, and where nothing else is said, as light.
enum class Brightness { Kept, HalfIfNone };
HRESULT setTextSchemeColor(Shape* shape, int schemeIndex);
HRESULT setTextSchemeColor(Shape* shape, int schemeIndex, double brightness);
HRESULT setFillSchemeColor(Shape* shape, int schemeIndex, Brightness brightness = Brightness::Kept);
HRESULT setLineSchemeColor(Shape* shape, int schemeIndex, Brightness brightness = Brightness::Kept);
HRESULT setFillColor(Shape* shape, const drawing::Color& color); // with its brightness
HRESULT setLineColor(Shape* shape, const drawing::Color& color);
HRESULT setTextColor(Shape* shape, const drawing::Color& color);

HRESULT removeTone(Shape* shape); // what HalfIfNone has done
HRESULT restoreShapeTagColors(Shape* shape);
HRESULT recolorAccentTaggedParts(Shape* shape, int schemeIndex);
HRESULT recolorVisibleParts(Shape* shape, int schemeIndex);
// One part of the two shows the accent: the first that is filled, else the text with the line around it.
HRESULT applyAccentToPair(const TextBackgroundPair& pair, int schemeIndex);
