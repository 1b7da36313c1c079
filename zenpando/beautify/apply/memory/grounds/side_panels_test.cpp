/*
 * Brings the coloured side band of a former look into a new one and checks return codes, shape
 * counts, frames and painted pixels. The tests draw a band on the master, copy the slide into a
 * second presentation and only then alter the master or the colours: the copy is the former slide,
 * so it has to be made first. Where bringSidePanel takes the band over, it leaves a shape on the
 * slide itself. Some tests then run changeLook, to see that shape stay or go.
 */
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

// Words beside a dark red band of the master, on a slide and on the same one before its look changes.
struct BesideBand {
    Deck made = deck().slide().textBox("Words beside a band").at(300, 200, 400, 60);
    _Slide& slide = made.on(1);
    Shape& band = *slide.master()->shapes().addShape("rect", 0, 0, 220, 540);
    std::unique_ptr<_Presentation> copies = _Presentation::createLike(made.presentation());

    explicit BesideBand(float width = 220)
    {
        // Width and fill are set before the copy is made, so the former slide keeps them whatever
        // a test does to the band later.
        band.setWidth(width);
        band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));
        EXPECT_EQ(SlideRange({&slide}).copyTo(*copies, 0, nullptr), S_OK);
    }

    _Slide& former() const { return *copies->slides().item(1); }
};

} // namespace

TEST(SidePanels, aBandComesAlongIntoTheDarkUnlessWordsWouldCrossIt)
{
    const TestRuntime runtime;
    testApplication();
    // The band ends at 220 and the words are 400 wide: from 300 they stand clear of it, from 150
    // they run to 550 and cross its edge. The former slide has them at 300 both times, so their
    // place in the new look decides.
    for (const float left : {300.f, 150.f}) {
        BesideBand beside;
        auto& [made, slide, band, copies] = beside;
        made.shape(1, 1).setLeft(left);
        band.remove();
        slide.setColorMapping(drawing::SchemeColorMapping::dark());
        const bool isFree = left > 220;
        EXPECT_EQ(bringSidePanel(beside.former(), slide), isFree ? S_OK : S_FALSE);
        // The pixel lies inside the band. Hues are compared and not whole colours, since the panel
        // may be darker or lighter than the accent.
        const QColor seen = made.painted(1).pixelColor(20, 20), own = accent(1).toRgb(slide.themeAgent().interpreter());
        EXPECT_EQ(std::abs(seen.hslHue() - own.hslHue()) < 5, isFree) << qPrintable(seen.name());

        const int count = slide.shapes().count();
        // Dark has to come first, because the light look takes the panel off. A second change
        // within the dark leaves the count as it was; in the light just the words remain.
        for (const auto& [isLight, shapes] : {std::pair(false, count), std::pair(true, 1)}) { // it goes in the light
            const auto change = [&] {
                return slide.setColorMapping(isLight ? drawing::SchemeColorMapping::light()
                                                     : drawing::SchemeColorMapping::dark());
            };
            EXPECT_FALSE(failed(changeLook({&slide}, SlideMemory::Colors, change)));
            EXPECT_EQ(slide.shapes().count(), shapes);
        }
    }
}

TEST(SidePanels, aBandInSoftShadesTakesTheHueOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    BesideBand beside;
    auto& [made, slide, band, copies] = beside;
    drawing::Fill soft(drawing::FillType::Gradient);
    // Both stops are reds of hue 0, so this is one colour in two shades, though no plain fill.
    soft.setStops({{drawing::Color::fromRgb(0xFFB83030), 0}, {drawing::Color::fromRgb(0xFF802020), 1}});
    beside.former().master()->shapes().range().shapes().back()->setFill(soft);
    band.remove();
    slide.setColorMapping(drawing::SchemeColorMapping::dark());

    ASSERT_EQ(bringSidePanel(beside.former(), slide), S_OK);

    const QColor seen = made.painted(1).pixelColor(20, 20), own = accent(1).toRgb(slide.themeAgent().interpreter());
    EXPECT_NEAR(seen.hslHue(), own.hslHue(), 5) << qPrintable(seen.name());
}

TEST(SidePanels, whatIsDrawnOnABandInItsTonesGoesWithItsColour)
{
    const TestRuntime runtime;
    testApplication();
    BesideBand beside;
    auto& [made, slide, band, copies] = beside;
    Shape& wave = *beside.former().master()->shapes().addShape("rect", 0, 400, 220, 20);
    // The same hue as the band but lighter, about 121 against 64. The strip has to take the new
    // hue and still stay more than 20 lighter than its ground.
    wave.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFA64D4D)));
    band.remove();
    slide.setColorMapping(drawing::SchemeColorMapping::dark());

    ASSERT_EQ(bringSidePanel(beside.former(), slide), S_OK);

    const QImage seen = made.painted(1);
    const QColor ground = seen.pixelColor(20, 20), tone = seen.pixelColor(20, seen.height() * 410 / 540);
    EXPECT_NEAR(tone.hslHue(), ground.hslHue(), 5) << qPrintable(tone.name());
    EXPECT_GT(tone.lightness(), ground.lightness() + 20);
}

TEST(SidePanels, aBandStaysInTheLightWhereItsPlaceWouldBeEmpty)
{
    const TestRuntime runtime;
    testApplication();
    // Words at 300 leave the place empty for a band of 220 or 145. At 40 they run to 440, across
    // the edge at 220, and the band is refused.
    for (const auto& [left, width] : {std::pair(300.f, 220.f), {40.f, 220.f}, {300.f, 145.f}}) {
        BesideBand beside(width);
        auto& [made, slide, band, copies] = beside;
        made.shape(1, 1).setLeft(left);
        band.setFrame({0, 0, 30, 540}); // the new look's own
        const bool isEmpty = left > width;
        EXPECT_EQ(bringSidePanel(beside.former(), slide), isEmpty ? S_OK : S_FALSE);
        // This changes the look but leaves the page light, so a panel that was brought stays: with
        // the words it makes 2 shapes.
        const auto recolor = [&] { return band.setFill(drawing::Fill::solid(accent(2))); };
        ASSERT_FALSE(failed(changeLook({&slide}, SlideMemory::Colors, recolor)));
        EXPECT_EQ(slide.shapes().count(), isEmpty ? 2 : 1);
    }
}

TEST(SidePanels, aTitleKeepsItsBandInTheLightAndCoversWhatTheLookHasThere)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("End");
    title.setFrame({640, 240, 240, 60});
    Shape& page = *slide.master()->shapes().addShape("rect", 0, 0, 960, 540);
    drawing::Fill soft(drawing::FillType::Gradient);
    soft.setStops({{drawing::Color::fromRgb(0xFFFFFFFF), 0}, {drawing::Color::fromRgb(0xFFDADADA), 1}});
    page.setFill(soft);
    Shape& band = *slide.master()->shapes().addShape("rect", 600, 0, 360, 540);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));
    const auto copies = _Presentation::createLike(made.presentation());
    ASSERT_EQ(SlideRange({&slide}).copyTo(*copies, 0, nullptr), S_OK);
    page.remove();
    band.remove();
    Shape& wave = made.shape().at(930, 510, 60, 60).fill(accent(2)).lastShape(); // cut by the page
    wave.zOrder(Shape::ToBack);

    ASSERT_EQ(bringSidePanel(*copies->slides().item(1), slide), S_OK);

    // Shapes count from the back. The new look's own piece stays rearmost and the panel comes
    // right above it, covering it from 930 to the page's edge at 960.
    EXPECT_EQ(slide.shapes().item(1), &wave);
    EXPECT_TRUE(slide.shapes().item(2)->drawing().isPicture());
}

TEST(SidePanels, wordsKeepTheBandThatTheyStandOnInTheLight)
{
    const TestRuntime runtime;
    testApplication();
    // The words reach from 620 to 920 across and from 490 to 520 down, so they lie wholly inside
    // either band.
    const QRectF atSide(600, 0, 360, 540), atFoot(0, 480, 960, 60);
    for (const QRectF& place : {atSide, atFoot}) {
        Deck made = deck().slide().textBox("Apples and pears").at(620, 490, 300, 30);
        _Slide& slide = made.on(1);
        Shape& words = made.lastShape();
        Shape& band = *slide.master()->shapes().addShape("rect", 0, 0, 1, 1);
        band.setFrame(place);
        band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));
        const auto copies = _Presentation::createLike(made.presentation());
        ASSERT_EQ(SlideRange({&slide}).copyTo(*copies, 0, nullptr), S_OK);
        band.remove();
        words.setTop(485); // above a strip that the new look has there

        ASSERT_EQ(bringSidePanel(*copies->slides().item(1), slide), S_OK);

        const QRectF brought = slide.shapes().item(1)->frame();
        EXPECT_NEAR(brought.left(), place.left(), 2);
        EXPECT_NEAR(brought.top(), place.top(), 2);
        // On the foot band the words return to their former top of 490. At the side they keep the
        // 485 of the new look.
        EXPECT_NEAR(words.top(), place == atFoot ? 490 : 485, 0.1);
        EXPECT_EQ(words.textFrame().textRange().font().color(), drawing::Color(drawing::Color::Background1))
            << "black ones were faint on it, and are no clearer on the new colour";
    }
}

TEST(SidePanels, aLogoOnTheBandIsSeenAgainWhenTheBandGoes)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    Shape& band = *slide.master()->shapes().addShape("rect", 0, 0, 220, 540);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));
    QImage sign(200, 80, QImage::Format_RGB32);
    sign.fill(Qt::white);
    QPainter(&sign).fillRect(40, 20, 120, 40, Qt::darkBlue);
    Shape& logo = *slide.master()->shapes().addPicture(drawing::PictureAtom::fromImage(sign), QRectF(20, 480, 100, 40));
    const auto copies = _Presentation::createLike(made.presentation());
    ASSERT_EQ(SlideRange({&slide}).copyTo(*copies, 0, nullptr), S_OK);
    // Counts the shapes that are shown, not those that exist: a logo that the panel already shows
    // stays on the slide but hidden.
    const auto seen = [&] {
        return std::ranges::count_if(slide.shapes().range().shapes(), [](Shape* one) { return one->visible() != 0; });
    };

    const auto leave = [&] {
        band.remove();
        logo.remove();
        return slide.setColorMapping(drawing::SchemeColorMapping::dark());
    };
    // The blank slide gets its 1 shape from this change: the logo that has left the master. It has
    // to be there before the panel is brought, which then hides it.
    ASSERT_FALSE(failed(changeLook({&slide}, SlideMemory::Colors, leave)));
    ASSERT_EQ(slide.shapes().count(), 1);
    ASSERT_EQ(bringSidePanel(*copies->slides().item(1), slide), S_OK);
    EXPECT_EQ(seen(), 1) << "the band shows it";
    const auto lighten = [&] { return slide.setColorMapping(drawing::SchemeColorMapping::light()); };
    ASSERT_FALSE(failed(changeLook({&slide}, SlideMemory::Colors, lighten)));
    EXPECT_EQ(slide.shapes().count(), 1);
    EXPECT_EQ(seen(), 1);
}

TEST(SidePanels, aLogoThatHasComeAcrossTheEdgeOfABandStandsBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    BesideBand beside;
    // It reaches from 30 to 230, 10 past the band's edge at 220. Words there would stop the band;
    // the logo is moved instead, to about 250, some 30 clear of the edge.
    Shape& logo = *beside.slide.shapes().addPicture(
        drawing::PictureAtom::fromImage(QImage(200, 60, QImage::Format_RGB32)), QRectF(30, 20, 200, 60));
    logo.tags().add(theme_color::keptLogoTag, "00");
    beside.band.remove();
    beside.slide.setColorMapping(drawing::SchemeColorMapping::dark());

    ASSERT_EQ(bringSidePanel(beside.former(), beside.slide), S_OK);

    EXPECT_NEAR(logo.left(), 250, 6);
}

TEST(SidePanels, anEmptyPlaceStandsBesideTheBandAndInFrontOfIt)
{
    const TestRuntime runtime;
    testApplication();
    BesideBand beside;
    auto& [made, slide, band, copies] = beside;
    // The former title stood clear of the band, while the new one runs from 40 to 900 across its
    // edge. Being empty, it does not stop the band but takes the former frame.
    const QRectF free(300, 30, 600, 60);
    beside.former().setLayoutCode(LayoutTitleOnly);
    beside.former().shapes().range().shapes().back()->setFrame(free);
    slide.setLayoutCode(LayoutTitleOnly);
    Shape& place = *slide.shapes().range().shapes().back();
    ASSERT_TRUE(place.isPlaceholder());
    place.setFrame({40, 30, 860, 60});
    // Starting at the very back, it ends in front only if the panel is put behind it.
    place.zOrder(Shape::ToBack);
    band.remove();
    slide.setColorMapping(drawing::SchemeColorMapping::dark());

    ASSERT_EQ(bringSidePanel(beside.former(), slide), S_OK);

    EXPECT_EQ(place.frame(), free);
    EXPECT_TRUE(slide.shapes().item(1)->drawing().isPicture());
}

TEST(SidePanels, aBoxThatHidesWhatIsDrawnOnABandTakesItsColour)
{
    const TestRuntime runtime;
    testApplication();
    BesideBand beside;
    auto& [made, slide, band, copies] = beside;
    const drawing::Fill ofBand = band.fill();
    Shape& box = made.shape().at(20, 400, 100, 40).fill(drawing::Color(drawing::Color::Background1)).lastShape();
    // The copy was made before the box was added, so the former slide is replaced to have it too.
    // The lookup by id below relies on the box keeping its id.
    ASSERT_EQ(beside.former().replaceWith(slide), S_OK);
    beside.former().shapes().findById(box.id())->setFill(ofBand);
    band.remove();
    slide.setColorMapping(drawing::SchemeColorMapping::dark());

    ASSERT_EQ(bringSidePanel(beside.former(), slide), S_OK);

    const QImage seen = made.painted(1);
    // 70, 420 is the middle of the box and 20, 20 is bare band. They have to match exactly, so the
    // box must follow the panel's new colour.
    EXPECT_EQ(seen.pixel(seen.width() * 70 / 960, seen.height() * 420 / 540), seen.pixel(20, 20));
}

TEST(SidePanels, aBandStaysInTheLightBesideWhatIsStillToBeTyped)
{
    const TestRuntime runtime;
    testApplication();
    // The empty title is 300 wide. From 20 it runs to 320, across the edge at 220, and stops the
    // band although nothing is typed in it.
    for (const float left : {300.f, 20.f}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).setFrame({left, 40, 300, 60});
        Shape& band = *slide.master()->shapes().addShape("rect", 0, 0, 220, 540);
        band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkRed)));
        const std::unique_ptr<_Presentation> copies = _Presentation::createLike(made.presentation());
        ASSERT_EQ(SlideRange({&slide}).copyTo(*copies, 0, nullptr), S_OK);
        band.remove();
        EXPECT_EQ(bringSidePanel(*copies->slides().item(1), slide), left > 220 ? S_OK : S_FALSE);
    }
}
