// What the window of designs for one slide asks: their pictures, one to apply, the end of the window.
#pragma once

#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidejsapibase.h"

class KxPandoBeautifySingleSlideJsApi : public KxBeautifySingleSlideJsApiBase
{
    Q_OBJECT

public:
    KxPandoBeautifySingleSlideJsApi(KxWebViewContainer* container, QWidget* pageWidget);

    void init() override;

public slots:
    void takeCurrentSlide();                    // the user may have gone on to another one
    void preview(KxWebViewJSContext& context);  // "template_sids", and what else the service takes; answers its answer
    void download(KxWebViewJSContext& context); // "id"; "cancelDownload", "postInfo" for reports; answers {"errorCode"}
    void onScriptReady(KxWebViewJSContext& context);
    void uploadTimeInfo(KxWebViewJSContext& context); // ms by step
    void hideWindow(KxWebViewJSContext& context);

private:
    void initJaveScriptServiceData();
    void cancelAll();
    void postClickEvent(StatusCode status) const;

    QVariantMap m_postInfo;
    QString m_previewCallback;
    KTimeSpan m_pageSpan;
};
