/*
 * Checks which lines of a slide count as commands or code, and how the slide looks once they have
 * been arranged. The first test hands bare lines to linesOfListings. The others start from a
 * sample slide without its list, add text boxes with ids from 100 on, run it through arrangedAs
 * and read the written file back. There they find their own boxes by id or by number of lines, and
 * the new panel by its unitType "i".
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"
#include "service/reading/texts/listings.h"

TEST(Listings, areTheLinesOfCommandsAndCodeWithAllThatStandsAmongThem)
{
    // A row of lines with the flags expected for them, one digit for each line in the same order.
    struct Case {
        QStringList lines; // '@' before a bullet
        // Empty where no flags at all may come back, which is not the same as a row of zeros.
        QString belong;
    };
    // Blank lines and remarks between lines of code belong to it: "$ garden save", "" and "$
    // garden restore spring" give 111 after the 0 of the sentence that leads to them. The cases
    // with an empty string have signs of code too, such as semicolons, brackets, slashes, $ or #,
    // and still are plain words.
    const Case cases[] = {
        {{"@In the profile:", "  if [ -z \"$beds\" ]; then", "    export beds=4;", "  else", "    water all", "  fi",
          "@Why is that?"},
         "0111110"},
        {{"long beds;", "", "Garden ( Plants ):", "  sow = all",
          "  # water each of the beds in the morning and again late in the evening", "  rest( all )"},
         "111111"},
        {{"Some of the beds", "\t Do oats/rye need water", "\t ______ or not"}, ""},
        {{"Save the list", "$ garden save", "", "$ garden restore spring"}, "0111"},
        {{"@Sow the seeds.", "@Water them."}, ""},
        {{"We sow early;", "we water late;", "and we rest;"}, ""},
        {{"\t1) All of the beds (f(x) of them) that we have in the garden and/or beside it need water",
          "\t2) So do we"},
         ""},
        {{"Our costs: 4 $", "# of beds grew", "We need more room", "So do our neighbours", "Ask for land"}, ""},
    };
    for (const Case& one : cases) {
        SlideShape text;
        for (const QString& words : one.lines) {
            SlideLine line;
            // The '@' becomes the mark and is cut off, so that "@Water them." arrives as a bullet
            // with the text "Water them.". Blanks at the start of other lines stay, as code is
            // indented by them.
            line.mark = words.startsWith('@') ? Mark::Bullet : Mark::None;
            line.text = words.startsWith('@') ? words.mid(1) : words;
            text.lines += line;
        }
        QString belong;
        // Adds nothing where the result is empty, so the cases that expect "" fail on a row of
        // false flags as well.
        for (const bool does : linesOfListings(text))
            belong += does ? '1' : '0';
        // The first line tells which case failed, so each case needs at least one.
        EXPECT_EQ(belong.toStdString(), one.belong.toStdString()) << one.lines.first().toStdString();
    }
}

// Makes room for the boxes of the tests by taking the second shape out of the sample. The node is
// a handle into the file's own tree, so its removal changes the file that is returned.
static SlideFile slideWithoutList()
{
    SlideFile file = sampleSlide(ShortPoints);
    // Copied, since the content that readSlide returns is gone at the end of this statement.
    const SlideShape list = readSlide(file).shapes[1];
    list.node.parent().remove_child(list.node);
    return file;
}

TEST(Listings, standOnAPaleTintOfThePageWithLettersThatAreNoSmaller)
{
    const SlideFile file = slideWithoutList();
    appendTextBox(file.shapeTree(), 100, "Code", {60, 150, 500, 140}, {20}, "Sow and water all of them:");
    pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
    // Copies the first paragraph with its formatting and replaces the words. With the sentence
    // that leads to them, the box then has three lines, by which it is found again below.
    for (const char* line : {"$ garden sow --beds 4", "$ garden water --all"})
        text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line;
    const Work work = arrangedAs("listing", file);
    // Stops the test here, since there is no arranged file to open after any other outcome.
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();

    // Kept in a variable, as the nodes used below point into its tree and do not own it.
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto code = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.lines.size() == 3; });
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    // Both have to be there before anything reads through the iterators.
    ASSERT_NE(code, shapes.end());
    ASSERT_NE(panel, shapes.end());
    EXPECT_GE(code->size(), 20);
    const Theme theme(result);
    const QColor ground = theme.fillOf(panel->node);
    EXPECT_LT(contrast(Qt::white, ground), 1.5);
    // With letters of 20 points the panel has to start more than 20 below the top of the text, so
    // the first line stays outside it.
    EXPECT_GT(panel->box.top(), code->seen().top() + code->size()) << "what leads to it stands above";
    // A second run on its own result has to be refused, or panels would pile up.
    EXPECT_EQ(arrangedAs("listing", result).outcome, Work::Refused) << "it is what the user has";
}

TEST(Listings, thatRunOffThePageFitAgain)
{
    const SlideFile file = slideWithoutList();
    appendTextBox(file.shapeTree(), 100, "Code", {60, 150, 600, 60}, {20}, "$ garden rest");
    pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
    set(text.child("a:bodyPr"), "wrap", "none");
    // Without wrapping this line stays in one piece and runs far beyond the 600 points of its box,
    // so smaller letters have to bring it back.
    text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() =
        "$ garden water --all --beds 4 --cans 12 --from the_large_barrel --at the_end_of_day --with new_gloves_or_old";
    const Work work = arrangedAs("listing", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();

    const SlideContent result = readSlide(SlideFile::open(work.file).value());
    const auto code = std::find_if(result.shapes.begin(), result.shapes.end(), [](auto& one) { return one.id == 100; });
    ASSERT_NE(code, result.shapes.end());
    EXPECT_LT(code->size(), 20);
    // Measured against the page, not against the old box: the lines may become wider than that.
    EXPECT_LT(code->box.right(), result.size.width());
}

TEST(Listings, fitByLowerBlankLinesRatherThanBySmallLetters)
{
    const SlideFile file = slideWithoutList();
    appendTextBox(file.shapeTree(), 100, "Code", {60, 110, 500, 400}, {18}, "$ garden rest");
    pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
    // Gives 23 paragraphs, 12 commands with 11 blank ones between them. At 18 points and a usual
    // spacing of 1.2 they need almost 500 points, but the box has 400.
    for (int i = 0; i < 11; ++i) {
        // A blank paragraph has no run, so its height comes from the size given here, in
        // hundredths of a point.
        appendMarkup(text, R"(<a:p><a:endParaRPr sz="1800"/></a:p>)");
        text.append_copy(text.child("a:p"));
    }
    const Work work = arrangedAs("listing", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent result = readSlide(SlideFile::open(work.file).value());
    const auto code = std::find_if(result.shapes.begin(), result.shapes.end(), [](auto& one) { return one.id == 100; });
    ASSERT_NE(code, result.shapes.end());
    // At least 16.2 points: most of the height has to come from the blank lines.
    EXPECT_GT(code->size(), 0.9 * 18);
}

TEST(Listings, areNoTablesTypedInAUsualFace)
{
    // One blank between the words makes a command, six make columns as in a typed table, which has
    // to be left alone.
    for (const QString& blanks : {QString(" "), QString(6, ' ')}) {
        const SlideFile file = slideWithoutList();
        appendTextBox(file.shapeTree(), 100, "Code", {60, 150, 500, 140}, {20}, "Sow and water all of them:");
        pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), 100));
        // arg() replaces each %1 in a line, so both gaps get the same width.
        for (const char* line : {"$ garden%1sow%1--beds 4", "$ garden%1water%1--all"})
            text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() =
                QString(line).arg(blanks).toUtf8().constData();
        // Expects Done for the single blank and any other outcome for the six.
        EXPECT_EQ(arrangedAs("listing", file).outcome == Work::Done, blanks.size() == 1);
    }
}

TEST(Listings, takeThePanelInPlaceOfTheirFrameAndKeepWhatPointsAtThem)
{
    const SlideFile file = slideWithoutList();
    const pugi::xml_node framed =
        appendTextBox(file.shapeTree(), 100, "Code", {60, 150, 500, 90}, {20}, "$ garden sow --beds 4");
    pugi::xml_node text = textBodyOf(framed);
    for (const char* line : {"$ garden water --all", "$ garden rest"})
        text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line;
    // A line of one point, as 12700 units make a point. The panel has to replace it.
    appendMarkup(framed.child("p:spPr"),
                 "<a:ln w=\"12700\"><a:solidFill><a:schemeClr val=\"tx1\"/></a:solidFill></a:ln>");
    // Stands 50 below the top of the code's box, at 200 against 150, and has to keep that
    // distance.
    appendTextBox(file.shapeTree(), 101, "Note", {200, 200, 70, 26}, {14}, "New!");
    const Work work = arrangedAs("listing", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();

    const SlideContent result = readSlide(SlideFile::open(work.file).value());
    // They stay empty if a shape is not found, and an empty panel contains nothing, so a missing
    // one fails below.
    QRectF panel, code, note;
    for (const SlideShape& one : result.shapes) {
        if (one.unitType == "i")
            panel = one.box;
        else if (one.id == 100)
            code = one.box;
        else if (one.id == 101)
            note = one.box;
        EXPECT_FALSE(one.id == 100 && one.isPainted) << "its frame";
    }
    EXPECT_TRUE(panel.contains(note));
    EXPECT_NEAR(note.top() - code.top(), 50, 2) << "beside the same line";
}

TEST(Listings, haveAPanelThatEndsBeforeAHigherNoteBesideThem)
{
    const SlideFile file = slideWithoutList();
    const pugi::xml_node code =
        appendTextBox(file.shapeTree(), 100, "Code", {60, 240, 400, 60}, {20}, "$ garden sow --beds 4");
    const pugi::xml_node line = textBodyOf(code).child("a:p");
    line.parent().append_copy(line).child("a:r").child("a:t").text() = "$ garden water --all";
    // Reaches from 220 to 320, beyond the code's 240 to 300 on both sides, so a panel of the
    // code's height would cut through it.
    setFill(appendTextBox(file.shapeTree(), 101, "Note", {500, 220, 240, 100}, {18, "tx1"}, "Only in spring")
                .child("p:spPr"),
            "#FFFF99");
    setFill(appendTextBox(file.shapeTree(), 102, "Note", {760, 250, 120, 36}, {14, "tx1"}, "Or May").child("p:spPr"),
            "#FFFF99"); // as high as the lines, but further away
    const Work work = arrangedAs("listing", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Read from the result, since the arrangement may have moved the note.
    const QRectF note = boxOf(findShape(result.shapeTree(), 101));
    for (const SlideShape& one : readSlide(result).shapes)
        EXPECT_FALSE(one.unitType == "i" && one.box.intersects(note));
}

// Also with a note beside them, which leaves them as large as they are.
TEST(Listings, comeDownFromTheHeadlineRightAboveThem)
{
    constexpr double air = 12;
    const SlideFile file = slideWithoutList();
    // Where the letters of the headline end, not its box, which may reach further down.
    const double end = readSlide(file).shapes.first().seen().bottom();
    // Only 8 below the headline, less than the 12 of air asked for, so the code has to move down
    // for its panel.
    const pugi::xml_node code =
        appendTextBox(file.shapeTree(), 100, "Code", {60, end + 8, 400, 60}, {20}, "$ garden sow --beds 4");
    const pugi::xml_node line = textBodyOf(code).child("a:p");
    line.parent().append_copy(line).child("a:r").child("a:t").text() = "$ garden water --all";
    setFill(
        appendTextBox(file.shapeTree(), 101, "Note", {560, end + 18, 120, 30}, {14, "tx1"}, "Or May").child("p:spPr"),
        "#FFFF99");
    const Work work = arrangedAs("listing", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // How far the code went down. The note, which began 10 below the code's top, has to go as far,
    // give or take 2.
    const double moved = boxOf(findShape(result.shapeTree(), 100)).top() - (end + 8);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 101)).top() - (end + 18), moved, 2);
    for (const SlideShape& one : readSlide(result).shapes)
        EXPECT_TRUE(one.unitType != "i" || one.box.top() > end + air) << one.box.top() - end;
}
