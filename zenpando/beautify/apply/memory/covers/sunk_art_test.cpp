/*
 * Builds a cover with a heading and two or eight lines above a large ellipse, and checks that the
 * ellipse sinks for the eight alone. In both cases the lines must end above it and be larger than
 * 17 points.
 */
#include "zenpando/beautify/apply/memory/covers/sunk_art.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(SunkArt, makesRoomForManyLinesAndStaysBelowFew)
{
    const TestRuntime runtime;
    testApplication();
    for (const int count : {2, 8}) {
        QStringList names;
        for (int number = 1; number <= count; ++number)
            names.append(QStringLiteral("Team member %1").arg(number));
        Deck made =
            deck().slide().textBox("Harvest").at(64, 30, 832, 70).textBox(names.join('\r')).at(64, 110, 832, 200);
        made.shape(1, 1).textFrame().textRange().font().setSize(50);
        // The copy is taken before the ellipse is added, so the ellipse has no counterpart in it
        // and counts as drawn by the look.
        const auto former = _Presentation::createLike(made.presentation());
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(*former, 0, nullptr), S_OK);
        Shape& sun = *made.on(1).shapes().addShape("ellipse", 280, 340, 400, 400);
        const TextRange lines = made.shape(1, 2).textFrame().textRange();
        // Eight names at 16 instead of 24 keep (350 + 104 * 16) / (350 + 104 * 24), about 0.71 of
        // the size, which is below 0.9. Two names at 24 have lost nothing.
        lines.font().setSize(count > 2 ? 16 : 24);
        TextSizes sizes{{QStringLiteral("Harvest"), 50}};
        for (const QString& name : names)
            sizes[name] = 24;

        made.tool().change([&] {
            EXPECT_EQ(sinkArtBelowWords(sizes, *former->slides().item(1), made.on(1)), count > 2);
            return S_OK;
        });
        EXPECT_EQ(sun.top() > 340, count > 2);
        EXPECT_GT(lines.font().size(), 17);
        EXPECT_LT(shapeWordBounds(made.shape(1, 2)).bottom(), sun.top());
    }
}
