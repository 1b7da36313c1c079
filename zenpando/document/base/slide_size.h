// The slide sizes of presentations, and the three forms of slides that templates, requests and pages know.
#pragma once

#include "host/base/result.h"
#include "host/document/pagesetup.h"

#include <QSizeF>
#include <QString>

class AbstractModel;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

// As requests and settings number them. Unknown numbers count as wide.
enum ScreenType : quint8 { StandardScreen = 1, WideScreen = 2, PhoneScreen = 3 };

// As templates number them.
enum SlideSizeKind : int { WideSlides = 0, StandardSlides = 1, PhoneSlides = 2 };

SlideSizeKind slideSizeKind(_Presentation* presentation); // the nearest ratio; wide without a presentation
QString aspectRatioText(_Presentation* presentation);     // "16:9", "4:3", "9:16"
ScreenType screenTypeOf(_Presentation* presentation);
ScreenType activePresentationScreenType();
QString screenTypeRatioText(int screenType);
QString screenTypeName(int screenType); // "wide", "standard", "phone"

// Points; not valid when it can't be had.
QSizeF getSlideSize(_Presentation* presentation);
// Of the presentation that a slide or shape belongs to.
enum class SizeUnit { Points, Twips };
QSizeF getOwnerSlideSize(const AbstractModel* object, SizeUnit unit = SizeUnit::Points);

// The largest size of the slide's form inside a box; the box itself when the slide size can't be had.
QSize scaledSlideSize(_Presentation* presentation, const QSize& box);

// Makes the sizes equal: the second takes the first one's, or the other way round. On failure nothing has changed.
HRESULT matchPresentationSlideSize(_Presentation* first, _Presentation* second, bool resizeSecond,
                                   ScaleMode mode = ScaleMode::Fit);
// The same for a template that moves to or from a document: what fills a page goes on filling it.
HRESULT adaptSlideSize(_Presentation* first, _Presentation* second, bool resizeSecond);
QSizeF originalSlideSize(_Presentation* presentation);             // before the first of these two gave it another one
bool slideSizesEqual(_Presentation* first, _Presentation* second); // true when one of them can't be read

} // namespace BEAUTIFYDOCUMENT
