// Moves of shapes across the slide. Rectangles, points and the slide's size are in twips.
#pragma once

#include "zenpando/effects/animation/engine/effect_behaviours.h"

#include <QPointF>
#include <QSizeF>

// The decoration runs along the lines of the text, zigzag, for as long as the text's own effect takes for each. It must
// have an effect with a path.
HRESULT buildTextLinePenPath(_Slide* slide, drawing::AbstractShape* text, drawing::AbstractShape* decoration);

// The effect ends with its shape at centre + delta.
void setEffectTargetPosition(AnimationEffect* effect, const QPointF& delta, const QPointF& centre, const QSizeF& slide);

// Together with the effect before it the shape moves as something does that goes from the anchor to the centre. Null on
// failure.
AnimationEffect* addFollowMoveEffect(AnimationSequence sequence, const QPointF& centre, const QPointF& anchor,
                                     const QSizeF& slide, float duration, float delay, drawing::AbstractShape* shape);
// From where it is to a centre; its size stays.
void addMoveTo(AnimationEffect* effect, const QPointF& centre, const QSizeF& slide, float duration, float delay);
