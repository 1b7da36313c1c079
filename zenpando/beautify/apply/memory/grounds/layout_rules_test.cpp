#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LayoutRules, comeAlongWithWordsInTheMiddleAndGoWhereTheLayoutHasThem)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char* what;
        double top; // of the words
        bool hasTitle;
        int rules;
        bool isList = false;
    } cases[] = {{"below empty room", 200, false, 1},
                 {"a list, which begins with its mark", 200, false, 1, true},
                 {"below a title", 200, true, 0},
                 {"far below", 400, false, 0}};
    for (const auto& [what, top, hasTitle, rules, isList] : cases) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutBlank);
        CustomLayout& former = *slide.layout();
        former.shapes().addLine(60, 190, 400, 190);
        TextRange words = slide.shapes().addTextBox(60, float(top), 400, 60)->textFrame().textRange();
        words.setText("What we plant");
        if (isList) {
            words.paragraphFormat().setBulletKind(BulletCharacter);
            words.paragraphFormat().setLeftIndent(28);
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
        slide.layout()->shapes().addLine(340, 200, 340, 340);
        slide.shapes().addTextBox(60, 240, 260, 60)->textFrame().textRange().setText("Before you go");
        if (hasList)
            slide.shapes().addTextBox(380, 220, 400, 100)->textFrame().textRange().setText("Walk the route once");
        const int own = slide.shapes().count();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own + hasList);
    }
}
