/*
 * Puts a title on a bar over a striped photo, all but the title belonging to the layout, and
 * changes to a layout that has neither photo nor bar. The bar must come along in the new look's
 * colour, and the title must return to it.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(BannerPanels, aBarBetweenAPhotoAndTheTitleComesAlongWithThePhoto)
{
    const TestRuntime runtime;
    testApplication();
    QImage grass(960, 100, QImage::Format_RGB32);
    grass.fill(Qt::darkGreen);
    QPainter painter(&grass);
    for (int x = 0; x < grass.width(); x += 6)
        painter.fillRect(x, 0, 3, grass.height(), Qt::yellow);
    painter.end();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    title.setFrame({60, 25, 500, 50});
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    // Copied before the photo and the bar are added, so the other layout is without them.
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(grass), {0, 0, 960, 100});
    Shape& bar = *slide.layout()->shapes().addShape("rect", 0, 25, 600, 50);
    bar.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));

    ASSERT_FALSE(failed(changeLook({&slide}, SlideMemory::Colors, [&] {
        // Moves the title down by 20 points within the change, so that the words have to be
        // brought back to 50.
        title.setFrame({60, 45, 500, 50});
        return slide.setLayoutOnly(*other);
    })));

    const QImage seen = made.painted(1);
    const QColor own = accent(1).toRgb(slide.themeAgent().interpreter());
    // Both places lie on the bar, which reaches from 0 to 600, but beside the title's frame from
    // 60 to 560. The bar was dark red, so the hue of the accent shows that it was recoloured.
    for (const double x : {10.0, 590.0})
        EXPECT_LT(std::abs(seen.pixelColor(int(x), 50).hslHue() - own.hslHue()), 5) << x;
    EXPECT_NEAR(shapeWordBounds(title).center().y(), 50, 3);
}
