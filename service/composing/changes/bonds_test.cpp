/*
 * Checks the bonds between two things and the bond of a thing with the headline above it. The
 * first test gives partedIn pairs built by small helpers, with a unit of 1, so that all its limits
 * can be read as plain numbers. The second gives leavesHeadline a headline that stays where it is,
 * with letters at the left or in the middle of its frame, and moves a box below it. Both tables
 * hold cases on either side of each rule, since moves that keep a bond matter as much as those
 * that break it.
 */
#include "service/composing/changes/bonds.h"

#include <gtest/gtest.h>

using Thing = Relations::Thing;

static Thing boxAt(const QRectF& box)
{
    Thing thing;
    thing.isPainted = true;
    thing.box = box;
    return thing;
}

// A single line with a length of at most 16 and no form, as leavesLine wants it. The height has to
// be set too, for the distance to the arrow is measured in it.
static Thing labelAt(const QPointF& at)
{
    Thing thing;
    thing.box = {at, QSizeF(16, 12)};
    thing.lines = {thing.box};
    thing.height = 12;
    thing.length = 2;
    return thing;
}

static Thing arrowAt(double x, double top, double bottom)
{
    Thing thing;
    thing.kind = SlideShape::Kind::Line;
    thing.form = "straightConnector1";
    thing.ends = {{x, top}, {x, bottom}};
    thing.box = {x, top, 0, bottom - top};
    return thing;
}

// Lower than one unit and reaching out on both sides of the wheel, whose middle is at 110:
// leavesRail asks for both.
static Thing railAt(double y)
{
    Thing thing = arrowAt(0, y, y);
    thing.ends = {{20, y}, {300, y}};
    thing.box = {20, y, 280, 0};
    return thing;
}

TEST(Bonds, holdWhatTouchesHasOneSpanOrNamesALine)
{
    // The badge overlaps its card by 5, then stands 10 away, where 3 is the limit. Widths and
    // heights may differ by 4, so 10 breaks them. In the row that becomes a column the two now
    // overlap across, which they didn't before, so their heights are no longer compared. The label
    // is 6 from its arrow, then 106, where 1.6 * 12 = 19.2 is allowed.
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
    // A copy, so that the ids can be set on it. partedIn reads them from the earlier state, so the
    // later one needs none.
    for (auto one : cases) {
        one.one.id = 1;
        one.other.id = 2;
        EXPECT_EQ(partedIn({{&one.one, &one.oneNow}, {&one.other, &one.otherNow}}, 1),
                  one.arePart ? QSet<int>({1, 2}) : QSet<int>())
            << one.what;
    }
}

TEST(Bonds, keepWhatStandsInLineWithTheHeadline)
{
    const auto headlineAt = [](const QRectF& frame, const QRectF& letters) {
        Thing thing;
        thing.frame = frame;
        thing.box = letters;
        return thing;
    };
    // These letters begin 7 behind their frame, and a box may start in line with either. Their
    // middle is at 143 and that of the frame at 356, so nothing can share one middle with both.
    const Thing atLeft = headlineAt({36, 20, 640, 40}, {43, 28, 200, 24});
    // Here the letters and the frame share the middle at 356, so where the frame begins doesn't
    // matter.
    const Thing inMiddle = headlineAt({36, 20, 640, 40}, {256, 28, 200, 24});
    // Boxes may end up 4 off the start or the middle: 52 is 9 from the letters at 43, and a middle
    // at 406 is 50 from 356. Below a headline at the left the margin begins at 36 - 4 = 32, so 20
    // is in it. Below a centred one it begins at 36 / 2 = 18, so 30 is fine and 10 isn't. A box at
    // 0 reaches the page's edge and is left out.
    const struct {
        const char* what;
        Thing headline, was, now;
        bool leaves;
    } cases[] = {
        {"from the frame to the letters", atLeft, boxAt({36, 80, 300, 200}), boxAt({43, 80, 320, 213}), false},
        {"to the right", atLeft, boxAt({43, 80, 300, 200}), boxAt({52, 80, 320, 213}), true},
        {"into the margin", atLeft, boxAt({90, 80, 300, 200}), boxAt({20, 80, 420, 280}), true},
        {"up to the page's edge", atLeft, boxAt({43, 80, 300, 200}), boxAt({0, 80, 420, 280}), false},
        {"around the middle", inMiddle, boxAt({206, 80, 300, 200}), boxAt({156, 80, 400, 267}), false},
        {"off the middle", inMiddle, boxAt({206, 80, 300, 200}), boxAt({206, 80, 400, 267}), true},
        {"a row below the middle becomes wider", inMiddle, boxAt({37, 80, 140, 165}), boxAt({30, 80, 150, 177}), false},
        {"a row below the middle goes up to the margin", inMiddle, boxAt({37, 80, 140, 165}), boxAt({10, 80, 160, 189}),
         true},
        {"off the middle of letters that begin at the left", atLeft, boxAt({93, 80, 100, 50}),
         boxAt({93, 80, 200, 100}), false},
    };
    // The headline is its own later state, so only the box below it moves.
    for (const auto& one : cases)
        EXPECT_EQ(leavesHeadline({&one.was, &one.now}, {&one.headline, &one.headline}, 1), one.leaves) << one.what;
}
