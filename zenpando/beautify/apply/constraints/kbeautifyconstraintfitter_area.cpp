// One area: into its ranges, and then into the room that they leave.
#include "zenpando/beautify/apply/constraints/kbeautifyconstraintfitter.h"

#include "zenpando/beautify/apply/constraints/constraint_tags.h"
#include "zenpando/document/base/geometry.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using constraints::AxisFit;
using constraints::Limit;

namespace
{

// 28.35 points to a centimetre and 20 twips to a point make 5.67, so a tagged 212 is about 1202
// twips.
constexpr double twipsPerValueUnit = 28.35 * 20 / 100; // a hundredth of a centimetre
constexpr double similarSize = 0.1;

bool isClear(float transparency)
{
    // Transparency 1 is fully clear; the margin takes up rounding in the float.
    return std::abs(transparency - 1) <= 0.0001f;
}

// The size that a picture had in the template.
std::optional<QSizeF> taggedSize(Shape& picture)
{
    // The tag names the height first. A part that is no number reads as 0 and is refused with the
    // sizes below 1.
    const QStringList parts = picture.tags().value(TagKey::unitValue).split('*');
    if (parts.size() != 2 || parts[0].toInt() < 1 || parts[1].toInt() < 1)
        return {};
    return QSizeF(parts[1].toInt(), parts[0].toInt()) * twipsPerValueUnit;
}

// How far to go for the fixed ones among an axis's start, end and centre.
double wayToFixed(std::initializer_list<std::pair<Limit, double>> limits)
{
    // A limit adds to the way only when it leaves a single place and the current one is off it; a
    // wider range adds nothing, even when it is missed.
    double way = 0;
    for (const auto& [limit, place] : limits)
        if (const constraints::Range range = limit.orAt(place); range.isFixed() && constraints::isOff(range.low, place))
            way += range.low - place;
    return way;
}

// Where something of this length starts that keeps to what is fixed on an axis; the centre has the last word.
double anchoredStart(const AxisFit& fit, double start, double end, double length, double otherwise)
{
    // For a span from 100 to 250 and a length of 100, a fixed centre gives 125, a fixed end 150
    // and a fixed start 100.
    if (fit.centreFixed)
        return (start + end - length) / 2;
    return fit.endFixed ? end - length : fit.startFixed ? start : otherwise;
}

} // namespace

QRectF KBeautifyConstraintFitter::Bounds::grown(const QRectF& rectangle) const
{
    return rectangle.adjusted(-horizontal.roomBefore, -vertical.roomBefore, horizontal.roomAfter, vertical.roomAfter);
}

// A lone picture takes its own path. Elsewhere small letters are raised last: textNeedsRoom looks
// for letters below the minimum, so raising them first would hide that the area needs room.
void KBeautifyConstraintFitter::fitSingleArea(const SingleArea& area) const
{
    if (area.ids.size() == 1 && areaHasPicture(area))
        return fitPictureArea(area);
    if (const Bounds bounds = fitAreaBounds(area); bounds.needsRoom)
        growArea(area, bounds);
    for (Shape* shape : mappedShapes(area.ids))
        raiseToMinimumFontSize(*shape);
}

KBeautifyConstraintFitter::Bounds KBeautifyConstraintFitter::fitAreaBounds(const SingleArea& area) const
{
    // The text decides the place, and the empty bounds keep the area from growing afterwards.
    if (area.areaTextMark == 1) {
        alignAreaByText(area);
        return {};
    }
    const std::optional<QRectF> rectangle = areaRect(area.ids);
    if (!rectangle)
        return {};
    const AxisFit across = fitHorizontal(area, *rectangle);
    const AxisFit down = fitVertical(area, *rectangle);
    const bool isCrowded = std::ranges::any_of(mappedShapes(area.ids), [](Shape* shape) {
        return shape->type() == ShapeType::Group
                   ? std::ranges::any_of(shape->groupItems(), [](Shape* item) { return textNeedsRoom(*item); })
                   : textNeedsRoom(*shape);
    });
    if (across.changed || down.changed)
        layOut(area.ids, {across.start, down.start, across.size(), down.size()});
    return {across, down, across.needsRoom || down.needsRoom || isCrowded};
}

AxisFit KBeautifyConstraintFitter::fitHorizontal(const SingleArea& area, const QRectF& rectangle) const
{
    const KBeautifyConstraint::Axis& axis = area.horizontal;
    return constraints::fitAxis(rectangle.left(), rectangle.right(),
                                {resolveSize(axis.size), resolveHorizontal(axis.start), resolveHorizontal(axis.end),
                                 resolveHorizontal(axis.centre)});
}

AxisFit KBeautifyConstraintFitter::fitVertical(const SingleArea& area, const QRectF& rectangle) const
{
    const KBeautifyConstraint::Axis& axis = area.vertical;
    return constraints::fitAxis(
        rectangle.top(), rectangle.bottom(),
        {resolveSize(axis.size), resolveVertical(axis.start), resolveVertical(axis.end), resolveVertical(axis.centre)});
}

void KBeautifyConstraintFitter::growArea(const SingleArea& area, const Bounds& bounds) const
{
    const AxisFit &across = bounds.horizontal, &down = bounds.vertical;
    const auto [least, most] = std::minmax({across.roomBefore, across.roomAfter, down.roomBefore, down.roomAfter});
    const std::optional<QRectF> now = areaRect(area.ids);
    // Negative room on one side stops the growth altogether, and room below half a twip counts as
    // none.
    if (least < 0 || most < 0.5 || !now)
        return;
    if (!areaHasPicture(area))
        return layOut(area.ids, bounds.grown(*now));
    if (now->isEmpty())
        return;

    // With a picture it keeps its form and its middle, and so has only the smaller room of each axis.
    const double aspect = now->width() / now->height();
    // With an aspect of 2.5, 30 free above and below and 40 at the tighter side, upwards is the
    // smaller of 30 and 40 / 2.5 = 16; the area grows by 16 up and down and by 40 left and right.
    const double upwards =
        std::min(std::min(down.roomBefore, down.roomAfter), std::min(across.roomBefore, across.roomAfter) / aspect);
    layOut(area.ids, now->adjusted(-upwards * aspect, -upwards, upwards * aspect, upwards));
}

void KBeautifyConstraintFitter::alignAreaByText(const SingleArea& area) const
{
    const std::optional<ShapeRange> shapes = shapesOf(area.ids);
    if (!shapes)
        return;
    QRectF text;
    // One shape without text, or with a fill or outline that shows, leaves the whole area where it
    // is.
    for (Shape* shape : *shapes) {
        const std::optional<QRectF> bounds = textOnlyBounds(*shape);
        if (!bounds)
            return;
        text |= *bounds;
    }
    // The joined text is held against the limits for start, end and centre; the size is not
    // consulted, so the area moves without being resized.
    const QPointF way(wayToFixed({{resolveHorizontal(area.horizontal.start), text.left()},
                                  {resolveHorizontal(area.horizontal.end), text.right()},
                                  {resolveHorizontal(area.horizontal.centre), text.center().x()}}),
                      wayToFixed({{resolveVertical(area.vertical.start), text.top()},
                                  {resolveVertical(area.vertical.end), text.bottom()},
                                  {resolveVertical(area.vertical.centre), text.center().y()}}));
    if (!way.isNull())
        layOut(area.ids, shapes->outerRectangle().translated(way));
}

void KBeautifyConstraintFitter::fitPictureArea(const SingleArea& area) const
{
    // fitSingleArea comes here with one id whose shape areaHasPicture has found, so this lookup
    // and areaRect both have a result.
    Shape& picture = *m_shapes.at(area.ids.front());
    // Taken before fitAreaBounds, which may stretch the picture; its form is restored from this
    // below.
    const QRectF before = *areaRect(area.ids);
    const Bounds bounds = fitAreaBounds(area);
    const std::optional<QSizeF> sample = taggedSize(picture);
    if (!sample || before.isEmpty())
        return;
    if (std::abs(sample->height() - before.height()) < similarSize * sample->height() &&
        std::abs(sample->width() - before.width()) < similarSize * sample->width())
        return;

    const QRectF now = *areaRect(area.ids);
    const QRectF room = bounds.grown(now);
    if (room.isEmpty())
        return;
    // A picture of 150 by 60 in a room of 250 by 120 becomes 250 by 100, the largest size of its
    // form that fits.
    const QSizeF size = before.size().scaled(room.size(), Qt::KeepAspectRatio);
    // An axis with nothing fixed starts at the edge of its room.
    const QPointF corner(anchoredStart(bounds.horizontal, now.left(), now.right(), size.width(), room.left()),
                         anchoredStart(bounds.vertical, now.top(), now.bottom(), size.height(), room.top()));
    layOut(area.ids, {corner, size});
}

bool KBeautifyConstraintFitter::areaHasPicture(const SingleArea& area) const
{
    return std::ranges::any_of(mappedShapes(area.ids),
                               [](Shape* shape) { return shape->tags().value(TagKey::unitType).contains('d'); });
}

bool KBeautifyConstraintFitter::shapeHasText(Shape& shape)
{
    return shape.hasTextFrame() == TriTrue && shape.textFrame().hasText() == TriTrue;
}

// The first letter stands for the whole text, so callers check shapeHasText before.
float KBeautifyConstraintFitter::firstFontSize(Shape& shape)
{
    return shape.textFrame().textRange().characters(0, 1).font().size();
}

bool KBeautifyConstraintFitter::textNeedsRoom(Shape& shape)
{
    if (!shapeHasText(shape))
        return false;
    // Text needs room when it is longer than the tagged length, say 41 letters for 40, or when its
    // first letter is below the tagged minimum size.
    const QString letters = shape.tags().value(TagKey::unitPresetTextLength);
    if (!letters.isEmpty() && letters.toInt() >= 0 && letters.toInt() < shape.textFrame().textRange().text().size())
        return true;
    const QString minimum = shape.tags().value(TagKey::unitMinimumFontSize);
    return !minimum.isEmpty() && firstFontSize(shape) < float(minimum.toInt());
}

std::optional<QRectF> KBeautifyConstraintFitter::textOnlyBounds(Shape& shape)
{
    if (!shapeHasText(shape))
        return {};
    // Bounds are given for bare text alone, since a box that shows has edges of its own. A visible
    // fill that is not solid counts as showing even if it is clear.
    const FillFormat fill = shape.fillFormat();
    const LineFormat line = shape.lineFormat();
    if (fill.visible() != TriFalse && !(fill.type() == FillFormatType::Solid && isClear(fill.transparency())))
        return {};
    if (line.visible() != TriFalse && !isClear(line.transparency()))
        return {};
    const TextRange text = shape.textFrame().textRange();
    return QRectF(pointsToTwips(text.boundLeft()), pointsToTwips(text.boundTop()), pointsToTwips(text.boundWidth()),
                  pointsToTwips(text.boundHeight()));
}

void KBeautifyConstraintFitter::raiseToMinimumFontSize(Shape& shape)
{
    if (!shapeHasText(shape))
        return;
    // A missing tag reads as 0, and no positive size lies below that, so the shape is left alone.
    const auto minimum = float(shape.tags().value(TagKey::unitMinimumFontSize).toInt());
    const float size = firstFontSize(shape);
    if (size <= 0 || size >= minimum)
        return;
    const TextRange text = shape.textFrame().textRange();
    // Measured while the letters are still small; setting the font before this would spoil the sum
    // below.
    const float letterHeight = text.characters(0, 1).boundHeight();
    const float lineHeight = letterHeight + std::max(0.0f, text.paragraphFormat().spaceWithin());
    if (lineHeight > 0) {
        // Counts the lines that the shape could hold, not those it has: a height of 60 with lines
        // of 12 makes 5. Going from size 10 to 14 then adds 5 * 4 * 12 / 10 = 24.
        const float lines = std::trunc(shape.height() / lineHeight);
        shape.setHeight(shape.height() + lines * (minimum - size) * letterHeight / size);
    }
    text.font().setSize(minimum);
}
