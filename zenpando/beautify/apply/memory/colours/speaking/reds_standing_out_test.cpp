/*
 * Looks which reds and yellows come back after a change of colours, and which give way. The tests
 * paint a slide, repaint part of it or its theme inside a change that the memory watches, and
 * compare the result with the first colours. Several run in rounds with one thing altered, to show
 * both sides of a rule: a colour that stands out stays, while one that the deck is dressed in, or
 * that merely numbers steps, does not.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

namespace
{

constexpr QRgb navy = 0xFF1B3553, red = 0xFFC0322B, paleRed = 0xFFFBE6E1;

Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

} // namespace

// The same red charge and pale red row are tried under navy and under red headings. Beside navy
// they say something and stay; where the title and the table's head are red themselves, they do
// not come back.
TEST(RedsStandingOut, stayUnlessTheDeckIsDressedInRed)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRgb dress : {navy, red}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("The small print");
        title.font().setColor(Color::fromRgb(dress));
        made.textBox("Late charge: 25 each time").at(100, 100, 400, 40);
        // Counted from 1: "Late charge: " has 13 characters, so this is "25 each time", 12 long.
        Font words = made.lastShape().textFrame().textRange().characters(14, 12).font();
        words.setColor(Color::fromRgb(red));
        Table& table = *made.on(1).shapes().addTable(4, 2, 100, 200, 500, 200)->table();
        for (const int column : {1, 2}) {
            table.cell(1, column)->setFill(plain(dress));
            table.cell(3, column)->setFill(plain(paleRed));
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                words.setColor(accent(4));
                for (const int column : {1, 2})
                    table.cell(3, column)->setFill(Fill::solid(accent(4)));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(words.color() == Color::fromRgb(red), dress == navy);
        EXPECT_EQ(table.cell(3, 1)->fill() == plain(paleRed), dress == navy);
    }
}

// The headline and the box share one red, and the change gives them two others. It is not enough
// that both are still red: they have to come back to the one they shared.
TEST(RedsStandingOut, wordsStayAsRedAsTheBoxInTheMiddleOfTheirSlide)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Losses |").at(40, 10, 120, 30).textBox("where they go").at(170, 10, 500, 30);
    Font words = made.lastShape().textFrame().textRange().font();
    words.setColor(Color::fromRgb(red));
    made.shape().text("Losses").at(380, 220, 200, 100).fill(Color::fromRgb(red));
    Shape& box = made.lastShape();
    // One on each side of the red box, from 80 to 330 and from 680 to 930.
    for (const double left : {80, 680})
        made.textBox("On the way to the shops").at(left, 100, 250, 70);
    ASSERT_EQ(made.tool().change([&] {
        // Has to be made before the repainting, to know the colours that `settle` brings back.
        SlideMemory before(made.on(1), SlideMemory::Colors);
        words.setColor(Color::fromRgb(0xFF6D1920)); // as themes do that have a red themselves
        box.setFill(plain(0xFFD43C48));
        return before.settle();
    }),
              S_OK);
    EXPECT_EQ(box.fill(), plain(red));
    EXPECT_EQ(words.color(), Color::fromRgb(red));
}

// Red stays on white and on black, the yellow on black alone, and the blue on white goes. To be
// the one colour in a black and white deck is thus not enough.
TEST(RedsStandingOut, wordsStressedInAPlainDeckStaySo)
{
    constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000, yellow = 0xFFFFE08A, blue = 0xFF1F5FBF;
    const TestRuntime runtime;
    testApplication();
    for (const auto& [page, color, stay] : {std::tuple(white, red, true),
                                            {black, red, true},
                                            {black, yellow, true},
                                            {white, yellow, false},
                                            {white, blue, false}}) {
        Deck made = deck().slide();
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(plain(page));
        made.textBox("The copy that has come down to us by way of Baghdad").at(40, 100, 600, 100);
        // Turns the page's colour over and leaves its alpha: black on white, white on black. With
        // 51 characters against 15 this is the main ink of the slide.
        made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(page ^ 0x00FFFFFF));
        made.textBox("A heap in Egypt").at(40, 300, 600, 60);
        Font words = made.lastShape().textFrame().textRange().font();
        words.setColor(Color::fromRgb(color));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                words.setColor(accent(4));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(words.color().base() == Color::fromRgb(color), stay) << std::hex << page << ' ' << color;
    }
}

// The yellow box comes back as long as the other text is black. Where that text is yellow, too,
// the same fill is a colour of the deck and gives way.
TEST(RedsStandingOut, aCallOutInMarkerYellowGoesOnShoutingUnlessTheDeckIsWrittenInIt)
{
    constexpr QRgb yellow = 0xFFFFFF00, black = 0xFF000000;
    const TestRuntime runtime;
    testApplication();
    for (const QRgb words : {black, yellow}) {
        Deck made = deck().slide();
        made.textBox("Rules of the game").at(40, 40, 300, 40);
        made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(words));
        Shape& callOut = made.shape().at(500, 200, 200, 80).text("This one failed").lastShape();
        callOut.setFill(plain(yellow));
        callOut.textFrame().textRange().font().setColor(Color::fromRgb(black));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return callOut.setFill(plain(navy)); });
        }),
                  S_OK);
        EXPECT_EQ(callOut.fill() == plain(yellow), words == black);
    }
}

TEST(RedsStandingOut, whatAKeyExplainsHasTheColoursOfItsSamples)
{
    constexpr QRgb sand = 0xFFFBE7B8, sky = 0xFFDCE6F0, rose = 0xFFF2B8AE;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> areas, samples;
    for (const QRgb color : {sand, sky, rose}) {
        // Each sample lies 300 below its area, at the same left edge. The areas are 200, 140 and
        // 80 wide, so they do not pass for equal boxes.
        const float place = 40 + 220 * float(areas.size());
        areas.push_back(&made.shape().at(place, 100, 200 - 60 * float(areas.size()), 90).text("Area").lastShape());
        samples.push_back(&made.shape().at(place, 400, 20, 20).lastShape());
        areas.back()->setFill(plain(color));
        samples.back()->setFill(plain(color));
    }
    // The change touches the third pair alone; both its parts must come back, or the key would no
    // longer match.
    Color pale = accent(4);
    pale.setBrightness(0.6);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            areas[2]->setFill(Fill::solid(pale));
            return samples[2]->setFill(Fill::solid(pale));
        });
    }),
              S_OK);
    EXPECT_EQ(areas[2]->fill(), plain(rose));
    EXPECT_EQ(samples[2]->fill(), plain(rose));
}

// Here the theme changes and not the shapes: the last frame and its year would go from red to teal
// with their accent. Both have to keep the red as a fixed colour, the frame no less than the
// figure.
TEST(RedsStandingOut, aFrameGoesWithTheFigureInIt)
{
    constexpr QRgb warning = 0xFFAA2B1E;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Master& master = *made.on(1).master();
    const auto setColors = [&](QRgb ofTexts, QRgb second) {
        drawing::ThemeColorScheme scheme = master.colorScheme();
        scheme.setColor(Color::Dark2, Color::fromRgb(ofTexts));
        scheme.setColor(Color::Accent2, Color::fromRgb(second));
        return master.setColorScheme(scheme);
    };
    ASSERT_EQ(setColors(0xFF465E9C, warning), S_OK);
    // A bar on the master wears the accent as well, and the red has to be kept nevertheless.
    master.shapes().addShape("rect", 0, 530, 960, 10)->setFill(Fill::solid(accent(2)));
    for (int i = 0; i < 4; ++i) {
        const Color color = i < 3 ? Color(Color::Text2) : accent(2);
        Shape& frame = made.shape().at(20 + 230 * float(i), 150, 200, 120).fill(Color(Color::Background1)).lastShape();
        drawing::Outline line = frame.line();
        line.setFill(Fill::solid(color));
        frame.setLine(line);
        made.textBox("19" + QString::number(68 + i)).at(20 + 230 * float(i), 160, 200, 50);
        made.lastShape().textFrame().textRange().font().setColor(color);
    }
    made.textBox("Repairs are needed in the next five years").at(20, 400, 600, 40);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Scheme, [&] { return setColors(0xFF503315, 0xFF008B83); });
    }),
              S_OK);
    // Frames and texts were added in turn, so the fourth pair has the numbers 7 and 8.
    EXPECT_EQ(made.shape(1, 8).textFrame().textRange().font().color(), Color::fromRgb(warning));
    EXPECT_EQ(made.shape(1, 7).line().fill(), Fill::solid(Color::fromRgb(warning)));
}

// In both rounds numbered marks lie on three rooms side by side, and accent 5 turns from red to
// amber. Only their heights differ: at 120, 150 and 180 they belong to a plan and keep the red;
// all at 120 they are steps in a row and do not.
TEST(RedsStandingOut, numbersOnAPlanStayRedUnlikeThoseOfSteps)
{
    constexpr QRgb pale = 0xFFDDE7F5, signal = 0xFFE22146, amber = 0xFFF9BF4B;
    const TestRuntime runtime;
    testApplication();
    for (const bool isPlan : {true, false}) {
        Deck made = deck().slide();
        const auto setFifth = [&](QRgb color) {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            scheme.setColor(Color::Accent5, Color::fromRgb(color));
            return made.on(1).master()->setColorScheme(scheme);
        };
        ASSERT_EQ(setFifth(signal), S_OK);
        for (const float left : {60.f, 240.f, 420.f})
            made.shape("Room").at(left, 100, 180, 200).text("Classroom").fill(Color::fromRgb(pale));
        std::vector<Shape*> numbers;
        for (const float left : {80.f, 260.f, 440.f}) {
            const float down = isPlan ? 30 * float(numbers.size()) : 0;
            made.shape("Number").at(left, 120 + down, 20, 20).fill(accent(5));
            numbers.push_back(&made.text(QString::number(numbers.size() + 1)).lastShape());
        }
        ASSERT_EQ(changeColors(made, [&] { return setFifth(amber); }), S_OK);
        for (const Shape* number : numbers)
            EXPECT_EQ(number->fill() == plain(signal), isPlan);
    }
}
