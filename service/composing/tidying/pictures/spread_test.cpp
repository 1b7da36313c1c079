#include "service/composing/composing_test.h"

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
