/*
 * Checks the functions that compare a former slide with its successor and tell what a new look has
 * lost. Many tests complete one slide, copy it to the next place, alter the copy and compare the
 * two; the former slide's own shapes must be there before the copy is made, as it carries what it
 * finds at that moment. Where a layout's art is at stake, the two slides end up on different
 * layouts. Loops often set a case that counts as a loss beside a near one that doesn't.
 */
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/beautify/apply/memory/losses/crowded_headings.h"
#include "zenpando/beautify/apply/memory/losses/lost_emblems.h"
#include "zenpando/beautify/apply/memory/losses/lost_headings.h"
#include "zenpando/beautify/apply/memory/losses/sunk_words.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(FormerSlides, missPanelsThatOnlyTheirFormerPageMadeComplete)
{
    const TestRuntime runtime;
    testApplication();
    // The first panel loses its edge when the page turns as white as it is, the second gets one,
    // and the third differs from its page both times.
    const struct {
        const char* what;
        QColor panel;
        QColor before;
        QColor now;
        bool isTorn;
    } cases[] = {{"its edge is gone", Qt::white, Qt::darkBlue, Qt::white, true},
                 {"an edge has come", Qt::lightGray, Qt::lightGray, Qt::white, true},
                 {"another colour beside it", Qt::white, Qt::darkBlue, Qt::darkRed, false}};
    for (const auto& [what, panel, before, now, isTorn] : cases) {
        Deck made = deck().slide().shape().at(0, 0, 400, 540).fill(drawing::Color::fromQColor(panel));
        // Without an outline the panel shows just by its contrast with the page.
        drawing::Outline none;
        none.setFill(drawing::Fill(drawing::FillType::None));
        made.lastShape().setLine(none);
        made.on(1).setFollowMasterBackground(false);
        const auto setGround = [&](int number, const QColor& color) {
            made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromQColor(color)));
        };
        setGround(1, before);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        setGround(2, now);
        EXPECT_EQ(tearsBackdrop(made.on(1), made.on(2)), isTorn) << what;
    }
}

TEST(FormerSlides, dontMissAHeadingBesideWhichTheirNumberHasGrown)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().slide();
    // The number beside the heading grows from 36 to 96 points and so passes it, while the heading
    // itself keeps its 66.
    for (const auto& [slide, size] : {std::pair(1, 36.F), {2, 96.F}}) {
        made.on(slide).shapes().addTextBox(60, 60, 500, 90)->textFrame().textRange().setText("Harvest");
        made.on(slide).shapes().addTextBox(600, 60, 300, 120)->textFrame().textRange().setText("01");
        made.shape(slide, 1).textFrame().textRange().font().setSize(66);
        made.shape(slide, 2).textFrame().textRange().font().setSize(size);
    }
    EXPECT_FALSE(losesHeading(made.on(1), made.on(2)));
}

TEST(FormerSlides, missAHeadingOfSeveralLinesBelowAName)
{
    const TestRuntime runtime;
    testApplication();
    const auto add = [](Deck& made, double name, double first, double second) {
        made.slide(LayoutBlank).textBox("The Orchard Club").at(60, 20, 800, 60);
        made.lastShape().textFrame().textRange().font().setSize(float(name));
        made.textBox("Apples for everyone:\rtwenty years on Hollow Hill").at(60, 200, 800, 120);
        const TextRange heading = made.lastShape().textFrame().textRange();
        heading.paragraph(1).font().setSize(float(first));
        heading.paragraph(2).font().setSize(float(second));
    };
    Deck made = deck();
    // From this slide to the next the name grows from 20 to 36 points while both lines of the
    // heading drop to 16, so the two change ranks.
    add(made, 20, 40, 34);
    add(made, 36, 16, 16);
    EXPECT_TRUE(losesHeading(made.on(1), made.on(2)));
}

TEST(FormerSlides, missTheRankOfAQuotationWhoseSourceHasBecomeItsTitle)
{
    const TestRuntime runtime;
    testApplication();
    // The quotation keeps 28 points. Its source begins at 20 and may grow to 27, just under it; at
    // 37 it has overtaken the quotation.
    for (const float source : {20.F, 27.F, 37.F}) {
        Deck made = deck().slide().slide();
        for (const auto& [slide, size] : {std::pair(1, 20.F), {2, source}}) {
            made.on(slide)
                .shapes()
                .addTextBox(60, 60, 800, 150)
                ->textFrame()
                .textRange()
                .setText("It is better to plant a tree today than to wait for the orchard");
            made.on(slide).shapes().addTextBox(60, 300, 800, 60)->textFrame().textRange().setText("Ann Lee, gardener");
            made.shape(slide, 1).textFrame().textRange().font().setSize(28);
            made.shape(slide, 2).textFrame().textRange().font().setSize(size);
        }
        EXPECT_EQ(losesHeading(made.on(1), made.on(2)), source > 28) << source;
    }
}

TEST(FormerSlides, missTheLargeHeadingOfAnAgendaButNoneAmongOtherWords)
{
    const TestRuntime runtime;
    testApplication();
    for (const char* type : {"contents", "text"}) {
        Deck made = deck().slide().slide();
        // The heading stays larger than the entries, but falls from about three times their size
        // to one and a half. That counts on an agenda and not on a slide of plain text.
        for (const auto& [slide, heading, entries] : {std::tuple(1, 110.F, 36.F), {2, 36.F, 24.F}}) {
            made.on(slide).tags().add(TagKey::slideType, type);
            made.on(slide).shapes().addTextBox(60, 60, 300, 150)->textFrame().textRange().setText("Plan");
            made.on(slide).shapes().addTextBox(500, 60, 400, 300)->textFrame().textRange().setText("Apples\rPears");
            made.shape(slide, 1).textFrame().textRange().font().setSize(heading);
            made.shape(slide, 2).textFrame().textRange().font().setSize(entries);
        }
        EXPECT_EQ(losesHeading(made.on(1), made.on(2)), type == QLatin1String("contents"));
    }
}

TEST(FormerSlides, missTheAirBetweenTheirTitleAndABand)
{
    const TestRuntime runtime;
    testApplication();
    // The band ends at 55. A title at 60 nearly touches it and one at 120 keeps some 65 points,
    // while the former one at 200 was at least 145 away.
    for (const float now : {60.F, 120.F}) {
        Deck made = deck().slide(LayoutTitleOnly).shape().at(0, 0, 960, 55).fill(accent(1));
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({60, 200, 800, 80});
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        // Puts the words at the top of their frame, which is 80 high; standing lower in it, they
        // would be farther from the band than the frame's top says.
        made.shape(2, 1).textFrame().setAnchor(AnchorTop);
        made.shape(2, 1).setTop(now);
        EXPECT_EQ(crowdsHeading(made.on(1), made.on(2)), now < 100);
    }
}

TEST(FormerSlides, missALineThatIsAsWhiteAsThePageBelowItsBand)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    // The text box goes from 90 to 170. A band 300 high holds it whole, while one of 126 ends
    // within it, so that white letters reach onto the page.
    for (const double height : {300., 126.}) {
        made.slide().shape().at(0, 0, 960, height).fill(drawing::Color::fromQColor(Qt::darkBlue));
        made.textBox("We check the draft\nbefore you sign it").at(60, 90, 500, 80);
        made.lastShape().textFrame().textRange().font().setSize(24);
        made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromQColor(Qt::white));
    }
    // A slide compared with itself gives the base case, in which nothing has sunk.
    EXPECT_FALSE(sinksWords(made.on(1), made.on(1)));
    EXPECT_TRUE(sinksWords(made.on(1), made.on(2)));
}

TEST(FormerSlides, missTheWindowInWhichTheirWordsStood)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("What we plant before the harvest").at(250, 200, 400, 60);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // Copied before the window is drawn, so this layout is the one without it.
    CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(plain);
    Shape& window = *made.on(1).layout()->shapes().addShape("rect", 200, 100, 500, 250);
    window.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::lightGray)));
    // Both slides still share the layout with the window here.
    EXPECT_FALSE(losesPanel(made.on(1), made.on(2)));
    ASSERT_EQ(made.on(2).setLayoutOnly(*plain), S_OK);
    EXPECT_TRUE(losesPanel(made.on(1), made.on(2)));
    made.shape(2, 1).textFrame().textRange().font().setSize(14);
    EXPECT_TRUE(losesPanel(made.on(1), made.on(2))) << "narrower letters begin at the same place";
    // The window ends at 350, so words that begin at 400 no longer stand where it was.
    made.shape(2, 1).setTop(400);
    EXPECT_FALSE(losesPanel(made.on(1), made.on(2))) << "the look has another place for them";
}

TEST(FormerSlides, dontMissTheCardThatMostOfTheirDeckHas)
{
    const TestRuntime runtime;
    testApplication();
    // Without other slides the card is something special of the first one; four more make it part
    // of the deck's usual look.
    for (const int others : {0, 4}) {
        Deck made = deck().slide().textBox("Harvest").at(300, 200, 300, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(plain);
        Shape& card = *made.on(1).layout()->shapes().addShape("rect", 40, 40, 880, 460);
        card.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::lightGray)));
        for (int i = 0; i < others; ++i)
            made.slide();
        ASSERT_EQ(made.on(2).setLayoutOnly(*plain), S_OK);
        EXPECT_EQ(losesPanel(made.on(1), made.on(2)), others == 0);
    }
}

TEST(FormerSlides, missThePanelBesideWhichTheirWordsStand)
{
    const TestRuntime runtime;
    testApplication();
    // Widths of the panel in points. The words begin at 300, and of these three just the panel of
    // 240 is broad enough to leave an empty room when it goes.
    for (const double width : {240, 105, 60}) { // a strip leaves a broader margin
        Deck made = deck().slide().textBox("See you at the harvest").at(300, 200, 500, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(other);
        made.on(1).layout()->shapes().addShape("rect", 0, 0, float(width), 540);
        ASSERT_EQ(made.on(2).setLayoutOnly(*other), S_OK);
        EXPECT_EQ(leavesRoomEmpty(made.on(1), made.on(2)), width > 200);
        // Moves the words to where the broad panel was.
        made.shape(2, 1).setLeft(40);
        EXPECT_FALSE(leavesRoomEmpty(made.on(1), made.on(2))) << "they have taken its room";
    }
}

TEST(FormerSlides, missDrawingsThatWereTurnedOrBlownUpForAPlaceOfAPhoto)
{
    const TestRuntime runtime;
    testApplication();
    // The picture is 150 by 90. Moving it costs nothing; turning it by 90 degrees does, and so
    // does 500 by 300, more than three times its size in unchanged proportions.
    const struct {
        QRectF place;
        float rotation;
        bool isLost;
    } cases[] = {{{500, 300, 150, 90}, 0, false}, {{500, 300, 150, 90}, 90, true}, {{400, 60, 500, 300}, 0, true}};
    for (const auto& [place, rotation, isLost] : cases) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(20, 20, 150, 90);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).setFrame(place);
        made.shape(2, 1).setRotation(rotation);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isLost);
    }
}

TEST(FormerSlides, missTheOrderInWhichDrawnPicturesStood)
{
    const TestRuntime runtime;
    testApplication();
    for (const double apart : {0, 300}) {
        Deck made = deck().slide();
        for (const auto& [left, color] : {std::pair(80, Qt::blue), {240, Qt::black}}) {
            QImage drawn(90, 90, QImage::Format_ARGB32);
            drawn.fill(Qt::transparent);
            // The drawing fills 60 of 90 pixels, so in a frame of 150 points it is 100 wide and
            // the rest is transparent. The painter is a temporary that ends with the statement,
            // before the picture is used.
            QPainter(&drawn).fillRect(0, 0, 60, 60, color);
            made.picture(drawn).at(left, 100, 150, 150);
        }
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).setLeft(200);
        // Both pictures move by 120 points together, from 80 to 200 and from 240 to 360; in the
        // second case the right one goes 300 farther.
        made.shape(2, 2).setLeft(float(360 + apart));
        EXPECT_EQ(displacesPictures(made.on(1), made.on(2)), apart > 0);
    }
}

TEST(FormerSlides, dontMissAPictureThatStandsOnACardWithOthers)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(20, 20, 150, 90);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // The card is larger than the picture, 170 by 300 against 150 by 90, and leaves room for more
    // below it.
    theme_color::layCard(made.shape(2, 1), {10, 10, 170, 300});
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
}

TEST(FormerSlides, missABannerThatNoLongerRunsAcrossThePage)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLetters : {true, false}) {
        QImage banner(960, 120, QImage::Format_RGB32);
        banner.fill(Qt::darkCyan);
        // White strokes, 8 wide and 18 apart from start to start, do duty as letters. Without them
        // the banner is an even bar, whose shrinking is no loss.
        for (int x = 40; hasLetters && x < banner.width(); x += 18)
            QPainter(&banner).fillRect(x, 20, 8, 80, Qt::white);
        Deck made = deck().slide().picture(banner).at(0, 0, 960, 120);
        made.textBox("Harvest").at(60, 200, 400, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
        // Three quarters of the size in both directions, so it stops at 720 of 960.
        made.shape(2, 1).setFrame({0, 0, 720, 90});
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), hasLetters);

        CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(other && made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(banner),
                                                                      {0, 0, 960, 120}));
        // With the slides' own banners gone, the one on the layout is what remains to be compared.
        made.shape(1, 1).remove();
        made.shape(2, 1).remove();
        made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
        ASSERT_EQ(made.on(2).setLayoutOnly(*other), S_OK);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), hasLetters) << "of the layout";
    }
}

TEST(FormerSlides, missADrawingThatOnlyTheirSlideHad)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isAlike : {false, true}) {
        Deck made = deck();
        for (int number = 0; number < 4; ++number) {
            made.slide().textBox(QString(9, QChar(u'A' + number))).at(60, 60, 300, 60);
            // The drawing is on the second slide alone or on all four, in which case it belongs to
            // the deck.
            if (number == 1 || isAlike)
                made.shape("Heart").at(500, 300, 200, 110);
        }
        // The copy of slide 2 becomes slide 5, behind the four others.
        ASSERT_EQ(SlideRange({&made.on(2)}).copyTo(made.presentation(), 4, nullptr), S_OK);
        EXPECT_FALSE(losesContent(made.on(2), made.on(5)));
        made.on(5).shapes().item("Heart")->remove();
        EXPECT_EQ(losesContent(made.on(2), made.on(5)), !isAlike);
    }
}

TEST(FormerSlides, missTheStringOnWhichTheirPictureHung)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(100, 200, 150, 90);
    // One point wide, from the top of the page down to the picture's upper edge at 200, near its
    // middle at 175.
    made.shape("String").at(174, 0, 1, 200);
    ASSERT_TRUE(made.on(1).shapes().range().group());
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // Taking the group apart changes how the shapes are nested but not what is seen.
    ASSERT_EQ(made.shape(2, 1).ungroup(nullptr), S_OK);
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
    made.on(2).shapes().item("String")->remove();
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
}

TEST(FormerSlides, missTheStripOfAnEndThatBoreAPictureAndWords)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasPicture : {false, true}) {
        // The strip covers the foot of the page from 380 to 540. The words lie on it in both
        // cases, the picture from 394 to 524 in one.
        Deck made = deck().slide().shape("Strip").at(0, 380, 960, 160);
        made.textBox("Ask in room 106").at(300, 420, 400, 60);
        if (hasPicture)
            made.picture(plainImage(Qt::darkGreen)).at(40, 394, 230, 130);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
        made.on(2).shapes().item("Strip")->remove();
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), hasPicture);
    }
}

TEST(FormerSlides, missADrawingInThinLinesOnAnEnd)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDrawn : {false, true}) {
        QImage picture(960, 400, QImage::Format_RGB32);
        picture.fill(QColor(0x3A3A3C));
        // Lines one pixel wide at every twentieth pixel cover little of the picture, yet they make
        // it a drawing; an even dark picture may go.
        for (int x = 10; isDrawn && x < picture.width(); x += 20)
            QPainter(&picture).fillRect(x, 20, 1, 360, QColor(0x9A9A9A));
        Deck made = deck().slide().picture(picture).at(0, 0, 960, 400);
        made.textBox("Street side").at(60, 440, 400, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).remove();
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isDrawn);
    }
}

TEST(FormerSlides, missAHeaderThatIsOnlyASmallMarkAnyMore)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(20, 20, 300, 60);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // Of 300 by 60, the first keeps nine tenths and the second two fifths. The frames are
    // absolute, so the cases don't build on each other.
    const struct {
        QRectF place;
        bool isLost;
    } cases[] = {{{600, 20, 270, 54}, false}, {{600, 20, 120, 24}, true}};
    for (const auto& [place, isLost] : cases) {
        made.shape(2, 1).setFrame(place);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isLost);
    }
}

TEST(FormerSlides, missPicturesThatHaveTheColourOfTheirNewGround)
{
    const TestRuntime runtime;
    testApplication();
    // Pages of 16 to 9 and of 4 to 3, with the picture at the same place.
    for (const float height : {540.f, 720.f}) {
        Deck made = deck();
        made.presentation().pageSetup().setSize(960, height);
        made.slide().picture(plainImage(Qt::white)).at(300, 400, 200, 60);
        made.on(1).setFollowMasterBackground(false);
        const auto setGround = [&](int number, const QColor& color) {
            made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromQColor(color)));
        };
        setGround(1, Qt::darkBlue);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        // The white picture still stands out from the red, but not from the white.
        for (const Qt::GlobalColor ground : {Qt::darkRed, Qt::white}) {
            setGround(2, ground);
            EXPECT_EQ(fadesPictures(made.on(1), made.on(2)), ground == Qt::white) << height;
        }
    }
}

TEST(FormerSlides, missWhatOnlyTheirLayoutShowed)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().slide();
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
    made.on(1).master()->tags().remove(TagKey::templateIndex); // the deck is nobody's template
    // An ordinary shape of the layout and not a placeholder, so its words show on the slide
    // without belonging to it.
    Shape& words = *made.on(1).layout()->shapes().addShape("rect", 100, 100, 600, 200);
    words.textFrame().textRange().setText("See you at the harvest");
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
}

TEST(FormerSlides, missAPhotoOrADrawingBehindFewOfThem)
{
    const TestRuntime runtime;
    testApplication();
    // The same dark squares, once on opaque paper and once with nothing between them.
    for (const QColor& paper : {QColor(250, 240, 220), QColor(Qt::transparent)}) {
        QImage picture(96, 54, QImage::Format_ARGB32);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                picture.setPixelColor(x, y, (x / 12 + y / 9) % 2 ? paper : QColor(20, 30, 60));
        const drawing::Fill ground = drawing::Fill::picture(drawing::PictureAtom::fromImage(picture));
        for (const int slides : {2, 4}) {
            Deck made = deck();
            for (int i = 0; i < 5; ++i) {
                made.slide().textBox("Harvest").at(300, 200, 300, 60);
                // The first slides have the picture as their own ground and the rest follow the
                // master. Slide 5 is among the rest in both cases, so it can play the new one.
                made.on(i + 1).setFollowMasterBackground(i >= slides);
                if (i < slides)
                    made.on(i + 1).background().item(1)->setFill(ground);
            }
            EXPECT_EQ(losesContent(made.on(1), made.on(5)), slides == 2) << paper.alpha();
        }
    }
}

TEST(FormerSlides, missAPhotoThatFillsTheCoverAndTheEndOrTheirLayout)
{
    const TestRuntime runtime;
    testApplication();
    // The left half is even paper and the right half has squares of the given side: 5 pixels give
    // fine detail, 90 large plain shapes.
    const auto pictureOfSquares = [](int side) {
        QImage picture(320, 180, QImage::Format_RGB32);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                picture.setPixel(x, y, (x / side + y / side) % 2 || x < 160 ? qRgb(250, 240, 220) : qRgb(20, 30, 60));
        return picture;
    };
    const QImage photo = pictureOfSquares(5), art = pictureOfSquares(90);
    // On two of six slides the photo is missed, whether it lies on them or on their layout; on
    // four it belongs to the deck. The large squares on a layout count as art and not as a loss.
    const struct {
        const QImage& picture;
        int slides;
        bool isOnLayout, isLost;
    } cases[] = {{photo, 2, false, true}, {photo, 4, false, false}, {photo, 2, true, true}, {art, 2, true, false}};
    for (const auto& [picture, slides, isOnLayout, isLost] : cases) {
        Deck made = deck();
        // The slide is added in the init part, so each case gets six; the text box is just for
        // those with a layout.
        for (int i = 0; i < 6; ++i)
            if (made.slide(); isOnLayout)
                made.textBox("Harvest").at(300, 200, 300, 60);
        const QRectF page({}, made.on(1).size());
        made.on(1).master()->tags().remove(TagKey::templateIndex); // it isn't one of our designs
        CustomLayout* cover = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(cover);
        if (isOnLayout)
            cover->shapes().addPicture(drawing::PictureAtom::fromImage(picture), page);
        for (int i = 1; i <= slides; ++i)
            if (isOnLayout)
                made.on(i).setLayoutOnly(*cover);
            else
                made.on(i).shapes().addPicture(drawing::PictureAtom::fromImage(picture), page);
        EXPECT_EQ(losesContent(made.on(1), made.on(6)), isLost) << slides << isOnLayout;
    }
}

TEST(FormerSlides, missThePlaceThatTheirWordsHadOnAPhoto)
{
    const TestRuntime runtime;
    testApplication();
    QImage photo = plainImage(Qt::darkBlue, 96, 54);
    // Blue above and yellow below, which puts the border at 270 on a page 540 high.
    QPainter(&photo).fillRect(0, 27, 96, 27, Qt::yellow);
    const drawing::Fill ground = drawing::Fill::picture(drawing::PictureAtom::fromImage(photo));
    // Words moved to 300 have left the blue for the yellow, while at 70 they are still on blue. In
    // the last case the ground is the master's and not the slide's own, and the move costs
    // nothing.
    const struct {
        bool isOwn;
        float top;
        bool isMissed;
    } cases[] = {{true, 300, true}, {true, 70, false}, {false, 300, false}};
    for (const auto& [isOwn, top, isMissed] : cases) {
        Deck made = deck().slide().textBox("Harvest").at(60, 60, 300, 60);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(!isOwn);
        (isOwn ? slide.background() : slide.master()->background()).item(1)->setFill(ground);
        ASSERT_EQ(SlideRange({&slide}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).setTop(top);
        EXPECT_EQ(losesContent(slide, made.on(2)), isMissed) << isOwn << top;
    }
}

TEST(FormerSlides, missWhatIsPaintedBehindACoverForThisTalkAlone)
{
    const TestRuntime runtime;
    testApplication();
    QImage art(320, 180, QImage::Format_RGB32);
    art.fill(qRgb(20, 30, 60));
    for (int x = 160; x < art.width(); ++x)
        for (int y = 90; y < art.height(); ++y)
            art.setPixel(x, y, qRgb(250, 240, 220));
    for (const bool isTemplate : {false, true}) {
        Deck made = deck();
        for (int i = 0; i < 6; ++i)
            made.slide().textBox("Harvest").at(300, 200, 300, 60);
        _Master& master = *made.on(1).master();
        master.tags().remove(TagKey::templateIndex); // it isn't one of our designs
        CustomLayout* cover = made.on(1).layout()->copyTo(master, -1);
        ASSERT_TRUE(cover);
        cover->setFollowMasterBackground(false);
        cover->background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(art)));
        // Has to come before the loop below, which would otherwise remove the cover as unused.
        made.on(1).setLayoutOnly(*cover);
        // Goes through a copy of the list, so that removing layouts can't upset the iteration.
        // Where the spare layouts stay, the master passes for a template and its art isn't missed.
        for (CustomLayout* layout : std::vector(master.layouts()))
            if (!isTemplate && !layout->isUsed())
                layout->remove();
        made.on(2).setLayoutOnly(*made.on(3).layout()->copyTo(master, -1));
        EXPECT_EQ(losesContent(made.on(1), made.on(6)), !isTemplate) << master.layoutCount();
    }
}

TEST(FormerSlides, missTheSignThatTheirLayoutHasBesideAName)
{
    const TestRuntime runtime;
    testApplication();
    // The sign goes from 240 to 340 in height and ends 30 points left of the name. A name at 280
    // stands beside it, one at 60 far above; on four of five slides the sign is part of the look.
    const struct {
        const char* what;
        double top; // of the name
        int slides;
        bool isLost;
    } cases[] = {{"a cover", 280, 1, true}, {"the deck's look", 280, 4, false}, {"it stands alone", 60, 1, false}};
    for (const auto& [what, top, slides, isLost] : cases) {
        Deck made = deck();
        for (int i = 0; i < 5; ++i)
            made.slide(LayoutObject).textBox("Ada Harvest").at(600, float(top), 300, 40);
        _Master& master = *made.on(1).master();
        master.tags().remove(TagKey::templateIndex); // it isn't one of our designs
        CustomLayout* cover = made.on(1).layout()->copyTo(master, -1);
        ASSERT_TRUE(cover);
        cover->shapes().item(2)->setFrame({600, 260, 300, 70});
        cover->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)), {490, 240, 80, 100});
        for (int i = 1; i <= slides; ++i)
            made.on(i).setLayoutOnly(*cover);
        // Slide 5 has kept its first layout in each case, so it shows no sign.
        EXPECT_EQ(losesContent(made.on(1), made.on(5)), isLost) << what;
    }
}

TEST(FormerSlides, missTheSmallShapeAroundASignOfTheirCover)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& sign : {QString("01"), QString("Harvest")}) { // words do without
        Deck made = deck().slide();
        made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
        CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(other && made.on(1).layout()->shapes().addShape("diamond", 400, 60, 160, 110));
        // Lies within the diamond, which goes from 400 to 560 across and from 60 to 170 down.
        made.on(1).shapes().addTextBox(420, 90, 120, 40)->textFrame().textRange().setText(sign);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        EXPECT_FALSE(losesEmblem(made.on(1), made.on(2)));
        ASSERT_EQ(made.on(2).setLayoutOnly(*other), S_OK);
        EXPECT_EQ(losesEmblem(made.on(1), made.on(2)), sign == "01") << qPrintable(sign);
    }
}

TEST(FormerSlides, missALargeSignOnThePanelOfAnEnd)
{
    const TestRuntime runtime;
    testApplication();
    // The title has 40 points. A sign of 200 is lost when it shrinks to 30 or when its panel goes,
    // even at full size; at 40 it wasn't larger than the title and isn't missed. A word of two
    // letters counts as a title and not as a sign.
    const struct {
        const char* what;
        const char* sign;
        float before, now; // the sign's size
        bool hasPanel, isLost;
    } cases[] = {{"a title of two letters", "谢谢", 200, 30, true, false},
                 {"as it was", "?", 200, 200, true, false},
                 {"a line among others", "?", 200, 30, true, true},
                 {"on the bare page", "?", 200, 200, false, true},
                 {"never larger than the title", "?", 40, 20, false, false}};
    for (const auto& [what, sign, before, now, hasPanel, isLost] : cases) {
        Deck made = deck().slide().shape("Panel").at(0, 0, 300, 540);
        made.textBox(sign).at(20, 100, 260, 300);
        made.shape(1, 2).textFrame().textRange().font().setSize(before);
        made.textBox("Your turn").at(400, 200, 400, 60);
        made.shape(1, 3).textFrame().textRange().font().setSize(40);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        // Comes before the panel is removed, which would move the sign from number 2 to 1.
        made.shape(2, 2).textFrame().textRange().font().setSize(now);
        if (!hasPanel)
            made.shape(2, 1).remove();
        EXPECT_EQ(losesLargeSign(made.on(1), made.on(2)), isLost) << what;
    }
}
