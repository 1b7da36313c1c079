/*
 * Keeps a record of pane and path id for each slide view, and an id for each presentation that
 * asks for one. Views enter through registerView(), from the sweep in the constructor or the
 * host's signal, and leave when they are destroyed. Ids are made at the first request. The maps
 * are keyed by bare addresses, so an entry must go with its object, or a new one at the same
 * address would inherit it.
 */
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"

#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/web/utils/signing.h"

#include <QUuid>

KxSmartBeautifyService* ZenPandoManager::getSmartBeautifyService()
{
    return service<KxSmartBeautifyService>([this] { return new KxSmartBeautifyService(this); });
}

KxSmartBeautifyService::KxSmartBeautifyService(QObject* parent)
    : QObject(parent)
{
    // Connected before the sweep; a view that comes both ways is recorded once.
    connect(kxApp, &KxApplication::newSlidePane, this, [this](QWidget*, KxView* view) { registerView(view); });
    for (const KMainWindow* window : kxApp->getMainWindows())
        for (KxView* view : window->getMdiArea()->findChildren<KxView*>())
            registerView(view);
    if (auto* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter())
        connect(notices, &KxSceneBeautifyNotifyFilter::itemRemove, this,
                [this](const _Presentation* presentation) { m_documentIds.remove(presentation); });
}

void KxSmartBeautifyService::registerView(KxView* view)
{
    if (!view)
        return;
    // Done before the check for known views, so the host's button is hidden again at each call.
    if (const KxMainWindow* window = kxApp->findRelativeMainWindowX(view))
        if (auto* hostEntrance = window->statusBar()->findChild<QWidget*>(QStringLiteral("AiEntrance")))
            hostEntrance->hide();
    if (m_views.contains(view))
        return;
    m_views.insert(view, {});
    // Only the address is used, as the view is already being destroyed by then.
    connect(view, &QObject::destroyed, this, [this, view] { m_views.remove(view); });
}

QString KxSmartBeautifyService::pathId(const KxView* view, bool resetIfPaneGone)
{
    // Looked up with find(), because operator[] would add a record that no destroyed signal
    // removes.
    const auto record = m_views.find(view);
    if (record == m_views.end())
        return {};
    // With resetIfPaneGone, a view whose pane was destroyed gets a new id, while a pane that is
    // merely hidden keeps its own.
    if (record->pathId.isEmpty() || (resetIfPaneGone && record->pane.isNull()))
        record->pathId = BEAUTIFYDOCUMENT::makeTempPptxObjectKey();
    return record->pathId;
}

void KxSmartBeautifyService::clearPathId(const KxView* view)
{
    if (const auto record = m_views.find(view); record != m_views.end())
        record->pathId.clear();
}

QString KxSmartBeautifyService::documentId(const _Presentation* presentation)
{
    if (!presentation)
        return {};
    QString& id = m_documentIds[presentation];
    if (id.isEmpty())
        id = QString::fromLatin1(md5Hex(QUuid::createUuid().toByteArray()));
    return id;
}

void KxSmartBeautifyService::setDenyCrop(bool deny, bool notify)
{
    m_denyCrop = deny;
    // Sent on request even if the value is the same as before.
    if (notify)
        emit denyCropChanged();
}
