/*
 * Builds small slides in memory, changes them as a new layout would, and checks how the layout
 * code judges or shapes the result. Most tests record the slide in an Arrangement, alter shapes
 * through references they kept, record it again and compare the word from lossAgainst(), where an
 * empty string means that nothing was lost. The first record has to be taken before the change,
 * because both are made from the same slide. Other tests call single steps of the layout, such as
 * lay(), keepOwnList() or giveCardsAir(), and read sizes, colours, spacing and frames back. Places
 * are given in points, while text bodies and some calls count in twentieths of a point.
 */
#include "host/drawing/contrast.h"
#include "zenpando/beautify/apply/layout/calm_panels.h"
#include "zenpando/beautify/apply/layout/card_air.h"
#include "zenpando/beautify/apply/layout/item_colors.h"
#include "zenpando/beautify/apply/layout/laid_slides_test.h"
#include "zenpando/beautify/apply/layout/own_lists.h"
#include "zenpando/beautify/apply/layout/text_sizes.h"
#include "zenpando/beautify/apply/layout/unit_paragraphs.h"
#include "zenpando/document/base/geometry.h"

// The slide has a title, a bulleted list whose third line is a subpoint, and a box to the right of
// the list. Larger points alone are accepted. The other cases spoil one relation at a time, such
// as the box losing its fill or one point losing its mark, and expect the word for that relation.
TEST_F(Layouts, areRefusedWhereTheyMixAListWithWhatStandsBesideIt)
{
    const struct {
        const char* loss;
        // The range comes by value and still changes the slide, since it refers to the text of the
        // shape and holds no copy of it. The box and the slide come by reference. Lambdas that
        // leave an argument unnamed have no use for it.
        std::function<void(TextRange points, Shape& box, _Slide& slide)> change;
    } cases[] = {{"", [](TextRange points, auto&, auto&) { points.font().setSize(24); }},
                 {"emphasis", [](auto, Shape& box, auto&) { box.fillFormat().setVisible(false); }},
                 {"emphasis", // one of three
                  [](auto, auto&, _Slide& slide) {
                      // Both new rectangles measure 200 by 80 like the box that stood alone, so
                      // the box no longer stands out although nothing about it has changed.
                      slide.shapes().addShape("rect", 60, 330, 200, 80);
                      slide.shapes().addShape("rect", 320, 330, 200, 80);
                  }},
                 {"marks", [](TextRange points, auto&,
                              auto&) { points.paragraph(1).paragraphFormat().setBulletKind(BulletNone); }},
                 {"size", [](TextRange points, auto&, _Slide& slide) { // in cards that are too low for subpoints
                      points.font().setSize(17.8F);
                      slide.shapes().addShape("rect", 50, 140, 420, 150);
                      slide.shapes().addShape("rect", 50, 300, 420, 100);
                  }}};
    for (const auto& one : cases) {
        Deck made = deck().slide().textBox("Our garden").at(60, 40, 800, 60);
        made.lastShape().textFrame().textRange().font().setSize(40);
        Shape& list = made.textBox("Beans\rPeas\rEarly ones").at(60, 150, 400, 120).lastShape();
        const TextRange points = list.textFrame().textRange();
        points.font().setSize(20);
        points.paragraphFormat().setBulletKind(BulletCharacter);
        // Paragraphs and levels of a TextRange count from 1, so this makes the third line, "Early
        // ones", a subpoint. The text must be in place before, as the format goes to a paragraph
        // that exists.
        points.paragraph(3).paragraphFormat().setLevel(2);
        Shape& box = *made.on(1).shapes().addShape("rect", 600, 150, 200, 80);
        box.textFrame().textRange().setText("Half of it is ours");
        // Has to come before the change. A record made later would describe the same slide as the
        // one it is compared with, and no loss could show.
        const Arrangement before(made.on(1));
        one.change(points, box, made.on(1));
        // As a std::string the result is compared with the expected word by its letters, and a
        // failed check prints both in readable form.
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Adds a text box 30 points high in one size of letters and hands out the shape that the deck
// keeps. The reference is good until that shape is removed or the deck ends. Tests hold several of
// them while they add more shapes, so adding one must not move the others in memory.
static Shape& label(Deck& made, const char* words, double left, double top, double width, int size = 20)
{
    Shape& text = made.textBox(words).at(left, top, width, 30).lastShape();
    text.textFrame().textRange().font().setSize(float(size));
    return text;
}

// The remark stands right below "Peas": both begin at 600, with tops at 200 and 240. Whether a
// move is a loss depends on this neighbour and not on the distance moved, which is why the last
// case, where all three change sides and the remark stays below "Peas", is accepted.
TEST_F(Layouts, areRefusedWhereTextsLeaveWhatTheyStoodWith)
{
    const struct {
        const char* loss;
        std::function<void(Shape& remark, Shape& beans, Shape& peas)> change;
    } cases[] = {{"company", [](Shape& remark, auto&, auto&) { remark.setLeft(60); }},
                 {"company", [](Shape& remark, auto&, auto&) { remark.setTop(400); }}, // in line, but far below
                 {"emphasis",
                  [](auto&, Shape& beans, auto&) { // of two that looked alike
                      beans.textFrame().textRange().font().setColor(drawing::Color::fromRgb(0xFFFFFFFF));
                  }},
                 {"conclusion", [](Shape& remark, auto&, auto&) { remark.setTop(150); }},
                 {"", [](Shape& remark, Shape& beans, Shape& peas) { // all have changed sides
                      beans.setLeft(600), peas.setLeft(60), remark.setLeft(60);
                  }}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& beans = label(made, "Beans", 60, 200, 200);
        Shape& peas = label(made, "Peas", 600, 200, 200);
        Shape& remark = label(made, "From Ann", 600, 240, 200);
        const Arrangement before(made.on(1));
        one.change(remark, beans, peas);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Two texts of the same width and size, with nearly the same words, count as equals. If one alone
// grows from 20 to 24 it seems more important than the other, which is reported as a lost
// emphasis. If both grow, they stay equal and the change is accepted.
TEST_F(Layouts, areRefusedWhereOneOfTwoTextsAlikeOutgrowsTheOther)
{
    const QString words = "They need no water until the end of June, and are ripe in July";
    for (const bool growBoth : {false, true}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        // The characters qPrintable() points to last until the end of this statement, so the
        // helper must have put them into the shape by then.
        Shape& beans = label(made, qPrintable("Beans. " + words), 60, 130, 400);
        Shape& peas = label(made, qPrintable("Peas. " + words), 60, 300, 400);
        const Arrangement before(made.on(1));
        beans.textFrame().textRange().font().setSize(24);
        if (growBoth)
            peas.textFrame().textRange().font().setSize(24);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), growBoth ? "" : "emphasis");
    }
}

// The picture covers 520 to 820 across and 130 to 330 down, and its caption begins at the same
// left edge 5 points below it. The cases shift or narrow the caption, take the fill of the box,
// shrink its words or lay a shape across it, while the picture itself stays as it is.
TEST_F(Layouts, areRefusedWhereCaptionsAndBoxesSufferForTheRest)
{
    const struct {
        const char* loss;
        std::function<void(Shape& caption, Shape& box, _Slide& slide)> change;
    } cases[] = {{"pictures", [](Shape& caption, auto&, auto&) { caption.setLeft(480); }},
                 {"pictures", [](Shape& caption, auto&, auto&) { caption.setLeft(550); }}, // in line with nothing
                 {"conclusion", [](Shape& caption, auto&, auto&) { caption.setWidth(60); }},
                 {"emphasis", [](auto&, Shape& box, auto&) { box.fillFormat().setVisible(false); }},
                 {"drawing", [](auto&, Shape& box, auto&) { box.textFrame().textRange().font().setSize(18); }},
                 {"drawing", [](auto&, auto&, _Slide& slide) { slide.shapes().addShape("rect", 50, 240, 420, 200); }}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        label(made, "Beans and peas", 60, 130, 400);
        // The image of 60 by 40 is shown five times as large, at 300 by 200, so its proportions
        // are kept and cannot be the cause of a loss.
        made.picture(plainImage(Qt::gray, 60, 40)).at(520, 130, 300, 200);
        Shape& caption = label(made, "Ann in May", 520, 335, 200, 12);
        Shape& box = *made.on(1).shapes().addShape("rect", 60, 220, 200, 100);
        box.textFrame().textRange().setText("Half of it");
        box.textFrame().textRange().font().setSize(20);
        const Arrangement before(made.on(1));
        one.change(caption, box, made.on(1));
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Title, thin rule and text stand close together: the rule ends at 102 and the text begins at 110.
// Moving the text to 180 makes that gap 78 points instead of 8, and moving the rule to 600 takes
// it from under the start of the title. Both cost the headline its place. A text 2 points from the
// left side of the page loses its margin instead.
TEST_F(Layouts, areRefusedWhereAHeadlineLosesItsPlaceOrWordsTheirMargin)
{
    const struct {
        const char* loss;
        std::function<void(Shape& title, Shape& text, Shape& rule)> change;
    } cases[] = {{"", [](auto&, Shape& text, auto&) { text.textFrame().textRange().font().setSize(24); }},
                 {"headline", [](auto&, Shape& text, auto&) { text.setTop(180); }},
                 {"headline", [](Shape& title, auto&, auto&) { title.setWidth(300); }}, // in two lines
                 {"headline", [](auto&, auto&, Shape& rule) { rule.setLeft(600); }},
                 {"edges", [](auto&, Shape& text, auto&) { text.setLeft(2); }}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        Shape& title = label(made, "Our beans and our peas", 60, 40, 600, 40);
        Shape& text = label(made, "Sown in March", 60, 110, 400);
        Shape& rule = *made.on(1).shapes().addShape("rect", 60, 100, 300, 2);
        const Arrangement before(made.on(1));
        one.change(title, text, rule);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// The same move of the text, from 110 to 180, is judged twice. With a band drawn across the layout
// the headline belongs to the band, so the distance below it does not matter. Without one the text
// seems cut off from its headline.
TEST_F(Layouts, mayStandFarBelowAHeadlineThatHasABandOfItsOwn)
{
    for (const bool hasBand : {false, true}) {
        Deck made = deck().slide();
        if (hasBand)
            made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 100);
        label(made, "Our beans and our peas", 60, 40, 600, 40);
        Shape& text = label(made, "Sown in March", 60, 110, 400);
        const Arrangement before(made.on(1));
        text.setTop(180);
        text.textFrame().textRange().font().setSize(24);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), hasBand ? "" : "headline");
    }
}

// One list with three headed sections is replaced by three text boxes, one for each section. That
// may cost a little size, as 22 instead of 24 shows, but not much: 19 is refused even though the
// headings grow to 26. At 21 the change is refused where the sections merely follow in one column
// or where the third stands close under the first.
TEST_F(Layouts, mayBreakTheLinesOfAListWhoseSectionsTheySetApart)
{
    const struct {
        std::vector<QPointF> places;
        float letters; // 24 before
        const char* loss;
        // Takes the value of letters where a case gives none, which works because letters is
        // declared before it. The third case sets it to 26 while its other lines shrink to 19.
        float heads = letters;
    } cases[] = {{{{60, 150}, {500, 150}, {60, 330}}, 24, ""},
                 {{{60, 150}, {500, 150}, {60, 330}}, 22, ""},
                 {{{60, 150}, {500, 150}, {60, 330}}, 19, "letters", 26},
                 {{{60, 150}, {500, 150}, {60, 330}}, 16, "letters"},
                 {{{60, 120}, {60, 240}, {60, 360}}, 21, "size"},
                 {{{60, 150}, {500, 150}, {60, 235}}, 21, "size"}}; // with hardly any air
    const QString sections[] = {"Beans\rSow them in rows in the first warm week of April", "Peas\rEarly ones", "Corn"};
    // Sets the words first and then goes through the paragraphs, since formats given earlier would
    // have no lines to hold on to. Headings are known by their words: they become bold and level
    // 1, all others level 2. Paragraphs count from 1 and the split words from 0, hence the i - 1.
    const auto write = [](Shape& shape, const QString& words, float letters, float heads) {
        TextRange text = shape.textFrame().textRange();
        text.setText(words);
        for (int i = 1; i <= text.paragraphs().count(); ++i) {
            const bool isHead = QStringList{"Beans", "Peas", "Corn"}.contains(words.split('\r')[i - 1]);
            text.paragraph(i).font().setBold(isHead);
            text.paragraph(i).font().setSize(isHead ? heads : letters);
            text.paragraph(i).paragraphFormat().setLevel(isHead ? 1 : 2);
        }
    };
    for (const auto& one : cases) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& list = label(made, "", 60, 110, 800);
        write(list, sections[0] + '\r' + sections[1] + '\r' + sections[2], 24, 24);
        const Arrangement before(made.on(1));
        // From here on the reference named list must not be used. The old text has to go, or its
        // words would stand on the slide twice.
        list.remove();
        for (size_t i = 0; i < one.places.size(); ++i)
            write(label(made, "", one.places[i].x(), one.places[i].y(), 380), sections[i], one.letters, one.heads);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss) << one.places[2].y();
    }
}

// Two photos change sides, and the words below decide whether that matters. Words that tell where
// a photo is, in English, German or Chinese, make the swap a loss. The same words in another
// sense, such as "have left us" or "at the right time", do not. The last two cases keep to
// harmless words and break the order of reading or a shared column instead.
TEST_F(Layouts, areRefusedWherePhotosLeaveThePlacesThatWordsNameOrAreMixedForNothing)
{
    const struct {
        const char* words;
        QPointF start, first, second; // where one photo was, and where both get to
        const char* loss;
    } cases[] = {{"Top left: Ann", {60, 110}, {500, 110}, {60, 280}, "places"},
                 {"左图：安", {60, 110}, {500, 110}, {60, 280}, "places"},
                 {"Links: Ann", {60, 110}, {500, 110}, {60, 280}, "places"},
                 {"On the left is Ann", {60, 110}, {500, 110}, {60, 280}, "places"},
                 {"Two have left us", {60, 110}, {500, 110}, {60, 280}, ""},
                 {"Sown at the right time", {60, 110}, {500, 110}, {60, 280}, ""},
                 {"Links", {60, 110}, {500, 110}, {60, 280}, ""},
                 {"Arme nach unten", {60, 110}, {500, 110}, {60, 280}, ""},
                 {"Two have left us", {60, 110}, {500, 280}, {60, 110}, "order"},
                 {"Two have left us", {500, 110}, {500, 110}, {60, 280}, "pictures"}}; // out of their column
    for (const auto& one : cases) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        label(made, one.words, 60, 450, 800);
        // The images differ in colour, so the two photos can be told apart when they are matched
        // with those of the earlier record.
        Shape& first = made.picture(plainImage(Qt::red, 60, 40)).at(one.start.x(), one.start.y(), 240, 160).lastShape();
        Shape& second = made.picture(plainImage(Qt::blue, 60, 40)).at(500, 280, 240, 160).lastShape();
        const Arrangement before(made.on(1));
        first.setFrame({one.first, QSizeF(240, 160)});
        second.setFrame({one.second, QSizeF(240, 160)});
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// The four lines beside the photos name them by their height: "Ann" is level with the first and
// "David", the third line, with the second. A photo that grows too far down reaches the line that
// belongs to the other.
TEST_F(Layouts, areRefusedWhereANameGetsFromItsPhotoToAnother)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    Shape& names = made.textBox("Ann\rTea room\rDavid\rSeeds").at(60, 130, 300, 200).lastShape();
    names.textFrame().textRange().font().setSize(24);
    Shape& first = made.picture(plainImage(Qt::red, 60, 40)).at(500, 130, 90, 60).lastShape();
    Shape& second = made.picture(plainImage(Qt::blue, 60, 40)).at(500, 195, 90, 60).lastShape();
    const Arrangement before(made.on(1));
    // Only the first entry names the type of the pair, and the others take it over. At a height of
    // 66 the photos span 130 to 196 and 201 to 267, so each stays near its name. At 110 the first
    // reaches down to 240 and takes in the height where "David" stood beside the second.
    for (const auto& [height, loss] : {std::pair(66, ""), {110, "pictures"}}) {
        first.setFrame({500, 130, 1.5 * height, double(height)});
        // Adding 135 to the height keeps the gap of 5 points that the photos had before: 130 + 60
        // + 5 = 195 was the old top of the second one.
        second.setFrame({500, 135.0 + height, 1.5 * height, double(height)});
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), loss);
    }
}

// The note begins at 1000, beyond the right end of the page at 960. It must not hide that the
// object on the page has shrunk to nine tenths, from 600 by 300 to 540 by 270.
TEST_F(Layouts, areRefusedWhereAnObjectShrinksThoughANoteIsKeptBesideThePage)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    label(made, "Later", 1000, 400, 200);
    addObject(made.on(1), "Map", 60);
    Shape& map = made.shape(1, 3);
    map.setFrame({60, 130, 600, 300});
    const Arrangement before(made.on(1));
    map.setFrame({360, 130, 540, 270});
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "size");
}

// The picture grows by 1.3 in both directions, and the text beside it pays for that with its
// width. At 240 points it has less than a third of its former 760 and turns into a tall, narrow
// column. At 420 it keeps more than half, and the larger picture is worth it.
TEST_F(Layouts, areRefusedWhereFewLongLinesBecomeATallColumnForALargerPicture)
{
    const char* words = "Sow the beans early and water them until the end of June. The peas need less, and the roses "
                        "none at all. In July all of it is ripe, and we have a party at the gate for those who came. ";
    for (const auto& [width, loss] : {std::pair(240, "column"), {420, ""}}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& text = label(made, words, 60, 120, 760, 20);
        Shape& picture = made.picture(plainImage(Qt::red, 60, 40)).at(60, 230, 300, 200).lastShape();
        const Arrangement before(made.on(1));
        text.setWidth(width);
        picture.setFrame({500, 120, 390, 260});
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), loss);
    }
}

// The words at 250 stand level with the picture, which covers 200 to 360. Moved to 120 they end
// above it, so an arrow at their end points past the picture. Without the arrow the same move with
// larger letters is accepted.
TEST_F(Layouts, areRefusedWhereAnArrowWouldShowToNothing)
{
    for (const bool hasArrow : {false, true}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& words = label(made, hasArrow ? "Beans in July →" : "Beans in July", 60, 250, 200);
        made.picture(plainImage(Qt::red, 60, 40)).at(400, 200, 240, 160);
        const Arrangement before(made.on(1));
        words.setTop(120);
        words.textFrame().textRange().font().setSize(24);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), hasArrow ? "places" : "");
    }
}

// The labels and the box all move up by exactly 60 points, and the distances between the labels
// shrink from 340 and 360 to 316 and 330. No letter gets larger and nothing gets clearer, so the
// answer is "difference", as for a slide that hardly changed.
TEST_F(Layouts, areRefusedWhereADrawingOnlyMovesAndDrawsTogether)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    label(made, "Ann waters it all", 60, 460, 400);
    Shape& first = label(made, "Sow", 60, 320, 100);
    Shape& second = label(made, "Water", 400, 270, 100);
    Shape& third = label(made, "Reap", 760, 220, 100);
    Shape& box = made.shape().lastShape(); // is a card by a hair
    box.setFrame({100, 360, 210, 50});
    const Arrangement before(made.on(1));
    box.setFrame({120, 300, 204, 48});
    first.setFrame({86, 260, 100, 30});
    second.setFrame({402, 210, 100, 30});
    third.setFrame({732, 160, 100, 30});
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "difference");
}

// Size, place and words stay the same. A wider box that merely moves the line breaks does not
// count as a new arrangement.
TEST_F(Layouts, areRefusedWhereOnlyTheLinesOfATextBreakElsewhere)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    Shape& text = label(made, "Sow the beans early and water them", 60, 150, 260);
    const Arrangement before(made.on(1));
    text.setWidth(340);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "difference");
}

// Two plain texts grow from 20 to 22 and get cards around them. The gain in size is the same in
// all cases, so the cards and the width of the texts decide. A card 30 high leaves its text no
// room, and one 800 wide beside one of 400 makes equal things look unequal.
TEST_F(Layouts, areRefusedWhereCardsAreCrampedOrUnequalOrALineLosesAWord)
{
    const struct {
        const char* loss;
        std::vector<QRectF> cards;
        double width; // of the texts
    } cases[] = {{"", {{50, 140, 400, 60}, {50, 240, 400, 60}}, 380},
                 {"frames", {{50, 140, 400, 60}, {50, 245, 400, 30}}, 380},
                 {"emphasis", {{50, 140, 400, 60}, {50, 240, 800, 60}}, 380},
                 {"lines", {{50, 130, 400, 100}, {50, 235, 400, 100}}, 150},
                 {"words", {{50, 130, 400, 100}, {50, 235, 400, 100}}, 100}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape* const texts[] = {&label(made, "Beans, peas and corn", 60, 150, 380),
                                &label(made, "Run-away pumpkins", 60, 250, 380)};
        const Arrangement before(made.on(1));
        for (Shape* text : texts) {
            text->textFrame().textRange().font().setSize(22);
            text->setWidth(float(one.width));
        }
        for (const QRectF& card : one.cards)
            made.shape().lastShape().setFrame(card);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Each change is tried with a bold and with a plain heading, since the outcome must not depend on
// that. Heading and points start at the same size of 20, so a heading cut to 19 is already smaller
// than what it heads.
TEST_F(Layouts, areRefusedWhereAShortPointBreaksOrAHeadingGetsSmallerThanWhatItHeads)
{
    const struct {
        const char* loss;
        std::function<void(Shape& heading, Shape& points)> change;
    } cases[] = {{"",
                  [](Shape& heading, Shape& points) {
                      for (Shape* shape : {&heading, &points})
                          shape->textFrame().textRange().font().setSize(24);
                  }},
                 {"lines",
                  [](auto&, Shape& points) {
                      points.setFrame({400, 200, 180, 200});
                  }},
                 {"weights", [](Shape& heading, auto&) { heading.textFrame().textRange().font().setSize(19); }}};
    // Runs twice over the cases: i / 2 picks the case and an even i makes the heading bold. For
    // example, i = 5 tests the last case with a plain heading.
    for (int i = 0; i < 2 * int(std::size(cases)); ++i) {
        const auto& one = cases[i / 2];
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& heading = label(made, "What grows", 60, 150, 300);
        heading.textFrame().textRange().font().setBold(i % 2 == 0);
        Shape& points = label(made, "Beans\rPeas\rCorn\rPumpkins of the last summer", 60, 200, 400);
        points.textFrame().textRange().paragraphFormat().setBulletKind(BulletCharacter);
        const Arrangement before(made.on(1));
        one.change(heading, points);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), one.loss);
    }
}

// Two texts become two paragraphs of one. With the remark at 200 it began where the name's box,
// 170 + 30, ended, so they already read as one text. At 400 there was a wide gap between them, and
// joining them makes a list of things that stood apart.
TEST_F(Layouts, areRefusedWhereTextsThatStoodApartRunIntoOne)
{
    for (const int top : {200, 400}) {
        Deck made = deck().slide();
        label(made, "The beans were early", 60, 40, 800, 40);
        Shape& name = label(made, "Ann, gardener", 60, 170, 800);
        Shape& remark = label(made, "She waters them", 60, top, 800);
        const Arrangement before(made.on(1));
        remark.remove();
        name.textFrame().textRange().setText("Ann, gardener\rShe waters them");
        name.textFrame().textRange().font().setSize(24);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), top > 200 ? "lists" : "");
    }
}

// Each point is broken at its colon into a name and what that person does. In a plain list this
// makes four equal lines out of two points and is refused. It is accepted where the list stood on
// a card or already had a subpoint.
TEST_F(Layouts, areRefusedWhereThePointsOfAListAreParted)
{
    for (const auto& [hasCard, hasSubpoint] : {std::pair(false, false), {true, false}, {false, true}}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        if (hasCard)
            made.shape().at(50, 140, 500, 200);
        Shape& points = label(made, "Ann: waters the beans\rBob: sows", 60, 150, 400);
        points.textFrame().textRange().paragraph(2).paragraphFormat().setLevel(hasSubpoint ? 2 : 1);
        const Arrangement before(made.on(1));
        points.textFrame().textRange().setText("Ann\rwaters the beans\rBob\rsows");
        points.textFrame().textRange().font().setSize(24);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), hasCard || hasSubpoint ? "" : "lists");
    }
}

// The lists move from 30 to 52 points below the tops of their headings while their letters grow
// from 20 to 24. That much extra distance does not part a heading from its list.
TEST_F(Layouts, mayHaveHeadingsALittleFartherFromTheirLists)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    std::vector<Shape*> lists;
    for (const double left : {60., 500.}) {
        label(made, left < 100 ? "Sow" : "Reap", left, 120, 200);
        lists.push_back(&label(made, left < 100 ? "Beans and peas in May and June" : "Beans and peas in August",
                               left + 20, 150, 400));
    }
    const Arrangement before(made.on(1));
    for (Shape* list : lists) {
        list->setTop(172);
        list->textFrame().textRange().font().setSize(24);
    }
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
}

// Both checks use the same first record. The first shows that the larger words alone cost nothing,
// so the loss found after the panel is gone can come from the panel only. Swapping the two steps
// would prove less.
TEST_F(Layouts, areRefusedWhereWordsLoseTheirPanel)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    Shape& panel = made.shape().at(500, 140, 300, 200).lastShape();
    label(made, "Sow", 60, 150, 300);
    Shape& words = label(made, "Water every day", 520, 150, 260);
    const Arrangement before(made.on(1));
    words.textFrame().textRange().font().setSize(24);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
    panel.remove();
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "emphasis");
}

// The remark is one text of two lines that becomes two texts. With the table at 150 it stands
// beside the table, and its lines belong together as a comment on it.
TEST_F(Layouts, areRefusedWhereARemarkBesideATableIsParted)
{
    for (const bool isBeside : {false, true}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        made.on(1).shapes().addTable(3, 2, 60, isBeside ? 150 : 300, 400, 120);
        Shape& remark = label(made, "The beans were late\rThe peas were not", 500, 150, 400);
        const Arrangement before(made.on(1));
        remark.textFrame().textRange().setText("The beans were late");
        label(made, "The peas were not", 500, 180, 400);
        // Compares two truth values. Where the table stands lower, at 300, the check merely asks
        // that the answer is not "lists", and any other word would pass as well.
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before) == "lists", isBeside);
    }
}

// An empty paragraph parts the name and street from the account. Without it the four lines run
// into one group, which is a loss. The second case sets the very same text again and so expects
// "difference".
TEST_F(Layouts, areRefusedWhereLinesThatStoodTogetherAreParted)
{
    for (const auto& [loss, now] : {std::pair("groups", "Ann\rHill Road\rAccount\r2020 51"),
                                    {"difference", "Ann\rHill Road\r\rAccount\r2020 51"}}) {
        Deck made = deck().slide();
        label(made, "Our garden", 60, 40, 800, 40);
        Shape& lines = label(made, "Ann\rHill Road\r\rAccount\r2020 51", 60, 150, 400);
        // A neighbour with much wider gaps between its lines. It must not change which lines of
        // the other text are taken to stand together.
        ParagraphFormat wide = label(made, "Beans\rPeas", 500, 150, 400).textFrame().textRange().paragraphFormat();
        wide.setRuleBefore(false);
        wide.setSpaceBefore(60);
        const Arrangement before(made.on(1));
        lines.textFrame().textRange().setText(now);
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), loss);
    }
}

// The remark starts smaller than the table, 14 against 24, and ends larger, 18 against 14. It
// would then seem more important than what it remarks on, even though its own letters are easier
// to read.
TEST_F(Layouts, areRefusedWhereARemarkGetsLargerThanItsTable)
{
    Deck made = deck().slide();
    label(made, "Our garden", 60, 40, 800, 40);
    Shape& table = *made.on(1).shapes().addTable(1, 1, 60, 150, 600, 100);
    TextRange cell = table.table()->cell(1, 1)->textFrame().textRange();
    cell.setText("Beans");
    cell.font().setSize(24);
    Shape& remark = label(made, "From Ann", 60, 300, 400, 14);
    const Arrangement before(made.on(1));
    cell.font().setSize(14);
    remark.textFrame().textRange().font().setSize(18);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before), "weights");
}

// Compares slides with themselves, where each table or picture has to be matched with itself and
// not with its twin. If the tables were mixed up, sizes of 14 and 24 would seem to have changed.
// The pictures show the same image, and the title names a side, so a mix-up would look like a
// photo that changed places.
TEST_F(Layouts, knowSeveralTablesAndOnePictureShownTwiceApart)
{
    Deck tables = deck().slide(), pictures = deck().slide();
    for (Deck* one : {&tables, &pictures})
        label(*one, "Our garden (left: May)", 60, 40, 800, 40);
    for (const auto& [left, size] : {std::pair(60, 14), {500, 24}}) {
        TextRange cell =
            tables.on(1).shapes().addTable(1, 1, left, 150, 300, 100)->table()->cell(1, 1)->textFrame().textRange();
        cell.setText("Beans");
        cell.font().setSize(float(size));
        pictures.picture(plainImage(Qt::gray, 60, 40)).at(left, 150, 300, 200);
        label(pictures, left == 60 ? "Ann in May" : "Ann in June", left, 355, 200, 12);
    }
    for (Deck* one : {&tables, &pictures})
        EXPECT_EQ(Arrangement(one->on(1)).lossAgainst(Arrangement(one->on(1))), "difference");
}

// Gives the user's list a look of its own, lays it into a design with another look and checks what
// is kept. The design decides the size of the main points. The marks, the typeface, the bold
// letters, the air and the ratio of the subpoints to their points come from the user.
TEST_F(Layouts, keepTheMarksAndTheAirOfAListAndTheLookOfItsSubpoints)
{
    Garden garden;
    const TextRange own = garden.body->textFrame().textRange();
    own.font().setSize(20);
    own.font().setBold(true);
    own.font().setName("Georgia");
    for (const int subpoint : {2, 3, 5})
        own.paragraph(subpoint).font().setSize(15);
    own.paragraphFormat().setBulletCharacter(QStringLiteral("■"));
    text::PropertySet air(text::PropertySet::Kind::Paragraph);
    // The flag tells how the number is meant: true for a multiple of the line height, false for
    // points. The 10 points after a paragraph are half of the 20-point letters and come back below
    // as 0.5, so the air grows along with the text.
    air.setSpacing(text::LineSpacing, {1.5, true});
    air.setSpacing(text::SpaceAfter, {10, false}); // half of a letter's height
    garden.body->drawing().textBody()->apply(air, 0, own.text().size());
    text::PropertySet mark(text::PropertySet::Kind::Paragraph);
    mark.set(text::BulletSize, -10); // points
    mark.set(text::BulletSizeFollows, 0);
    // Covers just the first character, so the mark's own size goes to the first paragraph alone.
    // The last paragraph is checked below to show that the size does not spread.
    garden.body->drawing().textBody()->apply(mark, 0, 1);
    text::PropertySet capitals;
    capitals.set(text::RunCapitals, 2);
    garden.body->drawing().textBody()->apply(capitals, 0, own.text().size());
    // Has to be a named object, as it lives until the end of the test and lay() runs within that
    // time.
    const KRecognitionStoreScope inForce(garden.reading);
    Deck design = templateWithTitle();
    const TextRange sample =
        addTextPlace(design, "f", "1", {40, 100, 800, 400}, "Point\rSubpoint").lastShape().textFrame().textRange();
    sample.font().setSize(24);
    sample.paragraph(2).font().setSize(12);
    sample.paragraph(2).font().setItalic(true);
    sample.paragraph(2).paragraphFormat().setLevel(2);
    // The four parts after the title all name f*1 behind the sign ">", so both headings and both
    // texts flow into one place, which is then found as the shape "f 1". The test stops here if
    // that fails, because what follows reads from this shape.
    ASSERT_EQ(lay(garden.slide(), design,
                  {"a*1", "l_h_a*1_1_1>f*1", "l_h_f*1_1_1>f*1", "l_h_a*1_2_1>f*1", "l_h_f*1_2_1>f*1"}),
              S_OK);
    const text::TextBody& body = *garden.slide().shapes().item("f 1")->drawing().textBody();
    // The mark measured 10 points beside letters of 20, which makes 50 percent. Kept as a share,
    // it grows with the letters.
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletSize), 50); // percent of its letters
    EXPECT_EQ(body.runProperties(0).get(text::RunCapitals), 2);
    EXPECT_EQ(body.paragraphProperties(0).spacing(text::LineSpacing).value, 1.5);
    EXPECT_EQ(body.paragraphProperties(0).spacing(text::SpaceAfter).value, 0.5);
    EXPECT_FALSE(body.paragraphProperties(body.length() - 1).has(text::BulletSize));
    const TextRange list = garden.slide().shapes().item("f 1")->textFrame().textRange();
    // Subpoints had 15 of 20 points, three quarters, and get three quarters of the design's 24,
    // which is 18. The design's own 12 points and italics for subpoints are not taken over.
    for (const auto& [number, size] : {std::pair(1, 24), {2, 18}, {4, 24}}) {
        EXPECT_EQ(list.paragraph(number).font().size(), size);
        EXPECT_EQ(list.paragraph(number).font().bold(), TriTrue);
        EXPECT_EQ(list.paragraph(number).font().italic(), TriFalse);
        EXPECT_EQ(list.paragraph(number).font().name(), "Georgia");
        EXPECT_EQ(list.paragraph(number).paragraphFormat().bulletCharacter(), QStringLiteral("■"));
    }
}

// The text starts at 18 in a place whose own size is 28 and may grow towards that. It has to stop
// while each paragraph still fits on one line, two for the first text and ten for the second, and
// while more than 4 percent of the frame's height stays free.
TEST_F(Layouts, enlargeATextAsLongAsItKeepsItsAirAndNoWordIsLeftAlone)
{
    const QString points = QStringLiteral("Sow|Water|Reap|Cook|Eat|Rest|Dig|Plan|Write|Tell");
    for (const auto& [words, lines] :
         {std::pair(QString("Sow the beans early and water them all|Reap"), 2), {points, 10}}) {
        Deck made = deck();
        addTextSlide(made, "The garden", words);
        Shape& body = made.shape(1, 2);
        body.textFrame().textRange().font().setSize(18);
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"a", "1", &made.shape(1, 1)}, {"f", "1", &body}}));
        Deck design = templateWithTitle();
        addTextPlace(design, "f", "1", {40, 100, 500, 400}).lastShape().textFrame().textRange().font().setSize(28);
        ASSERT_EQ(lay(made.on(1), design, {"a*1", "f*1"}), S_OK);
        const TextRange text = made.on(1).shapes().item("f 1")->textFrame().textRange();
        EXPECT_EQ(text.lineCount(), lines);
        EXPECT_GT(text.font().size(), 18);
        const text::TextLayout& layout = made.on(1).shapes().item("f 1")->textFrame().body()->layout();
        EXPECT_LT(layout.textRectangle().height(), 0.96 * layout.frameRectangle().height());
    }
}

// Both zeros stand for the absence of a former size. The text keeps its 18 points, which the body
// stores as 18 * 20 = 360.
TEST_F(Layouts, leaveALoneTextItsSizeWhereNothingTellsAFormerOne)
{
    constexpr int size = 18;
    Deck made = deck().slide();
    addTextPlace(made, "f", "1", {40, 100, 180, 50}, "Sow the beans early, water them all and reap what you have sown");
    const TextFrame frame = made.lastShape().textFrame();
    frame.textRange().font().setSize(size);
    ASSERT_EQ(loosenLoneText(made.on(1), 0, 0), S_OK);
    EXPECT_EQ(frame.body()->runProperties(0).size(), 20 * size);
}

// A panel in the design's first accent is given the hue of the page as long as the user's shape
// shows no accent. An accent in its fill, its line or its words is enough to leave the panel as it
// was.
TEST_F(Layouts, havePanelsInAHueOfTheirPageUnlessTheUsersThingsShowAccents)
{
    using drawing::Color;
    const Color accent(Color::Accent1), plain(Color::Text1);
    const auto addThing = [&](Deck& made, const QString& what) {
        Shape& thing = made.shape().text("Beans").fill(plain).lastShape();
        thing.lineFormat().setVisible(false);
        thing.textFrame().textRange().font().setColor(plain);
        if (what == "gradient")
            thing.setFill(drawing::Fill::gradient({{accent, 0}, {plain, 1}}));
        else if (what == "line")
            thing.lineFormat().setForeColor(accent);
        else if (what == "words")
            thing.textFrame().textRange().font().setColor(accent);
    };
    for (const QString what : {"plain", "gradient", "line", "words"}) {
        Deck made = deck().slide();
        // The page's band gets the second accent as a plain RGB value. The panel is still expected
        // to name the scheme colour, so the hue has to be found by comparing values and not by a
        // shared name.
        const Color ofPage = Color::fromRgb(Color(Color::Accent2).toRgb(made.on(1).themeAgent().interpreter()));
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 900, 60)->setFill(drawing::Fill::solid(ofPage));
        addThing(made, what);
        Color veil = accent;
        veil.setTransparency(0.8);
        made.shape().fill(veil);
        // Marks the shape added last as a place, so it has to follow the panel directly with no
        // other shape between them.
        makePlace(made, "i", "1");
        ASSERT_EQ(suitPanelsToPage(made.on(1)), S_OK);
        EXPECT_EQ(made.lastShape().fill().color().getScheme(), what == "plain" ? Color::Accent2 : Color::Accent1)
            << what.toStdString();
    }
}

// Three cards in different colours lose their fills and become rows on equal panels. The colours
// are read beforehand and given to the panel that now holds the same words, so the items stay as
// distinct as they were.
TEST_F(Layouts, takeTheColoursThatToldTheUsersCardsApart)
{
    using drawing::Color;
    const std::array colors{Color(Color::Accent1), Color(Color::Accent2), Color(Color::Accent6)};
    const std::array words{"Can a child swallow it?", "Is the paint safe?", "What if it breaks?"};
    Deck made = deck().slide();
    std::vector<Shape*> cards;
    for (size_t number = 0; number < words.size(); ++number)
        cards.push_back(&made.shape().at(40 + 300 * float(number), 100, 280, 80).text(words[number]).lastShape());
    for (size_t number = 0; number < words.size(); ++number)
        cards[number]->setFill(drawing::Fill::solid(colors[number]));
    // Has to be made while the cards still have their fills, which are removed in the loop below.
    const ItemColors items(made.on(1));
    std::vector<Shape*> panels;
    Color veil(Color::Accent1);
    veil.setTransparency(0.8);
    for (size_t number = 0; number < words.size(); ++number) {
        cards[number]->setFill(drawing::Fill(drawing::FillType::None));
        cards[number]->setFrame({100, 100 + 100 * double(number), 600, 80});
        panels.push_back(&made.shape().at(80, 100 + 100 * float(number), 700, 80).fill(veil).lastShape());
        makePlace(made, "i", QString::number(number + 1));
    }
    ASSERT_EQ(items.keep(made.on(1)), S_OK);
    for (size_t number = 0; number < words.size(); ++number) {
        EXPECT_EQ(panels[number]->fill().color().base(), colors[number]);
        // The panel takes the hue of the card but stays as transparent as the design made it, so
        // the words on it remain as readable as planned.
        EXPECT_EQ(panels[number]->fill().color().transparency(), veil.transparency());
    }
}

// The art on the master begins at 300 and the panel reaches from 100 to 600, so the edge of the
// art would show through a tint. There the panel has to become opaque, while on a plain page it
// stays transparent.
TEST_F(Layouts, letNoArtShineThroughTheirPanelsInPatches)
{
    for (const bool hasArt : {false, true}) {
        Garden garden;
        if (hasArt)
            garden.made.presentation()
                .designs()
                .item(1)
                ->master()
                .shapes()
                .addShape("rect", 300, 100, 700, 440)
                ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFE0E0E0)));
        Deck design = templateWithTitle();
        design.shape().lastShape().setFrame({100, 150, 500, 300});
        drawing::Color tint(drawing::Color::Accent1);
        tint.setTransparency(0.8);
        design.lastShape().setFill(drawing::Fill::solid(tint));
        makePlace(design, "i", "1");
        addTextPlace(design, "f", "1", {120, 170, 460, 260});
        const KRecognitionStoreScope inForce(garden.reading);
        ASSERT_EQ(lay(garden.slide(), design,
                      {"a*1", "l_h_a*1_1_1>f*1", "l_h_f*1_1_1>f*1", "l_h_a*1_2_1>f*1", "l_h_f*1_2_1>f*1"}),
                  S_OK);
        const drawing::Color panel = garden.slide().shapes().item("i 1")->fill().color();
        EXPECT_EQ(panel.transparency() > 0, !hasArt);
    }
}

// The colour of the ground changes at 400, within the panel's 100 to 600, so the panel must turn
// opaque. The colour it gets may not fall below 0.8 of the ground's luminance, or it would look
// like a hole in the page.
TEST_F(Layouts, havePanelsOnDarkArtThatAreNoDarkerThanThat)
{
    Deck made = deck().slide();
    const QRgb ground = 0xFF104A60;
    for (const auto& [left, color] : {std::pair(0, ground), {400, 0xFF1C5A72}})
        made.on(1)
            .layout()
            ->shapes()
            .addShape("rect", float(left), 0, 960, 540)
            ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
    drawing::Color tint(drawing::Color::Accent1);
    tint.setTransparency(0.82);
    made.shape().at(100, 150, 500, 300).fill(tint);
    makePlace(made, "i", "1");
    ASSERT_EQ(calmPanelsOverArt(made.on(1)), S_OK);
    const drawing::Color panel = made.lastShape().fill().color();
    EXPECT_EQ(panel.transparency(), 0);
    EXPECT_GT(drawing::relativeLuminance(panel.toRgb(made.on(1).themeAgent().interpreter())),
              0.8 * drawing::relativeLuminance(ground));
}

// Without its transparency this tint is very dark, with a lightness of 45 out of 255. Mixed at 18
// percent into the first blue of the ground it comes to about 124. A result above 100 shows that
// the panel took the mixed colour and not the bare one.
TEST_F(Layouts, haveATintInADeepColourStayOneOnLighterArt)
{
    Deck made = deck().slide();
    for (const auto& [left, color] : {std::pair(0, 0xFF5A8AC0), {400, 0xFF6494CA}})
        made.on(1)
            .layout()
            ->shapes()
            .addShape("rect", float(left), 0, 960, 540)
            ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
    drawing::Color tint = drawing::Color::fromRgb(0xFF10204A);
    tint.setTransparency(0.82);
    made.shape().at(100, 150, 500, 300).fill(tint);
    makePlace(made, "i", "1");
    ASSERT_EQ(calmPanelsOverArt(made.on(1)), S_OK);
    const drawing::Color panel = made.lastShape().fill().color();
    EXPECT_EQ(panel.transparency(), 0);
    EXPECT_GT(QColor(panel.toRgb()).lightness(), 100);
}

// The second line has its text at 880 and its mark 440 before that, at 440, while the plain line
// above begins at 0. Moving the text to 440 puts the mark at 440 - 440 = 0, right below the start
// of the plain line.
TEST_F(Layouts, beginSubpointsWhereThePlainLineAboveThemDoes)
{
    Deck made = deck().slide().textBox("Oak for the ribs\rGreen oak");
    Shape& shape = made.lastShape();
    const text::TextBody& body = *shape.drawing().textBody();
    std::vector<UnitParagraph> paragraphs;
    TextLook formats;
    for (const int number : {0, 1}) {
        const text::TextSpan span = body.paragraph(number);
        text::PropertySet format = body.paragraphProperties(span.start);
        if (number == 1) {
            format.setBulletKind(BulletCharacter);
            format.setLevel(1);
            format.set(text::LeftIndent, 880);
            format.set(text::FirstLineIndent, -440);
        }
        // Both lists run in step: entry n of each describes the same paragraph. keepOwnList()
        // writes its result into formats, so they must have the same length and order. Here
        // paragraphs count from 0, unlike those of a TextRange.
        paragraphs.push_back({&shape, {span}, format});
        formats.push_back({format, body.runProperties(span.start)});
    }
    keepOwnList(formats, paragraphs, shape);
    EXPECT_EQ(formats[1].paragraph.get(text::LeftIndent), 440);
}

// One line with a dash becomes two paragraphs that both inherit its 10 points before and after.
// Between the halves that air would add up and part what was one line, so it has to be zero on the
// two sides that meet.
TEST_F(Layouts, keepTheTwoPartsOfALineCloseTogether)
{
    Deck made = deck().slide().textBox("March - we dig\r\rMay - we sow");
    Shape& shape = made.lastShape();
    const text::TextBody& body = *shape.drawing().textBody();
    text::PropertySet air(text::PropertySet::Kind::Paragraph);
    air.setSpacing(text::SpaceBefore, {10, false});
    air.setSpacing(text::SpaceAfter, {10, false});
    shape.drawing().textBody()->apply(air, 0, body.length());
    for (const char* line : {"March - we dig", "May - we sow"}) {
        const int start = body.text().indexOf(line), gap = QString(line).indexOf(" - ");
        const int end = start + int(qstrlen(line));
        std::vector<UnitParagraph> paragraphs;
        TextLook formats;
        // A span is a start and a length, and the 3 skips the dash with its spaces. For "March -
        // we dig" the gap is at 5, so the spans are the 5 letters of "March" and the 14 - 5 - 3 =
        // 6 letters of "we dig".
        for (const text::TextSpan span : {text::TextSpan{start, gap}, {start + gap + 3, end - start - gap - 3}}) {
            paragraphs.push_back({&shape, {span}, body.paragraphProperties(start)});
            formats.push_back({body.paragraphProperties(start), body.runProperties(start)});
        }
        keepOwnList(formats, paragraphs, shape);
        EXPECT_EQ(formats[0].paragraph.spacing(text::SpaceAfter).value, 0) << line;
        EXPECT_EQ(formats[1].paragraph.spacing(text::SpaceBefore).value, 0) << line;
    }
}

// The heading's place is 27 points high and made for 18-point letters. Without margins it is just
// high enough for a line of 22, so the heading can match its points without being scaled down,
// which the font scale of 1 confirms.
TEST_F(Layouts, haveHeadingsAsLargeAsTheirPointsInPlacesMadeForSmallerOnes)
{
    Deck made = deck().slide();
    const auto add = [&](const char* type, const QRectF& frame, const char* words, float size) {
        Shape& place = addTextPlace(made, type, "1_1_1", frame, words).lastShape();
        place.fillFormat().setVisible(false);
        place.textFrame().setMargins(0, 0, 0, 0);
        place.textFrame().textRange().font().setSize(size);
        return place.textFrame().body();
    };
    const text::TextBody* heading = add("l_h_a", {40, 150, 400, 27}, "Spring", 18);
    add("l_h_f", {40, 185, 400, 200}, "Sow the beans", 22);
    ASSERT_EQ(growHeadedTexts(made.on(1), 22 * 20), S_OK);
    EXPECT_EQ(heading->runProperties(0).size(), 22 * 20);
    EXPECT_EQ(heading->shownFontScale(), 1);
}

// At 22 points the heading needs two lines, which are higher than its place of 34 points. The
// place has to grow downwards and the text below has to make way.
TEST_F(Layouts, haveHeadingsOfTwoLinesAsLargeAsTheTextsThatGiveThemRoom)
{
    Deck made = deck().slide();
    const auto add = [&](const char* type, const QRectF& frame, const QString& words, float size) {
        Shape& place = addTextPlace(made, type, "1_1_1", frame, words).lastShape();
        place.fillFormat().setVisible(false);
        place.textFrame().setMargins(0, 0, 0, 0);
        place.textFrame().textRange().font().setSize(size);
        return place.textFrame().body();
    };
    const text::TextBody* heading =
        add("l_h_a", {40, 150, 400, 34}, "Before the frost ends we dig all the beds again", 14);
    const text::TextBody* text = add("l_h_f", {40, 190, 400, 200}, "Sow the beans", 22);
    ASSERT_EQ(raiseHeadings(made.on(1), 22 * 20), S_OK);
    EXPECT_EQ(heading->runProperties(0).size(), 22 * 20);
    EXPECT_EQ(heading->shownFontScale(), 1);
    EXPECT_EQ(text->runProperties(0).size(), 22 * 20);
    // The text began at 190, 6 points below the heading's place. This makes sure that the grown
    // heading does not run into it, while the checks above show that neither text paid with its
    // size.
    EXPECT_LE(heading->owner().api().frame().bottom(), text->owner().api().frame().top());
}

// The band covers the first 200 points of the page. A panel from 100 to 600 lies across its edge,
// and one from 300 on stays clear of it. Each panel is removed after its check so that the next
// one is judged alone.
TEST_F(Layouts, areRefusedWhereAPanelLiesAcrossABandOfThePage)
{
    Deck made = deck().slide();
    made.on(1)
        .layout()
        ->shapes()
        .addShape("rect", 0, 0, 200, 540)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFC00020)));
    for (const float left : {100.0F, 300.0F}) {
        made.shape().lastShape().setFrame({left, 150, 500, 300});
        makePlace(made, "i", "1");
        EXPECT_EQ(hasPanelAcrossBand(made.on(1)), left < 200);
        made.lastShape().remove();
    }
}

// The panels stay on the slide, unlike in the test before. The first, from 150 to 280, leaves no
// gap between panels. With the second from 300 on, a strip of 20 points remains between them in
// which the drawing shows from 400 to 800.
TEST_F(Layouts, areRefusedWhereScrapsOfADrawingShowBetweenPanels)
{
    Deck made = deck().slide();
    made.on(1)
        .layout()
        ->shapes()
        .addShape("rect", 400, 100, 560, 440)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFE6E7E8)));
    for (const float top : {150.0F, 300.0F}) {
        made.shape().lastShape().setFrame({100, top, 700, 130});
        makePlace(made, "i", "1");
        EXPECT_EQ(hasScrapsBetweenPanels(made.on(1)), top > 150);
    }
}

// The second card holds five lines and the first a single word, yet both must end up equally high.
// With the area ending at 320, where the lower card ends already, there is nothing to gain. With
// 500 there is room, and the cards take as much of it as the fullest one needs.
TEST_F(Layouts, growTheirCardsTogetherForTheFullestOne)
{
    for (const double bottom : {320, 500}) {
        Deck made = deck().slide();
        for (const float top : {100.0F, 220.0F}) {
            made.shape().lastShape().setFrame({100, top, 400, 100});
            makePlace(made, "l_h_i", "1_1_1");
            addTextPlace(made, "l_h_f", "1_1_1", {110, top + 5, 380, 90},
                         top > 100 ? "Beans\rPeas\rCorn\rLeek\rKale" : "Oak");
            // Keeps the text frame from fitting itself to its words, so the heights measured below
            // come from giveCardsAir() alone.
            made.lastShape().textFrame().setAutoSize(FitNone);
        }
        ASSERT_EQ(giveCardsAir(made.on(1), rectPointsToTwips({100, 100, 400, bottom - 100}), usualTextSize(made.on(1))),
                  S_OK);
        // Cards and texts were added in turn, so shapes 1 and 3 are the cards, and 2 and 4 their
        // texts.
        const double first = made.shape(1, 1).frame().height(), second = made.shape(1, 3).frame().height();
        EXPECT_NEAR(first, second, 0.1);
        EXPECT_EQ(first > 101, bottom > 320);
        EXPECT_LT(first, 140) << "no higher than its five lines need";
    }
}

// Nine lines of 10 points need more than the 90 points of their place, and the area ends with the
// card, so it cannot grow. The words already have the size passed as the usual one, 10 * 20, and
// must not shrink further to fit.
TEST_F(Layouts, leaveWordsThatAreAsSmallAsAnyInACardTooFullForThem)
{
    Deck made = deck().slide().shape().at(100, 100, 400, 100);
    makePlace(made, "l_h_i", "1_1_1");
    addTextPlace(made, "l_h_f", "1_1_1", {110, 105, 380, 90}, QString("Beans\r").repeated(8) + "Kale");
    made.lastShape().textFrame().setAutoSize(FitNone);
    const Font words = made.lastShape().textFrame().textRange().font();
    // A copy is needed to write, since words is const. Both refer to the same text, so the size
    // set here is what words.size() reads later.
    Font(words).setSize(10);
    ASSERT_EQ(giveCardsAir(made.on(1), rectPointsToTwips({100, 100, 400, 100}), 10 * 20), S_OK);
    EXPECT_EQ(words.size(), 10);
}

// The larger picture keeps its proportions and costs nothing. The title then narrows from 860 to
// 500 and breaks. The last check just asks for some loss and leaves open which one, as several
// could be named.
TEST_F(Layouts, areRefusedWhereTheHeadlineOfAPictureBreaks)
{
    Deck made = deck().slide().textBox("Our garden in the long dry summer of the year").at(60, 40, 860, 60);
    made.lastShape().textFrame().textRange().font().setSize(32);
    made.picture(plainImage(Qt::darkGreen)).at(60, 160, 400, 250);
    const Arrangement before(made.on(1));
    made.lastShape().setFrame({60, 160, 500, 312});
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
    made.shape(1, 1).setWidth(500);
    EXPECT_NE(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
}

// The design has a window from 500 to 800 across and 150 to 350 down. The picture may grow within
// it, to 780 and 340, but not beyond it, to 850 and 450. Both sizes are compared with the same
// first record.
TEST_F(Layouts, areRefusedWhereAPictureGrowsOutOfTheWindowOfItsDesign)
{
    Deck made = deck().slide();
    ASSERT_TRUE(made.on(1).parentPage()->shapes().addShape("rect", 500, 150, 300, 200));
    label(made, "Our garden", 60, 40, 800, 40);
    label(made, "Beans", 60, 200, 200);
    made.picture(plainImage(Qt::darkGreen)).at(520, 170, 200, 140);
    const Arrangement before(made.on(1));
    made.lastShape().setFrame({520, 170, 260, 170});
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
    made.lastShape().setFrame({450, 170, 400, 280});
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "frames");
}
