#include "zenpando/beautify/newslide/layout/kxslidelayoutjsapi.h"

#include "host/document/presentation.h"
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

QVariantList toPage(const ShapeFrames& frames)
{
    QVariantList list;
    for (const QRectF& frame : frames)
        list.append(frame.isNull() ? QVariant()
                                   : QVariantList{frame.left(), frame.top(), frame.width(), frame.height()});
    return list;
}

ShapeFrames fromPage(const QVariant& given)
{
    ShapeFrames frames;
    for (const QVariant& one : given.toList()) {
        const QVariantList sides = one.toList();
        frames.append(sides.size() == 4
                          ? QRectF(sides[0].toDouble(), sides[1].toDouble(), sides[2].toDouble(), sides[3].toDouble())
                          : QRectF());
    }
    return frames;
}

} // namespace

void KxSlideLayoutJsApi::getRearrangements(KxWebViewJSContext& context)
{
    QVariantList all;
    if (_Slide* slide = getActivePresentationSlide(getRelatedSlideIndex()))
        for (const ShapeFrames& frames : rearrangementsOf(*slide))
            all.append(QVariant(toPage(frames)));
    setResult(context, QVariant(all));
}

void KxSlideLayoutJsApi::getRearrangedPreviewThumb(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    const std::unique_ptr<_Presentation> copy = slide ? createPresentationOfSlides(SlideRange({slide})) : nullptr;
    const ShapeFrames frames = fromPage(context.getValue("frames"));
    const QSize size(context.getValue("width").toInt(), context.getValue("height").toInt());
    const bool isDone = copy && succeeded(inStep(*copy, Step::IntelligentLayout,
                                                 [&] { return rearrange(*copy->slides().item(1), frames); }));
    context.setResult(isDone ? takePictureAddress(exportSlideRangeThumbnail(copy->slides().range(1), size))
                             : QString());
}

void KxSlideLayoutJsApi::rearrangeSlide(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    if (!slide)
        return context.setResult(false);
    settlePendingEdits(*slide);
    const HRESULT code = inStep(slide->presentation(), Step::IntelligentLayout, [&] {
        _Slide* changed = context.getValue("addSlide").toBool() ? slide->duplicate() : slide;
        if (!changed)
            return E_FAIL;
        const Arrangement former(*changed);
        HRESULT done = rearrange(*changed, fromPage(context.getValue("frames")));
        if (succeeded(done))
            done = former.noteSizes(*changed);
        return succeeded(done) ? changed->select() : done;
    });
    context.setResult(succeeded(code));
}
