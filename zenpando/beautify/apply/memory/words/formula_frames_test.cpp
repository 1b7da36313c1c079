/*
 * Checks that a formula shown by a picture keeps its width and height when its slide takes a
 * layout with other places. Two cases go through the same steps: a formula with a frame of its
 * own, and one in a placeholder that has its frame from the layout. The helper writes the shape as
 * XML and then fills it with a picture.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/package/journal.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// Shown by a picture, as other programs leave them.
static Shape& addFormula(const std::string& place, const std::string& frame, Deck& made)
{
    // The shape is written twice under one id: with the math for programs that know a14, and
    // without it as the fallback.
    const std::string shape = R"(<p:sp><p:nvSpPr><p:cNvPr id="77" name="Law"/><p:cNvSpPr/><p:nvPr>)" + place +
                              "</p:nvPr></p:nvSpPr><p:spPr>" + frame +
                              "</p:spPr><p:txBody><a:bodyPr/><a:p><a:r><a:t> </a:t></a:r>";
    const std::string end = "</a:p></p:txBody></p:sp>";
    _Slide& slide = made.on(1);
    made.tool().change([&] {
        slide.journal().insertXml(slide.shapeTree(), R"(<mc:AlternateContent><mc:Choice Requires="a14">)" + shape +
                                                         "<a14:m><m:oMath/></a14:m>" + end +
                                                         "</mc:Choice><mc:Fallback>" + shape + end +
                                                         "</mc:Fallback></mc:AlternateContent>");
        return S_OK;
    });
    // The collection counts from 1, so the item at its count is the shape that was just added.
    Shape& formula = *slide.shapes().item(slide.shapes().count());
    formula.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::black))));
    return formula;
}

TEST(FormulaFrames, keepTheirSizeInOtherPlacesAndBesideOtherMargins)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60), textPlace(200, 120, 700, 300);
    // At 12700 EMU to a point this is a place at 200, 320 and a size of 660 by 100.
    const std::string box = R"(<a:xfrm><a:off x="2540000" y="4064000"/><a:ext cx="8382000" cy="1270000"/></a:xfrm>)"
                            R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>)";
    struct Case {
        const char* place;
        std::string frame;
        int layout;
    };
    for (const Case& one : {Case{"", box, LayoutTitleOnly}, Case{R"(<p:ph idx="1"/>)", "", LayoutObject}}) {
        Deck made = deck().slide(one.layout);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        if (one.layout == LayoutObject) {
            made.shape(1, 2).remove();
            slide.layout()->shapes().item(2)->setFrame(textPlace);
        }
        slide.layout()->shapes().item(1)->setFrame(titlePlace);
        const Shape& formula = addFormula(one.place, one.frame, made);
        ASSERT_TRUE(formula.drawing().isEquation());
        const QSizeF size = formula.frame().size();
        CustomLayout* look = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(look);
        // The left edge goes from 200 to 50, so the title becomes 850 wide instead of 700. The
        // place for text below becomes 850 by 220 instead of 700 by 300, which would stretch a
        // formula that simply followed it.
        look->shapes().item(1)->setFrame(titlePlace.adjusted(-150, 0, 0, 0));
        if (one.layout == LayoutObject)
            look->shapes().item(2)->setFrame(textPlace.adjusted(-150, 20, 0, -60));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Design, [&] { return slide.setLayoutOnly(*look); });
        }),
                  S_OK);
        EXPECT_NEAR(formula.width(), size.width(), 0.1) << one.place;
        EXPECT_NEAR(formula.height(), size.height(), 0.1) << one.place;
    }
}
