/*
 * Sets columns, headings, pictures and captions on sample slides, has them tidied and measures the
 * boxes in the file that comes back. pageOf clears a sample, then each test adds or moves shapes,
 * calls tidiedInPlace and opens the returned bytes as a new slide. Shapes are found again by their
 * ids there, so a copied picture needs an id of its own before the slide is tidied. Boxes are in
 * points, with y growing downwards.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

constexpr int first = 301;
const QStringList texts{"Meet your team",
                        "Own your first project, with a monthly talk about all that went well and not so", "Look back"};

// Without what stands in its body.
SlideFile pageOf(SampleSlide sample)
{
    SlideFile file = sampleSlide(sample);
    // The list of shapes is complete before the first node goes, so removing nodes doesn't disturb
    // the loop. Shapes with a group of 0 or more stay too, beside the title and the pictures.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder != "title" && shape.kind != SlideShape::Kind::Picture)
            shape.node.parent().remove_child(shape.node);
    return file;
}

// How far apart they begin on the tidied slide, in points.
double unevenness(const SlideFile& file, int columns)
{
    const Work work = tidiedInPlace(file);
    // ASSERT_EQ needs a function that returns nothing, so the outcome is checked with EXPECT_EQ
    // here.
    EXPECT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The highest column has the smallest top. Tops of 200, 203 and 201 leave 200 and 203, so the
    // result is 3. The ids have to run on from first without a gap.
    double highest = 1e9, lowest = 0;
    for (int id = first; id < first + columns; ++id) {
        const double top = boxOf(findShape(result.shapeTree(), id)).top();
        highest = std::min(highest, top);
        lowest = std::max(lowest, top);
    }
    return lowest - highest;
}

} // namespace

// Three columns stand 290 apart, each with a filled box above its words. The words differ much in
// length, so they need different numbers of lines, and still their tops may differ by less than a
// point only.
TEST(Columns, beginOnOneLevelBelowARowOfBoxesWhateverStandsBelowThem)
{
    const SlideFile file = pageOf(Flow);
    for (int i = 0; i < texts.size(); ++i) {
        const double left = 60 + 290 * i;
        setFill(appendTextBox(file.shapeTree(), 200 + i, "Step", {left, 150, 270, 40}, {16}, "Step").child("p:spPr"),
                "accent1");
        appendTextBox(file.shapeTree(), first + i, "Words", {left, 200, 200, 70}, {14}, texts[i]);
        // The sign begins at 262, while the frame of the words reaches down to 200 + 70 = 270, so
        // the two overlap by 8 points from the start.
        setFill(appendTextBox(file.shapeTree(), 400 + i, "Sign", {left, 262, 40, 20}, {}, "").child("p:spPr"),
                "accent2");
    }
    EXPECT_LT(unevenness(file, texts.size()), 1);
}

// The columns span 60 to 350 and 370 to 660, and the picture begins at 700. That leaves 20 points
// between the columns and 40 before the picture, with a short text beside a long one.
TEST(Columns, beginOnOneLevelBesideAPicture)
{
    const SlideFile file = pageOf(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, {700, 150, 150, 110});
    for (int i = 0; i < 2; ++i)
        appendTextBox(file.shapeTree(), first + i, "Words", {60 + 310.0 * i, 150, 290, 300}, {20}, texts[i]);
    EXPECT_LT(unevenness(file, 2), 1);
}

// Columns have to get wider without running into each other, once with little room between them
// and once with more.
TEST(Columns, growInLineWithTheHeadlineAndKeepApart)
{
    constexpr int columns = 4;
    constexpr double left = 60, wide = 133, small = 12;
    const struct {
        const char* words;
        double apart;
    } cases[] = {{"Dig the beds before spring", 60}, {"Dig the beds before spring and sow them in April", 100}};
    for (const auto& one : cases) {
        const SlideFile file = pageOf(ShortPoints);
        for (int i = 0; i < columns; ++i)
            appendTextBox(file.shapeTree(), first + i, "Words", {left + (wide + one.apart) * i, 200, wide, 100},
                          {small}, one.words);
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const auto column = [&](int i) { return boxOf(findShape(result.shapeTree(), first + i)); };
        // More than 1.4 * 133 = 186.2 is asked for. In the first case columns begin 133 + 60 = 193
        // apart, which would leave under 7 points between them, so the others have to move to the
        // right as well. In the second case the step of 233 has room enough for that width.
        EXPECT_GT(column(0).width(), 1.4 * wide);
        EXPECT_NEAR(column(0).left(), left, 2);
        for (int i = 1; i < columns; ++i)
            EXPECT_GT(column(i).left() - column(i - 1).right(), small);
    }
}

// Each picture is 200 wide below a heading of 260, so it begins (260 - 200) / 2 = 30 further right
// to share its middle. The words below have the picture's left edge and width.
TEST(Columns, keepTheirPicturesBelowTheirHeadings)
{
    constexpr int pictures = 500;
    constexpr double left = 90, step = 450, wide = 260, small = 200;
    const SlideFile file = pageOf(Photo);
    const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    for (int i = 0; i < 2; ++i) {
        // The second picture is a copy of the first, which has its new id and place by then. Both
        // are set again below, or findShape couldn't tell the two apart.
        const pugi::xml_node picture = i == 0 ? photo : photo.parent().insert_copy_after(photo, photo);
        set(picture.first_child().child("p:cNvPr"), "id", pictures + i);
        setBox(picture, {left + i * step + (wide - small) / 2, 190, small, 130});
        const pugi::xml_node heading = appendTextBox(file.shapeTree(), first + i, "Heading",
                                                     {left + i * step, 130, wide, 40}, {18, "bg1", "ctr"}, "Before");
        setFill(heading.child("p:spPr"), "accent1");
        appendTextBox(file.shapeTree(), 400 + i, "Words", {left + i * step + (wide - small) / 2, 335, small, 40}, {18},
                      "All are happy");
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const auto boxFor = [&](int id) { return boxOf(findShape(result.shapeTree(), id)); };
    for (int i = 0; i < 2; ++i) {
        // Growing alone isn't enough: a picture that gets wider than 220 from its left edge only
        // would lose the middle of its heading, which the next check holds to 2 points.
        EXPECT_GT(boxFor(pictures + i).width(), 1.1 * small);
        EXPECT_NEAR(boxFor(pictures + i).center().x(), boxFor(first + i).center().x(), 2);
    }
}

// Two pictures stand side by side, each with a caption that begins at its left edge, 9 points
// below it. The text at the bottom is 648 wide and spans both, from 36 to 338 + 36 + 310 = 684.
TEST(Captions, beginAtTheEdgeOfTheirPictureWhereTheyDid)
{
    constexpr int second = 300;
    constexpr double left = 36, top = 108, step = 338, wide = 310;
    const SlideFile file = pageOf(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            // The copy goes into the tree after the shapes were listed, so the loop doesn't come
            // to it and copy it again.
            const pugi::xml_node other = shape.node.parent().insert_copy_after(shape.node, shape.node);
            set(other.first_child().child("p:cNvPr"), "id", second);
            setBox(shape.node, {left, top, wide, 232});
            setBox(other, {left + step, top, wide, 232});
        }
    const char* captions[] = {"Good: whole stain, edge of the wall visible, taken in daylight",
                              "Bad: what is this? And where is it? How big?"}; // nearly as wide as the picture
    for (int i = 0; i < 2; ++i)
        appendTextBox(file.shapeTree(), first + i, "Words", {left + i * step, 349, wide, 58}, {14}, captions[i]);
    appendTextBox(file.shapeTree(), 400, "Words", {left, 428, 648, 50}, {16},
                  "Ask for 3 to 5 photos of each room, one of them with a folding rule or a bottle beside the damage.");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const auto leftOf = [&](int id) { return boxOf(findShape(result.shapeTree(), id)).left(); };
    // The second caption is compared with its picture as both stand after tidying, so they may
    // move, but only together.
    EXPECT_NEAR(leftOf(first + 1), leftOf(second), 2);
}

// The headings share the middle of their pictures, at 259 and 700, but the words below don't:
// theirs lie at 247 and 688. Tidying may not draw pictures and headings apart because of that.
TEST(Columns, keepTheirPicturesBelowTheMiddleOfTheirHeadings)
{
    constexpr int headings = 200, second = 300;
    const QRectF pictures[] = {{127, 177, 264, 148}, {568, 177, 264, 148}};
    const SlideFile file = pageOf(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            // The copy gets 300 and stands on the right, the first picture gets 301 and stands on
            // the left. So the order of the ids runs against that of the places, and the checks at
            // the end pair them crosswise.
            const pugi::xml_node other = shape.node.parent().insert_copy_after(shape.node, shape.node);
            set(other.first_child().child("p:cNvPr"), "id", second);
            set(shape.node.first_child().child("p:cNvPr"), "id", second + 1);
            setBox(shape.node, pictures[0]);
            setBox(other, pictures[1]);
        } else {
            // Unlike pageOf alone, this takes the title away too, so only the two pictures are
            // left before the headings come.
            shape.node.parent().remove_child(shape.node);
        }
    for (int i = 0; i < 2; ++i) {
        const double middle = pictures[i].center().x();
        setFill(appendTextBox(file.shapeTree(), headings + i, "Heading", {middle - 170, 98, 340, 54},
                              {26, "bg1", "ctr", "ctr"}, "With the hedge")
                    .child("p:spPr"),
                "accent1");
        // Ten more than first gives 311 and 312, clear of 301, which the left picture has here.
        appendTextBox(file.shapeTree(), first + 10 + i, "Words", {middle - 177, 344, 330, 98}, {18},
                      "Everyone helps to cut it, and whoever has no shears sweeps up what the others leave behind");
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    // A slide that tidying leaves alone is fine as well, as its headings are in the middle
    // already. Then the slide is measured as it was built.
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    const auto middleOf = [&](int id) { return boxOf(findShape(result.shapeTree(), id)).center().x(); };
    EXPECT_NEAR(middleOf(headings), middleOf(second + 1), 4);
    EXPECT_NEAR(middleOf(headings + 1), middleOf(second), 4);
}

// A single sentence below a picture is dressed as a list with one bullet. It still has to begin
// near the picture's left edge, as a caption would.
TEST(Captions, areNoListsBelowAPicture)
{
    constexpr double left = 60;
    const SlideFile file = pageOf(Photo);
    int picture = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            setBox(shape.node, {left, 130, 600, 180});
            picture = shape.id;
        }
    const pugi::xml_node paragraph =
        descendants(appendTextBox(file.shapeTree(), first, "List", {left - 7, 330, 700, 90}, {18},
                                  "They have promised to pay by the end of the month, as always"),
                    "a:p")
            .front();
    // A margin of 27 with an indent of -27 makes a hanging bullet: the sign stands at the edge and
    // the words begin 27 points further in.
    pugi::xml_node own = paragraph.child("a:pPr");
    set(own, "marL", emu(27));
    set(own, "indent", -emu(27));
    // A paragraph may have just one kind of bullet, so the mark for none has to go before a sign
    // is added.
    own.remove_child("a:buNone");
    set(own.append_child("a:buChar"), "char", QString("•"));
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), first)).left(),
                boxOf(findShape(result.shapeTree(), picture)).left(), 10);
}
