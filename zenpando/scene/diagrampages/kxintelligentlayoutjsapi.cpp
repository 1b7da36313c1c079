/*
 * Gets pictures of a slide in another layout or with another diagram, and passes them to the web
 * page. A request waits for its turn at the layout service; askForPreview() then builds a diagram
 * request or a layout request from the page's arguments. The answer comes back later as a signal
 * of the service, which the constructor forwards only if the request is this page's, and ends in a
 * script callback. The picture of the current slide takes a shorter way: it is the direct result
 * of the call.
 */
#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"

#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"

using namespace BEAUTIFYDOCUMENT;

// The end of a download and of the apply are no news: the picture is. What the user sees stays as it is, so the page's
// own cancel and retry belong to changes.
KxIntelligentLayoutJsApi::KxIntelligentLayoutJsApi(KxWebViewContainer* container)
    : KxChangeDiagramJsApi(container)
{
    using Service = KIntelligentLayoutDataService;
    using Page = KxIntelligentLayoutJsApi;
    Service* service = ZenPandoManager::instance()->getIntelligentLayoutDataService();
    // One wrapper serves signals of different shapes: `news` stands for whatever arguments a
    // signal carries and hands them on to the slot unchanged.
    const auto hear = [this, service](auto signal, auto slot) { // only of what this page has asked for
        connect(service, signal, this, [this, service, slot](auto... news) {
            if (service->isFor(this))
                (this->*slot)(news...);
        });
    };
    hear(&Service::getPreview, &Page::onGetIntelligentLayoutPreviewThumb);
    hear(&Service::beginDownloadTemplate, &Page::onBeginDownloadTemplate);
    hear(&Service::updateTemplateDownloadProgress, &Page::onUpdateTemplateDownloadProgress);
    hear(&Service::downloadTemplateFailed, &Page::onDownloadTemplateFailed);
    hear(&Service::beginApplyTemplate, &Page::onBeginApplyTemplate);
    hear(&Service::downloadErrorWithMessage, &Page::onDownloadFailedWithMessage);
    // cancelFor() is told whose request to end. The retry below takes no asker, so it must check
    // first that the service is working for this page, or it would repeat the request of another.
    connect(this, &Page::cancelDownloadPreview, service, [this, service] { service->cancelFor(this); });
    connect(this, &Page::retryDownloadPreview, service, [this, service] {
        if (service->isFor(this))
            service->onRetryDownloadTemplate();
    });
}

QSize KxIntelligentLayoutJsApi::pictureSize(const KxWebViewJSContext& context)
{
    // Each side falls back on its own: a width of 500 without a height gives 500 x 737, whatever
    // the shape of the slide. The usual sizes are about 4:3 and 16:9.
    const QSize usual = activePresentationScreenType() == StandardScreen ? QSize(982, 737) : QSize(1310, 737);
    return {context.getValue("width", usual.width()).toInt(), context.getValue("height", usual.height()).toInt()};
}

void KxIntelligentLayoutJsApi::getIntelligentLayoutPreviewThumb(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    setShowDownloadWindow(false);
    // The context is captured by copy, since the request may have to wait and the caller's
    // reference need not last that long.
    ZenPandoManager::instance()->getIntelligentLayoutDataService()->inTurn(this,
                                                                           [this, context] { askForPreview(context); });
}

void KxIntelligentLayoutJsApi::askForPreview(const KxWebViewJSContext& context)
{
    KIntelligentLayoutDataService* service = ZenPandoManager::instance()->getIntelligentLayoutDataService();
    // Takes either type of request, so the fields that both have are filled in at one place. A
    // request that the service refuses at once is reported to the page like a failed download.
    const auto ask = [&](auto request) {
        request.slide = getRelatedSlideIndex();
        request.screenType = activePresentationScreenType();
        request.templateInfo = context.getValue("templateInfo").toMap();
        request.files = context.getValue("data").toList();
        request.asker = this;
        if (failed(service->requestPreview(request, pictureSize(context))))
            onDownloadTemplateFailed();
    };
    // A missing "pageSource" or one of 0 means a layout, and falls through to the request below.
    if (const int pageSource = context.getValue("pageSource").toInt()) {
        DiagramRequest request;
        request.pageSource = pageSource;
        request.diagramKey = getDiagramID();
        request.useSourceFormat = readUseSourceFormat(context.arguments());
        return ask(request);
    }
    LayoutRequest request;
    request.takesDesign = context.getValue("useSourceFormat", true).toBool();
    ask(request);
}

void KxIntelligentLayoutJsApi::getCurrentSlidePreviewThumb(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    setShowDownloadWindow(false);
    const QString path =
        ZenPandoManager::instance()->getIntelligentLayoutDataService()->currentSlidePreview(pictureSize(context));
    context.setResult(takePictureAddress(path));
}

void KxIntelligentLayoutJsApi::onCancelDownloadPreview(KxWebViewJSContext&)
{
    emit cancelDownloadPreview();
}

void KxIntelligentLayoutJsApi::onRetryDownloadPreview(KxWebViewJSContext&)
{
    emit retryDownloadPreview();
}

void KxIntelligentLayoutJsApi::manualApply(KxWebViewJSContext&) {}

void KxIntelligentLayoutJsApi::onGetIntelligentLayoutPreviewThumb(const QString& path)
{
    callbackToJS("onGetIntelligentLayoutPreviewThumb", formatResult(takePictureAddress(path)), true);
}
