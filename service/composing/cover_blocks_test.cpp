/*
 * Lays out small covers from text boxes at known places, has them tidied in place, then opens the
 * saved result and compares sizes and positions with those put in. Each slide starts from the End
 * sample with its own shapes removed; fullCover also paints its ground dark. Boxes are followed
 * through the change by id, so the ids within a slide have to differ. The outcome is asserted
 * before the file is opened, because the opened file is dereferenced without a check.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// Shape ids, not sizes or positions. Other boxes here take 12 or 100, so that shapeOf and
// findShape can't confuse them.
constexpr int title = 10, line = 11;

// On a full colour, where words get no panel.
SlideFile fullCover()
{
    const SlideFile file = sampleSlide(End);
    // The shapes are read into a list before the first one goes, so removing nodes doesn't disturb
    // the loop.
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    pugi::xml_node slide = file.shapeTree().parent();
    appendMarkup(slide, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#203040") +
                            "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The ground was appended behind the shape tree, but p:bg has to be the first child of p:cSld,
    // so it is moved to the front.
    slide.prepend_move(slide.last_child());
    return file;
}

// Returns a copy, or a default SlideShape if the id is gone, so a lost box never leads to reading
// past the end. The node in the copy still belongs to the file that was read.
SlideShape shapeOf(const SlideContent& content, int id)
{
    const auto shape =
        std::find_if(content.shapes.begin(), content.shapes.end(), [&](auto& one) { return one.id == id; });
    return shape == content.shapes.end() ? SlideShape() : *shape;
}

} // namespace

TEST(CoverBlocks, bringSmallNamesFromThePagesFootToTheirTitle)
{
    const SlideFile file = fullCover();
    // The title ends at 280 and the names begin at 450, which leaves a gap of 170 to be closed.
    // Their left edges, 60 and 72, differ as well.
    appendTextBox(file.shapeTree(), title, "Title", {60, 230, 840, 50}, {32, "#FFFFFF"}, "Fields and tables");
    appendTextBox(file.shapeTree(), line, "Line", {72, 450, 840, 24}, {11, "#FFFFFF"}, "Ann Lee, the orchard");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const SlideContent content = readSlide(result);
    const SlideShape head = shapeOf(content, title), name = shapeOf(content, line);
    // The title has to pass 48 and the names 22, while the names stay below 0.7 of the title's new
    // size.
    EXPECT_GT(head.size(), 1.5 * 32);
    EXPECT_GT(name.size(), 2 * 11);
    EXPECT_LT(name.size(), 0.7 * head.size());
    EXPECT_NEAR(name.box.left(), head.box.left(), 1);
    // The gap is measured against the new letters: with a title of 50 it has to be below 60.
    EXPECT_LT(name.box.top() - head.box.bottom(), 1.2 * head.size());
}

// Though its longer lines may end so that they seem to stand in the middle.
TEST(CoverBlocks, beginWhereTheirTitleDid)
{
    const SlideFile file = fullCover();
    appendTextBox(file.shapeTree(), title, "Title", {200, 180, 640, 180}, {48, "#FFFFFF"},
                  "Six weeks earlier: what the pears of a small old orchard tell");
    appendTextBox(file.shapeTree(), line, "Line", {200, 365, 640, 24}, {18, "#FFFFFF"},
                  "Ann Lee, the orchard behind the old mill, Tuesday 14 March 2024");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    for (const int id : {title, line}) {
        const SlideShape shape = shapeOf(readSlide(result), id);
        const pugi::xml_node format = textBodyOf(shape.node).child("a:p").child("a:pPr");
        // Left is what DrawingML assumes without algn, so a missing attribute passes like an
        // explicit one.
        EXPECT_STREQ(format.attribute("algn").as_string("l"), "l");
        EXPECT_LT(shape.box.left(), 210);
        EXPECT_GT(shape.size(), id == title ? 48 : 18);
    }
}

// In smaller letters than on an empty page.
TEST(CoverBlocks, takeLittleRoomBelowTheArtOfThePage)
{
    const SlideFile file = fullCover();
    // The bar goes into the layout's tree, so it belongs to the page and isn't one of the slide's
    // own shapes.
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Bar", {0, 0, 960, 270}, {12}, " ").child("p:spPr"), "#C0A040");
    appendTextBox(file.shapeTree(), title, "Title", {120, 305, 560, 80}, {30, "#FFFFFF"},
                  "Where the old orchards stand, and who takes care of them");
    appendTextBox(file.shapeTree(), line, "Line", {320, 420, 500, 24}, {18, "#FFFFFF"}, "Ann Lee, the orchard");
    // Nothing is asked of the date. It is a second small line that needs room below the bar's end
    // at 270.
    appendTextBox(file.shapeTree(), 12, "Date", {320, 450, 500, 24}, {18, "#FFFFFF"}, "January 2008");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const SlideContent content = readSlide(result);
    EXPECT_GT(shapeOf(content, title).size(), 1.1 * 30);
    // They began 200 apart, at 320 and 120, and now have to share one edge.
    EXPECT_NEAR(shapeOf(content, line).box.left(), shapeOf(content, title).box.left(), 1);
}

TEST(CoverBlocks, keepNamesBelowTheSubtitleInSize)
{
    constexpr int name = 12;
    const SlideFile file = fullCover();
    appendTextBox(file.shapeTree(), title, "Title", {60, 130, 840, 50}, {40, "#FFFFFF"}, "What the pipes tell us");
    appendTextBox(file.shapeTree(), line, "Line", {60, 290, 840, 60}, {20, "#FFFFFF"},
                  "Results of the night for the zone around the bridge, with the figures of the winter before");
    appendTextBox(file.shapeTree(), name, "Name", {60, 450, 840, 24}, {12, "#FFFFFF"}, "Ann Lee, the orchard");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const SlideContent content = readSlide(result);
    // The name has to pass 15.6 but may not exceed the subtitle as it is after tidying, whatever
    // became of its former 20.
    EXPECT_GT(shapeOf(content, name).size(), 1.3 * 12);
    EXPECT_LE(shapeOf(content, name).size(), shapeOf(content, line).size());
}

// Which stays on its bar, and is no smaller than what is said below it.
TEST(CoverBlocks, growBelowAHeadline)
{
    const SlideFile file = fullCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Bar", {0, 0, 960, 90}, {12}, " ").child("p:spPr"), "#4080C0");
    appendTextBox(file.shapeTree(), title, "Title", {60, 15, 840, 60}, {40, "#FFFFFF", "ctr"}, "Orchards");
    appendTextBox(file.shapeTree(), line, "Line", {60, 290, 840, 40}, {24, "#FFFFFF", "ctr"}, "Thank you for coming");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const SlideContent content = readSlide(result);
    // The title stood from 15 to 75 on a bar that ends at 90, so it has little room to grow down.
    EXPECT_LT(shapeOf(content, title).box.bottom(), 90);
    // This asks for more than 33.6, and the next check then needs a title at least as large as
    // that.
    EXPECT_GT(shapeOf(content, line).size(), 1.4 * 24);
    EXPECT_LE(shapeOf(content, line).size(), shapeOf(content, title).size());
}

TEST(CoverBlocks, leaveWordsInTheHeadAboveItsLine)
{
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Line", {60, 80, 840, 3}, {1}, " ").child("p:spPr"), "#204080");
    const QRectF head(60, 40, 840, 30);
    // Here the box with the id line stands above the title; the ids say nothing about the order on
    // the page.
    appendTextBox(file.shapeTree(), line, "Head", head, {18, "#204080", "ctr"}, "School of orchards");
    appendTextBox(file.shapeTree(), title, "Title", {60, 230, 840, 50}, {32, "#204080", "ctr"}, "Fields and tables");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    // The line reaches from 80 to 83, and 82 lies within it: the head has to end above that and
    // the title begin below it.
    EXPECT_LT(boxOf(findShape(result.shapeTree(), line)).bottom(), 82);
    EXPECT_GT(boxOf(findShape(result.shapeTree(), title)).top(), 82);
}

// Where they stand wide apart in little room.
TEST(CoverBlocks, namesOnAPanelGrowIntoTheSpaceBetweenThem)
{
    const SlideFile file = fullCover();
    const QRectF panel(0, 240, 600, 200);
    setFill(appendTextBox(file.shapeTree(), 100, "Panel", panel, {12}, "").child("p:spPr"), "#806020");
    appendTextBox(file.shapeTree(), title, "Title", {50, 262, 530, 96}, {46, "#FFFFFF"}, "The old orchards stand");
    appendTextBox(file.shapeTree(), line, "Names", {50, 370, 530, 60}, {9, "#FFFFFF"}, "Ann Lee, the orchard");
    // Spacing is given in hundredths of a point, so 1400 puts 14 points before a name of 9. It is
    // set before the copies are made, so that all three paragraphs have it.
    pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), line)), name = text.child("a:p");
    set(name.child("a:pPr").child("a:spcBef").child("a:spcPts"), "val", 1400);
    for (int more = 0; more < 2; ++more)
        text.append_copy(name);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    // More than 12.6 is expected, with the box still ending above the panel's end at 440.
    EXPECT_GT(shapeOf(readSlide(result), line).size(), 1.4 * 9);
    EXPECT_LT(boxOf(findShape(result.shapeTree(), line)).bottom(), panel.bottom());
}

TEST(CoverBlocks, stayInTheMiddleWhateverStandsAside)
{
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const QRectF head(280, 180, 400, 60);
    // With the stamp, all boxes span 280 to 790, whose middle is 535. The words have to keep their
    // own middle, 480.
    setFill(appendTextBox(file.shapeTree(), 12, "Stamp", {660, 330, 130, 72}, {}, "").child("p:spPr"), "accent2");
    setFill(appendTextBox(file.shapeTree(), title, "Title", head, {30, "bg1", "ctr"}, "Good words for a garden")
                .child("p:spPr"),
            "accent1");
    appendTextBox(file.shapeTree(), line, "Line", {280, 270, 400, 30}, {18, "tx1", "ctr"}, "Ann Lee, the orchard");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The opened file is a temporary, so just plain values such as boxes are used from this
    // content, not nodes.
    const SlideContent content = readSlide(*SlideFile::open(work.file));
    for (const int text : {title, line})
        EXPECT_NEAR(shapeOf(content, text).box.center().x(), head.center().x(), 2) << text;
}

TEST(CoverBlocks, dontBreakAShortGreeting)
{
    const SlideFile file = fullCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Photo", {0, 0, 520, 540}, {1}, " ").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), title, "Title", {560, 200, 350, 60}, {46, "#FFFFFF"}, "Good evening!");
    appendTextBox(file.shapeTree(), line, "Line", {560, 300, 350, 30}, {16, "#FFFFFF"}, "Ann Lee, the orchard");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Letters may stay below 57.5: the greeting has a single space, and larger ones could force a
    // break there in a room 350 wide.
    EXPECT_LT(shapeOf(readSlide(*SlideFile::open(work.file)), title).size(), 1.25 * 46);
}
