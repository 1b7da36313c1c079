/*
 * Checks that shapes which lose their contrast in a change of colours get it back, and that those
 * which were quiet or unseen stay so. The tests build a small deck, take a ShapeContrasts, then
 * repaint shapes or change the page, its mapping or its theme, and hand the same snapshot to
 * keepShapesVisible. The snapshot has to come before the first repaint, since it is the one record
 * of how things looked. Results are read back from the shapes, mostly as contrasts, because the
 * exact colour chosen is left open. Ratios worked out in the comments below use the WCAG formula,
 * (L1 + 0.05) / (L2 + 0.05).
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// One slide holds several cases at once, placed so that they don't disturb each other: things
// straight on the ground, an oval on a panel, a figure on a diamond, a card with words and a
// see-through veil.
TEST(VisibleShapes, whatSankIntoItsGroundComesUpAgain)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(white).lastShape();
    // The line has no fill to be seen by, so its outline carries the colour: it is read, altered
    // and set back.
    Shape& stroke = *slide.shapes().addLine(100, 50, 300, 50);
    drawing::Outline line = stroke.line();
    line.setFill(Fill::solid(white));
    stroke.setLine(line);
    Shape& card = made.shape().at(400, 20, 300, 200).fill(white).text("Words on a card").lastShape();
    Shape& panel = made.shape().at(0, 280, 380, 260).fill(Color::fromRgb(0xFF94857B)).lastShape();
    Shape& oval = made.shape().at(20, 300, 150, 100).fill(Color::fromRgb(0xFFFFC000)).lastShape();
    // The veil has the very colour of the ground, so that it counts as see-through paint of the
    // page and not as a card.
    Color clear = Color::fromRgb(0xFF101830);
    clear.setTransparency(0.3);
    Shape& veil = made.shape().at(400, 300, 400, 200).fill(clear).lastShape();
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    made.shape().at(800, 20, 100, 100).fill(Color::fromRgb(0xFFEFDF00));
    Shape& diamond = made.lastShape();
    // It spans 830 to 870 by 50 to 90, wholly inside the diamond (800 to 900 by 20 to 120), so the
    // diamond is its ground and not the page.
    Shape& people = made.shape().at(830, 50, 40, 40).fill(Color::fromRgb(0xFF2B2B33)).lastShape();
    Shape& chalk = made.shape().at(-20, 150, 60, 8).fill(white).lastShape(); // on no card
    // Without outlines these can be seen by their fills alone; a border that still stood out would
    // hide a failure.
    for (Shape* shape : {&icon, &oval, &people, &chalk})
        shape->setLine(none);
    const ShapeContrasts before(slide);

    // The page turns white below an icon and a stroke that are still white, and panel and oval get
    // one and the same accent. Nothing is done to card and veil, so what happens to them comes
    // from the call alone.
    night.setFill(Fill::solid(white));
    for (Shape* shape : {&panel, &oval})
        shape->setFill(Fill::solid(accent(1)));
    diamond.setFill(Fill::solid(Color::fromRgb(0xFFD33C47)));
    // On the diamond's new red this orange reaches only about 1.08, though the two differ in hue.
    people.setFill(Fill::solid(Color::fromRgb(0xFFC65A11)));
    // About 1.36 on white: not quite gone, but far from the white on near black that it was, so it
    // must be raised as well.
    chalk.setFill(Fill::solid(Color::fromRgb(0xFFDDDDDD)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The ground is white by now, so white is what to measure against. Colours may come back as
    // theme colours and need the interpreter to become RGB.
    const auto contrast = [&](const Color& color) { return drawing::contrast(color.toRgb(theme), 0xFFFFFFFF); };
    EXPECT_GT(contrast(icon.fill().color()), 7);
    EXPECT_GT(contrast(stroke.line().fill()->color()), 7);
    EXPECT_GT(contrast(chalk.fill().color()), 7) << "grey on white was a faint rest";
    EXPECT_GT(drawing::contrast(people.fill().color().toRgb(theme), 0xFFD33C47), 3);
    EXPECT_NE(oval.fill(), panel.fill());
    // The card has sunk into the white page, too, but its words still mark it, so it must be left
    // alone.
    EXPECT_EQ(card.fill().color(), white);
    // The mask drops the alpha, which isn't full at a transparency of 0.3; the next check looks at
    // that by itself.
    EXPECT_EQ(veil.fill().color().toRgb(theme) & RGB_MASK, 0xFFFFFFu);
    EXPECT_NEAR(veil.fill().transparency(), 0.3, 1e-3);
}

// Orange and red differ in hue but hardly in lightness: 0xFFC6521A on this red comes to about
// 1.04, so the small dash needs another colour to pass 1.6.
TEST(VisibleShapes, anOrangeDashIsNotDullOnARedPage)
{
    constexpr QRgb red = 0xFFD23B47;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& dash = made.shape().at(40, 120, 52, 7).fill(Color::fromRgb(0xFFED7D31)).lastShape();
    const ShapeContrasts before(slide);

    // The slide leaves its master's ground first, so that the red is painted on a ground of its
    // own.
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(red)));
    dash.setFill(Fill::solid(Color::fromRgb(0xFFC6521A)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    EXPECT_GT(drawing::contrast(dash.fill().color().toRgb(slide.themeAgent().interpreter()), red), 1.6);
}

// The opposite of raising what has sunk: the white icon on white was unseen before, and the accent
// given to it would suddenly bring it to light on the dark page. The card was pale and has to
// become a pale tint of its new accent.
TEST(VisibleShapes, forgottenIconsStayUnseenAndPaleGroundsPale)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = made.shape().at(0, 0, 960, 540).fill(white).lastShape();
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(white).lastShape();
    Shape& card = made.shape().at(400, 20, 300, 200).fill(Color::fromRgb(0xFFBBE0E3)).lastShape();
    // An outline would let the white icon be seen before the change, and then it would no longer
    // be a forgotten one.
    for (Shape* shape : {&page, &icon, &card})
        shape->lineFormat().setVisible(false);
    const ShapeContrasts before(slide);

    page.setFill(Fill::solid(Color::fromRgb(0xFF101830)));
    icon.setFill(Fill::solid(accent(1)));
    card.setFill(Fill::solid(accent(2)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Below 1.05 the icon is practically in the colour of the page again.
    EXPECT_LT(drawing::contrast(icon.fill().color().toRgb(theme), page.fill().color().toRgb(theme)), 1.05);
    // The card keeps the accent it was given; only its brightness may be raised. The bound on its
    // chroma then makes sure that the tint is a quiet one.
    EXPECT_EQ(card.fill().color().getScheme(), Color::Accent2);
    EXPECT_GT(card.fill().color().brightness(), 0.5);
    EXPECT_LT(chromaOf(card.fill().color().toRgb(theme)), 70) << "an orange that doesn't glare";
}

// The photo below it isn't needed here.
TEST(VisibleShapes, aDarkVeilOverTheSlideStaysDarkOnADarkPage)
{
    // No fill is repainted here. The veil's colour is a theme colour, so the change of mapping
    // alone gives it another value.
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Color dark(Color::Text2);
    dark.setTransparency(0.3);
    Shape& veil = made.shape().at(0, 0, 960, 540).fill(dark).lastShape();
    const ShapeContrasts before(slide);
    // From here on Text2 is looked up by the dark mapping, where texts are light: left as it is,
    // the veil would turn into a pale sheet over the whole slide.
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_LT(qGray(veil.fill().color().toRgb(slide.themeAgent().interpreter())), 128);
    EXPECT_NEAR(veil.fill().transparency(), 0.3, 1e-3);
}

// The same half-transparent white on a title is tried in three settings. Where the layout has it
// as well, or where it lies on a picture, it may become white on the white page; where it belongs
// to this text alone on a plain ground, it has to stay apart from the page.
TEST(VisibleShapes, aVeilOfTheDesignGoesWithItsGround)
{
    enum Veil { OfAllTexts, OnPicture, OfThisText };
    QImage sky(8, 8, QImage::Format_RGB32);
    sky.fill(0xFFEAF4F5);
    for (const Veil veil : {OfAllTexts, OnPicture, OfThisText}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        Color white = Color::fromRgb(0xFFFFFFFF);
        white.setTransparency(0.5);
        title.setFill(Fill::solid(white));
        // Only in this case do title and layout share the fill, which tells a veil of the design
        // from one given to a single text.
        if (veil == OfAllTexts)
            title.placeholderSource()->setFill(title.fill());
        Shape& page = *made.on(1).master()->background().item(1);
        // Picture and plain fill show the same colour, so only the kind of ground differs between
        // the cases.
        page.setFill(veil == OnPicture ? Fill::picture(drawing::PictureAtom::fromImage(sky))
                                       : Fill::solid(Color::fromRgb(sky.pixel(0, 0))));
        const ShapeContrasts before(made.on(1));
        page.setFill(Fill::solid(Color(Color::Background1)));
        // The layout loses its fill while the title keeps a copy of its own. That the veil came
        // from the design can now be known from the snapshot alone.
        title.placeholderSource()->setFill(Fill(drawing::FillType::None));

        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

        // Full alpha is put in, as the half-transparent colour would otherwise never equal
        // 0xFFFFFFFF.
        const QRgb card = title.fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000;
        // Two truth values are compared, so a white card fails the case OfThisText just as a
        // tinted one fails the other two.
        EXPECT_EQ(card == 0xFFFFFFFF, veil != OfThisText) << std::hex << card;
    }
}

// The veil covers 80 to 580 by 80 to 480 and the photo only 100 to 400 both ways, so it lies on
// the page as well. As it had the page's black, it must take the new green; left black, it would
// show as a box around the photo.
TEST(VisibleShapes, aVeilOverPhotosGoesWithThePageInWhoseColourItWas)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const auto paint = [&](QRgb page) {
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
    };
    paint(0xFF000000);
    made.picture(plainImage(QColor(0x90, 0x80, 0x60))).at(100, 100, 300, 300);
    Color dark = Color::fromRgb(0xFF000000);
    dark.setTransparency(0.1f);
    Shape& veil = made.shape().at(80, 80, 500, 400).fill(dark).lastShape();
    const ShapeContrasts before(slide);
    constexpr QRgb green = 0xFF23483D;
    paint(green);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(veil.fill().color().toRgb() | 0xFF000000, green);
    EXPECT_NEAR(veil.fill().transparency(), 0.1, 1e-3);
}

// Here the page turns from black to white, not to another dark colour. Following it would lay
// white over the photo, so the veil must come out unchanged. It covers the right half, 480 to 960,
// of a photo that fills the slide.
TEST(VisibleShapes, aDarkVeilOverAPhotoIsNoFogOnALightPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF000000)));
    made.picture(plainImage(Qt::darkGray)).at(0, 0, 960, 540);
    Color dark = Color::fromRgb(0xFF000000);
    dark.setTransparency(0.3);
    const Shape& veil = made.shape().at(480, 0, 480, 540).fill(dark).lastShape();
    const ShapeContrasts before(slide);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(veil.fill().color(), dark);
}

// The first stop is a theme colour and turns dark with the mapping, while 0xFFE0E0E0 is fixed and
// would stay at a grey of 224. Both must end below 80, or a faint plate would become a bright one.
TEST(VisibleShapes, aPaleGradientStaysAFaintOneWhereItsPageTurnsDark)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& plate = made.shape().at(100, 100, 500, 200).fill(accent(1)).lastShape();
    plate.lineFormat().setVisible(false);
    plate.setFill(Fill::gradient({{Color(Color::Background1), 0}, {Color::fromRgb(0xFFE0E0E0), 1}}));
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const Fill now = plate.fill();
    // Asserted first, since the loop below would pass on an empty list without checking anything.
    ASSERT_EQ(now.stops().size(), 2);
    for (const drawing::GradientStop& stop : now.stops())
        EXPECT_LT(qGray(stop.color.toRgb(slide.themeAgent().interpreter())), 80);
}

// A grey made of the theme's white, in a theme whose white is a little blue.
TEST(VisibleShapes, greyDoesntTurnIntoAStrongColour)
{
    // The danger lies in near white: 0xFFF5F7FC has blue only 7 above red, yet a saturation of
    // 7/13, about 0.54, in HSL. Halving its lightness there spreads the two channels by about 134,
    // a plain blue, and the test allows less than 96.
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Color grey(Color::Light1);
    grey.setBrightness(-0.5);
    Shape& icon = made.shape().at(20, 20, 60, 60).fill(grey).lastShape();
    icon.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    drawing::ThemeColorScheme night = slide.colorScheme();
    // Entry 0 is the dark colour and entry 1 the light one. With the dark mapping the page takes
    // entry 0, hence the last contrast is measured against 0xFF0F172E.
    night.setColor(0, Color::fromRgb(0xFF0F172E));
    night.setColor(1, Color::fromRgb(0xFFF5F7FC));
    ASSERT_EQ(slide.setColorScheme(night), S_OK);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = icon.fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_LT(qBlue(now) - qRed(now), 96);
    EXPECT_GT(drawing::contrast(now, 0xFF0F172E), 4.5);
}

// The bar stood at about 1.4 on white. Left alone it would reach nearly 15 on black, so the call
// has to dim it, but not so far that it is lost: between 2 and 7.
TEST(VisibleShapes, aPaleGreyBarIsSeenOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& bar = made.shape().at(100, 200, 50, 200).fill(Color::fromRgb(0xFFD9D9D9)).lastShape();
    bar.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = bar.fill().color().toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
    EXPECT_GE(drawing::contrast(now, 0xFF000000), 2);
    EXPECT_LT(drawing::contrast(now, 0xFF000000), 7) << "it was the quiet one";
}

// What is lost here is the difference between the squares, not that to the page: all four get one
// accent. Those that were alike must end alike, and the two kinds must differ again.
TEST(VisibleShapes, equalThingsInTwoColoursStayApart)
{
    Deck made = deck().slide();
    std::vector<Shape*> squares;
    for (int i = 0; i < 4; ++i) {
        made.shape().at(20 + 40 * i, 20, 30, 30).fill(Color::fromRgb(i % 2 == 0 ? 0xFF2080C0 : 0xFFFF99CC));
        // The addresses are kept while more shapes are added, so the test needs shapes that stay
        // where they are.
        squares.push_back(&made.lastShape());
    }
    const ShapeContrasts before(made.on(1));
    for (Shape* square : squares)
        square->setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(squares[0]->fill(), squares[2]->fill());
    EXPECT_EQ(squares[1]->fill(), squares[3]->fill());
    EXPECT_NE(squares[0]->fill(), squares[1]->fill());
}

// Wine stands at about 14 to white and the new sky blue at about 2. A band nearly as wide as the
// slide, or one on a layout, must be dark again; a smaller box on a slide may keep the light
// colour.
TEST(VisibleShapes, bandsOfAPageDontGlareWhereTheyWereDark)
{
    constexpr QRgb wine = 0xFF4D1434, sky = 0xFF46C2EC;
    // The first row names std::tuple, and the type of the braced rows follows from it. The title
    // is a plain char pointer there, so an empty one is told by its first character.
    for (const auto& [isOfLayout, width, title, staysDark] : {std::tuple(false, 900, "", true),
                                                              {false, 900, "Estimates", true},
                                                              {false, 360, "", false}, // a box of a drawing may shine
                                                              {true, 360, "", true}}) {
        Deck made = deck().slide();
        // The cast gives both branches the common base; a slide and a layout wouldn't convert to
        // each other.
        SlideBase& page = isOfLayout ? static_cast<SlideBase&>(*made.on(1).layout()) : made.on(1);
        Shape& band = *page.shapes().addShape("rect", 30, 40, width, 110);
        band.setFill(Fill::solid(Color::fromRgb(wine)));
        band.lineFormat().setVisible(false);
        if (*title) {
            TextRange words = made.textBox(title).at(60, 60, 300, 50).lastShape().textFrame().textRange();
            words.font().setSize(32);
            words.font().setColor(Color::fromRgb(0xFFFFFFFF));
        }
        const ShapeContrasts before(page);
        band.setFill(Fill::solid(Color::fromRgb(sky)));
        page.setColorMapping(drawing::SchemeColorMapping::dark());
        ASSERT_EQ(keepShapesVisible(page, before), S_OK);
        // An equality, not a bound: the third row fails if its box is darkened for no reason.
        EXPECT_EQ(drawing::contrast(band.fill().color().toRgb(), 0xFFFFFFFF) > 4.5, staysDark) << width;
    }
}

// White reaches about 5.7 on the teal but only about 3 on the coral, so the panel has to become
// darker even though it holds no words here. Darkening can make a colour stronger, so the last
// check keeps its chroma at or below that of the coral.
TEST(VisibleShapes, aPanelInACoralIsNoGlaringRedBelowWhiteWords)
{
    constexpr QRgb teal = 0xFF107082, coral = 0xFFEF6F61;
    Deck made = deck().slide();
    Shape& panel = made.shape().at(16, 110, 500, 326).fill(Color::fromRgb(teal)).lastShape();
    const ShapeContrasts before(made.on(1));
    panel.setFill(Fill::solid(Color::fromRgb(coral)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const QRgb now = panel.fill().color().toRgb();
    EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), drawing::readableContrast);
    EXPECT_LE(chromaOf(now), chromaOf(coral));
}

// The pale green stood at about 1.55 on white. The new blue would reach about 10 on black, so it
// must be brought down to between 1.3 and 2, as quiet as the panel was.
TEST(VisibleShapes, aPalePanelWithItsOwnWordsIsAsCalmOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& panel =
        made.shape().at(480, 120, 420, 380).fill(Color::fromRgb(0xFFC4D79B)).text("What to bring").lastShape();
    const ShapeContrasts before(slide);
    panel.setFill(Fill::solid(Color::fromRgb(0xFF46C2EC)));
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const float contrast = drawing::contrast(panel.fill().color().toRgb(), 0xFF000000);
    EXPECT_GT(contrast, 1.3);
    EXPECT_LT(contrast, 2);
}

// The channels of the two former grounds lie 45 and 60 apart, but in the new blue 145 (255 - 110).
// Over a whole slide that would shout, so the blue has to be muted.
TEST(VisibleShapes, theGroundOfASlideStaysQuiet)
{
    constexpr int hardlyLouder = 25; // between the channels
    for (const QRgb former : {0xFFC4BD97, 0xFFC4D79B}) {
        Deck made = deck().slide();
        Shape& page = *made.on(1).background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(former)));
        const ShapeContrasts before(made.on(1));
        page.setFill(Fill::solid(Color::fromRgb(0xFF6E9FFF)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = page.fill().color().toRgb();
        EXPECT_LT(qBlue(now) - qRed(now), chromaOf(former) + hardlyLouder);
        // Muted but not replaced: the ground must still be a blue, so grey is no way out.
        EXPECT_GT(qBlue(now), qRed(now));
    }
}

// Only the sheet is repainted. The gradient's first stop was in the sheet's colour and must match
// the new one exactly, or an edge would show where the shadow ends; the grey stop never belonged
// to the ground and stays.
TEST(VisibleShapes, aShadowGoesOnEndingInItsPage)
{
    const Color white = Color::fromRgb(0xFFF9F9F9), grey = Color::fromRgb(0xFF999999);
    Deck made = deck().slide();
    Shape& sheet = made.shape().at(0, 60, 960, 480).fill(white).lastShape();
    Shape& shadow = made.shape().at(0, 60, 960, 12).lastShape();
    shadow.setFill(Fill::gradient({{white, 0}, {grey, 1}}));
    const ShapeContrasts before(made.on(1));

    sheet.setFill(Fill::solid(Color::fromRgb(0xFFE6E0F0)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    EXPECT_EQ(shadow.fill().stops().first().color.toRgb(), 0xFFE6E0F0);
    EXPECT_EQ(shadow.fill().stops().last().color, grey);
}

// Two grounds count here: the dot at 800 to 830 by 15 to 45 lies on the band, the panel on the
// page. The dot has to be white again, though it was given a dark colour that could be told from
// the band.
TEST(VisibleShapes, whatIsLightOnABandStaysLightAndAPanelOfADarkPageIsQuietOnALightOne)
{
    Deck made = deck().slide();
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF303030)).lastShape();
    Color thin = Color::fromRgb(0xFF7F7F7F);
    thin.setTransparency(0.5);
    Shape& panel = made.shape().at(40, 120, 800, 300).fill(thin).lastShape();
    Shape& band = made.shape().at(0, 0, 960, 60).fill(Color::fromRgb(0xFF2E5A74)).lastShape();
    Shape& dot = made.shape().at(800, 15, 30, 30).fill(Color(Color::Background1)).lastShape();
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    for (Shape* shape : {&night, &panel, &band, &dot})
        shape->setLine(none);
    const ShapeContrasts before(made.on(1));

    night.setFill(Fill::solid(Color(Color::Background1)));
    band.setFill(Fill::solid(Color::fromRgb(0xFF107597)));
    dot.setFill(Fill::solid(Color::fromRgb(0xFF0F172A)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_EQ(dot.fill().color().toRgb(theme), 0xFFFFFFFF);
    // A see-through fill has to be mixed with the page before it can be measured. Left as it was,
    // the grey would mix with white to about 191 and reach 1.84, too loud for the bound.
    EXPECT_LT(drawing::contrast(drawing::blended(panel.fill().color().toRgb(theme), 0xFFFFFFFF), 0xFFFFFFFF), 1.3f);
}

// The cab is the theme's page colour, darkened by 15 percent. With the dark mapping that starts
// from black, and black made darker is still black, so the cab would vanish while its neighbour
// stays.
TEST(VisibleShapes, aPalePartOfADrawingGoesOnBeingSeenWithTheOthers)
{
    Deck made = deck().slide();
    pugi::xml_document outline;
    // The prefixes need no namespace declarations, as pugixml doesn't resolve them. The path is a
    // square of 2 by 2 units.
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='2' h='2'><a:moveTo><a:pt x='0' y='0'/></a:moveTo>"
                        "<a:lnTo><a:pt x='2' y='0'/></a:lnTo><a:lnTo><a:pt x='2' y='2'/></a:lnTo><a:lnTo>"
                        "<a:pt x='0' y='2'/></a:lnTo><a:close/></a:path></a:pathLst></a:custGeom></p:spPr>");
    Color pale(Color::Background1);
    pale.setBrightness(-0.15);
    Shape& cab = made.shape().at(100, 200, 120, 160).fill(pale).lastShape();
    Shape& load = made.shape().at(220, 200, 200, 160).fill(accent(1)).lastShape();
    for (Shape* part : {&cab, &load}) {
        part->drawing().setGeometry(drawing::Geometry2D::readFrom(outline.first_child()));
        part->lineFormat().setVisible(false);
    }
    // The two touch at x = 220 and are grouped before the snapshot, so they are known as parts of
    // one drawing.
    ASSERT_TRUE(ShapeRange({&cab, &load}).group());
    const ShapeContrasts before(made.on(1));
    made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GE(drawing::contrast(cab.fill().color().toRgb(theme), Color(Color::Background1).toRgb(theme)), 1.35);
}

// The chord lies on a disc of the same size, so the disc is its ground. A colour darker than the
// sky blue could stand out as well, but would turn the moon inside out; the lit part must stay
// above the disc's grey value of 157.
TEST(VisibleShapes, theLitHalfOfAMoonStaysTheLighterOne)
{
    constexpr QRgb moon = 0xFFF3EBD0, night = 0xFF232B50, sky = 0xFF47C0EE, paleSky = 0xFFDAF3FB;
    Deck made = deck().slide().theme("dark");
    made.on(1).shapes().addShape("ellipse", 100, 100, 120, 120)->setFill(Fill::solid(Color::fromRgb(night)));
    Shape& lit = *made.on(1).shapes().addShape("chord", 100, 100, 120, 120);
    lit.setFill(Fill::solid(Color::fromRgb(moon)));
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    lit.setLine(none);
    const ShapeContrasts before(made.on(1));
    made.shape(1, 1).setFill(Fill::solid(Color::fromRgb(sky)));
    lit.setFill(Fill::solid(Color::fromRgb(paleSky)));

    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    EXPECT_GT(qGray(lit.fill().color().toRgb(made.on(1).themeAgent().interpreter())), qGray(sky));
}

// The snow is just the tip of the mountain: 67 below the peak the slopes are 420 * 67 / 350, about
// 80, apart, which is its width. Its ground is thus the mountain, whose fixed colour doesn't
// change, and the dark page gives no reason to repaint it.
TEST(VisibleShapes, snowOnAMountainStaysWhiteInTheNight)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const Fill slopes = Fill::solid(Color::fromRgb(0xFF9FC5CC));
    drawing::Outline none, edge;
    none.setFill(Fill(drawing::FillType::None));
    edge.setFill(slopes);
    Shape& mountain = *slide.shapes().addShape("triangle", 470, 110, 420, 350);
    mountain.setFill(slopes);
    mountain.setLine(none);
    Shape& snow = *slide.shapes().addShape("triangle", 640, 110, 80, 67);
    snow.setFill(Fill::solid(white));
    snow.setLine(edge);
    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(snow.fill().color(), white);
}

// The disc is shifted by 12 and 8 against the white round and leaves a crescent of it. It works
// only while the disc is in exactly the ground's colour, so a mere likeness wouldn't do; its
// outline, by contrast, must be seen.
TEST(VisibleShapes, aDiscInTheColourOfTheGroundGoesOnCuttingACrescent)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const Color dark(Color::Text1);
    const Shape& ground = made.shape().at(0, 0, 960, 540).fill(dark).lastShape();
    made.shape().at(70, 80, 374, 374).fill(Color::fromRgb(0xFFFFFFFF));
    Shape& disc = made.shape().at(58, 72, 374, 374).fill(dark).lastShape();
    for (Shape* round : {&made.shape(1, 2), &disc})
        round->drawing().setGeometry(drawing::Geometry2D("ellipse"));
    drawing::Outline edge;
    edge.setFill(Fill::solid(Color(Color::Background1)));
    disc.setLine(edge);
    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Read after the call, because the ground is a text colour: the mapping changes it, and the
    // call may do so, too.
    const QRgb night = ground.fill().color().toRgb(theme);
    EXPECT_EQ(disc.fill().color().toRgb(theme), night);
    EXPECT_GE(drawing::contrast(disc.line().fill()->color().toRgb(theme), night), 3);
}

// The frame's fill couldn't be seen on the white page. Left white on red it would become a bright
// pane, so it has to take the page's new colour exactly.
TEST(VisibleShapes, aFrameInTheColourOfItsPageIsNoPaneOnAStrongOne)
{
    constexpr QRgb red = 0xFFD23B47;
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const Shape& frame = made.shape().at(480, 60, 400, 420).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const ShapeContrasts before(slide);
    page.setFill(Fill::solid(Color::fromRgb(red)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(frame.fill().color().toRgb(), page.fill().color().toRgb());
}

// The label reaches from 88 to 118 and the line from 98 to 113, so the label hides a piece of it
// and looks like a gap. It must go on matching the page, not stay a white card.
TEST(VisibleShapes, aLabelInTheGapOfALineIsNoCardOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& line = made.shape().at(0, 98, 960, 15).fill(Color::fromRgb(0xFFE0823D)).lastShape();
    Shape& label = made.textBox("On the road").at(700, 88, 170, 30).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    for (Shape* box : {&line, &label})
        box->lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    EXPECT_EQ(label.fill().color().toRgb(theme), Color(Color::Background1).toRgb(theme));
}

// The photo ends at 920, with a black margin beside it. A label from 640 ends at 940 and runs into
// that margin, so it has to follow the page; one from 600 ends at 900, lies on the photo alone and
// must stay black.
TEST(VisibleShapes, aBlackLabelOnAPhotoGoesOnFromTheMarginBesideIt)
{
    const Color black = Color::fromRgb(0xFF000000);
    for (const bool reachesMargin : {true, false}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkYellow)).at(40, 0, 880, 540);
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(black));
        Shape& label = made.textBox("Leaf 61").at(reachesMargin ? 640 : 600, 490, 300, 30).fill(black).lastShape();
        label.lineFormat().setVisible(false);
        const ShapeContrasts before(slide);
        // The slide gives up its black ground for that of its master, and the margin changes while
        // label and photo don't.
        slide.setFollowMasterBackground(true);
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        EXPECT_EQ(label.fill().color() == black, !reachesMargin);
    }
}

// The bars are 0.4 apart, so the upper one lies almost wholly on its twin. Measured against that,
// all its colours would seem to have sunk, though it fades into the page as before; both must stay
// equal and keep their cyan end.
TEST(VisibleShapes, aGradientThatLiesOnItsCopyKeepsItsColours)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    const Color black = Color::fromRgb(0xFF000000), cyan = Color::fromRgb(0xFF00FFFF);
    slide.background().item(1)->setFill(Fill::solid(black));
    std::vector<Shape*> bars;
    for (const float left : {40.F, 40.4F})
        bars.push_back(&made.shape().at(left, 20, 700, 5).lastShape());
    // Page and first stop are painted together, so after the second call the gradient already fits
    // its new page and needs no repair.
    const auto paint = [&](const Color& page) {
        slide.background().item(1)->setFill(Fill::solid(page));
        for (Shape* bar : bars)
            bar->setFill(Fill::gradient({{page, 0}, {cyan, 1}}, drawing::PositiveFixedAngle::fromDegrees(0)));
    };
    paint(black);
    const ShapeContrasts before(slide);
    paint(Color::fromRgb(0xFF003B65));
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(bars[0]->fill(), bars[1]->fill());
    EXPECT_EQ(bars[0]->fill().stops().back().color, cyan);
}

// Fill and line are the same fixed black, and both are lost on the dark page. They must get one
// new colour together; two different ones would draw a border around what was a plain figure.
TEST(VisibleShapes, aFigureWithALineInItsOwnInkStaysOne)
{
    const Fill black = Fill::solid(Color::fromRgb(0xFF000000));
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& half = made.shape().at(100, 100, 20, 20).fill(black.color()).lastShape();
    half.drawing().setGeometry(drawing::Geometry2D("pie"));
    drawing::Outline line;
    line.setFill(black);
    half.setLine(line);
    const ShapeContrasts before(slide);

    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_NE(half.fill(), black);
    EXPECT_EQ(half.line().fill(), half.fill());
}

// The photo doesn't change with the mapping, but the sign is in the page's colour and turns dark.
// Black on this photo reaches only about 1.56, so the sign must not follow the page.
TEST(VisibleShapes, aWhiteSignOnAPhotoDoesntSinkIntoItWithTheDarkPage)
{
    constexpr QRgb photo = 0xFF24303C;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    made.picture(plainImage(QColor(photo))).at(100, 100, 600, 300);
    Color white = Color(Color::Background1);
    white.setTransparency(0.1f);
    Shape& sign = made.shape().at(300, 200, 50, 50).fill(white).lastShape();
    sign.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_GT(drawing::contrast(sign.fill().color().toRgb(slide.themeAgent().interpreter()), photo), 3);
}

// The blade is only 8 wide and its pale fill was faint on white, so the outline is what shows it,
// at about 5.3. The new edge comes to about 2.4 on the night blue, just short of the 2.5 asked
// for, and has to be raised.
TEST(VisibleShapes, aThinDrawingOnWhiteIsSeenByItsLinesInTheDark)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    Shape& blade = made.shape().at(300, 100, 8, 150).lastShape();
    blade.drawing().setGeometry(drawing::Geometry2D("triangle"));
    // Sets page, fill and edge at once, so that the states before and after differ in nothing but
    // these colours and the mapping.
    const auto paint = [&](QRgb page, QRgb fill, QRgb edge) {
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
        blade.setFill(Fill::solid(Color::fromRgb(fill)));
        drawing::Outline line = blade.line();
        line.setFill(Fill::solid(Color::fromRgb(edge)));
        blade.setLine(line);
    };
    constexpr QRgb night = 0xFF0F1830;
    paint(0xFFFFFFFF, 0xFFE6EEF1, 0xFF5F6E78);
    const ShapeContrasts before(slide);
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    paint(night, 0xFF1B2748, 0xFF46557F);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_GE(drawing::contrast(blade.line().fill()->color().toRgb(slide.themeAgent().interpreter()), night), 2.5f);
}
