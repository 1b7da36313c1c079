/*
 * Builds slides with lists, paragraphs, photos or rules, has them redesigned and measures the
 * panels in the result. An offer comes from a named arrangement, from a design of its own in rows
 * or two columns, or from tidying in place; its outcome is checked before its file is opened.
 * Edits go through node handles, so they change even a const file, and many tests save and reopen
 * it so that the offer starts from what was written. Shapes and lines read earlier keep their old
 * values, which lets tests compare the result with them.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// The shape id given to what a test adds, with list + 1 for a second shape. Ids outlast saving, so
// a shape can be found again in the result.
constexpr int list = 100;
constexpr double hang = 27;

// Two lists side by side, with marks that begin where their frames do.
SlideFile twoLists()
{
    SlideFile file = sampleSlide(ShortPoints);
    // The shapes were read before the loop starts, so removing their nodes does not disturb it.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    // The frames begin at 80 and 500. With a width of 360 the first ends at 440, which leaves 60
    // between the two.
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node first = descendants(appendTextBox(file.shapeTree(), list + i, "List",
                                                         {80 + 420.0 * i, 170, 360, 120}, {18}, "Grown without water"),
                                           "a:p")
                                   .front();
        set(first.child("a:pPr"), "marL", emu(hang));
        set(first.child("a:pPr"), "indent", -emu(hang));
        // A paragraph has one kind of mark or none, so the element for none has to go before a
        // character is set.
        first.child("a:pPr").remove_child("a:buNone");
        set(first.child("a:pPr").append_child("a:buChar"), "char", QString("•"));
        // The copies are taken once the mark and the indents are set and so carry both; only their
        // words differ.
        for (const char* words : {"Sold at the gate of the farm", "Kept until the spring"})
            descendants(first.parent().append_copy(first), "a:t").front().text() = words;
    }
    return file;
}

// Goes by the start of the shape's name. The panels come in the order in which readSlide gives the
// shapes, and the tests that speak of a first and a last panel rely on it.
QVector<QRectF> panelsOf(const SlideFile& file)
{
    QVector<QRectF> panels;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "))
            panels += shape.box;
    return panels;
}

} // namespace

TEST(NewPanels, holdTheMarksOfTheirListsAndKeepApart)
{
    const Work offer = arrangedAs("parts", twoLists());
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const SlideFile result = SlideFile::open(offer.file).value();
    const QVector<QRectF> panels = panelsOf(result);
    for (int i = 0; i < 2; ++i) {
        const QRectF text = boxOf(findShape(result.shapeTree(), list + i));
        // The centre alone would not do: the marks begin at the very edge of the frame, so a panel
        // has to begin further left to hold them.
        EXPECT_TRUE(std::any_of(panels.begin(), panels.end(), [&](const QRectF& panel) {
            return panel.contains(text.center()) && panel.left() < text.left();
        }));
    }
    // Takes each pair once, as the second index stays below the first.
    for (int i = 0; i < panels.size(); ++i)
        for (int other = 0; other < i; ++other)
            EXPECT_GT(gapBetween(panels[i], panels[other]), 5);
}

// Whose letters are large already.
TEST(NewPanels, holdTwoListsInPlacesOfTheirLayout)
{
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.placeholder == "title" || !shape.hasText())
            continue;
        // The copy comes with the id of its model and needs one of its own before either can be
        // told apart. It is not visited by the loop, whose shapes were read before.
        pugi::xml_node other = shape.node.parent().insert_copy_after(shape.node, shape.node);
        set(identityOf(other), "id", list);
        // The first list now ends at 460 and the second begins at 490, both equally high, so their
        // panels should be equally high too.
        setBox(shape.node, {60, 130, 400, 300});
        setBox(other, {490, 130, 400, 300});
        for (const pugi::xml_node text : {shape.node, other})
            for (const pugi::xml_node run : descendants(text, "a:r"))
                set(lettersOf(run), "sz", 2800);
    }
    const Work offer = arrangedAs("parts", SlideFile::open(file.save()).value());
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(offer.file).value());
    ASSERT_EQ(panels.size(), 2);
    EXPECT_NEAR(panels.first().height(), panels.last().height(), 1);
}

TEST(NewPanels, turnAStrongGreenIntoASoftTintBelowLongTexts)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node theme = file.root(file.target(file.master(), "theme"));
    // Turns the accents and the second dark colour into one green, so that a design has no softer
    // accent to fall back on. An entry holds a single colour, hence the removal of what was there.
    for (pugi::xml_node entry : theme.child("a:themeElements").child("a:clrScheme").children())
        if (QString(entry.name()).startsWith("a:accent") || is(entry, "a:dk2")) {
            entry.remove_children();
            set(entry.append_child("a:srgbClr"), "val", "00853E");
        }
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, {520, 130, 390, 270});
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    const QString sentence = "Most people asked about the sirens at night and the crossing at the old mill. ";
    // The sentence has 78 characters with its closing space, so the box holds 390 of them beside
    // the photo.
    appendTextBox(file.shapeTree(), list, "Words", {60, 130, 440, 270}, {16, "tx1", "l", "t"}, sentence.repeated(5));
    const Work work = arrangedAs("split", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    int panels = 0;
    // These panels are told by their unit type and not by name. Counting them makes the test fail
    // if none is found, as the check of the colour would then never run.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.unitType == "i") {
            ++panels;
            // The green has no red at all, which makes its saturation 1 in this model; a fill
            // below 0.6 cannot be the plain accent.
            EXPECT_LT(Theme(result).fillOf(shape.node).hslSaturationF(), 0.6);
        }
    EXPECT_EQ(panels, 1);
}

// Leaves the choice of look to the offer but admits only designs marked as own, so that rows in
// another design do not count.
static Work setInRows(const SlideFile& file)
{
    return offerFor(file, [](const Design& design) { return design.own && design.arrangement == "rows"; });
}

TEST(NewPanels, holdNoBareSigns)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // The same slide is done while its last point still has words, which ties the later outcome to
    // the dots alone.
    EXPECT_EQ(setInRows(file).outcome, Work::Done);
    readSlide(file).shapes[1].lines.last().paragraph.child("a:r").child("a:t").text() = "...";
    EXPECT_NE(setInRows(file).outcome, Work::Done);
}

TEST(NewPanels, standBelowABoldLineThatLeadsToThem)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> points = readSlide(file).shapes[1].lines;
    // The first point keeps its level and the others go one below it, which makes it the line that
    // leads to them.
    for (const SlideLine& line : points.mid(1)) {
        pugi::xml_node paragraph = line.paragraph;
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", 1);
    }
    const Work work = setInRows(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Works both ways: the leading line has to be bold, and a line with other words must not be.
    // Only the title is exempt.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(shape.placeholder == "title" || line.bold == (line.text == points.first().text))
                << line.text.toStdString();
}

// Where the words began in line with it.
TEST(NewPanels, ofParagraphsBeginWhereTheHeadlineDoes)
{
    const SlideFile file = sampleSlide(Prose);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideShape title = readSlide(result).shapes.first();
    const QVector<QRectF> panels = panelsOf(result);
    ASSERT_FALSE(panels.isEmpty());
    // The words of the headline begin inside its frame, by the inset it has or inherits. The file
    // gives that in EMU; without one the format's default of 7.2 points holds, so a frame at 50
    // has its words at 57.2.
    const pugi::xml_attribute inset = Inheritance(result, title.node).ofFrame("lIns");
    const double words = title.box.left() + (inset ? inset.as_double() / emuPerPoint : 7.2);
    EXPECT_NEAR(panels.first().left(), words, 3);
    // The right margin has to mirror the left one: words at 57.2 on a page 960 wide ask for an end
    // near 902.8.
    EXPECT_NEAR(panels.first().right(), result.size().width() - words, 3);
}

TEST(NewPanels, holdSmallerPointsWithTheLargeOneAboveThem)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> points = readSlide(file).shapes[1].lines;
    pugi::xml_node text = points.first().paragraph.parent();
    // The points were read beforehand, so the loop does not come upon the paragraphs it inserts.
    for (const SlideLine& line : points) {
        set(lettersOf(line.paragraph.child("a:r")), "sz", 2400);
        for (const char* words : {"Whoever has a bed comes along", "All bring their own tools"}) {
            // Both copies go directly below the large point, so the second one ends up above the
            // first. They take over its 24 points and are then set to 12.
            const pugi::xml_node below = text.insert_copy_after(line.paragraph, line.paragraph);
            below.child("a:r").child("a:t").text() = words;
            set(lettersOf(below.child("a:r")), "sz", 1200);
        }
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // One panel for each large point; if the smaller ones had panels of their own, there would be
    // three times as many.
    EXPECT_EQ(panelsOf(SlideFile::open(work.file).value()).size(), points.size());
}

TEST(NewPanels, ofParagraphsHaveAirOnTintedPaper)
{
    const SlideFile file = sampleSlide(Prose);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F3F7E6") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The background has to stand before the shape tree in the slide's markup, but was appended
    // behind it.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<QRectF> panels = panelsOf(result);
    ASSERT_GT(panels.size(), 1);
    // The check above makes sure that there is a second panel to measure to.
    const double between = panels[1].top() - panels[0].bottom();
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.placeholder != "title" && shape.hasText()) {
            // Both distances grow with the letters: at a size of 20 the panels need more than 6
            // between them, and the first words more than 16 below the top of their panel.
            EXPECT_GT(between, 0.3 * shape.size());
            EXPECT_GT(shape.seen().top() - panels[0].top(), 0.8 * shape.size());
        }
}

TEST(NewPanels, endWhereTheLineBelowTheHeadlineDoes)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF title = readSlide(file).shapes.first().seen();
    // The width is chosen so that the rule ends at 85 % of the page whatever the title's left
    // edge: on a page 960 wide that is 816.
    const QRectF rule(title.left(), title.bottom(), 0.85 * file.size().width() - title.left(), 2);
    appendTextBox(file.shapeTree(), list, "Rule", rule, {}, "");
    pugi::xml_node look = findShape(file.shapeTree(), list).child("p:spPr");
    // A shape has a single fill, so the empty one makes way for the accent colour that turns this
    // box into a visible line.
    look.remove_child("a:noFill");
    appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1") + "</a:solidFill>");
    const Work work = setInRows(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(work.file).value());
    ASSERT_FALSE(panels.isEmpty());
    // The panels have to stop at the end of the rule and not at that of the headline or the list.
    EXPECT_NEAR(panels.first().right(), rule.right(), 1);
}

TEST(NewPanels, holdParagraphsInHardlyLargerLetters)
{
    const SlideFile file = sampleSlide(Prose);
    const QVector<SlideLine> paragraphs = readSlide(file).shapes[1].lines;
    // At 28 points the letters have little room to grow, and yet each paragraph has to get its
    // panel.
    for (const SlideLine& one : paragraphs)
        for (const pugi::xml_node run : one.paragraph.children("a:r"))
            set(lettersOf(run), "sz", 2800);
    const Work work = setInRows(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_EQ(panelsOf(SlideFile::open(work.file).value()).size(), paragraphs.size());
}

TEST(NewPanels, holdASingleParagraphThatGrows)
{
    const SlideFile file = sampleSlide(Prose);
    const SlideShape text = readSlide(file).shapes[1];
    // Removes all but the first paragraph. The text read before still has its old size and words,
    // with which the result is compared below.
    for (const SlideLine& line : text.lines.mid(1))
        line.paragraph.parent().remove_child(line.paragraph);
    const Work work = setInRows(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<QRectF> panels = panelsOf(result);
    ASSERT_EQ(panels.size(), 1);
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.text() == text.lines.first().text) {
            // Growth has to show: from a size of 20 the letters must come to more than 21.
            EXPECT_GT(shape.size(), 1.05 * text.size());
            EXPECT_TRUE(panels.first().contains(shape.box.center()));
        }
}

TEST(NewPanels, leaveSomeOfThePageBelowThem)
{
    constexpr double foot = 0.94; // of its height
    const SlideFile file = sampleSlide(ShortPoints);
    const QSizeF page = file.size();
    // The list reaches down to 6 above the page's edge. On a page 540 high that is 534, while the
    // panels have to end above 507.6, so they cannot just take over its frame.
    setBox(readSlide(file).shapes[1].node, QRectF(QPointF(60, 130), QPointF(page.width() - 60, page.height() - 6)));
    const Work work = setInRows(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(work.file).value());
    ASSERT_FALSE(panels.isEmpty());
    EXPECT_LT(panels.last().bottom(), foot * page.height());
}

// Such as would fill the page.
TEST(NewPanels, behindPointsLeaveSomeOfThePageBelowThem)
{
    constexpr double foot = 0.03; // of the page's width
    const SlideFile file = sampleSlide(ShortPoints);
    // Hides the shape id of the same name within this test.
    const SlideShape list = readSlide(file).shapes[1];
    setBox(list.node, {60, 120, 840, 400});
    pugi::xml_node words = textBodyOf(list.node);
    // Adds copies of the first paragraph until there are five; the count is taken anew each time
    // round.
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 5)
        words.append_copy(words.child("a:p"));
    for (const pugi::xml_node run : descendants(words, "a:r"))
        set(lettersOf(run), "sz", 3200);
    const Work offer = tidiedInPlace(file);
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(offer.file).value());
    ASSERT_EQ(panels.size(), 5);
    // The margin at the foot is measured by the page's width: for 960 by 540 it is 28.8, so the
    // last panel has to end above 511.2, although the list's own box goes down to 520.
    EXPECT_LT(panels.last().bottom(), file.size().height() - foot * file.size().width());
}

TEST(NewPanels, holdManyShortPointsInTwoColumns)
{
    constexpr int count = 13;
    const SlideFile file = sampleSlide(ShortPoints);
    const pugi::xml_node first = readSlide(file).shapes[1].lines.first().paragraph;
    pugi::xml_node text = first.parent();
    // Set before the copies are made, so that all thirteen points have the same short words.
    descendants(first, "a:t").front().text() = "Early beans";
    while (first.next_sibling("a:p"))
        text.remove_child(first.next_sibling("a:p"));
    for (int i = 1; i < count; ++i)
        text.append_copy(first);
    // Two columns could hold something other than points, so the design is asked for by what it
    // holds as well.
    const Work work = offerFor(file, [](const Design& design) {
        return design.own && design.arrangement == "two-columns" && design.holds == "points";
    });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(work.file).value());
    ASSERT_EQ(panels.size(), count);
    // With 13 points the left column takes seven, 0 to 6, and the right one six. Panel 13 / 2 + 1
    // = 7 is thus the first on the right and has to be level with panel 0.
    EXPECT_NEAR(panels.first().top(), panels[count / 2 + 1].top(), 1);
    EXPECT_LT(panels.first().right(), panels.last().left());
}

// Nor does a single one for all lie on a full colour.
TEST(NewPanels, areNotSpentOnSignsAlone)
{
    struct Case {
        bool hasWords, isOrange;
    };
    // Words in all points give a panel for each. Dots in the last one leave a single panel for the
    // whole list, and on the orange page not even that.
    for (const auto& [hasWords, isOrange] : {Case{true, false}, {false, false}, {false, true}}) {
        const SlideFile file = sampleSlide(ShortPoints);
        if (isOrange) {
            appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F26522") +
                                                        "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
            file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
        }
        const SlideShape points = readSlide(file).shapes[1];
        // Only the last point loses its words; one bare sign is enough to change the panels of the
        // whole list.
        if (!hasWords)
            descendants(points.lines.last().paragraph, "a:t").front().text() = "...";
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        EXPECT_EQ(panelsOf(SlideFile::open(work.file).value()).size(), hasWords   ? points.lines.size()
                                                                       : isOrange ? 0
                                                                                  : 1);
    }
}

TEST(NewPanels, holdNoNoteFarBelowTheLastPoint)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node text = readSlide(file).shapes[1].lines.first().paragraph.parent();
    // Two empty paragraphs set the note apart from the points above it, though all are in one text
    // box.
    for (const char* words : {"", "", "All of it is told at the gate"}) {
        pugi::xml_node paragraph = text.append_copy(text.child("a:p"));
        pugi::xml_node look = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
        // The copied paragraph may bring a mark of its own, which has to go before it is set to
        // have none.
        look.remove_children();
        look.append_child("a:buNone");
        if (*words == 0) {
            // Each call removes one run and fails when none is left, which ends the loop and
            // leaves an empty paragraph.
            while (paragraph.remove_child("a:r")) {
            }
            continue;
        }
        paragraph.child("a:r").child("a:t").text() = words;
        set(lettersOf(paragraph.child("a:r")), "sz", 1200);
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Not even the points above the note get panels, since the note shares their text box.
    EXPECT_TRUE(panelsOf(SlideFile::open(work.file).value()).isEmpty());
}

TEST(NewPanels, leaveTheLineAboveThemItsTab)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape points = readSlide(file).shapes[1];
    // Puts all points but the first one level down, so that the first is the line above the panels
    // and the one which the tab belongs to.
    for (const SlideLine& line : points.lines.mid(1)) {
        pugi::xml_node paragraph = line.paragraph;
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", 1);
    }
    const QColor blue("#004586");
    const QRectF frame(60, 130, 840, 40); // which its lines run out of
    setBox(points.node, frame);
    pugi::xml_node tab = appendTextBox(file.shapeTree(), list, "Tab", grown(frame, 4), {}, "");
    setFill(tab.child("p:spPr"), blue.name());
    // Later shapes are drawn over earlier ones, so the tab has to come before the list or it would
    // cover the words.
    file.shapeTree().insert_move_before(tab, points.node);
    const Work work = setInRows(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.text() == points.lines.first().text) {
            EXPECT_EQ(Theme(result).fillOf(shape.node), blue);
            EXPECT_STREQ(textBodyOf(shape.node).child("a:bodyPr").attribute("anchor").value(), "ctr");
        }
}

TEST(NewPanels, holdAParagraphLevelWithThePhotoBesideIt)
{
    struct Case {
        bool isPhotoLeft, hasPaper;
    };
    // The photo stands on the right, on the left, and on the right once more with a sheet of paper
    // behind it.
    for (const auto& [isPhotoLeft, hasPaper] : {Case{false, false}, {true, false}, {false, true}}) {
        const SlideFile file = sampleSlide(Photo);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.kind == SlideShape::Kind::Picture)
                setBox(shape.node, {isPhotoLeft ? 60.0 : 520.0, 130, 380, 270});
            else if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        const QString sentence = "Most people asked about the sirens at night and the crossing at the old mill. ";
        // The words keep 30 from the photo on either side: they end at 490 before a photo at 520,
        // or begin at 470 after one that ends at 440.
        appendTextBox(file.shapeTree(), list, "Words", {isPhotoLeft ? 470.0 : 60.0, 130, 430, 270},
                      {18, "tx1", "l", "t"}, sentence.repeated(4));
        if (hasPaper) {
            pugi::xml_node tree = file.shapeTree();
            // The paper ends at 768, in the midst of a photo that goes from 520 to 900, so its
            // edge is no guide for the panel.
            const pugi::xml_node paper = appendTextBox(tree, list + 1, "Paper", {0, 0, 768, 540}, {}, "");
            setFill(paper.child("p:spPr"), "bg1");
            // Goes to the head of the shapes, right behind the properties of the tree, so that all
            // the others are drawn over it.
            tree.insert_move_after(paper, tree.child("p:grpSpPr"));
        }
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QVector<QRectF> panels = panelsOf(result);
        ASSERT_EQ(panels.size(), 1) << isPhotoLeft;
        for (const SlideShape& shape : readSlide(result).shapes)
            if (shape.kind == SlideShape::Kind::Picture) {
                // Top and bottom both have to agree, so the panel is as high as the photo, and it
                // must not reach under it.
                EXPECT_NEAR(shape.box.top(), panels.first().top(), 1) << isPhotoLeft;
                EXPECT_NEAR(shape.box.bottom(), panels.first().bottom(), 1) << isPhotoLeft;
                EXPECT_FALSE(shape.box.intersects(panels.first())) << isPhotoLeft;
            }
    }
}

TEST(NewPanels, behindWordsBesideAPhotoStandInLineWithThePictureBelowThem)
{
    // The lower picture goes from 50 to 584, while the words added further down go from 62 to 562.
    const QRectF photo(600, 130, 300, 300), below(50, 380, 534, 90);
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            // The second picture is a copy that shares the image of the first and needs only an id
            // and a box of its own.
            pugi::xml_node second = file.shapeTree().append_copy(shape.node);
            set(identityOf(second), "id", list + 1);
            setBox(second, below);
            setBox(shape.node, photo);
        } else if (shape.placeholder != "title") {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(
        file.shapeTree(), list, "Words", {62, 130, 500, 200}, {22, "tx1", "l", "t"},
        QString("Most people asked about the sirens at night and the crossing at the old mill. ").repeated(3));
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(SlideFile::open(work.file).value());
    ASSERT_EQ(panels.size(), 1);
    // The edges are those of the picture below, 50 and 584. A panel that merely put the same
    // margin around the words would miss the right one: 12 on the left, but 22 on the right.
    EXPECT_NEAR(panels.first().left(), below.left(), 0.1);
    EXPECT_NEAR(panels.first().right(), below.right(), 0.1);
}

TEST(NewPanels, holdPointsBelowAPictureThatStandsBesideTheHeadline)
{
    const SlideFile file = sampleSlide(Photo);
    // The picture ends at 210 and the headline at 140, so the list at 250 lies below both and has
    // the full width.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, {60, 40, 320, 170});
        else if (shape.placeholder == "title")
            setBox(shape.node, {410, 40, 490, 100});
        else
            file.shapeTree().remove_child(shape.node);
    pugi::xml_node first =
        descendants(appendTextBox(file.shapeTree(), list, "List", {60, 250, 840, 120}, {22},
                                  "Grown without any water and sold at the gate of the farm from May on"),
                    "a:p")
            .front();
    first.child("a:pPr").remove_child("a:buNone");
    set(first.child("a:pPr").append_child("a:buChar"), "char", QString("•"));
    // Copied once the mark is in place, so all three points have one.
    for (const char* words : {"Kept in the cellar of the old school until the next spring comes",
                              "Given away to all who helped with the beds and the hedge"})
        descendants(first.parent().append_copy(first), "a:t").front().text() = words;
    appendTextBox(file.shapeTree(), list + 1, "Thanks", {60, 430, 840, 40}, {22}, "Thanks to all who came");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // One for each of the three points; the thanks below them are in a box of their own and must
    // not add a fourth.
    EXPECT_EQ(panelsOf(SlideFile::open(work.file).value()).size(), 3);
}

// As far as the box or the page's rule goes, which is below or above them.
TEST(NewPanels, behindPointsKeepApartFromABoxAndStandInLineWithItOrARule)
{
    constexpr double leastGap = 13;
    // Both go from 60 to 890, so one pair of edges serves for either case. The list itself goes on
    // to 900, which shows whether a panel follows it instead.
    const QRectF box(60, 330, 830, 110), rule(60, 90, 830, 1);
    for (const bool isBox : {true, false}) {
        const SlideFile file = sampleSlide(ShortPoints);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "title")
                setBox(shape.node, {150, 20, 600, 54});
            else
                file.shapeTree().remove_child(shape.node);
        pugi::xml_node points = textBodyOf(appendTextBox(file.shapeTree(), list, "Points", {60, 105, 840, 210}, {23},
                                                         "We water the beds each morning"));
        pugi::xml_node look = points.child("a:p").child("a:pPr");
        look.remove_child("a:buNone");
        set(look.append_child("a:buChar"), "char", QString("•"));
        // The new points are copies of the first, whose mark has to be set by then.
        for (const char* point : {"Nobody sows before the frost is over", "The harvest is for all", "Tools come back"})
            points.append_copy(points.child("a:p")).child("a:r").child("a:t").text() = point;
        // The box is put on the slide itself and the rule on its layout, where it belongs to the
        // page and not to the content.
        const pugi::xml_node page =
            isBox ? file.shapeTree() : descendants(file.root(file.layout()), "p:spTree").front();
        setFill(appendTextBox(page, list + 1, "Next", isBox ? box : rule, {20}, isBox ? "Next year we want a pump" : "")
                    .child("p:spPr"),
                "#9DB8D5");
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const QVector<QRectF> panels = panelsOf(SlideFile::open(work.file).value());
        ASSERT_FALSE(panels.isEmpty());
        for (const QRectF& panel : panels) {
            // Above the box a panel has to end before 317, which is 330 less the gap of 13. With
            // the rule nothing lies below, so the page's height is the only limit.
            EXPECT_LT(panel.bottom(), isBox ? box.top() - leastGap : file.size().height());
            EXPECT_NEAR(panel.left(), box.left(), 0.1) << isBox;
            EXPECT_NEAR(panel.right(), box.right(), 0.1) << isBox;
        }
    }
}
