#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

// At the right of its white, with shoulders that end with it, or a head alone in the soft light of a studio.
static QImage portrait(bool hasShoulders)
{
    QImage picture(400, 360, QImage::Format_RGB32);
    picture.fill(Qt::white);
    constexpr double radius = 135;
    const double light = hasShoulders ? 0 : 40; // pixels
    for (int y = 30; y < 360; ++y)
        for (int x = 120; x < 390; ++x) {
            const double inside = radius - std::hypot(x - 255, y - 180);
            if (inside <= 0 && !(hasShoulders && y > 320))
                continue;
            const double share = inside <= 0 || inside > light ? 1 : inside / light;
            const auto mixed = [&](int channel) { return 255 - qRound((255 - channel) * share); };
            picture.setPixel(x, y, qRgb(mixed(150 + x * y % 23), mixed(110 + x * y % 19), mixed(90 + (x + y) % 17)));
        }
    return picture;
}

TEST(Portraits, standInTheMiddleOfTheirWhiteBetweenPhotosInTheDarkAndWhereTheyWereInTheLight)
{
    QImage other(300, 360, QImage::Format_RGB32);
    other.fill(QColor(0x408040));
    constexpr int left = 300, width = 200;
    for (const auto& [hasName, hasShoulders] : {std::pair(true, true), {false, true}, {true, false}}) {
        Deck deck = ::deck().slide().picture(other).at(60, 100, 150, 180).picture(other).at(600, 100, 150, 180);
        deck.picture(portrait(hasShoulders)).at(left, 100, width, 180);
        if (hasName)
            deck.textBox("Carla Jensen").at(left - 5, 284, width, 30);
        _Slide& slide = deck.on(1);
        const auto whiteSides = [&] { // from the edges of the frame on; page, white, head, white, page
            const QImage page = drawing::paintSlide(slide, slide.size().toSize());
            std::vector<int> whites;
            for (int x = left; x < left + width; ++x)
                if (page.pixel(x, 110) == 0xFFFFFFFF)
                    whites.push_back(x - left);
            return std::pair(whites.front(), whites.back());
        };

        ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);
        const auto [first, last] = whiteSides();
        EXPECT_NEAR(last - first, 145, 3);
        EXPECT_NEAR(first, hasName ? 0 : 27, 2);

        ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);
        EXPECT_EQ(whiteSides(), std::pair(0, width - 1));
    }
}
