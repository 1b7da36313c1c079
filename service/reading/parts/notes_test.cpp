/*
 * Builds small slides from boxes of lines, lets recognise read them, and compares the outline and
 * the note it returns with the words expected. A leading "@" in a line does not come back in those
 * words. In the outlines " | " parts the points, braces hold the points below one, and brackets
 * hold what leads to them all. Several tests change the lines after slideOf has built the slide,
 * since gaps, sizes and margins belong to single lines.
 */
#include "service/reading/contents_test.h"
#include "service/reading/recognition.h"

#include <gtest/gtest.h>

TEST(Reading, aLineOfItsOwnBelowAListIsNoneOfItsPoints)
{
    // The outcome must be the same with and without the "@", so the far lower box is what makes
    // the note here.
    for (const char* mark : {"@", ""}) {
        const SlideContent content = slideOf({
            textAt({60, 130, 800, 160}, {mark + QString("Smith 2001"), mark + QString("Jones 2005")}),
            textAt({60, 390, 800, 30}, {"Thank you! smith@garden.example"}, 24),
        });
        const Reading reading = recognise(content);
        EXPECT_EQ(outlineOf(content, reading), "Smith 2001 | Jones 2005");
        EXPECT_EQ(textOf(content, reading.note), "Thank you! smith@garden.example");
    }

    struct Case {
        int blanks;
        double size, margin;
        bool isNote;
    };
    // With no gap, equal letters and margin 0 the last two lines stay in the list. One blank line
    // before them or letters of 16 under points of 20 make them a note, but not when they share
    // the margin 18 of the points.
    for (const Case& one : {Case{0, 20, 0, false}, {1, 20, 0, true}, {0, 16, 0, true}, {0, 16, 18, false}}) {
        SlideContent inList = slideOf({textAt({60, 130, 800, 260}, {"@Dig", "@Sow", "Ask Ann", "01632 960 144"}, 20)});
        QVector<SlideLine>& lines = inList.shapes[1].lines;
        lines[0].margin = lines[1].margin = 18;
        for (const int line : {2, 3}) {
            lines[line].start += one.blanks;
            lines[line].size = one.size;
            lines[line].margin = one.margin;
        }
        EXPECT_EQ(textOf(inList, recognise(inList).note), one.isNote ? "Ask Ann\n01632 960 144" : "")
            << one.blanks << ' ' << one.size << ' ' << one.margin;
    }
}

TEST(Reading, aMarkedLineThatAloneStandsApartClosesTheList)
{
    for (const bool areAllApart : {false, true}) {
        SlideContent content = slideOf({textAt({60, 130, 800, 260}, {"@Dig", "@Sow", "@Water", "@Any wishes?"})});
        QVector<SlideLine>& lines = content.shapes[1].lines;
        for (int line = 1; line < lines.size(); ++line)
            lines[line].start += areAllApart ? line : line == 3;
        EXPECT_EQ(textOf(content, recognise(content).note), areAllApart ? "" : "Any wishes?");
    }
}

TEST(Reading, linesAboveABlankOneDontLeadToThePointsBelowIt)
{
    for (const int blanks : {0, 1}) {
        SlideContent content =
            slideOf({textAt({60, 130, 800, 260}, {"Ann Moss", "ann@garden.example", "@Dig", "@Sow"})});
        for (const int line : {2, 3})
            content.shapes[1].lines[line].start += blanks;
        // Without the blank line the address becomes the heading of the two points. With it, both
        // upper lines form the lead and the points stand alone.
        EXPECT_EQ(outlineOf(content, recognise(content)),
                  blanks > 0 ? "[Ann Moss\nann@garden.example] Dig | Sow" : "Ann Moss | ann@garden.example{Dig/Sow}");
    }
}

TEST(Reading, footnotesBelowAShortRuleAreNotesOnLinesOfTheirOwn)
{
    const SlideContent content = slideOf({
        textAt({60, 130, 800, 200}, {"Whoever digs in spring will have beans in summer."}),
        shapeAt(SlideShape::Kind::Line, {60, 470, 150, 0}),
        textAt({60, 474, 600, 30}, {"1 Not in winter", "2 Beans and peas"}, 10),
    });
    EXPECT_EQ(textOf(content, recognise(content).note).toStdString(), "1 Not in winter\n2 Beans and peas");
}

TEST(Reading, smallerPointsFurtherInBelongToTheOneAboveAlsoInABoxOfTheirOwn)
{
    struct Case {
        double left, size;
        const char* outline;
    };
    // The first row is both further in and smaller, and its points go below "Learning". The other
    // two rows each drop one of these signs, and all five points are equals.
    for (const Case& one : {Case{100, 16, "Holidays | Learning{Courses/Books} | Trains"},
                            {60, 16, "Holidays | Learning | Courses | Books | Trains"},
                            {100, 20, "Holidays | Learning | Courses | Books | Trains"}}) {
        const SlideContent content = slideOf({textAt({60, 130, 800, 60}, {"@Holidays", "@Learning"}),
                                              textAt({one.left, 195, 700, 50}, {"@Courses", "@Books"}, one.size),
                                              textAt({60, 250, 800, 30}, {"@Trains"})});
        EXPECT_EQ(outlineOf(content, recognise(content)), one.outline);
    }
}
