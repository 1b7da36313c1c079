/*
 * Tests text ranges, fonts, paragraph formats and frames through the automation classes, on text
 * boxes in small decks that each test builds for itself. Ranges are fetched anew from the deck
 * where a test wants the state after an edit. One test compares journal positions to prove that
 * nothing was recorded, and the later ones measure the laid out text in points.
 */
#include "host/text/textframe.h"

#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

namespace
{

TextRange textOf(const Deck& deck)
{
    return deck.lastShape().textFrame().textRange();
}

package::Journal::Position edits(const Deck& deck)
{
    // Two equal positions mean that nothing was recorded in the journal between them.
    return deck.presentation().journal().position();
}

} // namespace

TEST(TextRange, answersWhatASpanTouches)
{
    const Deck deck = ::deck().slide().textBox("first\rsecond\rthird");
    const TextRange whole = textOf(deck);
    EXPECT_EQ(whole.start(), 1);
    // 6 for "first" and its break, 7 for "second" and its break, 5 for "third"; the final mark is
    // not counted.
    EXPECT_EQ(whole.length(), 18);
    EXPECT_EQ(whole.paragraphs(whole.start(), whole.length()).count(), 3);

    const TextRange second = whole.paragraph(2);
    EXPECT_EQ(second.text(), "second\r");
    // start() counts from 1, as paragraphs() expects: the second paragraph starts at 7 and is 7
    // long, so this span ends just before "third".
    EXPECT_EQ(whole.paragraphs(second.start(), second.length()).text(), "second\r");
    EXPECT_EQ(second.paragraphs(second.start(), second.length()).count(), 1);
    EXPECT_EQ(second.characters(0, 1).text(), "s");
    EXPECT_EQ(whole.paragraph(3).text(), "third");
    // Numbers beyond either end answer a null range instead of the nearest paragraph.
    EXPECT_TRUE(whole.paragraph(4).isNull());
    EXPECT_TRUE(whole.paragraph(0).isNull());
}

TEST(TextRange, setsPartsOfAText)
{
    const Deck deck = ::deck().slide().textBox("one two three");
    const TextRange whole = textOf(deck);
    // Counted from 0, characters 4 to 6 are "two".
    ASSERT_EQ(whole.characters(4, 3).font().setBold(true), S_OK);
    TextRange word = whole.characters(4, 3);
    ASSERT_EQ(word.setText("twenty"), S_OK);
    // The range follows its own edit: it held 3 characters and now covers all 6 of the new word,
    // which also took over the bold of the old one.
    EXPECT_EQ(word.text(), "twenty");
    EXPECT_EQ(word.font().bold(), TriTrue);
    EXPECT_EQ(textOf(deck).text(), "one twenty three");
    EXPECT_EQ(textOf(deck).font().bold(), TriMixed);
    // "one ", the bold "twenty" and " three".
    EXPECT_EQ(textOf(deck).runCount(), 3);
    ASSERT_EQ(word.remove(), S_OK);
    // Only the word goes; the blanks on both sides of it stay.
    EXPECT_EQ(textOf(deck).text(), "one  three");
}

TEST(TextRange, writingBackWhatWasReadIsNoEdit)
{
    // The literal is split because a hex escape takes in all hex digits that follow, and the "b"
    // would be one of them.
    const Deck deck = ::deck().slide().textBox("a\x0b"
                                               "b\rc");
    const TextFrame frame = deck.lastShape().textFrame();
    TextRange whole = textOf(deck);
    // Must be taken before the first setter; the last line of the test compares with it.
    const auto before = edits(deck);
    Font font = whole.font();
    ParagraphFormat format = whole.paragraphFormat();
    EXPECT_EQ(whole.setText(whole.text()), S_OK);
    EXPECT_EQ(font.setSize(font.size()), S_OK);
    EXPECT_EQ(font.setName(font.name()), S_OK);
    // An empty name can't be written back, so the expected result depends on what was read.
    EXPECT_EQ(font.setEastAsianName(font.eastAsianName()), font.eastAsianName().isEmpty() ? E_INVALIDARG : S_OK);
    EXPECT_EQ(font.setBold(font.bold()), S_OK);
    EXPECT_EQ(font.setFill(font.fill()), S_OK);
    EXPECT_EQ(font.setHighlight(font.highlight()), S_OK);
    EXPECT_EQ(font.setLine(font.line()), S_OK);
    EXPECT_EQ(font.setEffects(font.effects()), S_OK);
    // A colour that stands for no change is accepted and leaves the journal alone as well.
    EXPECT_EQ(font.setColor(drawing::Color(drawing::Color::LeaveUnchanged, false)), S_OK);
    EXPECT_EQ(format.setAlignment(format.alignment()), S_OK);
    EXPECT_EQ(format.setLevel(format.level()), S_OK);
    EXPECT_EQ(format.setLeftIndent(format.leftIndent()), S_OK);
    EXPECT_EQ(format.setSpaceWithin(format.spaceWithin()), S_OK);
    EXPECT_EQ(format.setSpaceBefore(format.spaceBefore()), S_OK);
    EXPECT_EQ(format.setBulletKind(format.bulletKind()), S_OK);
    TextFrame same = frame;
    EXPECT_EQ(same.setAnchor(frame.anchor()), S_OK);
    EXPECT_EQ(same.setWordWrap(frame.wordWrap()), S_OK);
    EXPECT_EQ(same.setAutoSize(frame.autoSize()), S_OK);
    EXPECT_EQ(same.setOrientation(frame.orientation()), S_OK);
    // Margins pass through points here and must arrive at the same twips.
    EXPECT_EQ(same.setMargins(frame.marginLeft(), frame.marginTop(), frame.marginRight(), frame.marginBottom()), S_OK);
    EXPECT_EQ(edits(deck), before);
}

TEST(Font, themeNamesStayReferences)
{
    const Deck deck = ::deck().slide().textBox("text");
    Font font = textOf(deck).font();
    ASSERT_EQ(font.setName("Georgia"), S_OK);
    EXPECT_EQ(font.name(), "Georgia");
    EXPECT_EQ(font.themeReference(Font::Latin), Font::OwnFace);
    // The second name has a face behind the reference and must still be taken as the reference.
    for (const char* name : {"+mj-lt", "+mj-ltCalibri"}) {
        // Back to an own face first; otherwise the second round would find the reference that the
        // first one left and prove nothing.
        ASSERT_EQ(font.setName("Georgia"), S_OK);
        ASSERT_EQ(font.setName(name), S_OK);
        EXPECT_EQ(font.themeReference(Font::Latin), Font::MajorFont) << name;
        EXPECT_FALSE(font.name().isEmpty());
        // name() gives the face that the theme stands for, not the reference that was set.
        EXPECT_FALSE(font.name().startsWith('+'));
    }
}

TEST(ParagraphFormat, spacingKeepsItsLookWhenItsUnitChanges)
{
    const Deck deck = ::deck().slide().textBox("text");
    ParagraphFormat format = textOf(deck).paragraphFormat();
    ASSERT_EQ(format.setSpaceWithin(1.5f), S_OK);
    EXPECT_EQ(format.lineRule(), TriTrue);
    // Measured while the spacing still counts lines, to compare with the height after the change
    // to points.
    const float height = textOf(deck).boundHeight();
    ASSERT_EQ(format.setLineRule(false), S_OK);
    EXPECT_FLOAT_EQ(format.spaceWithin(), 32.4f); // 1.5 × 1.2 × 18
    EXPECT_NEAR(textOf(deck).boundHeight(), height, 1);
}

TEST(TextRange, boundsStandOnThePage)
{
    const Deck deck = ::deck().slide().textBox("word  ").at(100, 50, 300, 100);
    const TextRange whole = textOf(deck);
    // The text starts 7.2 points right of and 3.6 points below the corner of the box at 100, 50.
    EXPECT_NEAR(whole.boundLeft(), 107.2, 0.1);
    EXPECT_NEAR(whole.boundTop(), 53.6, 0.1);
    EXPECT_NEAR(whole.boundHeight(), 18 * 1.2, 0.5);
    // Blanks at the end of a line don't count.
    EXPECT_FLOAT_EQ(whole.boundWidth(), whole.characters(0, 4).boundWidth());
    // An empty range has no width but keeps the height of its line, as a caret needs.
    EXPECT_FLOAT_EQ(whole.characters(2, 0).boundWidth(), 0);
    EXPECT_FLOAT_EQ(whole.characters(2, 0).boundHeight(), whole.boundHeight());
}
