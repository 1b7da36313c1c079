#include "zenpando/web/kpomrasafecommonjsapi.h"

#include "host/runtime/addresses.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/kpomracommonjsapi.h"
#include "zenpando/web/pomra/pageanswers.h"
#include "zenpando/web/utils/browser.h"

KPomraSafeCommonJSAPI::KPomraSafeCommonJSAPI(KxWebViewContainer* container, KPomraCommonJsApi* served, int restriction)
    : ovolite::KxCommonJsApi(container, served)
    , m_served(served)
    , m_restriction(restriction)
{
}

bool KPomraSafeCommonJSAPI::isOpenToPages(const QString& name) const
{
    const QByteArray signature = name.toUtf8() + "(KxWebViewJSContext&)";
    return staticMetaObject.indexOfSlot(signature) >= staticMetaObject.methodOffset();
}

void KPomraSafeCommonJSAPI::callbackToJS(const QString& function, const QString& text, bool)
{
    if (KxWebViewContainer* container = webViewContainer())
        container->callOutsidePage(function, text);
}

void KPomraSafeCommonJSAPI::checkNetworkUrl(KxWebViewJSContext& context)
{
    context.setResult(emptyInterface());
}

void KPomraSafeCommonJSAPI::httpDelete(KxWebViewJSContext& context)
{
    context.setResult(emptyInterface());
}

void KPomraSafeCommonJSAPI::navigateOnNewCefWidget(KxWebViewJSContext& context)
{
    context.setResult(emptyInterface());
}

void KPomraSafeCommonJSAPI::answerLogin(KxWebViewJSContext& context, Operation operation)
{
    if (m_restriction == LoginOpen)
        (this->*operation)(context);
    else
        context.setResult(emptyInterface());
}

void KPomraSafeCommonJSAPI::checkUserLogin(KxWebViewJSContext& context)
{
    answerLogin(context, &KxCommonJsApi::checkUserLogin);
}

void KPomraSafeCommonJSAPI::getUserInfoCookie(KxWebViewJSContext& context)
{
    answerLogin(context, &KxCommonJsApi::getUserInfoCookie);
}

void KPomraSafeCommonJSAPI::getUserLoginInfo(KxWebViewJSContext& context)
{
    answerLogin(context, &KxCommonJsApi::getUserLoginInfo);
}

void KPomraSafeCommonJSAPI::request(KxWebViewJSContext& context, Operation operation)
{
    // What listens on this machine answers the user's own programs, and may tell them who the user is.
    const QString url = context.getValue(QStringLiteral("url")).toString();
    if (secureUrl(url) && !isThisMachine(QUrl(url).host()))
        (this->*operation)(context);
    else
        context.setResult(errorAnswer(QStringLiteral("parameter of 'url' is empty or is not legal")));
}

void KPomraSafeCommonJSAPI::httpGet(KxWebViewJSContext& context)
{
    request(context, &KxCommonJsApi::httpGet);
}

void KPomraSafeCommonJSAPI::httpPost(KxWebViewJSContext& context)
{
    request(context, &KxCommonJsApi::httpPost);
}

void KPomraSafeCommonJSAPI::navigateOnNewWindow(KxWebViewJSContext& context)
{
    openUrlInBrowser(context.getValue(QStringLiteral("url")).toString());
}

// A window of the application would have a page API.
void KPomraSafeCommonJSAPI::navigateOnNewWidget(KxWebViewJSContext& context)
{
    openUrlInBrowser(context.getValue(QStringLiteral("url")).toString());
}

void KPomraSafeCommonJSAPI::registPushUIEventHandler(KxWebViewJSContext& context)
{
    if (m_served)
        m_served->registPushUIEventHandler(context);
}

void KPomraSafeCommonJSAPI::webLoadFinish(KxWebViewJSContext&)
{
    emit webPageInitialed();
}
