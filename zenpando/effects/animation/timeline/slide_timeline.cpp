/*
 * Gives access to a slide's sequences and edits the effects in them. The setters pass on the
 * host's result and add only the test for null. The copying of one effect to many shapes and of
 * many effects to one shape both go through copyEffectToShape, the one place that calls the host's
 * copy.
 */
#include "zenpando/effects/animation/timeline/slide_timeline.h"

#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace animation;

AnimationSequence getOrCreateSlideAnimationRoot(_Slide* slide)
{
    // Without a usable slide the caller gets a default-made sequence, not a null pointer; the
    // copying functions below test for it with !sequence.
    return slide && !slide->isFree() ? slide->timeline().mainSequence() : AnimationSequence();
}

Timeline* getSlideAnimationSequence(_Slide* slide)
{
    return slide && !slide->isFree() ? &slide->timeline() : nullptr;
}

int countTimelineSequences(_Slide* slide)
{
    return slide ? slide->timeline().interactiveSequenceCount() : 0;
}

AnimationSequence timelineSequenceAt(_Slide* slide, int index)
{
    return slide ? slide->timeline().sequenceAt(index) : AnimationSequence();
}

HRESULT clearSlideTimeline(_Slide* slide)
{
    if (!slide || slide->isFree())
        return E_FAIL;
    // Each effect is removed through the sequence that listed it. S_OK also comes back for a slide
    // without effects.
    for (AnimationSequence sequence : allSequences(slide))
        for (AnimationEffect* effect : sequence.effects())
            if (!effect->isMediaCall())
                sequence.remove(*effect);
    return S_OK;
}

HRESULT setEffectTriggerType(AnimationEffect* effect, Trigger trigger)
{
    return effect ? effect->setTriggerType(trigger) : E_FAIL;
}

HRESULT setEffectDuration(AnimationEffect* effect, float seconds)
{
    return effect ? effect->setDuration(seconds) : E_FAIL;
}

HRESULT setEffectDelay(AnimationEffect* effect, float seconds)
{
    return effect ? effect->setDelay(seconds) : E_FAIL;
}

HRESULT setEffectTimingSwitches(AnimationEffect* effect, bool smooth)
{
    if (!effect)
        return E_FAIL;
    const HRESULT code = effect->setFirstSwitch(smooth);
    // The second switch is touched only once the first was accepted, and the first failure is what
    // the caller gets.
    return failed(code) ? code : effect->setSecondSwitch(smooth);
}

AnimationEffect* copyEffectToShape(AnimationSequence sequence, const AnimationEffect* source, Trigger trigger,
                                   drawing::AbstractShape* target)
{
    // The host copies onto its API shape, hence target->api(). The trigger given here is passed
    // for the copy, whatever the source has.
    return source && target ? sequence.copyEffect(*source, target->api(), trigger) : nullptr;
}

HRESULT copyEffectToShapes(AnimationSequence sequence, const AnimationEffect* source, Trigger trigger,
                           const BEAUTIFYDOCUMENT::DrawingShapes& targets)
{
    if (!sequence || !source || targets.empty())
        return E_FAIL;
    // A null target yields no copy and doesn't stop the others. S_OK says only that there was
    // something to try.
    for (drawing::AbstractShape* target : targets)
        copyEffectToShape(sequence, source, trigger, target);
    return S_OK;
}

HRESULT copyEffectsToShape(AnimationSequence sequence, const AnimationEffects& sources, Trigger trigger,
                           drawing::AbstractShape* target)
{
    if (!sequence || sources.empty() || !target)
        return E_FAIL;
    // Copies are made in the order of the list, all with the same trigger: three sources copied
    // with a click trigger ask for three clicks.
    for (const AnimationEffect* source : sources)
        copyEffectToShape(sequence, source, trigger, target);
    return S_OK;
}
