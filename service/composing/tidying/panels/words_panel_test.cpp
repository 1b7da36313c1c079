/*
 * Builds slides with a text beside one photo or two, tidies them in place and looks for the card
 * in the saved result. One test checks where the panel begins, the other when there is none. The
 * helpers make the slide and find the card, so that each test states only its sizes and what it
 * expects.
 */
#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

enum { Words = 300, Below, Second };

// Beside one photo or two.
SlideFile wordsBesidePhotos(int photos, double letters, const QRectF& place, const QString& words)
{
    SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            // Two photos span 60 to 250 and 300 to 490, which leaves a gap of 50 between them. A
            // single one spans 60 to 460.
            setBox(shape.node, photos > 1 ? QRectF(60, 130, 190, 200) : QRectF(60, 130, 400, 270));
            if (photos > 1) {
                // The copy brings the id of its source with it and needs one of its own. It isn't
                // in the list that was read before, so the loop doesn't meet it.
                const pugi::xml_node other = file.shapeTree().append_copy(shape.node);
                set(identityOf(other), "id", Second);
                setBox(other, {300, 130, 190, 200});
            }
        } else if (shape.placeholder != "title") {
            // All but the title and the photo goes, or the sample's own texts would compete with
            // the words for being the longest.
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), Words, "Words", place, {letters, "tx1", "l", "t"}, words);
    return file;
}

// Cards are known by how their names begin. The first one counts, and without one the result is
// empty.
std::optional<QRectF> panelOn(const Work& work)
{
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "))
            return shape.box;
    return {};
}

// 78 letters with the blank at its end, so a few repeats are well above the 60 that a panel needs.
const QString sentence = "Most people asked about the sirens at night and the crossing at the old mill. ";

} // namespace

TEST(WordsPanel, keepsTheGapBetweenPhotosAndItsLineWithTheWordsBelow)
{
    // The photos end at 490, and the gap of 50 between them is kept before the panel. Without a
    // line below it therefore begins at 540.
    constexpr double left = 550, afterPhotos = 490 + 50;
    for (const bool hasLineBelow : {true, false}) {
        SlideFile file = wordsBesidePhotos(2, 13, {left, 130, 350, 200}, sentence.repeated(4));
        // This text starts at the same left edge as the words and stands below them, which moves
        // the panel's edge from 540 to 550. The tolerance of 1.5 is far smaller than that
        // difference.
        if (hasLineBelow)
            appendTextBox(file.shapeTree(), Below, "Below", {left, 360, 350, 40}, {24, "accent1", "l", "t"},
                          "Call 2222");
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const std::optional<QRectF> panel = panelOn(work);
        ASSERT_TRUE(panel) << hasLineBelow;
        EXPECT_NEAR(panel->left(), hasLineBelow ? left : afterPhotos, 1.5) << hasLineBelow;
    }
}

TEST(WordsPanel, comesOnlyWithLargerLettersAndNotBesideALineOfThePage)
{
    struct Case {
        double letters;
        bool isBesideLine, hasPanel;
    };
    // Letters of 14 get a panel, those of 26 are expected not to, and a line of the page beside
    // the words takes the panel away from the small ones too.
    for (const auto& [letters, isBesideLine, hasPanel] :
         {Case{14, false, true}, {26, false, false}, {14, true, false}}) {
        const SlideFile file =
            wordsBesidePhotos(1, letters, {490, 130, 410, 270}, sentence.repeated(letters > 20 ? 3 : 5));
        // The line goes into the layout, so it belongs to the page and not to the slide's shapes.
        // It begins at 930, 30 right of the words' frame, while a panel wants 40 free of such art
        // at its sides.
        if (isBesideLine)
            setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), Below, "Line",
                                  {930, 40, 3, 460}, {1}, " ")
                        .child("p:spPr"),
                    "#C02060");
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        EXPECT_EQ(panelOn(work).has_value(), hasPanel) << letters;
    }
}
