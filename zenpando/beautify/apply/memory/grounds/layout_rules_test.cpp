/*
 * Checks by counting shapes that a layout's line comes onto the slide when the layout changes, and
 * goes again on the way back. One test varies the words under a flat line, the other leaves out
 * those on one side of an upright one. Where the line doesn't belong to the words, the count stays
 * as it was.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(LayoutRules, comeAlongWithWordsInTheMiddleAndGoWhereTheLayoutHasThem)
{
    const TestRuntime runtime;
    testApplication();
    // The rule runs from 60 to 400 at a height of 190. Marks hang 28 before their words, so with
    // an indent of 84 a list starts 56 into its box: near the rule's left end for a box at 0, but
    // at about 116, too far in, for one at 60. The box from the right ends at 394, close to 400.
    // The title stands above the rule, and a box at 400 is 210 below it.
    const struct {
        const char* what;
        double left, top; // of the words' box
        bool hasTitle;
        int rules;
        float indent = 0; // of the list that they are
        bool isFromRight = false;
    } cases[] = {{"below empty room", 60, 200, false, 1},
                 {"a list, which begins with its mark", 60, 200, false, 1, 28},
                 {"a list further in", 0, 200, false, 1, 84},
                 {"a list whose mark is further in", 60, 200, false, 0, 84},
                 {"a list from the right", -6, 200, false, 1, 28, true},
                 {"below a title", 60, 200, true, 0},
                 {"far below", 60, 400, false, 0}};
    for (const auto& [what, left, top, hasTitle, rules, indent, isFromRight] : cases) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutBlank);
        CustomLayout& former = *slide.layout();
        former.shapes().addLine(60, 190, 400, 190);
        TextRange words = slide.shapes().addTextBox(float(left), float(top), 400, 60)->textFrame().textRange();
        words.setText("What we plant");
        if (isFromRight) {
            text::PropertySet format(text::PropertySet::Kind::Paragraph);
            format.set(text::RightToLeft, 1);
            format.set(text::ParagraphAlignment, AlignRight);
            slide.shapes().item(slide.shapes().count())->drawing().textBody()->apply(format, 0, -1);
        }
        if (indent > 0) {
            words.paragraphFormat().setBulletKind(BulletCharacter);
            words.paragraphFormat().setLeftIndent(indent);
            words.paragraphFormat().setFirstLineIndent(-28);
        }
        if (hasTitle)
            slide.shapes().addTextBox(60, 60, 400, 60)->textFrame().textRange().setText("Spring");
        const int own = slide.shapes().count();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own + rules) << what;
        ASSERT_EQ(moveTo(former, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own) << what;
    }
}

TEST(LayoutRules, partWordsSideBySideInAnyLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasList : {true, false}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutBlank);
        // Without the list no words stand to the right of 340, and the line parts nothing.
        slide.layout()->shapes().addLine(340, 200, 340, 340);
        slide.shapes().addTextBox(60, 240, 260, 60)->textFrame().textRange().setText("Before you go");
        if (hasList)
            slide.shapes().addTextBox(380, 220, 400, 100)->textFrame().textRange().setText("Walk the route once");
        const int own = slide.shapes().count();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own + hasList);
    }
}
