/*
 * Scales a painter from page units to device pixels and lets images of the host's own kind draw
 * themselves on it.
 */
#include "host/drawing/painterext.h"

namespace ovpt
{

void PainterExt::setupPageCoordinate(double unit, double factor)
{
    constexpr double pointsPerInch = 72;
    const double points = unit * factor;
    // At 96 dots per inch the defaults give 96 / 72 × 0.05 = 1/15, so 15 twips fill a pixel. Any
    // earlier transform is replaced.
    setTransform(QTransform::fromScale(device()->logicalDpiX() / pointsPerInch * points,
                                       device()->logicalDpiY() / pointsPerInch * points));
}

void PainterExt::drawImage(const VariantImage& image, const QRectF& target, const RelativeRect& crop)
{
    image.render(*this, target, crop);
}

} // namespace ovpt
