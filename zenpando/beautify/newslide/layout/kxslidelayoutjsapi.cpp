#include "zenpando/beautify/newslide/layout/kxslidelayoutjsapi.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/rearranging/rearranging.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// By the ids of the shapes: the slide may have others by the time the page sends them back.
QVariantMap toPage(_Slide& slide, const ShapeFrames& frames)
{
    QVariantMap places;
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    for (int i = 0; i < frames.size(); ++i)
        if (const QRectF& frame = frames[i]; !frame.isNull())
            places.insert(QString::number(shapes[size_t(i)]->id()),
                          QVariantList{frame.left(), frame.top(), frame.width(), frame.height()});
    return places;
}

// None when a shape is missing.
ShapeFrames fromPage(_Slide& slide, const QVariant& given)
{
    ShapeFrames frames;
    const QVariantMap places = given.toMap();
    int found = 0;
    for (const Shape* shape : slide.shapes().range().shapes()) {
        const QVariantList sides = places.value(QString::number(shape->id())).toList();
        const bool isGiven = sides.size() == 4;
        found += isGiven;
        frames.append(isGiven ? QRectF(sides[0].toDouble(), sides[1].toDouble(), sides[2].toDouble(),
                                       sides[3].toDouble())
                              : QRectF());
    }
    return found > 0 && found == places.size() ? frames : ShapeFrames();
}

} // namespace

void KxSlideLayoutJsApi::getRearrangements(KxWebViewJSContext& context)
{
    QVariantList all;
    if (_Slide* slide = getActivePresentationSlide(getRelatedSlideIndex()))
        for (const ShapeFrames& frames : rearrangementsOf(*slide))
            all.append(toPage(*slide, frames));
    setResult(context, QVariant(all));
}

void KxSlideLayoutJsApi::getRearrangedPreviewThumb(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    const std::unique_ptr<_Presentation> copy = slide ? createPresentationOfSlides(SlideRange({slide})) : nullptr;
    const ShapeFrames frames = slide ? fromPage(*slide, context.getValue("frames")) : ShapeFrames();
    const bool isDone = copy && succeeded(inStep(*copy, Step::IntelligentLayout,
                                                 [&] { return rearrange(*copy->slides().item(1), frames); }));
    context.setResult(isDone ? takePictureAddress(exportSlideRangeThumbnail(copy->slides().range(1), pictureSize(context)))
                             : QString());
}

void KxSlideLayoutJsApi::rearrangeSlide(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    if (!slide)
        return context.setResult(false);
    settlePendingEdits(*slide);
    const HRESULT code = inStep(slide->presentation(), Step::IntelligentLayout, [&] {
        const ShapeFrames frames = fromPage(*slide, context.getValue("frames"));
        _Slide* changed = context.getValue("addSlide").toBool() ? slide->duplicate() : slide;
        if (!changed)
            return E_FAIL;
        const Arrangement former(*changed);
        HRESULT done = rearrange(*changed, frames);
        if (succeeded(done))
            done = former.noteSizes(*changed);
        return succeeded(done) ? changed->select() : done;
    });
    context.setResult(succeeded(code));
}
