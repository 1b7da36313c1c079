/*
 * Measures how far colours stand out from what lies behind a shape, and sorts shapes by how they
 * are drawn. groundBehind samples the ground; difference compares two colours, contrastOn takes
 * the middle result over all samples, and contrastOf the best colour of a fill. The remaining
 * functions judge a shape by its kind, the area that it fills and its outline. Nothing here
 * changes a shape.
 */
#include "zenpando/document/slides/colours/ground_contrasts.h"

#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::visible
{

Ground groundBehind(const Shape& shape, const SlideGrounds& grounds)
{
    constexpr int samples = 200;
    // The frame is moved to the origin because shapeToPage brings in the shape's place on the
    // page; with its own position it would be shifted twice.
    const QRectF frame({}, shape.drawing().frame().boundingRectangle(nullptr).size());
    return grounds.colorsBehind(shapeToPage(shape.drawing()).map(QPolygonF(frame)), samples);
}

float difference(QRgb one, QRgb other)
{
    constexpr float pointsApart = 180; // of red, green and blue, where it stands out as a contrast of 2 does
    const auto apart = [&](int (*part)(QRgb)) { return float(part(one) - part(other)); };
    const float distance = std::hypot(apart(qRed), apart(qGreen), apart(qBlue));
    // The larger of two measures wins. Two equally light colours have a contrast of only 1, but at
    // a distance of 90 they reach 1 + 90 / 180 = 1.5.
    return std::max(drawing::contrast(one, other), 1 + distance / pointsApart);
}

float contrastOn(const Ground& ground, QRgb color)
{
    // A translucent colour is blended with each sample first, since only the mixture is seen. An
    // empty ground gives 0, which is below every threshold.
    return middleOf(ground, [color](QRgb below) { return difference(drawing::blended(color, below), below); });
}

std::vector<Color> changeableColorsOf(const Fill& fill)
{
    return fill.kind() == FillType::Pattern ? std::vector<Color>() : colorsOf(fill);
}

// One colour that stands out is enough: a gradient that starts in the colour of the ground counts
// by its other end. Patterns and fills without colours give 0.
float contrastOf(const Fill& fill, const Ground& ground, const drawing::SchemeColorInterpreter& theme)
{
    float most = 0;
    for (const Color& color : changeableColorsOf(fill))
        most = std::max(most, contrastOn(ground, color.toRgb(theme)));
    return most;
}

// Bit n stands for stop n, counted from 0: if the first and third of three stops vanish in the
// ground, the result is 1 + 4 = 5.
quint32 stopsInColorOf(const Ground& ground, const Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    // The result has 32 bits, so a gradient with more stops is answered with 0, just like a fill
    // that is no gradient.
    constexpr int most = 32;
    if (fill.kind() != FillType::Gradient || fill.stops().size() > most)
        return 0;
    quint32 hidden = 0;
    for (int number = 0; number < fill.stops().size(); ++number)
        if (contrastOn(ground, fill.stops()[number].color.toRgb(theme)) < unseen)
            hidden |= 1u << number;
    return hidden;
}

bool isPlainDrawing(const Shape& shape)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    return !drawn.isPicture() && !drawn.hasTable() && !drawn.hasChart() && !drawn.hasSmartArt() &&
           !drawn.isEmbeddedObject() && !drawn.isEquation() && drawn.mediaType() < 0 && !drawn.showsBackground();
}

double shareOfPage(const Shape& shape)
{
    const QSizeF page = shape.page().size();
    // Parts beyond the edge of the page are not cut off, so the share can exceed 1.
    return shape.frame().width() * shape.frame().height() / (page.width() * page.height());
}

double filledShare(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    const QSizeF size = shape.frame().size();
    // Without an outline the whole frame has to do. A frame without width or height also ends
    // here, before the division by its area.
    if (!form || size.isEmpty())
        return shareOfPage(shape);
    double area = 0;
    for (const drawing::GeometryPath& path : form->outlines(size).paths)
        for (const QPolygonF& figure : path.path.toFillPolygons()) {
            // The cross products of neighbouring corners add up to twice the area, with a sign
            // that depends on the direction of drawing: a figure of 10 by 4 gives 80 or -80, hence
            // 40. Paths that overlap are each counted in full, so the sum is capped at the frame
            // below.
            double twice = 0;
            for (int i = 0; i < figure.size(); ++i) {
                const QPointF one = figure[i], next = figure[(i + 1) % figure.size()];
                twice += one.x() * next.y() - next.x() * one.y();
            }
            area += std::abs(twice) / 2;
        }
    return std::min(1.0, area / (size.width() * size.height())) * shareOfPage(shape);
}

bool hasThinLine(const Shape& shape)
{
    constexpr double thickest = 4 * 12700, usualPage = 960; // points
    // Widths come in units of 12700 to the point. The limit is 4 points on pages up to 960 wide
    // and 8 points at 1920; smaller pages do not lower it.
    return shape.line().width() <= thickest * std::max(1.0, shape.page().size().width() / usualPage);
}

bool isThinLine(const Shape& shape) // a thicker one may bear others
{
    constexpr double unitsPerPoint = 12700;
    // A box 1 point high with a line of 2 points is flat, as 12700 <= 25400: the line covers the
    // fill, so the shape counts as a line although it has one.
    const bool isFlat =
        unitsPerPoint * std::min(shape.width(), shape.height()) <= shape.line().width(); // hides its fill
    return isPlainDrawing(shape) && (!shape.fill() || isFlat) && shape.line().isVisible() && hasThinLine(shape);
}

bool isOpenLine(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    // An outline of its own must be thin and without text to count as open, whereas the two
    // presets below only need a visible line of any width.
    const bool isDrawn = form && form->isCustom() && isThinLine(shape) && !shape.drawing().hasText();
    return isArrow(shape) || isDrawn ||
           (form && (form->presetName() == "line" || form->presetName() == "straightConnector1") &&
            shape.line().isVisible());
}

} // namespace BEAUTIFYDOCUMENT::visible
