/*
 * Restores fills after a recolouring where a shape's own colour set it apart from its equals. The
 * constructor records two kinds of finding before the change: one picked fill among equals that
 * share another hue, and sets in which no two fills match. keep() then reads the present colours,
 * collects in one map the looks that must come back, and writes them in a last pass. That map
 * points into this object's own records, so these must not change while keep() runs.
 */
#include "zenpando/beautify/apply/memory/colours/cards/odd_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using colored::Tone;

namespace
{

// A salmon and a crimson warn, too.
Tone meaningOf(QRgb color)
{
    // Dull, very dark or very pale colours carry no meaning, whatever their hue.
    constexpr double dullest = 0.5, darkest = 0.25, palest = 0.8;
    const QColor shown(color);
    if (shown.hslSaturationF() < dullest || shown.lightnessF() < darkest || shown.lightnessF() > palest)
        return Tone::None;
    // Red lies on both sides of zero: 0xFFD23B47 has hue 355 and 0xFFA5300F has 13, so both are
    // red, while 0xFFC6521A with 19 is not.
    const int hue = shown.hslHue();
    return hue <= 14 || hue >= 340 ? Tone::Red : hue >= 80 && hue <= 165 ? Tone::Green : Tone::None;
}

// Two colours that are as far from each other as ever, or clearly so.
bool standsOut(const std::pair<QRgb, QRgb>& now, const std::pair<QRgb, QRgb>& before)
{
    // Colours that were close before need not be clearly apart now: from 0.12 to 0.07 passes, as
    // half of the former is 0.06, but from 0.3 to 0.07 does not.
    constexpr float clearly = 0.08f, stillApart = 0.5f; // of lightness and hue, as the eye tells them; of what it was
    const float difference = drawing::difference(now.first, now.second);
    return difference >= clearly || difference >= stillApart * drawing::difference(before.first, before.second);
}

// In one hue, and about as light.
bool areAlike(QRgb one, QRgb other)
{
    constexpr int nearly = 40; // of 255
    // Nearly equal colours are alike at any hue; a wider difference is allowed only within one
    // hue.
    return differenceBetween(one, other) <= colored::same ||
           (differenceBetween(one, other) <= nearly && hueDistance(one, other) < colored::otherHue);
}

} // namespace

// Reads the ground without a test, so the caller has to pass a thing that has one.
OddColors::Look OddColors::lookOf(const Thing& thing)
{
    return {thing.place, *thing.ground, thing.line};
}

OddColors::OddColors(const std::vector<Thing>& things)
{
    constexpr size_t fewest = 2;   // of the others
    constexpr int leastChroma = 8; // white ones are no like
    findSets(things);
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.fill || !thing.fill->isPicked)
            continue;
        std::vector<const Thing*> others;
        for (const Thing& other : things)
            if (&other != &thing && other.ground && chromaOf(other.ground->color) >= leastChroma && thing.isLike(other))
                others.push_back(&other);
        const auto isLikeFirst = [&](const Thing* other) {
            return differenceBetween(other->ground->color, others.front()->ground->color) <= colored::same;
        };
        // The count is tested first, so front() is not reached with an empty list. The others must
        // match the first of them and lie in another hue than the odd one.
        if (others.size() < fewest || !std::ranges::all_of(others, isLikeFirst) ||
            hueDistance(others.front()->ground->color, thing.fill->color) < colored::otherHue)
            continue;
        Odd& odd = m_odd.emplace_back(Odd{lookOf(thing), {}});
        for (const Thing* other : others)
            odd.others.push_back(lookOf(*other));
    }
}

// The result points into the given things, which must outlive it. The fill is tested before
// isMeant is called, so a caller's test may read it directly.
std::vector<colored::Things> colored::setsInColorsOfTheirOwn(const std::vector<Thing>& things,
                                                             const std::function<bool(const Thing&)>& isMeant)
{
    constexpr size_t fewest = 3;
    Things filled;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && !thing.text.trimmed().isEmpty() && isMeant(thing))
            filled.push_back(&thing);
    const auto areLike = [](const Thing& one, const Thing& other) { return one.isLike(other); };
    const auto areInOneColor = [](const Thing& one, const Thing& other) {
        return differenceBetween(one.fill->color, other.fill->color) <= same;
    };
    std::vector<Things> sets = heapsOf(std::move(filled), areLike);
    // As many kinds as members means that no two share a colour: five shapes with two equal ones
    // make four kinds, and the set is dropped.
    std::erase_if(
        sets, [&](const Things& set) { return set.size() < fewest || countKinds(set, areInOneColor) != set.size(); });
    return sets;
}

void OddColors::findSets(const std::vector<Thing>& things)
{
    for (const colored::Things& set :
         colored::setsInColorsOfTheirOwn(things, [](const Thing& thing) { return thing.fill->isPicked; }))
        std::ranges::transform(set, std::back_inserter(m_sets.emplace_back()),
                               [](const Thing* thing) { return lookOf(*thing); });
}

// Another shade may be needed on the page, but no other hue.
void OddColors::addTorn(const Colors& present, Former& former) const
{
    // Of five shapes, two that changed hue come back (4 < 5), but three stay as they are (6 > 5).
    // Exactly half is too many as well: two of four stay changed.
    for (const std::vector<Look>& set : m_sets) {
        std::vector<const Look*> changed;
        for (const Look& look : set)
            if (const auto now = present.find(look.place);
                now != present.end() && hueDistance(now->second, look.fill.color) >= colored::otherHue)
                changed.push_back(&look);
        if (2 * changed.size() < set.size())
            for (const Look* look : changed)
                former.emplace(look->place, look);
    }
}

void OddColors::keep(_Slide& slide) const
{
    if (m_odd.empty() && m_sets.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    Colors present;
    colored::forEachThing(slide, [&](const auto& place, Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<colored::Paint> paint = colored::paintOf(agent.getForeFill(), theme, 0))
            present[place] = paint->color;
    });
    Former former;
    addTorn(present, former);
    for (const auto& [own, others] : m_odd) {
        // The first of the others stands for them all. Testing for both places also keeps the
        // lookups below from inserting empty colours.
        if (!present.contains(own.place) || !present.contains(others.front().place))
            continue;
        const QRgb now = present[own.place], formerLike = others.front().fill.color;
        QRgb like = present[others.front().place];
        const bool hasJoined = areAlike(now, like);
        const std::pair before(own.fill.color, formerLike);
        // The others have come too near to the odd one's new colour, though their former one would
        // still be apart from it. So they go back, and the odd one keeps its new look unless the
        // test of its meaning below says otherwise.
        if (!hasJoined && !standsOut({now, like}, before) && standsOut({now, formerLike}, before)) {
            for (const Look& other : others)
                former.emplace(other.place, &other);
            // The meaning is to be compared with the colour the others will have in the end.
            like = formerLike;
        }
        const Tone tone = meaningOf(now);
        // Without a merger, the odd one goes back just when its new colour is a red or green that
        // neither its former colour nor that of the others had.
        if (!hasJoined && (tone == Tone::None || tone == meaningOf(own.fill.color) || tone == meaningOf(like)))
            continue;
        former.emplace(own.place, &own);
        // If its former colour is also like the present one of the others, bringing back the odd
        // one alone would not part them.
        if (hasJoined && areAlike(own.fill.color, like))
            for (const Look& other : others)
                former.emplace(other.place, &other);
    }
    colored::forEachThing(slide, [&](const auto& place, Shape*, theme_color::IShapeFillAgent& agent) {
        const auto look = former.find(place);
        if (look == former.end())
            return;
        agent.setForeFill(colored::fixed(look->second->fill));
        // A shape recorded without an outline keeps the one it has now.
        if (look->second->line)
            agent.setOutline(colored::fixed(*look->second->line));
    });
}
