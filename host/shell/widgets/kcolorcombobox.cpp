/*
 * Builds the grid of theme colours that a colour picker offers, and puts names to colours.
 * updateThemeColorVector() reads the theme of the page in front and fills one shared list, each
 * column being a scheme colour and each row a brightness of it. getThemeColorVector() only hands
 * that list out, so it is empty or stale until the update has been called.
 */
#include "host/shell/widgets/kcolorcombobox.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/drawing/theme.h"
#include "host/runtime/language.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace
{

using drawing::Color;

constexpr int Rows = 6;
constexpr Color::SchemeColor ColumnColors[KColorCombobox::Columns] = {
    Color::Light1,  Color::Dark1,   Color::Light2,  Color::Dark2,   Color::Accent1,
    Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6};

// Shared by all callers: an update also changes what those see who kept the reference.
QVector<KThemeColorItem> items;

struct NamedColor {
    const char* name;
    int hue;       // degrees; none of greys
    int lightness; // up to 255
};
constexpr int noHue = -1;
constexpr NamedColor namedColors[] = {
    {"White", noHue, 255},  {"Light Gray", noHue, 200}, {"Gray", noHue, 128},     {"Dark Gray", noHue, 64},
    {"Black", noHue, 0},    {"Dark Red", 0, 96},        {"Red", 0, 127},          {"Orange", 27, 135},
    {"Brown", 28, 85},      {"Gold", 45, 127},          {"Yellow", 60, 127},      {"Light Green", 89, 144},
    {"Green", 147, 88},     {"Turquoise", 180, 90},     {"Light Blue", 196, 120}, {"Blue", 205, 96},
    {"Dark Blue", 220, 48}, {"Purple", 274, 104},       {"Pink", 330, 190}};

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text, text);
}

// Dark colours get lighter versions, light ones darker, those between both.
const double* brightnessOfRows(int lightness)
{
    // The first row is 0 in each table and shows the colour itself. Positive steps lighten and
    // negative ones darken. Black can only get lighter and white only darker.
    static constexpr double black[Rows] = {0, 0.5, 0.35, 0.25, 0.15, 0.05};
    static constexpr double white[Rows] = {0, -0.05, -0.15, -0.25, -0.35, -0.5};
    static constexpr double light[Rows] = {0, -0.1, -0.25, -0.5, -0.75, -0.9};
    static constexpr double middle[Rows] = {0, 0.8, 0.6, 0.4, -0.25, -0.5};
    static constexpr double dark[Rows] = {0, 0.9, 0.75, 0.5, 0.25, 0.1};
    if (lightness == 0)
        return black;
    if (lightness == 255)
        return white;
    // The bounds are four fifths and one fifth of 255. A lightness of 128 takes the middle table,
    // whose second row is 0.8.
    return lightness >= 204 ? light : lightness >= 51 ? middle : dark;
}

} // namespace

QString schemeColorName(int slot)
{
    // The position is the number of the scheme slot, so the order must not change. Numbers outside
    // give an empty name.
    static constexpr const char* names[] = {"Text 1",   "Background 1", "Text 2",   "Background 2",
                                            "Accent 1", "Accent 2",     "Accent 3", "Accent 4",
                                            "Accent 5", "Accent 6",     "Link",     "Followed Link"};
    return slot >= 0 && slot < int(std::size(names)) ? translated(names[slot]) : QString();
}

// The hue says more than how light a colour is. Greys have none.
QString MatchColorStringName(const QColor& color)
{
    constexpr int leastChroma = 20;
    const auto [least, most] = std::minmax({color.red(), color.green(), color.blue()});
    // With 120, 125, 130 the channels differ by 10, which is below 20, so the colour is named as a
    // grey.
    const bool isGrey = most - least < leastChroma;
    const auto difference = [&color, isGrey](const NamedColor& named) {
        // The largest distance keeps greys and hues apart. The table has entries of both kinds, so
        // one that fits is always found.
        if (isGrey != (named.hue == noHue))
            return std::numeric_limits<int>::max();
        const int lightness = std::abs(named.lightness - color.lightness());
        const int turn = isGrey ? 0 : std::abs(named.hue - color.hslHue());
        // Hue is a circle, so the shorter way round counts. From 350 to Red at 0 the difference is
        // 350, the way 10 and the cost 30; Pink at 330 costs 60. The difference in lightness is
        // added to that.
        return lightness + 3 * std::min(turn, 360 - turn);
    };
    return translated(std::ranges::min_element(namedColors, {}, difference)->name);
}

KThemeColorItem::KThemeColorItem(Color::SchemeColor slot, double brightness,
                                 const drawing::SchemeColorInterpreter& theme)
    : m_color(slot)
{
    // Taken before the brightness is set, because name() describes the base colour and adds the
    // brightness as a percentage.
    m_base = m_color.toQColor(&theme);
    if (brightness != 0)
        m_color.setBrightness(brightness);
    m_shown = QColor(m_color.toRgb(&theme));
}

QString KThemeColorItem::name() const
{
    const QString text = MatchColorStringName(m_base) + ", " + schemeColorName(m_color.getScheme());
    // A brightness of -0.25 becomes -25 and reads "Darker 25%"; the sign shows only in the word.
    const int percent = qRound(100 * m_color.brightness());
    if (percent == 0)
        return text;
    return text + ", " + translated(percent > 0 ? "Lighter %1%" : "Darker %1%").arg(std::abs(percent));
}

void KColorCombobox::updateThemeColorVector()
{
    _Presentation* presentation = DocumentCollection::instance().active();
    // A selected master page goes before the current slide. Without a presentation or page, a
    // default interpreter supplies the colours.
    SlideBase* page = !presentation                            ? nullptr
                      : presentation->selection().masterPage() ? presentation->selection().masterPage()
                                                               : presentation->selection().currentSlide();
    const drawing::SchemeColorInterpreter colors =
        page ? page->themeAgent().interpreter() : drawing::SchemeColorInterpreter();
    items.clear();
    // Filled row by row, so an item lies at row * Columns + column. The table of steps is chosen
    // by the slot's lightness in this theme, so another theme can change a column from lighter to
    // darker versions.
    for (int row = 0; row < Rows; ++row)
        for (const Color::SchemeColor slot : ColumnColors)
            items.append(
                KThemeColorItem(slot, brightnessOfRows(Color(slot).toQColor(&colors).lightness())[row], colors));
}

const QVector<KThemeColorItem>& KColorCombobox::getThemeColorVector()
{
    return items;
}
