/*
 * Copies a template's effect to a shape and fits it to its new target. addTemplateEffect makes the
 * copy in the main sequence, and finishTemplateEffect then sets trigger, colours and target; code
 * that copies into another sequence calls the second one itself. Colours come from the template,
 * from the shape or from the caller.
 */
#include "zenpando/effects/animation/engine/template_effects.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

using namespace animation;

AnimationEffect* addTemplateEffect(_Slide* slide, Trigger trigger, EffectColours colours,
                                   const AnimationEffect* templateEffect, drawing::AbstractShape* shape)
{
    // Callers rely on this to pass a template effect that may be missing, without a check of their
    // own.
    if (!templateEffect || !shape)
        return nullptr;
    AnimationEffect* copy = getOrCreateSlideAnimationRoot(slide).copyEffect(*templateEffect, shape->api(), trigger);
    if (copy)
        finishTemplateEffect(copy, shape, trigger, colours);
    return copy;
}

void finishTemplateEffect(AnimationEffect* effect, drawing::AbstractShape* shape, Trigger trigger,
                          EffectColours colours, const drawing::Color& given, int maskMode)
{
    if (!effect || !shape)
        return;
    effect->setTriggerType(trigger);
    if (colours == EffectColours::OfShape)
        applyOwnColoursToEffect(effect, shape);
    if (colours == EffectColours::Given) {
        const KBeautifyShapeUnit unit(&shape->api());
        // A mask of 0, as with the default mode, means that the given colour is not used and the
        // effect keeps its own.
        if (const int parts = effectColourMask(unit.unitSubType(), unit.tagValue(TagKey::unitType), maskMode))
            applyEffectColour(effect, parts, given);
    }
    effect->setTarget(shape->api());
}

int effectColourMask(const QString& unitSubType, const QString& unitType, int maskMode)
{
    const auto isOneOf = [&](const char* letters) {
        // The size is checked first because front() needs a letter; an empty or longer subtype
        // matches nothing.
        return unitSubType.size() == 1 && QLatin1String(letters).contains(unitSubType.front());
    };
    switch (maskMode) {
    case 1:
        return isOneOf("be") ? FillPart : 0;
    case 2:
        // In this mode "b" takes the colour on its line, "c" and "e" on their fill, and other
        // subtypes not at all.
        if (isOneOf("b"))
            return LinePart;
        return isOneOf("ce") ? FillPart : 0;
    case 3:
        if (isOneOf("e"))
            return FillPart;
        return unitType.endsWith(QLatin1Char('a')) || unitType.endsWith(QLatin1Char('f')) ? TextPart : 0;
    default:
        return 0;
    }
}

void applyOwnColoursToEffect(AnimationEffect* effect, drawing::AbstractShape* shape)
{
    if (!shape || shape->isFree())
        return;
    const Shape& api = shape->api();
    setEffectColours(effect, ownColor(api, LinePart), ownColor(api, FillPart), ownColor(api, TextPart));
}

HRESULT setEffectColours(AnimationEffect* effect, const std::optional<drawing::Color>& line,
                         const std::optional<drawing::Color>& fill, const std::optional<drawing::Color>& text)
{
    if (!effect)
        return E_FAIL;
    // The entries refer to the arguments and are used only during this call. Fill comes first,
    // then line and text; a failure ends the loop, and parts coloured before it stay so.
    const struct {
        ColourPart part;
        const std::optional<drawing::Color>& colour;
    } all[] = {{FillPart, fill}, {LinePart, line}, {TextPart, text}};
    for (const auto& one : all)
        if (one.colour)
            if (const HRESULT code = applyEffectColour(effect, one.part, *one.colour); failed(code))
                return code;
    return S_OK;
}
