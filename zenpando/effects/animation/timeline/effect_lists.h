// Which effects a slide or a shape has, and taking them off. What starts or stops a film or sound belongs to that and
// always stays.
#pragma once

#include "zenpando/effects/animation/timeline/slide_timeline.h"

std::vector<AnimationSequence> allSequences(_Slide* slide); // the main one first

// In their order, without those of decorations, which travel with these.
AnimationEffects listSequenceEffects(const AnimationSequence& sequence);
AnimationEffects listMainSequenceEffects(_Slide* slide);
AnimationEffects listShapeEffects(_Slide* slide, drawing::AbstractShape* shape); // of the main sequence

// Inside the caller's step.
HRESULT removeSequenceEffectAt(AnimationSequence sequence, int index);
HRESULT removeShapeEffectsFromSequence(AnimationSequence sequence, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
HRESULT removeShapesEffectsFromSlide(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes); // all sequences
HRESULT removeShapeEffectsFromSlide(_Slide* slide, drawing::AbstractShape* shape);
