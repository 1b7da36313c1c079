// What a smart art says, from the data that its file keeps for laying it out anew. A value.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QString>

#include <functional>
#include <optional>
#include <vector>

namespace drawing
{
class Color;
class Fill;
} // namespace drawing

class Shape;

struct SmartArtNode {
    QString text;
    std::vector<SmartArtNode> children;
};

struct SmartArt {
    // The family of its layout: "List", "Process", "Cycle", "Hierarchy", "Relationship", "Matrix", "Pyramid" or
    // "Picture"; empty when the file tells none of these.
    QString category;
    std::vector<SmartArtNode> nodes;

    static SmartArt of(const Shape& shape); // empty for other shapes
};

// Gives texts of a smart art other colours, as they are painted and in the data from which other programs lay them out
// anew. The choice is told where a text stands, in points on the page, and its fill; without an answer it stays.
using SmartArtColorChoice =
    std::function<std::optional<drawing::Color>(const QRectF& place, const drawing::Fill& fill)>;
HRESULT recolorSmartArtTexts(Shape& shape, const SmartArtColorChoice& choose);
HRESULT recolorSmartArtLines(Shape& shape, const SmartArtColorChoice& choose); // between its boxes
// What its layout draws behind the rest is pale, for dark texts. On dark pages it takes a dark shade of its colour,
// unless pictures lie on it, and the pale one again on light pages; here and in the data alike.
HRESULT shadeSmartArtGrounds(Shape& shape, bool isDark);
