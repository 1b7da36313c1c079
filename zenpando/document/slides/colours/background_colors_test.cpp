#include "zenpando/document/slides/colours/background_colors.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{
drawing::Fill fillOf(const QColor& color) // none for no colour
{
    return color.isValid() ? drawing::Fill::solid(drawing::Color::fromQColor(color)) : drawing::Fill();
}

void addPlate(SlideBase& page, const QColor& color, const QString& tagged = {})
{
    Shape* plate = page.shapes().addShape("rect", 0, 0, 100, 50);
    plate->tags().add(TagKey::unitType, "y");
    if (!tagged.isEmpty())
        plate->tags().add(TagKey::unitSubstrateColor, tagged);
    plate->setFill(fillOf(color));
}

void setBackground(SlideBase& page, const QColor& color)
{
    page.background().item(1)->setFill(fillOf(color));
}

void addMarker(SlideBase& page, const QString& color)
{
    Shape* marker = page.shapes().addShape("rect", 0, 0, 1, 1);
    marker->setName("OVO_TEMPLATE");
    marker->tags().add(TagKey::slideBackgroundSubstituteColor, color);
}
} // namespace

TEST(BackgroundColors, theNearestSourceCounts)
{
    const struct {
        const char* name;
        std::function<void(_Slide&)> prepare;
        const char* color;
        const char* withLayout;
    } cases[] = {
        {"plate", [](_Slide& slide) { addPlate(slide, Qt::red); }, "ff0000", "ff0000"},
        {"upper plate",
         [](_Slide& slide) {
             addPlate(slide, Qt::red);
             addPlate(slide, QColor(), "255");
         },
         "ff", "ff"},
        {"plate in a group",
         [](_Slide& slide) {
             addPlate(slide, Qt::green);
             Shape* other = slide.shapes().addShape("rect", 0, 0, 9, 9);
             ShapeRange({slide.shapes().item(1), other}).group()->tags().add(TagKey::unitType, "y");
         },
         "ff00", "ff00"},
        {"plate of the layout", [](_Slide& slide) { addPlate(*slide.layout(), Qt::black); }, "ffffff", "0"},
        {"plate of the master", [](_Slide& slide) { addPlate(*slide.master(), Qt::blue); }, "ff", "ff"},
        {"own background", [](_Slide& slide) { setBackground(slide, QColor(1, 2, 3)); }, "10203", "10203"},
        {"nothing", [](_Slide& slide) { setBackground(slide, QColor()); }, "", ""},
        {"marker of the slide",
         [](_Slide& slide) {
             setBackground(slide, QColor());
             addMarker(slide, "255");
         },
         "ff", ""},
        {"master", [](_Slide& slide) { setBackground(*slide.master(), Qt::green); }, "ff00", "ff00"},
        {"marker of the master",
         [](_Slide& slide) {
             setBackground(*slide.master(), QColor());
             addMarker(*slide.master(), "16");
         },
         "10", "10"},
    };
    for (const auto& each : cases) {
        const Deck source = deck().slide();
        _Slide& slide = source.on(1);
        each.prepare(slide);
        EXPECT_EQ(backgroundColorOfSlide(slide), each.color) << each.name;
        EXPECT_EQ(backgroundColorOfSlideWithLayout(slide), each.withLayout) << each.name;
    }
}

TEST(BackgroundColors, darkSheetsMakeNoDarkDeck)
{
    const Deck made = deck().slide().shape().at(0, 0, 960, 540).fill(drawing::Color::fromRgb(0xFF101830));
    EXPECT_FALSE(hasDarkGrounds(made.presentation()));
    setBackground(*made.on(1).master(), QColor(16, 24, 48));
    EXPECT_TRUE(hasDarkGrounds(made.presentation()));
    drawing::Fill night(drawing::FillType::Gradient);
    night.setStops({{drawing::Color::fromRgb(0xFF00093A), 0}, {drawing::Color::fromRgb(0xFF0B2E7A), 1}});
    const Deck faded = deck().slide();
    faded.on(1).master()->background().item(1)->setFill(night);
    EXPECT_TRUE(hasDarkGrounds(faded.presentation()));
}
