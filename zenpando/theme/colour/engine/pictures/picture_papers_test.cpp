#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include <QPainter>

using namespace theme_color;

TEST(PicturePapers, aSealGetsRoundPaperAndItsFormerFrameBack)
{
    for (const bool isSeal : {true, false}) {
        QImage image(300, 300, QImage::Format_ARGB32);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        painter.setPen(QPen(Qt::red, 12));
        isSeal ? painter.drawEllipse(20, 20, 260, 260) : painter.drawRect(20, 20, 260, 260);
        painter.end();
        Deck deck = ::deck().slide().picture(image).at(700, 20, 60, 60);
        Shape& shape = deck.lastShape();
        const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();

        layPaper(shape, paper(), image);
        EXPECT_EQ(shape.drawing().geometry() == drawing::Geometry2D("ellipse"), isSeal);
        EXPECT_EQ(shape.width() < 60, isSeal) << "its own edge ends the paper";
        EXPECT_TRUE(takePaperAway(shape));
        EXPECT_EQ(shape.drawing().geometry(), form);
        EXPECT_EQ(shape.frame().toRect(), QRect(700, 20, 60, 60));
    }
}

TEST(PicturePapers, dontShowWhatHasBeenCutOffAPicture)
{
    QImage image(300, 300, QImage::Format_RGB32);
    image.fill(Qt::red);
    QPainter(&image).fillRect(100, 0, 200, 300, Qt::white);
    Deck deck = ::deck().slide().picture(image).at(300, 100, 200, 300);
    Shape& shape = deck.lastShape();
    drawing::Fill picture = shape.drawing().picture();
    picture.setSourceRectangle({1. / 3, 0, 0, 0});
    shape.drawing().setPicture(picture);

    layCard(shape, {280, 80, 240, 340});
    const QImage shown = BEAUTIFYDOCUMENT::paintShapes({&shape.drawing()}, shape.frame(), 340);
    EXPECT_EQ(shown.pixelColor(10, 170), Qt::white);
    EXPECT_TRUE(takePaperAway(shape));
    EXPECT_NEAR(shape.drawing().picture().sourceRectangle().left, 1. / 3, 1e-4);
    EXPECT_TRUE(shape.drawing().picture().stretchRectangle().isNull());
    EXPECT_EQ(shape.frame().toRect(), QRect(300, 100, 200, 300));
}

TEST(PicturePapers, haveNoRoundCornersWhereTheyAreAsWideAsThePage)
{
    for (const bool isWide : {false, true}) {
        Deck deck = ::deck().slide().picture(plainImage(Qt::red)).at(20, 400, 200, 100);
        Shape& shape = deck.lastShape();
        const QSizeF page = deck.on(1).size();
        const QRectF frame = isWide ? QRectF(0, 390, page.width(), page.height() - 390) : QRectF(10, 390, 220, 120);

        layCard(shape, frame);

        const QImage shown = BEAUTIFYDOCUMENT::paintShapes({&shape.drawing()}, shape.frame(), 400);
        EXPECT_EQ(qAlpha(shown.pixel(1, shown.height() - 2)) == 255, isWide);
    }
}

// A lamp or a ball of paper, unlike a logo.
TEST(PicturePapers, aColouredThingOnEverySlideNeedsNone)
{
    constexpr QRgb night = 0xFF181824, orange = 0xFFEFB75F;
    QLinearGradient folds(0, 0, 8, 8);
    folds.setSpread(QGradient::ReflectSpread);
    folds.setColorAt(0, QColor(0xF0E000));
    folds.setColorAt(1, QColor(0x504400));
    QImage ball(160, 160, QImage::Format_ARGB32);
    ball.fill(Qt::transparent);
    QPainter(&ball).fillRect(10, 10, 140, 140, folds);
    Deck deck = ::deck().slide().picture(ball).at(780, 40, 80, 80).slide().picture(ball).at(780, 40, 80, 80);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto paint = [&](QRgb ground) {
        slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground)));
        return S_OK;
    };
    paint(night);

    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return paint(orange); }), S_OK);

    EXPECT_FALSE(hasPaper(deck.shape(1, 1)));
}
