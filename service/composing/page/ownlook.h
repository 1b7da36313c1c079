// In the deck's own look master, layout, ground, title and footers stay. Where the body may stand is seen on a picture
// of the slide without it, because ornaments are often a part of the ground's picture.
#pragma once

#include "service/painting/painters.h"
#include "service/reading/reading.h"

// Of covers, sections and ends, where the title is set anew as well: its own panel and rule go with it, while all that
// hangs on the slide's edges stays.
Reading withTitleInBody(const SlideContent& content, Reading reading);

// The shapes on the slide itself that go when its texts are set anew; the objects are not among them.
QVector<int> shapesThatGo(const SlideContent& content, Reading reading, bool keepsHead);

// A title beside the body whose words touch the slide's edge returns to the place that its layout has for it: the body
// moves anyway.
void bringTitleBack(const SlideFile& slide, SlideContent& content, const Reading& reading);

// Takes the body from the slide; `content` is of no use afterwards.
void removeBody(SlideFile& slide, const SlideContent& content, const Reading& reading);

// The bar that the headline stands on, where it ends before the page's edges; only its width counts. Else empty.
QRectF barOfTitle(const SlideContent& content, const Reading& reading, const PaintedSlide& bare);

// The layout's body area, but for title and footers, whatever the ground. It reaches at least so far down on the page.
QRectF areaForBody(const SlideFile& slide, const SlideContent& content, const Reading& reading,
                   const PaintedSlide& bare, double leastEnd = 0);
// As far as it is clear. Null where the ground is busy all over.
QRectF roomForBody(const SlideFile& slide, const SlideContent& content, const Reading& reading,
                   const PaintedSlide& bare, double leastEnd = 0);
// The room, up to where a panel with words below or above it ends, if both begin in line and nearly end so.
QRectF inLineWithPanels(const QRectF& room, const SlideContent& content, const Reading& reading,
                        const PaintedSlide& bare);
// The room, from where the words of a title above it begin, the best one first: it also ends as far from the page's
// edge. None where these are far in or in the middle.
QVector<QRectF> roomsBelowTitle(const QRectF& room, const SlideFile& slide, const SlideContent& content,
                                const Reading& reading, const PaintedSlide& bare);
