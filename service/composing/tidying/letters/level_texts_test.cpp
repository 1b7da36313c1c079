/*
 * Checks how letters grow, or hold back, when a slide is tidied. The tests take a sample slide,
 * strip it down to its title (some keep the picture) and add boxes at fixed places in points. They
 * then tidy it and read the slide again from the file that comes back. Shapes are found again by
 * the ids they were given, by their kind or by their placeholder, so the ids of one test must not
 * overlap. Sizes are compared with bounds relative to the size at the start, not with exact
 * results.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// The words start with the same top and height as the picture, 280 to 390, and begin 25 points to
// the right of it. Tidying may move or resize them, but their frame has to end up between 276 and
// 394.
TEST(Letters, stayWithinTheHeightOfThePictureBesideThem)
{
    // Ids; the four steps take 400 to 403, so they stay clear of the text.
    constexpr int text = 300, step = 400;
    constexpr double nearly = 4;
    const QRectF picture(60, 280, 425, 110);
    const SlideFile file = sampleSlide(Photo);
    // The loop keeps the whole content alive because shapes is a member of the temporary. The
    // shapes were read beforehand, so removing nodes doesn't disturb the iteration.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, picture);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    // A row of filled boxes from 60 to 900 across, ending at 230, so that the picture and the
    // words have something above them.
    for (int i = 0; i < 4; ++i)
        setFill(
            appendTextBox(file.shapeTree(), step + i, "Step", {60 + 220.0 * i, 130, 180, 100}, {}, "").child("p:spPr"),
            "accent1");
    appendTextBox(file.shapeTree(), text, "Words", {510, 280, 390, 110}, {15, "tx1", "l", "t"},
                  "Guests wait four minutes now, not eleven. In October most of them came in by themselves, and "
                  "whoever likes to be welcomed still is. Nobody asked for the old key cards again.");
    const Work work = tidiedInPlace(file);
    // Stops the test here, since the lines below open a file that is there after success. The
    // problem is printed to tell why tidying gave up.
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF words = boxOf(findShape(result.shapeTree(), text));
    EXPECT_GE(words.top(), picture.top() - nearly);
    EXPECT_LE(words.bottom(), picture.bottom() + nearly);
}

// Compares two slides that differ just in how far the numbers reach into the boxes. Where they
// reach 30 points into them, the letters must stay smaller than where they reach 2.
TEST(Letters, keepSomeAirToTheNumberOnTheirBox)
{
    constexpr int steps = 300, numbers = 400;
    // Uses EXPECT inside, since ASSERT returns without a value and doesn't compile in a lambda
    // that returns a double.
    const auto shareOfLetters = [&](double high) { // in their box; the numbers reach as far into it
        const SlideFile file = sampleSlide(Photo);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        for (int i = 0; i < 5; ++i) {
            const QRectF box(45 + 176.0 * i, 200, 166, 130);
            setFill(appendTextBox(file.shapeTree(), steps + i, "Step", box, {14, "bg1", "ctr", "ctr"},
                                  "Boil half a litre of water for ten minutes")
                        .child("p:spPr"),
                    "accent1");
            // A number is 40 high and starts 40 above the box, less the given depth, so its bottom
            // lies at the top of the box plus that depth. With 30 it covers 190 to 230 of a box
            // that begins at 200.
            setFill(appendTextBox(file.shapeTree(), numbers + i, "Number",
                                  {box.center().x() - 20, box.top() - 40 + high, 40, 40}, {14, "tx1", "ctr", "ctr"},
                                  QString::number(i + 1))
                        .child("p:spPr"),
                    "accent2");
        }
        const Work work = tidiedInPlace(file);
        EXPECT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideContent result = readSlide(SlideFile::open(work.file).value());
        // One step stands for the five, which have the same words, size and frame.
        const auto step = std::find_if(result.shapes.begin(), result.shapes.end(),
                                       [](const SlideShape& shape) { return shape.id == steps; });
        // Relative to the height, so that a box which tidying makes taller doesn't count as larger
        // letters. At the start it is 14 / 130, about 0.11.
        return step->size() / step->box.height();
    };
    EXPECT_LT(shareOfLetters(30), shareOfLetters(2));
}

TEST(Letters, ofOneTextDontOutgrowThoseThatWereNearlyAsLarge)
{
    constexpr int line = 300, count = 7, label = 400;
    const SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < count; ++i)
        appendTextBox(file.shapeTree(), line + i, "Words", {60, 130 + 36.0 * i, 560, 34}, {16},
                      "The gate of the garden in May, seen from the lane below and the river behind it");
    appendTextBox(file.shapeTree(), label, "Label", {680, 200, 220, 60}, {17}, "The gate");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    double lines = 0, alone = 0;
    // The conditional picks the variable to assign to. The seven lines overwrite each other, so
    // the last one read counts.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.placeholder != "title")
            (shape.id == label ? alone : lines) = shape.size();
    EXPECT_GT(lines, 1.1 * 16);
    // If the lines reach 20, the label has to stay below 21.8.
    EXPECT_LT(alone, 1.09 * lines);
}

// The caption starts 2 points below the picture, as wide as it, and its words nearly fill a low
// frame. It must not hold back the text at the left, which has to pass 18.7. How large the caption
// itself becomes is left open.
TEST(Letters, ofWhatIsToldGrowThoughACaptionHasNoRoom)
{
    constexpr int told = 300, size = 17;
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, {560, 130, 340, 330});
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    // Ends with a blank, so that it can be repeated or continued without words running together.
    const QString sentence = "Whoever comes by in the morning finds the gate open and somebody who knows the beds. ";
    appendTextBox(file.shapeTree(), told, "Text", {60, 130, 460, 150}, {size, "tx1", "l", "t"}, sentence.repeated(3));
    appendTextBox(file.shapeTree(), told + 1, "Caption", {560, 462, 340, 58}, {size - 1, "tx1", "l", "t"},
                  sentence + "It is there for all.");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id == told)
            EXPECT_GT(shape.size(), 1.1 * size);
}

// Two demands that pull against each other: the sentence must pass 20.4 points, and yet its last
// line must not shrink to a short word.
TEST(Letters, ofASentenceGrowWithoutLeavingItsLastWordAlone)
{
    constexpr int steps = 300, text = 400;
    // Taken off at the left and the right, so a frame of 840 leaves 825.6 for the words.
    constexpr double inset = 7.2; // points
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i)
        setFill(
            appendTextBox(file.shapeTree(), steps + i, "Step", {60 + 220.0 * i, 130, 180, 200}, {}, "").child("p:spPr"),
            "accent1");
    appendTextBox(file.shapeTree(), text, "Words", {60, 350, 840, 60}, {17},
                  "Each of the long ropes may carry two tons. With the short pair both carried far too much, and the "
                  "longer one hung in the workshop behind the harbour all day long, in the rain");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.id == text) {
            const SlideLine& line = shape.lines.first();
            EXPECT_GT(line.size, 1.2 * 17);
            // Measure works in sizes of letters, so the width is divided by the size of the line.
            // At 21 points a frame of 840 has 39.3 of them, and the last line must be longer than
            // 3.5, about 74 points.
            EXPECT_GT(
                Measure().of(line.text, {line.face, {}, false}).lastLineIn((shape.box.width() - 2 * inset) / line.size),
                3.5);
        }
}

// The opposite case to a lone last word: these captions have to pass 20.2 points, although their
// last words move to another line as they grow. All three are checked, so one that is refused the
// growth fails the test.
TEST(Letters, growWhereALastWordTakesAnotherOneAlong)
{
    constexpr int texts = 400;
    constexpr double width = 272;
    const QStringList words{"Dried for three years. One block makes two heads, if I do not sneeze.",
                            "Winter’s whole body is crumpled paper and paste: 19 layers.",
                            "Nora paints the eyes last. After that nobody swears in the workshop."};
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < words.size(); ++i) {
        // Frames start at 50, 352 and 654. Box and caption share the left edge and the width,
        // which makes three columns with 30 between them.
        const double left = 50 + i * (width + 30);
        setFill(appendTextBox(file.shapeTree(), 300 + i, "Box", {left, 130, width, 230}, {}, "").child("p:spPr"),
                "accent1");
        appendTextBox(file.shapeTree(), texts + i, "Words", {left, 370, width, 60}, {17}, words[i]);
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Leaves out the empty boxes, which have ids from 300.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id >= texts && shape.id < texts + words.size())
            EXPECT_GT(shape.size(), 1.19 * 17);
}

// The frames of the labels end at 190 while the bars begin at 186, so they overlap by 4 points.
// Just the longest word comes near to its bar, and it must not keep the five from growing past
// 17.6.
TEST(Letters, growThoughOneOfTheirLabelsIsNearToItsBar)
{
    constexpr int labels = 300, bars = 400;
    const QStringList words{"Plum", "Apple", "Blackcurrants", "Pear", "Peach"};
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < words.size(); ++i) {
        const double top = 130 + 60.0 * i;
        appendTextBox(file.shapeTree(), labels + i, "Label", {60, top, 130, 30}, {16, "tx1", "l", "ctr"}, words[i]);
        setFill(appendTextBox(file.shapeTree(), bars + i, "Bar", {186, top, 700, 30}, {}, "").child("p:spPr"),
                "accent1");
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The bars have the higher ids and no words, so they are left out.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id >= labels && shape.id < bars)
            EXPECT_GT(shape.size(), 1.1 * 16) << shape.text().toStdString();
}

// The second note is the longest and its frame is narrow: 170 less the insets is 155.6, or about
// 11 sizes of letters at 14. That it needs one more line must not keep the three notes at their
// size.
TEST(Letters, ofLabelsGrowThoughTheNoteOfOneNeedsAnotherLine)
{
    constexpr int labels = 300;
    const QStringList notes{"full at noon", "can be changed in the shop", "gloves on"};
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    setFill(appendTextBox(file.shapeTree(), 200, "Lamp", {240, 120, 660, 370}, {}, "").child("p:spPr"), "accent1");
    for (int i = 0; i < notes.size(); ++i) {
        const QRectF box(40, 130 + 120.0 * i, 170, 50);
        const pugi::xml_node label =
            appendTextBox(file.shapeTree(), labels + i, "Label", box, {18, "tx1", "r", "t", true}, "Part");
        // A copy of the heading's paragraph, so it brings the alignment and the look of the run.
        // Size, in hundredths of a point, and weight are then set anew, as the copy would
        // otherwise be bold and 18.
        pugi::xml_node note = textBodyOf(label).append_copy(textBodyOf(label).child("a:p"));
        set(note.child("a:r").child("a:rPr"), "sz", 1400);
        set(note.child("a:r").child("a:rPr"), "b", 0);
        // pugixml copies the characters, so the temporary bytes may go at the end of the
        // statement.
        note.child("a:r").child("a:t").text() = notes[i].toUtf8().constData();
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The last line belongs to the note; the first would give the size of the heading.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id >= labels)
            EXPECT_GT(shape.lines.last().size, 1.1 * 14) << shape.text().toStdString();
}

// The text area of a diamond is the middle half of its frame in both directions, here 104 by 65 of
// 208 by 130. Words therefore break much sooner than in a box of that size, and still have to grow
// past 16.8.
TEST(Letters, growInFormsWhereTheyBreakSoonerThanInABox)
{
    constexpr int forms = 300;
    constexpr double size = 14;
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i) {
        pugi::xml_node look = appendTextBox(file.shapeTree(), forms + i, "Question", {40 + 224.0 * i, 130, 208, 130},
                                            {size, "bg1", "ctr", "ctr"}, "Can I pay in a bad month?")
                                  .child("p:spPr");
        setFill(look, "accent1");
        set(look.child("a:prstGeom"), "prst", "diamond");
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id >= forms && shape.hasText())
            EXPECT_GT(shape.size(), 1.2 * size);
}

// Title and words stand beside the picture, within its height: 90 to 240 against 50 to 290. The
// check is on the picture, whose top may move by less than 4 points when the words below the title
// change.
TEST(Letters, stayBelowTheHeadlineThatStandsWithThemBesideAPicture)
{
    constexpr int text = 300;
    const QRectF picture(40, 50, 420, 240);
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, picture);
        else if (shape.placeholder == "title")
            setBox(shape.node, {500, 90, 400, 50});
        else
            file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), text, "Words", {500, 150, 400, 90}, {14, "tx1", "l", "t"},
                  "Ruth Harland, 12 Mill Lane");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Written as an implication: shapes that are no pictures pass at once.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        EXPECT_TRUE(shape.kind != SlideShape::Kind::Picture || std::abs(shape.box.top() - picture.top()) < 4);
}

// Two circles of 96 and a triangle 104 wide stand in one column. Giving the three the same width
// would turn the circles into ellipses of 104 by 96.
TEST(Rows, leaveRoundSignsRoundBesideWiderOnes)
{
    constexpr int signs = 300;
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 3; ++i) {
        // The circles start 4 points further right, which puts the three on one middle: 64 + 48
        // and 60 + 52 are both 112.
        const pugi::xml_node sign = appendTextBox(file.shapeTree(), signs + i, "Sign",
                                                  {60.0 + 4 * (i < 2), 130 + 120.0 * i, i < 2 ? 96.0 : 104, 96},
                                                  {12, "bg1", "ctr", "ctr"}, "Vest");
        setFill(sign.child("p:spPr"), "accent1");
        set(sign.child("p:spPr").child("a:prstGeom"), "prst", i < 2 ? "ellipse" : "triangle");
        appendTextBox(file.shapeTree(), 400 + i, "Rule", {200, 150 + 120.0 * i, 300, 50}, {16, "tx1", "l", "ctr"},
                      "Wear it on each way");
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Covers the two circles, ids 300 and 301; the triangle may have sides of different length.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        EXPECT_TRUE(shape.id < signs || shape.id > signs + 1 || std::abs(shape.box.width() - shape.box.height()) < 1);
}

// Six boxes in two rows of three, with the long note in the first box of each row. At the size
// they end with, it must fit in one line or fill a fair part of its last one.
TEST(Letters, leaveNoLastWordAloneInABox)
{
    constexpr int box = 300;
    const char* const note = "find cause, name a person";
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 6; ++i) {
        const pugi::xml_node made =
            appendTextBox(file.shapeTree(), box + i, "Box", {46 + 290.0 * (i % 3), 133 + 200.0 * (i / 3), 187, 104},
                          {16, "bg1", "ctr", "ctr"}, i % 3 == 0 ? note : "has it stopped?");
        setFill(made.child("p:spPr"), "accent1");
        pugi::xml_node body = textBodyOf(made);
        // Puts a copy of the paragraph before the first and renames it, so the note comes second,
        // below a short heading of the same size.
        descendants(body.insert_copy_before(body.child("a:p"), body.child("a:p")), "a:t").front().text() = "Thursday";
    }
    // Saved and opened again, so that tidying starts from the slide as it is written to a file.
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Outlives the texts measured with it, which are held by reference in the loop.
    Measure measure;
    int notes = 0;
    // A line here is a whole paragraph, however often it breaks in its frame; otherwise the
    // comparison would miss a broken note.
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        for (const SlideLine& line : shape.lines)
            if (line.text == note) {
                ++notes;
                const Measure::Text& measured = measure.of(line.text, {line.face, {}, line.bold});
                // The frame less 7.2 points at both sides, in sizes of letters. At 16 points a
                // frame of 187 gives 10.8, so a last line has to be longer than 3.8.
                const double width = (shape.box.width() - 14.4) / line.size;
                EXPECT_TRUE(measured.linesIn(width) == 1 || measured.lastLineIn(width) > 0.35 * width) << line.size;
            }
    // Boxes 0 and 3 hold the note. Without this count the loop would also pass if it had found
    // none.
    EXPECT_EQ(notes, 2);
}

TEST(Letters, dontOutgrowThoseThatAreHeldBackBySmallerOnes)
{
    constexpr int box = 300;
    const struct {
        QRectF place;
        double size;
        const char *form, *words;
    } boxes[] = {{{552, 246, 140, 92}, 20, "roundRect", "Garden 100 beds"},
                 {{765, 170, 150, 64}, 18, "rect", "Best plan"},
                 {{765, 345, 150, 64}, 14, "rect", "How often each bed is chosen"},
                 {{310, 228, 170, 130}, 14, "hexagon", "Weather model (how likely is it there?)"},
                 {{60, 150, 165, 74}, 14, "flowChartDocument", "Records from the Natural Values Atlas"},
                 {{60, 262, 165, 74}, 14, "flowChartDocument", "My own field plots"},
                 {{60, 360, 165, 74}, 14, "flowChartDocument", "Climate, soil, height"}};
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    int id = box;
    // Ids are given in the order of the array, so the id less the first one finds the entry again
    // below. After the loop id is one past the last box.
    for (const auto& [place, size, form, words] : boxes) {
        pugi::xml_node look =
            appendTextBox(file.shapeTree(), id++, "Box", place, {size, "tx1", "ctr", "ctr"}, words).child("p:spPr");
        set(look.child("a:prstGeom"), "prst", QString(form));
        setFill(look, "#DDE8F5");
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Start values that the first shape replaces, as long as it grows less than tenfold.
    double most = 0, least = 10; // growth
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.id >= box && shape.id < id) {
            // From 18 to 21 counts as 1.17, whatever the other boxes start with.
            most = std::max(most, shape.size() / boxes[shape.id - box].size);
            least = std::min(least, shape.size() / boxes[shape.id - box].size);
        }
    EXPECT_LT(most, 1.1 * least);
}
