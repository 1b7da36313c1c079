/*
 * Lets black, grey and white texts that used to be fainter than others stay fainter when both have
 * ended up in one colour. keepQuiet compares the former contrasts of such texts, and where one
 * lagged clearly behind, quieterShade moves its ink towards the ground step by step while asGreyAs
 * limits how colourful the shade may get. The new colours are written into the inks after the
 * comparisons are done.
 */
#include "zenpando/document/slides/readable/inks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/readable/readable_shades.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using drawing::Color;

namespace BEAUTIFYDOCUMENT::readable
{

namespace
{

// Half as light as a dark blue is a strong one.
Color asGreyAs(QRgb former, Color shade, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int hint = 16; // of 255
    // A former pure grey still allows a chroma of 16, so a shade with 64 has its saturation cut to
    // a quarter. The division is reached with a chroma above 16, never zero.
    const int most = std::max(hint, chromaOf(former)), chroma = chromaOf(shade.toRgb(theme));
    if (chroma > most)
        shade.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole * most / chroma);
    return shade;
}

// The shade nearest to the ground that can be read and stands out at least so much.
std::optional<Color> quieterShade(const Ink& ink, QRgb former, float wanted,
                                  const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.05, furthest = 0.6;
    const QRgb own = ink.color.toRgb(theme);
    const double direction =
        drawing::relativeLuminance(own) < drawing::relativeLuminance(middleOf(ink.seen->ground)) ? step : -step;
    // Stays empty if even the first step falls below the wanted contrast, and the caller then
    // leaves the ink alone.
    std::optional<Color> quietest;
    for (double change = direction; std::abs(change) <= furthest; change += direction) {
        const Color shade = asGreyAs(former, shadeOf(ink.color, change), theme);
        if (contrastOn(ink.seen->ground, shade.toRgb(theme)) < wanted)
            break;
        quietest = shade;
    }
    return quietest;
}

} // namespace

void keepQuiet(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float quieter = 0.7f;  // of a contrast
    constexpr float comfortable = 7; // to be read without effort
    constexpr float seen = 2;        // what was fainter is hidden, or will come to light
    constexpr float plain = 8;       // a dark grey is hardly muted
    struct Text {                    // black, grey or white until now
        Ink* ink;
        const TextContrasts::Stretch* former;
        QRgb color, ground;
    };
    std::vector<Text> texts;
    for (Ink& ink : inks)
        if (const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
            former && former->color && !isColored(*former->color))
            texts.push_back({&ink, former, ink.color.toRgb(theme), middleOf(ink.seen->ground)});
    struct Change {
        Ink* ink;
        Color color;
    };
    std::vector<Change> changes;
    for (const auto& [ink, former, now, ground] : texts) {
        // Texts left out here still count as neighbours for the others in the loop below.
        if (former->contrast < seen || former->contrast > plain || ink->seen->shape->isPlaceholder() ||
            ink->seen->run.showsLinkColor)
            continue;
        float loudest = 0;
        for (const Text& other : texts)
            if (!other.former->isTitle && isAnotherColor(*other.former->color, *former->color) &&
                !isAnotherColor(other.former->ground, former->ground) && !isAnotherColor(other.ground, ground) &&
                !isAnotherColor(other.color, now))
                loudest = std::max(loudest, other.former->contrast);
        // With no louder neighbour, loudest is 0 and the text is skipped, which also keeps the
        // division below from zero.
        if (former->contrast >= quieter * loudest)
            continue;
        // The former proportion is kept down to a contrast of 7: from 5 beside 15, a present 18
        // would give 6 and is raised to 7.
        const float present = contrastOn(ink->seen->ground, now);
        if (const auto shade =
                quieterShade(*ink, *former->color, std::max(comfortable, present * former->contrast / loudest), theme))
            changes.push_back({ink, *shade});
    }
    for (const auto& [ink, color] : changes) {
        ink->isNew = true;
        ink->color = color;
    }
}

} // namespace BEAUTIFYDOCUMENT::readable
