// The popup in which a widget is shown, at whatever depth; null without one.
#pragma once

#include "host/shell/kpopupwidget.h"

inline KPopupWidget* popupAround(QWidget* widget)
{
    while (widget && !qobject_cast<KPopupWidget*>(widget))
        widget = widget->parentWidget();
    return static_cast<KPopupWidget*>(widget);
}
