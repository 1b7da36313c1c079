/*
 * Checks which colours on a slide stay and which turn when the look of the slide changes. Each
 * test draws parts as boxes with literal colours, changes the look through darken, changeColors or
 * changeLook, and then reads the fills and lines of the same shapes again. A colour counts as kept
 * when it still equals the literal one; where a shade may move, its contrast, hue or brightness
 * gets a bound instead. Many loops run one drawing twice with a single trait altered, so that both
 * outcomes are held. TestRuntime and testApplication come before the first deck in each test, and
 * the indices in the checks follow the order of drawing.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/document/base/color_contrast.h"

#include "host/document/fillformat.h"

// The same four colours stay or turn by how the parts lie and what they say, not by the colours
// themselves. The volcano adds a drawing without any of these four colours.
TEST(DrawnThings, aCrossingKeepsItsColoursAndABarOrAPlanOfNamesDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    // A box is left, top, width and height. The lawn spans 100 to 380 both ways and the roads
    // cross on it at 200 to 280. The blue part (250 to 275 across, 300 to 350 down) lies on the
    // upright road, the red one on the level road.
    const std::vector<DrawnPart> crossing{{{100, 100, 280, 280}, lawn},
                                          {{200, 100, 80, 280}, road},
                                          {{100, 200, 280, 80}, road},
                                          {{250, 300, 25, 50}, blue, "rect", "1"},
                                          {{300, 210, 50, 25}, red, "rect", "2"}};
    // Here the parts only touch: 100 + 280 = 380, 380 + 80 = 460 and 460 + 40 = 500, so each
    // begins where the one before it ends and none lies on another.
    const std::vector<DrawnPart> bar{
        {{100, 100, 280, 60}, lawn}, {{380, 100, 80, 60}, road}, {{460, 100, 40, 60}, blue}, {{500, 100, 20, 60}, red}};
    // The triangle ends at 200 + 190 = 390, where the ground begins. The red strip runs from 210
    // to 410 and so lies on both, and the ellipse covers the peak at 200.
    const std::vector<DrawnPart> volcano{{{100, 200, 580, 190}, 0xFFA9825A, "triangle"},
                                         {{100, 390, 580, 90}, 0xFF8A7A6A},
                                         {{370, 210, 40, 200}, 0xFFE0491B},
                                         {{330, 165, 120, 40}, 0xFFB8B4AE, "ellipse"}};
    // A copy of the crossing, so that boxes and colours are equal and only the words differ. The
    // loop also replaces the "1" and "2" of the cars.
    std::vector<DrawnPart> names = crossing;
    for (DrawnPart& part : names)
        part.text = "Storage room";
    // Only the first pair spells out its type; the others in braces take theirs from it.
    for (const auto& [parts, stay] : {std::pair(crossing, true), {volcano, true}, {bar, false}, {names, false}}) {
        Deck made = deck().slide();
        const std::vector<Shape*> shapes = draw(made, parts);
        darken(made, shapes);
        // One part with another colour is enough to make this false. For the bar and the names the
        // test therefore asks that something turned, not that every part did.
        bool areSame = true;
        for (size_t i = 0; i < parts.size(); ++i)
            areSame = areSame && shapes[i]->fill() == Fill::solid(Color::fromRgb(parts[i].color));
        EXPECT_EQ(areSame, stay);
    }
}

// Runs one staircase in wood and in shades of the first accent. Only the wood is a colour of the
// thing itself; shades of the accent have to go with the look, though they are stored as literal
// colours too.
TEST(DrawnThings, stairsKeepTheShadesOfTheirWoodAlsoSideBySide)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isWood : {true, false}) {
        Deck made = deck().slide();
        // The accent is resolved with the theme of this slide before the look changes. The three
        // shades are plain RGB values from then on, with no link to the theme left in them.
        const QColor main(accent(1).toRgb(made.on(1).themeAgent().interpreter()));
        const QRgb step = isWood ? 0xFFE3C89A : main.lighter().rgb(), landing = isWood ? 0xFFC89B62 : main.rgb(),
                   post = isWood ? 0xFF5B3A1E : main.darker().rgb();
        std::vector<DrawnPart> stairs;
        // Two equal staircases of five parts, 300 apart. The first ends at 100 + 92 = 192, well
        // before the second begins at 400, so they don't touch.
        for (const double x : {100, 400})
            for (const DrawnPart& part : {DrawnPart{{x, 300, 66, 17}, step},
                                          {{x, 283, 66, 17}, step},
                                          {{x, 217, 66, 66}, landing},
                                          {{x + 66, 217, 17, 66}, step},
                                          {{x + 83, 217, 9, 100}, post}})
                stairs.push_back(part);
        const std::vector<Shape*> shapes = draw(made, stairs);
        darken(made, shapes);
        // Parts 0 and 2 are a step and the landing of the first staircase, 5 and 7 the same two of
        // the second one. Both copies must come to the same outcome.
        for (const size_t i : {0, 2, 5, 7})
            EXPECT_EQ(shapes[i]->fill() == Fill::solid(Color::fromRgb(stairs[i].color)), isWood) << i;
    }
}

// The page turns into exactly the white of the sheet, so from then on only the edge shows where
// the sheet ends. The white must stay both with a strong red edge and with a grey one.
TEST(DrawnThings, aWhiteSheetWithAnEdgeStaysWhiteOnAWhitePage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, cream = 0xFFE8ECD8, grey = 0xFFBFBFBF, sand = 0xFFE8DCC0;
    for (const auto& [page, colorOfEdge] : {std::pair(cream, red), {blue, grey}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        // The slide needs a background of its own before it is filled, so that the page colour
        // belongs to this slide and not to its master.
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
        // The sheet ends at 100 + 236 = 336, just where the sand begins, and the three small parts
        // lie on the sheet. Parts 0 and 4 are the ones checked below.
        const std::vector<Shape*> shapes = draw(made, {{{100, 100, 168, 236}, white},
                                                       {{160, 160, 30, 170}, 0xFF8B6B45},
                                                       {{190, 180, 20, 35}, 0xFF8FA850, "ellipse"},
                                                       {{150, 150, 60, 6}, red},
                                                       {{60, 336, 300, 100}, sand}});
        drawing::Outline edge;
        edge.setFill(Fill::solid(Color::fromRgb(colorOfEdge)));
        shapes[0]->setLine(edge);
        // Only the page is changed inside changeLook; no part is touched by the change itself.
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors,
                              [&] { return slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(white))); });
        }),
                  S_OK);
        EXPECT_EQ(shapes[0]->fill(), Fill::solid(Color::fromRgb(white)));
        EXPECT_EQ(shapes[4]->fill(), Fill::solid(Color::fromRgb(sand))) << "large, and no mustard";
    }
}

// A dark part may not keep its exact colour here, so three bounds hold the new shade: seen on the
// page, of the same hue, and not too vivid. The red is clear enough on the dark page and must stay
// to the bit.
TEST(DrawnThings, whatWouldSinkIntoADarkPageBecomesALighterShadeOfItselfAndNoNeon)
{
    constexpr QRgb purple = 0xFF600060;
    constexpr int neon = 132; // of 255, between the channels
    const TestRuntime runtime;
    testApplication();
    for (const QRgb dark : {navy, purple}) {
        Deck made = deck().slide();
        const std::vector<Shape*> shapes = draw(made, {{{100, 100, 60, 60}, dark, "ellipse"},
                                                       {{110, 165, 40, 120}, dark},
                                                       {{100, 290, 200, 20}, red},
                                                       {{240, 200, 20, 85}, red}});
        darken(made, shapes);
        const QRgb now = shapes[0]->fill().color().toRgb();
        // 0xFF0F1830 is the page that these tests measure against after darken.
        EXPECT_GE(drawing::contrast(now, 0xFF0F1830), 2);
        // The hue is in degrees. The purple has equal red and blue and no green, which is 300, so
        // the new shade must lie within 290 to 310.
        EXPECT_NEAR(QColor(now).hslHue(), QColor(dark).hslHue(), 10);
        // Keeps the shade from getting lighter by saturation alone. The purple starts with 0x60 -
        // 0 = 96 between its channels; raised to 0xD000D0 it would have the right hue but 208, and
        // fail.
        EXPECT_LT(BEAUTIFYDOCUMENT::chromaOf(now), neon);
        EXPECT_EQ(shapes[2]->fill(), Fill::solid(Color::fromRgb(red)));
    }
}

// The yellow triangle lies inside the dark one and leaves only a rim of it: 100 to 300 across
// within 80 to 320. That rim borders on the page, so it is the contrast with the page that counts,
// however clear the roof is against the yellow.
TEST(DrawnThings, aDarkRoofAroundItsCeilingIsSeenOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{80, 80, 240, 140}, 0xFF303338, "triangle"},
                                                   {{100, 100, 200, 110}, 0xFFFFD966, "triangle"},
                                                   {{110, 220, 180, 100}, 0xFFA89681},
                                                   {{180, 250, 30, 70}, red},
                                                   {{230, 240, 30, 30}, blue, "ellipse"}});
    darken(made, shapes);
    EXPECT_GE(drawing::contrast(shapes[0]->fill().color().toRgb(), 0xFF0F1830), 2);
}

TEST(DrawnThings, roadSignsKeepTheirColoursWithThoseBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFF1C40F;
    // Only the form of the red part differs. The word "STOP" is in both, so the word alone must
    // not be enough to keep the colours.
    for (const char* form : {"octagon", "rect"}) {
        Deck made = deck().slide();
        // The diamond is centred below the sign, at 68 + 12 = 80 like 60 + 20, but 68 away from
        // it: 140 to 208. It has no words and lies on nothing, so its colour depends on its
        // neighbour.
        const std::vector<Shape*> shapes =
            draw(made, {{{60, 100, 40, 40}, red, form, "STOP"}, {{68, 208, 24, 24}, yellow, "diamond"}});
        darken(made, shapes);
        // The expectation is worked out from the form. QByteArray compares the letters, where ==
        // on two char pointers would compare addresses.
        EXPECT_EQ(shapes[1]->fill() == Fill::solid(Color::fromRgb(yellow)), QByteArray(form) == "octagon");
    }
}

// The band is as wide as the slide and ends at 96, just above the lawn at 100. It is drawn in the
// blue of the car, so colour and nearness both speak for the drawing, and still it must not be
// taken as a part of it.
TEST(DrawnThings, theBandBehindAHeadlineFollowsTheLookThoughTheDrawingSharesItsColour)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{0, 0, 960, 96}, blue},
                                                   {{100, 100, 280, 280}, lawn},
                                                   {{200, 100, 80, 280}, road},
                                                   {{100, 200, 280, 80}, road},
                                                   {{250, 300, 25, 50}, blue},
                                                   {{300, 210, 50, 25}, red}});
    // Makes the band part of the look before the look changes: a name, an accent of the theme as
    // its fill, and a tag. This has to be done before darken, since it is the state the change
    // starts from.
    ASSERT_EQ(made.tool().change([&] {
        shapes.front()->setName("Band 7");
        shapes.front()->setFill(Fill::solid(accent(2)));
        return shapes.front()->tags().add(TagKey::unitType, "i");
    }),
              S_OK);
    darken(made, shapes);
    // Compares the accent itself and not the RGB value it comes to, so a band frozen to a literal
    // colour would fail. The car in the same blue must stay literal.
    EXPECT_EQ(shapes.front()->fill(), Fill::solid(accent(2)));
    EXPECT_EQ(shapes[4]->fill(), Fill::solid(Color::fromRgb(blue)));
}

// The colours have to come back to the shape they belong to, even if the look has moved it away
// from the rest of the drawing.
TEST(DrawnThings, aPartThatALookPutsBesideThePageKeepsItsColour)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{100, 100, 280, 280}, lawn},
                                                   {{200, 100, 80, 280}, road},
                                                   {{100, 200, 280, 80}, road},
                                                   {{250, 300, 25, 50}, blue},
                                                   {{300, 210, 50, 25}, red}});
    ASSERT_EQ(changeColors(made,
                           [&] {
                               shapes.back()->setFill(Fill::solid(accent(1)));
                               // The part is 50 wide, so it now spans -200 to -150 and lies wholly
                               // off the page. Its place after the change no longer tells that it
                               // belonged on the road.
                               return shapes.back()->setLeft(-200);
                           }),
              S_OK);
    EXPECT_EQ(shapes.back()->fill(), Fill::solid(Color::fromRgb(red)));
}

// Two coloured beams and two grey posts make a frame from 100 to 400. With a note that says what
// the colours mean the grey has to stay too; a note without such a key leaves it to the look.
TEST(DrawnThings, whatIsExplainedByItsColoursKeepsItsGreyParts)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF8A8A8A;
    for (const char* note : {"Red = pushed, blue = pulled", "Pushed and pulled"}) {
        Deck made = deck().slide();
        const std::vector<Shape*> shapes = draw(made, {{{100, 100, 300, 8}, red},
                                                       {{100, 200, 300, 8}, blue},
                                                       {{100, 100, 8, 100}, grey},
                                                       {{392, 100, 8, 100}, grey}});
        made.textBox(note).at(100, 300, 400, 40);
        darken(made, shapes);
        // The '=' in the note decides what is expected: "Red = pushed" has one, "Pushed and
        // pulled" has none.
        EXPECT_EQ(shapes[2]->fill() == Fill::solid(Color::fromRgb(grey)), QByteArray(note).contains('='));
    }
}

// Two separate cases share one loop and one flag. The crest keeps its green when its rim has
// another colour, and the card keeps its red when it is turned; with a rim in the same green and
// no turn, both follow the look.
TEST(DrawnThings, aCrestAndCardsThatLieAskewKeepTheirColours)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb green = 0xFF2E7D32, orange = 0xFFE8710A;
    for (const bool isMeant : {true, false}) {
        Deck made = deck().slide();
        const std::vector<Shape*> shapes =
            draw(made, {{{100, 100, 150, 190}, green, "flowChartOffpageConnector", "1964"}, {{500, 100, 60, 90}, red}});
        drawing::Outline rim = shapes[0]->line();
        // The rim gets a colour in both rounds, so the crest has an outline either way and only
        // the difference between rim and fill is tested.
        rim.setFill(Fill::solid(Color::fromRgb(isMeant ? orange : green)));
        shapes[0]->setLine(rim);
        shapes[1]->setRotation(isMeant ? 8 : 0);
        darken(made, shapes);
        EXPECT_EQ(shapes[0]->fill() == Fill::solid(Color::fromRgb(green)), isMeant);
        EXPECT_EQ(shapes[1]->fill() == Fill::solid(Color::fromRgb(red)), isMeant);
    }
}

// Parts in one colour lie on different grounds here: the blue triangle on the white trapezoid,
// which lies on a blue square. A new colour for one part can thus equal that of its neighbour, so
// all seven must keep theirs.
TEST(DrawnThings, whatLiesOnAnotherPartDoesntRunIntoIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, yellow = 0xFFF5B800;
    const std::vector<DrawnPart> signs{{{60, 126, 187, 187}, blue, "roundRect"},
                                       {{100, 154, 108, 129}, white, "trapezoid"},
                                       {{132, 151, 43, 54}, blue, "triangle"},
                                       {{400, 126, 187, 187}, blue, "roundRect"},
                                       {{440, 165, 100, 54}, white, "ellipse"},
                                       {{430, 223, 129, 12}, white},
                                       {{102, 248, 103, 10}, yellow}}; // gets the new colour of the first one
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, signs);
    darken(made, shapes);
    for (size_t i = 0; i < signs.size(); ++i)
        EXPECT_EQ(shapes[i]->fill(), Fill::solid(Color::fromRgb(signs[i].color))) << i;
}

// Both tiles are alike, but only the second carries a sign. If its ring is red, the first one
// keeps its blue as well; a navy ring keeps neither.
TEST(DrawnThings, signsBesideOneThatForbidsKeepTheirColours)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRgb ring : {red, navy}) {
        Deck made = deck().slide();
        const std::vector<Shape*> tiles =
            draw(made, {{{60, 126, 187, 187}, blue, "roundRect"}, {{400, 126, 187, 187}, blue, "roundRect"}});
        // The ring and the slash share the centre 493: 414 + 79 and 437 + 56. The slash reaches 56
        // both ways, about 79 along the diagonal, which is the radius of the ring, so its ends
        // meet the ring.
        for (const DrawnPart& part :
             {DrawnPart{{414, 140, 158, 158}, ring, "ellipse"}, {{437, 163, 112, 112}, ring, "line"}}) {
            // The vector from draw ends with this statement. The reference stays good because it
            // is to the shape that the pointer leads to, not to an element of the vector.
            Shape& drawn = *draw(made, {part}).front();
            drawn.setFill(Fill());
            drawing::Outline line;
            line.setFill(Fill::solid(Color::fromRgb(ring)));
            drawn.setLine(line);
        }
        // Only the tiles are handed over, not the ring and the slash, which are on the slide all
        // the same.
        darken(made, tiles);
        for (const Shape* tile : tiles)
            EXPECT_EQ(tile->fill() == Fill::solid(Color::fromRgb(blue)), ring == red);
    }
}

// What points at a drawing lies beside it and not in it: the line at 382 is 2 below the lawn, the
// two others at 387 are 7 to its right. They needn't keep their colours but must be clear on the
// dark page.
TEST(DrawnThings, anArrowBelowADrawingIsClearOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> map = draw(made, {{{100, 100, 280, 280}, lawn},
                                                {{200, 100, 80, 280}, road},
                                                {{100, 200, 280, 80}, road},
                                                {{250, 300, 25, 50}, blue},
                                                {{300, 210, 50, 25}, red}});
    Shape& arrow = *draw(made, {{{110, 382, 260, 0}, 0, "line"}}).front();
    arrow.setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(Color::fromRgb(0xFF434343)));
    arrow.setLine(line);
    const std::vector<Shape*> strong =
        draw(made, {{{387, 100, 30, 70}, 0xFF000000, "downArrow"}, {{387, 300, 36, 30}, 0xFF404040, "triangle"}});
    darken(made, map);
    const auto contrastOf = [](const Fill& fill) {
        // Sets the alpha to full, so that only red, green and blue count in the contrast.
        return drawing::contrast(fill.color().toRgb() | 0xFF000000, 0xFF0F1830);
    };
    // The bounds follow how strong each was before: the dark greys need 4, the pure black needs
    // 12.
    EXPECT_GE(contrastOf(*arrow.line().fill()), 4);
    EXPECT_GE(contrastOf(strong[0]->fill()), 12) << "as letters";
    EXPECT_GE(contrastOf(strong[1]->fill()), 4);
}

// The other way round: the page goes from dark to white, where a light yellow would hardly be
// seen. The line must get darker and yet not turn into a dull green.
TEST(DrawnThings, aYellowArrowBesideADrawingShinesOnALightPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFF4DE3A;
    Deck made = deck().slide();
    // Kept before the page is darkened, since the change below puts this same fill back.
    const Fill white = made.on(1).background().item(1)->fill();
    made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F1830)));
    draw(made, {{{100, 100, 280, 280}, lawn},
                {{200, 100, 80, 280}, road},
                {{100, 200, 280, 80}, road},
                {{250, 300, 25, 50}, blue},
                {{300, 210, 50, 25}, red}});
    Shape& arrow = *made.on(1).shapes().addLine(400, 240, 500, 240);
    drawing::Outline line;
    line.setFill(Fill::solid(Color::fromRgb(yellow)));
    arrow.setLine(line);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               made.on(1).background().item(1)->setFill(white);
                               return S_OK;
                           }),
              S_OK);
    const QRgb color = arrow.line().fill()->color().toRgb();
    EXPECT_GE(drawing::contrast(color | 0xFF000000, 0xFFFFFFFF), 4);
    // Red must be more than one and a half times green. An olive of 128 and 128 fails, as 128 is
    // not above 192; a brown of 170 and 90 passes, as 170 is above 135.
    EXPECT_GT(qRed(color), 3 * qGreen(color) / 2) << "no olive";
}

// The pointer starts inside the palm, at 170 within 150 to 300, and ends at 400 on the bare page.
// A dark grey that is clear on the skin would be lost on the outer part, so the page sets the
// bound.
TEST(DrawnThings, theLineFromADrawingToItsNameIsClearOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb skin = 0xFFF4CFB0, orange = 0xFFEE9A30;
    Deck made = deck().slide();
    const std::vector<Shape*> hand = draw(made, {{{150, 200, 150, 150}, skin, "roundRect"},
                                                 {{160, 100, 30, 120}, skin, "roundRect"},
                                                 {{200, 90, 30, 130}, skin, "roundRect"},
                                                 {{240, 100, 30, 120}, skin, "roundRect"},
                                                 {{160, 95, 30, 25}, red, "ellipse"},
                                                 {{200, 85, 30, 25}, red, "ellipse"},
                                                 {{240, 95, 30, 25}, red, "ellipse"},
                                                 {{190, 300, 60, 20}, orange, "ellipse"}});
    Shape& pointer = *draw(made, {{{170, 260, 230, 6}, 0, "line"}}).front();
    pointer.setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(Color::fromRgb(0xFF434343)));
    pointer.setLine(line);
    darken(made, hand);
    EXPECT_GE(drawing::contrast(pointer.line().fill()->color().toRgb(), 0xFF0F1830), 4);
}

// Checks a single part with no drawing around it, on a white page and on a pink one. The change
// gives it an accent, so the yellow has to be brought back and not merely left alone.
TEST(DrawnThings, aYellowNoteStaysYellowOnAPageThatTakesDarkWords)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFFFC000;
    for (const QRgb page : {0xFFFFFFFF, 0xFFE88A9C}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF123C50)));
        Shape& note = *draw(made, {{{400, 400, 128, 65}, yellow}}).front();
        // 355 degrees is a slight turn of 5 to the other side.
        note.setRotation(355);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
                return note.setFill(Fill::solid(accent(1)));
            });
        }),
                  S_OK);
        EXPECT_EQ(note.fill(), Fill::solid(Color::fromRgb(yellow)));
    }
}

// Both tips end at 200, where the sea and the ice begin, so they stand against the page alone. One
// is a literal white, the other a shade of the theme's background, which could turn dark together
// with the page.
TEST(DrawnThings, thePaleTipOfADrawingGoesOnBeingPale)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    made.shape().at(0, 200, 960, 340).fill(Color::fromRgb(0xFFD6E5EC)); // the sea
    made.shape().at(700, 300, 220, 60).fill(Color::fromRgb(red));
    const std::vector<Shape*> ice = draw(
        made, {{{280, 200, 260, 100}, blue}, {{300, 300, 220, 60}, 0xFF3B657D}, {{340, 360, 140, 60}, 0xFF264558}});
    const std::vector<Shape*> tips = draw(made, {{{300, 60, 100, 140}, white}, {{420, 100, 100, 100}, 0}});
    for (Shape* part : ice)
        part->drawing().setGeometry(freeForm());
    for (Shape* tip : tips)
        tip->drawing().setGeometry(freeForm());
    drawing::Outline edge;
    edge.setFill(Fill::solid(Color::fromRgb(blue)));
    tips[0]->setLine(edge);
    Color grey(Color::Background1);
    // 15 percent darker than the background of the theme: if that is white, about 217 of 255,
    // which is still above the bound of 200 below.
    grey.setBrightness(-0.15);
    tips[1]->setFill(Fill::solid(grey));
    darken(made, tips);
    // Taken after darken, so that a theme colour is resolved as it looks on the changed slide.
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    for (const Shape* tip : tips)
        EXPECT_GE(qGray(tip->fill().color().toRgb(theme)), 200);
}

// The page goes from one light colour to another. The wings reach onto the body, 125 + 69 = 194
// against its top at 176, but lie mostly on the page, and must keep their exact shade there
// instead of getting a dark one.
TEST(DrawnThings, paleWingsTurnRatherPaleThanDarkOnAnotherLightPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb pale = 0xFFDDEBF2;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFDDA52A)));
    const std::vector<Shape*> bee = draw(made, {{{590, 125, 51, 69}, pale, "ellipse"},
                                                {{632, 128, 45, 63}, pale, "ellipse"},
                                                {{545, 176, 150, 69}, 0xFFF2B600, "ellipse"},
                                                {{590, 182, 12, 57}, 0xFF2B1B0E},
                                                {{618, 182, 12, 57}, 0xFF2B1B0E},
                                                {{677, 188, 42, 42}, 0xFF2B1B0E, "ellipse"}});
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors,
                          [&] { return slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF96BEEC))); });
    }),
              S_OK);
    for (const size_t wing : {0, 1})
        EXPECT_EQ(bee[wing]->fill(), Fill::solid(Color::fromRgb(pale)));
}

// The white part is the peak of the mountain: both are centred at 340 and start at 130. At 58
// below the top the mountain is 300 * 58 / 340, about 51 wide, and the snow is 52. Its sides thus
// border on the page.
TEST(DrawnThings, snowDoesNotMeltIntoAPageThatTurnsWhite)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFEDF6F9)));
    const std::vector<Shape*> land = draw(made, {{{190, 130, 300, 340}, 0xFFA9CF9E, "triangle"},
                                                 {{314, 130, 52, 58}, white, "triangle"},
                                                 {{490, 365, 210, 105}, 0xFF4FB3DC},
                                                 {{340, 200, 30, 200}, 0xFF1F8FBF},
                                                 {{600, 60, 60, 60}, 0xFFF2A03D}});
    // Without outlines only the fills can part the snow from the page.
    for (Shape* part : land) {
        part->drawing().setGeometry(freeForm());
        part->lineFormat().setVisible(false);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors,
                          [&] { return slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(white))); });
    }),
              S_OK);
    // Equal colours have a contrast of 1, so pure white fails here and a faint tint is enough.
    EXPECT_GE(drawing::contrast(land[1]->fill().color().toRgb(slide.themeAgent().interpreter()), white), 1.1f);
}

// The roof is made of two lines without a fill, so their colour sits in the outline alone. Both
// must keep it exactly, while the soot on the chimney only has to be seen against the page.
TEST(DrawnThings, aHouseKeepsTheBeamsOfItsRoofAlikeAndItsDarkChimneyHeadInSight)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb wall = 0xFFFFFDF8, beam = 0xFF7A5B49, brick = 0xFFB3553C, soot = 0xFF2B2422, page = 0xFF0F1830;
    Deck made = deck().slide();
    const std::vector<Shape*> house = draw(made, {{{313, 270, 295, 212}, wall},
                                                  {{291, 162, 338, 115}, wall, "triangle"},
                                                  {{280, 162, 180, 122}, beam, "line"},
                                                  {{460, 162, 180, 122}, beam, "line"},
                                                  {{306, 270, 10, 212}, beam},
                                                  {{417, 115, 86, 367}, brick},
                                                  {{410, 111, 100, 11}, soot},
                                                  {{347, 421, 36, 28}, 0xFFF2A33A}});
    drawing::Outline line;
    line.setFill(Fill::solid(Color::fromRgb(beam)));
    // Widths are in EMU, 12700 to a point, so this is 7 points.
    line.setWidth(7 * 12700);
    for (Shape* half : {house[2], house[3]}) {
        half->setFill(Fill());
        half->setLine(line);
    }
    // Both lines have boxes from 162 to 284. Flipped, the left one rises to the right and meets
    // the other at the top, at 460 and 162.
    house[2]->flip(Shape::Vertical);
    darken(made, {});
    EXPECT_EQ(house[2]->line().fill(), line.fill());
    EXPECT_EQ(house[3]->line().fill(), line.fill());
    EXPECT_GE(drawing::contrast(house[6]->fill().color().toRgb(), page), 2);
}

// Two cases of parts that stand for the page and not for a thing: a gap in a wall, and a pale band
// behind bars. Both have to go dark with the page, or they would shine out on it.
TEST(DrawnThings, gapsInThemAndBandsBehindThemTurnWithThePage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFFF4D2, pale = 0xFFE4F0F2, teal = 0xFF1F4E5F, night = 0xFF0F1830;
    Deck plan = deck().slide();
    plan.on(1).setFollowMasterBackground(false);
    plan.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(cream)));
    const std::vector<Shape*> room = draw(plan, {{{360, 100, 500, 350}, 0xFFFFFFFF},
                                                 {{854, 200, 12, 90}, cream},
                                                 {{450, 150, 60, 60}, red, "ellipse"},
                                                 {{550, 150, 60, 60}, red, "ellipse"},
                                                 {{650, 150, 60, 60}, blue, "ellipse"}});
    drawing::Outline wall, none;
    none.setFill(Fill(drawing::FillType::None));
    room[1]->setLine(none);
    wall.setFill(Fill::solid(Color::fromRgb(navy)));
    wall.setWidth(4 * 12700);
    room.front()->setLine(wall);
    darken(plan, {});
    // The gap must have exactly the new colour of the page. It is resolved through the theme, so
    // it may be a theme colour or a literal one.
    EXPECT_EQ(room[1]->fill().color().toRgb(plan.on(1).themeAgent().interpreter()) | 0xFF000000, night);

    Deck months = deck().slide();
    // The pale band spans 394 to 560 and is drawn first, so the bars lie on top of it. Bar 4 runs
    // from 394 to 518 and so lies wholly on the band.
    const std::vector<Shape*> bars = draw(months, {{{394, 115, 166, 216}, pale},
                                                   {{187, 125, 166, 22}, blue},
                                                   {{270, 159, 124, 22}, blue},
                                                   {{353, 194, 62, 22}, road},
                                                   {{394, 228, 124, 22}, teal},
                                                   {{477, 263, 83, 22}, teal},
                                                   {{560, 297, 41, 22}, red}});
    for (Shape* bar : bars)
        bar->setLine(none);
    for (const auto& [number, color] : {std::pair(1, 2), {2, 2}, {3, 6}, {4, 1}, {5, 1}, {6, 3}})
        bars[number]->setFill(Fill::solid(accent(color))); // in the colours of the deck, they are no drawing
    darken(months, {});
    const auto seen = [&](const Shape* shape) {
        return shape->fill().color().toRgb(months.on(1).themeAgent().interpreter()) | 0xFF000000;
    };
    // The two bounds belong together: the band has to come near to the page, but the bar on it
    // must still stand out from the band.
    EXPECT_LT(drawing::contrast(seen(bars[0]), night), 2);
    EXPECT_GT(drawing::contrast(seen(bars[4]), seen(bars[0])), 2);
}

// The head lies over the upper edge of the body, 98 to 123 against 100. If the brown and the dark
// were lightened separately, they could end in one shade, so the bound is on the contrast between
// the two.
TEST(DrawnThings, aDarkHeadStaysApartFromABodyThatGetsLighter)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dark = 0xFF3A2010, brown = 0xFF7A4520;
    Deck made = deck().slide();
    std::vector<DrawnPart> parts{{{300, 100, 60, 80}, 0xFF8C7B6B, "ellipse"}, {{100, 120, 40, 6}, dark}};
    parts.push_back({{130, 100, 50, 60}, brown, "ellipse"});
    parts.push_back({{140, 98, 30, 25}, dark, "ellipse"});
    // The conversion is needed: an int variable in braces may not narrow to a double. These three
    // go in last, so body and head keep the indices 2 and 3.
    for (const auto& [left, color] : {std::pair(100, blue), {310, red}, {520, red}})
        parts.push_back({{double(left), 300, 200, 40}, color, "rect", "Take it off"});
    const std::vector<Shape*> shapes = draw(made, parts);
    darken(made, shapes);
    const auto colorOf = [&](size_t part) { return shapes[part]->fill().color().toRgb(); };
    EXPECT_GE(drawing::contrast(colorOf(2), colorOf(3)), 1.5);
}

// The toes have the very colour of the foot they lie on, while the other foot is only near to it.
// Toes and foot must get one and the same new shade, not one taken from the neighbour.
TEST(DrawnThings, theToesOfAFootGetLighterWithItBesideOthersInNearlyItsColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb left = 0xFF264457, right = 0xFF335B74;
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{100, 100, 60, 120}, right, "ellipse"},
                                                   {{170, 100, 60, 120}, left, "ellipse"},
                                                   {{185, 102, 30, 20}, left, "ellipse"},
                                                   {{100, 225, 130, 20}, red},
                                                   {{100, 250, 40, 40}, lawn, "triangle"}});
    darken(made, shapes);
    EXPECT_EQ(shapes[2]->fill(), shapes[1]->fill());
    // Without this the check above would also pass if nothing had turned at all.
    EXPECT_NE(shapes[1]->fill(), Fill::solid(Color::fromRgb(left)));
}

// Large parts that carry or embrace others, once pale and once dark. The pale one may shift but
// has to stay pale; the dark one has to stay as it is, although the page gets dark too.
TEST(DrawnThings, whatBearsOthersTurnsIntoNoMustardAndNoSlate)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFDF6E3, amber = 0xFFF2B63A, black = 0xFF0B1115, grey = 0xFF5F6F78;
    Deck onBlue = deck().slide();
    onBlue.on(1).setFollowMasterBackground(false);
    onBlue.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF2B5797)));
    // The cream box runs from 100 to 400 and ends at 160, where the three others begin, so it
    // stands beside all of them as their common side.
    const std::vector<Shape*> boxes = draw(onBlue, {{{40, 100, 120, 300}, cream, "rect", "All of it"},
                                                    {{160, 100, 300, 100}, 0xFF8DB0E3, "rect", "A part"},
                                                    {{160, 210, 300, 100}, 0xFF8DB0E3, "rect", "A part"},
                                                    {{160, 320, 300, 80}, amber, "rect", "The rest"}});
    ASSERT_EQ(onBlue.tool().change([&] {
        return changeLook({&onBlue.on(1)}, SlideMemory::Colors, [&] {
            onBlue.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
            return boxes[0]->setFill(Fill::solid(accent(1)));
        });
    }),
              S_OK);
    // Lightness is the mean of the highest and the lowest channel. The cream has (253 + 227) / 2 =
    // 240 of 255, about 0.94, so 0.8 leaves room for another pale shade but not for a mustard.
    EXPECT_GE(QColor(boxes[0]->fill().color().toRgb()).lightnessF(), 0.8);

    Deck onWhite = deck().slide();
    const std::vector<Shape*> plate = draw(onWhite, {{{100, 80, 300, 360}, black},
                                                     {{150, 120, 200, 300}, grey},
                                                     {{180, 160, 50, 180}, 0xFF1C262B, "ellipse"},
                                                     {{270, 160, 50, 180}, 0xFF1C262B, "ellipse"},
                                                     {{230, 240, 60, 80}, amber, "ellipse"},
                                                     {{450, 100, 60, 30}, blue}});
    darken(onWhite, plate);
    // No contrast with the page is asked here, only the same black: the grey plate on it lies well
    // inside, 150 to 350 within 100 to 400.
    EXPECT_EQ(plate[0]->fill(), Fill::solid(Color::fromRgb(black)));
}

// The words stand in a text box of their own, well below the boxes, and are tied to them by colour
// alone. Once the boxes keep the dull green, the words have to keep it too.
TEST(DrawnThings, wordsInTheDullColourOfTheirBoxesStayInIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dullGreen = 0xFF6F9284;
    Deck made = deck().slide();
    const std::vector<Shape*> boxes = draw(made, {{{100, 100, 150, 60}, dullGreen, "rect", "Purpose"},
                                                  {{270, 100, 150, 60}, dullGreen, "rect", "Assets"},
                                                  {{440, 100, 150, 60}, red, "rect", "Business"}});
    Font words = made.textBox("No tax").at(100, 300, 150, 40).lastShape().textFrame().textRange().font();
    words.setColor(Color::fromRgb(dullGreen));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // Boxes and words get different accents, so they would no longer
                               // match if the colours didn't come back.
                               for (Shape* box : boxes)
                                   box->setFill(Fill::solid(accent(1)));
                               return words.setColor(accent(5));
                           }),
              S_OK);
    EXPECT_EQ(boxes[0]->fill(), Fill::solid(Color::fromRgb(dullGreen)));
    EXPECT_EQ(words.color(), Color::fromRgb(dullGreen));
}

// Four discs with one centre: 500 + 200, 520 + 180, 600 + 100 and 615 + 85 all come to 700 across,
// and to 270 down in the same way. Nothing but their nesting and colours makes them a drawing, and
// all four must stay.
TEST(DrawnThings, aCupSeenFromAboveKeepsItsTea)
{
    const TestRuntime runtime;
    testApplication();
    const std::vector<DrawnPart> cup{{{500, 70, 400, 400}, 0xFFE9E0CD, "ellipse"},
                                     {{520, 90, 360, 360}, 0xFFF7F2E8, "ellipse"},
                                     {{600, 170, 200, 200}, 0xFFB4561F, "ellipse"},
                                     {{615, 185, 170, 170}, 0xFFC96B2A, "ellipse"}};
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, cup);
    darken(made, shapes);
    for (size_t i = 0; i < cup.size(); ++i)
        EXPECT_EQ(shapes[i]->fill(), Fill::solid(Color::fromRgb(cup[i].color))) << i;
}

// The black sheet covers all of the 960 by 540 slide, so the moon lies on black and never borders
// on the page. Having the colour of the page must not make it turn dark with the page.
TEST(DrawnThings, aMoonBehindADarkDiscStaysBrightOnASheetThatCoversAWhitePage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;
    // The variable hides the function of the same name already in its own initializer, so the
    // function needs the :: in front.
    Deck deck = ::deck().slide();
    // The black disc is as large as the moon but 12 further left and 8 higher, which leaves a thin
    // crescent at the lower right.
    const std::vector<Shape*> sky = draw(
        deck,
        {{{0, 0, 960, 540}, black}, {{70, 82, 374, 374}, white, "ellipse"}, {{58, 74, 374, 374}, black, "ellipse"}});
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    for (Shape* part : sky)
        part->setLine(none);

    darken(deck, {});

    // Only the colour that is seen counts, so the fill is resolved through the theme first.
    EXPECT_EQ(sky[1]->fill().color().toRgb(deck.on(1).themeAgent().interpreter()) | 0xFF000000, white);
}
