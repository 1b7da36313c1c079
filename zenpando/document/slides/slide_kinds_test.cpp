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
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), section);
    const std::string icon =
        "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id='90' name='Plan'/><p:cNvGraphicFramePr/><p:nvPr/>"
        "</p:nvGraphicFramePr><p:xfrm><a:off x='5080000' y='2540000'/><a:ext cx='914400' cy='771480'/></p:xfrm>"
        "<a:graphic><a:graphicData uri='http://schemas.openxmlformats.org/presentationml/2006/ole'>"
        "<p:oleObj showAsIcon='1' progId='Plans.1'><p:embed/></p:oleObj></a:graphicData></a:graphic></p:graphicFrame>";
    ASSERT_EQ(made.tool().change(
                  [&] { return slide.presentation().journal().insertXml(slide.shapeTree(), icon) ? S_OK : E_FAIL; }),
              S_OK);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), "text");
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, "title"), "title") << "old covers have their logos so";
}
