#include "zenpando/beautify/apply/memory/colours/speaking/speaking_words.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <QColor>
#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using colored::Things;

namespace
{

// Thanks in one word are none.
bool isAppeal(const QString& text)
{
    const QString words = text.trimmed();
    return words.endsWith(u'!') && words.contains(u' ');
}

// Chinese has no gaps between its words, which mostly have two letters.
bool hasWords(const QString& text, int fewest)
{
    const auto chinese = std::ranges::count_if(text, [](QChar one) { return one.script() == QChar::Script_Han; });
    return text.count(u' ') + 1 + chinese / 2 >= fewest;
}

// A whole one, not what is only stressed in it.
bool isSentence(const QString& text)
{
    constexpr int fewestWords = 4;
    const QString words = text.trimmed();
    return (words.endsWith(u'.') || words.endsWith(u'。')) && hasWords(words, fewestWords);
}

bool isYellow(QRgb color)
{
    constexpr int first = 40, last = 66; // degrees
    constexpr int strong = 100;          // of 255
    const int hue = QColor(color).hslHue();
    return hue >= first && hue <= last && chromaOf(color) >= strong;
}

} // namespace

TextRuns wordmarkIn(const Thing& thing)
{
    constexpr int longest = 30; // letters
    const auto isPicked = [](const TextRun& run) { return colored::pickedColorOf(run).has_value(); };
    const auto goesOn = [&](const TextRun& one, const TextRun& next) {
        const int end = one.start + one.length;
        return next.start == end && thing.text.at(end - 1).isLetter() && thing.text.at(end).isLetter() &&
               colored::hasOtherHue(*colored::pickedColorOf(one), *colored::pickedColorOf(next));
    };
    const bool isOne = thing.text.trimmed().size() <= longest && std::ranges::all_of(thing.words, isPicked) &&
                       std::ranges::adjacent_find(thing.words, goesOn) != thing.words.end();
    return isOne ? thing.words : TextRuns();
}

SpeakingWords::SpeakingWords(const std::vector<Thing>& things, const colored::Dress& dress, const NamedColors& named,
                             const std::vector<QRgb>& marks, bool areOnDark)
    : m_things(things)
    , m_dress(dress)
    , m_named(named)
    , m_marks(marks)
    , m_areOnDark(areOnDark)
{
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words)
            if (!colored::pickedColorOf(run))
                m_largest = std::max(m_largest, run.size);
    int letters = 0, coloured = 0;
    for (const Thing& thing : things)
        for (const TextRun& run : thing.words) {
            letters += run.length;
            const std::optional<QRgb> color = colorOf(run);
            if (!color)
                continue;
            coloured += run.length;
            if (named.has(*color) || named.isWritten(*color) || isOwn(thing, *color) ||
                (doesWarn(thing, run, *color) && !dress.has(*color)))
                m_colors.push_back(*color);
        }
    m_areFew = 2 * coloured < letters;
}

std::optional<QRgb> SpeakingWords::colorOf(const TextRun& run) const
{
    const std::optional<QRgb> color = colored::pickedColorOf(run);
    return color && (!m_dress.hasWordsIn(*color) || m_named.isWritten(*color)) ? color : std::nullopt;
}

// Picked by hand, and none in which the deck is dressed.
bool SpeakingWords::isOwn(const Thing& thing, QRgb color) const
{
    return m_dress.isKnown() && !thing.hasAccents && !m_dress.has(color) && !m_dress.isMain(color);
}

// Numbers or headings, each in its own colour. The odd one among equal ones is none.
bool SpeakingWords::isOneOfRow(const Thing& thing, QRgb color) const
{
    std::vector<QRgb> others;
    for (const Thing& other : m_things)
        if (const std::optional<QRgb> its =
                other.words.empty() ? std::nullopt : colored::pickedColorOf(other.words.front());
            its && other.isLike(thing) && hueDistance(*its, color) >= colored::otherHue)
            others.push_back(*its);
    return !others.empty() && (others.size() == 1 || std::ranges::count(others, others.front()) != std::ssize(others));
}

// The only coloured one among plain points or texts that are like it.
bool SpeakingWords::isOneAmongPlain(const Thing& thing, const TextRun& run) const
{
    constexpr ptrdiff_t fewest = 2; // plain ones
    const auto isPlain = [&](const TextRun& other) { return !colored::pickedColorOf(other) && other.size >= run.size; };
    const auto arePlain = [&](const Thing& other) { return std::ranges::all_of(other.words, isPlain); };
    const QStringList points = thing.text.split(u'\r', Qt::SkipEmptyParts);
    if (points.size() > fewest)
        return points.contains(thing.text.mid(run.start, run.length).remove(u'\r')) &&
               std::ranges::count_if(thing.words, isPlain) + 1 == std::ssize(thing.words);
    Things equal;
    for (const Thing& other : m_things)
        if (&other != &thing && !other.isOfTable() && !other.words.empty() && other.isLike(thing))
            equal.push_back(&other);
    return points.size() == 1 && std::ssize(equal) >= fewest &&
           std::ranges::all_of(equal, [&](const Thing* other) { return arePlain(*other); });
}

// From a deck in another hue, or in none. There a yellow on a dark page is as striking as a red on a light one, unless
// something is filled with it: such words go with that.
bool SpeakingWords::standsOut(QRgb color) const
{
    if (m_dress.isKnown())
        return colored::isReddish(color) && m_dress.isOfOtherHue(color);
    const auto isFilledWithIt = [&](const Thing& thing) {
        return thing.fill && differenceBetween(thing.fill->color, color) <= colored::same;
    };
    return !m_dress.isMain(color) && (colored::isReddish(color) || (m_areOnDark && isYellow(color))) &&
           std::ranges::none_of(m_things, isFilledWithIt);
}

// Where a deck is dressed in red, its sentences and notes may be, and where it has no other colour all is. Headings are
// larger than what stands below them.
bool SpeakingWords::doesWarn(const Thing& thing, const TextRun& run, QRgb color) const
{
    constexpr int sameHue = 20;    // degrees; an orange is no red
    constexpr int fewestWords = 6; // of a note
    if (m_dress.isAllIn(color))
        return false;
    if (standsOut(color) && !isOneOfRow(thing, color))
        return true;
    const QString text = thing.text.mid(run.start, run.length);
    const bool isNote = text.trimmed() == thing.text.trimmed() && hasWords(text, fewestWords) && run.size <= m_largest;
    if (colored::toneOfOpposite(color) == colored::Tone::Red && !m_dress.writesInHueOf(color, sameHue) &&
        isOneAmongPlain(thing, run))
        return true;
    return colored::toneOf(color) == colored::Tone::Red && !m_dress.isMain(color) &&
           (thing.isOfTable() || (colored::isFigure(text) && !(thing.hasAccents && isOneOfRow(thing, color))) ||
            isAppeal(text) || ((isNote || isSentence(text)) && !m_dress.writesInHueOf(color, sameHue)));
}

TextRuns SpeakingWords::of(const Thing& thing) const
{
    constexpr int alike = 10; // degrees
    if (!m_areFew)
        return {};
    TextRuns words;
    bool isKey = false;
    for (const TextRun& run : thing.words)
        if (const std::optional<QRgb> color = colorOf(run)) {
            isKey = isKey || (!thing.hasAccents && !words.empty() &&
                              hueDistance(words.front().fill.color().toRgb(), *color) >= colored::otherHue);
            words.push_back(run);
        }
    if (!isKey)
        std::erase_if(words, [&](const TextRun& run) {
            const QRgb color = run.fill.color().toRgb() | 0xFF000000;
            return std::ranges::find(m_colors, color) == m_colors.end() && !doesWarn(thing, run, color) &&
                   std::ranges::none_of(m_marks, [&](QRgb mark) { return hueDistance(mark, color) <= alike; });
        });
    return words;
}

bool SpeakingWords::has(QRgb color) const
{
    constexpr int sameHue = 8; // degrees
    return m_areFew && isColored(color) && !colored::isPale(color) && !m_dress.has(color) &&
           std::ranges::any_of(m_colors, [&](QRgb one) { return hueDistance(one, color) <= sameHue; });
}
