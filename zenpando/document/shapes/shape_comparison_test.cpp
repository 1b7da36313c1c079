// When two shapes count as the same.
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/view_access.h"

#include "host/document/fillformat.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

#include <functional>

using namespace BEAUTIFYDOCUMENT;

// The same shape on two slides, with one difference. "Equivalent" bears small moves and other texts.
TEST(ShapeComparison, oneDifferenceIsEnough)
{
    // Gives the lambdas of the table one common type.
    const auto edit = [](auto&& change) { return std::function<void(Shape&)>(change); };
    const drawing::Color red = drawing::Color::fromRgb(0xFFFF0000);
    const struct {
        const char* name;
        std::function<void(Shape&)> change;
        // Expected of drawingShapesEqual, and of contentTreesEqual too, since each slide holds
        // just this one shape.
        bool isEqual;
        // Expected of shapesEquivalent. A width of 120 instead of 100 stays below the limit of a
        // quarter. A height of 200 instead of 100 does not, though the shape's centre stays where
        // it was.
        bool isEquivalent;
    } cases[] = {
        {"none", edit([](Shape&) {}), true, true},
        {"name and tag", edit([](Shape& s) { s.setName("b"), s.tags().add("a", "b"); }), true, true},
        {"a little to the side", edit([](Shape& s) { s.setLeft(s.left() + 1); }), false, true},
        {"far away", edit([](Shape& s) { s.setLeft(s.left() + 80); }), false, false},
        {"a little larger", edit([](Shape& s) { s.setWidth(s.width() * 1.2f); }), false, true},
        {"twice as large", edit([](Shape& s) { s.setFrame(s.frame().adjusted(0, -50, 0, 50)); }), false, false},
        {"turned", edit([](Shape& s) { s.setRotation(5); }), false, true},
        {"fill", edit([&](Shape& s) { s.setFill(drawing::Fill::solid(red)); }), false, false},
        {"no fill", edit([](Shape& s) { s.setFill(drawing::Fill()); }), false, false},
        {"line", edit([](Shape& s) { s.lineFormat().setWeight(5); }), false, false},
        {"glow", edit([](Shape& s) {
             // The two shapes otherwise agree, so the glow alone has to make both answers false.
             drawing::Effects effects;
             effects.glow = drawing::GlowEffect{drawing::Color(), 9};
             s.setEffects(effects);
         }),
         false, false},
        {"text", edit([](Shape& s) { s.textFrame().textRange().setText("Other"); }), false, true},
        {"bold", edit([](Shape& s) { s.textFrame().textRange().font().setBold(true); }), false, true},
        {"centred", edit([](Shape& s) { s.textFrame().textRange().paragraphFormat().setAlignment(AlignRight); }), false,
         true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // A new deck for each case, so that no change carries over into the next one.
        Deck one = deck();
        for (int slide = 0; slide < 2; ++slide)
            one.slide().shape("a").at(100, 100, 100, 100).text("Words");
        // Only the shape on the second slide changes; the first remains the measure.
        test.change(one.shape(2, 1));
        drawing::AbstractShape* first = &one.shape(1, 1).drawing();
        drawing::AbstractShape* second = &one.shape(2, 1).drawing();
        EXPECT_EQ(drawingShapesEqual(first, second), test.isEqual);
        EXPECT_EQ(shapesEquivalent(first, second), test.isEquivalent);
        EXPECT_EQ(contentTreesEqual(&one.on(1), &one.on(2)), test.isEqual);
    }
    // Two missing shapes are not alike: null never matches, not even null.
    EXPECT_FALSE(shapesEquivalent(nullptr, nullptr));
}

TEST(ShapeComparison, picturesAreEqualWhenTheirDataIs)
{
    // Slides 1 and 2 get the same red from two separately made images, so a match must come from
    // the data. Slide 3 differs in its data only, slide 4 has an ordinary shape.
    Deck one = deck().slide().picture(plainImage(Qt::red)).slide().picture(plainImage(Qt::red));
    one.slide().picture(plainImage(Qt::blue)).slide().shape().at(0, 0, 30, 20);
    const auto drawn = [&](int slide) { return &one.shape(slide, 1).drawing(); };
    EXPECT_TRUE(shapesEquivalent(drawn(1), drawn(2)));
    EXPECT_FALSE(shapesEquivalent(drawn(1), drawn(3)));
    EXPECT_FALSE(shapesEquivalent(drawn(1), drawn(4)));
    EXPECT_TRUE(drawingShapesEqual(drawn(1), drawn(2)));
    EXPECT_FALSE(drawingShapesEqual(drawn(1), drawn(3))); // though both elements read the same

    // The sevens show which fields the reader writes. For a shape without a picture the first pair
    // keeps them, the next two pairs take the shape's size of 30 by 20, and the last pair becomes
    // 0.
    CropState crop{7, 7, 7, 7, 7, 7, 7, 7};
    EXPECT_EQ(readPictureCrop(&one.shape(4, 1), &crop), S_OK);
    EXPECT_EQ(crop, (CropState{7, 7, 30, 20, 30, 20, 0, 0}));
    // With a picture nothing of the earlier content may remain: the result is the picture's own
    // crop state.
    EXPECT_EQ(readPictureCrop(&one.shape(1, 1), &crop), S_OK);
    EXPECT_EQ(crop, one.shape(1, 1).picture().crop().state());
    EXPECT_EQ(readPictureCrop(nullptr, &crop), E_FAIL);
    // Swaps the two numbers within each pair; the pairs keep their order.
    EXPECT_EQ(transposed(CropState{1, 2, 3, 4, 5, 6, 7, 8}), (CropState{2, 1, 4, 3, 6, 5, 8, 7}));
}

TEST(ShapeComparison, backgroundsAreSingleShapes)
{
    // Slide 1 has two shapes and slide 2 has none, but both have a background to compare.
    Deck one = deck().slide().shape().shape().slide();
    EXPECT_TRUE(singleShapeRangesEqual(one.on(1).background(), one.on(2).background()));
    one.on(2).background().item(1)->setFill(drawing::Fill());
    EXPECT_FALSE(singleShapeRangesEqual(one.on(1).background(), one.on(2).background()));
    // Even the same range does not equal itself once it holds two shapes.
    EXPECT_FALSE(singleShapeRangesEqual(one.on(1).shapes().range(), one.on(1).shapes().range()));
    EXPECT_TRUE(singleShapeRangesEqual({}, {}));
}

TEST(RequestTexts, countsAndSizesAreRounded)
{
    // 1 and 2 share a text, 4 and 5 stand for themselves, and from 6 on the text is open-ended. 0
    // means that there is no limit to the items.
    const std::pair<int, const char*> counts[] = {{0, "all"}, {1, "1-2"}, {2, "1-2"}, {4, "4"}, {5, "5"}, {6, "ge6"}};
    for (const auto& [count, text] : counts)
        EXPECT_EQ(itemCountBucket(count), text);
    // A format without a size of its own counts as 360, which is 18 points at 20 units each.
    text::PropertySet format;
    EXPECT_EQ(fontSizeWholePoints(format), 360);
    // 250 is 12.5 points and comes out as 12, so 240; 259 is 12.95 points and goes up to 13, so
    // 260. A whole size stays as it is.
    for (const auto& [size, whole] : {std::pair(250, 240), {259, 260}, {360, 360}}) {
        format.setSize(size);
        EXPECT_EQ(fontSizeWholePoints(format), whole);
    }
}
