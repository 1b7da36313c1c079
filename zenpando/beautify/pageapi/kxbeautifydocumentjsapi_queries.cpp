#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slides.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/ikview.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/timeline_slides.h"

#include <QBuffer>

using namespace BEAUTIFYDOCUMENT;

int KxBeautifyDocumentJsApi::getRelatedSlideIndex() const
{
    const QVariant pinned = command() ? command()->property("relatedSlideIndex") : QVariant();
    if (pinned.isValid() && pinned.toInt() != -1)
        return pinned.toInt();
    if (const int current = getCurrentSlideIndex(); current != -1)
        return current;
    const _Presentation* presentation = getActivePresentation();
    return presentation ? presentation->currentSlideNumber() : -1;
}

int KxBeautifyDocumentJsApi::getRelatedSlideCount() const
{
    const Slides* slides = getActivePresentationSlides();
    return slides ? slides->count() : -1;
}

_Master* KxBeautifyDocumentJsApi::getRelateMaster()
{
    const IKView* view = getActiveView();
    return view && view->page() ? view->page()->master() : nullptr;
}

void KxBeautifyDocumentJsApi::forbidResetVirtualDiagram(bool forbid)
{
    const IKView* view = getActiveView();
    if (!view)
        return;
    view->diagram()->forbidReset(forbid);
    if (!forbid)
        view->diagram()->reset();
}

bool KxBeautifyDocumentJsApi::getIsBeautifyTimeLine() const
{
    return hasTimelineType();
}

void KxBeautifyDocumentJsApi::getSlideCount(KxWebViewJSContext& context)
{
    context.setResult(getRelatedSlideCount());
}

void KxBeautifyDocumentJsApi::getSlideIndex(KxWebViewJSContext& context)
{
    context.setResult(getRelatedSlideIndex());
}

void KxBeautifyDocumentJsApi::getSlideThumbnail(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(context.getValue("slideIndex").toInt());
    QSize size(context.getValue("width").toInt(), context.getValue("height").toInt());
    if (size.width() == 0)
        size.setWidth(m_thumbnailSize.width());
    if (size.height() == 0)
        size.setHeight(m_thumbnailSize.height());
    const QString format = context.getValue("format").toString();
    QBuffer picture;
    picture.open(QIODevice::WriteOnly);
    if (slide && !size.isEmpty() &&
        !failed(drawing::exportSlide(*slide, picture, format.isEmpty() ? "jpg" : format.toLatin1().constData(), size)))
        context.setResult(QString::fromLatin1(picture.data().toBase64()));
}

void KxBeautifyDocumentJsApi::setThumbnailSize(KxWebViewJSContext& context)
{
    const QSize size(context.getValue("width").toInt(), context.getValue("height").toInt());
    if (!size.isEmpty())
        m_thumbnailSize = size;
    setResult(context, QVariantMap{{"is_ok", !size.isEmpty()}});
}

void KxBeautifyDocumentJsApi::enableNewSlide(KxWebViewJSContext& context)
{
    context.setResult(isActivePresentationEditable());
}

void KxBeautifyDocumentJsApi::getHasActiveSlide(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"hasActiveSlide", getActivePresentationSlideCount() >= 1}});
}

void KxBeautifyDocumentJsApi::getCurDocumentInfo(KxWebViewJSContext& context)
{
    QVariantMap counts;
    if (_Presentation* presentation = getActivePresentation())
        counts = {{"slideCnt", presentation->slides().count()}, {"masterCnt", presentation->designs().count()}};
    setResult(context, counts);
}

void KxBeautifyDocumentJsApi::getPlayStatus(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"playStatus", isSlideShowRunning()}});
}

void KxBeautifyDocumentJsApi::getViewType(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"viewType", getActiveSubWindow() ? getActiveWindowViewType() : -1}});
}

void KxBeautifyDocumentJsApi::getRelativeSlideType(KxWebViewJSContext& context)
{
    context.setResult(slideTypeAt(getActivePresentation(), getRelatedSlideIndex()));
}

void KxBeautifyDocumentJsApi::getRelativeSlideBeautifyInfoWithTextToDiagram(KxWebViewJSContext& context)
{
    QVariantMap info;
    slideDiagramMatchInfoAt(getActivePresentation(), getRelatedSlideIndex(), info);
    setResult(context, info);
}

void KxBeautifyDocumentJsApi::hasOnlineDiagramInfo(KxWebViewJSContext& context)
{
    context.setResult(BEAUTIFYDOCUMENT::hasOnlineDiagramInfo(getRelatedSlideIndex()));
}
