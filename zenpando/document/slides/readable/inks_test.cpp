/*
 * Tests keepTextsReadable on whole slides: texts must be legible after a change of colours or
 * grounds and still look related, distinct or marked as they did. Each test builds a slide, takes
 * a TextContrasts as the state before, then changes fonts, fills or pictures and runs
 * keepTextsReadable with that snapshot. The order matters, because a snapshot taken after the
 * change would hold nothing of the former look. Expected values are partly exact colours, where
 * one result is right, and partly bounds on contrast, hue or chroma, where several shades would
 * do.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

TEST(ReadableTexts, textsThatSharedOneColourShareOneAgain)
{
    Deck made = deck().slide();
    made.picture(plainImage(QColor(night))).at(0, 0, 480, 540);
    std::vector<Shape*> white, black;
    for (const double y : {20, 80, 140}) {
        white.push_back(&write(made, {20, y}, Color::fromRgb(0xFFFFFFFF)));
        black.push_back(&write(made, {500, y}, Color::fromRgb(0xFF000000)));
    }
    const TextContrasts before(made.on(1));

    Color deep(Color::Accent1);
    deep.setBrightness(-0.5);
    // The whites lose their common colour, one to a dark accent and two to Text1. Sharing has to
    // come back as Background1, not as the accent that one of them got.
    for (Shape* text : white)
        fontOf(*text).setColor(text == white.front() ? deep : Color(Color::Text1));
    // One of the three gets a light grey, with a contrast of about 1.8 to white, and two get a
    // dark one with about 10. The light one has to join the other two instead of pulling them to a
    // third colour or back to black.
    fontOf(*black[0]).setColor(Color::fromRgb(0xFFC0C0C0));
    fontOf(*black[1]).setColor(Color::fromRgb(0xFF404040));
    fontOf(*black[2]).setColor(Color::fromRgb(0xFF404040));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

    for (const Shape* text : white)
        EXPECT_EQ(fontOf(*text).color().getScheme(), Color::Background1) << "no accent among them";
    for (const Shape* text : black)
        EXPECT_EQ(seen(*text), 0xFF404040) << "that of those which can stay";
}

TEST(ReadableTexts, linesOnABoxThatIsLighterInItsMiddleAreWhiteTogether)
{
    constexpr QRgb white = 0xFFFFFFFF;
    struct Case {
        QRgb words, former, upper, lower;
    };
    // White reaches about 3.3 and 4.9 on the two grounds of the second case, while its former dark
    // blue would reach 4.0 and 2.7. White is better where things are worst, so it wins even though
    // the words weren't white before.
    for (const Case& one :
         {Case{white, 0xD40121, 0x2E6EB4, 0x5292DC}, Case{0xFF10324A, 0x4BB1D3, 0xB874C9, 0x955AA2}}) {
        SCOPED_TRACE(one.words);
        Deck made = deck().slide();
        std::vector<Shape*> lines;
        for (const double y : {20, 80})
            lines.push_back(&write(made, {20, y}, Color::fromRgb(one.words)));
        Shape& box = made.picture(plainImage(QColor(one.former))).at(0, 0, 480, 540).lastShape();
        box.zOrder(Shape::ToBack);
        const TextContrasts before(made.on(1));

        box.remove();
        // The grounds meet at y 70, between the lines at 20 and 80, so each line starts on a
        // different one. Judged singly they could end up in two colours.
        made.picture(plainImage(QColor(one.upper))).at(0, 0, 480, 70).lastShape().zOrder(Shape::ToBack);
        made.picture(plainImage(QColor(one.lower))).at(0, 70, 480, 470).lastShape().zOrder(Shape::ToBack);
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        for (const Shape* line : lines)
            EXPECT_EQ(seen(*line), white);
    }
}

TEST(ReadableTexts, aTitleThatCanStayWhiteDoesntTurnDarkWithCaptionsOnAPalerGround)
{
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({20, 400, 600, 60});
    title.textFrame().textRange().setText("The great games");
    fontOf(title).setSize(32);
    fontOf(title).setColor(Color::fromRgb(white));
    std::vector<Shape*> captions;
    for (const double x : {20, 400})
        captions.push_back(&write(made, {x, 250}, Color::fromRgb(white)));
    Shape& blue = made.picture(plainImage(QColor(0x10608C))).at(0, 0, 960, 540).lastShape();
    blue.zOrder(Shape::ToBack);
    const TextContrasts before(made.on(1));

    blue.remove();
    // White has a contrast of about 2.6 on the upper pink but 3.6 on the lower one, which letters
    // of 32 points can do with. The captions therefore turn dark and the title must not follow
    // them, though all three shared white before.
    made.picture(plainImage(QColor(0xE28494))).at(0, 0, 960, 350).lastShape().zOrder(Shape::ToBack);
    made.picture(plainImage(QColor(0xDC5C6C))).at(0, 350, 960, 190).lastShape().zOrder(Shape::ToBack);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(title), white);
    for (const Shape* caption : captions)
        EXPECT_LT(qGray(seen(*caption)), 100);
}

TEST(ReadableTexts, aCaptionThatIsHalfOnAPhotoStaysBlackAsAWhole)
{
    Deck made = deck().slide();
    made.picture(plainImage(QColor(0x707070))).at(150, 0, 480, 540);
    Shape& caption = write(made, {20, 80}, Color::fromRgb(0xFF000000));
    caption.textFrame().textRange().setText("Final colour of the material");
    caption.textFrame().textRange().characters(1, 12).font().setBold(true);
    const TextContrasts before(made.on(1));

    // This purple has a contrast of about 10.8 to white but 2.2 to the grey of the photo, where
    // black still has 4.2. One colour for both halves has to be chosen by the poorer ground.
    Color purple = Color::fromRgb(0xFF43307A);
    fontOf(caption).setColor(purple);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    for (const TextRun& run : textRunsOf(caption))
        EXPECT_EQ(run.fill.color().toRgb(made.on(1).themeAgent().interpreter()), 0xFF000000);
}

TEST(ReadableTexts, aHeadingOnAStrongBarStaysWhiteAboveDarkLines)
{
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(night)).lastShape();
    Shape& bar = made.shape().at(0, 60, 960, 60).fill(Color::fromRgb(0xFF004586)).lastShape();
    Shape& list = write(made, {20, 60}, Color::fromRgb(white));
    // One box holds three paragraphs, and at 36 points the first lies on the bar from y 60 to 120
    // while the later ones run below it onto the page. The result must thus differ within a single
    // shape.
    list.textFrame().textRange().setText("Why\rMany formats\rNo others");
    fontOf(list).setSize(36);
    const TextContrasts before(made.on(1));

    page.setFill(drawing::Fill::solid(Color::fromRgb(white)));
    bar.setFill(drawing::Fill::solid(Color::fromRgb(0xFFB0303A)));
    fontOf(list).setColor(Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_EQ(textRunsOf(list).front().fill.color().toRgb(theme) | 0xFF000000, white);
    EXPECT_NE(textRunsOf(list).back().fill.color().toRgb(theme) | 0xFF000000, white);
}

TEST(ReadableTexts, aLineThatHasBecomeAParagraphIsStillKnown)
{
    Deck made = deck().slide();
    Shape& text = write(made, {20, 20}, Color(Color::Text1));
    // The vertical tabs are line breaks within one paragraph, whereas the \r further down starts a
    // new paragraph. The text has to be matched with its snapshot although the breaks differ in
    // kind and in number.
    text.textFrame().textRange().setText("The orchard\v\vin June");
    const TextContrasts before(made.on(1));

    text.textFrame().textRange().setText("The orchard\rin June");
    text.textFrame().textRange().font().setColor(Color::fromRgb(0xFFF8F8F8));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(seen(text), 0xFFFFFFFF), drawing::readableContrast);
}

TEST(ReadableTexts, largeLabelsOnWhiteAndOnNavyShareNoColourThatIsDimOnBoth)
{
    constexpr float clear = 4;
    constexpr QRgb teal = 0xFF0F6A8C;
    Deck made = deck().slide();
    std::vector<Shape*> labels;
    for (const double x : {20, 500}) {
        labels.push_back(&write(made, {x, 80}, Color::fromRgb(0xFFC01020)));
        fontOf(*labels.back()).setSize(28);
    }
    const TextContrasts before(made.on(1));

    made.picture(plainImage(QColor(night))).at(0, 0, 480, 540).lastShape().zOrder(Shape::ToBack);
    // The light blue has a contrast of only about 2.1 to white and the teal about 6.1. The labels
    // had one red in common, which invites a common colour again, but here each has to remain
    // clear on its own ground.
    fontOf(*labels[0]).setColor(Color::fromRgb(0xFF45C0EA));
    fontOf(*labels[1]).setColor(Color::fromRgb(teal));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

    EXPECT_GE(drawing::contrast(seen(*labels[0]), night), clear);
    EXPECT_GE(drawing::contrast(seen(*labels[1]), 0xFFFFFFFF), clear);
}

TEST(ReadableTexts, aLightHeadingOnItsBandDoesntTurnDarkWithAnotherOneOnAPaleCard)
{
    constexpr QRgb yellow = 0xFFFFC000, pink = 0xFFF6D8DA, wine = 0xFF6D1920;
    Deck made = deck().slide();
    Shape& band = made.shape().at(0, 0, 960, 200).fill(Color::fromRgb(0xFF94857B)).lastShape();
    made.shape().at(0, 200, 960, 340).fill(Color::fromRgb(0xFFF5E9DB));
    Shape& heading = write(made, {20, 80}, Color::fromRgb(yellow));
    Shape& name = write(made, {20, 280}, Color::fromRgb(yellow));
    for (const Shape* text : {&heading, &name})
        fontOf(*text).setSize(36);
    const TextContrasts before(made.on(1));

    band.setFill(drawing::Fill::solid(Color::fromRgb(0xFF9B575D)));
    fontOf(heading).setColor(Color::fromRgb(pink));
    // Wine has a contrast of about 9.7 on the pale card but 2.2 on the new band, and pink has 4.0
    // there. The heading can stay as it is, so the yellow both once had is no reason to give it
    // the wine of the name.
    fontOf(name).setColor(Color::fromRgb(wine));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(heading), pink);
}

TEST(ReadableTexts, wordsPickedOutByAColourStandOutAgain)
{
    Deck made = deck().slide();
    Shape& panel = made.shape().text("QUORUM: more than half of all copies").at(40, 40, 500, 80).lastShape();
    panel.setFill(drawing::Fill::solid(Color::fromRgb(0xFF4D5C98)));
    const TextRange words = panel.textFrame().textRange();
    words.font().setSize(24);
    words.font().setColor(Color::fromRgb(0xFFFFFFFF));
    words.characters(0, 6).font().setColor(Color::fromRgb(0xFFB0E59A));
    const TextContrasts before(made.on(1));

    words.font().setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const Color picked = words.characters(0, 6).font().color();
    EXPECT_EQ(words.characters(10, 5).font().color(), Color(Color::Background1));
    EXPECT_TRUE(picked.getScheme() >= Color::Accent1 && picked.getScheme() <= Color::Accent6);
    const QRgb shown = picked.toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GT(differenceBetween(shown, 0xFFFFFFFF), 60);
    EXPECT_GE(drawing::contrast(shown, 0xFF4D5C98), drawing::visibleContrast);
}

TEST(ReadableTexts, aTextThatWasSeenFirstTurnsNeitherGreyNorNearlyBlack)
{
    // From highest to lowest channel the former red spans 148, these two only 43 and 48, so either
    // would pass for plain text. Both limits below are needed, since a vivid red that can't be
    // read would be no better.
    for (const QRgb dull : {0xFF73869E, 0xFF401010}) {
        Deck made = deck().slide();
        write(made, {20, 220}, Color(Color::Text1)).textFrame().textRange().setText("Two days without any e-mail");
        const Shape& first = write(made, {20, 120}, Color::fromRgb(0xFFB9252E));
        const TextContrasts before(made.on(1));

        fontOf(first).setColor(Color::fromRgb(dull));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        EXPECT_GT(chromaOf(seen(first)), 96);
        EXPECT_GE(drawing::contrast(seen(first), 0xFFFFFFFF), drawing::readableContrast);
    }
}

TEST(ReadableTexts, yellowWordsFromADarkPageTakeAGoldThatCanBeReadRatherThanADullBrown)
{
    Deck made = deck().slide();
    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
    // Two accents come near the former yellow in hue: D4A24C at about 38 degrees and 8F7B66 at
    // about 31. The second is the dull brown, whose channels span only 41, so the chroma limit at
    // the end rules it out where the hue check alone would let it pass.
    constexpr std::array accents{0xFFB3261E, 0xFFD4A24C, 0xFF3F6B5E, 0xFF8C4A32, 0xFF8F7B66, 0xFF3E5C76};
    for (size_t i = 0; i < accents.size(); ++i)
        scheme.setColor(Color::Accent1 + int(i), Color::fromRgb(accents[i]));
    ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF000000)).lastShape();
    Shape& plain = write(made, {20, 220}, Color::fromRgb(0xFFFFFFFF));
    plain.textFrame().textRange().setText("Two strings, and a bow between them");
    const Shape& common = write(made, {20, 120}, Color::fromRgb(0xFFFFE699));
    const TextContrasts before(made.on(1));

    // D4A24C itself has a contrast of about 2.3 on this page, so the gold has to be darkened
    // without losing its hue.
    page.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFCF6)));
    // std::as_const makes both pointers const Shape*, without which the braced list would have no
    // single type.
    for (const Shape* words : {&std::as_const(plain), &common})
        fontOf(*words).setColor(Color::fromRgb(0xFF7A1A1A));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_NEAR(QColor(seen(common)).hslHue(), QColor(accents[1]).hslHue(), 10);
    EXPECT_GT(chromaOf(seen(common)), 96);
}

TEST(ReadableTexts, aWordInBrightRedDoesntTurnBrownAmongPlainOnes)
{
    Deck made = deck().slide();
    const TextRange words = write(made, {20, 20}, Color(Color::Text1)).textFrame().textRange();
    words.characters(6, 2).font().setColor(Color::fromRgb(0xFFFF0000));
    const TextContrasts before(made.on(1));
    Color brown = Color::fromRgb(0xFFC83040);
    // At half its lightness this red spans about 76 between its highest and lowest channel, far
    // below the 120 asked for at the end.
    brown.setBrightness(-0.5);
    words.characters(6, 2).font().setColor(brown);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GT(chromaOf(words.characters(6, 2).font().color().toRgb()), 120);
}

TEST(ReadableTexts, aHeadingAmongOtherWordsIsNotPickedOutInPinkOnRed)
{
    constexpr QRgb red = 0xFFC93848;
    Deck made = deck().slide();
    drawing::ThemeColorScheme warm = made.on(1).colorScheme();
    // With the ground's own red in all six accents, an accent could be seen on the panel only as a
    // tint or shade of it, such as pink. White has a contrast of about 5.1 there, so the heading
    // does better unmarked.
    for (int slot = Color::Accent1; slot <= Color::Accent6; ++slot)
        warm.setColor(slot, Color::fromRgb(red));
    ASSERT_EQ(made.on(1).setColorScheme(warm), S_OK);
    Shape& panel =
        made.shape().text("Thank you. Questions? Timetables are at every pier").at(40, 40, 700, 90).lastShape();
    panel.setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    const TextRange words = panel.textFrame().textRange();
    words.font().setSize(30);
    words.font().setColor(Color(Color::Text1));
    words.characters(0, 21).font().setColor(Color::fromRgb(0xFF0B2F4A));
    const TextContrasts before(made.on(1));
    panel.setFill(drawing::Fill::solid(Color::fromRgb(red)));
    words.font().setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const QRgb heading = words.characters(0, 21).font().color().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(heading, red), drawing::readableContrast);
}

TEST(ReadableTexts, redAndGreenWordsBesideEachOtherStaySo)
{
    constexpr QRgb green = 0xFF008000, red = 0xFFFF0000, blue = 0xFF0000FF, paleGreen = 0xFFA5D6A7,
                   paleRed = 0xFFFF8A80;
    // The flag says whether the first word must be green again. Beside red it must, while beside
    // blue a reddish colour still tells the two apart, so there the test expects no more green
    // than red.
    for (const auto& [yes, no, areBoth] :
         {std::tuple(green, red, true), {green, blue, false}, {paleGreen, paleRed, true}}) { // as on a dark page
        Deck made = deck().slide().textBox("Passed, failed");
        const TextRange words = made.lastShape().textFrame().textRange();
        const Font passed = words.characters(0, 6).font(), failed = words.characters(8, 6).font();
        // Font is used as a handle: the colour is set through a temporary copy, because passed is
        // const, and read back through passed itself.
        Font(passed).setColor(Color::fromRgb(yes));
        Font(failed).setColor(Color::fromRgb(no));
        const TextContrasts before(made.on(1));

        Font(passed).setColor(Color::fromRgb(0xFFB03060));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        const QRgb shown = passed.color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_EQ(qGreen(shown) > qRed(shown), areBoth);
    }
}

TEST(ReadableTexts, wordsInATurnedHueTakeTheAccentMostLikeTheirOwn)
{
    Deck made = deck().slide();
    const QRgb colors[] = {0xFF3333CC, 0xFFB8252F};
    std::vector<Font> points;
    for (const QRgb color : colors) {
        points.push_back(made.textBox("A point in its colour").lastShape().textFrame().textRange().font());
        points.back().setColor(Color::fromRgb(color));
    }
    const TextContrasts before(made.on(1));

    for (size_t i = 0; i < points.size(); ++i) {
        Color turned(Color::Accent1);
        // The offset is given in 60000ths of a degree, so the two points are turned by 160 and 180
        // degrees from Accent1.
        turned.addTransform(drawing::ColorTransform::HueOffset, int(160 + 20 * i) * 60000);
        turned.setBrightness(-0.5);
        points[i].setColor(turned);
    }
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    for (size_t i = 0; i < points.size(); ++i)
        EXPECT_EQ(points[i].color().getScheme(), accentsLike(colors[i], theme).front().getScheme()) << i;
}

TEST(ReadableTexts, blueAndRedWordsDontBothTurnRed)
{
    Deck made = deck().slide(LayoutObject);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Title");
    fontOf(title).setColor(Color::fromRgb(0xFF3333CC));
    Shape& blue = write(made, {20, 20}, Color::fromRgb(0xFF3333CC));
    Shape& red = write(made, {20, 80}, Color::fromRgb(0xFFFF0000));
    const TextContrasts before(made.on(1));
    // 9E2C35 and C62F3E lie about a degree apart in hue, so the blue and the red text would look
    // alike. The red one may stay and the blue one has to move, but the title keeps the colour it
    // was given.
    for (const Shape* text : {&title, &blue})
        fontOf(*text).setColor(Color::fromRgb(0xFF9E2C35));
    fontOf(red).setColor(Color::fromRgb(0xFFC62F3E));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(red), 0xFFC62F3E);
    EXPECT_GE(hueDistance(seen(blue), seen(red)), 40);
    EXPECT_EQ(seen(title), 0xFF9E2C35) << "as the other titles of its deck";
}

TEST(ReadableTexts, aBlueHeadingThatWouldTurnAmberIsNotDimInTheDark)
{
    constexpr QRgb pale = 0xFF8FAADC, deep = 0xFF1F5FA8, amber = 0xFFF4B183;
    Deck made = deck().slide();
    drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(deep));
    ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
    made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF000000));
    Shape& blue = write(made, {20, 200}, Color::fromRgb(pale));
    Shape& other = write(made, {20, 300}, Color::fromRgb(amber));
    for (const Shape* heading : {&blue, &other})
        fontOf(*heading).setSize(28);
    const TextContrasts before(made.on(1));
    // The new amber reads well on black but is only some 14 degrees in hue from the other heading.
    // Accent1, the deep blue, has a contrast of about 3.3 on black, so the return to blue must not
    // cost brightness, and both are checked.
    fontOf(blue).setColor(Color::fromRgb(0xFFE9A93B));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_GE(hueDistance(seen(blue), amber), 40);
    EXPECT_GE(drawing::contrast(seen(blue), 0xFF000000), clearOnDark);
}

TEST(ReadableTexts, namesInAColumnShareOneColourOnAllBands)
{
    const Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(5, 1, 100, 100, 400, 200)->table();
    const auto paint = [&](QRgb band, const Color& onWhite, const Color& onBand) {
        for (int row = 2; row <= 5; ++row) {
            Shape& cell = *table.cell(row, 1);
            cell.textFrame().textRange().setText("Team " + QString::number(row));
            // Even rows get the band and odd ones white, so rows 2 and 3, compared below, stand on
            // different grounds. Row 1 is left as the table made it.
            cell.setFill(drawing::Fill::solid(Color::fromRgb(row % 2 ? 0xFFFFFFFF : band)));
            fontOf(cell).setColor(row % 2 ? onWhite : onBand);
        }
    };
    const Color rust = Color::fromRgb(0xFFA63D2A), red = Color::fromRgb(0xFFD23B47);
    paint(0xFFF1E5D6, rust, rust);
    const TextContrasts before(made.on(1));
    // The red has a contrast of about 4.7 on white and 3.7 on the band. A shared colour may
    // therefore be a darker shade of it, which is why the check allows 10 degrees of hue instead
    // of asking for the exact red.
    paint(0xFFEEDFE2, red, Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(*table.cell(2, 1)), seen(*table.cell(3, 1)));
    EXPECT_LE(hueDistance(seen(*table.cell(2, 1)), 0xFFD23B47), 10);
}

TEST(ReadableTexts, headingsShareTheirNewColourWhateverStandsBelowThem)
{
    const Color slate = Color::fromRgb(0xFF17536B);
    Deck made = deck().slide();
    std::vector<TextRange> headings;
    for (const QString& text : {"March\rPaving and planting", "September 2026\rOpening"}) {
        Shape& box = made.textBox(text).at(20 + 300 * double(headings.size()), 100, 250, 60).lastShape();
        fontOf(box).setColor(Color(Color::Text1));
        // The index of the paragraph mark equals the number of characters before it: 5 for "March"
        // and 14 for "September 2026". The lines below keep Text1 and differ in length, which
        // mustn't influence the headings.
        headings.push_back(box.textFrame().textRange().characters(0, text.indexOf('\r')));
        headings.back().font().setColor(slate);
    }
    const TextContrasts before(made.on(1));
    for (const TextRange& heading : headings)
        heading.font().setColor(Color::fromRgb(0xFF0B0B14));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_NE(headings[0].font().color(), Color::fromRgb(0xFF0B0B14));
    EXPECT_EQ(headings[0].font().color(), headings[1].font().color());
}

TEST(ReadableTexts, aFigureMarkedInATableStaysMarked)
{
    constexpr int rows = 5;
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(rows, 1, 100, 100, 400, 200)->table();
    const auto fontIn = [&](int row) { return table.cell(row, 1)->textFrame().textRange().font(); };
    for (int row = 1; row <= rows; ++row) {
        table.cell(row, 1)->setFill(drawing::Fill::solid(Color(Color::Background1)));
        // The same text in every cell means that the marked one can't be known by its words.
        table.cell(row, 1)->textFrame().textRange().setText("92%");
        fontIn(row).setColor(row == 4 ? Color::fromRgb(0xFFE9772E) : Color::fromRgb(0xFF1B2A41));
    }
    const TextContrasts before(made.on(1));
    for (int row = 1; row <= rows; ++row)
        fontIn(row).setColor(Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    for (int row = 1; row <= rows; ++row)
        EXPECT_EQ(fontIn(row).color() == Color(Color::Text1), row != 4) << row;
}

TEST(ReadableTexts, aNameMarkedInTheHeadOfATableStaysMarkedOnAStrongColour)
{
    constexpr QRgb blue = 0xFF0E419C, grey = 0xFF404040, black = 0xFF000000, white = 0xFFFFFFFF, strong = 0xFF1F5FA8;
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(3, 3, 100, 100, 600, 200)->table();
    const auto paint = [&](QRgb head, QRgb marked, QRgb others) {
        for (int row = 1; row <= 3; ++row)
            for (int column = 1; column <= 3; ++column) {
                Shape& cell = *table.cell(row, column);
                cell.textFrame().textRange().setText("Mill " + QString::number(column));
                cell.setFill(drawing::Fill::solid(Color::fromRgb(row == 1 ? head : white)));
                fontOf(cell).setColor(Color::fromRgb(row > 1 ? black : column == 1 ? marked : others));
            }
    };
    paint(0xFFBBE0E3, blue, grey);
    const TextContrasts before(made.on(1));
    paint(strong, white, white);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_TRUE(isColored(seen(*table.cell(1, 1))));
    // The former blue would have a contrast of about 1.4 on the new head, so the mark has to
    // return in a quite different hue.
    EXPECT_GE(hueDistance(seen(*table.cell(1, 1)), strong), 60);
    EXPECT_EQ(seen(*table.cell(1, 2)), white);
}

TEST(ReadableTexts, redAndNavyWordsAreMoreThanJustReadableOnAPageThatHasTurnedDark)
{
    // The colours of the words aren't touched, just the page behind them. Each has its own
    // minimum, 5 for the red and 8.5 for the navy, and as the hue may shift by 3 degrees at the
    // most, lightness has to do the work.
    for (const auto& [color, clear] : {std::pair(0xFFFF0000, 5.F), {0xFF1F3864, 8.5F}}) {
        Deck made = deck().slide();
        const Shape& words = write(made, {20, 20}, Color::fromRgb(color));
        const TextContrasts before(made.on(1));

        made.picture(plainImage(QColor(night))).at(0, 0, 960, 540).lastShape().zOrder(Shape::ToBack);
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

        EXPECT_GE(drawing::contrast(seen(words), night), clear);
        EXPECT_NEAR(QColor(seen(words)).hslHue(), QColor(color).hslHue(), 3);
    }
}

TEST(ReadableTexts, dotsOfAColourKeyMeanWhatTheyMeant)
{
    const std::array<QRgb, 3> colors{0xFFC62828, 0xFF2E7D32, 0xFF222222};
    Deck made = deck().slide();
    std::vector<Shape*> entries;
    for (size_t i = 0; i < colors.size(); ++i) {
        entries.push_back(&write(made, {20, 60.0 * double(i)}, Color::fromRgb(0xFF000000)));
        entries.back()->textFrame().textRange().setText(QStringLiteral("\u25CF Lead %1").arg(i));
        entries.back()->textFrame().textRange().characters(0, 2).font().setColor(Color::fromRgb(colors[i]));
    }
    const TextContrasts before(made.on(1));

    for (Shape* entry : entries)
        fontOf(*entry).setColor(Color::fromRgb(0xFFFFFFFF));
    made.picture(plainImage(QColor(night))).at(0, 0, 960, 540).lastShape().zOrder(Shape::ToBack);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);

    for (size_t i = 0; i < colors.size(); ++i) {
        const Font dot = entries[i]->textFrame().textRange().characters(0, 1).font();
        // A dot stands for its colour, so it has to return exactly, not as a lighter shade or a
        // similar accent. The words of the entries keep their new white.
        EXPECT_EQ(dot.color(), Color::fromRgb(colors[i]));
        EXPECT_EQ(entries[i]->textFrame().textRange().characters(3, 1).font().color(), Color::fromRgb(0xFFFFFFFF));
    }
    const Font black = entries.back()->textFrame().textRange().characters(0, 1).font();
    EXPECT_EQ(black.line().fill(), drawing::Fill::solid(Color(Color::Text1)));
    // The second pass compares the slide with a snapshot of its own result, so the outline must
    // neither be dropped nor altered.
    ASSERT_EQ(keepTextsReadable(made.on(1), TextContrasts(made.on(1))), S_OK);
    EXPECT_EQ(black.line().fill(), drawing::Fill::solid(Color(Color::Text1))) << "also when it is asked again";
}

TEST(ReadableTexts, aGreenHeadlineGoesWithThoseOfTheDeckBesideARedNote)
{
    Deck made = deck().slide();
    const Shape& headline = write(made, {20, 20}, Color::fromRgb(0xFF00853E));
    fontOf(headline).setSize(28);
    write(made, {20, 120}, Color::fromRgb(0xFFC00000));
    const TextContrasts before(made.on(1));

    fontOf(headline).setColor(Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(headline).color(), Color(Color::Text1));
}

TEST(ReadableTexts, theLargestLettersStandOutInADarkShadeToo)
{
    constexpr QRgb dark = 0xFF5F0000;
    for (const float size : {14.0f, 40.0f}) {
        Deck made = deck().slide();
        write(made, {20, 220}, Color(Color::Text1)).textFrame().textRange().setText("Two days without any e-mail");
        const Shape& thanks = write(made, {20, 120}, Color::fromRgb(0xFFFF2020));
        fontOf(thanks).setSize(size);
        const TextContrasts before(made.on(1));

        fontOf(thanks).setColor(Color::fromRgb(dark));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        // At 40 points the dark red may stay, at 14 it has to change, so the expected answer turns
        // with the size.
        EXPECT_EQ(seen(thanks) == dark, size > 14) << size;
    }
}

TEST(ReadableTexts, aYellowLineIsAmberOnALightPageAsAWhole)
{
    constexpr int darkest = 20, lightest = 34; // degrees
    Deck made = deck().slide();
    const Shape& line = write(made, {20, 80}, Color::fromRgb(0xFFFFC000));
    line.textFrame().textRange().setText("Next audit: 5 November (you know it)");
    line.textFrame().textRange().characters(0, 22).font().setBold(true);
    fontOf(line).setSize(16);
    Shape& page = made.picture(plainImage(QColor(night))).at(0, 0, 960, 540).lastShape();
    page.zOrder(Shape::ToBack);
    const TextContrasts before(made.on(1));

    // Removing the page leaves FFC000 on white, at a contrast of about 1.6. Its hue is 45 degrees,
    // above the upper limit of 34, so darkening alone isn't enough: the hue has to move towards
    // orange.
    page.remove();
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    const TextRuns runs = textRunsOf(line);
    for (const TextRun& run : runs)
        EXPECT_EQ(run.fill, runs.front().fill);
    const QRgb color = runs.front().fill.color().toRgb();
    EXPECT_GE(drawing::contrast(color, 0xFFFFFFFF), drawing::readableContrast);
    EXPECT_GT(QColor(color).hslHue(), darkest);
    EXPECT_LT(QColor(color).hslHue(), lightest);
}

TEST(ReadableTexts, aWhiteNumberStaysWhiteOnItsGreenDisc)
{
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    Shape& disc = made.shape().text("1").at(40, 200, 60, 60).fill(Color::fromRgb(0xFF00A44E)).lastShape();
    fontOf(disc).setColor(Color::fromRgb(white));
    const TextContrasts before(made.on(1));

    // Black would have about twice the contrast of white on this green, 6.4 against 3.3. The white
    // is still expected back, so the higher contrast doesn't decide by itself.
    fontOf(disc).setColor(Color(Color::Text1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(disc) | 0xFF000000, white);
}

TEST(ReadableTexts, aWhiteLabelOnGreyTakesTheWhiteOfItsTheme)
{
    Deck made = deck().slide();
    made.shape().at(0, 0, 480, 540).fill(Color::fromRgb(0xFF7F7F7F));
    const Shape& label = write(made, {20, 80}, Color::fromRgb(0xFFFFFFFF));
    const TextContrasts before(made.on(1));

    drawing::ThemeColorScheme pale = made.on(1).colorScheme();
    // The theme's white is slightly bluish and lowers the contrast on the grey from 4.0 to about
    // 3.7. That small loss must not bring back a fixed FFFFFF in place of the theme colour.
    pale.setColor(Color::Light1, Color::fromRgb(0xFFF5F7FC));
    ASSERT_EQ(made.on(1).setColorScheme(pale), S_OK);
    fontOf(label).setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(label).color(), Color(Color::Background1));
}

TEST(ReadableTexts, aWhiteLabelStaysWhiteOnAGreyThatGetsALittleLighter)
{
    Deck made = deck().slide();
    Shape& box = made.shape().at(0, 0, 480, 540).fill(Color::fromRgb(0xFF7F7F7F)).lastShape();
    const Shape& label = write(made, {20, 80}, Color::fromRgb(0xFFFFFFFF));
    const TextContrasts before(made.on(1));

    // The contrast of the white falls from about 4.0 to 3.4, whereas black would have about 6.2. A
    // label that was white before holds on to it all the same.
    box.setFill(drawing::Fill::solid(Color::fromRgb(0xFF8C8C8C)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(label) | 0xFF000000, 0xFFFFFFFF);
}

TEST(ReadableTexts, creamWordsOnADarkColourBecomeWhiteWhereTheThemeHasAnOchre)
{
    Deck made = deck().slide();
    Shape& words = made.shape().at(100, 100, 400, 80).fill(Color::fromRgb(0xFF134A61)).text("An evening").lastShape();
    fontOf(words).setSize(24);
    fontOf(words).setColor(Color::fromRgb(0xFFEDE6D5));
    const TextContrasts before(made.on(1));
    words.setFill(drawing::Fill::solid(Color::fromRgb(0xFF2A7758)));
    // The ochre has a contrast of about 2.0 on the new green and white about 5.4. The cream was
    // almost white, with 24 between its highest and lowest channel, so it counts as white and not
    // as a yellow to be matched by an accent.
    fontOf(words).setColor(Color::fromRgb(0xFFCF8F28));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(seen(words), 0xFFFFFFFF);
}

TEST(ReadableTexts, aRedThatWasFaintOnGreyStaysRedOnABlueAsDark)
{
    constexpr QRgb red = 0xFFFF0000, dusk = 0xFF56667F;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF585858)).lastShape();
    write(made, {20, 90}, Color::fromRgb(0xFFFFFFFF));
    const Shape& words = write(made, {20, 20}, Color::fromRgb(red));
    fontOf(words).setSize(24);
    const TextContrasts before(made.on(1));
    // Red had a contrast of about 1.8 on the grey and would have 1.5 on this blue. The limit of
    // 1.7 asks for roughly what it had before, not for full legibility, so that the red isn't
    // bleached into pink or replaced.
    page.setFill(drawing::Fill::solid(Color::fromRgb(dusk)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_EQ(hueDistance(seen(words), red), 0);
    EXPECT_GE(chromaOf(seen(words)), 128);
    EXPECT_GE(drawing::contrast(seen(words), dusk), 1.7);
}
