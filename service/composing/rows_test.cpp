/*
 * Checks that points set in rows keep the size, weight, colour and East Asian face that their
 * letters had. Each test takes the slide from pointsWithOthersBelow, most of them change its
 * letters first, and asks for an offer in the arrangement "rows". The file of that offer is then
 * opened and read anew, so the checks see what was really written.
 */
#include "service/composing/offers_test.h"

#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// Six points in letters of that size; the fourth has two others below it.
SlideFile pointsWithOthersBelow(int size)
{
    SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    const pugi::xml_node first = words.child("a:p");
    // A single paragraph is left as the pattern, so that all points share its text and properties.
    while (first.next_sibling())
        words.remove_child(first.next_sibling());
    // Seven copies make eight paragraphs. Those with i = 4 and 5 follow the fourth point and go
    // one level down, as `lvl` counts from 0. New paragraph properties go in front, since the
    // format wants them before the runs.
    for (int i = 1; i < 8; ++i) {
        pugi::xml_node point = words.append_copy(first);
        if (i == 4 || i == 5)
            set(point.child("a:pPr") ? point.child("a:pPr") : point.prepend_child("a:pPr"), "lvl", 1);
    }
    // `sz` is in hundredths of a point, so 24 is written as 2400.
    for (const pugi::xml_node run : descendants(words, "a:r"))
        set(lettersOf(run), "sz", 100 * size);
    return file;
}

} // namespace

TEST(PointsInRows, keepLettersThatFitThem)
{
    constexpr double size = 32, hardlySmaller = 0.9;
    const Work offer = arrangedAs("rows", pointsWithOthersBelow(size));
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    // Letters may shrink a little: at 32 points, anything above 28.8 passes. Shapes without text
    // have no line to measure.
    for (const SlideShape& shape : readSlide(SlideFile::open(offer.file).value()).shapes)
        EXPECT_TRUE(!shape.hasText() || shape.lines.first().size > hardlySmaller * size) << shape.text().toStdString();
}

TEST(PointsInRows, stayBoldWhereAllOfThemAre)
{
    const SlideFile file = pointsWithOthersBelow(24);
    for (const pugi::xml_node run : descendants(textBodyOf(readSlide(file).shapes[1].node), "a:r"))
        set(lettersOf(run), "b", 1);
    // Asks for the slide's own design as well as for rows.
    const Work offer = offerFor(file, [](const Design& design) { return design.own && design.arrangement == "rows"; });
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(offer.file).value()).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(shape.placeholder == "title" || line.bold) << line.text.toStdString();
}

TEST(PointsInRows, keepTheColourOfPointsBelowOthers)
{
    const SlideFile file = pointsWithOthersBelow(24);
    // The colour is set on the master and not on the runs, so it reaches the points by inheritance
    // alone.
    for (const pugi::xml_node page : {file.root(file.master())})
        for (const pugi::xml_node rank : descendants(page, "a:lvl2pPr"))
            setFill(rank.child("a:defRPr"), "#E07020");
    const Work offer = arrangedAs("rows", file);
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    int coloured = 0;
    for (const SlideShape& shape : readSlide(SlideFile::open(offer.file).value()).shapes)
        for (const SlideLine& line : shape.lines) {
            // #E07020 has a hue of 60 * (112 - 32) / (224 - 32) = 25 and a saturation of about
            // 219, so both bounds leave room for slight changes.
            const bool isOrange = line.ink.hsvSaturation() > 128 && std::abs(line.ink.hsvHue() - 25) < 10;
            EXPECT_EQ(isOrange, line.level > 1) << line.text.toStdString();
            coloured += isOrange;
        }
    // Without the count, the test would also pass if the lower points had been lost.
    EXPECT_EQ(coloured, 2);
}

// Themes may leave the face of Chinese letters to the program, while the slide names one.
TEST(PointsInRows, keepTheFaceOfChineseLetters)
{
    const SlideFile file = pointsWithOthersBelow(24);
    for (const pugi::xml_node run : descendants(textBodyOf(readSlide(file).shapes[1].node), "a:r")) {
        run.child("a:t").text() = "电话排队时间";
        set(putInOrder(lettersOf(run).append_child("a:ea")), "typeface", "Noto Sans CJK SC");
    }
    const Work offer = arrangedAs("rows", file);
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const SlideFile result = SlideFile::open(offer.file).value();
    // Asks for the face that takes effect, so it may stand on the run or be inherited. Titles are
    // exempt.
    for (const SlideShape& shape : readSlide(result).shapes)
        for (const pugi::xml_node run : descendants(shape.node, "a:r"))
            EXPECT_TRUE(shape.placeholder == "title" ||
                        Inheritance(result, shape.node).faceOf(run, "a:ea") == "Noto Sans CJK SC");
}
