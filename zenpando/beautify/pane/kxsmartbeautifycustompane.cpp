/*
 * Lays a frameless tool window over the anchor widget and shows a web page in it, with a waiting
 * text until the page is ready. The page speaks through its API object, whose signals are passed
 * on as beginApply and releasePane, and the outcome of applying goes back through onApplyFinish.
 * Event filters keep the window on its anchor, and the deferred event makes it ask for its release
 * when the anchor is hidden or no longer the active view.
 */
#include "zenpando/beautify/pane/kxsmartbeautifycustompane.h"

#include "host/base/events.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/pane/pane_look.h"
#include "zenpando/web/kpomracommonwebwidget.h"
#include "zenpando/web/kwebresourcelocator.h"

#include <QPainter>

KxSmartBeautifyCustomPane::KxSmartBeautifyCustomPane(QWidget& anchor, const QVariantMap& transferData)
    : QWidget(&anchor, Qt::Tool | Qt::FramelessWindowHint)
    , m_webWidget(new KxBeautifyWebWidget(this, 0, true, KWebResourceLocator::pageUrl(PageSmartBeautifyFilter)))
    , m_jsApi(new KxSmartBeautifyCustomJsApi(m_webWidget->webViewContainer()))
{
    // Makes the web widget the owner of the page API, so both go together.
    m_jsApi->setParent(m_webWidget);
    connect(m_jsApi, &KxSmartBeautifyCustomJsApi::closePane, this, &KxSmartBeautifyCustomPane::releasePane);
    connect(m_jsApi, qOverload<>(&KPomraCommonJsApi::closeWindow), this, &KxSmartBeautifyCustomPane::releasePane);
    connect(m_jsApi, &KxSmartBeautifyCustomJsApi::apply, this, &KxSmartBeautifyCustomPane::beginApply);
    const auto showPage = [this] {
        m_loading.reset();
        m_webWidget->show();
        m_webWidget->setFocus();
    };
    connect(m_jsApi, qOverload<>(&KPomraCommonJsApi::showView), this, showPage);
    // A normal load leaves the page hidden until it calls showView itself. An error page is shown
    // at once, or the waiting text would stay over it.
    connect(m_webWidget, &KxBeautifyWebWidget::loadFinished, this, [this, showPage] {
        if (m_webWidget->isErrorPageShown())
            showPage();
    });
    m_webWidget->setJsApi(m_jsApi);
    m_webWidget->hide();
    setPageProperties(m_webWidget->webViewContainer(), transferData);

    followAnchor();
    show();
    // The window around the anchor is watched too: moving it leaves the anchor's place within it
    // unchanged, so the anchor gets no move event of its own.
    anchor.installEventFilter(this);
    anchor.window()->installEventFilter(this);
    kxApp->deferredEvents()->add(this);
}

void KxSmartBeautifyCustomPane::onApplyFinish(bool ok)
{
    m_jsApi->onApplyTemplateFinished(ok);
}

void KxSmartBeautifyCustomPane::followAnchor()
{
    // The parent is the anchor, but this is a window of its own, so its position has to be given
    // in global coordinates.
    setFixedSize(parentWidget()->size());
    move(parentWidget()->mapToGlobal(QPoint()));
    m_webWidget->resize(size());
}

bool KxSmartBeautifyCustomPane::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::Resize || event->type() == QEvent::Move)
        followAnchor();
    return QWidget::eventFilter(watched, event);
}

bool KxSmartBeautifyCustomPane::event(QEvent* event)
{
    if (event->type() == DeferredEventType) {
        const KMainWindow* window = kxApp->currentMainWindow();
        // Without a current main window only the anchor's visibility decides.
        if (!parentWidget()->isVisible() || (window && window->getActiveView() != parentWidget())) {
            emit callBackClosePane();
            emit releasePane();
        }
    }
    return QWidget::event(event);
}

void KxSmartBeautifyCustomPane::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    paintWaitingGround(painter, rect(), m_webWidget->isHidden() ? tr("waiting widget loading...") : QString());
}
