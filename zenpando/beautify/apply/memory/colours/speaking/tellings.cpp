#include "zenpando/beautify/apply/memory/colours/speaking/tellings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <algorithm>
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
bool areAccentAndGrey(const std::map<QRgb, size_t>& counts, const Dress& dress)
{
    return counts.size() == 2 && std::ranges::all_of(counts, [&](const auto& one) {
               return !isColored(one.first) || dress.isMain(one.first) || dress.hasWordsIn(one.first);
           });
}

// Colours that come back, or shades of one, tell which bars or boxes belong together, or what is said of them. Where
// each has a colour of its own, they are only bright. One that is stressed among others in the deck's colour goes with
// these.
bool haveGroups(const std::vector<Telling>& tellings, const std::vector<QRgb>& ofWords, const Dress& dress)
{
    constexpr int sameHue = 15; // degrees
    constexpr size_t fewestShades = 3;
    return std::ranges::any_of(tellings, [&](const Telling& one) {
        const auto isSame = [&](QRgb color) { return differenceBetween(color, one.color) <= same; };
        size_t equal = 0, shades = 0, others = 0;
        std::map<QRgb, size_t> counts;
        for (const Telling& other : tellings)
            if (areOfOneKind(*one.thing, *other.thing)) {
                ++counts[other.color];
                equal += isSame(other.color);
                shades +=
                    isColored(one.color) && isColored(other.color) && hueDistance(one.color, other.color) <= sameHue;
                others += areToldApart(one.color, other.color);
            }
        return others > 0 && !isOneAmongDecks(counts, dress) && !areAccentAndGrey(counts, dress) &&
               (equal > 1 || shades >= fewestShades || std::ranges::any_of(ofWords, isSame));
    });
}

// Bare discs, each in another colour and size: the sun, the moon and the earth.
bool areBodies(const std::vector<Telling>& tellings)
{
    constexpr size_t fewest = 3;
    Things discs;
    for (const auto& [thing, color] : tellings)
        if (thing->ground && thing->text.trimmed().isEmpty() &&
            qRound(thing->frame.width() - thing->frame.height()) == 0)
            discs.push_back(thing);
    return discs.size() >= fewest && countKinds(discs, &Thing::hasSideOf) == discs.size() &&
           countKinds(discs, [](const Thing& one, const Thing& other) {
               return !areToldApart(one.ground->color, other.ground->color);
           }) >= fewest;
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

bool tellThingsApart(const std::vector<Telling>& tellings, const std::vector<QRgb>& ofWords, const Dress& dress)
{
    return haveGroups(tellings, ofWords, dress) || areManifold(tellings) || areBodies(tellings);
}

} // namespace colored
