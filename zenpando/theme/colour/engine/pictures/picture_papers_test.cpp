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
