/*
 * Gives a list another face through changeLook and looks at whether its bullet has got Arial. With
 * a room of one letter size before the words it must, with two it must keep what it has.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(MarkWidths, aDotTouchesNoWordsInAnotherFace)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [room, isTight] : {std::pair(1.0, true), {2.0, false}}) { // in sizes of the letters
        Deck made = deck().slide(LayoutBlank).textBox("Apples").at(20, 20, 400, 60);
        TextRange words = made.lastShape().textFrame().textRange();
        words.font().setName("Liberation Sans");
        words.font().setSize(20);
        text::PropertySet marks(text::PropertySet::Kind::Paragraph);
        marks.setBulletKind(BulletCharacter);
        marks.set(text::BulletCharacterProperty, 0x2022);
        marks.set(text::BulletFontFollows, 1);
        // With 0 the size below counts, and the dot is measured at 150 percent of its letters.
        marks.set(text::BulletSizeFollows, 0);
        marks.set(text::BulletSize, 150);
        // Letters of 20 points are 400 in these units. A room of 2 gives indents of 800 and -800:
        // the dot stands at the edge and the words begin two sizes further in.
        marks.set(text::LeftIndent, int(room * 400));
        marks.set(text::FirstLineIndent, int(-room * 400));
        text::TextBody& body = *made.lastShape().drawing().textBody();
        body.apply(marks, 0, body.length());

        const auto change = [&] { return words.font().setName("Carlito"); };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
        EXPECT_EQ(body.paragraphProperties(0).text(text::BulletFont) == "Arial", isTight) << room;
    }
}
