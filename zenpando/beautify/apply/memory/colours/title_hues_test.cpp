#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;

TEST(TitleHues, staySoWhereSeveralAreToldApart)
{
    const TestRuntime runtime;
    testApplication();
    const Color hot = Color::fromRgb(0xFFD00000), cold = Color::fromRgb(0xFF0060C0);
    for (const bool areBoth : {true, false}) {
        const std::array colors{hot, areBoth ? cold : hot, hot, areBoth ? cold : hot};
        Deck made = deck();
        std::vector<Font> titles;
        for (int i = 1; i <= int(colors.size()); ++i) {
            made.slide(LayoutTitleOnly);
            made.shape(i, 1).textFrame().textRange().setText("Tap " + QString::number(i));
            titles.push_back(made.shape(i, 1).textFrame().textRange().font());
            titles.back().setColor(colors[size_t(i - 1)]);
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
                for (Font& title : titles)
                    title.setColor(Color(Color::Text1));
                return S_OK;
            });
        }),
                  S_OK);
        for (size_t i = 0; i < colors.size(); ++i)
            EXPECT_EQ(titles[i].color() == colors[i], areBoth) << i;
    }
}
