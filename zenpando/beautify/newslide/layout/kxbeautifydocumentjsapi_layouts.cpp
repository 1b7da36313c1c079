/*
 * Passes a web page's calls on to the layout and diagram services, for the slide that the page
 * belongs to. The changing methods turn the page's arguments into a request, with fill() for the
 * part that layouts and diagrams share, and add the slide and entrance or diagram key from this
 * object. Both getters connect the service to this object before handing it out, so that results
 * which come later by signal arrive here. When an online layout or a diagram is refused at the
 * start, no signal follows, and the method reports the failure itself. Queries put their answer
 * into the context at once.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/base/events.h"
#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentrestartcommandjsapi.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Leaves slide and asker to the caller. Without a value from the page the screen type is wide and
// the download window is shown; the maps and the list are empty.
void fill(TemplateRequest& request, const QVariantMap& arguments)
{
    request.screenType = arguments.value(QStringLiteral("templateScreenType"), int(WideScreen)).toInt();
    request.templateInfo = arguments.value(QStringLiteral("templateInfo")).toMap();
    request.infoCollect = arguments.value(QStringLiteral("infoCollect")).toMap();
    request.files = arguments.value(QStringLiteral("data")).toList();
    request.showDownloadWindow = arguments.value(QStringLiteral("showDownloadWindow"), true).toBool();
}

} // namespace

KOnlineChangeLayoutDataService* KxBeautifyDocumentJsApi::getChangeLayoutOnlineDataService()
{
    KOnlineChangeLayoutDataService* service = ZenPandoManager::instance()->getOnlineChangeLayoutDataService();
    // Runs at each access, for plain queries too, so connectDataService() has to cope with getting
    // the same service again and again.
    connectDataService(service);
    return service;
}

KOnlineDiagramDataService* KxBeautifyDocumentJsApi::getChangeDiagramOnlineDataService()
{
    KOnlineDiagramDataService* service = ZenPandoManager::instance()->getOnlineDiagramDataService();
    connectDataService(service);
    return service;
}

void KxBeautifyDocumentJsApi::closeSurroundingPopup()
{
    // The event lives on the stack, so it has to be dealt with before the call returns. Without a
    // host window nothing is sent.
    KCommonEvent done;
    if (QWidget* window = hostWindow())
        sendPropagatedEvent(window, &done, false);
}

void KxBeautifyDocumentJsApi::changeOnlineLayout(const QVariantMap& arguments, bool asNewSlide)
{
    LayoutRequest request;
    fill(request, arguments);
    request.slide = getRelatedSlideIndex();
    request.takesDesign = arguments.value(QStringLiteral("useSourceFormat")).toBool();
    request.asNewSlide = asNewSlide;
    request.asker = this;
    // Replaces an entry of this name that the page may have sent.
    request.infoCollect.insert(QStringLiteral("commandEntrance"), _getCommandEntrance());
    // Set before the service is called, so that a signal sent during the call already finds the
    // new values.
    setProperty("templateInfo", request.templateInfo);
    setShowDownloadWindow(request.showDownloadWindow);
    if (failed(getChangeLayoutOnlineDataService()->changeOnlineLayout(request)))
        onDownloadTemplateFailed(); // nothing begins, so the service has no news to tell
}

void KxBeautifyDocumentJsApi::changeOnlineLayout(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        changeOnlineLayout(context.arguments(), false);
}

// The popup closes in any case, even if the arguments were empty or the service refused.
void KxBeautifyDocumentRestartCommandJsApi::changeOnlineLayout(KxWebViewJSContext& context)
{
    KxBeautifyDocumentJsApi::changeOnlineLayout(context);
    closeSurroundingPopup();
}

void KxBeautifyDocumentJsApi::changeSimilarLayout(KxWebViewJSContext& context)
{
    // Without "addSlide" the slide stays and the layout goes on a new one behind it, whereas
    // changeOnlineLayout() changes the slide itself.
    if (!context.arguments().isEmpty())
        changeOnlineLayout(context.arguments(), context.getValue("addSlide", true).toBool());
}

void KxBeautifyDocumentJsApi::changeLocalLayout(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    TemplateRequest request;
    fill(request, context.arguments());
    request.slide = getRelatedSlideIndex();
    request.infoCollect.insert(QStringLiteral("commandEntrance"), _getCommandEntrance());
    setShowDownloadWindow(true);
    // The service does this at once and needs no asker to report to, so the popup can close
    // straight after the call.
    getChangeLayoutOnlineDataService()->changeLocalLayout(request);
    closeSurroundingPopup();
}

void KxBeautifyDocumentJsApi::changeDiagramStyle(KxWebViewJSContext& context)
{
    // Both kinds of change take the same way; "pageSource" alone decides which one it is.
    changeSmartDiagramNum(context);
}

// E_FAIL means empty arguments only. A refusal by the service is told through
// onDownloadTemplateFailed() and still returns S_OK.
HRESULT KxBeautifyDocumentJsApi::changeSmartDiagramNum(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return E_FAIL;
    DiagramRequest request;
    fill(request, context.arguments());
    request.pageSource = context.getValue("pageSource").toInt();
    request.slide = getRelatedSlideIndex();
    // Comes from this object, not from the page's arguments. If it is empty, changeDiagram()
    // refuses the request.
    request.diagramKey = getDiagramID();
    // Not read with toBool() as for layouts: a diagram request also knows the state "not given",
    // which would turn into false.
    request.useSourceFormat = readUseSourceFormat(context.arguments());
    request.asker = this;
    setProperty("templateInfo", request.templateInfo);
    setShowDownloadWindow(request.showDownloadWindow);
    if (failed(getChangeDiagramOnlineDataService()->changeDiagram(request)))
        onDownloadTemplateFailed();
    return S_OK;
}

void KxBeautifyDocumentJsApi::popupChangeDiagramPane(KxWebViewJSContext& context)
{
    // Sources other than 305 and 306 have no effect, a missing one included, as it reads as 0.
    if (!context.arguments().isEmpty())
        getChangeDiagramOnlineDataService()->popupChangeDiagramPane(context.getValue("pageSource").toInt());
}

void KxBeautifyDocumentJsApi::canMatchLayout(KxWebViewJSContext& context)
{
    context.setResult(getChangeLayoutOnlineDataService()->canMatchLayout(getRelatedSlideIndex()));
}

void KxBeautifyDocumentJsApi::isFetchAllSameSlideTypeLayout(KxWebViewJSContext& context)
{
    context.setResult(getChangeLayoutOnlineDataService()->isFetchAllSameSlideTypeLayout(getRelatedSlideIndex()));
}

void KxBeautifyDocumentJsApi::getRelativeSlideBeautifyInfo(KxWebViewJSContext& context)
{
    setResult(context,
              QVariant(getChangeLayoutOnlineDataService()->getRelativeSlideBeautifyInfo(getRelatedSlideIndex())));
}

void KxBeautifyDocumentJsApi::getSlideRequestId(KxWebViewJSContext& context)
{
    const QString id = getChangeLayoutOnlineDataService()->getSlideRequestId(getRelatedSlideIndex());
    // The page can go by "is_ok"; it is false exactly when the id is empty.
    setResult(context, QVariantMap{{"is_ok", !id.isEmpty()}, {"request_id", id}});
}

void KxBeautifyDocumentJsApi::getMasterLayoutThumbnailCount(KxWebViewJSContext& context)
{
    context.setResult(getChangeLayoutOnlineDataService()->getMasterLayoutThumbnailCount());
}

void KxBeautifyDocumentJsApi::getMasterLayoutThumbnails(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    constexpr int fullPage = 24;
    const int all = getChangeLayoutOnlineDataService()->getMasterLayoutThumbnailCount(); // the first page has them
    // "pageNum" is the number of pictures on a page and can only enlarge it. With 30 layouts and a
    // "pageNum" of 10 the size is 30: page 1 starts at 0 and covers them all, page 2 starts at 30,
    // behind the last. With 5 layouts the size is 24.
    const int pageSize = std::max({context.getValue("pageNum", 1).toInt(), fullPage, all});
    // Pages count from 1. A 0, a negative number or text that is no number becomes 1 or stays at
    // least 1, so the start below is never negative.
    const int page = std::max(context.getValue("page", 1).toInt(), 1);
    const QSize size(context.getValue("width").toInt(), context.getValue("height").toInt());
    setResult(context, QVariant(getChangeLayoutOnlineDataService()->getMasterLayoutThumbnails(
                           context.getValue("templateScreenType", int(WideScreen)).toInt(), (page - 1) * pageSize,
                           pageSize, size, context.getValue("isKeepPageRatio").toBool())));
}
