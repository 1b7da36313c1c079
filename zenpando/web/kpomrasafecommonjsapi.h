// All that pages from outside may call. Only what this class declares itself can be reached: nothing of its bases, no
// handlers, no documents, files or windows of the application.
#pragma once

#include "host/web/kxcommonjsapi.h"

class KPomraCommonJsApi;

class KPomraSafeCommonJSAPI : public ovolite::KxCommonJsApi
{
    Q_OBJECT

public:
    enum Restriction { LoginOpen = 0, LoginHidden = 1 };

    // The page API of the same widget is told what the page wants to hear of.
    KPomraSafeCommonJSAPI(KxWebViewContainer* container, KPomraCommonJsApi* served, int restriction = LoginHidden);

    void callbackToJS(const QString& function, const QString& text, bool now = true) override;

public slots:
    void checkNetworkUrl(KxWebViewJSContext& context);
    void checkUserLogin(KxWebViewJSContext& context);
    void getUserInfoCookie(KxWebViewJSContext& context);
    void httpGet(KxWebViewJSContext& context);
    void httpPost(KxWebViewJSContext& context);
    void httpDelete(KxWebViewJSContext& context);
    void navigateOnNewWindow(KxWebViewJSContext& context);
    void navigateOnNewWidget(KxWebViewJSContext& context);
    void getUserLoginInfo(KxWebViewJSContext& context);
    void navigateOnNewCefWidget(KxWebViewJSContext& context);
    void registPushUIEventHandler(KxWebViewJSContext& context);
    void webLoadFinish(KxWebViewJSContext& context);

signals:
    void webPageInitialed();

protected:
    bool isOpenToPages(const QString& name) const override;

private:
    using Operation = void (ovolite::KxCommonJsApi::*)(KxWebViewJSContext&);
    void answerLogin(KxWebViewJSContext& context, Operation operation);
    void request(KxWebViewJSContext& context, Operation operation);

    QPointer<KPomraCommonJsApi> m_served;
    const int m_restriction;
};
