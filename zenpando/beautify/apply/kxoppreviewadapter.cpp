/*
 * Runs one operation preview at a time: the manager's functions keep the adapter in a service and
 * reuse it until it starts to leave. For each choice the adapter opens a step in the
 * presentation's TransactionTool, cancels it when the next one begins, and commits or cancels the
 * last in endPreview(). As an event filter on the application it watches for the user turning away
 * and then ends through leave(), which the tool's ender and the page's destruction call as well.
 * Files of choices that weren't kept stay on disk until the destructor deletes them.
 */
#include "zenpando/beautify/apply/kxoppreviewadapter.h"

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QFile>
#include <QMouseEvent>

#include <utility>

namespace
{

struct LivePreview {
    ~LivePreview() { delete adapter; }

    // Becomes null by itself when the adapter goes through deleteLater(), so the destructor above
    // can't delete it twice.
    QPointer<KxOpPreviewAdapter> adapter;
};

} // namespace

KxOpPreviewAdapter* ZenPandoManager::opPreviewAdapter()
{
    const LivePreview* live = existingService<LivePreview>();
    // An adapter that is leaving counts as none, although it exists until its deferred deletion
    // runs.
    return live && live->adapter && !live->adapter->isLeaving() ? live->adapter.data() : nullptr;
}

bool ZenPandoManager::isOpPreviewing()
{
    const KxOpPreviewAdapter* adapter = opPreviewAdapter();
    return adapter && adapter->isPreviewing();
}

void ZenPandoManager::replyToOpPreview(bool ok)
{
    if (KxOpPreviewAdapter* adapter = opPreviewAdapter())
        adapter->replyResult(ok);
}

KxOpPreviewAdapter* ZenPandoManager::beginOpPreview(KxWebViewJsApiBase* page, const QString& callback,
                                                    const QString& stepName, const OpPreviewOptions& options)
{
    LivePreview* live = service<LivePreview>([] { return new LivePreview; });
    if (!page || !live)
        return nullptr;
    if (KxOpPreviewAdapter* adapter = opPreviewAdapter()) {
        adapter->restart(*page, callback, stepName, options.endOnUserInput);
    } else {
        delete live->adapter; // one that is leaving would delete files that the new preview is about to use
        live->adapter = new KxOpPreviewAdapter(*page, callback, stepName, options.endOnUserInput);
    }
    if (options.showTip)
        live->adapter->showTip(options.tipText);
    return live->adapter;
}

void ZenPandoManager::endOpPreview(bool reply, bool keep)
{
    KxOpPreviewAdapter* adapter = opPreviewAdapter();
    if (!adapter)
        return;
    if (reply)
        adapter->replyResult(true);
    adapter->endPreview(keep);
}

KxOpPreviewAdapter::KxOpPreviewAdapter(KxWebViewJsApiBase& page, const QString& callback, const QString& stepName,
                                       bool endOnUserInput)
{
    restart(page, callback, stepName, endOnUserInput);
    qApp->installEventFilter(this);
}

KxOpPreviewAdapter::~KxOpPreviewAdapter()
{
    // The step is taken back before its file goes. The empty path then moves the current file into
    // the set, so the loop deletes it too; a kept file has left both already.
    endPreview(false);
    setPreviewFile({});
    for (const QString& path : std::as_const(m_previewFiles))
        QFile::remove(path);
}

void KxOpPreviewAdapter::restart(KxWebViewJsApiBase& page, const QString& callback, const QString& stepName,
                                 bool endOnUserInput)
{
    // Does nothing for a new adapter, as m_isPreviewing is still false. For a reused one it takes
    // back the open step while m_presentation and m_stepName still belong to the old preview.
    endPreview(false);
    // Otherwise the end of the former page would end the preview of the new one.
    if (m_page)
        m_page->disconnect(this);
    m_page = &page;
    m_pageView = page.webViewContainer();
    m_callback = callback;
    m_stepName = stepName;
    m_endsOnUserInput = endOnUserInput;
    m_presentation = getActivePresentation();
    m_presentationLife = m_presentation ? m_presentation->transactionTool().life() : std::weak_ptr<const void>();
    m_token = m_presentation ? m_presentation->takeToken() : 0;
    connect(&page, &QObject::destroyed, this, &KxOpPreviewAdapter::leave);
    hideQuickHelpBars();
    m_isPreviewing = true;
}

_Presentation* KxOpPreviewAdapter::presentation() const
{
    // The life is asked first, because the raw pointer may dangle once it has expired. Without a
    // presentation the life is empty and counts as expired too.
    return m_presentationLife.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

bool KxOpPreviewAdapter::hasTransaction() const
{
    return m_stepDepth > 0 && presentation();
}

void KxOpPreviewAdapter::beginPreviewStep()
{
    if (!m_isPreviewing)
        return;
    closeStep(false);
    if (!presentation())
        return;
    // The token stays in m_token after this, so it is given back again after the edit and at the
    // end; 0 means that there is none.
    giveBackToken();
    TransactionTool& tool = m_presentation->transactionTool();
    if (failed(tool.begin(true)))
        return;
    // Read after begin(), so it is the depth with our own step counted in: 1 when no other was
    // open.
    m_stepDepth = tool.depth();
    tool.setEnder([self = QPointer(this)] {
        if (self)
            self->leave();
    });
}

void KxOpPreviewAdapter::closeStep(bool keep)
{
    // Set to 0 first, so that a call that comes back in here meanwhile finds no step to close.
    const int depth = std::exchange(m_stepDepth, 0);
    if (depth == 0 || !presentation())
        return;
    TransactionTool& tool = m_presentation->transactionTool();
    // A smaller depth means that our step is closed already; to commit or cancel now would hit
    // somebody else's.
    if (tool.depth() < depth)
        return;
    if (keep)
        tool.commit(m_stepName);
    else
        tool.cancel();
}

void KxOpPreviewAdapter::setPreviewFile(const QString& path)
{
    // The former file is only noted here and deleted with the adapter. If a path is set again it
    // stands in the set and in m_currentFile at once, which is why keeping it clears both.
    if (!m_currentFile.isEmpty())
        m_previewFiles.insert(m_currentFile);
    m_currentFile = path;
}

void KxOpPreviewAdapter::releasePresentationToken()
{
    if (m_isPreviewing)
        giveBackToken();
}

void KxOpPreviewAdapter::giveBackToken()
{
    if (m_token != 0 && presentation())
        m_presentation->giveBackToken(m_token);
}

void KxOpPreviewAdapter::endPreview(bool keep)
{
    if (!m_isPreviewing)
        return;
    if (m_page) {
        KxWebViewJSContext none;
        m_page->onCancelDownloadTemplate(none);
        m_page->onCancelHttpAccess(none);
    }
    if (!std::exchange(m_isPreviewing, false)) // whoever heard the cancel has ended it
        return;
    // Without an open step there is nothing to keep, so the file remains due for deletion. With
    // one, the zeroed token turns the giveBackToken() below into a no-op.
    if (keep && hasTransaction()) {
        m_previewFiles.remove(std::exchange(m_currentFile, {}));
        m_token = 0;
    }
    closeStep(keep);
    giveBackToken();
    delete m_tip;
    restoreQuickHelpBars();
    emit onEndTrans(keep);
}

void KxOpPreviewAdapter::showTip(const QString& text)
{
    constexpr int whileItLasts = 60 * 60 * 1000; // ms
    KMainWindow* window = kxApp->currentMainWindow();
    KxView* view = window ? window->getActiveView() : nullptr;
    if (!view || text.isEmpty())
        return;
    m_tip = new KLiteToastWidget(window);
    m_tip->setText(text);
    m_tip->setDurations(0, whileItLasts, 0);
    m_tip->show(view);
}

void KxOpPreviewAdapter::replyResult(bool ok)
{
    if (m_page)
        m_page->callbackToJS(m_callback,
                             ok ? QStringLiteral("{\"result\": true}") : QStringLiteral("{\"result\": false}"));
}

bool KxOpPreviewAdapter::eventFilter(QObject* watched, QEvent* event)
{
    if (m_isLeaving || !m_endsOnUserInput || !endsPreview(watched, *event))
        return false;
    // An edit that lets events pass has its own step open inside ours, and only the innermost can be cancelled.
    if (!hasTransaction() || m_presentation->transactionTool().depth() <= m_stepDepth)
        leave();
    return false;
}

bool KxOpPreviewAdapter::endsPreview(const QObject* watched, const QEvent& event) const
{
    // Checked at whatever event comes next, so a page that hides needs no signal of its own. A
    // preview that began without a presentation isn't ended for the lack of one.
    if (!m_page || !m_pageView || !m_pageView->isVisible() || (m_presentation && !presentation()))
        return true;
    switch (event.type()) {
    case QEvent::KeyPress:
        return true;
    case QEvent::Leave:
        return watched == m_pageView;
    // The move may be meant for another widget, so its global position is mapped into the page.
    case QEvent::MouseMove:
        return !m_pageView->rect().contains(
            m_pageView->mapFromGlobal(static_cast<const QMouseEvent&>(event).globalPos()));
    default:
        return false;
    }
}

void KxOpPreviewAdapter::leave()
{
    // Ending the preview can lead back here. Deletion is deferred because the callers, such as
    // eventFilter(), are still running in this object.
    if (std::exchange(m_isLeaving, true))
        return;
    endPreview(false);
    deleteLater();
}

void KxOpPreviewAdapter::hideQuickHelpBars()
{
    if (const KMainWindow* window = kxApp->currentMainWindow()) {
        for (KxQuickHelpBarContainer* bar : window->findChildren<KxQuickHelpBarContainer*>()) {
            if (!bar->isVisible())
                continue;
            // Only bars that were visible lose their filter and are noted, so
            // restoreQuickHelpBars() gives it back to just these.
            qApp->removeEventFilter(bar);
            m_hiddenBars.append(bar);
        }
    }
    KxQuickHelpBarManager::instance().hideAll();
}

void KxOpPreviewAdapter::restoreQuickHelpBars()
{
    for (QWidget* bar : std::exchange(m_hiddenBars, {}))
        if (bar)
            qApp->installEventFilter(bar);
    KxQuickHelpBarManager::instance().restoreAll();
}
