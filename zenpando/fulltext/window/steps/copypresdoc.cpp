/*
 * Copies up to five slides in a turn of the event loop and queues itself for the rest: 12 slides
 * take turns of 5, 5 and 2. The first slide that fails ends the run with false, as does a count of
 * zero.
 */
#include "zenpando/fulltext/window/steps/copypresdoc.h"

#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

namespace fulltext_beautify
{

CopyPresDoc::CopyPresDoc(KxDirtyDocument& document, int count, QObject* parent)
    : QObject(parent)
    , m_document(document)
    , m_count(count)
{
}

void CopyPresDoc::copyNext()
{
    constexpr int slidesInOneTurn = 5;
    const auto later = [this](auto next) { QMetaObject::invokeMethod(this, next, Qt::QueuedConnection); };
    for (int i = 0; i < slidesInOneTurn && m_nextIndex < m_count; ++i)
        if (!m_document.dirtySlide(m_nextIndex++))
            return later([this] { emit signCopyDirtyDocFinish(false); });
    if (m_nextIndex < m_count)
        later([this] { copyNext(); });
    else
        later([this] { emit signCopyDirtyDocFinish(m_count > 0); });
}

} // namespace fulltext_beautify
