/*
 * Builds small decks, saves and opens them in the engine, runs a colour pass with smartChangeColor
 * over them and checks what has become of the colours. The decks have fixed RGB colours on
 * masters, layouts, page grounds, shapes, tables or texts. What a test sets up lives in "made",
 * but the pass and the checks work on "one", the deck opened from the saved file, so shapes have
 * to be looked up there again. Most checks compare tones, hues or contrasts, or ask for a theme
 * slot, and so need not name the colours that the pass brings.
 */
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/fulltext/engine/engine_test.h"

#include "host/document/cellborders.h"
#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"

using ColorRebinding = WithEngine;

// A fixed colour and no theme slot, written as 0xAARRGGBB. A fill that still equals this after the
// pass was left alone, and one whose colour answers isScheme() has been tied to the theme.
static drawing::Fill plain(QRgb color)
{
    return drawing::Fill::solid(drawing::Color::fromRgb(color));
}

// The first layout has the teal as a band, the second as its whole ground. Pixel (5, 5) lies on
// the band of slide 1 and on the bare page of slide 2, so equal pixels there show that both uses
// of the teal went to the same new colour.
TEST_F(ColorRebinding, aDarkCoverFollowsTheBandsOfOtherLayouts)
{
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(0xFF0B6E6E));
    // A layout that follows its master's background does not show a fill of its own, so the
    // following has to be switched off along with setting the fill.
    made.on(2).layout()->setFollowMasterBackground(false);
    made.on(2).layout()->background().item(1)->setFill(plain(0xFF0B6E6E));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    EXPECT_NE(one.painted(2).pixelColor(5, 5), QColor("#0b6e6e"));
    EXPECT_EQ(one.painted(2).pixelColor(5, 5), one.painted(1).pixelColor(5, 5));
}

// Wine pages have to get another colour without becoming light, both the same one, and the footer
// on them has to stay legible although its gold is set by hand as well.
TEST_F(ColorRebinding, darkPagesInAClearFrameStayDarkAndAlike)
{
    constexpr QRgb wine = 0xFF5A1224;
    constexpr float dark = 0.1f, readable = 4.4f;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank);
    for (const int number : {1, 2}) {
        CustomLayout& layout = *made.on(number).layout();
        layout.setFollowMasterBackground(false);
        layout.background().item(1)->setFill(plain(wine));
        // Transparency 1 makes the frame fully clear: it has the wine as its colour and covers
        // most of the page, yet what is seen behind the footer is the ground of the layout.
        drawing::Color clear = drawing::Color::fromRgb(wine);
        clear.setTransparency(1);
        layout.shapes().addShape("rect", 20, 20, 920, 500)->setFill(drawing::Fill::solid(clear));
        TextRange footer = layout.shapes().addTextBox(600, 480, 300, 30)->textFrame().textRange();
        footer.setText("The Old Cellar");
        footer.font().setColor(drawing::Color::fromRgb(0xFFC9A24B));
    }
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QRgb page = one.painted(1).pixel(5, 5);
    EXPECT_NE(page, wine);
    EXPECT_LT(drawing::relativeLuminance(page), dark);
    EXPECT_EQ(one.painted(2).pixel(5, 5), page);
    for (const int number : {1, 2}) {
        const BEAUTIFYDOCUMENT::TextContrasts now(*one.on(number).layout());
        // at() may find nothing for these words. The assertion stops the test in that case, before
        // the next line dereferences the result.
        ASSERT_TRUE(now.at("The Old Cellar", 0, 0));
        EXPECT_GE(now.at("The Old Cellar", 0, 0)->contrast, readable);
    }
}

// The ground runs from the theme's text colour to a wine set by hand. Afterwards the wine end has
// to use the slot Text1, too, and the other end has to be as good as black. By the WCAG formula
// grey 15 of 255 has a luminance of about 0.0048 and would pass the limit of 0.005, while grey 16
// with about 0.0052 would not.
TEST_F(ColorRebinding, gradientsBehindAllSlidesTakeOneHueAndStayAsDark)
{
    constexpr QRgb wine = 0xFF4A1916;
    constexpr float nearlyBlack = 0.005f;
    Deck made = deck().slide(LayoutBlank).slide(LayoutBlank);
    for (const int number : {1, 2}) {
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(
            drawing::Fill::gradient({{drawing::Color(drawing::Color::Text1), 0}, {drawing::Color::fromRgb(wine), 1}}));
    }
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    for (const int number : {1, 2}) {
        // A slot has no RGB value of its own, so the stop is resolved with the theme of the opened
        // slide, which is the one in force after the pass.
        const drawing::SchemeColorInterpreter theme = one.on(number).themeAgent().interpreter();
        const drawing::Fill ground = one.on(number).background().item(1)->fill();
        EXPECT_LT(drawing::relativeLuminance(ground.stops().first().color.toRgb(theme)), nearlyBlack);
        EXPECT_EQ(ground.stops().last().color.getScheme(), drawing::Color::Text1);
    }
}

// Page and panel share the cream, and would show an edge between them if just one of them
// followed. The panel spans 30 to 930 across and 30 to 510 down, with the gold strip on its last
// 30. The middle of the page at (480, 270) is therefore panel, and the corner is page.
TEST_F(ColorRebinding, aPalePageFollowsWithThePanelThatSharesItsColour)
{
    constexpr QRgb cream = 0xFFFBF4E4, gold = 0xFFB08D57;
    Deck made = deck().slide(LayoutTitleOnly);
    CustomLayout& layout = *made.on(1).layout();
    layout.setFollowMasterBackground(false);
    layout.background().item(1)->setFill(plain(cream));
    layout.shapes().addShape("rect", 30, 30, 900, 480)->setFill(plain(cream));
    layout.shapes().addShape("rect", 30, 480, 900, 30)->setFill(plain(gold));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QImage page = one.painted(1);
    // Without this check the next one would also pass if nothing had been recoloured at all.
    EXPECT_NE(page.pixel(5, 5), cream);
    EXPECT_EQ(page.pixel(page.width() / 2, page.height() / 2), page.pixel(5, 5));
}

// The band has to change its hue but not its lightness. The mint has an HSL hue of about 160, so
// the new hue must lie outside 130 to 190, and a contrast below 2 against white keeps it pale.
TEST_F(ColorRebinding, aMintForAllBandsFollowsAndStaysPale)
{
    constexpr QRgb mint = 0xFFA8DCCB;
    constexpr float pale = 2;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(mint));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QColor band = one.painted(1).pixelColor(5, 5);
    EXPECT_GT(std::abs(band.hslHue() - QColor(mint).hslHue()), 30);
    EXPECT_LT(drawing::contrast(band.rgb(), qRgb(255, 255, 255)), pale);
}

// The page and the strip at its foot have different hues, and both have to go. The strip covers
// the last 44 of 540 points, so a pixel five rows above the lower edge belongs to it.
TEST_F(ColorRebinding, aSeaGreenPageFollowsWithTheStripOnIt)
{
    constexpr QRgb green = 0xFF0E8F6E, lime = 0xFFD7F26B;
    Deck made = deck().slide(LayoutBlank);
    CustomLayout& layout = *made.on(1).layout();
    layout.setFollowMasterBackground(false);
    layout.background().item(1)->setFill(plain(green));
    layout.shapes().addShape("rect", 0, 496, 960, 44)->setFill(plain(lime));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QImage page = one.painted(1);
    EXPECT_NE(page.pixel(5, 5), green);
    EXPECT_NE(page.pixel(5, page.height() - 5), lime);
}

// The cover has a red page with a band in a darker red, and the page's red is also the band on the
// other layout. By the WCAG formula the two reds start with a contrast of about 1.56. The band
// must still be the darker one afterwards, with at least 1.3, so page and band may not end in one
// colour.
TEST_F(ColorRebinding, aBandInADarkerShadeOfItsPageStaysOne)
{
    constexpr float seen = 1.3f;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank);
    made.on(2).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(0xFFB3161B));
    CustomLayout& cover = *made.on(1).layout();
    cover.setFollowMasterBackground(false);
    cover.background().item(1)->setFill(plain(0xFFB3161B));
    cover.shapes().addShape("rect", 0, 480, 960, 60)->setFill(plain(0xFF7D0F13));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const QImage now = one.painted(1);
    const QRgb page = now.pixel(5, 5), band = now.pixel(5, now.height() - 5);
    EXPECT_NE(page, 0xFFB3161B);
    EXPECT_LT(drawing::relativeLuminance(band), drawing::relativeLuminance(page));
    EXPECT_GE(drawing::contrast(page, band), seen);
}

// Here the art is on the master, and the words lie exactly on the lower band. Band and words each
// have a brown set by hand, so a change to either can spoil the pair; hence the contrast is
// measured and not the colours.
TEST_F(ColorRebinding, wordsOnABandOfTheMasterStayReadable)
{
    constexpr float readable = 4.4f;
    Deck made = deck().slide();
    Shapes& art = made.on(1).master()->shapes();
    art.addShape("rect", 0, 0, 24, 540)->setFill(plain(0xFF6B4423));
    art.addShape("rect", 24, 510, 936, 30)->setFill(plain(0xFFC9A36B));
    TextRange words = art.addTextBox(60, 510, 400, 30)->textFrame().textRange();
    words.setText("Beans and Sons");
    words.font().setColor(drawing::Color::fromRgb(0xFF4A2F17));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const BEAUTIFYDOCUMENT::TextContrasts now(*one.on(1).master());
    ASSERT_TRUE(now.at("Beans and Sons", 0, 0));
    EXPECT_GE(now.at("Beans and Sons", 0, 0)->contrast, readable);
}

// Each case has a page colour, a shape colour and whether the shape keeps it. Dark red has a hue
// of about 3 and the orange one of about 26, and pale green and olive lie at about 78 and 79:
// these shapes stay. Black has no hue to share, so the same orange follows the theme there.
TEST_F(ColorRebinding, whatHasTheHueOfAPageThatStaysDoesSoToo)
{
    constexpr QRgb darkRed = 0xFF1C0706, orange = 0xFFD9772B, paleGreen = 0xFFD8E4BC, olive = 0xFF76923C;
    for (const auto& [page, color, stays] :
         {std::tuple(darkRed, orange, true), {0xFF000000, orange, false}, {paleGreen, olive, true}}) {
        Deck made = deck().slide(LayoutBlank);
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(plain(page));
        made.shape().at(560, 200, 280, 160).text("6.8 kg").lastShape().setFill(plain(color));
        const Deck one = open(made.saved());

        ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

        // The blank layout brings no title, so the added shape is the first one. Fills are
        // compared whole, which makes a fill tied to the theme count as changed.
        EXPECT_EQ(one.on(1).shapes().item(1)->fill() == plain(color), stays);
    }
}

// The taupe is nearly grey, with an HSL saturation of about 0.1, and covers a full slide in one
// case and most of one in the other. It must stay to the exact value, and so must the cream card
// that lies on it, although the layout has an orange band.
TEST_F(ColorRebinding, aTaupeBehindASlideStaysNeutralWithTheCreamOnIt)
{
    constexpr QRgb taupe = 0xFF94857B, cream = 0xFFF5E9DB, orange = 0xFFE97132;
    Deck made = deck().slide(LayoutBlank).slide(LayoutBlank);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 40)->setFill(plain(orange));
    made.on(1).shapes().addShape("rect", 0, 0, 960, 540)->setFill(plain(taupe));
    made.on(2).shapes().addShape("rect", 0, 107, 960, 433)->setFill(plain(taupe));
    made.on(2).shapes().addShape("rect", 100, 200, 160, 110)->setFill(plain(cream));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    EXPECT_EQ(one.painted(1).pixel(900, 500), taupe);
    // The card spans 100 to 260 across and 200 to 310 down, so this pixel is on the card and not
    // on the taupe around it.
    EXPECT_EQ(one.painted(2).pixel(200, 290), cream);
}

// One lime serves as band, as page and as the colour of a figure in a table. The figure must be
// tied to the theme, and the page must change but stay light enough for black text, with a
// contrast of at least 4.5.
TEST_F(ColorRebinding, aLimeForPagesAndFiguresFollowsAsAWhole)
{
    constexpr QRgb lime = 0xFFC6FF3D;
    constexpr float readable = 4.5f;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(lime));
    TextRange figure =
        made.on(1).shapes().addTable(1, 1, 100, 200, 400, 60)->table()->cell(1, 1)->textFrame().textRange();
    figure.setText("0.73");
    figure.font().setColor(drawing::Color::fromRgb(lime));
    made.on(2).layout()->setFollowMasterBackground(false);
    made.on(2).layout()->background().item(1)->setFill(plain(lime));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    // The title of the layout is the first shape on the slide and the table the second. The runs
    // are read from the cell, since the table's text is in its cells.
    const auto figures = BEAUTIFYDOCUMENT::textRunsOf(*one.on(1).shapes().item(2)->table()->cell(1, 1));
    EXPECT_TRUE(figures.front().fill.color().isScheme());
    const QRgb page = one.painted(2).pixel(5, 5);
    EXPECT_NE(page, lime);
    EXPECT_GE(drawing::contrast(page, qRgb(0, 0, 0)), readable);
}

// The pale band has a hue of about 173 and the head one of about 177, so it is a tint of the head
// although it looks almost grey.
TEST_F(ColorRebinding, nearlyGreyBandsAndLinesOfATableFollowItsHead)
{
    constexpr QRgb head = 0xFF0B6E69, band = 0xFFE8F1F0;
    Deck made = deck().slide(LayoutTitleOnly);
    made.on(1).layout()->shapes().addShape("rect", 0, 500, 960, 40)->setFill(plain(head));
    Table& table = *made.on(1).shapes().addTable(2, 1, 100, 200, 400, 120)->table();
    table.cell(1, 1)->setFill(plain(head));
    table.cell(2, 1)->setFill(plain(band));
    drawing::Outline line;
    line.setFill(plain(head));
    setOwnBorder(*table.cell(2, 1), CellBorder::Bottom, line);
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const Table& now = *one.on(1).shapes().item(2)->table();
    for (const int row : {1, 2})
        EXPECT_TRUE(now.cell(row, 1)->fill().color().isScheme()) << row;
    // Head and band are compared by slot alone, as the band may be a lighter variant of it. The
    // line had exactly the colour of the head, so its whole fill has to equal the head's.
    EXPECT_EQ(now.cell(1, 1)->fill().color().getScheme(), now.cell(2, 1)->fill().color().getScheme());
    EXPECT_EQ(ownBorder(*now.cell(2, 1), CellBorder::Bottom)->fill(), now.cell(1, 1)->fill());
}

// A heading and a step on the slide have the green of the layout's band. The step must end in the
// very colour that the band is painted in, while the heading need only lose the old green.
TEST_F(ColorRebinding, headingsAndStepsInTheToneOfABandFollowIt)
{
    constexpr QRgb forest = 0xFF1F4D36;
    Deck made = deck().slide(LayoutTitleOnly);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(forest));
    made.shape().at(100, 300, 200, 80).fill(drawing::Color::fromRgb(forest));
    made.textBox("This financial year").at(100, 150, 300, 30);
    made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromRgb(forest));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const drawing::SchemeColorInterpreter theme = one.on(1).themeAgent().interpreter();
    const QRgb band = one.painted(1).pixel(5, 5);
    const std::vector<Shape*> shapes = one.on(1).shapes().range().shapes();
    EXPECT_NE(band, forest);
    // Counted from the end, the text box is last and the step last but one, whatever the layout
    // has put before them.
    EXPECT_EQ(shapes[shapes.size() - 2]->fill().color().toRgb(theme), band);
    EXPECT_NE(shapes.back()->textFrame().textRange().font().color().toRgb(theme), forest);
}

// The same card lies on two slides. Over the brown picture it keeps its honey to the exact value,
// and on the page without a picture it has to follow. Pixel (300, 300) is the middle of the card
// on both.
TEST_F(ColorRebinding, cardsOnWoodGoOnMatchingItAndOthersFollow)
{
    constexpr QRgb honey = 0xFFD9A75A;
    QImage wood(32, 18, QImage::Format_RGB32);
    wood.fill(QColor("#3a2416"));
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutBlank);
    CustomLayout& layout = *made.on(1).layout();
    layout.setFollowMasterBackground(false);
    layout.background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(wood)));
    for (const int number : {1, 2})
        made.on(number).shapes().addShape("rect", 100, 200, 400, 200)->setFill(plain(honey));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    EXPECT_EQ(one.painted(1).pixel(300, 300), honey);
    EXPECT_NE(one.painted(2).pixel(300, 300), honey);
}

// Two things that are easily passed over: a thin line on the layout, and a coloured field that
// lies on a grey one and leaves just its lowest 20 points free.
TEST_F(ColorRebinding, aLineBelowAllTitlesAndAFieldOnGreyFollow)
{
    constexpr QRgb navy = 0xFF000066, purple = 0xFF7A1FA2;
    constexpr int pointInEmu = 12700;
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    drawing::Outline line;
    line.setFill(plain(navy));
    // Widths of lines are in EMU, 12700 to the point. Five points make 63500, so the line at 90
    // reaches from 87.5 to 92.5 and is hit by the pixel read at (200, 90).
    line.setWidth(5 * pointInEmu);
    made.on(1).layout()->shapes().addLine(40, 90, 900, 90)->setLine(line);
    made.on(1).shapes().addShape("rect", 0, 200, 960, 300)->setFill(plain(0xFF808080));
    made.on(1).shapes().addShape("rect", 0, 200, 960, 280)->setFill(plain(purple));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    EXPECT_NE(one.painted(1).pixel(200, 90), navy);
    // Being no longer purple is not enough, since the field would also pass if it turned grey; it
    // has to have a colour still.
    EXPECT_TRUE(BEAUTIFYDOCUMENT::isColored(one.painted(1).pixel(200, 300)));
    EXPECT_NE(one.painted(1).pixel(200, 300), purple);
}

// Blue text follows the theme, but red text beside it has to stay red. Its hue is compared and not
// its value, so a lighter or darker red is allowed. Qt gives greys a hue of -1, so 0 does mean
// red.
TEST_F(ColorRebinding, redWordsAmongOthersGoOnWarning)
{
    constexpr QRgb blue = 0xFF3333CC, red = 0xFFFF0000;
    Deck made = deck().slide(LayoutTitleOnly);
    for (const auto& [words, color] :
         {std::pair("It runs fast once it has been built", blue), {"It has to be built", red}})
        made.textBox(words)
            .at(100, color == red ? 300 : 200, 600, 40)
            .lastShape()
            .textFrame()
            .textRange()
            .font()
            .setColor(drawing::Color::fromRgb(color));
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    const drawing::SchemeColorInterpreter theme = one.on(1).themeAgent().interpreter();
    const std::vector<Shape*> shapes = one.on(1).shapes().range().shapes();
    const auto seen = [&](const Shape* text) { return text->textFrame().textRange().font().color().toRgb(theme); };
    EXPECT_NE(seen(shapes[shapes.size() - 2]), blue);
    EXPECT_EQ(QColor(seen(shapes.back())).hslHue(), 0);
}

// The theme's first dark colour, the band and, by way of Text1, the arrow all start in one navy.
// The band has it as a fixed value, the arrow as a slot. The arrow must keep the slot Text1 and
// not move to another along with the band.
TEST_F(ColorRebinding, arrowsInTheColourForWordsStayAsPlainAsThese)
{
    constexpr QRgb navy = 0xFF00215B;
    Deck made = deck().slide(LayoutTitleOnly);
    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
    scheme.setColor(drawing::Color::Dark1, drawing::Color::fromRgb(navy));
    ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 80)->setFill(plain(navy));
    Shape& arrow = *made.on(1).shapes().addLine(300, 240, 500, 240);
    drawing::Outline line = arrow.line();
    line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
    arrow.setLine(line);
    const Deck one = open(made.saved());

    ASSERT_TRUE(pass(one, colorPass({{"smartChangeColor", true}})).endsWith("ok"));

    std::vector<int> lines;
    // An arrow from (300, 240) to (500, 240) has no height, which tells it from other shapes.
    // Comparing the whole list also makes sure that one such line is there and no second.
    for (const Shape* shape : one.on(1).shapes().range())
        if (const std::optional<drawing::Fill> fill = shape->line().fill(); fill && shape->height() < 1)
            lines.push_back(fill->color().getScheme());
    EXPECT_EQ(lines, std::vector<int>{drawing::Color::Text1});
}
