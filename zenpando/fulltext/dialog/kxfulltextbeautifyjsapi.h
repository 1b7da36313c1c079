// What the page of the dialog asks for. How uploads, downloads and applies go on reaches it as events: "updateDownload-
// Percent", "downloadTemplateFailed", "beginApplyTemplate" and "applyTemplateFinished". Names of slots are the page's
// own.
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"

#include <QJsonObject>
#include <QSize>

class KxFullBeautifyController;
class kxFullBeautifySdkController;

class KxFullTextBeautifyJsApi : public KxSmartBeautifyJsApiBase, public IFullBeautifyPage
{
    Q_OBJECT
public:
    using KxSmartBeautifyJsApiBase::KxSmartBeautifyJsApiBase;
    ~KxFullTextBeautifyJsApi() override;

    void setSdkController(kxFullBeautifySdkController* controller); // weakly; null for none
    // For pages that change the document here instead of by the service. Without one their slots fail or do nothing.
    void setEngineController(KxFullBeautifyController* controller); // weakly
    void setClientSize(const QSize& size) { m_clientSize = size; }  // of the page

public slots:
    void closeWebview(KxWebViewJSContext& context);
    void getUploadDocObjKey(KxWebViewJSContext& context);
    void applyDoc(KxWebViewJSContext& context);
    void stopDownload(KxWebViewJSContext& context);
    void getDocInfo(KxWebViewJSContext& context);
    void showMoreThemeColor(KxWebViewJSContext& context); // both open once the dialog is closed
    void showSideWidget(KxWebViewJSContext& context);
    void notifyToPomraFeature(KxWebViewJSContext& context);

    void getMasterLayoutInfo(KxWebViewJSContext& context);
    void getPageRatio(KxWebViewJSContext& context);
    void getEnumSystemFonts(KxWebViewJSContext& context);
    void getAppInfo(KxWebViewJSContext& context);
    void sendInfoCollect(KxWebViewJSContext& context) override;

    // For the engine.
    void apply(KxWebViewJSContext& context);
    void cancelApply(KxWebViewJSContext& context);
    void preview(KxWebViewJSContext& context);
    void stop(KxWebViewJSContext& context);
    void restoreSlide(KxWebViewJSContext& context);
    void getBeautifyId(KxWebViewJSContext& context);
    void getSlideThumbnail(KxWebViewJSContext& context);
    void getSmartSlidesColors(KxWebViewJSContext& context);
    void getMultiSceneMatchRecognize(KxWebViewJSContext& context);
    void uploadFile(KxWebViewJSContext& context);
    void downloadFile(KxWebViewJSContext& context);
    void stopDownloadFile(KxWebViewJSContext& context);
    void restoreDownloadSlide(KxWebViewJSContext& context);
    void getMasterInfoFromSlide(KxWebViewJSContext& context);

private:
    void sendEvent(const QString& name, const QVariant& value);
    void handOverSceneMatch();

    QString callbackName() const override { return m_callback; }
    void callPage(const QString& function, const QString& data) override { callbackToJS(function, data); }
    void notifyDownloadPercent(int percent) override;
    void notifyDownloadTemplateFailed() override;
    void notifyBeginApplyTemplate() override;
    void notifyApplyTemplateFinished(bool ok) override;
    void notifyPreviewFinished(bool ok) override;
    void onMultiSceneMatchResult(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer) override;

    QPointer<kxFullBeautifySdkController> m_sdk;
    QSize m_clientSize;

    QPointer<KxFullBeautifyController> m_engine;
    QString m_callback;           // of the present apply or preview
    QString m_sceneMatchCallback; // it waits
    QJsonObject m_sceneMatch;     // the last one
};
