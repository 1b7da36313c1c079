#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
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

TEST(SlideKinds, aTitleOverAFileToOpenIsNoSection)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide();
    _Slide& slide = made.on(1);
    addObject(slide, "Report", 60);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), section);
    const pugi::xml_node object = slide.shapeTree().find_node(
        [](const pugi::xml_node& node) { return std::string(node.name()) == "p:oleObj"; });
    made.tool().change([&] { return slide.presentation().journal().setAttribute(object, "showAsIcon", "1"), S_OK; });
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), "text");
}
