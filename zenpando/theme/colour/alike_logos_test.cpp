/*
 * Checks on small made-up decks that papers spread along a row and to the copies of a logo, that a
 * logo is known by a copy with paper, and when white slides elsewhere count. The signs differ only
 * in their ink, which is what tells one logo from another here.
 */
#include "zenpando/theme/colour/alike_logos.h"

#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include <QPainter>

using namespace theme_color;

static QImage signIn(const QColor& ink)
{
    QImage sign(200, 100, QImage::Format_ARGB32);
    // The sign is opaque, with a white margin of 40 at the sides and 20 above and below the ink.
    sign.fill(Qt::white);
    QPainter(&sign).fillRect(40, 20, 120, 60, ink);
    return sign;
}

TEST(AlikeLogos, whereOneInARowHasPaperTheOthersGetItOnAllSlides)
{
    Deck deck = ::deck();
    for (int number = 1; number <= 3; ++number) {
        deck.slide().picture(signIn(Qt::red)).at(300, 20, 100, 50);
        deck.picture(signIn(Qt::darkGreen)).at(300, 300, 100, 50);
        if (number < 3)
            deck.picture(signIn(Qt::blue)).at(100, 25, 100, 50);
        deck.on(number).setFollowMasterBackground(false);
        deck.on(number).background().item(1)->setFill(drawing::Fill::solid(rgb(0xFF0D1630)));
    }
    for (const int number : {1, 2})
        layPaper(deck.shape(number, 3), whitePaper(), signIn(Qt::blue));

    // Red is 5 from blue's centre line and gets paper in the row on slides 1 and 2. Slide 3 has no
    // blue sign, so red gets paper there because two of its three copies have it. Green is 275
    // away from blue.
    layPapersAlike({&deck.on(1), &deck.on(2), &deck.on(3)});

    for (const int number : {1, 2, 3}) {
        EXPECT_TRUE(hasPaper(deck.shape(number, 1))) << number;
        EXPECT_FALSE(hasPaper(deck.shape(number, 2))) << "in no row with them";
    }
}

TEST(AlikeLogos, areKnownWhateverSlideGotItsPaperFirst)
{
    const QImage sign = signIn(Qt::blue);
    Deck made = deck().slide().picture(sign).at(700, 2, 240, 106).slide().picture(sign).at(700, 2, 240, 106);
    layPaper(made.shape(1, 1), whitePaper(), sign);
    // The paper lies on slide 1, and the copy asked about is the bare one on slide 2.
    EXPECT_TRUE(isLogoOfDeck(made.shape(2, 1)));
}

TEST(AlikeLogos, needNoPaperWhereOtherSlidesShowThemOnWhite)
{
    for (const bool areOthersWhite : {true, false}) {
        Deck made = deck();
        for (int number = 1; number <= 3; ++number) {
            made.slide().picture(signIn(Qt::blue)).at(840, 20, 60, 40);
            made.on(number).setFollowMasterBackground(false);
            made.on(number).background().item(1)->setFill(
                drawing::Fill::solid(rgb(number < 3 && areOthersWhite ? 0xFFFFFFFF : 0xFF0D1630)));
        }
        EXPECT_EQ(standsOnWhiteElsewhere(made.shape(3, 1)), areOthersWhite);
    }
}
