#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

#include <vector>

using drawing::Color;

TEST(ListMarks, followTheLookUnlessTheirColoursSpeak)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF009EDA, violet = 0xFF7030A0, red = 0xFFE02020;
    struct Case {
        std::vector<QRgb> colors;
        bool follows;
    };
    for (const Case& one : {Case{{blue, blue}, true}, Case{{blue, violet}, false}, Case{{red, red}, false}}) {
        Deck made = deck().slide();
        Shape* list = made.on(1).shapes().addTextBox(100, 100, 400, 200);
        list->textFrame().textRange().setText("Harbour\rMarket");
        text::TextBody& body = *list->drawing().textBody();
        for (int number = 0; number < 2; ++number) {
            text::PropertySet look(text::PropertySet::Kind::Paragraph);
            look.setBulletKind(BulletNumbered);
            look.put(text::BulletColor, Color::fromRgb(one.colors[size_t(number)]));
            look.put(text::BulletColorFollows, 0);
            body.apply(look, body.paragraph(number).start, body.paragraph(number).length);
        }

        ASSERT_EQ(
            made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Colors, [] { return S_OK; }); }),
            S_OK);

        for (int number = 0; number < 2; ++number) {
            const Color now = body.paragraphProperties(body.paragraph(number).start).value<Color>(text::BulletColor);
            EXPECT_EQ(now, one.follows ? Color(Color::Accent1) : Color::fromRgb(one.colors[size_t(number)]));
        }
    }
}
