/*
 * Checks, on a small painted page, that a panel hides page art when it cuts letters within a given
 * text area.
 */
#include "service/composing/pageart.h"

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
    EXPECT_FALSE(PageArt(page, users, page.size(), {}, {}).isHiddenBy(panel)) << "it only touches an ornament";
    // The panel ends at 165, amid letters from 162 to 167; ten less is 155, above the text.
    EXPECT_FALSE(PageArt(page, users, page.size(), {}, {text}).isHiddenBy(panel.adjusted(0, 0, 0, -10)));
}
