#include "zenpando/document/slides/colours/effect_colours.h"

#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/shapes/text_colors.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <optional>

using animation::EffectType;
using animation::Property;
using drawing::Color;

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

std::optional<Color> ownColor(const Shape& shape, int part)
{
    if (part == TextPart)
        return BEAUTIFYDOCUMENT::mainTextColor(shape);
    const drawing::Fill fill = part == FillPart ? shape.fill() : shape.line().fill().value_or(drawing::Fill());
    return fill.kind() == drawing::FillType::Solid ? std::optional(fill.color()) : std::nullopt;
}

// Each with a name that it keeps when its shape is replaced, and with the shape's own colour for the same part.
template<class Visit>
HRESULT forEachColor(_Slide& slide, Visit visit)
{
    QHash<QString, int> counts;
    const Timeline& timeline = slide.timeline();
    std::vector<AnimationSequence> sequences{timeline.mainSequence()};
    for (int i = 0; i < timeline.interactiveSequenceCount(); ++i)
        sequences.push_back(timeline.sequenceAt(i));
    for (const AnimationSequence& sequence : sequences)
        for (AnimationEffect* effect : sequence.effects()) {
            Shape* shape = effect->target();
            if (!shape)
                continue;
            const QString words = BEAUTIFYDOCUMENT::getShapeTextRange(shape).text().simplified();
            const QString name = words.isEmpty() ? QString::number(shape->id()) : words;
            for (int position = 0; position < effect->count(); ++position) {
                AnimationBehaviour& behaviour = *effect->item(position);
                const int part = partOf(*effect, behaviour);
                const std::optional<Color> own = part ? ownColor(*shape, part) : std::nullopt;
                const QString behaviourName = name + u'\n' + QString::number(counts[name]++);
                if (const HRESULT code = own && behaviour.hasColor() ? visit(behaviourName, behaviour, *own) : S_OK;
                    failed(code))
                    return code;
            }
        }
    return S_OK;
}

} // namespace

HRESULT applyEffectColour(AnimationEffect* effect, int parts, const Color& colour)
{
    if (!effect || effect->isFree())
        return E_FAIL;
    for (int position = 0; position < effect->count(); ++position) {
        AnimationBehaviour& behaviour = *effect->item(position);
        if (!(partOf(*effect, behaviour) & parts))
            continue;
        if (behaviour.type() == animation::BehaviourType::Property && behaviour.pointCount() == 0)
            continue;
        if (const HRESULT code = behaviour.setColor(colour); failed(code) && code != E_NOTIMPL)
            return code;
    }
    return S_OK;
}

namespace BEAUTIFYDOCUMENT
{

ReturningEffects::ReturningEffects(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    forEachColor(slide, [&](const QString& name, const AnimationBehaviour& behaviour, const Color& own) {
        if (behaviour.color().toRgb(theme) == own.toRgb(theme))
            m_returning.insert(name);
        return S_OK;
    });
}

HRESULT ReturningEffects::renew(_Slide& slide) const
{
    if (m_returning.isEmpty())
        return S_OK;
    return forEachColor(slide, [&](const QString& name, AnimationBehaviour& behaviour, const Color& own) {
        return m_returning.contains(name) ? behaviour.setColor(own) : S_OK;
    });
}

} // namespace BEAUTIFYDOCUMENT
