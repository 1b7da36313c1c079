// A popup that shows a page. Only one is open at a time.
#pragma once

#include "host/shell/kpopupwidget.h"

class KPopupCefWidget : public KPopupWidget
{
    Q_OBJECT

public:
    explicit KPopupCefWidget(QWidget* owner); // closes the one before

    static bool hasPopupWidget();
    static void closeActivePopupWidget();
    // The press on a popup's own button closes it before the button hears of it, which must not open it again.
    static bool hasJustClosed();
};

using KCefPopupWidgetExTr = KPopupCefWidget;
