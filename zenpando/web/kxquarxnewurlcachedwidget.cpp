#include "zenpando/web/kxquarxnewurlcachedwidget.h"

#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/klitewidget.h"
#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/utils/host_access.h"

#include <QKeyEvent>
#include <QWebEngineView>

namespace
{

constexpr int FocusDelay = 100; // ms

} // namespace

KPomraCommonWebDiaglog::KPomraCommonWebDiaglog(QWidget* parent, const QString& name, int flag)
    : KPomraCommonDragableWidget(parent, name, flag)
{
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    setObjectName(name);
    setAutoFillBackground(true);
    auto* shadow = new KLiteShadowBorder(this, parent);
    connect(this, &QObject::destroyed, shadow, &QObject::deleteLater);
}

QWidget* KPomraCommonWebDiaglog::createWaitingWidget()
{
    KPluginLoadWidget* waiting = KPluginLoadWidget::createPluginLoadWidget(this, objectName(), 0, true);
    connect(waiting, &KPluginLoadWidget::closeBtnClicked, this, &QWidget::close);
    return waiting;
}

void KPomraCommonWebDiaglog::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_Escape)
        close();
    else
        KPomraCommonDragableWidget::keyPressEvent(event);
}

KxQuarxNewUrlCachedWidget::KxQuarxNewUrlCachedWidget(QWidget* parent, const QString& name)
    : KPomraCommonWebDiaglog(parent, name)
{
    setWindowModality(Qt::WindowModal);
}

void KxQuarxNewUrlCachedWidget::setCommand(KCommand* command)
{
    m_command = command;
    if (auto* api = qobject_cast<KxWebViewJsApiBase*>(jsApi()))
        api->setCommand(command);
}

void KxQuarxNewUrlCachedWidget::initWebView()
{
    KPomraCommonWebDiaglog::initWebView();
    auto* api = qobject_cast<KxWebViewJsApiBase*>(jsApi());
    if (!api)
        return;
    api->setCommand(m_command);
    connect(api, qOverload<>(&KPomraCommonJsApi::showView), this, &KxQuarxNewUrlCachedWidget::onResetFocus);
    if (api->metaObject()->indexOfSignal("setModalWidgetState(WidgetState)") < 0)
        return;
    connect(api, SIGNAL(getModalWidgetState(WidgetState*)), SLOT(onGetModalWidgetState(WidgetState*)));
    connect(api, SIGNAL(setModalWidgetState(WidgetState)), SLOT(onSetModalWidgetState(WidgetState)));
}

void KxQuarxNewUrlCachedWidget::showEvent(QShowEvent* event)
{
    KPomraCommonWebDiaglog::showEvent(event);
    if (isErrorPageShown())
        onReload();
    else
        QTimer::singleShot(FocusDelay, this, &KxQuarxNewUrlCachedWidget::onResetFocus);
}

void KxQuarxNewUrlCachedWidget::onResetFocus()
{
    if (isVisible() && webViewContainer() && webViewContainer()->getWebView())
        webViewContainer()->getWebView()->setFocus();
}

QRect KxQuarxNewUrlCachedWidget::screenArea() const
{
    return KPopupWidget::getAvailScreenRect({geometry().center().x(), y()});
}

void KxQuarxNewUrlCachedWidget::onGetModalWidgetState(WidgetState* state)
{
    if (size() == minimumSize())
        *state = WidgetAtMinimum;
    else
        *state = size() == screenArea().size() ? WidgetFillsScreen : WidgetResized;
}

void KxQuarxNewUrlCachedWidget::onSetModalWidgetState(WidgetState state)
{
    if (state == WidgetFillsScreen && m_formerGeometry.isNull()) {
        m_formerGeometry = geometry();
        setGeometry(screenArea());
    } else if (state != WidgetFillsScreen && !m_formerGeometry.isNull()) {
        setGeometry(std::exchange(m_formerGeometry, {}));
    }
}

void showCenteredIfModal(QWidget* widget)
{
    if (!widget)
        return;
    if (widget->isModal() && widget->parentWidget()) {
        const QPoint center = widget->parentWidget()->window()->geometry().center();
        const QRect screen = KPopupWidget::getAvailScreenRect(center);
        const QPoint corner = center - widget->rect().center();
        widget->move(qMax(screen.left(), corner.x()), qMax(screen.top(), corner.y()));
    }
    widget->show();
}

QSize webDialogSizeForScreen(bool large)
{
    const int width = currentMainWindow() ? currentMainWindow()->width() : 0;
    if (!large && width <= scaled(1366))
        return {scaled(820), scaled(547)};
    if (width <= scaled(1920))
        return {scaled(998), scaled(666)};
    return width <= scaled(2560) ? QSize(scaled(1236), scaled(826)) : QSize(scaled(1476), scaled(988));
}
