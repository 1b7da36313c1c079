/*
 * Lays out short texts in frames cut to within a point of their words, or beside an arrow, records
 * them in a KeptLines, changes size or font, and checks the lines after keep(). The record has to
 * be made before the letters change, since the new lines are held against it. keep() and
 * giveBack() edit the slide, so they run inside change() of the deck's tool. One test calls
 * belongTogether() on plain strings, without a deck.
 */
#include "zenpando/beautify/apply/memory/words/kept_lines.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(KeptLines, noMarkFallsOntoALineOfItsOwnInSlightlyWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Pourquoi la France construit-elle des lignes vers 1840 ?\rEt nous ?");
    Shape& box = made.lastShape();
    const TextRange text = box.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(20);
    box.textFrame().setAutoSize(FitNone);
    // The frame starts wide enough for the question to stand on one line, so that boundWidth()
    // measures it unbroken. Measured in a narrow frame, it would give the width of a broken line.
    box.setFrame({60, 80, 800, 100});
    box.setWidth(text.boundWidth() + box.textFrame().marginLeft() + box.textFrame().marginRight() + 1);
    ASSERT_EQ(text.lineCount(), 2);

    const KeptLines before(made.on(1));
    // Letters 2.5 percent larger use up the one spare point as soon as a line is wider than 40
    // points: 400 points become 410.
    text.font().setSize(20.5);
    ASSERT_EQ(text.lineCount(), 3);
    // keep() returns nothing, while change() wants a result from its step, so the comma hands it
    // S_OK.
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.lineCount(), 2);

    ASSERT_EQ(made.tool().change([&] { return KeptLines::giveBack(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.lineCount(), 3) << "its own letters, for the next look";
    // The spacing must be gone from the run, not merely set to zero, or the run would no longer
    // follow what it inherits.
    EXPECT_FALSE(box.drawing().textBody()->runProperties(0).isOwn(text::RunSpacing));
}

TEST(KeptLines, noTextShrinksForEmptyLinesAtItsEnd)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Apples are picked by hand");
    Shape& box = made.lastShape();
    TextRange text = box.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(20);
    box.textFrame().setAutoSize(FitNone);
    box.setFrame({60, 80, 800, 80});
    box.setWidth(text.boundWidth() + box.textFrame().marginLeft() + box.textFrame().marginRight() + 1);
    // Six paragraphs of 20 point letters take 120 points even without space between the lines,
    // more than the frame's 80. The text is thus too tall before the letters change as well.
    text.setText("Apples are picked by hand\r\r\r\r\r");
    box.textFrame().setAutoSize(FitShrinkText);
    const auto showWhole = [&] { // as another application had measured it
        return made.tool().change([&] {
            package::Journal& journal = made.on(1).journal();
            journal.removeAttribute(box.node().child("p:txBody").child("a:bodyPr").child("a:normAutofit"), "fontScale");
            return S_OK;
        });
    };
    // Both states have to be laid out at full size, so the scale is removed before the record is
    // made and again after the new size is set.
    ASSERT_EQ(showWhole(), S_OK);

    const KeptLines before(made.on(1));
    text.font().setSize(20.5);
    ASSERT_EQ(showWhole(), S_OK);
    ASSERT_EQ(text.paragraph(1).lineCount(), 2);
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    // The first paragraph did get a second line, but the size that was just set has to stay: the
    // overflow comes from the empty paragraphs.
    EXPECT_EQ(text.characters(0, 1).font().size(), 20.5);
}

TEST(KeptLines, theWordsOfAJustifiedTitleDontMoveFarApart)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOfLayout : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        // Writes the alignment into the list style of the placeholder that the title inherits
        // from, not into the title itself.
        const auto alignPlace = [&](const char* alignment) {
            package::Journal& journal = made.presentation().journal();
            const pugi::xml_node levels =
                journal.ensure(title.placeholderSource()->drawing().textBody()->node(), "a:lstStyle");
            journal.setAttribute(journal.ensure(levels, "a:lvl1pPr"), "algn", alignment);
        };
        TextRange text = title.textFrame().textRange();
        text.setText("What comes back on");
        text.font().setName("Carlito");
        text.font().setSize(36);
        title.textFrame().setAutoSize(FitNone);
        title.setFrame({60, 80, 800, 120});
        title.setWidth(text.boundWidth() + title.textFrame().marginLeft() + title.textFrame().marginRight() + 1);
        // The width was measured for the first four words, so the two added ones go to a second
        // line. That makes the first a full line, which justification stretches; a paragraph's
        // last line would not be.
        text.setText("What comes back on the tray");
        if (isOfLayout)
            alignPlace("just");
        else
            text.paragraphFormat().setAlignment(AlignJustify);

        const KeptLines before(made.on(1));
        // The same words are much wider in this font. Fewer fit on the first line, and
        // justification would spread the rest over the whole width.
        text.font().setName("DejaVu Sans");
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.paragraphFormat().alignment(), AlignLeft);

        ASSERT_EQ(made.tool().change([&] { return KeptLines::giveBack(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.paragraphFormat().alignment(), AlignJustify) << "for the next look";
        // Tells an inherited alignment from one of the title's own. If giveBack() had written
        // "justified" into a title that only inherited it, that title would not follow its layout
        // to the centre.
        alignPlace("ctr");
        EXPECT_EQ(text.paragraphFormat().alignment(), isOfLayout ? AlignCenter : AlignJustify);
    }
}

TEST(KeptLines, aNumberKeepsItsUnitAndAWordItsLetters)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& first : {"The new pump gives at least 12 l/s", "It all runs on the fast way in/out",
                                 "The pond is never below 18 °C"}) {
        Deck made = deck().slide().textBox(first);
        Shape& box = made.lastShape();
        TextRange text = box.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(20);
        box.textFrame().setAutoSize(FitNone);
        box.setFrame({60, 80, 800, 100});
        box.setWidth(text.boundWidth() + box.textFrame().marginLeft() + box.textFrame().marginRight() + 1);
        // The frame holds the first part with one point to spare, so the line ends exactly before
        // "when".
        text.setText(first + " when the ground is dry");
        ASSERT_EQ(text.line(1).text().trimmed(), first);

        const KeptLines before(made.on(1));
        text.font().setSize(20.3f);
        ASSERT_NE(text.line(1).text().trimmed(), first);
        // There are two lines with or without the change, so a count of lines can't show that the
        // end of the first part has slipped down. Only the text of the first line does.
        ASSERT_EQ(text.lineCount(), 2);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.line(1).text().trimmed(), first);
    }
}

TEST(KeptLines, aNumberKeepsWhatIsCounted)
{
    // The number may not be parted from the character that follows it, but once that stands with
    // the number, a break before the next one is fine.
    EXPECT_TRUE(belongTogether("先备一台箱变，约48", "万元"));
    EXPECT_FALSE(belongTogether("先备一台箱变，约48万", "元"));
    // The bar marks where the line would end. "2|October" is asked as "on 2 " and "October", with
    // the space left on the upper line.
    for (const QString& date : {"2|October", "1st|May", "2.|Oktober", "October|2", "15|août"})
        EXPECT_TRUE(belongTogether("on " + date.section('|', 0, 0) + ' ', date.section('|', 1))) << date.toStdString();
    // Only the first of these is a day with its month. An ending after the month does no harm, but
    // "orchards" is no month, and 1202 and 2027 are too long for days.
    for (const QString& other : {"2|October's", "2|orchards", "1202|October", "October|2027"})
        EXPECT_EQ(belongTogether("on " + other.section('|', 0, 0) + ' ', other.section('|', 1)),
                  other.startsWith("2|Oct"))
            << other.toStdString();
}

TEST(KeptLines, onAPictureNoLineTakesInTheNextWord)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOnPicture : {true, false}) {
        const QString first = "Reunion with the growers of", whole = first + " Baeza";
        Deck made = deck().slide().textBox(whole);
        if (isOnPicture)
            made.on(1).background().item(1)->setFill(
                drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen))));
        Shape& box = made.lastShape();
        TextRange text = box.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(20);
        box.textFrame().setAutoSize(FitNone);
        box.setFrame({60, 80, 800, 100});
        // One point too narrow for the next word, so "Baeza" starts the second line at 20 points.
        box.setWidth(text.boundWidth() + box.textFrame().marginLeft() + box.textFrame().marginRight() - 1);
        text.setText(whole + " and Begijar");
        ASSERT_EQ(text.line(1).text().trimmed(), first);

        const KeptLines before(made.on(1));
        // One percent smaller is enough to let "Baeza" in, once the line is wider than about 100
        // points: 250 would become 247.5.
        text.font().setSize(19.8f);
        ASSERT_EQ(text.line(1).text().trimmed(), whole);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        // On the picture the line has to end where it did, although the next word would fit. On a
        // plain ground it may take the word in.
        EXPECT_EQ(text.line(1).text().trimmed(), isOnPicture ? first : whole);
    }
}

TEST(KeptLines, widerLettersStayClearOfTheArrowBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    const QString line = "reads the temperature every";
    for (const QString& words : {line, line + "\r" + line}) {
        Deck made = deck().slide().textBox(words).at(60, 80, 400, 40);
        const TextRange text = made.lastShape().textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(18);
        // Measured anew at each call, as the words grow and then draw together while the arrow's
        // start stays put.
        const auto endOfWords = [&] { return text.boundLeft() + text.boundWidth(); };
        const float start = endOfWords() + 8;
        Shape* arrow = made.on(1).shapes().addLine(start, 95, 500, 140);
        ASSERT_TRUE(arrow);
        drawing::Outline outline = arrow->line();
        outline.setTail({drawing::LineEndType::Triangle});
        arrow->setLine(outline);

        const KeptLines before(made.on(1));
        // The words grow by a thirtieth. From a gap of 8 points less than 3 are left, though no
        // line breaks in a frame this wide.
        text.font().setSize(18.6F);
        ASSERT_LT(start - endOfWords(), 3);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_GE(start - endOfWords(), 3.5);
    }
}
