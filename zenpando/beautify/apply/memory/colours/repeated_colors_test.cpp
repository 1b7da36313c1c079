/*
 * Builds small decks whose shapes or words share a former colour, recolours them inside one change
 * and checks which of them end alike. Some tests go through changeLook() with a SlideMemory flag,
 * while others make a RepeatedColors themselves and call keep() at the end of the change. In the
 * latter the object has to be made before the first new colour is set, or it would record the new
 * look as the former one. Each test starts the runtime and the application before it makes a deck.
 */
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/animation/timeline.h"
#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/scheme.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

// Three tabs get accent 5 and the fourth gets accent 6, so accent 5 wins by three votes to one.
// The two shapes below the fourth tab aren't on other slides and can't be matched by place. They
// have to follow because they equalled the tab on their own slide.
TEST(RepeatedColors, aTabBesideTheHeadlinesHasOneColourOnAllSlidesAndSoHaveItsLikes)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    std::vector<Shape*> tabs;
    std::vector<Shape*> likes;
    for (int i = 1; i <= 4; ++i) {
        made.slide();
        // Only the fourth slide has these. They share the size, the left edge and the fill of its
        // tab.
        for (const float top : {150.F, 250.F})
            if (i == 4)
                likes.push_back(&made.shape().at(0, top, 30, 80).fill(accent(2)).lastShape());
        tabs.push_back(&made.shape().at(0, 50, 30, 80).lastShape());
        tabs.back()->setFill(Fill::solid(accent(2)));
    }
    AnimationEffect* back = made.on(4).timeline().mainSequence().addEffect(
        *tabs.back(), animation::EffectType::FillColor, animation::EffectClass::Emphasis);
    // The effect starts with the tab's former colour, so it has to change along with the fill.
    ASSERT_EQ(applyEffectColour(back, FillPart, accent(2)), S_OK);

    EXPECT_EQ(made.tool().change([&] {
        return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
            // The last tab is the odd one out, and its likes copy its fill below. If nothing were
            // kept, slide 4 would stay in accent 6 throughout.
            for (Shape* tab : tabs)
                tab->setFill(Fill::solid(accent(tab == tabs.back() ? 6 : 5)));
            for (Shape* like : likes)
                like->setFill(tabs.back()->fill());
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_EQ(tabs[0]->fill(), tabs[1]->fill());
    EXPECT_EQ(tabs[1]->fill(), tabs[3]->fill());
    for (const Shape* like : likes)
        EXPECT_EQ(like->fill(), tabs[1]->fill());
    // An effect with the old colour would bring it back while the slide is shown, though the fill
    // itself is right.
    EXPECT_EQ(BEAUTIFYDOCUMENT::effectFill(*back), tabs[1]->fill().color());
}

// The same theme colour has different values on these slides. Two covers have a dark mapping,
// under which Background1 is dark, and the third has a light one. Copying the name to the third
// would make its veil light, so the value has to be copied instead.
TEST(RepeatedColors, aVeilOnPhotosStaysDarkOnACoverWhosePageIsLight)
{
    const TestRuntime runtime;
    testApplication();
    const Color green = Color::fromRgb(0xFF00292E);
    Deck made = deck();
    std::vector<Shape*> veils;
    for (int i = 1; i <= 3; ++i)
        veils.push_back(&made.slide().shape().at(0, 0, 960, 540).fill(green).lastShape());
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        // Only the first two slides change. The third veil keeps its green and is outvoted by two
        // to one.
        for (int i = 1; i <= 2; ++i) {
            made.presentation().slides().item(i)->setColorMapping(drawing::SchemeColorMapping::dark());
            veils[size_t(i - 1)]->setFill(Fill::solid(Color(Color::Background1)));
        }
        return repeated.keep();
    }),
              S_OK);
    // Each fill is read through the theme of its own slide, since comparing the colours by name
    // would miss what is seen.
    const auto seen = [&](int i) {
        return veils[size_t(i - 1)]->fill().color().toRgb(
            made.presentation().slides().item(i)->themeAgent().interpreter());
    };
    EXPECT_EQ(seen(3), seen(1));
}

// Two bars become accent 4 and the third accent 1, so the third has to change. Its words would
// keep the colour that was chosen for accent 1, and have to turn along with the bar.
TEST(RepeatedColors, aBarAtTheFootHasOneColourAlsoWhereItsWordsHaveToTurn)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    std::vector<Shape*> bars;
    std::vector<Font> words;
    drawing::Outline edge;
    edge.setWidth(12700);
    for (int i = 1; i <= 3; ++i) {
        bars.push_back(&made.slide().shape().at(0, 510, 960, 30).fill(accent(3)).lastShape());
        words.push_back(made.textBox("Internal").at(20, 510, 200, 30).lastShape().textFrame().textRange().font());
        words.back().setColor(Color(Color::Background1));
    }
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (size_t i = 0; i < 3; ++i) {
            // The edge gets the same fill as its bar, which is how the test can tell that an edge
            // goes with the fill.
            edge.setFill(Fill::solid(accent(i < 2 ? 4 : 1)));
            bars[i]->setFill(*edge.fill());
            bars[i]->setLine(edge);
        }
        // The third text is left in Background1 on purpose. It has to end like the first one
        // without being set here.
        for (size_t i = 0; i < 2; ++i)
            words[i].setColor(Color(Color::Text1));
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(bars[2]->fill(), bars[0]->fill());
    EXPECT_EQ(bars[2]->line().fill(), bars[0]->fill());
    EXPECT_EQ(words[2].color(), words[0].color());
}

// The bar comes back on three slides, while the boxes in its colour stand on the last one only.
// Once all have got accent 1, none may fall back to the former green.
TEST(RepeatedColors, boxesInTheColourOfABarOnAllSlidesFollowEachLook)
{
    const TestRuntime runtime;
    testApplication();
    const Fill green = Fill::solid(Color::fromRgb(0xFF00A651));
    Deck made = deck();
    std::vector<Shape*> shapes;
    for (int i = 1; i <= 3; ++i) {
        shapes.push_back(&made.slide().shape().at(0, 510, 960, 30).lastShape());
        // Three boxes side by side, at 60, 340 and 620, and only on the third slide.
        for (int box = 0; box < 3 && i == 3; ++box)
            shapes.push_back(&made.shape().at(60 + 280 * float(box), 300, 240, 80).text("Team").lastShape());
    }
    Shape& head = made.shape().at(340, 150, 240, 80).text("Head").lastShape();
    head.setFill(Fill::solid(Color::fromRgb(0xFF262626)));
    for (Shape* shape : shapes)
        shape->setFill(green);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
            for (Shape* shape : shapes)
                shape->setFill(Fill::solid(accent(1)));
            return S_OK;
        });
    }),
              S_OK);
    // Any colour but the old one will do here. The test doesn't ask that the shapes are alike.
    for (const Shape* shape : shapes)
        EXPECT_NE(shape->fill(), green);
}

// Runs once with a former colour that has a hue and once with black. Four of the five slides have
// the headline in one place. Three turn wine, and the fourth has to follow although other things
// on its slide had the same colour.
TEST(RepeatedColors, headlinesHaveOneColourAlsoWhereSomethingOnTheirSlideHasItAndWhereTheyWereBlack)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF174A94, black = 0xFF000000, red = 0xFFC00000, wine = 0xFF6E151D;
    for (const QRgb former : {blue, black}) {
        Deck made = deck();
        std::vector<Font> headlines;
        for (int i = 1; i <= 4; ++i) {
            headlines.push_back(
                made.slide().textBox("Our roster").at(40, 60, 800, 40).lastShape().textFrame().textRange().font());
            headlines.back().setColor(Color::fromRgb(former));
        }
        made.shape().at(100, 200, 40, 40).text("1").fill(Color::fromRgb(red));
        // Large, faint letters behind the fourth headline, in its colour but at 90% transparency.
        // They have to stay just as they are.
        Font behind = made.textBox("ROSTER").at(40, 40, 800, 80).lastShape().textFrame().textRange().font();
        Color pale = Color::fromRgb(former);
        pale.setTransparency(0.9);
        behind.setSize(96);
        behind.setColor(pale);
        // A long text on a fifth slide, beginning where the headlines do but 400 high instead of
        // 40, so its frame makes another key.
        Font text = made.slide()
                        .textBox(QStringLiteral("They all came early. ").repeated(30))
                        .at(40, 60, 800, 400)
                        .lastShape()
                        .textFrame()
                        .textRange()
                        .font();
        text.setColor(Color::fromRgb(former));
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (size_t i = 0; i < 3; ++i)
                headlines[i].setColor(Color::fromRgb(wine));
            return repeated.keep();
        }),
                  S_OK);
        EXPECT_EQ(headlines.back().color(), Color::fromRgb(wine)) << former;
        EXPECT_EQ(behind.color(), pale) << former;
        // Blue body text goes along with the headlines, while black text stays black, as it would
        // on a slide of plain words.
        EXPECT_EQ(text.color(), Color::fromRgb(former == black ? black : wine)) << "it says nothing but its words";
    }
}

// No place comes back on more than half of the six slides, so the headlines can be matched by
// colour only. Four boxes turn black, and the title has to follow them. With a single title,
// titles and boxes vote together, and black wins.
TEST(RepeatedColors, titlesAreLikeTheHeadlinesInBoxesButFiguresBelowThemArent)
{
    const TestRuntime runtime;
    testApplication();
    const Color amber = Color::fromRgb(0xFF805000), black = Color::fromRgb(0xFF000000);
    Deck made = deck();
    std::vector<Font> words;
    // The left edge moves with the top, so boxes with different tops have neither coordinate in
    // common.
    const auto add = [&](double top, int size) {
        words.push_back(
            made.textBox("214 members").at(40 + top, top, 400, 40).lastShape().textFrame().textRange().font());
        words.back().setSize(size);
    };
    for (int i = 1; i <= 4; ++i) {
        made.slide(LayoutBlank);
        add(10 * i, 24);
    }
    made.slide(LayoutTitleOnly);
    made.shape(5, 1).textFrame().textRange().setText("Harvest");
    words.push_back(made.shape(5, 1).textFrame().textRange().font());
    made.slide(LayoutBlank);
    // This box has the frame of the one on slide 2. Two texts on six slides are too few for a look
    // that comes back (4 < 6).
    add(20, 24);
    // The largest words on the slide, but the box at 20 begins above them. standsOnTop() therefore
    // turns them down as a headline, and they stay amber.
    add(70, 48);
    for (Font& one : words)
        one.setColor(amber);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (size_t i = 0; i < 4; ++i)
            words[i].setColor(black);
        return repeated.keep();
    }),
              S_OK);
    EXPECT_EQ(words[4].color(), black);
    EXPECT_EQ(words[6].color(), amber);
}

// Titles lead and names follow. Three of five titles turn wine, which wins among the titles alone.
// If the four blue names had a vote as well, blue would win by six to three.
TEST(RepeatedColors, namesAboveTheTitlesFollowThese)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF083F8C), wine = Color::fromRgb(0xFF6E151D);
    Deck made = deck();
    std::vector<Font> titles, names;
    for (int i = 1; i <= 5; ++i) {
        made.slide(LayoutTitleOnly).shape(i, 1).textFrame().textRange().setText("Harvest");
        // The fifth title stands at 40 instead of 80, so its frame isn't that of the others. It
        // joins their group as a headline in the same colour.
        made.shape(i, 1).setFrame({60, i == 5 ? 40.f : 80.f, 800, 60});
        titles.push_back(made.shape(i, 1).textFrame().textRange().font());
        if (i < 5)
            names.push_back(
                made.textBox("Orchard club").at(24, 18, 300, 34).lastShape().textFrame().textRange().font());
    }
    for (std::vector<Font>* texts : {&titles, &names})
        for (Font& one : *texts)
            one.setColor(blue);
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors repeated(made.presentation().slides().all());
        for (size_t i = 0; i < 3; ++i)
            titles[i].setColor(wine);
        return repeated.keep();
    }),
              S_OK);
    for (const std::vector<Font>* texts : {&titles, &names})
        for (const Font& one : *texts)
            EXPECT_EQ(one.color(), wine);
}

// Bands on three slides and two circles on the last share a blue, and the bands move to accent 1.
// The circles go with them if that is green. If it is coral, close to the red circle beside them,
// both have to stay blue.
TEST(RepeatedColors, circlesOfAllSizesGoWithTheBandsInTheirColourOrStayTogetherBesideAWarning)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF4472C4, red = 0xFFC00000, green = 0xFF2A7758, coral = 0xFFD23B47;
    for (const QRgb next : {green, coral}) {
        Deck made = deck();
        _Master& master = made.presentation().designs().item(1)->master();
        drawing::ThemeColorScheme scheme = master.colorScheme();
        // Accent 1 is set to the colour under test before any shape is made, so that the bands get
        // it by name.
        scheme.setColor(Color::Accent1, Color::fromRgb(next));
        ASSERT_EQ(master.setColorScheme(scheme), S_OK);
        for (int slide = 0; slide < 3; ++slide) {
            made.slide().shape().at(0, 0, 960, 54).fill(Color::fromRgb(blue));
            made.lastShape().lineFormat().setVisible(false);
        }
        const auto addCircle = [&](double left, double size, QRgb color) -> Shape& {
            Shape& circle = made.shape().at(left, 150, size, size).fill(Color::fromRgb(color)).lastShape();
            circle.drawing().setGeometry(drawing::Geometry2D("ellipse"));
            circle.lineFormat().setVisible(false);
            return circle;
        };
        // The sizes differ, 210 and 146, so the two are alike in colour and form but not in frame.
        // The red one is the warning.
        const Shape &large = addCircle(70, 210, blue), &small = addCircle(530, 146, blue);
        addCircle(720, 180, red);
        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors repeated(made.presentation().slides().all());
            for (int slide = 1; slide <= 3; ++slide)
                made.shape(slide, 1).setFill(Fill::solid(accent(1)));
            return repeated.keep();
        }),
                  S_OK);
        // The width is printed on failure to tell which of the two circles went wrong.
        for (const Shape* circle : {&large, &small})
            EXPECT_EQ(circle->fill().color(), next == green ? accent(1) : Color::fromRgb(blue)) << circle->width();
    }
}

// The yellow bars stand in different places, so each look has one shape and no colour gets the two
// votes it needs. Neither their new accent 1 nor that of the long grey bar may pass to the shorter
// yellow one, which has accent 6.
TEST(RepeatedColors, aBarDoesntTakeTheHueOfAGreyOneBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFFFC000, grey = 0xFF92857A;
    Deck made = deck();
    const auto addBar = [&](const QRectF& frame, QRgb color) -> Shape& {
        Shape& bar = made.textBox("").lastShape(); // which has no edge
        bar.setFrame(frame);
        bar.setFill(Fill::solid(Color::fromRgb(color)));
        return bar;
    };
    std::vector<Shape*> others;
    for (const double left : {40, 200, 360}) {
        made.slide();
        others.push_back(&addBar({left, 100, 90, 60}, yellow));
    }
    // The grey bar lies right above the yellow one with the same left edge and height, but is 440
    // wide instead of 120.
    made.slide();
    others.push_back(&addBar({40, 400, 440, 50}, grey));
    Shape& shorter = addBar({40, 460, 120, 50}, yellow);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook(made.presentation().slides().all(), SlideMemory::Scheme, [&] {
            for (Shape* other : others)
                other->setFill(Fill::solid(accent(1)));
            return shorter.setFill(Fill::solid(accent(6)));
        });
    }),
              S_OK);
    for (const Shape* other : others)
        EXPECT_EQ(other->fill(), Fill::solid(accent(1)));
    EXPECT_EQ(shorter.fill(), Fill::solid(accent(6)));
}
