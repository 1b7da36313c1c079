/*
 * Checks which texts take the pair for titles, which that for text and which keep their faces, and
 * then that the layout survives the change: lines, sizes, frames, rows and neighbours. Tests of
 * the choice compare names, mostly the made-up ones in pair. Tests of the layout set faces of
 * different widths, such as Carlito and DejaVu Sans, so their outcome rests on the metrics of
 * these. Recognition is null throughout, which leaves the types to tags and placeholders.
 */
#include "zenpando/theme/colorsfonts/change_font.h"

#include "host/document/charttexts.h"
#include "host/document/table.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/shapes/shape_text.h"

#include <gtest/gtest.h>

namespace
{

// Four different names, so that a result shows which entry it came from and no mix-up of scripts
// or of titles and texts can pass.
const FontCommand pair{
    {TitleEastAsian, "Title East"}, {TextEastAsian, "Text East"}, {TitleLatin, "Title"}, {TextLatin, "Text"}};

struct ChangeFont : testing::Test {
    ChangeFont() { testApplication(); }
    TestRuntime runtime;
};

QStringList facesOf(const Shape& shape)
{
    // The East Asian name comes first, so last() in the tests below is the Latin one.
    const Font font = shape.textFrame().textRange().font();
    return {font.eastAsianName(), font.name()};
}

} // namespace

TEST_F(ChangeFont, titlesAndOtherTextsTakeTheirPairs)
{
    const QStringList title{"Title East", "Title"}, text{"Text East", "Text"};
    // The empty type falls back on "f", because a text box is no title, and so takes the pair for
    // text. "d" and "x" are neither heading nor text.
    const struct {
        QString type;
        QStringList faces; // none: those from before
    } cases[] = {{"a", title}, {"h_a", title}, {"f", text}, {"h_b", text}, {"g", text},
                 {"", text},   {"η", text},    {"d", {}},   {"x", {}}};
    for (const auto& [type, faces] : cases) {
        Deck made = deck().slide().textBox("Words 字").tagged(TagKey::unitType, type);
        // Taken before the change, to compare with where a type is expected to keep its faces.
        const QStringList before = facesOf(made.lastShape());
        ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
        EXPECT_EQ(facesOf(made.lastShape()), faces.isEmpty() ? before : faces) << qPrintable(type);
    }
}

TEST_F(ChangeFont, aTitleInTheThemesFaceForTextGetsThatOfTitles)
{
    for (const char* face : {"+mn-lt", "+mj-lt"}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("Gardens");
        title.font().setName(face);
        // These flags spare what follows the theme. In a title "+mn-lt" doesn't count as that, so
        // it is replaced and its reference is gone, while "+mj-lt" remains a reference.
        ASSERT_EQ(changeShapesFont({false, true}, &made.on(1), pair, nullptr), S_OK);
        EXPECT_EQ(title.font().themeReference(Font::Latin),
                  face == QString("+mj-lt") ? Font::MajorFont : Font::OwnFace);
    }
}

TEST_F(ChangeFont, wordsInFixedWidthChangeWhereTheTitleIsInItAndCodeStays)
{
    const QString fixed = "Courier New";
    // The title has the largest letters, so its face decides whether fixed width marks code on
    // this slide. Under a title in Courier New the plain sentence changes, under one in Carlito it
    // doesn't. The third box stays in both rounds because of its braces.
    for (const QString& titleFace : {fixed, QString("Carlito")}) {
        Deck made = deck().slide(LayoutTitleOnly);
        const auto faceOf = [&](int number) { return made.shape(1, number).textFrame().textRange().font().name(); };
        made.shape(1, 1).textFrame().textRange().setText("Gardens");
        made.textBox("Beans grow by the river").textBox("plant(beans) {}");
        for (const int number : {1, 2, 3})
            made.shape(1, number).textFrame().textRange().font().setName(number == 1 ? titleFace : fixed);
        ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
        EXPECT_EQ(faceOf(1), "Title");
        EXPECT_EQ(faceOf(2), titleFace == fixed ? "Text" : fixed);
        EXPECT_EQ(faceOf(3), fixed);
    }
}

TEST_F(ChangeFont, headingsKeepTheirDistanceToTheirNumbers)
{
    Deck made = deck().slide().textBox("01 Gardens by the river");
    const TextRange text = made.lastShape().textFrame().textRange();
    text.font().setName("Noto Sans CJK SC");
    // Bold up to place 1 and italics from place 3 leave the blank at place 2 as a run of its own.
    // It is a gap, and must keep its face and with it its width.
    text.characters(0, 2).font().setBold(true);
    text.characters(3).font().setItalic(true);
    ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_EQ(text.characters(2, 1).font().name(), "Noto Sans CJK SC");
    // Place 11 is the "b" of "by": the words behind a blank inside a run change as well.
    for (const int place : {0, 3, 11})
        EXPECT_EQ(text.characters(place, 1).font().name(), "Text") << place;
}

TEST_F(ChangeFont, labelsThatLookAlikeGetOneFace)
{
    Deck made = deck().slide().textBox("Pump").tagged(TagKey::unitType, "h_a");
    Shape& label = made.lastShape();
    Shape& large = made.textBox("Garden").tagged(TagKey::unitType, "h_a").lastShape();
    // The size makes another look. "Pump" shares its look with the plain "Well" and goes with it,
    // while "Garden" at 30 matches no plain text and stays a heading.
    large.textFrame().textRange().font().setSize(30);
    made.textBox("Well").tagged(TagKey::unitType, "f");
    ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_EQ(facesOf(label), QStringList({"Text East", "Text"}));
    EXPECT_EQ(facesOf(large), QStringList({"Title East", "Title"}));
}

TEST_F(ChangeFont, aHeadingLikeTheLargeTitleGetsItsFace)
{
    // Two faces by two sizes. At 48 the title is large enough for its look to count, so the box of
    // type "f" goes with it; at 18 it isn't, and the box is treated as plain text.
    for (const char* face : {"Carlito", "+mn-lt"})
        for (const float size : {48.F, 18.F}) {
            Deck made = deck().slide(LayoutTitleOnly);
            made.shape(1, 1).textFrame().textRange().setText("Gardens");
            Shape& heading = made.textBox("Rivers").tagged(TagKey::unitType, "f").lastShape();
            for (const Shape* shape : {&made.shape(1, 1), &heading}) {
                shape->textFrame().textRange().font().setName(face);
                shape->textFrame().textRange().font().setSize(size);
            }
            const QString own = facesOf(heading).last();
            const bool followsTheme = face[0] == '+';
            // For "+mn-lt" the theme's fonts are to be spared. At 48 the box changes all the same,
            // since words like a title's don't count as following the theme in that face; at 18 it
            // keeps its own.
            ASSERT_EQ(changeShapesFont({!followsTheme, true}, &made.on(1), pair, nullptr), S_OK);
            EXPECT_EQ(facesOf(heading).last(), size > 40 ? "Title" : followsTheme ? own : "Text") << face;
        }
}

TEST_F(ChangeFont, aListIsNoHeadingWhereItBeginsWithWordsLikeTheTitle)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Gardens");
    made.shape(1, 1).textFrame().textRange().font().setSize(48);
    made.shape(1, 1).textFrame().textRange().font().setBold(true);
    Shape& list = made.textBox("Rivers: where they begin").lastShape();
    list.textFrame().textRange().font().setSize(48);
    // "Rivers:" now looks just like the title, but the whole text is compared, and its bold is
    // mixed.
    list.textFrame().textRange().characters(0, 7).font().setBold(true);
    ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_EQ(facesOf(list).last(), "Text");
}

TEST_F(ChangeFont, aLongDashStaysOneStroke)
{
    Deck made = deck().slide().textBox(QString::fromUtf8("问题—— 平台"));
    const TextRange text = made.lastShape().textFrame().textRange();
    text.font().setName("Noto Sans CJK SC");
    // Both scripts have the same face before the change, which is how the dash is recognised.
    text.font().setEastAsianName("Noto Sans CJK SC");
    // Places 2 to 4 are the two strokes and the blank behind them. The pair is found only as a
    // separate run, and a blank at its end is allowed.
    text.characters(2, 3).font().setItalic(true); // a run of its own
    ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_EQ(text.characters(2, 2).font().name(), "Text East");
    // Only the dash is set back; the Latin entry of the signs beside it takes the new name.
    EXPECT_EQ(text.characters(0, 1).font().name(), "Text");
}

TEST_F(ChangeFont, linesThatAreSetTightDontTouchInLargerLetters)
{
    // At 0.7 the lines stand closer than normal, so a larger face needs more spacing; at 1 there
    // is enough and it has to stay as it is.
    for (const float spacing : {0.7F, 1.F}) {
        Deck made = deck().slide().textBox("Gardens by the long river grow high, and typically they bloom early");
        Shape& box = made.at(100, 100, 200, 90).lastShape();
        TextRange text = box.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(20);
        text.paragraphFormat().setSpaceWithin(spacing);
        box.textFrame().setAutoSize(FitNone);
        // A command with a single entry, so whatever else moves is a consequence of this one face.
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Liberation Sans"}}, nullptr), S_OK);
        EXPECT_EQ(text.paragraphFormat().spaceWithin() > spacing, spacing < 1);
        // Back in the first face the spacing must be the first one again, and not one that was
        // adapted twice.
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Carlito"}}, nullptr), S_OK);
        EXPECT_FLOAT_EQ(text.paragraphFormat().spaceWithin(), spacing);
        EXPECT_FLOAT_EQ(text.font().size(), 20);
    }
}

TEST_F(ChangeFont, aTitleKeepsItsLinesAndWords)
{
    const struct {
        const char* words;
        float size;
        QSizeF room;
    } cases[] = {{"Future scope and conclusion", 40, {463, 80}}, {"GARDEN TECHNOLOGY", 54, {332, 126}}};
    for (const auto& [words, size, room] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        TextRange text = title.textFrame().textRange();
        text.setText(words);
        text.font().setName("Carlito");
        text.font().setSize(size);
        title.textFrame().setAutoSize(FitShrinkText);
        title.setFrame({{60, 40}, room});
        // Counted after the frame is set, because its width decides where the lines break. The
        // number is compared with itself later and never written down.
        const int lines = text.lineCount();
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TitleLatin, "Liberation Sans"}}, nullptr), S_OK);
        EXPECT_EQ(text.lineCount(), lines) << words;
        // The count of lines could stay the same while a word is cut in two, so this is asked
        // separately.
        EXPECT_EQ(BEAUTIFYDOCUMENT::brokenWordCount(title), 0) << words;
    }
}

TEST_F(ChangeFont, twoWordsTypedAsOneArePartedBetweenThem)
{
    Deck made = deck().slide().textBox("PresentationLayer");
    Shape& label = made.at(100, 100, 107, 48).lastShape();
    label.textFrame().setAutoSize(FitNone);
    label.textFrame().setWordWrap(true);
    TextRange text = label.textFrame().textRange();
    text.font().setName("DejaVu Sans");
    text.font().setSize(14);
    text.paragraphFormat().setAlignment(AlignCenter);
    // The premise: in DejaVu Sans the box breaks the word just between its parts. Carlito is
    // narrower, so more letters would fit on the first line and the break would move into "Layer".
    ASSERT_EQ(text.line(1).text(), "Presentation");
    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Carlito"}}, nullptr), S_OK);
    EXPECT_EQ(text.line(1).text(), "Presentation");
    EXPECT_FLOAT_EQ(text.font().size(), 14);
}

TEST_F(ChangeFont, eachWordIsJudgedByItsOwnFace)
{
    // Each of the four words is a case: "plain" follows the theme, "typed" gets a face of its own,
    // "angle" one of symbols and "code" one of fixed width.
    Deck made = deck().slide().textBox("plain typed angle code");
    const TextRange whole = made.lastShape().textFrame().textRange();
    whole.characters(6, 5).font().setName("Typed");
    whole.characters(12, 5).font().setName("Symbol");
    whole.characters(18, 4).font().setName("Consolas");

    // With the theme's fonts spared only "typed" may change.
    ASSERT_EQ(changeShapesFont({false, true}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_NE(whole.run(1).font().themeReference(Font::Latin), Font::OwnFace);
    EXPECT_EQ(whole.run(2).font().name(), "Text");
    EXPECT_EQ(whole.characters(12, 5).font().name(), "Symbol");

    // Now "plain" changes as well. Symbols and code stay even with both permissions given, as no
    // flag of the caller's speaks for them.
    ASSERT_EQ(changeShapesFont({}, &made.on(1), pair, nullptr), S_OK);
    EXPECT_EQ(whole.run(1).font().name(), "Text");
    EXPECT_EQ(whole.characters(12, 5).font().name(), "Symbol");
    EXPECT_EQ(whole.characters(18, 4).font().name(), "Consolas") << "its columns would go";
}

TEST_F(ChangeFont, aWordInTheFaceForTitlesGoesWithTheLineThatItLookedLike)
{
    for (const bool follows : {true, false}) {
        Deck made = deck().slide().textBox("Six horses. Often tired.");
        const TextRange whole = made.lastShape().textFrame().textRange();
        // The second sentence, from place 12 on, refers to the theme's face for titles.
        whole.characters(12, 12).font().setName("+mj-lt");
        // The name that the reference stands for in this deck, read here so that the test doesn't
        // depend on the theme.
        const QString heading = whole.characters(12, 12).font().name();
        // The first sentence gets a name that begins like the heading's, or one unlike it. As the
        // flags spare the theme's fonts, the second sentence can change only by this likeness,
        // hence in the first round alone.
        whole.characters(0, 12).font().setName(follows ? heading + " Light" : "Other");

        ASSERT_EQ(changeShapesFont({false, true}, &made.on(1), pair, nullptr), S_OK);
        EXPECT_EQ(whole.characters(12, 12).font().name(), follows ? "Text" : heading);
    }
}

TEST_F(ChangeFont, textsThatFittedStayInTheirFrames)
{
    Deck made = deck().slide().textBox("Building blocks for success").at(50, 50, 400, 60);
    Shape& shape = made.lastShape();
    shape.textFrame().setAutoSize(FitNone);
    shape.textFrame().setWordWrap(false);
    // Set once more after auto size and wrapping, so that the test starts from just this frame.
    shape.setFrame({50, 50, 400, 60});
    const TextRange text = shape.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(30);
    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "DejaVu Sans"}}, nullptr), S_OK);
    // The wider face would run out of the frame, which neither wraps nor fits its text; shrinking
    // has to be switched on for it.
    EXPECT_EQ(shape.textFrame().autoSize(), FitShrinkText);
}

TEST_F(ChangeFont, boxesThatGrowKeepOffTheirNeighboursAndTheirWordsWhole)
{
    Deck made = deck().slide().textBox("GILO").at(50, 50, 105, 60);
    Shape& label = made.lastShape();
    label.textFrame().setWordWrap(true);
    label.textFrame().textRange().font().setName("Carlito");
    label.textFrame().textRange().font().setSize(40);
    label.setFrame({50, 50, 105, 60});
    // Only 2 below the label, so the label has no room to grow downwards.
    made.textBox("Right below").at(50, label.frame().bottom() + 2, 200, 40);
    // This box stands clear of the other two and may take a second line; its letters just must not
    // become larger.
    Shape& free = made.textBox("One line that will be two").at(400, 50, 235, 40).lastShape();
    free.textFrame().setWordWrap(true);
    free.textFrame().textRange().font().setName("Carlito");
    const float size = free.textFrame().textRange().font().size();
    ASSERT_EQ(label.textFrame().textRange().lineCount(), 1);

    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "DejaVu Sans"}}, nullptr), S_OK);

    // In the wider face "GILO" has to stay whole on one line by smaller letters, while its box
    // keeps the setting to grow.
    EXPECT_EQ(label.textFrame().textRange().lineCount(), 1);
    EXPECT_LT(label.textFrame().textRange().font().size(), 40);
    EXPECT_EQ(label.textFrame().autoSize(), FitGrowShape);
    EXPECT_LE(free.textFrame().textRange().font().size(), size);
}

TEST_F(ChangeFont, aListInLargeLettersDoesntGrowInANarrowerFace)
{
    Deck made = deck().slide().textBox("Hall\rSally\rBen\rMusic\rTea").at(50, 100, 300, 300);
    const TextRange text = made.lastShape().textFrame().textRange();
    text.font().setName("DejaVu Sans");
    text.font().setSize(40);
    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Carlito"}}, nullptr), S_OK);
    // The narrower face leaves room to spare beside these short lines, but it mustn't be used for
    // letters above the first 40.
    EXPECT_LE(text.font().size(), 40);
}

// As in the frame that was drawn around it.
TEST_F(ChangeFont, aLargeNameKeepsItsWidthAndBaseline)
{
    Deck made = deck().slide().textBox("GILO").at(50, 50, 210, 120);
    Shape& name = made.lastShape();
    name.textFrame().setWordWrap(true);
    const TextRange text = name.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setBold(TriTrue);
    text.font().setSize(96);
    ASSERT_EQ(text.lineCount(), 1);
    const float width = text.boundWidth();
    // Finds the lowest row with a dark pixel, a grey below 100 of 255, in the painted slide. Rows
    // are walked downwards, so the last hit is the lowest. The name is the only text, so this is
    // where its letters stand.
    const auto footOfInk = [&] {
        const QImage seen = drawing::paintSlideOnce(made.on(1), {960, 540});
        int foot = 0;
        for (int y = 0; y < seen.height(); ++y)
            for (int x = 0; x < seen.width(); ++x)
                if (qGray(seen.pixel(x, y)) < 100)
                    foot = y;
        return foot;
    };
    const int foot = footOfInk();

    // Four changes in a row, one face twice and the first one at the end, so that small errors
    // would add up and show. After the last the size must be back at 96 within half a point.
    for (const char* face : {"Liberation Sans", "DejaVu Sans", "Liberation Sans", "Carlito"}) {
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, face}}, nullptr), S_OK);
        EXPECT_EQ(text.lineCount(), 1) << face;
        EXPECT_NEAR(text.boundWidth(), width, 0.12 * width) << face;
        EXPECT_NEAR(footOfInk(), foot, 3) << face;
    }
    EXPECT_NEAR(text.font().size(), 96, 0.5);
}

TEST_F(ChangeFont, aTableGoesOnFillingItsRowsInNarrowerLetters)
{
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, 1, 60, 60, 400, 60)->table();
    TextRange text = table.cell(1, 1)->textFrame().textRange();
    text.setText("How can we best package findings and recommendations as a product that meets our client's needs?");
    text.font().setName("DejaVu Sans");
    text.font().setSize(14);
    ASSERT_EQ(table.fitRows(), S_OK);
    // Higher than the fitted rows, so that both faces find room and the height can be compared
    // afterwards.
    for (const int row : {1, 2})
        ASSERT_EQ(table.setRowHeight(row, 72), S_OK); // the narrower face has higher lines
    const float height = table.shownFrame(1, 1).height();
    const int lines = text.lineCount();

    // Each round goes to the narrower face and back. In Carlito the letters have to grow from 14
    // to between 15 and 18.5 on the same number of lines; back in DejaVu Sans they must return to
    // 14 and the row to its height. Three rounds show whether anything creeps.
    for (int change = 0; change < 3; ++change) {
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Carlito"}}, nullptr), S_OK);
        EXPECT_GT(text.font().size(), 15) << change;
        EXPECT_LT(text.font().size(), 18.5) << change;
        EXPECT_EQ(text.lineCount(), lines) << change;
        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "DejaVu Sans"}}, nullptr), S_OK);
        EXPECT_NEAR(text.font().size(), 14, 0.3) << change;
        EXPECT_NEAR(table.shownFrame(1, 1).height(), height, 2) << change;
    }
}

TEST_F(ChangeFont, aTextThatLeavesItsPlaceholderKeepsOffNewArt)
{
    Deck made = deck().slide(LayoutObject);
    // Looked up anew at each call, because the change below replaces the shape by a copy; a
    // reference kept from before would speak of the old one.
    const auto words = [&] { return made.shape(1, 2).textFrame().textRange(); };
    words().setText("Spring\rSummer\rAutumn\rWinter");
    made.shape(1, 2).textFrame().setAutoSize(FitNone);
    // The art will begin here, 4 below the last line as it stands now.
    const float foot = words().boundTop() + words().boundHeight() + 4;

    // Calls changeLook() directly, with a change that a font command wouldn't make: the
    // placeholder becomes a copy, its letters grow by a fifth, and a bar appears where they would
    // now reach. The words must end at the bar's top, within 2.
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts,
                         [&] {
                             BEAUTIFYDOCUMENT::replacePlaceholderByCopy(&made.shape(1, 2));
                             words().font().setSize(1.2F * words().font().size());
                             made.on(1).shapes().addShape("rect", 0, foot, 960, 20);
                             return S_OK;
                         }),
              S_OK);

    EXPECT_FALSE(made.shape(1, 2).isPlaceholder());
    EXPECT_LE(words().boundTop() + words().boundHeight(), foot + 2);
}

TEST_F(ChangeFont, wordsThatFillTheirCardStayOnIt)
{
    Deck made = deck().slide().shape().at(50, 50, 118, 54).fill(accent(1)).text("Too much work");
    const Shape& card = made.lastShape();
    const TextRange text = card.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(24);
    // The premises: two lines that already reach past the margins. The wider face must not add a
    // third.
    ASSERT_EQ(text.lineCount(), 2);
    ASSERT_EQ(card.textFrame().overflows(), TriTrue) << "of its margins";

    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "DejaVu Sans"}}, nullptr), S_OK);

    EXPECT_EQ(text.lineCount(), 2);
}

TEST_F(ChangeFont, aLineStaysOneAndTakesFreeRoomForIt)
{
    for (const bool isFree : {true, false}) {
        Deck made = deck().slide().textBox("Do gardeners usually water their beans?");
        Shape& line = made.lastShape();
        line.textFrame().setWordWrap(true);
        const TextRange text = line.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(28);
        line.setFrame({50, 50, 800, 40});
        // Measured in a frame of 800, where the line doesn't wrap, and then cut to its width plus
        // 20, so that a wider face no longer fits.
        line.setFrame({50, 50, text.boundWidth() + 20, 40});
        const QRectF before = line.frame();
        // In the second round a shape begins 4 to the right of the box and takes the free room
        // away.
        if (!isFree)
            made.shape().at(before.right() + 4, 40, 80, 60).fill(accent(1));

        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Liberation Sans"}}, nullptr), S_OK);

        EXPECT_EQ(text.lineCount(), 1);
        // With free room the box widens and the letters stay at 28; without it the box stays and
        // the letters give way. The line is a single one in both rounds.
        EXPECT_EQ(text.font().size() == 28, isFree);
        EXPECT_EQ(line.frame().width() > before.width() + 1, isFree);
    }
}

TEST_F(ChangeFont, aLineThatEndsAtTheEdgeOfThePageGetsSmallerLettersRatherThanAnotherLine)
{
    Deck made = deck().slide().textBox("THE GARDENERS LOOK AT ALL TREES");
    Shape& line = made.lastShape();
    line.textFrame().setWordWrap(true);
    line.textFrame().setAutoSize(FitNone);
    const TextRange text = line.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setBold(true);
    text.font().setSize(28);
    // The right edge lies at 430 + 500 = 930, so there is little of the page left to widen into.
    line.setFrame({430, 34, 500, 50});
    ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "Liberation Sans"}}, nullptr), S_OK);
    EXPECT_EQ(text.lineCount(), 1);
    // A lower bound as well, so that the line isn't saved by letters far smaller than its 28.
    EXPECT_GT(text.font().size(), 23);
}

TEST_F(ChangeFont, aNumberStaysOnTheMarkBehindItAndAnyOtherLineInItsMiddle)
{
    // Behind the entry stands first a mark of 36 by 36, whose middle is at 100 + 18 = 118, then a
    // panel 300 high. Only the mark belongs to the number.
    for (const QRectF& behind : {QRectF(100, 100, 36, 36), QRectF(0, 0, 150, 300)}) {
        Deck made = deck().slide().shape().fill(accent(1));
        made.lastShape().setFrame(behind);
        Shape& entry = made.textBox("01   What we have learned").lastShape();
        entry.textFrame().setAutoSize(FitNone);
        entry.setFrame({50, 100, 500, 36});
        const TextRange text = entry.textFrame().textRange();
        text.paragraphFormat().setAlignment(AlignCenter);
        text.font().setName("Carlito");
        text.font().setSize(24);
        const TextRange number = text.characters(0, 2);
        const auto centre = [&] { return number.boundLeft() + number.boundWidth() / 2; };
        // Shifts the whole entry until the middle of "01" lies at 118, on that of the mark.
        entry.setLeft(entry.left() + 118 - centre());
        const float left = entry.left();

        ASSERT_EQ(changeShapesFont({}, &made.on(1), {{TextLatin, "DejaVu Sans"}}, nullptr), S_OK);

        // The height tells the rounds apart. On the mark the number must stay centred, even if the
        // entry has to move for it; before the panel the entry keeps its left edge.
        if (behind.height() < 100)
            EXPECT_NEAR(centre(), 118, 1);
        else
            EXPECT_EQ(entry.left(), left);
    }
}

TEST_F(ChangeFont, tablesAndChartsTakeThoseOfTexts)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    int tables = 0, charts = 0;
    for (_Slide* slide : talk.slides().range()) {
        ASSERT_EQ(changeShapesFont({}, slide, pair, nullptr), S_OK);
        for (Shape* shape : slide->shapes().range()) {
            if (const Table* table = shape->table()) {
                ++tables;
                // The last row is asked, so a walk that ended early would show.
                EXPECT_EQ(facesOf(*table->cell(table->rowCount(), 1)), (QStringList{"Text East", "Text"}));
            }
            if (shape->hasChart() == TriTrue) {
                ++charts;
                const charttexts::Fonts fonts = charttexts::statedFonts(*shape, charttexts::Element::Area);
                EXPECT_EQ(fonts.latin, "Text");
                EXPECT_EQ(fonts.eastAsian, "Text East");
            }
        }
    }
    // Without these two a sample that holds no table or no chart would pass with nothing checked.
    EXPECT_GT(tables, 0);
    EXPECT_GT(charts, 0);
}
