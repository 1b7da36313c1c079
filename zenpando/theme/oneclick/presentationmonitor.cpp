/*
 * Listens to the notices of one presentation at a time and emits a signal when that one closes.
 */
#include "zenpando/theme/oneclick/presentationmonitor.h"

#include "host/document/presentation.h"

namespace slide_theme
{

PresentationMonitor::~PresentationMonitor()
{
    setPresentation(nullptr);
}

void PresentationMonitor::setPresentation(_Presentation* presentation)
{
    if (presentation == m_presentation)
        return;
    if (m_notices)
        m_notices.get()->removeNotifyFilter(this);
    m_presentation = presentation;
    m_notices = presentation ? &presentation->notices() : nullptr;
    if (m_notices)
        m_notices.get()->addNotifyFilter(this);
}

int PresentationMonitor::notify(const ovoNotify& notice)
{
    if (notice.id != NotifyClosed || !m_notices || notice.source != m_notices.get())
        return 1;
    // The address is taken before the member is cleared, and the filter is removed before the
    // signal, so a presentation that a slot sets in reply stays set.
    const auto address = reinterpret_cast<std::uintptr_t>(m_presentation);
    setPresentation(nullptr);
    emit destroyed(address);
    return 1;
}

} // namespace slide_theme
