/*
 * Checks what becomes of title colours when changeLook recolours a whole deck. A new deck is built
 * for each case, its titles get their former colours, and the change runs inside the tool's change
 * step. The first two tests set titles to accent 2 within changeLook, so a title that still has
 * its former colour afterwards was given it back. The third sets nothing but the master's scheme,
 * several times on one deck, and watches a single title.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>
#include <tuple>

using drawing::Color;

TEST(TitleHues, staySoWhereSeveralAreToldApart)
{
    const TestRuntime runtime;
    testApplication();
    const Color hot = Color::fromRgb(0xFFD00000), cold = Color::fromRgb(0xFF0060C0);
    const struct {
        Color other;
        bool isChosen, staysHot, staysOther;
    } cases[] = {{cold, true, true, true}, {hot, true, false, false}, {cold, false, true, false}};
    for (const auto& [other, isChosen, staysHot, staysOther] : cases) {
        // Titles 1 and 3 are hot, 2 and 4 have the other colour. Where that is hot as well, all
        // four are equal, nothing is told apart by them, and none may stay.
        const std::array colors{hot, other, hot, other};
        Deck made = deck();
        _Master& master = made.presentation().designs().item(1)->master();
        drawing::ThemeColorScheme scheme = master.colorScheme();
        scheme.setColor(Color::Dark1, cold); // of all titles, unless somebody has chosen another
        ASSERT_EQ(master.setColorScheme(scheme), S_OK);
        std::vector<Font> titles;
        for (int i = 1; i <= int(colors.size()); ++i) {
            made.slide(LayoutTitleOnly);
            made.shape(i, 1).textFrame().textRange().setText("Tap " + QString::number(i));
            titles.push_back(made.shape(i, 1).textFrame().textRange().font());
            // In the last case only titles 1 and 3 get a colour of their own. Titles 2 and 4 show
            // the master's Dark1, which is the same cold, but nobody picked it for them.
            if (isChosen || i % 2 == 1)
                titles.back().setColor(colors[size_t(i - 1)]);
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
                for (Font& title : titles)
                    title.setColor(accent(2));
                return S_OK;
            });
        }),
                  S_OK);
        // This index starts at 0 and the one above at 1, so the hot titles are the even ones here.
        for (size_t i = 0; i < colors.size(); ++i)
            EXPECT_EQ(titles[i].color() == colors[i], i % 2 == 0 ? staysHot : staysOther) << i;
    }
}

TEST(TitleHues, aSingleOneInAStrongColourStandsOutFromPlainOnes)
{
    const TestRuntime runtime;
    testApplication();
    constexpr int day = 4;
    const Color red = Color::fromRgb(0xFFC00000), blue = Color::fromRgb(0xFF0050C0),
                yellow = Color::fromRgb(0xFFFFD400);
    Deck plain = deck().slide(LayoutTitleOnly);
    // Accent 1 as a plain RGB value, resolved by the theme of a fresh deck. A title that has it
    // looks like the theme without being bound to it.
    const Color ofDeck = Color::fromRgb(accent(1).toRgb(plain.on(1).themeAgent().interpreter()));
    // Red stays on one title of six and goes when all six have it. Yellow, and the theme's own
    // colour, go even when alone.
    for (const auto& [color, isAlone, stays] : {std::tuple(red, true, true),
                                                {red, false, false},
                                                {blue, true, true},
                                                {yellow, true, false},
                                                {ofDeck, true, false}}) {
        Deck made = deck();
        std::vector<Font> picked;
        for (int i = 1; i <= 6; ++i) {
            made.slide(LayoutTitleOnly);
            made.shape(i, 1).textFrame().textRange().setText("Week " + QString::number(i));
            // With isAlone this holds for title 4 only, and picked gets one font; otherwise it
            // gets all six.
            if (i == day || !isAlone)
                picked.push_back(made.shape(i, 1).textFrame().textRange().font());
        }
        for (Font& one : picked)
            one.setColor(color);
        const Font title = made.shape(day, 1).textFrame().textRange().font();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
                for (Font& one : picked)
                    one.setColor(accent(2));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(title.color() == color, stays);
    }
}

TEST(HeadlineColor, goesWithEachSchemeUnlessThingsAreInItAndComesBackWithTheFirst)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb lilac = 0xFF9999FF, green = 0xFF2A7758, brown = 0xFF7A3B1E;
    const Color blue = Color::fromRgb(0xFF0000FF);
    // The first three titles are blue in each case: all of three, all of three with a shape in the
    // same blue, or three of nine.
    for (const auto& [slides, isShared] : {std::pair(3, false), {3, true}, {9, false}}) { // of which three have it
        Deck made = deck();
        for (int i = 1; i <= slides; ++i) {
            made.slide(LayoutTitleOnly);
            made.shape(i, 1).textFrame().textRange().setText("Week " + QString::number(i));
            if (i <= 3)
                made.shape(i, 1).textFrame().textRange().font().setColor(blue);
        }
        if (isShared)
            made.shape().at(100, 200, 200, 80).fill(blue);
        const auto takeScheme = [&](QRgb color) {
            _Master& master = made.presentation().designs().item(1)->master();
            drawing::ThemeColorScheme scheme = master.colorScheme();
            // All six accents get one colour, so it doesn't matter which of them a title would
            // take.
            for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
                scheme.setColor(accent, Color::fromRgb(color));
            return made.tool().change([&] {
                return changeLook(made.presentation().slides().all(), SlideMemory::Scheme,
                                  [&] { return master.setColorScheme(scheme); });
            });
        };
        // The four schemes follow each other on the same deck. Lilac comes last again to show that
        // the blue returns after green and brown have replaced it.
        for (const QRgb color : {lilac, green, brown, lilac}) {
            ASSERT_EQ(takeScheme(color), S_OK);
            EXPECT_EQ(made.shape(2, 1).textFrame().textRange().font().color().base(),
                      isShared || color == lilac ? blue : accent(1))
                << slides << ", " << isShared << ", " << QColor(color).name().toStdString();
        }
    }
}
