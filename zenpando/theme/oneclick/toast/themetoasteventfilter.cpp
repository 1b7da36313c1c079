/*
 * Turns input from anywhere in the application into three signals: page up, page down and another
 * window activated. Input comes in on two ways, as raw X button presses and as Qt events, and both
 * ways end in the same signals. Neither filter holds any state between events.
 */
#include "zenpando/theme/oneclick/toast/themetoasteventfilter.h"

#include "zenpando/beautify/progress/nudge.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>
#include <QWindow>

namespace slide_theme
{

ThemeToastEventFilter::ThemeToastEventFilter(QWidget* parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
    qApp->installNativeEventFilter(this);
}

// What happens on windows behind the bar.
bool ThemeToastEventFilter::nativeEventFilter(const QByteArray& eventType, void* message, long*)
{
    if (eventType != "xcb_generic_event_t" || !message)
        return false;
    const std::optional<ButtonPress> press = readButtonPress(static_cast<const char*>(message));
    // A press on the bar itself is no press behind it. internalWinId() does not create a native
    // window, as winId() would.
    if (!press || press->window == static_cast<QWidget*>(parent())->internalWinId())
        return false;
    if (press->button == ButtonPress::WheelUp)
        emit pageUpSignal();
    else if (press->button == ButtonPress::WheelDown)
        emit pageDownSignal();
    else
        emit sigActivationChanged(true);
    return false;
}

// Each event of the user's reaches one window, but any number of its widgets.
bool ThemeToastEventFilter::eventFilter(QObject* watched, QEvent* event)
{
    const bool isUsers =
        event->type() == QEvent::KeyPress || event->type() == QEvent::Wheel || event->type() == QEvent::FocusIn;
    // True for a QWindow only, not for a top-level QWidget.
    if (!isUsers || !watched->isWindowType())
        return false;
    int upwards = 0;
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent*>(event)->key();
        // Up gives 1, Down gives -1, and other keys give 0, which sends no signal.
        upwards = (key == Qt::Key_Up) - (key == Qt::Key_Down);
    } else if (event->type() == QEvent::Wheel) {
        upwards = static_cast<QWheelEvent*>(event)->angleDelta().y();
    } else if (watched != static_cast<QWidget*>(parent())->windowHandle()) {
        // A left button still held down tells a click from a change of focus by keyboard.
        emit sigActivationChanged(QGuiApplication::mouseButtons().testFlag(Qt::LeftButton));
    }
    if (upwards > 0)
        emit pageUpSignal();
    else if (upwards < 0)
        emit pageDownSignal();
    return false;
}

} // namespace slide_theme
