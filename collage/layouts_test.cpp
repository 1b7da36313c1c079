/*
 * Checks the collage from its parts upwards: slicing patterns, the merging of pairs, the table of
 * designs, then ranking, fitting, gaps and reading order. Layouts are mostly compared as text,
 * which textOf and joined make from frames and from names or codes. Besides worked examples there
 * is a run over random pictures and one over pictures without sides. The tests share only constant
 * data, so their order doesn't matter.
 */
#include "collage/layouts.h"
#include "collage/slicing.h"
#include "collage/templates.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <sstream>

namespace
{

// The stream writes six significant digits, so 266.6666... reads 266.667 and tiny rounding
// differences don't show in the comparison.
std::string textOf(const std::vector<CollageFrame>& frames)
{
    std::ostringstream text;
    for (const CollageFrame& frame : frames)
        text << (&frame == &frames.front() ? "" : "; ") << frame.x << ' ' << frame.y << ' ' << frame.width << ' '
             << frame.height;
    return text.str();
}

// The index is the list's length before the picture is added, so the pictures count from 0.
CollagePictures sizes(std::initializer_list<std::pair<double, double>> list)
{
    CollagePictures pictures;
    for (const auto& [width, height] : list)
        pictures.push_back(CollageFrame::ofSize(width, height, int(pictures.size())));
    return pictures;
}

// Takes a pointer to a member, so the same function lists the names or the codes of a set.
template<class Member>
std::string joined(const CollageLayoutSet& set, Member member)
{
    std::string text;
    for (const CollageLayout& layout : set.layouts)
        text += (text.empty() ? "" : " ") + layout.*member;
    return text;
}

std::string joined(const std::vector<std::string>& words)
{
    std::string text;
    for (const std::string& word : words)
        text += (text.empty() ? "" : " ") + word;
    return text;
}

// Proportions of 4:3, like the 400 x 300 and 40 x 30 pictures below, which therefore lose nothing
// in a frame that divides both sides equally.
const CollageFrame area = CollageFrame::ofSize(400, 300);

// The expected table: number of pictures, side of the square grid, name, and each frame as x, y,
// width, height. Rows of one number must stay together and in the table's order, because the test
// counts a design's position from them.
const struct {
    int pictures;
    int side;
    const char* pattern;
    const char* frames;
} designs[] = {
    {1, 6, "", "0 0 6 6"},
    {2, 6, "A", "0 0 6 3; 0 3 6 3"},
    {2, 6, "a", "0 0 3 6; 3 0 3 6"},
    {2, 6, "A", "0 0 6 2; 0 2 6 4"},
    {2, 6, "A", "0 0 6 4; 0 4 6 2"},
    {2, 6, "a", "0 0 4 6; 4 0 2 6"},
    {2, 6, "a", "0 0 2 6; 2 0 4 6"},
    {3, 12, "Ab", "0 0 12 6; 0 6 6 6; 6 6 6 6"},
    {3, 12, "aB", "0 0 6 12; 6 0 6 6; 6 6 6 6"},
    {3, 12, "ab", "0 0 4 12; 4 0 4 12; 8 0 4 12"},
    {3, 12, "AB", "0 0 12 4; 0 4 12 4; 0 8 12 4"},
    {3, 12, "ab", "0 0 6 12; 6 0 3 12; 9 0 3 12"},
    {3, 12, "ab", "0 0 8 12; 8 0 2 12; 10 0 2 12"},
    {3, 12, "bA", "0 0 6 6; 6 0 6 6; 0 6 12 6"},
    {3, 12, "Ba", "0 0 6 6; 0 6 6 6; 6 0 6 12"},
    {4, 12, "bAb", "0 0 6 6; 6 0 6 6; 0 6 6 6; 6 6 6 6"},
    {4, 12, "aBC", "0 0 6 12; 6 0 6 4; 6 4 6 4; 6 8 6 4"},
    {4, 12, "Abc", "0 0 12 4; 0 4 4 8; 4 4 4 8; 8 4 4 8"},
    {4, 12, "bAb", "0 0 4 6; 4 0 8 6; 0 6 8 6; 8 6 4 6"},
    {4, 12, "abc", "0 0 3 12; 3 0 3 12; 6 0 3 12; 9 0 3 12"},
    {4, 12, "ABC", "0 0 12 3; 0 3 12 3; 0 6 12 3; 0 9 12 3"},
    {4, 12, "bAb", "0 0 8 6; 8 0 4 6; 0 6 4 6; 4 6 8 6"},
    {4, 12, "bcA", "0 0 4 4; 4 0 4 4; 8 0 4 4; 0 4 12 8"},
    {5, 12, "BCa", "0 0 6 4; 0 4 6 4; 0 8 6 4; 6 0 6 6; 6 6 6 6"},
    {5, 12, "Bca", "0 0 6 8; 0 8 3 4; 3 8 3 4; 6 0 6 6; 6 6 6 6"},
    {5, 12, "Bca", "0 0 8 6; 0 6 4 6; 4 6 4 6; 8 0 4 6; 8 6 4 6"},
    {5, 12, "aCb", "0 0 6 12; 6 0 3 6; 6 6 3 6; 9 0 3 6; 9 6 3 6"},
    {5, 12, "Cba", "0 0 4 6; 0 6 4 6; 4 0 4 6; 4 6 4 6; 8 0 4 12"},
    {5, 12, "Cba", "0 0 4 6; 0 6 4 6; 4 0 4 12; 8 0 4 6; 8 6 4 6"},
    {6, 12, "Cba", "0 0 4 6; 0 6 4 6; 4 0 4 6; 4 6 4 6; 8 0 4 6; 8 6 4 6"},
    {6, 15, "BaB", "0 0 9 5; 0 5 9 5; 0 10 9 5; 9 0 6 5; 9 5 6 5; 9 10 6 5"},
    {7, 12, "BCa", "0 0 6 4; 0 4 6 4; 0 8 6 4; 6 0 6 3; 6 3 6 3; 6 6 6 3; 6 9 6 3"},
    {7, 12, "aCb", "0 0 4 6; 0 6 4 6; 4 0 4 4; 4 4 4 4; 4 8 4 4; 8 0 4 6; 8 6 4 6"},
    {8, 12, "BCa", "0 0 6 3; 0 3 6 3; 0 6 6 3; 0 9 6 3; 6 0 6 3; 6 3 6 3; 6 6 6 3; 6 9 6 3"},
    {8, 12, "", "0 0 3 6; 3 0 3 6; 6 0 6 3; 6 3 6 3; 0 6 6 3; 0 9 6 3; 6 6 3 6; 9 6 3 6"},
    {8, 12, "", "0 0 9 3; 9 0 3 9; 0 3 3 9; 3 9 9 3; 3 3 3 3; 6 3 3 3; 3 6 3 3; 6 6 3 3"},
    {8, 12, "", "0 0 6 4; 6 0 6 4; 0 4 3 4; 3 4 3 4; 6 4 3 4; 9 4 3 4; 0 8 6 4; 6 8 6 4"},
    {8, 12, "", "0 0 6 6; 0 6 6 6; 6 0 3 4; 9 0 3 4; 6 4 3 4; 9 4 3 4; 6 8 3 4; 9 8 3 4"},
    {8, 12, "", "0 0 6 6; 6 0 6 6; 0 6 4 3; 0 9 4 3; 4 6 4 3; 4 9 4 3; 8 6 4 3; 8 9 4 3"},
    {8, 12, "", "0 0 6 3; 0 3 6 3; 6 0 3 6; 9 0 3 6; 0 6 3 6; 3 6 3 6; 6 6 6 3; 6 9 6 3"},
    {8, 12, "", "0 0 6 6; 6 0 6 3; 6 3 6 3; 0 6 3 3; 0 9 3 3; 3 6 3 3; 3 9 3 3; 6 6 6 6"},
    {9, 9, "", "0 0 3 3; 3 0 3 3; 6 0 3 3; 0 3 3 3; 3 3 3 3; 6 3 3 3; 0 6 3 3; 3 6 3 3; 6 6 3 3"},
    {9, 12, "", "0 0 4 4; 0 4 4 4; 0 8 4 4; 4 0 4 6; 4 6 4 6; 8 0 4 3; 8 3 4 3; 8 6 4 3; 8 9 4 3"},
    {9, 12, "", "0 0 4 6; 0 6 4 6; 4 0 4 4; 4 4 4 4; 4 8 4 4; 8 0 4 3; 8 3 4 3; 8 6 4 3; 8 9 4 3"},
    {9, 12, "", "0 0 6 4; 6 0 6 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {9, 12, "", "0 0 3 4; 3 0 3 4; 6 0 3 4; 9 0 3 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 6 4; 6 8 6 4"},
    {9, 12, "", "0 0 3 3; 0 3 3 3; 0 6 3 3; 0 9 3 3; 3 0 6 12; 9 0 3 3; 9 3 3 3; 9 6 3 3; 9 9 3 3"},
    {9, 12, "", "0 0 6 6; 0 6 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 3; 6 6 3 3; 9 6 3 3; 6 9 6 3"},
    {9, 12, "", "0 0 3 6; 3 0 3 3; 3 3 3 3; 0 6 6 6; 6 0 6 6; 6 6 3 3; 6 9 3 3; 9 6 3 3; 9 9 3 3"},
    {9, 12, "", "0 0 3 3; 3 0 3 3; 0 3 3 3; 3 3 3 3; 0 6 3 3; 3 6 3 3; 0 9 3 3; 3 9 3 3; 6 0 6 12"},
    {10, 12, "", "0 0 6 6; 0 6 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 3; 6 6 3 3; 9 6 3 3; 6 9 3 3; 9 9 3 3"},
    {10, 12, "", "0 0 3 4; 0 4 3 4; 0 8 3 4; 3 0 3 6; 3 6 3 6; 6 0 3 4; 6 4 3 4; 6 8 3 4; 9 0 3 6; 9 6 3 6"},
    {10, 10, "", "0 0 2 5; 2 0 2 5; 4 0 2 5; 6 0 2 5; 8 0 2 5; 0 5 2 5; 2 5 2 5; 4 5 2 5; 6 5 2 5; 8 5 2 5"},
    {10, 15, "", "0 0 10 3; 10 0 5 3; 0 3 5 3; 5 3 10 3; 0 6 10 3; 10 6 5 3; 0 9 5 3; 5 9 10 3; 0 12 10 3; 10 12 5 3"},
    {10, 12, "", "0 0 3 3; 3 0 3 3; 0 3 3 3; 3 3 3 3; 6 0 6 6; 0 6 3 3; 0 9 3 3; 3 6 6 6; 9 6 3 3; 9 9 3 3"},
    {10, 12, "", "0 0 3 4; 3 0 3 4; 6 0 3 4; 9 0 3 4; 0 4 6 4; 6 4 6 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {10, 12, "", "0 0 4 4; 4 0 4 4; 8 0 4 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {10, 12, "", "0 0 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 6; 0 6 6 3; 6 6 3 3; 0 9 3 3; 3 9 3 3; 6 9 6 3"},
    {10, 20, "", "0 0 10 8; 10 0 5 8; 15 0 5 8; 0 8 5 4; 5 8 5 4; 10 8 5 4; 15 8 5 4; 0 12 5 8; 5 12 5 8; 10 12 10 8"},
};

} // namespace

// A letter stands for the cut between two neighbouring pictures: small ones put them side by side,
// capitals one above the other, and the earliest letter cuts first. "aB" is one picture on the
// left and two stacked on the right; "bA" is two side by side over a third. "ba" isn't listed,
// since it would give the same three columns as "ab". The order is checked as well, because
// unranked layouts follow it.
TEST(Slicing, eachArrangementHasOnePattern)
{
    EXPECT_EQ(joined(layoutPatterns(1)), "a A");
    EXPECT_EQ(joined(layoutPatterns(2)), "ab aB Ab AB bA Ba");
    EXPECT_EQ(joined(layoutPatterns(3)), "abc abC aBc aBC acB aCb Abc AbC ABc ABC AcB ACb bAb BaB bcA bCa bCA Bca BcA "
                                         "BCa cBa cBA Cba CbA");
    EXPECT_EQ(layoutPatterns(0).size(), 0U);
    EXPECT_EQ(layoutPatterns(4).size(), 114U);
    EXPECT_EQ(layoutPatterns(5).size(), 596U);
}

// Both sides of the first cut end equally high: 468.75 is twice 234.375, and the widths add up to
// 859.375. The scale is measured against the given picture, 625 / 400 = 1.5625 and 234.375 / 200 =
// 1.171875. These numbers are exact in binary, so they can be compared without tolerance.
TEST(Slicing, layoutsThatGrowTooLargeShrink)
{
    const CollageLayout layout =
        buildLayoutFromPattern("aB", 0, 1, sizes({{400, 300}, {200, 200}, {200, 200}}), 0);
    EXPECT_EQ(textOf(layout.frames), "0 0 625 468.75; 625 0 234.375 234.375; 625 234.375 234.375 234.375");
    EXPECT_EQ(layout.canvas.width, 859.375);
    EXPECT_EQ(layout.frames[0].scale, 1.5625);
    EXPECT_EQ(layout.frames[2].scale, 1.171875);
}

TEST(Slicing, theMostEvenPairIsMerged)
{
    // With four equal pictures each neighbouring pair is as good as the next, and the last one
    // wins, at position 2.
    const CollagePair last = findBestPair(sizes({{30, 20}, {30, 20}, {30, 20}, {30, 20}}));
    EXPECT_EQ(last.position, 2);
    EXPECT_EQ(textOf(last.layout.frames), "0 0 30 20; 0 20 30 20");

    // Six pairs are equal but for the last bit.
    const CollagePair second = findBestPair(sizes({{400, 300}, {300, 400}, {300, 300}, {400, 300}, {300, 300}}));
    // The second and third picture are both 300 wide and stack without scaling. As rounding
    // decides between the equal pairs, rearranging the arithmetic in findBestPair can move this
    // position even when the formula stays the same.
    EXPECT_EQ(second.position, 1);
    EXPECT_EQ(textOf(second.layout.frames), "0 0 300 400; 0 400 300 300");
}

TEST(CollageTemplates, areTheirDesigns)
{
    int position = 0;
    int pictures = 0;
    for (const auto& design : designs) {
        // Counts on while the number of pictures stays the same and starts at 0 with the first
        // design of the next number.
        position = design.pictures == pictures ? position + 1 : 0;
        pictures = design.pictures;
        const CollageLayoutSet table = collageTemplates(pictures);
        // Stops the test here when the table is shorter than expected, before the next line reads
        // beyond its end.
        ASSERT_LT(position, int(table.layouts.size())) << pictures;
        const CollageLayout& layout = table.layouts[position];
        EXPECT_EQ(textOf(layout.frames), design.frames) << pictures << '-' << position + 1;
        EXPECT_EQ(layout.name, design.pattern);
        EXPECT_EQ(layout.canvas.width, design.side);
        EXPECT_EQ(layout.area.height, design.side);
    }
    // The rows above hold nine designs for ten pictures, so this also catches one that was added
    // to the table but not to them.
    EXPECT_EQ(collageTemplates(10).layouts.size(), 9U);
    EXPECT_EQ(collageTemplates(0).sizeHint, 1);
    EXPECT_EQ(collageTemplates(7).sizeHint, 7);

    const CollageLayoutSet eleven = collageTemplates(11);
    EXPECT_EQ(textOf(eleven.layouts[0].frames), "0 0 6 6; 0 6 6 3; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 3; 6 6 3 3; 9 6 3 3; "
                                                "6 9 3 3; 9 9 3 3; 0 9 6 3");
    // Two frames of 6 x 4 cover 48 units while the canvas has 36, so they can't tile it and
    // nothing may be added.
    CollageLayoutSet none;
    addFrameTemplate(CollageFrame::ofSize(6, 6), sizes({{6, 4}, {6, 4}}), none);
    EXPECT_TRUE(none.layouts.empty());
}

// Up to four pictures the score is just the visible part. For "Ab" the frames are 400 x 150 and
// twice 200 x 150; they show 0.5, 0.5625 and 0.75 of their pictures, on average 60.42%. The codes
// show the order in the table, the names the rank.
TEST(CollageLayouts, templatesAreRankedByWhatTheyShow)
{
    const CollageLayoutSet three = collageTemplateLayouts(area, sizes({{400, 300}, {300, 400}, {300, 300}}));
    EXPECT_EQ(joined(three, &CollageLayout::code), "3-8 3-7 3-1 3-2 3-3 3-5 3-6 3-4");
    EXPECT_EQ(joined(three, &CollageLayout::name), "Ba[1] bA[2] Ab[3] aB[4] ab[5] ab[6] ab[7] AB[8]");
    EXPECT_EQ(three.layouts[0].canvas.width, 400);
    EXPECT_NEAR(three.layouts[2].score, 60.42, 0.01);

    const CollageLayoutSet nine = collageTemplateLayouts(area, CollagePictures(9, CollageFrame::ofSize(30, 20)));
    // Nine pictures are beyond ranking: the numbers follow the table, there is no pattern before
    // them, and the canvas keeps the design's own width of 9 instead of the area's 400.
    EXPECT_EQ(joined(nine, &CollageLayout::name), "[1] [2] [3] [4] [5] [6] [7] [8] [9]");
    EXPECT_EQ(nine.layouts[8].code, "9-9");
    EXPECT_EQ(nine.layouts[0].canvas.width, 9);

    // The second picture has no height and shows nothing but still counts in the average, so even
    // a perfect first one brings no more than 50.
    for (const CollageLayout& layout : collageTemplateLayouts(area, sizes({{400, 300}, {400, 0}})).layouts)
        EXPECT_LE(layout.score, 50);
    EXPECT_TRUE(collageTemplateLayouts(area, {}).layouts.empty());
    EXPECT_TRUE(collageTemplateLayouts({}, sizes({{400, 300}})).layouts.empty());
}

// Free layouts scale both directions alike. In "A" the square grows to 300 wide, so the stack is
// 300 x 500; scaled by 0.6 it is 180 x 300, and half of the 220 units left over puts it at x =
// 110.
TEST(CollageLayouts, wholePicturesKeepTheirProportions)
{
    const CollageLayoutSet one = collageFreeLayouts(CollageFrame::ofSize(400, 400), sizes({{300, 200}}));
    ASSERT_EQ(one.layouts.size(), 1U);
    EXPECT_EQ(textOf(one.layouts[0].frames), "0 66 400 266.667");
    EXPECT_EQ(one.layouts[0].canvas.height, 266);
    EXPECT_NEAR(one.layouts[0].score, 76.55, 0.001);

    const CollageLayoutSet two = collageFreeLayouts(area, sizes({{300, 200}, {200, 200}}));
    EXPECT_EQ(joined(two, &CollageLayout::name), "A a");
    EXPECT_EQ(textOf(two.layouts[0].frames), "110 0 180 120; 110 120 180 180");
    EXPECT_EQ(textOf(two.layouts[1].frames), "0 70 240 160; 240 70 160 160");
    // "A" fills only 45% of the area and "a" 53.33%, yet "A" wins because its frames differ less
    // in size: 15 + 31.5 + 15 = 61.5 against 0 + 37.33 + 15 = 52.33.
    EXPECT_NEAR(two.layouts[0].score, 61.5, 0.001);
    EXPECT_NEAR(two.layouts[1].score, 52.33, 0.01);
}

// Looks for frames that overlap, leave the area or, in free layouts, lose their picture's
// proportions. The 200 rounds go through 1 to 9 pictures in turn, so the ranked, unranked and
// merged cases all occur.
TEST(CollageLayouts, framesOfAnyPicturesStayApartAndInside)
{
    // A fixed seed, with the remainder taken directly: the standard fixes the numbers of mt19937
    // but not those of its distributions, so a failing round can be repeated with any library.
    std::mt19937 random(29);
    const auto side = [&] { return double(20 + random() % 5000); };
    const auto overlaps = [](const CollageFrame& a, const CollageFrame& b) {
        constexpr double tolerance = 0.01;
        // Frames overlap only when they share more than the tolerance in both directions.
        // Neighbours that touch share a length of 0 across their common edge.
        return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x) > tolerance &&
               std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y) > tolerance;
    };
    for (int round = 0; round < 200; ++round) {
        CollagePictures pictures(1 + round % collageMaxPictures);
        for (CollageFrame& picture : pictures)
            picture = CollageFrame::ofSize(side(), side());
        const CollageFrame room = CollageFrame::ofSize(100 + side() / 5, 100 + side() / 5);
        for (const bool isWhole : {false, true}) {
            const CollageLayoutSet set =
                isWhole ? collageFreeLayouts(room, pictures) : collageTemplateLayouts(room, pictures);
            ASSERT_FALSE(set.layouts.empty());
            for (const CollageLayout& layout : set.layouts) {
                // An assertion, because the loop below takes a frame for each picture by index.
                ASSERT_EQ(layout.frames.size(), pictures.size());
                // The layout's own area and not the room: the designs for nine pictures are not
                // stretched and lie on their own grid.
                const CollageFrame& inside = layout.area;
                for (size_t i = 0; i < pictures.size(); ++i) {
                    const CollageFrame& frame = layout.frames[i];
                    EXPECT_GE(frame.x, -0.01);
                    EXPECT_GE(frame.y, -0.01);
                    EXPECT_LE(frame.x + frame.width, inside.width + 0.01);
                    EXPECT_LE(frame.y + frame.height, inside.height + 0.01);
                    if (isWhole) {
                        EXPECT_NEAR(frame.width / frame.height / (pictures[i].width / pictures[i].height), 1, 1e-6);
                    }
                    for (size_t k = 0; k < i; ++k)
                        EXPECT_FALSE(overlaps(frame, layout.frames[k])) << layout.name << ' ' << layout.code;
                }
            }
        }
    }
}

// A name from the ranked set leads back to its layout through collagePatternLayouts. Five pictures
// are merged to four first; the pair follows from the pictures alone, so both calls merge the same
// one. The pictures must be given in the same order again.
TEST(CollageLayouts, aStoredNameGivesTheSameLayout)
{
    const CollagePictures pictures = sizes({{400, 300}, {300, 400}, {300, 300}, {640, 300}, {300, 310}});
    for (const CollageLayout& layout : collageFreeLayouts(area, pictures).layouts) {
        const CollageLayoutSet again = collagePatternLayouts(area, layout.name, pictures);
        ASSERT_EQ(again.layouts.size(), 1U);
        EXPECT_EQ(textOf(again.layouts[0].frames), textOf(layout.frames)) << layout.name;
    }
    // For five pictures the first two names are shorter than the three cuts, the third contains
    // characters that are not letters, and the last is longer than 26.
    for (const std::string& name : {std::string(), std::string("ab"), std::string("ab[5]"), std::string(100, 'a')})
        EXPECT_TRUE(collagePatternLayouts(area, name, pictures).layouts.empty()) << name;
    // One picture has no cut, so its free layout has an empty name, which must be accepted here
    // though it was refused above.
    EXPECT_EQ(collagePatternLayouts(area, {}, sizes({{40, 30}})).layouts.size(), 1U);
}

// Spacing 5 takes 7.5 points from each frame. The room is that much smaller than 400 x 300, so the
// quarters still start 200 and 150 apart and measure 192.5 x 142.5, and the last ones end exactly
// at the room's edges.
TEST(CollageLayouts, gapsLieBetweenTheFramesOnly)
{
    const CollageLayoutSet four = collageTemplateLayouts(area, CollagePictures(4, CollageFrame::ofSize(40, 30)));
    EXPECT_EQ(textOf(collagePlaces(four.layouts[0], {100, 50, 392.5, 292.5}, 5)),
              "100 50 192.5 142.5; 300 50 192.5 142.5; 100 200 192.5 142.5; 300 200 192.5 142.5");
    const CollageLayoutSet nine = collageTemplateLayouts(area, CollagePictures(9, CollageFrame::ofSize(40, 30)));
    EXPECT_EQ(textOf({collagePlaces(nine.layouts[0], {0, 0, 292.5, 292.5}, 5)[8]}), "200 200 92.5 92.5");
    // A whole layout stands in the middle of its area, not at the edge.
    const CollageLayoutSet wide = collageFreeLayouts(CollageFrame::ofSize(400, 400), CollagePictures(1, CollageFrame::ofSize(300, 200)));
    // Room and area have the same size and the spacing is 0, so the frame must come out where it
    // was fitted, with its offset of 66.
    EXPECT_NEAR(collagePlaces(wide.layouts[0], CollageFrame::ofSize(400, 400), 0)[0].y, 66, 0.001);
}

// The tops in order are 12, 20, 90 and 100. The first row starts at 12 and takes tops above 12 +
// 60 / 2 = 42, so 20 joins and 90 doesn't. The second starts at 90 and takes those above 120. From
// the left, the rows are then 2, 0 and 1, 3.
TEST(CollageLayouts, picturesAreReadRowByRow)
{
    EXPECT_EQ(collageReadingOrder({{300, 12, 80, 60}, {10, 100, 80, 60}, {10, 20, 80, 60}, {200, 90, 80, 90}}),
              (std::vector<int>{2, 0, 1, 3}));
}

// A division by zero that reached a score would show as NaN or infinity, and both fail this
// comparison. Three pictures go through rankFewPictures with their zeros, six through withSides
// and the ranking with evenness; the free layouts of six also pass through merging.
TEST(CollageLayouts, picturesWithoutSidesBreakNothing)
{
    for (const CollagePictures& pictures :
         {sizes({{0, 0}, {0, 10}, {5, 0}}), sizes({{0, 0}, {0, 10}, {5, 0}, {1, 5000}, {3, 3}, {0, 0}})})
        for (const CollageLayoutSet& set : {collageFreeLayouts(area, pictures), collageTemplateLayouts(area, pictures)})
            for (const CollageLayout& layout : set.layouts)
                EXPECT_TRUE(layout.score >= 0 && layout.score <= 100) << layout.name;
}
