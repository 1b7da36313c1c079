/*
 * Hosts the web page of designed tables and tells it when it becomes visible or hidden. Loading
 * and showing can end in either order, so notifyDisplay is sent by showEvent if the scripts are
 * ready, and by onLoadFinished if the page is visible by then; m_pageVisible is the state that
 * links them with hideEvent. The api object made in createJsApi handles the page's calls, and its
 * showView signal goes on as pageShown. An event filter measures each stay and reports it.
 */
#include "zenpando/table/gallery/kxpandoonlinegallerytablewebview.h"

#include "zenpando/table/gallery/kxpandoonlinegallerytablejsapi.h"
#include "zenpando/web/utils/host_access.h"

#include "host/runtime/kdcinfoc.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"

#include <QEvent>

namespace
{

constexpr QSizeF usualSize(500, 600);
constexpr QSizeF tablesSize(506, 437);

} // namespace

QSize KxOnlineGalleryTableWebView::contentSize() const
{
    // boundedTo takes the smaller width and the smaller height separately: at a scale of 1, a main
    // window of 1200 x 500 gives 500 x 500.
    const QSize size = KQUARXStyle::dpiScaledSize(usualSize).toSize();
    return currentMainWindow() ? size.boundedTo(currentMainWindow()->size()) : size;
}

kxPandoOnlineGalleryTableWebView::kxPandoOnlineGalleryTableWebView(QWidget* parent)
    : KxOnlineGalleryTableWebView(parent, QStringLiteral("inserttable"), 0)
{
    connect(this, &ovolite::KxCommonWebWidget::loadFinished, this, &kxPandoOnlineGalleryTableWebView::onLoadFinished);
    // The filter is a child of the widget it watches and is deleted with it.
    installEventFilter(new KxPandoOnlineGalleryTableReporter(this));
}

QSize kxPandoOnlineGalleryTableWebView::contentSize() const
{
    return KQUARXStyle::dpiScaledSize(tablesSize).toSize();
}

ovolite::KxCommonJsApi* kxPandoOnlineGalleryTableWebView::createJsApi()
{
    // The signal without parameters is meant, hence qOverload<>. Queued, it arrives only when
    // control is back in the event loop, after the code that sent showView has finished.
    auto* api = new kxPandoOnlineGalleryTableJsApi(webViewContainer(), this);
    // The page takes the keys when it shows; they are for the grid above it.
    connect(api, qOverload<>(&KPomraCommonJsApi::showView), this, &kxPandoOnlineGalleryTableWebView::pageShown,
            Qt::QueuedConnection);
    return api;
}

QWidget* kxPandoOnlineGalleryTableWebView::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, QStringLiteral("zenbeautify_contenttable"));
}

void kxPandoOnlineGalleryTableWebView::showEvent(QShowEvent* event)
{
    m_pageVisible = true;
    // While the scripts are not ready nothing is sent; the flag set above lets onLoadFinished do
    // it later.
    if (webViewContainer() && webViewContainer()->isScriptReady())
        invokeJs(QStringLiteral("notifyDisplay"), {});
    KxOnlineGalleryTableWebView::showEvent(event);
}

void kxPandoOnlineGalleryTableWebView::onLoadFinished(bool ok)
{
    // A page that finishes loading while hidden hears nothing now; the next showEvent tells it.
    if (ok && m_pageVisible)
        invokeJs(QStringLiteral("notifyDisplay"), {});
}

void kxPandoOnlineGalleryTableWebView::hideEvent(QHideEvent* event)
{
    // exchange reads the flag and clears it at once, so a second hide without a show between them
    // sends nothing.
    if (std::exchange(m_pageVisible, false) && webViewContainer() && webViewContainer()->isScriptReady())
        invokeJs(QStringLiteral("notifyHidden"), {});
    if (auto* api = qobject_cast<kxPandoOnlineGalleryTableJsApi*>(jsApi()))
        api->closePreview(); // the page may be too late
    KxOnlineGalleryTableWebView::hideEvent(event);
}

bool KxPandoOnlineGalleryTableReporter::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::Show) {
        // The timer is valid only between a show and the next hide. A hide without a show is
        // therefore not reported, and invalidate() keeps one stay from being counted twice. The
        // time is in milliseconds.
        m_shown.start();
    } else if (event->type() == QEvent::Hide && m_shown.isValid()) {
        if (KDcInfoC* collector = KDcInfoC::instance())
            collector->postGeneralEvent("pomra_inserttable_stay",
                                        QHash<QString, QString>{{"from", "insert_table_btn"},
                                                                {"name", "menubar_table_page"},
                                                                {"time", QString::number(m_shown.elapsed())}});
        m_shown.invalidate();
    }
    return QObject::eventFilter(watched, event);
}
