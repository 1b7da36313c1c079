/*
 * Checks the kinds that lookAt() gives to stored and painted pictures, and then what the edges of
 * a picture reveal: its ground, where the drawn part ends and how much room is clear. The painted
 * pictures use plain rectangles with known coordinates, so the expected shares can be worked out
 * by hand. Painters are ended before their picture is examined.
 */
#include "service/reading/sight.h"

#include "service/composing/workpiece/workpiece.h"
#include "service/reading/edges.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QDir>
#include <QPainter>

TEST(Vision, tellsWhatTheServicesPicturesShow)
{
    const QDir folder("bin/service-data");
    const struct {
        const char* picture;
        const char* kind;
    } cases[] = {{"logo", "logo"}, {"photo", "photo"}, {"plant", "photo"}};
    for (const auto& one : cases) {
        const QStringList files = folder.entryList({QString(one.picture) + "-*.png"});
        // Stops the test before files[0] is used if no file, or more than one, fits the name.
        ASSERT_EQ(files.size(), 1) << one.picture;
        const QImage picture(folder.filePath(files[0]));
        const Sight sight = lookAt(picture);
        EXPECT_EQ(sight.kind, one.kind) << one.picture;
        EXPECT_FALSE(sight.object.isNull()) << one.picture;
        EXPECT_EQ(sight.mask.size(), picture.size()) << one.picture;
        EXPECT_TRUE(picture.rect().contains(sight.object)) << one.picture;
    }
}

TEST(Vision, knowsWhatMustNotBeCropped)
{
    // Calls the drawing function with 0 to 8, so one rectangle in it becomes a row of nine.
    const auto kindOf = [](const std::function<void(QPainter&, int)>& draw) {
        QImage picture(600, 400, QImage::Format_RGB32);
        picture.fill(Qt::white);
        QPainter painter(&picture);
        for (int i = 0; i < 9; ++i)
            draw(painter, i);
        painter.end();
        return lookAt(picture).kind.toStdString();
    };
    // Lines at heights 20 to 380 and at columns 20 to 580 form a grid of eight by eight cells.
    EXPECT_EQ(kindOf([](QPainter& painter, int i) {
                  painter.fillRect(20, 20 + 45 * i, 560, 2, Qt::black);
                  painter.fillRect(20 + 70 * i, 20, 2, 360, Qt::black);
              }),
              "biaoge");
    // The negative heights let the bars rise from a common foot at 380, from 40 up to 280 pixels
    // tall.
    EXPECT_EQ(
        kindOf([](QPainter& painter, int i) { painter.fillRect(30 + 60 * i, 380, 42, -40 - 30 * i, Qt::darkCyan); }),
        "tubiao");
    EXPECT_EQ(kindOf([](QPainter& painter, int i) {
                  painter.setFont(QFont("Carlito", 18));
                  painter.drawText(20, 40 + 40 * i, "Sow in spring, water in summer, reap in autumn");
              }),
              "wenzi");
}

TEST(Vision, takesNoColourfulScreenForAPhoto)
{
    QImage game(600, 400, QImage::Format_RGB32);
    QPainter painter(&game);
    // 30 by 20 tiles of 20 pixels cover the whole picture. The factors 97 and 31 scatter hue and
    // brightness, so no few colours dominate.
    for (int i = 0; i < 600; ++i)
        painter.fillRect(i % 30 * 20, i / 30 * 20, 20, 20, QColor::fromHsv(i * 97 % 360, 160, 40 + i * 31 % 200));
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    game.save(&buffer, "PNG");
    EXPECT_EQ(lookAt(game).kind, "photo") << "its colours alone tell nothing";
    // PNG keeps the pixels exact: within a tile, 361 of 400 equal their left and upper neighbours,
    // far more than isPainted() asks for.
    EXPECT_FALSE(mayBeCropped(lookAtPicture(png).kind));
}

TEST(Vision, leavesOutRowsThatWereCaughtWithAScreenshot)
{
    QImage screenshot(600, 400, QImage::Format_RGB32);
    screenshot.fill(Qt::black);
    QPainter painter(&screenshot);
    // Ends at row 394, so four black rows separate it from the white strip at 398. The bottom of
    // the drawn part must fall into that gap.
    painter.fillRect(20, 20, 300, 374, Qt::gray); // words, close to the lower edge
    painter.fillRect(0, 398, 600, 2, Qt::white);
    painter.end();
    const Edges edges = lookAtEdges(screenshot, screenshot.rect());
    EXPECT_EQ(edges.ground, QColor(Qt::black));
    EXPECT_GT(edges.drawn.bottom(), 394 / 400.0 - 0.001);
    EXPECT_LE(edges.drawn.bottom(), 398 / 400.0);
}

TEST(Vision, seesWhatACropHides)
{
    QImage page(600, 400, QImage::Format_RGB32);
    page.fill(Qt::white);
    QPainter painter(&page);
    for (const int line : {40, 100, 160, 220})
        painter.fillRect(60, line, 480, 20, Qt::black);
    painter.end();
    EXPECT_EQ(lookAtEdges(page, page.rect()).clear, 1);
    // The crop starts at 80, between two bars. From the bar at 100 up to the end of the one above,
    // at 60, there are 40 rows, given as a share of the width of 600.
    EXPECT_NEAR(lookAtEdges(page, {0, 80, 600, 320}).clear, 40 / 600.0, 0.01); // up to the line above
}

TEST(Vision, seesWhatRunsOffThePicture)
{
    // At 60 the grey block keeps clear of the left edge; at 0 it touches it, and nothing is left
    // clear. The blue block stays inside in both cases.
    for (const auto& [left, clear] : {std::pair(60, 1.0), {0, 0.0}}) {
        QImage poster(600, 400, QImage::Format_RGB32);
        poster.fill(Qt::yellow);
        QPainter painter(&poster);
        painter.fillRect(left, 200, 120, 90, Qt::darkGray);
        painter.fillRect(300, 120, 240, 40, Qt::blue);
        painter.end();
        EXPECT_EQ(lookAtEdges(poster, poster.rect()).clear, clear) << left;
    }
}

TEST(Vision, leavesOutSoftShadowsButNoLettersThatThePageShinesThrough)
{
    // The two values lie on either side of 128, below which coarse() takes a pixel for
    // transparent.
    for (const auto& [alpha, isPart] : {std::pair(110, false), {183, true}}) {
        QImage logo(450, 160, QImage::Format_ARGB32);
        logo.fill(Qt::transparent);
        QPainter painter(&logo);
        painter.fillRect(0, 0, 130, 160, QColor(255, 150, 50));
        painter.fillRect(150, 30, 300, 90, QColor(0, 0, 0, alpha));
        painter.end();
        QByteArray png;
        QBuffer buffer(&png);
        logo.save(&buffer, "PNG");
        // The orange field ends at 130 of 450, about 0.29, so the right end passes 0.95 only if
        // the translucent field counts.
        EXPECT_EQ(lookAtPicture(png).shown.right() > 0.95, isPart) << alpha;
    }
}
