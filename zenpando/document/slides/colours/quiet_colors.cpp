/*
 * Tones down a new colour where the former one was quiet, and darkens it where white letters could
 * be read on the former one and no longer can. Loudness is measured as chroma, the distance
 * between the channels, and the limits are set relative to the former colour. quietColor makes the
 * choice and hands pale areas to asLightAs and quietTint; without a need for change it returns
 * nothing. keepGroundQuiet applies it to a page's own solid ground and notes what the ground had
 * before.
 */
#include "zenpando/document/slides/colours/quiet_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

bool isLargeArea(const Shape& shape)
{
    constexpr double smallest = 0.06; // of the page
    return visible::shareOfPage(shape) >= smallest;
}

static constexpr int louderTint = 24; // between the channels, and not to be noticed

// A pale green panel on a light page, which would become a strong or a vivid one.
static bool losesPaleness(QRgb present, QRgb former, const Color::InterpretingDelegation& theme)
{
    // The green 0xFFC3D69B has a contrast of about 1.57 from white and counts as pale. It loses
    // that above 1.3 times as much, about 2.04, or when the new colour is louder at a glance.
    constexpr float pale = 1.8f, darker = 1.3f; // from white
    const auto toWhite = [](QRgb rgb) { return drawing::contrast(rgb | 0xFF000000, 0xFFFFFFFF); };
    return toWhite(former) <= pale && !takesLightWords(Color(Color::Background1).toRgb(theme) | 0xFF000000) &&
           (toWhite(present) > darker * toWhite(former) || isLouderGround(present, former));
}

std::optional<Color> quietColor(const Color& color, QRgb former, const Color::InterpretingDelegation& theme, int louder)
{
    constexpr int quiet = 80; // between the channels
    constexpr double darker = 0.05, greyer = 0.85, darkest = -0.7;
    constexpr int mostSteps = 30;
    constexpr float enoughForLetters = 5; // which are often not quite white
    const auto toWhite = [](QRgb rgb) { return drawing::contrast(rgb | 0xFF000000, 0xFFFFFFFF); };
    const QRgb present = color.toRgb(theme);
    // Comes before the other checks, since a pale area is to be a light tint and not a darker
    // shade. The tint starts from the base colour, without the brightness that the present one
    // has.
    if (isColored(present) && isColored(former) && chromaOf(former) < quiet && losesPaleness(present, former, theme))
        return quietTint(asLightAs(former, color.base(), theme), former, theme);
    // With the usual 48, a former chroma of 40 lets 112 pass, while 113 is loud and is brought
    // down to 88 or less. The gap keeps small differences from being touched.
    const bool isLoud = chromaOf(former) < quiet && chromaOf(present) > chromaOf(former) + louder + louder / 2;
    const bool boreWhite = toWhite(former) >= drawing::visibleContrast;
    if (!isColored(present) || (!isLoud && (!boreWhite || toWhite(present) >= drawing::visibleContrast)))
        return {};
    constexpr float darkTone = 0.1f; // of luminance
    const auto isDark = [](QRgb rgb) { return drawing::relativeLuminance(rgb) < darkTone; };
    // Only on a light page, and only if the theme's second dark colour is really dark; otherwise
    // the steps below have to do.
    if (const Color dark(Color::Dark2);
        isLoud && isDark(former) && isDark(dark.toRgb(theme)) && !isDark(Color(Color::Background1).toRgb(theme))) {
        Color plain = dark; // a dull accent would be mud
        plain.setTransparency(color.transparency());
        return plain;
    }
    // A darker shade of a coral would be a glaring red.
    const int mostChroma = isLoud ? chromaOf(former) + louder : std::max(chromaOf(former), chromaOf(present));
    Color result = color;
    double saturation = 1, brightness = color.brightness();
    // One change per step, the chroma first, as a darker shade can have more of it and is then
    // dulled again. The factor runs on: 0.85, then 0.7225. Once white letters need help the aim is
    // 5, unless the brightness has reached its end.
    for (int step = 0; step < mostSteps; ++step) {
        const QRgb now = result.toRgb(theme);
        if (chromaOf(now) > mostChroma) {
            saturation *= greyer;
            result.setTransform(drawing::ColorTransform::SaturationModulate, int(drawing::whole * saturation));
        } else if (boreWhite && toWhite(now) < enoughForLetters && brightness > darkest) {
            brightness -= darker;
            result.setBrightness(brightness);
        } else {
            break;
        }
    }
    return result;
}

Color quietTint(Color tint, QRgb former, const Color::InterpretingDelegation& theme)
{
    // A tint of chroma 120 for a ground of 59 may have 83, so about 69 percent of its saturation
    // stays. The limit is at least 24, so chroma is never zero where it divides.
    const int chroma = chromaOf(tint.toRgb(theme)), most = chromaOf(former) + louderTint;
    if (chroma > most)
        tint.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * most);
    return tint;
}

Color asLightAs(QRgb former, Color accent, const Color::InterpretingDelegation& theme)
{
    const double own = QColor(accent.toRgb(theme)).lightnessF(), wanted = QColor(former).lightnessF();
    // From a lightness of 0.5 to 0.75 the brightness is 0.5, half of the way to white. An accent
    // that is light enough already stays, which also keeps the divisor above zero.
    if (own < wanted)
        accent.setBrightness((wanted - own) / (1 - own));
    return accent;
}

bool isLouderGround(QRgb present, QRgb former)
{
    return chromaOf(present) > chromaOf(former) + louderTint + louderTint / 2;
}

HRESULT keepGroundQuiet(SlideBase& slide, const std::optional<QRgb>& former)
{
    constexpr int hardlyLouder = 16;
    Shape* page = slide.kind() == PageKind::Master || slide.followMasterBackground() == TriTrue
                      ? nullptr
                      : slide.background().item(1);
    if (!page || !former || page->fill().kind() != FillType::Solid)
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto bearsWhite = [](QRgb rgb) {
        return drawing::contrast(rgb | 0xFF000000, 0xFFFFFFFF) >= drawing::visibleContrast;
    };
    const Color present = page->fill().color();
    // Where the ground has passed from bearing white letters to not bearing them, or the other
    // way, it stays as it is.
    const std::optional<Color> quiet = bearsWhite(*former) == bearsWhite(present.toRgb(theme))
                                           ? quietColor(present, *former, theme, hardlyLouder)
                                           : std::nullopt;
    if (!quiet)
        return S_OK;
    // Must be made before setFill, or it would hold the quiet colour as the former one. It is
    // noted only if the fill could be set.
    const OwnColors own(*page);
    const HRESULT code = page->setFill(Fill::solid(*quiet));
    return failed(code) ? code : own.note();
}

} // namespace BEAUTIFYDOCUMENT
