/*
 * Connects a page that changes one diagram with the data services behind it. The constructor
 * listens to two services whose signals aren't meant for one page alone, and lets through only
 * what belongs to this page's own request. A new diagram key is stored for later requests, and a
 * cancelled request reaches the page as a failed download.
 */
#include "zenpando/scene/diagrampages/kxchangediagramjsapi.h"

#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/webgallery.h"

KxChangeDiagramJsApi::KxChangeDiagramJsApi(KxWebViewContainer* container)
    : KxSceneJsApi(container)
{
    const KOnlineDiagramDataService* service = ZenPandoManager::instance()->getOnlineDiagramDataService();
    connect(service, &KOnlineDiagramDataService::updateDiagramID, this, [this, service](const QString& key) {
        if (service->isFor(this)) // pages of other diagrams hear it, too
            onUpdateDiagramID(key);
    });
    // What the service refuses is explained in a window of its own, where the user may give up while the page waits.
    const auto hearCancel = [this](const auto* from) {
        connect(from, &KBeautifyOnlineDataServiceBase::requestCancelled, this, [this, from] {
            if (from->isFor(this))
                onDownloadTemplateFailed();
        });
    };
    hearCancel(service);
    hearCancel(ZenPandoManager::instance()->getOnlineChangeLayoutDataService());
}

KSceneColorSchemeTool* KxChangeDiagramJsApi::getSceneColorSchemeTool()
{
    return getChangeDiagramOnlineDataService();
}

void KxChangeDiagramJsApi::changeDiagramCount(KxWebViewJSContext&) {}

void KxChangeDiagramJsApi::changeDiagramColor(KxWebViewJSContext&) {}

void KxChangeDiagramJsApi::finishCommand(KxWebViewJSContext&)
{
    // For a command of another kind the cast gives null, and its widget stays.
    if (auto* gallery = qobject_cast<KxBeautifyDocumentWebGalleryRestartCommand*>(command()))
        gallery->clearWidget();
}

void KxChangeDiagramJsApi::doFinish() {}

void KxChangeDiagramJsApi::onUpdateDiagramID(const QString& key)
{
    // Later requests take the key from getDiagramID(); without this step they would go on naming
    // the diagram that was replaced.
    setDiagramID(key);
}
