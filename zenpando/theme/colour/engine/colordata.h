// How the engine speaks of colours: as they are shown, with the theme colour and the brightness that stand behind them.
#pragma once

#include "zenpando/theme/colour/color_values.h"

#include "host/drawing/contrast.h"
#include "host/drawing/scheme.h"

#include <QHash>

#include <vector>

namespace theme_color
{

struct ColorData {
    QRgb rgba = 0;
    QRgb baseRgb = 0; // before brightness and other changes
    int themeIndex = NoThemeColor;
    float brightness = 0;
    int hueShift = 0;   // degrees
    float position = 0; // of a gradient's stop
};
using ColorDataList = std::vector<ColorData>;

struct ColorCluster {
    QRgb color = 0;
    int count = 0;
    int red = 0; // sums over all that it counts
    int green = 0;
    int blue = 0;

    static ColorCluster of(QRgb color, int count = 1);
    void add(const ColorCluster& other);
    QRgb mean() const; // opaque; black when it is empty
};
using ColorClusters = std::vector<ColorCluster>;

// Also knows the way back: from a colour to the theme colour and shade that give it.
class SchemeColorInterpreterEx : public drawing::Color::InterpretingDelegation
{
public:
    explicit SchemeColorInterpreterEx(const drawing::SchemeColorInterpreter& interpreter);

    drawing::Color schemeColor(int slot) const override { return m_interpreter.schemeColor(slot); }
    QRgb rgbOfIndex(int index) const;      // accent 1 stands in for what is no theme colour
    const ColorData* find(QRgb rgb) const; // null for colours of no palette
    bool isDarkBackground() const;

private:
    drawing::SchemeColorInterpreter m_interpreter;
    QHash<QRgb, ColorData> m_variants;
};

// With keepIndex, a plain colour that looks like a theme colour counts as that one.
ColorData makeColorData(const SchemeColorInterpreterEx& scheme, const drawing::Color& color, bool keepIndex);
ColorDataList makeStopColorData(const SchemeColorInterpreterEx& scheme, const drawing::Fill& gradient, bool keepIndex);
ColorDataList colorsOfFill(const SchemeColorInterpreterEx& scheme, const drawing::Fill& fill); // plain or gradient
drawing::Color toDrawingColor(const ColorData& color);
ColorClusters toColorClusters(const ColorDataList& colors);

// The same for all shades of one colour; 0 for greys and for the theme's text and background colours.
QRgb hueKey(const SchemeColorInterpreterEx& scheme, const ColorData& color);
QRgb hueKeyOfText(const SchemeColorInterpreterEx& scheme, const ColorData& color); // also 0 for slate and the like

// Against all of a ground; its large parts count far more than its small ones.
float weightedContrast(QRgb rgb, const ColorClusters& ground);
QRgb meanColor(const ColorClusters& clusters);

enum class FillPart { Background, Shape, Text, DiagramTitle, DiagramText, Line };
constexpr bool isTextPart(FillPart part)
{
    return part == FillPart::Text || part == FillPart::DiagramTitle || part == FillPart::DiagramText;
}
float minimumContrast(FillPart part); // that a new colour is to reach

void writeColorLog(const char* function, const char* message, const QString& parameters = {});

} // namespace theme_color
