/*
 * Checks that lines keep what they had to show when a slide's colours change: rules of tables,
 * arrows, pointers, outlines and thin shapes. A test sets up the former slide, takes
 * ShapeContrasts, changes the page, the mapping or the lines and calls keepShapesVisible; the
 * result is then read from the line, cell or fill. The mapping is turned together with a page that
 * becomes dark, because the code under test judges darkness by Background1.
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/cellborders.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// The black rule belongs to a cell that shows the page behind it. Such a cell comes about in two
// ways, by an empty fill of its own or by a table style without fills, and in both the rule has to
// be measured against the page.
TEST(VisibleShapes, theRulesOfATableStandOutOnADarkPage)
{
    const drawing::Outline black = [] {
        drawing::Outline line;
        line.setFill(Fill::solid(Color::fromRgb(0xFF000000)));
        return line;
    }();
    for (const bool isClearByStyle : {false, true}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(2, 2, 100, 100, 400, 200)->table();
        Shape& cell = *table.cell(1, 1);
        if (isClearByStyle)
            made.presentation().journal().setText(package::descend(table.node(), {"a:tblPr", "a:tableStyleId"}),
                                                  "{5940675A-B579-460E-94D1-54222C63F5DA}"); // nothing but a grid
        else
            cell.setFill(Fill(drawing::FillType::None));
        ASSERT_EQ(setOwnBorder(cell, CellBorder::Top, black), S_OK);
        Shape& page = *made.on(1).background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        const ShapeContrasts before(made.on(1));

        made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        page.setFill(Fill::solid(Color::fromRgb(0xFF101830)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

        // The border has to name Text1, not a fixed light colour, so that it follows later changes
        // of the mapping.
        EXPECT_EQ(ownBorder(cell, CellBorder::Top)->fill()->color(), Color(Color::Text1)) << isClearByStyle;
    }
}

// No border is set here: the right edge of cell (2, 1) gets its faint line from the table's style
// alone. When the page turns white, keepRules has to write a border of the cell's own, which is
// why ownBorder must hold one at the end.
TEST(VisibleShapes, faintRulesOfATablesStyleDontVanishOnAWhitePage)
{
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, 2, 100, 100, 400, 200)->table();
    for (const int column : {1, 2})
        table.cell(2, column)->setFill(Fill(drawing::FillType::None));
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFD0E4EA)));
    const ShapeContrasts before(made.on(1));

    page.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    const std::optional<drawing::Outline> rule = ownBorder(*table.cell(2, 1), CellBorder::Right);
    ASSERT_TRUE(rule);
    const QRgb grey = rule->fill()->color().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GT(drawing::contrast(grey, 0xFFFFFFFF), 1.2);
    EXPECT_LT(drawing::contrast(grey, 0xFFFFFFFF), 3);
}

// Both things are thin by transparency. The line is given the navy of the page itself, so that it
// has no contrast left however dense it is; the disc stays a black veil, which a dark page
// swallows.
TEST(VisibleShapes, faintLinesAndThinSheetsStayOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    Shape& rule = *slide.shapes().addLine(100, 500, 800, 500);
    drawing::Outline line = rule.line();
    Color grey = Color::fromRgb(0xFF909090);
    grey.setTransparency(0.6);
    line.setFill(Fill::solid(grey));
    rule.setLine(line);
    Color veil = Color::fromRgb(0xFF000000);
    veil.setTransparency(0.9);
    Shape& disc = made.shape().at(100, 100, 200, 200).fill(veil).lastShape();
    disc.lineFormat().setVisible(false);
    const ShapeContrasts before(slide);

    constexpr QRgb navy = 0xFF101830;
    ASSERT_EQ(slide.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    page.setFill(Fill::solid(Color::fromRgb(navy)));
    Color sunk = Color::fromRgb(navy);
    sunk.setTransparency(0.6);
    line.setFill(Fill::solid(sunk));
    rule.setLine(line);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // A colour with transparency says little by itself; it is laid over the navy first, and the
    // mixture is compared with the page.
    for (const Fill& fill : {*rule.line().fill(), disc.fill()})
        EXPECT_GT(drawing::contrast(drawing::blended(fill.color().toRgb(theme), navy), navy), 1.05);
    // The veil has to be saved by its colour alone: made denser, it would hide more of what is
    // below.
    EXPECT_NEAR(disc.fill().transparency(), 0.9, 1e-3);
}

// The arrow runs from (300, 200) on the picture to (560, 300) beside it; the rule lies at 450,
// below the picture's end at 400. Both get the same heads and the same blue, so only their place
// explains why the arrow turns red again and the rule stays blue. The patch on the picture gets
// back its exact white, too.
TEST(VisibleShapes, arrowsOnAPictureKeepTheirColour)
{
    QImage screen(40, 40, QImage::Format_RGB32);
    screen.fill(Qt::white);
    Deck made = deck().slide().picture(screen).at(100, 100, 400, 300);
    _Slide& slide = made.on(1);
    Shape& arrow = *slide.shapes().addLine(300, 200, 560, 300);
    Shape& rule = *slide.shapes().addLine(100, 450, 500, 450);
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Shape& patch = made.shape().at(140, 130, 90, 30).fill(white).lastShape();
    const auto colour = [](Shape& shape, const Color& color) {
        drawing::Outline line = shape.line();
        line.setFill(Fill::solid(color));
        line.setHead({drawing::LineEndType::Arrow});
        shape.setLine(line);
    };
    const Color red = Color::fromRgb(0xFFC0504D), blue = Color::fromRgb(0xFF2070C0);
    for (Shape* shape : {&arrow, &rule})
        colour(*shape, red);
    const ShapeContrasts before(slide);
    for (Shape* shape : {&arrow, &rule})
        colour(*shape, blue);
    patch.setFill(Fill::solid(Color::fromRgb(0xFFF5F7FC)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    EXPECT_EQ(arrow.line().fill()->color(), red);
    EXPECT_EQ(rule.line().fill()->color(), blue);
    EXPECT_EQ(patch.fill().color().toRgb(slide.themeAgent().interpreter()), 0xFFFFFFFF);
}

// The line is a shape 1 point high with a gradient as its fill. Its dark end is meant to be faint
// on the black page and on the brown one; as this is no loss, the fill must not change at all.
TEST(VisibleShapes, aLineThatBeginsFaintlyGoesOnDoingSo)
{
    const Fill fading = Fill::gradient({{Color::fromRgb(0xFF333333), 0}, {Color::fromRgb(0xFFCCCCCC), 1}});
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF000000)).lastShape();
    Shape& line = made.shape().at(100, 480, 700, 1).lastShape();
    line.setFill(fading);
    const ShapeContrasts before(made.on(1));

    page.setFill(Fill::solid(Color::fromRgb(0xFF503315)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    EXPECT_EQ(line.fill(), fading);
}

// The ends lie in the middle of the boxes, at 200 and 480, but the boxes leave the page free from
// 300 to 380. In these 80 points the arrow would have the colour of the page, though it still
// shows on the green.
TEST(VisibleShapes, anArrowIsSeenBetweenTheBoxesThatItJoins)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    made.shape().at(100, 100, 200, 100).fill(Color::fromRgb(0xFF92D050));
    made.shape().at(380, 100, 200, 100).fill(Color::fromRgb(0xFF92D050));
    Shape& arrow = *slide.shapes().addLine(200, 150, 480, 150);
    drawing::Outline line = arrow.line();
    line.setFill(Fill::solid(Color(Color::Text1)));
    line.setTail({drawing::LineEndType::Triangle});
    arrow.setLine(line);

    const ShapeContrasts before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    line.setFill(Fill::solid(Color(Color::Background1)));
    arrow.setLine(line);
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    EXPECT_GT(drawing::contrast(arrow.line().fill()->color().toRgb(theme), Color(Color::Background1).toRgb(theme)), 3);
}

// Most of it lies on the drawing, where white still shows.
TEST(VisibleShapes, theLineFromADrawingToItsNameIsSeenOnThePage)
{
    // The pointer spans 290 to 540 and the drawing ends at 500, so 40 of its 250 points, 16 per
    // cent, lie on the page that has turned white. Judged by its larger part alone, white would
    // do. Both forms of a straight line have to be handled.
    for (const char* form : {"line", "straightConnector1"}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& page = *slide.background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(0xFF1B1035)));
        made.shape().at(100, 100, 400, 300).fill(Color::fromRgb(0xFF9CC6E6));
        Shape& pointer = *slide.shapes().addShape(form, 290, 150, 250, 20);
        drawing::Outline line = pointer.line();
        line.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        pointer.setLine(line);
        const ShapeContrasts before(slide);
        page.setFill(Fill::solid(Color(Color::Background1)));
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        const QRgb now = pointer.line().fill()->color().toRgb(slide.themeAgent().interpreter());
        EXPECT_GT(drawing::contrast(now, 0xFFFFFFFF), 3) << form;
    }
}

TEST(VisibleShapes, theOutlineOfAGlassIsSeenAboveWhatItHolds)
{
    pugi::xml_document outline;
    // The path isn't closed: it goes down on the left, along the bottom and up on the right, in a
    // box of 2 by 2, so the top stays open.
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='2' h='2'><a:moveTo><a:pt x='0' y='0'/></a:moveTo>"
                        "<a:lnTo><a:pt x='0' y='2'/></a:lnTo><a:lnTo><a:pt x='2' y='2'/></a:lnTo>"
                        "<a:lnTo><a:pt x='2' y='0'/></a:lnTo></a:path></a:pathLst></a:custGeom></p:spPr>");
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFF1F4639)));
    // What the glass holds covers it from 150 down to its end at 300. Only the top 50 of its 200
    // points lie on the page, and there white would vanish.
    made.shape().at(95, 150, 170, 155).fill(Color::fromRgb(0xFFD6336C));
    Shape& glass = made.shape().at(100, 100, 160, 200).lastShape();
    glass.drawing().setGeometry(drawing::Geometry2D::readFrom(outline.first_child()));
    glass.setFill(Fill(drawing::FillType::None));
    drawing::Outline line = glass.line();
    line.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    glass.setLine(line);
    const ShapeContrasts before(slide);
    page.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = glass.line().fill()->color().toRgb(slide.themeAgent().interpreter());
    EXPECT_GT(drawing::contrast(now, 0xFFFFFFFF), 3);
}

TEST(VisibleShapes, blackLinesThatMeetAndBlackCardsStandOutOnADarkPage)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    const Color black = Color::fromRgb(0xFF222222);
    std::vector<Shape*> wheel; // its spokes cross in the middle
    // The first four lines meet at (106, 106), the fifth is a short piece on top of the fourth,
    // and the last two form a small cross. So black lines lie on black ones, which must not count
    // as a ground that hid them before.
    for (const QLineF& spoke :
         {QLineF(100, 100, 112, 112), QLineF(112, 100, 100, 112), QLineF(106, 98, 106, 114), QLineF(98, 106, 114, 106),
          QLineF(104, 106, 108, 106), QLineF(200, 103, 207, 103), QLineF(203.5, 99.5, 203.5, 106.5)}) {
        wheel.push_back(
            slide.shapes().addLine(float(spoke.x1()), float(spoke.y1()), float(spoke.x2()), float(spoke.y2())));
        drawing::Outline line = wheel.back()->line();
        line.setFill(Fill::solid(black));
        line.setWidth(3 * 12700);
        wheel.back()->setLine(line);
        if (spoke.dx() == 0 || spoke.dy() == 0)
            wheel.back()->setFill(Fill::solid(black)); // which a line doesn't show
    }
    Shape& card = made.shape().at(300, 100, 200, 150).fill(black).text("20 a month").lastShape();
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    card.setLine(none);
    const ShapeContrasts before(slide);

    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    const QRgb night = 0xFF1C1C1C;
    page.setFill(Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (Shape* spoke : wheel)
        EXPECT_GT(drawing::contrast(spoke->line().fill()->color().toRgb(theme), night), 3);
    const QRgb raised = card.fill().color().toRgb(theme);
    // The card is raised just a little: more than 1.2 from the night, but still dark enough for a
    // contrast of 7 to white.
    EXPECT_GT(drawing::contrast(raised, night), 1.2);
    EXPECT_GT(drawing::contrast(raised, 0xFFFFFFFF), 7);
}
