/*
 * Links the bar's widget to the signals that the controller of a theme change works with. The
 * user's stop, cancel and retry go out from the widget; commitTrans comes in, closes the bar and
 * opens the task pane. The widget is held by a pointer that is emptied on close, which turns later
 * calls on the bar into no-ops, while the data for the pane is kept apart from it.
 */
#include "zenpando/theme/oneclick/toast/ithemetoast.h"

#include "host/shell/kmainwindow.h"
#include "zenpando/theme/oneclick/changethemetaskpanestatus.h"
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"
#include "zenpando/web/utils/host_access.h"

namespace slide_theme
{

namespace
{

class ThemeToastQt : public IThemeToast
{
public:
    ThemeToastQt(QWidget* parent, _Presentation* presentation)
        : m_widget(new ThemeToastQWidget(presentation, parent))
        , m_paneStatus(mainWindowOf(parent))
    {
        // QDialog emits rejected for reject() but not for accept(), which is why close() doesn't
        // come out as a cancel.
        connect(m_widget, &QDialog::rejected, this, &IThemeToast::cancel);
        connect(m_widget, &ThemeToastQWidget::stop, this, &IThemeToast::stop);
        // The bar goes back to its start before the signal is passed on, so progress that a
        // listener adds at once is counted from there.
        connect(m_widget, &ThemeToastQWidget::retryClicked, this, [this] {
            showProgress();
            emit retryClicked();
        });
        connect(this, &IThemeToast::commitTrans, this, [this] {
            close();
            openPane();
        });
    }

    ~ThemeToastQt() override { ThemeToastQt::close(); }

    void showProgress() override
    {
        if (!m_widget)
            return;
        m_widget->progressView().reset();
        m_widget->setStatus(ThemeToastStatus::Progress);
        m_widget->show();
    }

    void close() override
    {
        // The pointer is emptied before accept() runs, so a slot called from it finds the bar
        // already closed.
        if (m_widget)
            std::exchange(m_widget, nullptr)->accept(); // closing it in any other way is the user's stop
    }

    void addPercent(int increment) override
    {
        // The increment is dropped whole, not cut: at 95 an increment of 4 gives 99, while one of
        // 5 leaves 95.
        if (m_widget && percent() + increment < 100)
            m_widget->progressView().addPercent(increment);
    }

    int percent() const override { return m_widget ? m_widget->progressView().percent() : 0; }

    void showFailed() override
    {
        // A failure that arrives after the user's stop must not replace what the stopped bar
        // shows.
        if (!m_widget || m_widget->status() == ThemeToastStatus::Stopped)
            return;
        m_widget->setStatus(ThemeToastStatus::Failed);
        m_widget->show();
    }

    void showFontDownloading() override
    {
        if (m_widget)
            m_widget->showFontDownloading();
    }

    void setTaskPaneData(const QVariantMap& data) override { m_taskPaneData = data; }
    void setEntrance(const QString& entrance) override { m_entrance = entrance; }
    const QString& entrance() const override { return m_entrance; }

private:
    void openPane()
    {
        // An entrance of "menu" opens the pane as "menu_oneclickapply"; one that already holds the
        // mark opens no pane.
        const QString mark = QStringLiteral("_oneclickapply");
        if (!m_entrance.contains(mark))
            m_paneStatus.openTaskPane(m_entrance + mark, m_taskPaneData, nullptr,
                                      ChangeThemeTaskPaneStatus::WhenShown::Stay);
    }

    QPointer<ThemeToastQWidget> m_widget;
    ChangeThemeTaskPaneStatus m_paneStatus;
    // Only stored until the pane opens, so this and the entrance have to be set before
    // commitTrans.
    QVariantMap m_taskPaneData;
    QString m_entrance;
};

} // namespace

std::unique_ptr<IThemeToast> createThemeToast(QWidget* parent, _Presentation* presentation)
{
    return std::make_unique<ThemeToastQt>(parent, presentation);
}

} // namespace slide_theme
