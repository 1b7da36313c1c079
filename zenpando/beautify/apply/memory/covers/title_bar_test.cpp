#include "zenpando/beautify/apply/memory/covers/title_bar.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(TitleBar, leavesItsColourToATitleThatIsAsSmallAsTheText)
{
    enum Change { BarGoes, BarStays, GoesFromALargeTitle };
    for (const Change change : {BarGoes, BarStays, GoesFromALargeTitle}) {
        Deck made = deck().slide(LayoutObject);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("What are they?");
        title.setFrame({60, 20, 500, 50});
        Font font = title.textFrame().textRange().font();
        font.setSize(change == GoesFromALargeTitle ? 44 : 24);
        Shape* bar = made.on(1).layout()->shapes().addShape("rect", 0, 20, 600, 50);
        bar->setFill(drawing::Fill::solid(Color::fromRgb(0xFFF2C02C)));

        const TitleBar before(made.on(1));
        if (change != BarStays)
            bar->remove();
        ASSERT_EQ(made.tool().change([&] { return before.follow(made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(font.color().getScheme() == Color::Accent1, change == BarGoes) << change;
    }
}
