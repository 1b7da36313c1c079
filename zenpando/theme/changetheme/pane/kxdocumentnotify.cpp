/*
 * Turns notices about presentations, selections and slide transactions into calls to a page, and
 * drops those that would tell it nothing new. The last document id, theme and slide counts told
 * are kept for that comparison. While blocked, changes leave these values untouched and closed
 * presentations are listed, so flushPending() can catch up; the block has to be lifted before it
 * is called.
 */
#include "zenpando/theme/changetheme/pane/kxdocumentnotify.h"

#include "host/document/presentation.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/kxpandobeautifyslidetransactionfilter.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/template_tags.h"

#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

KxDocumentNotify::KxDocumentNotify(QObject* parent, PageCall pageCall)
    : QObject(parent)
    , m_pageCall(std::move(pageCall))
{
    using Notices = KxSceneBeautifyNotifyFilter;
    using Steps = KxPandoBeautifySlideTransactionFilter;
    const auto slideChanged = [this] { onSlideChange(); };
    if (Notices* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        // Queued, so that the active presentation is read once the activation has run its course.
        connect(notices, &Notices::itemActivation, this,
                [this] { QMetaObject::invokeMethod(this, &KxDocumentNotify::onDocumentChange, Qt::QueuedConnection); });
        // Direct, unlike the others: the handler reads the id through the pointer, which a queued
        // call might find dangling.
        connect(notices, &Notices::itemRemove, this, &KxDocumentNotify::onDocumentDestroy);
        connect(notices, &Notices::selectionSlideChange, this, slideChanged, Qt::QueuedConnection);
    }
    auto* steps = new Steps(this);
    connect(steps, &Steps::transCommit, this, slideChanged, Qt::QueuedConnection);
    connect(steps, &Steps::transUndo, this, slideChanged, Qt::QueuedConnection);
}

void KxDocumentNotify::flushPending()
{
    // Queued, so a change of document reaches the page after the slide and the closed documents
    // below.
    QMetaObject::invokeMethod(this, &KxDocumentNotify::onDocumentChange, Qt::QueuedConnection);
    onSlideChange();
    if (!m_destroyedIds.isEmpty())
        notifyDocumentEvent(QStringLiteral("documentDestroy"), std::exchange(m_destroyedIds, {}));
}

void KxDocumentNotify::onDocumentChange()
{
    const quint32 id = getActivePresentationId();
    // The order of the tests matters: when blocked or without a presentation the exchange is not
    // reached. With 5 stored and 7 activated while blocked, 5 stays, and the flush still sees a
    // change.
    if (m_isBlocked || id == 0 || std::exchange(m_documentId, id) == id)
        return;
    notifyDocumentEvent(QStringLiteral("documentChange"), {qint64(id)});
    onSlideChange();
}

void KxDocumentNotify::onDocumentDestroy(_Presentation* presentation)
{
    if (presentation && m_isBlocked)
        m_destroyedIds.append(qint64(presentation->id()));
    else if (presentation)
        notifyDocumentEvent(QStringLiteral("documentDestroy"), {qint64(presentation->id())});
}

// Only what the page shows counts: its mark, also after an undo on the same slide, and its numbers of slides.
void KxDocumentNotify::onSlideChange()
{
    const _Slide* slide = m_isBlocked ? nullptr : getActiveViewSlide();
    if (!slide)
        return;
    const qint64 themeId = getAppliedThemeTemplateId(slide);
    const std::pair counts(getActivePresentationSlideCount(), getSelectedSlideCount());
    // Going from one selected slide to two turns (10, 1) into (10, 2) and is told; moving to
    // another slide of the same theme with one selected is not.
    if (themeId == m_themeId && counts == m_slideCounts)
        return;
    m_themeId = themeId;
    m_slideCounts = counts;
    m_pageCall(QStringLiteral("notifySlideEvent"), {});
}

void KxDocumentNotify::notifyDocumentEvent(const QString& event, const QJsonArray& ids) const
{
    // The ids are a list even for one document, as several closed while blocked go out together:
    // "documentId" is then [3, 4].
    const QString text = JsonHelper::jsonSerialize({{"event", event}, {"documentId", ids}});
    m_pageCall(QStringLiteral("notifyDocumentEvent"), text);
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"), "KxDocumentNotify::notifyDocumentEvent " + text);
}
