// The colours of a theme in which a text can be read on its ground.
#pragma once

#include "host/drawing/color.h"

#include <QRgb>

#include <array>
#include <functional>
#include <optional>
#include <vector>

namespace BEAUTIFYDOCUMENT::readable
{

struct SeenRun;

// In any shade, which may look blue beside a blue white.
bool isForPlainTexts(const drawing::Color& color);
// Pink on red: their contrast says more than the eye sees.
bool isTintOf(QRgb below, QRgb color);

// Large letters may be fainter where that keeps a colour, theirs or that of a card. Grey on white is only pale, and
// black or a dark colour on a strong one dull.
float neededContrast(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme);

constexpr std::array brightnesses{0.0, -0.25, -0.5, 0.2, 0.4, 0.6, 0.8};
drawing::Color shadeOf(const drawing::Color& color, double brightness);

// The nearest shade of a colour that can be read keeps what the colour says; that for plain texts says nothing.
std::optional<drawing::Color> readableShade(
    const drawing::Color& own, const std::vector<QRgb>& ground, const drawing::SchemeColorInterpreter& theme,
    float needed, const std::function<bool(QRgb)>& isMeant = [](QRgb) { return true; });

// Where no shade can be read, the better of the two that a theme has for texts and for their grounds. Where the ground
// is light here and dark there, only a colour between shows.
drawing::Color readableColor(const drawing::Color& own, const std::vector<QRgb>& ground,
                             const drawing::SchemeColorInterpreter& theme, float needed);

} // namespace BEAUTIFYDOCUMENT::readable
