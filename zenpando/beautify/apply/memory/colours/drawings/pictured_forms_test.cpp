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
    painter.drawEllipse(-100, 0, 200, 200);
    return picture;
}

TEST(PicturedForms, theyGoWithShapesInTheirColourUnlessAsManyStandAlone)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF2255FF, green = 0xFF2A7A55;
    for (const bool isElsewhere : {false, true}) {
        Deck made = deck().slide();
        Shape& disc = made.shape().at(100, 100, 100, 100).lastShape();
        disc.setFill(Fill::solid(Color::fromRgb(blue)));
        const auto addForm = [&](int slide) {
            return made.on(slide).shapes().addPicture(drawing::PictureAtom::fromImage(quarterOfDisc(blue)),
                                                      {300, 100, 100, 100});
        };
        const Shape* form = addForm(1);
        if (isElsewhere) {
            made.slide();
            addForm(2);
        }
        for (const QRgb color : {green, blue}) {
            ASSERT_EQ(made.tool().change([&] {
                return changeLook(made.presentation().slides().all(), SlideMemory::Colors,
                                  [&] { return disc.setFill(Fill::solid(Color::fromRgb(color))); });
            }),
                      S_OK);
            const QImage seen = theme_color::paintAlone(*form);
            EXPECT_EQ(seen.pixel(seen.width() / 4, seen.height() / 2), isElsewhere ? blue : color);
            EXPECT_EQ(qAlpha(seen.pixel(seen.width() - 2, 1)), 0);
        }
    }
}
