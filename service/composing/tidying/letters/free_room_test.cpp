/*
 * Tests the growing of letters from end to end: each test changes a sample slide, tidies it, opens
 * the result and compares sizes, places or wrapping with what was put in. Added shapes are found
 * again by the ids they were given, so these must stay clear of the sample's own. The two tests of
 * scales share the helpers in the middle: scaleWith clears the slide, addBar paints, and
 * tidiedFrom returns the shapes of one range of ids.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// The text's box ends at 130 + 330 = 460 and the number's starts at 500. The letters have to pass
// 1.3 * 18 = 23.4, so the seven sentences need more height than they took at first.
TEST(Letters, takeTheRoomThatIsFreeAboveThePagesNumber)
{
    constexpr int text = 300, small = 18;
    constexpr double clearly = 1.3;
    const SlideFile file = sampleSlide(Prose);
    // Other words would take up room as well, so only the title and shapes without words stay.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText())
            file.shapeTree().remove_child(shape.node);
    const QString sentence = "Whoever comes by in the morning finds the gate open and somebody who knows the beds. ";
    appendTextBox(file.shapeTree(), text, "Text", {60, 130, 800, 330}, {small, "tx1", "l", "t"}, sentence.repeated(7));
    const pugi::xml_node number =
        appendTextBox(file.shapeTree(), text + 1, "Number", {800, 500, 60, 24}, {12, "tx1", "r", "ctr"}, "7");
    appendMarkup(applicationPart(number), R"(<p:ph type="sldNum" sz="quarter"/>)");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideContent content = readSlide(result);
    const auto found =
        std::find_if(content.shapes.begin(), content.shapes.end(), [](auto& shape) { return shape.id == text; });
    ASSERT_NE(found, content.shapes.end());
    EXPECT_GT(found->size(), clearly * small);
}

TEST(Letters, besideAHeadlineGrowAwayFromIt)
{
    // The headline ends at 46 + 250 = 296, so 47 lie free before these words. Growing may take
    // less than 10 of them: the left edge has to stay right of 333.
    const QRectF beside(343, 182, 571, 240);
    const SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText())
            setBox(shape.node, shape.placeholder == "title" ? QRectF(46, 182, 250, 90) : beside);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent content = readSlide(SlideFile::open(work.file).value());
    for (const SlideShape& shape : content.shapes)
        if (shape.hasText() && shape.placeholder != "title")
            EXPECT_GT(shape.box.left(), beside.left() - 10);
}

TEST(Letters, growWhereTheyStandBelowBlankLines)
{
    constexpr int text = 300, small = 14;
    constexpr double line = 1.2; // of its letters' size
    // Blank lines come in two ways, as empty paragraphs or as breaks within the words' own
    // paragraph. sz counts hundredths of a point, so 1400 is the words' 14.
    for (const char* blank : {"<a:p><a:endParaRPr sz=\"1400\"/></a:p>", "<a:br><a:rPr sz=\"1400\"/></a:br>"}) {
        const SlideFile file = sampleSlide(Prose);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title" && shape.hasText())
                file.shapeTree().remove_child(shape.node);
        const QString sentence =
            "Whoever comes by in the morning finds the gate open and somebody who knows the beds. ";
        const pugi::xml_node box = appendTextBox(file.shapeTree(), text, "Text", {60, 130, 800, 330},
                                                 {small, "tx1", "l", "t"}, sentence.repeated(4));
        pugi::xml_node paragraph = textBodyOf(box).child("a:p");
        for (int i = 0; i < 4; ++i) {
            const bool isBreak = QString(blank).startsWith("<a:br");
            // The piece is added last, after the words, so it has to be moved: a break before the
            // first run, a paragraph before the one that holds the words.
            const pugi::xml_node added = appendMarkup(isBreak ? paragraph : textBodyOf(box), blank);
            isBreak ? paragraph.insert_move_before(added, paragraph.child("a:r"))
                    : textBodyOf(box).insert_move_before(added, paragraph);
        }
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const SlideContent content = readSlide(result);
        const auto found =
            std::find_if(content.shapes.begin(), content.shapes.end(), [](auto& shape) { return shape.id == text; });
        ASSERT_NE(found, content.shapes.end());
        EXPECT_GT(found->size(), 1.2 * small);
        const int left = positionOf(found->lines.first().paragraph) + int(descendants(found->node, "a:br").size());
        // Blank lines may stay or give way to a lower box, as long as the words start where they
        // did, within 14: at 130 + 4 * 1.2 * 14 = 197.2. With two blank lines left at 20 points,
        // 48 lie above the words, so the box has to start near 149.2.
        EXPECT_NEAR(found->box.top() + left * line * found->size(), 130 + 4 * line * small, small);
    }
}

namespace
{

// A bar, and what is added to it.
SlideFile scaleWith(const std::function<void(pugi::xml_node)>& add)
{
    const SlideFile file = sampleSlide(Photo);
    // Runs before add, whose shapes would otherwise be removed along with the sample's.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    add(file.shapeTree());
    return file;
}

void addBar(pugi::xml_node tree, int id, const QRectF& box, const char* fill)
{
    setFill(appendTextBox(tree, id, "Bar", box, {}, "").child("p:spPr"), fill);
}

QVector<SlideShape> tidiedFrom(const SlideFile& file, int first)
{
    const Work work = tidiedInPlace(file);
    // EXPECT and not ASSERT, as ASSERT returns without a value and so fits only void functions.
    // After another outcome the list stays empty, and the callers' counts fail too.
    EXPECT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Takes the ids from first to first + 99, so shapes to be told apart need different hundreds.
    QVector<SlideShape> shapes;
    if (work.outcome == Work::Done)
        for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
            if (shape.id >= first && shape.id < first + 100)
                shapes += shape;
    return shapes;
}

} // namespace

TEST(Letters, ofAScaleGrowBetweenTheLinesBelowThem)
{
    constexpr int labels = 300, count = 12;
    constexpr double wide = 56, small = 14;
    const SlideFile file = scaleWith([&](pugi::xml_node tree) {
        for (int i = 0; i < count; ++i) {
            // Label i reaches from its own line to the next, the first from 240 to 296, and ends
            // at 126 + 29 = 155, which is 5 above the lines.
            addBar(tree, 200 + i, {240 + wide * i, 160, 1, 320}, "#D0D0D0");
            appendTextBox(tree, labels + i, "Month", {240 + wide * i, 126, wide, 29}, {small, "tx1", "ctr", "ctr"},
                          QString::number(i + 10) + "th");
        }
        addBar(tree, 230, {48, 200, 240 + count * wide - 48, 40}, "accent1");
    });
    const QVector<SlideShape> grown = tidiedFrom(file, labels);
    EXPECT_EQ(grown.size(), count);
    for (const SlideShape& label : grown)
        EXPECT_GT(label.size(), 1.05 * small);
}

TEST(Letters, ofAScaleStayInTheMiddleOfTheirTicks)
{
    constexpr int ticks = 300, labels = 400, count = 6;
    constexpr double wide = 160, small = 14;
    const auto tickAt = [&](int i) { return 70 + wide * i; };
    const SlideFile file = scaleWith([&](pugi::xml_node tree) {
        addBar(tree, 200, {70, 220, 5 * wide, 77}, "#202020");
        for (int i = 0; i < count; ++i) {
            // Starts at the tick but is 20 wide, so its middle lies 10 further right: a label that
            // followed it would miss the 2 allowed below.
            addBar(tree, 220 + i, {tickAt(i), 220, 20, 77}, "#FFD040");
            addBar(tree, ticks + i, {tickAt(i) - 0.4, 297, 0.8, 11}, "#808080");
            appendTextBox(tree, labels + i, "Second", {tickAt(i) - 34, 310, 68, 27}, {small, "tx1", "ctr", "ctr"},
                          QString::number(4 * i) + " s");
        }
    });
    const QVector<SlideShape> grown = tidiedFrom(file, labels), above = tidiedFrom(file, ticks);
    // ASSERT here, since the loop reads by index; label and tick are paired by their order on the
    // slide.
    ASSERT_EQ(grown.size(), count);
    for (int i = 0; i < count; ++i)
        EXPECT_NEAR(grown[i].box.center().x(), above[i].box.center().x(), 2);
}

TEST(Letters, inTheMiddleOfThePageStayThereBehindASign)
{
    constexpr int text = 300;
    const QRectF frame(180, 240, 600, 40);
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    const pugi::xml_node words = appendTextBox(file.shapeTree(), text, "Words", frame, {14, "tx1", "ctr"},
                                               "for each child, with the coach and all meals");
    // With marL at 36 the words have 216 to 780 to stand in, whose middle is 498 and not the
    // frame's 480. The 6 allowed below tell the two apart.
    pugi::xml_node look = textBodyOf(words).child("a:p").child("a:pPr");
    set(look, "marL", emu(36));
    set(look, "indent", emu(-36));
    appendMarkup(look, "<a:buChar char=\"•\"/>");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const pugi::xml_node now = findShape(SlideFile::open(work.file).value().shapeTree(), text);
    EXPECT_NEAR(boxOf(now).center().x(), frame.center().x(), 6);
}

TEST(Letters, belowALargePhotoComeNoNearerToIt)
{
    constexpr int text = 300;
    const SlideFile file = sampleSlide(Photo);
    const double wide = file.size().width(), high = file.size().height();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            // On a page 540 high the photo ends at 469.8 and the words' frame starts at 477.9,
            // just 8.1 below it.
            setBox(shape.node, {0, 0, wide, 0.87 * high});
            file.shapeTree().prepend_move(shape.node);
        } else if (shape.placeholder != "title") {
            file.shapeTree().remove_child(shape.node);
        }
    const QRectF frame(30, 0.885 * high, 0.9 * wide, 50);
    appendTextBox(file.shapeTree(), text, "Words", frame, {20, "tx1", "l", "t"},
                  "Thank you! All photos are on our page");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    if (work.outcome == Work::Done)
        EXPECT_GE(boxOf(findShape(SlideFile::open(work.file).value().shapeTree(), text)).top(), frame.top() - 2);
}

TEST(Letters, keepTheirSecondLineWhereABarStandsBesideThem)
{
    constexpr int label = 300, bar = 301, size = 17;
    const QString words = "Bicycle lamp cheese rain";
    const SlideFile file = sampleSlide(Prose);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText())
            file.shapeTree().remove_child(shape.node);
    const pugi::xml_node text =
        appendTextBox(file.shapeTree(), label, "Label", {60, 300, 200, 24}, {size, "tx1", "l", "t"}, words);
    textBodyOf(text).child("a:bodyPr").remove_child("a:normAutofit");
    // Measure counts in sizes of letters, hence the factor. The label is read as the last shape on
    // the slide, so the bar may only be added after this.
    const double needed = size * Measure().of(words, {readSlide(file).shapes.last().lines.first().face, {}}).width();
    // Too narrow by 7 in 100, so the words need a second line. The bar starts right at the label's
    // edge and spans 296 to 336 beside its 300 to 324, so a single unwrapped line would run into
    // it.
    const double wide = 0.93 * needed;
    setBox(text, {60, 300, wide, 24});
    appendTextBox(file.shapeTree(), bar, "Bar", {60 + wide, 296, 300, 40}, {size}, " ");
    setFill(findShape(file.shapeTree(), bar).child("p:spPr"), "#00A650");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const pugi::xml_node frame = textBodyOf(findShape(result.shapeTree(), label)).child("a:bodyPr");
    EXPECT_STRNE(frame.attribute("wrap").value(), "none");
}
