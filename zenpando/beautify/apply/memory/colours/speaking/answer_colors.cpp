/*
 * Finds a group of like cards in which red and green stand beside steps of one other colour, and
 * puts those colours back after a change. The constructor reads the things as they were and
 * remembers the looks of answers and steps apart. `keep` needs the new fills in place: it brings
 * back the answers first, then reads the slide to decide whether the steps have to follow. The
 * functions for tones sort the cards, and `CalmColors` asks one of them, too.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <QColor>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using colored::Things;
using colored::Tone;

static constexpr int faintest = 10; // chroma, of 255

// Strong colours need a saturation of 0.2 to have a tone at all. Pale ones are spared that test
// and are green from hue 70 on instead of 80, so hue 75 is green in a pale shade and nothing in a
// strong one. Hue 30 is neither red nor amber in either.
Tone colored::toneOfOpposite(QRgb color)
{
    constexpr double dullest = 0.2;
    const int hue = QColor(color).hslHue(), firstGreen = isPale(color) ? 70 : 80;
    if (!isPale(color) && QColor(color).hslSaturationF() < dullest)
        return Tone::None;
    if (hue <= 18 || hue >= 340)
        return Tone::Red;
    return hue >= 38 && hue <= 58 ? Tone::Amber : hue >= firstGreen && hue <= 165 ? Tone::Green : Tone::None;
}

bool colored::isHintOfGreen(QRgb color)
{
    return isPale(color) && chromaOf(color) >= faintest && toneOfOpposite(color) == Tone::Green;
}

bool colored::isPaleRedOrOrange(QRgb color)
{
    constexpr int lastOrange = 30;
    // Qt gives greys the hue -1, which would pass for red or orange here, so the chroma has to
    // rule them out.
    return isPale(color) && chromaOf(color) >= faintest &&
           (toneOfOpposite(color) == Tone::Red || QColor(color).hslHue() <= lastOrange);
}

Tone colored::toneOfOpposite(const Paint& paint)
{
    return paint.isPicked || isPale(paint.color) ? toneOfOpposite(paint.color) : toneOf(paint.color);
}

namespace
{

Tone toneOf(const Thing* thing)
{
    return colored::toneOfOpposite(*thing->fill);
}

// A single other one would be of a palette.
bool areSteps(const Things& things)
{
    constexpr size_t fewest = 2;
    return things.size() >= fewest && std::ranges::all_of(things, [&](const Thing* thing) {
               return differenceBetween(thing->fill->color, things.front()->fill->color) <= colored::same;
           });
}

} // namespace

AnswerColors::AnswerColors(const std::vector<Thing>& things)
{
    Things cards;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && !thing.text.trimmed().isEmpty() && thing.fill && !thing.fill->isOfPage)
            cards.push_back(&thing);
    // Likeness is asked against one card at a time, so each is tried as the pattern until a group
    // fits.
    for (const Thing* first : cards) {
        const auto areAsPale = [&](const Thing* other) {
            return colored::isPale(other->fill->color) == colored::isPale(first->fill->color);
        };
        Things steps, answers;
        for (const Thing* card : cards)
            if (areAsPale(card) && (first->isLike(*card) || toneOf(card) == Tone::Amber)) // a question has another form
                (toneOf(card) == Tone::None ? steps : answers).push_back(card);
        const auto has = [&](Tone tone) { return std::ranges::find(answers, tone, toneOf) != answers.end(); };
        // Two strong blue boxes with a red and a green one of their form are kept, and a strong
        // amber diamond goes with the answers. With a single blue box nothing is kept.
        if (!has(Tone::Red) || !has(Tone::Green) || !areSteps(steps))
            continue;
        for (const Thing* answer : answers)
            m_answers.emplace(answer->place, colored::lookOf(*answer));
        for (const Thing* step : steps)
            m_steps.emplace(step->place, colored::lookOf(*step));
        return;
    }
}

// Pale colours are told apart only as they were, and a strong one may have become as red or green as an answer.
bool AnswerColors::wouldJoin(_Slide& slide) const
{
    // There is a first step whenever `keep` gets here, as answers are stored only together with
    // two steps or more. It speaks for the others, whose former colours are nearly the same.
    const auto& [place, former] = *m_steps.begin();
    if (colored::isPale(former.fill->color().toRgb()))
        return true;
    bool hasJoined = false;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    colored::forEachThing(slide, [&](const auto& one, Shape*, const theme_color::IShapeFillAgent& agent) {
        const std::optional<colored::Paint> now =
            one == place ? colored::paintOf(agent.getForeFill(), theme) : std::nullopt;
        hasJoined =
            hasJoined || (now && std::ranges::any_of(m_answers, [&](const auto& answer) {
                              return hueDistance(answer.second.fill->color().toRgb(), now->color) < colored::otherHue;
                          }));
    });
    return hasJoined && !isPageDark(slide);
}

void AnswerColors::keep(_Slide& slide) const
{
    if (m_answers.empty())
        return;
    colored::bringBack(m_answers, slide);
    if (wouldJoin(slide))
        colored::bringBack(m_steps, slide);
}
