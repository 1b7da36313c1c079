// Numbers that run up to their value, or down from it.
#pragma once

#include "zenpando/effects/animation/timeline/slide_timeline.h"

#include <QStringList>

// For the only shape of the list, from the only effect: a timer that takes a second for each one that its text shows.
void animateDynamicNumber(_Slide* slide, const AnimationEffects& templateEffects,
                          const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
QStringList collectShapeNumbers(drawing::AbstractShape* shape); // as they are written, first to last
