/*
 * Checks the marks of lists after a change made through changeLook(), which takes the slide, what
 * is to be remembered and a callback that does the change. Numbered marks are read back as
 * properties of their paragraphs, picture marks as the pixels and digest of their image. The cases
 * cover picked colours, marks that follow their words, a gradient behind a list and pictures drawn
 * on white.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <QPainter>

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
    // Two blue marks share one colour without a meaning and go to the accent. Blue beside violet
    // is several colours, and red speaks for itself even when it is the only one, so both of these
    // stay.
    for (const Case& one : {Case{{blue, blue}, true}, Case{{blue, violet}, false}, Case{{red, red}, false}}) {
        Deck made = deck().slide();
        Shape* list = made.on(1).shapes().addTextBox(100, 100, 400, 200);
        list->textFrame().textRange().setText("Harbour\rMarket");
        text::TextBody& body = *list->drawing().textBody();
        for (int number = 0; number < 2; ++number) {
            text::PropertySet look(text::PropertySet::Kind::Paragraph);
            look.setBulletKind(BulletNumbered);
            look.put(text::BulletColor, Color::fromRgb(one.colors[size_t(number)]));
            // Needed for the colour to count as picked: with the flag at 1 the mark would take the
            // colour of its words.
            look.put(text::BulletColorFollows, 0);
            body.apply(look, body.paragraph(number).start, body.paragraph(number).length);
        }

        // The callback changes nothing, so a mark in the accent afterwards can only have got it
        // from the memory.
        ASSERT_EQ(
            made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Colors, [] { return S_OK; }); }),
            S_OK);

        for (int number = 0; number < 2; ++number) {
            const Color now = body.paragraphProperties(body.paragraph(number).start).value<Color>(text::BulletColor);
            EXPECT_EQ(now, one.follows ? Color(Color::Accent1) : Color::fromRgb(one.colors[size_t(number)]));
        }
    }
}

TEST(ListMarks, goOnFollowingWordsInSeveralColours)
{
    const TestRuntime runtime;
    testApplication();
    // Green makes two colours in the list, the second value repeats the blue of the first
    // paragraph and leaves just one.
    for (const QRgb second : {0xFF1E7B34, 0xFF0060C0}) {
        Deck made = deck().slide().textBox("Blue: ready\rGreen: open").at(60, 120, 600, 200);
        text::TextBody& body = *made.lastShape().drawing().textBody();
        TextRange words = made.lastShape().textFrame().textRange();
        words.characters(0, 5).font().setColor(Color::fromRgb(0xFF0060C0));
        // "Blue: ready" has 11 letters and the paragraph break is at 11, so "Green:" starts at 12.
        // Both coloured pieces open their paragraph, and the first letters are what a mark takes
        // its colour from.
        words.characters(12, 6).font().setColor(Color::fromRgb(second));
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.setBulletKind(BulletNumbered);
        body.apply(look, 0, body.length());
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                text::PropertySet ofDesign(text::PropertySet::Kind::Paragraph);
                ofDesign.put(text::BulletColor, Color(Color::Accent2));
                // The new design takes the marks away from their words. They must be handed back
                // where the words had two colours, and stay with the design where they had one.
                ofDesign.put(text::BulletColorFollows, 0);
                body.apply(ofDesign, 0, body.length());
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows) == 1, second != 0xFF0060C0);
    }
}

TEST(ListMarks, allFollowTheirWordsOnAGradientInWhichSomeWouldSink)
{
    const TestRuntime runtime;
    testApplication();
    // At 90 degrees the gradient runs downwards, from the first colour at 0 to the second at 1.
    const auto fadingFrom = [](QRgb top, QRgb bottom) {
        return drawing::Fill::gradient({{Color::fromRgb(top), 0}, {Color::fromRgb(bottom), 1}},
                                       drawing::PositiveFixedAngle::fromDegrees(90));
    };
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(fadingFrom(0xFF3090C0, 0xFF104070));
    Shape& list = made.textBox("Apples\rPears\rPlums\rQuinces").at(60, 120, 600, 400).lastShape();
    // Large letters spread the four paragraphs over the height of the slide, so that their marks
    // stand on different parts of the gradient.
    list.textFrame().textRange().font().setSize(60);
    list.textFrame().textRange().font().setColor(white);
    text::TextBody& body = *list.drawing().textBody();
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    look.put(text::BulletColor, white);
    look.put(text::BulletColorFollows, 0);
    body.apply(look, 0, body.length());

    ASSERT_EQ(made.tool().change([&] {
        // The new background is pale pink at the top, where white marks nearly vanish, and a
        // strong red at the bottom, where they still show.
        return changeLook({&slide}, SlideMemory::Scheme,
                          [&] { return slide.background().item(1)->setFill(fadingFrom(0xFFFFD9EE, 0xFFD64455)); });
    }),
              S_OK);

    // Each paragraph is checked, also the lower ones, for a list with some marks in white and some
    // like their words would look broken.
    for (int number = 0; number < body.paragraphCount(); ++number)
        EXPECT_EQ(body.paragraphProperties(body.paragraph(number).start).get(text::BulletColorFollows), 1) << number;
}

TEST(ListMarks, drawnOnWhiteStandInNoBoxesOnADarkPage)
{
    QImage sun = plainImage(Qt::white, 40, 40);
    // The painter is a temporary and ends with this statement, so the image is finished before it
    // is made into a picture. A white margin of 10 pixels stays around the square.
    QPainter(&sun).fillRect(10, 10, 20, 20, QColor(0xF0A030));
    Deck made = deck().slide().textBox("Harbour");
    text::TextBody& body = *made.lastShape().drawing().textBody();
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    const drawing::Blip own(drawing::PictureAtom::fromImage(sun));
    look.put(text::BulletPicture, own);
    body.apply(look, 0, body.length());
    // Reads the picture anew at each call, because a change of look may put another one in its
    // place.
    const auto shown = [&] { return body.paragraphProperties(0).value<drawing::Blip>(text::BulletPicture).blipAtom(); };
    _Master& master = made.designs().item(1)->master();
    // Dark comes first, so that the light round has to undo something.
    for (const bool isDark : {true, false}) {
        const drawing::SchemeColorMapping colors =
            isDark ? drawing::SchemeColorMapping::dark() : drawing::SchemeColorMapping();
        ASSERT_EQ(made.tool().change([&] {
            // The mapping is changed on the master, so the slide turns dark without being touched
            // itself.
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return master.setColorMapping(colors); });
        }),
                  S_OK);
        // The pixel at 2, 2 lies in the white margin: it must be clear on the dark page and opaque
        // again on the light one.
        EXPECT_EQ(qAlpha(shown()->image().toImage().pixel(2, 2)), isDark ? 0 : 255);
        // Equal digests show that the original picture itself is back, not a copy with its white
        // painted in again.
        EXPECT_EQ(shown()->digest() == own.blipAtom()->digest(), !isDark);
    }
}
