/*
 * Sets up slides whose text has little room to spare, gives it other letters and checks how
 * TextPlaces answers. The last three tests measure the words first, so that the foot or a
 * neighbour stands at a known distance whatever the font's metrics are. TextPlaces is created
 * before the letters change, since it has to note the old places, and keep() then runs inside a
 * step of the transaction tool. The size that is left tells whether the text had to give way.
 */
#include "zenpando/beautify/apply/memory/words/text_places.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(TextPlaces, aCaptionHasTheRoomBesideATipOfATriangle)
{
    const TestRuntime runtime;
    testApplication();
    for (const char* form : {"triangle", "rect"}) {
        Deck made = deck().slide().textBox("smother it: foam, gas, a wet blanket");
        Shape& caption = made.lastShape();
        const TextRange text = caption.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(16);
        text.paragraphFormat().setAlignment(AlignCenter);
        caption.textFrame().setAutoSize(FitNone);
        // The caption reaches 30 points into the form's frame, from 370 to 400. Down to y = 190 a
        // triangle with its tip in the middle is at most 90 points wide and ends near x = 295,
        // clear of the caption, while a rectangle runs on to 400.
        caption.setFrame({370, 140, 180, 50});
        made.on(1)
            .shapes()
            .addShape(form, 100, 100, 300, 300)
            ->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Accent1)));

        const TextPlaces before(made.on(1));
        text.font().setName("DejaVu Sans");
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.font().size() == 16, form == QString("triangle")) << form;
    }
}

TEST(TextPlaces, noLineComesCloseToTheFootOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QStringLiteral("Apples\r").repeated(20) + "Pears").at(60, 40, 600, 400);
    Shape& list = made.lastShape();
    const TextRange text = list.textFrame().textRange();
    text.font().setSize(16);
    const auto foot = [&] { return BEAUTIFYDOCUMENT::shapeWordBounds(list).bottom(); };
    // Brings the lower edge of the last word to 522, however high the font's lines are.
    list.setTop(list.top() + float(522 - foot()));

    const TextPlaces before(made.on(1));
    // Half a point is some 3 percent, which over 21 lines moves the foot about ten points down.
    // The two assertions make sure that it lands between 530 and 540 before keep() has to bring it
    // back.
    text.font().setSize(16.5);
    ASSERT_GT(foot(), 530);
    ASSERT_LT(foot(), 540);
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_LT(foot(), 530);
}

TEST(TextPlaces, aLabelOnItsOwnCardHasItsRoomWhateverLiesBehindTheCard)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isBehind : {true, false}) {
        Deck made = deck().slide().textBox("Ben Nevis, best data of all");
        Shape& label = made.lastShape();
        const TextRange text = label.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(16);
        label.textFrame().setAutoSize(FitNone);
        label.setFrame({400, 100, 260, 50});
        label.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Accent1)));
        const float end = text.boundLeft() + text.boundWidth();
        // The picture begins 2 points behind the words as they are at size 16, so at size 17 they
        // reach into it.
        made.picture(plainImage(Qt::yellow)).at(end + 2, 60, 200, 300);
        // A new picture lies in front of the label. At the back it is hidden by the label's own
        // fill and must not cost the words their size.
        if (isBehind)
            made.lastShape().zOrder(Shape::ToBack);

        const TextPlaces before(made.on(1));
        text.font().setSize(17);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.font().size() == 17, isBehind) << isBehind;
    }
}

TEST(TextPlaces, aTitleInNarrowerLettersStaysBesideThePictureRatherThanShrinking)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({40, 80, 370, 250});
    TextRange words = title.textFrame().textRange();
    words.setText("Down to town, walk by walk");
    words.paragraphFormat().setAlignment(AlignLeft);
    words.font().setName("Liberation Sans");
    words.font().setSize(64);
    // The case needs three lines: narrower letters might let one more word onto a line, which
    // would then run into the picture 4 points away.
    ASSERT_EQ(words.lineCount(), 3);
    made.picture(plainImage(Qt::darkGreen))
        .at(float(BEAUTIFYDOCUMENT::shapeWordBounds(title).right()) + 4, 0, 400, 540);
    const TextPlaces before(made.on(1));
    words.font().setName("Carlito");
    made.tool().change([&] { return before.keep(made.on(1)), S_OK; });
    EXPECT_EQ(words.font().size(), 64);
    EXPECT_EQ(words.lineCount(), 3);
}
