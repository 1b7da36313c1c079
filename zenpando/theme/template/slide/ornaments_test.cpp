/*
 * Builds small decks whose layouts carry bars or dots, sets titles, pictures, logos and words
 * beside them, and checks what becomes of these ornaments. Layout and slide are complete before
 * the call under test, mostly hideOrnamentsInTheWay, where S_OK means that something was in the
 * way and S_FALSE that all could stay. An ornament that moves or is shortened is looked for among
 * the slide's own shapes. Places are in points on a page of 960 by 540.
 */
#include "zenpando/theme/template/slide/ornaments.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/template/slide/placeholder_passes.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace theme_template;

TEST(Ornaments, besideTheTitleStayLevelWithItOrGo)
{
    // Stays leaves the bar on the layout, with S_FALSE and no copy on the slide. Follows expects a
    // copy level with the moved title, Goes expects none.
    enum Mark { Stays, Follows, Goes };
    // The bar covers 0 to 22 across and 42 to 86 down. For a title moved from 28 to 70 it would
    // stand at 84 to 128, where the shape of "beside something" is in its way from 100 on.
    const struct {
        const char* what;
        QPointF title;
        QRectF other;
        Alignment alignment;
        Mark mark;
    } cases[] = {{"in its place", {56, 28}, {300, 300, 50, 50}, AlignLeft, Stays},
                 {"below a header", {56, 70}, {300, 300, 50, 50}, AlignLeft, Follows},
                 {"close to a title with a bar", {28, 28}, {35, 24, 60, 6}, AlignLeft, Goes},
                 {"apart from one", {56, 28}, {63, 24, 60, 6}, AlignLeft, Stays},
                 {"beside something", {56, 70}, {0, 100, 30, 50}, AlignLeft, Goes},
                 {"in the middle of the page", {56, 250}, {300, 400, 50, 50}, AlignCenter, Goes},
                 {"in the middle of its line", {56, 28}, {300, 400, 50, 50}, AlignCenter, Goes},
                 {"behind a number", {396, 28}, {300, 36, 80, 70}, AlignLeft, Goes}};
    for (const auto& [what, place, other, alignment, mark] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.placeholderSource()->setFrame({56, 28, 848, 72});
        title.textFrame().textRange().setText("Garden");
        title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
        title.textFrame().setAnchor(AnchorMiddle);
        title.setFrame({place, QSizeF(848, 72)});
        const QRectF bar(0, 42, 22, 44);
        slide.layout()->shapes().addShape("rect", 0, 42, 22, 44);
        slide.layout()->shapes().addShape("rect", 0, 530, 960, 10);
        made.shape().at(other.x(), other.y(), other.width(), other.height());

        EXPECT_EQ(hideOrnamentsInTheWay(slide), mark == Stays ? S_FALSE : S_OK) << what;
        // Within 3 points, the bar has moved down as far as the title: a copy at 84 for a title at
        // 70 gives 84 - 42 - 70 + 28 = 0.
        const auto isLevel = [&](Shape* shape) {
            return shape->frame().size() == bar.size() && std::abs(shape->top() - bar.top() - place.y() + 28) < 3;
        };
        EXPECT_EQ(std::ranges::any_of(slide.shapes().range(), isLevel), mark == Follows) << what;
    }
}

// The layout leaves 24 points between the mark, which ends at 32, and its title at 56. The slide's
// title begins at 32, so a mark left in its place would touch it.
TEST(Ornaments, besideATitleAreLevelWithItsLettersAndKeepTheirDistance)
{
    constexpr float left = 32;
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.layout()->shapes().item(1)->setFrame({56, 28, 848, 72});
    slide.layout()->shapes().addShape("rect", 24, 50, 8, 28);
    Shape& title = made.shape(1, 1);
    title.setFrame({left, 28, 848, 72});
    title.textFrame().setAnchor(AnchorMiddle);
    title.textFrame().textRange().setText("Garden");
    title.textFrame().textRange().font().setSize(32);
    text::PropertySet wide(text::PropertySet::Kind::Paragraph);
    wide.set(text::LineSpacing, text::Spacing{1.5, true}.packed(text::LineSpacing));
    title.drawing().textBody()->apply(wide, 0, 6);

    ASSERT_EQ(hideOrnamentsInTheWay(slide), S_OK);

    // Until the call the title was the first shape. Now the mark is, behind it, while the
    // reference taken earlier still means the title.
    const QRectF mark = made.shape(1, 1).frame(), words = BEAUTIFYDOCUMENT::shapeWordBounds(title);
    EXPECT_EQ(mark.size(), QSizeF(8, 28));
    EXPECT_GT(words.left() - mark.right(), 12);
    // In lines one and a half high the letters sit below the middle, so a mark centred on the
    // words' bounds would fail.
    EXPECT_GT(mark.center().y(), words.center().y() + 5);
}

TEST(Ornaments, besideAnEmptyTitleGoWhereTheSlideDoesWithoutOne)
{
    // A box at 40 takes the place of the missing headline, so the bar beside it may stay. Words at
    // 250 leave the top of the page empty, and the bar there has to go.
    for (const QString what : {"", "thanks in the middle", "a headline in a box"}) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).placeholderSource()->setFrame({56, 28, 848, 72});
        made.on(1).layout()->shapes().addShape("rect", 0, 42, 22, 44);
        made.on(1).layout()->shapes().addShape("rect", 0, 530, 960, 10);
        if (!what.isEmpty())
            made.textBox(what).at(60, what.contains("middle") ? 250 : 40, 400, 40);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), what.contains("middle") ? S_OK : S_FALSE) << qPrintable(what);
    }
}

TEST(Ornaments, andASheetBehindThemLeaveTheEmptyPlaceForText)
{
    // The small shape decides. At 300, 250 it lies where text would go and counts as content,
    // which leaves one shape fewer. At 20, 0 it touches the page's edge and all four stay.
    for (const bool isContent : {false, true}) {
        Deck made = deck().slide(LayoutObject);
        made.shape().at(0, 0, 960, 540).fill(accent(1));
        made.shape().at(isContent ? 300 : 20, isContent ? 250 : 0, 40, 40).fill(accent(2));
        cleanUpPlaceholders(made.on(1));
        EXPECT_EQ(made.on(1).shapes().count(), isContent ? 3 : 4);
    }
}

TEST(Ornaments, thatRunCloseAlongAPhotoGo)
{
    // The bar ends at 18, so the photo keeps 7 or 22 points away and never overlaps it. Running
    // close along it for a long stretch is enough.
    for (const double top : {25, 40}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 56, 15, 848, 3);
        made.picture(plainImage(Qt::darkGreen)).at(20, top, 500, 300);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), top < 40 ? S_OK : S_FALSE) << top;
    }
}

TEST(Ornaments, ofABarGoOnBelowArtThatThePageCuts)
{
    QImage sun(100, 100, QImage::Format_ARGB32);
    sun.fill(Qt::transparent);
    QPainter(&sun).fillRect(0, 0, 70, 70, Qt::red);
    // At 0, 0 the page's edges cut the red part, so the picture has to keep its place. At 4, 4 it
    // stands free and has to move. The layout's shapes stay shown in both.
    for (const QRectF& place : {QRectF(0, 0, 90, 90), QRectF(4, 4, 90, 90)}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 8, 540);
        const Shape& art = made.picture(sun).at(place.x(), place.y(), 90, 90).lastShape();
        hideOrnamentsInTheWay(made.on(1));
        EXPECT_EQ(art.left() == place.x(), place.x() == 0);
        EXPECT_EQ(made.on(1).displayMasterShapes(), TriTrue);
    }
}

TEST(Ornaments, asSmallAsDotsKeepOffPhotos)
{
    for (const double gap : {5, 20}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("ellipse", 930, 20, 12, 12);
        made.picture(plainImage(Qt::darkGreen)).at(430 - gap, 10, 500, 300);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), gap < 20 ? S_OK : S_FALSE) << gap;
    }
}

TEST(Ornaments, asSmallAsDotsAreNoFullStopBehindWords)
{
    for (const double gap : {15, 50}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("ellipse", 930, 30, 12, 12);
        const Shape& words = made.textBox("Within a day").at(630 - gap, 20, 300, 30).lastShape();
        // The box ends the gap's width before the dot, but words aligned left would end far from
        // it whatever the gap.
        words.textFrame().textRange().paragraphFormat().setAlignment(AlignRight);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), gap < 50 ? S_OK : S_FALSE) << gap;
    }
}

TEST(Ornaments, moveALogoOffTheirBarUnlessItStandsOnABandOfItsSlideOrTheBarGoes)
{
    const drawing::Fill photo = drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::darkBlue)));
    const drawing::Fill red = drawing::Fill::solid(drawing::Color::fromRgb(0xFFD33A47));
    // The bar covers the logo's top 6 points, from 8 to 14, so the logo has to move if nothing
    // else holds it. On a band it may stay, and on a photo or on the bar's own red the bar goes
    // instead.
    for (const auto& [hasBand, ground] :
         {std::pair(false, drawing::Fill()), {true, drawing::Fill()}, {false, photo}, {false, red}}) {
        Deck made = deck().slide();
        if (ground) {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(ground);
        }
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 14)->setFill(red);
        if (hasBand)
            made.shape("Band").at(0, 0, 960, 40);
        made.picture(plainImage(Qt::darkGreen)).at(800, 8, 70, 24);
        hideOrnamentsInTheWay(made.on(1));
        EXPECT_EQ(made.lastShape().top() == 8, hasBand || ground);
    }
}

TEST(Ornaments, endBesideALogoThatWouldGoBehindAPhotoOrOntoSomething)
{
    enum Below { Nothing, PhotoInFront, PhotoBehind, Words };
    // Moved below the bar, the logo would reach from 14 to 38, onto a photo that begins at 30 or
    // words that begin at 22. Shapes added later lie in front, so the order of the calls makes the
    // two photo cases.
    for (const Below below : {Nothing, PhotoInFront, PhotoBehind, Words}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 14);
        if (below == PhotoBehind)
            made.picture(plainImage(Qt::darkBlue)).at(600, 30, 300, 300);
        const Shape& logo = made.picture(plainImage(Qt::darkGreen)).at(800, 8, 70, 24).lastShape();
        if (below == PhotoInFront)
            made.picture(plainImage(Qt::darkBlue)).at(600, 30, 300, 300);
        if (below == Words)
            made.textBox("Harvest of the north field").at(750, 22, 200, 30);
        hideOrnamentsInTheWay(made.on(1));
        EXPECT_EQ(logo.top() > 8, below == Nothing) << below;
    }
}

TEST(Ornaments, goOnBelowALogoThatOnlyStandsOnThem)
{
    // The logo ends 1 or 8 points inside the bar. OwnContent::onlyStandsOn measures 2 and 9, as it
    // widens logos by a point, and accepts less than 3. The words overlap the logo's top, so there
    // is no free place right above.
    for (const double depth : {1, 8}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 526, 960, 14);
        made.picture(plainImage(Qt::darkGreen)).at(860, 476 + depth, 70, 50);
        made.textBox("Harvest of the north field").at(750, 450 + depth, 200, 30);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), depth > 1 ? S_OK : S_FALSE);
    }
}

TEST(Ornaments, endBesideTheWhiteOfALogoUnlessADarkPageClearsIt)
{
    QImage sign = plainImage(Qt::white).scaled(140, 48);
    QPainter(&sign).fillRect(20, 24, 100, 20, Qt::darkGreen);
    // On the slide the green begins 12 points below the sign's top. At 8 it starts at 20 and only
    // white meets the bar, which ends at 14; a dark page clears that white. At 0 it starts at 12
    // and is in the bar itself.
    for (const auto& [place, isDark] : {std::pair(QPointF(800, 8), false), {{800, 8}, true}, {{890, 0}, false}}) {
        Deck made = deck().slide();
        if (isDark)
            made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 14);
        made.picture(sign).at(place.x(), place.y(), 70, 24).textBox("Harvest of the north field").at(750, 22, 200, 30);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), isDark ? S_FALSE : S_OK);
    }
}

TEST(Ornaments, endBesideTheDiscOfALogoWhichStaysOnIt)
{
    // At 20 the logo is clear of the bar, but its disc begins at 12 and cuts into it. The logo may
    // not leave the disc, so what remains of the bar has to end before 870.
    for (const float top : {20, 8}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 14);
        made.shape("Disc").at(870, top - 8, 60, 60).fill(drawing::Color::fromRgb(0xFFFFFFFF));
        made.picture(plainImage(Qt::darkGreen)).at(880, top, 40, 44);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), S_OK) << top;
        EXPECT_EQ(made.lastShape().top(), top);
        ASSERT_EQ(made.on(1).shapes().count(), 3);
        EXPECT_LT(made.on(1).shapes().item(1)->frame().right(), 870);
    }
}

TEST(Ornaments, dontEndBesideALogoWhereTheyRunThroughWords)
{
    // Words at 0 lie in the bar, and ending it beside the logo would still leave it running
    // through them. At 60 they are clear, and the shortened bar is the fourth shape.
    for (const float top : {0, 60}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 14);
        made.textBox("Harvest").at(300, top, 200, 30);
        made.picture(plainImage(Qt::darkGreen)).at(800, 8, 70, 24).picture(plainImage(Qt::darkBlue));
        made.at(600, 30, 300, 300);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), top > 0 ? 4 : 3) << "with the bar";
    }
}

TEST(Ornaments, thatShowOnlyInTheGapBetweenPhotosGo)
{
    Deck made = deck().slide();
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 8, 540);
    made.picture(plainImage(Qt::darkGreen)).at(0, 0, 960, 226);
    made.picture(plainImage(Qt::darkBlue)).at(0, 235, 300, 305);
    EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), S_OK);
}

TEST(Ornaments, ofAFootGoOnBesideALogoOfSeveralPartsThatReachesDownToIt)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.layout()->shapes().addShape("rect", 0, 528, 960, 12);
    // Only the name reaches the bar, from 528 to 535; the sign ends at 490. The equal tags make
    // them one logo, so the bar has to begin beyond the name's right edge at 170.
    const QRectF sign(20, 440, 120, 50), name(20, 495, 150, 40);
    for (const QRectF& place : {sign, name})
        made.picture(plainImage(Qt::darkGreen))
            .at(place.x(), place.y(), place.width(), place.height())
            .lastShape()
            .tags()
            .add(theme_color::keptLogoTag, QStringLiteral("one"));
    EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), 3);
    const QRectF bar = slide.shapes().item(1)->frame();
    EXPECT_GT(bar.left(), name.right());
    EXPECT_EQ(bar.right(), 960);
    EXPECT_EQ(made.lastShape().frame(), name);
}

TEST(Ornaments, asSmallAsDotsDontGoOnWithAPatternOfDots)
{
    // Four dots a row make 8 or 20, on either side of the 12 that OwnContent::addDots asks of a
    // pattern.
    for (const int rows : {2, 5}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("ellipse", 930, 20, 12, 12);
        for (int row = 0; row < rows; ++row)
            for (const float left : {810, 845, 880, 915})
                made.shape().at(left, float(24 + 30 * row), 4, 4).fill(drawing::Color::fromRgb(0xFF000000));
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), rows > 2 ? S_OK : S_FALSE) << rows;
    }
}

TEST(Ornaments, ofAFootGiveWayToADrawingThatReachesIntoThem)
{
    // The triangle points down. Its tip ends at 490, clear of the bar, or at 540, where it is only
    // about 12 points wide on entering the bar at 528. That is enough.
    for (const float height : {240, 290}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 528, 960, 12);
        made.on(1).shapes().addShape("flowChartMerge", 400, 250, 300, height);
        EXPECT_EQ(hideOrnamentsInTheWay(made.on(1)), height > 240 ? S_OK : S_FALSE) << height;
    }
}

TEST(Ornaments, inTheColourThatTheirSlideHasBehindItGo)
{
    const QRectF dot(930, 20, 12, 12), disc(680, -20, 300, 300);
    // On a ground of their own red neither the dot nor the large disc can be seen, so both go,
    // whatever their size. On white the dot stays on the layout, and the slide gets no copy in any
    // case.
    for (const auto& [ground, place] : {std::pair(0xFFD33A47, dot), {0xFFD33A47, disc}, {0xFFFFFFFF, dot}}) {
        const Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()
            ->shapes()
            .addShape("ellipse", place.x(), place.y(), place.width(), place.height())
            ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFD33A47)));
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(ground)));
        EXPECT_EQ(hideOrnamentsInTheWay(slide), ground == 0xFFFFFFFF ? S_FALSE : S_OK);
        EXPECT_EQ(slide.shapes().count(), 0);
    }
}
