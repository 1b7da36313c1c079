#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include <QPainter>

#include <gtest/gtest.h>

using theme_color::losesInk;

TEST(SeenParts, inkIsLostInTheDarkUnlessItIsTheOutlineOfSomethingBright)
{
    constexpr QRgb white = 0xFFFFFFFF, navy = 0xFF101830;
    enum { Alone, InAPaleRim, AroundSomethingBright, BesideIt };
    for (const auto& [kind, isLost] :
         {std::pair(Alone, true), {InAPaleRim, true}, {AroundSomethingBright, false}, {BesideIt, true}}) {
        QImage drawing(400, 300, QImage::Format_ARGB32);
        drawing.fill(Qt::transparent);
        QPainter painter(&drawing);
        if (kind == AroundSomethingBright || kind == BesideIt) {
            painter.fillRect(95, 95, 210, 110, Qt::black);
            painter.fillRect(100, 100, 200, 100, QColor(0xFFF0A0));
        }
        for (int letter = 0; letter < 6 && kind != AroundSomethingBright; ++letter) {
            const QRect place(100 + 20 * letter, 215, 8, 20);
            if (kind == InAPaleRim)
                painter.fillRect(place.adjusted(-1, -1, 1, 1), QColor(0xD0D8E8));
            painter.fillRect(place, QColor(0x102040));
        }
        painter.end();
        EXPECT_EQ(losesInk({drawing, white}, {drawing, navy}), isLost) << kind;
    }
}
