/*
 * Builds small decks, changes their colours and checks that rows of hand-picked samples come out
 * as they went in. The first test turns the page light or dark behind them and looks at their
 * edges. The second recolours words that share paints with the samples, and checks that neither
 * side pulls the other along.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

#include "host/document/design.h"

TEST(ColorSamples, stayExactlyAsTheyAreAndGetAnEdgeWhereThePageWouldHideThem)
{
    const TestRuntime runtime;
    testApplication();
    // Six different colours in several hues, enough to count as samples without any names beside
    // them.
    constexpr std::array paints{0xFFF4F1E8, 0xFFD9CDB8, 0xFFA9B8A0, 0xFF7C97A8, 0xFFC9745A, 0xFF2F4A4D};
    for (const QRgb next : {0xFFFFFFFF, 0xFF3B213B}) {
        Deck made = deck().slide();
        made.on(1).setFollowMasterBackground(false);
        Shape& page = *made.on(1).background().item(1);
        page.setFill(plain(0xFF1A1A1A));
        std::vector<Shape*> samples;
        for (const QRgb paint : paints) {
            samples.push_back(&made.shape().at(20 + 150 * float(samples.size()), 200, 130, 60).lastShape());
            samples.back()->setFill(plain(paint));
            drawing::Outline none;
            // An empty outline, since an edge is given only to samples without a visible one, and
            // the check below has to see the new one.
            none.setFill(Fill());
            samples.back()->setLine(none);
        }
        ASSERT_EQ(changeColors(made, [&] { return page.setFill(plain(next)); }), S_OK);
        for (size_t number = 0; number < paints.size(); ++number) {
            EXPECT_EQ(samples[number]->fill(), plain(paints[number])) << number;
            // Only the palest paint gets lost, and only on white. The darkest still gets no edge
            // on the dark page.
            EXPECT_EQ(samples[number]->line().isVisible(), number == 0 && next == 0xFFFFFFFF) << number;
        }
    }
}

TEST(ColorSamples, neitherFollowTheWordsOfTheirDeckNorLeadThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb tar = 0xFF4A2E20;
    Deck made = deck().slide();
    for (const QRgb paint : {0xFFB4552D, 0xFFD99A3D, 0xFFE6D3B3, 0xFF5B6B7A, tar})
        made.shape().at(20 + 150 * float(made.on(1).shapes().count()), 200, 130, 130).fill(Color::fromRgb(paint));
    // Taken before the text box is added, which is the last shape from then on.
    const Shape& sample = made.lastShape();
    Font name = made.textBox("Walnut shells").at(60, 400, 300, 30).lastShape().textFrame().textRange().font();
    name.setColor(Color::fromRgb(tar));
    std::vector<_Slide*> slides;
    std::vector<Font> headlines;
    for (int number = 1; number <= 4; ++number) {
        if (number > 1)
            made.slide();
        slides.push_back(&made.on(number));
        Shape& text = *made.on(number).shapes().addTextBox(60, 20, 600, 60);
        text.textFrame().textRange().setText("Five colours");
        headlines.push_back(text.textFrame().textRange().font());
        headlines.back().setColor(Color::fromRgb(0xFFB4552D));
        headlines.back().setSize(40);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook(slides, SlideMemory::Colors, [&] {
            for (Font& headline : headlines)
                headline.setColor(Color(Color::Accent1));
            return name.setColor(Color(Color::Text2));
        });
    }),
              S_OK);
    EXPECT_EQ(sample.fill(), plain(tar));
    // The name had the same paint as the last sample, yet it keeps its new theme colour while the
    // sample stays.
    EXPECT_TRUE(name.color().isScheme());
}
