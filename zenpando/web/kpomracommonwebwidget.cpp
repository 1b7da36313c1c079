#include "zenpando/web/kpomracommonwebwidget.h"

#include "host/runtime/addresses.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "host/web/kxwebviewcontainer.h"
#include "host/web/pagedrag.h"
#include "zenpando/web/kpomracommonjsapi.h"
#include "zenpando/web/kwebresourcelocator.h"

#include <QWebEngineView>

namespace
{

constexpr int LongestLoad = 20000; // ms

void log(const QString& text)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando web"), text);
}

} // namespace

KPomraCommonWebWidget::KPomraCommonWebWidget(QWidget* parent, const QString& name, int)
    : ovolite::KxCommonWebWidget(parent)
    , m_name(name)
{
    m_timeout.setSingleShot(true);
    connect(&m_timeout, &QTimer::timeout, this, [this] { fail(QStringLiteral("timeout")); });
}

void KPomraCommonWebWidget::init(const QString& url, const QString& appId, bool visible, int apiFlag)
{
    if (m_name.isEmpty())
        m_name = QString::fromLatin1(metaObject()->className());
    setProperty("qtspyName", m_name);
    m_appId = appId;
    m_profiler = KPomraWebPageProfiler(m_name);
    log(QStringLiteral("[%1] init appid: %2, url: %3").arg(m_name, appId, url));
    ovolite::KxCommonWebWidget::init(url, appId, visible, apiFlag);
    startLoadTimeout();
}

void KPomraCommonWebWidget::reload(const QString& url, const QString& name)
{
    m_errorPage = false;
    m_profiler.markLoadRestarted();
    startLoadTimeout();
    ovolite::KxCommonWebWidget::reload(url, name);
}

void KPomraCommonWebWidget::onReload()
{
    reload(url(), m_appId);
}

void KPomraCommonWebWidget::initWebView()
{
    auto* api = qobject_cast<KPomraCommonJsApi*>(jsApi());
    if (!api)
        return;
    connect(api, &KPomraCommonJsApi::webPageInitialed, this, &KPomraCommonWebWidget::showWebWidget);
    connect(api, qOverload<>(&KPomraCommonJsApi::showView), this, &KPomraCommonWebWidget::showWebWidget);
    // The base reloads the address it was last given, which may be the error page.
    disconnect(api, qOverload<>(&KPomraCommonJsApi::reload), this, nullptr);
    connect(api, qOverload<>(&KPomraCommonJsApi::reload), this, &KPomraCommonWebWidget::onReload);
}

void KPomraCommonWebWidget::onBrowserCreated()
{
    if (std::exchange(m_errorPage, false)) {
        m_profiler.markLoadRestarted();
        updateStackedPage();
        startLoadTimeout();
    } else {
        m_profiler.markBrowserCreated();
    }
    connect(webViewContainer(), &KxWebViewContainer::scriptReady, this, [this] { m_profiler.markScriptReady(); });
    ovolite::KxCommonWebWidget::onBrowserCreated();
}

void KPomraCommonWebWidget::onLoadedFinished(bool ok)
{
    log(QStringLiteral("[%1] load finished: %2").arg(m_name).arg(ok));
    if (!ok) {
        if (!m_errorPage)
            fail(QStringLiteral("load failed"));
        return;
    }
    if (!m_errorPage)
        m_profiler.markLoadFinished();
    if (m_errorPage || !hasFullPageApi() || !webViewContainer()->isModulePageLoaded()) {
        m_timeout.stop();
        showPage();
        if (!m_errorPage)
            m_profiler.reportLoadSucceeded();
    }
}

void KPomraCommonWebWidget::fail(const QString& reason)
{
    m_profiler.reportLoadFailed(reason);
    loadErrorPage();
}

QString KPomraCommonWebWidget::getErrorPage() const
{
    return makeErrorUrlBuilder(1, true);
}

void KPomraCommonWebWidget::loadErrorPage()
{
    beginErrorPage();
    if (KxWebViewContainer* container = webViewContainer())
        container->loadURL(getErrorPage());
}

void KPomraCommonWebWidget::beginErrorPage()
{
    log(QStringLiteral("[%1] loadErrorPage").arg(m_name));
    m_timeout.stop();
    m_errorPage = true;
}

void KPomraCommonWebWidget::startLoadTimeout()
{
    const int ms = ovrt::KPluginsSettings().value(QStringLiteral("webwidget/timeout"), LongestLoad).toInt();
    if (ms > 0)
        m_timeout.start(ms);
}

void KPomraCommonWebWidget::showWebWidget()
{
    if (m_errorPage)
        return;
    log(QStringLiteral("[%1] showWebWidget").arg(m_name));
    m_timeout.stop();
    showPage();
    // A window of its own has been activated while its page was still hidden, so the keys would go nowhere.
    if (!qobject_cast<KMainWindow*>(window()) && webViewContainer() && webViewContainer()->getWebView())
        webViewContainer()->getWebView()->setFocus();
    m_profiler.reportLoadSucceeded();
}

void KPomraCommonWebWidget::updateStackedPage()
{
    showWaiting();
}

void KPomraCommonWebWidget::invokeJs(const QString& function, const QString& text, bool now)
{
    if (KxWebViewContainer* container = webViewContainer())
        container->callPage(function, text, now);
}

void KPomraCommonWebWidget::callbackToJS(const QString& function, const QVariantMap& data)
{
    if (jsApi())
        invokeJs(function, ovolite::KxCommonJsApi::formatResult(data));
}

void KPomraCommonWebWidget::closeWindow(int reason)
{
    m_timeout.stop();
    ovolite::KxCommonWebWidget::closeWindow(reason);
}

void KBeautifyCommmonWebWidget::showEvent(QShowEvent* event)
{
    if (isErrorPageShown())
        onReload();
    else
        invokeJs(QStringLiteral("notifyDisplay"), {});
    KPomraCommonWebWidget::showEvent(event);
}

void KPomraCommonDragableWidget::initWebView()
{
    KPomraCommonWebWidget::initWebView();
    if (jsApi())
        new ovolite::PageDrag(*this, *jsApi());
}

KxBeautifyWebWidget::KxBeautifyWebWidget(QWidget* parent, int flag, bool visible, const QString& url)
    : KPomraCommonWebWidget(parent, QString(), flag)
{
    if (!url.isEmpty())
        init(url, getServerAppId(), visible, flag);
}

void KxBeautifyWebWidget::setJsApi(KPomraCommonJsApi* api)
{
    if (m_given == api)
        return;
    if (m_given)
        m_given->deleteLater();
    m_given = api;
    if (!webViewContainer() || !webViewContainer()->hasBrowser())
        return; // it is asked for when the browser is there
    useJsApi(api);
    initWebView();
}

ovolite::KxCommonJsApi* KxBeautifyWebWidget::createJsApi()
{
    return m_given;
}
