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
