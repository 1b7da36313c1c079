// Large areas and grounds that were quiet stay so in other colours.
#pragma once

#include "host/base/result.h"

#include "host/drawing/color.h"

#include <optional>

class Shape;
class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// A large area that was quiet doesn't become glaring in another colour, and one that bore white letters goes on bearing
// them. Nothing where that is so already. It may be so much more colourful, between the channels.
std::optional<drawing::Color> quietColor(const drawing::Color& color, QRgb former,
                                         const drawing::Color::InterpretingDelegation& theme, int louder = 48);

// The tint of an accent for what was a pale ground, hardly more colourful than that: a vivid one's would glare.
drawing::Color quietTint(drawing::Color tint, QRgb former, const drawing::Color::InterpretingDelegation& theme);
drawing::Color asLightAs(QRgb former, drawing::Color accent, const drawing::Color::InterpretingDelegation& theme);
bool isLouderGround(QRgb present, QRgb former); // at a glance, though both are pale

bool isLargeArea(const Shape& shape); // for which this matters

// That of a slide or layout may be a shade of the theme's, which has another chroma in the next one.
HRESULT keepGroundQuiet(SlideBase& slide, const std::optional<QRgb>& former);

} // namespace BEAUTIFYDOCUMENT
