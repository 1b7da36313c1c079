/*
 * Marks the drawings on a small slide and checks which shapes then count as parts of one, once
 * with a partly transparent picture and once with an opaque one.
 */
#include "zenpando/theme/template/slide/drawings.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(MarkedDrawings, aPictureAndWhatIsDrawnToItAreOne)
{
    const TestRuntime runtime;
    testApplication();
    QImage ball(90, 90, QImage::Format_ARGB32_Premultiplied);
    ball.fill(Qt::transparent);
    QPainter(&ball).fillRect(10, 0, 70, 90, Qt::yellow);
    for (const bool isPhoto : {false, true}) {
        // Cord ends at 45 and Cap begins at 42; Cap ends at 64 and the picture begins at 60, so
        // each overlaps the next.
        Deck made = deck().slide().shape("Cord").at(480, 0, 0, 45).shape("Cap").at(460, 42, 40, 22);
        made.picture(isPhoto ? plainImage(Qt::yellow, 90, 90) : ball).at(435, 60, 90, 90).lastShape().setName("Ball");
        made.shape("Band").at(0, 100, 960, 20).shape("Dot").at(600, 60, 20, 20);
        theme_template::markDrawings(made.on(1));
        for (const auto& [name, belongs] :
             {std::pair("Cord", !isPhoto), {"Cap", !isPhoto}, {"Band", false}, {"Dot", false}})
            EXPECT_EQ(theme_template::isInDrawing(*made.on(1).shapes().item(name)), belongs) << name << isPhoto;
    }
}
