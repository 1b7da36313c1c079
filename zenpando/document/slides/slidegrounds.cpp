/*
 * Keeps a small picture of a slide without its text and reads from it which colors lie behind an
 * area. Shapes given to add wait in a list and are painted when a question touches their place, so
 * the picture grows with the questions and const methods change it. The page itself may be painted
 * late, too, which is why isNull comes first in every method that uses the picture. isSeenOn
 * builds on this to tell whether a panel stands out from what surrounds it.
 */
#include "zenpando/document/slides/slidegrounds.h"

#include "zenpando/document/base/geometry.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace
{

// A slide of 960 × 540 points becomes 240 × 135 pixels.
constexpr double pictureScale = 0.25;
constexpr double twipsPerPoint = 20;

QImage paintWithoutText(SlideBase& slide, SlideGrounds::Extent extent)
{
    return drawing::paintSlide(slide, (slide.size() * pictureScale).toSize(),
                               {.paintsText = false, .paintsOwnShapes = extent == SlideGrounds::WholeSlide});
}

} // namespace

// With the page alone, painting waits for the first question, and the slide has to live until
// then. Otherwise the picture is made here and the slide is no longer needed.
SlideGrounds::SlideGrounds(SlideBase& slide, Extent extent)
    : m_page(&slide)
    , m_size(slide.size())
{
    if (extent == PageAlone)
        return;
    m_picture = paintWithoutText(slide, extent);
    m_page = nullptr;
}

// Paints the page if that is still to be done. The pointer is cleared in the same step, so it
// happens once.
bool SlideGrounds::isNull() const
{
    if (m_page)
        m_picture = paintWithoutText(*std::exchange(m_page, nullptr), PageAlone);
    return m_picture.isNull();
}

// Shapes must come in their order from bottom to top, as paint relies on it. The frame is the one
// at this moment; later moves aren't seen.
void SlideGrounds::add(Shape& shape)
{
    constexpr double reach = 20; // points, of lines and shadows
    const QRectF frame = BEAUTIFYDOCUMENT::rectTwipsToPoints(drawing::CalcOutRect(shape.drawing()));
    m_waiting.push_back({&shape, frame.adjusted(-reach, -reach, reach, reach)});
}

// What lies there, and what those lie on.
void SlideGrounds::paint(const QRectF& area) const
{
    std::vector<QRectF> places{area.adjusted(-1, -1, 1, 1)};
    std::vector<Shape*> needed;
    // From the top down: a shape that is hit adds its own area to the places, so those beneath it
    // are wanted, too. Thus no later call paints a lower shape over one that lies on it. Going
    // backwards also keeps the remaining indexes right after an erase.
    for (size_t i = m_waiting.size(); i-- > 0;) {
        const Waiting one = m_waiting[i];
        if (std::ranges::none_of(places, [&](const QRectF& place) { return place.intersects(one.area); }))
            continue;
        places.push_back(one.area);
        needed.push_back(one.shape);
        m_waiting.erase(m_waiting.begin() + long(i));
    }
    // The topmost was found first, so painting goes through them in reverse.
    for (auto shape = needed.rbegin(); shape != needed.rend(); ++shape)
        if (!(*shape)->isFree())
            paint(**shape);
}

void SlideGrounds::paint(Shape& shape) const
{
    if (isNull())
        return;
    const ovpt::PixelAllowance allowance(m_picture.size());
    QPainter painter(&m_picture);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    // Shapes are painted in twips. With 240 pixels for 960 points, one twip is 240 / 960 / 20 =
    // 0.0125 pixels.
    painter.scale(m_picture.width() / m_size.width() / twipsPerPoint,
                  m_picture.height() / m_size.height() / twipsPerPoint);
    drawing::paintShape(painter, drawing::DefaultRenderModel(shape.drawing()),
                        {.page = &shape.page(), .paintsText = false});
}

std::optional<QColor> SlideGrounds::behind(const QRectF& area) const
{
    if (isNull())
        return {};
    paint(area);
    const double across = m_picture.width() / m_size.width();
    const double down = m_picture.height() / m_size.height();
    const QRect pixels = QRect(QPoint(int(area.left() * across), int(area.top() * down)),
                               QPoint(int(area.right() * across), int(area.bottom() * down))) &
                         m_picture.rect();
    struct Grey {
        int count = 0;
        QRgb example = 0;
    };
    // Counts pixels by grey level and keeps the last color seen for each. The answer is thus a
    // color that is really in the picture, not a mixture.
    std::array<Grey, 256> greys;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const QRgb color = m_picture.pixel(x, y);
            Grey& grey = greys[size_t(qGray(color))];
            ++grey.count;
            grey.example = color;
        }
    // The area lies outside the picture.
    if (pixels.isEmpty())
        return {};
    return QColor(std::ranges::max_element(greys, {}, &Grey::count)->example); // the darker one of equals
}

// The corners go around the area: the first, second and fourth span it, so it may be turned. most
// has to be at least 1.
std::vector<QRgb> SlideGrounds::colorsBehind(const QPolygonF& area, int most) const
{
    std::vector<QRgb> colors;
    if (isNull() || area.size() < 4)
        return colors;
    paint(area.boundingRect());
    const QTransform toPixels =
        QTransform::fromScale(m_picture.width() / m_size.width(), m_picture.height() / m_size.height());
    const QPointF corner = toPixels.map(area[0]);
    const QPointF across = toPixels.map(area[1]) - corner;
    const QPointF down = toPixels.map(area[3]) - corner;
    const double width = std::max(1.0, std::hypot(across.x(), across.y()));
    const double height = std::max(1.0, std::hypot(down.x(), down.y()));
    if (!std::isfinite(width * height))
        return colors;
    // For 100 × 40 pixels and 40 samples the step is 10, which gives 10 columns and 4 rows.
    const double step = std::max(1.0, std::sqrt(width * height / most));
    const int columns = std::clamp(int(width / step), 1, most);
    const int rows = std::clamp(int(height / step), 1, most);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const QPointF at = corner + across * ((column + 0.5) / columns) + down * ((row + 0.5) / rows);
            // Rounded down, not towards zero: -0.5 must become -1, which is outside, and not pixel
            // 0.
            const QPoint pixel(int(std::floor(at.x())), int(std::floor(at.y())));
            if (m_picture.valid(pixel))
                colors.push_back(m_picture.pixel(pixel));
        }
    return colors;
}

// Points outside the slide take the nearest pixel at its edge, so there is one color for each
// point, in their order. isSeenOn needs that.
std::vector<QRgb> SlideGrounds::colorsAt(const QPolygonF& points) const
{
    std::vector<QRgb> colors;
    if (isNull())
        return colors;
    paint(points.boundingRect());
    const double across = m_picture.width() / m_size.width(), down = m_picture.height() / m_size.height();
    for (const QPointF& point : points)
        colors.push_back(m_picture.pixel(int(std::clamp(point.x() * across, 0.0, m_picture.width() - 1.0)),
                                         int(std::clamp(point.y() * down, 0.0, m_picture.height() - 1.0))));
    return colors;
}

bool isSeenOn(const SlideGrounds& page, const QRectF& panel)
{
    // At a quarter of the size this is 1.25 pixels.
    constexpr double beside = 5; // points, clear of the pixel in which the edge lies
    constexpr int steps = 20, hardly = 4;
    const auto pointsAround = [&](double by) {
        const QRectF box = panel.adjusted(-by, -by, by, by);
        QPolygonF points;
        for (int step = 1; step < steps; ++step) {
            const double x = box.left() + box.width() * step / steps, y = box.top() + box.height() * step / steps;
            points << QPointF(x, box.top()) << QPointF(x, box.bottom()) << QPointF(box.left(), y)
                   << QPointF(box.right(), y);
        }
        return points;
    };
    // Both lists go around in the same order, so equal indexes are neighbours across the edge.
    const std::vector<QRgb> inside = page.colorsAt(pointsAround(-beside)),
                            outside = page.colorsAt(pointsAround(beside));
    int seen = 0;
    for (size_t i = 0; i < inside.size(); ++i)
        seen += std::abs(qGray(inside[i]) - qGray(outside[i])) > hardly;
    // 19 steps on four sides make 76 pairs, of which at least 39 must differ by more than 4 grey
    // levels. Without a picture there are none, and the answer is false.
    return 2 * seen > int(inside.size());
}
