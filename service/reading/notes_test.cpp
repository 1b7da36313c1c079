#include "service/reading/contents_test.h"
#include "service/reading/recognition.h"

#include <gtest/gtest.h>

TEST(Reading, aLineOfItsOwnBelowAListIsNoneOfItsPoints)
{
    for (const char* mark : {"@", ""}) {
        const SlideContent content = slideOf({
            textAt({60, 130, 800, 160}, {mark + QString("Smith 2001"), mark + QString("Jones 2005")}),
            textAt({60, 390, 800, 30}, {"Thank you! smith@garden.example"}, 24),
        });
        const Reading reading = recognise(content);
        EXPECT_EQ(outlineOf(content, reading), "Smith 2001 | Jones 2005");
        EXPECT_EQ(textOf(content, reading.note), "Thank you! smith@garden.example");
    }

    for (const int blanks : {0, 1}) {
        SlideContent inList = slideOf({textAt({60, 130, 800, 260}, {"@Dig", "@Sow", "Ask Ann", "01632 960 144"})});
        for (const int line : {2, 3})
            inList.shapes[1].lines[line].start += blanks;
        EXPECT_EQ(textOf(inList, recognise(inList).note), blanks ? "Ask Ann\n01632 960 144" : "") << blanks;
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
    for (const Case& one : {Case{100, 16, "Holidays | Learning{Courses/Books} | Trains"},
                            {60, 16, "Holidays | Learning | Courses | Books | Trains"},
                            {100, 20, "Holidays | Learning | Courses | Books | Trains"}}) {
        const SlideContent content = slideOf({textAt({60, 130, 800, 60}, {"@Holidays", "@Learning"}),
                                              textAt({one.left, 195, 700, 50}, {"@Courses", "@Books"}, one.size),
                                              textAt({60, 250, 800, 30}, {"@Trains"})});
        EXPECT_EQ(outlineOf(content, recognise(content)), one.outline);
    }
}
