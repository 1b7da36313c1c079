/*
 * Changes colours on small slides and looks at what becomes of pale marks and rooms. One test
 * drives PaleSets by itself: it makes the object, paints a room and calls keep, in the order the
 * class needs. The other two make their change inside changeLook and read the fills afterwards.
 */
#include "zenpando/beautify/apply/memory/colours/cards/pale_sets.h"

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(PaleSets, marksBehindWordsTakeATintOfTheNewAccent)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    // Made before the words, so it lies behind them. Its centre, at 270 and 215, is within their
    // box, which makes it a mark.
    Shape& mark = made.shape().at(120, 200, 300, 30).lastShape();
    mark.setFill(Fill::solid(Color::fromRgb(0xFFFFCC99)));
    made.textBox("void before()\n  printf(\"before\");\n}").at(100, 150, 500, 130);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            mark.setFill(Fill::solid(Color(Color::Accent1)));
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_EQ(mark.fill().color().base(), Color(Color::Accent1));
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    // Black on white would be 21, so more than 12 asks for a light tint.
    EXPECT_GT(drawing::contrast(mark.fill().color().toRgb(theme) | 0xFF000000, 0xFF000000), 12);
}

TEST(PaleSets, aRoomThatTurnsDarkAloneIsAsPaleAsThoseBesideItAgain)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFFCFE0F3, sand = 0xFFF6E7CF, grey = 0xFFDDDDDD, navy = 0xFF203366;
    Deck made = deck().slide();
    for (const auto& [frame, color] : {std::pair(QRectF(70, 180, 190, 146), blue),
                                       {QRectF(264, 180, 250, 146), sand},
                                       {QRectF(70, 330, 250, 130), sand},
                                       {QRectF(324, 330, 190, 130), grey}}) { // walls are gaps of 4 points
        made.shape().text("Room").fill(Color::fromRgb(color));
        made.lastShape().setFrame(frame);
    }
    _Slide& slide = made.on(1);
    // Read before the navy fill, so the grey of the last room is what is kept.
    const PaleSets before(colored::thingsOf(slide, slide.themeAgent().interpreter()), slide);
    made.lastShape().setFill(Fill::solid(Color::fromRgb(navy)));

    before.keep(slide);

    // One of four rooms is dark, and twice 1 is not more than 4, so that room gets its former fill
    // back.
    EXPECT_EQ(made.lastShape().fill().color().toRgb(), grey);
}

TEST(PaleSets, roomsAsHighAsTwoOthersAndSmallOnesTurnDarkWithThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> rooms;
    // The rooms touch without gaps. The fourth is as high as the second and third together, and
    // the fifth, the smallest, meets the grey one along its whole upper edge.
    for (const auto& [frame, color] : {std::pair(QRectF(90, 150, 230, 150), 0xFFF2F2F2),
                                       {QRectF(320, 150, 290, 150), 0xFFFFF2CC},
                                       {QRectF(320, 300, 290, 150), 0xFFDDEBF7},
                                       {QRectF(610, 150, 170, 300), 0xFFE2EFDA},
                                       {QRectF(90, 300, 230, 100), 0xFFFBE5D6}}) {
        rooms.push_back(&made.shape().text("Room").fill(Color::fromRgb(color)).lastShape());
        rooms.back()->setFrame(frame);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F1830)));
            return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // All five must be dark, not only those in line with the grey one. The left edge in the
    // message tells which one is not.
    for (const Shape* room : rooms)
        EXPECT_LT(qGray(room->fill().color().toRgb(made.on(1).themeAgent().interpreter())), 100) << room->left();
}
