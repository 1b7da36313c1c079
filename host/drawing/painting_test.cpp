/*
 * Paints fills, outlines and effects into small images and checks single pixels. The helpers set
 * up a transparent picture counted in twips, so the tests can give places in pixels and hand them
 * on through pixels() and area(). Flat colours are compared exactly, while gradients and soft
 * edges get limits. The tests with absurd input mainly ask that painting comes to an end.
 */
#include "host/drawing/effectpainter.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/scheme.h"
#include "host/drawing/strokepainter.h"

#include <gtest/gtest.h>

using namespace drawing;

namespace
{

constexpr QRgb red = 0xFFFF0000;
constexpr QRgb blue = 0xFF0000FF;
constexpr double twipsPerPixel = 15;

// 100 × 60 pixels, counted in twips.
template<class Paint>
QImage picture(Paint paint)
{
    // QImage::pixel gives the stored value of this format, so colours of half-transparent pixels
    // come out multiplied by their alpha.
    QImage image(100, 60, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.scale(1 / twipsPerPixel, 1 / twipsPerPixel);
    paint(painter);
    return image;
}

QRectF pixels(double x, double y, double width, double height)
{
    return {x * twipsPerPixel, y * twipsPerPixel, width * twipsPerPixel, height * twipsPerPixel};
}

FillArea area(const QRectF& rectangle)
{
    FillArea result;
    result.path.addRect(rectangle);
    return result;
}

QImage filled(const Fill& fill, const FillArea& where = area(pixels(0, 0, 100, 60)))
{
    return picture([&](QPainter& painter) { paintFill(painter, where, fill, SchemeColorInterpreter()); });
}

PictureAtomPtr halves()
{
    QImage image(40, 40, QImage::Format_RGB32);
    image.fill(red);
    // The painter is a temporary and ends with this statement, before the image is handed on.
    QPainter(&image).fillRect(20, 0, 20, 40, Qt::blue);
    return PictureAtom::fromImage(image);
}

Fill twoColors(ShadeType type)
{
    Fill fill = Fill::gradient({{Color::fromRgb(red), 0}, {Color::fromRgb(blue), 1}});
    fill.setShadeType(type);
    // Insets of one half from all four sides leave a single point in the middle as the focus.
    fill.setFocusRectangle({0.5, 0.5, 0.5, 0.5});
    return fill;
}

} // namespace

TEST(Painting, gradientsRunFromTheirFocus)
{
    // The first stop lies at the left. The centre of pixel 1 is 1.5% of the way along, which
    // leaves about 251 of 255 red, hence the limit of 245.
    const QImage linear = filled(twoColors(ShadeType::Linear));
    EXPECT_GT(qRed(linear.pixel(1, 30)), 245);
    EXPECT_GT(qBlue(linear.pixel(98, 30)), 245);
    for (const ShadeType type : {ShadeType::Circle, ShadeType::Rectangle, ShadeType::Shape}) {
        const QImage image = filled(twoColors(type));
        // The focus is at (50, 30), in the middle of the picture, so red belongs there and blue in
        // the corner.
        EXPECT_GT(qRed(image.pixel(50, 30)), 240) << int(type);
        EXPECT_GT(qBlue(image.pixel(1, 1)), 240) << int(type);
    }
}

TEST(Painting, scaledAnglesRunFromCornerToCorner)
{
    Fill fill = twoColors(ShadeType::Linear);
    fill.setLinearAngle(PositiveFixedAngle::fromDegrees(45));
    // At a true 45 degrees these two corners would differ: (97 + 1) / 160 = 0.61 of the way
    // against (2 + 58) / 160 = 0.38. Scaled to the box, both lie half way, where red is 128.
    fill.setAngleScaled(true);
    const QImage image = filled(fill);
    EXPECT_NEAR(qRed(image.pixel(97, 1)), qRed(image.pixel(2, 58)), 4); // the other diagonal has one colour
    EXPECT_NEAR(qRed(image.pixel(97, 1)), 128, 6);
}

TEST(Painting, picturesAreCroppedStretchedAndTiled)
{
    Fill fill = Fill::picture(halves());
    // Stretched over 100 pixels, the picture changes colour at 50.
    EXPECT_EQ(filled(fill).pixel(10, 30), red);
    EXPECT_EQ(filled(fill).pixel(90, 30), blue);
    // Cutting off the left half of the source leaves the blue half, which then fills the whole
    // area.
    fill.setSourceRectangle({0.5, 0, 0, 0});
    EXPECT_EQ(filled(fill).pixel(10, 30), blue);
    fill.setSourceRectangle({});
    // Now the target loses its left half: the picture lies between 50 and 100 and is red up to 75.
    // Pixel 20 stays bare.
    fill.setStretchRectangle({0.5, 0, 0, 0});
    EXPECT_EQ(qAlpha(filled(fill).pixel(20, 30)), 0);
    EXPECT_EQ(filled(fill).pixel(60, 30), red);

    // Tiles keep the picture's own 40 pixels, so pixel 50 is 10 pixels into the second tile and
    // red again.
    fill.setStretched(false);
    const QImage tiles = filled(fill);
    EXPECT_EQ(tiles.pixel(10, 30), red);
    EXPECT_EQ(tiles.pixel(30, 30), blue);
    EXPECT_EQ(tiles.pixel(50, 30), red);
    // The second tile is mirrored: its pixel 10 shows what was at 30, which is blue.
    fill.setTileFlip(TileFlip::Horizontal);
    EXPECT_EQ(filled(fill).pixel(50, 30), blue);
}

TEST(Painting, picturesAreRecolored)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    // Each expected colour is for the red half. Grey is 0.299 × 255 = 76, or 0x4C, which also lies
    // above the limit of 0.2 and so turns white. Half alpha halves the stored red as well, to
    // 0x80.
    const std::pair<BlipEffect, QRgb> cases[] = {
        {{BlipEffect::Kind::Grayscale}, 0xFF4C4C4C},
        {{BlipEffect::Kind::BlackWhite, 0.2}, 0xFFFFFFFF},
        {{BlipEffect::Kind::ColorChange, 0, 0, Color::fromRgb(red), white}, 0xFFFFFFFF},
        {{BlipEffect::Kind::Alpha, 0.5}, 0x80800000},
        {{BlipEffect::Kind::Luminance, 1, 0}, 0xFFFFFFFF},
        {{BlipEffect::Kind::Luminance, 0.7, -0.7}, 0xFFFFD9D9}, // the usual watermark
        {{BlipEffect::Kind::Duotone, 0, 0, Color::fromRgb(0xFF000000), Color::fromRgb(0xFF000000)}, 0xFF000000},
    };
    for (const auto& [effect, expected] : cases) {
        Fill fill = Fill::picture(halves());
        fill.mutableBlip().setEffects({effect});
        EXPECT_EQ(filled(fill).pixel(10, 30), expected) << int(effect.kind);
    }
}

TEST(Painting, linesHaveDashesBandsAndEnds)
{
    const SchemeColorInterpreter theme;
    QPainterPath line;
    line.moveTo(pixels(10, 30, 0, 0).topLeft());
    line.lineTo(pixels(90, 30, 0, 0).topLeft());
    Outline outline;
    outline.setFill(Fill::solid(Color::fromRgb(red)));
    // 9525 EMU are one pixel here, so the line is 6 pixels wide and covers rows 27 to 32.
    outline.setWidth(6 * 9525);
    const auto drawn = [&] { return picture([&](QPainter& painter) { paintOutline(painter, line, outline, theme); }); };

    EXPECT_EQ(drawn().pixel(50, 30), red);
    // The line starts at 10 with a flat cap, so nothing may stick out to its left.
    EXPECT_EQ(qAlpha(drawn().pixel(5, 30)), 0);
    // Two bands leave a gap along the middle: row 28 is in the upper band, row 30 in the gap.
    outline.setCompoundLine(CompoundLine::Double);
    EXPECT_EQ(drawn().pixel(50, 28), red);
    EXPECT_EQ(qAlpha(drawn().pixel(50, 30)), 0);
    outline.setCompoundLine(CompoundLine::Single);
    outline.setDashType(DashType::SystemDash); // 18 pixels, then 6 free
    // The first dash runs from 10 to 28 and the gap from there to 34, so pixel 20 is covered and
    // 31 is free.
    EXPECT_EQ(drawn().pixel(20, 30), red);
    EXPECT_EQ(qAlpha(drawn().pixel(31, 30)), 0);
    outline.setDashType(DashType::Solid);
    outline.setTail({LineEndType::Triangle});
    EXPECT_EQ(drawn().pixel(73, 24), red);       // the triangle's base is wider than the line
    // Row 27 belongs to the line's full width, so this also shows that the line stops before the
    // tip instead of running on beneath it.
    EXPECT_EQ(qAlpha(drawn().pixel(88, 27)), 0); // and its tip narrower
    // Row 24 is outside the line itself, so the area has to count the ends too.
    EXPECT_TRUE(outlineArea(line, outline).boundingRect().contains(pixels(73, 24, 1, 1)));
}

TEST(Painting, effectsLieBehindTheShape)
{
    const QRectF box = pixels(30, 15, 40, 30);
    const SchemeColorInterpreter theme;
    const auto drawn = [&](const EffectList& effects) {
        return picture([&](QPainter& painter) {
            paintWithEffects(painter, box, effects, theme, [&](QPainter& target) {
                paintFill(target, area(box), Fill::solid(Color::fromRgb(red)), theme);
            });
        });
    };
    EffectList effects;
    // The box spans 30 to 70. Moved 5 pixels to the right, its shadow spans 35 to 75, so it shows
    // at 72 and leaves 27 bare.
    effects.outerShadow = OuterShadowEffect{{Color::fromRgb(blue), 0, 5 * 9525, {0}}};
    QImage image = drawn(effects);
    EXPECT_EQ(image.pixel(50, 30), red);
    EXPECT_EQ(image.pixel(72, 30), blue);
    EXPECT_EQ(qAlpha(image.pixel(27, 30)), 0);
    // Angles count in 60000ths of a degree, so this is 180 degrees: the shadow now spans 25 to 65.
    // Changing just the direction, and then just the colour, must show in the next picture.
    effects.outerShadow->direction = {10800000}; // the same shape, lit from the other side
    EXPECT_EQ(drawn(effects).pixel(27, 30), blue);
    effects.outerShadow->color = Color::fromRgb(red);
    EXPECT_EQ(drawn(effects).pixel(27, 30), red);

    effects = {};
    // A glow of 10 pixels reaches out to 20. Pixel 27 is well inside it, pixel 15 is beyond it.
    effects.glow = GlowEffect{Color::fromRgb(blue), 10 * 9525};
    image = drawn(effects);
    EXPECT_EQ(image.pixel(50, 30), red);
    EXPECT_GT(qAlpha(image.pixel(27, 30)), 100);
    EXPECT_EQ(qAlpha(image.pixel(15, 30)), 0);

    effects = {};
    // The edge fades over 8 pixels. Pixel 31 is hardly more than one pixel inside the box and
    // nearly gone, while the middle is 15 pixels from the nearest edge and stays full.
    effects.softEdge = SoftEdgeEffect{8 * 9525};
    image = drawn(effects);
    EXPECT_EQ(image.pixel(50, 30), red);
    EXPECT_LT(qAlpha(image.pixel(31, 30)), 60);
}

// There is nothing to compare: the test passes when all the painting returns. The boxes are from
// 2000 to 2e16 twips wide, and the effects have radii and distances at the limit of an int or
// beyond it.
TEST(Painting, absurdSizesDoNoHarm)
{
    pugi::xml_document document;
    document.load_string(R"(<a:effectLst><a:glow rad="2147483647"/><a:softEdge rad="2147483647"/>
        <a:outerShdw blurRad="99999999999" dist="2147483647" dir="-5" sx="2147483647" kx="5400000"/></a:effectLst>)");
    const EffectList effects = EffectList::fromElement(document.first_child());
    const SchemeColorInterpreter theme;
    for (const double scale : {1e-6, 1.0, 1e7}) {
        const QRectF box(-1e9 * scale, 0, 2e9 * scale, 100 * scale);
        picture([&](QPainter& painter) {
            paintWithEffects(painter, box, effects, theme, [&](QPainter& target) {
                for (const ShadeType type : {ShadeType::Linear, ShadeType::Circle, ShadeType::Rectangle})
                    paintFill(target, area(box), twoColors(type), theme);
                Fill tiles = Fill::picture(halves());
                tiles.setStretched(false);
                tiles.setTileRatio(scale, scale);
                paintFill(target, area(box), tiles, theme);
            });
        });
    }
}

TEST(Painting, gradientsBearAnyFocus)
{
    for (const double far : {-1e9, -21474.0, 0.0, 21474.0, 1e9}) {
        for (const ShadeType type : {ShadeType::Circle, ShadeType::Rectangle, ShadeType::Shape}) {
            Fill fill = twoColors(type);
            // The focus may lie far outside the shape, and its edges may cross each other. An
            // image has to come out all the same.
            fill.setFocusRectangle({far, -far, 0.5, far});
            EXPECT_FALSE(filled(fill).isNull());
        }
    }
    pugi::xml_document document;
    document.load_string("<a:gradFill><a:gsLst><a:gs pos=\"0\"><a:srgbClr val=\"FF0000\"/></a:gs><a:gs pos=\"inf\">"
                         "<a:srgbClr val=\"0000FF\"/></a:gs></a:gsLst><a:path path=\"circle\"><a:fillToRect l=\"NaN%\" "
                         "b=\"NaN\"/></a:path></a:gradFill>");
    const Fill fill = Fill::fromElement(document.first_child(), nullptr);
    // NaN is never equal to anything, itself included, so this equality also shows that none got
    // through from the text.
    EXPECT_EQ(fill.focusRectangle(), RelativeRectangle());
    EXPECT_FALSE(filled(fill).isNull());
}

// Windows on sharp screens have several pixels for each point.
TEST(Painting, sharpScreensGetSharpPictures)
{
    QImage image(200, 120, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    // The painter still counts 100 × 60 points, while pixel() below counts the 200 × 120 real
    // ones.
    image.setDevicePixelRatio(2);
    QPainter painter(&image);
    painter.scale(1 / twipsPerPixel, 1 / twipsPerPixel);
    // 200 columns over 100 points give each column one real pixel. Painted at the resolution of
    // points, red and blue neighbours would blend, and the checks at 100 and 101 would fail.
    QImage stripes(200, 2, QImage::Format_RGB32);
    for (int x = 0; x < 200; ++x)
        for (int y = 0; y < 2; ++y)
            stripes.setPixel(x, y, x % 2 ? red : blue);
    const SchemeColorInterpreter theme;
    paintFill(painter, area(pixels(0, 0, 100, 30)), Fill::picture(PictureAtom::fromImage(stripes)), theme);
    EffectList effects;
    effects.glow = GlowEffect{Color::fromRgb(red), 9525};
    paintWithEffects(painter, pixels(20, 40, 50, 10), effects, theme, [&](QPainter& target) {
        paintFill(target, area(pixels(20, 40, 50, 10)), Fill::solid(Color::fromRgb(blue)), theme);
    });
    painter.end();
    EXPECT_GT(qBlue(image.pixel(100, 30)), 250);
    EXPECT_GT(qRed(image.pixel(101, 30)), 250);
    // The box covers real pixels 40 to 140 across and 80 to 100 down. Both points lie just inside
    // opposite corners, so blue there means that the box has neither moved nor shrunk. Pixel 38 is
    // outside, where there may be red glow but no blue.
    EXPECT_EQ(image.pixel(41, 81), blue);
    EXPECT_EQ(image.pixel(138, 98), blue);
    EXPECT_EQ(qBlue(image.pixel(38, 81)), 0);
}

TEST(Painting, samePixelsEachTime)
{
    const auto everything = [] {
        return picture([](QPainter& painter) {
            const SchemeColorInterpreter theme;
            // A slight turn puts partly covered pixels along all the edges, where differences
            // between two runs would show first.
            painter.rotate(7);
            EffectList effects;
            effects.outerShadow = OuterShadowEffect{{Color(Color::Accent2), 40000, 30000, {2700000}}};
            effects.softEdge = SoftEdgeEffect{20000};
            const QRectF box = pixels(20, 10, 50, 30);
            paintWithEffects(painter, box, effects, theme, [&](QPainter& target) {
                // The outlines are made for a box at the origin, so the path is moved to where the
                // box lies. The bounds are set to the whole box.
                FillArea where;
                where.path = Geometry2D("cloud").outlines(box.size()).paths.first().path.translated(box.topLeft());
                where.bounds = box;
                paintFill(target, where, twoColors(ShadeType::Shape), theme);
                paintFill(target, area(box.adjusted(100, 100, -400, -100)), Fill::picture(halves()), theme);
            });
        });
    };
    // The images are compared pixel by pixel with no tolerance, so the second run, which may find
    // things kept from the first, must give exactly the same.
    EXPECT_EQ(everything(), everything());
}
