/*
 * Slides with flaws made on purpose are composed, mostly by a design that tidies, and the result
 * is read back and measured. The tests take a sample slide, change its XML through the nodes of
 * the shapes read from it, choose a design among those offered and compare what comes out with
 * what went in. A SlideShape keeps the box and size it was read with while its node leads into the
 * live slide, so shapes read before a change serve as the former state. Limits are mostly ratios
 * or tolerances, since the exact measures depend on fonts and designs.
 */
#include "service/composing/composing_test.h"

#include "service/composing/setting/turns.h"
#include "service/matching/fitting/measure.h"

#include <QPainter>

TEST_F(Composing, aDrawingIsTidiedOnce)
{
    const SlideFile file = sampleSlide(Flow);
    // Only shapes with both words and paint count as steps, which leaves out bare text and the
    // lines between the boxes.
    const auto steps = [](const SlideFile& slide) {
        QVector<SlideShape> boxes;
        for (const SlideShape& shape : readSlide(slide).shapes)
            if (shape.hasText() && shape.isPainted)
                boxes += shape;
        return boxes;
    };
    const SlideShape second = steps(file)[1];
    // The shift of 7 and 4 is far above the tolerance of 0.1 below, so a box that stays where it
    // was put is noticed. The struct second still holds the box and size from before.
    setBox(second.node, second.box.translated(7, 4));

    const Design* tidying = tidyingOf(file);
    const SlideFile result = composed(file, tidying);
    expectKept(file, result);
    const QVector<SlideShape> boxes = steps(result);
    ASSERT_EQ(boxes.size(), steps(file).size());
    // The first box sets the height of the row, and the first two set the distance between
    // neighbours. For i = 1 that distance is compared with itself, so it tells something from the
    // third box on.
    for (int i = 1; i < boxes.size(); ++i) {
        EXPECT_NEAR(boxes[i].box.center().y(), boxes[0].box.center().y(), 0.1);
        EXPECT_NEAR(boxes[i].box.left() - boxes[i - 1].box.left(), boxes[1].box.left() - boxes[0].box.left(), 0.1);
        EXPECT_GT(boxes[i].size(), second.size());
        EXPECT_GT(boxes[i].box.height(), 1.1 * second.box.height()) << "there is no room beside them, but below";
    }
    // The lines have to follow their boxes: their middles lie at the height of the boxes' middles.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.kind == Kind::Line)
            EXPECT_NEAR(shape.box.center().y(), boxes[0].box.center().y(), 0.1);
    // The same design finds nothing more to do on its own result, so a second run can't make the
    // letters grow again.
    EXPECT_EQ(workOn(result, tidying).outcome, Work::Refused);

    // Who edits it, or has drawn it so, gets it back as it is, without an ornament.
    const auto withoutMark = [](SlideFile slide) {
        // Without its tags the slide is no longer refused as it was just now, and goes through the
        // whole composing once more.
        slide.setTags(slide.shapeTree().parent(), {});
        return slide;
    };
    const SlideFile again = composed(withoutMark(result), tidying);
    // Box and size are compared exactly, not nearly: a slide that is already tidy must not drift
    // by a little with each run.
    EXPECT_EQ(steps(again)[1].box, boxes[1].box);
    EXPECT_EQ(steps(again)[1].size(), boxes[1].size());
    EXPECT_EQ(readSlide(again).shapes.size(), readSlide(result).shapes.size());

    // Where there is no room beside it the card that holds it becomes a band.
    const QVector<SlideShape> drawn = steps(file);
    // The outer boxes go to 4 from the page's edges: one that began at 60 is moved by 4 - 60 =
    // -56. That leaves no space for a card's margin at the sides.
    setBox(drawn.first().node, drawn.first().box.translated(4 - drawn.first().box.left(), 0));
    setBox(drawn.last().node, drawn.last().box.translated(file.size().width() - 4 - drawn.last().box.right(), 0));
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F0C090") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The background has to stand before the shape tree in its parent, but was appended behind it,
    // so the last child is moved to the front.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
    // A band is told from a card by its width alone, which is exactly that of the page.
    EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](auto& shape) {
        return shape.unitType == "i" && shape.box.width() == result.size().width();
    }));
}

TEST_F(Composing, aDrawingGrowsInAFrameThatNobodySees)
{
    const SlideFile file = sampleSlide(Flow);
    // The first shape is left out and keeps its place and size.
    for (const SlideShape& shape : readSlide(file).shapes.mid(1)) { // a small drawing
        const QPointF middle(480, 300);
        const QRectF box = shape.box.translated(-middle);
        // All is drawn together towards the middle by 0.6, gaps included, so the proportions stay.
        // A box that begins at 100 and is 200 wide then begins at 480 - 0.6 * 380 = 252 and is 120
        // wide.
        setBox(shape.node, QRectF(middle + box.topLeft() * 0.6, box.size() * 0.6));
    }
    const Design* tidying = tidyingOf(file);
    const QString first = "Apply online";
    // This width is what the drawing reaches without a frame. It is taken before the frame is
    // added and is the measure for the second run.
    const double alone = shapeSaying(composed(file, tidying), first).box.width();
    EXPECT_GT(alone, 1.2 * shapeSaying(file, first).box.width());

    // The frame begins as a copy of a step and so has the step's id too; it needs one of its own
    // to be found again in the result.
    pugi::xml_node frame = file.shapeTree().append_copy(shapeSaying(file, first).node);
    set(frame.child("p:nvSpPr").child("p:cNvPr"), "id", 100);
    setBox(frame, {60, 120, 840, 370});
    // Without words it is no step, and the search for the step's text can't find it instead.
    frame.remove_child("p:txBody");
    pugi::xml_node look = frame.child("p:spPr");
    for (const char* part : {"a:solidFill", "a:ln"})
        look.remove_child(part);
    // The fill goes in before the line, as the order of elements in shape properties demands. With
    // no fill and a line in the colour of the ground nothing of the frame is to be seen.
    appendMarkup(look, "<a:noFill/>");
    appendMarkup(look, "<a:ln><a:solidFill>" + colorMarkup("bg1") + "</a:solidFill></a:ln>");
    const SlideFile result = composed(file, tidying);
    // The frame around the drawing would hold it back if it counted as a border; the step has to
    // become as wide as without it.
    EXPECT_NEAR(shapeSaying(result, first).box.width(), alone, 1);
    // The frame stays in the slide, but its line is taken away, so that it doesn't show up on
    // another ground.
    EXPECT_TRUE(findShape(result.shapeTree(), 100).child("p:spPr").child("a:ln").child("a:noFill"));
}

TEST_F(Composing, emptyBoxesOfAFlowTakeTheDecksColours)
{
    const SlideFile file = sampleSlide(Flow);
    const auto boxesOn = [](const SlideFile& slide) {
        // The filter has to let outlined boxes without a fill pass as well, since the last checks
        // find the empty ones by their index.
        QVector<SlideShape> boxes = readSlide(slide).shapes;
        boxes.erase(std::remove_if(boxes.begin(), boxes.end(),
                                   [](auto& shape) { return !shape.hasText() || !shape.isPainted; }),
                    boxes.end());
        return boxes;
    };
    const auto redraw = [](const SlideShape& box, const QString& outline) {
        pugi::xml_node look = box.node.child("p:spPr");
        for (const char* part : {"a:solidFill", "a:ln"})
            look.remove_child(part);
        appendMarkup(look, "<a:noFill/>");
        appendMarkup(look, "<a:ln><a:solidFill>" + colorMarkup(outline) + "</a:solidFill></a:ln>");
        for (const pugi::xml_node run : descendants(box.node, "a:r")) {
            // All words get the ink of the page's text and 12 points, as sizes are given in
            // hundredths. White words in the result are therefore the design's doing.
            setFill(lettersOf(run), "tx1");
            set(lettersOf(run), "sz", 1200);
        }
    };
    const QVector<SlideShape> drawn = boxesOn(file);
    // The last box is known by its address, which holds because drawn is const and so isn't
    // detached by the loop or by last(). It gets a green outline, the others a black one.
    for (const SlideShape& box : drawn)
        redraw(box, &box == &drawn.last() ? "#00A050" : "#000000");
    const auto fills = [&](const SlideFile& slide) {
        QVector<QColor> fills;
        for (const SlideShape& box : boxesOn(slide))
            fills += Theme(slide).fillOf(box.node);
        return fills;
    };

    const SlideFile result = composed(file, tidyingOf(file));
    const QVector<QColor> painted = fills(result);
    ASSERT_EQ(painted.size(), 4);
    // Black outlines tell nothing, so the boxes that have them share one fill.
    EXPECT_EQ(painted[0], painted[1]);
    EXPECT_EQ(painted[1], painted[2]);
    // The fills are measured against white because white is the ink that the words get on them, as
    // the next check shows.
    for (const QColor& fill : painted)
        EXPECT_GE(contrast(fill, Qt::white), readableContrast) << "a tint is hardly seen";
    EXPECT_EQ(boxesOn(result)[0].lines.first().ink, QColor(Qt::white));
    // The hue comes from the outline #00A050: green 160 is the highest part, red 0 the lowest and
    // blue 80 halfway, which gives 60 * (2 + 80 / 160) = 150.
    EXPECT_NEAR(painted[3].hsvHue(), 150, 5) << "a line's colour tells something";

    // Beside one that the user has filled they stay empty.
    setFill(drawn[1].node.child("p:spPr"), "accent1");
    const QVector<QColor> marked = fills(composed(file, offersFor(file).first()));
    EXPECT_EQ(marked[0].alpha(), 0);
    EXPECT_EQ(marked[2].alpha(), 0);
}

TEST_F(Composing, aTidiedDiagramKeepsItsCardsBelowItsWords)
{
    SlideFile file = sampleSlide(ShortPoints);
    // The second shape makes way for the cards; the headline before it stays.
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    const auto add = [&](int id, const QRectF& box, const TextBoxLook& look, const QString& words, const char* type) {
        appendTextBox(file.shapeTree(), id, "Part", box, look, words);
        // The last digit of the id ties the parts of a card together: 102, 112 and 122 all get the
        // index 1_2_1, and only their types differ.
        file.setTags(applicationPart(findShape(file.shapeTree(), id)),
                     {{"OVO_VQ_UNIT_TYPE", type}, {"OVO_VQ_UNIT_INDEX", QString("1_%1_1").arg(id % 10)}});
    };
    for (const int item : {1, 2, 3}) {
        // The cards begin at 54, 346 and 638. They are 268 wide with gaps of 24, and the last one
        // ends at 906.
        const QRectF card(54 + 292 * (item - 1), 190, 268, 200);
        // The card is appended before its words, since what comes later in the tree is painted
        // above.
        add(100 + item, card, {}, {}, "l_h_i");
        pugi::xml_node properties = findShape(file.shapeTree(), 100 + item).child("p:spPr");
        // A shape can have only one fill, so the empty one goes before the grey one is added.
        properties.remove_child("a:noFill");
        appendMarkup(properties, "<a:solidFill>" + colorMarkup("#E0E0E0") + "</a:solidFill>");
        // Within a card from 190 to 390 the heading takes 270 to 306 and the words below it 308 to
        // 374, both 8 from its sides.
        add(110 + item, card.adjusted(8, 80, -8, -84), {16, "tx1", "ctr", "t", true}, "Members", "l_h_a");
        add(120 + item, card.adjusted(8, 118, -8, -16), {14, "tx1", "ctr"}, "Look after their own beds", "l_h_f");
    }
    const QVector<const Design*> offers = offersFor(file);
    const auto tidying = std::find_if(offers.begin(), offers.end(), [](auto* design) { return design->tidies(); });
    ASSERT_NE(tidying, offers.end());
    const SlideFile result = composed(file, *tidying);
    const auto boxIn = [&](int id) { return boxOf(findShape(result.shapeTree(), id)); };
    // Cards and words are moved by the same design and must not part: both texts have to lie
    // within the card of their own number. The card is widened by 0.1, so that small differences
    // at its edge don't count.
    for (const int item : {1, 2, 3})
        for (const int words : {110, 120})
            EXPECT_TRUE(grown(boxIn(100 + item), 0.1).contains(boxIn(words + item))) << words + item;
}

TEST_F(Composing, textsPlacedByHandShowWhatBelongsTogether)
{
    // Ids are given from 101 on in the order of the boxes. The height decides what a box says: up
    // to 60 it is the short heading, above that it gets the words.
    const auto slideWith = [](const QVector<std::pair<QRectF, TextBoxLook>>& boxes, const QString& words) {
        SlideFile file = sampleSlide(ShortPoints);
        file.shapeTree().remove_child(readSlide(file).shapes[1].node);
        int id = 100;
        for (const auto& [box, look] : boxes)
            appendTextBox(file.shapeTree(), ++id, "Text", box, look, box.height() > 60 ? words : "Growth");
        return file;
    };
    // Designs that also rearrange are passed over, as the places of the texts are what is looked
    // at here. If none is left the exception ends the test with a reason, instead of a null design
    // being used.
    const auto tidyingFor = [](const SlideFile& file) {
        for (const Design* design : offersFor(file))
            if (design->tidies() && !design->rearranges)
                return design;
        throw std::runtime_error("not tidied");
    };
    const auto tidied = [&](const SlideFile& file) { return composed(file, tidyingFor(file)); };
    const auto cardsOn = [](const SlideFile& file) {
        QVector<SlideShape> cards = readSlide(file).shapes;
        const auto isOther = [&](const SlideShape& shape) { // also what the page gets from edge to edge
            return shape.unitType != "i" || shape.box.width() == file.size().width();
        };
        cards.erase(std::remove_if(cards.begin(), cards.end(), isOther), cards.end());
        return cards;
    };

    // Columns get a card each, and their headings keep their ink.
    QVector<std::pair<QRectF, TextBoxLook>> columns;
    // Headings reach from 200 to 226 and their texts from 234 to 334, so a gap of 8 joins a pair
    // while 120 lie between the columns. That difference shows which texts belong together.
    for (const double left : {80, 380, 680}) {
        columns += {QRectF(left, 200, 180, 26), {20, "tx1", "l", "t", true}};
        columns += {QRectF(left, 234, 180, 100), {16}};
    }
    const SlideFile file = slideWith(columns, "It was larger than in all of the years before, and goes on.");
    const SlideFile result = tidied(file);
    expectKept(file, result);
    const QVector<SlideShape> cards = cardsOn(result);
    ASSERT_EQ(cards.size(), 3);
    for (const SlideShape& card : cards)
        EXPECT_EQ(card.box.size(), cards.first().box.size());
    const SlideShape heading = shapeSaying(result, "Growth");
    EXPECT_EQ(heading.lines.first().ink, shapeSaying(file, "Growth").lines.first().ink);
    EXPECT_EQ(workOn(result, tidyingFor(file)).outcome, Work::Refused) << "there is nothing left to do";

    // They don't stand there empty before their texts come.
    letTakeTurns(file.root(file.slide()), {101, 103, 105}, "fade");
    EXPECT_TRUE(cardsOn(tidied(file)).isEmpty());

    // So does the text behind one that ends in a soft line break.
    const QString words = "It was larger than in all of the years before, and goes on.";
    const SlideFile mixed =
        slideWith({{{80, 200, 180, 130}, {16}}, {{380, 200, 180, 130}, {16}}, {{680, 200, 180, 130}, {16}}}, words);
    for (const int id : {101, 102, 103}) {
        pugi::xml_node text = descendants(findShape(mixed.shapeTree(), id), "a:p").front();
        // The first two boxes get a heading as a paragraph of its own, copied from the text. In
        // the third it shares the paragraph with the text.
        pugi::xml_node heading = id == 103 ? text : text.parent().insert_copy_before(text, text);
        const pugi::xml_node run = heading.insert_copy_before(text.child("a:r"), heading.child("a:r"));
        run.child("a:t").text() = "Growth";
        set(run.child("a:rPr"), "b", 1);
        // In the third box a soft break parts the new run from the words behind it. In the others
        // the copied words are taken out of the new paragraph, so that only the heading is left.
        id == 103 ? heading.insert_child_after("a:br", run) : heading.remove_child(run.next_sibling("a:r"));
    }
    const SlideFile plain = tidied(mixed);
    // The last colour in the box belongs to what stands behind the break. It has to be the ink of
    // the page's text, as the words behind the heading are no part of it.
    EXPECT_STREQ(descendants(findShape(plain.shapeTree(), 103), "a:schemeClr").back().attribute("val").value(), "tx1");

    // One heading gets no ornament.
    EXPECT_TRUE(cardsOn(tidied(slideWith({{QRectF(100, 200, 300, 36), {24, "tx1", "l", "t", true}},
                                          {QRectF(100, 250, 600, 120), {18}}},
                                         "It was larger than in all of the years before, and goes on as it was planned "
                                         "by those who had asked for it.")))
                    .isEmpty());

    // Of a list that is pale but for one row, this one stands on a band.
    QVector<std::pair<QRectF, TextBoxLook>> rows;
    // The row at 220 alone has the full ink. All are 30 high and so say the short word, which is
    // why no other words are handed over.
    for (const double top : {160, 220, 280, 340})
        rows += {QRectF(100, top, 400, 30), {22, top == 220 ? "tx1" : "bg1 -15"}};
    const QVector<SlideShape> bands = cardsOn(tidied(slideWith(rows, {})));
    ASSERT_EQ(bands.size(), 1);
    // The rows begin 60 apart, so a lower band holds one of them and not two.
    EXPECT_LT(bands.first().box.height(), 60);

    // Points in larger letters than the others keep them.
    const SlideFile led = slideWith({{QRectF(100, 150, 600, 200), {20}}}, "What it brings");
    const SlideShape points = shapeSaying(led, "What it brings");
    // Five copies make six points. Only the last is set to 30 points, the others keep their 20.
    for (int i = 0; i < 5; ++i)
        textBodyOf(points.node).append_copy(points.lines.first().paragraph);
    set(textBodyOf(points.node).last_child().child("a:r").child("a:rPr"), "sz", 3000);
    const Design* first = firstThatFits(led, [](auto*) { return true; });
    ASSERT_TRUE(first);
    QVector<double> sizes;
    for (const SlideShape& shape : readSlide(composed(led, first)).shapes)
        for (const SlideLine& line : shape.lines)
            if (line.text == "What it brings")
                sizes += line.size;
    // All six have to be found again, or the comparison of the smallest with the largest would
    // leave one out.
    ASSERT_EQ(sizes.size(), 6);
    std::sort(sizes.begin(), sizes.end());
    // From 30 to 20 is a ratio of 1.5. The design may change both sizes, but at least 1.2 has to
    // remain.
    EXPECT_GE(sizes.last(), 1.2 * sizes.first()) << first->file.toStdString();

    // What begins below the headline's first letter stays there.
    const double left = file.size().width() * 0.1;
    const SlideFile headed = slideWith({{{left, 150, 300, 40}, {32}},
                                        {{left, 190, 500, 70}, {14}},
                                        {{left, 290, 300, 40}, {32}},
                                        {{left, 330, 500, 70}, {14}}},
                                       "It was larger than in all of the years before, and goes on as it was planned.");
    const SlideShape title = readSlide(headed).shapes.first();
    // Headline and texts now share their left edge, and the headline is only half as wide. Its
    // width must not draw the texts to another edge.
    setBox(title.node, {left, title.box.top(), title.box.width() / 2, title.box.height()});
    const SlideShape larger = shapeSaying(tidied(headed), "It was larger");
    EXPECT_GT(larger.size(), 14);
    EXPECT_NEAR(larger.box.left(), left, 2);

    // Words that lie over others get a place of their own, and a word that is wider than its frame becomes smaller.
    const SlideFile parted =
        tidied(slideWith({{QRectF(100, 180, 300, 40), {30}}, {QRectF(100, 200, 600, 120), {18}}}, words));
    // The heading's frame ends at 220 and the words began at 200, within it. They have to come
    // down by at least 5.
    EXPECT_GE(shapeSaying(parted, "It was larger").box.top(), 205);
    const SlideFile broken = slideWith({{QRectF(100, 180, 72, 40), {30}}, {QRectF(100, 300, 600, 120), {18}}}, words);
    // With this element the frame would shrink its letters by itself, and the word would not be
    // too wide for it.
    textBodyOf(findShape(broken.shapeTree(), 101)).child("a:bodyPr").remove_child("a:normAutofit");
    const SlideShape word = shapeSaying(tidied(broken), "Growth");
    // The frame gave 72 / 30 = 2.4 of width for each point of size, and now has to give more than
    // 2.52. In a frame still 72 wide the letters would be smaller than 28.6.
    EXPECT_GT(word.box.width() / word.size(), 1.05 * 72 / 30);

    // Letters that grow keep a margin to the page's edge.
    const SlideFile grown = tidied(slideWith({{QRectF(540, 200, 370, 100), {14}}},
                                             "It was larger than in all of the years before, and goes on as it was "
                                             "planned by those who had asked for it in the first place."));
    // The text reached from 540 to 910. On a page 960 wide its frame has to end before 931,
    // however much the letters grow.
    const SlideShape text = shapeSaying(grown, "It was larger");
    EXPECT_GT(text.size(), 14);
    EXPECT_LT(text.box.right(), 0.97 * grown.size().width());
}

TEST_F(Composing, whatStoodOnAStripOfTheFormerLookCanStillBeRead)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // A dark strip runs across the foot of the page, and the white number added next is readable
    // only because it lies on it.
    appendTextBox(file.shapeTree(), 100, "Strip", {0, 490, 960, 50}, {12}, " ");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#203040");
    appendTextBox(file.shapeTree(), 101, "Number", {60, 500, 60, 30}, {18, "#FFFFFF"}, "12");
    const Design* design = firstThatFits(file, [](auto* one) { return !one->own; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    // The strip goes with the former look, so the number now stands on the new page. White would
    // be lost on a light one; hence its ink is measured against the new ground.
    EXPECT_FALSE(findShape(result.shapeTree(), 100));
    EXPECT_GE(contrast(shapeSaying(result, "12").lines.first().ink, Theme(result).color("bg1")), readableContrast);
}

TEST_F(Composing, aTextThatEntersLaterBringsItsPanelAlong)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node slide = file.root(file.slide());
    // The sample's own timing goes first, as a slide can have only one. The new one holds a single
    // entrance, whose target is the body's id.
    slide.remove_child("p:timing");
    appendMarkup(slide, QString(R"(<p:timing><p:tnLst><p:par><p:cTn id="1" presetClass="entr"><p:childTnLst><p:set>)"
                                R"(<p:cBhvr><p:cTn id="2"/><p:tgtEl><p:spTgt spid="%1"/></p:tgtEl></p:cBhvr></p:set>)"
                                R"(</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>)")
                            .arg(bodyOf(file).id));
    EXPECT_FALSE(bodyOf(file).isPainted);
    const SlideFile result = composed(file, offerFor(file, "Plain", "beside"));
    // The panel has to be the body's own fill. The entrance names only the body's id, so a
    // separate shape behind it would stand there empty from the start.
    EXPECT_TRUE(bodyOf(result).isPainted);
    EXPECT_FALSE(bodyOf(result).box.intersects(firstOf(result, Kind::Picture).box));
}

TEST_F(Composing, whatIsWrongOnTheSlideIsMended)
{
    const QString words = "It was larger than in all of the years before, and goes on as it was planned by those.";
    const auto tidied = [&](const SlideFile& file) {
        const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
        return design ? composed(file, design) : throw std::runtime_error("not tidied");
    };
    const auto letters = [](const SlideFile& file, int id) { return findShape(file.shapeTree(), id); };
    const auto slideWith = [&](const QVector<std::pair<QRectF, TextBoxLook>>& boxes) {
        // Of the sample the first shape and those without words stay, among them the picture. The
        // boxes get ids from 101 on and all say the same words.
        SlideFile file = sampleSlide(Screenshot);
        for (const SlideShape& shape : readSlide(file).shapes.mid(1))
            if (shape.hasText())
                file.shapeTree().remove_child(shape.node);
        int id = 100;
        for (const auto& [box, look] : boxes)
            appendTextBox(file.shapeTree(), ++id, "Text", box, look, words);
        setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 200});
        return file;
    };
    const auto pictureOn = [](const SlideFile& file) { return firstOf(file, Kind::Picture); };

    // A headline that runs into a picture moves aside.
    const SlideFile cut = slideWith({{{100, 300, 500, 60}, {18}}});
    const SlideShape title = readSlide(cut).shapes.first();
    setBox(title.node, {60, 60, 600, 50});
    // The picture begins 60 before the end of what is seen of the headline, and its height from 20
    // to 200 takes in the headline's 60 to 110.
    setBox(pictureOn(cut).node, {title.seen().right() - 60, 20, 300, 180});
    const SlideFile cleared = tidied(cut);
    EXPECT_LT(readSlide(cleared).shapes.first().box.right(), pictureOn(cleared).box.left() + 8);

    // One that runs over both sides of the page comes back.
    SlideFile wide = slideWith({{{100, 400, 500, 60}, {18}}});
    const pugi::xml_node headline = readSlide(wide).shapes.first().node;
    descendants(headline, "a:t").front().text() = (words + words.left(20)).toUtf8().constData();
    set(lettersOf(descendants(headline, "a:r").front()), "sz", 2400);
    set(textBodyOf(headline).child("a:bodyPr"), "wrap", "none");
    // Without wrapping the long line stays one line, and since it is centred it runs out of its
    // frame on both sides alike.
    setBox(headline, {20, 30, 920, 50});
    pugi::xml_node paragraph = textBodyOf(headline).child("a:p");
    set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "ctr");
    EXPECT_LT(readSlide(tidied(wide)).shapes.first().size(), 24);

    // A word that had its line until another face broke it has it again.
    const SlideFile broken = slideWith({{{100, 420, 300, 58}, {48}}});
    const pugi::xml_node word = letters(broken, 101);
    descendants(word, "a:t").front().text() = "Gardeners";
    // Settings that fit the letters to the frame would hide that the word is too wide, so they are
    // removed.
    textBodyOf(word).child("a:bodyPr").remove_children();
    const double needed = Measure().of("Gardeners", {shapeSaying(broken, "Gardeners").lines.first().face, {}}).width();
    // The word's width is taken for size 1 and multiplied by 48. If that gave 240 the frame would
    // be 228 wide, 5 in a hundred too narrow, so the word breaks.
    setBox(word, {100, 420, 0.95 * needed * 48, 58});
    const SlideFile whole = tidied(broken);
    // The frame no longer wraps, which keeps the word whole whatever face is used to show it.
    EXPECT_STREQ(textBodyOf(letters(whole, 101)).child("a:bodyPr").attribute("wrap").value(), "none");

    // So has the last sign of a line for which its frame was a little too narrow.
    const SlideFile torn = slideWith({{{100, 400, 300, 60}, {30}}});
    const pugi::xml_node last = letters(torn, 101);
    const QString greeting = QString::fromUtf8("\u3054\u3056\u3044\u307E\u3057\u305F");
    descendants(last, "a:t").front().text() = greeting.toUtf8().constData();
    // Six signs as wide as they are high need 6 * 30 = 180 beside the 14.4. The frame leaves 168,
    // so the sixth falls to the next line.
    setBox(last, {100, 400, 14.4 + 5.6 * 30, 60});
    EXPECT_GT(shapeSaying(tidied(torn), greeting).box.width(), 14.4 + 6 * 30);

    // Words behind the lower end of a picture come to light.
    const SlideFile hidden = slideWith({{{100, 290, 500, 80}, {18}}});
    setBox(pictureOn(hidden).node, {100, 140, 400, 165});
    // At the end of the tree the picture is painted over the words, whose frame begins at 290
    // while the picture reaches down to 305.
    hidden.shapeTree().append_move(pictureOn(hidden).node);
    const SlideFile shown = tidied(hidden);
    EXPECT_GE(shapeSaying(shown, words).box.top(), pictureOn(shown).box.bottom() - 1);

    // Of a column nothing becomes smaller alone.
    const SlideFile column =
        slideWith({{{600, 130, 300, 130}, {24}}, {{600, 270, 300, 130}, {24}}, {{600, 410, 300, 150}, {24}}});
    const SlideContent together = readSlide(tidied(column));
    QSet<double> sizes;
    for (const SlideShape& shape : together.shapes)
        if (shape.text() == words) {
            sizes.insert(shape.size());
            EXPECT_LE(shape.box.bottom(), together.size.height());
        }
    // The set holds exact values, so even a slight difference between the sizes would add a second
    // one.
    EXPECT_EQ(sizes.size(), 1);

    // Pale words can be read, unless they step back beside others.
    const auto inkOf = [](const SlideFile& file, int id) {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.id == id)
                return shape.lines.first().ink;
        return QColor();
    };
    const QRectF above{60, 400, 500, 40}, below{60, 460, 500, 40};
    // The pale words stand alone here, so there is nothing beside which they could step back.
    EXPECT_GE(contrast(inkOf(tidied(slideWith({{above, {16, "#BBBBBB"}}})), 101), Qt::white), readableContrast);
    // Beside words of the same size in the usual ink the grey is a choice and stays as it is. At
    // 11 points, in the next case, it has to become readable all the same.
    EXPECT_EQ(inkOf(tidied(slideWith({{above, {16, "#AAAAAA"}}, {below, {16}}})), 101), QColor("#AAAAAA"));
    EXPECT_GE(contrast(inkOf(tidied(slideWith({{above, {11, "#AAAAAA"}}, {below, {16}}})), 101), Qt::white),
              readableContrast);

    const QColor cyan = inkOf(tidied(slideWith({{above, {24, "#00FFFF"}}, {below, {24}}})), 101);
    // Large coloured letters need only be visible, a lower demand than being readable. The hue
    // stays within 10 of cyan, so the colour becomes darker and not another one.
    EXPECT_GE(contrast(cyan, Qt::white), visibleContrast);
    EXPECT_LT(hueDistance(cyan, Qt::cyan), 10);

    // Justified lines have wide gaps in a narrow column.
    const SlideFile justified = slideWith({{{600, 130, 300, 160}, {18}}});
    set(descendants(letters(justified, 101), "a:pPr").front(), "algn", "just");
    EXPECT_STREQ(descendants(letters(tidied(justified), 101), "a:pPr").front().attribute("algn").value(), "l");

    // The picture of a formula's text keeps its form, also below the page.
    const SlideFile formula = slideWith({{{60, 400, 600, 180}, {18}}});
    pugi::xml_node forms = formula.shapeTree().append_child("mc:AlternateContent");
    set(forms, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
    pugi::xml_node newer = forms.append_child("mc:Choice");
    set(newer, "Requires", "a14");
    set(newer, "xmlns:a14", "http://schemas.microsoft.com/office/drawing/2010/main");
    // The newer form gets a copy before the shape itself is moved into the fallback, so both
    // branches hold the same box under the same id.
    newer.append_copy(letters(formula, 101));
    forms.append_child("mc:Fallback").append_move(letters(formula, 101));
    const QRectF kept = shapeSaying(tidied(formula), words).box;
    // The frame ends at 580, below a page 540 high, so it has to change. It may do so only as a
    // whole: 600 to 180 is 3.33, and stretching it would distort the formula.
    EXPECT_NEAR(kept.width() / kept.height(), 600 / 180.0, 0.02);
}

TEST_F(Composing, aChartsTitleThatIsWiderThanItIsWrapped)
{
    const QString words =
        "Most of the gardens in our town grew at a rate of two to three percent in all of these years";
    // The chart is a part of its own that the slide names by a relationship id, so its title isn't
    // found in the slide's tree.
    const auto titleIn = [](const SlideFile& file) {
        const pugi::xml_node chart = descendants(firstOf(file, Kind::Chart).node, "c:chart").front();
        return file.root(file.targetOf(file.slide(), chart.attribute("r:id").value())).child("c:chart");
    };
    const SlideFile file = sampleSlide(Chart);
    setBox(firstOf(file, Kind::Chart).node, {60, 130, 600, 350});
    titleIn(file).remove_child("c:title");
    titleIn(file).remove_child("c:autoTitleDeleted");
    // The title is split into two runs after the word town, at 31 letters, so the wrapping has to
    // cope with a line that goes on from one run into the next.
    const pugi::xml_node title =
        appendMarkup(titleIn(file), "<c:title><c:tx><c:rich><a:bodyPr/><a:p><a:r><a:rPr sz=\"2000\"/><a:t>" +
                                        words.left(31) + "</a:t></a:r><a:r><a:rPr sz=\"2000\"/><a:t>" + words.mid(31) +
                                        "</a:t></a:r></a:p></c:rich></c:tx></c:title>");
    // The title has to be the first child of the chart, but was appended as the last.
    titleIn(file).prepend_move(title);
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    // The lines are real paragraphs, so more than one of them shows that the title was wrapped.
    const std::vector<pugi::xml_node> lines = descendants(titleIn(result).child("c:title"), "a:p");
    EXPECT_GT(lines.size(), 1u);
    QString all;
    for (const pugi::xml_node& line : lines)
        for (const pugi::xml_node run : line.children("a:r"))
            all += run.child("a:t").text().get();
    // Runs are joined without anything between them, so a space lost or added at a break would be
    // noticed.
    EXPECT_EQ(all, words);
}

TEST_F(Composing, lastLinesComeOffTheArtOfACorner)
{
    const SlideFile file = sampleSlide(Screenshot);
    const QSizeF page = readSlide(file).size;
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QString words = "It was larger than in all of the years before, and goes on as it was planned by those. ";
    appendTextBox(file.shapeTree(), 100, "Text", {60, 170, page.width() - 120, 350}, {28}, words.repeated(6).trimmed());
    const pugi::xml_node body = findShape(file.shapeTree(), 100).child("p:txBody");
    // The paragraph's own line spacing would win over the list style, so it goes, and the 90
    // percent set below are what counts.
    body.child("a:p").child("a:pPr").remove_child("a:lnSpc");
    appendMarkup(body.child("a:lstStyle"), R"(<a:lvl1pPr><a:lnSpc><a:spcPct val="90000"/></a:lnSpc></a:lvl1pPr>)");
    constexpr double top = 370; // within the last of seven lines
    // The art stands on the master, so the slide can't move it. It covers the left 200 below 370,
    // and the text, which begins at 60, runs into it.
    appendTextBox(file.root(file.master()).child("p:cSld").child("p:spTree"), 900, "Corner",
                  {0, top, 200, page.height() - top}, {12}, "");
    pugi::xml_node look = findShape(file.root(file.master()).child("p:cSld").child("p:spTree"), 900).child("p:spPr");
    look.remove_child("a:noFill");
    appendMarkup(look, "<a:solidFill>" + colorMarkup("#203040") + "</a:solidFill>");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    // The list style stands before the paragraphs, so the last spacing in the shape is the one
    // that a paragraph was given, if there is any.
    const pugi::xml_node spacing = descendants(findShape(composed(file, tidying).shapeTree(), 100), "a:spcPct").back();
    // Closer lines lift the end of the text off the art.
    EXPECT_LT(spacing.attribute("val").as_int(), 90000);
}

TEST_F(Composing, barsInTheColourOfTheGroundComeToLight)
{
    const SlideFile file = sampleSlide(Chart);
    const auto chartIn = [](const SlideFile& one) {
        const pugi::xml_node chart = descendants(firstOf(one, Kind::Chart).node, "c:chart").front();
        return one.root(one.targetOf(one.slide(), chart.attribute("r:id").value()));
    };
    const std::vector<pugi::xml_node> series = descendants(chartIn(file), "c:ser");
    // Without properties of its own the series takes its colour from the theme.
    pugi::xml_node(series.front()).remove_child("c:spPr");
    // The theme has six accents that are used in turn: index 0 takes accent1, index 5 accent6 and
    // index 6 accent1 again.
    const QString accent = QString("a:accent%1").arg(series.front().child("c:idx").attribute("val").as_int() % 6 + 1);
    pugi::xml_node hidden = descendants(file.root(file.target(file.master(), "theme")), accent.toUtf8()).front();
    hidden.remove_children();
    set(hidden.append_child("a:srgbClr"), "val", "FFFFFF");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    // The fill is read from the series itself, which had none left: the mended colour has to be
    // written there.
    const QColor shown = Theme(result).fillIn(descendants(chartIn(result), "c:ser").front().child("c:spPr"));
    EXPECT_GT(contrast(shown, Qt::white), 1.5);
}

TEST_F(Composing, tellsWhetherATidiedSlideSeemsUnchanged)
{
    const Design* tidying = offersFor(sampleSlide(Flow)).first();
    ASSERT_TRUE(tidying->tidies());
    Findings findings;
    SlideOrder order;
    order.design = tidying;
    Workpiece piece(designs(), findings, order);
    QImage users(320, 180, QImage::Format_RGB32);
    users.fill(Qt::white);
    piece.setUsers({users, {}});
    const auto with = [&](const QRect& area, const QColor& color) {
        // The picture is enlarged threefold to 960 by 540 before it is painted on, so the two
        // pictures that are compared differ in size. The painter is a temporary and ends with its
        // line, before the picture is returned.
        QImage changed = users.scaled(960, 540);
        QPainter(&changed).fillRect(area, color);
        return changed;
    };
    // A streak of 60 by 3 is 180 of 518400 points, too little to be noticed. The next, 200 by 30,
    // covers about one in a hundred and counts as a change.
    EXPECT_TRUE(piece.seemsUnchanged(with({40, 60, 60, 3}, Qt::red)));
    EXPECT_FALSE(piece.seemsUnchanged(with({40, 60, 200, 30}, Qt::red)));
    // The tint differs little from white but covers almost three quarters of the page, so a faint
    // change counts as well if it is large.
    EXPECT_FALSE(piece.seemsUnchanged(with({0, 0, 960, 400}, "#F0E8E0")));
}
