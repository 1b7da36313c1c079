/*
 * Draws small pages and checks which panels count as hiding their art. Each page is 320 by 180
 * pixels and is given that same size in page units, so rectangles can be read as pixels and 17
 * outlines make a panel hide something.
 */
#include "service/composing/page/pageart.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(PageArt, isHiddenByWhateverCutsWordsOfThePage)
{
    const QRectF text(200, 160, 100, 10);
    QImage page(320, 180, QImage::Format_RGB32);
    page.fill(Qt::white);
    for (int letter = 0; letter < 2; ++letter)
        QPainter(&page).fillRect(210 + 6 * letter, 162, 3, 5, Qt::darkYellow);
    PaintedSlide users;
    users.picture = page;
    const QRectF panel(180, 60, 130, 105);
    EXPECT_TRUE(PageArt(page, users, page.size(), {}, {text}).isHiddenBy(panel));
    // With two pixels taken off each side, the panel ends at row 162, the letters' first. That
    // leaves 8 outlines across and 6 down, and 14 are not more than 16.
    EXPECT_FALSE(PageArt(page, users, page.size(), {}, {}).isHiddenBy(panel)) << "it only touches an ornament";
    EXPECT_FALSE(PageArt(page, users, page.size(), {}, {text}).isHiddenBy(panel.adjusted(0, 0, 0, -10)));
}

TEST(PageArt, runsAlongThePagesEdgesButNotAllOverIt)
{
    for (const bool isFrame : {true, false}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter painter(&page);
        for (int x = 0; x < 320; x += 8)
            for (int y = 0; y < 180; y += 8)
                painter.fillRect(x, y, 4, 4, Qt::darkYellow);
        // The white middle is larger than the inner cells, which span x 64 to 255 and y 36 to 143,
        // so none of them has an outline.
        if (isFrame)
            painter.fillRect(50, 30, 220, 120, Qt::white);
        painter.end();
        PaintedSlide users;
        users.picture = page;
        EXPECT_EQ(PageArt(page, users, page.size(), {}, {}).isHiddenBy({0, 0, 160, 60}), isFrame);
    }
}

TEST(PageArt, mayBeHiddenFurtherWhereItIsAFaintPattern)
{
    const QColor paper("#181830"), faint("#242440"), clear(Qt::white);
    const QRectF former(100, 60, 100, 60), larger(40, 40, 200, 100);
    // The faint ink differs from the paper by 16 at most, which is above 12 but below 32. White
    // differs by 231.
    for (const QColor& ink : {faint, clear}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(paper);
        QPainter(&page).fillRect(50, 80, 180, 6, ink);
        PaintedSlide users;
        users.picture = page;
        QPainter(&users.picture).fillRect(former, Qt::gray);
        const PageArt art(page, users, page.size(), {}, {});
        EXPECT_TRUE(art.isHiddenBy(larger));
        EXPECT_EQ(art.isHiddenBy(larger, former), ink == clear);
    }
}
