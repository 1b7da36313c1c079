/*
 * Paints the given shapes in their order onto a clear image that shows just the given area, given
 * in points.
 */
#include "zenpando/document/shapes/painted_shapes.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/painterext.h"
#include "host/drawing/shapepainter.h"

namespace BEAUTIFYDOCUMENT
{

QImage paintShapes(const DrawingShapes& shapes, const QRectF& area, int longestSide, SlideBase* seenOn)
{
    constexpr double twipsPerPoint = 20;
    // An area of 200 x 100 with a longest side of 400 gives 400 x 200. Very slim areas still get
    // one pixel.
    QImage image(area.size().scaled(longestSide, longestSide, Qt::KeepAspectRatio).toSize().expandedTo({1, 1}),
                 QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    ovpt::PainterExt painter(&image);
    // Points pass these steps from the last to the first: 2400 twips become 120 points, 20 from an
    // area that starts at 100, and pixel 40 at double scale.
    painter.scale(image.width() / area.width(), image.height() / area.height());
    painter.translate(-area.topLeft());
    painter.scale(1 / twipsPerPoint, 1 / twipsPerPoint);
    for (drawing::AbstractShape* shape : shapes)
        drawing::paintShape(
            painter, drawing::DefaultRenderModel(*shape),
            {.themeAgent = seenOn ? &seenOn->themeAgent() : nullptr, .page = seenOn ? seenOn : &shape->api().page()});
    return image;
}

} // namespace BEAUTIFYDOCUMENT
