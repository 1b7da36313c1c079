#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"

#include <gtest/gtest.h>

TEST(SlideKinds, aPictureThatOnlyOneLayoutHasIsContent)
{
    const Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    const drawing::Fill photo = drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)));
    slide.master()->tags().remove(TagKey::templateIndex); // the deck is nobody's template
    EXPECT_FALSE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
    ASSERT_EQ(slide.layout()->background().item(1)->setFill(photo), S_OK);
    EXPECT_TRUE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
    for (CustomLayout* layout : slide.master()->layouts())
        layout->background().item(1)->setFill(photo);
    EXPECT_FALSE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide)) << "it is the paper of the whole deck";
}
