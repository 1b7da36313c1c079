/*
 * Turns the progress of a theme change into one percentage and shows it in a download window.
 * createThemeSchedule picks between a schedule that owns such a window and one whose methods do
 * nothing. The percentage has two parts, the steps counted against a total and an extern
 * percentage weighted by the font share; a change to either sends their sum to the window. init
 * has to come before the counting, since nothing is sent while the total is 0.
 */
#include "zenpando/theme/oneclick/ithemeschedule.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/host_access.h"

namespace slide_theme
{

namespace
{

constexpr QSize WindowSize(438, 150);
constexpr int Whole = 100;

class NullThemeSchedule : public IThemeSchedule
{
public:
    bool show(bool) override { return false; }
    bool close() override { return false; }
    void showFailed() override {}
    void setCurrent(qint64) override {}
    void init(qint64, qint64, int) override {}
    void addPercent(int) override {}
    void updateExternPercent(int) override {}
    void switchFontProcess() override {}
};

class ThemeSchedule : public IThemeSchedule
{
public:
    ~ThemeSchedule() override { ThemeSchedule::close(); }

    bool show(bool replacePage) override
    {
        if (m_window)
            return true;
        const int page = replacePage ? PageThemeReplaceDownload : PageThemeDownload;
        m_window = new KDownloadWindow(currentMainWindow(), page, WindowSize);
        connect(m_window, &KDownloadWindow::cancelDownload, this, [this] {
            m_isCancelled = true;
            emit canceled();
        });
        m_window->showPage(KDownloadWindow::Page::Download);
        return true;
    }

    bool close() override
    {
        if (!m_window)
            return false;
        // Disconnected first, so that a cancelDownload sent during the closing isn't passed on as
        // the user's cancel.
        m_window->disconnect(this);
        std::exchange(m_window, nullptr)->closeWindow();
        return true;
    }

    void showFailed() override
    {
        if (!m_window || m_isCancelled)
            return;
        // The schedule lets go of the window here: a later close() returns false and leaves the
        // failure page open, and the window's cancel now only closes the window itself.
        KDownloadWindow* window = std::exchange(m_window, nullptr);
        window->disconnect(this);
        connect(window, &KDownloadWindow::cancelDownload, window, &KDownloadWindow::closeWindow);
        window->showPage(KDownloadWindow::Page::Failed);
    }

    void setCurrent(qint64 value) override
    {
        // A value above the total is dropped, not cut down to it; addPercent cuts its sum first,
        // so its last step still counts.
        if (value > m_total)
            return;
        m_current = value;
        update();
    }

    void init(qint64 current, qint64 total, int fontShare) override
    {
        m_current = current;
        m_total = total;
        m_fontShare = fontShare;
        m_externPercent = 0;
    }

    void addPercent(int delta) override { setCurrent(std::min(m_current + delta, m_total)); }

    void updateExternPercent(int percent) override
    {
        if (percent >= Whole)
            return;
        m_externPercent = percent;
        update();
    }

    void switchFontProcess() override
    {
        if (m_window)
            m_window->sendPageEvent(QStringLiteral("switchFontProcess"));
    }

private:
    void update()
    {
        // With a total of 10, a current value of 5, a font share of 20 and 50 percent of the
        // fonts, this sends 80 * 5 / 10 + 20 * 50 / 100 = 50.
        if (m_total != 0 && m_window)
            m_window->setDownloadPercent(
                (Whole - m_fontShare) * m_current / m_total + m_fontShare * m_externPercent / Whole, Whole);
    }

    QPointer<KDownloadWindow> m_window;
    bool m_isCancelled = false;
    qint64 m_total = 0;
    qint64 m_current = 0;
    int m_fontShare = 0;
    int m_externPercent = 0;
};

} // namespace

std::unique_ptr<IThemeSchedule> createThemeSchedule(int kind)
{
    if (kind == 1 || kind == 2)
        return std::make_unique<NullThemeSchedule>();
    return std::make_unique<ThemeSchedule>();
}

} // namespace slide_theme
