/*
 * Puts labels on two covers, left-aligned on the former and centred on the present one, and runs
 * alignLabelsAgain between them. One left edge is expected only where the words and their places
 * make a column, and it is measured at the words, not at the frames.
 */
#include "zenpando/beautify/apply/memory/covers/column_of_labels.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textframe.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(ColumnOfLabels, beginsAtOneEdgeInTheMiddleOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    // Only the first pair may be aligned: the second has a line without a colon, and in the third
    // the title begins at 100, as the labels do.
    for (const auto& [last, titleLeft] :
         {std::pair("Date: 4 May 2025", 300.0), {"4 May 2025", 300}, {"Date: May 2025", 100}}) {
        const auto cover = [&, &last = last, &titleLeft = titleLeft](int alignment) {
            Deck made = deck().slide(LayoutTitleOnly).textBox("Speaker: Ann Lee").at(100, 300, 760, 30);
            made.shape(1, 1).textFrame().textRange().setText("Harvest");
            made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            made.shape(1, 1).setFrame({titleLeft, 100, 600, 80});
            made.textBox(last).at(100, 330, 760, 30);
            for (const int text : {2, 3})
                made.shape(1, text).textFrame().textRange().paragraphFormat().setAlignment(alignment);
            return made;
        };
        const Deck former = cover(AlignLeft), now = cover(AlignCenter);
        const double start = shapeWordBounds(now.shape(1, 2)).left();
        ASSERT_EQ(now.tool().change([&] { return alignLabelsAgain(former.on(1), now.on(1)), S_OK; }), S_OK);
        const double left = shapeWordBounds(now.shape(1, 2)).left(), below = shapeWordBounds(now.shape(1, 3)).left();
        // Lines left centred begin at different places here, since their lengths differ, so equal
        // edges mean that they were aligned.
        EXPECT_EQ(std::abs(left - below) < 1, QString(last).contains(':') && titleLeft > 100);
        // The column begins at the longer line, while start comes from the first label, so a small
        // difference is allowed.
        EXPECT_NEAR(std::min(left, below), start, 12);
    }
}

TEST(ColumnOfLabels, staysApartWhereTheLookSetsLabelsBesideEachOther)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [&](const QRectF& last, int alignment) {
        Deck made = deck().slide(LayoutTitleOnly).textBox("Speaker: Ann Lee").at(100, 300, 300, 30);
        made.textBox("Date: 4 May 2025").at(last.x(), last.y(), last.width(), last.height());
        for (const int text : {2, 3})
            made.shape(1, text).textFrame().textRange().paragraphFormat().setAlignment(alignment);
        return made;
    };
    // The look has both at a height of 300, which isFilledOrBesideAnother finds; in one column
    // they would lie on each other.
    const Deck former = cover({100, 330, 300, 30}, AlignLeft), now = cover({500, 300, 300, 30}, AlignCenter);
    ASSERT_EQ(now.tool().change([&] { return alignLabelsAgain(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_LT(shapeWordBounds(now.shape(1, 2)).right(), shapeWordBounds(now.shape(1, 3)).left());
}
