/*
 * Paints the slide into an image when a sample is first wanted, lays the waiting covers over it,
 * and picks an even grid of pixels from an area to cluster their colours. Both ways of sampling
 * meet in one method, which brings the picture up to date first. Geometry comes in twips, and one
 * transform leads from there to pixels.
 */
#include "zenpando/theme/colour/engine/slidepicture.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/slidepainter.h"

#include <cmath>

namespace theme_color
{

namespace
{

constexpr double twipsPerPoint = 20;

QSize pixelsFor(const QSizeF& points)
{
    constexpr double longestSide = 1000;
    // A slide of 960 by 540 points would be 1280 by 720 pixels; it is scaled to 1000 by 562.5 and
    // rounded up to 1000 by 563.
    QSizeF pixels = points * 96 / 72;
    if (std::max(pixels.width(), pixels.height()) > longestSide)
        pixels.scale(longestSide, longestSide, Qt::KeepAspectRatio);
    return QSize(int(std::ceil(pixels.width())), int(std::ceil(pixels.height())));
}

} // namespace

SlidePicture::SlidePicture(SlideBase& slide, const ClusterParams& params)
    : m_slide(slide)
    , m_params(params)
{
}

void SlidePicture::addCover(Shape& shape)
{
    // Just the pointer is kept, so the shape must live until it is drawn, and it is painted as it
    // looks at that moment.
    if (m_covers.empty() || m_covers.back() != &shape)
        m_covers.push_back(&shape);
}

// All that wait, and in their order: one that was left for later would come to lie over those in front of it.
void SlidePicture::drawCovers()
{
    const drawing::KDrawingEnvParam environment{.page = &m_slide, .paintsText = false, .paintsOwnShapes = false};
    if (m_image.isNull()) {
        const QSizeF twips = m_slide.size() * twipsPerPoint;
        m_image = drawing::paintSlide(m_slide, pixelsFor(m_slide.size()), environment);
        // Each direction has its own scale, since rounding up may stretch one side a little more
        // than the other.
        m_toPixels = QTransform::fromScale(m_image.width() / twips.width(), m_image.height() / twips.height());
    }
    if (m_image.isNull() || m_drawnCount == m_covers.size())
        return;
    const ovpt::PixelAllowance allowance(m_image.size());
    ovpt::PainterExt painter(&m_image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setTransform(m_toPixels);
    // The count outlives the call, so the next one goes on with the covers added since.
    for (; m_drawnCount < m_covers.size(); ++m_drawnCount)
        drawing::paintShape(painter, drawing::DefaultRenderModel(m_covers[m_drawnCount]->drawing()), environment);
}

ColorClusters SlidePicture::sampleArea(const QRectF& points)
{
    return sample(points, QTransform::fromScale(twipsPerPoint, twipsPerPoint));
}

ColorClusters SlidePicture::sampleShapeColors(const Shape& shape)
{
    QTransform toPage;
    const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
    return sample(own, toPage);
}

// An even grid of points, which turns with the shape.
ColorClusters SlidePicture::sample(const QRectF& area, const QTransform& toPage)
{
    // This must come first: it also sets the transform used in the next line.
    drawCovers();
    const QTransform toPixels = toPage * m_toPixels;
    const QPointF corner = toPixels.map(area.topLeft());
    const QPointF across = toPixels.map(area.topRight()) - corner;
    const QPointF down = toPixels.map(area.bottomLeft()) - corner;
    const double width = std::hypot(across.x(), across.y());
    const double height = std::hypot(down.x(), down.y());
    // Sizes that are not finite must not reach the casts to int below.
    if (m_image.isNull() || !std::isfinite(width + height))
        return {};
    // Points lie at least a pixel apart. With a sampleSize of 50, an area of 400 by 100 pixels has
    // a step of 8, thus 50 columns and 12 rows.
    const double step = std::max(1.0, std::max(width, height) / m_params.sampleSize);
    const int columns = std::max(1, int(width / step));
    const int rows = std::max(1, int(height / step));

    const auto* bits = reinterpret_cast<const QRgb*>(m_image.constBits());
    const QSize size = m_image.size();
    std::vector<QRgb> pixels;
    pixels.reserve(size_t(columns * rows));
    const QPointF next = across / columns;
    for (int row = 0; row < rows; ++row) {
        QPointF point = corner + down * ((row + 0.5) / rows) + next / 2;
        // The bounds are checked before the cast, which would turn -0.5 into 0 and count a point
        // beside the slide as one on it.
        for (int column = 0; column < columns; ++column, point += next)
            if (point.x() >= 0 && point.x() < size.width() && point.y() >= 0 && point.y() < size.height())
                pixels.push_back(bits[int(point.y()) * size.width() + int(point.x())]);
    }
    return clusterColors(m_params, pixels);
}

} // namespace theme_color
