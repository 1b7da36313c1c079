/*
 * Checks that a gradient's colour is that of its middle stop by position, not by place in the
 * markup.
 */
#include "service/package/theme.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

TEST(Theme, lettersThatShadeOffHaveTheColourOfTheirMiddleInWhateverOrderItIsTold)
{
    const Theme theme(sampleSlide(ShortPoints));
    const char* stops[] = {"<a:gs pos=\"0\"><a:srgbClr val=\"808080\"/></a:gs>",
                           "<a:gs pos=\"40000\"><a:srgbClr val=\"F0F0F0\"/></a:gs>",
                           "<a:gs pos=\"100000\"><a:srgbClr val=\"FFFFFF\"/></a:gs>"};
    // The three rotations put the stop at 40000 second, first and last in turn; each has to give
    // the same colour.
    for (const int first : {0, 1, 2}) {
        pugi::xml_document letters;
        appendMarkup(letters, QString("<a:gradFill><a:gsLst>%1%2%3</a:gsLst></a:gradFill>")
                                  .arg(stops[first], stops[(first + 1) % 3], stops[(first + 2) % 3]));
        EXPECT_EQ(theme.fillIn(letters), QColor("#F0F0F0")) << first;
    }
}
