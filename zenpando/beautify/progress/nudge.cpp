#include "zenpando/beautify/progress/nudge.h"

#include "host/shell/skinned.h"

#include <QPropertyAnimation>
#include <QSequentialAnimationGroup>
#include <QWidget>

#include <cstring>

QSequentialAnimationGroup* nudgeWindow(QWidget& window)
{
    constexpr int Distance = 120;
    auto* group = new QSequentialAnimationGroup(&window);
    const auto addMove = [&](QPoint from, QPoint to, int ms, const QEasingCurve& curve) {
        auto* animation = new QPropertyAnimation(&window, "pos", group);
        animation->setStartValue(from);
        animation->setEndValue(to);
        animation->setDuration(ms);
        animation->setEasingCurve(curve);
        group->addAnimation(animation);
    };
    QEasingCurve spring(QEasingCurve::OutElastic);
    spring.setOvershoot(10);
    spring.setAmplitude(1);
    spring.setPeriod(0.3);
    const QPoint aside = window.pos() + QPoint(scaled(Distance), 0);
    addMove(window.pos(), aside, 200, QEasingCurve::OutCubic);
    addMove(aside, window.pos(), 600, spring);
    group->start(QAbstractAnimation::DeleteWhenStopped);
    return group;
}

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
