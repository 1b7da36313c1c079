/*
 * A slide of which no kind is known goes onto the given design, while its title stays at the
 * height it had.
 */
#include "zenpando/theme/template/slide/template_slide.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace theme_template;

TEST(TemplateSlide, thatTakesADesignAsItIsKeepsItsTitleWhereItWas)
{
    constexpr float lower = 140;
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Design* design = made.designs().insertCopy(*slide.master());
    ASSERT_TRUE(design);
    // The design was copied before this, so it doesn't have this height: the title stays at 140
    // only if the change carries its former place over.
    slide.layout()->shapes().item(1)->setTop(lower);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Garden");
    TemplateApplyContext context;
    context.colorsBefore.emplace(slide.id(), SlideMemory(slide, SlideMemory::Colors | SlideMemory::Design));

    ASSERT_TRUE(succeeded(
        made.tool().change([&] { return applyTemplateSlideOfKind(context, slide, *design, TemplatePage()); })));

    EXPECT_EQ(slide.design(), design);
    EXPECT_EQ(title.top(), lower);
}
