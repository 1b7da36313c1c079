/*
 * Checks which pairs of things partedIn reports when both have changed their places. Small helpers
 * build a box, a short label, an upright arrow and a level rail. A table then gives each pair as
 * it was and as it is now, and whether the bond between them broke. A broken bond has to name both
 * things, an unbroken one nothing.
 */
#include "service/composing/bonds.h"

#include <gtest/gtest.h>

using Thing = Relations::Thing;

static Thing boxAt(const QRectF& box)
{
    Thing thing;
    thing.isPainted = true;
    thing.box = box;
    return thing;
}

static Thing labelAt(const QPointF& at)
{
    Thing thing;
    thing.box = {at, QSizeF(16, 12)};
    thing.lines = {thing.box};
    thing.height = 12;
    thing.length = 2;
    return thing;
}

// The box of an upright arrow has no width, so its place is told by its ends and its left edge
// alone.
static Thing arrowAt(double x, double top, double bottom)
{
    Thing thing;
    thing.kind = SlideShape::Kind::Line;
    thing.form = "straightConnector1";
    thing.ends = {{x, top}, {x, bottom}};
    thing.box = {x, top, 0, bottom - top};
    return thing;
}

static Thing railAt(double y)
{
    // Only the kind and the form of the arrow are kept. Ends and box are set anew, since a level
    // line runs across, here from 20 to 300, with a box of no height.
    Thing thing = arrowAt(0, y, y);
    thing.ends = {{20, y}, {300, y}};
    thing.box = {20, y, 280, 0};
    return thing;
}

TEST(Bonds, holdWhatTouchesHasOneSpanOrNamesALine)
{
    const struct {
        const char* what;
        Thing one, other, oneNow, otherNow;
        bool arePart;
    } cases[] = {
        {"a badge grows with its card", boxAt({40, 90, 20, 20}), boxAt({20, 105, 100, 60}), boxAt({40, 80, 24, 24}),
         boxAt({20, 98, 120, 72}), false},
        {"a badge leaves its card", boxAt({40, 90, 20, 20}), boxAt({20, 105, 100, 60}), boxAt({40, 80, 20, 20}),
         boxAt({20, 110, 100, 60}), true},
        {"a column becomes wider with its heading", boxAt({20, 60, 100, 20}), boxAt({20, 90, 100, 60}),
         boxAt({20, 60, 120, 20}), boxAt({20, 90, 120, 60}), false},
        {"a column becomes wider than its heading", boxAt({20, 60, 100, 20}), boxAt({20, 90, 100, 60}),
         boxAt({20, 60, 100, 20}), boxAt({20, 90, 110, 60}), true},
        {"one step of a row becomes higher", boxAt({20, 60, 100, 40}), boxAt({130, 60, 90, 40}),
         boxAt({20, 50, 100, 60}), boxAt({130, 60, 90, 40}), true},
        {"a row becomes a column", boxAt({20, 60, 100, 40}), boxAt({130, 60, 90, 40}), boxAt({20, 60, 100, 40}),
         boxAt({20, 110, 90, 40}), false},
        {"an arrow goes on without what it means", labelAt({106, 70}), arrowAt(100, 60, 90), labelAt({206, 70}),
         arrowAt(100, 60, 90), true},
        {"a wheel leaves its rail", boxAt({100, 80, 20, 20}), railAt(100), boxAt({100, 60, 20, 20}), railAt(100), true},
        {"a wheel moves along its rail", boxAt({100, 80, 20, 20}), railAt(100), boxAt({180, 60, 20, 20}), railAt(80),
         false},
        {"an arrow takes along what it means", labelAt({106, 70}), arrowAt(100, 60, 90), labelAt({206, 70}),
         arrowAt(200, 60, 90), false},
    };
    // Taken by value, since the table is const and the ids have to be set. The pairs hold pointers
    // into this copy, which lives until the round ends. Only the earlier state gets ids, and the
    // expected set names those.
    for (auto one : cases) {
        one.one.id = 1;
        one.other.id = 2;
        EXPECT_EQ(partedIn({{&one.one, &one.oneNow}, {&one.other, &one.otherNow}}, 1),
                  one.arePart ? QSet<int>({1, 2}) : QSet<int>())
            << one.what;
    }
}
