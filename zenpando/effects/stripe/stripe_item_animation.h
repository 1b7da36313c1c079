// Animations that know the parts of an item: its ground, its number, its words. A template animates one item; each item
// of the diagram gets the same, part by part, with a click of its own.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/effects/animation/engine/structure_codes.h"

#include "host/base/result.h"

class StripeHighlight;
class _Slide;

// Inside the caller's step; the shapes' old effects must be off. The template is never changed. E_FAIL when nothing was
// animated.
HRESULT applyStripeItemAnimation(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                 const std::vector<BEAUTIFYDOCUMENT::DrawingShapes>& items,
                                 const StripeHighlight& highlight);

// What lights up in these items lights up in the highlight's colour from now on, and goes back to the colours that it
// has now.
HRESULT recolorStripeEffects(_Slide* slide, const std::vector<BEAUTIFYDOCUMENT::DrawingShapes>& items,
                             const StripeHighlight& highlight);
