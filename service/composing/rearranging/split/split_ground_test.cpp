/*
 * Paints small pages of 320 by 180 pixels and asks `SplitGround` for a panel on them. The page's
 * rectangle is the picture's own, so units and pixels are the same and the clearance is 5.76.
 */
#include "service/composing/rearranging/split/split_ground.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(SplitGround, letsNoPanelEndAtABandThatEndsBelowIt)
{
    for (const bool isAcross : {true, false}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(Qt::white);
        // The shorter band covers 100 of the panel's 220 columns, so the panel would stick out
        // beside it and is refused. The painter ends with the statement, before the page is read.
        QPainter(&page).fillRect(0, 150, isAcross ? 320 : 200, 30, Qt::darkBlue);
        const QRectF panel = SplitGround(page, page.rect()).panelFrom({100, 60, 220, 60}, 40, false, true);
        EXPECT_EQ(panel.isEmpty(), !isAcross);
    }
}

TEST(SplitGround, keepsAPanelOffALineThatEndsBelowIt)
{
    for (const bool isAcross : {true, false}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter(&page).fillRect(30, 165, isAcross ? 290 : 170, 2, Qt::darkBlue);
        const QRectF panel = SplitGround(page, page.rect()).panelFrom({180, 60, 140, 60}, 40, false, true);
        // The long line is joined at 165. The short one lies under 20 of 140 columns, less than
        // half, so the panel stops 6 pixels above it, at 159.
        EXPECT_NEAR(panel.bottom(), isAcross ? 165 : 159, 1.1);
    }
}

TEST(SplitGround, leavesMoreAirBelowAHeadlineThanAboveAFooter)
{
    QImage page(320, 180, QImage::Format_RGB32);
    page.fill(Qt::white);
    QPainter painter(&page);
    painter.fillRect(30, 20, 80, 10, Qt::darkBlue);
    painter.fillRect(30, 165, 80, 4, Qt::darkBlue);
    const QRectF panel = SplitGround(page, page.rect()).panelFrom({0, 80, 140, 40}, 0);
    // Above, 1.5 times the clearance gives 9 pixels, below it is 6, and 9 is more than 1.3 times
    // 6.
    EXPECT_GT(panel.top() - 30, 1.3 * (165 - panel.bottom()));
    EXPECT_GT(165 - panel.bottom(), 4);
}
