/*
 * Checks that a long list of wanted faces doesn't keep a deck from being painted, with real
 * painter processes.
 */
#include "service/painting/painters.h"

#include "service/reading/samples_test.h"

#include <QEventLoop>

#include <gtest/gtest.h>

TEST(Painters, paintSlidesWithHoweverManyFaces)
{
    QStringList faces{"Carlito"};
    // Some 50000 characters of names. "Carlito" stands first, so it is among those that take()
    // passes on.
    for (int i = 0; i < 500; ++i)
        faces += QString::number(i).rightJustified(100, 'x');
    Painters painters;
    QVector<PaintedSlide> painted;
    QEventLoop loop;
    painters.paint(
        sampleSlide(ShortPoints).save(), 160,
        [&](const QVector<PaintedSlide>& slides) {
            painted = slides;
            loop.quit();
        },
        faces);
    loop.exec();
    ASSERT_EQ(painted.size(), 1);
    EXPECT_EQ(painted.first().families.value("Carlito").toString(), "Carlito");
}
