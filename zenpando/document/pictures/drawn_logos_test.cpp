/*
 * Tests which drawn shapes count as a logo and what becomes of them. Most cases draw on the layout
 * of a fresh deck and ask drawnLogosOn, often adding a shape that turns a sign into an ornament or
 * back. Others change the layout or the colours and look at the outcome on the slide or master.
 * Sizes and distances are chosen close to the limits in the search, so moving a shape by a few
 * points can make a test pass or fail for another reason.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/pictures/drawn_logos.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/colour/master_colors.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <array>

using namespace BEAUTIFYDOCUMENT;

TEST(DrawnLogos, comeAlongInOnePieceAndGoWhereTheLayoutDrawsThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* own = slide.layout();
    CustomLayout* other = own->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    Shapes& drawn = own->shapes();
    // With a width of 880 it is far beyond the two fifths of the page that a part may have.
    ASSERT_TRUE(drawn.addShape("rect", 40, 40, 880, 1)); // no part of it
    ASSERT_TRUE(drawn.addShape("rect", 800, 10, 16, 24));
    ASSERT_TRUE(drawn.addShape("ellipse", 820, 18, 16, 16));
    drawn.addTextBox(835, 8, 80, 26)->textFrame().textRange().setText("Harvest");
    drawn.addTextBox(60, 8, 200, 26)->textFrame().textRange().setText("For members only");
    Shape* flat = drawn.addShape("rect", 500, 20, 40, 0); // as some programs write boxes that grow with their words
    flat->textFrame().textRange().setText("Flat");
    flat->lineFormat().setVisible(false);
    const int before = slide.shapes().count();

    ASSERT_EQ(moveTo(*other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), before + 3);
    const auto isLogo = [](const Shape* shape) {
        // Reaches from the sign well into the box of the word, so a picture of the sign alone
        // wouldn't contain it.
        return shape->drawing().isPicture() && shape->frame().contains(QRectF(801, 11, 80, 22));
    };
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    EXPECT_EQ(std::ranges::count_if(shapes, isLogo), 1);

    // The way back has to remove the three shapes that the first move added, or they would pile up
    // with each change.
    ASSERT_EQ(moveTo(*own, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before);
}

TEST(DrawnLogos, needNoNameWhereTheyStandAloneInACorner)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.master()->tags().remove(TagKey::templateIndex);
    // A failed ASSERT_TRUE leaves only this lambda, not the test.
    const auto drawCross = [&](double left, double top) {
        ASSERT_TRUE(slide.layout()->shapes().addShape("rect", left + 12, top, 12, 36));
        ASSERT_TRUE(slide.layout()->shapes().addShape("rect", left, top + 12, 36, 12));
    };
    drawCross(890, 20);
    const std::vector<DrawnLogo> logos = drawnLogosOn(*slide.layout());
    ASSERT_EQ(logos.size(), 1);
    EXPECT_EQ(logos.front().parts.size(), 2);

    // Ends at 886, 4 points before the cross, whose air is a quarter of its width, 9 points. The
    // cross no longer stands alone.
    Shape* dot = slide.layout()->shapes().addShape("ellipse", 860, 30, 26, 26); // loose forms
    EXPECT_TRUE(drawnLogosOn(*slide.layout()).empty());
    // Has to go before the second cross is drawn, or the list would be empty because of the dot.
    ASSERT_EQ(dot->remove(), S_OK);

    // Either cross would do by itself; two signs that qualify cancel each other.
    drawCross(890, 440); // a pattern
    EXPECT_TRUE(drawnLogosOn(*slide.layout()).empty());
}

TEST(DrawnLogos, areDrawingsInSeveralColoursOfAnyProportions)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasColours : {true, false}) {
        const Deck made = deck().slide(LayoutTitleOnly);
        Shapes& drawn = made.on(1).layout()->shapes();
        // The pieces share edges at 17 and 31 and join only through the half point of tolerance.
        // Together they are 32 x 82, longer than 1.5 times their width, and begin 4 points below
        // the top, so only a drawing in several colours may pass.
        const std::vector<Shape*> lighthouse{drawn.addShape("trapezoid", 900, 31, 32, 55),
                                             drawn.addShape("rect", 906, 17, 20, 14),
                                             drawn.addShape("triangle", 903, 4, 26, 13)};
        for (size_t i = 0; i < lighthouse.size(); ++i)
            lighthouse[i]->setFill(drawing::Fill::solid(
                drawing::Color::fromRgb(hasColours ? std::array{0xFFFFFFFF, 0xFFFFD633, 0xFFD22B2B}[i] : 0xFFD22B2B)));
        EXPECT_EQ(drawnLogosOn(*made.on(1).layout()).size(), hasColours ? 1 : 0);
    }
}

TEST(DrawnLogos, areNeitherPiecesOfALongRowNorMereStrokes)
{
    const TestRuntime runtime;
    testApplication();
    const Deck made = deck().slide(LayoutTitleOnly);
    Shapes& drawn = made.on(1).layout()->shapes();
    drawn.addTextBox(30, 470, 200, 26)->textFrame().textRange().setText("Friends of the Railway");
    // 26 pieces with gaps of 24, less than their height of 30, make one row 912 points wide. If a
    // piece near the words were left, it would become their sign.
    for (int left = 10; left < 940; left += 36)
        ASSERT_TRUE(drawn.addShape("rect", left, 500, 12, 30));
    EXPECT_TRUE(drawnLogosOn(*made.on(1).layout()).empty());
    // The crossing lines fill a square of 20 points in a corner, large enough for a sign. Having
    // no fill is what rules them out.
    for (const QLineF& stroke : {QLineF(890, 20, 910, 40), {890, 40, 910, 20}})
        drawn.addLine(stroke.x1(), stroke.y1(), stroke.x2(), stroke.y2())->setFill(drawing::Fill());
    EXPECT_TRUE(drawnLogosOn(*made.on(1).layout()).empty());
}

TEST(DrawnLogos, areSignsOfPartsThatOtherLayoutsHaveBesideTheName)
{
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    const auto drawBars = [](Shapes& drawn, double left, double bottom, double unit) {
        // With a unit of 8 the bars are 24, 32 and 40 high and 8 points apart, so they don't touch
        // and each is a group of one, which makes no sign.
        for (const int bar : {0, 1, 2})
            ASSERT_TRUE(
                drawn.addShape("rect", left + 2 * bar * unit, bottom - (3 + bar) * unit, unit, (3 + bar) * unit));
    };
    drawBars(slide.layout()->shapes(), 56, 108, 8);
    EXPECT_TRUE(drawnLogosOn(*slide.layout()).empty()); // an ornament

    // Half as large, but with the same shares of the whole: the first bar starts at 0 and 8
    // twentieths and measures 4 by 12 in both sizes.
    drawBars(other.shapes(), 56, 512, 4);
    other.shapes().addTextBox(78, 490, 80, 26)->textFrame().textRange().setText("Harvest");
    const std::vector<DrawnLogo> logos = drawnLogosOn(*slide.layout());
    ASSERT_EQ(logos.size(), 1);
    // Three bars and the gaps between them, 5 * 8 wide and 40 high, without anything of the other
    // layout.
    EXPECT_EQ(logos.front().frame.toRect(), QRect(56, 68, 40, 40));
}

TEST(DrawnLogos, areNoLongLinesBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    const Deck made = deck().slide(LayoutTitleOnly);
    Shapes& drawn = made.on(1).layout()->shapes();
    ASSERT_TRUE(drawn.addShape("rect", 30, 480, 40, 40));
    drawn.addTextBox(30, 485, 40, 30)->textFrame().textRange().setText("HV");
    // Starts 2 points beside the square, yet must not widen the logo. With 52 characters it is too
    // long to be a name itself, for which 40 is the limit.
    drawn.addTextBox(72, 485, 600, 30)
        ->textFrame()
        .textRange()
        .setText("Harvest Valley High School - Department of Geography");
    const std::vector<DrawnLogo> logos = drawnLogosOn(*made.on(1).layout());
    ASSERT_EQ(logos.size(), 1);
    EXPECT_EQ(logos.front().frame.toRect(), QRect(30, 480, 40, 40));
}

TEST(DrawnLogos, areWholeWithWhatGoesBeyondTheirFrames)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    // One shape is enough here, as it is painted and has a short text: name and sign in one.
    Shape* bubble = slide.layout()->shapes().addShape("wedgeRoundRectCallout", 850, 30, 60, 30);
    ASSERT_TRUE(bubble);
    bubble->textFrame().textRange().setText("ij");

    const std::vector<DrawnLogo> logos = drawnLogosOn(*slide.layout());
    ASSERT_EQ(logos.size(), 1U);
    EXPECT_GT(paintLogo(logos[0], slide).frame.bottom(), bubble->frame().bottom() + 2); // its tip
}

TEST(DrawnLogos, areNoLabelsOnANarrowStripAlongThePage)
{
    // On a page 960 points wide a strip has to be narrower than 48. On the one of 36 the label is
    // passed over; on that of 120 it is not, and the slide gets more shapes.
    for (const double width : {36, 120}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        slide.master()->tags().remove(TagKey::templateIndex);
        Shapes& drawn = slide.layout()->shapes();
        drawn.addShape("rect", 0, 0, width, 540);
        drawn.addShape("rect", 4, 414, 27, 40)->textFrame().textRange().setText("Z 7");
        const int before = slide.shapes().count();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count() > before, width > 100);
    }
}

TEST(DrawnLogos, areNoPageNumbersOnACircle)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shapes& drawn = made.on(1).layout()->shapes();
    drawn.addShape("ellipse", 900, 490, 36, 36);
    Shape* number = drawn.addTextBox(890, 490, 56, 36);
    // A real field is needed, since typed digits would be ordinary words. Its centre lies on the
    // circle, which is dropped along with the number.
    number->page().journal().insertXml(number->drawing().textBody()->node().child("a:p"),
                                       R"(<a:fld id="{1}" type="slidenum"><a:rPr/><a:t>&lt;number&gt;</a:t></a:fld>)");
    EXPECT_TRUE(drawnLogosOn(*made.on(1).layout()).empty());
}

TEST(DrawnLogos, keepAColourThatTheThemeHasNearlyToo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Master& master = *made.on(1).master();
    const QRgb accent = drawing::Color(drawing::Color::Accent1).toRgb(master.themeAgent().interpreter());
    // Flips the two lowest bits of red, green and blue, so each differs from the accent by 1 or 3
    // and the alpha stays.
    const QRgb nearly = accent ^ 0x030303;
    Shapes& drawn = made.on(1).layout()->shapes();
    // 300 points high, so it is too large for a part of a logo and has to follow the new scheme,
    // though its fill equals that of the sign.
    Shape* band = drawn.addShape("rect", 0, 200, 20, 300);
    Shape* sign = drawn.addShape("rect", 820, 10, 24, 24);
    drawn.addTextBox(845, 8, 80, 26)->textFrame().textRange().setText("Harvest");
    Shape* plate = drawn.addShape("ellipse", 400, 60, 160, 160);
    QImage logo(40, 20, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    // The painter is a temporary that ends with this statement, so nothing is painting on the
    // image any more when it is read.
    QPainter(&logo).fillRect(10, 5, 20, 10, Qt::white);
    drawn.addPicture(drawing::PictureAtom::fromImage(logo), {420, 110, 120, 60});
    for (Shape* shape : {band, sign, plate})
        shape->setFill(drawing::Fill::solid(drawing::Color::fromRgb(nearly)));
    QVector<QColor> colors(12, Qt::darkGreen);
    colors[drawing::Color::Light1] = colors[drawing::Color::Light2] = Qt::white;

    ASSERT_EQ(applyColorSchemeToMaster(&master, colors, BackgroundLight1), S_OK);

    const auto shown = [&](const Shape* shape) {
        return shape->fill().color().toRgb(master.themeAgent().interpreter());
    };
    EXPECT_EQ(shown(sign), nearly);
    EXPECT_EQ(shown(plate), nearly);
    EXPECT_EQ(shown(band), QColor(Qt::darkGreen).rgb());
}

TEST(DrawnLogos, areFoundBesideLinesWithoutWidth)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> shapes;
    // The line comes first because the search starts with the first part. An empty frame
    // intersects nothing, so if the first weren't taken regardless, the search would never end.
    // The two overlapping squares are the sign.
    for (const QRectF& frame : {QRectF(300, 20, 0, 90), QRectF(20, 20, 30, 30), QRectF(30, 30, 10, 10)})
        shapes.push_back(&made.shape().at(frame.x(), frame.y(), frame.width(), frame.height()).lastShape());
    shapes.front()->setLine(drawing::Outline());
    EXPECT_EQ(drawnSignAmong(shapes).size(), 2u);
}

TEST(DrawnLogos, keepTheirColoursOnSlidesThatShareThem)
{
    const TestRuntime runtime;
    testApplication();
    // Logo has the word within the shape, Badge groups shape and word, Heading leaves them loose,
    // and Steps has another word on the first slide.
    enum Kind { Logo, Badge, Heading, Steps };
    const drawing::Fill navy = drawing::Fill::solid(drawing::Color::fromRgb(0xFF12304A));
    for (const Kind kind : {Logo, Badge, Heading, Steps}) {
        Deck made = deck();
        std::vector<Shape*> signs;
        // The first slide has it at the left and the others at the right, so being the same can't
        // depend on the place.
        std::vector frames{QRectF(18, 14, 58, 46), {884, 14, 58, 46}, {884, 14, 58, 46}};
        if (kind == Badge) // a cover has it larger
            frames.emplace_back(400, 160, 116, 92);
        for (const QRectF& frame : frames) {
            signs.push_back(&made.slide().shape().lastShape());
            signs.back()->setFrame(frame);
            signs.back()->setFill(navy);
            if (kind == Heading || kind == Badge) {
                Shape& words = made.textBox("Harvest").lastShape();
                words.setFrame(frame);
                if (kind == Badge)
                    ShapeRange({signs.back(), &words}).group();
            } else
                signs.back()->textFrame().textRange().setText(kind == Logo || signs.size() > 1 ? "Harvest" : "Seeds");
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
                // Recolours each sign with an accent of its own, so navy afterwards is the doing
                // of changeLook.
                for (size_t i = 0; i < signs.size(); ++i)
                    signs[i]->setFill(drawing::Fill::solid(accent(1 + int(i))));
                return S_OK;
            });
        }),
                  S_OK);
        // Asks for all signs at once: for Heading and Steps it is enough that one has changed.
        const bool haveStayed = std::ranges::all_of(signs, [&](const Shape* sign) { return sign->fill() == navy; });
        EXPECT_EQ(haveStayed, kind == Logo || kind == Badge) << kind;
    }
}
