/*
 * Checks the rules by which texts get, keep or lose a colour when their slide changes. Most tests
 * go the same way: build a slide, record a TextContrasts, change a fill, a font or the theme, run
 * keepTextsReadable() and measure what is seen. Where no record is passed, the texts are judged by
 * their present look alone. Loops over tuples set cases side by side that differ in one respect,
 * so that the border between two outcomes shows.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

#include "host/document/ownprompt.h"

// The first stop is dark and clear on the white page, the last is nearly white and would be lost.
// One such end is enough for the whole gradient to give way to a solid colour.
TEST(ReadableTexts, noEndOfAGradientMayBeLost)
{
    Deck made = deck().slide();
    Shape& title = write(made, {20, 20}, Color::fromRgb(night));
    fontOf(title).setSize(40);
    drawing::Fill fade(drawing::FillType::Gradient);
    fade.setStops({{Color::fromRgb(night), 0}, {Color::fromRgb(0xFFFAFAFA), 1}});
    fontOf(title).setFill(fade);
    ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), {}); }), S_OK);
    EXPECT_EQ(fontOf(title).fill().kind(), drawing::FillType::Solid);
    EXPECT_GE(drawing::contrast(seen(title), 0xFFFFFFFF), drawing::readableContrast);
}

TEST(ReadableTexts, whatLostItsGroundTakesTheNearestColourThatShows)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    const Color black = Color::fromRgb(0xFF000000);
    Deck made = deck().slide();
    // Covers the left half of the slide, 0 to 480. Texts at 20 stand on the dark picture, those at
    // 500 on the white page or on what is put there below.
    made.picture(plainImage(QColor(night))).at(0, 0, 480, 540);
    Shape& onPicture = write(made, {20, 20}, white);
    Shape& accented = write(made, {20, 80}, Color::fromRgb(0xFFFFFFFE)); // a colour that it shares with none
    // Four steps per channel above the picture's colour, so it can't be seen from the start. With
    // a record it must stay so; the last call, without one, must bring it up.
    Shape& hidden = write(made, {20, 140}, Color::fromRgb(0xFF141C34));
    Shape& onPage = write(made, {500, 20}, black);
    Shape& covered = write(made, {500, 80}, Color::fromRgb(0xFF000002));
    Shape& large = write(made, {500, 400}, black);
    fontOf(large).setSize(28);
    // Lies in front of the covered text, which was written earlier. Its dark must not be taken for
    // the ground of those words.
    made.shape().at(490, 70, 400, 60).fill(Color::fromRgb(night));  // comes in later in the show
    made.shape().at(490, 212, 400, 22).fill(Color::fromRgb(night)); // as high as the letters, not as their line
    Shape& number = write(made, {500, 200}, white);
    number.textFrame().textRange().paragraphFormat().setSpaceWithin(1.5);
    Table& table = *made.on(1).shapes().addTable(1, 1, 500, 300, 200, 40)->table();
    table.cell(1, 1)->setFill(drawing::Fill::solid(Color::fromRgb(night)));
    table.cell(1, 1)->textFrame().textRange().setText("Sum");
    fontOf(*table.cell(1, 1)).setColor(white);
    // Stands at the same height as the large text and so holds the same words, "Words 400". The
    // record has to tell the two apart by their number among equal paragraphs.
    Shape& heading = write(made, {500, 400}, Color::fromRgb(0xFF000001));
    Shape& colored = write(made, {500, 460}, black);
    fontOf(heading).setSize(32);
    fontOf(colored).setSize(32);
    const TextContrasts before(made.on(1));

    Color deep(Color::Accent1);
    // A dark shade of the accent, which sinks into the picture. The colour is expected to stay the
    // accent and just take a lighter shade.
    deep.setBrightness(-0.5);
    fontOf(onPicture).setColor(Color(Color::Text1));
    fontOf(accented).setColor(deep);
    fontOf(onPage).setColor(Color::fromRgb(0xFF404040));
    fontOf(large).setColor(Color::fromRgb(0xFF979797));
    fontOf(number).setColor(Color(Color::Text1));
    fontOf(*table.cell(1, 1)).setColor(black);
    fontOf(heading).setColor(Color::fromRgb(0xFF7F7F7F));
    fontOf(colored).setColor(Color::fromRgb(0xFFE05050));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

    EXPECT_EQ(fontOf(onPicture).color().getScheme(), Color::Background1);
    EXPECT_EQ(fontOf(accented).color().getScheme(), Color::Accent1) << "only lighter";
    EXPECT_GE(drawing::contrast(seen(accented), night), drawing::readableContrast);
    EXPECT_EQ(fontOf(*table.cell(1, 1)).color().getScheme(), Color::Background1);
    EXPECT_EQ(fontOf(number).color().getScheme(), Color::Background1);
    EXPECT_GE(drawing::contrast(seen(large), 0xFFFFFFFF), drawing::visibleContrast) << "2.9 is too little";
    EXPECT_EQ(seen(hidden), 0xFF141C34) << "as it was before";
    EXPECT_EQ(seen(onPage), 0xFF404040) << "it can be read";
    EXPECT_EQ(fontOf(heading).color().getScheme(), Color::Text1) << "not pale grey, however large";
    EXPECT_EQ(seen(colored), 0xFFE05050) << "large letters keep a colour";
    EXPECT_EQ(seen(covered), 0xFF000002) << "what lies in front is no ground";

    // The range names the text on the page alone, so the hidden one must not be touched even
    // though this call knows nothing of before.
    ASSERT_EQ(keepNewTextsReadable(made.on(1), ShapeRange({&onPage})), S_OK);
    EXPECT_EQ(seen(hidden), 0xFF141C34) << "it isn't new";
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    EXPECT_GE(drawing::contrast(seen(hidden), night), drawing::readableContrast) << "nothing is known of before";
}

TEST(ReadableTexts, acrossLightAndDarkAColourBetweenShows)
{
    Deck made = deck().slide();
    // The words start at 20 and the dark strip ends at 55, so the first letters stand on dark and
    // the rest on the white page.
    made.shape().at(0, 0, 55, 540).fill(Color::fromRgb(night)); // ends below the middle of the words
    Shape& across = write(made, {20, 20}, Color::fromRgb(0xFFFFFFFF));
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    made.shape().at(100, 100, 18, 40).fill(Color::fromRgb(0xFFF2F2F2)); // below the first two letters
    // The two shapes meet at 118, inside the word, so its first letters have a pale ground and the
    // others a dark one.
    made.shape().at(118, 100, 300, 40).fill(Color::fromRgb(night));
    Shape& label = made.textBox("download").at(100, 100, 94, 22).lastShape();
    fontOf(label).setSize(11);
    fontOf(label).setColor(Color::fromRgb(0xFFFFFFFF));
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    // The first text really stands on white, not on this pale grey. A colour darker than the grey
    // that shows on it shows on white even better, so one check does for both.
    for (const QRgb ground : {night, QRgb(0xFFF2F2F2)})
        for (Shape* words : {&across, &label})
            EXPECT_GE(drawing::contrast(seen(*words), ground), drawing::visibleContrast);
}

TEST(ReadableTexts, whiteStaysOnAStrongColourAlsoWhereItIsNew)
{
    // By the WCAG formula white has a contrast of about 4.0 on the first card and 2.5 on the
    // second, so the limit lies between the two.
    for (const auto& [card, staysWhite] : {std::pair(0xFF4F81BD, true), {0xFF44B0C4, false}}) {
        Deck made = deck().slide();
        made.shape().at(0, 0, 480, 540).fill(Color::fromRgb(card));
        Shape& words = write(made, {20, 20}, Color::fromRgb(0xFFFFFFFF));
        ASSERT_EQ(keepNewTextsReadable(made.on(1), ShapeRange({&words})), S_OK);
        EXPECT_EQ(seen(words) == 0xFFFFFFFF, staysWhite);
    }
}

TEST(ReadableTexts, wordsOnAPhotoStayAsLightAsTheyWere)
{
    QImage grass = plainImage(QColor(0x50, 0x80, 0x90), 960, 100);
    // The copy shares its pixels until the first write to either picture. In the loop each of its
    // pixels is written anew, so the stripes of the other don't matter to it.
    QImage sky = grass;
    for (int x = 0; x < grass.width(); ++x)
        for (int y = 0; y < grass.height(); ++y) {
            // The first 24 of every 96 columns are ochre: 0 to 23, 96 to 119 and so on.
            if (x / 24 % 4 == 0)
                grass.setPixelColor(x, y, QColor(0xB0, 0x90, 0x40));
            // Brightens from 100 to 147 percent and starts over after 48 columns, so the ground is
            // uneven without having a clear edge.
            sky.setPixelColor(x, y, QColor(0x50, 0x70, 0x80).lighter(100 + x % 48));
        }
    const QImage soil = plainImage(QColor(0x9F, 0x83, 0x51), 960, 100);
    for (const QImage& photo : {grass, sky, soil}) {
        Deck made = deck().slide();
        made.picture(photo).at(0, 0, 960, 100);
        Shape& title = write(made, {20, 20}, Color::fromRgb(0xFFFFFFFF));
        fontOf(title).setSize(28);
        const TextContrasts before(made.on(1));
        // The three colours are tried in turn on one slide against the same record. Each is set
        // afresh, so a round doesn't depend on what the last one left. Even words set to the
        // theme's dark colour must come back white.
        for (const Color& color : {Color(Color::Text1), Color(Color::Accent2), Color(Color::Background1)}) {
            fontOf(title).setColor(color);
            ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);
            EXPECT_EQ(seen(title), 0xFFFFFFFF);
        }
    }
}

TEST(ReadableTexts, blackWordsOnAPhotoDontTakeTheFainterInkOfATheme)
{
    enum Place { OnPhoto, OnPage, OnCard };
    // The same old paper is used as a photo, as the background and as a card, so that the place
    // alone makes the difference.
    const QColor wall(0x63, 0x75, 0x90), oldPaper(0xB3, 0xAA, 0x7D);
    for (const auto& [color, place] :
         {std::pair(wall, OnPhoto), {oldPaper, OnPhoto}, {oldPaper, OnPage}, {oldPaper, OnCard}}) {
        Deck made = deck().slide();
        if (place == OnPhoto)
            made.picture(plainImage(color, 960, 200)).at(0, 0, 960, 200);
        else
            made.on(1).background().item(1)->setFill(
                drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(color))));
        // The card has the very colour of the picture it lies on, but it is a plain fill. There
        // the theme's ink is accepted as it is.
        if (place == OnCard)
            made.shape().at(0, 0, 500, 200).fill(Color::fromRgb(color.rgb()));
        Shape& words = write(made, {20, 20}, Color(Color::Text1));
        const TextContrasts before(made.on(1));
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        // The rounds share one slide and one record. The first ink is close to black and may stay;
        // the second is clearly paler than the black from before, and on a picture black must come
        // back. It reaches the words only while they are still in the theme's colour.
        for (const auto& [ink, stays] : {std::pair(0xFF0A0A14, true), {0xFF38223C, false}}) {
            colors.setColor(Color::Dark1, Color::fromRgb(ink));
            ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
            ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);
            EXPECT_EQ(seen(words), stays || place == OnCard ? ink : 0xFF000000) << color.name().toStdString() << place;
        }
    }
}

TEST(ReadableTexts, whiteWordsOnAPhotoDontTurnDarkWhereTheirFirstLettersWouldBeLost)
{
    Deck made = deck().slide();
    made.picture(plainImage(QColor(0xB0, 0xA0, 0x90))).at(0, 0, 960, 100);
    // The dark picture covers the first 44 points, where the title begins; the rest of it stands
    // on the light one. A dark colour would suit the larger part but lose the first letters.
    made.picture(plainImage(QColor(0x20, 0x20, 0x20))).at(0, 0, 44, 100);
    Shape& title = write(made, {20, 20}, Color::fromRgb(0xFFFFFFFF));
    fontOf(title).setSize(28);
    const TextContrasts before(made.on(1));
    fontOf(title).setColor(Color::fromRgb(0xFFE0E0E0));
    ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);
    EXPECT_EQ(seen(title), 0xFFFFFFFF);
}

TEST(ReadableTexts, theColourOfTextsIsNoColourToKeep)
{
    // The card is 200 high, and the texts come at 20 and at 20 + 200 * 0.25 = 70, so both stand on
    // it and have different words.
    Deck made = deck().slide().shape().at(0, 0, 400, 200).fill(Color::fromRgb(0xFF3A28B8));
    _Slide& slide = made.on(1);
    drawing::ThemeColorScheme violet = slide.colorScheme();
    violet.setColor(0, Color::fromRgb(0xFF2B2850));
    ASSERT_EQ(slide.setColorScheme(violet), S_OK);
    for (const double shade : {0.0, 0.25}) {
        Color own(Color::Text1);
        own.setBrightness(shade);
        Shape& number = write(made, {20, 20 + 200 * shade}, own);
        fontOf(number).setSize(28);

        ASSERT_EQ(keepTextsReadable(slide), S_OK);

        // A lighter shade of the text colour would be the nearest one, but would give violet on
        // violet. The theme's colour for grounds is expected for the pure colour and for its shade
        // alike.
        EXPECT_EQ(fontOf(number).color(), Color(Color::Background1)) << "no pale violet on violet";
    }
}

// Tests followTextColor() by itself: it changes how a colour is named in the font, not how it
// looks.
TEST(ReadableTexts, anAccentLikeTheColourOfTextsIsThatColourAndAGreyOneItsGrey)
{
    Deck made = deck().slide();
    drawing::ThemeColorScheme navy = made.on(1).colorScheme();
    // The text colour and the third accent are made equal, so a text in that accent can be said to
    // be in the colour of texts.
    for (const int slot : {Color::Dark1, Color::Accent3})
        navy.setColor(slot, Color::fromRgb(0xFF001A45));
    const Color grey = Color::fromRgb(0xFF737373);
    navy.setColor(Color::Accent6, grey);
    ASSERT_EQ(made.on(1).setColorScheme(navy), S_OK);
    Color paler(Color::Accent3);
    paler.setBrightness(0.1);
    // A shade of the accent that equals the text colour becomes a shade of Text1; another accent
    // stays itself; a grey accent becomes a fixed colour outside the theme, which is what the
    // scheme of the plain grey stands for.
    for (const auto& [given, expected] : {std::pair(paler, Color::Text1),
                                          {Color(Color::Accent1), Color::Accent1},
                                          {Color(Color::Accent6), Color::SchemeColor(grey.getScheme())}}) {
        Shape& text = write(made, {20, 20}, given);
        followTextColor(text, made.on(1).themeAgent().interpreter());
        EXPECT_EQ(fontOf(text).color().getScheme(), expected);
        // Whatever the new name, the resolved colour has to be the same as before.
        EXPECT_EQ(seen(text), given.toRgb(made.on(1).themeAgent().interpreter()));
    }
}

TEST(ReadableTexts, theLastWordOfAHeadingMayStandBesideItsCard)
{
    Deck made = deck().slide().shape().at(0, 0, 400, 540).fill(Color::fromRgb(night));
    Shape& heading = made.textBox("What we have learned from it, and what sets us apart").lastShape();
    heading.textFrame().setWordWrap(false);
    fontOf(heading).setSize(24);
    fontOf(heading).setColor(Color(Color::Background1));
    // "apart" begins at character 47, after the blank behind "us", and has 5 letters.
    const TextRange last = heading.textFrame().textRange().characters(47, 5);
    // Moves the box by as much as the last word is away from 410. The card ends at 400, so that
    // word stands on the page and the others before it on the card or at its edge.
    heading.setLeft(heading.left() + 410 - last.boundLeft());

    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);

    EXPECT_EQ(heading.textFrame().textRange().characters(0, 4).font().color().getScheme(), Color::Background1);
    EXPECT_EQ(last.font().color().getScheme(), Color::Text1);
}

// The words are in the shape that carries the dark fill, and are too large for its 30 points, so
// parts of them stick out over the white page. The shape's own fill must still count as their
// ground.
TEST(ReadableTexts, ownCardsCountWhereLettersLookOutOfThem)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide().shape().at(20, 100, 140, 30).fill(Color::fromRgb(night)).text("Too much work");
    const Shape& words = made.lastShape();
    fontOf(words).setSize(30);
    fontOf(words).setColor(white);
    // Without a second line nothing would stick out, and the test would pass without testing
    // anything.
    ASSERT_GT(words.textFrame().textRange().lineCount(), 1);
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    EXPECT_EQ(fontOf(words).color(), white);
}

TEST(ReadableTexts, shadowsOfLightLettersLeaveDarkOnes)
{
    Deck made = deck().slide();
    const Color black = Color::fromRgb(0xFF000000);
    made.shape().at(0, 0, 960, 70).fill(Color::fromRgb(night));
    Shape& page = made.lastShape();
    // The first and third boxes are both at height 20 and thus hold the same words; the record
    // keeps them apart by number. Those two stand on the dark band, the second one below it.
    std::vector<Shape*> texts{&write(made, {20, 20}, Color::fromRgb(0xFFFFFFFF)), &write(made, {20, 80}, black),
                              &write(made, {420, 20}, Color::fromRgb(0xFF9DC73B))};
    drawing::EffectList effects;
    effects.outerShadow.emplace().color = black;
    effects.reflection.emplace();
    for (const Shape* text : texts)
        fontOf(*text).setEffects(effects);
    const TextContrasts before(made.on(1));
    // Without the band the first and third text stand on the page. They have been light letters
    // with a black shadow, and now they are dark ones with the same shadow.
    page.remove();
    fontOf(*texts[0]).setColor(black);
    fontOf(*texts[2]).setColor(Color::fromRgb(0xFF9A6410));

    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

    EXPECT_EQ(fontOf(*texts[0]).shadow(), TriFalse);
    EXPECT_EQ(fontOf(*texts[2]).shadow(), TriFalse) << "in a colour of its own";
    // Just the shadow goes; another effect on the same letters has to survive.
    EXPECT_TRUE(fontOf(*texts[0]).effects().reflection);
    EXPECT_EQ(fontOf(*texts[1]).shadow(), TriTrue) << "it was so before";
}

TEST(ReadableTexts, plainTextsDontTakeTheStrongColourOfHeadings)
{
    // What the text colour was before decides. The largest and smallest channel of slate are 33
    // apart, those of blue 94 and those of red 121, so slate is nearly a plain ink and blue a
    // colour of its own.
    constexpr QRgb slate = 0xFF233A44, blue = 0xFF1F497D, red = 0xFF8C1C13;
    for (const QRgb former : {slate, blue}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
        scheme.setColor(Color::Dark2, Color::fromRgb(former));
        ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
        const Shape& text = write(made, {20, 220}, Color(Color::Text2));
        fontOf(text).setSize(14);
        const TextContrasts before(made.on(1));
        scheme.setColor(Color::Dark2, Color::fromRgb(red));
        ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        // From slate the text goes to Text1 rather than turn red. From blue, which was already
        // striking, it may follow its theme slot to the red.
        EXPECT_EQ(fontOf(text).color(), Color(former == slate ? Color::Text1 : Color::Text2));
    }
}

TEST(ReadableTexts, aFaintShadowIsNoGlowInTheDark)
{
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const Shape& text = write(made, {20, 20}, Color::fromRgb(0xFF000000));
    drawing::EffectList effects;
    effects.outerShadow.emplace().color = Color::fromRgb(0xFFC0C0C0);
    fontOf(text).setEffects(effects);
    // The record is taken from the page as it is, so nothing has changed and the shadow has no
    // reason to go.
    ASSERT_EQ(keepTextsReadable(made.on(1), TextContrasts(made.on(1))), S_OK);
    EXPECT_EQ(fontOf(text).shadow(), TriTrue);

    const TextContrasts before(made.on(1));
    // On the dark page the words must become light, and the pale grey shadow would shine brighter
    // than the ground around them.
    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(text).shadow(), TriFalse);
}

// White on this amber has a contrast of just about 1.6, but as the record says the same, the first
// call leaves it.
TEST(ReadableTexts, faintWordsStayAsTheirAuthorChoseThemUntilTheirGroundChanges)
{
    Deck made = deck().slide();
    const Color white = Color::fromRgb(0xFFFFFFFF);
    made.shape().at(10, 10, 400, 60).fill(Color::fromRgb(0xFFFFC000));
    Shape& card = made.lastShape();
    const Shape& words = write(made, {20, 20}, white);
    const TextContrasts before(made.on(1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(words).color(), white);

    // White is even a little clearer on this pink, about 1.8 against 1.6. A comparison of
    // contrasts alone would ask for nothing, so the new ground itself has to count.
    card.setFill(drawing::Fill::solid(Color::fromRgb(0xFFF0B0B8)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(words), 0xFFF0B0B8), drawing::readableContrast);
}

TEST(ReadableTexts, cellsStandWhereTheyArePaintedNotWhereTheFileSays)
{
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(3, 1, 100, 100, 200, 60)->table();
    // Row, fill and ink. The head is light on dark, the two rows below are dark on light, so
    // taking the place of one for that of another turns the result round.
    for (const auto& [row, fill, ink] :
         {std::tuple(1, night, 0xFFFFFFFF), {2, 0xFFF0F0F0, night}, {3, 0xFFF0F0F0, night}}) {
        Shape& cell = *table.cell(row, 1);
        cell.setFill(drawing::Fill::solid(Color::fromRgb(fill)));
        cell.textFrame().textRange().setText(row == 1 ? "A head of so many words that they take four or five lines"
                                                      : "Sum");
        fontOf(cell).setColor(Color::fromRgb(ink));
    }
    made.tool().change([&] {
        // Sizes are in EMU, 12700 to a point, so the file says 20 points for a row whose words
        // need several lines. Painted, it is higher, and the rows below start lower than the
        // heights in the file add up to.
        made.presentation().journal().setAttribute(table.cellNode(1, 1).parent(), "h", 254000);
        return S_OK;
    });
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    for (const int row : {2, 3})
        EXPECT_EQ(seen(*table.cell(row, 1)), night) << row;
}

TEST(ReadableTexts, theRulesOfATableAreNoGround)
{
    Deck made = deck().slide();
    // Nine rows of 25 points leave little room around letters of 16, and the margins above and
    // below are set to 0, so the rules come close to the words.
    Table& table = *made.on(1).shapes().addTable(9, 1, 100, 100, 200, 9 * 25)->table();
    const Color white = Color::fromRgb(0xFFFFFFFF);
    drawing::Outline rule;
    rule.setFill(drawing::Fill::solid(white));
    rule.setWidth(3);
    for (int row = 1; row <= 9; ++row) {
        Shape& cell = *table.cell(row, 1);
        cell.setFill(drawing::Fill::solid(Color::fromRgb(night)));
        cell.textFrame().setMargins(4, 0, 4, 0);
        cell.textFrame().textRange().setText("Sum");
        fontOf(cell).setSize(16);
        fontOf(cell).setColor(white);
        // Both borders are set on each cell, so a rule between two rows is the same whichever of
        // the two cells it is taken from. It is as white as the letters: counted as ground, it
        // would make them seem lost.
        for (const auto border : {CellBorder::Top, CellBorder::Bottom})
            setOwnBorder(cell, border, rule);
    }
    ASSERT_EQ(keepTextsReadable(made.on(1)), S_OK);
    for (int row = 1; row <= 9; ++row)
        EXPECT_EQ(seen(*table.cell(row, 1)), 0xFFFFFFFF) << row;
}

TEST(ReadableTexts, forgottenWordsDontComeUpUnlessNothingElseCouldBeSeen)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    for (const bool hasOthers : {true, false}) {
        Deck made = deck().slide();
        Shape& page = made.shape().at(0, 0, 960, 540).fill(white).lastShape();
        // White words on a white shape can't be seen. The record notes such a text as buried only
        // among others that are seen, which is what the loop varies.
        const Shape& buried = write(made, {20, 300}, white);
        const Shape& alone = write(made, {20, 100}, white);
        const Shape& outlined = write(made, {20, 200}, white);
        // The black line makes these white letters visible, so they aren't forgotten and must be
        // readable on the new ground in both rounds.
        drawing::Outline line;
        line.setFill(drawing::Fill::solid(Color::fromRgb(0xFF000000)));
        fontOf(outlined).setLine(line);
        if (hasOthers)
            for (const double top : {301, 400, 440, 480})
                write(made, {20, top}, Color::fromRgb(0xFF000000));
        const TextContrasts before(made.on(1));
        page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        for (const Shape* words : {&buried, &alone})
            EXPECT_EQ(drawing::contrast(seen(*words), night) < 1.05, hasOthers);
        EXPECT_GT(drawing::contrast(seen(outlined), night), drawing::readableContrast);
    }
}

// One character in the middle of a visible sentence is in the colour of the ground, or close to
// it. Black on this page has a contrast of about 1.08, which still counts as unseen.
TEST(ReadableTexts, whatIsLeftOverStaysUnseenAmongTheWordsThatAreReadButNoPaleSign)
{
    constexpr QRgb nearlyBlack = 0xFF0D0D0D, plum = 0xFF5A2850;
    const struct {
        QChar mark;
        QRgb color;
        bool isUnseen;
    } cases[] = {
        {'.', 0xFF000000, true}, {'s', nearlyBlack, true}, {0xF04A, 0xFF000000, false}}; // a face in symbol fonts
    for (const auto& [mark, own, isUnseen] : cases) {
        Deck made = deck().slide();
        Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(nearlyBlack)).lastShape();
        const Shape& words = write(made, {20, 300}, Color::fromRgb(0xFFFFFFFF));
        // "goods, " has 7 characters, so the mark stands at place 7.
        words.textFrame().textRange().setText(QStringLiteral("goods, %1which harms trade").arg(mark));
        const auto color = [&] { return words.textFrame().textRange().characters(7, 1).font().color().toRgb(); };
        words.textFrame().textRange().characters(7, 1).font().setColor(Color::fromRgb(own));
        const TextContrasts before(made.on(1));
        page.setFill(drawing::Fill::solid(Color::fromRgb(plum)));
        ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);
        // A leftover takes exactly the new colour of the page. The sign from the private range
        // doesn't, as it may be a picture that was meant to be seen.
        EXPECT_EQ(color() == plum, isUnseen) << mark.unicode();
    }
}

TEST(ReadableTexts, forgottenWordsInTheColourOfATintedPageStayUnseenBesideFewerOthers)
{
    const Color cream = Color::fromRgb(0xFFF1F1EB);
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(cream).lastShape();
    const Shape& buried = write(made, {20, 300}, cream);
    // Replaces the words that write() put in. A single digit leaves fewer seen letters than buried
    // ones, and the forgotten text must be known as such all the same.
    write(made, {20, 100}, Color::fromRgb(0xFF000000)).textFrame().textRange().setText("1");
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_LT(drawing::contrast(seen(buried), night), 1.05);
}

TEST(ReadableTexts, forgottenWordsStayUnseenWhereEqualOnesAreSeen)
{
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const Shape& shown = write(made, {20, 100}, Color::fromRgb(0xFF000000));
    const Shape& buried = write(made, {20, 300}, Color::fromRgb(0xFFFFFFFF));
    write(made, {20, 200}, Color::fromRgb(0xFF000000));
    // Gives both boxes the same words, one seen and one not. Knowing that these words were buried
    // somewhere isn't enough here; the shape decides which of the two it was.
    for (const Shape* number : {&shown, &buried})
        number->textFrame().textRange().setText("Part 1");
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GT(drawing::contrast(seen(shown), night), drawing::readableContrast);
    EXPECT_LT(drawing::contrast(seen(buried), night), 1.05);
}

TEST(ReadableTexts, highlightsInTheColourOfTheirGroundGoWithIt)
{
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const Shape& pasted = write(made, {20, 100}, Color::fromRgb(0xFF1F2328));
    const Shape& marked = write(made, {20, 200}, Color::fromRgb(0xFF1F2328));
    // White on white, as it comes along with pasted text: nobody sees this highlight until the
    // page gets dark. The yellow one below it was seen and has to stay.
    fontOf(pasted).setHighlight(Color::fromRgb(0xFFFFFFFF));
    fontOf(marked).setHighlight(Color::fromRgb(0xFFFFFF00));
    const Shape& number = write(made, {20, 300}, Color::fromRgb(0xFFFFFFFF));
    // Here the highlight is what makes white words visible on a white page. On the dark page black
    // would be lost, so it has to change together with its letters.
    fontOf(number).setHighlight(Color::fromRgb(0xFF000000));
    Shape& cell = *made.on(1).shapes().addTable(1, 1, 20, 400, 400, 50)->table()->cell(1, 1);
    cell.setFill(drawing::Fill::solid(Color::fromRgb(0xFF9BC2E6)));
    cell.textFrame().textRange().setText("Year");
    fontOf(cell).setHighlight(Color::fromRgb(0xFF9BC2E6));
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    // The cell's highlight had the colour of its old fill and would show up as a blue patch on the
    // new one.
    cell.setFill(drawing::Fill::solid(Color::fromRgb(0xFFF0B0B8)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(pasted).highlight().transparency(), 1);
    EXPECT_EQ(fontOf(cell).highlight().transparency(), 1);
    EXPECT_GT(drawing::contrast(seen(pasted), night), drawing::readableContrast);
    EXPECT_EQ(fontOf(marked).highlight(), Color::fromRgb(0xFFFFFF00));
    const QRgb behind = fontOf(number).highlight().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GT(drawing::contrast(behind, night), 7);
    EXPECT_GT(drawing::contrast(seen(number), behind), drawing::readableContrast);
    int written = 0;
    made.on(1).node().find_node([&](const pugi::xml_node& node) {
        // The search returns false for every node, so it walks the whole tree, and the sum counts
        // the highlights of runs.
        written += std::string_view(node.name()) == "a:highlight" && std::string_view(node.parent().name()) == "a:rPr";
        return false;
    });
    // Two are left, the yellow one and that of the number. The other two have to be gone from the
    // file, not just written as clear.
    EXPECT_EQ(written, 2) << "a clear one is black in some programs";
}

TEST(ReadableTexts, wordsInAColourStayStriking)
{
    // The first colour has a contrast of about 5.1 on white and could be read, but it is far
    // fainter than the former navy.
    for (const Color& next : {Color::fromRgb(0xFF5B68BC), Color(Color::Accent4)}) { // amber has no shade as dark
        Deck made = deck().slide();
        Shape& title = write(made, {20, 20}, Color::fromRgb(0xFF002060));
        fontOf(title).setSize(32);
        const TextContrasts before(made.on(1));
        fontOf(title).setColor(next);
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        EXPECT_GE(drawing::contrast(seen(title), 0xFFFFFFFF), 6.5) << "a darker blue, though the other can be read";
        // More blue than red: also from an amber accent the title has to come back to a blue, as
        // it was before.
        EXPECT_GT(qBlue(seen(title)), qRed(seen(title)));
    }
}

// Red has a contrast of about 1.5 on the blue card and about 1.0 on the purple one. It was seen
// there by its hue, and here neither hue nor light sets it off.
TEST(ReadableTexts, redWordsThatWereSeenOnBlueDontSinkIntoPurple)
{
    constexpr QRgb red = 0xFFFF0000, purple = 0xFFA969B1;
    Deck made = deck().slide();
    Shape& card = made.shape().at(0, 0, 600, 200).fill(Color::fromRgb(0xFF45ABCF)).lastShape();
    const Shape& words = write(made, {20, 20}, Color::fromRgb(red));
    const TextContrasts before(made.on(1));
    card.setFill(drawing::Fill::solid(Color::fromRgb(purple)));
    drawing::ThemeColorScheme light = made.on(1).colorScheme();
    // The theme's text colour becomes white, which shows on purple. The words must still not be
    // taken for plain ones.
    light.setColor(Color::Dark1, Color::fromRgb(0xFFFFFFFF));
    ASSERT_EQ(made.on(1).setColorScheme(light), S_OK);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(words), purple), 2.5);
    EXPECT_GE(drawing::contrast(seen(words), 0xFFFFFFFF), drawing::readableContrast) << "beside white ones";
    // A distance of 0 means that the red may get darker or lighter but not move towards another
    // hue.
    EXPECT_EQ(hueDistance(seen(words), red), 0);
}

// Lime has a contrast of about 1.4 on white, so it has to become much darker. Its hue may shift by
// 5 degrees at most, which leaves room for rounding.
TEST(ReadableTexts, paleHeadingsFromADarkPageKeepTheirHueOnALightOne)
{
    constexpr QRgb lime = 0xFFCFE2A0;
    Deck made = deck().slide();
    Shape& card = made.shape().at(0, 0, 600, 200).fill(Color::fromRgb(night)).lastShape();
    Shape& heading = write(made, {20, 20}, Color::fromRgb(lime));
    const TextContrasts before(made.on(1));
    card.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_NEAR(QColor(seen(heading)).hslHue(), QColor(lime).hslHue(), 5);
    EXPECT_GE(drawing::contrast(seen(heading), 0xFFFFFFFF), drawing::readableContrast);
}

TEST(ReadableTexts, wordsInAGradientAreAsClearInOneColour)
{
    const auto fade = [](const Color& from, const Color& to) {
        drawing::Fill fill(drawing::FillType::Gradient);
        fill.setStops({{from, 0}, {to, 1}});
        return fill;
    };
    Deck made = deck().slide();
    made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(night));
    Shape& title = write(made, {20, 20}, Color(Color::Text1));
    fontOf(title).setSize(32);
    fontOf(title).setFill(fade(Color::fromRgb(0xFF94D7E4), Color::fromRgb(0xFFFFFFFF)));
    const TextContrasts before(made.on(1));
    // The new gradient ends in the very colour of the page, so a part of the title would vanish.
    fontOf(title).setFill(fade(Color(Color::Accent1), Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // Being just readable isn't enough: the old gradient was clear from end to end, and on dark
    // the higher limit clearOnDark holds.
    EXPECT_GE(drawing::contrast(seen(title), night), clearOnDark);
}

TEST(ReadableTexts, smallWordsStayAsDarkAsTheyWereOnALightCardAndClearOnADarkOne)
{
    struct Look {
        QRgb card, words;
    };
    // Former look, new look and the least contrast to reach. The first falls from about 6.8 to 4.5
    // and has to come back up. The grey rises from 4.0 to 4.4 by turning from light to dark, yet
    // must reach 5.5, as letters look fainter on dark than their contrast says.
    for (const auto& [before, now, least] :
         {std::tuple(Look{0xFFF0CDA1, 0xFF054854}, Look{0xFFB5E7F7, 0xFF0E6B8B}, 6.5f),
          {Look{0xFFFFFFFF, 0xFF7F7F7F}, Look{0xFF0F172E, 0xFF7F7F7F}, 5.5f},
          {Look{0xFFFFFFFF, 0xFF0070C0}, Look{0xFF0F172E, 0xFF0070C0}, 6.6f}}) {
        Deck made = deck().slide();
        Shape& label = write(made, {20, 20}, Color::fromRgb(before.words));
        fontOf(label).setSize(14);
        // The box carries the card as its own fill, so no other shape is needed.
        label.setFill(drawing::Fill::solid(Color::fromRgb(before.card)));
        const TextContrasts contrasts(made.on(1));
        label.setFill(drawing::Fill::solid(Color::fromRgb(now.card)));
        fontOf(label).setColor(Color::fromRgb(now.words));
        ASSERT_EQ(keepTextsReadable(made.on(1), contrasts), S_OK);
        EXPECT_GE(drawing::contrast(seen(label), now.card), least);
    }
}

TEST(ReadableTexts, largeWordsMayBeFaintOnAStrongColourIfTheyAreWhite)
{
    for (const QRgb own : {0xFF000000, 0xFFFFFFFF}) {
        const QRgb strong = own == 0xFFFFFFFF ? 0xFFE05050 : 0xFF1F60A8; // a contrast of 3 to 4
        Deck made = deck().slide();
        // Flips the three colour channels and leaves the alpha, so black words start on white and
        // white ones on black.
        Shape& card = made.shape().at(0, 0, 400, 200).fill(Color::fromRgb(own ^ 0x00FFFFFF)).lastShape();
        Shape& title = write(made, {20, 20}, Color::fromRgb(own));
        fontOf(title).setSize(32);
        const TextContrasts before(made.on(1));
        card.setFill(drawing::Fill::solid(Color::fromRgb(strong)));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        // White words stay although they have less contrast than before. Black ones, with about
        // 3.3 on the blue, turn white instead of staying faint.
        EXPECT_EQ(seen(title), 0xFFFFFFFF);
    }
}

TEST(ReadableTexts, aLineInBlueAmongPlainOnesIsClearOnNavy)
{
    constexpr QRgb navy = 0xFF0F2C52;
    Deck made = deck().slide();
    drawing::ThemeColorScheme blue = made.on(1).colorScheme();
    blue.setColor(Color::Accent1, Color::fromRgb(0xFF1F5FA8));
    ASSERT_EQ(made.on(1).setColorScheme(blue), S_OK);
    Shape& card = made.shape().text("Ring me any time after lunch\rNext: plums").at(0, 0, 600, 200).lastShape();
    card.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    const TextRange words = card.textFrame().textRange(), line = words.paragraph(2);
    words.font().setSize(20);
    words.font().setBold(true);
    words.font().setColor(Color(Color::Text1));
    line.font().setColor(Color(Color::Accent1));
    const TextContrasts before(made.on(1));
    card.setFill(drawing::Fill::solid(Color::fromRgb(navy)));
    // The range covers both paragraphs, so the second loses its blue here too. That it once
    // differed from the first is now known from the record alone.
    words.font().setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const QRgb now = line.font().color().toRgb(made.on(1).themeAgent().interpreter());
    // It must get a colour of its own back, and the dark accent it had doesn't show on navy.
    EXPECT_NE(now, 0xFFFFFFFF);
    EXPECT_GE(drawing::contrast(now, navy), drawing::readableContrast);
}

// The contrast alone doesn't decide. White has about 3.1 on the orange and 3.2 on the grey, yet it
// stays on the orange and not on the grey, because the orange is a strong colour.
TEST(ReadableTexts, smallWhiteWordsStayWhiteOnAStrongColourThatBearsThemAboutAsWell)
{
    constexpr QRgb white = 0xFFFFFFFF, blue = 0xFF4285F4, dullBlue = 0xFF5B8FCA, orange = 0xFFE97132, navy = 0xFF0F2A52,
                   grey = 0xFF909090, strongBlue = 0xFF0070C0, lighterBlue = 0xFF008CF0;
    for (const auto& [former, now, staysWhite] : {std::tuple(blue, dullBlue, true),
                                                  {blue, orange, true},
                                                  {blue, grey, false},
                                                  {navy, orange, false},
                                                  {strongBlue, lighterBlue, true}}) {
        Deck made = deck().slide();
        Shape& panel = made.shape().at(0, 0, 400, 200).fill(Color::fromRgb(former)).lastShape();
        const Shape& words = write(made, {20, 20}, Color::fromRgb(white));
        const TextContrasts before(made.on(1));
        panel.setFill(drawing::Fill::solid(Color::fromRgb(now)));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        EXPECT_EQ(seen(words) == white, staysWhite) << std::hex << former << " " << now;
    }
}

TEST(ReadableTexts, lightWordsOnABandTurnWhiteRatherThanDarkWhereThatIsHardlyClearer)
{
    constexpr QRgb teal = 0xFF197380, violet = 0xFF8C81EA, paleViolet = 0xFF9A8CF8, yellow = 0xFFF1BE2C,
                   cream = 0xFFF5D0A0, amber = 0xFFFFC000, taupe = 0xFF928478, brown = 0xFF955F59;
    const Color blue = Color::fromRgb(0xFF1F5FA8), likeBand = Color::fromRgb(paleViolet);
    // Colour of the words, band before, band now, and the colour that the words are given with it.
    // In the third case that is the colour of the band itself, so they would vanish without help.
    for (const auto& [words, before, now, next, staysLight] : {std::tuple(cream, teal, violet, accent(1), true),
                                                               {cream, teal, yellow, accent(1), false},
                                                               {cream, teal, paleViolet, likeBand, true},
                                                               {amber, taupe, brown, blue, true}}) {
        Deck made = deck().slide();
        Shape& band = made.shape().at(0, 0, 400, 200).fill(Color::fromRgb(before)).lastShape();
        Shape& text = write(made, {20, 20}, Color::fromRgb(words));
        const TextContrasts former(made.on(1));
        band.setFill(drawing::Fill::solid(Color::fromRgb(now)));
        fontOf(text).setColor(next);
        ASSERT_EQ(keepTextsReadable(made.on(1), former), S_OK);
        // Compares the light of the words with that of the band and leaves open which colour it
        // is. On the yellow band white would have a contrast of about 1.7, so there dark is right.
        EXPECT_EQ(drawing::relativeLuminance(seen(text)) > drawing::relativeLuminance(now), staysLight)
            << QColor(now).name().toStdString();
    }
}

TEST(ReadableTexts, blackWordsTurnWhiteOnAStrongColourThatBearsWhiteOnes)
{
    constexpr QRgb yellow = 0xFFF1BE2C, red = 0xFFD33B49, blue = 0xFF4285F4, orange = 0xFFE97132, grey = 0xFF808080;
    // White has about 3.6 on the blue and 3.9 on the grey, yet the words turn white on the blue
    // alone of these two: the grey is no strong colour. The orange bears white worse, at about
    // 3.1, and keeps black.
    for (const auto& [former, now, turnsWhite] : {std::tuple(yellow, red, true),
                                                  {yellow, blue, true},
                                                  {yellow, orange, false},
                                                  {yellow, grey, false},
                                                  {red, red, false}}) {
        Deck made = deck().slide();
        Shape& panel = made.shape().at(0, 0, 400, 200).fill(Color::fromRgb(former)).lastShape();
        const Shape& words = write(made, {20, 20}, Color(Color::Text1));
        const TextContrasts before(made.on(1));
        panel.setFill(drawing::Fill::solid(Color::fromRgb(now)));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        EXPECT_EQ(seen(words) == 0xFFFFFFFF, turnsWhite) << std::hex << former << " " << now;
    }
}

// The leave for large letters is for white ones. A title in a colour has to be readable on another
// colour, whatever its size.
TEST(ReadableTexts, largeWordsInAColourMayNotBeFaintOnAnother)
{
    Deck made = deck().slide();
    Shape& card = made.shape().at(0, 0, 400, 200).fill(Color::fromRgb(0xFFFFC928)).lastShape();
    Shape& title = write(made, {20, 20}, Color::fromRgb(0xFF2D1E4F));
    fontOf(title).setSize(32);
    const TextContrasts before(made.on(1));
    constexpr QRgb pink = 0xFFDD8C9E, purple = 0xFF7C3A70; // a contrast of 3
    card.setFill(drawing::Fill::solid(Color::fromRgb(pink)));
    fontOf(title).setColor(Color::fromRgb(purple));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(title), pink), drawing::readableContrast);
}

TEST(ReadableTexts, aGreyStaysQuietInAThemeWhoseTextsAreNavy)
{
    Deck made = deck().slide();
    Color grey(Color::Text1);
    // A grey made as a lighter shade of the text colour. When that becomes navy, the same shade
    // turns into a blue, though the slide never set a blue.
    grey.setBrightness(0.35);
    Shape& text = write(made, {20, 20}, grey);
    const TextContrasts before(made.on(1));
    const float former = drawing::contrast(seen(text), 0xFFFFFFFF);
    drawing::ThemeColorScheme navy = made.on(1).colorScheme();
    navy.setColor(Color::Dark1, Color::fromRgb(0xFF0F2A52));
    ASSERT_EQ(made.on(1).setColorScheme(navy), S_OK);
    // Makes sure that the theme does spoil the grey; otherwise the check below would hold without
    // any work being done.
    ASSERT_GT(chromaOf(seen(text)), 80) << "the lighter shades of a navy are blue";
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_LT(chromaOf(seen(text)), 40);
    // The factor is the same as the tolerance by which a contrast counts as good as the former
    // one.
    EXPECT_GE(drawing::contrast(seen(text), 0xFFFFFFFF), 0.95f * former) << "no paler than it was";
    EXPECT_EQ(fontOf(text).color().getScheme(), Color::Text1);
}

TEST(ReadableTexts, whatWasGreyedOutStepsBackOnADarkCardToo)
{
    constexpr QRgb grey = 0xFF888888, slate = 0xFF333333;
    Deck made = deck().slide();
    Shape& text = write(made, {20, 20}, Color::fromRgb(grey));
    text.setFill(drawing::Fill::solid(Color::fromRgb(0xFFEEEEEE)));
    const TextContrasts before(made.on(1));
    text.setFill(drawing::Fill::solid(Color::fromRgb(slate)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(text), slate), drawing::readableContrast);
    // White would have about 12.6 on this slate. The upper limit makes sure that the words stay in
    // the background and aren't simply turned white.
    EXPECT_LT(drawing::contrast(seen(text), slate), 7);
}

TEST(ReadableTexts, aFooterInTheColourOfItsBandStaysUnseen)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    // Other words that are seen have to be there, as in the tests of forgotten words.
    write(made, {20, 100}, Color::fromRgb(0xFF000000));
    // The footer comes from the layout and is a real place for one, not a plain text box that
    // looks the same.
    ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
    const Shape& footer = *slide.GetHeadersFooters().item(1);
    footer.textFrame().textRange().setText("Page 66");
    fontOf(footer).setColor(Color::fromRgb(0xFFFFFFFF));
    const TextContrasts before(slide);
    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(slide, before), S_OK);
    EXPECT_LT(drawing::contrast(seen(footer), night), 1.05);
}

TEST(ReadableTexts, twoTextsThatWereJoinedAreKnownByTheirParts)
{
    Deck made = deck().slide();
    write(made, {20, 100}, Color::fromRgb(0xFFFF0000)).textFrame().textRange().setText("Design");
    write(made, {400, 100}, Color::fromRgb(0xFF0000FF)).textFrame().textRange().setText("Background");
    const TextContrasts before(made.on(1));
    // "Design" takes 0 to 5, the bar with its blanks 6 to 8 and "Background" 9 to 18. The record
    // knows the two parts but not the joined line.
    const QString joined = QStringLiteral("Design | Background");
    ASSERT_TRUE(before.at(joined, 0, 0) && before.at(joined, 0, 12));
    EXPECT_EQ(before.at(joined, 0, 0)->color, 0xFFFF0000);
    EXPECT_EQ(before.at(joined, 0, 12)->color, 0xFF0000FF);
    // Place 7 is the bar, which belongs to neither text, so nothing is known of it.
    EXPECT_FALSE(before.at(joined, 0, 7));
    // An end is the place after the last letter in that colour: 6 for the first part, 9 for the
    // bar and 19, the whole length, for the second.
    for (const auto& [position, end] : {std::pair(2, 6), {7, 9}, {12, 19}})
        EXPECT_EQ(before.endOfColorAt(joined, 0, position), end);
}

TEST(ReadableTexts, theColouredPartOfATitleStaysOneWhoeverIsLongerAndHoweverItWasJoined)
{
    struct Case {
        QString plain, colored;
    };
    // The coloured part is the shorter one in the first case and the longer one in the second. The
    // third has few characters that are wide, so neither length nor count may decide which part is
    // plain.
    for (const Case& one : {Case{"Last year", "Costs"}, {"Costs", "Where all the fruit goes"}, {"感谢语", "Thanks"}}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& first = write(made, {20, 100}, Color::fromRgb(0xFF222222));
        Shape& second = write(made, {400, 100}, Color::fromRgb(0xFFC00000));
        first.textFrame().textRange().setText(one.plain);
        second.textFrame().textRange().setText(one.colored);
        const TextContrasts before(made.on(1));
        // The two boxes go, so that their words are found in the title alone.
        first.remove();
        second.remove();
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText(one.plain + " | " + one.colored);
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        const TextRuns runs = textRunsOf(title);
        ASSERT_EQ(runs.size(), 2u) << one.plain.toStdString();
        EXPECT_EQ(runs[0].fill.color().getScheme(), Color::Text1);
        // The bar and its blanks add 3 and go with the plain part: for "Last year" the second run
        // starts at 9 + 3 = 12.
        EXPECT_EQ(runs[1].start, one.plain.size() + 3);
        // Compares places in the theme: from Accent1 on, a colour is no longer one for plain texts
        // or grounds.
        EXPECT_GE(runs[1].fill.color().getScheme(), Color::Accent1);
    }
}

// The title had a contrast of about 2.0 and would now have 1.3. Having been faint before doesn't
// excuse it from being visible, since its ground and its colour have both changed.
TEST(ReadableTexts, faintWordsOnADarkPageDontSinkIntoIt)
{
    constexpr QRgb dusk = 0xFF647377;
    Deck made = deck().slide();
    made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF656565));
    Shape& page = made.lastShape();
    Shape& title = write(made, {20, 20}, Color::fromRgb(0xFF2DA2BF));
    fontOf(title).setSize(30);
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(dusk)));
    fontOf(title).setColor(Color::fromRgb(0xFF0390AA));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(title), dusk), drawing::visibleContrast);
}

TEST(ReadableTexts, aPaleLetterBehindTheWordsStaysPale)
{
    constexpr QRgb cream = 0xFFFFFFCC, white = 0xFFFFFFFF;
    // At 85 percent transparency little of this white is left, so it has to be judged as it looks
    // on the page and not by its own colour.
    Color breath = Color::fromRgb(white); // hardly clearer on the new page than the letter was
    breath.setTransparency(0.85);
    // The first question is long enough to run across the letter; "Why?" hardly touches it. In the
    // last case the page turns white, and the cream letter would nearly vanish without a change.
    for (const auto& [now, ofLetter, question] :
         {std::tuple(night, accent(1), "What is the situation from the first of July?"),
          {night, Color::fromRgb(cream), "Why?"}, // which hardly runs across it
          {night, breath, "Why?"},
          {white, Color::fromRgb(cream), "Why?"}}) {
        Deck made = deck().slide();
        Shape& page = *made.on(1).background().item(1);
        page.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFCC66)));
        Shape& letter = made.textBox("Q").at(20, 20, 400, 400).lastShape();
        fontOf(letter).setSize(300);
        fontOf(letter).setColor(Color::fromRgb(cream));
        Shape& words = made.textBox(question).at(40, 120, 600, 200).lastShape();
        fontOf(words).setSize(40);
        const TextContrasts before(made.on(1));

        page.setFill(drawing::Fill::solid(Color::fromRgb(now)));
        fontOf(letter).setColor(ofLetter);
        fontOf(words).setColor(Color::fromRgb(now == white ? 0xFF000000 : white));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        // The letter may be transparent, so it is mixed with the page first. It must stay between
        // 1.1 and 1.6: still there, but no second heading. The words in front have to be readable
        // on it, too.
        const QRgb shown = drawing::blended(seen(letter), now);
        EXPECT_LT(drawing::contrast(shown, now), 1.6);
        EXPECT_GT(drawing::contrast(shown, now), 1.1);
        EXPECT_GT(drawing::contrast(shown, seen(words)), drawing::readableContrast);
    }
}

TEST(ReadableTexts, aPaleWordBehindAHeadingInItsColourStaysPale)
{
    const Color blue = Color::fromRgb(0xFF1F3FA8);
    Color pale = blue;
    // The same blue as the heading, with a tenth of it left. The two count as one colour by their
    // channels alone, so making the heading light on the dark page must not take the word behind
    // it along.
    pale.setTransparency(0.9);
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    Shape& behind = made.textBox("CONTENTS").at(20, 20, 800, 120).lastShape();
    fontOf(behind).setSize(96);
    fontOf(behind).setColor(pale);
    Shape& heading = made.textBox("Agenda").at(200, 50, 400, 60).lastShape();
    fontOf(heading).setSize(40);
    fontOf(heading).setColor(blue);
    const TextContrasts before(made.on(1));

    page.setFill(drawing::Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_LT(drawing::contrast(drawing::blended(seen(behind), night), night), 1.3);
    EXPECT_GT(drawing::contrast(seen(heading), night), drawing::visibleContrast);
}

TEST(ReadableTexts, haveFadedWhereClearWordsCanHardlyBeRead)
{
    for (const auto& [former, now, hasFaded] :
         {std::tuple{0xFF000000, 0xFF888888, true}, {0xFF000000, 0xFF707070, false}, {0xFFC0C0C0, 0xFFC4C4C4, false}}) {
        Deck made = deck().slide();
        Shape& text = write(made, {20, 20}, Color::fromRgb(former));
        const TextContrasts before(made.on(1));
        fontOf(text).setColor(Color::fromRgb(now));
        // Two records are compared directly; no text is recoloured here.
        EXPECT_EQ(TextContrasts(made.on(1)).hasFaded(before), hasFaded) << now;
    }
}

TEST(ReadableTexts, whatWillBeTypedIntoABoxWithAPromptOrAnEmptyTitleIsSeenInANewLook)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    Shape& box = write(made, {20, 300}, Color(Color::Background1));
    ASSERT_EQ(askForText(box, "Add text"), S_OK);
    // The title and the box both get the colour of the white page while they are empty, so
    // whatever is typed there would not be seen.
    fontOf(title).setColor(Color(Color::Background1));
    ASSERT_EQ(made.tool().change([&] { return keepAwaitedTextsReadable(made.on(1)); }), S_OK);
    for (Shape* empty : {&title, &box}) {
        // The sample words that were written to judge the colour must be gone again.
        EXPECT_FALSE(empty->textFrame().hasText());
        // Typing comes after the call, so this shows that the new colour outlasts the removal of
        // the sample.
        empty->textFrame().textRange().setText("Typed");
        EXPECT_GE(drawing::contrast(seen(*empty), 0xFFFFFFFF), drawing::readableContrast);
    }
}
