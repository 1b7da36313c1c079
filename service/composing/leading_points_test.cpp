/*
 * Fills one list with nine tall points at two levels, tidies the slide in place and opens the
 * result again to compare the ink and the space above of its points. The list is found by its
 * shape id both before and after, since nodes of the edited file are not those of the result.
 */
#include "service/composing/offers_test.h"

#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// Its lines fill the page, so that no panels fit behind them.
TEST(LeadingPoints, standOutAndApartInAFullList)
{
    SlideFile file = sampleSlide(ShortPoints);
    const int list = readSlide(file).shapes[1].id;
    pugi::xml_node shape = findShape(file.shapeTree(), list), body = textBodyOf(shape);
    setBox(shape, {60, 110, 840, 424});
    const pugi::xml_node first = body.child("a:p");
    while (first.next_sibling())
        body.remove_child(first.next_sibling());
    for (int i = 1; i < 9; ++i)
        body.append_copy(first);
    int index = 0;
    // The levels run 0, 1, 1, 0, 1, 1 and so on, so points 3 and 6 lead while point 4 follows.
    for (pugi::xml_node paragraph : body.children("a:p")) {
        pugi::xml_node own = paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr");
        set(own, "lvl", index++ % 3 == 0 ? 0 : 1);
        // Spacing of its own must go first, or a paragraph could end up with two of a kind.
        for (const char* side : {"a:spcBef", "a:spcAft"})
            own.remove_child(side);
        putInOrder(appendMarkup(own, R"(<a:spcBef><a:spcPts val="800"/></a:spcBef>)"));
        for (const pugi::xml_node& run : runsOf(paragraph))
            set(lettersOf(run), "sz", 3200);
    }

    const Work offer = tidiedInPlace(file);
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const SlideFile result = SlideFile::open(offer.file).value();
    const pugi::xml_node now = findShape(result.shapeTree(), list);
    const Inheritance inherited(result, now);
    const Theme theme(result);
    const auto paragraphs = textBodyOf(now).children("a:p");
    const std::vector<pugi::xml_node> points(paragraphs.begin(), paragraphs.end());
    ASSERT_EQ(points.size(), 9);
    const auto inkOf = [&](int i) { return inherited.inkOf(runsOf(points[i]).front(), theme); };
    EXPECT_NE(inkOf(3), inkOf(4));
    EXPECT_EQ(inkOf(3), inkOf(6));
    // Both levels were given the same 8 points, so this difference can only come from the tidying.
    EXPECT_GT(inherited.spaceAbove(points[3]), 2 * inherited.spaceAbove(points[4]));
}
