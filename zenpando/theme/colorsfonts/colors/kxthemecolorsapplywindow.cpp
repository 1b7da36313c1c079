/*
 * Holds off automatic saving of a presentation while new colours are applied, and shows the
 * progress if asked to. The window comes with showDownloadWindow; without one, the progress calls
 * do nothing. Its cancel signal is passed on as cancelApply.
 */
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsapplywindow.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/host_access.h"

namespace
{
constexpr QSize WindowSize(438, 150);
}

KxThemeColorsApplyWindow::KxThemeColorsApplyWindow(const _Presentation* presentation, bool showWindow)
    : m_locker(presentation)
    , m_showsWindow(showWindow)
{
    m_locker.lockAutoSave();
}

KxThemeColorsApplyWindow::~KxThemeColorsApplyWindow()
{
    if (m_window) {
        // Cut off first, so that closing the window from here can't be reported as a cancel by the
        // user.
        m_window->disconnect(this);
        m_window->closeWindow();
    }
}

void KxThemeColorsApplyWindow::showDownloadWindow()
{
    // A repeated call keeps the window that is there.
    if (!m_showsWindow || m_window || isPandoPlaying())
        return;
    m_window = new KDownloadWindow(currentMainWindow(), PageColorsApply, WindowSize);
    connect(m_window, &KDownloadWindow::cancelDownload, this, &KxThemeColorsApplyWindow::cancelApply);
    m_window->showPage(KDownloadWindow::Page::Download);
}

void KxThemeColorsApplyWindow::updateDownloadWindow(int done, int total)
{
    if (m_window)
        m_window->setDownloadPercent(done, total);
}

void KxThemeColorsApplyWindow::showApplyCopyDocWindow()
{
    if (m_window)
        m_window->showPage(KDownloadWindow::Page::Busy, tr("applying slide, Please wait."));
}
