/*
 * Finds the runs of text whose colours say something. The constructor goes once over all things,
 * collects the colours that are named or that warn, and measures how much of the text is coloured
 * at all. Then of() answers for one thing from these results and from the marks, and gives nothing
 * where colour is too common to stand out.
 */
#include "zenpando/beautify/apply/memory/colours/speaking_words.h"

#include "zenpando/beautify/apply/memory/colours/named_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/shared_colors.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

// Thanks in one word are none.
bool isAppeal(const QString& text)
{
    const QString words = text.trimmed();
    return words.endsWith(u'!') && words.contains(u' ');
}

// A whole one, not what is only stressed in it.
bool isSentence(const QString& text)
{
    constexpr int fewestWords = 4;
    const QString words = text.trimmed();
    // Four words have three spaces between them: "Do not open it." is a sentence, "Keep it
    // closed." with two is none.
    return words.endsWith(u'.') && words.count(u' ') >= fewestWords - 1;
}

// Where a deck is dressed in red, its sentences may be.
bool doesWarn(const Thing& thing, const TextRun& run, QRgb color, const colored::Dress& dress)
{
    constexpr int sameHue = 20; // degrees; an orange is no red
    const QString text = thing.text.mid(run.start, run.length);
    return colored::toneOf(color) == colored::Tone::Red &&
           (thing.isOfTable() || colored::isFigure(text) || isAppeal(text) ||
            (isSentence(text) && !dress.hasHueOf(color, sameHue)));
}

std::optional<QRgb> colorOf(const TextRun& run, const colored::Dress& dress)
{
    const std::optional<QRgb> color = colored::pickedColorOf(run);
    return color && !dress.hasWordsIn(*color) ? color : std::nullopt;
}

} // namespace

SpeakingWords::SpeakingWords(const std::vector<Thing>& things, const colored::Dress& dress, const NamedColors& named,
                             const std::vector<QRgb>& marks)
    : m_dress(dress)
    , m_marks(marks)
{
    int letters = 0, coloured = 0;
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words) {
            letters += run.length;
            const std::optional<QRgb> color = colorOf(run, dress);
            if (!color)
                continue;
            coloured += run.length;
            // A named colour counts even where the deck is dressed in it, one that warns does not.
            if (named.has(*color) || (doesWarn(thing, run, *color, dress) && !dress.has(*color)))
                m_colors.push_back(*color);
        }
    // Of 100 letters 49 may be coloured, but not 50. Without any letters this is false too, so
    // of() gives nothing.
    m_areFew = 2 * coloured < letters;
}

TextRuns SpeakingWords::of(const Thing& thing) const
{
    constexpr int alike = 10; // degrees
    if (!m_areFew)
        return {};
    TextRuns words;
    bool isKey = false;
    for (const TextRun& run : thing.words)
        if (const std::optional<QRgb> color = colorOf(run, m_dress)) {
            // Each run is compared with the first coloured one, not with its neighbour. A second
            // hue makes the colours a key, and then all of them stay, whether they warn or not.
            isKey = isKey ||
                    (!words.empty() && hueDistance(words.front().fill.color().toRgb(), *color) >= colored::otherHue);
            words.push_back(run);
        }
    if (!isKey)
        std::erase_if(words, [&](const TextRun& run) {
            const QRgb color = run.fill.color().toRgb() | 0xFF000000;
            return std::ranges::find(m_colors, color) == m_colors.end() && !doesWarn(thing, run, color, m_dress) &&
                   std::ranges::none_of(m_marks, [&](QRgb mark) { return hueDistance(mark, color) <= alike; });
        });
    return words;
}
