// What needs no document: unit types, unit indexes, geometry, names of forms.
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/view_access.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

// GoogleTest finds this by argument-dependent lookup when an expectation fails, so it has to stay
// in the global namespace, where QRectF lives.
static void PrintTo(const QRectF& r, std::ostream* out)
{
    *out << r.x() << ", " << r.y() << " " << r.width() << " x " << r.height();
}

TEST(UnitTypes, onlySingleLettersHaveShortNames)
{
    const std::pair<QString, QString> cases[] = {{"a", "tit"}, {"x", "icon"}, {"β", "tbl"}, {"θ", "vid"}, {"A", ""},
                                                 {"i", ""},    {"γ", ""},     {"h_a", ""},  {"", ""}};
    for (const auto& [letter, name] : cases)
        EXPECT_EQ(unitTypeShortName(letter), name) << letter.toStdString();
}

// The letter a alone is a title, but a_b is not, although it starts with one. The header and
// footer test does take a compound, h_f.
TEST(UnitTypes, testsCompareTheWholeText)
{
    EXPECT_TRUE(isTitleUnitType("a"));
    EXPECT_FALSE(isTitleUnitType("A"));
    EXPECT_FALSE(isTitleUnitType("a_b"));
    EXPECT_TRUE(isTableUnitType("β"));
    EXPECT_TRUE(isTextBearingUnitType("v"));
    EXPECT_FALSE(isTextBearingUnitType("d"));
    EXPECT_TRUE(isUnitTypeHF("h_f"));
    EXPECT_TRUE(isValidTemplateCategory("quarxdiag"));
    EXPECT_FALSE(isValidTemplateCategory("Custom"));
}

// The last part is the unit itself and is passed over, so l alone has nothing above it. In r_l_h_f
// the search goes from the end past h and stops at l.
TEST(UnitTypes, theNearestDiagramIsAboveTheUnitItself)
{
    const std::pair<QString, QString> cases[] = {{"r_l_h_f", "l"}, {"l_f", "l"}, {"l", ""}, {"h_f", ""}, {"", ""}};
    for (const auto& [type, above] : cases)
        EXPECT_EQ(graphicTypeAbove(type), above) << type.toStdString();
}

// The other parts stay as written, even the empty one in 2__4. A part that is no number counts as
// 0, so x shifted by 2 becomes 2. An index too short for the part asked for is unchanged, and the
// part code 9 falls back to the first number.
TEST(UnitTypes, shiftingTouchesOneNumberOfTheIndex)
{
    const struct {
        const char* index;
        int part;
        int delta;
        const char* shifted;
    } cases[] = {{"2_3_4", LastPart, 1, "2_3_5"},  {"2_3_4", SecondToLastPart, -1, "2_2_4"},
                 {"2_3_4", FirstPart, 5, "7_3_4"}, {"2__4", FirstPart, 1, "3__4"},
                 {"x_1", FirstPart, 2, "2_1"},     {"5", SecondToLastPart, 1, "5"},
                 {"", LastPart, 1, "1"},           {"2_3", 9, 1, "3_3"}};
    for (const auto& one : cases)
        EXPECT_EQ(shiftUnitIndex(one.index, one.part, one.delta), one.shifted) << one.index;
}

// The target frame comes before the source frame. From 100 x 100 to 200 x 50 the factors are 2 and
// 0.5, so x becomes 100 + 10 * 2 = 120 and y becomes 5. A source frame without height or width
// must not lead to a division by zero: the line lands on the target's top or left edge and stays
// flat.
TEST(Geometry, linesKeepTheirScaleBetweenFrames)
{
    const QRectF frame(0, 0, 100, 100);
    EXPECT_EQ(mapRectBetweenFrames({10, 10, 20, 20}, frame, frame), QRectF(10, 10, 20, 20));
    EXPECT_EQ(mapRectBetweenFrames({10, 10, 20, 20}, {100, 0, 200, 50}, frame), QRectF(120, 5, 40, 10));
    EXPECT_EQ(mapRectBetweenFrames({0, 5, 100, 0}, {0, 50, 200, 80}, {0, 5, 100, 0}), QRectF(0, 50, 200, 0));
    EXPECT_EQ(mapRectBetweenFrames({5, 0, 0, 100}, {50, 0, 80, 200}, {5, 0, 0, 100}), QRectF(50, 0, 0, 200));
}

// The obstacle starts 10 to the right, so the room reaches 10 to both sides, and the aspect of 2
// makes it 10 high. The second obstacle ends at -3, which leaves a width of 2 * 3 = 6. A point
// inside an obstacle gets an empty rectangle at its own place, and without obstacles there is no
// limit to measure, so the result is null.
TEST(Geometry, roomAroundAPointEndsAtTheNearestObstacle)
{
    const QRectF beside(10, -100, 50, 200);
    EXPECT_EQ(rectForPoint({0, 0}, 2, {beside}), QRectF(-10, -5, 20, 10));
    EXPECT_EQ(rectForPoint({0, 0}, 2, {beside, QRectF(-4, -100, 1, 200)}).width(), 6);
    EXPECT_EQ(rectForPoint({20, 0}, 2, {beside}), QRectF(20, 0, 0, 0));
    EXPECT_TRUE(rectForPoint({0, 0}, 2, {}).isNull());
}

TEST(Geometry, smallCalculations)
{
    EXPECT_EQ(pointsToTwips(1.5), 30);
    EXPECT_EQ(twipsToPoints(30), 1.5);
    EXPECT_EQ(fitSizeToAspect(2, {100, 100}), QSizeF(100, 50));
    EXPECT_EQ(fitSizeToAspect(0.5, {100, 100}), QSizeF(50, 100));
    EXPECT_EQ(unitedRect({{0, 0, 1, 1}, {5, 5, 1, 1}}), QRectF(0, 0, 6, 6));
    // The first number is taken from the second: 4 - 10 would be -6 and is raised to 0.
    EXPECT_EQ(nonNegativeDiff(10, 4), 0);
    EXPECT_EQ(nonNegativeDiff(4, 10), 6);
    EXPECT_DOUBLE_EQ(lengthToPoints(Centimetres, 2.54), 72);
    // A unit code that isn't known leaves the number as it is.
    EXPECT_DOUBLE_EQ(lengthToPoints(9, 5), 5);
    // 1440 twips are an inch, here 96 pixels. Across, the zoom of 2 and the offset of 7 give 96 *
    // 2 + 7 = 199; the height is 96 / 2 = 48 at a zoom of 1.
    EXPECT_EQ(twipsRectToPixels({96, 96, 2, 1, 7, 0}, {1440, 1440, 1440, 720}), QRectF(199, 96, 192, 48));
}

// Coverage is the share of the second rectangle that lies on the first: 10 of 20 across, so 0.5.
// Fill is the share of the first that the second takes up, here 0.6. Both must be above the limit,
// not equal to it. A line has no area, yet counts as covered when it lies on the page.
TEST(Geometry, sharesOfRectangles)
{
    const QRectF page(0, 0, 100, 100);
    EXPECT_TRUE(rectCoverageExceeds(page, {90, 0, 20, 10}, 0.4));
    EXPECT_FALSE(rectCoverageExceeds(page, {90, 0, 20, 10}, 0.5));
    EXPECT_TRUE(rectCoverageExceeds(page, {50, 0, 0, 100}, 0.9)); // a line
    EXPECT_FALSE(rectCoverageExceeds({}, {0, 0, 10, 10}, 0));
    EXPECT_TRUE(rectFillExceeds(page, {0, 0, 100, 60}, 0.5));
    EXPECT_FALSE(rectFillExceeds(page, {0, 0, 100, 60}, 0.6));
}

// The centre (50, 25) stays in place, so the turned box starts at 50 - 25 = 25 and 25 - 50 = -25.
// The tolerance absorbs the rounding of sine and cosine.
TEST(Geometry, aQuarterTurnSwapsWidthAndHeight)
{
    const QRectF turned = rotatedRectBounds({0, 0, 100, 50}, 90, {50, 25});
    EXPECT_NEAR(turned.left(), 25, 1e-6);
    EXPECT_NEAR(turned.top(), -25, 1e-6);
    EXPECT_NEAR(turned.width(), 50, 1e-6);
    EXPECT_NEAR(turned.height(), 100, 1e-6);
    // Clockwise, as shapes turn: what was the top left corner is now the top right one.
    const QPointF topLeft = rotatedRectCorners({0, 0, 100, 50}, 90, {50, 25})[1];
    EXPECT_NEAR(topLeft.x(), 75, 1e-6);
    EXPECT_NEAR(topLeft.y(), -25, 1e-6);
}

TEST(SlideSizes, unknownScreensCountAsWide)
{
    EXPECT_EQ(screenTypeRatioText(StandardScreen), "4:3");
    EXPECT_EQ(screenTypeRatioText(PhoneScreen), "9:16");
    EXPECT_EQ(screenTypeRatioText(0), "16:9");
    EXPECT_EQ(screenTypeName(7), "wide");
    EXPECT_EQ(aspectRatioText(nullptr), "16:9");
    EXPECT_EQ(screenTypeOf(nullptr), WideScreen);
}

// Counts below 1 are none and those above 1 multiple. The action codes are tried at 1 and 7 and
// just beyond both ends. The option may come as a boolean, a number or a text in any case, and a
// missing key stays distinct from false.
TEST(RequestTexts, codesAndOptions)
{
    EXPECT_EQ(countKindName(-3), "none");
    EXPECT_EQ(countKindName(1), "single");
    EXPECT_EQ(countKindName(7), "multiple");
    EXPECT_EQ(hostActionText(1), "newSlide");
    EXPECT_EQ(hostActionText(7), "smartDiagram");
    EXPECT_EQ(hostActionText(0), "");
    EXPECT_EQ(hostActionText(8), "");

    const std::pair<QVariant, UseSourceFormat> options[] = {{true, UsesSourceFormat},    {false, UsesTargetFormat},
                                                            {"False", UsesTargetFormat}, {"yes", UsesSourceFormat},
                                                            {"", SourceFormatNotGiven},  {0, UsesTargetFormat}};
    for (const auto& [value, expected] : options)
        EXPECT_EQ(readUseSourceFormat({{"useSourceFormat", value}}), expected) << value.toString().toStdString();
    EXPECT_EQ(readUseSourceFormat({}), SourceFormatNotGiven);
}
