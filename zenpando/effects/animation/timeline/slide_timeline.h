// The way to a slide's animations: its sequences, and the times of single effects. Who builds animations takes the main
// sequence, removes old effects, adds or copies new ones, sets their times, and has the result shown with
// BEAUTIFYDOCUMENT::refreshActiveView. All edits stand inside the caller's step. Null is allowed everywhere and fails.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/animation/timeline.h"
#include "host/base/result.h"

#include <vector>

class _Slide;

using AnimationEffects = std::vector<AnimationEffect*>;

// The effects that go on with each click. Always there for a slide, also while it has none.
AnimationSequence getOrCreateSlideAnimationRoot(_Slide* slide);
Timeline* getSlideAnimationSequence(_Slide* slide);             // for many changes at once: beginUpdate, endUpdate
int countTimelineSequences(_Slide* slide);                      // those that a click on a shape starts
AnimationSequence timelineSequenceAt(_Slide* slide, int index); // from 0; none outside
HRESULT clearSlideTimeline(_Slide* slide);                      // films keep what starts them

// Seconds; E_INVALIDARG below 0 and above 9999.
HRESULT setEffectTriggerType(AnimationEffect* effect, animation::Trigger trigger);
HRESULT setEffectDuration(AnimationEffect* effect, float seconds);
HRESULT setEffectDelay(AnimationEffect* effect, float seconds);
HRESULT setEffectTimingSwitches(AnimationEffect* effect, bool smooth); // whether it begins and ends slowly

// Copies at the end of a sequence, from any presentation. Null on failure.
AnimationEffect* copyEffectToShape(AnimationSequence sequence, const AnimationEffect* source,
                                   animation::Trigger trigger, drawing::AbstractShape* target);
// These go on past a copy that fails. E_FAIL when there is nothing to copy, or no place for it.
HRESULT copyEffectToShapes(AnimationSequence sequence, const AnimationEffect* source, animation::Trigger trigger,
                           const BEAUTIFYDOCUMENT::DrawingShapes& targets);
HRESULT copyEffectsToShape(AnimationSequence sequence, const AnimationEffects& sources, animation::Trigger trigger,
                           drawing::AbstractShape* target);
