/*
 * Puts a few shapes on a slide, then turns the page white and gives all of them one theme colour
 * in a single change that is to remember colours. What a shape shows afterwards tells whether it
 * was taken for a picture. Most cases set a picture beside a lookalike that differs in one point
 * and must not keep its colours.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <string_view>

using drawing::Color;
using drawing::Fill;

namespace
{

constexpr QRgb white = 0xFFFFFFFF, blue = 0xFF1F3A93, red = 0xFFD7263D, ofOrders = 0xFF005EB8;

struct Part {
    QRectF frame;
    QRgb color;
    const char* form = "rect";
};

// The colours of these parts when the page has become white and they have taken colours of the theme.
std::vector<QRgb> onWhitePage(const std::vector<Part>& parts, QRgb formerPage, const Color& given)
{
    Deck made = deck().slide();
    const auto setPage = [&](QRgb color) {
        // A slide that follows its master wouldn't show a background of its own.
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(color)));
    };
    setPage(formerPage);
    std::vector<Shape*> shapes;
    for (const Part& part : parts) {
        shapes.push_back(&made.shape().lastShape());
        shapes.back()->setFrame(part.frame);
        shapes.back()->drawing().setGeometry(drawing::Geometry2D(QByteArray(part.form)));
        shapes.back()->setFill(Fill::solid(Color::fromRgb(part.color)));
        // The line is emptied because cloudsOf refuses rounds with a visible edge.
        drawing::Outline none = shapes.back()->line();
        none.setFill(Fill());
        shapes.back()->setLine(none);
    }
    EXPECT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            // Every shape is overwritten here, so a former colour that is found later was put back
            // by changeLook.
            setPage(white);
            for (Shape* shape : shapes)
                shape->setFill(Fill::solid(given));
            return S_OK;
        });
    }),
              S_OK);
    std::vector<QRgb> colors;
    // Alpha is set to full, so that the results can be compared with the constants above.
    for (const Shape* shape : shapes)
        colors.push_back(shape->fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000);
    return colors;
}

} // namespace

TEST(PlainPictures, aWhiteCloudIsSeenOnAWhitePage)
{
    const TestRuntime runtime;
    testApplication();
    // The first round ends at x = 338 and the third starts at 351, so they meet only through the
    // second, which spans 300 to 382. All three must still be one heap, as fewer are no cloud.
    const std::vector<Part> cloud{{{264, 164, 74, 54}, white, "ellipse"},
                                  {{300, 139, 82, 71}, white, "ellipse"},
                                  {{351, 153, 77, 62}, white, "ellipse"}};
    for (const QRgb color : onWhitePage(cloud, 0xFFE0EFF2, Color(Color::Background1)))
        EXPECT_GE(drawing::contrast(color, white), 1.2f);
}

TEST(PlainPictures, aFlagKeepsItsBandsAndALongStripDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    // Three bands of 68 make 204 by 136, a form of 1.5, which a flag may have. Three of 200 make
    // 600 by 136, about 4.4, which is beyond the widest of 2.1.
    for (const double width : {68.0, 200.0}) {
        std::vector<Part> bands;
        for (const QRgb color : {blue, white, red})
            bands.push_back({{20 + width * double(bands.size()), 150, width, 136}, color});
        const std::vector<QRgb> now = onWhitePage(bands, 0xFF5A1015, Color(Color::Text1));
        EXPECT_EQ(now == std::vector<QRgb>({blue, white, red}), width < 100);
    }
}

TEST(PlainPictures, thinBarsAreNoFlag)
{
    const TestRuntime runtime;
    testApplication();
    // The bars lie one point apart, within the tolerance of nextBand, so each could be found as
    // its own follower. Their height of 1 is below thinnestBand, which drops them before that.
    const std::vector<Part> bars{{{100, 101, 200, 1}, red}, {{100, 100, 200, 1}, blue}};
    EXPECT_NE(onWhitePage(bars, 0xFF5A1015, Color(Color::Text1)), std::vector<QRgb>({red, blue}));
}

TEST(PlainPictures, aBlueDiscWithAWhiteSignOnItStaysBlue)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasSign : {true, false}) {
        // Without the sign the inner shape is dark blue, far from the white that orderingSignsOf
        // asks for, so the disc must take the accent.
        const std::vector<Part> disc{{{61, 108, 137, 137}, ofOrders, "ellipse"},
                                     {{83, 160, 94, 30}, hasSign ? white : blue}};
        EXPECT_EQ(onWhitePage(disc, white, accent(2)).front() == ofOrders, hasSign);
    }
}

TEST(PlainPictures, aRiverStaysBlueAndABoxDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    // Its hue is about 208 degrees, between greenest and bluest, and 600 is more than five times
    // 44. Only the form is left to decide.
    constexpr QRgb water = 0xFFBDD7EE;
    for (const char* form : {"wave", "rect"})
        EXPECT_EQ(onWhitePage({{{40, 440, 600, 44}, water, form}}, white, accent(2)).front() == water,
                  form == std::string_view("wave"));
}
