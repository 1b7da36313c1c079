#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

static void layArt(const SlideFile& file, const QRectF& place)
{
    const pugi::xml_node art =
        appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Art", place, {}, "");
    setFill(art.child("p:spPr"), "#303030");
}

TEST(Pages, wordsThatStandOnArtOfTheDeckGetACalmPanel)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF words = readSlide(file).shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_TRUE(std::all_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return !one.hasText() || one.placeholder == "title" || panel->box.contains(one.seen());
    }));
    EXPECT_LT(panel->box.bottom(), shapes.last().seen().bottom() + 40);
    const Theme theme(result);
    EXPECT_GE(contrast(over(theme.fillOf(panel->node), "#303030"), shapes.last().lines.first().ink), 3);
}

TEST(Pages, noCalmPanelLiesOnTheHeadline)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideShape> before = readSlide(file).shapes;
    const QRectF words = before[1].seen();
    layArt(file, centredIn(words, words.size() / 2));
    setBox(before[0].node, {words.left(), before[1].box.top() - 50, 600, 50});
    set(textBodyOf(before[0].node).child("a:bodyPr"), "anchor", "b");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<SlideShape> shapes = readSlide(SlideFile::open(work.file).value()).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_GE(panel->box.top(), before[1].box.top() - 6);
}

TEST(Pages, noCalmPanelEndsWithinABlot)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF words = readSlide(file).shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));
    const auto panelsOf = [](const Work& work) {
        QVector<QRectF> panels;
        for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
            if (shape.unitType == "i")
                panels += shape.box;
        return panels;
    };
    const Work calm = tidiedInPlace(file);
    ASSERT_EQ(calm.outcome, Work::Done) << calm.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(calm);
    ASSERT_FALSE(panels.isEmpty());

    const double size = panels.first().height() / 6;
    const QRectF blot(panels.first().left() - size / 2, panels.first().center().y(), size, size);
    layArt(file, blot);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const QRectF& panel : panelsOf(work))
        EXPECT_TRUE(panel.contains(blot) || !panel.intersects(blot));
}

TEST(Pages, wordsThatFillThePageGetACalmPanelToo)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node list = readSlide(file).shapes[1].node, body = textBodyOf(list);
    const pugi::xml_node first = body.child("a:p");
    while (first.next_sibling())
        body.remove_child(first.next_sibling());
    set(lettersOf(runsOf(first).front()), "sz", 3200);
    for (int i = 1; i < 9; ++i)
        body.append_copy(first);
    setBox(list, {60, 110, 840, 424});
    const QRectF words = readSlide(file).shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<SlideShape> shapes = readSlide(SlideFile::open(work.file).value()).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_TRUE(panel->box.contains(words.center()));
}

TEST(Pages, wordsInARoundFormAreNotSetAcrossIt)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape text = readSlide(file).shapes[1];
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    for (const auto& [box, colour] :
         {std::pair(QRectF(200, 120, 560, 400), "#E6E6E6"), {{225, 145, 510, 350}, "#FFFFFF"}}) {
        pugi::xml_node form = appendTextBox(layout, 900, "Art", box, {}, "").child("p:spPr");
        set(form.child("a:prstGeom"), "prst", "ellipse");
        setFill(form, colour);
    }
    pugi::xml_node paragraph = textBodyOf(text.node).child("a:p");
    while (paragraph.next_sibling())
        paragraph.parent().remove_child(paragraph.next_sibling());
    const pugi::xml_node run = runsOf(paragraph).front();
    run.child("a:t").text() = "The garden opens in spring, when the gates have been painted and the paths are dry "
                              "enough for all who come with children or on wheels.";
    set(lettersOf(run), "sz", 1400);
    setBox(text.node, {340, 230, 280, 160});

    const Work work = offerFor(file, [](const Design& design) { return design.own && design.arrangement == "open"; });
    EXPECT_EQ(work.outcome, Work::Refused);
    EXPECT_EQ(work.problem.toStdString(), "lines would break or change their order");
}

TEST(Pages, noCalmPanelLiesOnTheHeadlineBelowALargeSign)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const QRectF title = content.shapes[0].seen(), words = content.shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));
    appendTextBox(file.shapeTree(), 900, "Sign", {title.left(), title.top() - 20, 300, 400}, {300}, "Q");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<SlideShape> shapes = readSlide(SlideFile::open(work.file).value()).shapes;
    EXPECT_TRUE(std::none_of(shapes.begin(), shapes.end(), [&](const SlideShape& shape) {
        return shape.unitType == "i" && shape.box.contains(title.center());
    }));
}
