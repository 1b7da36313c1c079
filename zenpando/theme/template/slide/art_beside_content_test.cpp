/*
 * Checks what hideOrnamentsInTheWay does when a picture lies over art that the slide shows through
 * its layout. The tests put shapes on the layout and a picture on the slide, make the call, and
 * then look at the return code or at where the shapes are. Art that has to change comes onto the
 * slide behind the picture; where nothing changes, the slide keeps only its picture and the code
 * is S_FALSE.
 */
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
                 {"a disc that holds most of the photo", "ellipse", {580, 10, 540, 540}, true},
                 {"a disc that only touches it", "ellipse", {600, 230, 400, 400}, true},
                 {"an arch at the foot", "round2SameRect", {616, 58, 274, 482}, true},
                 {"a panel", "rect", {690, 0, 270, 540}, false}};
    for (const auto& [what, form, art, isSmaller] : cases) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()->shapes().addShape(form, float(art.x()), float(art.y()), float(art.width()),
                                          float(art.height()));
        made.picture(plainImage(Qt::darkGreen)).at(640, 34, 242, 205);

        EXPECT_EQ(hideOrnamentsInTheWay(slide), isSmaller ? S_OK : S_FALSE) << what;
        // Two shapes are the photo and the art that came over from the layout; one is the photo
        // alone, with the panel still on the layout.
        EXPECT_EQ(slide.shapes().count(), isSmaller ? 2 : 1) << what;
        if (slide.shapes().count() == 2) {
            const QRectF now = slide.shapes().item(1)->frame();
            // The photo ends at y = 34 + 205 = 239, so the smaller art has to begin below that and
            // still reach the foot of the page.
            EXPECT_GT(now.top(), photo.bottom()) << what;
            EXPECT_GE(now.bottom(), slide.size().height()) << what;
        }
    }
}

TEST(ArtOfCovers, hasItsDiscBesideThePhotoAlsoOnAPanelWhichStays)
{
    const QRectF panel(690, 0, 270, 540);
    Deck made = deck().slide();
    Shapes& art = made.on(1).layout()->shapes();
    art.addShape("rect", 690, 0, 270, 540);
    art.addShape("ellipse", 560, 150, 260, 260);
    made.picture(plainImage(Qt::darkGreen)).at(640, 34, 242, 205);

    EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), S_OK);

    // From back to front these are the panel, the disc and the photo. The panel comes along with
    // the disc, though its own frame stays as it was.
    ASSERT_EQ(made.on(1).shapes().count(), 3);
    EXPECT_EQ(made.on(1).shapes().item(1)->frame(), panel);
    EXPECT_GT(made.on(1).shapes().item(2)->top(), 239);
}

TEST(ArtOfCovers, keepsABarThatALogoCanGiveWayToWhetherAPhotoIsInItsOwnWayOrNot)
{
    const drawing::Fill red = drawing::Fill::solid(drawing::Color::fromRgb(0xFFD33A47));
    // At 100 the photo ends at x = 400, clear of the disc that begins at 600; at 500 it ends at
    // 800 and lies over it. The logo has to leave the bar in both cases.
    for (const double photo : {100, 500}) {
        Deck made = deck().slide();
        Shapes& art = made.on(1).layout()->shapes();
        art.addShape("ellipse", 600, 200, 500, 500);
        art.addShape("rect", 0, 0, 960, 14)->setFill(red);
        made.picture(plainImage(Qt::darkBlue)).at(photo, 80, 300, 200);
        const Shape& logo = made.picture(plainImage(Qt::darkGreen)).at(800, 8, 70, 24).lastShape();

        hideOrnamentsInTheWay(made.on(1));

        EXPECT_GT(logo.top(), 14) << photo;
    }
}

TEST(ArtOfCovers, hasNoLineThroughADrawingBesideAPanel)
{
    // The line lies at y = 64 to 66. It crosses a picture that goes from 20 to 150, but not one
    // from 120 to 250.
    for (const double top : {20, 120}) {
        Deck made = deck().slide();
        Shapes& art = made.on(1).layout()->shapes();
        art.addShape("rect", 690, 0, 270, 540);
        art.addShape("rect", 72, 64, 548, 2);
        made.picture(plainImage(Qt::darkGreen)).at(72, top, 170, 130);

        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), top < 64 ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(1).shapes().count(), top < 64 ? 2 : 1) << "the panel comes onto the slide";
    }
}
