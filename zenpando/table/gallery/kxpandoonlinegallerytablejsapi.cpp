/*
 * Serves the calls of the web page with designed tables: it shows and closes a preview window and
 * passes download requests to the table service. Arguments are read from the context of the call,
 * and results go back through setResult. A download is only begun here; its end comes later as a
 * signal of the service, which closes the popup if the table went in and this object had asked for
 * it. The preview window lives no longer than this object.
 */
#include "zenpando/table/gallery/kxpandoonlinegallerytablejsapi.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/table/gallery/kxinserttablecommanddataservice.h"
#include "zenpando/web/utils/preview_files.h"

#include "host/addons/kpomracore.h"
#include "host/addons/ktemplatepreviewwidget.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"

namespace
{

constexpr QSizeF previewSize(370, 270);

QVariantMap previewError(const char* message)
{
    return {{"errormsg", message}, {"callstatus", "error"}};
}

} // namespace

kxPandoOnlineGalleryTableJsApi::kxPandoOnlineGalleryTableJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
    const auto* service = ZenPandoManager::instance()->getInsertTableCommandDataService();
    // The service comes from the manager and can have several listeners, so isFor picks out the
    // object that asked. After a failure the popup stays open. The context object "this" ends the
    // connection when the page's api goes.
    connect(service, &kxInsertTableCommandDataService::applyTemplteFinish, this, [this, service](bool ok) {
        if (ok && service->isFor(this))
            closeSurroundingPopup();
    });
}

kxPandoOnlineGalleryTableJsApi::~kxPandoOnlineGalleryTableJsApi()
{
    closePreview();
}

void kxPandoOnlineGalleryTableJsApi::closePreview()
{
    // May run repeatedly, from hidePreview, from the page's hideEvent and from the destructor: the
    // QPointer turns null when the window is destroyed, and deleting null does nothing.
    delete m_previewWindow;
}

bool kxPandoOnlineGalleryTableJsApi::isInCurrentWindow() const
{
    // The page's widget may belong to a main window that is not the current one; previews are only
    // for the current one. Without a page or an application the answer is no.
    QWidget* page = GetHostWidget();
    return page && kxApp && kxApp->findRelativeMainWindowX(page) == kxApp->currentMainWindow();
}

void kxPandoOnlineGalleryTableJsApi::canPreview(KxWebViewJSContext& context)
{
    const bool can = BEAUTIFYDOCUMENT::getActiveSubWindow() && isInCurrentWindow();
    setResult(context, QVariantMap{{"result", can ? "true" : "false"}});
}

void kxPandoOnlineGalleryTableJsApi::showPreview(KxWebViewJSContext& context)
{
    if (!isInCurrentWindow())
        return setResult(context, previewError("no current active"));
    const QVariantMap arguments = parseContextArgs(context);
    const QString id = arguments["id"].toString();
    const QString url = arguments["url"].toString();
    if (id.isEmpty())
        return setResult(context, previewError("input json invalid. no pictureId."));
    if (url.isEmpty())
        return setResult(context, previewError("input json invalid. no url."));
    QWidget* page = GetHostWidget();
    // A window that is still there is used again and just gets new data. The core is asked for one
    // only when the pointer is null.
    if (IKPomraCore* core = m_previewWindow ? nullptr : getPomraCore())
        m_previewWindow = core->previewWindow(page);
    if (m_previewWindow) {
        TemplatePreviewData data;
        data.mode = TemplatePreviewData::Beside;
        data.previewUrls = url;
        data.localImagePath = onlinePreviewFilePath(url, id);
        data.title = tr("Preview");
        // The size is meant for a scale of 1; at 1.5 it becomes 555 x 405.
        data.size = KQUARXStyle::dpiScaledSize(previewSize).toSize();
        m_previewWindow->setData(data);
        m_previewWindow->showNextTo(*page->window());
    }
    setResult(context, QVariantMap{{"callstatus", "ok"}});
}

void kxPandoOnlineGalleryTableJsApi::hidePreview(KxWebViewJSContext&)
{
    closePreview();
}

void kxPandoOnlineGalleryTableJsApi::downloadTableUnit(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    kxInsertTableCommandDataService* service = ZenPandoManager::instance()->getInsertTableCommandDataService();
    // Connected before the request starts, so that a signal sent during the request is not missed.
    connectDataService(service);
    // True means that the download is queued, not that the table is on the slide. False comes from
    // an empty "mb_url" or from having no current slide.
    if (service->requestTableUnit(arguments["mb_url"].toString(), arguments["md5"].toString(),
                                  arguments["key"].toString(), this))
        setResult(context, QVariantMap{{"is_ok", true}});
    else
        setResult(context, QVariantMap{{"is_ok", false}, {"error", "insert diagram error"}});
}
