/*
 * Checks how drawings get back to the edge they stood on, and how the template code tells cut-outs
 * at the foot of a page from others. The tests of putBackOnEdges first move shapes with moveAside,
 * so that there is a former place to go back to, and then run it inside a change of the tool.
 */
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"

#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/drawings.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(PicturesOnEdges, standThereAgainAsLargeAsTheWordsLetThem)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF foot(430, 370, 510, 160), middle(430, 40, 460, 145);
    // The place at the foot spans 370 to 530, so words at 200 leave it free. At 375 they cut into
    // it, and a scale near 0.8 is expected, 510 * 0.8 = 408. At 450 even 0.7 leaves a height of
    // 112 with its top at 418, so the drawing keeps the 460 points it was moved to.
    const struct {
        double words; // their top
        double width;
    } cases[] = {{200, 510}, {375, 400}, {450, 460}};
    for (const auto& [words, width] : cases) {
        Deck made = deck().slide().textBox("Ann Lee, the orchard behind the school").at(300, words, 600, 30);
        Shape& skyline = made.picture(plainImage(Qt::darkGreen, 510, 160)).at(430, 370, 510, 160).lastShape();
        ASSERT_EQ(moveAside(skyline, middle), S_OK);
        ASSERT_EQ(made.tool().change([&] { return putBackOnEdges(made.on(1)), S_OK; }), S_OK);
        // The tolerance is a little more than one step of the scale, 25.5 points here.
        EXPECT_NEAR(skyline.width(), width, 30) << words;
        EXPECT_EQ(std::abs(skyline.frame().bottom() - foot.bottom()) < 1, words < 400) << "else it would cover them";
    }
}

TEST(PicturesOnEdges, partsOfAFigureStayTogether)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const QPointF way(400, -50);
    // The person ends at 480 and touches no edge; the ground ends at 535 and does. Both go the
    // same way, so the ground has to stay with the person.
    Shape& person = made.shape().at(60, 100, 100, 380).lastShape();
    Shape& ground = made.shape().at(40, 400, 200, 135).lastShape();
    for (Shape* part : {&person, &ground})
        ASSERT_EQ(moveAside(*part, part->frame().translated(way)), S_OK);
    ASSERT_EQ(made.tool().change([&] { return putBackOnEdges(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(ground.frame().topLeft() - person.frame().topLeft(), QPointF(-20, 300));
}

TEST(PicturesOnEdges, cutOutsAtTheFootOfThePageAreNoPhotosForAnotherPlace)
{
    QImage skyline(500, 160, QImage::Format_ARGB32_Premultiplied);
    skyline.fill(Qt::transparent);
    // A sawtooth outline with nothing painted above it.
    for (int x = 0; x < 500; ++x)
        for (int y = x % 100; y < 160; ++y)
            skyline.setPixelColor(x, y, Qt::darkBlue);
    for (const bool isAtFoot : {true, false}) {
        Deck made = deck().slide().picture(skyline).at(300, isAtFoot ? 370 : 200, 500, 160);
        theme_template::markDrawings(made.on(1), nullptr);
        EXPECT_EQ(theme_template::isInDrawing(made.shape(1, 1)), isAtFoot);
    }
    Deck sections = deck();
    for (int number = 1; number <= 3; ++number)
        sections.slide().picture(skyline).at(300, 370, 500, 160);
    theme_template::markDrawings(sections.on(2), nullptr);
    EXPECT_FALSE(theme_template::isInDrawing(sections.shape(2, 1))) << "art of their look";
}

TEST(PicturesOnEdges, leaveWordsFreeAndDontCrowdLargeOnes)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF lamp(170, 0, 120, 220);
    // In the second round the drawing is on its edge from the start, and what makes it move is
    // that it lies on the number.
    for (const QRectF& present : {QRectF(700, 200, 120, 220), lamp}) { // where a look has put it, or had no other place
        Deck made = deck().slide(LayoutBlank).textBox("01").at(80, 100, 400, 90);
        made.lastShape().textFrame().textRange().font().setSize(66);
        Shape& drawing = made.picture(plainImage(Qt::darkGreen, 120, 220)).at(170, 0, 120, 220).lastShape();
        if (present == lamp)
            made.shape(1, 1).setLeft(160);
        ASSERT_EQ(moveAside(drawing, present), S_OK);
        ASSERT_EQ(made.tool().change([&] { return putBackOnEdges(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(drawing.top(), 0);
        const QRectF words = shapeWordBounds(made.shape(1, 1));
        EXPECT_FALSE(drawing.frame().intersects(words.adjusted(-30, 0, 30, 0)));
    }
}
