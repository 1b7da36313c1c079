// Blocks of shapes that move into a place, and where shapes stand on the screen.
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/slides/view_access.h"

#include "host/document/table.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Takes points, so that the targets read in the same unit as the frames they are compared with; a
// point is 20 twips.
QRectF twips(double left, double top, double width, double height)
{
    return {left * 20, top * 20, width * 20, height * 20};
}

// Two shapes that fill a block of 200 × 100 points at (100, 100).
Deck block()
{
    return deck().slide().shape("a").at(100, 100, 50, 100).shape("b").at(200, 150, 100, 50);
}

} // namespace

TEST(ShapePlacement, aBlockMovesIntoItsPlace)
{
    // In the first case the 2:1 block becomes 100 × 50 in a square of 100, which leaves 25 above
    // and below. In the last one the source is narrower than the block: shape b starts at the
    // source's right half and beyond, and so lands past the right side of the target, from 50 to
    // 100.
    const struct {
        const char* name;
        bool keepAspect;
        QRectF target;
        QRectF source;
        double scale;
        // The expected frames are points, while target and source are twips.
        QRectF a;
        QRectF b;
    } cases[] = {
        {"half the size, in the middle", true, twips(0, 0, 100, 100), {}, 1, {0, 25, 25, 50}, {50, 50, 50, 25}},
        {"scaled from the middle", true, twips(0, 0, 400, 400), {}, 0.5, {100, 150, 50, 100}, {200, 200, 100, 50}},
        {"stretched", false, twips(0, 0, 400, 100), {}, 1, {0, 0, 100, 100}, {200, 50, 200, 50}},
        {"scaled from the corner", false, twips(10, 10, 400, 200), {}, 0.5, {10, 10, 50, 100}, {110, 60, 100, 50}},
        {"from another place",
         false,
         twips(0, 0, 50, 50),
         twips(100, 100, 100, 100),
         1,
         {0, 0, 25, 50},
         {50, 25, 50, 25}},
    };
    for (const auto& one : cases) {
        // A new deck for each case, as the layout starts from where the shapes stand.
        Deck made = block();
        const ShapeRange shapes = made.on(1).shapes().range();
        EXPECT_EQ(layoutShapesInRect(one.target, shapes, one.keepAspect, one.source, one.scale), S_OK) << one.name;
        EXPECT_EQ(made.shape(1, 1).frame(), one.a) << one.name;
        EXPECT_EQ(made.shape(1, 2).frame(), one.b) << one.name;
    }

    Deck moved = block();
    const ShapeRange shapes = moved.on(1).shapes().range();
    // The middle of the block is (200, 150) and that of the target (200, 100), so both shapes go
    // up by 50 and keep their sizes.
    EXPECT_EQ(centerShapesInRect(twips(0, 0, 400, 200), shapes), S_OK);
    EXPECT_EQ(moved.shape(1, 1).frame(), QRectF(100, 50, 50, 100));
    EXPECT_EQ(shapesOuterRect(collectRangeShapes(shapes, Collect::TopLevel)), twips(100, 50, 200, 100));
}

// A block can be as flat as a line, and hold what has a size of its own.
TEST(ShapePlacement, linesAndTablesGoAlong)
{
    Deck one = deck().slide();
    Shape* line = one.on(1).shapes().addLine(100, 100, 200, 100);
    // The second round starts from the line that the first one left, 50 wide at a height of 25.
    // Stretching puts it at the top of the target, keeping the aspect puts it in the middle.
    for (const bool keepAspect : {true, false}) {
        EXPECT_EQ(layoutShapesInRect(twips(0, 0, 50, 50), ShapeRange({line}), keepAspect), S_OK);
        EXPECT_EQ(line->frame(), QRectF(0, keepAspect ? 25 : 0, 50, 0));
    }
    Shape* table = one.on(1).shapes().addTable(2, 2, 0, 0, 200, 100);
    EXPECT_EQ(layoutShapesInRect(twips(10, 20, 400, 300), ShapeRange({table})), S_OK);
    EXPECT_EQ(table->frame(), QRectF(10, 20, 400, 300));
    // Two equal columns share the new width of 400, which shows that the cells grew with the
    // frame.
    EXPECT_EQ(table->table()->columnWidth(2), 200);
}

TEST(ShapePlacement, happensWhollyOrNotAtAll)
{
    Deck one = block();
    // With a table in the block, the layout also takes the way through the table fitting, which
    // has steps of its own that can fail.
    one.on(1).shapes().addTable(2, 2, 300, 300, 200, 100);
    const ShapeRange shapes = one.on(1).shapes().range();
    const QRectF target = twips(0, 0, 90, 70);
    expectWholeEdit(one.presentation(), "layout", [&] { return layoutShapesInRect(target, shapes); });
    expectWholeEdit(one.presentation(), "centre", [&] { return centerShapesInRect(target, shapes); });

    const std::string before = contentOf(one.presentation());
    // The null stands last on purpose: the first shape must not have moved by the time it is
    // found.
    EXPECT_EQ(layoutShapesInRect(target, ShapeRange({&one.shape(1, 1), nullptr})), E_FAIL);
    // Source and target are the same here, so the shapes map onto themselves and the table is not
    // fitted anew.
    EXPECT_EQ(layoutShapesInRect(shapes.outerRectangle(), shapes), S_OK);
    EXPECT_EQ(centerShapesInRect(shapes.outerRectangle(), shapes), S_OK);
    EXPECT_TRUE(contentOf(one.presentation()) == before);
}

// These tests need a view on the screen, which the fixture brings along with its presentation.
class PlacesOnScreen : public HostFixture
{
};

TEST_F(PlacesOnScreen, shapesAreFoundInTheirView)
{
    IKView* core = view().coreView();
    const QSizeF page = presentation().slides().item(1)->size();
    // A quarter in from each side and half as large: the shape's middle is the page's middle at
    // any zoom.
    Shape* shape = presentation().slides().item(1)->shapes().addShape("rect", page.width() / 4, page.height() / 4,
                                                                      page.width() / 2, page.height() / 2);
    const QRect seen = shapeRectInView(core, shape);
    const QRect area = core->areaRectangle().toRect();
    // Two pixels of play, because places in the view are rounded to whole pixels.
    EXPECT_NEAR(seen.width(), area.width() / 2, 2);
    EXPECT_LE((seen.center() - area.center()).manhattanLength(), 2);
    EXPECT_LE((mapRectToView(core, seen).center() - seen.center()).manhattanLength(), 2);

    EXPECT_TRUE(mapRectToView(core, {}).isNull());
    EXPECT_TRUE(mapRectToView(nullptr, seen).isNull());
    EXPECT_TRUE(shapeRectInView(core, nullptr).isNull());
    EXPECT_TRUE(shapeRectInView(nullptr, shape).isNull());
    // The pointer can still be passed on after the removal, and the answer is a null rectangle.
    shape->remove();
    EXPECT_TRUE(shapeRectInView(core, shape).isNull());
}

TEST(ShapePlacement, photosGoToTheOtherSideAsTheyAre)
{
    Deck made = deck().slide().shape("arrow").at(100, 100, 50, 100);
    made.picture(plainImage(Qt::darkGreen)).at(200, 100, 100, 50).shape("frame").at(200, 100, 100, 60);
    Shapes& shapes = made.on(1).shapes();
    // The picture and its frame are the second and third shape, counted from 1. As a group from
    // 200 to 300 they move as one.
    Shape* photo = ShapeRange({shapes.range().item(2), shapes.range().item(3)}).group();
    ASSERT_EQ(mirrorOnPage(shapes.range()), S_OK);
    const double width = made.on(1).size().width();
    EXPECT_EQ(photo->left(), width - 300);
    // The group moves to the other side but is not turned over, since a mirrored photo would show
    // its subject the wrong way round. The arrow is only drawn and does get the flip.
    EXPECT_FALSE(photo->horizontalFlip());
    EXPECT_EQ(made.shape(1, 1).left(), width - 150);
    EXPECT_TRUE(made.shape(1, 1).horizontalFlip());
}
