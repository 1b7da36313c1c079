/*
 * Hosts the page of the pane: one widget owns the browser, its API and the notifier, and the other
 * lays it out and passes calls from outside on to the page. Showing and hiding the web widget
 * lifts and sets the notifier's block. The entrance is kept in the widget, because it can be set
 * before the API exists.
 */
#include "zenpando/theme/changetheme/pane/kxthemepane.h"

#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/theme/changetheme/pane/kxchangethemeparentjsapi.h"
#include "zenpando/theme/changetheme/pane/kxdocumentnotify.h"
#include "zenpando/web/utils/service_urls.h"

#include <QVBoxLayout>

KxThemePaneWebWidget::KxThemePaneWebWidget(QWidget* parent)
    : KBeautifyCommmonWebWidget(parent, QStringLiteral("tp_change_theme"))
    , m_notify(new KxDocumentNotify(this, [this](const QString& name, const QString& data) { invokeJs(name, data); }))
{
}

KxThemeJsApi* KxThemePaneWebWidget::themeJsApi() const
{
    const auto* api = qobject_cast<KxChangeThemeParentJsApi*>(jsApi());
    return api ? api->themeJsApi() : nullptr;
}

void KxThemePaneWebWidget::setEntrance(const QString& entrance)
{
    // Stored before the check, so that a value that comes too early, say "bottombar", is not lost:
    // initWebView() sets it again.
    m_entrance = entrance;
    if (!themeJsApi())
        return;
    // The page can ask for the entrance through getEntrance(), which reads this property, and is
    // also told of it below.
    jsApi()->setProperty("entrance", entrance);
    themeJsApi()->setProperty("entrance", entrance);
    invokeJs("updateEntrance", entranceText(entrance));
}

ovolite::KxCommonJsApi* KxThemePaneWebWidget::createJsApi()
{
    auto* api = new KxChangeThemeParentJsApi(webViewContainer(), this);
    api->themeJsApi()->setProperty("oneClickFpccombValue", "taskpanel");
    // The API has a slot of the same name that takes a context; qOverload<int> selects the signal.
    connect(api, qOverload<int>(&KxChangeThemeParentJsApi::switchThemeWidget), this,
            &KxThemePaneWebWidget::switchThemeWidget);
    connect(api, &KxChangeThemeParentJsApi::closeSideWidget, this, &hideChangeThemeSideWidgetIfFree);
    return api;
}

QWidget* KxThemePaneWebWidget::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, QStringLiteral("kchangetheme_tp"));
}

void KxThemePaneWebWidget::initWebView()
{
    KBeautifyCommmonWebWidget::initWebView();
    setEntrance(m_entrance);
}

void KxThemePaneWebWidget::showEvent(QShowEvent* event)
{
    KBeautifyCommmonWebWidget::showEvent(event);
    // The block goes first, since the handlers that flushPending() runs return at once while it is
    // set.
    m_notify->setBlocked(false);
    m_notify->flushPending();
}

void KxThemePaneWebWidget::hideEvent(QHideEvent* event)
{
    KBeautifyCommmonWebWidget::hideEvent(event);
    m_notify->setBlocked(true);
}

KxThemePane::KxThemePane(QWidget* parent)
    : QWidget(parent)
    , m_webWidget(new KxThemePaneWebWidget(this))
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_webWidget);
    connect(m_webWidget, &KxThemePaneWebWidget::switchThemeWidget, this, &KxThemePane::sendSwitchThemeWidget);
    // Comes after the connection above, so no switch of tabs that the page asks for while loading
    // is missed.
    m_webWidget->init(getChangeThemeTpUrl(), QLatin1String(getModuleAppTag()));
}

void KxThemePane::setTaskPaneData(const QVariantMap& args)
{
    // Only hands the data over; pushUIEvent() has to follow to make the page read it.
    setTransferData(m_webWidget->webViewContainer(), args);
}

void KxThemePane::pushUIEvent()
{
    m_webWidget->invokeJs("onQuarxPushUIEvent", {});
}

void KxThemePane::onSwitchToDialogModeClicked()
{
    m_webWidget->invokeJs("onSwitchToDialogModeClicked", {});
}
