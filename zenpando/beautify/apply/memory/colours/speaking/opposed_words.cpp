/*
 * Finds words whose red and green tell good from bad. The constructor gathers the strong colours
 * of the slide's words and decides once whether they are opposed. `of` then gives the coloured
 * words of one thing if that holds, or if the things like it are opposed among themselves. Both
 * ways go through `colorOf`, which leaves out what merely dresses the deck.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/opposed_words.h"

#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/document/base/color_contrast.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using colored::Tone;

namespace
{

// Whatever its shade, which `toneOf` minds. An orange warns, too, and a teal is as good as a green. None is another
// hue.
Tone sideOf(QRgb color)
{
    // A grey has the hue -1 and would count as red, so `strongColorOf` has to sort greys out
    // first. The orange C55A11 has the hue 24 and is red here; 66 to 79, between amber and green,
    // is None.
    const int hue = QColor(color).hslHue();
    if (hue <= 30 || hue >= 345)
        return Tone::Red;
    return hue <= 65 ? Tone::Amber : hue >= 80 && hue <= 178 ? Tone::Green : Tone::None;
}

// Amber may stand beside the two, but a single colour of another hue spoils it.
bool areOpposed(const std::vector<QRgb>& colors)
{
    const auto has = [&](Tone tone) { return std::ranges::find(colors, tone, sideOf) != colors.end(); };
    return has(Tone::Red) && has(Tone::Green) && !has(Tone::None);
}

std::optional<QRgb> strongColorOf(const TextRun& run)
{
    constexpr int leastChroma = 56;      // a slate says nothing
    constexpr double nearlyBlack = 0.18; // nor does the darkest navy
    const std::optional<QRgb> color = colored::pickedColorOf(run);
    return color && chromaOf(*color) >= leastChroma && QColor(*color).lightnessF() > nearlyBlack ? color : std::nullopt;
}

} // namespace

OpposedWords::OpposedWords(const std::vector<Thing>& things, const colored::Dress& dress)
    : m_things(things)
    , m_dress(dress)
{
    std::vector<QRgb> colors;
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words)
            if (const std::optional<QRgb> color = colorOf(thing, run))
                colors.push_back(*color);
    m_areOpposed = areOpposed(colors);
}

// The colours of the deck's headings only dress them, unless equal ones have others.
std::optional<QRgb> OpposedWords::colorOf(const Thing& thing, const TextRun& run) const
{
    const std::optional<QRgb> color = strongColorOf(run);
    // Reads `color` unchecked, so it may run only after `color` has been tested, as in `isMeant`.
    const auto hasOther = [&](const TextRun& other) {
        const std::optional<QRgb> its = strongColorOf(other);
        return its && sideOf(*its) != sideOf(*color);
    };
    const bool isOfDeck = color && (m_dress.isMain(*color) || m_dress.hasWordsIn(*color));
    const bool isMeant = color && (!isOfDeck || std::ranges::any_of(m_things, [&](const Thing& one) {
                             return one.isLike(thing) && std::ranges::any_of(one.words, hasOther);
                         }));
    return isMeant ? color : std::nullopt;
}

bool OpposedWords::areOpposedIn(const Thing& thing) const
{
    // A thing of a table gathers nothing here, and without colours nothing is opposed.
    std::vector<QRgb> colors;
    for (const Thing& one : m_things)
        if (!thing.isOfTable() && one.isLike(thing))
            for (const TextRun& run : one.words)
                if (const std::optional<QRgb> color = colorOf(one, run))
                    colors.push_back(*color);
    // For a few like texts the wide ranges of `sideOf` are not enough: a second judgement of each
    // colour has to agree.
    const auto isPure = [](QRgb color) { return colored::toneOfOpposite(color) == sideOf(color); };
    return areOpposed(colors) && std::ranges::all_of(colors, isPure);
}

TextRuns OpposedWords::of(const Thing& thing) const
{
    TextRuns words;
    std::ranges::copy_if(thing.words, std::back_inserter(words),
                         [&](const TextRun& run) { return colorOf(thing, run).has_value(); });
    return words.empty() || m_areOpposed || areOpposedIn(thing) ? words : TextRuns();
}
