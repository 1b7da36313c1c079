#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(EvenBoxes, keepTheirHeightBesideOthersInAnyLetters)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOthers : {true, false}) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples from the old tree").at(60, 60, 200, 40).fill(accent(1));
        Shape& box = made.lastShape();
        ASSERT_EQ(box.textFrame().setAutoSize(FitGrowShape), S_OK);
        const TextRange words = box.textFrame().textRange();
        words.font().setSize(24);
        const QRectF former = box.frame();
        if (hasOthers)
            made.shape().at(60, float(former.bottom()) + 10, 200, 100).fill(accent(1));

        for (const float size : {12, 24}) {
            const auto change = [&] { return words.font().setSize(size); };
            ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
            EXPECT_EQ(std::abs(box.height() - former.height()) < 1, hasOthers || size == 24) << size;
            EXPECT_FLOAT_EQ(box.top(), float(former.top()));
        }
    }
}
