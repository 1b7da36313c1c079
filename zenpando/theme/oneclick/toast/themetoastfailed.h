// What the bar shows after a failure.
#pragma once

#include "zenpando/theme/oneclick/toast/themetoastview.h"

namespace slide_theme
{

class ThemeToastFailed : public ThemeToastView
{
    Q_OBJECT

public:
    explicit ThemeToastFailed(QWidget* parent);

signals:
    void retryClicked();
    void closeClicked();
};

} // namespace slide_theme
