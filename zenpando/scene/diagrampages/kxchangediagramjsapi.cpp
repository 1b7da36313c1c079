#include "zenpando/scene/diagrampages/kxchangediagramjsapi.h"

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
}

KSceneColorSchemeTool* KxChangeDiagramJsApi::getSceneColorSchemeTool()
{
    return getChangeDiagramOnlineDataService();
}

void KxChangeDiagramJsApi::changeDiagramCount(KxWebViewJSContext&) {}

void KxChangeDiagramJsApi::changeDiagramColor(KxWebViewJSContext&) {}

void KxChangeDiagramJsApi::finishCommand(KxWebViewJSContext&)
{
    if (auto* gallery = qobject_cast<KxBeautifyDocumentWebGalleryRestartCommand*>(command()))
        gallery->clearWidget();
}

void KxChangeDiagramJsApi::doFinish() {}

void KxChangeDiagramJsApi::onUpdateDiagramID(const QString& key)
{
    setDiagramID(key);
}
