// From the constraints of the template to ranges on the user's slide.
#include "zenpando/beautify/apply/constraints/kbeautifyconstraintfitter.h"

#include "zenpando/beautify/apply/constraints/constraint_tags.h"

#include "host/document/shape.h"

#include <cmath>

using constraints::Limit;
using constraints::Range;

namespace
{

using Model = KBeautifyConstraint;

// The masks serve twice: they tell which axis a position type belongs to, and they are handed to
// resolve to say what is being asked for.
constexpr int horizontalMeasures = Model::Left | Model::Right | Model::HorizontalCentre;
constexpr int verticalMeasures = Model::Top | Model::Bottom | Model::VerticalCentre;
constexpr int sizeMeasures = Model::Width | Model::Height;
// Serves for the scale and, in twips, for the shifts.
constexpr double negligible = 0.0001;

// Divides lengths by the scale; places are shifted as well.
struct Mapping {
    // Template length over slide length: 2 means that the template is twice as large, hence the
    // dividing.
    double scale = 1;
    QPointF shift;
    // Of the move into a region only: there, sizes that stand alone stay, and those taken from a place are shifted.
    std::optional<QPointF> sizeShift;

    // Leaves sizeShift out without loss: at a scale of 1 regionMapping gives it the same value as
    // shift.
    bool changesNothing() const
    {
        return std::abs(scale - 1) <= negligible && std::abs(shift.x()) <= negligible &&
               std::abs(shift.y()) <= negligible;
    }
    // The offset is added after the division, so it counts in the measures of the target. With a
    // scale of 2 and an offset of 10, 100 to 200 becomes 60 to 110.
    void apply(auto& range, double offset) const
    {
        range.minimum = static_cast<float>(range.minimum / scale + offset);
        range.maximum = static_cast<float>(range.maximum / scale + offset);
    }
};

// Ratios are free of any unit and hold at every scale, so only offsets are touched.
void mapRelative(Model::RelativeRange& range, bool isSize, const Mapping& mapping)
{
    if (range.valueType != Model::Offset)
        return;
    // An offset from other shapes is a distance, not a place: it shrinks with the scale but must
    // not be shifted.
    if (!range.references.empty() || (isSize && !mapping.sizeShift))
        return mapping.apply(range, 0);
    // A size gets this far only with a sizeShift, since the condition above has returned for the
    // others.
    const QPointF shift = isSize ? *mapping.sizeShift : mapping.shift;
    // The position type picks the axis here, not the axis that holds the constraint. Types that
    // are no place are scaled on the slide and left alone in a region.
    if (range.positionType & horizontalMeasures)
        mapping.apply(range, shift.x());
    else if (range.positionType & verticalMeasures)
        mapping.apply(range, shift.y());
    else if (!mapping.sizeShift)
        mapping.apply(range, 0);
}

// The shift given here is for absolute places only; relative ones find theirs in the mapping.
void mapAxis(Model::Axis& axis, double shift, const Mapping& mapping)
{
    for (auto* constraint : {&axis.size, &axis.start, &axis.end, &axis.centre}) {
        if (!*constraint)
            continue;
        // All four constraints have one type, so the address tells the size from the places.
        const bool isSize = constraint == &axis.size;
        if (auto* relative = std::get_if<Model::RelativeRange>(&**constraint))
            mapRelative(*relative, isSize, mapping);
        else if (!isSize || !mapping.sizeShift)
            mapping.apply(std::get<Model::AbsoluteRange>(**constraint), isSize ? 0 : shift);
    }
}

// The template's slide is fitted into the user's, and centred.
Mapping slideMapping(const SlideScaleRecord& record)
{
    const QSizeF from(record.templateWidth, record.templateHeight), to(record.slideWidth, record.slideHeight);
    // Without this a missing measure would lead to a division by zero; the default mapping changes
    // nothing.
    if (from.isEmpty() || to.isEmpty())
        return {};
    // The larger ratio makes both sides fit. From 20000 x 10000 to 10000 x 10000 the ratios are 2
    // and 1, the template becomes 10000 x 5000, and the margins are 0 and 2500.
    const double scale = std::max(from.width() / to.width(), from.height() / to.height());
    const QSizeF margins = (to - from / scale) / 2;
    return {scale, {margins.width(), margins.height()}, {}};
}

// The widths alone set the scale, and the centres are laid on each other. From centre 1000 and
// width 400 to centre 900 and width 200, the scale is 2 and the shift 400, so the left edge at 800
// comes to 400 + 400 = 800.
Mapping regionMapping(const SlideScaleRecord& record)
{
    const QRectF &from = record.sourceRegion, &to = record.targetRegion;
    if (!record.regionMapping || !(from.width() > 0 && to.width() > 0))
        return {};
    const double scale = from.width() / to.width();
    return {scale, to.center() - from.center() / scale, to.center() - from.center()};
}

// Expects a single flag: a size or several flags together give nothing.
std::optional<double> placeIn(const QRectF& rectangle, int measure)
{
    switch (measure) {
    case Model::Left:
        return rectangle.left();
    case Model::Right:
        return rectangle.right();
    case Model::HorizontalCentre:
        return rectangle.center().x();
    case Model::Top:
        return rectangle.top();
    case Model::Bottom:
        return rectangle.bottom();
    case Model::VerticalCentre:
        return rectangle.center().y();
    }
    return {};
}

// Empty when the position type belongs to the other axis or the value type is neither an offset
// nor a ratio.
std::optional<Range> rangeFrom(const QRectF& reference, const Model::RelativeRange& range, int measures)
{
    const bool isSize = measures == sizeMeasures;
    std::optional<double> base;
    if (isSize)
        base = range.positionType == Model::Height ? reference.height() : reference.width();
    else if (range.positionType & measures)
        base = placeIn(reference, range.positionType);

    if (base && range.valueType == Model::Offset)
        return Range{*base + range.minimum, *base + range.maximum};
    if (!base || range.valueType != Model::Ratio)
        return {};
    // A width of 200 with ratios 0.5 to 1 gives 100 to 200; a left edge at 200 with ratios -0.1 to
    // 0.1 gives 180 to 220.
    const double whole = isSize ? 0 : 1; // the ratio of a place is what is added to it
    return Range{*base * (whole + range.minimum), *base * (whole + range.maximum)};
}

} // namespace

// Rewrites the areas and the font size tags in place, so a second call would scale them again. The
// slide comes before the region, because the source region is measured on the template already
// resized.
void KBeautifyConstraintFitter::mapToSlide(std::vector<SingleArea>& areas) const
{
    if (!m_scale || areas.empty())
        return;
    double scale = 1;
    for (const Mapping& mapping : {slideMapping(*m_scale), regionMapping(*m_scale)}) {
        if (mapping.changesNothing())
            continue;
        // The font sizes follow both moves together: scales of 2 and 0.5 cancel out and leave them
        // alone.
        scale *= mapping.scale;
        for (SingleArea& area : areas) {
            mapAxis(area.horizontal, mapping.shift.x(), mapping);
            mapAxis(area.vertical, mapping.shift.y(), mapping);
        }
    }
    if (std::abs(scale - 1) <= negligible)
        return;
    for (const auto& [id, shape] : m_shapes) {
        bool isNumber = false;
        // A tag that is missing or not a number is left as it is. A size of 20 at a scale of 1.5
        // is 13.33 and is cut to 13, so the minimum is never rounded up by half a point.
        const int size = shape->tags().value(TagKey::unitMinimumFontSize).toInt(&isNumber);
        if (isNumber)
            shape->tags().add(TagKey::unitMinimumFontSize, QString::number(std::trunc(float(size / scale)), 'f', 0));
    }
}

Limit KBeautifyConstraintFitter::resolveSize(const Constraint& constraint) const
{
    return resolve(constraint, sizeMeasures);
}

Limit KBeautifyConstraintFitter::resolveHorizontal(const Constraint& constraint) const
{
    return resolve(constraint, horizontalMeasures);
}

Limit KBeautifyConstraintFitter::resolveVertical(const Constraint& constraint) const
{
    return resolve(constraint, verticalMeasures);
}

// The leading true says that there is a constraint, even when its range can't be worked out
// because the reference has no rectangle. No constraint at all gives the default Limit.
Limit KBeautifyConstraintFitter::resolve(const Constraint& constraint, int measures) const
{
    if (!constraint)
        return {};
    if (const auto* absolute = std::get_if<Model::AbsoluteRange>(&*constraint))
        return {true, Range{absolute->minimum, absolute->maximum}};
    const auto& relative = std::get<Model::RelativeRange>(*constraint);
    const std::optional<QRectF> reference = areaRect(relative.references);
    return {true, reference ? rangeFrom(*reference, relative, measures) : std::nullopt};
}
