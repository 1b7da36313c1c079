/*
 * Sends a mouse press to the button of a visible bubble and expects the bubble to be gone.
 */
#include "zenpando/effects/animation/ui/ribbonbubble.h"

#include "host/testing/testruntime.h"

#include <QApplication>
#include <QMouseEvent>

#include <gtest/gtest.h>

TEST(RibbonBubbles, giveWayToWhatTheirButtonOpens)
{
    testApplication();
    QWidget window;
    auto* button = new QWidget(&window);
    window.show();
    // A QPointer, since a closed bubble deletes itself: both hidden and deleted count as gone.
    const QPointer<QWidget> bubble = new RibbonBubble(button, &window, {100, 60});
    bubble->show();
    QMouseEvent press(QEvent::MouseButtonPress, {}, Qt::LeftButton, Qt::LeftButton, {});
    QApplication::sendEvent(button, &press);
    EXPECT_FALSE(bubble && bubble->isVisible());
}
