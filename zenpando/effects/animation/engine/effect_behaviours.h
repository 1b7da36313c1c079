// What builders of animations do to a single effect: one more move, other colours. Edits stand inside the caller's
// step.
#pragma once

#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/effects/animation/timeline/property_animations.h"

#include <QPointF>
#include <QRectF>

#include <map>

// A property that runs from one value to another; seconds.
void addPropertyBehaviour(AnimationEffect* effect, animation::Property property, const QString& from, const QString& to,
                          float duration, float delay);

using ShapeRectangles = std::map<drawing::AbstractShape*, QRectF>;
// How far a shape's centre lies from that of its group, whose rectangle is added to the list. Chained: the group is the
// last one of the list with this shape; else all other shapes.
QPointF groupCentreOffset(const ShapeRectangles& rectangles, QVector<QRectF>& groups, drawing::AbstractShape* shape,
                          bool chained);
