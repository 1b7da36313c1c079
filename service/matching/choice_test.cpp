#include "service/matching/choice.h"

#include "service/matching/fitting/textfit.h"
#include "service/matching/ranks.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

namespace
{

const Designs& allDesigns()
{
    static Designs designs;
    static const bool isLoaded = designs.load("bin/service-data");
    EXPECT_TRUE(isLoaded);
    return designs;
}

// Those in the deck's own look, the first one first.
QStringList arrangementsFor(const SlideFile& file)
{
    SlideContent content = readSlide(file);
    content.index = 5;
    content.count = 20;
    QStringList arrangements;
    for (const Design* design : chooseDesigns(allDesigns(), content, recognise(content), {}))
        if (design->own)
            arrangements += design->arrangement;
    return arrangements;
}

} // namespace

TEST(Choice, tidiesASlideBeforeAPictureMakesTheLinesBesideItShort)
{
    const QStringList arrangements = arrangementsFor(sampleSlide(Photo));
    ASSERT_TRUE(arrangements.contains("whole"));
    ASSERT_TRUE(arrangements.contains("object-right"));
    EXPECT_LT(arrangements.indexOf("whole"), arrangements.indexOf("object-right"));
}

TEST(Choice, designsPointsWithoutAHeadlineBeforeItOnlyTidiesThem)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            shape.node.parent().remove_child(shape.node);
    EXPECT_NE(arrangementsFor(file).value(0), "whole");
    for (const SlideShape& shape : readSlide(file).shapes) // in a box that somebody has drawn
        applicationPart(shape.node).remove_child("p:ph");
    EXPECT_NE(arrangementsFor(file).value(0), "whole");
}

TEST(Choice, leavesTextsBesideThePicturesThatTheyExplain)
{
    for (const bool areInRows : {false, true}) {
        const SlideFile file = sampleSlide(Photo);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.kind == SlideShape::Kind::Picture) {
                const pugi::xml_node other = shape.node.parent().insert_copy_after(shape.node, shape.node);
                set(other.first_child().child("p:cNvPr"), "id", 300);
                setBox(shape.node, {60, 130, 240, 150});
                setBox(other, {60, 310, 240, 150});
            } else if (shape.placeholder != "title") {
                shape.node.parent().remove_child(shape.node);
            }
        for (int i = 0; i < 2; ++i)
            appendTextBox(file.shapeTree(), 400 + i, "Words",
                          {400, areInRows ? 140 + 180.0 * i : 130 + 60.0 * i, 420, 50}, {18},
                          "The signal is the sum of what the plants and what the soil gives back to it");
        EXPECT_EQ(arrangementsFor(SlideFile::open(file.save()).value()).contains("beside"), !areInRows);
    }
}

TEST(Choice, putsNoPictureBetweenAPointAndThoseBelowIt)
{
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        for (int line = 1; line < shape.lines.size(); ++line) {
            pugi::xml_node paragraph = shape.lines[line].paragraph;
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", 1);
        }
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    ASSERT_FALSE(reading.lead.isEmpty());
    int below = 0;
    for (const Design& design : allDesigns().all())
        if (design.items == reading.items.size() && design.holds == "points" && suits(design, content, reading)) {
            EXPECT_NE(design.arrangement, "object-above");
            below += design.arrangement == "object-below";
        }
    EXPECT_GT(below, 0);
}

TEST(Choice, countsNoPointsThatBeginWithTheirYear)
{
    const SlideFile file = sampleSlide(ShortPoints);
    int year = 1851;
    for (const SlideShape& shape : readSlide(file).shapes)
        for (const SlideLine& line : shape.lines)
            if (shape.placeholder != "title")
                descendants(line.paragraph, "a:t").front().text() =
                    (QString::number(year += 7) + " The town gets water").toUtf8().constData();
    const QStringList arrangements = arrangementsFor(SlideFile::open(file.save()).value());
    EXPECT_EQ(arrangements.value(0).toStdString(), "rows"); // numbered steps come later, if at all
}

TEST(Lines, getMarksOnlyInAnotherLook)
{
    SlideContent content;
    Reading reading;
    SlideShape shape;
    for (const char* words : {"hannah@example.org", "Namaste"}) {
        SlideLine line;
        line.text = words;
        shape.lines += line;
        SlideItem item;
        item.detail = {Passage{{TextPart{0, reading.items.size(), 0, line.text.size()}}}};
        reading.items += item;
    }
    content.shapes = {shape};
    for (const bool marksLines : {false, true})
        for (const PlannedParagraph& paragraph : listParagraphs(content, reading, 0, 2, marksLines))
            EXPECT_EQ(paragraph.mark == Mark::Bullet, marksLines);
}

TEST(Ranks, areLostWhenANameOutgrowsTheQuotationAboveIt)
{
    SlideContent content;
    content.size = {960, 540};
    for (const auto& [words, size] : {std::pair("Here I am asked whether I need help", 20.0), {"Tomasz", 12.0}}) {
        SlideShape shape;
        SlideLine line;
        line.text = words;
        line.size = size;
        shape.lines += line;
        content.shapes += shape;
    }
    for (const double now : {14.0, 26.0}) {
        Plan plan;
        for (int shape = 0; shape < 2; ++shape) {
            PlannedParagraph paragraph;
            paragraph.parts = {TextPart{shape, 0, 0, int(content.shapes[shape].text().size())}};
            paragraph.size = shape == 0 ? 20 : now;
            PlannedText text;
            text.paragraphs += paragraph;
            plan.texts += text;
        }
        EXPECT_EQ(lostRank(content, {}, plan).isEmpty(), now < 20);
    }
}

TEST(Ranks, areLostWhenANoteJoinsPlainPointsWithoutItsFrame)
{
    SlideContent content;
    Reading reading;
    for (const bool isFramed : {false, true}) {
        SlideShape shape;
        SlideLine line;
        line.text = "148 a year";
        shape.lines += line;
        shape.isPainted = isFramed;
        content.shapes += shape;
        SlideItem item;
        item.heading = {Passage{{TextPart{content.shapes.size() - 1, 0, 0, 10}}}};
        reading.items += item;
        EXPECT_EQ(lostRank(content, reading, {}).isEmpty(), !isFramed);
    }
}
