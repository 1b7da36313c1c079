// Which texts of a slide its title can be, and what it keeps as one.
#include "zenpando/theme/template/standard/standard_layouts_test.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

// In a frame of fixed height with its text in the middle, dropping two of three lines would move
// the word down. The test therefore compares where the word itself begins, not the frame, and
// allows 2 points of difference.
TEST_F(StandardLayouts, aTitleThatLosesItsEmptyLinesDoesNotSink)
{
    Deck made = deck();
    Shape& title = page(made, "text", "Harvest\r\r").shape(1, 1);
    title.textFrame().setAutoSize(FitNone);
    title.textFrame().setAnchor(AnchorMiddle);
    title.setFrame({200, 20, 500, 160});
    const auto topOfWords = [&] { return title.top() + title.drawing().textBody()->textRectangle().top() / 20.0; };
    const double before = topOfWords();

    ASSERT_TRUE(succeeded(standardise(made)));

    EXPECT_EQ(title.textFrame().textRange().text(), "Harvest");
    EXPECT_NEAR(topOfWords(), before, 2);
}

// Both boxes have the same top and height, and the second is wider and begins 60 points behind the
// first. Being first in the row has to count for more than width.
TEST_F(StandardLayouts, theWordsThatLeadARowAreItsTitle)
{
    Deck made = deck();
    Shape& title = page(made, "text", "In print |").lastShape();
    title.setFrame({60, 20, 120, 40});
    made.textBox("five editions that mattered").at(240, 20, 500, 40).tagged(TagKey::unitType, "a");

    ASSERT_TRUE(succeeded(standardise(made)));

    EXPECT_TRUE(title.isTitle());
    EXPECT_FALSE(made.lastShape().isTitle());
}

// The arrow is 1 point wide and 40 high, so by its measures alone it could pass for a stroke
// beside a title. It has to survive, and the filled box above it must not become a placeholder
// although its text leads the page.
TEST_F(StandardLayouts, boxesAndArrowsOfADrawingAreNeitherTitleNorOrnament)
{
    Deck made = deck();
    for (int number = 0; number < 4; ++number) {
        Shape& top =
            page(made, "text", "Root").at(400, 20, 120, 30).fill(drawing::Color(drawing::Color::Accent1)).lastShape();
        top.setName("Top");
        Shape& arrow = made.shape("Arrow").at(460, 55, 1, 40).lastShape();
        drawing::Outline line = arrow.line();
        line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
        line.setTail({drawing::LineEndType::Triangle});
        arrow.setLine(line);
    }
    ASSERT_TRUE(succeeded(standardise(made)));
    for (_Slide* slide : made.slides().range()) {
        EXPECT_TRUE(slide->shapes().item("Arrow"));
        EXPECT_FALSE(slide->shapes().item("Top")->isPlaceholder());
    }
}

// The disc carries the tags of a title, yet it has a fill and takes up a large part of the slide.
// Keeping the fill and staying an ordinary shape show that the tags alone do not decide.
TEST_F(StandardLayouts, theDiscInTheMiddleOfADrawingIsNoTitle)
{
    Deck made = deck();
    made.slide().tagged(TagKey::slideType, "text");
    made.shape().at(400, 100, 400, 340).fill(drawing::Color(drawing::Color::Accent1)).text("Community");
    Shape& disc = made.tagged(TagKey::unitType, "a").tagged(TagKey::unitIndex, "1").lastShape();
    ASSERT_TRUE(succeeded(standardise(made)));
    EXPECT_TRUE(disc.fill());
    EXPECT_FALSE(disc.isPlaceholder());
}

// Both slides have the same words in the same place. With "Harvest" tagged as a title on the
// second, the words name the deck and lose their role on the first; without it they remain the
// first slide's title.
TEST_F(StandardLayouts, theNameAboveOtherTitlesIsNone)
{
    for (const bool hasTitleBelow : {true, false}) {
        Deck made = deck();
        page(made, "text", "Orchard club").at(24, 18, 300, 34);
        Shape& name = made.lastShape();
        made.slide().tagged(TagKey::slideType, "text").textBox("Orchard club").at(24, 18, 300, 34);
        if (hasTitleBelow)
            made.textBox("Harvest").at(60, 70, 500, 50).tagged(TagKey::unitType, "a").tagged(TagKey::unitIndex, "1");
        ASSERT_TRUE(succeeded(standardise(made)));
        EXPECT_EQ(name.isTitle(), !hasTitleBelow);
    }
}

// Each text stands beside a picture of its own. With 20 points in both they are a pair of
// captions; at 32 points the first differs in its letters and is a title.
TEST_F(StandardLayouts, oneOfTwoCaptionsIsNoTitle)
{
    for (const bool isLarger : {false, true}) {
        Deck made = deck();
        page(made, "text", "From below").at(600, 90, 300, 40);
        Shape& caption = made.lastShape();
        made.textBox("From above").at(40, 360, 300, 40);
        caption.textFrame().textRange().font().setSize(isLarger ? 32 : 20);
        made.lastShape().textFrame().textRange().font().setSize(20);
        made.picture(plainImage(Qt::darkGreen)).at(0, 0, 560, 260);
        made.picture(plainImage(Qt::darkBlue)).at(400, 270, 560, 260);
        ASSERT_TRUE(succeeded(standardise(made)));
        EXPECT_EQ(caption.isTitle(), isLarger);
    }
}

// The same filled title is tried with and without a photo that covers the slide. On the photo it
// has to stay a shape of its own, and without one it becomes a placeholder.
TEST_F(StandardLayouts, aTitleKeepsItsPlateOnAPhoto)
{
    for (const bool isOnPhoto : {true, false}) {
        Deck made = deck();
        Shape& title = page(made, "text", "Harvest")
                           .at(40, 20, 700, 80)
                           .fill(drawing::Color(drawing::Color::Background1))
                           .lastShape();
        // Added after the title, the photo would cover it, so it is sent to the back.
        if (isOnPhoto)
            made.picture(plainImage(Qt::darkGreen)).at(0, 0, 960, 540).lastShape().zOrder(Shape::ToBack);
        ASSERT_TRUE(succeeded(standardise(made)));
        EXPECT_EQ(title.isPlaceholder(), !isOnPhoto);
    }
}

// The name is tagged like a title but grouped with its band. The group has to last, and the page
// must end up with exactly one title among its shapes.
TEST_F(StandardLayouts, theSchoolsNameOnABandIsNoTitleOfASlideThatWaitsForOne)
{
    Deck made = deck();
    made.slide(LayoutObject).tagged(TagKey::slideType, "text");
    Shape& band = made.shape().at(0, 0, 960, 60).fill(accent(1)).lastShape();
    Shape& name = made.textBox("Harwick School").at(700, 10, 240, 40).tagged(TagKey::unitType, "a").lastShape();
    ASSERT_TRUE(ShapeRange({&band, &name}).group());

    ASSERT_TRUE(succeeded(standardise(made)));

    EXPECT_FALSE(name.isFree());
    EXPECT_EQ(std::ranges::count_if(made.on(1).shapes().range(), &Shape::isTitle), 1);
}
