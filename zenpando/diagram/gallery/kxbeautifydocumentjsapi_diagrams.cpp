#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/gallery/kpandosmartdiagramdataservice.h"
#include "zenpando/document/base/slide_size.h"

using namespace BEAUTIFYDOCUMENT;

KPandoSmartDiagramDataService* KxBeautifyDocumentJsApi::getPandoSmartDiagramDataService()
{
    KPandoSmartDiagramDataService* service = ZenPandoManager::instance()->getPandoSmartDiagramDataService();
    connectDataService(service);
    return service;
}

HRESULT KxBeautifyDocumentJsApi::insertOnlineDiagramCommon(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return E_FAIL;
    const auto map = [&](const char* key) { return arguments.value(QLatin1String(key)).toMap(); };
    const QVariantMap files = map("data");
    setShowDownloadWindow(false);
    KPandoSmartDiagramDataService* service = getPandoSmartDiagramDataService();
    const HRESULT code =
        files.isEmpty() ? service->requestDiagramFile(map("templateInfo"), map("infoCollect"), false, this)
                        : service->requestDiagramFiles(map("templateInfo"), map("infoCollect"), files, false, this);
    if (failed(code)) // nothing begins, so the service has no news to tell
        onDownloadTemplateFailed();
    return code;
}

HRESULT KxBeautifyDocumentJsApi::getRecentSmartDiagram(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return E_FAIL;
    const ScreenType screen = context.getValue("pageSize").toString() == "4:3" ? StandardScreen : WideScreen;
    setResult(context, QVariant(getPandoSmartDiagramDataService()->recentTemplateList(screen)));
    return S_OK;
}
