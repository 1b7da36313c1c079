/*
 * Checks that scaling the fonts changes the stored size even when shrinking to fit already shows
 * the text at the wanted size.
 */
#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(ScaledText, getsSmallerEvenIfItIsShownSoAlready)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(4).trimmed()).at(60, 80, 400, 400);
    Shape& text = made.lastShape();
    text.textFrame().textRange().font().setSize(24);
    text.textFrame().setAutoSize(FitShrinkText);
    package::Journal& journal = made.on(1).journal();
    const pugi::xml_node shrink = text.node().child("p:txBody").child("a:bodyPr").child("a:normAutofit");
    // The attribute is set directly in the markup, inside a step of the tool, so that the text
    // starts with a known shrinking of 95 percent.
    ASSERT_EQ(made.tool().change([&] { // as its author's application had measured it
        journal.setAttribute(shrink, "fontScale", 95000);
        return S_OK;
    }),
              S_OK);

    ASSERT_EQ(identify::layout::scaleShapeFonts(text, 0.95), S_OK);

    const double scale = text.drawing().textBody()->shownFontScale();
    // 24 points at 0.95 are 22.8. The shown size is divided by the current shrinking, which may
    // differ from the 95 percent set above.
    EXPECT_FLOAT_EQ(float(text.textFrame().textRange().font().size() / scale), 22.8f);
}
