// The base of the module's page APIs: the page's life, pushed events, handlers.
#pragma once

#include "host/web/kxcommonjsapi.h"

#include <QSharedPointer>

class KPomraCommonHttpAccess;

class KPomraCommonJsApi : public ovolite::KxCommonJsApi
{
    Q_OBJECT

public:
    // The page widget is held weakly and may be null.
    explicit KPomraCommonJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

    QWidget* GetHostWidget() const;
    static QSharedPointer<QNetworkAccessManager> networkManager(); // one for all page APIs

    void initHandlers() override;

    void callbackToJS(const QString& function, const QString& text, bool now = true) override;

public slots:
    void webLoadFinish(KxWebViewJSContext& context);
    void showView(KxWebViewJSContext& context);
    void registPushUIEventHandler(KxWebViewJSContext& context); // "handler": the function for pushed events

    // Requests of the page: "url", "callback", "type", "timeout" in ms, "headers", "data". The answer goes to the
    // callback and is the call's own: {"result", "type", "error", "errorCode", "timeout", "startTime", "elapsed"}.
    void httpGet(KxWebViewJSContext& context);
    void httpPost(KxWebViewJSContext& context);
    void httpDelete(KxWebViewJSContext& context);

    void openVantixPluginPage(KxWebViewJSContext& context); // that of the handler "pomra.util"

    // The resource shop. Answers: {"result": yes or no}, with "openmode" or "errormsg" where there is more to say.
    void openResourceShop(KxWebViewJSContext& context);
    void isResourceShopEnabled(KxWebViewJSContext& context);
    void openResourcePage(KxWebViewJSContext& context);
    void getResourcePageOpenMode(KxWebViewJSContext& context);

    void getProfession(KxWebViewJSContext& context);
    void devabtest(KxWebViewJSContext& context); // does this device try out new things? Always the same answer
    void setPreviewIdVisible(KxWebViewJSContext& context); // "visible"
    void isPreviewIdVisible(KxWebViewJSContext& context);

signals:
    void webPageInitialed();
    void showView();

private:
    void request(KxWebViewJSContext& context, const QByteArray& method);
    void onHttpAccessDone(KPomraCommonHttpAccess* access, KxWebViewJSContext context);

    QSharedPointer<QNetworkAccessManager> m_network;
    QPointer<QWidget> m_pageWidget;
    bool m_handlersMade = false;
};
