/*
 * Carries a template slide's animation over to shapes on the user's slide.
 * applyDiagramAnimationToShapes first clears the shapes' effects and decorations, then
 * applyDiagramAnimationClass has build choose the way for the class. Some ways copy effects to the
 * shapes as they are, others rearrange, replace or decorate the shapes too. The list of shapes is
 * shared by reference, and some ways reorder or shorten it for the caller. As a way may succeed
 * without animating anything, the number of effects before and after decides the result.
 */
#include "zenpando/effects/animation/engine/diagram_animation.h"

#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/sequence_classes.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace animation;
using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

// Counts over all sequences and not just the main one, since the classes for clicks add theirs
// elsewhere.
int countEffects(_Slide* slide)
{
    int count = 0;
    for (const AnimationSequence& sequence : allSequences(slide))
        count += sequence.count();
    return count;
}

// A click on a shape plays the first effect on it, and the second on all others.
HRESULT animateClickedShapes(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes, ClickColours others)
{
    const AnimationEffects effects = listSequenceEffects(getShapeClickSequence(templateSlide, nullptr));
    if (effects.empty() || shapes.empty())
        return E_FAIL;
    for (drawing::AbstractShape* shape : shapes) {
        addClickTriggeredEffect(slide, effects[0], shape, shape, ClickColours::Template);
        // With two effects, three shapes get 3 of their own and 6 for clicks on the others, so 9
        // in all; with one effect they get 3.
        if (effects.size() < 2)
            continue;
        for (drawing::AbstractShape* clicked : shapes)
            if (clicked != shape)
                addClickTriggeredEffect(slide, effects[1], clicked, shape, others);
    }
    return S_OK;
}

HRESULT copyTemplateAnimationToShapes(_Slide* templateSlide, const DrawingShapes& shapes)
{
    const Shape* source = selectAllSlideShapes(templateSlide).item(1);
    // Stricter than succeeded(): a success code other than S_OK also counts as nothing picked up.
    if (!source || pickUpAnimation(*source) != S_OK)
        return E_FAIL;
    // Groups and null entries are passed over without failing.
    for (drawing::AbstractShape* shape : shapes)
        if (shape && !shape->isGroup())
            if (const HRESULT code = applyPickedUpAnimation(shape->api()); failed(code))
                return code;
    return S_OK;
}

// The same effect for all, with the shapes that the template adds to them.
HRESULT animateTogether(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes,
                        HRESULT (*decorate)(_Slide*, _Slide*, const DrawingShapes&))
{
    const AnimationEffects effects = listMainSequenceEffects(templateSlide);
    // Only the template's first effect is used. It is added before decorate runs, which finds the
    // shapes already animated.
    const HRESULT code = effects.empty() ? E_FAIL : addEffectToAllShapes(slide, effects.front(), shapes);
    return failed(code) ? code : decorate(slide, templateSlide, shapes);
}

HRESULT animateInTurn(_Slide* slide, _Slide* templateSlide, DrawingShapes& shapes)
{
    const AnimationEffects effects = listMainSequenceEffects(templateSlide);
    // A template without effects fails before any shape is moved. Stacking comes before the
    // effects because it also sorts the shapes, and the turns follow that order.
    const HRESULT code = effects.empty() ? E_FAIL : stackShapesAtCentre(slide, shapes);
    if (succeeded(code))
        animateStepPairs(slide, effects, shapes, true);
    return code;
}

HRESULT putIntoTemplateFrames(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes)
{
    ShapeRange frames;
    // The frames have to be on the user's slide first, as the pictures are put into these copies
    // and not into the template.
    const HRESULT code = selectAllSlideShapes(templateSlide).copyTo(*slide, ShapeRange::TargetLook, &frames);
    return failed(code) ? code : replaceShapesWithTemplate(slide, shapes, frames);
}

HRESULT build(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass, DrawingShapes& shapes)
{
    using namespace animation_class;
    switch (animationClass) {
    case WithShadow:
        return animateTogether(slide, templateSlide, shapes, placeDecorationShape);
    case AnswerToClicks:
        return animateClickedShapes(slide, templateSlide, shapes, ClickColours::Template);
    case GrowOnClicks:
        return animateClickedShapes(slide, templateSlide, shapes, ClickColours::OfShape);
    case FadeByLines:
    case WipeByLines:
    case RiseByLines:
    case LinesWithoutClicks:
        return copyTemplateAnimationToShapes(templateSlide, shapes);
    case TakeTurns:
        return animateInTurn(slide, templateSlide, shapes);
    case Cards:
    case Marks:
        return animateParagraphGroups(slide, templateSlide, shapes);
    case SwapPictures:
        return putIntoTemplateFrames(slide, templateSlide, shapes);
    case ColouredEchoes:
    case Echoes:
        return animateLetterGroups(slide, templateSlide, shapes, animationClass == ColouredEchoes);
    case Letters:
        return animateCharacterPieces(slide, templateSlide, shapes);
    case Pen:
        // Shortens the caller's list as well, so what isn't a title is gone from it after the
        // call.
        keepTitleUnits(shapes);
        return animateTogether(slide, templateSlide, shapes, attachDecorationPenPath);
    // Classes without a way of their own here are built from the template's main sequence.
    default:
        return applySequenceAnimationClass(slide, animationClass, listMainSequenceEffects(templateSlide), shapes);
    }
}

} // namespace

HRESULT applyDiagramAnimationClass(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                   DrawingShapes& shapes)
{
    if (!slide || slide->isFree() || !templateSlide || templateSlide->isFree())
        return E_FAIL;
    // Taken after applyDiagramAnimationToShapes has cleared the old effects. Those would otherwise
    // be counted here, and be missing later where a class removes the user's shapes.
    const int before = countEffects(slide);
    const HRESULT code = build(slide, templateSlide, animationClass, shapes);
    if (failed(code))
        return code;
    // Four effects before and four after are a failure, even if the chosen way answered S_OK, as
    // animateLetterGroups does when it passes over all shapes.
    return countEffects(slide) > before ? S_OK : E_FAIL;
}

HRESULT applyDiagramAnimationToShapes(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                      DrawingShapes& shapes)
{
    if (!slide || !templateSlide || animationClass == noAnimationClass)
        return E_FAIL;
    if (const HRESULT code = removeShapesEffectsFromSlide(slide, shapes); failed(code))
        return code;
    // Old decorations go before new ones are built, or a shape animated twice would keep both
    // sets.
    if (const HRESULT code = deleteDecorationShapes(slide, shapes, true, true); failed(code))
        return code;
    return applyDiagramAnimationClass(slide, templateSlide, animationClass, shapes);
}
