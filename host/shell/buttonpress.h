// Presses of mouse buttons as the X server tells them.
#pragma once

#include <QAbstractNativeEventFilter>

#include <optional>

// A modal window keeps presses on other windows from the toolkit; they show only in the X server's own events, as a
// core event or as one of the input extension.
struct ButtonPress {
    enum : int { WheelUp = 4, WheelDown = 5 };
    quint32 window = 0;
    int button = 0;
};
std::optional<ButtonPress> readButtonPress(const char* event); // nothing for other events

// A click on a blocked window takes the keyboard from the modal one, for good with some window managers: gives it back.
// The X of a blocked window does what Esc does in the modal one.
class ModalKeyboard : public QAbstractNativeEventFilter
{
public:
    bool nativeEventFilter(const QByteArray& eventType, void* message, long* result) override;
};
