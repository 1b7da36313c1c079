// What stands behind a slide's content, and what its slides were made from.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/slides/slide_backgrounds.h"

#include "host/document/design.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <gtest/gtest.h>

#include <QJsonArray>
#include <QJsonDocument>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Keeps the order of the shapes, so the expected strings check that, too.
QString namesOf(const DrawingShapes& shapes)
{
    QStringList names;
    for (const drawing::AbstractShape* shape : shapes)
        names += shape->api().name();
    return names.join(' ');
}

// Slides of 960 × 540 points.
Deck decorated()
{
    Deck one = deck().slide();
    one.presentation().pageSetup().setSize(960, 540);
    // Covers 400 of 540 points in height, about 74 % of the slide, and so passes the 65 % of a
    // background.
    one.shape("wall").at(0, 0, 960, 400);
    one.shape("corner").at(0, 0, 50, 50);
    // Its centre (475, 275) lies in the middle half of the slide, so it is neither background nor
    // decoration.
    one.shape("middle").at(450, 250, 50, 50);
    // Large enough, but a shape with words and without a unit type is content.
    one.shape("text").at(0, 0, 960, 540).text("Words");
    // Textless and as large as the slide, yet its type is neither "d" nor "i", and the type wins.
    one.shape("unit").at(0, 0, 960, 540).tagged(TagKey::unitType, "t");
    // The reverse: its type makes it a background in spite of its words.
    one.shape("tagged").at(0, 0, 960, 540).text("Words").tagged(TagKey::unitType, "d");
    // A line has no area to speak of. Its centre (500, 10) lies above the middle half, which
    // begins at 135, so it is a decoration.
    one.on(1).shapes().addLine(100, 10, 900, 10)->setName("line");
    return one;
}

} // namespace

TEST(SlideBackgrounds, areLargeAndDecorationsStandAtTheEdges)
{
    Deck one = decorated();
    _Slide* slide = &one.on(1);
    const BackgroundShapes found = collectBackgroundAndDecorations(slide, nullptr, false);
    EXPECT_EQ(namesOf(found.backgrounds), "wall tagged");
    EXPECT_EQ(namesOf(found.decorations), "corner line");

    slide->layout()->shapes().addShape("rect", 0, 0, 960, 540)->setName("layout's");
    EXPECT_EQ(namesOf(collectBackgroundAndDecorations(slide, nullptr, true).backgrounds), "layout's");
    EXPECT_TRUE(collectBackgroundAndDecorations(nullptr, nullptr, true).backgrounds.empty());

    // A recognition knows better.
    const QByteArray reading = QString(R"([{"shapes": [{"shape_id": [%1], "label": {"OVO_VQ_UNIT_TYPE": "a"}}]}])")
                                   .arg(one.shape(1, 1).id())
                                   .toUtf8();
    SlideRecContext recognition;
    recognition.loadShapes(*slide, QJsonDocument::fromJson(reading).array());
    // Makes sure that the reading was taken in; otherwise the next check would fail for a reason
    // hard to see.
    ASSERT_EQ(recognition.currentUnit().units.size(), 1);
    EXPECT_EQ(namesOf(collectBackgroundAndDecorations(slide, &recognition, false).backgrounds), "tagged");

    expectWholeEdit(one.presentation(), "types", [&] {
        return deleteShapesOfUnitTypes(slide, &recognition, {"a", "t"});
    });
    // Done once more, because expectWholeEdit() leaves the deck as it was before the edit.
    EXPECT_EQ(deleteShapesOfUnitTypes(slide, &recognition, {"a", "t"}), S_OK);
    EXPECT_EQ(slide->shapes().item("wall"), nullptr);
    EXPECT_EQ(slide->shapes().item("unit"), nullptr);
    // Of seven shapes two are gone: "wall" by its recognised type and "unit" by its tag.
    EXPECT_EQ(slide->shapes().count(), 5);
}

TEST(SlideBackgrounds, leaveADrawingWholeButForTheTitlesGroup)
{
    // The group reaches from (0, 0) to (950, 530), about 97 % of the slide, though neither member
    // is large. Only the title's tag makes the difference: with it two shapes are left, without it
    // one group.
    for (const bool holdsTitle : {false, true}) {
        Deck one = deck().slide();
        one.presentation().pageSetup().setSize(960, 540);
        one.shape("plan").at(0, 0, 300, 100).text("Plan");
        one.shape("arrow").at(900, 500, 50, 30);
        if (holdsTitle)
            one.shape(1, 1).tags().add(TagKey::unitType, "a");
        ShapeRange({&one.shape(1, 1), &one.shape(1, 2)}).group();
        // Success codes aren't negative, so S_FALSE would pass as well.
        ASSERT_GE(removeBackgroundShapes(&one.on(1), nullptr, false), 0);
        EXPECT_EQ(one.on(1).shapes().count(), holdsTitle ? 2 : 1);
    }
}

TEST(SlideBackgrounds, goAlsoOutOfGroupsAndLayouts)
{
    Deck one = decorated();
    _Slide* slide = &one.on(1);
    // Puts a background into one group with plain words: "wall" has to go and "text" has to stay.
    ShapeRange({&one.shape(1, 1), &one.shape(1, 4)}).group();
    Shapes& onLayout = slide->layout()->shapes();
    onLayout.addShape("rect", 0, 0, 960, 540)->setName("layout's");
    expectWholeEdit(one.presentation(), "backgrounds", [&] { return removeBackgroundShapes(slide, nullptr, true); });
    // Leaves the layout out; the check of "layout's" below shows that its shape is still there.
    EXPECT_GE(removeBackgroundShapes(slide, nullptr, false), 0);
    EXPECT_EQ(slide->shapes().item("wall"), nullptr);
    EXPECT_EQ(slide->shapes().item("tagged"), nullptr);
    EXPECT_TRUE(slide->shapes().item("text"));
    EXPECT_TRUE(onLayout.item("layout's"));
    // The slide itself has no background left by now, and that must not keep the layout from being
    // cleared.
    EXPECT_GE(removeBackgroundShapes(slide, nullptr, true), 0);
    EXPECT_EQ(onLayout.item("layout's"), nullptr);
    EXPECT_EQ(removeBackgroundShapes(nullptr, nullptr, true), E_FAIL);
}

TEST(SlidePictures, countFromASizeOn)
{
    Deck one = deck().slide();
    // The tenth of a point keeps the rounding to float from pushing the size below the limit.
    const float smallest = float(KQUARXStyle::dpiScaled(56)) + 0.1F;
    one.picture(plainImage(Qt::red)).at(0, 0, smallest, smallest).lastShape().setName("large");
    // Tall enough but a point too narrow: both sides have to reach the limit.
    one.picture(plainImage(Qt::red)).at(0, 0, smallest - 1, 200).lastShape().setName("narrow");
    // A picture as the fill doesn't make a shape a picture.
    one.shape("filled").lastShape().setFill(
        drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::red))));
    // Large enough, but the film set on it turns it into a poster, which is left out.
    one.picture(plainImage(Qt::red)).at(0, 0, 200, 200);
    ASSERT_EQ(one.lastShape().drawing().setMedia("film", 0), S_OK);
    EXPECT_EQ(namesOf(collectSlidePictures(&one.on(1))), "large");
    EXPECT_TRUE(collectSlidePictures(nullptr).empty());
}

TEST(TemplateSummaries, tellTheDiagramsOfOtherSlides)
{
    Deck one = deck();
    // Eleven slides, with "1" and "2" twice and none on the sixth, so that repeated and missing
    // indexes are both met.
    for (const char* index : {"1", "2", "1", "3", "4", "", "5", "2", "6", "7", "8"})
        one.slide()
            .shape()
            .shape()
            .tagged(TagKey::unitType, "l_h_f")
            .tagged(TagKey::diagramGroupCode, "l1-1")
            .tagged(TagKey::templateIndex, index);
    EXPECT_EQ(firstGroupedUnitTemplateIndex(&one.on(4)), "3");
    EXPECT_EQ(firstGroupedUnitTemplateIndex(nullptr), "");
    // The expected lists hold up to three different indexes from the start of the deck up to the
    // slide, then up to three new ones from behind it. For slide 6 that is 1 2 3, then 5 6 7,
    // where the second "2" is passed over. A number past the end, 99, gives what the last slide
    // gives.
    const std::pair<int, const char*> cases[] = {{1, "2 1 3"}, {6, "1 2 3 5 6 7"}, {11, "1 2 3"}, {99, "1 2 3"}};
    for (const auto& [number, variants] : cases)
        EXPECT_EQ(collectSlideVariants(&one.presentation(), number).join(' '), variants) << number;
    EXPECT_TRUE(collectSlideVariants(nullptr, 1).isEmpty());
}

TEST(TemplateSummaries, comeForEachSlide)
{
    Deck one = deck();
    for (const char* index : {"1", "2", "", "4", "5"})
        one.slide().tagged(TagKey::templateIndex, index);
    QStringList near;
    // Joined by single spaces, an empty entry would show as a double space. So the third slide,
    // without an index, is left out, as is the second, whose neighbours these are.
    for (const QVariant& info : collectNeighbourSlideTemplateInfo(&one.on(2)))
        near += info.toMap().value("tdx").toString();
    EXPECT_EQ(near.join(' '), "1 4 5");
    // Here the slide without an index counts, too.
    EXPECT_EQ(collectSlidesTemplateInfo(&one.presentation()).size(), 5);
    // Positions count from zero: 0 and 1 are slides, while 7 and -1 lie outside the five and are
    // passed over.
    EXPECT_EQ(collectSlidesTemplateInfoAt(&one.presentation(), {0, 7, -1, 1}).size(), 2);
    EXPECT_TRUE(collectSlidesTemplateInfo(nullptr).isEmpty());
}

class CurrentSlideSummary : public HostFixture
{
};

TEST_F(CurrentSlideSummary, isOfTheSelectedSlide)
{
    _Slide* slide = presentation().slides().item(2);
    slide->select();
    slide->tags().add("kind", "x");
    EXPECT_EQ(currentSlideTagText("kind"), "x");
    EXPECT_EQ(getCurrentSlideThemeColors().size(), 12);
    // Tags a shape on the second slide only, so the checks below also show that the slide number
    // counts from one and that 0 finds nothing.
    slide->shapes().addTextBox(0, 0, 50, 50)->tags().add(TagKey::unitType, "l_h_f");
    EXPECT_TRUE(hasOnlineDiagramInfo(2));
    EXPECT_FALSE(hasOnlineDiagramInfo(1));
    EXPECT_FALSE(hasOnlineDiagramInfo(0));
}
