#include "host/shell/buttonpress.h"

#include <QApplication>
#include <QTimer>
#include <QWidget>

#include <cstring>

std::optional<ButtonPress> readButtonPress(const char* event)
{
    constexpr quint8 CorePress = 4, ExtensionEvent = 35, TypeBits = 0x7F;
    constexpr int CoreButtonAt = 1, CoreWindowAt = 12;
    constexpr int ExtensionTypeAt = 8, ExtensionButtonAt = 16, ExtensionWindowAt = 24;
    const auto read = [event]<class T>(T value, int at) {
        std::memcpy(&value, event + at, sizeof value);
        return value;
    };
    const quint8 type = read(quint8(), 0) & TypeBits;
    if (type == CorePress)
        return ButtonPress{read(quint32(), CoreWindowAt), read(quint8(), CoreButtonAt)};
    if (type == ExtensionEvent && read(quint16(), ExtensionTypeAt) == CorePress)
        return ButtonPress{read(quint32(), ExtensionWindowAt), int(read(quint32(), ExtensionButtonAt))};
    return std::nullopt;
}

bool ModalKeyboard::nativeEventFilter(const QByteArray& eventType, void* message, long*)
{
    constexpr int untilFocusHasMoved = 50; // ms
    if (eventType != "xcb_generic_event_t" || !message || !QApplication::activeModalWidget() ||
        !readButtonPress(static_cast<const char*>(message)))
        return false;
    QTimer::singleShot(untilFocusHasMoved, qApp, [] {
        QWidget* modal = QApplication::activeModalWidget();
        if (modal && !QApplication::activePopupWidget())
            modal->activateWindow();
    });
    return false;
}
