/*
 * Closing words below a list keep their sizes, and the coloured ones a colour, when the slide is
 * arranged in rows: a box with two paragraphs is added, the offer is opened as a file and its
 * lines are read back.
 */
#include "service/composing/offers_test.h"

#include "service/composing/page/inks.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Thanks, staySoLargeAndColouredBelowAList)
{
    SlideFile file = sampleSlide(ShortPoints);
    const pugi::xml_node thanks =
        descendants(appendTextBox(file.shapeTree(), 100, "Thanks", {60, 400, 500, 60}, {20}, "Thank you. Questions?"),
                    "a:p")
            .front();
    // The copy is taken before the first paragraph becomes bold and coloured, so the address has
    // neither.
    const pugi::xml_node address = thanks.parent().append_copy(thanks);
    descendants(address, "a:t").front().text() = "ann@garden.example";
    set(descendants(address, "a:rPr").front(), "sz", 1400);
    set(descendants(thanks, "a:rPr").front(), "b", 1);
    setFill(descendants(thanks, "a:rPr").front(), "#E08A1E");

    const Work offer = offerFor(file, [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    // The pointers lead into content, which has to outlive them.
    QMap<QString, const SlideLine*> lines;
    const SlideFile result = SlideFile::open(offer.file).value();
    const SlideContent content = readSlide(result);
    for (const SlideShape& shape : content.shapes)
        for (const SlideLine& line : shape.lines)
            lines[line.text.left(3)] = &line;
    ASSERT_TRUE(lines.contains("Tha") && lines.contains("ann"));
    EXPECT_NEAR(lines["Tha"]->size, 20, 1);
    EXPECT_NEAR(lines["ann"]->size, 14, 1);
    EXPECT_FALSE(isPlain(lines["Tha"]->ink));
    EXPECT_TRUE(isPlain(lines["ann"]->ink));
}
