/*
 * Checks the removal on a sample slide whose title gets a leading break, an empty last paragraph
 * and a shrinking frame. One test leaves the title room and compares it before and after; the
 * other crowds it and expects a refusal.
 */
#include "service/composing/workpiece/blank_lines.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"
#include "service/reading/slidecontent.h"

#include <gtest/gtest.h>

// A title between blank lines, which its frame has made smaller.
static SlideFile withBlankLines(bool isCrowded)
{
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes) {
        if (shape.placeholder != "title") {
            // Half the slide's width over its full height, so that these boxes reach into the
            // title's frame without covering it whole.
            if (isCrowded && shape.hasText())
                setBox(shape.node, {0, 0, file.size().width() / 2, file.size().height()});
            continue;
        }
        pugi::xml_node body = textBodyOf(shape.node), frame = body.child("a:bodyPr");
        frame.remove_children();
        appendMarkup(frame, R"(<a:normAutofit fontScale="50000"/>)");
        pugi::xml_node words = body.child("a:p");
        // Appended last at first, so it has to move ahead of the words.
        words.insert_move_before(appendMarkup(words, "<a:br/>"), words.child("a:r"));
        appendMarkup(body, "<a:p><a:endParaRPr/></a:p>");
    }
    return SlideFile::open(file.save()).value();
}

static SlideShape titleOf(const SlideFile& file)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            return shape;
    return {};
}

TEST(BlankLines, aroundATitleGoWhereTheyShrinkIt)
{
    const SlideFile file = withBlankLines(false);
    const SlideShape before = titleOf(file);
    EXPECT_TRUE(dropBlankLinesOfTitle(file));
    const SlideShape after = titleOf(file);
    EXPECT_EQ(after.text(), before.text());
    // The scale of 50000 means 50%, so losing it doubles the size.
    EXPECT_NEAR(after.size(), 2 * before.size(), 0.1);
    EXPECT_TRUE(descendants(after.node, "a:br").empty());
    EXPECT_EQ(descendants(after.node, "a:p").size(), 1u);
    // No fontScale is left, so a second call finds nothing to do.
    EXPECT_FALSE(dropBlankLinesOfTitle(file));
}

TEST(BlankLines, stayWhereTheyKeepATitleClearOfOthers)
{
    EXPECT_FALSE(dropBlankLinesOfTitle(withBlankLines(true)));
}
