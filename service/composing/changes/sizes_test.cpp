/*
 * Checks the limits on growth against slides made by hand, without a file or a painter. pageWith
 * builds a slide as content and painted lines tied by shape id, and the tests compare one such
 * page, as the slide before, with a changed one, as the slide after. The tests of outgrown ask
 * which ids get a limit and, in two of them, how large it is. The others ask yes or no: whether
 * letters shrink, and whether words fit their panels.
 */
#include "service/composing/changes/sizes.h"

#include "service/reading/slidecontent.h"

#include <gtest/gtest.h>

namespace
{

constexpr int list = 1, note = 2, smiley = 3;

// The two halves belong together by shape id: what painted.lines holds under an id are the lines
// of the shape in content with that id.
struct Page {
    SlideContent content;
    PaintedSlide painted;
};

// Letters of 20 points, a smaller note, and a figure without words.
Page pageWith(double listed, double noted, double drawn)
{
    Page page;
    page.content.size = {960, 540};
    for (const auto& [id, size] : {std::pair(list, listed), std::pair(note, noted), std::pair(smiley, drawn)}) {
        SlideShape shape;
        shape.id = id;
        // The id sets the row: the list begins at 100, the note at 200 and the figure at 300, so
        // that growing letters don't run into the next shape.
        shape.box = {100, 100.0 * id, size, size};
        shape.isPainted = id == smiley;
        if (id != smiley) {
            SlideLine line;
            line.text = "Seeds that grow in the shade";
            shape.lines += line;
            page.painted.lines[id] = {{{100, 100.0 * id, 12 * size, size}, line.text}};
        }
        page.content.shapes += shape;
    }
    return page;
}

} // namespace

TEST(Sizes, keepNotesBelowTheListAndFiguresSmall)
{
    const struct {
        const char* what;
        double list, note, smiley;
        // Limits are factors, not sizes. Beside a list of 20 a note may reach 0.88 * 20 = 17.6,
        // hence 17 passes, while 30 is limited to 17.6 / 12 = 1.47. The figure that goes from 100
        // to 300 may only reach 133.
        Growths most;
    } cases[] = {
        {"all grows as one", 40, 24, 200, {}},
        {"the note is nearly as large as the list", 20, 17, 100, {}},
        {"the note outgrows the list", 20, 30, 100, {{note, 0.88 * 20 / 12}}},
        {"a figure becomes the largest thing", 20, 12, 300, {{smiley, 1.33}}},
    };
    const Page before = pageWith(20, 12, 100);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const Page after = pageWith(one.list, one.note, one.smiley);
        const Growths most = outgrown({before.content, before.painted}, {after.content, after.painted});
        // With one key at most in each case, the order in which the hash lists its keys doesn't
        // matter.
        EXPECT_EQ(most.keys(), one.most.keys());
        for (const int id : one.most.keys())
            EXPECT_NEAR(most.value(id), one.most[id], 0.01);
    }
}

TEST(Sizes, keepANoteFromGrowingMoreThanWhatSaysMore)
{
    const struct {
        double before, after, most; // of the note, beside a list that grows from 20 to 24
    } cases[] = {{20, 25, 0}, {20, 29, 1.05 * 24 / 20}, {12, 14, 0}, {12, 20, 24.0 / 20}};
    for (const auto& one : cases) {
        Page before = pageWith(20, one.before, 100);
        Page after = pageWith(24, one.after, 100);
        // Both pages get the longer sentence, so that the list says more than the note and its
        // text is the same before and after.
        for (Page* page : {&before, &after})
            page->content.shapes.first().lines.first().text = "Seeds that grow in the shade, and those that want sun";
        EXPECT_NEAR(outgrown({before.content, before.painted}, {after.content, after.painted}).value(note), one.most,
                    0.01)
            << one.before << ' ' << one.after;
    }
}

TEST(Sizes, keepBoxesInProportionToTheirWords)
{
    const auto pageWithBox = [](double height, double letters) {
        Page page = pageWith(20, 12, 100);
        SlideShape& box = page.content.shapes.first();
        box.isPainted = true;
        box.box.setSize({100, height});
        page.painted.lines[list].first().box.setHeight(letters);
        page.painted.bounds[list] = page.painted.lines[list].first().box;
        return page;
    };
    // The letters grow from 20 to 24, by 1.2. A box that goes from 50 to 65 grows by 1.3 and
    // passes; one that goes to 90 grows by 1.8 and is limited.
    const Page before = pageWithBox(50, 20);
    for (const double height : {65, 90}) {
        const Page after = pageWithBox(height, 24);
        const Growths most = outgrown({before.content, before.painted}, {after.content, after.painted});
        EXPECT_EQ(most.contains(list), height == 90) << height;
    }
}

TEST(Sizes, keepARemarkAsSmallAsTheManyLabelsAroundIt)
{
    const auto drawing = [](int labels, double remark) {
        Page page = pageWith(remark, 12, 100);
        page.content.shapes.first().lines.first().text = "Not to scale: take the large map, the signal is gone";
        for (int label = 0; label < labels; ++label) {
            // The labels are copies of the note, with ids from 10 on. They stay at 12 points on
            // both pages while the remark goes from 12 to 17.
            page.content.shapes += page.content.shapes[1];
            page.content.shapes.last().id = 10 + label;
            page.painted.lines[10 + label] = page.painted.lines[note];
        }
        return page;
    };
    for (const int labels : {0, 3}) {
        const Page before = drawing(labels, 12), after = drawing(labels, 17);
        const Growths most = outgrown({before.content, before.painted}, {after.content, after.painted});
        EXPECT_EQ(most.contains(list), labels > 0) << labels;
    }
}

TEST(Sizes, keepADescriptionSmallerThanTheNameAboveIt)
{
    // The note begins at 200. A name at 178 ends at 198, right above it; one at 20 ends at 40, too
    // far off to be its name, and then the note may grow as large.
    for (const double top : {178, 20}) {
        const auto described = [&](double name, double words) {
            Page page = pageWith(name, words, 100);
            page.content.shapes.first().lines.first().text = "Seeds";
            page.content.shapes.first().box = {100, top, 100, 20};
            return page;
        };
        const Page before = described(22, 16), after = described(24, 24);
        const Growths most = outgrown({before.content, before.painted}, {after.content, after.painted});
        EXPECT_EQ(most.contains(note), top == 178) << top;
    }
}

TEST(Sizes, tellWhereWordsThatAreSetAnewBecomeSmaller)
{
    // The two pages use different ids, as on a slide that is set anew, so the shapes can't be
    // matched by id. From 20 to 16 counts as smaller, from 20 to 19 doesn't.
    const auto written = [](int id, double height) {
        return PaintedLines{{id, {{{0, 0, 200, height}, "Seeds that grow in the shade"}}}};
    };
    EXPECT_TRUE(shrinksLetters(written(1, 20), written(2, 16), 1));
    EXPECT_FALSE(shrinksLetters(written(1, 20), written(2, 19), 1));
}

TEST(Sizes, wordsNeedAirOnNewPanelsUnlessTheyAreLarger)
{
    Page before = pageWith(20, 12, 100);
    before.painted.lines.remove(note);
    const struct {
        double letters, panel;
        bool isFull;
    } cases[] = {{20, 30, false}, {20, 23, true}, {24, 27, false}, {24, 24, true}};
    for (const auto& one : cases) {
        Page after = pageWith(20, 12, 100);
        SlideShape panel, text = after.content.shapes.first();
        panel.id = 10;
        panel.isPainted = true;
        panel.box = {80, 100, 800, one.panel};
        text.id = 11;
        after.content.shapes = {panel, text};
        const QRectF words(100, 100, 12 * one.letters, one.letters);
        after.painted.lines = {{text.id, {{words, "Seeds that grow in the shade"}}}};
        after.painted.bounds = {{text.id, words}};
        EXPECT_EQ(fillsPanels({before.content, before.painted}, {after.content, after.painted}), one.isFull)
            << one.letters << " on " << one.panel;
    }
}

TEST(Sizes, linesStayOnTheirNewPanels)
{
    const Page before = pageWith(20, 12, 100);
    for (const double high : {30.0, 19.0}) {
        Page after = before;
        SlideShape panel;
        panel.id = 10;
        panel.isPainted = true;
        // The list's line goes from 100 to 120. The panel begins at 98 and ends at 128 or at 117,
        // and the second cuts through the line.
        panel.box = {80, 98, 800, high};
        after.content.shapes.prepend(panel);
        EXPECT_EQ(leavesPanels({before.content, before.painted}, {after.content, after.painted}), high < 20) << high;
    }
}
