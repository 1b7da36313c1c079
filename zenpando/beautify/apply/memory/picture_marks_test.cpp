/*
 * Draws marks on pictures, lets a change of look or theme recolour them, and checks which keep
 * their own colours. The tests play the look themselves by setting new colours inside changeLook
 * or changeColors; whatever is back afterwards was restored by the memory. Three of the four also
 * run a counterexample, in which one detail is missing and the new colour has to stay. The runtime
 * and the application are set up first in each test, before any deck is made.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(PictureMarks, notesKeepTheColourOfTheArrowsThatLeadFromThemToAPicture)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF2060A0);
    // At 150 the picture covers x 150 to 530 and y 150 to 380, so the arrow's end at (400, 300) is
    // on it and its start at y 430 below it. At 560 the picture begins to the right of the whole
    // arrow, which then points at nothing.
    for (const double left : {150, 560}) { // of the picture, at which the arrow ends or doesn't
        Deck made = deck().slide().picture(plainImage(Qt::darkGray)).at(left, 150, 380, 230);
        _Slide& slide = made.on(1);
        Shape& arrow = *slide.shapes().addLine(350, 430, 400, 300);
        drawing::Outline line = arrow.line();
        line.setFill(drawing::Fill::solid(blue));
        line.setWidth(25400);
        arrow.setLine(line);
        made.textBox("It asks for your address").at(14, 460, 190, 50);
        Font note = made.lastShape().textFrame().textRange().font();
        note.setColor(blue);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                note.setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        // Without a picture at the arrow's end the note is ordinary text and keeps the accent that
        // the change gave it.
        EXPECT_EQ(note.color() == blue, left == 150);
    }
}

TEST(PictureMarks, badgesInAThemesRedOnThePagesArtFollowTheNextTheme)
{
    const TestRuntime runtime;
    testApplication();
    const Color red = Color::fromRgb(0xFFD23B47);
    for (const bool isPicked : {true, false}) {
        // The picture fills most of the page from its corner, so it acts as the page's art and not
        // as a picture with marks on it.
        Deck made = deck().slide().picture(plainImage(Qt::white)).at(0, 0, 760, 540);
        _Master& master = *made.on(1).master();
        const auto setAccent = [&](const Color& color) {
            drawing::ThemeColorScheme scheme = master.colorScheme();
            scheme.setColor(Color::Accent1, color);
            return master.setColorScheme(scheme);
        };
        setAccent(red);
        Color paleAccent = accent(1);
        paleAccent.setBrightness(0.35);
        const Color own = isPicked ? red : paleAccent;
        // Dividing the tops by 90 as whole numbers gives 1, 2 and 3, so the badges read 01, 02 and
        // 03 and count as figures.
        for (const float top : {115, 197, 278})
            made.shape().at(475, top, 42, 42).fill(own).text("0" + QString::number(int(top) / 90));
        const Shape& badge = made.lastShape();
        ASSERT_EQ(changeColors(made, [&] { return setAccent(Color::fromRgb(0xFF0B6E99)); }), S_OK);
        // A scheme colour follows the next accent by itself. It would be lost if the badge were
        // taken for a mark and its red fixed, so only the picked red may end as a plain colour.
        EXPECT_EQ(badge.fill().color().isScheme(), !isPicked);
    }
}

TEST(PictureMarks, notesInTheColourOfTheirFramesKeepTheirPaper)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFB9252E, white = 0xFFFFFFFF;
    const auto plain = [](QRgb color) { return drawing::Fill::solid(Color::fromRgb(color)); };
    // The words have the arrow's red in both rounds, so the note belongs to the arrow each time.
    // Only the frame differs: with a grey one it isn't a framed note, and its paper may turn dark.
    for (const QRgb frame : {red, 0xFF808080}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGray)).at(150, 150, 380, 230);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        Shape& arrow = *slide.shapes().addLine(350, 430, 400, 300);
        drawing::Outline line = arrow.line();
        line.setFill(plain(red));
        arrow.setLine(line);
        Shape& note = made.textBox("It asks for your address").at(14, 460, 190, 50).lastShape();
        note.textFrame().textRange().font().setColor(Color::fromRgb(red));
        note.setFill(plain(white));
        line.setFill(plain(frame));
        note.setLine(line);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                slide.background().item(1)->setFill(plain(0xFF0F1830));
                // Page and note get the same dark colour, as a look would do it. Red words made
                // for white would be hard to read there, so the white paper has to come back.
                return note.setFill(plain(0xFF0F1830));
            });
        }),
                  S_OK);
        EXPECT_EQ(note.fill() == plain(white), frame == red);
    }
}

TEST(PictureMarks, yellowNumbersOnAMapStayYellow)
{
    const TestRuntime runtime;
    testApplication();
    const Color yellow = Color::fromRgb(0xFFFFC000);
    // The picture covers x 60 to 460 and y 130 to 430. The numbers, 34 points wide at x 90, 180
    // and 270, lie wholly within it and far below half its size, as a number on a map must.
    Deck made = deck().slide().picture(plainImage(Qt::lightGray)).at(60, 130, 400, 300);
    std::vector<Shape*> numbers;
    for (const int number : {1, 2, 3})
        numbers.push_back(
            &made.shape().at(float(90 * number), 200, 34, 34).fill(yellow).text(QString::number(number)).lastShape());
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (Shape* one : numbers)
                                   one->setFill(drawing::Fill::solid(accent(1)));
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(numbers.front()->fill().color(), yellow);
}
