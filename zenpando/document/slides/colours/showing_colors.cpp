/*
 * Finds theme colours by trial: shades are tried in a fixed order, turned into RGB through the
 * reader's theme and measured against a ground or against the words they bear. Most results are
 * returned for the caller to apply; setLineFill is what writes to a shape. An empty optional means
 * that no colour is offered, which in paleColor and bearingColor can also mean that the present
 * one will do. The functions share no state and need no order of calls, but bearingColor turns to
 * paleColor where darkening would give an alarming red.
 */
#include "zenpando/document/slides/colours/showing_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>
#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::visible
{

bool isAccent(const Color& color)
{
    return color.getScheme() >= Color::Accent1 && color.getScheme() <= Color::Accent6;
}

bool isForCards(const Color& color)
{
    return color.getScheme() == Color::Background2;
}

// Compares the shade with its base. If halving the lightness keeps the saturation, 0xEEF2FF with
// 17 between its channels becomes a blue with about 246, far over the 96. Dark bases are left out,
// since a navy was no white to begin with.
bool isBlueGrey(const Fill& fill, const ShapeReader& reader)
{
    constexpr int strong = 96, faint = 24; // between the channels
    const auto chroma = [&](const Color& color) { return chromaOf(color.toRgb(reader.theme())); };
    const Color color = fill.color();
    return fill.kind() == FillType::Solid && color.isScheme() && color.brightness() < 0 && chroma(color) > strong &&
           chroma(color.base()) < faint && !reader.isDark(color.base());
}

Color asGrey(Color shade, const ShapeReader& reader)
{
    constexpr int loud = 64, quiet = 40; // between the channels
    // Scales the saturation so that about 40 remain between the channels: a shade with 160 keeps a
    // quarter of it. Up to 64 nothing changes.
    if (const int chroma = chromaOf(shade.toRgb(reader.theme())); chroma > loud)
        shade.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * quiet);
    return shade;
}

std::optional<Color> colorThatShows(bool isColored, const Ground& ground, const ShapeReader& reader, float former,
                                    float needed, bool wasLighter)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())); };
    // Takes the first accent in the theme's order that is clear enough, not the nearest to the
    // former contrast; former and wasLighter count for plain colours alone.
    if (isColored) {
        for (const auto accent :
             {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6})
            if (contrast(Color(accent)) >= needed)
                return Color(accent);
        return {};
    }
    std::optional<Color> nearest;
    std::pair<bool, float> least;
    for (const auto plain : {Color::Text1, Color::Background1})
        for (const double brightness : {0.0, 0.35, 0.5, -0.25, -0.5}) {
            Color shade(plain);
            shade.setBrightness(brightness);
            // Has to come before the measuring, as less saturation also changes the luminance.
            shade = asGrey(shade, reader);
            const float reached = contrast(shade);
            // The flag is compared first, so a shade that stays lighter beats any that doesn't,
            // however near. The logarithm makes ratios count: for a former contrast of 4, both 2
            // and 8 are equally far. On a tie the earlier shade stays.
            const std::pair distance(wasLighter && !reader.isLighterThan(ground, shade),
                                     std::abs(std::log(reached / former)));
            // The check for nearest is needed for the first hit, because least starts at false and
            // 0, which no distance can undercut.
            if (reached >= needed && (!nearest || distance < least)) {
                nearest = shade;
                least = distance;
            }
        }
    return nearest;
}

std::optional<Color> greyThatShows(const Color& own, const Ground& ground, const ShapeReader& reader, float needed)
{
    constexpr double step = 0.05, most = 0.25; // white would be dull
    if (own.isScheme() || isColored(own.toRgb(reader.theme())))
        return {};
    // Widens the change step by step and tries darker before lighter, so the grey moves no further
    // than it must. Brightness is set anew on the own colour and doesn't add up.
    for (double change = step; change <= most; change += step)
        for (const double brightness : {-change, change}) {
            Color shade = own;
            shade.setBrightness(brightness);
            if (contrastOn(ground, shade.toRgb(reader.theme())) >= needed)
                return shade;
        }
    return {};
}

// Changes the hue but keeps the transparency of each colour it replaces, so a see-through fill
// stays see-through.
Fill recolored(const Fill& fill, const Color& color)
{
    return withColors(fill, [&](const Color& own) {
        Color other = color;
        other.setTransparency(own.transparency());
        return other;
    });
}

Color colorThatHides(const Ground& ground, const ShapeReader& reader)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())); };
    const Color plain =
        std::ranges::min({Color(Color::Background1), Color(Color::Background2), Color(Color::Text1)}, {}, contrast);
    if (contrast(plain) < unseen)
        return plain;
    // Takes the colour of middle luminance, one that is really in the ground and no mixture.
    // Sorting needs a copy, as the ground is the caller's; it must hold at least one colour.
    Ground lightToDark = ground; // a line may cross its middle
    const auto middle = lightToDark.begin() + long(ground.size() / 2);
    std::ranges::nth_element(lightToDark, middle, {}, drawing::relativeLuminance);
    return Color::fromRgb(*middle);
}

Fill faintFill(const Fill& fill, const Color& plain, const Ground& ground, const ShapeReader& reader, float wanted)
{
    const double direction = reader.isDark(plain) ? 1 : -1;
    const Color other(plain.getScheme() == Color::Text1 ? Color::Background1 : Color::Text1);
    Fill result = fill;
    // Leaves its latest attempt in result, whether or not it was enough. If every step fails, the
    // caller gets the last one, the contrasting colour at its full strength.
    const auto isFound = [&](Color shade, double brightness) {
        shade.setBrightness(brightness);
        result = recolored(fill, shade);
        return contrastOf(result, ground, reader.theme()) >= wanted;
    };
    for (const double brightness : {0.03, 0.05, 0.08, 0.12, 0.16, 0.2, 0.25})
        if (isFound(plain, direction * brightness))
            return result;
    for (const double brightness : {0.6, 0.45, 0.3, 0.15, 0.0}) // where little of it is seen at all
        if (isFound(other, -direction * brightness))
            return result;
    return result;
}

void setLineFill(Shape& shape, const Fill& fill)
{
    drawing::Outline line = shape.line();
    line.setFill(fill);
    shape.setLine(line);
}

std::optional<Color> paleColor(const Color& color, float needed, const ShapeReader& reader)
{
    constexpr double step = 0.05, lightest = 0.8;
    const QRgb dark = std::ranges::min(Color(Color::Text1).toRgb(reader.theme()),
                                       Color(Color::Background1).toRgb(reader.theme()), {}, drawing::relativeLuminance);
    const auto contrast = [&](const Color& one) {
        return drawing::contrast(one.toRgb(reader.theme()) | 0xFF000000, dark);
    };
    if (contrast(color) >= needed)
        return {};
    // Starts from 0 where the colour was darkened, so -0.4 goes straight to 0.05. The result is
    // returned even if the lightest step falls short of what is needed.
    Color result = color;
    for (double brightness = std::max(0.0, color.brightness()); contrast(result) < needed && brightness < lightest;)
        result.setBrightness(brightness += step);
    return result;
}

// Both conditions count: 0xFFB83227, with a saturation of about 0.65 and 5 degrees from red, is
// alarming; an equally strong orange at 30 degrees isn't.
bool isAlarming(QRgb color)
{
    constexpr double saturated = 0.6;
    return QColor(color).hslSaturationF() > saturated && hueDistance(color, 0xFFFF0000) <= 15;
}

std::optional<Color> bearingColor(const Color& color, const Look& before, float needed, const ShapeReader& reader)
{
    constexpr double step = 0.05, darkest = -0.4;
    constexpr float enoughInDesigns = 2.5f;
    const QRgb light =
        std::ranges::max(Color(Color::Text1).toRgb(reader.theme()), Color(Color::Background1).toRgb(reader.theme()), {},
                         drawing::relativeLuminance);
    const auto contrast = [&](const Color& one) {
        return drawing::contrast(one.toRgb(reader.theme()) | 0xFF000000, light);
    };
    const bool isAsInDesigns = before.isOfTheme && contrast(color) >= enoughInDesigns;
    // Decides whether to act at all. With 3 needed, a former theme colour is left alone from 2.5
    // on, or from less if it had less against white before. Once darkening begins, it goes on to
    // the full 3. The former look must have a colour.
    const float enough = before.isOfTheme && needed < drawing::readableContrast ? enoughInDesigns : needed;
    if (contrast(color) >= std::min(enough, drawing::contrast(*before.color, 0xFFFFFFFF)))
        return {};
    Color result = color;
    for (double brightness = color.brightness(); contrast(result) < needed && brightness > darkest;) {
        // Begins again from the given colour, so that a tint already quietened isn't quietened a
        // second time.
        result = color;
        result.setBrightness(brightness -= step);
        if (isAsInDesigns) // a lavender would turn neon
            result = quietTint(result, color.toRgb(reader.theme()), reader.theme());
    }
    if (isAlarming(result.toRgb(reader.theme())) && !isAlarming(*before.color))
        return paleColor(color, needed, reader); // the words will be dark
    return contrast(result) >= needed ? std::optional(result) : std::nullopt;
}

} // namespace BEAUTIFYDOCUMENT::visible
