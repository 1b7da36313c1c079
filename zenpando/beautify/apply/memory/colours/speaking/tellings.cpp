#include "zenpando/beautify/apply/memory/colours/speaking/tellings.h"

#include "zenpando/beautify/apply/memory/colours/deck_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <algorithm>
#include <functional>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

// Lines and frames beside boxes are none, and neither is a panel with the icons on it.
bool areOfOneKind(const Thing& one, const Thing& other)
{
    constexpr double most = 3;
    const auto sizeOf = [](const Thing& thing) { return std::max(1.0, thing.frame.width() * thing.frame.height()); };
    const double ratio = sizeOf(one) / sizeOf(other);
    return one.ground.has_value() == other.ground.has_value() &&
           (one.hasSideOf(other) || (ratio < most && ratio > 1 / most));
}

namespace
{

// An orange among yellows, too.
bool areToldApart(QRgb one, QRgb other)
{
    constexpr int least = 22; // degrees
    return isColored(one) != isColored(other) || (isColored(one) && hueDistance(one, other) >= least);
}

// The last step, in another colour than those before it, or a grey heading beside one that isn't.
bool isOneAmongDecks(const std::map<QRgb, size_t>& counts, const Dress& dress)
{
    return counts.size() == 2 && ((counts.begin()->second == 1 && dress.has(counts.rbegin()->first)) ||
                                  (counts.rbegin()->second == 1 && dress.has(counts.begin()->first)));
}

// The deck's colour beside a grey, as the numbers of a list take turns: in any accent they go on doing so.
bool areAccentAndGrey(const std::map<QRgb, size_t>& counts, const std::function<bool(QRgb)>& isOfDeck)
{
    return counts.size() == 2 &&
           std::ranges::all_of(counts, [&](const auto& one) { return !isColored(one.first) || isOfDeck(one.first); });
}

// So do steps with their names, in what most slides show without a theme that knows it.
bool areUsualAndGrey(const std::map<QRgb, size_t>& counts, _Slide& seen)
{
    const auto isGrey = [](const auto& one) { return !isColored(one.first); };
    return std::ranges::count_if(counts, isGrey) == 1 && areAccentAndGrey(counts, [&](QRgb color) {
               const std::vector<QRgb> usual = usualColors(seen);
               return std::ranges::find(usual, color) != usual.end();
           });
}

// Colours that come back, or shades of one, tell which bars or boxes belong together, or what is said of them. Where
// each has a colour of its own, they are only bright. One that is stressed among others in the deck's colour goes with
// these.
bool haveGroups(const std::vector<Telling>& tellings, const std::vector<QRgb>& ofWords, const Dress& dress,
                _Slide& seen)
{
    constexpr int sameHue = 15; // degrees
    constexpr size_t fewestShades = 3;
    const auto isOfDeck = [&](QRgb color) { return dress.isMain(color) || dress.hasWordsIn(color); };
    return std::ranges::any_of(tellings, [&](const Telling& one) {
        const auto isSame = [&](QRgb color) { return differenceBetween(color, one.color) <= same; };
        size_t equal = 0, shades = 0, others = 0;
        bool haveNames = true;
        std::map<QRgb, size_t> counts;
        for (const Telling& other : tellings)
            if (areOfOneKind(*one.thing, *other.thing)) {
                ++counts[other.color];
                equal += isSame(other.color);
                shades +=
                    isColored(one.color) && isColored(other.color) && hueDistance(one.color, other.color) <= sameHue;
                others += areToldApart(one.color, other.color);
                haveNames = haveNames && !other.thing->text.trimmed().isEmpty();
            }
        return others > 0 && !isOneAmongDecks(counts, dress) && !areAccentAndGrey(counts, isOfDeck) &&
               (equal > 1 || shades >= fewestShades || std::ranges::any_of(ofWords, isSame)) &&
               !(haveNames && areUsualAndGrey(counts, seen));
    });
}

// Of many colours and sizes, as planets are.
bool areManifold(const std::vector<Telling>& tellings)
{
    constexpr size_t fewestHues = 4, fewestSizes = 3;
    const auto haveOneHue = [](const Thing& one, const Thing& other) {
        constexpr int sameHue = 20; // degrees
        return hueDistance(mainPaintOf(one)->color, mainPaintOf(other)->color) < sameHue;
    };
    Things bright;
    for (const auto& [thing, color] : tellings)
        if (isColored(color))
            bright.push_back(thing);
    return countKinds(bright, haveOneHue) >= fewestHues && countKinds(bright, &Thing::hasSideOf) >= fewestSizes;
}

} // namespace

Things bodiesAmong(const Things& things)
{
    constexpr size_t fewest = 3;
    constexpr int otherGrey = 40; // of 255: moons are as dull as stones
    const auto haveOneColor = [](const Thing& one, const Thing& other) {
        const QRgb color = one.ground->color, ofOther = other.ground->color;
        return !areToldApart(color, ofOther) && (isColored(color) || differenceBetween(color, ofOther) < otherGrey);
    };
    Things discs;
    std::ranges::copy_if(things, std::back_inserter(discs), [](const Thing* thing) {
        return thing->ground && thing->text.trimmed().isEmpty() &&
               qRound(thing->frame.width() - thing->frame.height()) == 0;
    });
    const bool areBodies = discs.size() >= fewest && countKinds(discs, &Thing::hasSideOf) == discs.size() &&
                           countKinds(discs, haveOneColor) >= fewest;
    return areBodies ? discs : Things();
}

bool tellThingsApart(const std::vector<Telling>& tellings, const std::vector<QRgb>& ofWords, const Dress& dress,
                     _Slide& seen)
{
    Things things;
    std::ranges::transform(tellings, std::back_inserter(things), &Telling::thing);
    return haveGroups(tellings, ofWords, dress, seen) || areManifold(tellings) || !bodiesAmong(things).empty();
}

} // namespace colored
