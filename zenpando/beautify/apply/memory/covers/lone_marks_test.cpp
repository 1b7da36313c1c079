/*
 * Puts a small mark beside the layout's title place and a band at its foot, then moves the slide's
 * title by several distances. Only the unmoved title keeps the mark; the band stays in every case.
 */
#include "zenpando/beautify/apply/memory/covers/lone_marks.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(LoneMarks, goFromSlidesWhoseWordsStandElsewhere)
{
    for (const QPointF& way : {QPointF(0, 0), {0, 40}, {0, 200}, {300, 0}}) {
        const bool hasHeadline = way.isNull();
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        const CustomLayout& page = *made.on(1).layout();
        const Shape& place = *BEAUTIFYDOCUMENT::titlePlaceholderOf(made.on(1).layout()->shapes());
        const float top = place.top() + 10;
        const int mark = made.on(1).layout()->shapes().addShape("rect", 4, top, 8, 28)->id();
        const int band = made.on(1).layout()->shapes().addShape("rect", 0, 530, 960, 10)->id();
        title.setFrame(place.frame().translated(way));

        ASSERT_EQ(made.tool().change([&] { return removeLoneMarks(made.on(1)); }), hasHeadline ? S_FALSE : S_OK);

        // The same layout object means that the slide wasn't given another one.
        EXPECT_EQ(made.on(1).layout() == &page, hasHeadline);
        const auto isSeen = [&](int id) { return made.on(1).layout()->shapes().findById(id)->visible() != TriFalse; };
        EXPECT_EQ(isSeen(mark), hasHeadline);
        // The band is as wide as the page and so never fits into the strip beside the title.
        EXPECT_TRUE(isSeen(band));
    }
}
