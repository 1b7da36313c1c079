/*
 * Checks both functions that tell what stands with what, on pages laid out by hand. The first two
 * tests give textsLeft the frames and the bounds of painted words, once for labels and pictures
 * below boxes and once for a mark on a picture. The third gives tearsHeadline nothing but lines.
 * Each compares one page before with several pages after, among them one where the change is too
 * small to matter.
 */
#include "service/composing/changes/below.h"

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
        // One shape is altered and added three times, so whatever isn't set again carries over.
        // The lines have to be cleared before it becomes the picture.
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
    // The words of the box end at 180 and those of the label at 234, both above the picture at
    // 300.
    const Page before = pageWith(100, 300);
    const struct {
        double boxAt, pictureAt;
        // When the box moves by 30 its own words go with it, so only the label is left. When the
        // picture goes up to 60 it ends at 120, above the words of both, and both are named.
        QSet<int> left;
    } cases[] = {{100, 300, {}}, {130, 320, {label}}, {100, 60, {box, label}}};
    for (const auto& one : cases) {
        const Page after = pageWith(one.boxAt, one.pictureAt);
        EXPECT_EQ(textsLeft({before.content, before.painted}, {after.content, after.painted}), one.left)
            << one.boxAt << ' ' << one.pictureAt;
    }
}

TEST(Below, findsMarksThatLeftTheirPlaceOnAPicture)
{
    constexpr int picture = 1, mark = 2;
    struct Page {
        SlideContent content;
        PaintedSlide painted;
    };
    const auto pageWith = [&](const QRectF& box, const QRectF& words) {
        Page page;
        page.content.size = {960, 540};
        page.content.shapes.resize(2);
        // The picture comes first because a mark counts only if it lies later in the list. Its 400
        // by 400 are also less than half of the page, or it would be taken for a background.
        page.content.shapes[0].id = picture;
        page.content.shapes[0].kind = SlideShape::Kind::Picture;
        page.content.shapes[0].box = {500, 100, 400, 400};
        SlideLine line;
        line.text = "3";
        page.content.shapes[1].id = mark;
        page.content.shapes[1].isPainted = true;
        page.content.shapes[1].lines = {line};
        page.content.shapes[1].box = box;
        page.painted.bounds = {{mark, words}};
        return page;
    };
    const Page before = pageWith({600, 200, 40, 40}, {615, 210, 10, 20});
    const struct {
        // The picture stays, so the mark may be 0.03 * 400 = 12 off. The first words keep their
        // middle at (620, 220) though they grow; the second have it at (592, 202), 28 to the left.
        QRectF box, words;
        bool isLeft;
    } cases[] = {{{598, 198, 44, 44}, {614, 209, 12, 22}, false}, {{570, 180, 44, 44}, {586, 191, 12, 22}, true}};
    for (const auto& one : cases) {
        const Page after = pageWith(one.box, one.words);
        EXPECT_EQ(!textsLeft({before.content, before.painted}, {after.content, after.painted}).isEmpty(), one.isLeft)
            << one.box.left();
    }
}

TEST(Below, findsALineThatWasTornFromItsHeadline)
{
    constexpr int headline = 1, line = 2, other = 3;
    const auto pageWith = [&](double top) {
        return PaintedLines{{headline, {{{60, 40, 400, 40}, "Five exercises"}}},
                            {line, {{{60, top, 300, 26}, "All five take four minutes."}}},
                            {other, {{{60, 300, 300, 26}, "Ten times"}}}};
    };
    // The headline ends at 80 and the line is 26 high: 86 is 0.23 lines below it and 90 is 0.38,
    // while 140 is 2.3, beyond the limit of 1.3.
    for (const auto& [top, isTorn] : {std::pair(90.0, false), {140.0, true}})
        EXPECT_EQ(tearsHeadline(pageWith(86), pageWith(top), headline), isTorn) << top;
    // At 140 it was already farther than 0.8 lines from the headline, so there was no bond to
    // tear.
    EXPECT_FALSE(tearsHeadline(pageWith(140), pageWith(180), headline)) << "it stood by itself";
}
