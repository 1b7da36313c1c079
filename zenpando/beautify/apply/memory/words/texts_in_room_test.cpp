#include "zenpando/beautify/apply/memory/words/texts_in_room.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(TextsInRoom, growDownToAirAboveTheLineOfTheirPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(8).trimmed());
    Shape& list = made.lastShape();
    const TextRange text = list.textFrame().textRange();
    text.font().setName("Carlito");
    text.font().setSize(24);
    list.textFrame().setAutoSize(FitShrinkText);
    list.setFrame({60, 80, text.boundWidth() + 16, text.boundHeight() + 10});
    const double foot = list.frame().bottom();
    Shape* line = made.on(1).layout()->shapes().addTextBox(60, float(foot) + 40, 300, 20);
    line->textFrame().textRange().setText("The orchard");

    const TextsInRoom before(made.on(1));
    text.font().setName("DejaVu Sans");
    ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)), S_OK; }), S_OK);

    EXPECT_GT(list.frame().bottom(), foot);
    EXPECT_LT(list.frame().bottom() + 10, BEAUTIFYDOCUMENT::shapeWordBounds(*line).top());
}
