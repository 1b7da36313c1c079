/*
 * Swings a window right by the scaled distance in 200 ms and back on an elastic curve in 600 ms,
 * with both places fixed at the call.
 */
#include "zenpando/beautify/progress/nudge.h"

#include "host/shell/widgets/skinned.h"

#include <QPropertyAnimation>
#include <QSequentialAnimationGroup>
#include <QWidget>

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
    // The group deletes itself after 800 ms, so a caller that keeps the result needs a QPointer.
    // As a child of the window it also goes when the window does.
    group->start(QAbstractAnimation::DeleteWhenStopped);
    return group;
}
