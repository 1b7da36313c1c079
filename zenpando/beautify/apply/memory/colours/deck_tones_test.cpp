/*
 * Checks what happens to the places that shared a colour when a change recolours some of them and
 * leaves or misleads the rest. Each test builds a small deck, runs the change inside tool().change
 * and then looks at the colours that result. Most of them create RepeatedColors before they touch
 * a colour, as it has to see the former state, and call keep() after the last change to bring the
 * places in line. The others hand their changes to changeLook as a callback. Expected results are
 * of two kinds: a place follows its companions into their next colour, or it keeps its own because
 * something on the slide speaks against that.
 */
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

namespace
{

// The stops share one height, so different left edges give a row, as on the map of a line. The
// reference is to a shape of the deck and is valid as long as that has it.
Shape& addStop(Deck& deck, double left, QRgb edge)
{
    Shape& stop = deck.shape().at(left, 190, 14, 14).lastShape();
    drawing::Outline line = stop.line();
    line.setFill(Fill::solid(Color::fromRgb(edge)));
    line.setWidth(19050);
    stop.setLine(line);
    // The white inside leaves the outline as the one paint with a hue.
    stop.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    return stop;
}

} // namespace

// Two of three blue stops get a red and the name gets black, while the first stop is forgotten.
// The new red has a hue of about 355, five degrees from the last stop in its red of hue 0, so the
// group can't simply take it without looking like that stop. Which colour the group ends up in is
// left open: it has to be one hue, and far from that of the last stop.
TEST(DeckTones, whatSharedAColourSharesTheNextOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF1F4E79, red = 0xFFC00000;
    Deck made = deck().slide();
    Shape& way = addStop(made, 60, blue);
    Shape& first = addStop(made, 200, blue);
    Shape& second = addStop(made, 400, blue);
    Shape& end = addStop(made, 600, red);
    Shape& name = made.textBox("Foochow").at(60, 100, 200, 40).lastShape();
    // Setting a colour on the Font that is returned here reaches the text of the shape, although
    // the Font itself is a temporary.
    name.textFrame().textRange().font().setColor(Color::fromRgb(blue));

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Scheme, [&] {
            for (Shape* stop : {&first, &second}) {
                drawing::Outline line = stop->line();
                line.setFill(Fill::solid(Color::fromRgb(0xFFD23B47)));
                stop->setLine(line);
            }
            // Black has no hue, so the name passes below only if it has been brought back to the
            // stops.
            name.textFrame().textRange().font().setColor(Color::fromRgb(0xFF000000));
            return S_OK;
        });
    }),
              S_OK);

    // The alpha bits are filled so that colours from different sources compare as opaque ones.
    const auto hueOf = [](const Shape& stop) { return stop.line().fill()->color().toRgb() | 0xFF000000; };
    for (const Shape* stop : {&first, &second})
        EXPECT_LT(BEAUTIFYDOCUMENT::hueDistance(hueOf(*stop), hueOf(way)), 30);
    EXPECT_GT(BEAUTIFYDOCUMENT::hueDistance(hueOf(way), hueOf(end)), 60);
    EXPECT_LT(BEAUTIFYDOCUMENT::hueDistance(name.textFrame().textRange().font().color().toRgb(), hueOf(way)), 30);
}

// Heading and line share a violet, and a second stop has had accent 1 from the start. The change
// gives the heading that same accent 1. If the line followed it there, the two stops could no
// longer be told apart, so it has to end at least 30 away in hue.
TEST(DeckTones, aLineDoesntFollowItsHeadingIntoTheHueOfAStretchThatStays)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb violet = 0xFF8E44AD;
    Deck made = deck().slide(LayoutBlank);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    // A scheme colour has no value of its own, so it is resolved through the theme of the slide
    // before hues are compared.
    const QRgb staying = accent(1).toRgb(theme) | 0xFF000000;
    Font heading = made.textBox("Line 7").at(60, 40, 300, 40).lastShape().textFrame().textRange().font();
    heading.setColor(Color::fromRgb(violet));
    Shape& line = addStop(made, 200, violet);
    addStop(made, 400, staying);
    ASSERT_EQ(made.tool().change([&] {
        // Created before the first setColor, as the violet of the heading and the line would be
        // gone otherwise.
        const RepeatedColors repeated({&made.on(1)});
        heading.setColor(accent(1));
        drawing::Outline edge = line.line();
        edge.setFill(Fill::solid(accent(2)));
        line.setLine(edge);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_GE(BEAUTIFYDOCUMENT::hueDistance(line.line().fill()->color().toRgb(theme), staying), 30);
}

// Four steps run from yellow to a dark red, and three other slides show the brick of the third
// step. All three of those turn to accent 3, a clear majority, yet the steps mean something by
// their order and have to stay. The fourth step is checked too, since it could be drawn along as a
// near shade of the third.
TEST(DeckTones, stepsThatGetHotterStaySoWhateverOtherSlidesShowInTheirRed)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFE6A23C, orange = 0xFFDD7A22, brick = 0xFFA5300F, rust = 0xFFC8552B;
    Deck made = deck().slide(LayoutBlank);
    std::vector<Shape*> steps;
    // The steps start at 40, 210, 380 and 550 and are 150 wide, which makes an even row with gaps
    // of 20.
    for (const QRgb color : {yellow, orange, brick, rust})
        steps.push_back(&made.shape()
                             .at(40 + 170 * float(steps.size()), 200, 150, 80)
                             .text("Hotter")
                             .fill(Color::fromRgb(color))
                             .lastShape());
    std::vector<Shape*> others;
    // Each call of slide() makes a new slide that the following shape() adds to, so the steps stay
    // alone on slide 1.
    for (int i = 0; i < 3; ++i)
        others.push_back(&made.slide(LayoutBlank).shape().at(60, 100, 200, 60).fill(Color::fromRgb(brick)).lastShape());
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated({&made.on(1), &made.on(2), &made.on(3), &made.on(4)});
        for (Shape* other : others)
            other->setFill(Fill::solid(accent(3)));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(steps[2]->fill(), Fill::solid(Color::fromRgb(brick)));
    EXPECT_EQ(steps[3]->fill(), Fill::solid(Color::fromRgb(rust)));
}

// Orange is the colour of four headlines, of three boxes and of one layer in a stack of four
// colours. Headlines and boxes all go to accent 5. The orange layer must not go with them, because
// its colour tells it from the layers beside it.
TEST(DeckTones, layersInColoursOfTheirOwnStayTogetherWhateverHeadlinesAndOtherSlidesShow)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFFB8C29, yellow = 0xFFF2C351, green = 0xFFA2C476, brown = 0xFF9C5A2C;
    const std::vector colors{orange, yellow, green, brown};
    Deck made = deck();
    std::vector<Font> headlines;
    std::vector<Shape*> others, layers;
    for (int i = 1; i <= 4; ++i) {
        headlines.push_back(
            made.slide(LayoutBlank).textBox("The icon").at(40, 40, 800, 40).lastShape().textFrame().textRange().font());
        headlines.back().setColor(Color::fromRgb(orange));
        // The last slide gets no box, as the layers come there.
        if (i < 4)
            others.push_back(&made.shape().at(60, 100, 200, 60).fill(Color::fromRgb(orange)).lastShape());
    }
    // The tops are 160, 210, 260 and 310 with a height of 40, so the layers lie 10 apart as one
    // stack.
    for (const QRgb color : colors)
        layers.push_back(&made.shape()
                              .at(130, 160 + 50 * float(layers.size()), 300, 40)
                              .text("A layer")
                              .fill(Color::fromRgb(color))
                              .lastShape());
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Font& headline : headlines)
            headline.setColor(accent(5));
        for (Shape* other : others)
            other->setFill(Fill::solid(accent(5)));
        return repeated.keep();
    }),
              S_OK);
    for (size_t i = 0; i < colors.size(); ++i)
        EXPECT_EQ(layers[i]->fill(), Fill::solid(Color::fromRgb(colors[i]))) << i;
}

// A label and a bar share a dark slate, and the change makes the label plain text in Text1. The
// bar keeps the slate, which must not pull the label back: words that have become plain are meant
// to be so.
TEST(DeckTones, plainWordsInASlateStayPlainBesideABarInIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb slate = 0xFF233A44;
    Deck made = deck().slide();
    made.shape().at(200, 200, 100, 20).fill(Color::fromRgb(slate));
    Font label = made.textBox("First aid").at(60, 200, 120, 30).lastShape().textFrame().textRange().font();
    label.setColor(Color::fromRgb(slate));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated({&made.on(1)});
        label.setColor(Color(Color::Text1));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(label.color(), Color(Color::Text1));
}

// A text box in the violet of a step becomes the title of its slide and gets the plain Text1 in
// the same change. Neither may draw the other along: the title stays plain, and the step keeps its
// violet.
TEST(DeckTones, aTitleIsPlainLikeOthersThoughSomethingHadItsColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb violet = 0xFF3B3178;
    Deck made = deck().slide(LayoutTitleOnly);
    // The title that comes with the layout makes room, so that the text box can become the title
    // later on.
    made.shape(1, 1).remove();
    Shape& step = made.shape().at(60, 200, 100, 60).fill(Color::fromRgb(violet)).lastShape();
    Shape& title = made.textBox("How it works").at(300, 30, 400, 50).lastShape();
    title.textFrame().textRange().font().setColor(Color::fromRgb(violet));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Scheme, [&] {
            title.textFrame().textRange().font().setColor(Color(Color::Text1));
            return title.ConvertToPlaceHolder(int(PlaceholderKind::Title));
        });
    }),
              S_OK);
    // The colours below say something about titles only if the conversion has worked, hence the
    // assertion.
    ASSERT_TRUE(title.isTitle());
    EXPECT_EQ(title.textFrame().textRange().font().color().getScheme(), Color::Text1);
    EXPECT_EQ(step.fill().color(), Color::fromRgb(violet));
}

// The chart on slide 1 keeps its red series, so the head on slide 2, which had the same red and
// was given accent 2, has to return to it. The green words on slide 2 have no such tie and follow
// their title into the scheme.
TEST(DeckTones, headsKeepTheColourThatAChartHasKeptAndOthersFollowTheTitle)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC8281E, green = 0xFF3B6B2E;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    addChart(made.on(1), "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                             series(0, filled("C8281E")) + axisIds + "</c:barChart>");
    Shape& head = made.shape().at(500, 120, 400, 46).fill(Color::fromRgb(red)).text("Electric").lastShape();
    Font name = made.textBox("Maureen").at(60, 300, 200, 40).lastShape().textFrame().textRange().font();
    Font role = made.textBox("Head of the garden").at(60, 350, 200, 40).lastShape().textFrame().textRange().font();
    // It differs from the green of the title by 8, 5 and 1 in its channels, so the test covers a
    // near match besides the equal one.
    role.setColor(Color::fromRgb(0xFF43702F)); // nearly the same
    TextRange title = made.shape(2, 1).textFrame().textRange();
    title.setText("Who to ask");
    // The loop works on copies of the Fonts, which still set the text that they were taken from.
    for (Font font : {title.font(), name})
        font.setColor(Color::fromRgb(green));

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1), &made.on(2)}, SlideMemory::Scheme, [&] {
            title.font().setColor(accent(1));
            return head.setFill(Fill::solid(accent(2)));
        });
    }),
              S_OK);

    // Red has to return as a fixed colour, while for the words any scheme colour will do.
    EXPECT_EQ(head.fill().color().toRgb() | 0xFF000000, red);
    EXPECT_TRUE(name.color().isScheme());
    EXPECT_TRUE(role.color().isScheme());
}

// Green is shared by boxes on three slides and by title and heading on the fourth. The boxes go to
// accent 1, title and heading to accent 2. Counted over the deck accent 1 has more places, but a
// heading belongs to the title of its own slide first, and so it has to stay in accent 2.
TEST(DeckTones, headingsStayWithTheirTitleWhateverOtherSlidesShowInTheirColour)
{
    const TestRuntime runtime;
    testApplication();
    const Color green = Color::fromRgb(0xFF2E5E1E);
    Deck made = deck();
    std::vector<Shape*> others;
    for (int i = 0; i < 3; ++i)
        others.push_back(&made.slide(LayoutTitleOnly).shape().at(60, 200, 140, 60).fill(green).lastShape());
    Font heading = made.slide(LayoutTitleOnly).textBox("For us").lastShape().textFrame().textRange().font();
    // Shape 1 of slide 4 is the title that comes with the layout; the heading was added after it.
    TextRange title = made.shape(4, 1).textFrame().textRange();
    title.setText("What you get");
    for (Font font : {title.font(), heading})
        font.setColor(green);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Shape* other : others)
            other->setFill(Fill::solid(accent(1)));
        for (Font font : {title.font(), heading})
            font.setColor(accent(2));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(heading.color().getScheme(), Color::Accent2);
}

// Title and first heading share a slate, and the title goes to accent 2. In the first round the
// second heading is orange, and the first one must not follow, as the pair would no longer show
// two hues. In the second round both headings are slate, so there is nothing to tell apart and the
// first one goes along.
TEST(DeckTones, aHeadingLeavesItsTitleWhereThatTakesTheHueOfTheOneBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    const Color slate = Color::fromRgb(0xFF456882), orange = Color::fromRgb(0xFFE07030);
    for (const Color& besideIt : {orange, slate}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Font good = made.textBox("This holds").at(60, 200, 200, 40).lastShape().textFrame().textRange().font();
        Font bad = made.textBox("This breaks").at(500, 200, 200, 40).lastShape().textFrame().textRange().font();
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("Which one is good?");
        for (Font font : {title.font(), good})
            font.setColor(slate);
        bad.setColor(besideIt);
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            title.font().setColor(accent(2));
            return repeated.keep();
        }),
                  S_OK);
        // One comparison serves both rounds: following is expected exactly where the heading
        // beside it is slate.
        EXPECT_EQ(good.color().getScheme() == Color::Accent2, besideIt == slate);
    }
}

// The bars at the top of three slides change from blue to the red of accent 2. A step on the third
// slide had their blue, but it stands beside a box that has been red from the start and calls for
// help. If the step went with the bars, it would look like that warning, so it has to stay blue.
TEST(DeckTones, barsOfAllSlidesDontGoWithStepsThatStayCalmBesideAWarning)
{
    const TestRuntime runtime;
    testApplication();
    const Fill blue = Fill::solid(Color::fromRgb(0xFF335B74)), red = Fill::solid(accent(2));
    Deck made = deck();
    std::vector<Shape*> bars;
    for (int i = 1; i <= 3; ++i) {
        bars.push_back(&made.slide().shape().at(0, 0, 960, 30).lastShape());
        bars.back()->setFill(blue);
    }
    Shape& step = made.shape().at(100, 200, 200, 80).text("Shout for help").lastShape();
    step.setFill(blue);
    made.shape().at(400, 200, 200, 80).text("Call 999").lastShape().setFill(red);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Shape* bar : bars)
            bar->setFill(red);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(bars.back()->fill(), red);
    EXPECT_EQ(step.fill(), blue);
}

// A numbered disc and the large area beside it were both blue. The change gives them violet and
// orange, while the discs of the other slides get accent 1. The disc should take the orange of the
// area that it explains, provided that its number can be read on it: by the WCAG formula black has
// a contrast of about 7.6 on this orange, but white only 2.8. With a white number the disc goes
// with the other discs instead.
TEST(DeckTones, aNumberGoesWithTheLargeAreaThatItExplainsIfItCanBeReadSo)
{
    const TestRuntime runtime;
    testApplication();
    const Fill blue = Fill::solid(Color::fromRgb(0xFF618CAC));
    constexpr QRgb orange = 0xFFED7D31, violet = 0xFF7030A0, white = 0xFFFFFFFF, black = 0xFF000000;
    for (const QRgb words : {black, white}) {
        Deck made = deck();
        // Disc i is the first shape of slide i, which is how it is found again below. The area is
        // added after the loop and so comes to slide 3.
        for (int i = 1; i <= 3; ++i)
            made.slide().shape().at(500, 60.0 * i, 40, 40).text("1").lastShape().setFill(blue);
        made.shape(3, 1).textFrame().textRange().font().setColor(Color::fromRgb(words));
        Shape& area = made.shape().at(100, 100, 200, 200).lastShape();
        area.setFill(blue);
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (int i = 1; i <= 3; ++i)
                made.shape(i, 1).setFill(i < 3 ? Fill::solid(accent(1)) : Fill::solid(Color::fromRgb(violet)));
            area.setFill(Fill::solid(Color::fromRgb(orange)));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(made.shape(3, 1).fill(), words == black ? area.fill() : made.shape(1, 1).fill());
    }
}

// Bars and an arrow share a brown. On the third slide the page turns navy and the arrow a lighter
// brown, while the bars of the other slides go to a wine red. On the navy that wine has a contrast
// of about 1.7 and the lighter brown about 5.0, so the arrow has to keep what it was given instead
// of joining the deck.
TEST(DeckTones, arrowsDontTakeAColourOfTheDeckThatIsDimOnTheirPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb brown = 0xFF5B3A12, lit = 0xFFB57A30, navy = 0xFF0E152D, wine = 0xFF7A1050;
    Deck made = deck();
    for (int i = 1; i <= 3; ++i)
        made.slide().shape().at(100, 60.0 * i, 200, 30).fill(Color::fromRgb(brown));
    Shape& arrow = *made.on(3).shapes().addLine(400, 300, 500, 300);
    const auto draw = [&](QRgb color) {
        drawing::Outline line = arrow.line();
        line.setFill(Fill::solid(Color::fromRgb(color)));
        return arrow.setLine(line);
    };
    draw(brown);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (int i = 1; i <= 2; ++i)
            made.shape(i, 1).setFill(Fill::solid(Color::fromRgb(wine)));
        // The slide shows the background of its master until this is switched off, so it comes
        // before the fill.
        made.on(3).setFollowMasterBackground(false);
        made.on(3).background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
        draw(lit);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(arrow.line().fill()->color(), Color::fromRgb(lit));
}

// Two rules in one deck. The third title is changed alone and has to return to the navy that the
// other two keep. The words on the card weren't changed, but their card was, from honey to a pale
// accent 1, and no other slide has their brown. So they go with the card and take a shade of its
// accent.
TEST(DeckTones, wordsAloneGoWithThoseOfMostSlidesAndElseWithTheirArea)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF1F3864, brown = 0xFF5B3A12, honey = 0xFFF2B01E;
    Deck made = deck();
    std::vector<Font> titles;
    for (int i = 1; i <= 3; ++i)
        titles.push_back(
            made.slide().textBox("Our year").at(40, 30.0 * i, 400, 40).lastShape().textFrame().textRange().font());
    for (Font& title : titles)
        title.setColor(Color::fromRgb(navy));
    Shape& card = made.shape().at(100, 200, 300, 200).fill(Color::fromRgb(honey)).text("Thank you!").lastShape();
    Font words = card.textFrame().textRange().font();
    words.setColor(Color::fromRgb(brown));
    // The brightness makes it a light shade of the accent, on which words in the same accent can
    // still stand out.
    Color pale = accent(1);
    pale.setBrightness(0.6);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        titles.back().setColor(Color::fromRgb(0xFF8C2020));
        card.setFill(Fill::solid(pale));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(titles.back().color(), Color::fromRgb(navy));
    EXPECT_EQ(words.color().getScheme(), Color::Accent1);
}

// Three texts share a blue and two of them are changed. The third would follow, but not if it says
// "blue" itself, as the sentence would be wrong in another colour. The second round has a sentence
// without a colour word and shows that it does follow then.
TEST(DeckTones, aSentenceThatNamesItsColourKeepsItWhateverOthersHave)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF2B5FA8);
    for (const bool isNamed : {true, false}) {
        Deck made = deck();
        std::vector<Font> words;
        for (const char* text :
             {"Our year", "Our plans", isNamed ? "Only the blue ones stay" : "Only two of them stay"})
            words.push_back(made.slide().textBox(text).at(40, 60, 400, 40).lastShape().textFrame().textRange().font());
        for (Font& font : words)
            font.setColor(blue);
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (int i : {0, 1})
                words[size_t(i)].setColor(accent(2));
            return repeated.keep();
        }),
                  S_OK);
        // Staying blue is expected exactly in the round whose sentence names the colour.
        EXPECT_EQ(words.back().color() == blue, isNamed);
    }
}

// Head and frame look the same, but the frame has its navy from Text1 and the head has it either
// from there or as a fixed colour that differs by 5, 0 and 2 in its channels. The change fixes the
// head in navy and gives the frame a red. The two have to be recognised as one colour by what is
// seen, so that the frame returns to its head.
TEST(DeckTones, aFrameInTheColourForWordsGoesWithItsHead)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF00215B, red = 0xFFD23B47;
    for (const Color& former : {Color(Color::Text1), Color::fromRgb(0xFF052159)}) { // nobody sees a difference
        Deck made = deck().slide();
        drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
        // The theme gets the navy as its colour for words, since Text1 would not match the head
        // otherwise.
        scheme.setColor(0, Color::fromRgb(navy));
        ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
        Shape& head = made.shape().at(100, 100, 200, 40).fill(former).lastShape();
        // The frame starts at 140, where the head ends, with the same left edge and width, so the
        // two make one card.
        Shape& frame = made.textBox("5 reminders").at(100, 140, 200, 150).lastShape();
        const auto draw = [&](const Color& color) {
            drawing::Outline line = frame.line();
            line.setFill(Fill::solid(color));
            return frame.setLine(line);
        };
        draw(Color(Color::Text1));
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated({&made.on(1)});
            head.setFill(Fill::solid(Color::fromRgb(navy)));
            draw(Color::fromRgb(red));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(frame.line().fill(), head.fill());
    }
}

// Words in Text2 count as coloured if the theme gives that entry a hue. Box and words both use it,
// then the box gets the same blue as a fixed colour and the words get accent 3. The box looks as
// before, and so the words have to come back to it.
TEST(DeckTones, wordsInTheThemesSecondColourGoWithTheBoxesInIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF465E9C;
    Deck made = deck().slide();
    drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
    // DeckTones::add leaves out words in Text2 that have no hue, so the entry needs a clear blue
    // here.
    scheme.setColor(Color::Dark2, Color::fromRgb(blue));
    ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
    Shape& box = made.shape().at(100, 100, 180, 50).fill(Color(Color::Text2)).lastShape();
    Font words = made.textBox("minute 0").at(500, 100, 90, 30).lastShape().textFrame().textRange().font();
    words.setColor(Color(Color::Text2));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated({&made.on(1)});
        box.setFill(Fill::solid(Color::fromRgb(blue)));
        words.setColor(accent(3));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(words.color(), box.fill().color());
}

// Amber headlines on four of five slides go to accent 1. The fifth is left behind together with a
// large disc in its amber and a lighter disc inside that. The headline and the disc have to take
// the accent itself, and the inner disc a lighter shade of it, so that the two discs still differ.
TEST(DeckTones, discsInTheColourOfTheHeadlinesFollowTheseWithTheirTints)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb amber = 0xFFFFC000, tint = 0xFFFFD966, black = 0xFF000000;
    constexpr int slides = 5;
    Deck made = deck();
    std::vector<Font> headlines;
    for (int i = 0; i < slides; ++i) {
        // Neither the text nor the place is the same from slide to slide: the tops run from 10 to
        // 22 in steps of 3.
        made.slide(LayoutBlank).textBox("Where we are late " + QString::number(i)).at(20, 10 + 3 * i, 600, 50);
        headlines.push_back(made.lastShape().textFrame().textRange().font());
        headlines.back().setSize(38);
        headlines.back().setColor(Color::fromRgb(amber));
    }
    Shape& disc = made.shape().at(30, 110, 380, 370).fill(Color::fromRgb(amber)).lastShape();
    Shape& inner = made.shape().at(120, 300, 190, 170).fill(Color::fromRgb(tint)).lastShape();
    drawing::Outline none;
    // Without outlines the discs show no colour besides their fills.
    none.setFill(Fill(drawing::FillType::None));
    for (Shape* one : {&disc, &inner})
        one->setLine(none);
    Font words = made.textBox("1,474 late").at(100, 160, 240, 40).lastShape().textFrame().textRange().font();
    words.setColor(Color::fromRgb(black));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        // Leaves out the last headline, which is the one that has to follow by itself.
        for (size_t i = 0; i + 1 < headlines.size(); ++i)
            headlines[i].setColor(accent(1));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(headlines.back().color(), accent(1));
    EXPECT_EQ(disc.fill(), Fill::solid(accent(1)));
    EXPECT_EQ(inner.fill().color().getScheme(), Color::Accent1);
    EXPECT_GT(inner.fill().color().brightness(), 0);
    const drawing::SchemeColorInterpreter theme = made.on(slides).themeAgent().interpreter();
    // The black words weren't touched, but the disc below them was, so they must still be readable
    // on the accent, whether or not they had to change for it.
    EXPECT_GE(drawing::contrast(words.color().toRgb(theme), accent(1).toRgb(theme)), drawing::visibleContrast);
}

// Marks beside the titles and boxes in a drawing share a green. The marks all go to teal, the
// boxes of slide 1 to blue and those of slide 2 to teal, and those of slide 3 are left alone. The
// third mark has to keep the teal of the marks, and the last box its green: a repeated mark and a
// drawing may part although they had one colour.
TEST(DeckTones, aMarkBesideAllTitlesGoesWithItsDeckThoughADrawingKeepsTheirColour)
{
    const TestRuntime runtime;
    testApplication();
    const Fill green = Fill::solid(Color::fromRgb(0xFF3B7A35)), teal = Fill::solid(accent(3)),
               blue = Fill::solid(accent(1));
    Deck made = deck();
    std::vector<Shape*> marks, steps;
    for (int i = 1; i <= 3; ++i) {
        marks.push_back(&made.slide().shape().at(40, 34, 26, 26).lastShape());
        // With two boxes for each slide, steps 0 and 1 are on slide 1, 2 and 3 on slide 2, and 4
        // and 5 on slide 3.
        for (const int left : {100, 400})
            steps.push_back(&made.shape().at(float(left), 200 + 10 * float(i), 200, 60).text("Drying").lastShape());
    }
    for (const auto& shapes : {marks, steps})
        for (Shape* shape : shapes)
            shape->setFill(green);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Shape* mark : marks)
            mark->setFill(teal);
        for (const size_t step : {0, 1})
            steps[step]->setFill(blue);
        for (const size_t step : {2, 3})
            steps[step]->setFill(teal);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(marks.back()->fill(), teal);
    EXPECT_EQ(steps.back()->fill(), green);
}

// Marks and headlines share a blue. All the marks and two headlines go to red, and the third
// headline is forgotten. Its slide has a box in a similar red already, which could speak against a
// further red there, but the headline belongs to the mark above it and has to follow.
TEST(DeckTones, aHeadlineGoesWithTheMarkBesideItThoughItsSlideHasThatColourAlready)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF17479E), red = Color::fromRgb(0xFFD63447);
    Deck made = deck();
    std::vector<Shape*> marks;
    std::vector<Font> headlines;
    for (int i = 1; i <= 3; ++i) {
        marks.push_back(&made.slide().shape().at(600, 0, 300, 30).fill(blue).lastShape());
        headlines.push_back(
            made.textBox("Who does what?").at(40, 44, 500, 40).lastShape().textFrame().textRange().font());
        headlines.back().setColor(blue);
    }
    made.shape().at(300, 200, 200, 90).fill(blue);
    // This red has a hue of about 2 and the next one of about 353, so they are only 9 degrees
    // apart.
    made.shape().at(600, 200, 200, 90).fill(Color::fromRgb(0xFFC0504D));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Shape* mark : marks)
            mark->setFill(Fill::solid(red));
        for (const size_t i : {0, 1})
            headlines[i].setColor(red);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(headlines.back().color(), red);
}

// Two headings lie on pale cards in their own hues, one blue and one clay. The change gives the
// blue one a red and the other a blue, so that each contradicts its card. Both have to come back
// to the hue of the card below them.
TEST(DeckTones, headingsStayInTheHuesOfTheCardsBelowThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF4A7390, clay = 0xFFB86F63;
    Deck made = deck().slide();
    std::vector<Font> headings;
    // The first heading has its centre at 236, 132, well inside a card that spans 50 to 430 and
    // 100 to 400. That is what makes it the card of these words, whose hue of about 205 is close
    // to the 202 of the card.
    for (const auto& [left, card, words] : {std::tuple(50, 0xFFD9E5EC, blue), std::tuple(450, 0xFFF3E1DE, clay)}) {
        made.shape().at(float(left), 100, 380, 300).fill(Color::fromRgb(card));
        headings.push_back(
            made.textBox("The old tree").at(float(left + 16), 112, 340, 40).lastShape().textFrame().textRange().font());
        headings.back().setSize(22);
        headings.back().setColor(Color::fromRgb(words));
    }
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated({&made.on(1)});
        headings.front().setColor(Color::fromRgb(0xFF9E1C0C));
        headings.back().setColor(Color::fromRgb(0xFF1F5FA8));
        return repeated.keep();
    }),
              S_OK);
    // Only the hue is compared, to within 2 degrees, so the lightness may be adapted to be read.
    const auto hueOf = [](const Font& font) { return QColor(font.color().toRgb()).hslHue(); };
    EXPECT_NEAR(hueOf(headings.front()), QColor(blue).hslHue(), 2);
    EXPECT_NEAR(hueOf(headings.back()), QColor(clay).hslHue(), 2);
}

// The same name stands twice in one green, once on a grey plate and once on the page. The marks go
// to teal and the names to blue. The names have to leave the blue, and whatever shade makes the
// one on the grey readable has to be used for the other too, or the same person would appear in
// two colours.
TEST(DeckTones, equalNamesShareAShadeThoughThePageIsDarkerBehindOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb green = 0xFF3B7A35, teal = 0xFF2A9D9B, blue = 0xFF1F5FA8, shadow = 0xFFE4E4E4;
    Deck made = deck().slide();
    // The plate spans 60 to 260 and 280 to 380 and so lies behind the whole first name; the second
    // one starts at 400.
    made.shape().at(60, 280, 200, 100).fill(Color::fromRgb(shadow));
    std::vector<Shape*> marks;
    for (const int left : {60, 100, 140})
        marks.push_back(&made.shape().at(float(left), 34, 26, 26).fill(Color::fromRgb(green)).lastShape());
    std::vector<Font> names;
    for (const int left : {60, 400}) {
        names.push_back(
            made.textBox("Maureen").at(float(left), 300, 200, 40).lastShape().textFrame().textRange().font());
        names.back().setSize(28);
        names.back().setColor(Color::fromRgb(green));
    }
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated({&made.on(1)});
        for (Shape* mark : marks)
            mark->setFill(Fill::solid(Color::fromRgb(teal)));
        for (Font& name : names)
            name.setColor(Color::fromRgb(blue));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_NE(names.back().color(), Color::fromRgb(blue));
    EXPECT_EQ(names.back().color(), names.front().color());
}

// Three shapes in one hue, from dark to pale, share the navy of the heads with their darkest
// member. They have to be treated as a family: either all three go over to the next hue or all
// three stay. They stay if something red stands beside them, and go otherwise, also beside a slate
// that is nearly grey. A band in their blue leads them to its own accent instead of that of the
// heads.
TEST(DeckTones, aBarrelGoesWithTheBoxesInItsHueOrStaysWithThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF1B3F6B, blue = 0xFF2F6EA5, pale = 0xFF7FA3CF;
    const Fill red = Fill::solid(accent(2));
    enum Other { None, Slate, Band, Red, RedAndBand };
    for (const Other other : {None, Slate, Band, Red, RedAndBand}) {
        // This relies on the order of the enumerators: Red and RedAndBand have to come last.
        const bool isBesideRed = other >= Red; // from which the barrel would be told apart no more
        const Color ofBand = accent(isBesideRed ? 2 : 4);
        Deck made = deck();
        std::vector<Shape*> heads;
        for (int i = 1; i <= 3; ++i)
            heads.push_back(&made.slide().shape().at(0, 0, 960, 30).fill(Color::fromRgb(navy)).lastShape());
        std::vector<Shape*> family;
        for (const QRgb color : {navy, blue, pale})
            family.push_back(&made.shape()
                                  .at(40 + 200 * float(family.size()), 130, 110, 140)
                                  .fill(Color::fromRgb(color))
                                  .lastShape());
        const drawing::SchemeColorInterpreter theme = made.on(3).themeAgent().interpreter();
        // It has the very hue of accent 2 but a saturation of just 45 out of 255, so it shouldn't
        // count as a red.
        const QColor slate = QColor::fromHsl(QColor(accent(2).toRgb(theme)).hslHue(), 45, 155);
        if (other == Slate || isBesideRed)
            made.shape()
                .at(700, 130, 90, 90)
                .lastShape()
                .setFill(isBesideRed ? red : Fill::solid(Color::fromRgb(slate.rgb())));
        Shape* band = other != Band && other != RedAndBand
                          ? nullptr
                          : &made.shape().at(0, 340, 960, 200).fill(Color::fromRgb(blue)).lastShape();
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (Shape* head : heads)
                head->setFill(red);
            if (band)
                band->setFill(Fill::solid(ofBand));
            return repeated.keep();
        }),
                  S_OK);
        // The shapes were added from dark to light, and the lightness has to rise from one to the
        // next in every round, so that no two shades become the same.
        double lightness = 0;
        const Color next = band ? ofBand : accent(2);
        for (const Shape* one : family) {
            const Color color = one->fill().color();
            EXPECT_EQ(color.isScheme() && color.getScheme() == next.getScheme(), !isBesideRed);
            EXPECT_GT(QColor(color.toRgb(theme)).lightnessF(), lightness);
            lightness = QColor(color.toRgb(theme)).lightnessF();
        }
    }
}

// The marks go from navy to accent 4, a colour on which the white words of the box could not be
// read. So the box keeps its navy. The arrow leads away from that box and was given accent 2, but
// has to return to navy with it, as the two form one drawing.
TEST(DeckTones, anArrowStaysWithTheBoxesWhoseWordsTheNextColourWouldNotBear)
{
    const TestRuntime runtime;
    testApplication();
    const Color navy = Color::fromRgb(0xFF0B4A9E), yellow = accent(4);
    Deck made = deck();
    std::vector<Shape*> marks;
    for (int i = 1; i <= 3; ++i)
        marks.push_back(&made.slide().shape().at(40, 30, 12, 40).fill(navy).lastShape());
    Shape& box = made.shape().at(60, 200, 140, 60).fill(navy).text("Knead").lastShape();
    box.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    // It starts 10 to the right of the box, at 230, which is the middle of its height.
    Shape& arrow = *made.on(3).shapes().addLine(210, 230, 300, 230);
    const auto draw = [&](const Color& color) {
        drawing::Outline line = arrow.line();
        line.setFill(Fill::solid(color));
        arrow.setLine(line);
    };
    draw(navy);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Shape* mark : marks)
            mark->setFill(Fill::solid(yellow));
        draw(accent(2));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(marks.back()->fill().color(), yellow);
    EXPECT_EQ(box.fill().color(), navy);
    EXPECT_EQ(arrow.line().fill()->color(), navy);
}

// A strong orange bar gets accent 1, and the peach one beside it is forgotten along with the name
// in its peach. Both have to follow as paler shades of the accent, since the two bars were shades
// of one hue. With a green bar in the row the colours tell several things apart, and then the
// peach stays.
TEST(DeckTones, theLighterOneOfTwoBarsGoesWithTheOtherUnlessSeveralHuesStandBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFF4671F, peach = 0xFFFDD0B2, green = 0xFF3A8F4D;
    for (const bool hasOther : {false, true}) {
        Deck made = deck().slide();
        const auto add = [&](QRgb color, double height) -> Shape& {
            // The count grows with each shape, so the next bar starts further right. All of them
            // stand on a common foot at 400.
            const double left = 100.0 + 100 * made.on(1).shapes().count();
            return made.shape().at(left, 400 - height, 70, height).fill(Color::fromRgb(color)).lastShape();
        };
        Shape &strong = add(orange, 120), &pale = add(peach, 190);
        Font name = made.textBox("Planned").at(100, 420, 200, 30).lastShape().textFrame().textRange().font();
        name.setColor(Color::fromRgb(peach));
        if (hasOther)
            add(green, 150);
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            strong.setFill(Fill::solid(accent(1)));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(pale.fill().color().getScheme() == Color::Accent1, !hasOther);
        EXPECT_EQ(name.color().getScheme() == Color::Accent1, !hasOther);
        // It holds in both rounds: the peach has a lightness of about 0.85, and a shade that
        // replaces it has to be pale as well.
        EXPECT_GT(QColor(pale.fill().color().toRgb(made.on(1).themeAgent().interpreter())).lightnessF(), 0.75);
    }
}

// The dark step has a lightness of about 0.29 and the amber one of 0.57. The change turns the dark
// one into a cyan of 0.60. If the amber followed as a lighter shade of that, the two would hardly
// differ or would need an order that the new colour no longer gives, so it has to stay as it was.
TEST(DeckTones, lightStepsDontGoWithADarkOneThatHasBecomeAsLight)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb brown = 0xFF8A4B08, amber = 0xFFF2B632, cyan = 0xFF46C2EC;
    Deck made = deck().slide();
    // Accent 1 is set in the master, where the slide has its scheme from, so that the lightness of
    // the next colour is known here.
    _Master& master = made.presentation().designs().item(1)->master();
    drawing::ThemeColorScheme scheme = master.colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(cyan));
    ASSERT_EQ(master.setColorScheme(scheme), S_OK);
    Shape& last = made.shape().at(60, 325, 220, 66).fill(Color::fromRgb(brown)).lastShape();
    Shape& first = made.shape().at(60, 135, 220, 66).fill(Color::fromRgb(amber)).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        last.setFill(Fill::solid(accent(1)));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(first.fill().color(), Color::fromRgb(amber));
}

// The blue stays in boxes on three slides, while on the fourth the head of a table changes to
// accent 2. The words below the table had the same blue. What happens on their own slide has to
// outweigh the number of slides that keep the colour, so they go with the table.
TEST(DeckTones, wordsGoWithTheTableAboveThemThoughTheirColourStaysOnOtherSlides)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF0078D4;
    Deck made = deck();
    for (int i = 1; i <= 3; ++i)
        made.slide().shape().at(100, 60.0F * float(i), 200, 30).fill(Color::fromRgb(blue));
    made.slide();
    Shape& head = *made.on(4).shapes().addTable(2, 1, 100, 100, 400, 100)->table()->cell(1, 1);
    head.setFill(Fill::solid(Color::fromRgb(blue)));
    Font words = made.textBox("It costs you nothing.").at(100, 300, 400, 40).lastShape().textFrame().textRange().font();
    words.setColor(Color::fromRgb(blue));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        head.setFill(Fill::solid(accent(2)));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(words.color().getScheme(), Color::Accent2);
}

// Three pale bars, of which two go to accent 4 and the third to a dark blue. The third should join
// the others, but not if a title in white starts on top of it, as its first letters would vanish
// on the lighter accent. The round without words shows that the title is what holds the bar back.
TEST(DeckTones, aBarBehindTheFirstLettersOfATitleTakesNoColourOnWhichTheyAreLost)
{
    const TestRuntime runtime;
    testApplication();
    const Color dark = Color::fromRgb(0xFF002060), next = accent(4);
    for (const bool hasWords : {false, true}) {
        Deck made = deck();
        for (int i = 0; i < 3; ++i)
            made.slide().shape().at(60, i < 2 ? 20 : 60, 80, 30).fill(Color::fromRgb(0xFFEEDCC6));
        // The words start at 100 and the bar reaches from 60 to 140, so it lies behind the first
        // 40 points of the text box.
        const Shape* words = hasWords ? &made.textBox("Who looks after it?").at(100, 56, 400, 40).lastShape() : nullptr;
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (int slide = 1; slide <= 3; ++slide)
                made.shape(slide, 1).setFill(Fill::solid(slide == 3 ? dark : next));
            if (words)
                words->textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(made.shape(3, 1).fill().color(), hasWords ? dark : next);
    }
}

// Four blue headlines go to accent 2. On the last slide a lavender card, with a hue of 240 like
// the headlines, has to follow as a tint of the accent. If the card beside it is a mint with a hue
// of 132, the two tell something apart, and the lavender has to stay. DeckTones::add drops its
// tints in that case, as they aren't in one hue.
TEST(DeckTones, paleCardsGoWithTheHeadlinesInTheirHueUnlessOthersHaveAnother)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF0000FF, lavender = 0xFFE6E6F5, mint = 0xFFE3F2E6;
    for (const bool isAlone : {true, false}) {
        Deck made = deck();
        std::vector<Font> headlines;
        for (int i = 0; i < 4; ++i) {
            made.slide(LayoutBlank).textBox("Four figures " + QString::number(i)).at(20, 10 + 3 * i, 600, 50);
            headlines.push_back(made.lastShape().textFrame().textRange().font());
            headlines.back().setSize(38);
            headlines.back().setColor(Color::fromRgb(blue));
        }
        made.shape().at(400, 120, 300, 160).fill(Color::fromRgb(isAlone ? lavender : mint));
        Shape& card = made.shape().at(40, 120, 300, 160).fill(Color::fromRgb(lavender)).lastShape();
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (Font& headline : headlines)
                headline.setColor(accent(2));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(card.fill().color().getScheme() == Color::Accent2, isAlone);
    }
}

// The head of a table and the series of a chart are darker blues in the hue of the headlines and
// have to go with them to accent 6. Cells further down are marks and keep their colours, even the
// one that has exactly the blue of the headlines.
TEST(DeckTones, headsOfTablesAndChartsInOneHueGoWithTheHeadlines)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    std::vector<Font> headlines;
    for (int i = 1; i <= 3; ++i) {
        TextRange headline = made.slide(LayoutTitleOnly).shape(i, 1).textFrame().textRange();
        headline.setText("Where it went wrong");
        headlines.push_back(headline.font());
        headlines.back().setColor(Color::fromRgb(0xFF0000FF));
    }
    Table& table = *made.on(3).shapes().addTable(3, 2, 100, 200, 300, 100)->table();
    // Row 1 is the head. Row 2 has a pale yellow, and row 3 the very blue of the headlines, so a
    // match in colour alone can't decide.
    for (const auto& [row, color] : {std::pair(1, 0xFF00007D), {2, 0xFFFFF2CC}, {3, 0xFF0000FF}})
        table.cell(row, 1)->setFill(Fill::solid(Color::fromRgb(color)));
    table.cell(2, 2)->setFill(Fill::solid(Color::fromRgb(0xFFE0E0FF)));
    Shape& shape = addChart(made.on(3), "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                            series(0, filled("3333CC")) + axisIds + "</c:barChart>");
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (Font& headline : headlines)
            headline.setColor(accent(6));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(table.cell(1, 1)->fill().color().getScheme(), Color::Accent6);
    for (const int marked : {2, 3})
        EXPECT_FALSE(table.cell(marked, 1)->fill().color().isScheme()) << marked;
    EXPECT_FALSE(table.cell(2, 2)->fill().color().isScheme()) << "a mark in a tint of their hue";
    // A chart has other elements too, which need not have a fill of their own, so just its series
    // are looked at.
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == chart::ElementType::Series)
            EXPECT_EQ(element.fill()->color().getScheme(), Color::Accent6);
}

// A drawing on slide 1 uses the brick of the headlines among several other colours. The headlines
// go to accent 1, but the head in the drawing has to keep its skin colour. With a hue of about 29
// against 18 for the brick it could pass for a lighter shade of it.
TEST(DeckTones, aDrawingInColorsThatStayKeepsTheShadesOfTheHeadlines)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb brick = 0xFFB4552D, skin = 0xFFD9B89A;
    Deck made = deck().slide();
    double left = 60;
    for (const QRgb color : {0xFFD99A3D, 0xFFE6D3B3, 0xFF5B6B7A, 0xFF9C2F7B, brick}) {
        // The widths grow from 26 to 62 in steps of 9, so the parts look like a drawing and not
        // like a row of equal boxes.
        made.shape().at(float(left), 200, float(left / 10) + 20, 90).fill(Color::fromRgb(color));
        left += 90;
    }
    const Shape& head = made.shape().at(float(left), 150, 36, 43).fill(Color::fromRgb(skin)).lastShape();
    drawing::Outline none;
    none.setFill(Fill());
    // Taken before the text boxes are added, so this reaches the parts of the drawing and leaves
    // them with their fills alone.
    for (Shape* part : made.on(1).shapes().range())
        part->setLine(none);
    std::vector<_Slide*> slides;
    std::vector<Font> headlines;
    for (int number = 1; number <= 4; ++number) {
        // Slide 1 exists already and holds the drawing, so new slides are made from the second
        // round on.
        if (number > 1)
            made.slide();
        slides.push_back(&made.on(number));
        Shape& text = *made.on(number).shapes().addTextBox(60, 20, 600, 60);
        text.textFrame().textRange().setText("The line-up");
        headlines.push_back(text.textFrame().textRange().font());
        headlines.back().setColor(Color::fromRgb(brick));
        headlines.back().setSize(40);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook(slides, SlideMemory::Colors, [&] {
            for (Font& headline : headlines)
                headline.setColor(Color(Color::Accent1));
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_EQ(head.fill(), Fill::solid(Color::fromRgb(skin)));
}
