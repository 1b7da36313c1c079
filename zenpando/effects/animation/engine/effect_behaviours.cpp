#include "zenpando/effects/animation/engine/effect_behaviours.h"

using namespace animation;

void addPropertyBehaviour(AnimationEffect* effect, Property property, const QString& from, const QString& to,
                          float duration, float delay)
{
    AnimationBehaviour* behaviour = addPropertyAnimation(effect, property, duration, delay);
    addPropertyPoint(behaviour, 0, from);
    addPropertyPoint(behaviour, 1, to);
}

namespace
{

// A colour behaviour that doesn't name its part goes by the kind of its effect.
int partOf(const AnimationEffect& effect, const AnimationBehaviour& behaviour)
{
    switch (behaviour.property()) {
    case Property::FillColor:
        return FillPart;
    case Property::LineColor:
        return LinePart;
    case Property::TextColor:
        return TextPart;
    case Property::Color:
        break;
    default:
        return 0;
    }
    switch (effect.type()) {
    case EffectType::FontColor:
        return TextPart;
    case EffectType::LineColor:
        return LinePart;
    default:
        return FillPart;
    }
}

} // namespace

HRESULT applyEffectColour(AnimationEffect* effect, int parts, const drawing::Color& colour)
{
    if (!effect || effect->isFree())
        return E_FAIL;
    for (int position = 0; position < effect->count(); ++position) {
        AnimationBehaviour& behaviour = *effect->item(position);
        if (!(partOf(*effect, behaviour) & parts))
            continue;
        if (behaviour.type() == BehaviourType::Property && behaviour.pointCount() == 0)
            continue;
        if (const HRESULT code = behaviour.setColor(colour); failed(code) && code != E_NOTIMPL)
            return code;
    }
    return S_OK;
}

QPointF groupCentreOffset(const ShapeRectangles& rectangles, QVector<QRectF>& groups, drawing::AbstractShape* shape,
                          bool chained)
{
    const auto found = rectangles.find(shape);
    const QRectF own = found == rectangles.end() ? QRectF() : found->second;
    QRectF group;
    if (chained) {
        group = groups.isEmpty() ? own : own | groups.last();
    } else {
        for (const auto& [other, rectangle] : rectangles)
            if (other != shape)
                group |= rectangle;
        if (group.isNull())
            group = own;
    }
    groups.append(group);
    return own.center() - group.center();
}
