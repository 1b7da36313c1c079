/*
 * Checks where panels come to stand below the text of a slide and which inks and tones they take.
 * The composing tests alter the XML of a sample slide in place, pick a design, compose a result
 * and read it again, so that boxes, sizes and inks are compared as they come out of the file.
 * Shapes whose name begins with "Card" or whose unit type is "i" count as panels. Where
 * firstThatFits chooses the design, it is asked after the slide has been altered, because the
 * answer depends on what the slide holds. The tests of inks mostly ask Inks directly and compose
 * nothing.
 */
#include "service/composing/composing_test.h"

#include <QPainter>

// Panels are told by the start of their shape's name. The boxes keep the order in which readSlide
// gives the shapes, and callers rely on it when they take the first and the last card for the two
// ends of a list.
static QVector<QRectF> cardsOf(const SlideFile& file)
{
    QVector<QRectF> cards;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            cards += shape.box;
    return cards;
}

static bool standsBeside(const Design* design)
{
    return design->own && design->arrangement == "beside";
}

TEST_F(Composing, aTextStandsOnAPanelBesideItsPicture)
{
    const SlideFile file = sampleSlide(Photo);
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    // The longest text stands for the body, so the same lambda works before and after composing,
    // whatever ids the shapes have. The shape is returned by value, because the vector that holds
    // it ends with the lambda. A slide without shapes must not be passed, for the iterator is
    // dereferenced at once.
    const auto textIn = [](const SlideFile& slide) {
        const QVector<SlideShape> shapes = readSlide(slide).shapes;
        return *std::max_element(shapes.begin(), shapes.end(),
                                 [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    };
    const SlideShape before = firstOf(file, Kind::Picture), picture = firstOf(result, Kind::Picture);
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    // A panel counts only if the middle of the text lies in it, so a decoration elsewhere on the
    // slide can't satisfy the test.
    const auto card = std::find_if(shapes.begin(), shapes.end(), [&](auto& one) {
        return one.unitType == "i" && one.box.contains(textIn(result).box.center());
    });
    ASSERT_NE(card, shapes.end());
    EXPECT_FALSE(card->box.intersects(picture.box));
    // The picture may give up a twentieth of its area to make room for the panel, while the
    // letters may not shrink at all.
    EXPECT_GE(areaOf(picture.box), 0.95 * areaOf(before.box));
    EXPECT_GE(textIn(result).size(), textIn(file).size());
}

TEST_F(Composing, aPanelBesideAPictureSwallowsNoRemarkInAnInkOfItsOwn)
{
    // One expectation covers both cases: with "tx1" the remark has the ink of the other words and
    // a design has to fit, with "#C00000" it stands out by its colour and none may.
    for (const char* ink : {"tx1", "#C00000"}) {
        const SlideFile file = sampleSlide(Photo);
        removeBodyTexts(file);
        setBox(firstOf(file, Kind::Picture).node, {520, 140, 380, 300});
        appendTextBox(file.shapeTree(), 100, "Words", {54, 140, 400, 120}, {18, "tx1", "l", "t"},
                      "Most people asked about the sirens at night and the crossing at the old mill.");
        // The words end at 260 and the remark stands from 390 to 430, still within the picture's
        // height of 140 to 440. A panel as high as the picture would therefore take the remark in.
        appendTextBox(file.shapeTree(), 101, "Remark", {54, 390, 400, 40}, {18, ink, "l", "t"}, "See you on Monday!");
        EXPECT_EQ(firstThatFits(file, standsBeside) != nullptr, QString(ink) == "tx1");
    }
}

TEST_F(Composing, aPanelBesideAPictureBeginsWhereTheHeadlineAboveItDoes)
{
    // The box begins at 530 and its letters at 537.2, which is where the panel's left edge is
    // expected, give or take one.
    constexpr double left = 530, inset = 7.2; // of the headline's letters in its box
    const SlideFile file = sampleSlide(Photo);
    removeBodyTexts(file);
    setBox(firstOf(file, Kind::Picture).node, {0, 0, 500, 440});
    setBox(readSlide(file).shapes.first().node, {left, 30, 380, 50});
    appendTextBox(file.shapeTree(), 100, "Words", {left, 100, 380, 120}, {18, "tx1", "l", "t"},
                  QString("Most people asked about the sirens at night and the crossing at the mill. ").repeated(3));
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    // This has to be an ASSERT: first() in the next line needs a vector that isn't empty.
    ASSERT_EQ(cardsOf(result).size(), 1);
    EXPECT_NEAR(cardsOf(result).first().left(), left + inset, 1);
}

TEST_F(Composing, aTextInABoxThatItsLayoutFillsHasItsPanel)
{
    const SlideFile file = sampleSlide(Photo);
    const SlideShape text = bodyOf(file);
    // A placeholder on the slide inherits from the one with the same idx on its layout, so the
    // fill is written there and the slide's own XML stays as it was. A missing idx reads as 0 on
    // both sides and still matches.
    for (const pugi::xml_node place : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (placeholderOf(place).attribute("idx").as_int() == placeholderOf(text.node).attribute("idx").as_int())
            appendMarkup(place.child("p:spPr"), "<a:solidFill><a:srgbClr val=\"4E5B99\"/></a:solidFill>");
    // Shows that the fill really reaches the slide from its layout. Without it the checks below
    // would say nothing about filled boxes.
    ASSERT_TRUE(bodyOf(file).isOpaque);
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    const QRectF box = bodyOf(result).box;
    // The filled box is the panel already, so nothing else that is seen may reach into it, neither
    // another card nor the picture.
    for (const SlideShape& shape : readSlide(result).shapes)
        EXPECT_TRUE(shape.id == text.id || !shape.seen().intersects(box)) << "it covers " << shape.id;
}

// Pictures with lines of their own stay as they are, and the text beside them takes larger letters on a panel.
TEST_F(Composing, aTextStandsOnAPanelBesideADrawing)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    // The loop runs over shapes that were read beforehand, so taking nodes out of the tree doesn't
    // disturb it.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            tree.remove_child(shape.node);
    const pugi::xml_node photo = firstOf(file, Kind::Picture).node;
    // A copied node brings the id of its original along. Both pictures get new ids, by which
    // findShape can tell them apart in the result.
    const pugi::xml_node other = tree.append_copy(photo);
    set(identityOf(photo), "id", 200);
    set(identityOf(other), "id", 201);
    // Each picture has its line closely above it: the lines end at 166 and 346, the pictures begin
    // at 170 and 350. What is to become a panel's text stands apart, from x 420 on.
    setBox(photo, {80, 170, 240, 130});
    setBox(other, {80, 350, 240, 130});
    appendTextBox(tree, 100, "Words", {80, 140, 240, 26}, {14}, "In spring");
    appendTextBox(tree, 101, "Words", {80, 320, 240, 26}, {14}, "In autumn");
    appendTextBox(
        tree, 102, "Words", {420, 220, 440, 120}, {14},
        "The harvest was larger than in all of the years before, and goes on as it was planned by those who "
        "had asked for it. Nobody knows yet whether the next one will be as large, and so the stores stay open for "
        "all who want to bring something.");

    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    // The tree still belongs to the slide before composing, so this compares old and new places by
    // id.
    for (const int id : {100, 101, 200, 201})
        EXPECT_EQ(boxOf(findShape(result.shapeTree(), id)), boxOf(findShape(tree, id))) << id;
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto text = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return idOf(one.node) == 102; });
    // The text had size 14, so it has to reach 16.1 at least.
    EXPECT_GE(text->size(), 1.15 * 14);
    // Pictures and lines end at x 320, and the panel has to begin to the right of that, or it
    // would lie behind them too.
    EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return one.unitType == "i" && one.box.contains(text->box.center()) && one.box.left() > 320;
    }));
}

TEST_F(Composing, theLineBelowTheHeadlineStaysThereWhenThePointsGetAPanel)
{
    constexpr int line = 300;
    const SlideFile file = sampleSlide(Photo);
    const SlideShape title = readSlide(file).shapes.first();
    // Starting 7.2 to the left of the seen headline puts the letters of the line flush with it,
    // given the same inset in both boxes.
    const QRectF place(title.seen().left() - 7.2, title.seen().bottom(), 400, 26);
    appendTextBox(file.shapeTree(), line, "Line", place, {14}, "As agreed in February");
    // Only the upper edge moves, and only downwards, to leave 20 below the line. If the line ends
    // at 130, a box from 120 loses 30 of its height, and one from 160 stays as it is.
    for (const SlideShape& shape : {bodyOf(file), firstOf(file, Kind::Picture)})
        setBox(shape.node, shape.box.adjusted(0, std::max(0.0, place.bottom() + 20 - shape.box.top()), 0, 0));
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    EXPECT_EQ(boxOf(findShape(composed(file, design).shapeTree(), line)), place);
}

TEST_F(Composing, anEquationBelowTheWordsBesideAPictureStays)
{
    const SlideFile file = sampleSlide(Photo);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto text = std::max_element(shapes.begin(), shapes.end(),
                                       [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    // The equation is a paragraph of its own without any a:r, so whatever gathers the words by
    // their runs passes it by and could lose it when the text is moved.
    appendMarkup(textBodyOf(text->node), "<a:p><a14:m><m:oMath><m:r><m:t>x</m:t></m:r></m:oMath></a14:m></a:p>");
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    // Exactly one means that the equation is neither lost nor written twice.
    EXPECT_EQ(descendants(composed(file, design).shapeTree(), "m:oMath").size(), 1);
}

TEST_F(Composing, noLineBreakStaysBehindTheWordsBesideAPicture)
{
    const SlideFile file = sampleSlide(Photo);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    const auto text = std::max_element(shapes.begin(), shapes.end(),
                                       [](auto& a, auto& b) { return a.text().size() < b.text().size(); });
    appendMarkup(textBodyOf(text->node).last_child(), R"(<a:br><a:rPr sz="5400"/></a:br>)");
    const pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    setBox(picture, grown(boxOf(picture), -40)); // that gains by more room
    const Design* design = firstThatFits(file, standsBeside);
    ASSERT_TRUE(design);
    EXPECT_TRUE(descendants(composed(file, design).shapeTree(), "a:br").empty());
}

TEST_F(Composing, whatLeadsToAPictureStaysAboveIt)
{
    // From here on the content is altered in memory only. No file is composed, because the
    // question is merely which designs are offered for it.
    SlideContent content = readSlide(sampleSlide(Photo));
    // Counts the offers that have a place for something other than the object at or below the
    // object's lower edge. Designs without an "object" place don't count.
    const auto putBelow = [&] {
        const QVector<const Design*> offers = chooseDesigns(designs(), content, recognise(content), {});
        return std::count_if(offers.begin(), offers.end(), [](const Design* design) {
            const Place* object = design->place("object");
            return object && std::any_of(design->places.begin(), design->places.end(), [&](const Place& place) {
                       return place.role != "object" && place.box.top() >= object->box.bottom();
                   });
        });
    };
    const auto place = [&](const QRectF& picture, const QRectF& text) {
        for (SlideShape& shape : content.shapes)
            if (shape.kind == Kind::Picture) {
                shape.box = picture;
            } else if (shape.hasText() && shape.placeholder != "title") {
                shape.box = text;
                // One line with the same sentence is left in both cases, so that they differ by
                // the places alone.
                shape.lines.resize(1);
                shape.lines.first().text = "The harvest was larger than in all of the years before.";
            }
    };
    place({300, 130, 300, 200}, {60, 350, 840, 60});
    EXPECT_GT(putBelow(), 0);
    // The text now ends at 190 and the picture begins at 230, so the words come first and no offer
    // may put them underneath. Before, they began at 350 below a picture that ended at 330.
    place({300, 230, 300, 200}, {60, 130, 840, 60});
    EXPECT_EQ(putBelow(), 0);
}

TEST_F(Composing, eachPointOfATidiedListGetsAPanelWhereItStands)
{
    const SlideFile file = sampleSlide(ShortPoints);
    shadeOff(file, "#5FC8E8", "#D8F0FA");
    for (const pugi::xml_node& paragraph : descendants(readSlide(file).shapes[1].node, "a:p")) {
        // Where a paragraph has no a:pPr, one is made as its first child, which is where the
        // schema wants it. The handle is copied because prepend_child isn't const; the copy leads
        // to the same node.
        pugi::xml_node own =
            paragraph.child("a:pPr") ? paragraph.child("a:pPr") : pugi::xml_node(paragraph).prepend_child("a:pPr");
        // Spacing that is there already has to go first, or the paragraph would end up with two
        // elements of the same name.
        for (const char* name : {"a:spcBef", "a:spcAft"})
            own.remove_child(name);
        // The schema fixes the order of the children of a:pPr, so each new element is put in its
        // place after it has been added. The space after a paragraph is 30 percent, as spcPct
        // counts in thousandths of a percent.
        putInOrder(appendMarkup(own, R"(<a:spcBef><a:spcPts val="0"/></a:spcBef>)"));
        putInOrder(appendMarkup(own, R"(<a:spcAft><a:spcPct val="30000"/></a:spcAft>)"));
    }
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape list = readSlide(file).shapes[1];
    PaintedSlide painted;
    QEventLoop loop;
    // Painting answers through a callback, and the event loop keeps the test waiting, with the
    // captured locals alive, until it has come. If no slide was painted, value(0) gives an empty
    // one, and the count of points below fails instead of the access.
    painters.paint(result.save(), 160, [&](const QVector<PaintedSlide>& slides) {
        painted = slides.value(0);
        loop.quit();
    });
    loop.exec();
    const QVector<QRectF> points = placesOfParagraphs(painted.lines[list.id]);
    QVector<QRectF> panels;
    for (const SlideShape& shape : readSlide(result).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            panels += shape.box;
    ASSERT_EQ(points.size(), list.lines.size());
    ASSERT_EQ(panels.size(), points.size()); // one for all would be a patch on the page
    // The panels are compared with the places where the paragraphs were really painted, one by one
    // and in order, so a panel that has slipped to the neighbouring point fails too.
    for (int i = 0; i < points.size(); ++i)
        EXPECT_TRUE(grown(panels[i], 0.5).contains(points[i])) << i;
}

// Writes one text box of three points under the id 100. The first paragraph gets its bullet before
// it is copied, so that the copies bring the bullet along and need only words of their own.
static void addPoints(const SlideFile& file, const QRectF& box)
{
    appendTextBox(file.shapeTree(), 100, "Points", box, {20}, "We water the beds each morning");
    pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
    text.child("a:p").prepend_child("a:pPr").append_child("a:buChar").append_attribute("char") = "-";
    for (const char* point : {"Nobody sows before the frost is over", "The harvest is for all who help"})
        text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = point;
}

TEST_F(Composing, pointsAboveAPictureGetPanelsAndThoseBesideItEndLevelWithIt)
{
    // The points take x 60 to 460 and y 150 to 310. The first picture stands to their right from y
    // 150 on, the second begins at 420, below them.
    for (const QRectF& box : {QRectF(520, 150, 340, 255), QRectF(540, 420, 200, 90)}) {
        const SlideFile file = sampleSlide(Photo);
        removeBodyTexts(file);
        setBox(firstOf(file, Kind::Picture).node, box);
        addPoints(file, {60, 150, 400, 160});

        const SlideFile result = composed(file, tidyingOf(file));
        const QVector<QRectF> panels = cardsOf(result);
        ASSERT_EQ(panels.size(), 3);
        // The first and the last card united give the extent of the whole list.
        const QRectF picture = firstOf(result, Kind::Picture).box, list = panels.first() | panels.last();
        EXPECT_GE(areaOf(picture), 0.9 * areaOf(box));
        EXPECT_FALSE(grown(picture, 6).intersects(list));
        EXPECT_GE(shapeSaying(result, "harvest").size(), 20);
        // The result decides which case this is: a picture that begins above the lower edge of the
        // list stands beside it, and then both have to be level, at the top within 1 and at the
        // bottom within 10.
        if (picture.top() < list.bottom()) {
            EXPECT_NEAR(picture.top(), list.top(), 1);
            EXPECT_NEAR(picture.bottom(), list.bottom(), 10);
        }
    }
}

TEST_F(Composing, aPanelIsInLineWithThePhotoBesideItOrThereIsNone)
{
    // At -5 the photo begins above the headline's lower edge, and a panel in line with it would
    // run into the headline, so none is expected. At 20 there is room for one.
    for (const double above : {-5, 20}) { // of the headline's lower edge
        const SlideFile file = sampleSlide(Photo);
        removeBodyTexts(file);
        const double top = readSlide(file).shapes.first().seen().bottom() + above;
        setBox(firstOf(file, Kind::Picture).node, {640, top, 263, 520 - top});
        // The words begin 50 lower than the photo, so a panel drawn merely around them would miss
        // the photo's upper edge.
        appendTextBox(file.shapeTree(), 100, "Words", {54, top + 50, 550, 200}, {20},
                      "The club has 214 members now, that is 11 more than a year ago, and 41 people have passed the "
                      "basic course. The rescue boat went out 17 times, mostly for the same two dinghies.");
        const SlideFile result = composed(file, tidyingOf(file));
        const QVector<QRectF> panels = cardsOf(result);
        // The comparison yields 0 or 1, which is just the number of panels wanted.
        EXPECT_EQ(panels.size(), above > 0) << above;
        for (const QRectF& panel : panels)
            EXPECT_NEAR(panel.top(), firstOf(result, Kind::Picture).box.top(), 1);
    }
}

TEST_F(Composing, neitherASubtitleNorArtInTheMarginKeepsPointsBesideAPictureFromTheirPanels)
{
    const QRectF art(880, 0, 80, 540);
    for (const bool hasSubtitle : {false, true}) {
        const SlideFile file = sampleSlide(Photo);
        removeBodyTexts(file);
        const QRectF title = readSlide(file).shapes.first().seen();
        // A distance of 50 leaves room for the subtitle, which is 26 high, and 24 more below it.
        const double top = title.bottom() + 50;
        setBox(firstOf(file, Kind::Picture).node, {470, top, 400, 300});
        addPoints(file, {60, top, 390, 160});
        // The two hindrances are tried one at a time. The art goes into the layout and not onto
        // the slide: eight strips, each 3 wide, at x 880, 890 and so on to 950.
        if (hasSubtitle)
            appendTextBox(file.shapeTree(), 101, "Line", {title.left() - 7.2, title.bottom(), 400, 26}, {14},
                          "As agreed in February");
        else
            for (int i = 0; i < 8; ++i)
                setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 200 + i, "Line",
                                      {art.left() + 10 * i, 0, 3, art.height()}, {1}, " ")
                            .child("p:spPr"),
                        "#C02060");
        const SlideFile result = composed(file, tidyingOf(file));
        EXPECT_EQ(cardsOf(result).size(), 3) << hasSubtitle;
        // The art is there only without a subtitle, so only then is the picture's right edge
        // bounded. It stood at 870 and may reach 880 at most.
        EXPECT_TRUE(hasSubtitle || firstOf(result, Kind::Picture).box.right() <= art.left());
    }
}

TEST_F(Composing, paragraphsGetPanelsWithTheirHeadings)
{
    for (const bool areHeaded : {false, true}) {
        const SlideFile file = sampleSlide(Prose);
        pugi::xml_node text = textBodyOf(readSlide(file).shapes[1].node);
        if (areHeaded)
            for (const pugi::xml_node& paragraph : descendants(text, "a:p")) {
                // The heading is a copy of its paragraph with other words in bold. It goes in
                // front of the paragraph at hand, so the loop doesn't come upon it.
                const pugi::xml_node heading = text.insert_copy_before(paragraph, paragraph);
                heading.child("a:r").child("a:t").text() = "How it went on";
                set(lettersOf(heading.child("a:r")), "b", 1);
            }
        int panels = 0;
        for (const SlideShape& shape : readSlide(composed(file, tidyingOf(file))).shapes)
            panels += QString(identityOf(shape.node).attribute("name").value()).startsWith("Card");
        // Two panels with and without headings: a heading shares the panel of its paragraph and
        // gets none to itself.
        EXPECT_EQ(panels, 2) << areHeaded;
    }
}

TEST_F(Composing, aLongPointGetsAHigherRowAndNoneShrinks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    const pugi::xml_node words = list.lines.first().paragraph.child("a:r").child("a:t");
    // The first point becomes twelve times as long, with spaces between the repeats and none at
    // the end, while the others stay short.
    words.text() = QString(words.text().get()).append(' ').repeated(12).trimmed().toUtf8().constData();
    QVector<double> heights;
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes) {
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            heights += shape.box.height();
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(shape.placeholder == "title" || line.size >= list.size() - 0.1) << line.size;
    }
    ASSERT_EQ(heights.size(), list.lines.size());
    // The heights have one entry for each line of the list, in order, so the first is that of the
    // long point and has to exceed the last by half.
    EXPECT_GT(heights.first(), 1.5 * heights.last());
}

TEST_F(Composing, wordsInRowsKeepTheirDarkGrey)
{
    const QString grey = "#404040";
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    // The grey is written into each run as a fixed colour and not as one of the theme, so that a
    // design that sets inks by theme names would visibly change it.
    for (const pugi::xml_node run : descendants(textBodyOf(list.node), "a:r"))
        setFill(lettersOf(run), grey);
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(shape.placeholder == "title" || line.ink == QColor(grey)) << line.text.toStdString();
}

TEST_F(Composing, sentencesStandInRowsRatherThanInNarrowCards)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    // The lines hold handles into the tree of the file, so writing through them alters the slide
    // itself, although the list is const.
    for (const SlideLine& line : list.lines)
        line.paragraph.child("a:r").child("a:t").text() = "We water the beds each morning before the sun is up";
    // Only the first of the fitting designs is looked at, because it is the order of preference
    // that matters here. Cards may well come later.
    const Design* first = firstThatFits(file, [](auto* design) { return design->own; });
    ASSERT_TRUE(first);
    EXPECT_EQ(first->arrangement, "rows");
}

TEST_F(Composing, accentsAreThoseThatTheDecksOrnamentsShow)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Theme theme(file);
    QImage ground(320, 180, QImage::Format_RGB32);
    ground.fill(Qt::white);
    // Inks gets the ground through its constructor, so a new one is made for each question, after
    // the ground has been painted over.
    const auto accent = [&] { return Inks(theme, file.size(), ground).accentOn(Qt::white); };
    EXPECT_EQ(accent(), "accent1");
    // The patch runs through 40 hues from 0 to 234 and 40 degrees of brightness from 80 to 236, so
    // no single colour has a large share of it. The same area in one colour, just after this, does
    // count as an ornament.
    for (int x = 0; x < 40; ++x)
        for (int y = 0; y < 40; ++y)
            ground.setPixelColor(x, y, QColor::fromHsv(6 * x, 200, 80 + 4 * y));
    EXPECT_EQ(accent(), "accent1") << "a photo's colours aren't the deck's";
    QPainter(&ground).fillRect(0, 0, 40, 40, "#a0206f");
    EXPECT_EQ(accent(), "#a0206f");
    EXPECT_LT(contrast(over(theme.color(accent() + " @10"), Qt::white), Qt::white), 1.3);

    ground.fill(Qt::white);
    QPainter painter(&ground);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor("#a0206f"), 1.3));
    // Twelve slanted lines, drawn smoothly, leave pixels in which the ink is mixed with white to
    // varying degrees. Hence only the hue is compared, and with a tolerance.
    for (int x = 0; x < 60; x += 5)
        painter.drawLine(QPointF(250.3 + x, 0), QPointF(210.7 + x, 180));
    EXPECT_NEAR(theme.color(accent()).hsvHue(), QColor("#a0206f").hsvHue(), 10) << "fine lines have many shades of it";
}

TEST_F(Composing, panelsTakeTheToneOfGroundsThatTheAccentIsStrangeTo)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Inks inks(Theme(file), file.size());
    const QString accent = "#C55A11";
    for (const QColor ground : {"#E6EFD0", "#2A6A6E", "#0C2038"}) {
        const QColor panel = over(inks.theme().color(inks.toneOn(ground, accent)), ground);
        // Colours that are nearly grey have no dependable hue, and hsvHue() gives -1 for a true
        // grey, so low saturation is accepted before any hues are compared.
        EXPECT_TRUE(panel.hsvSaturationF() < 0.05 || std::abs(panel.hsvHue() - ground.hsvHue()) < 10)
            << panel.name().toStdString() << " on " << ground.name().toStdString();
        EXPECT_GT(contrast(panel, ground), 1.1) << ground.name().toStdString();
    }
    // White, light grey and a pale orange akin to the accent aren't strange to it, so no other
    // tone is called for.
    for (const char* ground : {"#FFFFFF", "#E8E8E8", "#FBE5D6"})
        EXPECT_EQ(inks.toneOn(QColor(ground), accent), QString()) << ground;
    for (const char* ink : {"#E30916", "#606060"}) {
        const QColor panel = over(inks.theme().color(inks.toneOn(Qt::white, ink)), Qt::white);
        EXPECT_LT(panel.hsvSaturationF(), 0.05) << ink << ": not pink";
        EXPECT_LT(contrast(panel, Qt::white), 1.2) << ink << ": a breath";
    }
}

TEST_F(Composing, lightLettersOnFullColoursStayLightOnADarkerPanel)
{
    const QColor ground("#00ADEF"); // black has the greater contrast there
    const SlideFile file = sampleSlide(ShortPoints);
    SlideContent content = readSlide(file);
    // Gives every line the same ink, in memory only, and starts from a new Inks, so that nothing
    // learned from the call before remains.
    const auto toneWith = [&](const QColor& ink) {
        for (SlideShape& shape : content.shapes)
            for (SlideLine& line : shape.lines)
                line.ink = ink;
        Inks inks(Theme(file), file.size());
        inks.takeColoursOf(content);
        return inks.toneOn(ground, "accent1");
    };
    EXPECT_EQ(toneWith(Qt::black), QString());
    // The tone is laid over the ground before measuring, since what matters is the colour on which
    // the white letters finally stand.
    EXPECT_GE(contrast(over(Theme(file).color(toneWith(Qt::white)), ground), Qt::white), readableContrast);
}

// The placeholder %1 takes six hex digits without a hash. Places and sizes are in EMU, 12700 to a
// point, so the square begins about 394 points from the left and is about 236 wide.
const char* const square = R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Square"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>
    <a:xfrm><a:off x="5000000" y="2500000"/><a:ext cx="3000000" cy="3000000"/></a:xfrm>
    <a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill><a:srgbClr val="%1"/></a:solidFill></p:spPr></p:sp>)";

TEST_F(Composing, accentsAreThoseOfTheSlidesShapes)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendMarkup(file.shapeTree(), QString(square).arg("B3672E"));
    Inks inks(Theme(file), file.size());
    inks.takeColoursOf(readSlide(file));
    // The answer is compared as text, so its lower case matters, although the markup has the
    // colour in capitals.
    EXPECT_EQ(inks.accentOn(Qt::white), "#b3672e");
    EXPECT_TRUE(inks.headingInk({}, "#f1f1eb", {}).startsWith('#')) << "a darker shade where it is too faint";

    const QColor dark("#000070");
    const QString onDark = inks.headingInk({}, dark, Qt::white);
    // Either no ink is named, or the one named keeps more than 70 percent of the contrast that
    // white has on this ground.
    EXPECT_TRUE(onDark.isEmpty() || contrast(inks.theme().color(onDark), dark) > 0.7 * contrast(Qt::white, dark));
}

TEST_F(Composing, cardsHideTheArtBelowThem)
{
    for (const char* art : {"E6E6E6", "F3F3F4"}) {
        const SlideFile file = sampleSlide(ShortPoints);
        // The design is chosen once, before the art is added, so both counts come from the same
        // design and differ by the art alone.
        const Design* cards = offerFor(file, "Plain", "cards");
        const auto seeThrough = [&] {
            const SlideFile result = composed(file, cards);
            // An a:alpha makes a colour translucent in DrawingML, so none at all means that
            // nothing lets the art shine through.
            return descendants(result.shapeTree(), "a:alpha").size();
        };
        EXPECT_GT(seeThrough(), 0);
        appendMarkup(file.root(file.layout()).child("p:cSld").child("p:spTree"), QString(square).arg(art));
        EXPECT_EQ(seeThrough(), 0) << art;
    }
}

TEST_F(Composing, codeAndCommandsStandOnAPanel)
{
    const QStringList code{"int beds = 4;", "int seeds = 40 * beds;", "sow(seeds);", "water(beds);"};
    const QStringList commands{"$ garden sow --beds 4", "$ garden water --all", "$ garden rest", "$ garden save"};
    for (const QStringList& lines : {code, commands}) {
        const SlideFile file = sampleSlide(ShortPoints);
        // The square is moved to about 669 points from the left, far from the lines of code, which
        // end at 360.
        appendMarkup(file.root(file.layout()).child("p:cSld").child("p:spTree"),
                     QString(square).arg("B3672E").replace("5000000", "8500000"));
        const SlideShape list = readSlide(file).shapes[1];
        list.node.parent().remove_child(list.node);
        appendTextBox(file.shapeTree(), 100, "Code", {60, 200, 300, 140}, {20}, lines[0]);
        pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
        for (const QString& line : lines.mid(1))
            text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line.toUtf8().constData();
        const Design* tidying =
            firstThatFits(file, [](auto* design) { return design->tidies() && !design->rearranges; });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const QRectF words = shapeSaying(result, lines[0]).seen();
        EXPECT_TRUE(std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            // A shape about as wide as the slide would be a ground and not a panel, so only
            // narrower ones count, and one of them has to hold over nine tenths of the words.
            return shape.unitType == "i" && shape.box.width() < 0.99 * file.size().width() &&
                   shareIn(words, shape.box) > 0.9;
        })) << lines[0].toStdString();
    }
}
