/*
 * Checks on small painted pages that a colour may fill panels only where the page is bare white or
 * shows that colour as an area, and that the ink of thin ornaments keeps its hue.
 */
#include "service/composing/page/inks.h"

#include <gtest/gtest.h>

#include <QPainter>

TEST(Areas, takeOnlyColoursThatThePageShowsAsOne)
{
    struct Case {
        const char* paper;
        int band; // its height, of 180
        bool mayFill;
    };
    // The cream has a blue of 247, below the 250 of bare white, so it needs the band; 2 rows are a
    // line, 12 an area.
    for (const Case& one : {Case{"#FFFFFF", 0, true}, Case{"#FCFBF7", 0, false}, Case{"#1C2B4A", 0, false},
                            Case{"#1C2B4A", 2, false}, Case{"#1C2B4A", 12, true}, Case{"#FCFBF7", 12, true}}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(QColor(one.paper));
        QPainter(&page).fillRect(0, 120, 320, one.band, QColor("#B8962E"));
        EXPECT_EQ(Inks({}, {960, 540}, page).mayFill("#B8962E"), one.mayFill) << one.paper << ' ' << one.band;
    }
}

TEST(Areas, tellARoseLineThatMeltsIntoItsPageFromAGreyOne)
{
    for (const bool isRose : {true, false}) {
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(QColor("#FAF5E9"));
        QPainter(&page).fillRect(20, 40, 280, 1, QColor(isRose ? "#D2A8A5" : "#AAA8A2"));
        const QColor ornaments = Inks({}, {960, 540}, page).ofOrnaments();
        ASSERT_TRUE(ornaments.isValid());
        // The rose has 42 more red than green, the grey 2, so 40 parts them.
        EXPECT_EQ(ornaments.red() > ornaments.green() + 40, isRose) << ornaments.name().toStdString();
    }
}
