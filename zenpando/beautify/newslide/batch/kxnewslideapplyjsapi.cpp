/*
 * Answers the calls of a web page: it hands the chosen slides to a controller, closes the popup
 * around the page, opens the theme window and passes a sign-in on. The controller is made at the
 * first insertion and used again, so a further call replaces a batch that is still running. Only
 * checkLogin answers later, through a callback.
 */
#include "zenpando/beautify/newslide/batch/kxnewslideapplyjsapi.h"

#include "host/runtime/jsonhelper.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/newslide/batch/kxnewslideapplyctrl.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/popuparound.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

QObject* ZenPandoManager::createNewSlideJsapi(QWidget* container, QWidget* pageWidget)
{
    // Any other kind of container gets no API object, and the caller a null pointer.
    auto* browser = qobject_cast<KxWebViewContainer*>(container);
    return browser ? new KxNewSlideApplyJsApi(browser, pageWidget) : nullptr;
}

void KxNewSlideApplyJsApi::insertSlides(KxWebViewJSContext& context)
{
    if (!m_control)
        m_control = new KxNewSlideApplyCtrl(this);
    m_control->startApply(parseContextArgs(context));
    // Says only that the batch has begun; its outcome appears in the progress window.
    setResult(context, QVariant(true));
    setForceSingleBeautify(mainWindowOf(GetHostWidget()));
}

void KxNewSlideApplyJsApi::closePopupWidget(KxWebViewJSContext& context)
{
    if (KPopupWidget* popup = popupAround(GetHostWidget()))
        popup->close();
    setResult(context, QVariant(true));
}

void KxNewSlideApplyJsApi::openThemeWidget(KxWebViewJSContext& context)
{
    const QString entrance = context.getValue(QStringLiteral("entrance")).toString();
    setResult(context, QVariant(true));
    showChangeThemeModalWidget(entrance);
}

void KxNewSlideApplyJsApi::checkLogin(KxWebViewJSContext& context)
{
    KPomraAccount* account = getPomraAccount();
    if (!account)
        return;
    const QString callback = context.getValue(QStringLiteral("callback")).toString();
    // Signing in may outlast this object, hence the guarded pointer and the copied callback name.
    account->signIn(parseContextArgs(context), [self = QPointer(this), callback] {
        if (self)
            self->callbackToJS(callback,
                               JsonHelper::variantMapSerialize({{QStringLiteral("callstatus"), QStringLiteral("ok")}}));
    });
}
