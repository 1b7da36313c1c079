#include "service/composing/composing_test.h"

TEST_F(Composing, wordsBesidePicturesGrowWhereThePagesArtLeavesThemNoMoreRoom)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    appendTextBox(tree, 100, "Words", {60, 200, 345, 170}, {16},
                  "5 kg reached, total cost 2,640 for all of the parts\n"
                  "Chair legs are the real problem: a second sensor 10 cm lower would help\n"
                  "The first driver loses 2 V, next time another one or a transistor\n"
                  "Line following to really get to the store");
    for (int i = 0; i < 2; ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, {425, 153. + 176 * i, 355, 169});
    }
    const QRectF art(790, 150, 90, 350);
    pugi::xml_node master = file.root(file.master()).child("p:cSld").child("p:spTree");
    setBox(appendMarkup(master, R"(<p:sp><p:nvSpPr><p:cNvPr id="90" name="Ring"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr>)"
                                R"(<p:spPr><a:prstGeom prst="ellipse"><a:avLst/></a:prstGeom><a:noFill/>)"
                                R"(<a:ln w="38100"><a:solidFill><a:srgbClr val="E4E8EC"/></a:solidFill></a:ln>)"
                                R"(</p:spPr></p:sp>)"),
           art);
    const SlideFile result = composed(file, tidyingOf(file));
    EXPECT_GT(shapeSaying(result, "Chair legs").size(), 22);
    EXPECT_LE(boxOf(findShape(result.shapeTree(), 200)).right(), art.left());
}

TEST_F(Composing, picturesAtThreeHeightsComeIntoOneRowWithTheirCaptions)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    const QVector<QRectF> former{{60, 133, 350, 245}, {457, 122, 200, 292}, {700, 137, 200, 310}};
    const QStringList names{"Night train", "Behind the library", "Giulia and Marta"};
    for (int i = 0; i < former.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, former[i]);
        appendTextBox(tree, 100 + i, "Name", {former[i].left(), former[i].bottom() + 4, 200, 20}, {11}, names[i]);
    }
    appendTextBox(tree, 110, "Words", {60, 450, 350, 26}, {16}, "Questions: write to the club's address");
    const SlideFile result = composed(file, tidyingOf(file));
    const QRectF first = boxOf(findShape(result.shapeTree(), 200));
    for (int i = 0; i < former.size(); ++i) {
        const QRectF box = boxOf(findShape(result.shapeTree(), 200 + i)), name = shapeSaying(result, names[i]).seen();
        EXPECT_NEAR(box.top(), first.top(), 1);
        EXPECT_NEAR(box.bottom(), first.bottom(), 1);
        EXPECT_GT(name.top(), box.bottom() - 2);
        EXPECT_LT(name.top(), box.bottom() + 20);
    }
}

TEST_F(Composing, captionsKeepOneSizeBelowPicturesOfWhichOneIsMarked)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree();
    const SlideShape photo = firstOf(file, Kind::Picture);
    removeBodyTexts(file);
    const QVector<QRectF> former{{67, 118, 361, 271}, {472, 136, 424, 224}};
    const QStringList names{"Four boxes stand for tables,\nand a shoe for all that lies about",
                            "The map after three minutes of driving"};
    for (int i = 0; i < former.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo.node : tree.append_copy(photo.node);
        set(identityOf(picture), "id", 200 + i);
        setBox(picture, former[i]);
        appendTextBox(tree, 100 + i, "Name", {former[i].left(), former[i].bottom() + 6, former[i].width(), 24},
                      {12, "tx1", "ctr"}, names[i]);
    }
    appendPanel(file, 300, {342, 197, 80, 47}, "ellipse");
    const SlideFile result = composed(file, tidyingOf(file));
    EXPECT_EQ(shapeSaying(result, "Four boxes").size(), shapeSaying(result, "The map").size());
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 200)).top(), boxOf(findShape(result.shapeTree(), 201)).top(), 1);
}

TEST_F(Composing, textsBelowARowOfArrowsStayBelowTheirArrows)
{
    const SlideFile file = sampleSlide(Photo);
    removeBodyTexts(file);
    setBox(readSlide(file).shapes.first().node, {56, 14, 700, 50});
    setBox(firstOf(file, Kind::Picture).node, {690, 108, 210, 181});
    const QStringList names{"Old planks out", "Six new piles", "Decking and lights"};
    for (int i = 0; i < names.size(); ++i) {
        pugi::xml_node arrow = appendTextBox(file.shapeTree(), 100 + i, "Arrow", {56. + 196 * i, 112, 206, 58},
                                             {14, "bg1", "ctr", "ctr"}, QString("Month %1").arg(i + 1));
        setFill(arrow.child("p:spPr"), "accent1");
        set(arrow.child("p:spPr").child("a:prstGeom"), "prst", "chevron");
        appendTextBox(file.shapeTree(), 200 + i, "Name", {64. + 200 * i, 178, 180, 50}, {12}, names[i]);
    }
    appendTextBox(file.shapeTree(), 300, "Words", {64, 268, 580, 180}, {16},
                  "Cost: 74,000 from the builder\nGrant from the council: 30,000\nFrom our savings: 29,000\n"
                  "Still to find: 15,000\nBuy a plank with your name on it\nQuiz night on 2 November");
    const SlideFile result = composed(file, tidyingOf(file));
    for (int i = 0; i < names.size(); ++i) {
        const QRectF arrow = boxOf(findShape(result.shapeTree(), 100 + i));
        EXPECT_NEAR(shapeSaying(result, names[i]).box.left() - arrow.left(), 8 + 4 * i, 1);
    }
}
