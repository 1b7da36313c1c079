/*
 * Checks when black drawings on a slide that turns dark get white paper behind them, and how far
 * that paper reaches. The tests build a slide with an embedded object or a picture, change the
 * ground inside changeLook, and then read the number of shapes, their order from back to front, or
 * the painted pixels. A paper is a shape of its own, so a rise in the count tells of it, and item
 * 1 is the backmost shape.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace
{

// From 140 to 460 points across the slide, in black. Bars are read by cameras, so that they stay as they are.
enum class Drawn { Bars, Lines };
// Makes a slide whose one shape is an embedded object with a preview picture. 1270000 and 5080000
// EMU are 100 and 400 points at 12700 to the point, so pixel 40 of the image lies at 140 points
// and pixel 360 at 460. The image first comes in as an ordinary picture, whose relation the object
// then uses.
Deck deckWithObject(Drawn drawn = Drawn::Bars)
{
    QImage lines(400, 300, QImage::Format_ARGB32);
    lines.fill(Qt::transparent);
    QPainter painter(&lines);
    painter.setPen(QPen(Qt::black, 3));
    for (int place = 40; drawn == Drawn::Lines && place < 300; place += 40)
        painter.drawLine(40, place, 360, place);
    for (int place = 40; drawn == Drawn::Bars && place <= 360; place += 8)
        painter.drawLine(place, 40, place, 280);
    painter.end();
    Deck made = deck().slide().picture(lines);
    _Slide& slide = made.on(1);
    const pugi::xml_node picture = slide.shapeTree().child("p:pic");
    const std::string image =
        picture.find_node([](pugi::xml_node node) { return std::string(node.name()) == "a:blip"; })
            .attribute("r:embed")
            .value();
    const std::string place = "<a:off x='1270000' y='1270000'/><a:ext cx='5080000' cy='3810000'/>";
    const std::string object =
        "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id='90' name='Plan'/><p:cNvGraphicFramePr/><p:nvPr/>"
        "</p:nvGraphicFramePr><p:xfrm>" +
        place +
        "</p:xfrm><a:graphic><a:graphicData uri='http://schemas.openxmlformats.org/presentationml/2006/ole'>"
        "<p:oleObj progId='Plans.1'><p:embed/><p:pic><p:nvPicPr><p:cNvPr id='0' name=''/><p:cNvPicPr/><p:nvPr/>"
        "</p:nvPicPr><p:blipFill><a:blip r:embed='" +
        image + "'/><a:stretch><a:fillRect/></a:stretch></p:blipFill><p:spPr><a:xfrm>" + place +
        "</a:xfrm><a:prstGeom prst='rect'><a:avLst/></a:prstGeom></p:spPr></p:pic></p:oleObj></a:graphicData>"
        "</a:graphic></p:graphicFrame>";
    EXPECT_EQ(made.tool().change(
                  [&] { return slide.presentation().journal().insertXml(slide.shapeTree(), object) ? S_OK : E_FAIL; }),
              S_OK);
    // The picture has lent its image and can go; it was the first shape, so that the object takes
    // over its number.
    made.shape(1, 1).remove();
    return made;
}

// Which cameras read, so that it stays as it is.
QImage codeOnWhite()
{
    constexpr int squares = 25, side = 12, margin = 4 * side;
    QImage code(squares * side + 2 * margin, squares * side + 2 * margin, QImage::Format_RGB32);
    code.fill(Qt::white);
    QPainter painter(&code);
    // A fixed sequence scatters the black squares in the same way at each run; its products stay
    // below 65537 * 75 and fit an int. Square 27 lies in column 2 of row 1, at x = 48 + 24 and y =
    // 48 + 12.
    for (int place = 0, bits = 1; place < squares * squares; ++place, bits = bits * 75 % 65537)
        if (bits % 2 == 0)
            painter.fillRect(margin + place % squares * side, margin + place / squares * side, side, side, Qt::black);
    return code;
}

} // namespace

// The lines are drawn lighter on a dark page while the stored picture stays the same, so the
// object remains the single shape. White comes last to show that the lines turn back.
TEST(ObjectPapers, areNeedlessWhereTheLinesOfAnObjectCanTurnLight)
{
    Deck made = deckWithObject(Drawn::Lines);
    _Slide& slide = made.on(1);
    const drawing::PictureAtomPtr own = made.shape(1, 1).drawing().storedPicture();
    for (const QRgb page : {0xFF101830, 0xFF301018, 0xFFFFFFFF}) {
        const auto change = [&] {
            return slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(page))), S_OK;
        };
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        EXPECT_EQ(slide.shapes().count(), 1);
        const QImage seen = drawing::paintSlide(slide, slide.size().toSize());
        // The line at pixel 80 of the image is at 180 points, and the slide is painted with one
        // pixel to the point.
        EXPECT_GE(drawing::contrast(seen.pixel(300, 180), page), drawing::readableContrast);
    }
    EXPECT_EQ(made.shape(1, 1).drawing().storedPicture(), own);
}

TEST(ObjectPapers, lieBehindBlackBarsOnDarkSlidesOnly)
{
    Deck made = deckWithObject();
    _Slide& slide = made.on(1);
    Shape& ground = *slide.background().item(1);
    const auto countOn = [&](QRgb color) {
        const auto change = [&] { return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(color))), S_OK; };
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        return slide.shapes().count();
    };

    // One shape is the object alone, two are the object and its paper. The second dark ground
    // follows the first without a light one between, so that a paper left over from the first
    // would make three.
    EXPECT_EQ(countOn(0xFFF0F0F0), 1);
    EXPECT_EQ(countOn(0xFF101830), 2);
    EXPECT_EQ(countOn(0xFF301018), 2) << "one is enough";
    const QRectF paper = slide.shapes().item(1)->frame();
    EXPECT_TRUE(paper.contains(QRectF(142, 142, 316, 236))) << "behind all lines";
    EXPECT_EQ(countOn(0xFFFFFFFF), 1);

    // A text whose box reaches below the drawing, and one whose words do.
    for (const bool hasWordsThere : {false, true}) {
        made.textBox("Plan").at(100, hasWordsThere ? 200 : 60, 400, 120).lastShape().zOrder(Shape::ToBack);
        // Object, paper and the texts so far: three in the first round, four in the second, as the
        // first text stays. A box from 60 to 180 meets the bars at 140 with its empty end, so the
        // paper lies above it; words from 200 on need the paper below them, which makes it the
        // backmost.
        EXPECT_EQ(countOn(0xFF101830), hasWordsThere ? 4 : 3);
        EXPECT_EQ(slide.shapes().item(1)->drawing().hasText(), !hasWordsThere);
    }
}

TEST(ObjectPapers, endBeforeWhatStandsThereAndLieOnPatchesOfThePage)
{
    Deck made = deckWithObject();
    _Slide& slide = made.on(1);
    made.shape().at(465, 100, 100, 300);
    Shape& patch = made.shape().at(300, 100, 100, 400).lastShape();
    patch.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)));
    patch.lineFormat().setVisible(false);
    patch.zOrder(Shape::ToBack);
    const auto change = [&] { return applyThemeColorsToMaster(slide.master(), sea, BackgroundDark1); };
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
    ASSERT_EQ(slide.shapes().count(), 4);
    // From back to front: patch, paper, object, neighbour. The patch takes the colour of the page
    // and turns dark with it, so the paper has to cover it too.
    const QRectF paper = slide.shapes().item(2)->frame();
    EXPECT_TRUE(paper.contains(QRectF(142, 142, 316, 236)));
    EXPECT_LE(paper.right(), 465);
}

TEST(ObjectPapers, leaveTheFeetOfATitleAboveThemOnThePage)
{
    Deck made = deckWithObject();
    made.textBox("Prices by region").at(150, 120, 300, 30).lastShape().zOrder(Shape::ToBack); // down to the first line
    _Slide& slide = made.on(1);
    const auto change = [&] { return applyThemeColorsToMaster(slide.master(), sea, BackgroundDark1); };
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
    ASSERT_EQ(slide.shapes().count(), 3);
    // The title's box runs from 120 to 150 and the bars begin at 140. The backmost shape has to be
    // the paper, as the title's own top at 120 would fail here.
    EXPECT_GT(slide.shapes().item(1)->frame().top(), 135);
}

TEST(ObjectPapers, drawingsBesideEachOtherKeepTheirPaperOrAllLoseIt)
{
    const auto drawn = [](const QBrush& ground) {
        QImage image(300, 240, QImage::Format_RGB32);
        image.fill(Qt::white);
        QPainter painter(&image);
        painter.fillRect(image.rect(), ground);
        painter.setPen(QPen(Qt::black, 3));
        for (int place = 40; place < 220; place += 30)
            painter.drawLine(40, place, 260, place);
        return image;
    };
    const auto glossOn = [](const QColor& rim) {
        QRadialGradient gloss(150, 120, 130);
        gloss.setColorAt(0, Qt::darkRed);
        gloss.setColorAt(1, rim);
        return gloss;
    };
    const QColor sky(110, 170, 255);
    const struct {
        QColor rim; // of the photo beside it
        bool isLogo;
    } cases[] = {{{}, false}, {Qt::white, false}, {sky, false}, {Qt::white, true}};
    for (const auto& [rim, isLogo] : cases) {
        Deck made = deck().slide().picture(drawn(Qt::white)).at(100, 150, 300, 240);
        if (isLogo) // out of a former ground, whose paper it never had for itself
            made.lastShape().tags().add(theme_color::keptLogoTag, "ground");
        if (rim.isValid())
            made.picture(drawn(glossOn(rim))).at(500, 150, 300, 240);
        _Slide& slide = made.on(1);
        Shape& ground = *slide.background().item(1);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101830)));
            });
        }),
                  S_OK);
        const QImage page = made.painted(1);
        const double scale = page.width() / 960.0;
        // 10 points inside the corner of the left drawing, clear of its lines: bright means that
        // its white ground is still there. It stays beside a photo with a white rim, unless the
        // drawing is tagged as a kept logo.
        EXPECT_EQ(qGray(page.pixel(int(110 * scale), int(160 * scale))) > 200, rim == Qt::white && !isLogo)
            << rim.name().toStdString() << isLogo;
    }
}

TEST(ObjectPapers, whiteMarginsOfPicturesAreNoWiderThanTheirAirInTheDark)
{
    const QImage code = codeOnWhite(), withoutMargin = code.copy(code.rect().adjusted(48, 48, -48, -48));
    for (const auto& [picture, hasWords] : {std::pair(code, true), {code, false}, {withoutMargin, true}}) {
        Deck made = deck().slide().picture(picture).at(300, 150, 300, 300);
        const Shape& shape = made.lastShape();
        if (hasWords)
            made.textBox("Harvest").at(300, 130, 300, 30);
        _Slide& slide = made.on(1);
        const auto change = [&] {
            return slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101830))), S_OK;
        };
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        // The margin is 48 of 396 pixels, some 36 of the 300 points. A top beyond 170 means that
        // over 20 of these were cut away, with or without words reaching into them; the picture
        // without a margin stays at 150.
        EXPECT_EQ(shape.frame().top() > 170, picture == code) << shape.frame().top();
    }
}
