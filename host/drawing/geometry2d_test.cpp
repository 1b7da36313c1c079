/*
 * Checks the outlines of presets, of a stated adjust value, of free paths and of broken
 * descriptions. The first test builds presets from their type numbers, while the others go through
 * parsed(), so that reading the XML is tried together with the formulas. Exact expectations are
 * worked out for a shape of 2000 by 1000; where no exact place can be told, points only have to
 * stay finite or near the shape.
 */
#include "host/drawing/geometry2d.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace drawing;

namespace
{

// Control points of curves count as elements too, so they are checked along with the end points.
// An empty path passes.
bool isFinite(const QPainterPath& path)
{
    for (int i = 0; i < path.elementCount(); ++i)
        if (!std::isfinite(path.elementAt(i).x) || !std::isfinite(path.elementAt(i).y))
            return false;
    return true;
}

// pugixml does not resolve namespaces, so the undeclared prefixes do not matter here. The document
// ends with this function, so the geometry must not lean on its nodes.
Geometry2D parsed(const char* xml)
{
    pugi::xml_document document;
    document.load_string(xml);
    return Geometry2D::readFrom(document.first_child());
}

} // namespace

TEST(Geometry, everyPresetHasAnOutline)
{
    ASSERT_EQ(Geometry2D::presetCount(), 187);
    for (int type = 0; type < Geometry2D::presetCount(); ++type) {
        Geometry2D geometry(type);
        ASSERT_EQ(Geometry2D::typeOfName(geometry.presetName()), type);
        // A height of 0 brings out divisions by the size. With both sides 0 the reach is 0 as
        // well, so the outline has to shrink to the origin.
        for (const QSizeF size : {QSizeF(2000, 1000), QSizeF(1000, 2000), QSizeF(2000, 0), QSizeF(0, 0)}) {
            const GeometryOutlines outlines = geometry.outlines(size);
            ASSERT_FALSE(outlines.paths.isEmpty());
            // Nothing flies away: callouts point a little beyond the shape, everything else stays inside.
            const double reach = std::max(size.width(), size.height());
            QRectF bounds;
            for (const GeometryPath& one : outlines.paths) {
                EXPECT_TRUE(isFinite(one.path)) << geometry.presetName().constData();
                const QRectF box = one.path.boundingRect();
                EXPECT_GE(std::min(box.left(), box.top()), -reach) << geometry.presetName().constData();
                EXPECT_LE(std::max(box.right(), box.bottom()), 2 * reach) << geometry.presetName().constData();
                bounds |= box;
            }
            if (!size.isEmpty()) {
                EXPECT_FALSE(bounds.isEmpty()) << geometry.presetName().constData();
                EXPECT_TRUE(outlines.textRectangle.isValid()) << geometry.presetName().constData();
            }
        }
        // adjustValues() returns a list of its own, so the geometry can be changed while looping
        // over it.
        for (const Geometry2D::Adjust& adjust : geometry.adjustValues())
            geometry.setAdjust(adjust.name, 2147483647);
        for (const GeometryPath& one : geometry.outlines({2000, 1000}).paths)
            EXPECT_TRUE(isFinite(one.path)) << geometry.presetName().constData();
    }
}

TEST(Geometry, adjustValuesMoveThePoints)
{
    const Geometry2D rounded = parsed(
        R"(<p:spPr><a:prstGeom prst="roundRect"><a:avLst><a:gd name="adj" fmla="val 50000"/></a:avLst></a:prstGeom></p:spPr>)");
    EXPECT_EQ(rounded.adj1(), 50000);
    const QPainterPath path = rounded.outlines({2000, 1000}).paths.first().path;
    // 50000 rounds by half the shorter side, 500 here. (100, 100) is about 566 away from the
    // corner's centre (500, 500) and so outside, while (500, 10) lies just below the straight top
    // edge.
    EXPECT_FALSE(path.contains(QPointF(100, 100)));
    EXPECT_TRUE(path.contains(QPointF(500, 10)));
    EXPECT_EQ(Geometry2D("roundRect").adj1(), 16667);
    EXPECT_NE(rounded, Geometry2D("roundRect"));
}

TEST(Geometry, freePathsAreMeasuredInTheirGrid)
{
    const Geometry2D free = parsed(R"(<p:spPr><a:custGeom>
        <a:gdLst><a:gd name="far" fmla="*/ w 1 2"/></a:gdLst><a:rect l="0" t="0" r="far" b="b"/>
        <a:pathLst><a:path w="100" h="50" fill="none"><a:moveTo><a:pt x="0" y="0"/></a:moveTo><a:lnTo><a:pt x="100" y="0"/></a:lnTo>
        <a:arcTo wR="50" hR="25" stAng="16200000" swAng="5400000"/><a:close/></a:path></a:pathLst></a:custGeom></p:spPr>)");
    ASSERT_TRUE(free.isCustom());
    const GeometryOutlines outlines = free.outlines({2000, 1000});
    ASSERT_EQ(outlines.paths.size(), 1);
    EXPECT_EQ(outlines.paths[0].fill, PathFill::None);
    EXPECT_NEAR(outlines.textRectangle.right(), 1000, 0.01);
    // The grid of 100 by 50 is stretched by 20 both ways. The arc starts at (100, 0), the top of
    // an ellipse around (100, 25), and ends at its right, (150, 25), which becomes (3000, 500).
    const QRectF bounds = outlines.paths[0].path.boundingRect();
    EXPECT_NEAR(bounds.right(), 3000, 0.01); // the arc ends half a grid further right
    EXPECT_NEAR(bounds.bottom(), 500, 0.01);
}

TEST(Geometry, strangeDescriptionsDoNoHarm)
{
    for (
        const char* xml :
        {"<p:spPr/>", R"(<p:spPr><a:prstGeom prst="unheard"/></p:spPr>)", "<p:spPr><a:custGeom/></p:spPr>",
         R"(<p:spPr><a:custGeom><a:gdLst><a:gd name="x" fmla="*/ 1 1 0"/><a:gd name="y" fmla="sqrt -1"/><a:gd name="z" fmla="zz"/>
             <a:gd fmla="tan 1e300 1e300"/></a:gdLst><a:pathLst><a:path><a:lnTo><a:pt x="x" y="q"/></a:lnTo><a:cubicBezTo/>
             <a:arcTo wR="1e308" hR="-5" stAng="1e300" swAng="1e300"/><a:close/><a:close/><a:lnTo/></a:path></a:pathLst></a:custGeom></p:spPr>)"}) {
        for (const GeometryPath& one : parsed(xml).outlines({100, 100}).paths)
            EXPECT_TRUE(isFinite(one.path)) << xml;
    }
}
