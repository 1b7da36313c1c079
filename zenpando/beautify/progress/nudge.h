#pragma once

#include <QtGlobal>

#include <optional>

class QSequentialAnimationGroup;
class QWidget;

// A modal window's answer to a click beside it: it swings aside and back. The animation runs, and deletes itself.
QSequentialAnimationGroup* nudgeWindow(QWidget& window);

// A modal window keeps presses on other windows from the toolkit; they show only in the X server's own events, as a
// core event or as one of the input extension.
struct ButtonPress {
    enum : int { WheelUp = 4, WheelDown = 5 };
    quint32 window = 0;
    int button = 0;
};
std::optional<ButtonPress> readButtonPress(const char* event); // nothing for other events
