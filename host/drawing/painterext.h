// A painter that can count in the units of a page.
#pragma once

#include "host/drawing/variantimage.h"

#include <QPainter>

namespace ovpt
{

class PainterExt : public QPainter
{
public:
    using QPainter::QPainter;

    // Logical units become points × factor × unit, measured by the device's resolution: (1, 0.05) for twips.
    void setupPageCoordinate(double unit = 1, double factor = 0.05);

    using QPainter::drawImage;
    void drawImage(const VariantImage& image, const QRectF& target, const RelativeRect& crop = {});
};

} // namespace ovpt
