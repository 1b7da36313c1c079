#include "service/composing/offers_test.h"
#include "service/composing/page/shown_colours.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(HeadedPoints, comeBeforePanelsBehindTheListsAsTheyStand)
{
    SlideFile file = sampleSlide(ShortPoints);
    const pugi::xml_node model = readSlide(file).shapes[1].node;
    const QRectF box = readSlide(file).shapes[1].box;
    const pugi::xml_node heading = runsOf(textBodyOf(model).child("a:p")).front();
    heading.child("a:t").text() = "Spring";
    set(lettersOf(heading), "b", 1);
    for (const int column : {2, 1, 0}) {
        const pugi::xml_node text = column > 0 ? model.parent().insert_copy_after(model, model) : model;
        set(identityOf(text), "id", 90 + column);
        setBox(text, {box.left() + column * box.width() / 3, box.top(), box.width() * 0.3, box.height()});
    }

    const SlideContent content = readSlide(file);
    Designs designs;
    ASSERT_TRUE(designs.load("bin/service-data"));
    const QVector<const Design*> offers = chooseDesigns(designs, content, recognise(content), {});
    const auto placeOf = [&](const QString& name) {
        return std::find_if(offers.begin(), offers.end(), [&](auto* one) { return one->arrangement == name; });
    };
    ASSERT_NE(placeOf("parts"), offers.end());
    EXPECT_LT(placeOf("heads"), placeOf("parts"));
}

static SlideFile headedPoints()
{
    SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node text = textBodyOf(readSlide(file).shapes[1].node);
    while (text.child("a:p").next_sibling("a:p"))
        text.remove_child("a:p");
    const pugi::xml_node model = text.child("a:p");
    for (const QString& words : {"Spring", "Sow the seeds in time", "Summer", "Water all of the beds"}) {
        pugi::xml_node paragraph = text.append_copy(model);
        descendants(paragraph, "a:t").front().text() = words.toUtf8().constData();
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl",
            int(words.size() > 6));
    }
    text.remove_child(model);
    return file;
}

TEST(HeadedPoints, standBelowBandsInWhiteWithLettersThatAreNoSmaller)
{
    const SlideFile file = headedPoints();
    const Work work = arrangedAs("heads", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();

    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto saying = [&](const QString& words) {
        return *std::find_if(shapes.begin(), shapes.end(), [&](auto& one) { return one.text() == words; });
    };
    for (const QString& heading : {"Spring", "Summer"}) {
        const SlideShape one = saying(heading);
        const auto band = std::find_if(shapes.begin(), shapes.end(), [&](auto& shape) {
            return !shape.hasText() && shape.box.contains(one.box.center());
        });
        ASSERT_NE(band, shapes.end());
        EXPECT_EQ(one.lines.first().ink, QColor(Qt::white));
        EXPECT_GE(contrast(Qt::white, theme.fillOf(band->node)), readableContrast);
    }
    EXPECT_GE(saying("Water all of the beds").size(), readSlide(file).shapes[1].lines.last().size);
}

TEST(HeadedPoints, haveBandsInTheHeadlinesColourWhereTheOtherWouldTurnBrown)
{
    const SlideFile file = headedPoints();
    const pugi::xml_node tree = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(tree, 90, "Band", {0, 500, file.size().width(), 40}, {}, "");
    setFill(findShape(tree, 90).child("p:spPr"), "#F5A623");
    for (const pugi::xml_node run : descendants(readSlide(file).shapes[0].node, "a:r"))
        setFill(lettersOf(run), "#1F4E79");
    const Work work = arrangedAs("heads", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<QColor> fills = coloursOfFills(readSlide(result), Theme(result));
    ASSERT_FALSE(fills.isEmpty());
    EXPECT_NEAR(fills.first().hsvHue(), QColor("#1F4E79").hsvHue(), 15) << fills.first().name().toStdString();
}
