/*
 * Checks what becomes of the words, pictures and drawings of a cover, and in two cases of other
 * slides, when a deck takes a theme. The tests build a deck or take the sample talk, open it from
 * its bytes, let change() apply one or more themes and then look at the result. Drawn pieces share
 * a name such as "Part" or "Sketch", so that counting the name afterwards shows whether a drawing
 * stayed whole. Texts, frames, contrast and whole paintings are compared where a count would say
 * too little.
 */
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/document/slides/readable/textreader.h"
#include "zenpando/theme/oneclick/apply/themed_talks_test.h"

#include "host/text/textstyle.h"

TEST_F(ApplyTheme, furtherLinesOfACoverKeepTheirOrder)
{
    const Deck made = deckFrom(slidesOfTalk({Cover}));
    // The boxes are added from the lowest to the highest, at 500, 470 and 370, so an order of
    // creation would give the reverse of what is expected. Two of them have the same words, which
    // must not be merged into one line.
    Shapes& shapes = made.on(Cover).shapes();
    shapes.addTextBox(54, 500, 400, 30)->textFrame().textRange().setText("Town hall");
    shapes.addTextBox(54, 470, 400, 30)->textFrame().textRange().setText("Third edition");
    shapes.addTextBox(54, 370, 400, 30)->textFrame().textRange().setText("Third edition");
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    // One place may take several boxes as paragraphs, so the places are split into lines before
    // the order is compared. Just the first line and the last two are checked, as the talk's own
    // lines may stand between them.
    QStringList lines;
    for (const Shape* shape : placesBelowTitle(deck.on(Cover)))
        lines += shape->textFrame().textRange().text().split('\r');
    EXPECT_EQ(lines.value(0), "Third edition");
    EXPECT_EQ(lines.mid(lines.size() - 2), QStringList({"Third edition", "Town hall"}))
        << qPrintable(lines.join(" | "));
}

TEST_F(ApplyTheme, theTitleOfACoverRisesForManyNames)
{
    const Deck made = deckFrom(slidesOfTalk({Cover}));
    const TextFrame place = placesBelowTitle(made.on(Cover)).front()->textFrame();
    // Ten paragraphs, two of them empty, are more than a place below a title usually has to hold.
    place.textRange().setText("Led by Ada\r\rThe team\r\rBea\rCleo\rDan\rEve\rFinn\rGus");
    place.textRange().font().setSize(20);
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    const text::TextBody& text = *placesBelowTitle(deck.on(Cover)).front()->drawing().textBody();
    // The size is multiplied by the scale at which the frame shows it. A text that keeps its
    // nominal size but is shrunk to fit would fail here, and the next check rules out lines that
    // are pressed together instead.
    EXPECT_GE(text.runProperties(text.text().indexOf("Gus")).size() * text.shownFontScale(), 17 * 20);
    EXPECT_LT(text.frameStyle().lineReduction, 0.1);
}

TEST_F(ApplyTheme, aCoverWithAPhotoKeepsItsArrangementUnderOneThemeAfterTheOther)
{
    // The whole talk is read here, because slidesOfTalk() would take the photo off the cover.
    const Deck deck = open(readFile(sampleTalk()));
    // The picture is looked up anew at each call, so that no pointer to a shape has to outlive a
    // change of theme.
    const auto picture = [&] {
        const ShapeRange shapes = deck.on(Cover).shapes().range();
        return (*std::ranges::find_if(shapes, [](Shape* one) { return one->drawing().isPicture(); }))->frame();
    };
    const QRectF place = picture();
    const QImage before = deck.painted(Cover);

    ASSERT_EQ(change(deck, FirstTheme), "success");
    const QImage first = deck.painted(Cover);
    EXPECT_EQ(picture(), place);
    EXPECT_TRUE(first != before);
    ASSERT_EQ(change(deck, FirstTheme + 2), "success");
    EXPECT_EQ(picture(), place);
    ASSERT_EQ(change(deck, FirstTheme), "success");

    // The first theme comes back after another one. An equal painting shows that the second theme
    // left nothing visible behind.
    EXPECT_TRUE(deck.painted(Cover) == first);
}

TEST_F(ApplyTheme, darkWordsOfACoverThatKeepsItsArrangementAreReadableUnderOneDarkThemeAfterTheOther)
{
    Deck made = ::deck().slide(LayoutBlank).textBox("Clay holds water").at(60, 200, 300, 60);
    // A fixed colour with 38 in each channel, nearly black. It doesn't follow the theme by itself,
    // so on a dark ground the change has to see to it.
    made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromRgb(0xFF262626));
    // The picture belongs to the layout, not to the slide. It covers 480 to 960 across, while the
    // words end at 360.
    made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(photo()), {480, 0, 480, 540});
    const Deck deck = open(made.saved());
    // The second theme starts from what the first one made of the slide, not from the dark words
    // of the beginning.
    for (const int theme : {FirstTheme + 2, FirstTheme + 14}) {
        ASSERT_EQ(change(deck, theme), "success");
        const BEAUTIFYDOCUMENT::readable::TextReader reader(deck.on(1));
        ASSERT_EQ(reader.runs().size(), 1);
        EXPECT_GE(contrastOf(reader.runs().front(), reader.theme()), 4.5) << theme;
    }
}

TEST_F(ApplyTheme, ornamentsGiveWayToThePhotoOfAnEndThatKeepsItsArrangement)
{
    constexpr int themeWithWaves = FirstTheme + 9; // in the corner
    Deck made = ::deck().slide(LayoutTitle).slide(LayoutObject).slide(LayoutObject);
    for (const int number : {1, 2, 3})
        for (Shape* shape : made.on(number).shapes().range())
            shape->textFrame().textRange().setText("Clay holds water for longer than sand does");
    // The last slide has no places of a layout, just a coloured panel on the left, a large mark on
    // it, a line of text and a photo near the lower right corner, from 780 to 910 across and 400
    // to 528 down.
    made.slide(LayoutBlank).shape().at(0, 0, 350, 540).fill(drawing::Color::fromRgb(0xFF2354FF));
    made.textBox("?").at(60, 140, 230, 250).lastShape().textFrame().textRange().font().setSize(180);
    made.textBox("Your turn").at(400, 150, 400, 50).picture(photo()).at(780, 400, 130, 128);
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, themeWithWaves), "success");

    // The tag is asserted first: without it the slide took another path, and the hidden shapes of
    // the master would prove nothing about this one.
    ASSERT_TRUE(deck.on(4).tags().contains(recoloredCopy));
    EXPECT_EQ(deck.on(4).displayMasterShapes(), TriFalse);
}

TEST_F(ApplyTheme, linesOfOneBoxBelowTheTitleOfACoverStayTogether)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Music sound interpreter");
    // One box with three paragraphs. The first place below the title must hold them all, with the
    // breaks between them, so none may move to another place.
    made.shape(1, 2).textFrame().textRange().setText("Presented by Ann Lee\rTeam 6\rNovember 29, 2011");
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    const std::vector<Shape*> places = placesBelowTitle(deck.on(1));
    ASSERT_FALSE(places.empty());
    EXPECT_EQ(places.front()->textFrame().textRange().text(), "Presented by Ann Lee\rTeam 6\rNovember 29, 2011");
}

TEST_F(ApplyTheme, aDrawingOfManyShapesStaysOnACoverAndAPatternGoes)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Music sound interpreter");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
    for (int i = 0; i < 16; ++i) {
        const float step = float(i);
        // The parts differ in place, size and colour: the first is 60 by 40 at (560, 150), the
        // last 150 by 115 at (710, 270).
        made.shape("Part").at(560 + 10 * step, 150 + 8 * step, 60 + 6 * step, 40 + 5 * step).fill(accent(1 + i % 6));
        // Sixteen equal dots in one straight row from 40 to 228 make the pattern that has to go.
        made.shape("Dot").at(40 + 12 * step, 500, 8, 8).fill(accent(1));
        made.shape("Ray").at(100 + 5 * step, 280, 4, 30).fill(accent(1));
    }
    // The lamp: its picture spans 200 to 290 down, the rays begin at 280 and so overlap it, and
    // the wire runs from 20 above the slide to 205, just into the picture.
    made.picture(plainImage(Qt::yellow, 90, 90)).at(95, 200, 90, 90);
    made.shape("Wire").at(139, -20, 2, 225).fill(accent(1));
    made.shape("Sign").at(400, 300, 90, 90).fill(accent(1)).textBox("!").at(420, 320, 50, 50);
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    const ShapeRange shapes = deck.on(1).shapes().range();
    EXPECT_EQ(std::ranges::count(shapes, QString("Part"), &Shape::name), 16);
    EXPECT_EQ(std::ranges::count(shapes, QString("Dot"), &Shape::name), 0);
    EXPECT_EQ(std::ranges::count(shapes, QString("Sign"), &Shape::name), 1) << "its mark can't stand alone";
    EXPECT_EQ(std::ranges::count(shapes, QString("Ray"), &Shape::name), 16) << "they shine around a picture";
    const auto wire = std::ranges::find(shapes, QString("Wire"), &Shape::name);
    ASSERT_NE(wire, shapes.end());
    EXPECT_NE((*wire)->left(), 139) << "the title stands there";
    EXPECT_LE((*wire)->top(), 0) << "the lamp hangs from the edge";
    for (Shape* shape : shapes)
        EXPECT_FALSE(shape->tags().contains(TagKey::usersDrawing));
}

TEST_F(ApplyTheme, aSketchOfAFewShapesStaysWholeBesideTheWordsOfACover)
{
    // The sketch comes without a label, with the label as the text of its largest shape, and with
    // the label in a box of its own.
    const struct {
        QString label;
        bool hasOwnBox;
    } cases[] = {{"", false}, {"Hillcrest", false}, {"Hillcrest", true}};
    for (const auto& [label, hasOwnBox] : cases) {
        Deck made = ::deck().slide(LayoutTitle);
        made.shape(1, 1).textFrame().textRange().setText("Pitch like you mean it");
        made.shape(1, 1).setFrame({60, 120, 560, 180});
        made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
        made.shape(1, 2).setFrame({60, 330, 560, 80});
        // The title and the name end at 620 and the sketch begins at 700, so the drawing stands
        // clear of the words.
        Shape& tank = *made.on(1).shapes().addShape("can", 700, 130, 180, 180);
        tank.setName("Sketch");
        if (hasOwnBox)
            made.textBox(label).at(720, 200, 140, 40).lastShape().setName("Sketch");
        else if (!label.isEmpty())
            tank.textFrame().textRange().setText(label);
        made.shape("Sketch").at(755, 300, 70, 46).fill(accent(2));
        made.shape("Sketch").at(762, 356, 56, 14).fill(accent(2));
        const Deck deck = open(made.saved());

        ASSERT_EQ(change(deck, FirstTheme), "success");

        // The can and the two shapes below it make three; the label's own box, where there is one,
        // is the fourth.
        EXPECT_EQ(std::ranges::count(deck.on(1).shapes().range(), QString("Sketch"), &Shape::name), 3 + hasOwnBox);
    }
}

// Falling bars in a case, with a year on each.
TEST_F(ApplyTheme, aDrawingOfPlainBoxesWithWordsOnThemStaysOnACover)
{
    for (const bool haveOwnBoxes : {true, false}) {
        Deck made = ::deck().slide(LayoutTitle);
        made.shape(1, 1).textFrame().textRange().setText("How batteries age");
        made.shape(1, 1).setFrame({60, 70, 800, 90});
        made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
        made.shape(1, 2).setFrame({60, 170, 800, 50});
        made.shape("Part").at(60, 290, 700, 170).fill(accent(1));
        for (int bar = 0; bar < 4; ++bar) {
            // The bars start lower one by one, at 300, 312, 324 and 336, and all end at 450,
            // inside the case that reaches from 290 to 460.
            const float left = 70 + 170 * float(bar), top = 300 + 12 * float(bar);
            made.shape("Part").at(left, top, 160, 450 - top).fill(accent(2 + bar));
            if (haveOwnBoxes)
                made.textBox("Year " + QString::number(bar)).at(left, 410, 160, 30).lastShape().setName("Part");
            else
                made.lastShape().textFrame().textRange().setText("Year " + QString::number(bar));
        }
        const Deck deck = open(made.saved());

        ASSERT_EQ(change(deck, FirstTheme), "success");

        // The case and four bars make five, and four boxes with years bring them to nine.
        EXPECT_EQ(std::ranges::count(deck.on(1).shapes().range(), QString("Part"), &Shape::name), haveOwnBoxes ? 9 : 5);
    }
}

TEST_F(ApplyTheme, aRowOfLikeBoxesWithWordsStaysOnACover)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Three offers for our roof");
    made.shape(1, 2).textFrame().textRange().setText("Owners' meeting");
    for (int box = 0; box < 3; ++box) {
        // The boxes start at 72, 349 and 626 and are 261 wide, which leaves equal gaps of 16
        // between them.
        made.shape("Offer").at(72 + 277 * float(box), 425, 261, 54).fill(accent(1 + box));
        made.lastShape().textFrame().textRange().setText("Offer " + QString::number(box));
    }
    const Deck deck = open(made.saved());

    // The second round changes a slide that already has a theme, so the row must be recognised
    // there again.
    for (const int theme : {FirstTheme, FirstTheme + 2}) {
        ASSERT_EQ(change(deck, theme), "success");
        EXPECT_EQ(std::ranges::count(deck.on(1).shapes().range(), QString("Offer"), &Shape::name), 3);
    }
}

// A lamp. The name ends in the empty corner beside its foot when that is wide.
TEST_F(ApplyTheme, aTallSketchAndOneWithANameInItsCornerStayOnACover)
{
    for (const float foot : {60, 230}) {
        Deck made = ::deck().slide(LayoutTitle);
        made.shape(1, 1).textFrame().textRange().setText("Our new signals");
        made.shape(1, 1).setFrame({60, 120, 560, 180});
        made.shape(1, 2).textFrame().textRange().setText("Ann Lee");
        made.shape(1, 2).setFrame({460, 310, 500, 60});
        made.shape("Sketch").at(800, 100, 60, 200).fill(accent(2));
        made.shape("Sketch").at(825, 300, 10, 200).fill(accent(3));
        made.on(1).shapes().addShape("ellipse", 810, 110, 40, 40)->setName("Sketch");
        // The tip stays at 830 whatever the foot: a foot of 60 spans 800 to 860, one of 230 spans
        // 715 to 945. The frame of the name, 460 to 960 across and 310 to 370 down, overlaps the
        // foot's frame in both cases.
        made.on(1).shapes().addShape("triangle", 830 - foot / 2, 300, foot, foot)->setName("Sketch");
        const Deck deck = open(made.saved());

        ASSERT_EQ(change(deck, FirstTheme), "success");

        EXPECT_EQ(std::ranges::count(deck.on(1).shapes().range(), QString("Sketch"), &Shape::name), 4) << foot;
    }
}
