/*
 * Sets up a frameless tool window of fixed size that takes no focus, with room around it for a
 * shadow. It answers tooltip events itself, to place the tip beside the button.
 */
#include "zenpando/textbox/outline/kxpandoselectoutlinebutton.h"

#include "host/shell/widgets/compositing.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QHelpEvent>
#include <QToolTip>

KxPandoSelectOutlineButton::KxPandoSelectOutlineButton(QWidget* parent)
    : KQuickHelpShadowButton(parent)
{
    const double width = 35, height = 26, shadow = 4, radius = 6;
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint | Qt::WindowDoesNotAcceptFocus);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setFocusPolicy(Qt::NoFocus);
    // The face of 35 by 26 gets 4 on each side for the shadow: 43 by 34 before scaling.
    setFixedSize(KQUARXStyle::dpiScaledSize({width + 2 * shadow, height + 2 * shadow}).toSize());
    const int around = int(KQUARXStyle::dpiScaled(shadow));
    cutOffShadow(*this, {around, around, around, around}, KQUARXStyle::dpiScaled(radius));
    setProperty("qtspyName", QStringLiteral("SelectOutline"));
}

bool KxPandoSelectOutlineButton::event(QEvent* event)
{
    // Without a default command there is no text to show, and the base class gets the event.
    if (event->type() == QEvent::ToolTip && getDefaultCommand()) {
        const int beside = int(KQUARXStyle::dpiScaled(5));
        QToolTip::showText(mapToGlobal(QPoint(width() + beside, 0)), getDefaultCommand()->customTip(), this);
        return true;
    }
    return KQuickHelpShadowButton::event(event);
}
