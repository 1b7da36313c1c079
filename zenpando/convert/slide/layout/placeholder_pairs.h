// Headings and what stands below them, found by their places.
#pragma once

#include "host/document/placeholder.h"

#include <QMap>
#include <QRect>

#include <optional>

namespace slide_convert
{

struct PlaceholderInfo {
    QRect rectangle; // whole points
    PlaceholderKind kind = PlaceholderKind::None;
    Shape* shape = nullptr;
};
using Placeholders = QMap<int, PlaceholderInfo>; // by the ids of their shapes

QRect shapeRectInPoints(const Shape& shape); // as it stands before it is turned

// Each body goes with the object that is nearest to it; both are found by the other's id. None when one of them is
// nearest to several.
std::optional<QMap<int, int>> pairNearestPlaceholders(const Placeholders& placeholders);

} // namespace slide_convert
