#include "service/matching/fitting/measure.h"

#include <gtest/gtest.h>

// Else a column of a table that is as wide as its widest word would break it.
TEST(Measure, blanksThatEndNoLineAreAPartOfTheirWord)
{
    Measure measure;
    const Face face{"Liberation Sans", {}, false};
    const double word = measure.of("boss", face).widestWord();
    const Measure::Text &free = measure.of("boss ", face),
                        &held = measure.of(QString("%1boss%1").arg(QChar(QChar::Nbsp)), face);
    EXPECT_DOUBLE_EQ(free.widestWord(), word);
    EXPECT_NEAR(held.widestWord(), word + 2 * (free.width() - word), 1e-9);
}

// As it is painted, else texts run over the foot of their panels.
TEST(Measure, aLineIsAsHighAsItsFaceWantsItWithTheGapBelow)
{
    Measure measure;
    EXPECT_NEAR(measure.of("boss", {"Carlito", {}, false}).lineHeight, 1.22, 0.01);
}
