#include "service/composing/composing_test.h"

#include "service/matching/fitting/measure.h"

TEST_F(Composing, aNumberInANarrowFrameStandsInOneLine)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 101, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 101).child("p:spPr"), "accent1");
    appendTextBox(file.shapeTree(), 100, "Number", {453, 20, 30, 55}, {40}, "01");
    const auto frameOf = [](const SlideFile& slide) {
        return textBodyOf(findShape(slide.shapeTree(), 100)).child("a:bodyPr");
    };
    frameOf(file).remove_child("a:normAutofit");

    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    EXPECT_STREQ(frameOf(composed(file, tidying)).attribute("wrap").value(), "none");
}

// In its colour and place, and without a bar of its own: the deck's other slides have none. Cards keep away from it.
TEST_F(Composing, aHeadlineAboveADrawingStandsAsOnOtherSlides)
{
    const SlideFile file = sampleSlide(Flow);
    colourTitle(file);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F0E0C8") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    setBox(readSlide(file).shapes.first().node, {240, 20, 400, 60});
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.isPainted)
            setBox(shape.node, {shape.box.left(), 120, shape.box.width(), 300});
    const SlideShape former = readSlide(file).shapes.first();
    const QVector<SlideShape> shapes = readSlide(composed(file, tidyingOf(file))).shapes;
    const auto title =
        std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.placeholder == "title"; });
    ASSERT_NE(title, shapes.end());
    EXPECT_EQ(title->box, former.box);
    EXPECT_EQ(title->lines.first().ink, former.lines.first().ink);
    for (const SlideShape& shape : shapes)
        EXPECT_FALSE(shape.unitType == "i" && shape.box.intersects(title->seen()));
}

TEST_F(Composing, tidiedTextsBreakNowhereElseAndStayInTheirLines)
{
    SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        if (shape.hasText())
            file.shapeTree().remove_child(shape.node);
    setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 200});
    const QString code = "public static Harvest createHarvest(int year)";
    appendTextBox(file.shapeTree(), 101, "Code", {560, 130, 500, 30}, {24}, code);
    appendTextBox(file.shapeTree(), 102, "Signed", {60, 350, 300, 80}, {14, "tx1", "l", "b"}, "Growth");
    findShape(file.shapeTree(), 102).child("p:txBody").child("a:p").append_child("a:br");

    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_GT(shapeSaying(result, code).box.right(), file.size().width()) << "its words reach over the edge, too";
    const SlideShape text = shapeSaying(result, "Growth");
    ASSERT_GT(text.size(), 14);
    EXPECT_STREQ(text.node.child("p:txBody").child("a:bodyPr").attribute("anchor").value(), "t")
        << "the blank line would push it up";
}

TEST_F(Composing, smallTextsThatStandCloseTakeTheFreeRoomTogether)
{
    SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        if (shape.hasText())
            file.shapeTree().remove_child(shape.node);
    setBox(firstOf(file, Kind::Picture).node, {60, 130, 400, 340});
    const QStringList points = {"Early apples", "Late pears", "Few cherries", "Many plums"};
    for (int i = 0; i < points.size(); ++i)
        appendTextBox(file.shapeTree(), 101 + i, "Point", {560, 220.0 + 19 * i, 200, 24}, {i == 2 ? 15.0 : 14.0},
                      points[i]);

    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    for (int i = 0; i < points.size(); ++i) {
        const SlideShape point = shapeSaying(result, points[i]);
        EXPECT_GE(point.size(), 1.2 * 14);
        EXPECT_NEAR(point.size(), shapeSaying(result, points[0]).size(), 0.1) << "one of them was larger";
        if (i > 0)
            EXPECT_GE(point.box.top() - shapeSaying(result, points[i - 1]).box.top(), 1.2 * 19);
    }
}

TEST_F(Composing, smallWordsThatFillTheWidthOfTheirCardTakeASecondLine)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i) {
        const QRectF card(50 + 220 * i, 140, 200, 330);
        appendTextBox(file.shapeTree(), 100 + i, "Card", card, {}, "");
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
        appendTextBox(file.shapeTree(), 200 + i, "Text", {card.left() + 5, 200, 190, 60}, {11},
                      "Many more beds were lent to young gardeners");
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    EXPECT_GE(shapeSaying(composed(file, tidying), "Many more").size(), 14);
}

TEST_F(Composing, aFreeLabelOfADrawingGrowsNoMoreThanThoseInItsCircles)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i) {
        const QRectF circle(300 + 160 * (i % 2), 150 + 160 * (i / 2), 56, 56);
        appendPanel(file, 100 + i, circle, "ellipse");
        appendTextBox(file.shapeTree(), 200 + i, "Name", {circle.left() - 5, circle.top() + 18, 66, 20},
                      {11, "tx1", "ctr", "ctr"}, "Node " + QString::number(i + 1));
    }
    appendTextBox(file.shapeTree(), 300, "Label", {600, 230, 100, 22}, {12}, "Boss");
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    EXPECT_LE(shapeSaying(result, "Boss").size() / 12, shapeSaying(result, "Node 1").size() / 11 + 0.01);
}

TEST_F(Composing, wordsOnCardsOfOneRowStayOnOneLineHoweverManyLinesTheyTake)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Plums", "Many more beds were lent to gardeners", "Pears"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card(50 + 290 * i, 140, 270, 330);
        appendTextBox(file.shapeTree(), 100 + i, "Card", card, {}, "");
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
        appendTextBox(file.shapeTree(), 200 + i, "Text", {card.left() + 5, 200, 260, 40}, {14, "tx1", "ctr", "ctr"},
                      words[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape first = shapeSaying(result, words[0]);
    ASSERT_GT(first.size(), 14);
    for (const QString& text : words) {
        EXPECT_EQ(shapeSaying(result, text).size(), first.size());
        EXPECT_NEAR(shapeSaying(result, text).box.top(), first.box.top(), 1);
    }
}

TEST_F(Composing, wordsThatBreakInCirclesComeWholeAgainInOneSize)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Parents", "Neighbourhood", "Gardeners"};
    for (int i = 0; i < words.size(); ++i) {
        appendTextBox(file.shapeTree(), 100 + i, "Circle", {100 + 250.0 * i, 220, 160, 160}, {18, "tx1", "ctr", "ctr"},
                      words[i]);
        pugi::xml_node look = findShape(file.shapeTree(), 100 + i).child("p:spPr");
        look.remove_child("a:noFill");
        set(look.child("a:prstGeom"), "prst", "ellipse");
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
    }
    pugi::xml_node flat = file.shapeTree().append_copy(findShape(file.shapeTree(), 100)); // is like no other
    set(identityOf(flat), "id", 110);
    setBox(flat, {100, 450, 160, 0});
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const SlideShape broken = shapeSaying(result, words[1]);
    const double inset = textBodyOf(broken.node).child("a:bodyPr").attribute("lIns").as_double() / emuPerPoint;
    Measure measure;
    EXPECT_LT(measure.of(words[1], {broken.lines.first().face, {}, false}).widestWord() * broken.size(),
              0.7 * broken.box.width() - 2 * inset);
    for (const QString& word : words)
        EXPECT_EQ(shapeSaying(result, word).size(), broken.size());
}

TEST_F(Composing, cardsThatFillTheWidthGrowIntoTheGapsBetweenThem)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"Early apples", "Late pears", "Few cherries", "Many plums"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card(60 + 230.0 * i, 240, 150, 44);
        appendPanel(file, 100 + i, card);
        appendTextBox(file.shapeTree(), 200 + i, "Text", card, {20, "tx1", "ctr", "ctr"}, words[i]);
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (int i = 0; i < words.size(); ++i) {
        const QRectF card = boxOf(findShape(result.shapeTree(), 100 + i));
        const SlideShape text = shapeSaying(result, words[i]);
        EXPECT_GE(card.width(), 1.14 * 150);
        EXPECT_GE(text.size(), 1.14 * 20);
        EXPECT_NEAR(text.box.center().x(), card.center().x(), 1);
        if (i > 0)
            EXPECT_GE(card.left() - boxOf(findShape(result.shapeTree(), 99 + i)).right(), 8);
    }
}

TEST_F(Composing, entriesOnAPanelGrowWithinIt)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QRectF panel(480, 110, 480, 430);
    appendPanel(file, 90, panel);
    appendTextBox(file.shapeTree(), 91, "Text", {60, 200, 300, 40}, {24, "tx1"}, "What we grow");
    const QStringList words = {"Early apples", "Late pears", "Few cherries"};
    for (int i = 0; i < words.size(); ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Text", {540, 180 + 50.0 * i, 300, 30}, {20, "bg1"}, words[i]);
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    EXPECT_EQ(boxOf(findShape(result.shapeTree(), 90)), panel);
    EXPECT_EQ(shapeSaying(result, "What we grow").size(), 24);
    for (const QString& word : words) {
        EXPECT_GE(shapeSaying(result, word).size(), 1.3 * 20);
        EXPECT_TRUE(panel.contains(shapeSaying(result, word).box.center()));
    }
}

TEST_F(Composing, panelsGrowIntoTheGapsAroundThemForTheirWords)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    appendPanel(file, 90, {40, 130, 360, 360}, "ellipse");
    const QStringList words = {"Early apples", "Late pears", "Few cherries"};
    for (int i = 0; i < words.size(); ++i) {
        const QRectF panel(440, 140 + 130.0 * i, 480, 60);
        appendPanel(file, 100 + i, panel);
        appendTextBox(file.shapeTree(), 200 + i, "Text", panel, {14, "tx1", "l", "ctr"},
                      words[i] + " are what most gardeners ask for when they come to us in spring, and many of them "
                                 "take a second tree along for a neighbour who has helped them");
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    for (int i = 0; i < words.size(); ++i) {
        const QRectF panel = boxOf(findShape(result.shapeTree(), 100 + i));
        const SlideShape text = shapeSaying(result, words[i]);
        EXPECT_GE(text.size(), 1.15 * 14);
        EXPECT_GT(panel.height(), 60);
        EXPECT_TRUE(grown(panel, 4).contains(text.box.center()));
        if (i > 0)
            EXPECT_GE(panel.top() - boxOf(findShape(result.shapeTree(), 99 + i)).bottom(), 8);
    }
}

TEST_F(Composing, boxesThatGrowKeepHalfOfTheirAirToThePagesArt)
{
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 300, "Art", {0, 120, 100, 420}, {1}, " ").child("p:spPr"), "accent1");
    const QStringList words = {"Photographs", "Index cards", "Garden plans"};
    for (int i = 0; i < words.size(); ++i) {
        const double top = 150 + 110.0 * i;
        setFill(
            appendTextBox(file.shapeTree(), 100 + i, "Box", {120, top, 130, 60}, {18, "tx1", "ctr", "ctr"}, words[i])
                .child("p:spPr"),
            "#F0C090");
        appendPanel(file, 200 + i, {290, top - 10, 600, 80}, "ellipse");
    }
    const Design* tidying = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying);
    const QRectF box = boxOf(findShape(result.shapeTree(), 100));
    EXPECT_GT(box.width(), 130);
    EXPECT_GE(box.left(), 109);
}

TEST_F(Composing, theTextBelowANumberedHeadlineTakesTheFreeRoom)
{
    SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    file.shapeTree().remove_child(shapes[1].node);
    setBox(shapes[0].node, {150, 30, 500, 50});
    appendTextBox(file.shapeTree(), 101, "Number", {40, 32, 50, 46}, {32}, "03");
    appendTextBox(file.shapeTree(), 102, "Text", {150, 130, 500, 40}, {16}, "All maps come from one class");
    const Design* design = firstThatFits(file, [](auto* one) { return one->tidies(); });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    EXPECT_GE(shapeSaying(result, "All maps").size(), 1.2 * 16);
    EXPECT_EQ(shapeSaying(result, "03").box, QRectF(40, 32, 50, 46));
}

TEST_F(Composing, aLongParagraphStandsBelowItsHeading)
{
    SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node text = textBodyOf(readSlide(file).shapes[1].node);
    const pugi::xml_node model = text.child("a:p");
    for (const QString& heading : {"Vision", "Mission"})
        for (const QString& words : {heading, heading + QString(" that each of us can tell").repeated(12)}) {
            pugi::xml_node paragraph = text.append_copy(model);
            descendants(paragraph, "a:t").front().text() = words.toUtf8().constData();
            if (words != heading)
                set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", 1);
        }
    while (text.child("a:p").next_sibling("a:p").next_sibling("a:p").next_sibling("a:p").next_sibling("a:p"))
        text.remove_child("a:p");
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    EXPECT_EQ(shapeSaying(result, "Vision").id, shapeSaying(result, "Vision that each").id);
}

TEST_F(Composing, aQuotationGrowsBetweenTheMarginsOfItsHeadline)
{
    constexpr int quotation = 300, name = 301;
    const SlideFile file = sampleSlide(Photo);
    QRectF headline;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            setBox(shape.node, headline = {95, shape.box.top(), file.size().width() - 190, shape.box.height()});
        else
            file.shapeTree().remove_child(shape.node);
    const double left = headline.left() + 50, width = file.size().width() - 2 * left;
    appendTextBox(file.shapeTree(), quotation, "Words", {left, 150, width, 150}, {40},
                  "You never heard the noise of the mill. You heard it when it stopped.");
    appendTextBox(file.shapeTree(), name, "Name", {left, 320, width, 40}, {18}, "A weaver, in March");
    const SlideFile result = composed(file, tidyingOf(file));
    for (const int text : {quotation, name})
        EXPECT_GT(boxOf(findShape(result.shapeTree(), text)).left(), headline.left() - 1);
}

TEST_F(Composing, boxesGrowNoMoreThanCirclesWhoseWordsAreHardlySmaller)
{
    constexpr double inBoxes = 18, inCircles = 14;
    const SlideFile file = sampleSlide(Screenshot);
    for (const SlideShape& shape : readSlide(file).shapes.mid(1))
        file.shapeTree().remove_child(shape.node);
    const QStringList words = {"My room", "Krumme Lanke", "Dahlem-Dorf", "Institute"};
    for (int i = 0; i < words.size(); ++i) {
        const bool isBox = i == 0 || i == 3;
        const pugi::xml_node text = appendTextBox(file.shapeTree(), 100 + i, "Box", {57 + 245.0 * i, 212, 151, 86},
                                                  {isBox ? inBoxes : inCircles, "tx1", "ctr", "ctr"}, words[i]);
        set(text.child("p:spPr").child("a:prstGeom"), "prst", isBox ? "roundRect" : "ellipse");
        setFill(text.child("p:spPr"), "accent1 80");
    }
    const SlideFile result = composed(file, tidyingOf(file));
    EXPECT_LE(shapeSaying(result, "Institute").size() / inBoxes,
              1.1 * shapeSaying(result, "Dahlem-Dorf").size() / inCircles);
}
