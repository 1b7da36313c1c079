/*
 * Keeps the visible shapes centred while others come or go. Each builder goes through the shapes
 * in order, asks how far the current one lies from the centre of its group, gives it a copy of a
 * template effect and sends the others after it with moves that run at the same time. The list of
 * groups ties these together: its last entry is the anchor for the moves of the current turn, so
 * the offset has to be worked out before them. Positions and slide size are in twips throughout.
 */
#include "zenpando/effects/animation/engine/gathering.h"

#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/moves.h"
#include "zenpando/effects/animation/engine/template_effects.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace animation;
using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

constexpr float closingTime = 0.25f; // seconds
constexpr float leadTime = 0.6f;

ShapeRectangles rectanglesOf(const DrawingShapes& shapes)
{
    ShapeRectangles rectangles;
    for (drawing::AbstractShape* shape : shapes)
        rectangles[shape] = drawingShapeBounds(shape);
    return rectangles;
}

// Shape bounds are divided by this size to get positions on the slide, so both must be in the same
// unit.
QSizeF sizeInTwips(_Slide* slide)
{
    return BEAUTIFYDOCUMENT::getOwnerSlideSize(slide, BEAUTIFYDOCUMENT::SizeUnit::Twips);
}

} // namespace

// An empty list gives the point 0, 0.
QPointF unitedRectCentre(const DrawingShapes& shapes)
{
    QRectF all;
    for (const drawing::AbstractShape* shape : shapes)
        all |= drawingShapeBounds(shape);
    return all.center();
}

// With places centred on 150 and 450 the common centre is 300. Growing: the first shape comes at
// 300; then the second comes at 300 + 150 = 450 while the first moves to 300 + 150 - 300 = 150.
// Shrinking: the first one's effect sends the second to 300.
void animateGatherToCentre(_Slide* slide, const AnimationEffect* templateEffect, const DrawingShapes& shapes,
                           Gathering gathering)
{
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    const QSizeF size = sizeInTwips(slide);
    if (!templateEffect || shapes.empty() || !sequence || size.isEmpty())
        return;
    const bool growing = gathering == Gathering::Growing;
    const QPointF centre = unitedRectCentre(shapes);
    const float duration = templateEffect->duration();
    const float delay = templateEffect->delay();
    ShapeRectangles waiting = rectanglesOf(shapes);
    // Growing starts with nobody to move and adds each shape once it is shown; Shrinking starts
    // with all of them and takes each one out at its turn.
    DrawingShapes moving = growing ? DrawingShapes() : shapes; // those that make room
    QVector<QRectF> groups;
    for (drawing::AbstractShape* shape : shapes) {
        // Comes before the shape leaves the waiting ones, since its own rectangle is looked up
        // there. When shrinking, the group is what still waits besides it.
        const QPointF offset = groupCentreOffset(waiting, groups, shape, growing);
        AnimationEffect* effect =
            addTemplateEffect(slide, Trigger::OnClick, EffectColours::Template, templateEffect, shape);
        if (!effect)
            continue;
        if (growing)
            setEffectTargetPosition(effect, offset, centre, size);
        else
            moving.erase(std::remove(moving.begin(), moving.end(), shape), moving.end());
        waiting.erase(shape);
        for (drawing::AbstractShape* other : moving)
            addFollowMoveEffect(sequence, centre, groups.last().center(), size, duration, delay, other);
        // Added after the loop above, so that the newcomer does not get a second move in the turn
        // that brings it.
        if (growing)
            moving.push_back(shape);
    }
    // The last group of a growing row holds all shapes, so its centre is the common one and this
    // move ends at the last shape's own place. It waits for one more click.
    if (moving.size() > 1)
        setEffectTriggerType(
            addFollowMoveEffect(sequence, centre, groups.last().center(), size, closingTime, 0, shapes.back()),
            Trigger::OnClick);
}

void animateStackToCentre(_Slide* slide, const AnimationEffects& templateEffects, const DrawingShapes& shapes)
{
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    const QSizeF size = sizeInTwips(slide);
    if (templateEffects.size() != 3 || shapes.empty() || !sequence || size.isEmpty())
        return;
    DrawingShapes stack = shapes;
    // Taken out before the centre is worked out, so this shape neither shifts the others nor moves
    // with them.
    if (KBeautifyShapeUnit(&stack.front()->api()).unitSubType() == QLatin1String("j")) {
        copyEffectsToShape(sequence, {templateEffects[0], templateEffects[1]}, Trigger::OnClick, stack.front());
        stack.erase(stack.begin());
    }
    const AnimationEffect* enter = templateEffects[2];
    const QPointF centre = unitedRectCentre(stack);
    DrawingShapes shown;
    QVector<QRectF> groups;
    // Can stay the same through the loop: a chained group looks up only the current shape and
    // builds on the previous group.
    const ShapeRectangles rectangles = rectanglesOf(stack);
    for (drawing::AbstractShape* shape : stack) {
        const QPointF offset = groupCentreOffset(rectangles, groups, shape, true);
        AnimationEffect* effect = copyEffectToShape(sequence, enter, Trigger::AfterPrevious, shape);
        if (!effect)
            continue;
        setEffectTargetPosition(effect, offset, centre, size);
        // Those already shown take over the duration and delay of the entering effect, so they
        // make room exactly while the new shape comes.
        for (drawing::AbstractShape* other : shown)
            addFollowMoveEffect(sequence, centre, groups.last().center(), size, enter->duration(), enter->delay(),
                                other);
        shown.push_back(shape);
    }
    if (shown.size() > 1)
        setEffectTriggerType(
            addFollowMoveEffect(sequence, centre, groups.last().center(), size, closingTime, 0, stack.back()),
            Trigger::AfterPrevious);
}

void animateFirstAndFollowers(_Slide* slide, const AnimationEffects& templateEffects, const DrawingShapes& shapes)
{
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    const QSizeF size = sizeInTwips(slide);
    if (templateEffects.size() != 2 || shapes.empty() || !sequence || size.isEmpty())
        return;
    drawing::AbstractShape* lead = shapes.front();
    copyEffectToShape(sequence, templateEffects[0], Trigger::WithPrevious, lead);
    // Only the second shape waits for a click; the later ones join it, so one click brings them
    // all.
    for (size_t i = 1; i < shapes.size(); ++i)
        copyEffectToShape(sequence, templateEffects[1], i == 1 ? Trigger::OnClick : Trigger::WithPrevious, shapes[i]);

    constexpr int horizontal = 1;
    const bool isHorizontal = lead->api().textFrame().orientation() == horizontal;
    // The direction of the text decides only the kind of move; the goal is the first shape's own
    // centre either way. Being added last and running with the previous effect, it belongs to the
    // click that brings the followers.
    AnimationEffect* move = addMoveEffect(sequence, lead, isHorizontal ? EffectType::PathUp : EffectType::PathLeft);
    setEffectTriggerType(move, Trigger::WithPrevious);
    addMoveTo(move, drawingShapeBounds(lead).center(), size, leadTime, 0);
}
