// Carries the animation of a template slide over to shapes of the user's slide. The template is never changed. All of
// it stands inside the caller's step, which takes a failure back.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/effects/animation/engine/structure_codes.h"

#include "host/base/result.h"

class _Slide;

// What the animation puts in place of the texts would cover other things or be tiny.
constexpr HRESULT noRoomForAnimation = static_cast<HRESULT>(0xFFF10002u);

// The shapes' old effects must be off. In the order of the shapes, from which those go that the animation leaves alone.
// E_FAIL when nothing was animated.
HRESULT applyDiagramAnimationClass(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                   BEAUTIFYDOCUMENT::DrawingShapes& shapes);
// The same, after taking off the shapes' effects and decorations.
HRESULT applyDiagramAnimationToShapes(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                      BEAUTIFYDOCUMENT::DrawingShapes& shapes);
