/*
 * Lists the effects in a slide's timeline and takes off those of given shapes. The lists look at
 * one sequence, while removal from a slide goes through the main and all interactive ones. Effects
 * are matched to shapes by their target. Removal stops at the first failure and doesn't put back
 * what is already gone, so the caller needs an undo step around it.
 */
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "zenpando/effects/animation/timeline/animation_tags.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <unordered_set>

std::vector<AnimationSequence> allSequences(_Slide* slide)
{
    if (!slide || slide->isFree())
        return {};
    std::vector<AnimationSequence> all{slide->timeline().mainSequence()};
    for (int index = 0; index < slide->timeline().interactiveSequenceCount(); ++index)
        all.push_back(slide->timeline().sequenceAt(index));
    return all;
}

AnimationEffects listSequenceEffects(const AnimationSequence& sequence)
{
    // Only this copy gets shorter, the timeline keeps all effects. A position in the result can
    // thus differ from the index that removeSequenceEffectAt takes.
    AnimationEffects effects = sequence.effects();
    effects.erase(std::remove_if(effects.begin(), effects.end(),
                                 [](const AnimationEffect* effect) {
                                     Shape* target = effect->target();
                                     return !target || isDecorationShape(&target->drawing());
                                 }),
                  effects.end());
    return effects;
}

AnimationEffects listMainSequenceEffects(_Slide* slide)
{
    return listSequenceEffects(getOrCreateSlideAnimationRoot(slide));
}

// Filters no decorations, unlike the lists above: asked about a decoration, it returns that
// shape's own effects. The order is that of the main sequence.
AnimationEffects listShapeEffects(_Slide* slide, drawing::AbstractShape* shape)
{
    AnimationEffects found;
    if (!shape)
        return found;
    for (AnimationEffect* effect : getOrCreateSlideAnimationRoot(slide).effects())
        if (effect->target() == &shape->api())
            found.push_back(effect);
    return found;
}

HRESULT removeSequenceEffectAt(AnimationSequence sequence, int index)
{
    AnimationEffect* effect = sequence.item(index);
    return effect ? sequence.remove(*effect) : E_FAIL;
}

HRESULT removeShapeEffectsFromSequence(AnimationSequence sequence, const BEAUTIFYDOCUMENT::DrawingShapes& shapes)
{
    if (!sequence)
        return E_FAIL;
    // One pass over the effects then does for any number of shapes. No null gets in, so an effect
    // without a target matches nothing.
    std::unordered_set<const Shape*> targets;
    for (const drawing::AbstractShape* shape : shapes)
        if (shape)
            targets.insert(&shape->api());
    for (AnimationEffect* effect : sequence.effects())
        if (!effect->isMediaCall() && targets.count(effect->target()))
            if (const HRESULT code = sequence.remove(*effect); failed(code))
                return code;
    return S_OK;
}

HRESULT removeShapesEffectsFromSlide(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes)
{
    if (!slide || slide->isFree())
        return E_FAIL;
    for (const AnimationSequence& sequence : allSequences(slide))
        if (const HRESULT code = removeShapeEffectsFromSequence(sequence, shapes); failed(code))
            return code;
    return S_OK;
}

HRESULT removeShapeEffectsFromSlide(_Slide* slide, drawing::AbstractShape* shape)
{
    return shape ? removeShapesEffectsFromSlide(slide, {shape}) : E_FAIL;
}
