/*
 * Checks that texts which shrink to fit get room instead of smaller letters or pressed lines when
 * their look changes. Frames are cut to the measured words, so the change surely leaves too little
 * space, and a neighbour or a line of the layout limits where they may grow. Most tests create
 * TextsInRoom before the change and call keep() within a step afterwards; one goes through
 * SlideMemory instead. Both the shape's frame and the letters in it are looked at.
 */
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <gtest/gtest.h>

TEST(TextsInRoom, growDownToAirAboveTheLineOfTheirPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(8).trimmed());
    Shape& list = made.lastShape();
    const TextRange text = list.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(24);
    list.textFrame().setAutoSize(FitShrinkText);
    // The frame holds the eight lines with only 10 points to spare in height, so the wider and
    // higher letters that follow can't fit.
    list.setFrame({60, 80, text.boundWidth() + 16, text.boundHeight() + 10});
    const double foot = list.frame().bottom();
    // The line belongs to the layout and isn't among the slide's own shapes; the text must find it
    // by way of its parent page.
    Shape* line = made.on(1).layout()->shapes().addTextBox(60, float(foot) + 40, 300, 20);
    line->textFrame().textRange().setText("The orchard");

    const TextsInRoom before(made.on(1));
    text.font().setName("DejaVu Sans");
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);

    EXPECT_GT(list.frame().bottom(), foot);
    // The room ends 16 points above the words, 10 of air and 6 of gap, so more than 10 are left.
    EXPECT_LT(list.frame().bottom() + 10, BEAUTIFYDOCUMENT::shapeWordBounds(*line).top());
}

TEST(TextsInRoom, emptyLinesAtTheEndPressNoOthersTogetherInANewPlaceholder)
{
    const TestRuntime runtime;
    testApplication();
    // Eight lines of words and the two further breaks make eleven paragraphs, the last three of
    // them empty.
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(8) + "\r\r");
    Shape& list = made.lastShape();
    const TextRange text = list.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(24);
    list.textFrame().setAutoSize(FitNone);
    // 8 / 11 of the height is the share of the lines with words, so just the empty ones run out of
    // the frame.
    list.setFrame({60, 80, 400, text.boundHeight() * 8 / 11 + 10});

    SlideMemory before(made.on(1), SlideMemory::Colors | SlideMemory::Design);
    const auto change = [&] {
        // Fitting comes on within the step, as a new placeholder would bring it. Taken literally,
        // it would squeeze the words for the sake of the empty lines.
        list.textFrame().setAutoSize(FitShrinkText);
        before.add(SlideMemory::Shapes);
        return before.settle();
    };
    ASSERT_EQ(made.tool().change(change), S_OK);
    EXPECT_EQ(list.drawing().textBody()->frameStyle().lineReduction, 0);
    EXPECT_EQ(text.font().size(), 24);
}

TEST(TextsInRoom, twoColumnsGoOnBeginningLevel)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> columns;
    for (const int lines : {8, 3}) {
        made.textBox(QString("Beans by the river\r").repeated(lines).trimmed());
        Shape& column = *columns.emplace_back(&made.lastShape());
        const TextRange text = column.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(24);
        column.textFrame().setAutoSize(FitShrinkText);
        // The second column has three lines in a frame as high as that for eight. It has no need
        // of its own to grow, so only its neighbour can make it rise.
        const double height = lines == 8 ? text.boundHeight() + 10 : columns.front()->height();
        column.setFrame({lines == 8 ? 60.0 : 500.0, 120, text.boundWidth() + 16, height});
    }
    // With the gap of 6 points, a picture 8 points below leaves the first column just 2 to grow
    // down, and the rest has to come from above.
    made.picture(plainImage(Qt::darkGreen)).at(60, columns.front()->frame().bottom() + 8, 400, 60);

    const TextsInRoom before(made.on(1));
    for (const Shape* column : columns)
        column->textFrame().textRange().font().setName("DejaVu Sans");
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);

    EXPECT_LT(columns[0]->top(), 120);
    // Exactly equal, since the second column takes over the top of the first.
    EXPECT_EQ(columns[1]->top(), columns[0]->top());
}

TEST(TextsInRoom, aTitleAtTheRightGrowsToTheLeft)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    TextRange text = title.textFrame().textRange();
    text.setText("Beans by the river");
    text.font().setName("Carlito");
    text.font().setSize(60);
    text.paragraphFormat().setAlignment(AlignRight);
    title.textFrame().setAutoSize(FitShrinkText);
    // The frame's middle is at x = 508 whatever the font's width. Being aligned to the right, the
    // title must still hold its right edge and not be taken for a centred one.
    title.setFrame({500 - text.boundWidth() / 2, 200, text.boundWidth() + 16, 90});
    const double right = title.frame().right();

    const TextsInRoom before(made.on(1));
    text.font().setName("DejaVu Sans");
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);

    // Both belong together: a frame that stayed put would keep the edge as well, but with a broken
    // or shrunken line.
    EXPECT_EQ(text.lineCount(), 1);
    EXPECT_NEAR(title.frame().right(), right, 0.1);
}

TEST(TextsInRoom, linesStandAsCloseAsTheyDidWhereALookHasTooMuchAirForThem)
{
    const TestRuntime runtime;
    testApplication();
    // At 24 only the spacing changes; at 32 the look's letters are larger as well, and the air
    // that is given back must not go into them.
    for (const float size : {24.0F, 32.0F}) { // of the look's letters
        Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(8).trimmed());
        Shape& list = made.lastShape();
        const TextRange text = list.textFrame().textRange();
        text.font().setSize(24);
        list.textFrame().setAutoSize(FitShrinkText);
        // 40 points are spare, but 12 before the paragraphs need more than 80 over eight of them,
        // so the text has to shrink at first.
        list.setFrame({60, 80, 600, text.boundHeight() + 40});
        const QRectF frame = list.frame();
        const double height = text.boundHeight();

        const TextsInRoom before(made.on(1));
        text.font().setSize(size);
        ParagraphFormat format = text.paragraphFormat();
        // With the rule off, the 12 set next are points and not lines.
        format.setRuleBefore(false);
        format.setSpaceBefore(12);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);

        // Giving back the air is enough, so the frame must not grow at all.
        EXPECT_EQ(list.frame(), frame) << size;
        EXPECT_NEAR(text.boundHeight(), height, 10) << size;
    }
}
