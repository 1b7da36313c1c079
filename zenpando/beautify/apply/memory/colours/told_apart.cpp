#include "zenpando/beautify/apply/memory/colours/told_apart.h"

#include "zenpando/beautify/apply/memory/colours/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/beautify/apply/memory/colours/pale_panels.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>
#include <cmath>
#include <set>

using colored::Paint;
using colored::Thing;
using colored::Tone;
using theme_color::areOfOneFamily;

namespace
{

bool lookAlike(QRgb one, QRgb other)
{
    constexpr double nearly = 0.15; // of lightness
    return one == other ||
           (areOfOneFamily(one, other) && std::abs(QColor(one).lightnessF() - QColor(other).lightnessF()) < nearly);
}

// Two colours that were clearly different and hardly are now, as the tan and the orange of one family of hues. Its
// lighter and darker shades may become one.
bool haveJoined(const std::pair<const QRgb, QRgb>& one, const std::pair<const QRgb, QRgb>& other)
{
    constexpr float clearly = 0.04f, hardly = 0.02f;
    constexpr double asLight = 0.06;
    return drawing::difference(one.first, other.first) >= clearly &&
           std::abs(QColor(one.first).lightnessF() - QColor(other.first).lightnessF()) < asLight &&
           drawing::difference(one.second, other.second) < hardly;
}

// Pale green and red beside each other say what is good and what is bad. Where another card comes to say so, they have
// lost their sense; strong colours dress the slide, too.
bool areMisread(const std::map<QRgb, QRgb>& colors)
{
    const auto toneOf = [](QRgb color) { return colored::isPale(color) ? colored::toneOfOpposite(color) : Tone::None; };
    const auto hadTone = [&](Tone tone) {
        return std::ranges::any_of(colors, [&](const auto& one) { return toneOf(one.first) == tone; });
    };
    return hadTone(Tone::Red) && hadTone(Tone::Green) && std::ranges::any_of(colors, [&](const auto& one) {
               const Tone now = toneOf(one.second);
               return (now == Tone::Red || now == Tone::Green) && toneOf(one.first) != now;
           });
}

bool isOfTheme(const Thing& thing)
{
    return thing.ground && !thing.ground->isPicked && !thing.ground->isOfPage;
}

} // namespace

// A band in the theme's colour may come to hide what has been marked on it, and a card to look like a warning beside
// it. The head has its own colour, which says nothing about the cells below.
ToldApart::ToldApart(const std::vector<colored::Thing>& things)
{
    std::set<std::pair<int, QRgb>> ofHeads;
    for (const colored::Thing& thing : things)
        if (thing.row == 1 && thing.fill)
            ofHeads.emplace(thing.place.first, thing.fill->color);
    colored::Things told;
    for (const colored::Thing& thing : things)
        if (((thing.fill && thing.fill->isPicked) || isOfTheme(thing)) &&
            !ofHeads.contains({thing.place.first, thing.ground->color}))
            told.push_back(&thing);
    const auto areAlike = [](const Thing& one, const Thing& other) {
        constexpr double nearly = 0.2; // cards are as large as their words need it
        return one.isLike(other, nearly) || other.isLike(one, nearly);
    };
    for (const colored::Things& set : colored::heapsOf(std::move(told), areAlike)) {
        if (std::ranges::all_of(set, [](const Thing* thing) { return isOfTheme(*thing); }))
            continue;
        auto& paints = m_sets.emplace_back();
        for (const Thing* thing : set)
            paints.emplace(thing->place, *thing->ground);
    }
}

void ToldApart::keep(_Slide& slide) const
{
    if (m_sets.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<std::pair<int, int>, QRgb> present;
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<Paint> now = colored::paintOf(agent.getForeFill(), theme, 0))
            present.emplace(place, now->color);
    });
    colored::KeptLooks confused;
    for (const auto& set : m_sets) {
        std::map<QRgb, QRgb> picked, ofTheme; // by the former ones
        for (const auto& [place, former] : set)
            if (const auto now = present.find(place); now != present.end())
                (former.isPicked ? picked : ofTheme).emplace(former.color, now->second);
        // Those of the theme may only hide what has stayed.
        const auto areConfusedWith = [&](const std::map<QRgb, QRgb>& others) {
            return std::ranges::any_of(picked, [&](const auto& one) {
                const bool isMeant = &others == &picked || one.first == one.second;
                return isMeant && std::ranges::any_of(others, [&](const auto& other) {
                           return one.first != other.first &&
                                  ((!areOfOneFamily(one.first, other.first) && lookAlike(one.second, other.second)) ||
                                   haveJoined(one, other));
                       });
            });
        };
        const bool arePicked = areConfusedWith(picked) || (ofTheme.empty() && areMisread(picked)),
                   areOfTheme = areConfusedWith(ofTheme);
        for (const auto& [place, former] : set)
            if (former.isPicked ? arePicked : areOfTheme)
                confused.emplace(place, colored::KeptLook{.fill = colored::fixed(former)});
    }
    colored::bringBack(confused, slide);
}
