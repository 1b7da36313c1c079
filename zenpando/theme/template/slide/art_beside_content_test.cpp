#include "zenpando/theme/template/slide/ornaments.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace theme_template;

TEST(ArtOfCovers, standsBesideThePhotoUnlessItRunsAcrossThePage)
{
    const QRectF photo(640, 34, 242, 205);
    const struct {
        const char* what;
        const char* form;
        QRectF art;
        bool isSmaller;
    } cases[] = {{"a disc that the page cuts", "ellipse", {600, 80, 500, 500}, true},
                 {"an arch at the foot", "round2SameRect", {616, 58, 274, 482}, true},
                 {"a panel", "rect", {690, 0, 270, 540}, false}};
    for (const auto& [what, form, art, isSmaller] : cases) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()->shapes().addShape(form, float(art.x()), float(art.y()), float(art.width()),
                                          float(art.height()));
        made.picture(plainImage(Qt::darkGreen)).at(640, 34, 242, 205);

        EXPECT_EQ(hideOrnamentsInTheWay(slide), isSmaller ? S_OK : S_FALSE) << what;
        EXPECT_EQ(slide.shapes().count(), isSmaller ? 2 : 1) << what;
        if (slide.shapes().count() == 2) {
            const QRectF now = slide.shapes().item(1)->frame();
            EXPECT_GT(now.top(), photo.bottom()) << what;
            EXPECT_GE(now.bottom(), slide.size().height()) << what;
        }
    }
}
