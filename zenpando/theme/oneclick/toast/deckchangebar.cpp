/*
 * Shows a bar during a long change that runs in a loop over slides and asks goesOn between them.
 * Early calls only look at the clock; the bar appears after 300 ms, if no more than 80 percent is
 * done by then. From there on a call updates the bar and lets events pass, at most once in 50 ms,
 * and this is when the user's stop can arrive.
 */
#include "zenpando/theme/oneclick/toast/deckchangebar.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/document/base/passing_events.h"
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"
#include "zenpando/web/utils/host_access.h"

namespace slide_theme
{

DeckChangeBar::DeckChangeBar(_Presentation& presentation, const QString& name)
    : m_presentation(presentation)
    , m_name(name)
{
    m_time.start();
}

DeckChangeBar::~DeckChangeBar()
{
    if (m_bar)
        m_bar->accept();
}

bool DeckChangeBar::goesOn(double share)
{
    constexpr int wait = 300; // milliseconds
    constexpr int turn = 50;
    constexpr double nearlyDone = 0.8;
    // m_lastTurn becomes valid with the first update, so until then there is no bar, and a missing
    // one must not be read as a stop.
    if (!m_lastTurn.isValid()) {
        if (m_time.elapsed() < wait || share > nearlyDone || !currentMainWindow())
            return true;
        m_operation.emplace(kxApp ? kxApp->coreApplication() : nullptr, kxApp ? kxApp->deferredEvents() : nullptr);
        m_bar = new ThemeToastQWidget(&m_presentation, currentMainWindow());
        m_bar->setStatus(ThemeToastStatus::Progress);
        m_bar->progressView().setText(m_name);
        m_bar->show();
    } else if (isStopped() || m_lastTurn.elapsed() < turn) {
        return !isStopped();
    }
    ThemeToastProgress& progress = m_bar->progressView();
    // The view takes a difference: at a share of 0.5 with the bar at 30, it adds 50 - 30 = 20.
    progress.addPercent(int(100 * share) - progress.percent());
    // The bar may be gone after this, so its state is read again below; progress must not be used
    // past this point.
    const bool isOpen = BEAUTIFYDOCUMENT::letEventsPass(m_presentation, m_bar);
    m_lastTurn.start();
    return isOpen && !isStopped();
}

bool DeckChangeBar::isStopped() const
{
    return !m_bar || m_bar->status() != ThemeToastStatus::Progress;
}

} // namespace slide_theme
