/*
 * Draws small logos with QPainter, puts them on slides, changes the page's ground and reads single
 * pixels of the painted result. A picture from logoOn goes into DeckWithLogo, changeGround sets
 * the new ground within changeLook, and at paints the slide anew to show what became of name, sign
 * and paper. Where a logo should come back, its picture is fetched before the first change and
 * compared after the last. Tests that need another size, a layout or a master build their own
 * deck. Contrasts are mostly taken between two painted pixels, so that a sheet behind the logo
 * counts as well.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include <QPainter>

using namespace theme_color;

namespace
{

// Alpha is written out as FF because EXPECT_EQ compares whole pixels of a painted page, and those
// are opaque.
constexpr QRgb sign = 0xFFE07A1F, white = 0xFFFFFFFF, night = 0xFF0D1630;

// The ground may be transparent. What tests paint over the result blends with it, so a transparent
// brush erases nothing unless the composition mode is Source.
QImage logoOn(const QColor& ground, const QColor& name)
{
    // A new QImage holds arbitrary memory, so the fill must come before any painting, even when
    // the ground is transparent.
    QImage logo(400, 120, QImage::Format_ARGB32);
    logo.fill(ground);
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(sign));
    // Letters begin at 140, 200, 260 and 320 and are 24 wide, which leaves gaps of 36. Tests take
    // their samples by these numbers: 152 lies in the first letter, 182 in the gap behind it.
    for (int letter = 0; letter < 4; ++letter)
        painter.fillRect(140 + 60 * letter, 30, 24, 60, name);
    return logo;
}

// Large enough on the page to be seen pixel by pixel.
struct DeckWithLogo {
    // Puts the same logo and ground on two slides. Only the first is changed and painted later,
    // while the second goes on showing the logo on its former ground.
    explicit DeckWithLogo(const QImage& logo, QRgb ground)
    {
        for (int number = 1; number <= 2; ++number) {
            deck.slide().picture(logo).at(700, 20, 200, 60);
            // The slide must stop following its master, or the fill set next would not be the
            // ground that is seen.
            deck.on(number).setFollowMasterBackground(false);
            deck.on(number).background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        }
    }

    // Takes page units from the corner of the usual frame. A logo 400 wide is shown 200 wide, so
    // at(76, 30) reads its pixel (152, 60), in the first letter. A negative x reaches the bare
    // page to the left.
    QRgb at(int x, int y)
    {
        _Slide& slide = deck.on(1);
        return drawing::paintSlide(slide, slide.size().toSize()).pixel(700 + x, 20 + y);
    }
    // Sets the ground inside the callback, as a change made outside changeLook would leave the
    // logo out of it. Tests use that other way to set up the page they start from.
    HRESULT changeGround(QRgb ground, int touches = SlideMemory::Colors)
    {
        return changeLook({&deck.on(1)}, touches, [&] {
            deck.on(1).background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
            return S_OK;
        });
    }
    // This is a copy of the fill on the first slide. Changes to it show only after setPicture.
    drawing::Fill picture() { return deck.shape(1, 1).drawing().picture(); }

    // The member hides the function of the same name, hence the leading colons. It exists before
    // the constructor's body adds slides to it.
    Deck deck = ::deck();
};

} // namespace

TEST(LightLogos, aDarkNameTurnsLightInItsOwnHueAndComesBack)
{
    DeckWithLogo shown(logoOn(Qt::transparent, QColor(0x1F5F6F)), white);
    // Held from before the first change, so that the last line asks for the very same picture and
    // not for one that was turned back and merely looks like it.
    const drawing::PictureAtomPtr original = shown.picture().blip().blipAtom();

    ASSERT_EQ(shown.changeGround(night), S_OK);

    const QRgb name = shown.at(76, 30);
    EXPECT_GE(drawing::contrast(name, shown.at(-20, 30)), drawing::readableContrast);
    // Blue leads red by 80 at first, 111 against 31. A name turned plain white or grey would have
    // no lead and fail here, though its contrast were fine.
    EXPECT_GT(qBlue(name), qRed(name) + 40);
    EXPECT_EQ(shown.at(30, 30), sign);
    // The corner of the logo is transparent. A sheet laid behind it would show there and differ
    // from the page beside it.
    EXPECT_EQ(shown.at(2, 2), shown.at(-20, 30)) << "no sheet";
    ASSERT_EQ(shown.changeGround(white), S_OK);
    EXPECT_EQ(shown.picture().blip().blipAtom(), original);
}

// The bar joins the long leg on the left, while the other letters stand free, 24 below it. As
// separate pieces of one ink they could be judged differently, and the name would fall into two
// colours.
TEST(LightLogos, aNameWhoseFirstLetterIsDrawnOutToASignStaysInOneColour)
{
    constexpr QRgb blue = 0xFF1040C0, plum = 0xFF6B2C5C;
    QImage logo(400, 120, QImage::Format_ARGB32);
    logo.fill(Qt::white);
    QPainter painter(&logo);
    painter.fillRect(10, 10, 380, 16, QColor(blue)); // over the whole name
    painter.fillRect(10, 10, 30, 100, QColor(blue));
    painter.fillRect(374, 10, 16, 100, QColor(0xE4002B));
    for (int letter = 0; letter < 4; ++letter)
        painter.fillRect(70 + 70 * letter, 50, 30, 60, QColor(blue));
    // The painter lives on to the end of the scope, so it is ended by hand before the picture is
    // read.
    painter.end();
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(plum), S_OK);

    // Without this line the next one would also pass if nothing had turned at all. The samples are
    // pixels (24, 80) in the leg and (84, 80) in the first free letter.
    EXPECT_NE(shown.at(12, 40), blue);
    EXPECT_EQ(shown.at(12, 40), shown.at(42, 40));
}

TEST(LightLogos, oneOfLinesAndAreasTurnsAsWell)
{
    DeckWithLogo shown(logoOn(Qt::transparent, Qt::darkGreen), white);
    drawing::Fill drawn = shown.picture();
    // The painted logo only served to build the slides. The view box of 200 by 60 equals the
    // frame, so here at counts in units of the drawing, and (76, 30) lies in the bar from 70 to
    // 82.
    drawn.mutableBlip().setBlipAtom(drawing::PictureAtom::fromData(
        "<?xml version='1.0'?><svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 200 60'>"
        "<rect x='5' y='5' width='50' height='50' fill='#e07a1f'/><rect x='70' y='15' width='12' height='30' "
        "fill='#00743a'/></svg>"));
    // Both slides get the drawing, or the second would still show the painted logo.
    for (const int number : {1, 2})
        shown.deck.shape(number, 1).drawing().setPicture(drawn);

    ASSERT_EQ(shown.changeGround(night), S_OK);
    EXPECT_GE(drawing::contrast(shown.at(76, 30), night), drawing::readableContrast);
    ASSERT_EQ(shown.changeGround(white), S_OK);
    // Compares the whole fill, so that anything else left changed in it would be noticed too.
    EXPECT_EQ(shown.picture(), drawn);
}

// Runs once with plain edges and once with a brown strip, 10 wide, down the left side of the
// black.
TEST(LightLogos, aBlackSignTurnsAsLightAsLettersUnlessItsEdgesHaveColours)
{
    for (const bool hasColoredEdges : {false, true}) { // they would stay dark beside it
        QImage logo(400, 120, QImage::Format_ARGB32);
        logo.fill(Qt::white);
        QPainter painter(&logo);
        painter.fillRect(150, 40, 100, 70, QColor(0x14140F));
        painter.fillRect(160, 10, 80, 20, QColor(0xE4002B));
        if (hasColoredEdges)
            painter.fillRect(150, 40, 10, 70, QColor(0x703010));
        painter.end();
        DeckWithLogo shown(logo, white);

        ASSERT_EQ(shown.changeGround(night), S_OK);

        // Comparing the two truths checks both ways: above 12 without the strip, and no more than
        // 12 with it.
        EXPECT_EQ(drawing::contrast(shown.at(100, 40), night) > 12, !hasColoredEdges);
        EXPECT_EQ(shown.at(5, 5), night) << "no sheet";
    }
}

// The line covers 19 to 24 down the page and the logo begins at 20, so only its top 4 of 60 rows
// lie over the bright colour. That must not decide for the whole logo.
TEST(LightLogos, noSheetIsNeededForABrightLineAtTheEdgeOfThePage)
{
    DeckWithLogo shown(logoOn(Qt::white, QColor(0x1F5F6F)), white);
    Shape* line = shown.deck.on(1).shapes().addShape("rect", 0, 19, 960, 5);
    line->setFill(drawing::Fill::solid(rgb(0xFF30D0F0)));
    // A new shape lies on top. It has to go behind the logo to be part of what the logo stands on.
    line->zOrder(Shape::ToBack);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    // Row 57 is far below the line. It shows the page only if the white paper went and no sheet
    // came.
    EXPECT_EQ(shown.at(2, 57), night);
}

TEST(LightLogos, whitePaperGoesWithTheWhitePage)
{
    constexpr QRgb ivory = 0xFFFAF3E3;
    // The paper may be in the picture alone or also in the fill of its shape, and the page may
    // change by its own colours or by the scheme. An empty fill means nothing behind.
    const struct {
        int touches;
        drawing::Fill behind;
    } cases[] = {
        {SlideMemory::Colors, {}}, {SlideMemory::Colors, drawing::Fill::solid(rgb(white))}, {SlideMemory::Scheme, {}}};
    for (const auto& [touches, behind] : cases) {
        // A fresh deck for each case, as the one before has already been through its changes.
        DeckWithLogo shown(logoOn(Qt::white, QColor(0x1F5F6F)), white);
        shown.deck.shape(1, 1).setFill(behind);
        const drawing::PictureAtomPtr original = shown.picture().blip().blipAtom();

        ASSERT_EQ(shown.changeGround(ivory, touches), S_OK);
        EXPECT_EQ(shown.at(2, 2), ivory);
        EXPECT_EQ(shown.at(30, 30), sign);
        ASSERT_EQ(shown.changeGround(white, touches), S_OK);
        EXPECT_EQ(shown.picture().blip().blipAtom(), original);
    }
}

// The ink of this icon is no fixed colour but a reference to the accent. The scheme moves it, here
// to (24, 85, 58) on a page of (32, 72, 56), without touching the picture.
TEST(LightLogos, anIconInAnAccentIsSeenWhereThatComesCloseToThePage)
{
    constexpr QRgb green = 0xFF204838;
    QImage icon(100, 100, QImage::Format_ARGB32);
    icon.fill(Qt::transparent);
    QPainter(&icon).fillRect(20, 20, 60, 60, Qt::black);
    Deck made = deck().slide().picture(icon).at(400, 240, 100, 100);
    _Slide& slide = made.on(1);
    // Ground and accent move together, so that a single call of changeLook meets both at once.
    const auto change = [&](QRgb ground, QRgb accent) {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
        scheme.setColor(drawing::Color::Accent1, rgb(accent));
        return slide.master()->setColorScheme(scheme);
    };
    slide.setFollowMasterBackground(false);
    // Called directly, as this is only the state to start from.
    ASSERT_EQ(change(night, 0xFF40A0E0), S_OK);
    drawing::Fill picture = made.lastShape().drawing().picture();
    // A duotone maps black to its first colour and white to its second, so the black square is
    // seen in the accent.
    drawing::BlipEffect tones{drawing::BlipEffect::Kind::Duotone};
    tones.from = drawing::Color(drawing::Color::Accent1);
    tones.to = rgb(white);
    picture.mutableBlip().setEffects({tones});
    made.lastShape().drawing().setPicture(picture);

    ASSERT_EQ(changeLook({&slide}, SlideMemory::Scheme, [&] { return change(green, 0xFF18553A); }), S_OK);

    const QRgb seen = drawing::paintSlide(slide, slide.size().toSize()).pixel(450, 290);
    EXPECT_GE(drawing::contrast(seen, green), drawing::visibleContrast);
}

// Only the logo on the first slide is enlarged and tagged. The tag must be there before the ground
// changes.
TEST(LightLogos, aLargeOneOfAFormerCoverIsALogoStill)
{
    constexpr QRgb red = 0xFFB8323C;
    DeckWithLogo shown(logoOn(Qt::white, QColor(0x1F5F6F)), white);
    Shape& logo = shown.deck.shape(1, 1);
    logo.setFrame({500, 20, 400, 120});
    ASSERT_EQ(logo.tags().add(keptLogoTag, "1"), S_OK);

    ASSERT_EQ(shown.changeGround(red), S_OK);

    // The frame now begins at 500 but at still counts from 700, so -198 is 2 within the logo, on
    // its paper.
    EXPECT_EQ(shown.at(-198, 2), red);
}

// Here the white did not melt into the page, so it belongs to the picture and stays.
TEST(LightLogos, aFlagKeepsItsColoursOnTheWhiteThatStoodOutFromAnIvoryPage)
{
    constexpr QRgb blue = 0xFF0052A0, ivory = 0xFFEEF3DC;
    QImage logo = logoOn(Qt::white, QColor(blue));
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(blue));
    for (const int star : {30, 60, 80})
        painter.fillRect(star, star, 14, 14, Qt::yellow);
    painter.end();
    DeckWithLogo shown(logo, ivory);
    // The second ground follows the first on the same deck, so the flag has to survive a change
    // from a page that was already dark.
    for (const QRgb ground : {night, 0xFF202040}) {
        ASSERT_EQ(shown.changeGround(ground), S_OK);
        EXPECT_EQ(shown.at(8, 30), blue);
        // Pixel (124, 60) lies between the field, which ends at 110, and the first letter at 140.
        EXPECT_EQ(shown.at(62, 30), white);
    }
}

// The small letters are 10 wide with gaps of 10. Shown at half size, 72 falls into the first one
// and 77 into the gap beside it, be that page or sheet.
TEST(LightLogos, aGreyLineBelowTheNameIsReadAsWellAsOnWhite)
{
    constexpr QRgb grey = 0xFF6B7A74, red = 0xFFD04447;
    QImage logo = logoOn(Qt::transparent, QColor(0x2D3B36));
    QPainter painter(&logo);
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(140 + 20 * letter, 98, 10, 16, QColor(grey));
    painter.end();
    const float onWhite = drawing::contrast(grey, white);
    // What the line had on white is the measure. The dark page asks for half as much again, the
    // red one for the same.
    for (const auto& [ground, needed] : {std::pair(night, 1.5f * onWhite), std::pair(red, onWhite)}) { // thin if light
        DeckWithLogo shown(logo, white);
        ASSERT_EQ(shown.changeGround(ground), S_OK);
        EXPECT_GE(drawing::contrast(shown.at(72, 53), shown.at(77, 53)), needed) << ground;
    }
}

TEST(LightLogos, aLogoIsReadWhereverItsCoverShowsIt)
{
    constexpr QRgb teal = 0xFF00868F, grey = 0xFF6E6E6E;
    QImage logo = logoOn(Qt::transparent, QColor(teal));
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(teal));
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(140 + 20 * letter, 98, 10, 16, QColor(grey));
    painter.end();
    DeckWithLogo shown(logo, white);
    // At 120 wide the second slide shows the logo at 0.3 of its size, where these letters are 3
    // wide. The contrast is still read on the first slide.
    shown.deck.shape(2, 1).setFrame({20, 480, 120, 36});

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_GE(drawing::contrast(shown.at(72, 53), shown.at(77, 53)), drawing::contrast(grey, white));
}

// Two demands pull against each other. The ink must get lighter to be read on the page, yet stay
// far enough from the white square inside the sign.
TEST(LightLogos, aNameIsReadOnABrightPageAndTheWhiteInItsSignStillSeen)
{
    constexpr QRgb purple = 0xFF8A3560, ink = 0xFF00558C;
    QImage logo = logoOn(Qt::transparent, QColor(ink));
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(ink));
    painter.fillRect(40, 40, 40, 40, Qt::white);
    painter.end();
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(purple), S_OK);

    EXPECT_GE(drawing::contrast(shown.at(76, 30), purple), drawing::readableContrast);
    EXPECT_GE(drawing::contrast(shown.at(30, 30), shown.at(10, 30)), drawing::visibleContrast);
}

TEST(LightLogos, theGroundOnWhichALogoMeltedGoesWithThePage)
{
    constexpr QRgb navy = 0xFF00093A;
    DeckWithLogo shown(logoOn(QColor(navy), Qt::white), navy);

    // The second turn starts from a logo whose ground is already clear.
    for (const QRgb ground : {0xFF1C3D52, 0xFF47202A}) {
        ASSERT_EQ(shown.changeGround(ground), S_OK);
        EXPECT_EQ(shown.at(2, 2), ground);
        EXPECT_EQ(shown.at(76, 30), white);
    }
    // On white the clear ground would leave a white name unseen, so the navy has to come back.
    ASSERT_EQ(shown.changeGround(white), S_OK);
    EXPECT_EQ(shown.at(2, 2), navy) << "its white name needs it";
}

TEST(LightLogos, aCopyOfATurnedOneGoesWhereItsLayoutShowsItInItsFirstColours)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    CustomLayout& own = *slide.layout();
    // Copied before the logo is added, so this layout has none. A slide that moves here must bring
    // its own copy, which makes one shape more.
    CustomLayout* other = own.copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    own.shapes().addPicture(drawing::PictureAtom::fromImage(logoOn(Qt::transparent, QColor(0x1F5F6F))),
                            {700, 20, 200, 60});
    const int before = slide.shapes().count();

    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundDark1), S_OK);
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before + 1);
    ASSERT_EQ(applyThemeColorsToMaster(slide.master(), sea, BackgroundLight1), S_OK);
    // The first layout shows the logo itself. The copy must be known as the same one even though
    // its colours differ, or the slide would show two.
    ASSERT_EQ(moveTo(own, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before);
}

// One ink, two outcomes: the strip inside the orange sign stays, the same colour in the letters
// turns.
TEST(LightLogos, aSignKeepsWhatItHasInTheColourOfTheWords)
{
    constexpr QRgb words = 0xFF15346B;
    QImage logo = logoOn(Qt::transparent, QColor(words));
    QPainter(&logo).fillRect(30, 40, 60, 20, QColor(words));
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_EQ(shown.at(30, 25), words);
    EXPECT_GE(drawing::contrast(shown.at(76, 30), shown.at(-20, 30)), drawing::readableContrast);
    EXPECT_EQ(shown.at(2, 2), shown.at(-20, 30)) << "no sheet";
}

TEST(LightLogos, aLineInUnevenInkTurnsLightAllAlongAndSpecksStayFaint)
{
    constexpr QRgb words = 0xFF15346B, beside = 0xFF1E3F78, speck = 0xFFE8E8E8;
    QImage logo = logoOn(Qt::white, QColor(words));
    QPainter painter(&logo);
    // White paper over the orange sign makes room for the ring.
    painter.fillRect(0, 0, 120, 120, Qt::white);
    // The dense pattern lets the first ink through in places, so the ring mixes two close shades
    // pixel by pixel.
    for (const QBrush& ink : {QBrush(QColor(words)), QBrush(QColor(beside), Qt::Dense2Pattern)}) {
        painter.setPen(QPen(ink, 8));
        painter.drawEllipse(15, 15, 90, 90);
    }
    painter.fillRect(122, 100, 4, 4, QColor(speck));
    painter.end();
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    const QRgb page = shown.at(-20, 30);
    // The ring's stroke is centred on 15 and 105 and is 8 wide, so 14 and 104, which are 7 and 52
    // on the page, lie in its left and right side.
    for (const int side : {7, 52})
        EXPECT_GE(drawing::contrast(shown.at(side, 30), page), drawing::readableContrast) << side;
    EXPECT_LT(drawing::contrast(shown.at(61, 50), page), 1.5);
}

TEST(LightLogos, soiledWhiteBetweenLettersLeavesNoCrumbs)
{
    QImage logo = logoOn(Qt::white, QColor(0x2090D8));
    // Fills exactly the gap between the first two letters, from 164 to 200, with a white that is
    // not quite the paper's.
    QPainter(&logo).fillRect(164, 30, 36, 60, QColor(0xE0E4E8));
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_LT(drawing::contrast(shown.at(91, 30), night), 1.5);
}

TEST(LightLogos, aNameIsReadBesideASignInItsColourThatHasABrightPart)
{
    constexpr QRgb teal = 0xFF004C5C;
    QImage logo = logoOn(Qt::transparent, QColor(teal));
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(teal));
    painter.fillRect(60, 50, 50, 60, QColor(0xF7941D));
    painter.end();
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_GE(drawing::contrast(shown.at(76, 30), shown.at(-20, 30)), drawing::readableContrast);
    // The sign stands between a dark page and its own orange part. Lightened too little it sinks
    // into the page, too much and the orange is lost in it.
    EXPECT_GE(drawing::contrast(shown.at(20, 20), shown.at(-20, 30)), 2.4);
    EXPECT_GE(drawing::contrast(shown.at(45, 40), shown.at(20, 20)), 2.4);
}

TEST(LightLogos, aGreyLineIsReadBesideARoundSignInTheColourOfTheName)
{
    constexpr QRgb blue = 0xFF084F88, grey = 0xFF555555, midnight = 0xFF081028;
    QImage logo = logoOn(Qt::transparent, QColor(blue));
    QPainter painter(&logo);
    // With the usual mode a transparent fill would change nothing, and the orange sign would
    // remain below the round one.
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.fillRect(0, 0, 120, 120, Qt::transparent);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(blue));
    painter.drawEllipse(5, 5, 110, 110);
    painter.fillRect(40, 30, 40, 60, QColor(0xFFD23F));
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(140 + 20 * letter, 98, 10, 16, QColor(grey));
    painter.end();
    DeckWithLogo shown(logo, white);

    ASSERT_EQ(shown.changeGround(midnight), S_OK);

    EXPECT_GE(drawing::contrast(shown.at(72, 53), midnight), drawing::contrast(grey, white));
}

TEST(LightLogos, partsInSeveralColoursAreSeenWithoutASheet)
{
    QImage pencil(400, 120, QImage::Format_ARGB32);
    pencil.fill(Qt::transparent);
    QPainter painter(&pencil);
    painter.fillRect(10, 10, 60, 100, QColor(0x78160F));
    painter.fillRect(80, 10, 160, 100, QColor(0xF5970E));
    painter.fillRect(250, 10, 100, 100, QColor(0xF7B08F));
    painter.fillRect(270, 40, 60, 40, Qt::black);
    painter.end();
    DeckWithLogo shown(pencil, white);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_FALSE(shown.deck.shape(1, 1).fill());
    EXPECT_GE(drawing::contrast(shown.at(20, 30), shown.at(-20, 30)), 2.9);
    // Compares the black at pixel (300, 60) with the pale rim around it at (260, 60), so the black
    // may not simply be lifted until both look alike.
    EXPECT_GE(drawing::contrast(shown.at(150, 30), shown.at(130, 30)), 2.5);
}

TEST(LightLogos, aLogoInFewColoursNeedsNoSheetWhereverItStands)
{
    constexpr QRgb teal = 0xFF0B3C49;
    QImage logo = logoOn(Qt::transparent, QColor(teal));
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, QColor(teal));
    painter.fillRect(10, 50, 100, 14, Qt::white);
    painter.end();
    Deck deck = ::deck().slide();
    const Shape& picture = deck.picture(logo).at(300, 200, 400, 120).lastShape();

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    // The reference was taken before the change and sees the shape as it is now.
    EXPECT_FALSE(picture.fill());
    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    EXPECT_GE(drawing::contrast(page.pixel(450, 250), page.pixel(290, 190)), drawing::visibleContrast);
}

TEST(LightLogos, aFieldInARimThatTheGroundSwallowsNeedsNoSheet)
{
    constexpr QRgb green = 0xFF184830, red = 0xFFC8432B, gold = 0xFFD4AF37, black = 0xFF1A1A1A;
    for (const auto& [rim, ground] : {std::pair(gold, red), {black, night}}) {
        QImage arms(120, 120, QImage::Format_ARGB32);
        arms.fill(Qt::transparent);
        QPainter painter(&arms);
        painter.fillRect(10, 10, 100, 100, QColor(rim));
        painter.fillRect(18, 18, 84, 84, Qt::white);
        painter.fillRect(18, 18, 84, 30, QColor(0x9B1C2E));
        painter.end();
        DeckWithLogo shown(arms, green);

        ASSERT_EQ(shown.changeGround(ground), S_OK);

        EXPECT_FALSE(shown.deck.shape(1, 1).fill());
        // The picture of 120 by 120 is stretched to 200 by 60, so (33, 7) is about pixel (20, 14),
        // in the upper rim from 10 to 18.
        EXPECT_EQ(shown.at(33, 7), rim) << "its colours are its owner's";
    }
}

TEST(LightLogos, barsOfOneSignStayAlikeBesideANameThatTurnsDark)
{
    constexpr QRgb gold = 0xFFF5B33C;
    QImage logo = logoOn(Qt::transparent, Qt::white);
    QPainter painter(&logo);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.fillRect(0, 0, 120, 120, Qt::transparent);
    // The bars begin at 50, 30 and 10 and all end at 110. The shortest and the tallest are
    // compared below, as their size must not lead to different colours.
    for (int bar = 0; bar < 3; ++bar)
        painter.fillRect(10 + 36 * bar, 50 - 20 * bar, 28, 60 + 20 * bar, QColor(gold));
    painter.end();
    DeckWithLogo shown(logo, night);

    ASSERT_EQ(shown.changeGround(white), S_OK);

    EXPECT_EQ(shown.at(12, 45), shown.at(48, 45));
    EXPECT_GE(drawing::contrast(shown.at(76, 30), white), drawing::readableContrast);
}

// The same white fill without a frame goes with a white page. The outline makes it a framed
// picture that keeps its paper.
TEST(LightLogos, aPictureInAFrameKeepsThePaperOfItsFormerPage)
{
    DeckWithLogo shown(logoOn(Qt::transparent, Qt::black), white);
    Shape& picture = shown.deck.shape(1, 1);
    picture.setFill(drawing::Fill::solid(rgb(white)));
    drawing::Outline frame;
    frame.setFill(drawing::Fill::solid(rgb(sign)));
    picture.setLine(frame);

    ASSERT_EQ(shown.changeGround(night), S_OK);

    EXPECT_EQ(shown.at(60, 30), white);
}

TEST(LightLogos, aWhiteNameTurnsDarkOnAWhitePageAndItsSignKeepsItsHues)
{
    constexpr QRgb green = 0xFF86E0A0, orange = 0xFFF5A25C;
    QImage logo = logoOn(Qt::transparent, Qt::white);
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 50, QColor(green));
    painter.fillRect(10, 60, 100, 50, QColor(orange));
    painter.end();
    DeckWithLogo shown(logo, night);

    ASSERT_EQ(shown.changeGround(white), S_OK);

    EXPECT_GE(drawing::contrast(shown.at(76, 30), white), drawing::readableContrast);
    // Green leads red by 90 at first, and in the lower half red leads green by 83. A lead of 40
    // lets both darken but not turn grey.
    EXPECT_GT(qGreen(shown.at(30, 20)), qRed(shown.at(30, 20)) + 40);
    EXPECT_GT(qRed(shown.at(30, 40)), qGreen(shown.at(30, 40)) + 40);
}

TEST(LightLogos, aSheetIsOneOnWhichTheNameIsSeen)
{
    constexpr QRgb gold = 0xFFB08D3C, red = 0xFFD23B45;
    QImage logo = logoOn(Qt::transparent, Qt::white);
    QPainter(&logo).fillRect(10, 10, 100, 100, QColor(gold));
    Deck deck = ::deck().slide();
    deck.picture(logo).at(300, 200, 200, 60);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto turn = [&](QRgb ground) {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
            return S_OK;
        });
    };
    // The logo first meets a dark page that suits its white name, and only then the red one.
    ASSERT_EQ(turn(night), S_OK);
    ASSERT_EQ(turn(red), S_OK);

    const QImage page = drawing::paintSlide(slide, slide.size().toSize());
    // The second sample lies in the gap behind the first letter, so the name is measured against a
    // sheet if there is one and else against the page.
    EXPECT_GE(drawing::contrast(page.pixel(376, 230), page.pixel(390, 230)), drawing::visibleContrast);
}

// The widened letters end at 176 and the green strokes begin at 182. The sample at 390 covers
// pixels 180 and 181, which belong to neither.
TEST(LightLogos, aNameThatWasFaintInTheDarkIsReadOnItsSheet)
{
    const QColor name(0x3A3638);
    QImage logo = logoOn(Qt::transparent, name);
    QPainter painter(&logo);
    for (int letter = 0; letter < 4; ++letter) // more than the sign
        painter.fillRect(140 + 60 * letter, 10, 36, 100, name);
    for (int letter = 0; letter < 4; ++letter) // of a line that the other page swallows
        painter.fillRect(182 + 60 * letter, 30, 10, 60, QColor(0x305848));
    for (int stripe = 0; stripe < 10; ++stripe) // in many shades
        painter.fillRect(10 + 10 * stripe, 10, 10, 100, QColor::fromHsv(150 + 8 * stripe, 60 + 15 * stripe, 240));
    painter.end();
    Deck deck = ::deck().slide();
    deck.picture(logo).at(300, 200, 200, 60);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    // Set outside changeLook, so that black is the former page on which the name was already
    // faint.
    slide.background().item(1)->setFill(drawing::Fill::solid(rgb(0xFF000000)));
    const auto turn = [&] {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(0xFF204838)));
        return S_OK;
    };
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, turn), S_OK);

    const QImage page = drawing::paintSlide(slide, slide.size().toSize());
    EXPECT_GE(drawing::contrast(page.pixel(376, 230), page.pixel(390, 230)), drawing::readableContrast);
}

TEST(LightLogos, theSoftShadowOfASignGoesWithTheWhitePage)
{
    QImage logo = logoOn(Qt::white, QColor(0x203050));
    QPainter painter(&logo);
    // Runs from grey 176 in the middle to white at a distance of 70. The sample beside the sign is
    // 38 away, where the shadow is about 219, clearly not the white of the paper.
    QRadialGradient shadow(60, 60, 70);
    shadow.setColorAt(0, QColor(0xB0B0B0));
    shadow.setColorAt(1, Qt::white);
    painter.fillRect(0, 0, 130, 120, shadow);
    painter.fillRect(30, 30, 60, 60, QColor(sign));
    painter.end();
    DeckWithLogo made(logo, white);
    ASSERT_EQ(made.changeGround(night), S_OK);
    EXPECT_EQ(made.at(49, 30), night) << "beside it";
    EXPECT_EQ(made.at(30, 30), sign);
}

TEST(LightLogos, aBrightThingInAPhotoNeedsNoSheet)
{
    QImage photo(400, 120, QImage::Format_RGB32);
    photo.fill(white);
    QPainter painter(&photo);
    painter.setRenderHint(QPainter::Antialiasing);
    QRadialGradient light(200, 60, 100);
    light.setColorAt(0, QColor(0xFFF0C0));
    light.setColorAt(1, QColor(0xB07020));
    painter.setBrush(light);
    painter.setPen(Qt::NoPen);
    painter.drawEllipse(100, 10, 200, 100);
    painter.end();
    DeckWithLogo made(photo, white);
    ASSERT_EQ(made.changeGround(night), S_OK);
    // Pixel (108, 16) is inside the box around the ellipse but outside the ellipse itself, so it
    // is paper.
    EXPECT_EQ(made.at(54, 8), night) << "beside it";
    // The middle begins at a grey of 237. More than 200 means that the bright thing was not
    // darkened with its surroundings.
    EXPECT_GT(qGray(made.at(100, 30)), 200);
}

TEST(LightLogos, aLargeOneOnACoverTurnsAsTheSmallOneOfItsMaster)
{
    QImage logo = logoOn(Qt::white, QColor(0x0060C0));
    QPainter(&logo).fillRect(146, 45, 12, 30, Qt::white); // within a letter
    Deck made = ::deck().slide().picture(logo).at(200, 200, 400, 120);
    _Slide& slide = made.on(1);
    // The master holds the very same picture at a fifth of the size, so both uses are in play when
    // it is turned.
    slide.master()->shapes().addPicture(made.shape(1, 1).drawing().picture().blip().blipAtom(), {850, 20, 80, 24});
    // The small one stays on the master but is not painted on this slide.
    slide.setDisplayMasterShapes(false);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(drawing::Fill::solid(rgb(white)));
    const auto change = [&] { return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(night))), S_OK; };
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
    // Pixel (152, 60) is the white within the first letter. It is cut off from the paper outside
    // and still has to show the page.
    EXPECT_EQ(drawing::paintSlide(slide, slide.size().toSize()).pixel(352, 260), night);
}

// The shade rises by 1 every 5 rows, and rows 50 to 54 are exactly the colour of the letters. Were
// only that shade turned with the name, a stripe would run across the sign.
TEST(LightLogos, aSignWhoseShadesRunIntoEachOtherGetsNoStripes)
{
    constexpr int step = 12; // of 255
    constexpr QRgb wine = 0xFF4D1434, plum = 0xFF5A2A57;
    QImage logo = logoOn(Qt::transparent, QColor(0x5059C3)); // letters in one of its shades
    QPainter painter(&logo);
    for (int y = 10; y < 110; ++y)
        painter.fillRect(10, y, 100, 1, QColor(70 + y / 5, 79 + y / 5, 185 + y / 5));
    painter.end();
    DeckWithLogo shown(logo, wine);
    ASSERT_EQ(shown.changeGround(plum), S_OK);
    // Neighbouring rows differ by hardly anything at first, so a jump of 12 could only come from
    // the turning.
    for (int y = 8; y < 52; ++y)
        EXPECT_LT(std::abs(qGray(shown.at(30, y)) - qGray(shown.at(30, y + 1))), step) << y;
}

TEST(LightLogos, largeRedCornersDoNotTurnWhiteBesideAPhoto)
{
    constexpr QRgb red = 0xFFB21E23;
    QImage corners(760, 540, QImage::Format_ARGB32);
    corners.fill(Qt::transparent);
    // The picture is mostly empty. Its transparent part lies over the photo, while the red begins
    // at 840 on the page, well beyond the photo's end at 750.
    QPainter(&corners).fillRect(640, 160, 120, 200, QColor(red));
    Deck deck = ::deck().slide().picture(plainImage(Qt::yellow)).at(500, 30, 250, 250);
    deck.picture(corners).at(200, 0, 760, 540);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    EXPECT_EQ(drawing::paintSlide(deck.on(1), deck.on(1).size().toSize()).pixel(900, 250), red);
}
