// Motion is made of property animations: one property of a shape runs through values over time. The values are
// formulas: "ppt_x" is where the shape is now, in parts of the slide's width, "#ppt_x" where it stands without
// animation; "ppt_y", "ppt_w" and "ppt_h" likewise. All edits stand inside the caller's step.
#pragma once

#include "zenpando/effects/animation/timeline/shape_geometries.h"
#include "zenpando/effects/animation/timeline/slide_timeline.h"

QString formulaNumber(double value); // at most six digits: "0.25", "-0.0416667"

// The last behaviour of the effect; null on failure. Seconds. It has no points yet.
AnimationBehaviour* addPropertyAnimation(AnimationEffect* effect, animation::Property property, float duration,
                                         float delay);
void addPropertyPoint(AnimationBehaviour* behaviour, double time, const QString& value); // time from 0 to 1

// An effect that does nothing yet, for moves that are put together from property animations. It waits for a click.
// A path type only names it.
AnimationEffect* addMoveEffect(AnimationSequence sequence, drawing::AbstractShape* shape,
                               animation::EffectType type = animation::EffectType::PathLeft);

enum class GeometryAlignment : int {
    None = 0,
    LeftEdges = 1, // columns
    RightEdges = 2,
    ColumnCentres = 3,
    TopEdges = 4, // rows
    BottomEdges = 5,
    RowCentres = 6
};
constexpr bool isColumn(GeometryAlignment alignment)
{
    return alignment >= GeometryAlignment::LeftEdges && alignment <= GeometryAlignment::ColumnCentres;
}
GeometryAlignment geometryAlignmentClass(const ShapeGeometries& places); // how places stand to each other

// With each click all shapes move on by one place; the last goes around, outside of the slide, to the first. A full
// cycle brings each back to its own place. One place for each shape, in the same order.
HRESULT addCyclicMoveAnimation(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes,
                               const ShapeGeometries& places, bool fullCycle);
