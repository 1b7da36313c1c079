/*
 * Separates things that had different hues before a change and look alike after it. The kinds are
 * kept by their former colours, while each thing knows the colour it has now. tellApart takes each
 * pair of kinds, looks for two things that have met, and has stepAside move one side to an accent
 * that nothing else on the slide resembles. Where there is none, S_FALSE leaves all as it is and
 * the next pair follows.
 */
#include "zenpando/beautify/apply/memory/colours/slide_tones.h"

#include "zenpando/document/slides/colours/own_chart_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

static bool lookAlike(QRgb one, QRgb other)
{
    // Both have to hold: within one hue, lightness 0.40 and 0.50 are alike, 0.40 and 0.60 are not.
    constexpr int sameHue = 20; // degrees
    constexpr double asLight = 0.15;
    return areOfOneHue(one, other, sameHue) &&
           std::abs(QColor(one).lightnessF() - QColor(other).lightnessF()) < asLight;
}

// Equal areas, or words as large as each other.
bool DeckTones::Present::haveMet(const Thing& one, const Thing& other) const
{
    // Series never count as met themselves, but they move along when words of their family do.
    return one.place.part == other.place.part && one.place.part != Part::Series && lookAlike(one.now, other.now) &&
           (one.place.part == Part::Words ? sizeOf(one) == sizeOf(other)
                                          : areFellows(one.place.frame, other.place.frame));
}

std::optional<QRgb> DeckTones::Present::findMet(const std::vector<Thing>& things,
                                                const std::vector<Thing>& others) const
{
    for (const Thing& one : things)
        for (const Thing& next : others)
            if (haveMet(one, next))
                return one.now;
    return {};
}

HRESULT DeckTones::Present::tellApart(const DeckTones& deck)
{
    for (const auto& [one, things] : m_kinds)
        for (const auto& [other, others] : m_kinds) {
            // The order of the keys lets each pair through once. Kinds that were of one hue before
            // may meet.
            const std::optional<QRgb> met =
                one < other && !areOfOneHue(one, other) ? findMet(things, others) : std::nullopt;
            if (!met)
                continue;
            // The one that has come further from its former hue moves. With former hues of 10 and
            // 200 degrees and a meeting at 30, that is the second, 170 against 20. On a tie it is
            // the other.
            const QRgb moving = hueDistance(one, *met) > hueDistance(other, *met) ? one : other;
            if (const HRESULT code = stepAside(moving, *met, deck); failed(code))
                return code;
        }
    return S_OK;
}

// Those that lie on bars and slices.
static bool areLabelsReadOn(Shape& shape, QRgb now, QRgb next, const drawing::SchemeColorInterpreter& theme)
{
    const auto isRead = [&](const chart::Element& label) {
        const auto colorOf = [&](const std::optional<drawing::Fill>& fill) {
            // The alpha bits make a solid colour comparable with the opaque one of the series.
            // Without a solid fill the result is 0, which equals no opaque colour, so such a label
            // passes.
            return fill && fill->kind() == drawing::FillType::Solid ? fill->color().toRgb(theme) | 0xFF000000 : 0;
        };
        return label.type() != chart::ElementType::DataLabel || colorOf(label.ground()) != now ||
               drawing::contrast(colorOf(label.textFill()), next) >= drawing::readableContrast;
    };
    return std::ranges::all_of(chart::Chart(shape).elements(), isRead);
}

// With all that is in its family: a chart, and the words that speak of it.
HRESULT DeckTones::Present::stepAside(QRgb former, QRgb met, const DeckTones& deck)
{
    std::vector<Thing*> moving;
    std::vector<QRgb> staying;
    for (auto& [color, things] : m_kinds)
        for (Thing& thing : things) {
            const bool isOfFamily = theme_color::areOfOneFamily(color, former) && areOfOneHue(thing.now, met) &&
                                    !deck.m_places.isDress(thing.place.frame, color);
            // Nothing has been written yet, so it can still be left here without undoing anything.
            if (isOfFamily && thing.place.part != Part::Words && !lookAlike(thing.now, met))
                return S_FALSE; // shades of one, as in a row of arrows
            if (isOfFamily)
                moving.push_back(&thing);
            else
                staying.push_back(thing.now);
        }
    for (const Thing& grey : m_greys)
        staying.push_back(grey.now);
    const std::vector<Color> accents = accentsLike(former, m_theme);
    // The first accent wins whose hue no staying thing has, which each moving one can take, and on
    // which the labels of a moving series can still be read.
    const auto free = std::ranges::find_if(accents, [&](const Color& accent) {
        return std::ranges::none_of(staying, [&](QRgb now) { return areOfOneHue(now, seen(accent)); }) &&
               std::ranges::all_of(moving, [&](const Thing* thing) {
                   return canBecome(*thing, seen(accent)) &&
                          (thing->place.part != Part::Series ||
                           areLabelsReadOn(*thing->shape, thing->now, seen(accent), m_theme));
               });
    });
    if (free == accents.end())
        return S_FALSE;
    // Areas get their colour before the words, which may lie on them. The pointers lead into the
    // vectors of m_kinds, so these must not grow until the loop is over.
    std::ranges::stable_partition(moving, [](const Thing* thing) { return thing->place.part != Part::Words; });
    m_grounds.reset();
    for (Thing* thing : moving) {
        // Both have to be made before the colour is given and noted after it. A failure ends the
        // loop with the earlier things already changed.
        const OwnColors own(*thing->shape);
        const OwnChartColors ownOfChart(*thing->shape);
        give(*thing, *free);
        if (HRESULT code = own.note(); failed(code) || failed(code = ownOfChart.note()))
            return code;
    }
    return S_OK;
}
