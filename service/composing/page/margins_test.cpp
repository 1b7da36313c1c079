#include "service/composing/page/margins.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/reading/samples_test.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(Margins, followTheDecksFramesWhereABarTakesOneSide)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const double width = file.size().width(), left = 100;
    for (const pugi::xml_node shape : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (placeholderKind(shape) == "title")
            setBox(shape, {left - 7.2, 30, width - 50 - left + 14.4, 60});
    QImage bare(file.size().toSize(), QImage::Format_RGB32);
    bare.fill(Qt::white);
    EXPECT_NEAR(Margins(file, bare, file.size()).endFrom(left), width - left, 0.1);
    QPainter(&bare).fillRect(QRectF(0, 0, 50, bare.height()), QColor("#102030"));
    EXPECT_NEAR(Margins(file, bare, file.size()).endFrom(left), width - 50, 0.1);
}

TEST(Margins, leaveNoSecondWideOneWhereArtTakesOneSide)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const double width = file.size().width(), left = 0.22 * width, end = width - 60;
    for (const pugi::xml_node shape : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (placeholderKind(shape) == "title")
            setBox(shape, {left - 7.2, 30, end - left + 14.4, 60});
    EXPECT_NEAR(Margins(file, {}, file.size()).endFrom(left), end, 0.1);
}
