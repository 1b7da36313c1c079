/*
 * Builds slides from pictures drawn in code, gives them a dark background and checks which of them
 * get a white card, a halo or neither. A card is no shape of its own: it is the picture's fill
 * with a changed frame, so the tests read fill() and frame() of the picture itself. Shapes are
 * found by the order in which they were made, the first being 1 and the furthest back. Some tests
 * change the background through paint and look at what follows from it; others set the fill
 * beforehand and call layCardsBehind themselves, with just the pictures in question. Distances on
 * the pages are chosen close to where the outcome changes, so moving a shape can turn a test into
 * another case.
 */
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/light_cards.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include <QPainter>

using namespace theme_color;

namespace
{

constexpr QRgb white = 0xFFFFFFFF, navy = 0xFF101830;

// Blue in the middle, white from 100 pixels outwards, so 50 pixels of plain white remain on each
// side. Shown at 300 units from 100, what is drawn spans 150 to 350. The format has no alpha: this
// white is part of the photo, not a hole in it.
QImage photoThatFadesAway()
{
    QImage picture(300, 300, QImage::Format_RGB32);
    QRadialGradient fading(150, 150, 100);
    fading.setColorAt(0, QColor(0x2060C0));
    fading.setColorAt(1, Qt::white);
    // A gradient goes on in its last colour beyond its radius, so this one call sets each pixel of
    // the image, which begins without defined contents.
    QPainter(&picture).fillRect(picture.rect(), fading);
    return picture;
}

// Shades that run from one colour to the other within 10 pixels and back within the next 10, so
// that a filled area is never one flat colour as in a sign. The centre is in the painter's
// coordinates and stays at (200, 200) in smaller images too.
QRadialGradient ringsIn(QColor one, QColor other)
{
    QRadialGradient rings(200, 200, 10);
    rings.setColorAt(0, one);
    rings.setColorAt(1, other);
    rings.setSpread(QGradient::ReflectSpread);
    return rings;
}

const QRadialGradient darkRings = ringsIn(0x101418, 0x404850);

// A thick cross of dark rings on the given ground. It ends 4 pixels before the left, right and
// upper edges and touches the lower one; the ground is seen mainly in the four corners of 60 by 60
// pixels. At 300 units those 4 pixels are 3, so there is hardly any air within the picture.
QImage boardOn(const QColor& ground)
{
    QImage board(400, 400, QImage::Format_ARGB32);
    board.fill(ground);
    QPainter painter(&board);
    painter.fillRect(60, 4, 280, 396, darkRings);
    painter.fillRect(4, 60, 392, 280, darkRings);
    return board;
}

// The cross cut out, with a light body from 60 to 340 across and from 60 down to the lower edge.
// Three arms stay dark, above, left and right: on navy they sink while the body is still seen.
QImage solidBoard()
{
    QImage board = boardOn(Qt::transparent);
    QPainter(&board).fillRect(60, 60, 280, 340, ringsIn(0xC1AAA4, 0xB09088));
    return board;
}

// A disc that touches all four edges, with clear corners. Angles are in sixteenths of a degree,
// counted from three o'clock against the clock: 225 to 315 degrees is the segment at the bottom,
// which is dark.
QImage roundPortrait()
{
    QImage photo(400, 400, QImage::Format_ARGB32);
    photo.fill(Qt::transparent);
    QPainter painter(&photo);
    painter.setPen(Qt::NoPen);
    painter.setBrush(ringsIn(0xC1AAA4, 0xB09088));
    painter.drawEllipse(photo.rect());
    painter.setBrush(darkRings);
    painter.drawChord(photo.rect(), 225 * 16, 90 * 16);
    return photo;
}

// Changes the background within changeLook, so that the pictures are adapted as part of the same
// change. The slide has to have left the master's background before. Painting it again, dark or
// white, is how the tests check what is kept and what is taken back.
HRESULT paint(_Slide& slide, QRgb ground)
{
    return changeLook({&slide}, SlideMemory::Colors, [&] {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        return S_OK;
    });
}

} // namespace

// The caption spans 348 to 378, within the white foot of the photo, whose drawing ends at 350. The
// card therefore has to go below 370 but may begin further in than the picture did, at more than
// 120 instead of 100, and stays even around the middle at 250.
TEST(LightCards, holdAPictureWithItsCaptionAndEvenAirOnADarkPageOnly)
{
    Deck made = deck().slide().picture(photoThatFadesAway()).at(100, 100, 300, 300);
    const Shape& picture = made.lastShape();
    made.textBox("Harvest").at(180, 348, 140, 30);
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);
    const QRectF card = picture.frame();
    EXPECT_EQ(picture.fill(), whitePaper());
    EXPECT_NEAR(250 - card.left(), card.right() - 250, 1);
    EXPECT_GT(card.left(), 120);
    EXPECT_GT(card.bottom(), 370) << "below the caption";
    // On the card the caption no longer stands on navy but on white, so its colour is measured
    // against white. It may be a colour of the theme, hence the interpreter that resolves it.
    const auto words = BEAUTIFYDOCUMENT::textRunsOf(made.shape(1, 2));
    EXPECT_GE(drawing::contrast(words.front().fill.color().toRgb(slide.themeAgent().interpreter()), white),
              drawing::readableContrast);

    // A light page needs no card: both the fill and the frame that was cut for it have to be as
    // before. The frame is rounded, as it went through a cut and back.
    ASSERT_EQ(paint(slide, white), S_OK);
    EXPECT_FALSE(picture.fill());
    EXPECT_EQ(picture.frame().toRect(), QRect(100, 100, 300, 300));
}

// The drawing begins at 150 but the caption at 100. A card cut to the drawing alone would leave
// the first letters outside, so it has to reach 100 on the left, and equally far on the right to
// stay centred at 250.
TEST(LightCards, beginNoFurtherInThanTheWordsBelowThemAndAreEvenOnAllSides)
{
    Deck made = deck().slide().picture(photoThatFadesAway()).at(100, 100, 300, 300);
    const Shape& picture = made.lastShape();
    made.textBox("Harvest").at(100, 412, 200, 30);
    made.on(1).setFollowMasterBackground(false);

    ASSERT_EQ(paint(made.on(1), navy), S_OK);

    EXPECT_EQ(picture.fill(), whitePaper());
    EXPECT_LE(picture.frame().left(), 100);
    EXPECT_NEAR(picture.frame().center().x(), 250, 2);
}

// The dark square ends at 180 of 300 pixels, which is 280 on the page, and below it the window is
// plain and almost white. Cut like a fading photo, the card would end there and take the window's
// lower part away; it has to reach 400, where the window does.
TEST(LightCards, endWithTheWindowOfAProgramNotWithItsLastButton)
{
    QImage window(300, 300, QImage::Format_RGB32);
    window.fill(0xFFFAFAFA);
    QPainter(&window).fillRect(0, 0, 300, 30, ringsIn(0x6020A0, 0xA060E0));
    QPainter(&window).fillRect(100, 80, 100, 100, darkRings);
    Deck made = deck().slide().picture(window).at(100, 100, 300, 300);
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(navy)));

    // The change expects a result, which layCardsBehind doesn't have, so the comma gives S_OK
    // after the call.
    made.tool().change([&] { return layCardsBehind({&made.shape(1, 1)}), S_OK; });

    EXPECT_EQ(made.shape(1, 1).fill(), whitePaper());
    EXPECT_GE(made.shape(1, 1).frame().bottom(), 400);
}

// The line starts in the middle of the photo and leads to a name that begins at 440. The name
// isn't a caption: the card has to end before 400, within the former frame, and the line goes on
// from it across the page.
TEST(LightCards, endBeforeTheNamesThatLinesLeadTo)
{
    Deck made = deck().slide().picture(photoThatFadesAway()).at(100, 100, 300, 300);
    const Shape& picture = made.lastShape();
    _Slide& slide = made.on(1);
    slide.shapes().addLine(250, 250, 440, 250);
    made.textBox("Husk").at(440, 235, 140, 30);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);

    EXPECT_EQ(picture.fill(), whitePaper());
    EXPECT_LT(picture.frame().right(), 400);
}

// The first photo lies within a white panel from 40 to 380, so its white doesn't meet the navy
// page. The other two stand 10 units apart in height and 20 beside each other: their cards share
// size and top and still must not touch.
TEST(LightCards, areNeedlessOnALightPanelAndEqualSideBySide)
{
    Deck made = deck().slide().shape().at(40, 40, 340, 340);
    made.lastShape().setFill(whitePaper());
    made.picture(photoThatFadesAway())
        .at(60, 60, 200, 200)
        .picture(photoThatFadesAway())
        .at(420, 60, 200, 200)
        .picture(photoThatFadesAway())
        .at(640, 70, 200, 200);
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);

    EXPECT_EQ(made.shape(1, 1).fill(), whitePaper());
    EXPECT_FALSE(made.shape(1, 2).fill());
    const QRectF one = made.shape(1, 3).frame(), other = made.shape(1, 4).frame();
    EXPECT_EQ(one.size().toSize(), other.size().toSize());
    EXPECT_NEAR(one.top(), other.top(), 0.1);
    EXPECT_LT(one.right(), other.left());
}

// The higher picture spans 100 to 290 and the lower one 115 to 295. Both orders are tried because
// the row has to be found from either picture: if just the first one's height decided what is in
// its row, one of the two runs would fail.
TEST(LightCards, areEquallyHighWhicheverPictureOfTheirRowIsTheHigherOne)
{
    constexpr float high = 190, low = 180, lower = 15; // nearly too far for a row
    for (const bool isFirstHigher : {true, false}) {
        Deck made = deck().slide();
        made.picture(photoThatFadesAway()).at(60, isFirstHigher ? 100 : 100 + lower, 190, isFirstHigher ? high : low);
        made.picture(photoThatFadesAway()).at(400, isFirstHigher ? 100 + lower : 100, 190, isFirstHigher ? low : high);
        made.on(1).setFollowMasterBackground(false);

        ASSERT_EQ(paint(made.on(1), navy), S_OK);

        EXPECT_EQ(made.shape(1, 1).fill(), whitePaper());
        EXPECT_NEAR(made.shape(1, 1).frame().height(), made.shape(1, 2).frame().height(), 0.1) << isFirstHigher;
    }
}

// Without bars there is white above the drawings, so the cards can be cut to a common top although
// the pictures stand at 100 and 114. A bar at the upper edge leaves nothing to cut or to add
// unseen, so the 14 units between them remain.
TEST(LightCards, areOnlyEquallyHighWhereTheirWhiteGoesOnInThePictures)
{
    for (const bool haveBars : {false, true}) {
        QImage window = photoThatFadesAway();
        if (haveBars)
            QPainter(&window).fillRect(0, 0, 300, 30, ringsIn(0x6020A0, 0xA060E0));
        Deck made = deck().slide().picture(window).at(60, 100, 200, 200).picture(window).at(400, 114, 200, 200);
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(navy)));

        made.tool().change([&] { return layCardsBehind({&made.shape(1, 1), &made.shape(1, 2)}), S_OK; });

        ASSERT_EQ(made.shape(1, 1).fill(), whitePaper());
        EXPECT_NEAR(made.shape(1, 2).top() - made.shape(1, 1).top(), haveBars ? 14 : 0, 0.1);
    }
}

// The label lies across the picture's left edge, from 60 to 330 with the picture beginning at 200.
// It must not count as an obstacle to the air around the card, so the frame has to be the same
// with it and without.
TEST(LightCards, haveAirAlsoWhereALabelLiesOnTheirPicture)
{
    std::vector<QRectF> frames;
    for (const bool hasLabel : {true, false}) {
        Deck made = deck().slide().picture(boardOn(Qt::white)).at(200, 100, 300, 300);
        if (hasLabel)
            made.shape().at(60, 230, 270, 60).fill(accent(4)).text("It looks ahead");
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(navy)));

        made.tool().change([&] { return layCardsBehind({&made.shape(1, 1)}), S_OK; });

        frames.push_back(made.shape(1, 1).frame());
    }
    EXPECT_EQ(frames[0], frames[1]);
}

// The map begins 4 units below the photo and is taken onto its card, without a fill of its own. In
// the second run a text box, made earlier and so behind both, is wider than the photo: a larger
// card would cover more of its words, so this one has to stay within the former frame.
TEST(LightCards, holdWhatStandsCloseAsWellUnlessTheyWouldHideWords)
{
    QImage map(300, 150, QImage::Format_RGB32);
    map.fill(QColor(0x408040));
    for (const bool liesOnWords : {false, true}) {
        Deck made = deck().slide();
        if (liesOnWords)
            made.textBox("The harvest of this year and of all others").at(60, 180, 400, 30);
        Shape& fading = made.picture(photoThatFadesAway()).at(100, 60, 200, 200).lastShape();
        const Shape& below = made.picture(map).at(100, 264, 200, 100).lastShape();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(fading.fill(), whitePaper());
        EXPECT_FALSE(below.fill());
        EXPECT_EQ(fading.frame().contains(below.frame()), !liesOnWords);
        EXPECT_EQ(QRectF(100, 60, 200, 200).contains(fading.frame()), liesOnWords);
    }
}

TEST(LightCards, areNotForPicturesThatFillTheirFrames)
{
    QImage map(300, 200, QImage::Format_RGB32); // white blocks among others, up to its rim
    // A chequerboard of blocks of 10 pixels: half of it is white, also along the rim, yet no white
    // surrounds a drawing. The amount of white alone must not call for a card.
    map.fill(Qt::white);
    QPainter painter(&map);
    for (int y = 0; y < 200; y += 10)
        for (int x = y % 20; x < 300; x += 20)
            painter.fillRect(x, y, 10, 10, QColor(0x408040));
    painter.end();
    Deck made = deck().slide().picture(map).at(100, 100, 300, 200);
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);

    EXPECT_FALSE(made.shape(1, 1).fill());
}

// The caption begins 2 units below the picture, and a card that holds it passes 420. The arrow
// ends at 95, just 5 units before the picture: there is no room for air on that side, so the card
// stays but leaves the caption out.
TEST(LightCards, holdAThingThatFillsItsPhotoAndItsCaptionUnlessAnArrowIsTooClose)
{
    for (const bool hasArrow : {false, true}) {
        Deck made = deck().slide().picture(boardOn(Qt::white)).at(100, 100, 300, 300);
        const Shape& picture = made.lastShape();
        made.textBox("Board").at(110, 402, 140, 30);
        _Slide& slide = made.on(1);
        if (hasArrow)
            slide.shapes().addLine(20, 250, 95, 250);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(picture.fill(), whitePaper());
        EXPECT_EQ(picture.frame().bottom() > 420, !hasArrow);
    }
}

// Six teeth of 40 pixels with gaps of 24 touch the upper and lower edges, so 240 of 400 pixels
// there are dark. That must not pass for a photo that fills its frame: white is still seen between
// the teeth and beside them.
TEST(LightCards, holdASmallThingThatReachesTwoEdgesHereAndThere)
{
    QImage comb(400, 400, QImage::Format_RGB32);
    comb.fill(Qt::white);
    QPainter painter(&comb);
    painter.fillRect(20, 100, 360, 200, darkRings);
    for (int tooth = 20; tooth < 380; tooth += 64)
        painter.fillRect(tooth, 0, 40, 400, darkRings);
    painter.end();
    Deck made = deck().slide().picture(comb).at(100, 100, 120, 120);
    made.on(1).setFollowMasterBackground(false);

    ASSERT_EQ(paint(made.on(1), navy), S_OK);

    EXPECT_EQ(made.shape(1, 1).fill(), whitePaper());
}

// A ring on a clear ground has a round outline, so its card can be the picture's own shape turned
// into an ellipse. With a second seal in the same call the card has to keep the other form, though
// each seal would suit a disc.
TEST(LightCards, areDiscsBehindASealAlone)
{
    QImage seal(400, 400, QImage::Format_ARGB32);
    seal.fill(Qt::transparent);
    QPainter painter(&seal);
    painter.setPen(QPen(QColor(0x1050A0), 6));
    painter.drawEllipse(10, 10, 380, 380);
    painter.fillRect(120, 120, 160, 160, QColor(0x1050A0));
    painter.end();
    for (const bool isAlone : {true, false}) {
        Deck made = deck().slide().picture(seal).at(100, 100, 120, 120);
        std::vector<Shape*> seals{&made.lastShape()};
        if (!isAlone)
            seals.push_back(&made.picture(seal).at(400, 100, 120, 120).lastShape());
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(navy)));

        layCardsBehind(seals);

        EXPECT_EQ(seals.front()->fill(), whitePaper());
        EXPECT_EQ(seals.front()->drawing().geometry() == drawing::Geometry2D("ellipse"), isAlone);
    }
}

// The light body is seen on navy and just the dark arms sink, so a glow is enough and no fill is
// set. A glow that the picture already has must be left as it is, which is why the effects are
// noted before the first painting.
TEST(LightCards, giveWayToAHaloAroundWhatWasCutOutUnlessItHasAGlowOfItsOwn)
{
    for (const bool hasGlow : {false, true}) {
        Deck made = deck().slide().picture(solidBoard()).at(100, 100, 300, 300);
        Shape& picture = made.lastShape();
        if (hasGlow)
            picture.setEffects({.glow = drawing::GlowEffect{rgb(0xFF4080C0), 50000}});
        const drawing::Effects own = picture.effects();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);
        const drawing::Effects onNavy = picture.effects();
        EXPECT_EQ(onNavy == own, hasGlow);
        EXPECT_FALSE(picture.fill());
        // From one dark page to another, without white between them: the halo has to stay the
        // same. Were it taken for the picture's own effect here, it would remain on the white page
        // below.
        ASSERT_EQ(paint(slide, 0xFF202020), S_OK);
        EXPECT_EQ(picture.effects(), onNavy);
        ASSERT_EQ(paint(slide, white), S_OK);
        EXPECT_EQ(picture.effects(), own);
    }
}

// What sinks is small or not needed. The dog's ear is less than 4 % of what is drawn, and the sign
// loses a rim of 14 pixels while its white inside stands out on wine. The former background is set
// directly, so that paint begins from it.
TEST(LightCards, andHalosAreNeedlessAroundWhatIsSeenButForADarkEarOrAnOutlineThatSinks)
{
    QImage dog(400, 400, QImage::Format_ARGB32), sign(300, 300, QImage::Format_ARGB32);
    dog.fill(Qt::transparent);
    QPainter painter(&dog);
    painter.fillRect(60, 60, 280, 336, ringsIn(0xC1AAA4, 0xB09088));
    painter.fillRect(20, 60, 60, 60, darkRings);
    painter.end();
    sign.fill(Qt::transparent);
    painter.begin(&sign);
    painter.fillRect(10, 10, 270, 210, QColor(0x546A8C));
    painter.fillRect(24, 24, 242, 182, Qt::white);
    painter.end();
    constexpr QRgb black = 0xFF000000, wine = 0xFF812E5D;
    for (const auto& [thing, former, ground] : {std::tuple(dog, white, navy), {sign, black, wine}}) {
        const Deck made = deck().slide().picture(thing).at(100, 100, 200, 200);
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(former)));

        ASSERT_EQ(paint(made.on(1), ground), S_OK);

        EXPECT_FALSE(made.shape(1, 1).fill()) << thing.width();
        EXPECT_FALSE(made.shape(1, 1).effects().glow) << thing.width();
    }
}

// The blue part has a contrast of about 3.1 on black but less than 2 on slate, while the grey part
// is seen on both. The blue is some 40 % of the sign, too much to lose, though the page has become
// lighter.
TEST(LightCards, giveWayToAHaloAlsoWhereOnlyAPartOfASignSinksIntoAPageThatIsLessDark)
{
    constexpr QRgb black = 0xFF000000, slate = 0xFF203048;
    QImage sign(300, 300, QImage::Format_ARGB32);
    sign.fill(Qt::transparent);
    QPainter painter(&sign);
    painter.fillRect(20, 20, 260, 120, QColor(0xB0B0B0));
    painter.fillRect(100, 140, 160, 140, QColor(0x1A5CA0));
    painter.end();
    const Deck made = deck().slide().picture(sign).at(100, 100, 120, 120);
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(black)));

    ASSERT_EQ(paint(made.on(1), slate), S_OK);

    EXPECT_TRUE(made.shape(1, 1).effects().glow);
}

// The shadow is twelve frames of alpha 2 laid over each other, from 24 pixels outside the window
// down to 2, so it is densest at the window's edge and still faint. The window is as dark as the
// page, but its light letters show what it is.
TEST(LightCards, andHalosAreNeedlessAroundADarkWindowInItsOwnShadow)
{
    QImage screen(400, 300, QImage::Format_ARGB32);
    screen.fill(Qt::transparent);
    QPainter painter(&screen);
    for (int shade = 0; shade < 24; shade += 2)
        painter.fillRect(QRect(40, 30, 320, 220).adjusted(shade - 24, shade - 24, 24 - shade, 24 - shade),
                         QColor(0, 0, 0, 2));
    painter.fillRect(40, 30, 320, 220, QColor(0x1E1E1E));
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(60 + 20 * letter, 90, 4 + letter % 3 * 3, 14, QColor(letter % 4 ? 0xE0E0E0 : 0xC81818));
    painter.end();
    const Deck made = deck().slide().picture(screen).at(100, 100, 400, 300);
    made.on(1).setFollowMasterBackground(false);

    ASSERT_EQ(paint(made.on(1), navy), S_OK);

    EXPECT_FALSE(made.shape(1, 1).fill());
    EXPECT_FALSE(made.shape(1, 1).effects().glow);
    // The picture is shown at its own size from (100, 100), so this is its pixel (200, 200), below
    // the letters. It has to keep its shade: the window isn't to be turned light instead of
    // getting a card.
    EXPECT_EQ(drawing::paintSlide(made.on(1), made.on(1).size().toSize()).pixel(300, 300), 0xFF1E1E1E);
}

// The board alone would get a halo. If a neighbour 20 units below or over its corner shows white,
// a halo beside that would be a second manner on one page, so the board gets a card. At 500 the
// neighbour is far enough away for the halo to stay. Each case expects one of the two, never both.
TEST(LightCards, giveWayToHalosForAllThatAreSeenTogetherOrForNone)
{
    QImage cutByItsEdge = photoThatFadesAway().copy(0, 0, 180, 180); // and needs no card of its own
    QPainter soiling(&cutByItsEdge);
    soiling.setPen(QColor(0xEEEEEE));
    soiling.drawRect(0, 0, 179, 179);
    soiling.end();
    const struct {
        const char* what;
        QImage other;
        QRectF place;
        bool hasHalo;
    } cases[]{{"fades away below it", photoThatFadesAway(), {110, 320, 180, 180}, false},
              {"fades away at its corner", photoThatFadesAway(), {250, 250, 80, 80}, false},
              {"fades away elsewhere", photoThatFadesAway(), {500, 320, 180, 180}, true},
              {"is a box below it", cutByItsEdge, {110, 320, 180, 180}, false}};
    for (const auto& [what, other, place, hasHalo] : cases) {
        Deck made = deck().slide().picture(solidBoard()).at(100, 100, 200, 200);
        made.picture(other).lastShape().setFrame(place);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(made.shape(1, 1).effects().glow.has_value(), hasHalo) << what;
        EXPECT_EQ(made.shape(1, 1).fill() == whitePaper(), !hasHalo) << what;
    }
}

// The labels are dark squares beside the board, joined to it by lines of 3 pixels; on navy they
// would be lost. The photo is made first and lies behind, from 60 to 440: a card of the drawing
// would hide it, so there must be none.
TEST(LightCards, holdADrawingWithTheLabelsAroundItUnlessAPhotoIsSeenThroughIt)
{
    QImage drawing(400, 400, QImage::Format_ARGB32);
    drawing.fill(Qt::transparent);
    QPainter painter(&drawing);
    painter.drawImage(QRect(80, 0, 240, 400), solidBoard());
    for (const int y : {60, 180, 300})
        for (const int x : {0, 350}) {
            painter.fillRect(x, y, 50, 50, darkRings);
            painter.fillRect(x == 0 ? 50 : 310, y + 24, 40, 3, Qt::black);
        }
    painter.end();
    for (const bool showsPhoto : {false, true}) {
        Deck made = deck().slide();
        if (showsPhoto)
            made.picture(plainImage(Qt::darkGreen)).at(60, 140, 380, 220);
        const Shape& picture = made.picture(drawing).at(100, 100, 300, 300).lastShape();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(picture.fill() == whitePaper(), !showsPhoto);
    }
}

// The box is the lower half of the fading photo, 4 units below the board and 20 further left. Its
// drawing spans about 113 to 247, but its white goes to 80 and 280: a card that held the drawing
// alone would leave white corners beside it.
TEST(LightCards, holdAllOfTheWhiteBoxThatStandsClose)
{
    const QRectF box(80, 304, 200, 100);
    Deck made = deck().slide().picture(boardOn(Qt::white)).at(100, 100, 200, 200);
    made.picture(photoThatFadesAway().copy(0, 150, 300, 150)).lastShape().setFrame(box);
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);

    EXPECT_EQ(made.shape(1, 1).fill(), whitePaper());
    EXPECT_TRUE(made.shape(1, 1).frame().contains(box));
}

// A caption of 330 units runs from 500 to 830, past its picture's end at 700, and can't be held.
// The first one could, but a page where one caption is on white and the other on navy looks
// uneven, so both stay outside.
TEST(LightCards, holdTheCaptionsOfAllPicturesOrOfNone)
{
    for (const float width : {180.F, 330.F}) { // of the second caption, which may be wider than its picture
        Deck made = deck().slide();
        for (const float left : {100.F, 500.F}) {
            made.picture(boardOn(Qt::white)).at(left, 100, 200, 200);
            made.textBox("The board that we have made of wood in May").at(left, 302, left == 100.F ? 180 : width, 30);
        }
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        for (const int picture : {1, 3}) {
            const QRectF words = made.shape(1, picture + 1).frame();
            EXPECT_EQ(made.shape(1, picture).frame().contains(words.center()), width == 180.F) << picture;
        }
    }
}

// The second photo has 80 pixels of white below its board, 40 units on the page, so its caption
// stands 42 below what is drawn. The first caption is just 2 away from its picture, but goes
// without the card as well, because captions are treated alike.
TEST(LightCards, holdNoCaptionWhereTheWhiteOfTheNextPictureIsBetweenItAndItsOwn)
{
    Deck made = deck().slide();
    QImage wide(400, 480, QImage::Format_ARGB32);
    wide.fill(Qt::white);
    QPainter(&wide).drawImage(0, 0, boardOn(Qt::white));
    made.picture(boardOn(Qt::white)).at(100, 100, 200, 200).textBox("The board").at(100, 302, 200, 30);
    made.picture(wide).at(500, 100, 200, 240).textBox("The lid").at(500, 342, 200, 30);
    made.on(1).setFollowMasterBackground(false);

    ASSERT_EQ(paint(made.on(1), navy), S_OK);

    for (const int picture : {1, 3})
        EXPECT_FALSE(made.shape(1, picture).frame().contains(made.shape(1, picture + 1).frame().center())) << picture;
}

// The green map fills its frame and needs nothing, so a card beside it would break the row. Each
// kind of neighbour stands for another way to have white or clear corners: around a thing, by
// fading, cut by the shape's geometry, or in the image's own alpha.
TEST(LightCards, areNeitherForPhotosInARowWithOthersNorForRoundOnes)
{
    QImage map(200, 200, QImage::Format_RGB32);
    map.fill(QColor(0x408040));
    const std::tuple<const char*, QImage, const char*> cases[]{{"on white", boardOn(Qt::white), "rect"},
                                                               {"fading into white", photoThatFadesAway(), "rect"},
                                                               {"cut to a disc", photoThatFadesAway(), "ellipse"},
                                                               {"round with a dark part", roundPortrait(), "rect"}};
    for (const auto& [kind, photo, form] : cases) {
        Deck made = deck().slide().picture(photo).at(100, 100, 200, 200);
        made.lastShape().drawing().setGeometry(drawing::Geometry2D(form));
        made.picture(map).at(340, 110, 200, 160); // a little lower than the others
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_FALSE(made.shape(1, 1).fill()) << kind;
        EXPECT_FALSE(made.shape(1, 2).fill()) << kind;
    }
}

// The three pictures have their middles at 225 and 230, and so form a row. The bar marks the
// window's own upper edge and its white can stay as it is; the same columns without a bar, on
// white or clear, are a loose drawing that needs a card.
TEST(LightCards, areNeedlessForAProgramsWindowThatAPhotoJoinsToARowOfOthers)
{
    QImage photo = plainImage(Qt::white, 300, 300);
    QPainter(&photo).fillRect(0, 60, 300, 180, darkRings);
    for (const auto& [ground, hasBar] : {std::pair(Qt::white, true), {Qt::white, false}, {Qt::transparent, false}}) {
        QImage window(300, 375, QImage::Format_ARGB32);
        window.fill(ground);
        for (const int x : {30, 90, 150, 210})
            QPainter(&window).fillRect(x, 100, 50, 140, x == 90 ? ringsIn(0xC1AAA4, 0xB09088) : darkRings);
        if (hasBar)
            QPainter(&window).fillRect(0, 0, 300, 30, Qt::darkBlue);
        Deck made = deck().slide().picture(window).at(380, 100, 200, 250);
        made.picture(photo).at(660, 130, 200, 200).picture(plainImage(Qt::darkGreen)).at(60, 155, 240, 150);
        made.on(1).setFollowMasterBackground(false);

        ASSERT_EQ(paint(made.on(1), navy), S_OK);

        EXPECT_EQ(bool(made.shape(1, 1).fill()), !hasBar) << ground;
    }
}

// The copy cuts the fading photo to its circle, so white is left in the corners alone. At 15 units
// the green photo below, which has no card, decides for both; at 60 they are seen apart and the
// first gets its card.
TEST(LightCards, areNeedlessCloseToAPhotoThatHasNone)
{
    const QImage full = photoThatFadesAway().copy(50, 50, 200, 200);
    for (const int gap : {15, 60}) {
        Deck made = deck().slide().picture(full).at(100, 60, 200, 200);
        made.picture(plainImage(Qt::darkGreen)).at(160, 260 + gap, 200, 150);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(made.shape(1, 1).fill() == whitePaper(), gap == 60) << gap;
    }
}

// The left pictures are 10 units apart and the right ones 18, and the second row is uneven by 8.
// Cards still go by rows: two of equal size in each, with more than 4 units of navy left between
// the first card and the one below it.
TEST(LightCards, areOneForEachPictureOfAGridHoweverCloseSomeOfThemStand)
{
    Deck made = deck().slide();
    for (const QPointF place : {QPointF(60, 60), QPointF(400, 60), QPointF(60, 250), QPointF(400, 258)})
        made.picture(photoThatFadesAway()).at(place.x(), place.y(), 180, 180);
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);

    ASSERT_EQ(paint(slide, navy), S_OK);

    for (const int first : {1, 3}) {
        const Shape &one = made.shape(1, first), &other = made.shape(1, first + 1);
        EXPECT_EQ(one.fill(), whitePaper());
        EXPECT_EQ(one.frame().size().toSize(), other.frame().size().toSize());
    }
    EXPECT_LT(made.shape(1, 1).frame().bottom() + 4, made.shape(1, 3).frame().top());
}

// Five sizes give no common card size, so the backmost logo becomes a sheet under the others,
// which need no fill then. A text between the two rows would be covered by it, so with words the
// last logo has a card of its own.
TEST(LightCards, areOneSheetForLogosInAllSizesUnlessWordsStandBetweenThem)
{
    for (const bool hasWords : {false, true}) {
        Deck made = deck().slide();
        if (hasWords)
            made.textBox("Thank you").at(330, 270, 200, 30);
        std::vector<const Shape*> logos;
        for (const QRectF& place : {QRectF(60, 110, 230, 130), QRectF(360, 105, 146, 146), QRectF(775, 120, 210, 140),
                                    QRectF(95, 310, 150, 150), QRectF(300, 340, 270, 95)}) {
            made.picture(photoThatFadesAway()).lastShape().setFrame(place);
            logos.push_back(&made.lastShape());
        }
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);

        EXPECT_EQ(logos.front()->fill(), whitePaper());
        EXPECT_EQ(logos.back()->fill() == whitePaper(), hasWords);
        if (!hasWords) // up to the edges of the page, near which it would end
            EXPECT_NEAR(logos.front()->frame().width(), slide.size().width(), 0.1);
    }
}

// The green board shows no white and stands 5 units from its neighbour. As the backmost picture it
// carries the sheet, which has to hold the union of the three frames: 60 to 690 across and 125 to
// 315 down. The two neighbours, 150 and 175 units high, begin at different heights between those
// of the others.
TEST(LightCards, areOneSheetForARowWhoseWhiteBeginsHigherHereThanThere)
{
    QImage board(200, 200, QImage::Format_RGB32);
    board.fill(QColor(0x408040));
    const QRectF photo(60, 150, 180, 150), all(60, 125, 630, 190);
    for (const QRectF& nextToPhoto : {QRectF(245, 145, 150, 150), QRectF(245, 135, 175, 175)}) {
        SCOPED_TRACE(nextToPhoto.height());
        Deck made = deck().slide().picture(board).at(photo.left(), photo.top(), photo.width(), photo.height());
        for (const QRectF& place : {nextToPhoto, QRectF(500, 125, 190, 190)})
            made.picture(photoThatFadesAway()).lastShape().setFrame(place);
        const Shape& lowest = made.shape(1, 1);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);

        ASSERT_EQ(paint(slide, navy), S_OK);
        EXPECT_EQ(lowest.fill(), whitePaper());
        EXPECT_TRUE(lowest.frame().contains(all));

        // The sheet had stretched the board's frame far beyond its photo. On white it has to
        // shrink to exactly the former place, or the photo would stay displaced.
        ASSERT_EQ(paint(slide, white), S_OK);
        EXPECT_EQ(lowest.frame().toRect(), photo.toRect());
    }
}
