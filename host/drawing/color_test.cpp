/*
 * Checks that a colour keeps its value on each way it can take: through XML and back, through the
 * setters, through a theme's mapping and onto an image. The helpers carry a colour one step each,
 * from text to object, from object to text, or to a painted pixel, and the tests compare the ends.
 * Colour values are compared exactly, so two ways that round differently make a test fail.
 */
#include "host/drawing/fillpainter.h"
#include "host/drawing/scheme.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace drawing;

namespace
{

// The document ends with the call; the colour may outlive it because it holds values and no node.
Color parsed(const std::string& xml)
{
    pugi::xml_document document;
    document.load_string(xml.c_str());
    return Color::fromElement(document.first_child());
}

// The raw format adds no indents or line breaks, so the text can be compared character by
// character.
std::string written(const Color& color)
{
    pugi::xml_document document;
    color.appendTo(document);
    std::ostringstream text;
    document.first_child().print(text, "", pugi::format_raw);
    return text.str();
}

// The middle pixel of the square is fully covered, so no smoothed edge can change the result.
QRgb painted(const Color& color)
{
    QImage image(3, 3, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    FillArea area;
    area.path.addRect(0, 0, 3, 3);
    paintFill(painter, area, Fill::solid(color), SchemeColorInterpreter());
    painter.end();
    return image.pixel(1, 1);
}

} // namespace

TEST(Colors, themeNumbersLeadToTheirSlots)
{
    // Numbers 1 to 12 are the slot plus one. After them the numbers put text before background and
    // the slots do the reverse, so 13 leads to 13 but 14 to 12.
    const std::pair<int, int> known[] = {{1, 0}, {4, 3}, {5, 4}, {12, 11}, {13, 13}, {14, 12}, {15, 15}, {16, 14}};
    for (const auto& [index, slot] : known) {
        EXPECT_EQ(slotOfThemeIndex(index), slot);
        EXPECT_EQ(themeIndexOfSlot(slot), index);
    }
    EXPECT_EQ(themeIndexOfSlot(Color::Placeholder), 0);
    EXPECT_EQ(slotOfThemeIndex(0), -1);
    EXPECT_EQ(slotOfThemeIndex(17), -1);
}

TEST(Colors, brightnessIsTheSameOnEveryWay)
{
    const SchemeColorInterpreter theme;
    for (int slot = Color::Dark1; slot <= Color::FollowedLink; ++slot) {
        for (const double brightness : {0.8, 0.6, 0.4, 0.35, 0.05, -0.1, -0.25, -0.5, -0.9}) {
            Color set{static_cast<Color::SchemeColor>(slot)};
            set.setBrightness(brightness);
            const Color read = parsed(written(set));
            // The expected value uses no stored brightness: the theme's colour is changed
            // directly. The colour as set, as read back and as painted must all match it.
            const QRgb picker = withBrightness(theme.schemeColor(slot).toRgb(), brightness);
            EXPECT_EQ(set.toRgb(theme), picker);
            EXPECT_EQ(read.toRgb(theme), picker);
            EXPECT_EQ(painted(set), picker);
            EXPECT_NEAR(read.brightness(), brightness, 1e-9);
        }
    }
}

TEST(Colors, elementsComeBackAsTheyWere)
{
    // Since text is compared, the order of the transforms has to survive too, as do negative
    // values and lastClr.
    for (
        const std::string xml :
        {R"(<a:srgbClr val="0A0B0C"/>)",
         R"(<a:schemeClr val="phClr"><a:satMod val="105000"/><a:tint val="67000"/></a:schemeClr>)",
         R"(<a:schemeClr val="bg2"><a:lumMod val="90000"/><a:hueOff val="-60000"/><a:alpha val="40000"/></a:schemeClr>)",
         R"(<a:sysClr val="windowText" lastClr="112233"/>)",
         R"(<a:prstClr val="ltGoldenrodYellow"><a:gray/></a:prstClr>)",
         R"(<a:hslClr hue="14400000" sat="100000" lum="50000"/>)", R"(<a:scrgbClr r="50000" g="0" b="100000"/>)"})
        EXPECT_EQ(written(parsed(xml)), xml);
}

TEST(Colors, elementsResolve)
{
    // Hue 7200000 is 120 degrees, hence pure green. The 50% of blue is a share of light and
    // becomes 0xBC, not 0x80. Alpha 50% times 50% leaves 25%, which is 0x40. A given lastClr wins
    // over the system colour's name.
    const std::pair<const char*, QRgb> known[] = {
        {R"(<a:srgbClr val="FF8000"/>)", 0xFFFF8000},
        {R"(<a:sysClr val="window"/>)", 0xFFFFFFFF},
        {R"(<a:sysClr val="window" lastClr="102030"/>)", 0xFF102030},
        {R"(<a:prstClr val="medSeaGreen"/>)", 0xFF3CB371},
        {R"(<a:prstClr val="dkBlue"/>)", 0xFF00008B},
        {R"(<a:hslClr hue="7200000" sat="100000" lum="50000"/>)", 0xFF00FF00},
        {R"(<a:scrgbClr r="100%" g="0%" b="50%"/>)", 0xFFFF00BC},
        {R"(<a:srgbClr val="FF0000"><a:hueOff val="7200000"/></a:srgbClr>)", 0xFF00FF00},
        {R"(<a:srgbClr val="FF0000"><a:comp/></a:srgbClr>)", 0xFF00FFFF},
        {R"(<a:srgbClr val="4472C4"><a:satMod val="150000"/><a:lumMod val="80000"/></a:srgbClr>)", 0xFF1752BC},
        {R"(<a:srgbClr val="000000"><a:alpha val="50000"/><a:alphaMod val="50000"/></a:srgbClr>)", 0x40000000},
    };
    for (const auto& [xml, rgb] : known)
        EXPECT_EQ(parsed(xml).toRgb(), rgb) << xml;
}

TEST(Colors, settersKeepOnlyTheTransparency)
{
    Color color = parsed(
        R"(<a:schemeClr val="accent1"><a:lumMod val="60000"/><a:lumOff val="40000"/><a:alpha val="25000"/></a:schemeClr>)");
    // Drops lumMod and lumOff but keeps alpha: 25% of 255 is 63.75, rounded to 0x40.
    color.setRgb(0xFF112233);
    EXPECT_EQ(color.toRgb(), 0x40112233u);
    // Gives setScheme a brightness to drop.
    color.setBrightness(0.5);
    color.setScheme(Color::Accent2);
    EXPECT_EQ(color.brightness(), 0);
    EXPECT_DOUBLE_EQ(color.transparency(), 0.75);
    const Color before = color;
    color.setScheme(Color::LeaveUnchanged);
    EXPECT_EQ(color, before);
}

TEST(Colors, mappingsAndStylesLeadToTheScheme)
{
    const ThemeColorScheme& scheme = ThemeColorScheme::standard();
    const SchemeColorInterpreter light(scheme);
    // The dark mapping exchanges dark and light, so background 1 leads to Dark1 and text 2 to
    // Light2.
    const SchemeColorInterpreter dark(scheme, SchemeColorMapping::dark());
    const auto own = [&](int slot) { return scheme.getColor(slot).toRgb(); };
    EXPECT_EQ(Color(Color::Background1).toRgb(light), own(Color::Light1));
    EXPECT_EQ(Color(Color::Text2).toRgb(light), own(Color::Dark2));
    EXPECT_EQ(Color(Color::Background1).toRgb(dark), own(Color::Dark1));
    EXPECT_EQ(Color(Color::Text2).toRgb(dark), own(Color::Light2));
    EXPECT_EQ(scheme.getColor(Color::Text1, SchemeColorMapping::dark()), scheme.getColor(Color::Light1));

    Color half{Color::Placeholder};
    half.setTransparency(0.5);
    // The placeholder's own transparency carries over to the colour that replaces it; a half gives
    // alpha 0x80.
    EXPECT_EQ(half.withPlaceholder(Color(Color::Accent3)).toRgb(light), (own(Color::Accent3) & 0xFFFFFF) | 0x80000000);
    EXPECT_EQ(half.toRgb(light.withPlaceholder(Color(Color::Accent3))),
              half.withPlaceholder(Color(Color::Accent3)).toRgb(light));
}
