/*
 * Checks on laid-out text boxes that remembered blanks are shortened, stretched or left alone
 * after a change of width or font. Each test makes its TypedBlanks before the change and calls one
 * of the keep methods inside a change step.
 */
#include "zenpando/beautify/apply/memory/words/typed_blanks.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// The first line ends at the three blanks after "pears", so they are stored under "Apples and
// pears". The four before "to there" stand within a line and have other words before them.
TEST(TypedBlanks, leaveNoGapWhereALineHadEnded)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Apples and pears   from here    to there").at(20, 20, 230, 100);
    Shape& box = made.lastShape();
    TextRange text = box.textFrame().textRange();
    text.font().setSize(24);
    // Without this line end there would be nothing to remember.
    ASSERT_EQ(text.line(1).text().trimmed(), QString("Apples and pears"));

    const TypedBlanks before(made.on(1));
    box.setWidth(600);
    ASSERT_EQ(made.tool().change([&] { return before.keepUnseen(made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.text().trimmed(), "Apples and pears from here    to there") << "the others were seen";
}

// The plain line gets its number back to the former place. In the other, both runs border a dot
// with blanks around it, so no place is stored and the narrower font's position stays.
TEST(TypedBlanks, goOnLeadingANumberIntoItsCircleButTearNoLineAtItsDot)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& line : {"bond angle   2", "bond angle   ·   2"}) {
        Deck made = deck().slide(LayoutBlank).textBox(line).at(20, 20, 300, 40);
        TextRange text = made.lastShape().textFrame().textRange();
        text.font().setSize(24);
        text.font().setName("DejaVu Sans");
        const auto place = [&] { return text.characters(13, 1).boundLeft(); };
        const float before = place();

        const TypedBlanks memory(made.on(1));
        text.font().setName("Carlito");
        const float narrower = place();
        // Far more than the one point that keepPlaces ignores, so a match below can't come from
        // the fonts being alike.
        ASSERT_LT(narrower, before - 10);
        ASSERT_EQ(made.tool().change([&] { return memory.keepPlaces(made.on(1)), S_OK; }), S_OK);
        EXPECT_NEAR(place(), line.contains("·") ? narrower : before, 1);
    }
}

// Two blanks open the second paragraph. They are kept as long as no paragraph wraps, which the
// long first text does. The variant with a blank at its end puts the paragraph mark between
// blanks, where it mustn't pass for a separator.
TEST(TypedBlanks, setALineOffFromTheOneAboveUnlessOthersGoOn)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& first :
         {QStringLiteral("Good"), QStringLiteral("Good "), QStringLiteral("Good and long and more than one line")}) {
        Deck made = deck().slide(LayoutBlank).textBox(first + "\r  bye").at(20, 20, 300, 80);
        TextRange text = made.lastShape().textFrame().textRange();
        text.font().setSize(40);
        text.font().setName("DejaVu Sans");
        const auto place = [&] { return text.characters(first.size() + 3, 1).boundLeft(); };
        const float before = place();

        const TypedBlanks memory(made.on(1));
        text.font().setName("Carlito");
        const float narrower = place();
        ASSERT_LT(narrower, before - 5);
        ASSERT_EQ(made.tool().change([&] { return memory.keepPlaces(made.on(1)), S_OK; }), S_OK);
        // Of the three texts, the long one alone has more than five letters.
        EXPECT_NEAR(place(), first.size() > 5 ? narrower : before, 1);
    }
}
