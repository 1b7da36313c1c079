#include "zenpando/theme/oneclick/toast/themetoasteventfilter.h"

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
}

// Each event of the user's reaches one window, but any number of its widgets.
bool ThemeToastEventFilter::eventFilter(QObject* watched, QEvent* event)
{
    const bool isUsers =
        event->type() == QEvent::KeyPress || event->type() == QEvent::Wheel || event->type() == QEvent::FocusIn;
    if (!isUsers || !watched->isWindowType())
        return false;
    int upwards = 0;
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent*>(event)->key();
        upwards = (key == Qt::Key_Up) - (key == Qt::Key_Down);
    } else if (event->type() == QEvent::Wheel) {
        upwards = static_cast<QWheelEvent*>(event)->angleDelta().y();
    } else if (watched != static_cast<QWidget*>(parent())->windowHandle()) {
        emit sigActivationChanged(QGuiApplication::mouseButtons().testFlag(Qt::LeftButton));
    }
    if (upwards > 0)
        emit pageUpSignal();
    else if (upwards < 0)
        emit pageDownSignal();
    return false;
}

} // namespace slide_theme
