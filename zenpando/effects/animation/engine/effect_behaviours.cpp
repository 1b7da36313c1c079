/*
 * Adds a two-point property run to an effect, and works out where a shape stands within its group.
 */
#include "zenpando/effects/animation/engine/effect_behaviours.h"

using namespace animation;

void addPropertyBehaviour(AnimationEffect* effect, Property property, const QString& from, const QString& to,
                          float duration, float delay)
{
    AnimationBehaviour* behaviour = addPropertyAnimation(effect, property, duration, delay);
    addPropertyPoint(behaviour, 0, from);
    addPropertyPoint(behaviour, 1, to);
}

QPointF groupCentreOffset(const ShapeRectangles& rectangles, QVector<QRectF>& groups, drawing::AbstractShape* shape,
                          bool chained)
{
    const auto found = rectangles.find(shape);
    const QRectF own = found == rectangles.end() ? QRectF() : found->second;
    QRectF group;
    // Chained, spans of 0 to 100 and then 300 to 400 give the group 0 to 400, so the second offset
    // is 350 - 200 = 150.
    if (chained) {
        group = groups.isEmpty() ? own : own | groups.last();
    } else {
        for (const auto& [other, rectangle] : rectangles)
            if (other != shape)
                group |= rectangle;
        // A shape without others is its own group, which makes the offset zero.
        if (group.isNull())
            group = own;
    }
    groups.append(group);
    return own.center() - group.center();
}
