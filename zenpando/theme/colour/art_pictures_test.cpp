/*
 * Checks through whole theme changes which pictures on masters and layouts take the hue of the
 * first accent, and which keep their pixels. The helpers paint pictures that sit close to the
 * border between the two: one hue or several, few shades or many, broad areas or thin lines. Tests
 * put them on a master or a layout, apply a scheme, and then either compare digests with the one
 * taken before or measure the painted page.
 */
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/template/slide/template_slide.h"

#include <QPainter>

namespace
{

// Their hues are about 103 and 102 degrees, so the two together still count as one hue.
constexpr QRgb green = 0xFF4E9A30, lightGreen = 0xFFA2D68C;

QImage hills(int width, int height)
{
    QImage picture(width, height, QImage::Format_ARGB32);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.fillRect(0, height / 3, width, height, QColor(lightGreen));
    // The rectangles reach past the lower edge and are clipped. At a height of 90 the rows from 30
    // on are light green, those from 60 on green and the rest transparent, so the foot of the page
    // shows green.
    painter.fillRect(0, 2 * height / 3, width, height, QColor(green));
    return picture;
}

QImage meadowInTheSun(int width, int height) // each blade in its own green
{
    QImage picture(width, height, QImage::Format_ARGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y, qRgb(0, 80 + (x * 37 + y * 91 + x * y) % 170, 0));
    return picture;
}

QImage twoSides(int width, int height)
{
    QImage picture = hills(width, height);
    // The left half becomes red of hue 0, far from the green that is left on the right. The
    // temporary painter ends with the statement, before the picture is returned.
    QPainter(&picture).fillRect(0, 0, width / 2, height, QColor(0xD02020));
    return picture;
}

QImage hillsInTheEvening(int width, int height)
{
    QImage picture = hills(width, height);
    // The orange has a hue of about 37 and takes one fifteenth of the width, 60 of 900, so a small
    // part in another hue is put to the test.
    QPainter(&picture).fillRect(10, 0, width / 15, height, QColor(0xF0A020)); // a sun
    return picture;
}

QImage tape(int width, int height)
{
    constexpr int stripe = 40;
    QImage picture(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y, (x + y) / stripe % 2 == 0 ? 0xFFFFC400 : 0xFF1F2328);
    return picture;
}

QImage linesThatCross(int width, int height)
{
    constexpr int thick = 18, apart = 30;
    QImage picture(width, height, QImage::Format_ARGB32);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    // Smooth edges add many half transparent pixels along the thin lines, which must not be taken
    // for further colours.
    painter.setRenderHint(QPainter::Antialiasing);
    for (const auto& [color, down] : {std::pair(green, 0), std::pair(lightGreen, apart)}) {
        painter.setPen(QPen(QColor(color), thick));
        painter.drawLine(0, height + down - width / 2, width, height + down);
    }
    // The pen is still the light green one of the last round, so the crossing line brings no third
    // colour.
    painter.drawLine(width / 3, height, width, height / 3);
    return picture;
}

QImage nightSky(int width, int height) // from violet to blue
{
    QImage picture(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixelColor(x, y, QColor::fromHsv(295 - 80 * y / height, 220, 110));
    return picture;
}

int hueAtFoot(const Deck& deck)
{
    const QImage page = deck.painted(1);
    // The point lies 5 from the right and 3 from the foot, inside the bars that the tests put
    // there.
    return page.pixelColor(page.width() - 5, page.height() - 3).hslHue();
}

} // namespace

TEST(ArtPictures, hillsAlongTheFootTakeTheHueOfEachThemeAndComeBack)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    const QVector<QColor> first = BEAUTIFYDOCUMENT::themeColorsOfModel(&master);
    const QSizeF page = master.size();
    const Shape& art = *master.shapes().addPicture(drawing::PictureAtom::fromImage(hills(900, 90)),
                                                   {0, page.height() - 60, page.width(), 60});
    const QByteArray own = art.drawing().picture().blip().blipAtom()->digest();
    // Going back to sea after wine shows that each tint starts from the original, as a tint of a
    // tint could drift.
    for (const QVector<QColor>& scheme : {sea, wine, sea}) {
        ASSERT_EQ(applyThemeColorsToMaster(&master, scheme, BackgroundLight1), S_OK);
        EXPECT_NEAR(hueAtFoot(deck), scheme[drawing::Color::Accent1].hslHue(), 4);
        const QImage seen = deck.painted(1);
        // The hue changes but the grey value has to stay that of the green in the picture.
        EXPECT_NEAR(qGray(seen.pixel(5, seen.height() - 3)), qGray(green), 4);
    }
    ASSERT_EQ(applyThemeColorsToMaster(&master, first, BackgroundLight1), S_OK);
    // The theme's first colours bring back the very same picture, not one that merely looks like
    // it.
    EXPECT_EQ(art.drawing().picture().blip().blipAtom()->digest(), own);
}

TEST(ArtPictures, stripesAndLinesTakeTheHueOfAThemeHoweverNarrowTheyAre)
{
    for (const QImage& picture : {tape(2000, 120), linesThatCross(1920, 1080)}) {
        const Deck deck = ::deck().slide();
        _Master& master = *deck.on(1).master();
        // The height follows the picture's proportions at full page width: the tape becomes a bar
        // of 0.06 of the width, the lines a picture in the shape of 16 to 9. Both end at the foot
        // of the page.
        const double height = master.size().width() * picture.height() / picture.width();
        const Shape& art =
            *master.shapes().addPicture(drawing::PictureAtom::fromImage(picture),
                                        {0, master.size().height() - height, master.size().width(), height});
        const QByteArray own = art.drawing().picture().blip().blipAtom()->digest();
        ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundLight1), S_OK);
        EXPECT_NE(art.drawing().picture().blip().blipAtom()->digest(), own) << picture.width();
    }
}

TEST(ArtPictures, aPageThatGoesFromOneHueIntoTheNextComesCloseToTheThemes)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    drawing::Fill sky = drawing::Fill::picture(drawing::PictureAtom::fromImage(nightSky(960, 540)));
    sky.mutableBlip().setEffects({{drawing::BlipEffect::Kind::Luminance}}); // neither lighter nor darker
    master.background().item(1)->setFill(sky);
    ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundDark1), S_OK);
    const QImage page = deck.painted(1);
    // These two rows lie near the ends of the gradient, about 78 degrees apart in the original.
    // Both within 25 of the accent means that they end up less than 50 apart.
    for (const int y : {5, page.height() - 5})
        EXPECT_LT(BEAUTIFYDOCUMENT::hueDistance(page.pixel(5, y), wine[drawing::Color::Accent1].rgb()), 25);
}

TEST(ArtPictures, brightBarsAreNoStrongerThanTheThemesColour)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    QImage bar(900, 60, QImage::Format_RGB32);
    // The channels of this orange range from 40 to 248. Taking over the hue alone would leave the
    // bar as glaring as that beside a calmer accent.
    bar.fill(0xFFF89728);
    master.shapes().addPicture(drawing::PictureAtom::fromImage(bar),
                               {0, master.size().height() - 60, master.size().width(), 60});
    ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
    const QImage page = deck.painted(1);
    EXPECT_LT(BEAUTIFYDOCUMENT::chromaOf(page.pixel(5, page.height() - 3)),
              BEAUTIFYDOCUMENT::chromaOf(sea[drawing::Color::Accent1].rgb()));
}

TEST(ArtPictures, barsInTheColourOfACoverThatStaysKeepItWhereThatIsSeen)
{
    for (const bool isSeen : {true, false}) {
        const Deck deck = ::deck().slide().slide();
        _Master& master = *deck.on(1).master();
        const Shape& bar = *master.shapes().addPicture(drawing::PictureAtom::fromImage(hills(900, 90)),
                                                       {0, master.size().height() - 60, master.size().width(), 60});
        const QByteArray own = bar.drawing().picture().blip().blipAtom()->digest();
        CustomLayout& cover = *master.layouts().front();
        // Unless the layout stops following the master, its own background isn't looked at.
        cover.setFollowMasterBackground(false);
        cover.background().item(1)->setFill(
            drawing::Fill::picture(drawing::PictureAtom::fromImage(twoSides(960, 540))));
        // Only in this round does a slide stand on the cover. In the other one the layout has the
        // same picture, but no slide shows it, so it must not hold the bar back.
        if (isSeen)
            deck.on(1).setLayoutOnly(cover);
        ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundLight1), S_OK);
        // The bar keeps its picture exactly when the cover is seen, so one line checks both
        // rounds.
        EXPECT_EQ(bar.drawing().picture().blip().blipAtom()->digest() == own, isSeen);
    }
}

// Here no slide is put on the cover before the colours change, which in the test above let the bar
// be tinted. With a design that is being applied, a later slide may still take that layout, so the
// bar has to stay.
TEST(ArtPictures, barsOfADesignWaitForTheCoverThatALaterSlideTakes)
{
    const Deck deck = ::deck().slide().slide();
    _Master& master = *deck.on(1).master();
    const Shape& bar = *master.shapes().addPicture(drawing::PictureAtom::fromImage(hills(900, 90)),
                                                   {0, master.size().height() - 60, master.size().width(), 60});
    const QByteArray own = bar.drawing().picture().blip().blipAtom()->digest();
    CustomLayout& cover = *master.layouts().front();
    cover.setFollowMasterBackground(false);
    cover.background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(twoSides(960, 540))));
    QVariantList names;
    for (const QColor& color : wine)
        names << color.name();
    theme_template::TemplateApplyContext context;
    context.templateData = {{"colors", QVariantMap{{"color_scheme", names}}}, {"style", 1}};
    const HRESULT code = BEAUTIFYDOCUMENT::inStep(deck.presentation(), "Theme", [&] {
        return applyTemplateSlideOfKind(context, deck.on(1), *deck.on(1).design(), {});
    });
    ASSERT_TRUE(succeeded(code));
    // Without this the bar could have kept its picture simply because no colours were applied.
    EXPECT_TRUE(context.colorSchemeApplied);
    EXPECT_EQ(bar.drawing().picture().blip().blipAtom()->digest(), own);
}

TEST(ArtPictures, aPictureOfFewColoursTakesLittleRoomBesideItsOwn)
{
    QImage paper(400, 300, QImage::Format_ARGB32);
    for (int y = 0; y < paper.height(); ++y)
        for (int x = 0; x < paper.width(); ++x) {
            // The grain takes values from 0 to 100, where 0 is a transparent pixel. That makes 101
            // colours at most, scattered so that neighbouring pixels differ.
            const int grain = (x * 37 + y * 91 + x * y / 7) % 101;
            paper.setPixel(x, y, grain == 0 ? 0 : qRgb(220 - grain, 190 - grain / 2, 140 - grain / 3));
        }
    const drawing::PictureAtomPtr own = drawing::PictureAtom::fromImage(paper);

    const drawing::PictureAtomPtr recolored = BEAUTIFYDOCUMENT::pictureWithOriginal(paper, *own);

    // The new file holds the original too, so the recoloured picture and all that goes with it may
    // add less than 0.7 of the original's size.
    EXPECT_LT(recolored->data().size(), 1.7 * own->data().size());
    // The small size must not cost any pixel. The format is made the same first, because QImage
    // doesn't take images of different formats as equal.
    EXPECT_EQ(recolored->image().toImage().convertToFormat(QImage::Format_ARGB32), paper);
    EXPECT_EQ(BEAUTIFYDOCUMENT::originalOf(recolored)->digest(), own->digest());
}

TEST(ArtPictures, picturesThatMeanSomethingKeepTheirColours)
{
    const Deck deck = ::deck().slide();
    _Master& master = *deck.on(1).master();
    const QSizeF page = master.size();
    // The corner is 10 from the top but covers less than half of the page's width and height, so
    // isAlongEdge turns it down.
    const QRectF foot(0, page.height() - 60, page.width(), 60), corner(page.width() - 150, 10, 140, 50);
    for (const auto& [picture, place] : {std::pair(meadowInTheSun(900, 90), foot),
                                         {twoSides(900, 90), foot},
                                         {hillsInTheEvening(900, 90), foot},
                                         {hills(140, 50), corner}}) {
        Shape& shape = *master.shapes().addPicture(drawing::PictureAtom::fromImage(picture), place);
        const QByteArray own = shape.drawing().picture().blip().blipAtom()->digest();
        ASSERT_EQ(applyThemeColorsToMaster(&master, wine, BackgroundLight1), S_OK);
        EXPECT_EQ(shape.drawing().picture().blip().blipAtom()->digest(), own);
        // Sea comes in between so that wine is a real change for the next picture as well.
        // Removing the shape keeps it from deciding over the pictures that follow on the same
        // master.
        ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
        shape.remove();
    }
}
