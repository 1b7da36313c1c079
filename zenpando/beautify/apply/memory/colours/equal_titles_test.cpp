/*
 * Checks keepTitlesAlike() on pairs of decks, one with the former look and one with the new, and
 * setWeight() on a single line. Most tests build both decks slide by slide with the same words,
 * vary colour, weight or place in the new one, and run inside a change of its transaction tool.
 * What they expect rests on majorities, so the number of slides in each look matters.
 */
#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;

// The former titles are left in one look, so all five form one group and 602010 or F59E0B leads
// with three of five. The second is faint, about 2.15 on white, and can pass only by being as
// clear as on the usual slide.
TEST(EqualTitles, takeTheColourOfMostWhereItCanBeReadAsWell)
{
    const TestRuntime runtime;
    testApplication();
    const Color odd = Color::fromRgb(0xFF17324D), light = Color::fromRgb(0xFFFFFFFF);
    for (const QRgb color : {0xFF602010u, 0xFFF59E0Bu}) { // or as faint as its user has it
        const Color usual = Color::fromRgb(color);
        const std::array colors{usual, usual, usual, odd, light};
        Deck before = deck(), made = deck();
        std::vector<SlideInLook> slides;
        for (int i = 1; i <= int(colors.size()); ++i) {
            for (Deck* one : {&before, &made}) {
                one->slide(LayoutTitleOnly);
                one->shape(i, 1).textFrame().textRange().setText("Harvest");
            }
            made.shape(i, 1).textFrame().textRange().font().setColor(colors[size_t(i - 1)]);
            slides.push_back({&before.on(i), &made.on(i), true});
        }
        // On a ground of the usual colour itself the contrast would be 1, so the white title has
        // to stay. The slide must leave its master's background first to show its own.
        made.on(5).setFollowMasterBackground(false);
        made.on(5).background().item(1)->setFill(drawing::Fill::solid(usual));

        EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_OK);

        EXPECT_EQ(made.shape(4, 1).textFrame().textRange().font().color(), usual);
        EXPECT_EQ(made.shape(5, 1).textFrame().textRange().font().color(), light);
    }
}

// Three titles are set to Text1, but that name gives another colour on the fourth slide, whose
// scheme is changed below. canTakeColorOf() stops there before it looks at any contrast.
TEST(EqualTitles, takeNoNameThatMeansAnotherColourOnTheirSlide)
{
    const TestRuntime runtime;
    testApplication();
    const Color text(Color::Text1), odd = Color::fromRgb(0xFF17324D);
    Deck before = deck(), made = deck();
    std::vector<SlideInLook> slides;
    for (int i = 1; i <= 4; ++i) {
        for (Deck* one : {&before, &made}) {
            one->slide(LayoutTitleOnly);
            one->shape(i, 1).textFrame().textRange().setText("Harvest");
        }
        made.shape(i, 1).textFrame().textRange().font().setColor(i == 4 ? odd : text);
        slides.push_back({&before.on(i), &made.on(i), true});
    }
    drawing::ThemeColorScheme former = made.on(4).colorScheme();
    former.setColor(0, Color::fromRgb(0xFF802020));
    ASSERT_EQ(made.on(4).setColorScheme(former), S_OK);

    // S_FALSE also shows that no other step found something to change.
    EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_FALSE);

    EXPECT_EQ(made.shape(4, 1).textFrame().textRange().font().color(), odd);
}

// To the eye they had one colour, and none comes on more than half of the slides.
TEST(EqualTitles, holdTogetherWithThoseInPlainBoxes)
{
    const TestRuntime runtime;
    testApplication();
    const Color usual = Color::fromRgb(0xFF602010);
    // Without the figure on the fifth slide four headings remain, and the usual colour leads with
    // two of them, just enough for makeHeadingsAlike().
    const std::array colors{usual, usual, Color::fromRgb(0xFF17324D), Color::fromRgb(0xFF203060), usual};
    for (const auto& [inTitle, inBox] : {std::pair(0xFF276288u, 0xFF1F5A87u), std::pair(0xFFFFFF00u, 0xFFFFFF66u)}) {
        Deck before = deck(), made = deck();
        std::vector<SlideInLook> slides;
        for (int i = 1; i <= int(colors.size()); ++i) {
            // The figure stands 100 lower than the rest, so it is level with none but itself and
            // is left out. It has the usual colour already, and its weight shows whether it was
            // taken for a heading.
            const bool isInBox = i > 2, isFigure = i == 5;
            for (Deck* one : {&before, &made}) {
                one->slide(isInBox ? LayoutBlank : LayoutTitleOnly);
                if (isInBox)
                    one->textBox({});
                Shape& heading = one->shape(i, 1);
                heading.setFrame({60, isFigure ? 130.0 : 30.0, 500, 50});
                heading.textFrame().textRange().setText("Harvest");
                const Color color = one == &made ? colors[size_t(i - 1)] : Color::fromRgb(isInBox ? inBox : inTitle);
                heading.textFrame().textRange().font().setColor(color);
                // Before, none is bold; now the first three are. Of the four headings that is 6 >
                // 4, so the fourth has to become bold, while the figure stays light.
                heading.textFrame().textRange().font().setBold(one == &made && i != 4 && !isFigure);
            }
            slides.push_back({&before.on(i), &made.on(i), true});
        }
        made.slide(); // on the last page the figure would be the title

        EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_OK);

        for (int i = 1; i <= int(colors.size()); ++i) {
            const Font font = made.shape(i, 1).textFrame().textRange().font();
            EXPECT_EQ(font.color(), usual) << i;
            EXPECT_EQ(font.bold(), i == 5 ? TriFalse : TriTrue) << i;
        }
    }
}

// Only short texts at the top count: slides 1 to 3 and the upper box of slide 5, three bold of
// four. Were the long texts of slides 4 and 6 headings as well, it would be three of six, no
// majority, and the last check would fail.
TEST(EqualTitles, areNoParagraphsAboveOthersAndHeadNoPartsOfASlide)
{
    const TestRuntime runtime;
    testApplication();
    const QString sentence = QStringLiteral("The harvest was late, as it had rained for most of August. ");
    Deck before = deck(), made = deck();
    std::vector<SlideInLook> slides;
    for (int i = 1; i <= 6; ++i) {
        for (Deck* one : {&before, &made}) {
            one->slide(LayoutBlank)
                .textBox(i == 4   ? sentence.repeated(4)
                         : i == 6 ? sentence.repeated(12)
                                  : QStringLiteral("Harvest"))
                .at(60, i == 5 ? 70 : 30, 500, 50);
            one->shape(i, 1).textFrame().textRange().font().setBold(one == &made && i < 4);
            if (i == 4)
                one->textBox(sentence.repeated(6)).at(60, 200, 500, 200);
            // Added after the other box but placed above it, so the headline has to be found by
            // place and not by the order of drawing.
            if (i == 5)
                one->textBox("What we do").at(60, 20, 500, 40);
        }
        slides.push_back({&before.on(i), &made.on(i), true});
    }

    made.tool().change([&] { return keepTitlesAlike(slides); });

    for (const int i : {4, 5, 6})
        EXPECT_EQ(made.shape(i, 1).textFrame().textRange().font().bold(), TriFalse) << i;
    EXPECT_EQ(made.shape(5, 2).textFrame().textRange().font().bold(), TriTrue) << "the one above, though drawn later";
}

// "Blue" means the cap on the slide, not the heading that is as blue as all others.
TEST(EqualTitles, holdTogetherBesideWordsThatNameTheirColour)
{
    const TestRuntime runtime;
    testApplication();
    const Color former = Color::fromRgb(0xFF44678A), usual = Color::fromRgb(0xFF602010);
    Deck before = deck(), made = deck();
    std::vector<SlideInLook> slides;
    // Only the fourth slide has words that name the blue. One of four is less than half, so
    // withoutOtherWords() keeps its heading, and the three others lead it to their colour.
    for (int i = 1; i <= 4; ++i) {
        for (Deck* one : {&before, &made}) {
            one->slide(LayoutBlank).textBox("Harvest").at(60, 30, 500, 50);
            one->shape(i, 1).textFrame().textRange().font().setSize(28);
            one->shape(i, 1).textFrame().textRange().font().setColor(one == &made && i < 4 ? usual : former);
            if (i == 4)
                one->textBox("Blue cap = clean").at(60, 200, 200, 30);
        }
        slides.push_back({&before.on(i), &made.on(i), true});
    }

    EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_OK);

    EXPECT_EQ(made.shape(4, 1).textFrame().textRange().font().color(), usual);
}

// The box reaches from 40 to 920, and centred words grow to both sides of its middle at 480. They
// are enlarged until they begin at 50 or less, so bold letters have hardly any room left.
TEST(EqualTitles, onALineThatNeverBreaksKeepTheirMarginsInBoldLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("What the old orchard gave us").at(40, 60, 880, 60);
    Shape& title = made.lastShape();
    const TextRange words = title.textFrame().textRange();
    words.paragraphFormat().setAlignment(AlignCenter);
    // Before the loop, as a line that wraps would break instead of reaching the edge.
    title.textFrame().setWordWrap(false);
    while (BEAUTIFYDOCUMENT::shapeWordBounds(title).left() > 50)
        words.font().setSize(words.font().size() + 1);

    ASSERT_EQ(setWeight(title, true), S_OK);

    EXPECT_EQ(words.font().bold(), TriTrue);
    // The words may come a little nearer to the edge than before, but not past the margin that
    // keepMargins() holds by making them smaller.
    EXPECT_GE(BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 45);
}
