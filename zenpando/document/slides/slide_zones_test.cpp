// Free room beside shapes and diagrams.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_zones.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

// GoogleTest finds a printer in the namespace of its type. For QRect that is the global one, so
// this can't move into the unnamed namespace below.
static void PrintTo(const QRect& r, std::ostream* out)
{
    *out << r.x() << ", " << r.y() << " " << r.width() << " x " << r.height();
}

namespace
{

using Zones = QVector<QRect>;

// Starts with an empty list each time, since zones are appended.
Zones zonesBeside(Shape& shape)
{
    Zones zones;
    EXPECT_EQ(getSlideZoneInfos(&shape, &zones), S_OK);
    return zones;
}

} // namespace

// On slides of 960 × 540 points; the shape stands at (400, 200) and measures 100 × 50.
TEST(SlideZones, endAtShapesInTheWay)
{
    const Zones wholeSlide = {{0, 0, 960, 540}};
    // The shape above ends at 100 and the gap adds 3, hence 103 and a height of 540 - 103 = 437.
    // The one touching at 500 leaves no way to the right, and the gap then takes the zone back to
    // 497, inside the shape's own edge.
    const struct {
        const char* name;
        QRectF other;
        Zones zones;
    } cases[] = {
        {"above", {350, 50, 200, 50}, {{0, 103, 960, 437}}},
        {"above, but elsewhere", {600, 50, 100, 50}, {{0, 103, 960, 437}, {0, 0, 597, 540}}},
        {"a line above", {350, 100, 200, 0}, {{0, 103, 960, 437}}},
        {"a line beside it", {550, 225, 100, 0}, wholeSlide},
        {"below it in part", {450, 225, 400, 300}, wholeSlide},
        {"touching it", {500, 0, 100, 540}, {{0, 0, 497, 540}}},
        {"outside the slide", {1000, 200, 100, 100}, wholeSlide},
    };
    for (const auto& one : cases) {
        Deck made = deck().slide().shape().shape();
        made.presentation().pageSetup().setSize(960, 540);
        made.shape(1, 1).setFrame({400, 200, 100, 50});
        made.shape(1, 2).setFrame(one.other);
        EXPECT_EQ(zonesBeside(made.shape(1, 1)), one.zones) << one.name;
        // A hidden shape is no wall, so each case ends with the whole slide.
        made.shape(1, 2).setVisible(false);
        EXPECT_EQ(zonesBeside(made.shape(1, 1)), wholeSlide) << one.name;
    }
    EXPECT_EQ(getSlideZoneInfos(nullptr, nullptr), E_FAIL);
}

TEST(SlideZones, lieAroundWholeDiagrams)
{
    Deck one = deck().slide();
    one.presentation().pageSetup().setSize(960, 540);
    // The items cover 100 to 150 and 200 to 250 down, which makes one region 150 high.
    for (const int item : {1, 2})
        one.shape()
            .at(100, 100.0F * item, 200, 50)
            .tagged(TagKey::unitType, "l_h_f")
            .tagged(TagKey::unitIndex, QStringLiteral("1_%1_1").arg(item))
            .tagged(TagKey::diagramGroupCode, "l1-1")
            .tagged(TagKey::templateIndex, "7");
    one.shape().at(600, 0, 100, 540);
    // Built once the shapes have their tags, from which the key is put together.
    KBeautifySlide units(&one.on(1));
    units.buildUnits();
    QRect diagram;
    Zones zones;
    EXPECT_EQ(getUnitZoneInfos("diagram*7*l1-1*l*1", units, &diagram, &zones), S_OK);
    EXPECT_EQ(diagram, QRect(100, 100, 200, 150));
    EXPECT_EQ(zones, (Zones{{0, 0, 597, 540}}));
    // No diagram has template 8. That is no error: the rectangle is empty and the code still S_OK.
    EXPECT_EQ(getUnitZoneInfos("diagram*8*l1-1*l*1", units, &diagram, &zones), S_OK);
    EXPECT_TRUE(diagram.isEmpty());
}
