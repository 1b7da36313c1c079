/*
 * Checks which theme colours the shapes, texts and cells of a slide get when it is recoloured. A
 * test builds a slide with colours set by value, in some cases tags its shapes as a recognized
 * diagram, and applies a theme on a light or dark page. It then looks either at the index of the
 * scheme colour a part was given, or at the colour really shown, through shownOn, where contrast
 * or lightness counts. Recognized shapes must be tagged before the recolouring, as the tags tell
 * which of them belong together.
 */
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/theme/colour/colours_test.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/testruntime.h"

using namespace theme_color;
using drawing::Fill;

TEST(UnitColors, aDiagramInShadesOfOneColourStaysOneWithItsEdgesAndArrows)
{
    constexpr QRgb green = 0x2E8B57, paleGreen = 0xCFE8D6;
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    std::vector<Shape*> cards;
    // The place is worked out before the card is added, so the three begin at 60, 300 and 540.
    for (const QRgb color : {paleGreen, paleGreen, green}) {
        const double left = 60 + 240 * double(cards.size());
        cards.push_back(&addCard(deck, {left, 60, 200, 160}, rgb(color)));
        drawing::Outline edge = cards.back()->line();
        edge.setFill(Fill::solid(rgb(green)));
        cards.back()->setLine(edge);
        // The heading is set larger than the words below it, so that the two differ in more than
        // their place.
        fontOf(addBlackText(deck, {left + 10, 70, 180, 30}, "A heading")).setSize(20);
        addBlackText(deck, {left + 10, 120, 180, 60}, "Some words that tell more");
    }
    const Shape& arrow = addCard(deck, {270, 400, 60, 20}, rgb(green));

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    // Without tags the shapes wouldn't have been read as a diagram, and the checks below would be
    // about something else.
    ASSERT_GT(cards[0]->tags().count(), 0) << "no diagram";
    EXPECT_EQ(indexOf(arrow.fill()), Accent1);
    for (const Shape* card : cards) {
        EXPECT_EQ(indexOf(card->fill()), Accent1);
        EXPECT_EQ(indexOf(*card->line().fill()), Accent1);
    }
    // They share the index Accent1, so the pale card can be told from the green one only by its
    // brightness.
    EXPECT_GT(cards[0]->fill().color().brightness(), cards[2]->fill().color().brightness());
}

TEST(UnitColors, stepsThatWereReadAsTwoSectionsTakeOneColourWithTheirArrows)
{
    constexpr QRgb green = 0x1F4D36, paleGreen = 0xE4EDE7;
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    std::vector<Shape*> steps, arrows;
    RecognizedDiagram read{.groups = std::vector<std::vector<RecognizedUnit>>(2)};
    // Gives a shape the green line, keeps it for the checks at the end and enters it in its
    // section under the type and place given.
    const auto add = [&](std::vector<Shape*>& shapes, Shape& shape, std::vector<RecognizedUnit>& section,
                         const QString& type, const QString& place) {
        drawing::Outline line = shape.line();
        line.setFill(Fill::solid(rgb(green)));
        shape.setLine(line);
        shapes.push_back(&shape);
        section.push_back({type, place, shape.id(), {}});
    };
    for (const QRgb color : {paleGreen, paleGreen, paleGreen, green}) {
        // Taken before add makes steps longer. It gives both parts of the place: steps 0 to 3
        // become 1_1_1, 1_1_2, 1_2_1 and 1_2_2.
        const size_t number = steps.size();
        const float left = 50 + 220 * float(number);
        std::vector<RecognizedUnit>& section = read.groups[number / 2];
        const QString place = QStringLiteral("1_%1_").arg(number / 2 + 1);
        add(steps, addCard(deck, {left, 400, 180, 70}, rgb(color), "A committee"), section, "l_h_f",
            place + QString::number(number % 2 + 1));
        // Steps 0 and 2 have an arrow to their neighbour in the same section. It runs at y = 435,
        // half the height of a step, with 4 free at both ends.
        if (number % 2 == 0)
            add(arrows, *slide.shapes().addLine(left + 184, 435, left + 216, 435), section, "l_h_x", place + '1');
    }
    // The arrow between the second step, which ends at 450, and the third, which begins at 490,
    // joins the two sections. It belongs to neither and so goes to others.
    add(arrows, *slide.shapes().addLine(454, 435, 486, 435), read.others, "l_i", "1_1");
    ASSERT_EQ(tagRecognizedDiagram(slide, read, RecognizedBy::LocalRules), S_OK);

    ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);

    for (const Shape* step : steps) {
        EXPECT_EQ(indexOf(step->fill()), Accent1);
        EXPECT_EQ(indexOf(*step->line().fill()), Accent1);
    }
    for (const Shape* arrow : arrows)
        EXPECT_EQ(indexOf(*arrow->line().fill()), Accent1);
}

TEST(UnitColors, whiteCardsOfADiagramTakeNoAccent)
{
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    std::vector<Shape*> cards;
    RecognizedDiagram read{.groups = std::vector<std::vector<RecognizedUnit>>(2)};
    for (std::vector<RecognizedUnit>& section : read.groups) {
        // The cards already there give the place of the next: 80 for the first and 260 for the
        // second.
        const double top = 80 + 180 * double(cards.size());
        const QString place = QStringLiteral("1_%1_1").arg(cards.size() + 1);
        cards.push_back(&addCard(deck, {550, top, 350, 160}, rgb(0xFFFFFF)));
        const Shape& words = addBlackText(deck, {630, top + 20, 260, 120}, "Order battery packs now?");
        section = {{"l_h_i", place, cards.back()->id(), {}}, {"l_h_f", place, words.id(), {}}};
    }
    ASSERT_EQ(tagRecognizedDiagram(deck.on(1), read, RecognizedBy::LocalRules), S_OK);

    const UpdateThemeColorParams params;
    ASSERT_EQ(deck.tool().change([&] { // alone: what is lost on a page of its kind would be corrected
        // The master gets the theme first, and if that fails the slide isn't touched and the
        // failure is handed on.
        const HRESULT code = applyThemeColorsToMaster(deck.on(1).master(), sea, BackgroundDark1);
        return failed(code) ? code : ChangeThemeColor().updateThemeColor(&deck.on(1), true, &params);
    }),
              S_OK);

    // Whatever else a white card becomes on the dark page, an accent would make it a coloured one.
    for (const Shape* card : cards)
        EXPECT_FALSE(isAccent(indexOf(card->fill())));
}

TEST(UnitColors, discsBelowWhiteSignsTakeTheColourOfTheirDiagram)
{
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    std::vector<Shape*> discs;
    RecognizedDiagram read{.groups = std::vector<std::vector<RecognizedUnit>>(3)};
    for (std::vector<RecognizedUnit>& section : read.groups) {
        const double left = 80 + 280 * double(discs.size());
        const QString place = QStringLiteral("1_%1_").arg(discs.size() + 1);
        discs.push_back(&addCard(deck, {left, 150, 60, 60}, rgb(0x1F497D)));
        // The sign is centred on its disc: 15 on each side and 30 for itself make 60. It has the
        // same type as the disc and differs from it in the last part of its place.
        const Shape& sign = addCard(deck, {left + 15, 165, 30, 30}, rgb(0xFFFFFF));
        const Shape& words = addBlackText(deck, {left, 230, 200, 40}, "What it does");
        section = {{"l_h_x", place + '1', discs.back()->id(), {}},
                   {"l_h_x", place + '2', sign.id(), {}},
                   {"l_h_f", place + '1', words.id(), {}}};
    }
    ASSERT_EQ(tagRecognizedDiagram(deck.on(1), read, RecognizedBy::LocalRules), S_OK);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    for (const Shape* disc : discs)
        EXPECT_EQ(indexOf(disc->fill()), Accent1);
}

TEST(UnitColors, theUnitAfterALargeFigureStaysPlain)
{
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    std::vector<Shape*> figures;
    RecognizedDiagram read{.groups = std::vector<std::vector<RecognizedUnit>>(3)};
    for (std::vector<RecognizedUnit>& section : read.groups) {
        const double left = 80 + 280 * double(figures.size());
        const QString place = QStringLiteral("1_%1_1").arg(figures.size() + 1);
        figures.push_back(&addBlackText(deck, {left, 150, 200, 60}, "24 classes"));
        // Just the two digits become green, which splits the text into two runs, while the word
        // after them stays black.
        figures.back()->textFrame().textRange().characters(0, 2).font().setColor(rgb(0x1E6F42));
        const Shape& rule = addCard(deck, {left, 215, 200, 4}, rgb(0x1E6F42));
        section = {{"l_h_a", place, figures.back()->id(), {}}, {"l_h_i", place, rule.id(), {}}};
    }
    ASSERT_EQ(tagRecognizedDiagram(deck.on(1), read, RecognizedBy::LocalRules), S_OK);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    for (const Shape* figure : figures) {
        const BEAUTIFYDOCUMENT::TextRuns runs = BEAUTIFYDOCUMENT::textRunsOf(*figure);
        // Both runs are read by index below, so the test has to stop here if there are fewer.
        ASSERT_EQ(runs.size(), 2);
        EXPECT_EQ(indexOf(runs[0].fill), Accent1);
        EXPECT_FALSE(isAccent(indexOf(runs[1].fill)));
    }
}

TEST(UnitColors, darkCellsStayDarkBelowAHeadThatIsSetOffStill)
{
    constexpr QRgb slate = 0x26264A, crimson = 0xB0104A;
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    Table& table = *deck.on(1).shapes().addTable(4, 2, 100, 100, 500, 200)->table();
    // Rows and columns count from 1, and row 1 is the head.
    for (int row = 1; row <= 4; ++row)
        for (int column = 1; column <= 2; ++column)
            table.cell(row, column)->setFill(Fill::solid(rgb(row == 1 ? crimson : slate)));

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    const QRgb head = shownOn(deck.on(1), table.cell(1, 1)->fill().color());
    const QRgb body = shownOn(deck.on(1), table.cell(2, 1)->fill().color());
    // The head must remain distinct from the rows, and the rows dark enough for white text. The
    // crimson head has a lightness of 0.38, above the limit of isDark, so this table doesn't count
    // as dark throughout.
    EXPECT_GT(drawing::contrast(head, body), 1.2);
    EXPECT_GT(drawing::contrast(body, 0xFFFFFFFF), 7);
}

TEST(UnitColors, cardsThatAreToldApartGoOnBearingLightWords)
{
    // The colours of this theme differ in how well they bear white, so a card's fill can't be
    // chosen by its hue alone.
    const QVector<QColor> muted{"#1c2026", "#ffffff", "#2d3a4c", "#edf1f7", "#5b8fca", "#a4689a",
                                "#0087ab", "#8173b1", "#008994", "#557093", "#3c75ae", "#7e6c88"};
    Deck deck = ::deck().slide();
    std::vector<const Shape*> cards;
    for (const QRgb color : {0x5B7F95, 0xB5652A, 0x7A8B3C}) {
        cards.push_back(&addCard(deck, {50 + 250.0 * double(cards.size()), 200, 200, 100}, rgb(color), "Trade"));
        fontOf(*cards.back()).setColor(rgb(0xFFFFFF));
    }

    ASSERT_EQ(recolour(deck.on(1), muted, BackgroundLight1), S_OK);

    // White is what the words had, so the fills are measured against it, whatever colour the words
    // have now.
    for (const Shape* card : cards)
        EXPECT_GE(drawing::contrast(shownOn(deck.on(1), card->fill().color()), 0xFFFFFFFF), 3);
}

TEST(UnitColors, whiteWordsOnGreyStayLightInAThemeWithAnotherWhite)
{
    Deck deck = ::deck().slide();
    const Shape& card = addCard(deck, {50, 200, 200, 100}, rgb(0x7F7F7F), "Your own first visit");
    fontOf(card).setColor(rgb(0xFFFFFF));

    ASSERT_EQ(recolour(deck.on(1), wine, BackgroundLight1), S_OK);

    // The white of this theme may be another one, so the words are only asked to be light and not
    // to be 0xFFFFFF.
    EXPECT_GT(qGray(shownOn(deck.on(1), fontOf(card).color())), 200);
}

TEST(UnitColors, aBoxThatIsNearlyGreyGoesWithTheHeadInItsHue)
{
    Deck deck = ::deck().slide();
    const Shape& head = addCard(deck, {50, 100, 400, 50}, rgb(0x335C74), "Counted");
    // The channels of this box lie just 16 apart, from 220 to 236, yet its hue is about 202
    // degrees, the same as that of the head.
    const Shape& box = addCard(deck, {50, 170, 400, 70}, rgb(0xDCE6EC), "In the street");

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    EXPECT_EQ(indexOf(box.fill()), indexOf(head.fill()));
}

TEST(UnitColors, aTaupePanelStaysWithItsLightFiguresWordsAndArrows)
{
    constexpr QRgb taupe = 0xFF94857B, yellow = 0xFFFFC000;
    const QVector<QColor> harbour{"#1b2a41", "#eef3f8", "#0f2c52", "#e8ecf2", "#1f5fa8", "#ef6f61",
                                  "#2a9d9b", "#e9a93b", "#73869e", "#5868b8", "#1f5fa8", "#73869e"};
    // Both modes are needed, since Background1 is light on one page and dark on the other, while
    // the panel stays as it is. Words and arrow that simply followed it would turn dark on the
    // taupe.
    for (const int mode : {BackgroundLight1, BackgroundDark1}) {
        Deck deck = ::deck().slide();
        const Shape& panel = addCard(deck, {0, 110, 960, 430}, rgb(taupe));
        addCard(deck, {50, 330, 180, 150}, rgb(yellow));
        Shape& figure = addBlackText(deck, {50, 150, 300, 60}, "41 %");
        fontOf(figure).setSize(32);
        fontOf(figure).setColor(rgb(yellow));
        Shape& words = addBlackText(deck, {50, 220, 300, 40}, "of all wheels");
        fontOf(words).setColor(drawing::Color(drawing::Color::Background1));
        Shape& arrow = *deck.on(1).shapes().addLine(400, 200, 500, 200);
        drawing::Outline line = arrow.line();
        line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)));
        arrow.setLine(line);

        ASSERT_EQ(recolour(deck.on(1), harbour, mode), S_OK);

        EXPECT_EQ(shownOn(deck.on(1), panel.fill().color()), taupe);
        // The colours may change as long as they stay lighter than the panel, so luminance is
        // compared and not the exact value. The mode in the message tells which page failed.
        for (const drawing::Color& color :
             {fontOf(figure).color(), fontOf(words).color(), arrow.line().fill()->color()})
            EXPECT_GT(drawing::relativeLuminance(shownOn(deck.on(1), color)), drawing::relativeLuminance(taupe))
                << mode;
    }
}
