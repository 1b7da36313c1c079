// What the module's pages ask of the open document, and have set into it. How a download and its apply go on reaches
// the page as events; the slots do not wait for it.
#pragma once

#include "zenpando/web/kxwebviewjsapibase.h"

class KPandoSmartDiagramDataService;

class KxBeautifyDocumentJsApi : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    using KxWebViewJsApiBase::KxWebViewJsApiBase;

public slots:
    // From data services; these take the place of the base's slots.
    void onBeginApplyTemplate();
    void onDownloadTemplateFailed();
    void onDownloadFailedWithMessage(const QString& result, const QString& message, int downState, int waitTime);

protected:
    // "templateInfo" says which diagram, "infoCollect" goes into reports, "data" has its files when the page knows
    // them.
    HRESULT insertOnlineDiagramCommon(KxWebViewJSContext& context) override;
    HRESULT getPreferTemplateScreenTypeCommon(KxWebViewJSContext& context) override;

    // The page's work is done. The popup of a gallery that starts anew each time closes.
    virtual void doFinish();

    KPandoSmartDiagramDataService* getPandoSmartDiagramDataService(); // this page hears its news from now on
};
