/*
 * Draws the same blue quarter of a disc as a picture on three slides, once beside a real disc and
 * twice with no shape near it, and then changes only the disc. Pictures on all three slides must
 * take the disc's new colour, while their empty corner stays transparent.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <QPainter>

using drawing::Color;
using drawing::Fill;

static QImage quarterOfDisc(QRgb color)
{
    QImage picture(100, 100, QImage::Format_ARGB32);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(color));
    // The ellipse has its centre at (0, 100) and a radius of 100, so the image cuts it down to its
    // upper right quarter.
    painter.drawEllipse(-100, 0, 200, 200);
    return picture;
}

TEST(PicturedForms, theyGoWithShapesInTheirColourAlsoWhereTheyStandAlone)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF2255FF, green = 0xFF2A7A55;
    Deck made = deck().slide().slide().slide();
    Shape& disc = made.shape().at(100, 100, 100, 100).lastShape();
    disc.setFill(Fill::solid(Color::fromRgb(blue)));
    std::vector<const Shape*> forms;
    for (const auto& [slide, place] : {std::pair(3, QRectF(300, 100, 100, 100)), // beside the disc
                                       {1, {300, 100, 100, 100}},
                                       {2, {860, 440, 100, 100}}}) // it ends at the edge, where no logo does
        forms.push_back(
            made.on(slide).shapes().addPicture(drawing::PictureAtom::fromImage(quarterOfDisc(blue)), place));
    // The second round starts from green pictures, so it also shows that a form can be changed
    // again after its first change.
    for (const QRgb color : {green, blue}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook(made.presentation().slides().all(), SlideMemory::Colors,
                              [&] { return disc.setFill(Fill::solid(Color::fromRgb(color))); });
        }),
                  S_OK);
        for (const Shape* form : forms) {
            const QImage seen = theme_color::paintAlone(*form);
            EXPECT_EQ(seen.pixel(seen.width() / 4, seen.height() / 2), color);
            EXPECT_EQ(qAlpha(seen.pixel(seen.width() - 2, 1)), 0);
        }
    }
}
