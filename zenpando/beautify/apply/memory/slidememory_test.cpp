#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/covers/regained_icons.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/sheets.h"
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/colour/engine/reversed_logos.h"

#include "host/animation/timeline.h"
#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(SlideMemory, titlesThatALayoutHidesComeBackAndOthersStay)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    made.picture(plainImage(Qt::darkGreen)).at(100, 200, 500, 250);
    const QRectF before(100, 60, 600, 80);
    title.setFrame(before);

    const struct {
        QRectF place;
        QRectF expected;
    } cases[] = {{{100, 260, 600, 80}, before}, {{100, 20, 600, 80}, {100, 20, 600, 80}}};
    for (const auto& [place, expected] : cases) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&] { return title.setFrame(place); });
        }),
                  S_OK);
        EXPECT_EQ(title.frame(), expected);
    }
}

TEST(SlideMemory, titlesBehindAPictureStayThereWhenALookBringsThemToTheFront)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isHidden : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({100, 60, 600, 80});
        const Shape& picture =
            made.picture(plainImage(Qt::darkGreen)).at(100, isHidden ? 40 : 200, 600, 250).lastShape();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return title.zOrder(Shape::ToFront); });
        }),
                  S_OK);
        EXPECT_EQ(title.zOrderPosition() < picture.zOrderPosition(), isHidden);
    }
}

TEST(SlideMemory, hiddenParagraphsGoBehindWhatHidThemAndNoFurther)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Shape& ground = made.picture(plainImage(Qt::yellow)).at(0, 0, 900, 500).lastShape();
    Shape& text = made.textBox("Harvest\rBeans in July").at(100, 100, 400, 80).lastShape();
    const Shape& picture = made.picture(plainImage(Qt::darkGreen)).at(80, 80, 500, 250).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return text.zOrder(Shape::ToFront); });
    }),
              S_OK);
    EXPECT_GT(text.zOrderPosition(), ground.zOrderPosition());
    EXPECT_LT(text.zOrderPosition(), picture.zOrderPosition());
}

TEST(SlideMemory, numbersThatStandAloneKeepTheirPlaceInOtherFonts)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("01");
    const TextRange number = made.lastShape().textFrame().textRange();
    made.lastShape().setFrame({200, 150, 300, 160});
    number.font().setSize(120);
    number.font().setName("Noto Sans CJK SC");
    const auto placeOfInk = [&] {
        const QImage seen = drawing::paintSlideOnce(made.on(1), {960, 540});
        int top = seen.height(), bottom = 0;
        for (int y = 0; y < seen.height(); ++y)
            for (int x = 0; x < seen.width(); ++x)
                if (qGray(seen.pixel(x, y)) < 100) {
                    top = std::min(top, y);
                    bottom = y;
                }
        return std::pair(top, bottom);
    };
    const auto [top, bottom] = placeOfInk();
    for (const char* face : {"Carlito", "Liberation Serif"}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Fonts,
                              [&]() -> HRESULT { return number.font().setName(face); });
        }),
                  S_OK);
        const auto [newTop, newBottom] = placeOfInk();
        EXPECT_NEAR(newTop, top, 2) << face;
        EXPECT_NEAR(newBottom, bottom, 2) << face;
        EXPECT_NEAR((newTop + newBottom) / 2.0, (top + bottom) / 2.0, 1.5) << face;
    }
}

TEST(SlideMemory, textsWithEmptyLinesBelowTheirFramesStayAsLargeInOtherFonts)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(10) + "\r\r");
    Shape& text = made.lastShape();
    TextFrame frame = text.textFrame();
    frame.setAutoSize(FitShrinkText);
    text.setFrame({60, 80, 400, 220});
    made.picture(plainImage(Qt::yellow)).at(60, 304, 400, 100);
    package::Journal& journal = made.on(1).journal();
    const pugi::xml_node shrink = text.node().child("p:txBody").child("a:bodyPr").child("a:normAutofit");
    ASSERT_EQ(made.tool().change([&] { // as its author's application had measured it
        journal.removeAttribute(shrink, "fontScale");
        journal.setAttribute(shrink, "lnSpcReduction", 10000);
        return S_OK;
    }),
              S_OK);
    const float size = frame.textRange().characters(0, 1).font().size();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts,
                          [&]() -> HRESULT { return frame.textRange().font().setName("Liberation Sans"); });
    }),
              S_OK);
    EXPECT_NEAR(frame.textRange().characters(0, 1).font().size(), size, 0.5);
}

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
    for (const bool isQuiet : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        TextRange footer = slide.GetHeadersFooters().item(1)->textFrame().textRange();
        footer.setText("Harvest");
        footer.font().setColor(drawing::Color::fromRgb(isQuiet ? qRgb(220, 220, 220) : qRgb(90, 90, 90)));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors,
                              [&]() -> HRESULT { return footer.font().setColor(drawing::Color::fromRgb(0)); });
        }),
                  S_OK);
        EXPECT_EQ(footer.font().color().transparency() > 0.7, isQuiet);
    }
}

// A footer that another look has in the middle of the page.
static bool staysAside(Deck& made)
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

TEST(SlideMemory, footersDontMoveOntoWhatThePageShows)
{
    const TestRuntime runtime;
    testApplication();
    QImage stripes = plainImage(Qt::white);
    QPainter painter(&stripes);
    for (int x = 0; x < stripes.width(); x += 4)
        painter.fillRect(x, 0, 2, stripes.height(), Qt::black);
    painter.end();
    for (const bool hasPicture : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        if (hasPicture)
            made.picture(stripes).at(300, 300, 400, 230);
        EXPECT_EQ(staysAside(made), hasPicture);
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

TEST(SlideMemory, aTitleKeepsItsGapToWhatHasAPlaceOfItsOwn)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        bool isTable, hasBand; // whose edge the title would all but touch
    } cases[] = {{false, false}, {true, false}, {true, true}};
    for (const auto& [isTable, hasBand] : cases) {
        Deck made = deck().slide(LayoutObject);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        Shape& text = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        text.textFrame().textRange().setText("Apples\rPears");
        const QRectF words = BEAUTIFYDOCUMENT::shapeWordBounds(title);
        const double foot = words.bottom();
        if (isTable) {
            text.remove();
            ASSERT_TRUE(slide.shapes().addTable(3, 2, 40, float(foot) + 20, 800, 300));
        } else {
            text.setFrame({40, foot + 20 - text.textFrame().marginTop(), 800, 300});
        }
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        Shape& place = *other->shapes().item(1);
        place.setFrame(place.frame().translated(0, 16));
        if (hasBand)
            other->shapes().addShape("rect", 0, 0, 960, float(words.top()) - 3);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(*other); });
        }),
                  S_OK);
        EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom(), foot, hasBand ? 4 : 1) << isTable;
    }
}

TEST(SlideMemory, titlesAndTextsStayPlaceholdersAndLookAsTheyDo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 2).textFrame().textRange().setText("Apples\rPears");
    QImage changed;
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            for (Shape* shape : made.on(1).shapes().range())
                shape->detachPlaceholder();
            made.shape(1, 2).textFrame().textRange().font().setSize(17);
            changed = drawing::paintSlideOnce(made.on(1), {640, 360});
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_TRUE(made.shape(1, 1).isTitle());
    EXPECT_TRUE(made.shape(1, 2).placeholderSource());
    EXPECT_EQ(drawing::paintSlideOnce(made.on(1), {640, 360}), changed);
}

TEST(SlideMemory, aSlideThatWouldHideALineKeepsItsWholeArrangement)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    Shape& title = made.shape(1, 1);
    Shape& body = made.shape(1, 2);
    title.textFrame().textRange().setText("Harvest");
    body.textFrame().textRange().setText(QString("Apples are picked by hand before noon. ").repeated(12) +
                                         "Then all rest.");
    body.textFrame().textRange().font().setSize(20);
    const QRectF titlePlace(60, 20, 600, 60), bodyPlace(60, 90, 600, 250);
    title.setFrame(titlePlace);
    body.setFrame(bodyPlace);
    body.textFrame().setAutoSize(FitNone);
    const double foot = body.textFrame().textRange().boundTop() + body.textFrame().textRange().boundHeight();
    made.picture(plainImage(Qt::darkGreen)).at(40, foot + 2, 640, 100);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
            title.setFrame(titlePlace.translated(0, 10));
            body.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
            return body.setFrame(bodyPlace.translated(0, 20));
        });
    }),
              S_OK);
    EXPECT_EQ(title.frame(), titlePlace);
    EXPECT_EQ(body.frame(), bodyPlace);
    EXPECT_EQ(body.textFrame().textRange().paragraphFormat().alignment(), AlignLeft);
    EXPECT_EQ(body.textFrame().textRange().font().size(), 20);
}

TEST(SlideMemory, aSlideKeepsItsArrangementWhereADesignHasRoomForIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF own(300, 150, 360, 60), ofDesign(60, 20, 600, 50);
    for (const bool hasArtThere : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(40);
        title.setFrame(own);
        const ShapeRange art(
            {&made.shape().fill(drawing::Color::fromQColor(Qt::green)).at(280, 170, 420, 20).lastShape()});
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        if (hasArtThere) {
            ASSERT_EQ(art.copyTo(*other, ShapeRange::KeepLook, nullptr), S_OK);
        }
        art.item(1)->remove();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Design, [&]() -> HRESULT {
                title.textFrame().textRange().font().setSize(24);
                title.setFrame(ofDesign);
                return slide.setLayoutOnly(*other);
            });
        }),
                  S_OK);
        EXPECT_EQ(title.frame(), hasArtThere ? ofDesign : own);
        EXPECT_EQ(title.textFrame().textRange().font().size(), hasArtThere ? 24 : 40);
    }
}

TEST(FormerSlides, aCoverKeepsItsGroundWhereTheNewLookHasNone)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isCover : {true, false}) {
        Deck made = deck();
        for (int i = 0; i < 3; ++i)
            made.slide().textBox("Harvest").at(60, 200, 400, 60);
        _Slide& slide = made.on(isCover ? 1 : 2);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->drawing().setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        const auto groundOf = [&](int number) { return made.painted(number).pixelColor(5, 5); };
        const int number = slide.index();
        const QColor before = groundOf(number);
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(slide);
            slide.setFollowMasterBackground(true);
            copies.compare(slide);
            return copies.bringBackLosers(made.presentation(), *slide.master());
        }),
                  isCover ? S_OK : S_FALSE);
        EXPECT_EQ(groundOf(number) == before, isCover);
    }
}

// Behind the words as a picture, or as the ground of the slide, which a look would have left bare.
TEST(SlideMemory, palePaperTakesTheColoursOfADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isPicture : {true, false}) {
        Deck made = deck().slide().picture(plainImage(QColor(240, 240, 240))).at(0, 0, 960, 540);
        _Slide& slide = made.on(1);
        if (!isPicture) {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(made.lastShape().drawing().picture());
            made.lastShape().remove();
        }
        made.textBox("Harvest").at(60, 200, 400, 60);
        const auto lightness = [&] { return made.painted(1).pixelColor(5, 5).lightness(); };
        const auto lightnessOfWords = [&] {
            const drawing::Color color = made.lastShape().textFrame().textRange().font().color();
            return QColor(color.toRgb(slide.themeAgent().interpreter())).lightness();
        };
        EXPECT_EQ(lightness(), 240);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&]() -> HRESULT {
                Papers papers;
                papers.takeFrom(slide);
                slide.master()->setColorMapping(drawing::SchemeColorMapping::dark());
                return papers.putBack();
            });
        }),
                  S_OK);
        EXPECT_LT(lightness(), 60) << isPicture;
        EXPECT_GT(lightnessOfWords(), 200) << isPicture;
    }
}

TEST(SlideMemory, onlyPaperBehindWordsTurnsDarkAndKeepsItsEffects)
{
    const TestRuntime runtime;
    testApplication();
    const QImage paper = plainImage(QColor(240, 240, 240)).scaled(960, 540);
    QImage scan = paper;
    QPainter painter(&scan);
    for (int y = 40; y < 500; y += 12) // lines of letters
        for (int x = 40; x < 900; x += 8)
            painter.fillRect(x, y, 2, 4, Qt::black);
    painter.end();
    using drawing::BlipEffect;
    const BlipEffect clear{BlipEffect::Kind::Alpha, 0.5}, gray{BlipEffect::Kind::Grayscale},
        none{BlipEffect::Kind::Luminance};
    const struct {
        QImage picture;
        BlipEffect effect;
        bool hasWords;
        int effects;
        bool comesAgain = false;
    } cases[] = {{paper, clear, true, 2}, {paper, clear, false, 1}, {paper, gray, true, 1},
                 {paper, none, true, 2},  {scan, clear, true, 1},   {scan, clear, true, 2, true}};
    for (const auto& [picture, effect, hasWords, effects, comesAgain] : cases) {
        Deck made = deck().slide(LayoutTitleOnly).picture(picture).at(0, 0, 960, 540);
        Shape& shape = made.lastShape();
        drawing::Fill fill = shape.drawing().picture();
        fill.mutableBlip().setEffects({effect});
        ASSERT_EQ(shape.drawing().setPicture(fill), S_OK);
        made.shape(1, 1).remove();
        ASSERT_EQ(made.on(1).AddHeadersFooters(made.on(1).layout()->GetHeadersFooters(), false), S_OK);
        made.on(1).GetHeadersFooters().item(1)->textFrame().textRange().setText("7");
        if (hasWords)
            made.textBox("Harvest").at(60, 200, 400, 60);
        if (comesAgain)
            made.slide().picture(picture);
        ASSERT_EQ(made.tool().change([&] { return colorPapers(made.on(1)); }), S_OK);
        EXPECT_EQ(shape.drawing().picture().blip().effects().size(), effects);
        EXPECT_EQ(shape.drawing().picture().blip().effects().front(), effect);
    }
}

TEST(Papers, aPlotWithAColouredLineIsNoneThoughItComesAgain)
{
    const TestRuntime runtime;
    testApplication();
    for (const QColor& color : {QColor(Qt::red), QColor(Qt::gray)}) {
        QImage plot(960, 540, QImage::Format_RGB32);
        plot.fill(Qt::white);
        QPainter(&plot).fillRect(0, 270, 960, 2, color);
        Deck made = deck().slide().picture(plot).at(100, 150, 600, 340);
        const Shape& shape = made.lastShape();
        made.textBox("Harvest").at(60, 20, 400, 60);
        made.slide().picture(plot);
        ASSERT_EQ(made.tool().change([&] { return colorPapers(made.on(1)); }), S_OK);
        EXPECT_EQ(shape.drawing().picture().blip().effects().isEmpty(), color == Qt::red);
    }
}

TEST(FormerSlides, missPanelsThatOnlyTheirFormerPageMadeComplete)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char* what;
        QColor panel;
        QColor before;
        QColor now;
        bool isTorn;
    } cases[] = {{"its edge is gone", Qt::white, Qt::darkBlue, Qt::white, true},
                 {"an edge has come", Qt::lightGray, Qt::lightGray, Qt::white, true},
                 {"another colour beside it", Qt::white, Qt::darkBlue, Qt::darkRed, false}};
    for (const auto& [what, panel, before, now, isTorn] : cases) {
        Deck made = deck().slide().shape().at(0, 0, 400, 540).fill(drawing::Color::fromQColor(panel));
        drawing::Outline none;
        none.setFill(drawing::Fill(drawing::FillType::None));
        made.lastShape().setLine(none);
        made.on(1).setFollowMasterBackground(false);
        const auto setGround = [&](int number, const QColor& color) {
            made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromQColor(color)));
        };
        setGround(1, before);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        setGround(2, now);
        EXPECT_EQ(tearsBackdrop(made.on(1), made.on(2)), isTorn) << what;
    }
}

TEST(FormerSlides, missTheWindowInWhichTheirWordsStood)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Harvest").at(300, 200, 300, 60);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(plain);
    Shape& window = *made.on(1).layout()->shapes().addShape("rect", 200, 100, 500, 250);
    window.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::lightGray)));
    EXPECT_FALSE(losesPanel(made.on(1), made.on(2)));
    ASSERT_EQ(made.on(2).setLayoutOnly(*plain), S_OK);
    EXPECT_TRUE(losesPanel(made.on(1), made.on(2)));
    made.shape(2, 1).setTop(400);
    EXPECT_FALSE(losesPanel(made.on(1), made.on(2))) << "the look has another place for them";
}

TEST(FormerSlides, dontMissTheCardThatMostOfTheirDeckHas)
{
    const TestRuntime runtime;
    testApplication();
    for (const int others : {0, 4}) {
        Deck made = deck().slide().textBox("Harvest").at(300, 200, 300, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(plain);
        Shape& card = *made.on(1).layout()->shapes().addShape("rect", 40, 40, 880, 460);
        card.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::lightGray)));
        for (int i = 0; i < others; ++i)
            made.slide();
        ASSERT_EQ(made.on(2).setLayoutOnly(*plain), S_OK);
        EXPECT_EQ(losesPanel(made.on(1), made.on(2)), others == 0);
    }
}

TEST(FormerSlides, missThePanelBesideWhichTheirWordsStand)
{
    const TestRuntime runtime;
    testApplication();
    for (const double width : {240, 105, 60}) { // a strip leaves a broader margin
        Deck made = deck().slide().textBox("See you at the harvest").at(300, 200, 500, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(other);
        made.on(1).layout()->shapes().addShape("rect", 0, 0, float(width), 540);
        ASSERT_EQ(made.on(2).setLayoutOnly(*other), S_OK);
        EXPECT_EQ(leavesRoomEmpty(made.on(1), made.on(2)), width > 200);
        made.shape(2, 1).setLeft(40);
        EXPECT_FALSE(leavesRoomEmpty(made.on(1), made.on(2))) << "they have taken its room";
    }
}

TEST(FormerSlides, missDrawingsThatWereTurnedOrBlownUpForAPlaceOfAPhoto)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        QRectF place;
        float rotation;
        bool isLost;
    } cases[] = {{{500, 300, 150, 90}, 0, false}, {{500, 300, 150, 90}, 90, true}, {{400, 60, 500, 300}, 0, true}};
    for (const auto& [place, rotation, isLost] : cases) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(20, 20, 150, 90);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).setFrame(place);
        made.shape(2, 1).setRotation(rotation);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isLost);
    }
}

TEST(FormerSlides, missABannerThatNoLongerRunsAcrossThePage)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLetters : {true, false}) {
        QImage banner(960, 120, QImage::Format_RGB32);
        banner.fill(Qt::darkCyan);
        for (int x = 40; hasLetters && x < banner.width(); x += 18)
            QPainter(&banner).fillRect(x, 20, 8, 80, Qt::white);
        Deck made = deck().slide().picture(banner).at(0, 0, 960, 120);
        made.textBox("Harvest").at(60, 200, 400, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
        made.shape(2, 1).setFrame({0, 0, 720, 90});
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), hasLetters);

        CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(other && made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(banner),
                                                                      {0, 0, 960, 120}));
        made.shape(1, 1).remove();
        made.shape(2, 1).remove();
        made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
        ASSERT_EQ(made.on(2).setLayoutOnly(*other), S_OK);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), hasLetters) << "of the layout";
    }
}

TEST(FormerSlides, missADrawingThatOnlyTheirSlideHad)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isAlike : {false, true}) {
        Deck made = deck();
        for (int number = 0; number < 4; ++number) {
            made.slide().textBox(QString(9, QChar(u'A' + number))).at(60, 60, 300, 60);
            if (number == 1 || isAlike)
                made.shape("Heart").at(500, 300, 200, 110);
        }
        ASSERT_EQ(SlideRange({&made.on(2)}).copyTo(made.presentation(), 4, nullptr), S_OK);
        EXPECT_FALSE(losesContent(made.on(2), made.on(5)));
        made.on(5).shapes().item("Heart")->remove();
        EXPECT_EQ(losesContent(made.on(2), made.on(5)), !isAlike);
    }
}

TEST(FormerSlides, missADrawingInThinLinesOnAnEnd)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDrawn : {false, true}) {
        QImage picture(960, 400, QImage::Format_RGB32);
        picture.fill(QColor(0x3A3A3C));
        for (int x = 10; isDrawn && x < picture.width(); x += 20)
            QPainter(&picture).fillRect(x, 20, 1, 360, QColor(0x9A9A9A));
        Deck made = deck().slide().picture(picture).at(0, 0, 960, 400);
        made.textBox("Street side").at(60, 440, 400, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 1).remove();
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isDrawn);
    }
}

TEST(FormerSlides, missAHeaderThatIsOnlyASmallMarkAnyMore)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(20, 20, 300, 60);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    const struct {
        QRectF place;
        bool isLost;
    } cases[] = {{{600, 20, 270, 54}, false}, {{600, 20, 120, 24}, true}};
    for (const auto& [place, isLost] : cases) {
        made.shape(2, 1).setFrame(place);
        EXPECT_EQ(losesContent(made.on(1), made.on(2)), isLost);
    }
}

TEST(FormerSlides, missPicturesThatHaveTheColourOfTheirNewGround)
{
    const TestRuntime runtime;
    testApplication();
    for (const float height : {540.f, 720.f}) {
        Deck made = deck();
        made.presentation().pageSetup().setSize(960, height);
        made.slide().picture(plainImage(Qt::white)).at(300, 400, 200, 60);
        made.on(1).setFollowMasterBackground(false);
        const auto setGround = [&](int number, const QColor& color) {
            made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromQColor(color)));
        };
        setGround(1, Qt::darkBlue);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        for (const Qt::GlobalColor ground : {Qt::darkRed, Qt::white}) {
            setGround(2, ground);
            EXPECT_EQ(fadesPictures(made.on(1), made.on(2)), ground == Qt::white) << height;
        }
    }
}

TEST(FormerSlides, missWhatOnlyTheirLayoutShowed)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().slide();
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
    made.on(1).master()->tags().remove(TagKey::templateIndex); // the deck is nobody's template
    Shape& words = *made.on(1).layout()->shapes().addShape("rect", 100, 100, 600, 200);
    words.textFrame().textRange().setText("See you at the harvest");
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
}

TEST(FormerSlides, missAPhotoBehindFewOfThem)
{
    const TestRuntime runtime;
    testApplication();
    QImage photo(96, 54, QImage::Format_RGB32);
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, (x / 12 + y / 9) % 2 ? qRgb(250, 240, 220) : qRgb(20, 30, 60));
    const drawing::Fill ground = drawing::Fill::picture(drawing::PictureAtom::fromImage(photo));
    for (const int slides : {2, 4}) {
        Deck made = deck();
        for (int i = 0; i < 5; ++i) {
            made.slide().textBox("Harvest").at(300, 200, 300, 60);
            made.on(i + 1).setFollowMasterBackground(i >= slides);
            if (i < slides)
                made.on(i + 1).background().item(1)->setFill(ground);
        }
        EXPECT_EQ(losesContent(made.on(1), made.on(5)), slides == 2);
    }
}

TEST(FormerSlides, missAPhotoThatFillsTheCoverAndTheEndOrTheirLayout)
{
    const TestRuntime runtime;
    testApplication();
    const auto pictureOfSquares = [](int side) {
        QImage picture(320, 180, QImage::Format_RGB32);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                picture.setPixel(x, y, (x / side + y / side) % 2 || x < 160 ? qRgb(250, 240, 220) : qRgb(20, 30, 60));
        return picture;
    };
    const QImage photo = pictureOfSquares(5), art = pictureOfSquares(90);
    const struct {
        const QImage& picture;
        int slides;
        bool isOnLayout, isLost;
    } cases[] = {{photo, 2, false, true}, {photo, 4, false, false}, {photo, 2, true, true}, {art, 2, true, false}};
    for (const auto& [picture, slides, isOnLayout, isLost] : cases) {
        Deck made = deck();
        for (int i = 0; i < 6; ++i)
            if (made.slide(); isOnLayout)
                made.textBox("Harvest").at(300, 200, 300, 60);
        const QRectF page({}, made.on(1).size());
        made.on(1).master()->tags().remove(TagKey::templateIndex); // it isn't one of our designs
        CustomLayout* cover = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(cover);
        if (isOnLayout)
            cover->shapes().addPicture(drawing::PictureAtom::fromImage(picture), page);
        for (int i = 1; i <= slides; ++i)
            if (isOnLayout)
                made.on(i).setLayoutOnly(*cover);
            else
                made.on(i).shapes().addPicture(drawing::PictureAtom::fromImage(picture), page);
        EXPECT_EQ(losesContent(made.on(1), made.on(6)), isLost) << slides << isOnLayout;
    }
}

TEST(FormerSlides, iconsGoWithTheirNamesToTheMiddleOfACover)
{
    const TestRuntime runtime;
    testApplication();
    for (const int alignment : {AlignCenter, AlignLeft}) {
        Deck made = deck().slide().textBox("Ann Lee").at(100, 400, 200, 30);
        made.shape().at(90, 407, 14, 14).fill(accent(1));
        made.slide().textBox("Ann Lee").at(300, 200, 360, 30);
        const TextRange words = made.lastShape().textFrame().textRange();
        words.paragraphFormat().setAlignment(alignment);
        ASSERT_EQ(made.tool().change([&] {
            regainIcons(made.on(1), made.on(2));
            return S_OK;
        }),
                  S_OK);
        ASSERT_EQ(made.on(2).shapes().count(), alignment == AlignCenter ? 2 : 1);
        if (alignment == AlignLeft)
            continue;
        const QRectF icon = made.shape(2, 2).frame();
        EXPECT_NEAR(icon.right(), words.boundLeft(), 10);
        EXPECT_NEAR(icon.center().y(), words.boundTop() + words.boundHeight() / 2, 5);
    }
}

TEST(FormerSlides, aNumberStaysInItsFrameOnTheGroundOfADarkLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool leavesFrame : {true, false}) {
        Deck made = deck();
        made.slide().picture(plainImage(Qt::blue)).at(100, 150, 300, 200);
        Shape& number = made.textBox("03").at(225, 235, 50, 30).lastShape();
        number.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        const int former = made.on(1).shapes().count();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(made.on(1));
            made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
            if (leavesFrame)
                number.setLeft(600);
            copies.compare(made.on(1));
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        }),
                  leavesFrame ? S_OK : S_FALSE);
        ASSERT_EQ(made.on(1).shapes().count(), former);
        EXPECT_LT(made.shape(1, 2).left(), 300);
        EXPECT_LT(made.painted(1).pixelColor(5, 5).lightness(), 60);
    }
}

TEST(FormerSlides, aSlideKeepsTheBandThatAPlainerLookWouldTake)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isPlainer : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        const ShapeRange band({&made.shape()
                                    .fill(drawing::Color::fromQColor(Qt::darkBlue))
                                    .at(0, 0, slide.size().width(), 90)
                                    .lastShape()});
        ASSERT_EQ(band.copyTo(*slide.layout(), ShapeRange::KeepLook, nullptr), S_OK);
        if (!isPlainer) {
            ASSERT_EQ(band.copyTo(*other, ShapeRange::KeepLook, nullptr), S_OK);
        }
        band.item(1)->remove();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            copies.add(slide);
            copies.add(made.on(2));
            slide.setLayoutOnly(*other);
            copies.compareLooks({&slide, &made.on(2)});
            return copies.bringBackLosers(made.presentation(), *slide.master());
        }),
                  isPlainer ? S_OK : S_FALSE);
        EXPECT_EQ(made.painted(1).pixelColor(5, 5), QColor(Qt::darkBlue));
    }
}

TEST(FormerSlides, keepTheirArrangementInTheColoursOfTheLookWhateverTheirLayoutHasFixed)
{
    const TestRuntime runtime;
    testApplication();
    const auto fixed = [](const char* color) {
        return drawing::Fill::solid(drawing::Color::fromQColor(QColor(color)));
    };
    for (const bool isPhoto : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        CustomLayout& layout = *slide.layout();
        layout.setFollowMasterBackground(false);
        layout.background().item(1)->setFill(
            isPhoto ? drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)))
                    : fixed("#fffdf3"));
        layout.shapes().addShape("rect", 0, 0, 960, 60)->setFill(fixed("#f28aa8"));
        layout.shapes().addShape("rect", 0, 300, 960, 120)->setFill(fixed("#ffffff"));
        Design* look = slide.design()->duplicate();
        ASSERT_TRUE(look);
        drawing::ThemeColorScheme scheme = look->master().colorScheme();
        scheme.setColor(drawing::Color::Dark1, drawing::Color::fromQColor("#101830"));
        scheme.setColor(drawing::Color::Accent1, drawing::Color::fromQColor("#20a0e0"));
        look->master().setColorScheme(scheme);
        look->master().setColorMapping(drawing::SchemeColorMapping::dark());
        ASSERT_EQ(made.tool().change([&] { return LookColors(look->master()).applyTo({&slide}); }), S_OK);
        const QImage seen = made.painted(1);
        const auto colorAt = [&](double y) { return seen.pixelColor(5, int(y / 540 * seen.height())); };
        EXPECT_EQ(colorAt(30), QColor("#20a0e0"));
        EXPECT_LT(colorAt(360).lightness(), 80);
        EXPECT_EQ(colorAt(500) == QColor(Qt::darkGreen), isPhoto);
        EXPECT_LT(colorAt(500).lightness(), 80);
    }
}

TEST(FormerSlides, aDeckOfWhichMostKeepTheirDesignKeepsItAsAWhole)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().slide().slide();
    CustomLayout* other = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(other);
    for (const int panels : {1, 2}) {
        for (int i = 1; i <= panels; ++i)
            if (made.on(i).shapes().count() == 0) {
                Shape& words = *made.on(i).shapes().addShape("rect", 100, 100, 300, 100);
                words.textFrame().textRange().setText("Harvest");
            }
        made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            for (_Slide* slide : made.slides().all())
                slide->setLayoutOnly(*other);
            for (int i = 1; i <= panels; ++i)
                made.shape(i, 1).textFrame().textRange().font().setSize(5);
            copies.compareLooks(made.slides().all());
            EXPECT_EQ(copies.bringBackLosers(made.presentation(), *made.on(1).master()), S_OK);
            EXPECT_EQ(made.on(3).layout() == other, panels == 1);
            return E_FAIL;
        });
    }
}

TEST(FormerSlides, allGoBackToTheirDesignWhereManyKeepIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const int kept : {1, 2}) {
        Deck before = deck().slide().slide().slide().slide().slide().slide();
        Deck made = deck().slide().slide().slide().slide().slide().slide();
        Design* own = made.on(1).design()->duplicate();
        ASSERT_TRUE(own && succeeded(own->master().tags().add(recoloredCopy, "1")));
        std::vector<SlideInLook> slides;
        for (int i = 1; i <= 6; ++i) {
            if (i <= kept)
                made.on(i).setDesign(*own);
            else
                made.on(i).shapes().addShape("ellipse", 10, 10, 30, 30);
            slides.push_back({&before.on(i), &made.on(i), true});
        }
        EXPECT_EQ(made.tool().change([&] { return keepOneDesign(slides); }), kept == 2 ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(6).shapes().count(), kept == 2 ? 0 : 1);
        EXPECT_EQ(made.on(6).master(), made.on(3).master());
    }
}

TEST(FormerSlides, aDarkDeckWithPicturesBehindItsWordsStaysAsRichInADarkLook)
{
    const TestRuntime runtime;
    testApplication();
    QImage night(96, 54, QImage::Format_RGB32);
    for (int y = 0; y < night.height(); ++y)
        for (int x = 0; x < night.width(); ++x)
            night.setPixel(x, y, (x / 6 + y / 6) % 3 ? qRgb(10, 14, 30) : qRgb(30, 120, 160));
    const drawing::Fill picture = drawing::Fill::picture(drawing::PictureAtom::fromImage(night));
    const drawing::Fill inColors = drawing::Fill::gradient(
        {{drawing::Color(drawing::Color::Accent6), 0}, {drawing::Color::fromQColor(Qt::black), 1}});
    struct Case {
        drawing::Fill ground;
        bool isLookDark;
        QColor accent; // of the look
        bool stays;
    };
    for (const auto& [ground, isLookDark, accent, stays] : {Case{picture, true, Qt::cyan, true},
                                                            {picture, false, Qt::cyan, false},
                                                            {inColors, true, Qt::darkRed, true},
                                                            {inColors, true, Qt::cyan, false}}) {
        Deck made = deck().slide().slide();
        _Master& master = *made.on(1).master();
        drawing::ThemeColorScheme colors = master.colorScheme();
        colors.setColor(drawing::Color::Accent6, drawing::Color::fromQColor(Qt::darkBlue));
        ASSERT_EQ(master.setColorScheme(colors), S_OK);
        colors.setColor(drawing::Color::Accent6, drawing::Color::fromQColor(accent));
        for (_Slide* slide : made.slides().all()) {
            slide->setFollowMasterBackground(false);
            slide->background().item(1)->setFill(ground);
        }
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            master.setColorScheme(colors);
            if (isLookDark)
                master.setColorMapping(drawing::SchemeColorMapping::dark());
            for (_Slide* slide : made.slides().all()) {
                slide->setFollowMasterBackground(true);
                copies.compare(*slide);
            }
            return copies.bringBackLosers(made.presentation(), master);
        }),
                  stays ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(2).background().item(1)->fill().kind() == ground.kind(), stays);
    }
}

TEST(FormerSlides, aDarkPageStaysDarkBehindWhitePicturesThatHideMostOfIt)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    ASSERT_EQ(look.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Text1)));
    made.picture(plainImage(Qt::white)).at(0, 60, 475, 440);
    made.picture(plainImage(Qt::white)).at(480, 60, 480, 440);
    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&slide}); }), S_OK);
    EXPECT_LT(qGray(made.painted(1).pixel(5, 5)), 100);
}

TEST(FormerSlides, plainPagesTakeTheGroundOfTheLookBehindThinLinesAndDarkPictures)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    for (const bool isDark : {true, false}) {
        ASSERT_EQ(
            look.setColorMapping(isDark ? drawing::SchemeColorMapping::dark() : drawing::SchemeColorMapping::light()),
            S_OK);
        Deck made = deck().slide();
        CustomLayout& layout = *made.on(1).layout();
        ASSERT_EQ(layout.setFollowMasterBackground(false), S_OK);
        layout.background().item(1)->setFill(
            drawing::Fill::solid(drawing::Color::fromRgb(isDark ? 0xFFFFFBF5 : 0xFF0E0F1A)));
        for (int line = 0; isDark && line < 16; ++line)
            made.shape().fill(drawing::Color::fromQColor(Qt::black)).at(60, 30 * line + 40, 840, 1);
        if (!isDark)
            made.picture(plainImage(QColor(0x20204A))).at(60, 200, 500, 300);
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);
        EXPECT_EQ(qGray(made.painted(1).pixel(5, 5)) < 128, isDark);
    }
}

TEST(FormerSlides, aBlackWallStaysBlackAboveAFloorOfWood)
{
    const TestRuntime runtime;
    testApplication();
    const Deck other = deck().slide();
    _Master& look = *other.on(1).master();
    drawing::ThemeColorScheme colors = look.colorScheme();
    colors.setColor(drawing::Color::Dark1, drawing::Color::fromRgb(0xFF3B2346));
    ASSERT_EQ(look.setColorScheme(colors), S_OK);
    for (const bool hasFloor : {true, false}) {
        const Deck made = deck().slide();
        _Master& master = *made.on(1).master();
        ASSERT_EQ(master.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
        if (hasFloor)
            ASSERT_TRUE(master.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(QColor(0x8C5A3C))),
                                                   {0, 440, 960, 100}));
        const QRgb wall = made.painted(1).pixel(5, 5);
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);
        EXPECT_EQ(made.painted(1).pixel(5, 5) == wall, hasFloor);
    }
}

TEST(SlideMemory, sheetsTurnDarkWithTheirPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.shape().fill(drawing::Color::fromQColor(Qt::white)).at(40, 40, 600, 460);
    made.shape().fill(drawing::Color::fromQColor(Qt::white)).at(700, 100, 150, 200);
    made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(made.tool().change([&] { return darkenSheets(made.on(1)); }), S_OK);
    EXPECT_LT(made.painted(1).pixelColor(300, 300).lightness(), 100);
    EXPECT_EQ(made.shape(1, 2).fill().color().toRgb(made.on(1).themeAgent().interpreter()), qRgb(255, 255, 255));
}

TEST(FormerSlides, aSlideWithoutACopyStaysWhereTheDeckKeepsItsDesign)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Harvest").slide().textBox("Beans").slide().textBox("Rain");
    made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (const int number : {1, 2}) {
            copies.add(made.on(number));
            made.shape(number, 1).textFrame().textRange().font().setSize(5);
        }
        copies.compareLooks(made.slides().all());
        EXPECT_EQ(copies.bringBackLosers(made.presentation(), *made.on(1).master()), S_OK);
        EXPECT_EQ(made.slides().count(), 3);
        return E_FAIL;
    });
}

TEST(FormerSlides, aLookThatIsPlainerThanAllSlidesWasChosen)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(plain);
    Shape& band = *made.on(1).layout()->shapes().addShape("rect", 0, 0, made.on(1).size().width(), 90);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
    ASSERT_EQ(made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (_Slide* slide : made.slides().all()) {
            copies.add(*slide);
            slide->setLayoutOnly(*plain);
        }
        copies.compareLooks(made.slides().all());
        return copies.bringBackLosers(made.presentation(), *made.on(1).master());
    }),
              S_FALSE);
    EXPECT_EQ(made.on(2).layout(), plain);
}

TEST(SlideMemory, wordsBehindBlanksAreSoughtWhereTheyStand)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString(40, ' ') + "Harvest").at(50, 50, 600, 40);
    const TextRange words = made.lastShape().textFrame().textRange().characters(40, 7);
    const SeenContent before(made.on(1));
    made.picture(plainImage(Qt::darkGreen)).at(words.boundLeft(), 40, words.boundWidth(), 60);
    EXPECT_EQ(before.wordsLostIn(SeenContent(made.on(1))), QSet<QString>{"Harvest"});
}

TEST(SlideMemory, aChangeThatIsStoppedBetweenSlidesLeavesNothing)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const QRectF before = made.shape(2, 1).frame();
    EXPECT_EQ(made.tool().change([&]() -> HRESULT {
        return changeLook(
            made.slides().all(), SlideMemory::Scheme,
            [&] {
                return made.shape(2, 1).setFrame({0, 0, 300, 50});
            },
            [](double share) { return share < 0.7; });
    }),
              E_ABORT);
    EXPECT_EQ(made.shape(2, 1).frame(), before);
}

TEST(SlideMemory, logosOfTheFormerLayoutComeAlongToAFreePlace)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({60, 20, 600, 60});
    const ShapeRange drawn({&made.picture(plainImage(Qt::darkGreen)).at(860, 10, 80, 40).lastShape()});
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    for (int copy = 0; copy < 3; ++copy) // one on another
        ASSERT_EQ(drawn.copyTo(*slide.layout(), ShapeRange::KeepLook, nullptr), S_OK);
    drawn.item(1)->remove();

    for (const bool isTaken : {false, true}) {
        const int before = slide.shapes().count();
        made.tool().change([&] {
            const HRESULT code = changeLook({&slide}, SlideMemory::Colors, [&]() -> HRESULT {
                if (isTaken)
                    made.shape(1, 1).setFrame({780, 5, 170, 60});
                return slide.setLayoutOnly(*other);
            });
            EXPECT_EQ(code, S_OK);
            EXPECT_EQ(slide.shapes().count(), before + 1);
            const QRectF logo = slide.shapes().item(before + 1)->frame();
            EXPECT_EQ(logo == QRectF(860, 10, 80, 40), !isTaken);
            EXPECT_FALSE(logo.intersects(made.shape(1, 1).frame()));
            return E_FAIL;
        });
    }
}

QImage letters(const QSize& size)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::white);
    for (int x = 10; x < size.width() - 10; x += 14)
        QPainter(&image).fillRect(x, size.height() / 4, 6, size.height() / 2, Qt::darkGreen);
    return image;
}

TEST(SlideMemory, allThatNamesTheDeckComesAlongWhateverItsPlaceAndSize)
{
    const TestRuntime runtime;
    testApplication();
    QImage soft(200, 200, QImage::Format_ARGB32_Premultiplied);
    soft.fill(Qt::transparent);
    QRadialGradient glow(100, 100, 100);
    glow.setColorAt(0, QColor(0, 90, 200, 90));
    glow.setColorAt(1, QColor(0, 90, 200, 0));
    QPainter(&soft).fillRect(soft.rect(), glow);
    const struct {
        QImage image;
        QRectF place;
        bool names;
    } cases[] = {{letters({200, 60}), {20, 10, 150, 45}, true},
                 {letters({220, 60}), {200, 10, 165, 45}, true},
                 {letters({240, 60}), {780, 496, 180, 45}, true}, // a point of it lies beyond the page
                 {letters({400, 160}), {280, 200, 400, 160}, true},
                 {letters({960, 100}), {0, 380, 960, 100}, true},
                 {soft, {880, 10, 60, 60}, false},
                 {plainImage(Qt::red), {20, 200, 200, 160}, false}};
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    for (const auto& one : cases)
        ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(one.image), one.place));
    ASSERT_EQ(moveTo(other, slide), S_OK);
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    for (const auto& [image, place, names] : cases)
        EXPECT_EQ(std::ranges::any_of(shapes, [&](const Shape* shape) { return shape->frame() == place; }), names)
            << place.left() << " " << place.top();
}

TEST(SlideMemory, wordsOnABannerThatFindsNoPlaceComeWithoutIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({60, 200, 600, 60});
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto banner = drawing::PictureAtom::fromImage(letters({960, 100}));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(banner, {0, 0, 960, 100}));
    slide.layout()->shapes().addTextBox(500, 35, 280, 30)->textFrame().textRange().setText("School of Beans");
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                         [&] {
                             made.shape(1, 1).setFrame({60, 20, 300, 60});
                             return slide.setLayoutOnly(*other);
                         }),
              S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), "School of Beans");
}

TEST(SlideMemory, ringsInTheCornerOfALogoGiveWayToIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 10, 80, 40}));
    const Shape* ring = other.shapes().addShape("ellipse", 900, -20, 60, 60);
    const Shape* common = slide.master()->shapes().addShape("ellipse", 946, 20, 10, 10);
    const Shape* far = other.shapes().addShape("ellipse", 10, 480, 60, 60);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    EXPECT_EQ(slide.shapes().item(slide.shapes().count())->frame(), QRectF(860, 10, 80, 40));
    const auto shownOn = [&](const Shape* shape) { return slide.layout()->shapes().findById(shape->id())->visible(); };
    EXPECT_EQ(shownOn(ring), TriFalse);
    EXPECT_NE(shownOn(far), TriFalse);
    for (const Shape* kept : {ring, far, common})
        EXPECT_NE(kept->visible(), TriFalse) << "other slides show it";
}

TEST(SlideMemory, aLogoThatBeganWithTheTitleBelowItDoesSoInAnotherLook)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Spring workshop");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({60, 200, 800, 80});
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(
        slide.layout()->shapes().addPicture(logo, {BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 60, 80, 80}));

    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                         [&] {
                             title.setFrame({130, 200, 800, 80});
                             return slide.setLayoutOnly(*other);
                         }),
              S_OK);

    const Shape& copy = *slide.shapes().item(slide.shapes().count());
    ASSERT_TRUE(copy.drawing().isPicture());
    EXPECT_NEAR(copy.frame().left(), BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 1);
}

TEST(SlideMemory, logosComeAlongFromBehindAVeilButNotFromBehindASheet)
{
    const TestRuntime runtime;
    testApplication();
    for (const double clear : {0.7, 0.0}) {
        Deck made = deck().slide().shape().at(0, 0, 960, 540);
        drawing::Color white = drawing::Color::fromQColor(Qt::white);
        white.setTransparency(clear);
        made.fill(white);
        _Slide& slide = made.on(1);
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
        ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 10, 80, 40}));
        ASSERT_EQ(moveTo(*other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), clear > 0 ? 2 : 1);
    }
}

TEST(SlideMemory, wordsOfTheFormerLayoutComeAlongAndGoWhenItReturns)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    CustomLayout* former = slide.layout();
    CustomLayout* other = former->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    for (const double top : {516.0, -40.0}) { // one can't be seen
        Shape* note = former->shapes().addTextBox(8, float(top), 200, 20);
        note->textFrame().textRange().setText(top > 0 ? "For members only" : "Layout for texts");
        note->textFrame().textRange().font().setSize(10);
    }
    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), before + 1);
    const Shape& copy = *slide.shapes().item(before + 1);
    EXPECT_EQ(copy.textFrame().textRange().text(), "For members only");
    EXPECT_NEAR(copy.textFrame().textRange().font().size(), 10, 0.1);
    EXPECT_GT(copy.frame().top(), 500);
    ASSERT_EQ(moveTo(*former, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before);
}

TEST(SlideMemory, namesStandUprightInOtherLooksAndArtStaysAtTheEdgeThatCutsIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* own = slide.layout();
    CustomLayout* other = own->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    Shape* name = own->shapes().addTextBox(-100, 250, 260, 30);
    name->textFrame().textRange().setText("HARVEST WORKS");
    name->setRotation(270);
    QImage sun(90, 90, QImage::Format_ARGB32);
    sun.fill(Qt::transparent);
    QPainter(&sun).fillRect(30, 0, 60, 60, Qt::darkYellow);
    const QRectF corner(870, 0, 90, 90);
    own->shapes().addPicture(drawing::PictureAtom::fromImage(sun), corner);
    other->shapes().addShape("rect", 0, 0, 960, 12);
    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), before + 2);
    for (const Shape* shape : slide.shapes().range())
        if (shape->drawing().isPicture())
            EXPECT_EQ(shape->frame(), corner);
        else if (!shape->isPlaceholder())
            EXPECT_EQ(shape->rotation(), 270);
}

TEST(SlideMemory, largeQuotationMarksOfALayoutStayAboveTheirWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    CustomLayout* former = slide.layout();
    CustomLayout* other = former->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    Shape* mark = former->shapes().addTextBox(60, 20, 150, 150);
    mark->textFrame().textRange().setText(QStringLiteral("\u201C"));
    mark->textFrame().textRange().font().setSize(120);
    made.textBox("Seek first to understand").at(60, 120, 500, 60);

    ASSERT_EQ(moveTo(*other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_NEAR(slide.shapes().item(2)->frame().left(), 60, 1);
    EXPECT_NEAR(slide.shapes().item(2)->frame().top(), 20, 1);
}

TEST(SlideMemory, logosStandOnNoPanelOfWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& panel = made.shape(1, 1);
    panel.textFrame().textRange().setText("Harvest");
    panel.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 480, 80, 40}));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            panel.setFrame({60, 100, 880, 400}); // which the look has made larger
            panel.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
            return slide.setLayoutOnly(*other);
        });
    }),
              S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_FALSE(slide.shapes().item(2)->frame().intersects(panel.frame()));
}

TEST(SlideMemory, logosStandOnNoPictureThatIsNotTheGround)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::white)).at(440, 5, 515, 530);
    made.picture(plainImage(Qt::lightGray)).at(5, 5, 430, 530);
    _Slide& slide = made.on(1);
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {900, 10, 60, 40}));
    slide.shapes().item(1)->setFrame({440, 5, 475, 530}); // most of the logo is to be seen
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), 2);
}

TEST(SlideMemory, aLogoThatATableHalfHidesStaysBehindIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutBlank);
    const QRectF place(20, 480, 100, 40);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(letters({200, 80})), place));
    Shape* table = slide.shapes().addTable(4, 3, 70, 100, 800, 430);
    ASSERT_TRUE(table);
    ASSERT_EQ(moveTo(other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(slide.shapes().item(1)->frame(), place);
    EXPECT_EQ(slide.shapes().item(2), table);
}

TEST(SlideMemory, logosComeAlongWhenAllSlidesLeaveADesignAndGoWhenTheyReturn)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const std::vector<_Slide*> slides = made.slides().all();
    const QRectF place(860, 10, 80, 40);
    Design* former = made.on(1).design();
    Design* other = former->duplicate();
    ASSERT_TRUE(other);
    Design* again = former->duplicate();
    ASSERT_TRUE(again);
    for (Design* design : {former, again})
        ASSERT_TRUE(design->master().shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::red)), place));
    former->setPreserved(false);

    const int before = made.on(1).shapes().count();
    const auto moveTo = [&](Design& design) {
        return made.tool().change([&] {
            return changeLook(slides, SlideMemory::Colors, [&] {
                HRESULT code = S_OK;
                for (_Slide* slide : slides)
                    code = failed(code) ? code : slide->setDesign(design);
                return code;
            });
        });
    };
    ASSERT_EQ(moveTo(*other), S_OK);
    ASSERT_TRUE(former->isFree());
    for (_Slide* slide : slides) {
        ASSERT_EQ(slide->shapes().count(), before + 1);
        EXPECT_EQ(slide->shapes().item(before + 1)->frame(), place);
    }
    ASSERT_EQ(moveTo(*again), S_OK);
    for (_Slide* slide : slides)
        EXPECT_EQ(slide->shapes().count(), before);
}

TEST(SlideMemory, aNumberOnTheMasterCountsOnAndStaysInPlace)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const std::vector<_Slide*> slides = made.slides().all();
    Design* former = slides[0]->design();
    Design* other = former->duplicate();
    ASSERT_TRUE(other);
    Shape* number = former->master().shapes().addTextBox(880, 500, 100, 30); // reaches over the edge
    ASSERT_TRUE(number);
    number->textFrame().textRange().setText("III/");
    package::Journal& journal = number->page().journal();
    journal.insertXml(number->drawing().textBody()->node().child("a:p"),
                      R"(<a:fld id="{1}" type="slidenum"><a:rPr/><a:t>&lt;number&gt;</a:t></a:fld>)");
    journal.insertXml(number->drawing().textBody()->node().child("a:p"),
                      R"(<a:endParaRPr><a:hlinkClick r:id="rId1"/></a:endParaRPr>)");
    former->setPreserved(false);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook(slides, SlideMemory::Colors, [&] {
            const HRESULT code = slides[0]->setDesign(*other);
            return failed(code) ? code : slides[1]->setDesign(*other);
        });
    }),
              S_OK);
    for (_Slide* slide : slides) {
        const Shape& copy = *slide->shapes().item(slide->shapes().count());
        EXPECT_EQ(copy.textFrame().textRange().text().trimmed(), QString("III/%1").arg(slide->index()));
        EXPECT_EQ(copy.frame().topLeft(), QPointF(880, 500));
        EXPECT_TRUE(package::findNamed(copy.node(), "a:hlinkClick").empty()) << "it would lead anywhere";
    }
}

TEST(SlideMemory, wordsOfACoverAreAsLargeAsTheyWereWhereThereIsRoom)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](float title, float names) {
        Deck made = deck().slide(LayoutBlank);
        made.textBox("Harvest").at(100, 100, 500, 60).textBox("Apples and pears").at(100, 180, 500, 40);
        made.shape(1, 1).textFrame().textRange().font().setSize(title);
        made.shape(1, 2).textFrame().textRange().font().setSize(names);
        return made;
    };
    Deck former = cover(60, 24);
    for (const bool isFree : {true, false}) {
        Deck now = cover(36, 12);
        if (!isFree)
            now.picture(plainImage(Qt::darkGreen))
                .at(100, 205, 700, 300)
                .picture(plainImage(Qt::darkGreen))
                .at(100, 0, 700, 96);
        ASSERT_EQ(now.tool().change([&] { return regainSizes(sizesBeforeLooks(former.on(1)), now.on(1)), S_OK; }),
                  S_OK);

        const Shape &title = now.shape(1, 1), &names = now.shape(1, 2);
        const float size = title.textFrame().textRange().font().size();
        EXPECT_EQ(size > 58, isFree) << size;
        EXPECT_GE(size, 36);
        EXPECT_EQ(names.textFrame().textRange().font().size() > 22, isFree);
        EXPECT_FALSE(BEAUTIFYDOCUMENT::shapeWordBounds(title).intersects(BEAUTIFYDOCUMENT::shapeWordBounds(names)));
    }
}

TEST(SlideMemory, wordsOfACoverBesideArtGrowInEvenLinesAndOthersTakeTheRoomOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    const QString title = "How we keep the harvest fresh from tree to shop",
                  names = "The growers of the valley, spring 2026";
    for (const QRectF& art : {QRectF(), QRectF(440, 60, 500, 420), QRectF(440, 0, 520, 540)}) {
        const bool hasArt = !art.isEmpty();
        Deck made = deck().slide(LayoutBlank);
        Shape& above = made.textBox(title).at(60, 60, 360, 200).lastShape();
        Shape& below = made.textBox(names + "\rPear Hall").at(60, 300, 360, 60).lastShape();
        above.textFrame().textRange().font().setSize(44);
        below.textFrame().textRange().font().setSize(16);
        if (hasArt)
            made.picture(plainImage(Qt::darkGreen)).at(art.x(), art.y(), art.width(), art.height());
        const int lines = above.textFrame().textRange().lineCount();

        ASSERT_EQ(made.tool().change([&] {
            return regainSizes({{title, 44}, {names, 30}, {"Pear Hall", 16}}, made.on(1)), S_OK;
        }),
                  S_OK);

        EXPECT_EQ(above.textFrame().textRange().lineCount() < lines, !hasArt);
        const TextRange words = below.textFrame().textRange();
        EXPECT_GT(words.paragraph(1).font().size(), 23);
        EXPECT_NEAR(words.paragraph(2).font().size(), 16, 0.5) << "it wasn't larger";
        EXPECT_EQ(words.lineCount(), hasArt ? 3 : 2);
        EXPECT_GT(2 * words.line(2).length(), hasArt ? words.line(1).length() : 0);
    }
}

TEST(SlideMemory, wordsOfACoverGoUpOutOfASunThatRisesBelowThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    Shape& sun = made.shape().at(280, 250, 400, 400).lastShape();
    sun.drawing().setGeometry(drawing::Geometry2D(QByteArray("ellipse")));
    Shape& title = made.textBox("Harvest").at(300, 150, 400, 60).lastShape();
    Shape& names = made.textBox("Apples and pears").at(300, 235, 400, 30).lastShape();
    Shape& ofPage = made.textBox("The orchard").at(40, 500, 100, 20).lastShape();
    ofPage.tags().add(theme_color::keptLogoTag, QString());
    title.textFrame().textRange().font().setSize(36);
    names.textFrame().textRange().font().setSize(12);

    ASSERT_EQ(made.tool().change([&] {
        return regainSizes({{"Harvest", 36}, {"Apples and pears", 24}}, made.on(1)), S_OK;
    }),
              S_OK);

    EXPECT_GT(names.textFrame().textRange().font().size(), 22);
    const QRectF words = BEAUTIFYDOCUMENT::shapeWordBounds(names);
    EXPECT_LT(words.bottom(), sun.top());
    EXPECT_GT(words.top(), BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom());
    EXPECT_EQ(ofPage.top(), 500);
}

TEST(SlideMemory, wordsOfACoverStayOnTheirCardAndOffTheLineBelow)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRectF& drawn : {QRectF(90, 178, 520, 34), QRectF(90, 175, 520, 0)}) {
        Deck made = deck().slide(LayoutBlank);
        made.shape("Drawn").at(drawn.x(), drawn.y(), drawn.width(), drawn.height());
        Shape& title = made.textBox("Harvest").at(100, 100, 500, 60).lastShape();
        Shape& names = made.textBox("Apples and pears").at(100, 180, 500, 30).lastShape();
        title.textFrame().textRange().font().setSize(36);
        names.textFrame().textRange().font().setSize(12);
        const auto places = [&] {
            const QRectF card = made.shape(1, 1).frame();
            const QRectF above = BEAUTIFYDOCUMENT::shapeWordBounds(title),
                         on = BEAUTIFYDOCUMENT::shapeWordBounds(names);
            return std::vector<bool>{above.bottom() < card.top(), card.height() < 1 || card.contains(on)};
        };
        ASSERT_EQ(places(), std::vector<bool>({true, true}));
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 90}}, made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(places(), std::vector<bool>({true, true})) << drawn.height();
    }
}

TEST(SlideMemory, wordsOfACoverForgetTheirSizeWhenTheUserChoosesAnother)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isChosen : {false, true}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(100, 100, 500, 60);
        Font font = made.shape(1, 1).textFrame().textRange().font();
        font.setSize(36);
        made.picture(plainImage(Qt::darkGreen))
            .at(100, 150, 700, 300)
            .picture(plainImage(Qt::darkGreen))
            .at(100, 0, 700, 96);
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 60}}, made.on(1)), S_OK; }), S_OK);
        ASSERT_LT(font.size(), 58);
        int copies = 0;
        for (const QByteArray& part : partsOf(made.saved()))
            copies += part.count("Harvest");
        EXPECT_EQ(copies, 1) << "the user may delete it";

        if (isChosen)
            font.setSize(20);
        const TextSizes former = sizesBeforeLooks(made.on(1));
        EXPECT_NEAR(former.value("Harvest"), isChosen ? 20 : 60, 0.1);
    }
}

TEST(SlideMemory, aLogoDrawnIntoTheGroundComesAlongWithoutItsGround)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOnPanel : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        QImage drawn(1920, 1080, QImage::Format_RGB32);
        drawn.fill(isOnPanel ? qRgb(255, 255, 255) : qRgb(20, 25, 50));
        QPainter painter(&drawn);
        if (isOnPanel)
            painter.fillRect(1500, 0, 420, 1080, qRgb(200, 20, 50));
        painter.fillRect(0, 1000, 1920, 80, Qt::darkGreen);   // a band
        painter.fillRect(300, 500, 90, 90, qRgb(30, 35, 62)); // hardly seen
        painter.fillRect(60, 60, 90, 90, Qt::white);          // an ornament
        for (int dash = 0; dash < 12; ++dash)                 // of a seam
            painter.fillRect(600 + 56 * dash, 960, 45, 9, Qt::gray);
        for (int letter = 0; letter < 6; ++letter)
            painter.fillRect(1600 + 30 * letter, 60, 14, 90, Qt::white);
        painter.end();
        Shape& ground = *slide.master()->background().item(1);
        ground.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));

        const int before = slide.shapes().count();
        const auto change = [&] {
            return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFF0F0F0))), S_OK;
        };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);

        ASSERT_EQ(slide.shapes().count(), before + 1);
        const Shape& logo = *slide.shapes().item(before + 1);
        EXPECT_TRUE(QRectF(798, 28, 88, 50).contains(logo.frame()));
        EXPECT_TRUE(logo.frame().contains(QRectF(800, 30, 82, 45)));
        const QImage painted = drawing::paintSlideOnce(slide, {960, 540});
        EXPECT_LT(qGray(painted.pixel(803, 50)), 100) << "white would be lost now";
        EXPECT_GT(qGray(painted.pixel(811, 50)), 220);
    }
}

TEST(SlideMemory, aLogoOnASmallPanelInTheCornerOfTheGroundComesAlong)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLetters : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        QImage drawn(1920, 1080, QImage::Format_RGB32);
        drawn.fill(Qt::white);
        QPainter painter(&drawn);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        const auto panel = [&](const QColor& color, const QPolygon& corners) {
            painter.setBrush(color);
            painter.drawPolygon(corners);
        };
        panel(QColor(190, 200, 230), QPolygon({{180, 988}, {365, 994}, {440, 1080}, {300, 1080}}));
        panel(QColor(125, 150, 205), QPolygon({{0, 1080}, {40, 960}, {320, 1018}, {300, 1080}}));
        for (int letter = 0; letter < 6 && hasLetters; ++letter)
            painter.fillRect(60 + 30 * letter, 1020, 14, 36, Qt::white);
        painter.end();
        Shape& ground = *slide.master()->background().item(1);
        ground.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));

        const int before = slide.shapes().count();
        const auto change = [&] {
            return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101830))), S_OK;
        };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);
        ASSERT_EQ(slide.shapes().count(), before + hasLetters);
        if (hasLetters)
            EXPECT_TRUE(QRectF(26, 506, 90, 26).contains(slide.shapes().item(before + 1)->frame()));
    }
}

TEST(SlideMemory, logosComeAlongHoweverALayoutHoldsThem)
{
    const TestRuntime runtime;
    testApplication();
    enum Holder { Box, OverEdge, Banner, WholePage };
    for (const Holder holder : {Box, OverEdge, Banner, WholePage}) {
        const bool isSmall = holder <= OverEdge;
        for (const bool hasLetters : {true, false}) {
            SCOPED_TRACE(testing::Message() << holder << (hasLetters ? " with letters" : " plain"));
            Deck made = deck().slide(LayoutTitleOnly);
            _Slide& slide = made.on(1);
            made.shape(1, 1).setFrame({60, 100, 600, 60});
            slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
            CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
            ASSERT_TRUE(other);
            const QRectF frame = holder == Box        ? QRectF(800, 500, 120, 16)
                                 : holder == OverEdge ? QRectF(800, 505, 120, 40)
                                 : holder == Banner   ? QRectF(0, 0, 960, 45)
                                                      : QRectF(0, 0, 960, 540);
            QImage drawn(1920, int(1920 * frame.height() / frame.width()), QImage::Format_RGB32);
            drawn.fill(Qt::white);
            QPainter painter(&drawn);
            if (!isSmall)
                painter.fillRect(0, drawn.height() - 90, drawn.width(), 90, qRgb(0, 50, 90));
            const int size = isSmall ? 150 : 70;
            for (int letter = 0; letter < 8 && hasLetters; ++letter)
                painter.fillRect(drawn.width() - 20 - 30 * letter, drawn.height() - size - 4, 14, size,
                                 isSmall ? Qt::darkRed : Qt::white);
            painter.end();
            const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(drawn);
            Shapes& shapes = slide.layout()->shapes();
            if (holder == Box)
                shapes.addShape("rect", frame.left(), frame.top(), frame.width(), frame.height())
                    ->setFill(drawing::Fill::picture(picture));
            else
                shapes.addPicture(picture, frame);

            const int before = slide.shapes().count();
            ASSERT_EQ(moveTo(*other, slide), S_OK);
            EXPECT_EQ(slide.shapes().count(), before + hasLetters);
        }
    }
}

TEST(SlideMemory, aSealThatOtherLayoutsShowInACornerIsALogo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    CustomLayout* plain = slide.layout()->copyTo(*slide.master(), -1);
    CustomLayout* inner = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(plain && inner);
    const auto add = [](CustomLayout& layout, const QColor& color, const QRectF& frame) {
        ASSERT_TRUE(layout.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(color)), frame));
    };
    add(*slide.layout(), Qt::darkGreen, {400, 200, 160, 80});
    add(*slide.layout(), Qt::red, {600, 200, 160, 80}); // an illustration
    add(*inner, Qt::darkGreen, {860, 10, 80, 40});

    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*plain, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before + 1);
}

TEST(SlideMemory, wordsThatReadFromTheRightGoOnDoingSo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({60, 20, 840, 60});
    title.textFrame().textRange().setText(QString::fromUtf8("תכנון החומרה."));
    made.picture(plainImage(Qt::darkGreen)).at(760, 10, 180, 60);
    text::TextBody& body = *title.drawing().textBody();
    const auto setDirection = [&](int fromRight, int alignment) {
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::RightToLeft, fromRight);
        look.set(text::ParagraphAlignment, alignment);
        body.apply(look, 0, body.length());
        return S_OK;
    };
    made.tool().change([&] { return setDirection(1, AlignRight); });
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return setDirection(0, AlignLeft); });
    }),
              S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::RightToLeft), 1);
    EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignRight);
    EXPECT_LT(title.frame().right(), 760);
}

TEST(SlideMemory, effectsFollowTheirPointsTheirGroupAndTheShapeThatStartsThem)
{
    using namespace animation;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const auto addText = [&](const QString& words) -> Shape& { return made.textBox(words).lastShape(); };
    Shape& list = addText("Seeds\rTools");
    Shape& button = addText("Show the price");
    Shape& price = addText("Five euros");
    Shape& label = addText("Harvest");
    ShapeRange({&label, &addText("in May")}).group();
    Timeline timeline = slide.timeline();
    AnimationSequence main = timeline.mainSequence();
    const auto fade = [](AnimationSequence sequence, Shape& shape) {
        return sequence.addEffect(shape, EffectType::Fade, EffectClass::Entrance);
    };
    AnimationEffect* first = fade(main, list);
    for (const int paragraph : {0, 1})
        ASSERT_TRUE(main.copyEffect(*first, list, Trigger::OnClick, -1, paragraph));
    ASSERT_EQ(main.remove(*first), S_OK);
    fade(main, label);
    fade(timeline.sequenceOf(button), price);
    Shape& arrow = made.shape("arrow").lastShape();
    fade(timeline.sequenceOf(button), arrow);

    SlideMemory before(slide, SlideMemory::Shapes);
    std::vector<Shape*> replaced = slide.shapes().range().shapes();
    std::erase(replaced, &arrow);
    ASSERT_EQ(ShapeRange(replaced).remove(), S_OK);
    Shape& newList = addText("Seeds\rTools\rWater");
    Shape& newButton = addText("Show the price");
    Shape& newPrice = addText("Five euros");
    Shape& newLabel = addText("Harvest");
    ASSERT_EQ(before.settle(), S_OK);

    std::vector<std::pair<Shape*, int>> moved;
    for (const AnimationEffect* effect : main.effects())
        moved.emplace_back(effect->target(), effect->paragraph());
    EXPECT_EQ(moved, (std::vector<std::pair<Shape*, int>>{{&newList, 0}, {&newList, 1}, {&newLabel, -1}}));
    const AnimationSequence onClick = timeline.sequenceOf(newButton);
    ASSERT_EQ(onClick.count(), 2);
    EXPECT_EQ(onClick.item(0)->target(), &newPrice);
    EXPECT_EQ(onClick.item(1)->target(), &arrow);
}

TEST(SlideMemory, aLongTextKeepsItsLettersAsLongAsTheyFitAndTheTitleIsLarger)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [title, height, expected] : {std::tuple(40, 300, 28), {24, 300, 24}, {40, 60, 20}}) {
        Deck made = deck().slide(LayoutObject);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        made.shape(1, 1).textFrame().textRange().font().setSize(float(title));
        Shape& body = made.shape(1, 2);
        body.textFrame().textRange().setText("Apples are picked by hand, and all of them before noon. Then all rest.");
        body.textFrame().textRange().font().setSize(28);
        body.textFrame().setAutoSize(FitNone);
        body.setFrame({60, 120, 700, 300});
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
                body.textFrame().textRange().font().setSize(20);
                return body.setFrame({60, 110, 700, double(height)});
            });
        }),
                  S_OK);
        EXPECT_NEAR(body.textFrame().textRange().font().size(), expected, 2) << title << ' ' << height;
    }
}

TEST(SlideMemory, aTitleThatWasSomewhatLargerThanTheTextIsClearlySoWithoutItsBand)
{
    const TestRuntime runtime;
    testApplication();
    for (const float former : {27, 20}) {
        Deck made = deck().slide(LayoutObject);
        Shape &title = made.shape(1, 1), &body = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(former);
        body.textFrame().textRange().setText("Apples and pears");
        body.textFrame().textRange().font().setSize(24);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
                title.textFrame().textRange().font().setSize(25);
                return title.setFrame({60, 30, 700, 60});
            });
        }),
                  S_OK);
        EXPECT_EQ(title.textFrame().textRange().font().size() > 28, former > 24);
    }
}

TEST(SlideMemory, aTitleKeepsItsLinesAndAListStaysBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    Shape& title = made.shape(1, 1);
    Shape& list = made.shape(1, 2);
    title.textFrame().textRange().setText("What we have picked before noon, and who has helped us");
    title.textFrame().textRange().font().setSize(16);
    title.setFrame({60, 20, 600, 60});
    list.textFrame().textRange().setText("Apples");
    list.textFrame().setAnchor(AnchorMiddle);
    list.setFrame({60, 90, 600, 100});
    ASSERT_EQ(title.textFrame().textRange().lineCount(), 1);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
            title.textFrame().textRange().font().setSize(30);
            return list.setFrame({60, 90, 600, 400});
        });
    }),
              S_OK);
    EXPECT_EQ(title.textFrame().textRange().lineCount(), 1);
    EXPECT_GT(title.textFrame().textRange().font().size(), 16);
    EXPECT_EQ(list.textFrame().anchor(), AnchorTop);
}

TEST(SlideMemory, aTextInNarrowerLettersKeepsItsColumnAndSizeBesideAnother)
{
    Deck made = deck().slide();
    made.textBox("The analysis indicates that all of the remaining habitat in these areas is a top priority");
    Shape& text = made.at(40, 100, 420, 100).lastShape();
    text.textFrame().textRange().font().setName("DejaVu Sans");
    text.textFrame().textRange().font().setSize(18);
    const double right = BEAUTIFYDOCUMENT::shapeWordBounds(text).right();
    made.textBox("Methods\rof the\rwhole\rproject").at(right - 2, 100, 200, 100);

    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Colors | SlideMemory::Fonts,
                         [&] { return text.textFrame().textRange().font().setName("Carlito"); }),
              S_OK);

    EXPECT_FLOAT_EQ(text.textFrame().textRange().font().size(), 18);
    EXPECT_LE(BEAUTIFYDOCUMENT::shapeWordBounds(text).right(), right + 3);
}

TEST(SlideMemory, aTitleInWiderLettersTakesNoMoreRoomAndNumbersAreWrittenLikeTheirList)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("What we have picked");
    title.font().setName("Carlito");
    made.shape(1, 2).textFrame().textRange().setText("Apples");
    text::TextBody& body = *made.shape(1, 2).drawing().textBody();
    text::PropertySet::Values numbered;
    numbered[text::BulletKindProperty] = int(BulletNumbered);
    numbered[text::BulletFont] = QStringLiteral("+mj-lt");
    numbered[text::BulletFontFollows] = 0;
    body.apply({text::PropertySet::Kind::Paragraph, numbered, nullptr}, 0, 6);
    const double width = title.boundWidth();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] { return title.font().setName("DejaVu Sans"); });
    }),
              S_OK);
    EXPECT_NEAR(title.boundWidth(), width, 0.04 * width);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletFontFollows), 1);
}

TEST(SlideMemory, aTitleStaysOnOneLineInItsOwnFrameInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({278.3, 205.8, 403.5, 104.4});
    title.textFrame().setAutoSize(FitShrinkText);
    TextRange words = title.textFrame().textRange();
    words.setText("THANK YOU");
    words.font().setName("Carlito");
    words.font().setSize(80);
    words.font().setBold(TriTrue);
    ASSERT_EQ(words.lineCount(), 1);
    const QPointF middle = BEAUTIFYDOCUMENT::shapeWordBounds(title).center();

    for (const int touched : {int(SlideMemory::Fonts), SlideMemory::Colors | SlideMemory::Fonts}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, touched, [&] { return words.font().setName("Liberation Sans"); });
        }),
                  S_OK);
        EXPECT_EQ(words.lineCount(), 1);
        EXPECT_GT(words.font().size(), 60);
        EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).center().x(), middle.x(), 4);
        made.tool().undo();
    }
}

TEST(SlideMemory, aWordInTheMiddleOfADiscStaysThereInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.shape().at(50, 50, 300, 300);
    Shape& word = made.textBox("THANKS").at(140, 180, 120, 60).lastShape();
    word.textFrame().setWordWrap(false);
    word.textFrame().textRange().font().setName("Carlito");
    word.textFrame().textRange().font().setSize(40);
    const auto middle = [&] { return BEAUTIFYDOCUMENT::shapeWordBounds(word).center().x(); };
    word.setLeft(word.left() + float(200 - middle()));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts,
                          [&] { return word.textFrame().textRange().font().setName("DejaVu Sans"); });
    }),
              S_OK);
    EXPECT_NEAR(middle(), 200, 1.5);
}

TEST(SlideMemory, anArabicTitleKeepsItsSizeInAnotherLatinFace)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText(QString::fromUtf8("خطة الموسم"));
    title.font().setName("Carlito");
    const float size = title.font().size();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] { return title.font().setName("DejaVu Sans"); });
    }),
              S_OK);
    EXPECT_EQ(title.font().size(), size);
}

TEST(SlideMemory, titlesStayEqualAndGetTheirSizeBackWithTheirLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    std::vector<Font> titles;
    for (const int number : {1, 2}) {
        TextRange words = made.shape(number, 1).textFrame().textRange();
        words.setText(number == 1 ? "Illicit little lilies" : "Warm wombats wow");
        titles.push_back(words.font());
        titles.back().setName("Carlito");
    }
    std::vector<float> sizes{titles[0].size()};
    for (const char* face : {"DejaVu Sans", "Carlito", "DejaVu Sans", "Carlito"}) {
        const auto change = [&] {
            for (Font& title : titles)
                title.setName(face);
            return S_OK;
        };
        ASSERT_EQ(made.tool().change([&] { return changeLook(made.slides().all(), SlideMemory::Fonts, change); }),
                  S_OK);
        sizes.push_back(titles[0].size());
        EXPECT_NEAR(sizes.back(), titles[1].size(), 0.11) << face;
    }
    EXPECT_LT(sizes[1], 0.95 * sizes[0]);
    for (size_t i = 2; i < sizes.size(); ++i)
        EXPECT_NEAR(sizes[i], sizes[i - 2], 0.11) << i;
}

TEST(SlideMemory, aTableInWiderLettersStaysOnItsPageWithWholeWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    constexpr int rows = 8;
    Shape& shape = *made.on(1).shapes().addTable(rows, 2, 60, 260, 190, 270);
    Table& table = *shape.table();
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= 2; ++column) {
            TextRange words = table.cell(row, column)->textFrame().textRange();
            words.setText(column == 1 ? "Skin thickness" : "Importance");
            words.font().setSize(11);
        }
    for (int row = 1; row <= rows; ++row)
        table.setRowHeight(row, 30);
    const auto footOf = [&] { return table.shownFrame(rows, 1).bottom(); };
    ASSERT_LT(footOf(), 540);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (int row = 1; row <= rows; ++row)
                for (int column = 1; column <= 2; ++column)
                    table.cell(row, column)->textFrame().textRange().font().setSize(15);
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_LE(footOf(), 540);
    EXPECT_EQ(BEAUTIFYDOCUMENT::brokenWordCount(*table.cell(1, 2)), 0);
}

TEST(SlideMemory, aTableWhoseLinesMoveApartStaysAboveItsNote)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, 1, 60, 100, 300, 60)->table();
    const auto wordsIn = [&](int row) { return table.cell(row, 1)->textFrame().textRange(); };
    for (const int row : {1, 2})
        wordsIn(row).setText("Apples\rPears");
    const double foot = table.shownFrame(2, 1).bottom();
    const float size = wordsIn(1).font().size();
    made.textBox("From our own trees").at(60, foot - 5, 300, 30);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (const int row : {1, 2})
                wordsIn(row).paragraphFormat().setSpaceWithin(1.3F);
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_NEAR(table.shownFrame(2, 1).bottom(), foot, 1);
    EXPECT_EQ(wordsIn(1).font().size(), size);
}

TEST(SlideMemory, lettersOfATableShareOneSizeWhereADesignHasReachedSomeOfThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Table& table = *made.on(1).shapes().addTable(1, 2, 60, 100, 400, 60)->table();
    const auto wordsIn = [&](int column) { return table.cell(1, column)->textFrame().textRange(); };
    for (const int column : {1, 2})
        wordsIn(column).setText("Apples");
    const float size = wordsIn(1).font().size();
    for (const float own : {size + 1, size}) // else it is left to the master
        wordsIn(2).font().setSize(own);

    ASSERT_EQ(made.tool().change([&] {
        SlideMemory before(made.on(1), SlideMemory::Colors | SlideMemory::Design);
        package::Journal& journal = made.presentation().journal();
        const pugi::xml_node main = made.presentation().package().mainPart()->root();
        const pugi::xml_node styles = made.designs().item(1)->master().node().child("p:txStyles");
        journal.removeChildren(main, {"p:defaultTextStyle"});
        journal.removeChildren(styles, {"p:otherStyle"});
        journal.insertXml(journal.ensure(styles, "p:otherStyle"), "<a:lvl1pPr><a:defRPr sz=\"1300\"/></a:lvl1pPr>");
        EXPECT_EQ(wordsIn(1).font().size(), 13);
        before.add(SlideMemory::Fonts);
        return before.settle();
    }),
              S_OK);

    EXPECT_EQ(wordsIn(1).font().size(), wordsIn(2).font().size());
    EXPECT_GE(wordsIn(1).font().size(), size);
}

TEST(SlideMemory, aTableWhoseRowLacksACellTakesOtherLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& shape = *made.on(1).shapes().addTable(2, 2, 60, 420, 190, 60);
    TextRange words = shape.table()->cell(1, 1)->textFrame().textRange();
    words.setText("Skin thickness");
    made.presentation().journal().remove(package::findNamed(shape.node(), "a:tc").back());
    ASSERT_EQ(shape.table()->cell(2, 2), nullptr);

    EXPECT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            words.font().setSize(60);
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_LT(words.font().size(), 60);
}

TEST(SlideMemory, linesAndPlainFillsKeepTheFormThatTheirThemeGaveThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().shape();
    const drawing::AbstractShape& box = made.lastShape().drawing();
    const int width = box.outline().width();
    const drawing::Fill fill = box.fill();
    ASSERT_EQ(fill.kind(), drawing::FillType::Solid);

    const pugi::xml_node theme = made.on(1).master()->part()->firstTarget("/theme")->root();
    const pugi::xml_node formats = theme.child("a:themeElements").child("a:fmtScheme");
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Colors,
                         [&] {
                             package::Journal& journal = made.presentation().journal();
                             for (const pugi::xml_node line : formats.child("a:lnStyleLst"))
                                 journal.setAttribute(line, "w", 2LL * width);
                             const pugi::xml_node fills = formats.child("a:fillStyleLst");
                             journal.move(fills.child("a:gradFill"), fills, fills.first_child());
                             return S_OK;
                         }),
              S_OK);

    EXPECT_EQ(box.outline().width(), width);
    EXPECT_EQ(box.fill(), fill);
}

TEST(PictureEdges, getALineWhereTheGroundTakesThePicturesColour)
{
    QImage window = plainImage(Qt::white, 400, 300);
    QPainter(&window).fillRect(0, 0, 400, 30, Qt::black);
    for (const QImage& picture : {plainImage(Qt::white), window, plainImage(Qt::darkGreen)}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        const auto setGround = [&](QRgb color) {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        };
        setGround(0xFF80A0B0);
        const Shape& shown = made.picture(picture).at(200, 150, 400, 300).lastShape();
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 setGround(0xFFFFFFFF);
                                 return S_OK;
                             }),
                  S_OK);
        EXPECT_EQ(shown.drawing().outline().isVisible(), picture.pixelColor(0, picture.height() - 1) == Qt::white);
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 setGround(0xFF80A0B0);
                                 return S_OK;
                             }),
                  S_OK);
        EXPECT_FALSE(shown.drawing().outline().isVisible()) << "back on its former ground";
    }
}

TEST(PictureEdges, aThickLineAroundAPictureStaysInSightAndComesBackBlack)
{
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(200, 150, 400, 300);
    _Slide& slide = made.on(1);
    const auto colorOnPage = [&](QRgb page) {
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 slide.setFollowMasterBackground(false);
                                 const bool isDark = qGray(page) < 128;
                                 slide.setColorMapping(isDark ? drawing::SchemeColorMapping::dark()
                                                              : drawing::SchemeColorMapping{});
                                 return slide.background().item(1)->setFill(
                                     drawing::Fill::solid(drawing::Color::fromRgb(page)));
                             }),
                  S_OK);
        return made.lastShape().line().fill()->color().toRgb(slide.themeAgent().interpreter());
    };
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF000000)));
    line.setWidth(38100);
    made.lastShape().setLine(line);

    EXPECT_EQ(colorOnPage(0xFF101830), 0xFFFFFFFF);
    EXPECT_EQ(colorOnPage(0xFFFFFFFF), 0xFF000000);
}

TEST(SlideMemory, pointsKeepTheWeightThatTheirLayoutGaveThem)
{
    Deck made = deck().slide().textBox("Our points\rand what they mean");
    const TextRange text = made.lastShape().textFrame().textRange();
    text.paragraph(1).font().setBold(true);
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Design,
                         [&] {
                             text.paragraph(1).font().setBold(false);
                             return text.paragraph(2).font().setBold(true);
                         }),
              S_OK);
    EXPECT_EQ(text.paragraph(1).font().bold(), TriTrue);
    EXPECT_EQ(text.paragraph(2).font().bold(), TriFalse);
}

TEST(SlideMemory, textInATitleStaysLighterThanTheTitle)
{
    Deck made = deck().slide(LayoutTitleOnly);
    TextRange text = made.shape(1, 1).textFrame().textRange();
    text.setText("Our points\rand what they mean");
    text.paragraph(1).font().setBold(true);
    text.paragraph(2).font().setBold(false);
    ASSERT_EQ(
        changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Design, [&] { return text.font().setBold(true); }),
        S_OK);
    EXPECT_EQ(text.paragraph(1).font().bold(), TriTrue);
    EXPECT_EQ(text.paragraph(2).font().bold(), TriFalse);
}

TEST(SlideMemory, pointsStayFurtherInThanThoseAboveThem)
{
    Deck made = deck().slide(LayoutObject);
    TextRange text = made.shape(1, 2).textFrame().textRange();
    text.setText("Our points\rand what they mean");
    text.paragraph(2).paragraphFormat().setLevel(2);
    const auto inset = [&](int number) { return text.paragraph(number).paragraphFormat().leftIndent(); };
    const float before = inset(2) - inset(1);
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Places,
                         [&] { // a design with less room for its first marks
                             text.paragraph(1).paragraphFormat().setLeftIndent(6);
                             text.paragraph(1).paragraphFormat().setFirstLineIndent(-6);
                             return text.paragraph(2).paragraphFormat().setLeftIndent(inset(2) - before);
                         }),
              S_OK);
    EXPECT_NEAR(inset(2) - inset(1), before, 0.5);
}
