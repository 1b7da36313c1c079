/*
 * Checks group conversions with tables of groups and members: that toInside reverses toOutside,
 * that the result agrees with plain matrices where nothing is scaled, and that stretching follows
 * a member's own sides. Every group meets every member, so a new row in either table is tested
 * against the whole other table.
 */
#include "host/drawing/placement.h"

#include <gtest/gtest.h>

#include <cmath>

using drawing::GroupSpace;
using drawing::Placement;

namespace
{

struct GroupCase {
    const char* name;
    Placement group;
    QRectF inner;
};

Placement placed(const QRectF& rectangle, double rotation = 0, bool flipH = false, bool flipV = false)
{
    Placement placement = Placement::of(rectangle);
    placement.rotation = rotation;
    placement.isFlippedHorizontally = flipH;
    placement.isFlippedVertically = flipV;
    return placement;
}

const GroupCase groups[] = {
    {"plain", placed({100, 100, 400, 200}), {100, 100, 400, 200}},
    {"scaled", placed({100, 100, 400, 200}), {0, 0, 200, 50}},
    {"turned", placed({100, 100, 400, 200}, 30), {100, 100, 400, 200}},
    {"mirrored", placed({100, 100, 400, 200}, 0, true), {100, 100, 400, 200}},
    {"turned, mirrored twice, scaled", placed({100, 100, 400, 200}, 250, true, true), {50, 0, 100, 100}},
    {"turned and mirrored", placed({100, 100, 400, 200}, 80, false, true), {0, 0, 800, 100}},
};

// These cover upright and sideways angles, single flips and a member without width; 90 and 300
// degrees take the crosswise scales.
const Placement members[] = {
    placed({120, 110, 50, 20}),
    placed({120, 110, 50, 20}, 20),
    placed({120, 110, 50, 20}, 90, true),
    placed({0, 0, 0, 30}, 300, false, true),
};

void expectSame(const Placement& a, const Placement& b)
{
    EXPECT_NEAR(a.center.x(), b.center.x(), 1e-6);
    EXPECT_NEAR(a.center.y(), b.center.y(), 1e-6);
    EXPECT_NEAR(a.size.width(), b.size.width(), 1e-6);
    EXPECT_NEAR(a.size.height(), b.size.height(), 1e-6);
    // The remainder wraps the difference, so 359.9999999 and 0 degrees count as equal.
    EXPECT_NEAR(std::remainder(a.rotation - b.rotation, 360.0), 0, 1e-6);
    EXPECT_EQ(a.isFlippedHorizontally, b.isFlippedHorizontally);
    EXPECT_EQ(a.isFlippedVertically, b.isFlippedVertically);
}

} // namespace

TEST(Placement, goesOutOfAGroupAndBackInUnchanged)
{
    for (const GroupCase& one : groups) {
        SCOPED_TRACE(one.name);
        const GroupSpace space(one.group, one.inner);
        for (const Placement& member : members)
            expectSame(space.toInside(space.toOutside(member)), member);
    }
}

// What a member looks like must not depend on whether the group or the member itself carries the turn and the flips.
TEST(Placement, matchesTheGroupsOwnTransform)
{
    for (const GroupCase& one : groups) {
        // Only the unscaled groups can be compared: a matrix that stretches unevenly would shear a
        // member at 20 degrees, which toOutside never does.
        if (one.inner.size() != one.group.size)
            continue;
        SCOPED_TRACE(one.name);
        for (const Placement& member : members) {
            const Placement outside = GroupSpace(one.group, one.inner).toOutside(member);
            QTransform whole = one.group.transform();
            // The group's matrix expects its top-left corner at (0, 0), while members count from
            // the inner rectangle's origin.
            whole.translate(-one.inner.x(), -one.inner.y());
            // Three points that aren't on one line settle the whole mapping, including turn and
            // flips.
            for (const QPointF& corner : {QPointF(0, 0), QPointF(50, 0), QPointF(7, 20)}) {
                const QPointF expected = whole.map(member.transform().map(corner));
                const QPointF seen = outside.transform().map(corner);
                EXPECT_NEAR(seen.x(), expected.x(), 1e-6);
                EXPECT_NEAR(seen.y(), expected.y(), 1e-6);
            }
        }
    }
}

TEST(Placement, aGroupStretchesMembersAlongItsOwnSides)
{
    const GroupSpace twiceAsWide(placed({0, 0, 200, 100}), {0, 0, 100, 100});
    EXPECT_EQ(twiceAsWide.toOutside(placed({10, 10, 20, 30})).size, QSizeF(40, 30));
    // Lying on its side, the member has its height along the doubled width: 30 becomes 60 and 20
    // stays.
    EXPECT_EQ(twiceAsWide.toOutside(placed({10, 10, 20, 30}, 90)).size, QSizeF(20, 60));
}

TEST(Placement, survivesGroupsWithoutAnArea)
{
    // Scaling the width by 0 / 0 would make the positions NaN; the scale has to stay 1.
    const GroupSpace flat(placed({10, 10, 0, 100}), {10, 10, 0, 100});
    expectSame(flat.toOutside(placed({10, 20, 0, 50})), placed({10, 20, 0, 50}));
}
