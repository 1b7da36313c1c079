#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"

#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

QSize pictureSize(const KxWebViewJSContext& context)
{
    const QSize usual = activePresentationScreenType() == StandardScreen ? QSize(982, 737) : QSize(1310, 737);
    return {context.getValue("width", usual.width()).toInt(), context.getValue("height", usual.height()).toInt()};
}

} // namespace

KxIntelligentLayoutJsApi::KxIntelligentLayoutJsApi(KxWebViewContainer* container)
    : KxChangeDiagramJsApi(container)
{
    const KIntelligentLayoutDataService* service = ZenPandoManager::instance()->getIntelligentLayoutDataService();
    connect(service, &KIntelligentLayoutDataService::getPreview, this, [this, service](const QString& path) {
        if (service->isFor(this))
            onGetIntelligentLayoutPreviewThumb(path);
    });
}

KIntelligentLayoutDataService* KxIntelligentLayoutJsApi::connectIntelligentLayoutService()
{
    using Service = KIntelligentLayoutDataService;
    using Page = KxIntelligentLayoutJsApi;
    Service* service = ZenPandoManager::instance()->getIntelligentLayoutDataService();
    // The end of a download and of the apply are no news: the picture is. What the user sees stays as it is, so the
    // page's own cancel and retry belong to changes.
    const auto hear = [&](auto signal, auto slot) { connect(service, signal, this, slot, Qt::UniqueConnection); };
    connect(this, &Page::cancelDownloadPreview, service, &Service::onCancelTemplateDownload, Qt::UniqueConnection);
    connect(this, &Page::retryDownloadPreview, service, &Service::onRetryDownloadTemplate, Qt::UniqueConnection);
    hear(&Service::beginDownloadTemplate, &Page::onBeginDownloadTemplate);
    hear(&Service::updateTemplateDownloadProgress, &Page::onUpdateTemplateDownloadProgress);
    hear(&Service::downloadTemplateFailed, &Page::onDownloadTemplateFailed);
    hear(&Service::beginApplyTemplate, &Page::onBeginApplyTemplate);
    hear(&Service::downloadErrorWithMessage, &Page::onDownloadFailedWithMessage);
    return service;
}

void KxIntelligentLayoutJsApi::getIntelligentLayoutPreviewThumb(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    setShowDownloadWindow(false);
    const auto ask = [&](auto request) {
        request.slide = getRelatedSlideIndex();
        request.screenType = activePresentationScreenType();
        request.templateInfo = context.getValue("templateInfo").toMap();
        request.files = context.getValue("data").toList();
        request.asker = this;
        if (failed(connectIntelligentLayoutService()->requestPreview(request, pictureSize(context))))
            onDownloadTemplateFailed();
    };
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
    const QString path = connectIntelligentLayoutService()->currentSlidePreview(pictureSize(context));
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
