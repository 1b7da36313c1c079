/*
 * Checks on laid-out decks that LabelLines brings breaks back and lends its margins for one look
 * only. The tests measure a text, take a LabelLines from it, set smaller letters and run keep()
 * inside a transaction. They assert how the lines stand before that, so that a failure there
 * points to fonts or layout and not to the class. Rows with the same words and no obstacle show
 * that harmless new breaks are left alone.
 */
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/memory/words/label_lines.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <gtest/gtest.h>

TEST(LabelLines, endWhereTheyDidInsteadOfWithinAWordOrBelowTheLogo)
{
    const TestRuntime runtime;
    testApplication();
    // Centred and right-aligned titles use different ways of sharing the lost width. The last row
    // is the second without its logo, and there the smaller letters may change the first line.
    const struct {
        const char* title;
        int alignment;
        float size; // in narrower letters
        bool hasLogo;
        bool isKept;
    } cases[] = {{"面向移动设备的cache攻击关键技术研究", AlignCenter, 28, false, true},
                 {"Our harvest in Friedrichshafen", AlignRight, 20, true, true},
                 {"Our harvest in Friedrichshafen ", AlignRight, 20, true, true}, // a blank that the look takes away
                 {"Our harvest needs a new roof in spring", AlignCenter, 27, false, true},
                 {"Our harvest in Friedrichshafen", AlignRight, 20, false, false}};
    for (const auto& [words, alignment, size, hasLogo, isKept] : cases) {
        SCOPED_TRACE(words);
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        TextRange text = title.textFrame().textRange();
        text.setText(words);
        text.font().setName("Carlito");
        text.font().setSize(32);
        text.paragraphFormat().setAlignment(alignment);
        title.setFrame({100, 40, 320, 100});
        // Covers 100 to 165 across, at the left of the title's frame, which goes from 100 to 420.
        // Right-aligned words come nearer to it as a line gets longer.
        if (hasLogo)
            made.picture(QImage(40, 40, QImage::Format_RGB32)).at(100, 20, 65, 120);
        ASSERT_EQ(text.lineCount(), 2);
        const QString first = text.line(1).text();

        const float margin = title.textFrame().marginLeft() + title.textFrame().marginRight();
        // The second look is measured while the margins of the first are still lent. keep() must
        // give them back and lend anew, for letters of 19.6 instead of 20 points, say.
        for (const float letters : {size, 0.98f * size}) { // another look, right after the first
            const LabelLines before(made.on(1));
            text.font().setSize(letters);
            // Without the blank at its end the title must still pass for the same letters, or
            // keep() would skip it.
            text.setText(QString(words).trimmed());
            ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
            EXPECT_EQ(text.line(1).text() == first, isKept);
        }

        // Without the lent margins the smaller letters break in their own way again, and the
        // margins sum to what they were at first.
        ASSERT_EQ(made.tool().change([&] { return LabelLines::giveBack(made.on(1)), S_OK; }), S_OK);
        EXPECT_NE(text.line(1).text(), first) << "its own margins, for the next look";
        EXPECT_NEAR(title.textFrame().marginLeft() + title.textFrame().marginRight(), margin, 0.01);
    }
}

// 天 has no lower case, so isNumberBeforeWord() does not see this break. It counts as a single last
// word, having fewer than three signs.
TEST(LabelLines, aNumberStaysWithItsUnitOnTheSecondLineOfALabel)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QStringLiteral("目标：第四季度降到 45 天"));
    Shape& label = made.lastShape();
    const TextRange text = label.textFrame().textRange();
    text.font().setSize(18);
    label.setFrame({100, 40, 200, 60});
    ASSERT_EQ(text.line(2).text(), QStringLiteral("45 天"));

    const LabelLines before(made.on(1));
    text.font().setSize(17);
    ASSERT_EQ(text.line(2).text(), QStringLiteral("天"));
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.line(2).text(), QStringLiteral("45 天"));
}

TEST(LabelLines, aNumberStaysWithItsUnitInALongText)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("The treasury pays the landlord 80 % at once, and the farmer the other 20 %");
    Shape& box = made.lastShape();
    box.setFrame({100, 40, 130, 200});
    const text::TextBody& body = *box.drawing().textBody();
    Font letters = box.textFrame().textRange().font();
    float size = 20;
    // Grows the letters until there are at least five lines and no torn one. With more than three
    // the text is not short, so the rules for long texts apply.
    for (letters.setSize(size); hasTornLine(body) || body.layout().lineCount() < 5;)
        letters.setSize(++size);
    const LabelLines before(made.on(1));
    const int lines = body.layout().lineCount();
    while (!hasTornLine(body) && size > 6)
        letters.setSize(size -= 0.5f);
    ASSERT_TRUE(hasTornLine(body));
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_FALSE(hasTornLine(body));
    // A torn text may take back lines, but not more than it had at first.
    EXPECT_LE(body.layout().lineCount(), lines);
}

TEST(LabelLines, takeNoPartOfANumberOrOfBracketsAndRunIntoNoArrow)
{
    const TestRuntime runtime;
    testApplication();
    // The first row parts a phone number, the next two begin a line within plain and wide
    // brackets, and the last two differ only by the arrow.
    const struct {
        QString first, next, rest;
        bool hasArrow, isKept;
    } cases[] = {{"Ring us, day and night:", " 01632", " 960 250", false, true},
                 {"Wait for the grant", " (some", " 3 weeks)", false, true},
                 {"Wait for the grant", " （some", " 3 weeks）", false, true},
                 {"You could rock it", " with", " one hand", true, true},
                 {"You could rock it", " with", " one hand", false, false}};
    for (const auto& [first, next, rest, hasArrow, isKept] : cases) {
        SCOPED_TRACE(first.toStdString());
        Deck made = deck().slide().textBox(first + next);
        Shape& label = made.lastShape();
        TextRange text = label.textFrame().textRange();
        text.font().setName("Carlito");
        text.font().setSize(20);
        label.setFrame({100, 40, 600, 60});
        // One point too narrow for first and next at 20 points, so next begins the second line; at
        // 19 it fits on the first.
        label.setWidth(text.boundWidth() + label.textFrame().marginLeft() + label.textFrame().marginRight() - 1);
        text.font().setSize(19);
        // Where first and next will end in letters of 19, taken before rest is added. The arrow
        // begins one point behind that.
        const float end = text.boundLeft() + text.boundWidth();
        text.font().setSize(20);
        text.setText(first + next + rest);
        ASSERT_EQ(text.line(1).text().trimmed(), first);
        if (hasArrow) {
            Shape* arrow = made.on(1).shapes().addLine(end + 1, 55, 500, 60);
            ASSERT_TRUE(arrow);
            drawing::Outline line = arrow->line();
            line.setTail({drawing::LineEndType::Triangle});
            arrow->setLine(line);
        }

        const LabelLines before(made.on(1));
        text.font().setSize(19);
        ASSERT_EQ(text.line(1).text().trimmed(), first + next);
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.line(1).text().trimmed() == first, isKept);
    }
}

TEST(LabelLines, noWordIsLeftAloneAtTheEndOfAPoint)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Joint: order now, delivery takes 14");
    Shape& list = made.lastShape();
    TextRange text = list.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(20);
    list.setFrame({100, 40, 600, 160});
    // Two points short, so that 14 goes down to the second line.
    list.setWidth(text.boundWidth() + list.textFrame().marginLeft() + list.textFrame().marginRight() - 2);
    // Five lines in all, so the list counts as long. "End" stands alone as well, but it begins its
    // paragraph and is no last word.
    text.setText("Joint: order now, delivery takes 14 weeks\rRock fill\rPaint: two seasons\rEnd");
    ASSERT_EQ(text.line(2).text().trimmed(), "14 weeks");

    const LabelLines before(made.on(1));
    text.font().setSize(19);
    ASSERT_EQ(text.line(2).text().trimmed(), "weeks");
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.line(2).text().trimmed(), "14 weeks");
}

TEST(LabelLines, endBeforeTheEdgesOfTheirCard)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().shape().at(100, 20, 420, 200).fill(drawing::Color::fromRgb(0xFF203050));
    made.textBox("Nadia Berthelot, social worker, partners in November").at(80, 60, 460, 80);
    TextRange text = made.lastShape().textFrame().textRange();
    text.paragraphFormat().setAlignment(AlignCenter);
    text.font().setName("Carlito");
    float size = 16;
    // Grows the single line to nearly the 420 points of the card. The size has been raised once
    // more when the loop ends, hence the 0.1 taken off below.
    for (; text.boundWidth() < 418 && text.lineCount() == 1; size += 0.1F)
        text.font().setSize(size);
    text.font().setSize(1.15F * size);
    ASSERT_EQ(text.lineCount(), 2);

    const LabelLines before(made.on(1));
    text.font().setSize(size - 0.1F);
    ASSERT_EQ(text.lineCount(), 1);
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.lineCount(), 2);
}

TEST(LabelLines, breakAgainInsteadOfFillingTheirOwnCard)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().shape().at(100, 20, 200, 60).fill(accent(1));
    TextRange text = made.lastShape().textFrame().textRange();
    text.setText("Glue on, wait five minutes");
    text.font().setName("Carlito");
    text.font().setSize(17);
    // Four points are less than the twelve that labelOf() wants free, so the single line counts as
    // filling the shape.
    const float room = text.boundWidth() + 4; // for a single line of smaller letters
    made.lastShape().setWidth(room + made.lastShape().textFrame().marginLeft() +
                              made.lastShape().textFrame().marginRight());
    text.font().setSize(18);
    ASSERT_EQ(text.lineCount(), 2);

    const LabelLines before(made.on(1));
    text.font().setSize(17);
    ASSERT_EQ(text.lineCount(), 1);
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.lineCount(), 2);
}
