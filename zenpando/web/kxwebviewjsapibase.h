// The base of the page APIs that work on documents: sign-in, further pages, news of downloads and applies.
#pragma once

#include "host/base/result.h"
#include "zenpando/web/kpomracommonjsapi.h"

class KxWebViewJsApiBase : public KPomraCommonJsApi
{
    Q_OBJECT

public:
    explicit KxWebViewJsApiBase(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~KxWebViewJsApiBase() override;

    // The command the page belongs to, held weakly; pages read its dynamic properties.
    void setCommand(QObject* command) { m_command = command; }
    QObject* command() const { return m_command; }

    // While set, news of downloads goes to the download window, not to the page.
    void setShowDownloadWindow(bool show) { m_showsDownloadWindow = show; }
    bool isShowDownloadWindow() const { return m_showsDownloadWindow; }

    virtual QWidget* hostWindow() const; // top-level window of the page's view, or null
    bool isPageVisible() const;
    virtual bool blockCallbackToJS() const { return false; }
    void callbackStatusToJS(const QString& function, const QVariantMap& data, const QVariant& status);

    // Hears the service's news and passes on what the page decides. Repeating it changes nothing.
    void connectDataService(QObject* service);

    ovolite::KxCommonWebDialog* createNewUrlWidget(QWidget* parent, int width, int height, bool modal, bool closeButton) override;
    virtual ovolite::KxCommonWebDialog* createNewUrlCefWidget(QWidget* parent, int width, int height, bool modal, bool closeButton);
    virtual ovolite::KxCommonWebDialog* createPomraNewUrlCefWidget(QWidget* parent, int width, int height, bool modal, bool closeButton);
    ovolite::KxCommonWebDialog* openNewUrlDialog(const QVariantMap& arguments, bool secondForm);

public slots:
    void login(KxWebViewJSContext& context);
    void getAppInfo(KxWebViewJSContext& context);
    void navigateOnNewWidget(KxWebViewJSContext& context);
    void navigateOnNewWidgetCef(KxWebViewJSContext& context);
    virtual void httpGo(KxWebViewJSContext& context);
    virtual void sendInfoCollect(KxWebViewJSContext& context);
    void querySwitch(KxWebViewJSContext& context);
    void querySwitchWithType(KxWebViewJSContext& context);
    void onCancelDownloadTemplate(KxWebViewJSContext& context);
    void onCancelHttpAccess(KxWebViewJSContext& context);
    void onRetryDownloadTemplate(KxWebViewJSContext& context);
    void getRecentDiagram(KxWebViewJSContext& context);
    void getDiagramInfo(KxWebViewJSContext& context);
    void getPreferTemplateScreenType(KxWebViewJSContext& context);
    void insertOnlineDiagram(KxWebViewJSContext& context);
    void insertLocalDiagram(KxWebViewJSContext& context);
    void changeDiagramNum(KxWebViewJSContext& context);

    // From data services.
    void onBeginDownloadTemplate();
    void onUpdateTemplateDownloadProgress(qlonglong received, qlonglong total);
    void onDownloadTemplateFailed();
    void onDownloadTemplateSuccessed();
    void onBeginApplyTemplate();
    void onApplyTemplateFinished(bool ok);
    void onDownloadFailedWithMessage(const QString& result, const QString& message, int downState, int waitTime);
    void onCallBackToJs(const QString& function, const QString& text);

signals:
    void webScriptReady();
    void cancelDownloadTemplate();
    void cancelHttpAccess();
    void retryDownloadTemplate();

protected:
    // What the slots above run. The base gives no answer.
    virtual HRESULT getRecentSmartDiagram(KxWebViewJSContext& context);
    virtual HRESULT getOnlineDiagramInfo(KxWebViewJSContext& context);
    virtual HRESULT getPreferTemplateScreenTypeCommon(KxWebViewJSContext& context);
    virtual HRESULT insertOnlineDiagramCommon(KxWebViewJSContext& context);
    virtual HRESULT insertLocalSmartArt(KxWebViewJSContext& context);
    virtual HRESULT changeSmartDiagramNum(KxWebViewJSContext& context);

private:
    bool hearsNews() const;
    bool isNewest() const;

    QPointer<QObject> m_command;
    bool m_showsDownloadWindow = false;
};

// The page API of dialogs that nobody gave another one.
KxWebViewJsApiBase* makeDefaultPageApi(KxWebViewContainer* container);
using PageApiMaker = std::function<KxWebViewJsApiBase*(KxWebViewContainer*)>;
void setDefaultPageApiMaker(const PageApiMaker& maker); // empty: a plain one
// A dialog for a further page, with that page API or another.
ovolite::KxCommonWebDialog* createNewUrlDialog(QWidget* parent, int width, int height, bool modal, bool closeButton,
                                               const PageApiMaker& makeApi = makeDefaultPageApi);
