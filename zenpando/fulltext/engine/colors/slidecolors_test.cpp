/*
 * Checks the proposals for slides and pictures, which arrive by signal, and the colours of
 * masters, which are there as soon as the call returns. The fixture counts the signals, and wait()
 * demands exactly one for each request. The decks are built in the tests from shapes and plain
 * pictures, so the expected colours are known beforehand.
 */
#include "zenpando/fulltext/engine/colors/kxgetslidescolors.h"
#include "zenpando/fulltext/engine/colors/mastercolors.h"

#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

class SlideColors : public HostFixture
{
protected:
    SlideColors()
    {
        QObject::connect(&colors, &KxGetSlidesColors::getColorsFinished, [this] { ++ends; });
    }
    bool wait()
    {
        const bool hasEnded = waitUntil([this] { return ends > 0; });
        // Events run on for a while after the first signal, so that a second one would be counted
        // and fail the test. The exchange below sets the count back for the next request.
        runEvents(50);
        return hasEnded && std::exchange(ends, 0) == 1;
    }

    KxGetSlidesColors colors;
    int ends = 0;
};

TEST_F(SlideColors, aSlideProposesAWholeScheme)
{
    Deck made = deck().slide().shape().at(0, 0, 900, 500).fill(drawing::Color::fromRgb(qRgb(20, 110, 160)));
    // There is only one slide, so the call must fail at once.
    EXPECT_EQ(colors.getSlideMainColorByThread(&made.presentation(), 2), E_FAIL);
    ASSERT_EQ(colors.getSlideMainColorByThread(&made.presentation(), 1), S_OK);
    ASSERT_TRUE(wait());
    ASSERT_EQ(colors.results().size(), 1);
    const QJsonArray scheme = colors.results()[0].toArray();
    ASSERT_EQ(scheme.size(), 12);
    // Place 4 is the first accent. The fill has a hue of about 201, and ten degrees either way are
    // accepted.
    EXPECT_NEAR(QColor(scheme[4].toString()).hslHue(), QColor(20, 110, 160).hslHue(), 10);
}

TEST_F(SlideColors, itAlwaysEndsOnceUnlessItIsStopped)
{
    Deck made = deck().slide().picture(plainImage(Qt::gray)).picture(plainImage(QColor(20, 110, 160)));
    const int grey = made.shape(1, 1).id();
    const int blue = made.shape(1, 2).id();
    const struct {
        QVector<int> pictures;
        QVector<int> sizes;
    } cases[] = {{{}, {0}}, {{grey}, {0}}, {{99999}, {0}}, {{grey, blue}, {0, 12}}};
    for (const auto& one : cases) {
        ASSERT_EQ(colors.getPictureMainColors(&made.on(1), one.pictures), S_OK);
        ASSERT_TRUE(wait());
        QVector<int> sizes;
        for (const QJsonValue scheme : colors.results())
            sizes.append(scheme.toArray().size());
        EXPECT_EQ(sizes, one.sizes);
    }
    // No events run between the request and stop(), so the answer can only come when the run is
    // already void.
    colors.getPictureMainColors(&made.on(1), {blue});
    colors.stop();
    runEvents(200);
    EXPECT_EQ(ends, 0);
}

TEST(ColorsOfMasters, areTheSameForSlidesWhoseMastersAreEqual)
{
    Deck made = deck().slide().slide().shape().at(0, 0, 900, 300).fill(drawing::Color::fromRgb(0xFFC02040));
    // The copy gives the second slide a master that is equal to the first one's but is another
    // object.
    ASSERT_EQ(made.on(2).setDesign(*made.on(1).design()->duplicate()), S_OK);
    ASSERT_NE(made.on(1).master(), made.on(2).master());

    MasterColors colors;
    colors.computeMasterColors(made.presentation());
    // Two empty lists would be equal as well.
    EXPECT_FALSE(colors.masterColors(made.on(1).master()->id()).isEmpty());
    EXPECT_EQ(colors.masterColors(made.on(1).master()->id()), colors.masterColors(made.on(2).master()->id()));
}

TEST(ColorsOfMasters, haveOneThatGoesWithAllShadesOfAHue)
{
    constexpr QRgb usual = 0xFF00853E, vivid = 0xFF00A44E, dark = 0xFF005A2B;
    Deck made = deck().slide();
    double width = 500;
    // The widths are 400, 300 and 200, so the usual green weighs most and comes first.
    for (const QRgb color : {usual, vivid, dark})
        made.shape().at(0, 0, width -= 100, 300).fill(drawing::Color::fromRgb(color));

    MasterColors colors;
    colors.computeMasterColors(made.presentation());
    const QList<QColor> found = colors.masterColors(made.on(1).master()->id());
    // Each green must be in the list or be a shade of a colour in it.
    for (const QRgb color : {usual, vivid, dark})
        EXPECT_TRUE(std::ranges::any_of(
            found, [&](const QColor& one) { return one.rgb() == color || MasterColors::areShades(one.rgb(), color); }))
            << std::hex << color;
}
