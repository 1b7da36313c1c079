/*
 * Builds small slides with coloured shapes, words and outlines, gives them the colours of a new
 * look, and checks which of them end up with their first colour again and which follow the look. A
 * deck is made and painted first; then the new colours are set inside a callback or by
 * giveAccents, and the results are read once that call has returned. Many tests run a case that
 * has to stay beside a near one that has to change, so that keeping everything fails as surely as
 * keeping nothing. A TestRuntime and testApplication come before the first deck in each test.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

namespace
{

// With a bar at the edge of each page, and headlines in another colour.
Deck dressedIn(QRgb art, QRgb headline)
{
    Deck made = deck().slide(LayoutTitleOnly);
    // The bar goes on the layout and not on the slide, so its colour counts as the dress of the
    // deck and not as something that the slide itself says.
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 20, 540)->setFill(plain(art));
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("Four stocks");
    title.font().setColor(Color::fromRgb(headline));
    return made;
}

// Returns what changeColors returns, so a caller has to check for S_OK before the fills mean
// anything. Beside the fill, each shape gets an outline in the first accent, whatever colour is
// passed.
HRESULT changeFills(Deck& made, const std::vector<Shape*>& shapes, const Color& color)
{
    return changeColors(made, [&] {
        for (Shape* shape : shapes) {
            shape->setFill(Fill::solid(color));
            // The outline is changed in a local value and handed back with setLine; without that
            // last step the shape would keep its old edge.
            drawing::Outline line = shape->line();
            line.setFill(Fill::solid(accent(1)));
            shape->setLine(line);
        }
        return S_OK;
    });
}

// From the first one on, each by so much further to the right.
std::vector<Shape*> addRow(Deck& made, const QRectF& first, double step, const std::vector<QRgb>& colors,
                           const char* words = "")
{
    // The pointers lead to shapes of the deck, in the order of the colours, so a test can compare
    // boxes[i] with colors[i]. They are used while the deck is alive and must not outlast it.
    std::vector<Shape*> boxes;
    for (const QRgb color : colors) {
        boxes.push_back(&made.shape().text(words).lastShape());
        // The box is already in the list here, hence the minus one: with a first frame at 100 and
        // a step of 250 the boxes begin at 100, 350 and 600.
        boxes.back()->setFrame(first.translated(step * double(boxes.size() - 1), 0));
        boxes.back()->setFill(plain(color));
    }
    return boxes;
}

// A ring is a shape whose colour is in its outline alone. It has to be added after the picture
// that it marks, as the callers do.
void addRing(Deck& made, const QRectF& frame, QRgb color)
{
    Shape& ring = made.shape().lastShape();
    ring.setFrame(frame);
    // A default Fill replaces whatever a new shape comes with, so that no second colour takes part
    // in the comparison.
    ring.setFill(Fill());
    drawing::Outline line = ring.line();
    line.setFill(plain(color));
    line.setWidth(2);
    ring.setLine(line);
}

} // namespace

// Green words stand out in an amber or navy deck and have to come back after the change. In a
// green deck the same words are only dressed like the rest and have to follow. The part in a
// darker green has to share the fate of the words in both cases.
TEST(SpeakingColors, wordsKeepAColourThatIsNotTheDecksWithWhatSharesIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRgb art : {amber, green, navy}) {
        Deck made = dressedIn(art, navy);
        // A longer text in the default colour, so that the green words are the exception on the
        // slide and not its usual ink.
        made.textBox("Empty kilometres on the pilot routes, December was slow").at(500, 300, 300, 100);
        // The Font is held by value and still reads and sets the text on the slide. That is why
        // one object serves to paint the words, to change them and to check them.
        Font words = made.textBox("41 to 27 %").at(500, 100, 300, 60).lastShape().textFrame().textRange().font();
        words.setColor(Color::fromRgb(green));
        constexpr QRgb darker = 0xFF548235;
        Shape& part = made.shape().at(100, 200, 200, 40).text("Pilot routes").fill(Color::fromRgb(darker)).lastShape();
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   words.setColor(accent(1));
                                   return part.setFill(Fill::solid(accent(1)));
                               }),
                  S_OK);
        // Two truths are compared, not two colours: for green art the left side has to be false,
        // so words that stay green there fail the test as well.
        EXPECT_EQ(words.color() == Color::fromRgb(green), art != green);
        EXPECT_EQ(part.fill() == plain(darker), art != green);
    }
}

// Green beside red is kept, pale or strong, also when the heights differ a little (150 and 122).
// Pale green beside pale blue says nothing and has to follow the look. Both cards are checked
// against one flag, as a pair of which only one half stays would be wrong.
TEST(SpeakingColors, cardsForAndAgainstStayGreenAndRed)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleGreen = 0xFFE5F0DA, paleRed = 0xFFF8E0DA, paleBlue = 0xFFDCE6F5;
    constexpr QRgb dullGreen = 0xFF3A8F4D, red = 0xFFC0392B;
    constexpr float height = 150, nearly = 122;
    for (const auto& [green, other, otherHeight, stay] : {std::tuple(paleGreen, paleRed, height, true),
                                                          {paleGreen, paleRed, nearly, true},
                                                          {paleGreen, paleBlue, height, false},
                                                          {dullGreen, red, height, true}}) {
        Deck made = deck().slide();
        std::vector<Shape*> cards;
        for (const QRgb color : {green, other}) {
            // The list is empty only for the first card, so that one is always 150 high and the
            // second takes the height of the case. They stand at 100 and 400, 280 wide, with a gap
            // of 20 between them.
            made.shape().at(100 + 300 * float(cards.size()), 200, 280, cards.empty() ? height : otherHeight);
            cards.push_back(&made.text("Close").lastShape());
            cards.back()->setFill(plain(color));
        }
        giveAccents(made, cards);
        EXPECT_EQ(cards[0]->fill() == plain(green), stay);
        EXPECT_EQ(cards[1]->fill() == plain(other), stay);
    }
}

// The two small fields in pale green and pale red are a pair that speaks. A third field, larger
// and of another shade, has to stay when it is green like one of them, and to follow the look when
// it is blue.
TEST(SpeakingColors, aLargerFieldStaysAsPaleAsItsLike)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleGreen = 0xFFD8E4BC, paleRed = 0xFFE6B8B7, paleBlue = 0xFFB8CCE4;
    for (const auto& [color, stays] : {std::pair(0xFFC4D79B, true), {paleBlue, false}}) {
        Deck made = deck().slide();
        std::vector<Shape*> fields = addRow(made, {400, 200, 200, 110}, 250, {paleGreen, paleRed}, "Clay");
        fields.push_back(&made.shape().at(60, 200, 300, 200).text("Slate").fill(Color::fromRgb(color)).lastShape());
        giveAccents(made, fields);
        // Only the large field is looked at; the other two are there to give it something to
        // belong to.
        EXPECT_EQ(fields.back()->fill() == plain(color), stays);
    }
}

// Orange is no clear red, so the cards alone do not say yes and no. Below a red and a green
// heading they do and have to stay; below black headings the very same cards have to take the new
// colours.
TEST(SpeakingColors, orangeCardsSayNoBesideGreenOnesBelowHeadingsThatDoSo)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFF8CBAD, paleGreen = 0xFFC5E0B4;
    for (const bool isSaid : {true, false}) {
        Deck made = deck().slide();
        std::vector<Shape*> cards;
        for (const auto& [color, ink] : {std::pair(orange, 0xFFC00000), {paleGreen, 0xFF548235}}) {
            const float left = 100 + 300 * float(cards.size());
            // Each heading has the left edge and the width of its card and ends at 180, 20 above
            // it, so that it can be told which card it belongs to.
            made.textBox("Like this").at(left, 150, 280, 30);
            made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(isSaid ? ink : 0xFF000000));
            cards.push_back(&made.shape().at(left, 200, 280, 60).text("A cat").lastShape());
            cards.back()->setFill(plain(color));
        }
        giveAccents(made, cards);
        EXPECT_EQ(cards[0]->fill() == plain(orange), isSaid);
        EXPECT_EQ(cards[1]->fill() == plain(paleGreen), isSaid);
    }
}

// One strong red between two pale blue boxes has to stay. The check of the first box makes sure
// that this does not hold back its neighbours, which have to lose their pale blue.
TEST(SpeakingColors, aRedBoxAmongPaleOnesWarns)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC0392B, paleBlue = 0xFFDCE6F5;
    Deck made = deck().slide();
    const std::vector<Shape*> boxes = addRow(made, {100, 200, 200, 80}, 250, {paleBlue, red, paleBlue}, "Call 4400");
    giveAccents(made, boxes);
    EXPECT_EQ(boxes[1]->fill(), plain(red));
    EXPECT_NE(boxes[0]->fill(), plain(paleBlue));
}

// The box refers to an accent and has no colour of its own, so a new scheme would change it
// without touching its fill. A red from the fourth accent has to stay; the same red as the first
// accent is the dress of the deck and has to go.
TEST(SpeakingColors, aRedOfTheThemeWarnsUnlessTheDeckIsDressedInIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb warning = 0xFFC0392B, teal = 0xFF2E7D7A;
    for (const int number : {1, 4}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(teal));
        // This has to come after teal is set: for number 1 it overwrites the first accent, while
        // for number 4 teal remains there and the red goes to Accent4.
        scheme.setColor(Color::SchemeColor(Color::Accent1 + number - 1), Color::fromRgb(warning));
        ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
        Shape& box = made.shape().at(100, 300, 400, 60).text("Call 4400").lastShape();
        box.setFill(Fill::solid(accent(number)));
        // Only the scheme of the master changes here and no shape is touched, unlike in the tests
        // that set fills inside the callback.
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Scheme, [&] {
                return made.on(1).master()->setColorScheme(drawing::ThemeColorScheme::standard());
            });
        }),
                  S_OK);
        // The colour is resolved through the theme of the slide, so it does not matter whether the
        // red is kept as a plain colour or by way of the theme.
        EXPECT_EQ(box.fill().color().toRgb(made.on(1).themeAgent().interpreter()) == warning, number != 1);
    }
}

// All six cards are painted in one red, as a red look might do, which would hide the two that
// warn. It is not enough that these get their darker red back: the four grey ones have to become
// grey again, too.
TEST(SpeakingColors, redOnesAmongGreyCardsStandOutInARedLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF595959, warning = 0xFFC00000;
    const std::vector colors{grey, grey, grey, grey, warning, warning};
    Deck made = deck().slide();
    const std::vector<Shape*> cards = addRow(made, {20, 200, 130, 80}, 150, colors, "Dose");
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (Shape* card : cards)
                                   card->setFill(plain(red));
                               return S_OK;
                           }),
              S_OK);
    for (size_t i = 0; i < cards.size(); ++i)
        EXPECT_EQ(cards[i]->fill(), plain(colors[i])) << i;
}

// The slide turns dark while only the first panel is given a new fill; the other two still have
// their pale ones. All three have to end up dark, also the third, which lies below the first and
// is no neighbour of the second.
TEST(SpeakingColors, panelsInLineTurnDarkTogether)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [first, second] : {std::pair(0xFFFDF0E0, 0xFFEAF0F7), std::pair(0xFFE4F7F3, 0xFFF1F4F5)}) {
        Deck made = deck().slide();
        std::vector<Shape*> panels = addRow(made, {100, 40, 220, 230}, 250, {first, second});
        panels.push_back(&made.shape().at(100, 280, 220, 230).lastShape()); // beside the first one alone
        panels.back()->setFill(plain(0xFFD5EED0));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // The slide has to leave the background of its master first, so
                                   // that the dark one set next is its own.
                                   made.on(1).setFollowMasterBackground(false);
                                   made.on(1).background().item(1)->setFill(plain(0xFF0F1830));
                                   Color pale = accent(2);
                                   pale.setBrightness(0.8);
                                   panels[0]->setFill(Fill::solid(pale));
                                   // The mapping turns about which theme colours serve as text and
                                   // as background, so it belongs to the same change as the dark
                                   // page.
                                   return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
                               }),
                  S_OK);
        // A limit and no exact shade is asked for. The first panel began at a qGray of 241 of 255,
        // (253 * 11 + 240 * 16 + 224 * 5) / 32, and the new page has 24, so 100 parts dark panels
        // clearly from pale ones.
        for (const Shape* panel : panels)
            EXPECT_LT(qGray(panel->fill().color().toRgb(made.on(1).themeAgent().interpreter())), 100) << first;
    }
}

// The title is amber, so amber is a colour of the deck and would have to follow the look on a
// common box. On a smiley or a sun it belongs to the thing drawn and has to stay, even when the
// sun has words in it.
TEST(SpeakingColors, aFaceAndASunStayYellowInAYellowDeck)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [form, words] : {std::pair("smileyFace", ""), {"sun", "Bread!"}}) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText("Summer");
        made.shape(1, 1).textFrame().textRange().font().setColor(Color::fromRgb(amber));
        Shape& drawn = made.shape().at(100, 200, 80, 80).text(words).lastShape();
        drawn.drawing().setGeometry(drawing::Geometry2D(QByteArray(form)));
        drawn.setFill(plain(amber));
        giveAccents(made, {&drawn});
        EXPECT_EQ(drawn.fill(), plain(amber)) << form;
    }
}

// The same three colours stand for a drawing when the parts are 40, 80 and 120 in size, and for
// mere cards when all are 80. The first have to stay and the second have to follow, so it is the
// forms that decide here and not the hues.
TEST(SpeakingColors, aDrawingKeepsItsColoursAndEqualCardsDont)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDrawing : {true, false}) {
        Deck made = deck().slide();
        const QRgb colors[] = {green, brown, blue};
        std::vector<Shape*> parts;
        for (int i = 0; i < 3; ++i) {
            const float size = isDrawing ? 40 + 40 * float(i) : 80;
            parts.push_back(&made.shape().at(100 + 200 * float(i), 200, size, size).lastShape());
            parts.back()->setFill(plain(colors[i]));
        }
        giveAccents(made, parts);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(parts[size_t(i)]->fill() == plain(colors[i]), isDrawing) << i;
    }
}

// Four small shapes on a green field stay with it when they are scattered over it, and follow the
// look when they stand in a row at 240. Field and shapes have to share one fate in either case.
TEST(SpeakingColors, aPitchWithItsPlayersStaysAndAPanelOfIconsDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isPitch : {true, false}) {
        Deck made = deck().slide();
        std::vector<Shape*> parts{&made.shape().at(100, 100, 600, 320).lastShape()};
        // Each place lies inside the field, which reaches from 100 to 700 and from 100 to 420;
        // only the heights are used or left out, so that both cases have the same spacing from
        // left to right.
        const QPointF places[] = {{150, 240}, {260, 130}, {420, 340}, {560, 190}};
        for (const QPointF& place : places)
            parts.push_back(&made.shape().at(place.x(), isPitch ? place.y() : 240, 40, 40).text("7").lastShape());
        for (Shape* part : parts)
            part->setFill(plain(part == parts.front() ? green : amber));
        giveAccents(made, parts);
        for (const Shape* part : parts)
            EXPECT_EQ(part->fill() == plain(part == parts.front() ? green : amber), isPitch);
    }
}

// The same four colours are kept when they run from slate by way of orange to brick, and given up
// when they are shuffled. The third row has no calm beginning but grows hotter from step to step,
// which has to be enough as well.
TEST(SpeakingColors, stepsFromCalmToRedKeepTheirOrder)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb slate = 0xFF7A8A99, pale = 0xFFE59866, orange = 0xFFD35400, brick = 0xFFA93226;
    const std::vector hotter{0xFFF9C89B, 0xFFF5A05A, 0xFFEC7A3C, 0xFFD9481F};
    for (const auto& [colors, areInOrder] : {std::pair(std::vector{slate, pale, orange, brick}, true),
                                             {std::vector{pale, brick, slate, orange}, false},
                                             {hotter, true}}) {
        Deck made = deck().slide();
        const std::vector<Shape*> steps = addRow(made, {40, 200, 180, 80}, 200, colors, "Days");
        giveAccents(made, steps);
        for (size_t i = 0; i < 4; ++i)
            EXPECT_EQ(steps[i]->fill() == plain(colors[i]), areInOrder) << i;
    }
}

// Both cases hold the same colours, two of them sky. They stay when the equal ones come first and
// orange leads on to rose, and have to go when sky comes back after rose, so the order is what
// counts.
TEST(SpeakingColors, roomsKeepColoursThatSeveralShareUpToTheRedOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb sky = 0xFF9DC3E6, orange = 0xFFF4B183, rose = 0xFFFF7C80;
    for (const auto& [colors, areShared] :
         {std::pair(std::array{sky, sky, orange, rose}, true), {std::array{sky, orange, rose, sky}, false}}) {
        Deck made = deck().slide();
        std::vector<Shape*> rooms;
        // Two columns and two rows, filled from left to right: the remainder gives the column and
        // the quotient the row, so number 3 stands at 365 and 227. This reading order is also the
        // order of the colours.
        for (int i = 0; i < 4; ++i) {
            rooms.push_back(
                &made.shape().at(200 + 165 * float(i % 2), 130 + 97 * float(i / 2), 163, 94).text("Room").lastShape());
            rooms.back()->setFill(plain(colors[size_t(i)]));
        }
        giveAccents(made, rooms);
        for (size_t i = 0; i < 4; ++i)
            EXPECT_EQ(rooms[i]->fill() == plain(colors[i]), areShared) << i;
    }
}

// The first colours fall in lightness from about 0.77 to 0.47. The look then gives each step an
// accent of its own, which would lose that order, so all have to come back to one accent and still
// grow darker from step to step.
TEST(SpeakingColors, stepsThatGrowDarkerBecomeShadesOfOneColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array sandToBrown{0xFFE8D3A0, 0xFFE0B97A, 0xFFD39A5A, 0xFFB8693A};
    const auto lineIn = [](const Color& color) {
        drawing::Outline line;
        line.setFill(Fill::solid(color));
        line.setWidth(19050);
        return line;
    };
    // Without growth the steps are equal boxes in a row. With 80 they are 80, 160, 240 and 320
    // high and their tops rise as much, so all of them end at 380 like a staircase.
    for (const float growth : {0, 80}) {
        Deck made = deck().slide();
        std::vector<Shape*> steps;
        for (const QRgb color : sandToBrown) {
            const float number = float(steps.size()), higher = growth * number;
            steps.push_back(
                &made.shape().at(40 + 200 * number, 300 - higher, 180, 80 + higher).text("Price").lastShape());
            steps.back()->setFill(plain(color));
            steps.back()->setLine(lineIn(Color::fromRgb(brown)));
        }
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   for (size_t i = 0; i < steps.size(); ++i)
                                       steps[i]->setFill(Fill::solid(accent(1 + int(i))));
                                   // Only the last step gets the new outline here, while all are
                                   // checked for it below: edges that were equal have to be so
                                   // again.
                                   steps.back()->setLine(lineIn(accent(4)));
                                   return S_OK;
                               }),
                  S_OK);
        // One is the highest value that lightnessF can give, so the first step passes only if it
        // is darker than white; from then on each has to be darker than the one before it.
        double lightness = 1;
        for (const Shape* step : steps) {
            const Color now = step->fill().color();
            // This compares the theme colour that a fill refers to and not its shade. Four
            // different accents that happen to grow darker would therefore not do.
            EXPECT_EQ(now.getScheme(), steps.back()->fill().color().getScheme()) << growth;
            const double next = QColor(now.toRgb(made.on(1).themeAgent().interpreter())).lightnessF();
            EXPECT_LT(next, lightness) << growth;
            lightness = next;
            EXPECT_EQ(step->line().fill()->color(), accent(4)) << growth;
        }
    }
}

// The key and the areas have the same three greens. After the change the steps of the key have to
// be well apart once more, and each area has to match its entry exactly, or the key would no
// longer explain it.
TEST(SpeakingColors, areasGoWithTheKeyThatGrowsDarker)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array green{0xFFA9C4B4, 0xFF4C8265, 0xFF1F4D36};
    Deck made = deck().slide();
    std::vector<Shape*> key, areas;
    for (const QRgb color : green) {
        const float number = float(key.size());
        key.push_back(&made.shape().at(600, 100 + 40 * number, 40, 20).fill(Color::fromRgb(color)).lastShape());
        areas.push_back(
            &made.shape().at(40 + 180 * number, 100, 180, 200 + 50 * number).fill(Color::fromRgb(color)).lastShape());
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (size_t i = 0; i < key.size(); ++i)
                                   for (Shape* shape : {key[i], areas[i]}) {
                                       Color shade = accent(1);
                                       // The look gives brightnesses of 0.1, 0.05 and 0, three
                                       // shades that can hardly be told apart. The first greens
                                       // have a lightness of about 0.72, 0.40 and 0.21, so the
                                       // gaps of more than 0.1 asked for below have to be won
                                       // back.
                                       shade.setBrightness(0.1 - 0.05 * double(i));
                                       shape->setFill(Fill::solid(shade));
                                   }
                               return S_OK;
                           }),
              S_OK);
    const auto lightnessOf = [&](size_t step) {
        return QColor(key[step]->fill().color().toRgb(made.on(1).themeAgent().interpreter())).lightnessF();
    };
    EXPECT_GT(lightnessOf(0) - lightnessOf(1), 0.1);
    EXPECT_GT(lightnessOf(1) - lightnessOf(2), 0.1);
    for (size_t i = 0; i < key.size(); ++i)
        EXPECT_EQ(key[i]->fill(), areas[i]->fill()) << i;
}

// Three boxes share a pale green and one is pale red. When all get the same tint, the odd one has
// to return to its red while the others keep the new tint, as equal ones lose nothing by it.
TEST(SpeakingColors, theOnePaleBoxThatStandsApartGoesOnDoingSo)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleGreen = 0xFFE6F2F0, paleRed = 0xFFFDE8E8;
    Deck made = deck().slide();
    const std::vector<Shape*> boxes =
        addRow(made, {40, 200, 180, 80}, 200, {paleGreen, paleGreen, paleGreen, paleRed}, "Service");
    Color pale = accent(1);
    pale.setBrightness(0.8);
    ASSERT_EQ(changeFills(made, boxes, pale), S_OK);
    EXPECT_EQ(boxes.back()->fill(), plain(paleRed));
    EXPECT_EQ(boxes.front()->fill(), Fill::solid(pale));
}

// The notice has a pale fill and an amber edge, and amber is also the colour of a box that stays.
// The edge must not go back to amber for that reason: its fill has the first accent now, and the
// edge has to go with it.
TEST(SpeakingColors, anEdgeGoesWithWhatItEncloses)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    for (const QRgb color : {amber, red, green}) // which stay
        made.shape().at(color == amber ? 40 : color == red ? 240 : 440, 100, 180, 80).lastShape().setFill(plain(color));
    Shape& notice = made.shape().at(40, 300, 600, 60).text("Report it on the same day").lastShape();
    notice.setFill(plain(0xFFFFF3C4));
    drawing::Outline line = notice.line();
    line.setFill(plain(amber));
    line.setWidth(2);
    notice.setLine(line);
    Color pale = accent(1);
    pale.setBrightness(0.8);
    ASSERT_EQ(changeFills(made, {&notice}, pale), S_OK);
    // Only the theme colour is compared, so the edge may be a lighter or darker shade of the first
    // accent than the one it was given.
    EXPECT_EQ(notice.line().fill()->color().getScheme(), accent(1).getScheme());
}

// Red art makes red a colour of the deck, so plain words in red have to follow there. A red ring
// on the picture or an exclamation mark is enough to keep them. In a navy deck the red is kept
// without either, also for Chinese words.
TEST(SpeakingColors, wordsAboutARingOnAPictureAndExclamationsStayRed)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [art, hasRing, text, stay] : {std::tuple(red, true, "Always fill this in", true),
                                                   {red, false, "Always fill this in", false},
                                                   {red, false, "Never leave this out!", true},
                                                   {navy, false, "两小时内没有人处理，系统会再提醒一次。", true},
                                                   {navy, false, "Without fail before the first of May", true}}) {
        QImage image(400, 300, QImage::Format_RGB32);
        // An even grey, so that the picture brings no hue of its own and the ring is the only red
        // thing on it.
        image.fill(Qt::lightGray);
        Deck made = dressedIn(art, navy);
        made.picture(image).at(40, 100, 400, 300);
        if (hasRing)
            addRing(made, {100, 150, 100, 60}, red);
        // Words in the default colour that outweigh most of the red ones, so that red does not
        // pass for the usual ink of the slide.
        made.textBox("Many plain words that say what is to be done here").at(500, 300, 300, 100);
        Font words = made.textBox(text).at(500, 100, 300, 60).lastShape().textFrame().textRange().font();
        words.setColor(Color::fromRgb(red));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   words.setColor(accent(1));
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(words.color() == Color::fromRgb(red), stay) << text;
    }
}

// The number sits on the left edge of the ring, partly outside it, as such marks do. It has to
// stay blue with a small ring and with one that takes in nearly the whole width of the picture,
// and to follow the look when there is none.
TEST(SpeakingColors, aNumberKeepsTheColourOfItsRingOnAPicture)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRectF& ring : {QRectF(110, 150, 100, 60), QRectF(100, 150, 390, 60), QRectF()}) { // one round a row
        QImage image(400, 300, QImage::Format_RGB32);
        image.fill(Qt::lightGray);
        Deck made = deck().slide().picture(image).at(100, 100, 400, 300);
        // A default QRectF has no size and is not valid, so the last case has a picture and a
        // number but no ring.
        if (ring.isValid())
            addRing(made, ring, blue);
        Shape& number = made.shape().at(85, 165, 30, 30).text("1").lastShape();
        number.setFill(plain(blue));
        giveAccents(made, {&number});
        EXPECT_EQ(number.fill() == plain(blue), ring.isValid());
    }
}

// Green once and red twice reads as a verdict and has to stay. With blue in place of the second
// red there are three equal inks, a mere palette, and all three have to follow.
TEST(SpeakingColors, wordsInGreenAndRedStayAndAPaletteDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb darkGreen = 0xFF2E7D32, darkRed = 0xFFC62828, darkBlue = 0xFF1F4E9E, nearlyBlack = 0xFF0B2545;
    for (const bool isPalette : {false, true}) {
        const std::array inks{darkGreen, darkRed, isPalette ? darkBlue : darkRed};
        Deck made = deck().slide();
        std::vector<Font> words;
        for (size_t i = 0; i < 3; ++i) {
            made.textBox("Some words").at(40 + 200 * float(i), 300, 180, 40);
            words.push_back(made.lastShape().textFrame().textRange().font());
            words.back().setColor(Color::fromRgb(inks[i]));
        }
        made.textBox("A heading").at(40, 200, 180, 40);
        made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(nearlyBlack));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   for (size_t i = 0; i < 3; ++i)
                                       words[i].setColor(accent(1 + int(i)));
                                   return S_OK;
                               }),
                  S_OK);
        for (size_t i = 0; i < 3; ++i)
            EXPECT_EQ(words[i].color() == Color::fromRgb(inks[i]), !isPalette) << i;
    }
}

// Green and red between two navy boxes are read as yes and no. With amber at the end there are
// four different colours, and the same green and red have to give way. The outer boxes are not
// checked.
TEST(SpeakingColors, yesAndNoAmongStepsStayGreenAndRedAndAPaletteDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dullGreen = 0xFF5B8C3E, dullRed = 0xFFB5482F;
    for (const QRgb last : {navy, amber}) {
        Deck made = deck().slide();
        const std::vector<Shape*> boxes =
            addRow(made, {40, 200, 140, 90}, 160, {navy, dullGreen, dullRed, last}, "Paid");
        giveAccents(made, boxes);
        for (const auto& [box, color] : {std::pair(boxes[1], dullGreen), {boxes[2], dullRed}})
            EXPECT_EQ(box->fill() == plain(color), last == navy);
    }
}

// The look changes the grey box alone, to a strong navy among pale blue ones. It has to be the
// same light grey as before; as the colour is resolved first, a grey that comes from the theme
// would pass, too.
TEST(SpeakingColors, aGreyBoxAmongPaleOnesStaysAsPale)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> boxes =
        addRow(made, {40, 200, 180, 110}, 220, {0xFFD6F0FA, 0xFFBFE3F4, 0xFFF2F2F2}, "Steam");
    ASSERT_EQ(changeColors(made, [&] { return boxes[2]->setFill(plain(navy)); }), S_OK);
    EXPECT_EQ(boxes[2]->fill().color().toRgb(made.on(1).themeAgent().interpreter()), 0xFFF2F2F2);
}

// The note says in German that blue means that something has to be done, so the blue words above
// it carry a meaning and have to stay. The other note has the same blue but explains no colour,
// and there they have to follow.
TEST(SpeakingColors, wordsKeepTheColourThatANoteExplains)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dark = 0xFF262626, meant = 0xFF1F5FBF;
    for (const auto& [note, stay] : {std::pair("Blau = Maßnahme nötig", true), {"Stand: Mai", false}}) {
        Deck made = deck().slide();
        std::vector<Shape*> texts;
        for (const auto& [words, color] : {std::pair("Alle Anlagen sind geprüft und laufen wieder", dark),
                                           {"Blatt schwach", meant},
                                           {note, meant}}) {
            texts.push_back(&made.shape().at(50, 80 + 100 * float(texts.size()), 500, 60).text(words).lastShape());
            texts.back()->textFrame().textRange().font().setColor(Color::fromRgb(color));
        }
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   for (Shape* text : texts)
                                       text->textFrame().textRange().font().setColor(accent(1));
                                   return S_OK;
                               }),
                  S_OK);
        // Only the words in the middle are checked: the first text is the plain one, and the note
        // is there for what it says about them.
        EXPECT_EQ(texts[1]->textFrame().textRange().font().color() == Color::fromRgb(meant), stay);
    }
}

// The art on the layout is red in all four cases, in the very red of the words. Whether that red
// still says something depends on the headline: it stays under a navy one and follows under a red
// one, for a whole sentence as for a bare figure.
TEST(SpeakingColors, redNotesAndFiguresStayBesideRedArtWhereHeadlinesAreBlue)
{
    constexpr QRgb navy = 0xFF22345C, red = 0xFFB3262B;
    const TestRuntime runtime;
    testApplication();
    for (const QRgb headline : {navy, red})
        for (const char* text : {"Fish bones turn bitter after that.", "300 g"}) {
            Deck made = dressedIn(red, headline);
            made.textBox("Chicken takes three hours, veal takes eight and fish takes no more than half an hour");
            made.textBox(text).at(40, 400, 600, 40);
            Font words = made.lastShape().textFrame().textRange().font();
            words.setColor(Color::fromRgb(red));
            ASSERT_EQ(changeColors(made, [&] { return words.setColor(accent(1)); }), S_OK);
            EXPECT_EQ(words.color() == Color::fromRgb(red), headline == navy) << text;
        }
}

// One red point among three stands out and has to stay. With a second red one, most of the points
// are red and the colour no longer singles anything out, so it has to follow.
TEST(SpeakingColors, theOneRedPointAmongPlainOnesStays)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dullRed = 0xFFA33B3B;
    for (const int last : {2, 3}) { // of the red ones
        Deck made = deck().slide();
        made.textBox("Ask us first\rShare no tables\rRead the log").at(40, 100, 400, 200);
        // Each \r begins a new paragraph, so the box holds three points that can be coloured one
        // by one.
        const TextRange points = made.lastShape().textFrame().textRange();
        for (int point = 2; point <= last; ++point)
            points.paragraph(point).font().setColor(Color::fromRgb(dullRed));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // Only the second point is changed in both cases; the third, if
                                   // it is red, keeps its colour and is there to be counted.
                                   points.paragraph(2).font().setColor(accent(1));
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(points.paragraph(2).font().color() == Color::fromRgb(dullRed), last == 2);
    }
}

// The red point refers to the first accent and the new look makes that accent blue, so the words
// would turn blue although nobody has touched them. They have to stay red all the same.
TEST(SpeakingColors, theOneRedPointStaysRedAlsoInTheDecksFirstAccent)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        return made.on(1).master()->setColorScheme(scheme);
    };
    // The red accent is part of the first state. It is therefore set in a plain change of the tool
    // and not through changeColors, which is kept for the new look.
    ASSERT_EQ(made.tool().change([&] { return setAccent(0xFFC0392B); }), S_OK);
    made.textBox("Opens first\rReaches most homes\rCosts more than the other").at(40, 100, 400, 200);
    const TextRange points = made.lastShape().textFrame().textRange();
    points.paragraph(3).font().setColor(accent(1));
    ASSERT_EQ(changeColors(made, [&] { return setAccent(blue); }), S_OK);
    const QColor now(points.paragraph(3).font().color().toRgb(made.on(1).themeAgent().interpreter()));
    // Red only has to outweigh blue, as the new look may ask for another shade of it.
    EXPECT_GT(now.red(), now.blue());
}

// Two navy bars and an amber one tell something apart when they are on one slide alone. When four
// slides have the same bars, they are part of how the deck is dressed and have to follow the look.
TEST(SpeakingColors, whatTellsBarsApartStaysUnlessEachSlideHasIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const int slides : {1, 4}) {
        Deck made = deck();
        std::vector<Shape*> bars;
        for (int slide = 1; slide <= slides; ++slide) {
            made.slide();
            // The list is replaced in each round, so at the end it holds the bars of the last
            // slide, the one that is changed below.
            bars = addRow(made, {40, 100, 180, 20}, 200, {navy, navy, amber});
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(slides)}, SlideMemory::Colors, [&] {
                for (Shape* bar : bars)
                    bar->setFill(Fill::solid(accent(1)));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(bars[0]->fill() == plain(navy), slides == 1);
    }
}

// The name lies within a navy bar that is left alone. The look gives the name a grey, and since
// the bar has not changed, the name has to be white again: it goes by the bar below it and not
// only by whether it can be read.
TEST(SpeakingColors, aNameOnABarThatStaysDoesSo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    for (const QRgb color : {navy, navy, amber})
        made.shape().at(40, color == amber ? 300 : 100, 300, 40).lastShape().setFill(plain(color));
    made.textBox("Paid").at(60, 105, 200, 30);
    Font name = made.lastShape().textFrame().textRange().font();
    name.setColor(Color(Color::Background1));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               name.setColor(Color::fromRgb(0xFFB0B0B0)); // can be read, too
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(name.color().toRgb(made.on(1).themeAgent().interpreter()), 0xFFFFFFFF);
}

// Two bubbles of unequal width, pale red and pale blue, show who is speaking. One tint for both
// would wipe that out, so both have to get their own colours back, although blue does not say the
// opposite of red.
TEST(SpeakingColors, whoSaysWhatIsToldApart)
{
    constexpr QRgb caller = 0xFFF6D5D2, called = 0xFFD6E4F0;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> bubbles;
    for (const auto& [color, width] : {std::pair(caller, 430), {called, 380}}) {
        bubbles.push_back(&made.shape().at(100, 100 + 100 * float(bubbles.size()), float(width), 60).lastShape());
        bubbles.back()->setFill(plain(color));
    }
    Color pale = accent(1);
    pale.setBrightness(0.8);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (Shape* bubble : bubbles)
                                   bubble->setFill(Fill::solid(pale));
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(bubbles[0]->fill(), plain(caller));
    EXPECT_EQ(bubbles[1]->fill(), plain(called));
}

// A single word in two colours is taken for a name drawn that way, and its first half has to keep
// its colour when the accent changes. The same letters as two words have to follow.
TEST(SpeakingColors, aNameWhoseHalvesHaveTwoColoursKeepsBoth)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOneWord : {true, false}) {
        Deck made = dressedIn(blue, blue);
        made.textBox(isOneWord ? "Orchardmen" : "Orchard men").at(700, 20, 200, 40);
        TextRange name = made.lastShape().textFrame().textRange();
        name.font().setColor(Color(Color::Accent1));
        // A length of 99 goes beyond the end of either text, so the second colour covers all that
        // is left.
        name.characters(7, 99).font().setColor(Color(Color::Accent4));
        // To be read before the change: the letters refer to the first accent, and afterwards
        // their old colour could no longer be worked out from it.
        const QRgb first = name.characters(0, 1).font().color().toRgb(made.on(1).themeAgent().interpreter());
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        colors.setColor(Color::Accent1, Color::fromRgb(0xFF8A2010));
        ASSERT_EQ(changeColors(made, [&] { return made.on(1).setColorScheme(colors); }), S_OK);
        const QRgb now = name.characters(0, 1).font().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_EQ(now == first, isOneWord);
    }
}

// The wrong one has the second accent and the right one the first. In the amber case the look puts
// red first and amber second, which would make the right one red. The two have to change places;
// in the other case red is still second and nothing needs to be turned about.
TEST(SpeakingColors, whatWentWrongStaysRedWhereALookHasTurnedTheColoursAbout)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRgb nextToRed : {amber, red}) { // in the new look
        Deck made = deck().slide(LayoutBlank);
        const auto setAccents = [&](QRgb first, QRgb second) {
            drawing::ThemeColorScheme colors = made.on(1).colorScheme();
            colors.setColor(Color::Accent1, Color::fromRgb(first));
            colors.setColor(Color::Accent2, Color::fromRgb(second));
            return made.on(1).setColorScheme(colors);
        };
        ASSERT_EQ(setAccents(blue, red), S_OK);
        const Shape& wrong = made.shape().at(100, 200, 200, 100).fill(accent(2)).lastShape();
        const Shape& right = made.shape().at(400, 200, 200, 100).fill(accent(1)).lastShape();
        ASSERT_EQ(changeColors(made, [&] { return setAccents(nextToRed == red ? green : red, nextToRed); }), S_OK);
        const auto colorOf = [&](const Shape& shape) {
            // Full opacity is put in, so that only red, green and blue decide in the comparisons.
            return shape.fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000;
        };
        EXPECT_EQ(colorOf(wrong), red) << std::hex << nextToRed;
        EXPECT_EQ(colorOf(right), nextToRed == red ? green : amber);
    }
}

// The fourth of five equal squares is coral by way of the second accent, and the look has a red
// first accent and an orange second one. All five would be reddish then, so the others have to
// take a colour that is not, or the one would no longer stand out.
TEST(SpeakingColors, theRedOneAmongEqualSquaresIsTheOnlyOneInARedLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb slate = 0xFF4A6982, coral = 0xFFE86262;
    Deck made = dressedIn(slate, slate);
    const auto setAccents = [&](QRgb first, QRgb second) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(first));
        scheme.setColor(Color::Accent2, Color::fromRgb(second));
        return made.on(1).master()->setColorScheme(scheme);
    };
    ASSERT_EQ(setAccents(slate, coral), S_OK);
    std::vector<const Shape*> squares;
    for (const char* word : {"Identity", "Situation", "Background", "Assessment", "Recommendation"}) {
        // The list is still without the new square here, so the tops are 112, 188, 264, 340 and
        // 416.
        const float top = float(112 + 76 * squares.size());
        // Only Assessment begins with an A, so it alone gets the second accent. It is the fourth
        // word and thus squares[3] in the checks.
        const Color color = accent(*word == 'A' ? 2 : 1);
        squares.push_back(&made.shape().at(76, top, 64, 64).text(QString(word).left(1)).fill(color).lastShape());
        made.textBox(QString(word) + "  what the next one has to know").at(140, top, 700, 64);
        // The word beside a square has the colour of that square, so the two belong together,
        // while the rest of the sentence keeps the plain ink.
        made.lastShape().textFrame().textRange().characters(1, int(strlen(word))).font().setColor(color);
    }
    ASSERT_EQ(changeColors(made, [&] { return setAccents(0xFFD33B47, 0xFFC6521A); }), S_OK);
    for (const Shape* square : squares) {
        const QRgb now = square->fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000;
        // The coral has to be the old one exactly, though the second accent now has another value.
        EXPECT_EQ(now == coral, square == squares[3]);
        // This speaks for the other four as well: in them red must not exceed blue, which rules
        // out both new accents.
        EXPECT_EQ(qRed(now) > qBlue(now), square == squares[3]);
    }
}
