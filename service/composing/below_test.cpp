/*
 * Lays out two pages by hand, one before and one after a change, with frames and bounds of painted
 * words given as numbers, and checks which texts textsLeft names because a box or a picture no
 * longer stands to them as it did.
 */
#include "service/composing/below.h"

#include "service/reading/slidecontent.h"

#include <gtest/gtest.h>

TEST(Below, findsLabelsThatTheirBoxesLeftAndPicturesThatWentUp)
{
    constexpr int box = 1, label = 2, picture = 3;
    struct Page {
        SlideContent content;
        PaintedSlide painted;
    };
    const auto pageWith = [&](double boxAt, double pictureAt) {
        Page page;
        page.content.size = {960, 540};
        SlideLine line;
        line.text = "In the shade";
        SlideShape one;
        one.lines = {line};
        one.id = box;
        one.isPainted = true;
        one.box = {boxAt, 150, 160, 50};
        page.content.shapes += one;
        one.id = label;
        one.isPainted = false;
        one.box = {100, 210, 160, 30};
        page.content.shapes += one;
        one.id = picture;
        one.kind = SlideShape::Kind::Picture;
        one.lines.clear();
        one.box = {100, pictureAt, 300, 60};
        page.content.shapes += one;
        page.painted.bounds = {{box, {boxAt + 30, 160, 100, 20}}, {label, {130, 214, 100, 20}}};
        return page;
    };
    const Page before = pageWith(100, 300);
    // At 100 the box has its middle at 180, as the label's words do; at 130 its middle is at 210,
    // 30 away from theirs. A picture that goes from 300 up to 60 ends at 120, above the label's
    // words, which begin at 214.
    const struct {
        double boxAt, pictureAt;
        QSet<int> left;
    } cases[] = {{100, 300, {}}, {130, 320, {label}}, {100, 60, {label}}};
    for (const auto& one : cases) {
        const Page after = pageWith(one.boxAt, one.pictureAt);
        EXPECT_EQ(textsLeft({before.content, before.painted}, {after.content, after.painted}), one.left)
            << one.boxAt << ' ' << one.pictureAt;
    }
}
