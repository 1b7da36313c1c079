/*
 * Turns document notices into two signals: one when the active presentation changes between having
 * slides and having none, one for a change of view type. The slide count is read later, from the
 * event loop, and compared with the remembered state, so several notices in a row give at most one
 * signal per change.
 */
#include "zenpando/beautify/singleslide/pages/kxslidesemptynotifyfilter.h"

#include "host/document/application.h"
#include "zenpando/document/base/active_document.h"

namespace beautify_assistant
{

KxSlidesEmptyNotifyFilter::KxSlidesEmptyNotifyFilter(QObject* parent)
    : QObject(parent)
    , m_documents(&DocumentCollection::instance().notices())
    , m_empty(BEAUTIFYDOCUMENT::getActivePresentationSlideCount() == 0)
{
    m_documents.get()->addNotifyFilter(this);
}

KxSlidesEmptyNotifyFilter::~KxSlidesEmptyNotifyFilter()
{
    // The source may be gone before this filter; then there is nothing to leave.
    if (m_documents)
        m_documents.get()->removeNotifyFilter(this);
}

int KxSlidesEmptyNotifyFilter::notify(const ovoNotify& notice)
{
    if (notice.id == NotifyActivated || notice.id == NotifySlideSelection || notice.id == NotifyClosed)
        QMetaObject::invokeMethod(this, &KxSlidesEmptyNotifyFilter::updateSlideState, Qt::QueuedConnection);
    else if (notice.id == NotifyViewTypeChanged)
        emit sigViewTypeChange(notice.value);
    return 1;
}

void KxSlidesEmptyNotifyFilter::updateSlideState()
{
    const bool empty = BEAUTIFYDOCUMENT::getActivePresentationSlideCount() == 0;
    if (std::exchange(m_empty, empty) != empty)
        emit slidesStateChange(empty);
}

} // namespace beautify_assistant
