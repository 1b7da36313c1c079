/*
 * Composes covers with a tidying design and checks what became of their words, panels and signs.
 * The tests change a sample slide, pick a design with firstThatFits or go through a list of
 * designs, and read the composed file back. A shape whose unitType is "i" is taken for a panel
 * laid behind words. Where one design is picked, a null result is either a failure or, for
 * formulas and hidden words, a valid answer; where a list is tried, designs whose work isn't Done
 * are passed over.
 */
#include "service/composing/composing_test.h"

// A band that would end before the right edge looks like a mistake: there the words only grow.
TEST_F(Composing, theWordsOfACoverStandOnABandThatReachesTheRightEdge)
{
    // The ornament takes a twentieth of the width. At 0.1 it leaves the page free from 0.15 to the
    // right edge, so a band can reach that edge; at 0.85 it stands in the way.
    for (const double left : {0.1, 0.85}) {
        const SlideFile file = sampleSlide(End);
        const QRectF page({}, file.size());
        const QRectF art(left * page.width(), 0, 0.05 * page.width(), page.height());
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        appendTextBox(layout, 100, "Ornament", art, {12}, " ");
        setFill(findShape(layout, 100).child("p:spPr"), "accent1");
        // The largest letters mark the title, as its id may not be known. The list must not be
        // empty, since the iterator is dereferenced at once.
        const auto titleOf = [](const SlideFile& slide) {
            const QVector<SlideShape> shapes = readSlide(slide).shapes;
            return *std::max_element(shapes.begin(), shapes.end(),
                                     [](auto& a, auto& b) { return a.size() < b.size(); });
        };

        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        ASSERT_TRUE(tidying);
        const SlideFile result = composed(file, tidying);
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const auto panel =
            std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.unitType == "i"; });
        // It is checked both ways: a missing band fails for the left ornament, and an added one
        // fails for the right ornament.
        ASSERT_EQ(panel != shapes.end(), left < 0.5);
        // With a band the title just mustn't shrink. Without one, growth by a quarter has to make
        // up for it.
        EXPECT_GE(titleOf(result).size(), (left < 0.5 ? 1 : 1.25) * titleOf(file).size());
        if (panel == shapes.end())
            continue;
        const QRectF band = panel->box;
        EXPECT_NEAR(band.right(), page.right(), 1);
        // Hues are compared rather than colours, so a lighter or darker shade of the accent
        // passes.
        EXPECT_EQ(Theme(result).fillOf(panel->node).hsvHue(), Theme(result).color("accent1").hsvHue());
        EXPECT_LT(band.height(), 0.6 * page.height());
        // The ornament is taken as 2 narrower at its right side, so a band may overlap it by that
        // much, but not more.
        EXPECT_FALSE(band.intersects(art.adjusted(0, 0, -2, 0)));
        EXPECT_TRUE(grown(band, 1).contains(titleOf(result).box));
        EXPECT_GT(contrast(titleOf(result).lines.first().ink, Theme(result).fillOf(panel->node)), 4);
    }
}

// Its letters can be as large as those of the title above it; only the title is for all to see.
TEST_F(Composing, theNameOnACoverStaysBelowItsTitle)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The ornament is near the right edge, where the test above expects no band, so the list of
    // texts isn't mixed with a panel.
    appendTextBox(layout, 100, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "accent1");
    // Sorting by the top makes the first entry the title and the last the name, even if tidying
    // has changed the order in the file. Just numbers are returned, so the slide needn't outlive
    // the call.
    const auto sizesOf = [](const SlideFile& slide) { // from the top down
        QVector<SlideShape> texts = readSlide(slide).shapes;
        std::sort(texts.begin(), texts.end(), [](auto& a, auto& b) { return a.box.top() < b.box.top(); });
        return std::pair(texts.first().size(), texts.last().size());
    };
    const QVector<SlideShape> texts = readSlide(file).shapes;
    ASSERT_EQ(texts.size(), 2);
    for (const SlideShape& shape : texts)
        for (const pugi::xml_node run : descendants(shape.node, "a:r")) {
            // The upper of the two texts is the title, whichever comes first in the list. It gets
            // 28 points and the name 29, so the name starts out larger.
            const bool isTitle = shape.box.top() == std::min(texts.first().box.top(), texts.last().box.top());
            set(lettersOf(run), "sz", isTitle ? 2800 : 2900);
            setFill(lettersOf(run), isTitle ? "tx1" : "accent2");
        }

    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const auto [title, name] = sizesOf(composed(file, tidying));
    EXPECT_GE(title, 1.25 * 28);
    // The name may keep its 29, with half a point for rounding, while the title has to reach at
    // least 35.
    EXPECT_LE(name, 29.5);
}

TEST_F(Composing, whatStandsInTheFrameOfACoverStaysInSight)
{
    for (const bool isNumber : {true, false}) {
        const SlideFile file = sampleSlide(End);
        pugi::xml_node tree = file.shapeTree();
        const QVector<SlideShape> words = readSlide(file).shapes;
        // The number stands above the words, from 115 to 155. The other sign stands below them,
        // from 300 to 340, where a growing text or a panel could cover it.
        const QRectF sign = isNumber ? QRectF(440, 115, 80, 40) : QRectF(440, 300, 80, 40);
        appendTextBox(tree, 100, "Frame", {180, 100, 600, 380}, {12}, " ");
        // A width of 38100 is 3 points, at 12700 units to the point. The frame has a line but is
        // given no fill here.
        appendMarkup(findShape(tree, 100).child("p:spPr"),
                     "<a:ln w=\"38100\"><a:solidFill>" + colorMarkup("#C03030") + "</a:solidFill></a:ln>");
        appendTextBox(tree, 101, "Sign", sign, {20}, isNumber ? "7" : " ");
        if (!isNumber)
            setFill(findShape(tree, 101).child("p:spPr"), "#203040");
        // Later shapes in the tree are painted over earlier ones. Both frame and number go behind
        // the words, but the dark sign stays last and so lies on top.
        for (const int id : isNumber ? QVector<int>{100, 101} : QVector<int>{100}) // the rest lies above the words
            tree.insert_move_before(findShape(tree, id), words.first().node);
        setBox(words.first().node, {200, isNumber ? 220. : 120., 560, 60});
        setBox(words.last().node, {200, isNumber ? 300. : 200., 560, 60});

        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        ASSERT_TRUE(tidying);
        const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
        const auto kept = std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.id == 101; });
        ASSERT_NE(kept, shapes.end());
        // Text may not touch the sign wherever it is in the list. A panel counts just when it
        // comes later, since one painted earlier lies behind the sign and hides nothing.
        for (auto other = shapes.begin(); other != shapes.end(); ++other)
            if (other != kept && (other->hasText() || (other > kept && other->unitType == "i")))
                EXPECT_FALSE(other->seen().intersects(kept->box)) << isNumber << other->text().toStdString();
    }
}

TEST_F(Composing, wordsOnAPaintedCoverAreWhite)
{
    const SlideFile file = sampleSlide(End);
    const auto colour = [](const SlideShape& shape, const QString& ink) {
        for (const pugi::xml_node run : descendants(shape.node, "a:r"))
            setFill(lettersOf(run), ink);
    };
    const QVector<SlideShape> texts = readSlide(file).shapes;
    colour(texts.first(), "#1F3864"); // which the ground takes
    colour(texts.last(), "accent1");  // it could be read there, too
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    // All lines have to be white, even those whose accent colour could be read. A shape without
    // lines has nothing to compare.
    for (const SlideShape& shape : readSlide(composed(file, tidying)).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_EQ(line.ink, QColor(Qt::white)) << line.text.toStdString();
}

TEST_F(Composing, coversKeepFormulasAndWhatIsOutOfSight)
{
    for (const bool isFormula : {true, false}) {
        const SlideFile file = sampleSlide(End);
        pugi::xml_node text = readSlide(file).shapes.last().node;
        if (isFormula) {
            // The wrapper is put where the text stands, then takes a copy as its Choice and the
            // shape itself as its Fallback, so both branches say the same.
            pugi::xml_node forms = text.parent().insert_child_before("mc:AlternateContent", text);
            set(forms, "xmlns:mc", "http://schemas.openxmlformats.org/markup-compatibility/2006");
            forms.append_child("mc:Choice").append_copy(text);
            forms.append_child("mc:Fallback").append_move(text);
        } else {
            for (const pugi::xml_node run : descendants(text, "a:r"))
                setFill(lettersOf(run), "#FFFFFF");
        }
        // The words are read after the change, so the comparison below uses what the reader makes
        // of the wrapped shape.
        const QString words = readSlide(file).shapes.last().text();
        const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
        if (!tidying) // it stays as it is
            continue;
        const QVector<SlideShape> shapes = readSlide(composed(file, tidying)).shapes;
        EXPECT_EQ(shapes.last().text(), words);
        // A panel may not cross the part of the last text that can be seen, or it would cover the
        // formula or bring hidden words to light.
        EXPECT_TRUE(std::none_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
            return shape.unitType == "i" && shape.box.intersects(shapes.last().seen());
        })) << isFormula;
    }
}

TEST_F(Composing, aCoverKeepsThePanelThatItsWordsStandOn)
{
    const SlideFile file = sampleSlide(Cover);
    const QRectF panel(0, 240, 600, 200);
    // The picture is kept and stretched over the page, and the rest goes. Nodes are removed
    // through their own parent, so a shape inside a group is found, too.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == Kind::Picture)
            setBox(shape.node, {0, 0, 960, 540});
        else
            shape.node.parent().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 100, "Panel", panel, {12}, "");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#FFFFFF");
    appendTextBox(file.shapeTree(), 101, "Title", {40, 260, 500, 60}, {36}, "Growth of gardens");
    appendTextBox(file.shapeTree(), 102, "Name", {40, 350, 500, 30}, {14}, "Ada Jones");
    Order order;
    order.kind = "title";
    for (const Design* design : offersFor(file))
        if (design->tidies())
            if (const Work work = workOn(file, design, order); work.outcome == Work::Done)
                for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                    EXPECT_FALSE(shape.unitType == "i" && shape.box.intersects(panel));
}

TEST_F(Composing, aTitleBelowItsLabelGrowsAndTheLabelStays)
{
    const SlideFile file = sampleSlide(Cover);
    for (const SlideShape& shape : readSlide(file).shapes)
        shape.node.parent().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 100, "Panel", {330, 90, 300, 100}, {12}, "");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "#4472C4");
    appendTextBox(file.shapeTree(), 101, "Label", {380, 105, 200, 70}, {54}, "Part 2");
    appendTextBox(file.shapeTree(), 102, "Title", {330, 220, 300, 60}, {40}, "Our gardens");
    appendTextBox(file.shapeTree(), 103, "Second title", {330, 290, 300, 30}, {14}, "What we have planted");
    Order order;
    // The order reaches composed but not firstThatFits, which chooses from the file alone.
    order.kind = "sectionTitle";
    const Design* tidying = firstThatFits(file, [](auto* design) { return design->tidies(); });
    ASSERT_TRUE(tidying);
    const SlideFile result = composed(file, tidying, order);
    // More than 56 is asked for, so the title passes its label, which was larger at 54 and may
    // change by 1 at most.
    EXPECT_GT(shapeSaying(result, "Our gardens").size(), 1.4 * 40);
    EXPECT_NEAR(shapeSaying(result, "Part 2").size(), 54, 1);
}

TEST_F(Composing, aCoverWithManyNamesIsNotMadeTiny)
{
    const SlideFile file = sampleSlide(Cover);
    // The designs are chosen before the names are added, so those that suit the plain cover are
    // tried on the crowded one.
    const QVector<const Design*> designs = offersFor(file);
    // Five lines, 24 apart, begin at 380 and end at 500.
    for (int i = 0; i < 5; ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Name", {100, 380.0 + 24 * i, 760, 24}, {20}, "Ada Jones, Gardener");
    Order order;
    order.kind = "title";
    for (const Design* design : designs)
        if (const Work work = workOn(file, design, order); work.outcome == Work::Done)
            for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                EXPECT_TRUE(!shape.hasText() || shape.lines.last().size >= 12) << design->file.toStdString();
}

TEST_F(Composing, aCoverThatAllLooksShowSmallerGetsTheBestOfThem)
{
    // The page is narrowed to 720 points, while the names below reach from 100 to 860 and so have
    // to be fitted.
    const SlideFile file = sampleSlide(Cover);
    set(file.root(file.target("", "officeDocument")).child("p:sldSz"), "cx", emu(720));
    const pugi::xml_node picture = firstOf(file, Kind::Picture).node;
    picture.parent().remove_child(picture);
    for (int i = 0; i < 6; ++i)
        appendTextBox(file.shapeTree(), 100 + i, "Name", {100, 340.0 + 30 * i, 760, 30}, {20}, "Ada Jones, Gardener");
    SlideContent content = readSlide(file);
    // The type is set by hand before the designs are chosen, and the order takes the same kind, so
    // that choice and work agree.
    content.type = "title";
    Order order;
    order.kind = content.type;
    const QVector<const Design*> covers = chooseDesigns(designs(), content, recognise(content), {});
    // One finished result is enough, but designs with own set don't count towards it.
    EXPECT_TRUE(std::any_of(covers.begin(), covers.end(), [&](const Design* design) {
        return !design->own && workOn(file, design, order).outcome == Work::Done;
    }));
}
