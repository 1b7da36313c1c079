/*
 * Checks how a logo on a cover follows the title when a look moves that title. Each test builds
 * two decks, one as the slide was and one as it is now, runs keepLogoByTitle or putLogoAboveTitle
 * inside a change of the second, and reads the result there. The former deck tells how the logo
 * stood to the words and how large it was. Where a place beside the title matters, it is measured
 * from the bounds of the words and not from the title's box, because alignment shifts words inside
 * a box that stays put.
 */
#include "zenpando/beautify/apply/memory/logos/logo_by_title.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/deck.h"

#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

// The box runs from 100 to 860, so its middle is at 480. A picture 100 wide at 430 is therefore in
// line with centred words, while left-aligned words begin near 100.
static Deck cover(int alignment, double top)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
    title.setFrame({100, top, 760, 80});
    return made;
}

// The logo is 100 high. Above a title box at 250 there is room for it, in line with the left of
// the words. Above a box at 80 there is not, so it goes level with the middle of the words and
// keeps its left of 500.
TEST(LogoByTitle, standsInOneLineWithItOrBesideIt)
{
    for (const bool hasRoomAbove : {true, false}) {
        Deck former = cover(AlignCenter, 250), now = cover(AlignLeft, hasRoomAbove ? 250 : 80);
        former.picture(plainImage(Qt::darkGreen)).at(430, 100, 100, 100);
        Shape& logo = now.picture(plainImage(Qt::darkGreen)).at(500, 30, 100, 100).lastShape();
        // keepLogoByTitle returns nothing, so the comma hands change() the result code it needs.
        ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
        const QRectF words = shapeWordBounds(now.shape(1, 1)), place = logo.frame();
        // Both checks compare with hasRoomAbove, so each round also proves that the place of the
        // other round was not taken.
        EXPECT_EQ(std::abs(place.left() - words.left()) < 1 && place.bottom() < words.top(), hasRoomAbove);
        EXPECT_EQ(std::abs(place.center().y() - words.center().y()) < 1 && place.left() == 500, !hasRoomAbove);
    }
}

TEST(LogoByTitle, takesThePlaceOfASmallOrnamentInItsFullSize)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = cover(AlignCenter, 250), now = cover(AlignLeft, 200);
    former.picture(plainImage(Qt::darkGreen)).at(380, 60, 200, 120);
    Shape& photo = now.picture(plainImage(Qt::darkGreen)).at(600, 200, 200, 120).lastShape();
    // Held by its id, since the shape is to be gone after the change and a reference to it would
    // dangle. It stands where the words begin, in the way of a photo 120 high above a title at
    // 200.
    const int sun = now.shape().at(100, 40, 50, 50).fill(accent(2)).lastShape().id();
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_LT(photo.frame().bottom(), shapeWordBounds(now.shape(1, 1)).top());
    EXPECT_EQ(photo.width(), 200);
    EXPECT_FALSE(now.on(1).shapes().findById(sun));
}

TEST(LogoByTitle, goesBelowTheWordsWhereThoseHaveGrownUpToIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr struct {
        // The logo was 100 high before, so both grow by 100/70: a width of 84 becomes 120, and the
        // ratio of the sides is kept.
        QSizeF now, placed;
    } sizes[] = {{{70, 70}, {100, 100}}, {{84, 70}, {120, 100}}}; // the second has paper at its sides
    for (const auto& [size, placed] : sizes) {
        // A logo 100 high can't stand in the 90 above this title box, which is why it ends up
        // below.
        Deck former = cover(AlignCenter, 250), now = cover(AlignLeft, 90);
        const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
        ASSERT_TRUE(former.on(1).layout()->shapes().addPicture(picture, {430, 100, 100, 100}));
        Shape* logo = now.on(1).shapes().addPicture(picture, {{60, 24}, size});
        ASSERT_TRUE(logo);
        // The former logo belongs to the layout and this one to the slide. The tag holds the
        // digest of the picture it was copied from.
        logo->tags().add(theme_color::keptLogoTag, QString::fromLatin1(picture->digest().toHex()));
        ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
        const QRectF words = shapeWordBounds(now.shape(1, 1));
        EXPECT_NEAR(logo->frame().left(), words.left(), 1);
        EXPECT_GT(logo->frame().top(), words.bottom() + 10);
        EXPECT_EQ(logo->frame().size(), placed);
    }
}

TEST(LogoByTitle, belowTheWordsKeepsItsAir)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = cover(AlignCenter, 100), now = cover(AlignLeft, 110);
    // Measured anew at each call, so the last check follows the words should the change have moved
    // them.
    const auto below = [](Deck& made, double gap) { return shapeWordBounds(made.shape(1, 1)).bottom() + gap; };
    former.picture(plainImage(Qt::darkGreen)).at(430, below(former, 20), 100, 40);
    // Only 1 is left between words and logo, where there had been 20; afterwards it must be more
    // than 12.
    const Shape& logo = now.picture(plainImage(Qt::darkGreen)).at(430, below(now, 1), 100, 40).lastShape();
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_NEAR(logo.left(), shapeWordBounds(now.shape(1, 1)).left(), 1);
    EXPECT_GT(logo.top(), below(now, 12));
}

TEST(LogoByTitle, ratherComesNearToItThanGetsSmaller)
{
    const TestRuntime runtime;
    testApplication();
    // The gap between logo and title box was 90 (160 to 250). Above a box at 120, a logo of 100
    // leaves 20 in all, and the gap is what gives way: the size even returns from 70 to 100.
    Deck former = cover(AlignCenter, 250), now = cover(AlignLeft, 120);
    former.picture(plainImage(Qt::darkGreen)).at(430, 60, 100, 100);
    Shape& logo = now.picture(plainImage(Qt::darkGreen)).at(60, 60, 70, 70).lastShape();
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(logo.frame().size(), QSizeF(100, 100));
    EXPECT_LT(logo.frame().bottom(), shapeWordBounds(now.shape(1, 1)).top());
}

TEST(LogoByTitle, standsAboveItAgainWhereALookHadPutItBelow)
{
    const TestRuntime runtime;
    testApplication();
    // The title starts at 30, just where the logo has to return to (24 to 124), so the words must
    // move down below 124 first.
    Deck former = cover(AlignCenter, 250), now = cover(AlignCenter, 30);
    former.picture(plainImage(Qt::darkGreen)).at(430, 24, 100, 100);
    Shape& logo = now.picture(plainImage(Qt::darkGreen)).at(430, 300, 100, 100).lastShape();
    ASSERT_EQ(now.tool().change([&] { return putLogoAboveTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(logo.frame(), QRectF(430, 24, 100, 100));
    EXPECT_GT(shapeWordBounds(now.shape(1, 1)).top(), logo.frame().bottom());
}

TEST(LogoByTitle, aSignAndTheNameBesideItGoTogether)
{
    const TestRuntime runtime;
    testApplication();
    QImage ground = plainImage(Qt::white, 1920, 1080);
    QPainter painter(&ground);
    // Two groups of six bars. At two pixels a point they span 388.5 to 470.5 and 487.5 to 569.5,
    // from 60 to 105 in height: the two parts added below, with a wider gap between them than
    // between bars.
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect((letter < 6 ? 777 : 795) + 30 * letter, 120, 14, 90, Qt::black);
    painter.end();
    const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(ground);
    const struct {
        decltype(&keepLogoByTitle) keep;
        double title, logo; // their tops
    } cases[] = {{keepLogoByTitle, 250, 60}, {putLogoAboveTitle, 30, 300}};
    for (const auto& [keep, title, top] : cases) {
        Deck former = cover(AlignCenter, 250), now = cover(AlignLeft, title);
        former.on(1).master()->background().item(1)->setFill(drawing::Fill::picture(picture));
        std::vector<Shape*> parts;
        for (const double left : {388, 487}) {
            parts.push_back(now.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::black)),
                                                          {left, top, 82, 45}));
            // Both parts carry the digest of the whole ground, though their own pictures are plain
            // black ones; it is what ties them to one origin.
            parts.back()->tags().add(theme_color::keptLogoTag, QString::fromLatin1(picture->digest().toHex()));
        }
        ASSERT_EQ(now.tool().change([&, keep = keep] { return keep(former.on(1), now.on(1)), S_OK; }), S_OK);
        EXPECT_NEAR(parts[0]->left(), shapeWordBounds(now.shape(1, 1)).left(), 1);
        // 487 - 388 = 99: the second part keeps its distance from the first, and only the first is
        // in line with the words.
        EXPECT_NEAR(parts[1]->left() - parts[0]->left(), 99, 2);
        EXPECT_LT(parts[1]->frame().bottom(), shapeWordBounds(now.shape(1, 1)).top());
    }
}

TEST(LogoByTitle, aDrawingStaysAboveATitleThatWasTypedIntoABoxUnlessItIsOneOfSeveral)
{
    for (const bool isAlone : {true, false}) {
        Deck former = deck().slide(LayoutBlank).textBox("Harvest").at(100, 250, 760, 80), now = cover(AlignLeft, 250);
        former.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        const auto drawPot = [](Deck& made, float left) {
            Shape& lid = made.shape().at(left, 40, 100, 30).lastShape();
            Shape& pot = made.shape().at(left + 10, 70, 80, 70).lastShape();
            return ShapeRange({&lid, &pot}).group();
        };
        const Shape *before = drawPot(former, 430), *pot = drawPot(now, 48);
        // The former and the present drawing must agree in id and name, or the test would not be
        // about one and the same group.
        ASSERT_TRUE(before && pot && before->id() == pot->id() && before->name() == pot->name());
        // Added after the check above, so that it can't disturb the ids. With two drawings on the
        // former slide, the present one stays at 48.
        if (!isAlone)
            drawPot(former, 600);
        ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
        const QRectF words = shapeWordBounds(now.shape(1, 1));
        EXPECT_NEAR(pot->frame().left(), isAlone ? words.left() : 48, 1);
        EXPECT_LT(pot->frame().bottom(), words.top());
    }
}

TEST(LogoByTitle, aPhotoAboveBesideTheTitleStaysThere)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRectF place(450, 100, 240, 160);
    // The photo begins at 450, far right of where the left-aligned words begin, so it was never in
    // line with them and nothing is to be restored, even though the title has come up by 50.
    Deck former = cover(AlignLeft, 300), now = cover(AlignLeft, 250);
    former.picture(plainImage(Qt::darkGreen)).at(place.x(), place.y(), place.width(), place.height());
    const Shape& photo =
        now.picture(plainImage(Qt::darkGreen)).at(place.x(), place.y(), place.width(), place.height()).lastShape();
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(photo.frame(), place);
}

TEST(LogoByTitle, aWideOneInLineWithItEndsBeforeTheArtOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = cover(AlignLeft, 300), now = cover(AlignLeft, 300);
    for (Deck* made : {&former, &now}) {
        made->shape(1, 1).textFrame().textRange().setText("Harvest behind the school");
        made->picture(plainImage(Qt::darkGreen)).at(107.2f, 100, 480, 140);
    }
    const Shape& skyline = now.lastShape();
    // The circle spans 540 to 1040 and the picture ends at 587.2, so they overlap. The picture has
    // to get narrower than 480, as its left is bound to the words.
    ASSERT_TRUE(now.on(1).layout()->shapes().addShape("ellipse", 540, 0, 500, 500));
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_LT(skyline.frame().right(), 600);
    EXPECT_LT(skyline.width(), 480);
}

TEST(LogoByTitle, atTheFootOfThePageBelongsToThat)
{
    Deck former = cover(AlignLeft, 150), now = cover(AlignLeft, 150);
    // The former place starts at the title's left of 100, but 250 below its box and near the
    // page's foot. That is no tie to the title, so the logo stays where it is.
    const QRectF corner(100, 480, 60, 30), free(20, 20, 60, 30);
    former.picture(plainImage(Qt::darkGreen)).at(corner.x(), corner.y(), corner.width(), corner.height());
    const Shape& logo =
        now.picture(plainImage(Qt::darkGreen)).at(free.x(), free.y(), free.width(), free.height()).lastShape();
    ASSERT_EQ(now.tool().change([&] { return keepLogoByTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(logo.frame(), free);
}
