/*
 * Finds a colour that can be read on a given ground and stays as close as possible to the one the
 * text had. neededContrast sets the bar for a run, and readableColor looks for a colour to meet
 * it. It tries shades of the own colour first, then a dark shade of a strong one, then the theme's
 * plain pair, and at last the accents. Nothing is kept between calls; all depends on the
 * arguments.
 */
#include "zenpando/document/slides/readable/readable_shades.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <QColor>

#include <algorithm>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

// Of a pale colour for headings on a dark page, which takes a darker one on a light page than others need.
constexpr double darkest = -0.6;

// A cream is for plain texts.
bool isPaleAccent(const Color& color, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 64;
    return !isForPlainTexts(color) && chromaOf(color.toRgb(theme)) >= leastChroma;
}

// Lets readableShade work on an accent too dull for isColored. The range check relies on the six
// accents following each other in the enum.
bool isFaintAccent(const Color& color, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 24;
    return color.getScheme() >= Color::Accent1 && color.getScheme() <= Color::Accent6 &&
           chromaOf(color.toRgb(theme)) >= leastChroma;
}

// A pale red is a pink, which warns of nothing, and a dark orange a brown. Where somebody has picked them they are as
// pure as they can be, and go no further than they must.
std::optional<Color> pureShade(const Color& own, bool isLighter, const drawing::SchemeColorInterpreter& theme,
                               const std::function<bool(QRgb)>& isReadable)
{
    constexpr int firstRed = 345, lastRed = 15, lastOrange = 45; // degrees
    constexpr int leastChroma = 96;                              // of 255
    constexpr double step = 0.05, most = 0.6;
    const QColor color(own.toRgb(theme));
    const int hue = color.hslHue();
    // Red lies across 0 degrees, so its two ends are joined by "or", while orange is a plain range
    // from 16 to 45. A grey has hue -1 in Qt and would pass as red, but the chroma check below
    // turns it away.
    const bool isMeant = isLighter ? hue >= firstRed || hue <= lastRed : hue > lastRed && hue <= lastOrange;
    if (own.isScheme() || !isMeant || chromaOf(color.rgb()) < leastChroma)
        return {};
    const double saturation = QColor(own.base().toRgb(theme)).hslSaturationF();
    // The smallest change comes first, so the first shade that reads is also the nearest to the
    // own colour.
    for (double change = step; change <= most; change += step) {
        Color shade = shadeOf(own, isLighter ? change : -change);
        // Dividing by the base's saturation brings it up to full: at 0.5 the factor is 2, and 0.5
        // times 2 is 1.
        shade.addTransform(drawing::ColorTransform::SaturationModulate, int(drawing::whole / saturation));
        if (isReadable(shade.toRgb(theme)))
            return shade;
    }
    return {};
}

} // namespace

bool isForPlainTexts(const Color& color)
{
    return color.getScheme() == Color::Text1 || color.getScheme() == Color::Background1;
}

// The arguments can't be swapped: the ground must be strongly coloured, while the text need only
// count as coloured.
bool isTintOf(QRgb below, QRgb color)
{
    constexpr int sameHue = 25, nearBlue = 45;  // degrees
    constexpr int strong = 96, strongBlue = 48; // of 255; a brown is none, but a navy is blue
    const bool isBlue = hueDistance(below, 0xFF0000FF) < nearBlue;
    return isColored(color) && chromaOf(below) >= (isBlue ? strongBlue : strong) && hueDistance(color, below) < sameHue;
}

float neededContrast(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb own = seen.run.fill.color().toRgb(theme) | 0xFF000000;
    // White on a blue card counts: white is lighter and, having no colour, is never a tint of the
    // blue.
    const auto isColoredBehindLight = [&](QRgb below) {
        return isColored(below) && drawing::relativeLuminance(below) < drawing::relativeLuminance(own) &&
               !isTintOf(below, own);
    };
    const bool keepsColor =
        seen.run.fill.kind() == FillType::Gradient ||
        (isColored(own) && !isForPlainTexts(seen.run.fill.color()) && !isColored(middleOf(seen.ground))) ||
        std::ranges::any_of(seen.ground, isColoredBehindLight);
    // Small text gets the stricter limit whatever its colours; keepsColor matters for large text
    // alone.
    return seen.run.isLarge && keepsColor ? drawing::visibleContrast : drawing::readableContrast;
}

Color shadeOf(const Color& color, double brightness)
{
    // Brightness is set on the base, so shading a shade again replaces the first change instead of
    // adding to it.
    Color shade = color.base();
    shade.setBrightness(brightness);
    return shade;
}

std::optional<Color> readableShade(const Color& own, const std::vector<QRgb>& ground,
                                   const drawing::SchemeColorInterpreter& theme, float needed,
                                   const std::function<bool(QRgb)>& isMeant)
{
    if (isForPlainTexts(own) || (!isColored(own.toRgb(theme)) && !isFaintAccent(own, theme)))
        return {};
    std::optional<Color> nearest;
    float least = 0;
    for (const double brightness : brightnesses) {
        const Color shade = shadeOf(own, brightness);
        const float reached = contrastOn(ground, shade.toRgb(theme));
        // Takes the shade that clears the bar by the least, not the strongest: with 4.5 needed and
        // 3.9, 5.2 and 8.1 reached, 5.2 wins. On a tie the earlier brightness stays.
        if (reached >= needed && (!nearest || reached < least) && isMeant(shade.toRgb(theme))) {
            nearest = shade;
            least = reached;
        }
    }
    const auto isReadable = [&](QRgb shade) {
        return contrastOn(ground, shade) >= std::max(needed, drawing::visibleContrast) && isMeant(shade);
    };
    // A brightness of 0 means the base colour already reads, so there is nothing to purify.
    // Otherwise its sign tells pureShade which way to go, and the shade found here remains the
    // fallback.
    if (nearest && nearest->brightness() != 0)
        if (const std::optional<Color> pure = pureShade(own, nearest->brightness() > 0, theme, isReadable))
            return pure;
    return nearest;
}

Color readableColor(const Color& own, const std::vector<QRgb>& ground, const drawing::SchemeColorInterpreter& theme,
                    float needed)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(theme)); };
    if (const std::optional<Color> shade = readableShade(own, ground, theme, needed))
        return *shade;
    if (const Color dark = shadeOf(own, darkest); isPaleAccent(own, theme) && contrast(dark) >= needed)
        return dark;
    std::vector<Color> choice{Color(Color::Text1), Color(Color::Background1)};
    // On equal contrast Text1 wins, since max returns the first of equals.
    const Color plain = std::ranges::max(choice, {}, contrast);
    // The plain colour need only reach visibleContrast, not the needed value, before accents are
    // considered.
    if (contrast(plain) >= drawing::visibleContrast)
        return plain;
    for (const auto accent :
         {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6})
        for (const double brightness : brightnesses)
            choice.push_back(shadeOf(Color(accent), brightness));
    // The plain pair is still among the choices, so the result is never worse than plain, but it
    // may fall short of what was needed.
    return std::ranges::max(choice, {}, contrast);
}

} // namespace BEAUTIFYDOCUMENT::readable
