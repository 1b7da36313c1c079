/*
 * Checks what a deck gets back from its former look after a change of design. In the tests of
 * FormerSlides the slides are added before the change, compared after it and then brought back if
 * they lost by it, inside one change step, because a copy made later would only hold the new look.
 * bringBackLosers answers S_OK or S_FALSE, which tells the rounds apart. Other tests call
 * LookColors or keepOneDesign directly. Pixels of the painted slide, often the one at (5, 5) near
 * the corner, stand for the ground that is really seen.
 */
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// The same dark blue ground is given to the first slide or to the second, and then taken away by
// following the master. Only the first slide gets it back; on the second the plain ground of the
// new look stands.
TEST(FormerSlides, aCoverKeepsItsGroundWhereTheNewLookHasNone)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isCover : {true, false}) {
        Deck made = deck();
        for (int i = 0; i < 3; ++i)
            made.slide().textBox("Harvest").at(60, 200, 400, 60);
        _Slide& slide = made.on(isCover ? 1 : 2);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->drawing().setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        const auto groundOf = [&](int number) { return made.painted(number).pixelColor(5, 5); };
        const int number = slide.index();
        // The colour is read before the step, so that the check at the end compares with what was
        // painted and not with the fill that was set.
        const QColor before = groundOf(number);
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(slide);
            slide.setFollowMasterBackground(true);
            copies.compare(slide);
            return copies.bringBackLosers(made.presentation(), *slide.master());
        }),
                  isCover ? S_OK : S_FALSE);
        EXPECT_EQ(groundOf(number) == before, isCover);
    }
}

// A slide that is brought back takes its arrangement from the copy but its ground from the new
// look. The number has to return to its frame while the page stays dark.
TEST(FormerSlides, aNumberStaysInItsFrameOnTheGroundOfADarkLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool leavesFrame : {true, false}) {
        Deck made = deck();
        made.slide().picture(plainImage(Qt::blue)).at(100, 150, 300, 200);
        // The number sits in the middle of the picture: 100 + 300 / 2 and 225 + 50 / 2 are both
        // 250, and so are 150 + 200 / 2 and 235 + 30 / 2.
        Shape& number = made.textBox("03").at(225, 235, 50, 30).lastShape();
        number.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        const int former = made.on(1).shapes().count();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(made.on(1));
            made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
            // The picture ends at 400, so a left edge of 600 puts the number clearly outside it.
            // Without this move the dark ground alone is no reason to bring the slide back.
            if (leavesFrame)
                number.setLeft(600);
            copies.compare(made.on(1));
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        }),
                  leavesFrame ? S_OK : S_FALSE);
        ASSERT_EQ(made.on(1).shapes().count(), former);
        // Holds in both rounds: the number is at 225 either because it never moved or because it
        // was put back from 600.
        EXPECT_LT(made.shape(1, 2).left(), 300);
        EXPECT_LT(made.painted(1).pixelColor(5, 5).lightness(), 60);
    }
}

// One of two slides moves to a layout that may lack its band. The second slide keeps the band, so
// the plainer layout isn't the choice for the whole deck, and the first gets its band back. Where
// the other layout has the band too there is nothing to bring back.
TEST(FormerSlides, aSlideKeepsTheBandThatAPlainerLookWouldTake)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isPlainer : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        // Copied before the band is drawn on the first layout, or the copy would have the band in
        // both rounds.
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        const ShapeRange band({&made.shape()
                                    .fill(drawing::Color::fromQColor(Qt::darkBlue))
                                    .at(0, 0, slide.size().width(), 90)
                                    .lastShape()});
        ASSERT_EQ(band.copyTo(*slide.layout(), ShapeRange::KeepLook, nullptr), S_OK);
        if (!isPlainer) {
            ASSERT_EQ(band.copyTo(*other, ShapeRange::KeepLook, nullptr), S_OK);
        }
        // The band was only drawn on the slide to be copied from there. Left on it, it would still
        // be painted after the change and hide the loss.
        band.item(1)->remove();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(slide);
            copies.add(made.on(2));
            slide.setLayoutOnly(*other);
            copies.compareLooks({&slide, &made.on(2)});
            return copies.bringBackLosers(made.presentation(), *slide.master());
        }),
                  isPlainer ? S_OK : S_FALSE);
        EXPECT_EQ(made.painted(1).pixelColor(5, 5), QColor(Qt::darkBlue));
    }
}

// Colours that a layout states as fixed values must still follow the look, while its panels keep
// their places. A photo for a ground is the exception: it stays as it is, being dark enough for
// the dark look.
TEST(FormerSlides, keepTheirArrangementInTheColoursOfTheLookWhateverTheirLayoutHasFixed)
{
    const TestRuntime runtime;
    testApplication();
    const auto fixed = [](const char* color) {
        return drawing::Fill::solid(drawing::Color::fromQColor(QColor(color)));
    };
    for (const bool isPhoto : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        CustomLayout& layout = *slide.layout();
        layout.setFollowMasterBackground(false);
        layout.background().item(1)->setFill(
            isPhoto ? drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(QColor("#304030"))))
                    : fixed("#fffdf3"));
        // The pink panel at the top should come out in the accent of the look, and the white one
        // in the middle should turn dark. Neither uses a theme colour, so changing the scheme
        // alone would leave both as they were.
        layout.shapes().addShape("rect", 0, 0, 960, 60)->setFill(fixed("#f28aa8"));
        layout.shapes().addShape("rect", 0, 300, 960, 120)->setFill(fixed("#ffffff"));
        Design* look = slide.design()->duplicate();
        ASSERT_TRUE(look);
        drawing::ThemeColorScheme scheme = look->master().colorScheme();
        scheme.setColor(drawing::Color::Dark1, drawing::Color::fromQColor("#101830"));
        scheme.setColor(drawing::Color::Accent1, drawing::Color::fromQColor("#20a0e0"));
        look->master().setColorScheme(scheme);
        look->master().setColorMapping(drawing::SchemeColorMapping::dark());
        ASSERT_EQ(made.tool().change([&] { return LookColors(look->master()).applyTo({&slide}); }), S_OK);
        const QImage seen = made.painted(1);
        // Takes heights in points on a page of 540 and scales them to the painted image: 30 falls
        // in the upper panel, 360 in the one from 300 to 420, and 500 on the bare ground below.
        const auto colorAt = [&](double y) { return seen.pixelColor(5, int(y / 540 * seen.height())); };
        EXPECT_NEAR(colorAt(30).hslHue(), QColor("#20a0e0").hslHue(), 2);
        EXPECT_LT(colorAt(360).lightness(), 80);
        EXPECT_EQ(colorAt(500) == QColor("#304030"), isPhoto);
        EXPECT_LT(colorAt(500).lightness(), 80);
    }
}

// With one of three slides losing by the change, the third stays in the new layout. With two of
// three, it goes back along with them, though it lost nothing itself.
TEST(FormerSlides, aDeckOfWhichMostKeepTheirDesignKeepsItAsAWhole)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().slide().slide();
    CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(other);
    for (const int panels : {1, 2}) {
        for (int i = 1; i <= panels; ++i)
            if (made.on(i).shapes().count() == 0) {
                Shape& words = *made.on(i).shapes().addShape("rect", 100, 100, 300, 100);
                words.textFrame().textRange().setText("Harvest");
            }
        made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            for (_Slide* slide : made.slides().all())
                slide->setLayoutOnly(*other);
            // Text of size 5 stands for a slide that the change has spoilt. Only the slides with a
            // panel have text, so their number sets how many lose.
            for (int i = 1; i <= panels; ++i)
                made.shape(i, 1).textFrame().textRange().font().setSize(5);
            copies.compareLooks(made.slides().all());
            EXPECT_EQ(copies.bringBackLosers(made.presentation(), *made.on(1).master()), S_OK);
            EXPECT_EQ(made.on(3).layout() == other, panels == 1);
            // Fails on purpose, so that the changes of this round don't last: the next one needs
            // the slides on their first layout and with their text at full size.
            return E_FAIL;
        });
    }
}

// Two of six slides in a recolored copy of their own design are enough to take the other four back
// to it, one of six is not.
TEST(FormerSlides, allGoBackToTheirDesignWhereManyKeepIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const int kept : {1, 2}) {
        Deck before = deck().slide().slide().slide().slide().slide().slide();
        Deck made = deck().slide().slide().slide().slide().slide().slide();
        Design* own = made.on(1).design()->duplicate();
        // The tag marks this duplicate as the former design in new colours. Without it the slides
        // would merely have two designs.
        ASSERT_TRUE(own && succeeded(own->master().tags().add(recoloredCopy, "1")));
        std::vector<SlideInLook> slides;
        for (int i = 1; i <= 6; ++i) {
            if (i <= kept)
                made.on(i).setDesign(*own);
            else
                made.on(i).shapes().addShape("ellipse", 10, 10, 30, 30);
            slides.push_back({&before.on(i), &made.on(i), true});
        }
        EXPECT_EQ(made.tool().change([&] { return keepOneDesign(slides); }), kept == 2 ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(6).shapes().count(), kept == 2 ? 0 : 1);
        EXPECT_EQ(made.on(6).master(), made.on(3).master());
    }
}

// A ground comes back only if it can take the colours of the look and is still dark in them. Of
// the four cases just the first meets this: the second has a light look, the third a picture,
// whose colours don't follow the scheme, and in the fourth the accent turns the gradient a bright
// cyan.
TEST(FormerSlides, aDarkDeckStaysAsRichInADarkLookWhoseColoursItTakes)
{
    const TestRuntime runtime;
    testApplication();
    QImage night(96, 54, QImage::Format_RGB32);
    for (int y = 0; y < night.height(); ++y)
        for (int x = 0; x < night.width(); ++x)
            night.setPixel(x, y, (x / 6 + y / 6) % 3 ? qRgb(10, 14, 30) : qRgb(30, 120, 160));
    const drawing::Fill picture = drawing::Fill::picture(drawing::PictureAtom::fromImage(night));
    const drawing::Fill inColors = drawing::Fill::gradient(
        {{drawing::Color(drawing::Color::Accent6), 0}, {drawing::Color::fromQColor(Qt::black), 1}});
    struct Case {
        drawing::Fill ground;
        bool isLookDark;
        QColor accent; // of the look
        bool stays;
    };
    for (const auto& [ground, isLookDark, accent, stays] : {Case{inColors, true, Qt::darkRed, true},
                                                            {inColors, false, Qt::darkRed, false},
                                                            {picture, true, Qt::darkRed, false},
                                                            {inColors, true, Qt::cyan, false}}) {
        Deck made = deck().slide().slide();
        _Master& master = *made.on(1).master();
        drawing::ThemeColorScheme colors = master.colorScheme();
        colors.setColor(drawing::Color::Accent6, drawing::Color::fromQColor(Qt::darkBlue));
        ASSERT_EQ(master.setColorScheme(colors), S_OK);
        // The same scheme object serves twice: with dark blue it has been set on the master as the
        // former state, and from here on it holds the accent of the look, which is applied only
        // after the copies are made.
        colors.setColor(drawing::Color::Accent6, drawing::Color::fromQColor(accent));
        for (_Slide* slide : made.slides().all()) {
            slide->setFollowMasterBackground(false);
            slide->background().item(1)->setFill(ground);
        }
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            master.setColorScheme(colors);
            if (isLookDark)
                master.setColorMapping(drawing::SchemeColorMapping::dark());
            for (_Slide* slide : made.slides().all()) {
                // Following the master takes the stated ground away, so at the end its kind can
                // match only if it was brought back.
                slide->setFollowMasterBackground(true);
                copies.compare(*slide);
            }
            return copies.bringBackLosers(made.presentation(), master);
        }),
                  stays ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(2).background().item(1)->fill().kind() == ground.kind(), stays);
    }
}

// Five slides share one dark photo. As a ground of their own it comes back on the first and the
// last slide, while the second takes the new ground. As the ground of the master it belongs to the
// old design and comes back on none.
TEST(FormerSlides, aCoverAndAnEndKeepTheDarkPhotoThatAllSlidesShare)
{
    const TestRuntime runtime;
    testApplication();
    QImage night(96, 54, QImage::Format_RGB32);
    for (int y = 0; y < night.height(); ++y)
        for (int x = 0; x < night.width(); ++x)
            night.setPixel(x, y, (x / 3 + y / 3) % 2 ? qRgb(10, 14, 30) : qRgb(40, 50, 80));
    const drawing::Fill photo = drawing::Fill::picture(drawing::PictureAtom::fromImage(night));
    for (const bool isOwn : {true, false}) { // or an ornament of the design
        Deck made = deck();
        for (int i = 0; i < 5; ++i) {
            made.slide().textBox("Harvest").at(60, 200, 400, 60);
            made.on(i + 1).setFollowMasterBackground(!isOwn);
            (isOwn ? made.on(i + 1).background() : made.on(1).master()->background()).item(1)->setFill(photo);
        }
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
            for (_Slide* slide : made.slides().all()) {
                // Turns the source of the ground round, so that the photo disappears either way:
                // slides with their own now follow the master, and those that followed it get a
                // plain dark fill.
                slide->setFollowMasterBackground(isOwn);
                if (!isOwn)
                    slide->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101830)));
                copies.compare(*slide);
            }
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        }),
                  isOwn ? S_OK : S_FALSE);
        for (const int number : {1, 2, 5})
            EXPECT_EQ(made.on(number).background().item(1)->fill().hasBlip(), isOwn && number != 2) << number;
    }
}

// Most of this page is white, yet its ground is dark and has to stay so. A mean over the whole
// painted page would take it for a light one.
TEST(FormerSlides, aDarkPageStaysDarkBehindWhitePicturesThatHideMostOfIt)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    ASSERT_EQ(look.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    // Text1 is a dark colour in a light mapping but a light one in a dark mapping. Carried over by
    // name alone, this ground would turn light in the dark look.
    slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
    // The pictures cover 475 × 440 + 480 × 440 = 420200 of 518400 square points, about 81 percent.
    // They begin at 60 from the top, which leaves the pixel at (5, 5) to the ground.
    made.picture(plainImage(Qt::white)).at(0, 60, 475, 440);
    made.picture(plainImage(Qt::white)).at(480, 60, 480, 440);
    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&slide}); }), S_OK);
    EXPECT_LT(qGray(made.painted(1).pixel(5, 5)), 100);
}

// The layout states a ground opposite to that of the look, light in a dark look and dark in a
// light one. What lies on the page must not keep it: thin black lines in the first round, a large
// dark picture in the second.
TEST(FormerSlides, plainPagesTakeTheGroundOfTheLookBehindThinLinesAndDarkPictures)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    for (const bool isDark : {true, false}) {
        ASSERT_EQ(
            look.setColorMapping(isDark ? drawing::SchemeColorMapping::dark() : drawing::SchemeColorMapping::light()),
            S_OK);
        Deck made = deck().slide();
        CustomLayout& layout = *made.on(1).layout();
        ASSERT_EQ(layout.setFollowMasterBackground(false), S_OK);
        layout.background().item(1)->setFill(
            drawing::Fill::solid(drawing::Color::fromRgb(isDark ? 0xFFFFFBF5 : 0xFF0E0F1A)));
        // Sixteen lines of 1 point, from 40 down to 490, spread over nearly the whole page but
        // cover very little of it. The loop doesn't run at all in the light round.
        for (int line = 0; isDark && line < 16; ++line)
            made.shape().fill(drawing::Color::fromQColor(Qt::black)).at(60, 30 * line + 40, 840, 1);
        if (!isDark)
            made.picture(plainImage(QColor(0x20204A))).at(60, 200, 500, 300);
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);
        EXPECT_EQ(qGray(made.painted(1).pixel(5, 5)) < 128, isDark);
    }
}

// A black ground with a picture along the foot of the master keeps its exact colour, and without
// the picture it changes with the look. The dark colour of the look is a violet, so that taking it
// over can be told from black.
TEST(FormerSlides, aBlackWallStaysBlackAboveAFloorOfWood)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    drawing::ThemeColorScheme colors = look.colorScheme();
    colors.setColor(drawing::Color::Dark1, drawing::Color::fromRgb(0xFF3B2346));
    ASSERT_EQ(look.setColorScheme(colors), S_OK);
    for (const bool hasFloor : {true, false}) {
        const Deck made = deck().slide();
        _Master& master = *made.on(1).master();
        ASSERT_EQ(master.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
        // The floor covers the lowest 100 of 540 points. The wall is measured only after it is in
        // place, at a corner that it doesn't reach.
        if (hasFloor)
            ASSERT_TRUE(master.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(QColor(0x8C5A3C))),
                                                   {0, 440, 960, 100}));
        const QRgb wall = made.painted(1).pixel(5, 5);
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);
        EXPECT_EQ(made.painted(1).pixel(5, 5) == wall, hasFloor);
    }
}

// Only two of three slides have copies, and both lose. The whole deck then goes back, and the
// third, which has nothing to be replaced by, must be neither dropped nor doubled.
TEST(FormerSlides, aSlideWithoutACopyStaysWhereTheDeckKeepsItsDesign)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Harvest").slide().textBox("Beans").slide().textBox("Rain");
    made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (const int number : {1, 2}) {
            copies.add(made.on(number));
            made.shape(number, 1).textFrame().textRange().font().setSize(5);
        }
        // The slide without a copy is handed over as well, so the comparison has to cope with one
        // that was never added.
        copies.compareLooks(made.slides().all());
        EXPECT_EQ(copies.bringBackLosers(made.presentation(), *made.on(1).master()), S_OK);
        EXPECT_EQ(made.slides().count(), 3);
        return E_FAIL;
    });
}

// Here every slide loses the band, unlike the test above in which one of two keeps it. A look that
// is plainer throughout counts as wanted, so nothing comes back.
TEST(FormerSlides, aLookThatIsPlainerThanAllSlidesWasChosen)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    // Has to be copied before the band is added to the first layout, since a copy made later would
    // carry the band along.
    CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(plain);
    Shape& band = *made.on(1).layout()->shapes().addShape("rect", 0, 0, made.on(1).size().width(), 90);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
    ASSERT_EQ(made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (_Slide* slide : made.slides().all()) {
            copies.add(*slide);
            slide->setLayoutOnly(*plain);
        }
        copies.compareLooks(made.slides().all());
        return copies.bringBackLosers(made.presentation(), *made.on(1).master());
    }),
              S_FALSE);
    EXPECT_EQ(made.on(2).layout(), plain);
}

// The cover gets its art back although the slides after it have to do without their band. This has
// to hold whether the cover has lost only the art or its title has become unreadably small as
// well.
TEST(FormerSlides, aWhiteCoverKeepsItsArtWhereMostOthersLoseTheirBand)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool losesMore : {false, true}) {
        Deck made = deck();
        for (int i = 0; i < 4; ++i)
            made.slide(LayoutTitleOnly);
        _Slide& cover = made.on(1);
        _Master& master = *cover.master();
        CustomLayout* plain = cover.layout();
        CustomLayout* withBand = plain->copyTo(master, -1);
        CustomLayout* withArt = plain->copyTo(master, -1);
        ASSERT_TRUE(withBand && withArt);
        const drawing::Fill blue = drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue));
        withBand->shapes().addShape("rect", 0, 0, 960, 40)->setFill(blue);
        for (int row = 0; row < 4; ++row)
            withArt->shapes().addShape("rect", 0, 400 + 30 * row, 960, 10)->setFill(blue);
        // The first slide has the art, the second and third have the band and the fourth is plain
        // from the start, so that half of the deck loses its band.
        for (_Slide* slide : made.slides().all())
            slide->setLayoutOnly(slide == &cover ? *withArt : slide->index() < 4 ? *withBand : *plain);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            if (losesMore)
                made.shape(1, 1).textFrame().textRange().font().setSize(5);
            for (_Slide* slide : made.slides().all()) {
                slide->setLayoutOnly(*plain);
                copies.compare(*slide);
            }
            // Both comparisons are made: each slide on its own as soon as it has moved, then the
            // looks of the deck together once no slide is left in its former layout.
            copies.compareLooks(made.slides().all());
            return copies.bringBackLosers(made.presentation(), master);
        }),
                  S_OK);
        // Counts the four bars of the art instead of asking for the same layout, so a copy of that
        // layout passes too.
        EXPECT_EQ(made.on(1).layout()->shapes().count(), plain->shapes().count() + 4);
        EXPECT_EQ(made.on(2).layout(), plain);
    }
}

// The last slide has a ground colour different from the others, mostly covered by a white card.
// After the change it stays on the plain layout, without the card, but gets a coloured ground.
TEST(FormerSlides, anEndOnAColourOfItsOwnGetsOneWithoutItsCard)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    for (int i = 0; i < 4; ++i)
        made.slide(LayoutTitleOnly);
    _Slide& end = made.on(4);
    CustomLayout* plain = end.layout();
    const auto draw = [](CustomLayout& layout, const QRectF& frame, QRgb color) {
        Shape& shape = *layout.shapes().addShape("rect", frame.x(), frame.y(), frame.width(), frame.height());
        shape.setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        // Takes the outline away, so that a shape shows nothing but its fill and no border adds a
        // colour of its own.
        drawing::Outline none;
        none.setFill(drawing::Fill());
        shape.setLine(none);
    };
    const auto addCardOn = [&](QRgb color) {
        CustomLayout* layout = plain->copyTo(*end.master(), -1);
        layout->setFollowMasterBackground(false);
        layout->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        draw(*layout, {15, 15, 930, 510}, 0xFFFFFFFF);
        return layout;
    };
    constexpr QRgb green = 0xFF077B3B, slate = 0xFF233A44;
    CustomLayout *ofTexts = addCardOn(slate), *ofEnd = addCardOn(green);
    // Stripes in the colour of the ground lie across the lower part of the card, so the end has
    // more drawn on it than the other slides and differs from them by more than its colour.
    for (const double top : {405, 435, 465})
        draw(*ofEnd, {45, top, 870, 15}, green);
    for (_Slide* slide : made.slides().all())
        slide->setLayoutOnly(slide == &end ? *ofEnd : *ofTexts);
    made.shape(4, 1).textFrame().textRange().setText("Harvest");
    ASSERT_EQ(made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (_Slide* slide : made.slides().all())
            copies.add(*slide);
        for (_Slide* slide : made.slides().all()) {
            slide->setLayoutOnly(*plain);
            copies.compare(*slide);
        }
        copies.compareLooks(made.slides().all());
        return copies.bringBackLosers(made.presentation(), *end.master());
    }),
              S_FALSE);
    EXPECT_EQ(made.on(4).layout(), plain);
    // The point is inside the former card, which reached from 15 to 945 and from 15 to 525. It
    // would be white if the card had come back, so another colour shows that only the ground was
    // given.
    EXPECT_NE(made.painted(4).pixel(480, 30), 0xFFFFFFFF);
}
