// Looking for the shade, the accent or the text colour that suits a ground. Nothing here touches the document.
#pragma once

#include "zenpando/theme/colour/engine/colordata.h"

#include <optional>

namespace theme_color
{

namespace ThemeColorHelper
{
int ThemeColorMatch(const QColor& color, const SchemeColorInterpreterEx& scheme); // the first accent near it, or 0
}

QString describeColorHead(const ColorData& color); // for the log

class BrightnessVariants
{
public:
    // From zero through the whole palette, or from the colour's own brightness to one side.
    BrightnessVariants(const ColorData& source, bool darker, bool startAtZero);

    const std::vector<float>& levels() const { return m_levels; }
    std::optional<float> firstPassingLevel(const ColorClusters& ground, float threshold) const; // on all of it
    float closestLevel(const ColorClusters& ground, float threshold) const;

private:
    QRgb m_rgb;
    std::vector<float> m_levels;
};

float lightnessOf(QRgb rgb); // as perceived, 0 to 100

// The colour that stands for a fill; its "rgba" is its hue key. All zero for pictures and patterns.
ColorData dominantFillColor(const SchemeColorInterpreterEx& scheme, const drawing::Fill& fill);

// Which theme colours are the light ones depends on whether the slide is dark.
class ModeColorInterpreter
{
public:
    explicit ModeColorInterpreter(bool isDark)
        : m_isDark(isDark)
    {
    }

    bool isBackgroundLikeColor(QRgb rgb) const { return m_isDark ? isDark(rgb) : isLight(rgb); }
    bool isTextLikeColor(QRgb rgb) const { return m_isDark ? isLight(rgb) : isDark(rgb); }
    int lightTextIndex() const { return m_isDark ? Text1 : Background1; }
    int darkTextIndex() const { return m_isDark ? Background1 : Text1; }
    bool isLightText(const ColorData& color) const; // a white that the theme hasn't is light as well

private:
    static bool isDark(QRgb rgb) { return lightnessOf(rgb) <= 20; }
    static bool isLight(QRgb rgb) { return lightnessOf(rgb) >= 80; }

    bool m_isDark;
};

} // namespace theme_color
