#include "service/composing/offers_test.h"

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
    while (first.next_sibling())
        words.remove_child(first.next_sibling());
    for (int i = 1; i < 8; ++i) {
        pugi::xml_node point = words.append_copy(first);
        if (i == 4 || i == 5)
            set(point.child("a:pPr") ? point.child("a:pPr") : point.prepend_child("a:pPr"), "lvl", 1);
    }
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
    for (const SlideShape& shape : readSlide(SlideFile::open(offer.file).value()).shapes)
        EXPECT_TRUE(!shape.hasText() || shape.lines.first().size > hardlySmaller * size) << shape.text().toStdString();
}
