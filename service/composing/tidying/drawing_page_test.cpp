#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Pages, wordsThatStandOnArtOfTheDeckGetACalmPanel)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF words = readSlide(file).shapes[1].seen();
    const pugi::xml_node art = appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Art",
                                             centredIn(words, words.size() / 2), {}, "");
    setFill(art.child("p:spPr"), "#303030");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_TRUE(std::all_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return !one.hasText() || one.placeholder == "title" || panel->box.contains(one.seen());
    }));
    const Theme theme(result);
    EXPECT_GE(contrast(over(theme.fillOf(panel->node), "#303030"), shapes.last().lines.first().ink), 3);
}
