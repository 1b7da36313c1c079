// Designs that show one photo through windows: how they lie over it, and how much of it they show.
#pragma once

#include "service/reading/reading.h"
#include "service/store/design.h"

constexpr double leastShownThrough = 0.9; // of the photo's main object

int onlyPicture(const SlideContent& content,
                const Reading& reading); // its position among the shapes; -1 for none or more
QTransform windowsOver(const Design& design, const QRectF& picture); // from the design's slide to the user's
// `subject` lies on the user's slide, as the picture does; null for one without a main object.
double shownThrough(const Design& design, const QRectF& picture, const QRectF& subject);
