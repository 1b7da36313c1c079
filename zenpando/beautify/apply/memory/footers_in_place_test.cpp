#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace
{

// A footer that another look has in the middle of the page.
bool staysAside(Deck& made)
{
    const QRectF aside(20, 500, 200, 25), inTheMiddle(380, 500, 200, 25);
    EXPECT_EQ(made.on(1).AddHeadersFooters(made.on(1).layout()->GetHeadersFooters(), false), S_OK);
    Shape& footer = *made.on(1).GetHeadersFooters().item(1);
    footer.textFrame().textRange().setText("Harvest");
    footer.setFrame(aside);
    EXPECT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return footer.setFrame(inTheMiddle); });
    }),
              S_OK);
    EXPECT_TRUE(footer.frame() == aside || footer.frame() == inTheMiddle);
    return footer.frame() == aside;
}

QImage stripes()
{
    QImage picture = plainImage(Qt::white);
    QPainter painter(&picture);
    for (int x = 0; x < picture.width(); x += 4)
        painter.fillRect(x, 0, 1, picture.height(), Qt::black);
    return picture;
}

} // namespace

TEST(SlideMemory, footersInTheirLayoutsPlaceAreMadeLikeIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOwnPlace : {true, false}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        other.GetHeadersFooters().item(1)->textFrame().setAnchor(AnchorTop);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        const Shape& footer = *slide.GetHeadersFooters().item(1);
        footer.textFrame().textRange().setText("Harvest");
        const int former = footer.textFrame().anchor();
        ASSERT_NE(former, AnchorTop);
        if (hasOwnPlace)
            slide.GetHeadersFooters().item(1)->setFrame({300, 20, 200, 30});
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(footer.textFrame().anchor(), hasOwnPlace ? former : AnchorTop);
    }
}

TEST(SlideMemory, footersForWhichTheNewLayoutIsTooNarrowStayInPlace)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isLong : {true, false}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        slide.layout()->GetHeadersFooters().item(1)->setFrame({40, 500, 600, 30});
        other.GetHeadersFooters().item(1)->setFrame({500, 500, 100, 30});
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        const Shape& footer = *slide.GetHeadersFooters().item(1);
        footer.textFrame().textRange().setText(isLong ? "Harvest of apples and pears in the north" : "Fig");
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(footer.frame().left(), isLong ? 40 : 500);
    }
}

TEST(SlideMemory, footersThatFindADrawingInBothPlacesMoveBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.layout()->GetHeadersFooters().item(1)->setFrame({150, 480, 200, 30});
    other.GetHeadersFooters().item(1)->setFrame({400, 480, 200, 30});
    ASSERT_EQ(slide.AddHeadersFooters(ShapeRange({slide.layout()->GetHeadersFooters().item(1)}), false), S_OK);
    const Shape& footer = *slide.GetHeadersFooters().item(1);
    footer.textFrame().textRange().setText("Harvest");
    QImage lines(600, 420, QImage::Format_RGB32);
    lines.fill(Qt::white);
    for (int x = 0; x < lines.width(); x += 12)
        QPainter(&lines).fillRect(x, 0, 4, lines.height(), Qt::black);
    const QRectF place(140, 100, 600, 420);
    ASSERT_TRUE(slide.shapes().addPicture(drawing::PictureAtom::fromImage(lines), place));

    ASSERT_EQ(moveTo(other, slide), S_OK);

    EXPECT_FALSE(BEAUTIFYDOCUMENT::shapeWordBounds(footer).intersects(place));
}

TEST(SlideMemory, numbersInSmallerLettersStandWhereTheNewLookHasThem)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.layout()->GetHeadersFooters().item(1)->setFrame({40, 60, 50, 30});
    other.GetHeadersFooters().item(1)->setFrame({800, 480, 100, 30});
    ASSERT_EQ(slide.AddHeadersFooters(ShapeRange({slide.layout()->GetHeadersFooters().item(1)}), false), S_OK);
    const Shape& number = *slide.GetHeadersFooters().item(1);
    number.textFrame().textRange().setText("7");
    number.textFrame().textRange().font().setSize(20);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            number.textFrame().textRange().font().setSize(12);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(number.left(), 800);
}

TEST(SlideMemory, footersLeaveTheCellsOfATable)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.layout()->GetHeadersFooters().item(1)->setFrame({150, 480, 200, 30});
    other.GetHeadersFooters().item(1)->setFrame({400, 480, 200, 30});
    ASSERT_EQ(slide.AddHeadersFooters(ShapeRange({slide.layout()->GetHeadersFooters().item(1)}), false), S_OK);
    const Shape& footer = *slide.GetHeadersFooters().item(1);
    footer.textFrame().textRange().setText("7");
    const Shape& table = *slide.shapes().addTable(1, 1, 140, 120, 600, 400);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    EXPECT_FALSE(BEAUTIFYDOCUMENT::shapeWordBounds(footer).intersects(table.frame()));
}

TEST(SlideMemory, footersThatHardlyShowStayQuiet)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [touches, isQuiet] :
         {std::pair(SlideMemory::Colors, true), {SlideMemory::Colors, false}, {SlideMemory::Scheme, true}}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        TextRange footer = slide.GetHeadersFooters().item(1)->textFrame().textRange();
        footer.setText("Harvest");
        footer.font().setColor(drawing::Color::fromRgb(isQuiet ? qRgb(220, 220, 220) : qRgb(90, 90, 90)));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, touches,
                              [&]() -> HRESULT { return footer.font().setColor(drawing::Color::fromRgb(0)); });
        }),
                  S_OK);
        EXPECT_EQ(footer.font().color().transparency() > 0.7, isQuiet);
    }
}

TEST(SlideMemory, footersDontMoveOntoWhatThePageShows)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasPicture : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        if (hasPicture)
            made.picture(stripes()).at(300, 300, 400, 230);
        EXPECT_EQ(staysAside(made), hasPicture);
    }
}

TEST(SlideMemory, typedNumbersStandBesideTheArtOfANewLook)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF art(800, 480, 150, 60);
    for (const bool isNew : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        for (CustomLayout* layout : {&other, slide.layout()})
            if (layout == &other || !isNew)
                ASSERT_TRUE(layout->shapes().addPicture(drawing::PictureAtom::fromImage(stripes()), art));
        const Shape& number = made.textBox("2 / 10").at(860, 505, 80, 30).lastShape();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(BEAUTIFYDOCUMENT::shapeWordBounds(number).intersects(art), !isNew);
        EXPECT_EQ(number.top(), 505);
    }
}

TEST(SlideMemory, footersStayWhereTheyAreOnAStripThatComesAlong)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOfOldLook : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly).picture(plainImage(Qt::darkGreen)).at(0, 460, 960, 80);
        if (isOfOldLook)
            made.lastShape().tags().add(theme_color::keptLogoTag, "00");
        EXPECT_EQ(staysAside(made), isOfOldLook);
    }
}

TEST(SlideMemory, footersStayInSightUnlessTheyWereHidden)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool wasHidden : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        Shape& footer = *slide.GetHeadersFooters().item(1);
        footer.textFrame().textRange().setText("Harvest");
        const QRectF place = footer.frame();
        const drawing::Fill paper = drawing::Fill::solid(drawing::Color::fromRgb(0xFFF0F0F0));
        Shape& card = made.shape().at(place.x(), place.y(), place.width(), place.height()).lastShape();
        card.setFill(wasHidden ? paper : drawing::Fill(drawing::FillType::None));
        ASSERT_EQ(made.tool().change(
                      [&] { return changeLook({&slide}, SlideMemory::Colors, [&] { return card.setFill(paper); }); }),
                  S_OK);
        EXPECT_EQ(footer.zOrderPosition() < card.zOrderPosition(), wasHidden);
    }
}
