// Which of a template's effects each shape gets, in which order, and what starts it.
#pragma once

#include "zenpando/effects/animation/engine/structure_codes.h"
#include "zenpando/effects/animation/timeline/slide_timeline.h"

// Classes 2 to 7, 21 and 26 to 31. Others add nothing.
HRESULT applySequenceAnimationClass(_Slide* slide, AnimationClass animationClass,
                                    const AnimationEffects& templateEffects,
                                    const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

// Each click brings the next shape with the first effect, while the one before it plays the second; a last click does
// so for the last shape. With firstStep the first shape needs no click, and there is no last one.
void animateStepPairs(_Slide* slide, const AnimationEffects& templateEffects,
                      const BEAUTIFYDOCUMENT::DrawingShapes& shapes, bool firstStep);
// Titles get the effects of the template's titles, and so on; what is no title follows.
void animateByUnitLetter(_Slide* slide, const AnimationEffects& templateEffects,
                         const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
HRESULT addEffectToAllShapes(_Slide* slide, const AnimationEffect* templateEffect,
                             const BEAUTIFYDOCUMENT::DrawingShapes& shapes); // all together
void keepTitleUnits(BEAUTIFYDOCUMENT::DrawingShapes& shapes);                // the others go from the list

// A click on a shape plays effects: the first that is added starts with it, the others run along.
AnimationSequence getShapeClickSequence(_Slide* slide, drawing::AbstractShape* trigger); // null: the slide's first one
enum class ClickColours { Template, OfShape };
HRESULT addClickTriggeredEffect(_Slide* slide, const AnimationEffect* templateEffect, drawing::AbstractShape* trigger,
                                drawing::AbstractShape* target, ClickColours colours);

// All effects of one shape, with their triggers, for another one on any slide.
HRESULT copyShapeEffects(_Slide* templateSlide, _Slide* slide, drawing::AbstractShape* source,
                         drawing::AbstractShape* target, bool removeFirst);
