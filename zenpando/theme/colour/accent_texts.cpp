/*
 * Moves the accent colours of text levels to lighter or darker shades after a page's theme colours
 * change, so that text which stood out before still does. The constructor records the scheme
 * colours and the ground of the master and each of its layouts, so the object has to exist before
 * the change and the pages have to outlive it. keepReadable then looks at the same pages again and
 * measures an accent against the old record and the new one to choose what replaces it.
 */
#include "zenpando/theme/colour/accent_texts.h"

#include "zenpando/theme/colour/engine/colordata.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/textlevels.h"
#include "host/drawing/elements.h"

#include <algorithm>

using drawing::Color;
using drawing::ColorTransform;
using drawing::Fill;
using drawing::FillType;

namespace theme_color
{

namespace
{

// A correction stands behind the colour's own shade, so that it can be told from it and taken back. That of a colour
// without a shade becomes its shade.
Color corrected(Color color, int percent)
{
    // For 20 percent this gives a modulation of 80 percent and an offset of 20, which is lighter;
    // for -20 the modulation stands alone, which is darker.
    const int amount = drawing::whole / 100 * std::abs(percent);
    color.addTransform(ColorTransform::LuminanceModulate, drawing::whole - amount);
    if (percent > 0)
        color.addTransform(ColorTransform::LuminanceOffset, amount);
    return color;
}

Color withoutCorrection(const Color& color)
{
    QVector<ColorTransform> parts = color.transforms();
    // Two modulations mean that a correction follows the own shade: of 75 percent, 80 percent and
    // an offset of 20, only the 75 percent stays. A single one can't be told from an own shade and
    // is kept.
    if (std::ranges::count(parts, ColorTransform::LuminanceModulate, &ColorTransform::kind) < 2)
        return color;
    if (parts.last().kind == ColorTransform::LuminanceOffset)
        parts.removeLast();
    if (parts.last().kind != ColorTransform::LuminanceModulate)
        return color;
    parts.removeLast();
    Color own = color.base();
    for (const ColorTransform& part : parts)
        own.addTransform(part.kind, part.value);
    return own;
}

} // namespace

Fill groundOf(SlideBase& page)
{
    const Shape* background = page.background().item(1);
    return background ? background->fill() : Fill();
}

AccentTexts::Look::Look(SlideBase& shown)
    : page(&shown)
    , colors(shown.themeAgent().interpreter())
{
    const Fill fill = groundOf(shown);
    if (fill.kind() == FillType::Gradient)
        for (const drawing::GradientStop& stop : fill.stops())
            ground.push_back(stop.color.toRgb(colors));
    // From here on the ground has at least one colour, even for a gradient without stops.
    // contrastOf relies on that when it takes the front.
    if (ground.empty()) // pages with a picture have a background colour that is as light or dark
        ground.push_back((fill.kind() == FillType::Solid ? fill.color() : Color(Color::Background1)).toRgb(colors));
}

float AccentTexts::Look::contrastOf(const Color& color) const
{
    const QRgb shown = color.toRgb(colors);
    float lowest = drawing::contrast(shown, ground.front());
    for (const QRgb part : ground)
        lowest = std::min(lowest, drawing::contrast(shown, part));
    return lowest;
}

Color AccentTexts::Look::readable(const Color& color, float former) const
{
    constexpr float share = 0.7f;
    // A former contrast of 5 asks for 3.5 now, unless one of the two limits moves that.
    const float clear = std::clamp(share * former, drawing::visibleContrast, drawing::readableContrast);
    const Color own = withoutCorrection(color);
    if (contrastOf(own) >= clear)
        return own;
    constexpr int step = 5;
    // All steps up to 95 percent are tried for the contrast of text before visibleContrast will
    // do. Small steps come first, and darker before lighter, so the shade found is the one with
    // the least correction.
    for (const float wanted : {minimumContrast(FillPart::Text), drawing::visibleContrast})
        for (int percent = step; percent < 100; percent += step)
            for (const Color& shade : {corrected(own, -percent), corrected(own, percent)})
                if (contrastOf(shade) >= wanted)
                    return shade;
    Color plain(Color::Text1);
    plain.setTransparency(color.transparency());
    return plain;
}

AccentTexts::AccentTexts(_Master& master)
{
    m_before.emplace_back(master);
    for (CustomLayout* layout : master.layouts())
        m_before.emplace_back(*layout);
}

HRESULT AccentTexts::keepReadable() const
{
    for (const Look& before : m_before) {
        // The same scheme colour gives its old RGB value through before and its new one through
        // now.
        const Look now(*before.page);
        const HRESULT code = changeTextLevelColors(*before.page, [&](const Color& color) {
            // What can't be read on the page's ground lies on something else.
            const float former = isAccent(themeIndexOf(color)) ? before.contrastOf(color) : 0;
            return former >= drawing::visibleContrast ? now.readable(color, former) : color;
        });
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace theme_color
