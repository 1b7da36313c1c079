// The bar itself. Whichever way the user closes it, it says stop and then rejected.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/beautify/progress/slidetoast.h"
#include "zenpando/theme/oneclick/toast/themelocker.h"

#include <QElapsedTimer>

#include <optional>

class QSequentialAnimationGroup;
class WandLabel;

namespace slide_theme
{

class ThemeToastFailed;
class ThemeToastProgress;

enum class ThemeToastStatus { None = -1, Progress = 0, Stopped = 2, Failed = 3 };

class ThemeToastQWidget : public SlideToast, public ThemeLocker
{
    Q_OBJECT

public:
    ThemeToastQWidget(_Presentation* presentation, QWidget* parent);
    ~ThemeToastQWidget() override;

    ThemeToastStatus status() const { return m_status; }
    void setStatus(ThemeToastStatus status); // the way from the failure back to the progress is animated
    ThemeToastProgress& progressView() const { return *m_progress; }
    void showFontDownloading();

    void reject() override;
    void done(int result) override;

signals:
    void retryClicked();
    void stop();

private:
    void buildViews();
    void watchUser();
    int widthOf(ThemeToastStatus status) const;
    void showViewOf(ThemeToastStatus status);
    void startTransition();
    void stopTransition();
    void setInTransition(bool isInTransition);
    void shake();

    WandLabel* m_wand;
    ThemeToastProgress* m_progress;
    ThemeToastFailed* m_failed;
    ThemeToastStatus m_status = ThemeToastStatus::None;
    QPointer<QSequentialAnimationGroup> m_transition;
    QElapsedTimer m_lastShake;
    std::optional<OpenWork> m_work; // while it shows progress
};

} // namespace slide_theme
