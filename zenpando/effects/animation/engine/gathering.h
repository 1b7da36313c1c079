// Animations that keep what is on the slide centred while shapes come or go one after another.
#pragma once

#include "zenpando/effects/animation/timeline/slide_timeline.h"

#include <QPointF>

enum class Gathering { Growing, Shrinking };
// Each click brings the next shape, or takes it away; the others make room.
void animateGatherToCentre(_Slide* slide, const AnimationEffect* templateEffect,
                           const BEAUTIFYDOCUMENT::DrawingShapes& shapes, Gathering gathering);
// The same as Growing, without clicks. Takes three template effects: two for a first shape of the subtype "j", which
// stays apart, and one for the others.
void animateStackToCentre(_Slide* slide, const AnimationEffects& templateEffects,
                          const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
// The first shape comes by itself, the others with a click, which also brings the first one to its place. Takes two
// template effects.
void animateFirstAndFollowers(_Slide* slide, const AnimationEffects& templateEffects,
                              const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

QPointF unitedRectCentre(const BEAUTIFYDOCUMENT::DrawingShapes& shapes); // twips
