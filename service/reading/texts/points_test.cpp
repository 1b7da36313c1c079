/*
 * Checks through recognise, on a sample file and on slides built here, where points begin and
 * where a heading is parted from its detail. In the last two tests a first line that can be split
 * stands above the one in question. Headings are split for all items or for none, so the second
 * line decides.
 */
#include "service/reading/texts/points.h"

#include "service/package/markup.h"
#include "service/reading/contents_test.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

// Their indent is that of the bullets, but without one they begin at the left.
TEST(Points, endWhereAPlainHeadingBegins)
{
    const SlideFile file = sampleSlide(ShortPoints);
    int count = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        for (const SlideLine& line : shape.lines) {
            if (shape.placeholder == "title" || shape.lines.size() < 3)
                continue;
            // The node is a handle into the document of the file, so what is set here is there
            // when readSlide reads the file again below.
            pugi::xml_node paragraph = line.paragraph;
            paragraph.remove_child("a:pPr");
            pugi::xml_node properties = paragraph.prepend_child("a:pPr");
            set(properties, "marL", 514350);
            set(properties, "indent", -514350);
            if (count++ % 2 == 0)
                properties.append_child("a:buNone");
            else
                set(properties.append_child("a:buChar"), "char", "-");
        }
    const Reading reading = recognise(readSlide(file));
    ASSERT_EQ(count, 3);
    EXPECT_EQ(reading.items.size(), 2);
}

TEST(Points, aSentenceGoesOnBehindItsDash)
{
    for (const auto& [last, isSentence] : {std::pair("@Most of them take both - some may not.", true),
                                           std::pair("@Names - some entries have two of them.", false)}) {
        const SlideContent content =
            slideOf({textAt({60, 130, 840, 300}, {"@Files - with one entry in each line", last})});
        // Both lines end with a full stop. "some may not." is shorter than the words before its
        // dash and goes on with them, while "some entries have two of them." is longer than
        // "Names" and is a detail.
        EXPECT_EQ(recognise(content).items.last().heading.isEmpty(), isSentence) << last;
    }
}

TEST(Points, areNotPartedWithinARange)
{
    // An empty heading means that the sign belongs to a range or ratio, as in "A – Z" or "1 : 50".
    // In "12 March – 3 April: exams" the colon parts the line and the range stays whole in its
    // heading.
    for (const auto& [last, heading] :
         {std::pair("@Class registers 1836 – 1921, complete", ""), std::pair("@Open Monday – Friday, all year", ""),
          std::pair("@All names from A – Z", ""), std::pair("@Mixed with water 1 : 50", ""),
          std::pair("@12 March – 3 April: exams", "12 March – 3 April"),
          std::pair("@Rome – Paris: two hours", "Rome – Paris"),
          std::pair("@Things to do – so many of them", "Things to do"), std::pair("@Mo – Fr, all year", ""),
          std::pair("@周一 – 周五, all year", ""), std::pair("@2019 – 12 schools", "2019"),
          std::pair("@2018-19 – 20 schools", "2018-19")}) {
        const SlideContent content = slideOf({textAt({60, 130, 840, 300}, {"@Atlases: one without a cover", last})});
        EXPECT_EQ(textOf(content, recognise(content).items.last().heading), heading) << last;
    }
}
