/*
 * Paints shapes and plain areas of a page into a small transparent image and answers questions
 * about them from its pixels. Both add methods draw over what is there already. coveredBy and
 * lengthBeside then compare two sheets at the same x and y, so both have to be made for pages of
 * one size. keepPattern throws away what is no pattern, so it has to come after the adding.
 */
#include "zenpando/theme/template/slide/paintedsheet.h"

#include "zenpando/document/base/pixel_areas.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"

#include <QPainter>

#include <algorithm>
#include <array>
#include <vector>

namespace theme_template
{

// A sheet counts its own pixels from a faint trace on, but takes the other sheet's only when they
// are well visible. The lower value also limits how far colours may differ in isEvenAlong.
constexpr int hardly = 24, clearly = 60; // painted, of 255

// A page of 960 by 540 gets the scale 0.5 and 480 by 270 pixels. The scale is declared before the
// image, which needs it here. A very flat page still gets one row.
PaintedSheet::PaintedSheet(const QSizeF& page)
    : m_scale(width / page.width())
    , m_image((page * m_scale).toSize().expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied)
{
    // A new QImage holds arbitrary pixels until it is filled.
    m_image.fill(Qt::transparent);
}

void PaintedSheet::add(const Shape& shape, SlideBase& page, const QTransform& change)
{
    constexpr double twipsPerPoint = 20;
    const ovpt::PixelAllowance allowance(m_image.size());
    QPainter painter(&m_image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(m_scale, m_scale);
    // Later calls act on the coordinates first: the drawing's units become points, then the change
    // applies, then the page's scale. So the change is given in points of the page.
    painter.setTransform(change, true);
    painter.scale(1 / twipsPerPoint, 1 / twipsPerPoint);
    drawing::paintShape(painter, drawing::DefaultRenderModel(shape.drawing()),
                        {.page = &page, .paintsText = !shape.drawing().hasText()}); // titles of charts
}

void PaintedSheet::add(const QRectF& area)
{
    // Opaque black lies above both limits. The temporary painter ends with the statement and lets
    // go of the image.
    QPainter(&m_image).fillRect(QRectF(area.topLeft() * m_scale, area.size() * m_scale), Qt::black);
}

// The second number never exceeds the first. Both are 0 for an empty sheet, so check before
// dividing.
std::pair<int, int> PaintedSheet::coveredBy(const PaintedSheet& other, int reach) const
{
    std::pair<int, int> count;
    for (int y = 0; y < m_image.height(); ++y)
        for (int x = 0; x < m_image.width(); ++x)
            if (isPainted(x, y, hardly)) {
                ++count.first;
                count.second += other.isPaintedNear(x, y, reach);
            }
    return count;
}

// Counts the rows and the columns that have a touching pixel and takes the larger number: a bar 7
// pixels wide, touched along 100 rows, gives 100. Gaps between them don't count.
int PaintedSheet::lengthBeside(const PaintedSheet& other, int reach) const
{
    std::vector<bool> rows(size_t(m_image.height())), columns(size_t(m_image.width()));
    for (int y = 0; y < m_image.height(); ++y)
        for (int x = 0; x < m_image.width(); ++x)
            if (isPainted(x, y, hardly) && other.isPaintedNear(x, y, reach))
                rows[size_t(y)] = columns[size_t(x)] = true;
    return int(std::max(std::ranges::count(rows, true), std::ranges::count(columns, true)));
}

// Only neighbouring pixels are compared, so a slow gradient passes. A frame wholly outside the
// page has no steps to take and counts as even.
bool PaintedSheet::isEvenAlong(const QRectF& frame) const
{
    const QRect line = QRectF(frame.topLeft() * m_scale, frame.size() * m_scale).toAlignedRect() & m_image.rect();
    const auto differ = [&](const QPoint& one, const QPoint& other) {
        const QRgb some = m_image.pixel(one), others = m_image.pixel(other);
        return std::ranges::any_of(std::array{0, 8, 16, 24}, [&](int bits) {
            return std::abs(int(some >> bits & 0xFF) - int(others >> bits & 0xFF)) > hardly;
        });
    };
    // A line of n pixels has n - 1 pairs, which keeps the last look ahead inside it.
    const auto isEven = [&](QPoint at, const QPoint& step, int steps) {
        for (; steps > 0; --steps, at += step)
            if (differ(at, at + step))
                return false;
        return true;
    };
    const QPoint right(1, 0), down(0, 1);
    return isEven(line.topLeft(), right, line.width() - 1) && isEven(line.bottomLeft(), right, line.width() - 1) &&
           isEven(line.topLeft(), down, line.height() - 1) && isEven(line.topRight(), down, line.height() - 1);
}

int PaintedSheet::keepPattern(int largest)
{
    constexpr int apart = 24, inLine = 2; // pixels
    const int width = m_image.width();
    const auto isInk = [&](int at) { return isPainted(at % width, at / width, hardly); };
    const BEAUTIFYDOCUMENT::PixelAreas areas =
        BEAUTIFYDOCUMENT::areasOf(m_image.size(), [&](int one, int other) { return isInk(one) == isInk(other); });
    // One box for each area, grown pixel by pixel. Areas without ink keep an empty box and are
    // dropped below.
    std::vector<QRect> dots(areas.sizes.size());
    for (int at = 0; at < pixelCount(); ++at)
        if (isInk(at))
            dots[size_t(areas.numbers[size_t(at)])] |= QRect(at % width, at / width, 1, 1);
    std::erase_if(dots,
                  [&](const QRect& dot) { return dot.isEmpty() || std::max(dot.width(), dot.height()) > largest; });
    // Centres at (10, 10), (30, 11) and (11, 32) keep the first dot, which has one beside and one
    // below it. The second has none above or below and goes.
    const auto isOfPattern = [&](const QRect& dot) {
        const auto hasNext = [&](int across, int down) {
            return std::ranges::any_of(dots, [&](const QRect& other) {
                const QPoint way = other.center() - dot.center();
                return &other != &dot && std::abs(way.x()) <= across && std::abs(way.y()) <= down;
            });
        };
        return hasNext(apart, inLine) && hasNext(inLine, apart); // else it is one of a dotted line
    };
    // Dividing by the scale gives the page's size again, so the new image matches this one.
    PaintedSheet pattern(QSizeF(m_image.size()) / m_scale);
    int count = 0;
    for (const QRect& dot : dots)
        if (isOfPattern(dot)) {
            ++count;
            QPainter(&pattern.m_image).drawImage(dot.topLeft(), m_image, dot);
        }
    m_image = pattern.m_image;
    return count;
}

// Reads 32 bits a pixel without checking x and y, which have to lie inside the image.
bool PaintedSheet::isPainted(int x, int y, int least) const
{
    return qAlpha(reinterpret_cast<const QRgb*>(m_image.constScanLine(y))[x]) > least;
}

// Looks at a square of 2 * reach + 1 pixels, cut off at the image's edges.
bool PaintedSheet::isPaintedNear(int x, int y, int reach) const
{
    for (int row = std::max(y - reach, 0); row <= std::min(y + reach, m_image.height() - 1); ++row)
        for (int column = std::max(x - reach, 0); column <= std::min(x + reach, m_image.width() - 1); ++column)
            if (isPainted(column, row, clearly))
                return true;
    return false;
}

} // namespace theme_template
