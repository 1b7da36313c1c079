/*
 * Paints frames, walls, bars and lines on blank pages and compares the sheet that sheetOn() finds
 * with the expected one. Where there is no sheet, the whole page is expected. A dark page with a
 * card of nearly the same colour is tested apart, because it needs the finer thresholds.
 */
#include "service/composing/page/sheet.h"

#include <gtest/gtest.h>

#include <QPainter>

TEST(Sheets, areWhatAFrameOrAWallLeavesOfThePage)
{
    const QRectF page(0, 0, 960, 540);
    // A sheet needs an edge at the left and at the right, and none of its margins may reach a
    // quarter of the page. The band down to 240 exceeds 540 / 4 = 135, so the walls beside it
    // don't make a sheet.
    const struct {
        const char* what;
        QVector<QRectF> art;
        QRectF sheet;
    } cases[] = {
        {"nothing", {}, page},
        {"a band above", {{0, 0, 960, 90}}, page},
        {"a bar at the side", {{0, 0, 120, 540}}, page},
        {"fine lines at both sides", {{60, 0, 3, 540}, {900, 0, 3, 540}}, page},
        {"a frame", {{0, 0, 960, 30}, {0, 0, 30, 540}, {930, 0, 30, 540}, {0, 510, 960, 30}}, {30, 30, 900, 480}},
        {"a frame behind a fine line",
         {{0, 0, 960, 30}, {0, 0, 30, 540}, {930, 0, 30, 540}, {0, 510, 960, 30}, {50, 0, 3, 540}},
         {30, 30, 900, 480}},
        {"walls and a band across the upper half", {{0, 0, 90, 540}, {870, 0, 90, 540}, {0, 0, 960, 240}}, page},
        {"walls at both sides", {{0, 0, 90, 540}, {870, 0, 90, 540}}, {90, 0, 780, 540}},
    };
    QImage shaded(page.size().toSize(), QImage::Format_RGB32);
    // Blue changes by 1 in 4 columns. An edge is sought over six sample pixels, which are 18
    // columns here, so the difference is about 4 or 5 and stays below the usual 20.
    for (int x = 0; x < shaded.width(); ++x)
        for (int y = 0; y < shaded.height(); ++y)
            shaded.setPixelColor(x, y, QColor(30, 60, 160 - std::abs(x - 480) / 4));
    EXPECT_EQ(sheetOn(shaded, page.size()), page);
    for (const auto& one : cases) {
        QImage bare(page.size().toSize(), QImage::Format_RGB32);
        bare.fill(Qt::white);
        QPainter painter(&bare);
        for (const QRectF& art : one.art)
            painter.fillRect(art, QColor("#8090A0"));
        painter.end();
        const QRectF found = sheetOn(bare, page.size());
        // Samples are 320 pixels wide, so one pixel stands for 3 units and the tolerance is little
        // more than that.
        constexpr double near = 4;
        EXPECT_TRUE(found.adjusted(-near, -near, near, near).contains(one.sheet) &&
                    one.sheet.adjusted(-near, -near, near, near).contains(found))
            << one.what;
    }
}

TEST(Sheets, areSeenOnDarkPagesToo)
{
    const QRectF page(0, 0, 960, 540), card(90, 84, 780, 372);
    QImage bare(page.size().toSize(), QImage::Format_RGB32);
    bare.fill(QColor("#202426"));
    QPainter painter(&bare);
    // These stripes differ from the card by only 1 in each channel, too little to be seen even
    // with the threshold of 3.
    for (int y = 330; y < 540; y += 12) // fine art of the page, in nearly the card's colour
        painter.fillRect(0, y, 960, 4, QColor("#2A3134"));
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor("#2B3235"));
    painter.drawRoundedRect(card, 16, 16);
    painter.setBrush(QColor("#FF6655"));
    // The dot sits at the card's corner, outside the inner half of the page along which edges are
    // measured.
    painter.drawEllipse(QPointF(110, 100), 8, 8);
    painter.end();
    const QRectF found = sheetOn(bare, page.size());
    constexpr double near = 4;
    EXPECT_TRUE(found.adjusted(-near, -near, near, near).contains(card));
    EXPECT_TRUE(card.adjusted(-near, -near, near, near).contains(found));
}
