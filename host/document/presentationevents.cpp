/*
 * Tells a listener which slides, masters and layouts are new or have a different model revision
 * since the last look. Change notices queue tellNow, which compares the pages with the stored
 * revisions and reports the differences. Pages that have gone are dropped without a report.
 */
#include "host/document/presentationevents.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/slides.h"

#include <QPointer>

PresentationEvents::PresentationEvents(_Presentation& presentation, IPresentationEvent& listener)
    : m_presentation(presentation)
    , m_life(presentation.transactionTool().life())
    , m_listener(listener)
{
    // Records the starting revisions and discards the result, so existing pages are not reported
    // as new.
    takeChanged();
    m_presentation.addView(this);
    m_presentation.transactionTool().advise(this);
}

PresentationEvents::~PresentationEvents()
{
    if (m_life.expired())
        return;
    m_presentation.removeView(this);
    m_presentation.transactionTool().unadvise(this);
}

// Inside a step there is more to come; its commit tells all at once.
void PresentationEvents::presentationChanged()
{
    if (m_presentation.transactionTool().depth() == 0)
        QMetaObject::invokeMethod(this, &PresentationEvents::tellNow, Qt::QueuedConnection);
}

void PresentationEvents::tellNow()
{
    if (m_life.expired() || m_presentation.isClosed())
        return;
    // The listener may delete this object during pageChanged; the guard then skips m_listener for
    // the remaining pages.
    const QPointer<PresentationEvents> self(this);
    for (SlideBase* page : takeChanged())
        if (self)
            m_listener.pageChanged(*page);
}

std::vector<SlideBase*> PresentationEvents::takeChanged()
{
    const QHash<const SlideBase*, quint64> before = std::exchange(m_revisions, {});
    std::vector<SlideBase*> changed;
    const auto look = [&](SlideBase& page) {
        const quint64 revision = page.part() ? m_presentation.models().revision(*page.part()) : 0;
        m_revisions.insert(&page, revision);
        // A missing key also yields 0, so without contains a new page at revision 0 would go
        // unreported.
        if (!before.contains(&page) || before.value(&page) != revision)
            changed.push_back(&page);
    };
    for (_Slide* slide : m_presentation.slides().range())
        look(*slide);
    // Designs are numbered from 1.
    for (int number = 1; number <= m_presentation.designs().count(); ++number) {
        _Master& master = m_presentation.designs().item(number)->master();
        look(master);
        for (CustomLayout* layout : master.layouts())
            look(*layout);
    }
    return changed;
}
