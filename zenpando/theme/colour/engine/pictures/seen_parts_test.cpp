/*
 * Paints small drawings that are readable on white and checks whether losesInk reports them as
 * lost on navy. They stay below 480 pixels, so they are judged at the size in which they are
 * painted.
 */
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include <QPainter>

#include <gtest/gtest.h>

using theme_color::losesInk;

TEST(SeenParts, inkIsLostInTheDarkUnlessItIsTheOutlineOfSomethingBright)
{
    constexpr QRgb white = 0xFFFFFFFF, navy = 0xFF101830;
    enum { Alone, InAPaleRim, AroundSomethingBright, AsAThickOutline, BesideIt };
    for (const auto& [kind, isLost] : {std::pair(Alone, true),
                                       {InAPaleRim, true},
                                       {AroundSomethingBright, false},
                                       {AsAThickOutline, false},
                                       {BesideIt, true}}) {
        // The outline of 30 pixels is wider than the reach of 16 in LightAreas, so it is excused
        // only because the orange field makes the whole box a bright thing. The pale rim is one
        // pixel thick, too thin to count as a light area. Beside the box, the letters stand below
        // a clear gap of 10 rows and form parts of their own.
        QImage drawing(400, 300, QImage::Format_ARGB32);
        drawing.fill(Qt::transparent);
        QPainter painter(&drawing);
        if (kind == AroundSomethingBright || kind == AsAThickOutline || kind == BesideIt) {
            const int outline = kind == AsAThickOutline ? 30 : 5;
            painter.fillRect(QRect(100, 100, 200, 100).adjusted(-outline, -outline, outline, outline), Qt::black);
            painter.fillRect(100, 100, 200, 100, QColor(0xFFA010));
        }
        for (int letter = 0; letter < 6 && kind != AroundSomethingBright && kind != AsAThickOutline; ++letter) {
            const QRect place(100 + 20 * letter, 215, 8, 20);
            if (kind == InAPaleRim)
                painter.fillRect(place.adjusted(-1, -1, 1, 1), QColor(0xD0D8E8));
            painter.fillRect(place, QColor(0x102040));
        }
        painter.end();
        EXPECT_EQ(losesInk({drawing, white}, {drawing, navy}), isLost) << kind;
    }
}

TEST(SeenParts, theDeepShadeOfABrightSignIsSeenInTheDarkAndItsBlackIsNot)
{
    constexpr QRgb white = 0xFFFFFFFF, navy = 0xFF101830;
    // The light blue covers only the upper half, too far from the lower edge to carry the sign
    // alone. The deep blue below has enough chroma to extend the shades down to that edge; the
    // near-black is grey and adds nothing.
    for (const auto& [lowerHalf, isLost] : {std::pair(0x103F91, false), {0x101010, true}}) {
        QImage sign(240, 240, QImage::Format_ARGB32);
        sign.fill(Qt::transparent);
        QPainter painter(&sign);
        painter.fillRect(20, 20, 200, 100, QColor(0x41A5EE));
        painter.fillRect(20, 120, 200, 100, QColor(lowerHalf));
        painter.end();
        EXPECT_EQ(losesInk({sign, white}, {sign, navy}), isLost) << lowerHalf;
    }
}
