/*
 * Checks how pictures, drawings and formulas look once their slide turns dark or light, judged by
 * single pixels of the painted page. A test paints a QImage, puts it on a slide, changes the
 * ground or the theme through changeLook or recolour, and paints the slide again with
 * drawing::paintSlide. The page is painted in the slide's own size, so a picture placed unscaled
 * at (100, 100) has its pixel (x, y) at (100 + x, 100 + y). With changeLook, the first ground is
 * set before the call and the new one inside its callback.
 */
#include "zenpando/theme/colour/colours_test.h"

#include "host/package/journal.h"

#include <QPainter>

#include <functional>
#include <utility>

using drawing::BlipEffect;

namespace
{

constexpr QRgb ivory = 0xFFEDF1E2, night = 0xFF0D1630;
constexpr int firstLetter = 60, lettersTop = 340;

// paintMore runs before the letters are drawn, so what it paints lies below them. The twelve
// letters start at x = 60, 80 and so on up to 280. They are 8 wide, which leaves gaps of 12 where
// the ground can be read.
QImage pictureWithLetters(const QColor& ground, const std::function<void(QPainter&)>& paintMore)
{
    QImage picture(600, 400, QImage::Format_ARGB32);
    picture.fill(ground);
    QPainter painter(&picture);
    paintMore(painter);
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(firstLetter + 20 * letter, lettersTop, 8, 14, Qt::black);
    return picture;
}

void paintSoftEdges(QPainter& painter)
{
    // The letters reach from 60 to 288, so 236 by 22 leaves a margin of 4 around them. 0xFCFCFC is
    // nearly white, but not the white that makeWhiteClear names.
    painter.fillRect(firstLetter - 4, lettersTop - 4, 236, 22, QColor(0xFCFCFC));
    painter.fillRect(60, 50, 300, 60, QColor(0x5B9BD5));
}

void paintCard(QPainter& painter)
{
    // This white ground belongs to the picture and has letters of its own, while those at
    // lettersTop stand on whatever the picture was filled with.
    painter.fillRect(60, 50, 480, 200, Qt::white);
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(100 + 20 * letter, 140, 8, 14, Qt::black);
}

void paintGlossySign(QPainter& painter)
{
    // Red runs from 20 to 30, green from 90 to 139 and blue from 50 to 58, so the sign has many
    // close shades instead of one flat colour.
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 200; ++x)
            painter.fillRect(60 + x, 50 + y, 1, 1, QColor(20 + (x * 7 + y * 3) % 11, 90 + (x + y) / 6, 50 + y % 9));
}

// The pixels of the picture stay as they are; an effect on the blip does the clearing. The fill is
// taken out, given this one effect and then set again on the shape.
void makeWhiteClear(Shape& shape)
{
    BlipEffect effect{BlipEffect::Kind::ColorChange};
    effect.from = rgb(0xFFFFFFFF);
    effect.to = rgb(0xFFFFFFFF, 1);
    drawing::Fill picture = shape.drawing().picture();
    picture.mutableBlip().setEffects({effect});
    shape.drawing().setPicture(picture);
}

} // namespace

TEST(PicturesOnPalePages, areReadOnADarkOneWithoutRaggedEdgesAndComeBack)
{
    // The first picture has an opaque white ground, which needs the effect. The other two are
    // clear from the start, so their lower letters stand on the page itself.
    const struct {
        const char* name;
        QImage picture;
        bool isWhiteCleared;
    } cases[] = {{"white made clear", pictureWithLetters(Qt::white, paintSoftEdges), true},
                 {"letters below a white card", pictureWithLetters(Qt::transparent, paintCard), false},
                 {"a name below a glossy sign", pictureWithLetters(Qt::transparent, paintGlossySign), false}};
    for (const auto& [name, picture, isWhiteCleared] : cases) {
        SCOPED_TRACE(name);
        Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        Shape& shape = deck.picture(picture).at(100, 100, 600, 400).lastShape();
        if (isWhiteCleared)
            makeWhiteClear(shape);
        // From here on the slide has a background of its own, so the fills set below change this
        // page and not its master.
        slide.setFollowMasterBackground(false);
        const auto turn = [&](QRgb ground) {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
                return S_OK;
            });
        };
        const auto painted = [&] { return drawing::paintSlide(slide, slide.size().toSize()); };
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ivory)));
        // Painted before the first turn, as the page after the way back is compared with it pixel
        // for pixel.
        const QImage before = painted();

        ASSERT_EQ(turn(night), S_OK);

        const QImage page = painted();
        // This is the middle of the first letter, (164, 447) on the slide. Ten to the right is the
        // gap before the next letter. Twenty up is y = 327 in the picture, above the strip of
        // paintSoftEdges, which begins at 336.
        const QPoint letter(100 + firstLetter + 4, 100 + lettersTop + 7);
        const QRgb beside = page.pixel(letter + QPoint(10, 0)), above = page.pixel(letter - QPoint(0, 20));
        EXPECT_GE(drawing::contrast(page.pixel(letter), beside), drawing::readableContrast);
        // In the first case one point lies within the strip and the other outside it, so a pale
        // rim left around the letters would show as a contrast between the two.
        EXPECT_LT(drawing::contrast(beside, above), 1.1) << "ragged";
        ASSERT_EQ(turn(ivory), S_OK);
        EXPECT_EQ(painted(), before);
    }
}

TEST(PicturesOnPalePages, inWhiteAreSeenOnADarkOneAgain)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    QImage letters(600, 300, QImage::Format_ARGB32);
    letters.fill(Qt::transparent);
    for (int letter = 0; letter < 6; ++letter)
        QPainter(&letters).fillRect(20 + 100 * letter, 40, 50, 220, Qt::white);
    deck.picture(letters).at(100, 100, 300, 150);
    slide.setFollowMasterBackground(false);
    const auto setGround = [&](QRgb ground) {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        return S_OK;
    };
    setGround(0xFF008040);

    // The same slide goes through both grounds, so the night page starts from what the white page
    // made of the letters.
    for (const QRgb ground : {0xFFFFFFFF, night}) {
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return setGround(ground); }), S_OK);
        const QImage page = drawing::paintSlide(slide, slide.size().toSize());
        // The picture is shown at half its size, so the first bar covers x = 110 to 135 and the
        // next begins at 160. The two points are thus one on a bar and one in the gap behind it.
        EXPECT_GE(drawing::contrast(page.pixel(122, 180), page.pixel(148, 180)), drawing::readableContrast);
    }
}

TEST(DrawnScreens, areStillSeenInTheDarkBehindTheirLines)
{
    QImage lines(400, 200, QImage::Format_ARGB32);
    lines.fill(Qt::transparent);
    QPainter(&lines).fillRect(0, 60, 400, 6, QColor(0x4FE3F5));
    QPainter(&lines).fillRect(0, 120, 400, 6, QColor(0x0070D8));
    Deck deck = ::deck().slide();
    // The card reaches 4 beyond the picture on each side and is seen through it wherever there is
    // no line.
    addCard(deck, {96, 96, 408, 208}, rgb(0xFF10151F));
    deck.picture(lines).at(100, 100, 400, 200);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // (300, 110) is at y = 10 in the picture, above the first line at 60, and so shows the card.
    // (50, 300) is left of the card, which begins at 96, and shows the page.
    EXPECT_GT(drawing::contrast(page.pixel(300, 110), page.pixel(50, 300)), 1.2f);
    EXPECT_FALSE(deck.lastShape().fill());
}

TEST(DrawingsOnDarkPages, getNoBoxOnOthersThatAreAsDark)
{
    QImage bars(200, 300, QImage::Format_ARGB32);
    bars.fill(Qt::transparent);
    // std::exchange hands out the old value and stores the next one, so the bars begin at 0, 80,
    // 160 and 240, and the last ends at 290 of 300.
    int top = 0;
    for (const QRgb color : {0x189884, 0x6C2A7D, 0x1263AA, 0xBDCFD9}) // the green is a little clearer on blue
        QPainter(&bars).fillRect(0, std::exchange(top, top + 80), 100, 50, QColor(color));
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    deck.picture(bars).at(0, 100, 200, 300);
    slide.setFollowMasterBackground(false);
    const auto setGround = [&](QRgb ground) {
        return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
    };
    // Set outside changeLook, this blue is the look to start from. The change under test goes from
    // one dark ground to another.
    setGround(0xFF0B3F8F);
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return setGround(0xFF24493F); }), S_OK);
    EXPECT_FALSE(deck.lastShape().fill());
}

TEST(Formulas, keepTheirRedDigitsInTheDark)
{
    // Places are in EMU, 12700 to a point: 1270000 is 100 points, 7620000 is 600 and 508000 is 40.
    // The picture of 600 by 40 set below thus fills the frame one to one.
    const std::string shapeXml =
        R"(<p:sp><p:nvSpPr><p:cNvPr id="77" name="Key"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:xfrm>)"
        R"(<a:off x="1270000" y="1270000"/><a:ext cx="7620000" cy="508000"/></a:xfrm><a:prstGeom prst="rect">)"
        R"(<a:avLst/></a:prstGeom></p:spPr><p:txBody><a:bodyPr/><a:p>)";
    const std::string end = "</a:p></p:txBody></p:sp>";
    // The same shape is written twice, with the formula in the choice that requires a14 and
    // without it in the fallback.
    const std::string formula = R"(<mc:AlternateContent><mc:Choice Requires="a14">)" + shapeXml +
                                "<a14:m><m:oMath/></a14:m>" + end + "</mc:Choice><mc:Fallback>" + shapeXml + end +
                                "</mc:Fallback></mc:AlternateContent>";
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    ASSERT_EQ(made.tool().change([&] {
        slide.journal().insertXml(slide.shapeTree(), formula);
        return S_OK;
    }),
              S_OK);
    // Items count from 1, so count() names the last shape, the one just inserted.
    Shape& shape = *slide.shapes().item(slide.shapes().count());
    ASSERT_TRUE(shape.drawing().isEquation());
    // Goes back to the light page before it sets the new picture and darkens it, so the second
    // call doesn't start from the dark look of the first.
    const auto inTheDark = [&](const QColor& ink, const QColor& ofFifth) {
        QImage picture(600, 40, QImage::Format_ARGB32);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        // digit % 5 is 0 for the digits 0, 5, 10 and 15. These take ofFifth, the other sixteen
        // take ink.
        for (int digit = 0; digit < 20; ++digit)
            painter.fillRect(10 + 28 * digit, 10, 12, 20, digit % 5 ? ink : ofFifth);
        painter.end();
        EXPECT_EQ(made.tool().change([&] { return recolour(slide, sea, BackgroundLight1); }), S_OK);
        shape.drawing().setPicture(drawing::Fill::picture(drawing::PictureAtom::fromImage(picture)));
        EXPECT_EQ(made.tool().change([&] { return recolour(slide, sea, BackgroundDark1); }), S_OK);
        return drawing::paintSlide(slide, slide.size().toSize());
    };
    // Reads the middle of a digit: 100 for the shape, 10 for the margin and 6 for half a digit.
    // Digit 5 is read at x = 256.
    const auto colorOf = [](const QImage& shown, int digit) { return QColor(shown.pixel(100 + 16 + 28 * digit, 120)); };
    const QImage mixed = inTheDark(Qt::black, Qt::red), red = inTheDark(QColor(0xC00000), QColor(0xC00000));
    for (const QImage& shown : {mixed, red}) {
        EXPECT_GE(drawing::contrast(colorOf(shown, 5).rgb(), shown.pixel(50, 300)), 5) << "thin as they are";
        // A digit turned white would pass the contrast above, but not this.
        EXPECT_GT(colorOf(shown, 5).red(), colorOf(shown, 5).green() + 100);
    }
    EXPECT_GT(colorOf(mixed, 1).lightnessF(), 0.9);
}

TEST(Formulas, aLetterWhoseEdgesWereColouredForAScreenIsAsClearInTheDark)
{
    QImage letter(20, 18, QImage::Format_ARGB32);
    letter.fill(Qt::transparent);
    QPainter painter(&letter);
    painter.fillRect(6, 2, 2, 14, QColor(0x73371E)); // one side warm, the other one cool
    painter.fillRect(8, 2, 3, 14, Qt::black);
    painter.fillRect(11, 2, 2, 14, QColor(0x1E3773));
    Deck deck = ::deck().slide().picture(letter).at(100, 100, 40, 36);
    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // At double size the black core, 8 to 11 in the picture, lies at x = 116 to 122. The point is
    // in its middle and not on a coloured edge.
    EXPECT_GT(drawing::contrast(page.pixel(119, 118), page.pixel(50, 300)), 10);
}

TEST(DrawingsAndFormulas, lookOnASecondDarkPageAsIfItHadBeenTheFirst)
{
    constexpr QRgb nearlyWhite = 0xFFF8F8F8, blue = 0xFF081028;
    QImage letters(41, 20, QImage::Format_ARGB32);
    letters.fill(Qt::transparent);
    for (const int left : {4, 16, 28}) {
        QPainter painter(&letters);
        painter.fillRect(left, 2, 8, 14, QColor(0, 0, 0, 32)); // soft edges
        painter.fillRect(left + 2, 2, 3, 14, Qt::black);
    }
    QImage diagram(400, 400, QImage::Format_ARGB32);
    diagram.fill(Qt::white);
    QPainter painter(&diagram);
    painter.drawRect(0, 0, 399, 399);
    for (const int top : {60, 160, 260}) {
        painter.drawEllipse(60, top, 120, 60);
        painter.drawLine(180, top + 30, 340, 200);
    }
    for (const QImage& picture : {letters, diagram}) {
        // Makes a new deck for each list of pages, so the two results compared below share nothing
        // but the picture.
        const auto paintedAfter = [&](const std::vector<QRgb>& pages) {
            Deck deck = ::deck().slide().picture(picture).at(100, 100, picture.width(), picture.height());
            _Slide& slide = deck.on(1);
            slide.setFollowMasterBackground(false);
            const auto setGround = [&](QRgb ground) {
                return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
            };
            setGround(nearlyWhite);
            for (const QRgb page : pages)
                EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return setGround(page); }), S_OK);
            return drawing::paintSlide(slide, slide.size().toSize());
        };
        // Both ways end on night, so a trace left by the blue page would make the images differ.
        // The width, 41 or 400, tells which picture failed.
        EXPECT_EQ(paintedAfter({blue, night}), paintedAfter({night})) << picture.width();
    }
}

TEST(WhiteSigns, fromABrightYellowBandTurnDarkOnALightPage)
{
    QImage sign(100, 100, QImage::Format_ARGB32);
    sign.fill(Qt::transparent);
    QPainter(&sign).fillRect(20, 20, 60, 60, Qt::white);
    Deck deck = ::deck().slide();
    Shape& band = deck.shape().at(0, 0, 960, 200).fill(rgb(0xFFFFBE0F)).lastShape();
    deck.picture(sign).at(400, 50, 100, 100);
    // Removing the band is itself the change of look: the sign loses its yellow ground and then
    // stands on the page.
    ASSERT_EQ(deck.tool().change(
                  [&] { return changeLook({&deck.on(1)}, SlideMemory::Colors, [&] { return band.remove(); }); }),
              S_OK);
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    EXPECT_GT(drawing::contrast(page.pixel(450, 100), page.pixel(50, 300)), drawing::readableContrast);
}

TEST(ThingsCutOutOfPhotos, inAStrongColourStayAsTheyAreOnALightPage)
{
    QImage ball(100, 100, QImage::Format_ARGB32);
    ball.fill(Qt::transparent);
    for (int y = 10; y < 90; ++y)
        for (int x = 10; x < 90; ++x) {
            // The operators go from left to right, so the shadow is 0 to 36 in steps of 3. At (10,
            // 10) it is 100 % 13 * 3 = 27, which gives the colour (213, 193, 0).
            const int shadow = 5 * (x + y) % 13 * 3;
            ball.setPixel(x, y, qRgb(240 - shadow, 220 - shadow, 0));
        }
    Deck deck = ::deck();
    for (int slide = 0; slide < 3; ++slide)
        deck.slide().picture(ball).at(30, 30, 40, 40);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto setGround = [&](QRgb ground) {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        return S_OK;
    };
    setGround(night);
    // Kept from before the change, to be compared with the picture after it.
    const drawing::Fill own = deck.shape(1, 1).drawing().picture();
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return setGround(0xFFFFFFFF); }), S_OK);
    EXPECT_EQ(deck.shape(1, 1).drawing().picture(), own) << "neither a silhouette";
    EXPECT_FALSE(deck.shape(1, 1).fill()) << "nor on a sheet";
}
