// Which theme colours a shape or its text had when it was first seen, kept in its tags. A record is written once, so it
// holds over whatever is done to the colour later.
#pragma once

#include "zenpando/theme/colour/elementlook.h"

namespace theme_color
{

struct ColorRecord {
    int index = 0;
    float brightness = 0;
    double position = 0; // of a gradient's stop
    double transparency = 0;
};

enum class Element { Fill, Line };

// Of all that has theme colours and no record yet. Fills are kept in the terms of a light ground: on a dark one what is
// white has the theme's colour for texts.
void recordSchemeColors(const ElementLook& look, bool isOnDark);

// No value without a record, and for a damaged one.
std::optional<drawing::FillType> recordedKind(const ElementLook& look, Element element);
std::optional<ColorRecord> recordedColor(Shape& shape, const QString& key);
std::vector<ColorRecord> recordedStops(Shape& shape, const QString& key); // by position, up to the first gap
void restoreGradientDescription(Shape& shape, const BEAUTIFYDOCUMENT::GradientKeys& keys, drawing::Fill& gradient);

// Its own, else that of the nearest group around it.
std::optional<drawing::Color> getElementShadow(const ElementLook& look);

} // namespace theme_color
