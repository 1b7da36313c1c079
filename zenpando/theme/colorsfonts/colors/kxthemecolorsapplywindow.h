// The window that tells how far new colours for a deck have come. While it lives, the presentation isn't saved by
// itself.
#pragma once

#include "zenpando/theme/oneclick/toast/themelocker.h"

#include <QObject>
#include <QPointer>

class KDownloadWindow;
class _Presentation;

class KxThemeColorsApplyWindow : public QObject
{
    Q_OBJECT

public:
    // Without a window only the presentation is looked after.
    KxThemeColorsApplyWindow(const _Presentation* presentation, bool showWindow);
    ~KxThemeColorsApplyWindow() override; // closes it

    void showDownloadWindow(); // not during a slide show
    void updateDownloadWindow(int done, int total);
    void showApplyCopyDocWindow(); // nothing can be cancelled any more

signals:
    void cancelApply();

private:
    slide_theme::ThemeLocker m_locker;
    QPointer<KDownloadWindow> m_window;
    const bool m_showsWindow;
};
