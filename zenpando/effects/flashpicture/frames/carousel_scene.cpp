/*
 * Cuts a list of effects into steps, copies a step onto the matching shapes of another frame, and
 * turns the settings into a trigger and stretched times.
 */
#include "zenpando/effects/flashpicture/frames/carousel_scene.h"

using namespace animation;

Steps stepsOf(const AnimationEffects& effects)
{
    Steps steps;
    for (AnimationEffect* effect : effects) {
        if (steps.empty() || effect->triggerType() != Trigger::WithPrevious)
            steps.emplace_back();
        steps.back().push_back(effect);
    }
    return steps;
}

HRESULT repeatStep(Scene& scene, const AnimationEffects& step, int frames, int& position)
{
    for (const AnimationEffect* effect : step) {
        // An effect without a counterpart is passed over and takes up no position.
        Shape* target = scene.counterpart(*effect, frames);
        if (target && !scene.sequence.copyEffect(*effect, *target, {}, position++))
            return E_FAIL;
    }
    return S_OK;
}

Trigger switchTrigger(const FlashSettings& settings)
{
    return settings.mode == FlashSettings::automatic ? Trigger::AfterPrevious : Trigger::OnClick;
}

float atRate(float seconds, int rate)
{
    // At rate 3 two seconds become three.
    return seconds * float(rate) / FlashSettings::usualRate;
}
