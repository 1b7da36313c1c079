/*
 * Builds the theme palette as one flat list that all callers share: six rows of scheme colours,
 * each row with its own brightness. The list is empty until updateThemeColorVector first runs, and
 * each later run refills the same list that getThemeColorVector hands out by reference.
 */
#include "host/shell/kcolorcombobox.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/drawing/theme.h"

namespace
{

using drawing::Color;

constexpr int Rows = 6;
constexpr Color::SchemeColor ColumnColors[KColorCombobox::Columns] = {
    Color::Light1,  Color::Dark1,   Color::Light2,  Color::Dark2,   Color::Accent1,
    Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6};

QVector<KThemeColorItem> items;

// Dark colours get lighter versions, light ones darker, those between both.
const double* brightnessOfRows(int lightness)
{
    static constexpr double black[Rows] = {0, 0.5, 0.35, 0.25, 0.15, 0.05};
    static constexpr double white[Rows] = {0, -0.05, -0.15, -0.25, -0.35, -0.5};
    static constexpr double light[Rows] = {0, -0.1, -0.25, -0.5, -0.75, -0.9};
    static constexpr double middle[Rows] = {0, 0.8, 0.6, 0.4, -0.25, -0.5};
    static constexpr double dark[Rows] = {0, 0.9, 0.75, 0.5, 0.25, 0.1};
    // The exact ends come before the ranges, or black would count as dark and white as light.
    // Otherwise 204 and up is light, 51 to 203 middle, 1 to 50 dark.
    if (lightness == 0)
        return black;
    if (lightness == 255)
        return white;
    return lightness >= 204 ? light : lightness >= 51 ? middle : dark;
}

} // namespace

KThemeColorItem::KThemeColorItem(Color::SchemeColor slot, double brightness,
                                 const drawing::SchemeColorInterpreter& theme)
    : m_color(slot)
{
    if (brightness != 0)
        m_color.setBrightness(brightness);
    // Resolved once against the given theme, so a later theme change shows only after the items
    // are rebuilt.
    m_shown = QColor(m_color.toRgb(&theme));
}

void KColorCombobox::updateThemeColorVector()
{
    _Presentation* presentation = DocumentCollection::instance().active();
    // A selected master page wins over the current slide. With neither, a default interpreter
    // supplies the colours.
    SlideBase* page = !presentation                            ? nullptr
                      : presentation->selection().masterPage() ? presentation->selection().masterPage()
                                                               : presentation->selection().currentSlide();
    const drawing::SchemeColorInterpreter colors =
        page ? page->themeAgent().interpreter() : drawing::SchemeColorInterpreter();
    items.clear();
    // Row by row, so an item's index is row * Columns + column. The lightness is that of the
    // slot's colour in this theme: at 128 the second row gets brightness 0.8, at 255 it gets
    // -0.05.
    for (int row = 0; row < Rows; ++row)
        for (const Color::SchemeColor slot : ColumnColors)
            items.append(
                KThemeColorItem(slot, brightnessOfRows(Color(slot).toQColor(&colors).lightness())[row], colors));
}

const QVector<KThemeColorItem>& KColorCombobox::getThemeColorVector()
{
    return items;
}
