/*
 * Draws slides in memory, runs them through tidied and reads the result back to check inks, sizes
 * and added cards. Many tests come in pairs that differ in one detail, such as a fill or a gap,
 * where one case must change and the other must not. As tidied returns the slide unchanged when no
 * tidying was done, a test for change fails then, while one for restraint passes. Shapes are
 * mostly followed by their ids, which therefore must not collide on a slide.
 */
#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

namespace
{

// First ids of two series: box i has box + i and its label has label + i. They stay apart for up
// to 100 boxes.
constexpr int box = 100, label = 200;

// Boxes in the deck's accent on an empty page, each with a label below it.
SlideFile labelledBoxes(const QVector<double>& sizes)
{
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    // For i = 1 the box spans 380 to 580 across and 200 to 320 down, and its label starts 10 below
    // it.
    for (int i = 0; i < sizes.size(); ++i) {
        const double left = 120 + 260 * i;
        appendTextBox(file.shapeTree(), label + i, "Label", {left, 330, 200, 40}, {sizes[i], "tx1", "ctr"}, "Growth");
        const pugi::xml_node made =
            appendTextBox(file.shapeTree(), box + i, "Box", {left, 200, 200, 120}, {14, "bg1", "ctr", "ctr"}, "Seeds");
        setFill(made.child("p:spPr"), "accent1");
    }
    return file;
}

// Hands back the input, saved and opened again, when the outcome is not Done. A caller who needs
// to know whether tidying succeeded has to ask tidiedInPlace itself.
SlideFile tidied(const SlideFile& file)
{
    const Work work = tidiedInPlace(file);
    return SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
}

} // namespace

TEST(QuietSteps, leaveLabelsAlikeAndMakeNoHeadlineOfANote)
{
    // In the second case the first label is larger than its siblings, which must not earn it an
    // ink of its own.
    for (const QVector<double>& sizes : {QVector<double>{16, 16, 16}, {24, 16, 16}}) {
        const SlideContent result = readSlide(tidied(labelledBoxes(sizes)));
        QSet<QString> inks;
        for (const SlideShape& shape : result.shapes)
            if (shape.id >= label && shape.id < label + sizes.size())
                inks += shape.lines.first().ink.name();
        // One ink for all labels; a result that had lost them would give 0 and fail as well.
        EXPECT_EQ(inks.size(), 1);
    }
}

TEST(QuietSteps, seeTheFillThatAShapeTakesFromItsGroup)
{
    pugi::xml_document group;
    // The shape names no colour itself, so white can come just from the properties of the group
    // around it. The prefixes need no declaration, since pugixml compares names as plain text.
    group.load_string("<p:grpSp><p:grpSpPr><a:solidFill><a:srgbClr val='FFFFFF'/></a:solidFill></p:grpSpPr>"
                      "<p:sp><p:spPr><a:grpFill/></p:spPr></p:sp></p:grpSp>");
    EXPECT_EQ(Theme(sampleSlide(ShortPoints)).fillOf(group.first_child().child("p:sp")), QColor(Qt::white));
}

TEST(QuietSteps, giveASectionTheFullColourDownToTheArtOfItsDeck)
{
    // An ornament in the accent goes with a coloured field, while a grey one must lead to none.
    for (const char* ornament : {"accent1", "#B0B0B0"}) {
        SlideFile file = sampleSlide(Section);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        // Everything but the title is gone by now, so the first shape is the title.
        const SlideShape title = readSlide(file).shapes.first();
        setBox(title.node, {100, 200, 760, 80});
        // The ornament reaches from 85 to 95 percent of the page's height. It goes into the
        // layout, so the slide itself still holds just its title.
        const double art = 0.85 * file.size().height();
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        appendTextBox(layout, 100, "Ornament", {0, art, 300, 0.1 * file.size().height()}, {12}, " ");
        setFill(findShape(layout, 100).child("p:spPr"), ornament);

        const SlideFile result = tidied(file);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        // The field is known by its look: painted, without words and higher than 60 percent of the
        // page, which the ornament with its 10 percent can't be.
        const auto field = std::find_if(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            return shape.isPainted && !shape.hasText() && shape.box.height() > 0.6 * file.size().height();
        });
        ASSERT_EQ(field != shapes.end(), QString(ornament) == "accent1");
        // The grey ornament has no field to measure, and the end iterator must not be read.
        if (field == shapes.end())
            continue;
        EXPECT_NEAR(field->box.width(), file.size().width(), 1);
        EXPECT_LT(field->box.bottom(), art);
        // Takes the last shape for the title, which holds as long as the field is listed before
        // it. The field has no lines to take an ink from.
        EXPECT_GT(contrast(shapes.last().lines.first().ink, Theme(result).fillOf(field->node)), 4);
    }
}

TEST(QuietSteps, makeABoxAsHighAsItsWords)
{
    SlideFile file = labelledBoxes({16});
    const pugi::xml_node made = findShape(file.shapeTree(), box);
    // The box is 24 high and gets a sentence that can't fit on one line of its 200 width, so its
    // height must nearly double.
    setBox(made, {120, 200, 200, 24});
    descendants(made, "a:t").front().text().set("Seeds that grow in the shade of the old trees by the lake");
    EXPECT_GT(boxOf(findShape(tidied(file).shapeTree(), box)).height(), 45);
}

TEST(QuietSteps, letNoEdgeOfAHigherBoxCutTheLabelThatStoodOnIt)
{
    // The low box ends at 228 and the name is placed at 227, so a higher box would run its edge
    // through the name.
    constexpr QRectF low(120, 200, 200, 28);
    for (const bool hasLabel : {false, true}) {
        SlideFile file = labelledBoxes({16});
        const pugi::xml_node made = findShape(file.shapeTree(), box);
        setBox(made, low);
        descendants(made, "a:t").front().text().set("Seeds that grow in the shade of the old trees by the lake");
        // Drops what is nested in the body properties, where a rule for fitting the text would be,
        // and then anchors the words at the top, so that they run over the lower edge.
        textBodyOf(made).child("a:bodyPr").remove_children();
        set(textBodyOf(made).child("a:bodyPr"), "anchor", "t");
        // The name takes label + 1, as labelledBoxes has already used label for its own.
        if (hasLabel)
            setFill(
                appendTextBox(file.shapeTree(), label + 1, "Name", {130, low.bottom() - 1, 80, 24}, {14}, "trees.txt")
                    .child("p:spPr"),
                "#B3B3B3");
        const QRectF result = boxOf(findShape(tidied(file).shapeTree(), box));
        // Compares proportions, so a box that is merely scaled doesn't count as higher. The start
        // is 28 / 200 = 0.14, so at a width of 200 the limit is 30.8. Without the name the box
        // must pass it, with the name it must not.
        EXPECT_EQ(result.height() / result.width() > 1.1 * low.height() / low.width(), !hasLabel);
    }
}

TEST(QuietSteps, bringNoForgottenWordsToLightBehindAPaleForm)
{
    constexpr int forgotten = 300, form = 301;
    SlideFile file = labelledBoxes({16});
    appendTextBox(file.shapeTree(), forgotten, "Old", {520, 240, 200, 40}, {14, "#FFFFFF", "ctr"}, "Garden");
    // The form is added after the words and covers them wholly: 500 to 740 across against 520 to
    // 720.
    const pugi::xml_node made = appendTextBox(file.shapeTree(), form, "Form", {500, 160, 240, 240}, {14}, "");
    // The fill has to be set first, as the next step looks up its colour element to add the alpha.
    // That counts in thousandths of a percent, so 60000 lets 40 percent of what lies behind shine
    // through.
    setFill(made.child("p:spPr"), "#B0F0B0");
    set(descendants(made, "a:srgbClr").front().append_child("a:alpha"), "val", 60000);
    const SlideContent result = readSlide(tidied(file));
    const auto old = std::find_if(result.shapes.begin(), result.shapes.end(),
                                  [](const SlideShape& shape) { return shape.id == forgotten; });
    // Stops here if the words are gone, before the iterator is read.
    ASSERT_NE(old, result.shapes.end());
    EXPECT_EQ(old->lines.first().ink, QColor(Qt::white));
}

TEST(QuietSteps, leaveAHeadlineItsInk)
{
    // The black headline must stay black even on the red panel, unlike the words of an ordinary
    // box in setBlackWordsOnRedInWhite.
    for (const char* panel : {"#F4F8F8", "#D02020"}) {
        const SlideFile file = sampleSlide(ShortPoints);
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        setFill(shapes[0].node.child("p:spPr"), panel);
        setFill(lettersOf(descendants(shapes[0].node, "a:r").front()), "#000000");
        setFill(shapes[1].node.child("p:spPr"), "accent1");
        for (const SlideShape& shape : readSlide(tidied(file)).shapes)
            if (shape.placeholder == "title")
                EXPECT_EQ(shape.lines.first().ink, QColor(Qt::black));
    }
}

TEST(QuietSteps, setBlackWordsOnRedInWhite)
{
    // Higher contrast alone doesn't decide this. By the WCAG formula black on #F00000 reaches
    // about 4.7 and white 4.5, yet white is expected. On #FF9000 it is 9.2 against 2.3, and black
    // stays.
    for (const auto& [fill, ink] : {std::pair("#F00000", Qt::white), std::pair("#FF9000", Qt::black)}) {
        const SlideFile file = labelledBoxes({16});
        const pugi::xml_node red = findShape(file.shapeTree(), box);
        setFill(red.child("p:spPr"), fill);
        setFill(lettersOf(descendants(red, "a:r").front()), "#000000");
        // Comparing rgb() leaves out alpha and the colour model, which QColor's own comparison
        // would count.
        for (const SlideShape& shape : readSlide(tidied(file)).shapes)
            if (shape.id == box)
                EXPECT_EQ(shape.lines.first().ink.rgb(), QColor(ink).rgb()) << fill;
    }
}

TEST(QuietSteps, giveHardWordsTheWhiteOfTheirHeadline)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    // In the first case the words have a contrast of about 2.1 to their fill, and white would have
    // 2.7. In the second they are white already and must stay so at 3.0, though black would reach
    // 7.1.
    for (const auto& [fill, ink] : {std::pair("#46A8D0", "#1F6F95"), std::pair("#969696", "#FFFFFF")}) {
        // Both rounds work on the same file, so the fill and ink of headline and words are all set
        // anew each time.
        for (const int shape : {0, 1}) {
            setFill(shapes[shape].node.child("p:spPr"), fill);
            for (const pugi::xml_node& run : descendants(shapes[shape].node, "a:r"))
                setFill(lettersOf(run), shape == 0 ? "#FFFFFF" : ink);
        }
        for (const SlideShape& shape : readSlide(tidied(file)).shapes)
            if (shape.id == shapes[1].id)
                EXPECT_EQ(shape.lines.first().ink.rgb(), QColor(Qt::white).rgb()) << fill;
    }
}

TEST(QuietSteps, offerASlideAsItIsBeforeOtherLooks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const QSizeF page = file.size();
    // Uses two ids, id for the panel and id + 1 for the words, which lie 30 inside its edges. The
    // panel goes in first so that it lies behind them.
    const auto add = [&](int id, const QRectF& half, const QString& fill, const QString& ink) {
        const pugi::xml_node panel = appendTextBox(file.shapeTree(), id, "Half", half, {12}, "");
        setFill(panel.child("p:spPr"), fill);
        appendTextBox(file.shapeTree(), id + 1, "Words", half.adjusted(30, 30, -30, -30), {40, ink},
                      "The garden grows all the year round, with seeds from every one of our neighbours in town");
    };
    add(box, {0, 0, page.width() / 2, page.height()}, "#F0F0F8", "#000000");
    add(label, {page.width() / 2, 0, page.width() / 2, page.height()}, "#2050F0", "#FFFFFF");
    // Asks for the outcome directly, because tidied would hide a refusal by returning the slide as
    // it was.
    EXPECT_EQ(tidiedInPlace(file).outcome, Work::Done);
}

// Knows panels by a name that starts with "Card", each match adding 1. A shape of the input with
// such a name would be counted too.
static int countPanels(const SlideFile& file)
{
    int panels = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        panels += QString(identityOf(shape.node).attribute("name").value()).startsWith("Card");
    return panels;
}

TEST(QuietSteps, putTextsOnCardsButNoQuotationOrThanksInTheMiddleNorWhatALineOfThePageParts)
{
    struct Case {
        QString align;
        bool hasLine;
        int cards;
    };
    // The first case gets a card for each text. The others differ from it in one thing each, the
    // centred alignment or the line, and that must be enough to prevent cards.
    for (const auto& [align, hasLine, cards] : {Case{"l", false, 2}, {"ctr", false, 0}, {"l", true, 0}}) {
        const SlideFile file = sampleSlide(ShortPoints);
        if (hasLine) {
            const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
            // The line runs from 272 to 278, in the gap between the texts, which span 130 to 220
            // and 330 to 420. It belongs to the layout, so it isn't among the shapes removed
            // below.
            setFill(appendTextBox(layout, 900, "Line", {40, 272, 700, 6}, {1}, " ").child("p:spPr"), "#905020");
        }
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        for (const int i : {0, 1})
            appendTextBox(file.shapeTree(), 90 + i, "Words", {60, 130 + 200.0 * i, 840, 90}, {28, "tx1", align},
                          "We dig by hand, we sow in April and we water in the evening, when the sun is low and the "
                          "soil is warm.");
        const int before = readSlide(file).shapes.size();
        // Counts all added shapes, whatever their names, so a panel that isn't called a card would
        // be noticed too.
        EXPECT_EQ(readSlide(tidied(file)).shapes.size() - before, cards) << align.toStdString() << hasLine;
    }
}

TEST(QuietSteps, putARemarkBelowAListOnAPanelOfItsOwn)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    // The copy becomes a further paragraph of the same text box, so the remark is set apart from
    // the list by its format alone.
    pugi::xml_node remark = textBodyOf(list.node).append_copy(list.lines.last().paragraph);
    // A paragraph may have one set of properties. The copied one goes, and the new one takes away
    // the bullet and the indent.
    remark.remove_child("a:pPr");
    appendMarkup(remark, R"(<a:pPr marL="0" indent="0"><a:buNone/></a:pPr>)");
    // The properties were appended behind the runs, but the format wants them as the first child
    // of a paragraph.
    remark.prepend_move(remark.last_child());
    // The list was read before the copy was added, so its lines don't include the remark; the 1
    // stands for that.
    EXPECT_EQ(countPanels(tidied(file)), list.lines.size() + 1);

    // Narrows the list to make room for the figure at 700, with the remark still in place.
    setBox(list.node, {list.box.topLeft(), QSizeF(500, list.box.height())});
    setFill(appendTextBox(file.shapeTree(), box, "Sun", {700, 200, 160, 160}, {12}, "").child("p:spPr"), "accent1");
    EXPECT_EQ(countPanels(tidied(file)), 0) << "beside a figure";
}

TEST(QuietSteps, leaveALineBetweenColumnsAsLongAsItIs)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    file.shapeTree().remove_child(list.node);
    // The columns span 61 to 479 and 500 to 918, which leaves the rule at 490 in the gap between
    // them.
    for (const int i : {0, 1}) {
        const double left = i == 0 ? 61 : 500;
        appendTextBox(file.shapeTree(), box + i, "Heading", {left, 112, 418, 43}, {26, "tx1", "l", "t", true}, "Do");
        pugi::xml_node words = textBodyOf(appendTextBox(file.shapeTree(), label + i, "Words", {left, 162, 418, 310},
                                                        {22}, "Check the truck before you start"));
        // Starts at i, so the columns differ in length: the left one gets five copies and has six
        // points, the right one four copies and five points.
        for (int copy = i; copy < 5; ++copy)
            words.append_copy(words.child("a:p"));
    }
    // A box without width stands for a vertical line, from 122 down to 460.
    const QRectF rule(490, 122, 0, 338);
    const pugi::xml_node line = appendTextBox(file.shapeTree(), 300, "Rule", rule, {12}, "");
    set(line.child("p:spPr").child("a:prstGeom"), "prst", "line");
    appendMarkup(line.child("p:spPr"), "<a:ln w='12700'><a:solidFill><a:srgbClr val='404040'/></a:solidFill></a:ln>");
    for (const SlideShape& shape : readSlide(tidied(file)).shapes) {
        EXPECT_NE(shape.unitType, "i") << "a card that it would cross";
        // The limit concerns the rule alone; the first half of the condition lets the other shapes
        // pass.
        EXPECT_TRUE(shape.id != 300 || shape.box.bottom() < 0.95 * file.size().height());
    }
}

TEST(QuietSteps, leaveNamesLevelWithTheirRowOfSigns)
{
    const SlideFile file = sampleSlide(ShortPoints);
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    // Rows are 57.5 apart and 43 high. Name and signs share the same top and height, so their
    // middles agree at the start.
    for (int row = 0; row < 4; ++row) {
        const double top = 198 + 57.5 * row;
        appendTextBox(file.shapeTree(), label + row, "Name", {36, top, 274, 43}, {18, "tx1", "l", "ctr"}, "Delivery");
        for (int column = 0; column < 3; ++column) {
            // Ids count row by row with three to a row: row 2, column 1 gets 107. The twelve signs
            // end at 111, well below the labels.
            const pugi::xml_node sign =
                appendTextBox(file.shapeTree(), box + 3 * row + column, "Sign", {389 + 180.0 * column, top, 43, 43},
                              {16, "#FFFFFF", "ctr", "ctr"}, "2");
            set(sign.child("p:spPr").child("a:prstGeom"), "prst", "ellipse");
            // The first column is yellow and the others red, under the same white ink. This tempts
            // a choice of ink sign by sign, which the last check forbids.
            setFill(sign.child("p:spPr"), column == 0 ? "#F5B82E" : "#D9443A");
        }
    }
    for (int column = 0; column < 3; ++column)
        for (const double top : {144, 439})
            appendTextBox(file.shapeTree(), 300 + int(top) + column, "Sum", {331 + 180.0 * column, top, 158, 43},
                          {18, "tx1", "ctr", "ctr", true}, "2.50");
    appendTextBox(file.shapeTree(), 299, "Sum", {36, 439, 274, 43}, {18, "tx1", "l", "ctr", true}, "Sum");
    appendTextBox(file.shapeTree(), 298, "Key", {846, 194, 101, 72}, {12}, "3 = good");
    QHash<int, double> middles;
    QSet<QString> inks;
    for (const SlideShape& shape : readSlide(tidied(file)).shapes) {
        middles.insert(shape.id, shape.box.center().y());
        // Takes in the signs alone, as names, sums and key may have other inks.
        if (shape.id >= box && shape.id < label)
            inks.insert(shape.lines.first().ink.name());
    }
    for (int row = 0; row < 4; ++row)
        EXPECT_NEAR(middles[label + row], middles[box + 3 * row], 3) << row;
    EXPECT_EQ(inks.size(), 1);
}

TEST(QuietSteps, putTextsOnNoTightCards)
{
    // The texts are 90 high, so a step of 200 leaves 110 between them and one of 96 just 6, too
    // little for cards with edges of their own.
    for (const double step : {200, 96}) {
        const SlideFile file = sampleSlide(ShortPoints);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        for (const int i : {0, 1})
            appendTextBox(file.shapeTree(), 90 + i, "Words", {60, 130 + step * i, 840, 90}, {28, "tx1"},
                          "We dig by hand, we sow in April and we water in the evening, when the sun is low and the "
                          "soil is warm.");
        EXPECT_EQ(countPanels(tidied(file)), step == 200 ? 2 : 0) << step;
    }
}

TEST(QuietSteps, putCodeOnNoPanelWithinAWindowOfThePage)
{
    for (const bool hasWindow : {false, true}) {
        const SlideFile file = sampleSlide(ShortPoints);
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        // The window spans 90 to 870 across and 20 to 460 down, so the code lies wholly within it.
        // It does the work of a panel already.
        if (hasWindow)
            setFill(appendTextBox(layout, 900, "Window", {90, 20, 780, 440}, {1}, " ").child("p:spPr"), "#D0DCE8");
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        appendTextBox(file.shapeTree(), 90, "Code", {140, 150, 700, 140}, {16}, "$ garden sow --beds 4");
        pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 90));
        // Each further line is a copy of the first paragraph with its text replaced. All three
        // stay in one text box, hence one panel and not three.
        for (const char* line : {"$ garden water --all --evening", "$ garden rest --until spring"})
            text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line;
        EXPECT_EQ(countPanels(tidied(file)), hasWindow ? 0 : 1);
    }
}

// What goes on all around a panel is no loss below it, while half an ornament is.
TEST(QuietSteps, putPointsOnOpaquePanelsAboveAPatternButNotAcrossAnOrnament)
{
    for (const double start : {0.0, 0.35}) { // of the page's width
        SlideFile file = sampleSlide(ShortPoints);
        QImage ground(320, 180, QImage::Format_RGB32);
        ground.fill(QColor("#202020"));
        QPainter painter(&ground);
        // Draws squares of 10 in steps of 20, with every other column 10 lower. A start of 0.35
        // gives x = 112, where 112 / 20 % 2 * 10 = 10, so that column begins at 10 and the next,
        // at 132, at 0.
        for (int x = start * ground.width(); x < ground.width(); x += 20)
            for (int y = x / 20 % 2 * 10; y < ground.height(); y += 20)
                painter.fillRect(x, y, 10, 10, QColor("#343434"));
        // The painter has to finish with the image before it is saved.
        painter.end();
        QBuffer png;
        ground.save(&png, "PNG");
        pugi::xml_node page = file.shapeTree().parent();
        // A page has room for one background, so the old one goes first.
        page.remove_child("p:bg");
        // The markup is appended at the end and then moved, because the background has to stand
        // before the shape tree.
        const pugi::xml_node fill =
            page.insert_move_before(appendMarkup(page, "<p:bg><p:bgPr><a:blipFill><a:blip/><a:stretch><a:fillRect/>"
                                                       "</a:stretch></a:blipFill><a:effectLst/></p:bgPr></p:bg>"),
                                    file.shapeTree());
        set(descendants(fill, "a:blip").front(), "r:embed", file.addPicture(png.data()));
        // White letters for all the words, as the ground is dark in both cases.
        for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
            setFill(lettersOf(run), "#FFFFFF");
        const SlideFile result = tidied(file);
        int cards = 0;
        for (const SlideShape& shape : readSlide(result).shapes)
            if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card")) {
                ++cards;
                // Fully opaque, so that the pattern doesn't show through behind the words.
                EXPECT_EQ(Theme(result).fillOf(shape.node).alpha(), 255);
            }
        // Cards are expected just where the pattern covers the whole width. Starting at 0.35 it is
        // an ornament at the right, which a card would cut.
        EXPECT_EQ(cards > 0, start == 0);
    }
}
