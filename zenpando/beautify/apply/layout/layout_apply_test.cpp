/*
 * Checks what laying a design over a slide does to the user's texts, formats, effects and shapes,
 * and what failures, previews and undo leave behind. A typical test builds a deck in memory,
 * states through a recognition store which ranges of which shape form which unit, lays a design
 * with a list of pairs, and finds the result by names such as "l_h_f 1_1_1". A pair "x*1>y*2"
 * sends unit x 1 to place y 2; without ">" unit and place share their name. The store is tied to a
 * scope object that has to live until the layout is applied. Another group of tests lays nothing:
 * it measures an Arrangement before and after a change to the shapes and expects the name of the
 * first loss, or an empty text.
 */
#include "zenpando/beautify/apply/layout/laid_slides_test.h"

#include "host/text/textstyle.h"

namespace
{

// Each item brings three shapes, so cards(2) has 1 + 2 * 3 = 7 shapes with the title and cards(3)
// has 10. Tests that count shapes rely on this.
Deck cards(int count)
{
    Deck made = templateWithTitle();
    return addItems(made, count);
}

// The place "f 1" reaches from 40 to 540 across and from 100 to 500 down. Tests that merge several
// units into one list send them here, and the test of parts checks its cards against this area.
Deck oneText()
{
    Deck made = templateWithTitle();
    return addTextPlace(made, "f", "1", {40, 100, 500, 400});
}

// The texts are compared with "|" where a paragraph ends. The detail of the first card has two
// paragraphs, so a lost paragraph break shows up here as well as a lost word.
void expectGardenInCards(_Slide& slide)
{
    EXPECT_EQ(textIn(slide, "a 1"), "The year");
    EXPECT_EQ(textIn(slide, "l_h_a 1_1_1"), "Spring");
    EXPECT_EQ(textIn(slide, "l_h_f 1_1_1"), "Sow the beans early|Water");
    EXPECT_EQ(textIn(slide, "l_h_a 1_2_1"), "Autumn");
    EXPECT_EQ(textIn(slide, "l_h_f 1_2_1"), "Reap");
    // The title and, for each of the two cards, a heading, a detail and an l_h_i: 1 + 2 * 3. Any
    // more would mean that the user's old body or an unfilled place was left on the slide.
    EXPECT_EQ(slide.shapes().count(), 7);
}

// Of those with pairs; the others are whole slides. False without any.
bool layFirstOffer(_Slide& slide)
{
    // Starts without a store, so that no earlier reading is in force when the service reads this
    // slide. The scope lasts to the end of the function because the layout is applied inside it
    // too.
    const KRecognitionStoreScope inForce(nullptr);
    const QString key = readByService(slide)["cache_key"].toString();
    QVariantList infos;
    KBeautifyOperations::instance().buildSlideMatchInfo(slide, infos);
    Asked<KxMatchRunner> match;
    const QVariantMap question{{"structObjKey", key}, {"slideInfos", infos}};
    match.request(network(), {"smartlayout", question, {}, "smartmenu", "r1"}, slide, 1, "doc");
    // The checks in this function are EXPECT and not ASSERT because googletest allows ASSERT only
    // in functions that return void, and this one returns a bool.
    EXPECT_TRUE(match.wait());
    QJsonObject offer;
    // The offer is replaced as long as it has no pairs, so the first one with pairs stays and
    // later results don't touch it. If none has pairs, the last one looked at is left with an
    // empty sUidMap, which the check below turns into false.
    for (const QJsonValue one : match.data()["fetchResults"].toArray())
        if (offer["sUidMap"].toArray().isEmpty())
            offer = one["group"][0].toObject();
    if (offer["sUidMap"].toArray().isEmpty())
        return false;

    LayoutSource file{cachedFile(deckFrom(fetchFromStandIn(offer["url"].toString())))};
    for (const QJsonValue pair : offer["sUidMap"].toArray())
        file.shapePairs.append({pair["csUid"].toString(), pair["ssUid"].toString()});
    // The index comes from the same offer as the file and its pairs. It has to be selected before
    // the layout is applied, since the call below takes no such index.
    KBeautifyOperations::instance().selectRecognizedSlide(offer["regIndex"].toInt());
    EXPECT_EQ(applyIntelligentLayout(&slide.presentation(), slide.index(), file, {{}, true}), S_OK);
    return true;
}

} // namespace

// Lays the same list once in the deck's look and once in the design's. Each round needs a new
// Garden, because laying replaces the shapes that the marks are put on.
TEST_F(Layouts, aListSpreadsOverCardsWithItsLinkAndRaisedLetters)
{
    for (const bool takesDesign : {false, true}) {
        Garden garden;
        text::PropertySet own;
        // The marks sit on "beans" alone: a link, raised letters and a size of 50 points. Sizes in
        // a PropertySet are twentieths of a point, so 50 * 20 is 50 points. The link and the
        // raising have to survive the move, while the odd size must not.
        own.put(
            text::RunClickLink,
            text::WrittenElement{R"(<a:hlinkClick r:id="" action="ppaction://hlinkshowjump?jump=lastslide"/>)", {}});
        own.set(text::RunBaseline, 30000);
        own.setSize(50 * 20);
        // "Spring" and its break take positions 0 to 6, so the second paragraph starts at 7 and
        // "beans", after the eight characters of "Sow the ", at 15.
        ASSERT_EQ(garden.body->textFrame().body()->apply(own, 15, 5), S_OK); // "beans"
        garden.slide().setNotesText("Mind the frost");
        const int id = garden.slide().id();
        const KRecognitionStoreScope inForce(garden.reading);

        ASSERT_EQ(lay(garden.slide(), cards(2), garden.pairs, {{}, takesDesign}), S_OK);

        // Without the third field of the choice the slide is laid in place, so there is still one
        // slide. Its id and notes, checked below, have to be those from before.
        ASSERT_EQ(garden.made.slides().count(), 1);
        expectGardenInCards(garden.slide());
        const text::TextBody& detail = *garden.slide().shapes().item("l_h_f 1_1_1")->textFrame().body();
        // In the card the paragraph starts at 0 and not at 7, so "beans" moves from 15 to 8 and
        // ends at 12. Positions 7 and 13 are the blanks around it: they show that the marks have
        // not spread.
        for (const auto& [position, isMarked] : {std::pair(7, false), {8, true}, {12, true}, {13, false}}) {
            EXPECT_EQ(detail.runProperties(position).has(text::RunClickLink), isMarked) << position;
            EXPECT_EQ(detail.runProperties(position).get(text::RunBaseline) > 0, isMarked) << position;
            EXPECT_EQ(detail.runProperties(position).size(), (takesDesign ? 18 : 20) * 20) << "the design's or its own";
        }
        // A TextBody counts paragraphs and levels from 0, while the TextRange used in other tests
        // counts both from 1. The point was on the second level of the list and is on the top one
        // in its card.
        EXPECT_EQ(detail.paragraphProperties(0).level(), 0);
        EXPECT_EQ(garden.slide().shapes().item("a 1")->placeholderKind(), int(PlaceholderKind::Title));
        EXPECT_EQ(garden.slide().id(), id);
        EXPECT_EQ(garden.slide().notesText(), "Mind the frost");
        // The template has a dark ground and the deck a light one, so one pixel near the corner
        // tells whose look the slide has.
        EXPECT_EQ(qGray(garden.made.painted(1).pixel(2, 2)) < 128, takesDesign);
        // Laying may not leave another store in force than the one that the caller set.
        EXPECT_EQ(recognitionStore(), garden.reading);
    }
}

// The opposite way to the cards: five units go to the one place "f 1" and have to come out in
// reading order, headings on level 1 and their points on level 2, with bullets on both.
TEST_F(Layouts, itemsThatShareAPlaceBecomeOneListAgain)
{
    Garden garden;
    const KRecognitionStoreScope inForce(garden.reading);
    ASSERT_EQ(lay(garden.slide(), oneText(),
                  {"a*1", "l_h_a*1_1_1>f*1", "l_h_f*1_1_1>f*1", "l_h_a*1_2_1>f*1", "l_h_f*1_2_1>f*1"}),
              S_OK);
    EXPECT_EQ(textIn(garden.slide(), "f 1"), "Spring|Sow the beans early|Water|Autumn|Reap");
    const TextRange list = garden.slide().shapes().item("f 1")->textFrame().textRange();
    for (const auto& [number, level] : {std::pair(1, 1), {2, 2}, {3, 2}, {4, 1}, {5, 2}}) {
        EXPECT_EQ(list.paragraph(number).paragraphFormat().level(), level);
        EXPECT_EQ(list.paragraph(number).paragraphFormat().bulletKind(), BulletCharacter);
    }
}

// Three ways in which a line can head others: as a unit of its own with the points as further
// units, as an unmarked first paragraph inside a single unit, and as a heading that is sent into
// the place of its points.
TEST_F(Layouts, pointsStayBelowWhatHeadsThem)
{
    Deck made = deck();
    // A "|" starts a new paragraph and a tab puts it one level lower. The last two numbers of
    // paragraphRanges are the first and last paragraph, counted from 0 and both included, so 0, 0
    // is just the lead.
    addTextSlide(made, "The garden", "In spring we sow|\tBeans|\tPeas");
    Shape& body = made.shape(1, 2);
    const KRecognitionStoreScope withLead(
        readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)},
                               {"f", "2", &body, paragraphRanges(body, 0, 0)},
                               {"l_h_f", "1_1_1", &body, paragraphRanges(body, 1, 1)},
                               {"l_h_f", "1_2_1", &body, paragraphRanges(body, 2, 2)}}));
    ASSERT_EQ(lay(made.on(1), oneText(), {"a*1", "f*2>f*1", "l_h_f*1_1_1>f*1", "l_h_f*1_2_1>f*1"}), S_OK);
    const TextRange list = made.on(1).shapes().item("f 1")->textFrame().textRange();
    for (const auto& [number, level] : {std::pair(1, 1), {2, 2}, {3, 2}})
        EXPECT_EQ(list.paragraph(number).paragraphFormat().level(), level);

    Deck plain = deck();
    addTextSlide(plain, "The garden", "In spring we sow:|Beans|Peas|Corn");
    Shape& lines = plain.shape(1, 2);
    // The lead has no bullet although the lines below it have one. The difference has to outlive
    // the move: paragraph 1 stays unmarked, and 2 and 4 keep their marks.
    lines.textFrame().textRange().paragraph(1).paragraphFormat().setBulletKind(BulletNone);
    const KRecognitionStoreScope asOne(readingOf(plain.on(1), {{"a", "1", &plain.shape(1, 1)}, {"f", "1", &lines}}));
    ASSERT_EQ(lay(plain.on(1), oneText(), {"a*1", "f*1"}), S_OK);
    const TextRange points = plain.on(1).shapes().item("f 1")->textFrame().textRange();
    for (const auto& [number, hasMark] : {std::pair(1, false), {2, true}, {4, true}})
        EXPECT_EQ(points.paragraph(number).paragraphFormat().bulletKind() != BulletNone, hasMark) << number;

    Garden garden;
    const KRecognitionStoreScope inForce(garden.reading);
    // Heading and points of a card share the place of the points here. The detail then has three
    // paragraphs, and the heading comes first and without a bullet.
    ASSERT_EQ(lay(garden.slide(), cards(2),
                  {"a*1", "l_h_a*1_1_1>l_h_f*1_1_1", "l_h_f*1_1_1", "l_h_a*1_2_1>l_h_f*1_2_1", "l_h_f*1_2_1"}),
              S_OK);
    const TextRange card = garden.slide().shapes().item("l_h_f 1_1_1")->textFrame().textRange();
    for (const auto& [number, hasMark] : {std::pair(1, false), {2, true}, {3, true}})
        EXPECT_EQ(card.paragraph(number).paragraphFormat().bulletKind() != BulletNone, hasMark) << number;
}

// Feeds ranges that don't fit the text, or that claim bullets it doesn't have. Whatever the
// reading says, words may not be lost; just typed numbers that are really there and separators
// between split ranges may go.
TEST_F(Layouts, oddRangesLoseNoWord)
{
    const QString line = QString("word ").repeated(80).trimmed();
    // A range is start, end and a third number, followed by an optional object. The object here
    // claims that the range begins with a typed bullet and one blank, which are to give way to a
    // real bullet.
    const auto typed = [](int start, int end, const char* bullet) {
        return QJsonArray{start, end, 1,
                          QJsonObject{{"bulletType", 2}, {"bulletNum", 1}, {"bulletCustom", bullet}, {"spaceNum", 1}}};
    };
    const struct {
        QString text;
        QJsonArray ranges;
        QString expected;
    } cases[] = {{"One two|three", {}, "One two|three"},
                 {"One two|three", {QJsonArray{-7, 3, 1}, QJsonArray{900, 2000000000, 1}}, "One two|three"},
                 {"1. Sow|2. Reap", {typed(0, 6, "1."), typed(7, 14, "2.")}, "Sow|Reap"},
                 {"Sow it|Reap it", {typed(0, 6, "1."), typed(7, 14, "2.")}, "Sow it|Reap it"},
                 {"Sow; reap", {QJsonArray{0, 2, 1, QJsonObject{{"split", true}}}, QJsonArray{5, 9, 1}}, "Sow|reap"},
                 {line, {}, line}};
    for (const auto& one : cases) {
        Deck made = deck();
        addTextSlide(made, "Title", one.text);
        const KRecognitionStoreScope inForce(
            readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &made.shape(1, 2), one.ranges}}));
        ASSERT_EQ(lay(made.on(1), oneText(), {"a*1", "f*1"}), S_OK);
        // The counts below complete the check: two shapes mean that no remainder was left beside
        // the place, and the long line has to be made to fit its 500 by 400 points.
        EXPECT_EQ(textIn(made.on(1), "f 1"), one.expected.toStdString());
        EXPECT_EQ(made.on(1).shapes().count(), 2);
        EXPECT_FALSE(made.on(1).shapes().item("f 1")->textFrame().overflows());
    }
}

// Two units take one paragraph each from the same shape, and the second also has a shape of its
// own. Taking the whole shape for either unit would put the name or the date on the slide twice.
TEST_F(Layouts, aTextThatTwoUnitsShareStandsOnceThoughOneHasMore)
{
    Deck made = deck();
    addTextSlide(made, "Title", "Mara Lindqvist|12 May");
    made.textBox("Town hall").at(10, 500, 300, 30);
    const Shape& names = made.shape(1, 2);
    // The grey covers the whole text, so it is that text's plain look and marks nothing out. If it
    // were carried along as emphasis, "12 May" would be grey beside a "Town hall" in another
    // colour.
    names.textFrame().textRange().font().setColor(drawing::Color::fromRgb(0xFF808080));
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)},
                               {"b", "1", &names, paragraphRanges(names, 0, 0)},
                               {"f", "1", &names, paragraphRanges(names, 1, 1), &made.shape(1, 3)}}));
    Deck design = oneText();
    addTextPlace(design, "b", "1", {40, 500, 880, 40});
    ASSERT_EQ(lay(made.on(1), design, {"a*1", "b*1", "f*1"}), S_OK);
    EXPECT_EQ(textIn(made.on(1), "b 1"), "Mara Lindqvist");
    EXPECT_EQ(textIn(made.on(1), "f 1"), "12 May|Town hall");
    const TextRange lines = made.on(1).shapes().item("f 1")->textFrame().textRange();
    EXPECT_EQ(lines.paragraph(1).font().color(), lines.paragraph(2).font().color()) << "all of the names were grey";
}

// Decides whether a colour set by hand is kept when a text moves into its new place. The first
// column is what the deck's Dark1 is set to; the design's place uses Text1, so a dropped ink shows
// up as that colour.
TEST_F(Layouts, textsInBoxesKeepAnInkThatIsClearInTheirPlace)
{
    const struct {
        QRgb plain; // of the deck
        QRgb ink;
        QRgb kept;
    } cases[] = {{0xFF4286F5, 0xFF222222, 0xFF222222},
                 {0xFF4286F5, 0xFFFFFFFF, 0xFF4286F5}, // needs the panel that it stood on
                 {0xFF000000, 0xFFFF0000, 0xFFFF0000}, // stands out
                 {0xFF000000, 0xFFFFFF00, 0xFF000000}};
    // Where the ink can be read in the new place it is kept, as the dark grey and the red are.
    // White and yellow give way to the deck's plain colour, which gives 0xFF4286F5 in the second
    // row and black in the last.
    for (const auto& one : cases) {
        Deck made = deck();
        _Master& master = made.presentation().designs().item(1)->master();
        drawing::ThemeColorScheme scheme = master.colorScheme();
        scheme.setColor(drawing::Color::Dark1, drawing::Color::fromRgb(one.plain));
        // The scheme was changed in a local object, so it has to be set on the master again to
        // take effect. This comes before the slide is made and laid.
        ASSERT_FALSE(failed(master.setColorScheme(scheme)));
        made.slide(LayoutTitleOnly).textBox("Sow the beans early");
        made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromRgb(one.ink));
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"f", "1", &made.lastShape()}}));
        Deck design = templateWithTitle().textBox("Example").at(40, 100, 500, 400);
        makePlace(design, "f", "1");
        design.lastShape().textFrame().textRange().font().setColor(drawing::Color(drawing::Color::Text1));
        ASSERT_EQ(lay(made.on(1), design, {"f*1"}), S_OK);
        const Font font = made.on(1).shapes().item("f 1")->textFrame().textRange().font();
        // Resolving the colour through the slide's interpreter makes a theme colour and a fixed
        // one comparable, so the table can state both as plain RGB values.
        EXPECT_EQ(font.color().toRgb(made.on(1).themeAgent().interpreter()), one.kept);
    }
}

// The words of the user come first: a text whose pair leads nowhere stays on the slide instead of
// vanishing with the shapes that are replaced.
TEST_F(Layouts, whatFindsNoPlaceStaysAsItIs)
{
    Garden garden;
    garden.made.textBox("Source: a neighbour").at(10, 500, 300, 30);
    Shape& note = garden.made.lastShape();
    const QRectF frame = note.frame();
    garden.made.shape("arrow");
    // The first card is paired as usual. For the second, the heading's target has no number and
    // the detail is sent to a picture place, so neither of them can be placed. The design has just
    // one card anyway.
    garden.pairs = QStringList{"a*1", "l_h_a*1_1_1", "l_h_f*1_1_1", "l_h_a*1_2_1>l_h_a", "l_h_f*1_2_1>d*1"};
    Deck design = cards(1);
    addPicturePlace(design, "1", {0, 400, 100, 100});
    const KRecognitionStoreScope inForce(garden.reading);

    ASSERT_EQ(lay(garden.slide(), design, garden.pairs, {{}, true}), S_OK);

    // The old body can still be read here because it is kept with the paragraphs that found no
    // place. In tests where its whole text is placed, the shape is freed and may not be used after
    // laying.
    EXPECT_EQ(garden.body->textFrame().textRange().text(), "Autumn\rReap");
    EXPECT_EQ(note.frame(), frame);
    // The position counts from 1, so count - 1 is the last but one in the stack: the remark stays
    // nearly on top of the shapes that were laid and is not covered by them.
    EXPECT_EQ(note.zOrderPosition(), garden.slide().shapes().count() - 1);
    // Staying is for words. The arrow has none and belonged to the old arrangement, so it is
    // expected to be gone.
    EXPECT_FALSE(garden.slide().shapes().item("arrow"));
}

// Formats are judged by comparison with the rest of the text: what sets "beans" apart has to stay
// on it alone, what all words share has to be on all of them, and what merely looks like a
// difference must not become one.
TEST_F(Layouts, effectsAndMarkedWordsGoWithTheirText)
{
    Garden garden;
    // The effect is on the list as a whole. Its shape goes when the list is spread over cards, so
    // the effect has to pass to the shapes that take over, which the loop over names checks below.
    ASSERT_TRUE(garden.slide().timeline().mainSequence().addEffect(*garden.body, animation::EffectType::Fade,
                                                                   animation::EffectClass::Entrance));
    text::PropertySet bold;
    bold.set(text::RunBold, 1);
    const drawing::Color letters(drawing::Color::Text1); // the same by hand
    // The same colour as the rest, but written as RGB instead of a theme colour. A comparison of
    // the raw fills would take "beans" for highlighted; it has to end up with the same fill as its
    // neighbour at position 7.
    bold.put(text::RunFill,
             drawing::Fill::solid(drawing::Color::fromRgb(letters.toRgb(garden.slide().themeAgent().interpreter()))));
    bold.setText(text::RunLatinFace, "Wingdings");                        // in which letters are signs
    ASSERT_EQ(garden.body->textFrame().body()->apply(bold, 15, 5), S_OK); // "beans"
    text::PropertySet italic;
    italic.set(text::RunItalic, 1);
    // This set holds italic alone, so the bold of "beans" stays as it is. Since the italic covers
    // everything, it counts as the text's own look and is expected at position 7 too, outside the
    // marked word.
    ASSERT_EQ(garden.body->textFrame().body()->apply(italic, 0, garden.body->textFrame().body()->length()), S_OK);
    const KRecognitionStoreScope inForce(garden.reading);
    ASSERT_EQ(lay(garden.slide(), cards(2), garden.pairs), S_OK);

    EXPECT_EQ(garden.made.slides().count(), 1);
    // One effect on one shape becomes an effect on each of these: heading, detail and l_h_i of the
    // first card, and the detail of the second.
    for (const char* name : {"l_h_a 1_1_1", "l_h_f 1_1_1", "l_h_i 1_1_1", "l_h_f 1_2_1"})
        EXPECT_TRUE(garden.slide().timeline().animates(garden.slide().shapes().item(name)->id())) << name;
    const text::TextBody& detail = *garden.slide().shapes().item("l_h_f 1_1_1")->textFrame().body();
    for (const auto& [position, isBold] : {std::pair(7, 0), {8, 1}, {12, 1}, {13, 0}})
        EXPECT_EQ(detail.runProperties(position).get(text::RunBold), isBold) << position;
    EXPECT_EQ(detail.runProperties(7).get(text::RunItalic), 1) << "as all words";
    EXPECT_EQ(*detail.runProperties(8).find(text::RunFill), *detail.runProperties(7).find(text::RunFill));
    EXPECT_EQ(detail.runProperties(8).text(text::RunLatinFace), "Wingdings");
}

// A heading that shares a place with its points is given a look as a whole, and that could wipe
// out differences inside it. Here "Au" is bold and "tumn" yellow, and both have to be seen in the
// laid line.
TEST_F(Layouts, wordsThatStandOutDoSoInHeadedLinesToo)
{
    Garden garden;
    text::TextBody& body = *garden.body->textFrame().body();
    const int autumn = body.text().indexOf("Autumn");
    text::PropertySet bold;
    bold.set(text::RunBold, 1);
    // "Autumn" begins at 33, so the bold covers 33 and 34 and the yellow runs from 35 to the end
    // of the text, through "Reap".
    ASSERT_EQ(body.apply(bold, autumn, 2), S_OK);
    text::PropertySet yellow; // more letters than are left plain
    yellow.put(text::RunFill, drawing::Fill::solid(drawing::Color::fromRgb(qRgb(255, 255, 0))));
    ASSERT_EQ(body.apply(yellow, autumn + 2, body.length() - autumn - 2), S_OK);
    const KRecognitionStoreScope inForce(garden.reading);
    ASSERT_EQ(lay(garden.slide(), cards(2), {"a*1", "l_h_a*1_2_1>l_h_f*1_2_1", "l_h_f*1_2_1"}, {{}, true}), S_OK);

    ASSERT_EQ(textIn(garden.slide(), "l_h_f 1_2_1"), "Autumn|Reap");
    const text::TextBody& line = *garden.slide().shapes().item("l_h_f 1_2_1")->textFrame().body();
    // Position 0 has to be bold and not yellow, and position 2, the first letter behind the bold
    // ones, yellow and not bold.
    for (const auto& [position, isBold] : {std::pair(0, true), {2, false}}) {
        EXPECT_EQ(line.runProperties(position).get(text::RunBold) > 0, isBold);
        EXPECT_EQ(line.runProperties(position).fill() == yellow.fill(), !isBold);
    }
}

// One card gets 352 more characters than the other. Its letters have to shrink, and the card
// beside it has to follow, or equal parts of the slide would have letters of unequal size.
TEST_F(Layouts, textsSideBySideAreSetAlike)
{
    Garden garden;
    text::TextBody& user = *garden.body->textFrame().body();
    ASSERT_EQ(user.insert(user.text().indexOf("early"), QString("in the sun ").repeated(32)), S_OK);
    // The inserted words shift the later paragraphs, so the ranges of the garden's first reading
    // no longer fit. The new reading has to be made after the insertion and before the scope puts
    // it in force.
    garden.reading = readingOf(garden.slide(), {{"a", "1", &garden.made.shape(1, 1)},
                                                {"l_h_a", "1_1_1", garden.body, paragraphRanges(*garden.body, 0, 0)},
                                                {"l_h_f", "1_1_1", garden.body, paragraphRanges(*garden.body, 1, 2)},
                                                {"l_h_a", "1_2_1", garden.body, paragraphRanges(*garden.body, 3, 3)},
                                                {"l_h_f", "1_2_1", garden.body, paragraphRanges(*garden.body, 4, 4)}});
    const KRecognitionStoreScope inForce(garden.reading);
    ASSERT_EQ(lay(garden.slide(), cards(2),
                  {"a*1", "l_h_a*1_1_1>l_h_f*1_1_1", "l_h_f*1_1_1", "l_h_a*1_2_1>l_h_f*1_2_1", "l_h_f*1_2_1"}),
              S_OK);

    const text::TextBody& full = *garden.slide().shapes().item("l_h_f 1_1_1")->textFrame().body();
    const text::TextBody& other = *garden.slide().shapes().item("l_h_f 1_2_1")->textFrame().body();
    for (const text::TextBody* body : {&full, &other}) {
        EXPECT_FALSE(body->runProperties(0).get(text::RunBold) > 0) << "one has two points below it, and no heading";
        EXPECT_NE(paragraphBulletKind(body->paragraphProperties(body->paragraph(1).start)), BulletNone);
        // The fitting has to be written into the runs and paragraphs themselves. If it were left
        // to the frame's own shrinking, the sizes compared below could be equal while the cards
        // are shown with different scales.
        EXPECT_EQ(body->frameStyle().lineReduction, 0);
        EXPECT_EQ(body->shownFontScale(), 1);
    }
    // Smaller than the 18 points of the design proves that the long text really forced a
    // reduction; without it the comparison of the two cards would prove little.
    EXPECT_LT(full.runProperties(0).size(), 18 * 20);
    EXPECT_EQ(full.runProperties(0).size(), other.runProperties(0).size());
    EXPECT_EQ(full.paragraphProperties(0).spacing(text::LineSpacing).value,
              other.paragraphProperties(0).spacing(text::LineSpacing).value);
}

// Weighs the user's size against the design's. In the first two rows the words fit at their own 32
// points, so the design's 18 don't count. In the third the own 20 are below the design's 30, and
// the result is about 22, which is what the place allows.
TEST_F(Layouts, pointsAreAsLargeAsTheyWereWhereThereIsRoom)
{
    const struct {
        const char* words;
        float own, inDesign;
        int size;
    } cases[] = {{"Sow", 32, 18, 32},
                 {"Sow the beans in the sun", 32, 18, 32},
                 {"Sow the beans in the sun and water them all", 20, 30, 22}}; // as high as their place in 25
    for (const auto& [words, own, inDesign, size] : cases) {
        Deck made = deck();
        addTextSlide(made, "The year", QString(words) + "|Reap");
        Shape& body = made.shape(1, 2);
        body.textFrame().textRange().font().setSize(own);
        const KRecognitionStoreScope inForce(
            readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)},
                                   {"l_h_f", "1_1_1", &body, paragraphRanges(body, 0, 0)},
                                   {"l_h_f", "1_2_1", &body, paragraphRanges(body, 1, 1)}}));
        Deck design = templateWithTitle();
        // The left edge is an int here, and braces don't allow it to narrow to the double of a
        // rectangle, hence the cast. Both places are 250 by 100.
        for (const auto& [index, left] : {std::pair("1_1_1", 40), {"1_2_1", 340}})
            addTextPlace(design, "l_h_f", index, {double(left), 150, 250, 100})
                .lastShape()
                .textFrame()
                .textRange()
                .font()
                .setSize(inDesign);
        ASSERT_EQ(lay(made.on(1), design, {"a*1", "l_h_f*1_1_1", "l_h_f*1_2_1"}), S_OK);
        // The short "Reap" is measured as well: points side by side share one size, so the longer
        // text sets the limit for both. One point of tolerance leaves room for small differences
        // in how text is measured.
        for (const char* name : {"l_h_f 1_1_1", "l_h_f 1_2_1"})
            EXPECT_NEAR(made.on(1).shapes().item(name)->textFrame().textRange().font().size(), size, 1) << words;
    }
}

// The headline is a paragraph of the same shape as the points and has their size. Its 32 points
// must not lead to the points being taken for title letters and set smaller.
TEST_F(Layouts, takePointsWhoseHeadlineStandsInTheSameText)
{
    Deck made = deck();
    addTextSlide(made, "", "The year|Sow the beans in the sun and water them all|Reap");
    // With the title placeholder gone the body becomes shape 1, so the reference to it is taken
    // after the removal.
    made.shape(1, 1).remove();
    Shape& body = made.shape(1, 1);
    body.textFrame().textRange().font().setSize(32);
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &body, paragraphRanges(body, 0, 0)},
                               {"l_h_f", "1_1_1", &body, paragraphRanges(body, 1, 1)},
                               {"l_h_f", "1_2_1", &body, paragraphRanges(body, 2, 2)}}));
    LayoutChoice choice;
    // The places are just 60 points high, too low for the long point at 32 points and a width of
    // 250. The expected size therefore depends on the arrangement being fitted to the room of the
    // deck, which is what keepsRoom asks for.
    choice.keepsRoom = true;
    Deck design = templateWithTitle();
    for (const auto& [index, left] : {std::pair("1_1_1", 40), {"1_2_1", 340}})
        addTextPlace(design, "l_h_f", index, {double(left), 150, 250, 60});
    ASSERT_EQ(lay(made.on(1), design, {"a*1", "l_h_f*1_1_1", "l_h_f*1_2_1"}, choice), S_OK);
    EXPECT_EQ(made.on(1).shapes().item("l_h_f 1_1_1")->textFrame().textRange().font().size(), 32);
}

// The counterpart of the tests above: letters in a title placeholder have a title's size, which
// says nothing about points. So the size is taken from the design, and it is read from the place
// before laying.
TEST_F(Layouts, havePointsInTheSizeOfTheDesignWhereTheyStoodInTheTitle)
{
    Deck made = deck();
    Shape& title = made.slide(LayoutTitleOnly).shape(1, 1);
    title.textFrame().textRange().setText("The year\rSow the beans in the sun and water");
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &title, paragraphRanges(title, 0, 0)},
                               {"l_h_f", "1_1_1", &title, paragraphRanges(title, 1, 1)}}));
    Deck design = templateWithTitle();
    addTextPlace(design, "l_h_f", "1_1_1", {40, 150, 250, 100});
    const float size = design.lastShape().textFrame().textRange().font().size();
    ASSERT_EQ(lay(made.on(1), design, {"a*1", "l_h_f*1_1_1"}), S_OK);
    EXPECT_EQ(made.on(1).shapes().item("l_h_f 1_1_1")->textFrame().textRange().font().size(), size);
}

// The place of the design has bullets. A line that starts with "1." would then have two marks, so
// its paragraph stays without one, even though no blank follows the typed number; plain lines take
// the design's bullet.
TEST_F(Layouts, giveNoDotToPointsWithTypedNumbers)
{
    for (const auto& [points, bullet] :
         {std::pair("1.Dig\r2.Sow\r3.Water\r4.Reap", BulletNone), {"Dig\rSow\rWater\rReap", BulletCharacter}}) {
        Deck made = deck().slide().textBox(points).at(60, 100, 600, 300);
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"f", "1", &made.lastShape()}}));
        Deck design = templateWithTitle();
        addTextPlace(design, "f", "1", {40, 100, 500, 400}, "One\rTwo");
        design.lastShape().textFrame().textRange().paragraphFormat().setBulletKind(BulletCharacter);
        ASSERT_EQ(lay(made.on(1), design, {"f*1"}, {.takesDesign = true}), S_OK);
        const text::TextBody& text = *made.on(1).shapes().item("f 1")->textFrame().body();
        EXPECT_EQ(paragraphBulletKind(text.paragraphProperties(0)), bullet) << points;
    }
}

// The design says numbers and 30 points for its one level. The user's own kinds of marks have to
// win on both levels, although the slide takes the design's look in everything else that the
// choice covers.
TEST_F(Layouts, inAnotherLookKeepDotsNumbersAndTheSizeOfLowerLevels)
{
    Deck made = deck().slide().textBox("Prepare\rDig\rSow\rHarvest").at(60, 100, 600, 300);
    text::TextBody& own = *made.lastShape().textFrame().body();
    for (int i = 0; i < own.paragraphCount(); ++i) {
        // "Dig" and "Sow" are the lower level: numbered and 24 points, between two bulleted lines
        // of 28 points.
        const bool isLower = i == 1 || i == 2;
        text::PropertySet look(text::PropertySet::Kind::Paragraph), letters;
        look.setLevel(isLower);
        look.setBulletKind(isLower ? BulletNumbered : BulletCharacter);
        // The style is just a value to be carried through; the check below looks for the same 3 on
        // the laid paragraph.
        if (isLower)
            look.set(text::BulletNumberingStyle, 3);
        letters.setSize((isLower ? 24 : 28) * 20);
        const text::TextSpan span = own.paragraph(i);
        ASSERT_TRUE(succeeded(own.apply(look, span.start, span.length)));
        ASSERT_TRUE(succeeded(own.apply(letters, span.start, span.length)));
    }
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"f", "1", &made.lastShape()}}));
    Deck design = templateWithTitle();
    addTextPlace(design, "f", "1", {40, 100, 700, 400}, "One");
    design.lastShape().textFrame().textRange().paragraphFormat().setBulletKind(BulletNumbered);
    design.lastShape().textFrame().textRange().font().setSize(30);
    ASSERT_EQ(lay(made.on(1), design, {"f*1"}, {.takesDesign = true}), S_OK);

    const text::TextBody& text = *made.on(1).shapes().item("f 1")->textFrame().body();
    // Takes a paragraph's number counted from 0 and reads the properties at its first character,
    // as TextBody goes by positions in the text.
    const auto lookOf = [&](int number) { return text.paragraphProperties(text.paragraph(number).start); };
    EXPECT_EQ(paragraphBulletKind(lookOf(0)), BulletCharacter);
    EXPECT_EQ(paragraphBulletKind(lookOf(1)), BulletNumbered);
    EXPECT_EQ(lookOf(1).get(text::BulletNumberingStyle), 3);
    EXPECT_GE(text.runProperties(0).size(), 28 * 20);
    // One point less than the own 24 is allowed, so that a small adjustment to the place doesn't
    // fail the test, while falling back to a much smaller size does.
    EXPECT_GE(text.runProperties(text.paragraph(1).start).size(), 23 * 20);
}

// The design's e 1 shows a sample "1". Left alone it would number any section as the first. "Part
// 04" gives 4, without the word and the zero; a text without a number gives nothing to show, so
// the shape has to go, and textIn then returns the words in brackets.
TEST_F(Layouts, showTheNumberOfTheUsersSectionOrNone)
{
    for (const auto& [typed, shown] : {std::pair("Part 04", "4"), {"By the river", "(no such shape)"}}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("The harvest");
        made.textBox(typed).at(60, 400, 300, 40);
        const KRecognitionStoreScope inForce(
            readingOf(made.on(1), {{"a", "1", &title}, {"b", "1", &made.lastShape()}}));
        Deck design = templateWithTitle();
        addTextPlace(design, "b", "1", {40, 300, 400, 60});
        addTextPlace(design, "e", "1", {40, 100, 100, 100}, "1");
        ASSERT_EQ(lay(made.on(1), design, {"a*1", "b*1"}, {.takesDesign = true, .isJudged = true}), S_OK);
        EXPECT_EQ(textIn(made.on(1), "e 1"), shown);
    }
}

// The picture covers 40 to 80 across and 35 to 75 down, which lies inside both title places. In
// the wide one the words can move beside it, in the narrow one, 160 across and 300 high, they have
// to go below.
TEST_F(Layouts, haveTheirTitleBesideOrBelowTheSignThatStoodAtIt)
{
    for (const QRectF& place : {QRectF(40, 20, 880, 70), QRectF(40, 30, 160, 300)}) {
        Deck made = deck();
        Shape& title = made.slide(LayoutTitleOnly).shape(1, 1);
        title.setFrame({100, 20, 700, 70});
        title.textFrame().textRange().setText("The garden");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        const QRectF sign = made.picture(plainImage(Qt::red)).at(40, 35, 40, 40).lastShape().frame();
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"a", "1", &title}}));
        Deck design = templateWithTitle();
        // The anchor and alignment are set to top and left, so without any evasion the words would
        // begin just where the picture stands.
        design.lastShape().setFrame(place);
        design.lastShape().textFrame().setAnchor(AnchorTop);
        design.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        ASSERT_EQ(lay(made.on(1), design, {"a*1"}, {.takesDesign = true}), S_OK);
        const Shape* now = titleOf(made.on(1));
        // The user's old title began at 100 and never touched the picture, so the last check would
        // hold for it too. Asking for a different shape makes sure that it is the laid title whose
        // words are measured.
        ASSERT_TRUE(now && now != &title);
        EXPECT_FALSE(shapeWordBounds(*now).intersects(sign)) << place.width();
    }
}

// Laying shapes changes how far the content reaches. If the room were measured anew each time, the
// narrow design in between would shrink it and the third layout would be narrower than the first,
// although its design is the same.
TEST_F(Layouts, oneAfterTheOtherHaveTheRoomOfTheFirst)
{
    Garden garden;
    const KRecognitionStoreScope inForce(garden.reading);
    LayoutChoice choice;
    choice.keepsRoom = true;
    Deck wide = deck().slide();
    addItems(wide, 2);
    Deck narrow = deck().slide();
    // Halving left edge and width squeezes the items into the left half of the slide and leaves
    // their heights as they are.
    for (Shape* shape : addItems(narrow, 2).on(1).shapes().range())
        shape->setFrame({shape->left() / 2, shape->top(), shape->width() / 2, shape->height()});
    const auto widthAfter = [&](const Deck& design) {
        // These designs have no title place, so the first pair, the one of the title, is left out.
        // The check is an EXPECT because the lambda returns a value.
        EXPECT_EQ(lay(garden.slide(), design, garden.pairs.mid(1), choice), S_OK);
        return garden.slide().shapes().item("l_h_i 1_1_1")->width();
    };
    const float first = widthAfter(wide);
    widthAfter(narrow);
    EXPECT_EQ(widthAfter(wide), first);
}

// For words read from the right, the first card has to stand to the right of the second, so the
// order of the places is mirrored and not just the alignment of the text in them.
TEST_F(Layouts, beginAtTheRightForWordsThatAreReadFromThere)
{
    Garden garden;
    text::PropertySet direction(text::PropertySet::Kind::Paragraph);
    direction.set(text::RightToLeft, 1);
    direction.set(text::ParagraphAlignment, AlignRight);
    garden.body->drawing().textBody()->apply(direction, 0, garden.body->drawing().textBody()->length());
    const KRecognitionStoreScope inForce(garden.reading);
    LayoutChoice choice;
    choice.keepsRoom = true;
    Deck design = deck().slide();
    addItems(design, 2);
    ASSERT_EQ(lay(garden.slide(), design, garden.pairs.mid(1), choice), S_OK);
    Shapes& shapes = garden.slide().shapes();
    EXPECT_GT(shapes.item("l_h_f 1_1_1")->left(), shapes.item("l_h_f 1_2_1")->left());
}

// With the deck's own look kept, the design fills the area that the content had and not the one
// that the template uses. The title is a plain text box, so its role is known from the reading
// alone.
TEST_F(Layouts, inTheDecksLookStandWhereItHasItsContent)
{
    Deck made = deck().slide().textBox("Our garden").at(300, 20, 600, 40); // no title by its kind
    Shape& title = made.lastShape();
    made.textBox("What grows when").at(300, 100, 600, 40);
    Shape& lead = made.lastShape();
    Shape& table = *made.on(1).shapes().addTable(4, 2, 300, 160, 600, 240);
    const auto letters = [](Shape& shape) { return shape.table()->cell(2, 1)->drawing().textBody()->runProperties(0); };
    table.table()->cell(2, 1)->textFrame().textRange().setText("Lamps");
    // Taken before laying, for comparison with the table that is on the slide afterwards. The loop
    // below finds that table among the shapes again instead of using the old reference.
    const text::PropertySet before = letters(table);
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &title}, {"f", "1", &lead}, {"β", "1", &table}}));
    Deck design = deck().slide();
    addTextPlace(design, "f", "1", {40, 60, 880, 60});
    addPicturePlace(design, "1", {40, 140, 880, 360});
    LayoutChoice choice;
    choice.keepsRoom = true;

    ASSERT_EQ(lay(made.on(1), design, {"f*1", "β*1>d*1"}, choice), S_OK);
    ASSERT_EQ(made.on(1).shapes().count(), 3);
    for (Shape* shape : made.on(1).shapes().range()) {
        // The title has no pair and has to stay where it was, so it is recognised by its address
        // and left out of the check.
        if (shape == &title)
            continue;
        // Lead and table together reached from 300 to 900 across and from 100 to 400 down. This is
        // that area with one point more on each side for rounding.
        EXPECT_TRUE(QRectF(299, 99, 602, 302).contains(shape->frame()));
        if (!shape->table())
            continue;
        EXPECT_EQ(letters(*shape).size(), before.size());
        EXPECT_EQ(letters(*shape).get(text::RunSpacing), before.get(text::RunSpacing));
    }
}

// The title is a column to the left of the text and both start at 100. The design's place starts
// at 200, because it expects a headline above it; here the content has to begin level with the
// title, give or take 10 points.
TEST_F(Layouts, beginAsHighAsTheTitleBesideThem)
{
    Deck made = deck();
    addTextSlide(made, "The garden", "Beans|Peas");
    made.shape(1, 1).setFrame({40, 100, 240, 100});
    made.shape(1, 2).setFrame({300, 100, 600, 300});
    const KRecognitionStoreScope inForce(
        readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &made.shape(1, 2)}}));
    Deck design = deck().slide();
    addTextPlace(design, "f", "1", {300, 200, 600, 150});
    LayoutChoice choice;
    choice.keepsRoom = true;
    ASSERT_EQ(lay(made.on(1), design, {"f*1"}, choice), S_OK);
    EXPECT_NEAR(made.on(1).shapes().item("f 1")->top(), 100, 10);
}

// A band drawn on the master ends exactly where the room for content began. The room has to move
// down by more than five points, so that text doesn't stick to the band.
TEST_F(Layouts, leaveAirBelowTheBandOfTheDecksHeadlines)
{
    constexpr double twipsOfPoint = 20;
    Deck made = deck();
    addTextSlide(made, "The garden", "Beans|Peas");
    Shape& body = made.shape(1, 2);
    // Measured before the band is drawn, since the same call gives another result afterwards. The
    // room is in twentieths of a point, hence the division.
    const double top = contentRoom(made.on(1)).top() / twipsOfPoint;
    made.presentation()
        .designs()
        .item(1)
        ->master()
        .shapes()
        .addShape("rect", 0, 0, 960, float(top))
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF203040)));
    EXPECT_GT(contentRoom(made.on(1)).top() / twipsOfPoint, top + 5);
    // The user's body itself starts higher than that, so the distance can't come from the position
    // of the body.
    EXPECT_LT(body.top(), top + 5);
}

// The remark starts at 420, so the room has to end above 420 - 15 = 405 for a gap to be left
// between the content and it.
TEST_F(Layouts, leaveAirAboveARemarkAtTheFoot)
{
    constexpr double twipsOfPoint = 20, air = 15;
    Deck made = deck();
    addTextSlide(made, "The garden", "Beans|Peas");
    made.textBox("Any questions?").at(60, 420, 400, 30);
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"f", "3", &made.lastShape()}}));
    EXPECT_LT(contentRoom(made.on(1)).bottom() / twipsOfPoint, 420 - air);
}

// The line lies within the frame of the body, which starts at 120, but the body's words are at the
// bottom of that frame. The room has to go by what is seen: it begins below the line, and less
// than 20 points below it.
TEST_F(Layouts, leaveALineBelowTheTitleItsPlace)
{
    constexpr double twipsOfPoint = 20, air = 10;
    Deck made = deck();
    addTextSlide(made, "The garden", "Beans|Peas");
    Shape& body = made.shape(1, 2);
    body.setFrame({60, 120, 800, 360});
    body.textFrame().setAnchor(AnchorBottom);
    const double end = made.textBox("For beginners").at(60, 125, 400, 30).lastShape().frame().bottom();
    const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &body}}));
    EXPECT_GT(contentRoom(made.on(1)).top() / twipsOfPoint, end);
    EXPECT_LT(contentRoom(made.on(1)).top() / twipsOfPoint, end + 2 * air);
}

// The second round uses the same pairs although the shapes they first spoke of are gone, so the
// units have to be found from the tags on the laid shapes. The third has no pairs at all and one
// card for two items: their headings are gathered in it.
TEST_F(Layouts, aSecondLayoutGoesByTheTagsOfTheFirst)
{
    Garden garden;
    const KRecognitionStoreScope inForce(garden.reading);
    ASSERT_EQ(lay(garden.slide(), cards(2), garden.pairs), S_OK);
    ASSERT_EQ(lay(garden.slide(), cards(2), garden.pairs, {{}, true}), S_OK);
    expectGardenInCards(garden.slide());
    ASSERT_EQ(lay(garden.slide(), cards(1), {}), S_OK);
    EXPECT_EQ(textIn(garden.slide(), "l_h_a 1_1_1"), "Spring|Autumn");
}

// The third field of the choice asks for a copy. The original keeps its two shapes, and the copy
// becomes slide 2 and the current one.
TEST_F(Layouts, aCopyOfASmallSlideTakesTheLayoutInItsSize)
{
    Garden garden;
    garden.made.presentation().pageSetup().setSize(720, 405);
    const KRecognitionStoreScope inForce(garden.reading);

    ASSERT_EQ(lay(garden.slide(), cards(2), garden.pairs, {{}, true, true}), S_OK);

    ASSERT_EQ(garden.made.slides().count(), 2);
    EXPECT_EQ(garden.slide().shapes().count(), 2);
    expectGardenInCards(garden.made.on(2));
    // The template is made for 960 by 540, and 720 by 405 is three quarters of it. The title place
    // at 40, 20 with 880 by 70 becomes 30, 15 with 660 by 52.5.
    EXPECT_EQ(garden.made.on(2).shapes().item("a 1")->frame(), QRectF(30, 15, 660, 52.5));
    EXPECT_EQ(garden.made.selection().currentSlide(), &garden.made.on(2));
    EXPECT_TRUE(garden.reading->speaksOf(garden.slide()));
}

// Laying 30 slides with one file must not add 30 masters. The 31st slide isn't laid and keeps
// using the deck's own master, so the two that are counted are that one and the design's.
TEST_F(Layouts, manySlidesWithOneDesignShareOneNewMaster)
{
    Deck made = deck();
    for (int i = 0; i < 31; ++i)
        addTextSlide(made, "Title", "Text");
    const QString file = cachedFile(oneText());
    for (int number = 1; number <= 30; ++number) {
        const KRecognitionStoreScope inForce(
            readingOf(made.on(number), {{"a", "1", &made.shape(number, 1)}, {"f", "1", &made.shape(number, 2)}}));
        ASSERT_EQ(applyIntelligentLayout(&made.presentation(), number, {file}, {{}, true}), S_OK);
    }
    EXPECT_EQ(made.designs().masters().size(), 2U);
}

// The first part runs into one error after another and compares the whole content with that from
// before. The second checks that a successful layout is one whole edit, in place, as a copy and as
// a diagram.
TEST_F(Layouts, aFailureLeavesNoTrace)
{
    Garden garden;
    const QString good = cachedFile(cards(2));
    const QString damaged = good + ".damaged";
    // The first 500 bytes are there but the rest is missing, so this file can be opened and read
    // and still isn't a presentation.
    writeFile(damaged, readFile(good).left(500));
    const std::string before = contentOf(garden.made.presentation());
    const struct {
        LayoutSource file;
        int error;
    } cases[] = {{{""}, 33},
                 {{good + ".missing"}, 0},
                 {{damaged}, 0},
                 {{cachedFile(cards(2), "right"), "wrong"}, 0},
                 {{cachedFile(deck())}, 1},
                 {{good}, 13}}; // nothing tells what the slide's texts are
    for (const auto& one : cases) {
        // A new result for each case, so that an error code can't be left over from the one
        // before.
        FeatureResult features;
        EXPECT_EQ(applyIntelligentLayout(&garden.made.presentation(), 1, one.file, {{}, true, false, &features}),
                  E_FAIL);
        EXPECT_EQ(features.errorCode, one.error);
        // Compared inside EXPECT_TRUE, so that a difference doesn't print two whole presentations.
        EXPECT_TRUE(contentOf(garden.made.presentation()) == before);
    }

    // Put in force only now: the last case above expects error 13 because no store tells what the
    // texts are, and it would succeed with this one.
    const KRecognitionStoreScope inForce(garden.reading);
    garden.body->select();
    const LayoutSource file{good, {}, {}, pairsOf(garden.slide(), garden.pairs)};
    for (const LayoutChoice& choice : {LayoutChoice{}, {{}, true, true}, {"diagram", true}})
        expectWholeEdit(garden.made.presentation(), "layout",
                        [&] { return applyIntelligentLayout(&garden.made.presentation(), 1, file, choice); });
}

// The preview takes no slide as argument, so the slide has to be selected first. The content to
// compare with is taken after that, when nothing but the preview can change it.
TEST_F(Layouts, aPreviewIsAPictureAndLeavesTheDocumentAlone)
{
    _Slide& slide = *presentation().slides().add(0, LayoutObject).item(1);
    slide.shapes().item(1)->textFrame().textRange().setText("Title");
    slide.select();
    const KRecognitionStoreScope inForce(readingOf(slide, {{"a", "1", slide.shapes().item(1)}}));
    KMatchTemplateInfo record;
    record.localPath = cachedFile(oneText());
    record.shapePairs = pairsOf(slide, {"a*1"});
    const std::string before = contentOf(presentation());

    const QImage picture(previewIntelligentLayout(record, 0, true, {160, 90}));

    ASSERT_FALSE(picture.isNull());
    // The dark ground of the template shows that the picture has the design applied and isn't just
    // the slide as it stands.
    EXPECT_LT(qGray(picture.pixel(2, 2)), 128);
    EXPECT_TRUE(contentOf(presentation()) == before);
}

// There are no words to pair, so the template comes with its own shapes: title and three cards
// make 10, and the drawn line that stays is the eleventh.
TEST_F(Layouts, anEmptySlideTakesTheTemplateBesideWhatIsDrawnOnIt)
{
    Deck made = deck().slide(LayoutObject).shape("line");
    ASSERT_EQ(lay(made.on(1), cards(3), {}), S_OK);
    EXPECT_EQ(made.on(1).shapes().count(), 11);
    EXPECT_EQ(made.on(1).tags().value(TagKey::templateCategory), "custom");
}

// A part of the slide can have a template file of its own, as a diagram for a text or as the
// content below a title. Both ways have to give the same cards, and both have to leave the list
// alone if the part's file isn't in the cache folder.
TEST_F(Layouts, partsWithTemplatesOfTheirOwnArePreparedAndPlaced)
{
    Deck part = deck().slide();
    addItems(part, 2);
    Deck design = oneText();
    for (const bool isDiagram : {true, false}) {
        for (const bool isCached : {true, false}) {
            Garden garden;
            const KRecognitionStoreScope inForce(garden.reading);
            const auto items = pairsOf(garden.slide(), garden.pairs.mid(1));
            const auto pairs = pairsOf(garden.slide(), {"a*1", "l*1>f*1"});
            // The file of a diagram is stored under a digest of its key, and the entry below hands
            // over the key itself. For the other way there is no key.
            QString path = cachedFile(part, isDiagram ? makeKeyedDigest("key") : QString());
            const QTemporaryDir elsewhere;
            if (!isCached)
                QFile::copy(std::exchange(path, elsewhere.filePath("secret.pptx")), elsewhere.filePath("secret.pptx"));

            FeatureResult features;
            features.keepSchemeDecision = true;
            const LayoutChoice choice{{}, false, false, &features};
            KBeautifyOperations& operations = KBeautifyOperations::instance();
            if (isDiagram) {
                // The entry is filed under the first half of the second pair, which is the user's
                // list; the pairs for its items are handed over inside the entry and not with
                // those of the slide.
                features.textToDiagrams[pairs[1].first] = {path, "l1-1", "l", "1", "key", items};
                ASSERT_EQ(
                    applyIntelligentLayout(&garden.made.presentation(), 1, {cachedFile(design), {}, {}, pairs}, choice),
                    S_OK);
            } else {
                features.titleContents["s1"] = {"s1", items, std::make_shared<FeatureResult>(), path};
                features.pairHints = {{"s1", "t*f*1"}};
                ASSERT_EQ(operations.applyLayoutForTidy(garden.slide(), design.presentation(), pairs.mid(0, 1), choice),
                          S_OK);
            }

            EXPECT_EQ(garden.made.slides().count(), 1);
            // The user's list is freed where its words went into the cards. With the file
            // elsewhere the layout still succeeds, but the list stays, so there is nothing more to
            // check in that round.
            EXPECT_EQ(garden.body->isFree(), isCached);
            if (!isCached)
                continue;
            expectGardenInCards(garden.slide());
            // The place "f 1" spans 40 to 540 and 100 to 500; with one point more on each side,
            // the second card has to lie in it. So the part was fitted into the place instead of
            // keeping its own position on the slide.
            EXPECT_TRUE(QRectF(39, 99, 502, 402).contains(garden.slide().shapes().item("l_h_i 1_2_1")->frame()));
        }
    }
}

// The axis is rounded to a quarter turn, and the tilt counts by how far it is from its nearest
// quarter. 95 gives 90, and 350 is 10 short of a full turn: 90 - 10 = 80. For 0 and 268 the tilt
// is 2 short of 270, and 0 - 2 comes out as 358, within one turn.
TEST(CarriedRotation, keepsTheAxisAndTakesTheTilt)
{
    for (const auto& [axis, tilt, angle] :
         {std::array{95, 10, 100}, {95, 350, 80}, {85, 10, 100}, {180, 0, 180}, {0, 268, 358}})
        EXPECT_FLOAT_EQ(carriedRotation(float(axis), float(tilt)), float(angle));
}

TEST_F(Layouts, theServicesFirstOfferKeepsAllOfTheSampleTalk)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    const QByteArray before = talk.saved();
    int applied = 0;
    // Goes over a copy of the list of slides, since applying layouts edits the presentation
    // meanwhile. Each success adds 1 to the count.
    for (_Slide* slide : std::vector(talk.slides().all()))
        applied += layFirstOffer(*slide);
    EXPECT_EQ(applied, 13) << "all but a drawn figure";
    // The numbers of the cards give way to those of the design.
    EXPECT_EQ(lostBetween(before, talk.saved()).join(',').toStdString(), "word 01,word 02,word 03");
    // One step of undo for each layout applied, so a layout that left two steps or none would show
    // up in the comparison with the parts from before.
    ASSERT_EQ(talk.tool().undo(applied), S_OK);
    EXPECT_TRUE(partsOf(talk.saved()) == partsOf(before));
}

// Each case starts from the same slide of title, text and photo, makes one change and expects the
// word for what got worse. An empty text means that the new arrangement is acceptable, such as
// text and photo changing sides. "difference" is the opposite worry: moving both down by ten
// points is hardly a new layout.
TEST_F(Layouts, areJudgedByWhatIsSeenBeforeAndAfter)
{
    const struct {
        const char* loss;
        std::function<void(Shape& title, Shape& text, Shape& photo, _Slide& slide)> change;
    } cases[] = {{"difference", [](auto&, Shape& text, Shape& photo, auto&) { text.setTop(160), photo.setTop(160); }},
                 {"", [](auto&, Shape& text, Shape& photo, auto&) { text.setLeft(520), photo.setLeft(60); }},
                 {"", [](auto&, Shape& text, auto&, auto&) { text.textFrame().textRange().font().setSize(32); }},
                 {"letters", [](auto&, Shape& text, auto&, auto&) { text.textFrame().textRange().font().setSize(14); }},
                 {"size",
                  [](auto&, auto&, Shape& photo, auto&) {
                      // From 360 by 240 the area falls to about four fifths, which counts as
                      // "size". The case with 200 by 133 leaves less than a third and is reported
                      // as "objects".
                      photo.setFrame({520, 150, 320, 213});
                  }},
                 {"size", [](auto&, Shape& text, auto&, auto&) { text.textFrame().textRange().font().setSize(18); }},
                 {"difference",
                  [](auto&, Shape& text, auto&, _Slide& slide) {
                      // The text moves by 50 points and gets a panel behind it, but title, text
                      // and photo are still arranged as they were.
                      text.setTop(200);
                      slide.shapes().addShape("rect", 50, 140, 420, 220);
                  }},
                 {"objects",
                  [](auto&, auto&, Shape& photo, auto&) {
                      photo.setFrame({520, 150, 200, 133});
                  }},
                 {"overlap", [](auto&, auto&, Shape& photo, auto&) { photo.setLeft(80); }},
                 {"order", [](Shape& title, Shape& text, auto&, auto&) { title.setTop(400), text.setTop(60); }},
                 {"headline", [](auto&, Shape& text, auto&, auto&) { text.setTop(94); }},
                 {"page", [](auto&, Shape& text, auto&, auto&) { text.setTop(470); }},
                 {"words", [](auto&, Shape& text, auto&, auto&) { text.setWidth(60); }},
                 {"words", // a number without its unit
                  [](auto&, Shape& text, auto&, auto&) {
                      text.textFrame().textRange().setText("Beans, 25 kg");
                      text.setWidth(text.textFrame().textRange().boundWidth() + 5); // less than with its margins
                  }},
                 {"words", // an address
                  [](auto&, Shape& text, auto&, auto&) {
                      text.textFrame().textRange().setText("beans@early-beans.example");
                      text.setWidth(text.textFrame().textRange().boundWidth() + 5);
                  }},
                 {"lines", [](auto&, Shape& text, auto&, auto&) { text.setWidth(110); }},
                 {"lines", // a full card, and one with a lone word
                  [](auto&, auto&, auto&, _Slide& slide) {
                      slide.shapes().addShape("rect", 50, 145, 420, 65);
                      // The text stands on the first card, which it fills, while this one is more
                      // than three times as high and holds a single word.
                      slide.shapes().addShape("rect", 50, 220, 420, 220)->textFrame().textRange().setText("Corn");
                  }},
                 {"air",
                  [](auto&, Shape& text, auto&, auto&) {
                      text::PropertySet close(text::PropertySet::Kind::Paragraph);
                      close.setSpacing(text::LineSpacing, {0.7, true});
                      text.drawing().textBody()->apply(close, 0, text.drawing().textBody()->length());
                  }},
                 {"frames", // a card that ends with its words
                  [](auto&, auto&, auto&, _Slide& slide) { slide.shapes().addShape("rect", 50, 152, 420, 60); }},
                 {"effects", [](auto&, auto&, auto&, _Slide& slide) {
                      AnimationSequence main = slide.timeline().mainSequence();
                      main.remove(*main.item(0));
                  }}};
    // Text at 20 points is the measure for the cases with sizes: 32 is no loss, 18 is one of
    // "size" and 14 one of "letters". The slide has to be built anew each time, because the
    // changes aren't taken back.
    for (const auto& one : cases) {
        Deck made = deck().slide().textBox("Our garden").at(60, 40, 800, 60);
        Shape& title = made.lastShape();
        Shape& text = made.textBox("Early beans\rPeas").at(60, 150, 400, 100).lastShape();
        Shape& photo = made.picture(plainImage(Qt::gray, 60, 40)).at(520, 150, 360, 240).lastShape();
        title.textFrame().textRange().font().setSize(40);
        text.textFrame().textRange().font().setSize(20);
        _Slide& slide = made.on(1);
        // The only effect on the slide. The last case removes it, and the arrangement has to
        // notice that although nothing looks different on the page.
        slide.timeline().mainSequence().addEffect(photo, animation::EffectType::Fade, animation::EffectClass::Entrance);
        const Arrangement before(slide);
        one.change(title, text, photo, slide);
        EXPECT_EQ(Arrangement(slide).lossAgainst(before).toStdString(), one.loss);
    }
}

// The same kind of judgement where a table, a sentence below it and a small red remark have to
// keep their relation: the order of table and conclusion, the remark's lesser weight, and its
// colour.
TEST_F(Layouts, areRefusedWhereTheySqueezeOrTurnWhatIsSaidBesideATable)
{
    const struct {
        const char* loss;
        std::function<void(Shape& title, Shape& text, Shape& remark, Shape& table)> change;
    } cases[] = {
        {"rows", [](auto&, auto&, auto&, Shape& table) { table.setWidth(200); }},
        {"conclusion", [](auto&, Shape& text, auto&, Shape& table) { text.setTop(120), table.setTop(200); }},
        {"weights", [](auto&, auto&, Shape& remark, auto&) { remark.textFrame().textRange().font().setSize(20); }},
        {"emphasis",
         [](auto&, auto&, Shape& remark, auto&) {
             remark.textFrame().textRange().font().setColor(drawing::Color(drawing::Color::Text1));
         }},
        {"size", // larger words don't make up for a flat table
         [](auto&, Shape& text, auto&, Shape& table) {
             text.textFrame().textRange().font().setSize(24), table.setHeight(100);
         }},
        {"headline",
         [](Shape& title, auto&, auto&, auto&) {
             title.setWidth(title.textFrame().textRange().boundWidth() + 10); // less than with its margins
         }},
        {"", // a few words on two lines
         [](auto&, Shape& text, Shape& remark, Shape& table) {
             text.setWidth(880), remark.setWidth(70), table.setWidth(535);
         }},
        {"column", [](auto&, Shape& text, auto&, auto&) { text.setWidth(235); }}};
    for (const auto& one : cases) {
        Deck made = deck().slide().textBox("All that we need for it").at(60, 40, 800, 60);
        Shape& title = made.lastShape();
        Shape& text = made.textBox("All beds need more water than the tank holds, and nobody likes to carry it uphill")
                          .at(60, 270, 600, 60)
                          .lastShape();
        Shape& remark = made.textBox("Thank you, Ann").at(600, 130, 200, 30).lastShape();
        Shape& table = *made.on(1).shapes().addTable(3, 2, 60, 130, 500, 120);
        // Six cells in three rows of two, counted from 1: cell 0 is row 1, column 1, and cell 5 is
        // row 3, column 2. Each has two words, which a narrow table breaks.
        for (int cell = 0; cell < 6; ++cell)
            table.table()->cell(cell / 2 + 1, cell % 2 + 1)->textFrame().textRange().setText("Watering cans");
        title.textFrame().textRange().font().setSize(40);
        text.textFrame().textRange().font().setSize(20);
        remark.textFrame().textRange().font().setSize(10);
        remark.textFrame().textRange().font().setColor(drawing::Color::fromRgb(0xFFFF0000));
        const Arrangement before(made.on(1));
        one.change(title, text, remark, table);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Larger letters alone are no loss, but the same paragraph squeezed from 840 to 350 points becomes
// a tall, narrow column. Both are measured against the arrangement at 20 points.
TEST_F(Layouts, areRefusedWhereTheyStackALongParagraph)
{
    Deck made = deck().slide().textBox("Our garden").at(60, 40, 800, 60);
    made.lastShape().textFrame().textRange().font().setSize(40);
    Shape& text = made.textBox("All beds need more water than the tank holds, and nobody likes to carry it uphill. "
                               "So we would like to have a pipe from the river before the beans come up in May, "
                               "and a second tank for the dry weeks.")
                      .at(60, 150, 840, 100)
                      .lastShape();
    text.textFrame().textRange().font().setSize(20);
    const Arrangement before(made.on(1));
    text.textFrame().textRange().font().setSize(24);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "");
    text.setWidth(350);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "column");
}

// The second list is put at the left edge of the first and right where its words end, so four
// lines look like one list. With a gap it may have other faults, but not this one, hence the check
// for inequality.
TEST_F(Layouts, areRefusedWhereTwoListsRunIntoOne)
{
    Deck made = deck().slide().textBox("Our garden").at(60, 40, 800, 60);
    made.lastShape().textFrame().textRange().font().setSize(40);
    Shape& done = made.textBox("Beans\rPeas").at(60, 150, 300, 60).lastShape();
    Shape& open = made.textBox("Corn\rOnions").at(500, 150, 300, 60).lastShape();
    const Arrangement before(made.on(1));
    open.setLeft(60);
    // Uses the bounds of the words and not the frame, as the frame may reach further down and
    // would leave a visible gap.
    open.setTop(done.textFrame().textRange().boundTop() + done.textFrame().textRange().boundHeight());
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "lists");
    open.setTop(300);
    EXPECT_NE(Arrangement(made.on(1)).lossAgainst(before), "lists");
}

// The two remarks change places while the pictures stay. Frames of the same size are filled as
// before, so what is lost is just which words belong to which picture.
TEST_F(Layouts, areRefusedWhereWordsComeToThePictureOfOthers)
{
    Deck made = deck().slide();
    std::vector<Shape*> remarks;
    for (const auto& [colour, left] : {std::pair(Qt::red, 60), {Qt::blue, 500}}) {
        made.picture(plainImage(colour, 60, 40)).at(left, 60, 360, 240);
        remarks.push_back(
            &made.textBox("Nobody has watered it since " + QString::number(left)).at(left, 340, 360, 50).lastShape());
    }
    const Arrangement before(made.on(1));
    remarks[0]->setLeft(500);
    remarks[1]->setLeft(60);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "pictures");
}

TEST_F(Layouts, typedBulletsAndNumbersBecomeRealOnes)
{
    // The file that the module fetches at its start: lists get their bullets from it.
    writeFile(QDir(getOnlineTemplateCacheDir()).filePath("online/componentlayout/text_uint_calculation.pptx"),
              readFile(QCoreApplication::applicationDirPath() + "/service-data/text_uint_calculation.pptx"));
    // A typed mark has to become a real bullet or number and vanish from the words. Indented lines
    // without a mark continue the one above, and "Sow: early" is divided into a heading and a
    // point. The last two rows show what isn't taken for a mark: "a)" and the euro sign stay in
    // the text, which gets the usual bullet.
    const struct {
        QString typed;
        const char* expected;
        int bullet;
    } cases[] = {{"• Sow|•  Reap", "Sow|Reap", BulletCharacter},
                 {" - Sow| - Reap", "Sow|Reap", BulletCharacter},
                 {"• Sow the|   beans|• Reap", "Sow the beans|Reap", BulletCharacter},
                 {"3. Sow|4. Reap", "Sow|Reap", BulletNumbered},
                 {"1. Sow: early|2. Reap: late", "Sow|early|Reap|late", BulletNumbered},
                 {"（1）播种|（2）收获", "播种|收获", BulletNumbered},
                 {"a) Sow|b) Reap", "a) Sow|b) Reap", BulletCharacter},
                 {"€ 5 a day|€ 9 a week", "€ 5 a day|€ 9 a week", BulletCharacter}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.typed.toStdString());
        Deck made = deck();
        // Two more slides are added and the text is moved between them, so the service reads a
        // slide that is neither the first nor the last.
        addTextSlide(made, "Title", one.typed).slide().slide();
        // Takes away the real bullets of the placeholder, so that the typed characters are the one
        // sign of a list.
        made.shape(1, 2).textFrame().textRange().paragraphFormat().setBulletKind(BulletNone);
        ASSERT_EQ(made.on(1).moveTo(2), S_OK);
        _Slide& slide = made.on(2);
        const KRecognitionStoreScope inForce(nullptr);
        readByService(slide);

        ASSERT_EQ(
            lay(slide, oneText(), {"a*1", "l_h_a*1_1_1>f*1", "l_h_f*1_1_1>f*1", "l_h_a*1_2_1>f*1", "l_h_f*1_2_1>f*1"}),
            S_OK);

        EXPECT_EQ(textIn(slide, "f 1"), one.expected);
        const text::PropertySet first = slide.shapes().item("f 1")->textFrame().body()->paragraphProperties(0);
        EXPECT_EQ(first.bulletKind(), one.bullet);
        // True on both sides just for the list that starts at 3: its real numbering has to begin
        // there, and the other lists must not be given that start.
        EXPECT_EQ(first.get(text::BulletStartNumber) == 3, one.typed.startsWith('3'));
    }
}

// The template's place has a single level, so the look of the second has to come from the
// reference file in the features. The two levels get different bullets, and the points a larger
// indent.
TEST_F(Layouts, levelsThatTheTemplateLacksComeFromTheFileOfTextFormats)
{
    Garden garden;
    const KRecognitionStoreScope inForce(garden.reading);
    FeatureResult features;
    features.keepSchemeDecision = true;
    features.textUnitReferenceFile = std::make_shared<DocumentOpenHelper>(QCoreApplication::applicationDirPath() +
                                                                          "/service-data/text_uint_calculation.pptx");

    ASSERT_EQ(lay(garden.slide(), oneText(),
                  {"a*1", "l_h_a*1_1_1>f*1", "l_h_f*1_1_1>f*1", "l_h_a*1_2_1>f*1", "l_h_f*1_2_1>f*1"},
                  {{}, false, false, &features}),
              S_OK);

    const text::TextBody& body = *garden.slide().shapes().item("f 1")->textFrame().body();
    const text::PropertySet heading = body.paragraphProperties(0);
    // The points start where the second paragraph does. Its position is asked for, since
    // properties are read by position and not by number of paragraph.
    const text::PropertySet point = body.paragraphProperties(body.paragraph(1).start);
    EXPECT_EQ(bulletName(heading), "bullet_Arial_8226");
    EXPECT_EQ(bulletName(point), "bullet_Arial_8211");
    EXPECT_GT(point.get(text::LeftIndent), heading.get(text::LeftIndent));
    EXPECT_EQ(garden.slide().shapes().count(), 2);
}

// Both conditions are needed for a shape that grows: the design's subcategory is 21 and the text
// has three paragraphs. Changing either one, as the second and third row do, leads to text that
// shrinks.
TEST_F(Layouts, longTextsGrowInTheOneFamilyOfDiagramsThatHasRoom)
{
    for (const auto& [family, text, fit] : {std::tuple("21", "One|Two|Three", FitGrowShape),
                                            {"21", "One|Two", FitShrinkText},
                                            {"20", "One|Two|Three", FitShrinkText}}) {
        Deck made = deck();
        addTextSlide(made, "Title", text);
        const KRecognitionStoreScope inForce(
            readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &made.shape(1, 2)}}));
        Deck design = oneText();
        design.on(1).tags().add(TagKey::templateSubcategory, family);
        FeatureResult features;
        ASSERT_EQ(lay(made.on(1), design, {"a*1", "f*1"}, {"diagram", false, false, &features}), S_OK);
        EXPECT_EQ(made.on(1).shapes().item("f 1")->textFrame().autoSize(), fit) << family << text;
    }
}

TEST_F(Layouts, theConstraintsOfADesignHoldOnASmallerSlide)
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/service-data");
    const QStringList files = folder.entryList({"harbour-text3-*-headed-16x9-*.pptx"});
    // Without a match the loop below would not run and the test would pass without having checked
    // anything.
    ASSERT_FALSE(files.isEmpty());
    for (const QString& file : files) {
        SCOPED_TRACE(file.toStdString());
        Deck made = deck().slide();
        addTextPlace(made, "a", "1", {0, 0, 500, 50});
        // Three cards on a slide three quarters as large as the 960 by 540 of the templates. No
        // store and no pairs are given, so the layout has to work from what the shapes themselves
        // carry.
        addItems(made, 3).presentation().pageSetup().setSize(720, 405);
        for (Shape* shape : made.on(1).shapes().range())
            if (shape->textFrame().hasText())
                shape->textFrame().textRange().setText(
                    QString("word ").repeated(shape->name() == "l_h_f 1_2_1" ? 30 : 1));

        ASSERT_EQ(applyIntelligentLayout(&made.presentation(), 1, {folder.filePath(file)}, {{}, true}), S_OK);

        // A set of the sizes found: exactly one entry means that the details share one size. It
        // would also fail at zero, if no shape with the tag l_h_f had been laid.
        QSet<float> sizes;
        for (Shape* shape : made.on(1).shapes().range()) {
            if (shape->tags().value(TagKey::unitType) != "l_h_f")
                continue;
            EXPECT_TRUE(QRectF(0, 0, 720, 405).contains(shape->frame()));
            EXPECT_FALSE(shape->textFrame().overflows());
            sizes += shape->textFrame().textRange().font().size();
        }
        EXPECT_EQ(sizes.size(), 1);
    }
}
