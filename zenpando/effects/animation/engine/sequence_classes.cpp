/*
 * Puts the effects of a template on the user's shapes, in patterns that differ in which shape gets
 * which effect and what starts it. applySequenceAnimationClass picks the pattern and either builds
 * it from the functions below or hands it to a helper. The patterns add to the slide's main
 * sequence, so the order of the calls matters: WithPrevious and AfterPrevious refer to whatever
 * was added just before. Effects that a click on a shape starts go to that shape's own sequence
 * instead.
 */
#include "zenpando/effects/animation/engine/sequence_classes.h"

#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/dynamic_numbers.h"
#include "zenpando/effects/animation/engine/gathering.h"
#include "zenpando/effects/animation/engine/template_effects.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace animation;
using BEAUTIFYDOCUMENT::DrawingShapes;

HRESULT applySequenceAnimationClass(_Slide* slide, AnimationClass animationClass,
                                    const AnimationEffects& templateEffects, const DrawingShapes& shapes)
{
    // Nothing to copy, or no shape to copy it to, counts as success, and no sequence is created
    // for it.
    if (templateEffects.empty() || shapes.empty())
        return S_OK;
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    if (!sequence)
        return E_FAIL;
    const AnimationEffect* first = templateEffects.front();
    // This is also the place of the first effect added below: with three effects there already,
    // item(3) is the first new one.
    const int before = sequence.count();
    using namespace animation_class;
    switch (animationClass) {
    case OneByOne:
    case CountUp:
        return copyEffectToShapes(sequence, first, Trigger::OnClick, shapes);
    case AllFromStart:
        return copyEffectToShapes(sequence, first, Trigger::WithPrevious, shapes);
    case AllWithOneClick:
        // The copies all run along with the effect before them. Putting the first of them on a
        // click then makes the whole block wait for that click.
        copyEffectToShapes(sequence, first, Trigger::WithPrevious, shapes);
        return setEffectTriggerType(sequence.item(before), Trigger::OnClick);
    case ThenStepBack:
    case StressInTurn:
        animateStepPairs(slide, templateEffects, shapes, false);
        return S_OK;
    case GatherGrowing:
        animateGatherToCentre(slide, first, shapes, Gathering::Growing);
        return S_OK;
    case GatherShrinking:
        animateGatherToCentre(slide, first, shapes, Gathering::Shrinking);
        return S_OK;
    case GatherFromStart:
        animateGatherToCentre(slide, first, shapes, Gathering::Growing);
        // The trigger can only be changed once the gathering has been added, since the effect at
        // this place does not exist before.
        return setEffectTriggerType(sequence.item(before), Trigger::WithPrevious);
    case TitleFirst:
        animateByUnitLetter(slide, templateEffects, shapes);
        return S_OK;
    case LeaderFirst:
        animateFirstAndFollowers(slide, templateEffects, shapes);
        return S_OK;
    case LineUp:
        animateStackToCentre(slide, templateEffects, shapes);
        return S_OK;
    case CountSeconds:
        animateDynamicNumber(slide, templateEffects, shapes);
        return S_OK;
    default:
        return S_OK;
    }
}

// For shapes A, B and C without firstStep the clicks do this: A enters; B enters and A leaves; C
// enters and B leaves; C leaves. With firstStep A runs with the previous effect, and C is left as
// it entered. If the template has one effect only, addTemplateEffect gets null for the second and
// adds nothing.
void animateStepPairs(_Slide* slide, const AnimationEffects& templateEffects, const DrawingShapes& shapes,
                      bool firstStep)
{
    if (templateEffects.empty() || shapes.empty())
        return;
    const AnimationEffect* enter = templateEffects[0];
    const AnimationEffect* leave =
        templateEffects.size() > 1 ? templateEffects[1] : nullptr; // then nothing is toned down
    for (size_t i = 0; i < shapes.size(); ++i) {
        const Trigger trigger = i == 0 && firstStep ? Trigger::WithPrevious : Trigger::OnClick;
        addTemplateEffect(slide, trigger, EffectColours::Template, enter, shapes[i]);
        // This has to follow the entering effect: WithPrevious ties it to the effect just added,
        // and so to the same click.
        if (i > 0)
            addTemplateEffect(slide, Trigger::WithPrevious, EffectColours::OfShape, leave, shapes[i - 1]);
    }
    if (!firstStep)
        addTemplateEffect(slide, Trigger::OnClick, EffectColours::OfShape, leave, shapes.back());
}

// The template's effects set the outer order and the list the inner one: the shapes of one letter
// all get an effect before the next template effect is looked at.
void animateByUnitLetter(_Slide* slide, const AnimationEffects& templateEffects, const DrawingShapes& shapes)
{
    for (const AnimationEffect* effect : templateEffects) {
        Shape* source = effect ? effect->target() : nullptr;
        if (!source)
            continue;
        // The template's type is cut to its last letter, but the shape's whole type must equal
        // that letter: an effect on "x_a" goes to shapes of type "a".
        const QString letter = KBeautifyShapeUnit(source).unitType().right(1);
        const Trigger trigger = letter == QLatin1String("a") ? Trigger::WithPrevious : Trigger::AfterPrevious;
        for (drawing::AbstractShape* shape : shapes)
            if (shape && !letter.isEmpty() && KBeautifyShapeUnit(&shape->api()).unitType() == letter)
                addTemplateEffect(slide, trigger, EffectColours::Template, effect, shape);
    }
}

HRESULT addEffectToAllShapes(_Slide* slide, const AnimationEffect* templateEffect, const DrawingShapes& shapes)
{
    // Asking for the main sequence here lets a slide that has none fail before the loop. Null
    // shapes in the list are passed over by addTemplateEffect.
    if (!templateEffect || shapes.empty() || !getOrCreateSlideAnimationRoot(slide))
        return E_FAIL;
    for (drawing::AbstractShape* shape : shapes)
        addTemplateEffect(slide, Trigger::WithPrevious, EffectColours::Template, templateEffect, shape);
    return S_OK;
}

void keepTitleUnits(DrawingShapes& shapes)
{
    // Null entries go as well; the titles that stay keep their order.
    shapes.erase(std::remove_if(shapes.begin(), shapes.end(),
                                [](drawing::AbstractShape* shape) {
                                    return !shape || KBeautifyShapeUnit(&shape->api()).unitType() != QLatin1String("a");
                                }),
                 shapes.end());
}

AnimationSequence getShapeClickSequence(_Slide* slide, drawing::AbstractShape* trigger)
{
    if (!slide || slide->isFree())
        return {};
    return trigger ? slide->timeline().sequenceOf(trigger->api()) : slide->timeline().sequenceAt(0);
}

HRESULT addClickTriggeredEffect(_Slide* slide, const AnimationEffect* templateEffect, drawing::AbstractShape* trigger,
                                drawing::AbstractShape* target, ClickColours colours)
{
    // A null trigger must not reach getShapeClickSequence, which would answer with the slide's
    // first sequence rather than a shape's.
    AnimationSequence sequence = trigger && target ? getShapeClickSequence(slide, trigger) : AnimationSequence();
    if (!sequence || !templateEffect)
        return E_FAIL;
    // Only the first effect of the sequence waits for the click; a second OnClick would ask for
    // another click.
    const Trigger start = sequence.count() > 0 ? Trigger::WithPrevious : Trigger::OnClick;
    AnimationEffect* copy = sequence.copyEffect(*templateEffect, target->api(), start);
    if (!copy)
        return E_FAIL;
    finishTemplateEffect(copy, target, start,
                         colours == ClickColours::OfShape ? EffectColours::OfShape : EffectColours::Template);
    return S_OK;
}

HRESULT copyShapeEffects(_Slide* templateSlide, _Slide* slide, drawing::AbstractShape* source,
                         drawing::AbstractShape* target, bool removeFirst)
{
    const AnimationEffects effects = listShapeEffects(templateSlide, source);
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    // The checks come before the removal, so a call that fails here leaves the target's effects in
    // place.
    if (effects.empty() || !target || !sequence)
        return E_FAIL;
    if (removeFirst)
        removeShapeEffectsFromSlide(slide, target);
    for (const AnimationEffect* effect : effects)
        copyEffectToShape(sequence, effect, effect->triggerType(), target);
    return S_OK;
}
