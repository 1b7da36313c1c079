#include "zenpando/document/pictures/filters/blurred_ground.h"
#include "zenpando/document/pictures/filters/kfilter_colors.h"
#include "zenpando/document/pictures/filters/kfilter_gaussblur.h"

#include "host/document/pictureformat.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QRandomGenerator>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QImage noise(int width, int height, QImage::Format format = QImage::Format_ARGB32)
{
    QRandomGenerator random(29);
    QImage image(width, height, QImage::Format_ARGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, random.generate());
    return image.convertToFormat(format);
}

QRgb filtered(KFilter_Base& filter, QRgb color)
{
    QImage image(1, 1, QImage::Format_ARGB32);
    image.setPixel(0, 0, color);
    filter.run(image);
    return image.pixel(0, 0);
}

} // namespace

TEST(ImageFilters, contrastFollowsItsTable)
{
    const struct {
        int contrast;
        std::array<int, 7> values; // of 0, 16, 64, 128, 192, 240, 255
    } cases[] = {{15, {0, 1, 55, 128, 200, 255, 255}}, {-30, {30, 42, 78, 127, 176, 213, 225}},
                 {0, {0, 16, 64, 128, 192, 240, 255}}, {127, {0, 0, 0, 255, 255, 255, 255}},
                 {300, {0, 0, 0, 255, 255, 255, 255}}, {-127, {127, 127, 127, 127, 127, 127, 128}}};
    for (const auto& one : cases) {
        KFilter_Contrast filter(one.contrast);
        const int values[] = {0, 16, 64, 128, 192, 240, 255};
        for (size_t i = 0; i < one.values.size(); ++i)
            EXPECT_EQ(filtered(filter, qRgba(values[i], values[i], values[i], 77)),
                      qRgba(one.values[i], one.values[i], one.values[i], 77))
                << one.contrast << ' ' << values[i];
    }
}

TEST(ImageFilters, coloursShiftAndMix)
{
    KFilter_ColorMask black(QColor(0, 0, 0, 8));
    KFilter_ColorMask white(QColor(255, 255, 255, 8));
    EXPECT_EQ(filtered(black, qRgb(200, 200, 200)), qRgb(193, 193, 193));
    EXPECT_EQ(filtered(white, qRgb(200, 200, 200)), qRgb(201, 201, 201));

    KFilter_HueModifier none(0, 0, 0);
    KFilter_HueModifier grey(0, -100, 0);
    KFilter_HueModifier strong(0, 9, 0);
    for (const QRgb pure : {qRgb(255, 0, 0), qRgb(0, 255, 0), qRgb(0, 0, 255), qRgb(255, 255, 255)})
        EXPECT_EQ(filtered(none, pure), pure);
    EXPECT_EQ(filtered(none, qRgb(200, 100, 50)), qRgb(200, 99, 49));
    EXPECT_EQ(filtered(grey, qRgb(255, 0, 0)), qRgb(127, 127, 127));
    EXPECT_EQ(filtered(strong, qRgb(128, 128, 128)), qRgb(139, 116, 116));
}

TEST(ImageFilters, aListWorksInItsOrderOnACopy)
{
    const QImage picture = noise(60, 41);
    const auto steps = [](int threads) {
        static KFilter_HueModifier hue(0, -15, 0);
        static KFilter_Contrast contrast(15);
        static KFilter_GaussBlur blur(1);
        static KFilter_ColorMask mask(QColor(255, 0, 0, 90));
        const QList<KFilter_Base*> list{&hue, &contrast, &blur, &mask};
        for (KFilter_Base* filter : list)
            filter->setThreadCount(threads);
        return list;
    };
    QImage one = picture;
    for (KFilter_Base* filter : steps(1))
        filter->run(one);
    EXPECT_EQ(applyImageFilters(picture, steps(1)), one);
    EXPECT_EQ(applyImageFilters(picture, steps(4)), one);
    EXPECT_EQ(picture, noise(60, 41));
    EXPECT_EQ(applyImageFilters(picture, {}), picture);

    KFilter_Contrast part(127);
    part.setRect(QRect(50, 38, 100, 100));
    EXPECT_EQ(part.setThreadCount(9), 4);
    QImage corner = picture;
    part.run(corner);
    EXPECT_EQ(corner.copy(0, 0, 60, 38), picture.copy(0, 0, 60, 38));
    EXPECT_NE(corner.copy(50, 38, 10, 3), picture.copy(50, 38, 10, 3));
    part.setRect(QRect(61, 0, 5, 5));
    EXPECT_EQ(part.run(corner), S_OK);
}

TEST(ImageFilters, translucentColoursNeverExceedTheirOpacity)
{
    QImage image = noise(40, 40, QImage::Format_ARGB32_Premultiplied);
    KFilter_GaussBlur(2).run(image);
    const QImage plain = image.convertToFormat(QImage::Format_RGBA8888_Premultiplied);
    for (int i = 0; i < plain.sizeInBytes(); i += 4) {
        const uchar* pixel = plain.constBits() + i;
        ASSERT_LE(std::max({pixel[0], pixel[1], pixel[2]}), pixel[3]);
    }
    const QImage pale = toArgb32Image(noise(8, 8, QImage::Format_ARGB32_Premultiplied));
    EXPECT_NEAR(qRed(pale.pixel(3, 3)), qRed(noise(8, 8).pixel(3, 3)), 255 / (1 + qAlpha(pale.pixel(3, 3))) + 1);
}

TEST(GaussBlur, bandsDontShow)
{
    const QImage picture = noise(64, 37);
    QImage whole = picture;
    KFilter_GaussBlur(2).run(whole);
    for (const int threads : {2, 4}) {
        QImage banded = picture;
        KFilter_GaussBlur blur(2);
        blur.setThreadCount(threads);
        blur.run(banded);
        EXPECT_EQ(banded, whole) << threads;
    }
    QImage flat(30, 30, QImage::Format_RGB32);
    flat.fill(QColor(90, 90, 90));
    KFilter_GaussBlur(2).run(flat);
    EXPECT_NEAR(qRed(flat.pixel(0, 0)), 90, 1);
    EXPECT_NEAR(qRed(flat.pixel(15, 15)), 90, 1);

    CGaussBlurFilter blur;
    uchar grey[64] = {255};
    EXPECT_FALSE(blur.apply(grey, grey, {8, 8}, {0, 0, 8, 8}, 8));
    blur.setSigma(0.1);
    EXPECT_EQ(blur.radius(), 1);
    EXPECT_FALSE(blur.apply(grey, grey, {8, 8}, {0, 0, 8, 8}, 16));
    blur.setSigma(4);
    EXPECT_EQ(blur.radius(), 12);
}

TEST(BlurredGround, fillsWhatThePictureLeavesFree)
{
    testApplication();
    QImage halves(300, 600, QImage::Format_RGB32);
    halves.fill(QColor(200, 30, 30));
    const QRectF frame(2000, 2000, 8000, 4000); // twips
    const struct {
        PictureFit fit;
        QSize picture;
        bool hasGround;
    } cases[] = {{PictureFit::Show, {300, 600}, true},
                 {PictureFit::ShowToo, {300, 600}, false},
                 {PictureFit::Fill, {300, 600}, false},
                 {PictureFit::Show, {600, 300}, false},
                 {PictureFit::Show, {1, 5000}, true}};
    for (const auto& one : cases) {
        Deck made = deck().slide().picture(halves.scaled(one.picture));
        drawing::AbstractShape& shape = made.shape(1, 1).drawing();
        EXPECT_EQ(blurPictureImage(&shape, frame, one.fit), S_OK);
        EXPECT_EQ(shape.hasFillProp() && bool(shape.ownFill()), one.hasGround) << one.picture.width();
        EXPECT_NEAR(shape.frame().rectangle().width(), 8000, 1);
        // Left in the frame, beside an upright picture.
        const QImage page = made.painted(1);
        const double scale = page.width() / made.on(1).size().width();
        const QColor beside = page.pixelColor(int(110 * scale), int(200 * scale));
        EXPECT_EQ(beside.red() > beside.green() + 60, one.fit != PictureFit::ShowToo) << one.picture.width();
    }
    Deck text = deck().slide().textBox("Text");
    EXPECT_EQ(blurPictureImage(&text.shape(1, 1).drawing(), frame, PictureFit::Show), S_FALSE);
    EXPECT_EQ(blurPictureImage(nullptr, frame, PictureFit::Show), S_FALSE);
}
