/*
 * Checks that code in a placeholder is still shown in Courier New after its slide has taken
 * another layout. The face is written to the list style of the placeholder's source, not to the
 * text itself, so the text only inherits it.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(FixedWidthTexts, codeKeepsTheFaceThatItsLayoutGaveIt)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
    Shape& code = made.shape(1, 2);
    code.textFrame().textRange().setText("if ripe:\r  pick()");
    package::Journal& journal = slide.journal();
    ASSERT_EQ(made.tool().change([&] {
        const pugi::xml_node styles =
            journal.ensure(code.placeholderSource()->drawing().textBody()->node(), "a:lstStyle");
        return journal.insertXml(styles,
                                 "<a:lvl1pPr><a:defRPr><a:latin typeface=\"Courier New\"/></a:defRPr></a:lvl1pPr>"),
               S_OK;
    }),
              S_OK);
    // Shows that the text does inherit the face before the layout is changed, as setting up the
    // style could otherwise fail unnoticed.
    ASSERT_EQ(code.textFrame().textRange().font().name(), "Courier New");
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Design, [&] { return slide.setLayoutOnly(other); });
    }),
              S_OK);
    EXPECT_EQ(code.textFrame().textRange().font().name(), "Courier New");
}
