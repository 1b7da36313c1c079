/*
 * Finds rows of things whose fills go step by step from light to dark, and restores such a ramp
 * when a change of look has flattened or mixed it. The constructor stores the former lightness of
 * each step, and keep picks one step as the lead and makes all the steps shades of its present
 * colour. If the page has turned from light to dark or back, a lead in a theme colour has the ramp
 * turned round as well. New colours are gathered first and written in a second walk over the
 * slide, so each decision rests on the colours that the look left behind.
 */
#include "zenpando/beautify/apply/memory/colours/cards/shade_ramps.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>
#include <functional>
#include <map>
#include <tuple>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

// HSL lightness from 0 to 1. The alpha of the colour plays no part.
double lightnessOf(QRgb color)
{
    return QColor(color).lightnessF();
}

// From the lightest to the darkest. Hues may go from sand to brown.
bool isRamp(const std::vector<QRgb>& colors)
{
    // Neighbours and ends have limits of their own: five colours that drift by 15 degrees each
    // pass from step to step, but their ends are 60 degrees apart and they are no ramp.
    constexpr size_t fewest = 3;
    constexpr int nextHue = 15, allHues = 45;   // degrees
    constexpr double step = 0.03, whole = 0.15; // of lightness
    const auto isStep = [&](QRgb lighter, QRgb darker) {
        return lightnessOf(lighter) - lightnessOf(darker) >= step && hueDistance(lighter, darker) <= nextHue;
    };
    // The size is tested first, as front and back need a colour. The last test looks for a
    // neighbouring pair that is not a step, and finds none in a ramp.
    return colors.size() >= fewest && lightnessOf(colors.front()) - lightnessOf(colors.back()) >= whole &&
           hueDistance(colors.front(), colors.back()) <= allHues &&
           std::ranges::adjacent_find(colors, std::not_fn(isStep)) == colors.end();
}

// Of a ramp with as many steps.
bool areAsClearlyApart(const std::vector<QRgb>& colors, const std::vector<double>& former)
{
    // Where two steps were 0.2 apart in lightness, they must still be 0.1 apart. Both lists are
    // read by the same index, so former must be at least as long as colors.
    constexpr double least = 0.5;
    for (size_t i = 1; i < colors.size(); ++i)
        if (lightnessOf(colors[i - 1]) - lightnessOf(colors[i]) < least * (former[i - 1] - former[i]))
            return false;
    return true;
}

// For shades between a plain colour and the page.
double roomBelow(double plain, bool isOnDark)
{
    // With a plain lightness of 0.6 there is 0.35 on a dark page and 0.3 on a light one. The
    // result is negative if the colour is already beyond the limit.
    constexpr double darkest = 0.25, lightest = 0.9; // on a dark page, on a light one
    return isOnDark ? plain - darkest : lightest - plain;
}

// From the one that stood out most from a page that was light, or the other way round: this one has the plain colour,
// and the others come nearer to the page.
std::vector<double> turnedRound(const std::vector<double>& former, double plain, bool isOnDark)
{
    // Expects the lightest first, and a ramp that isn't flat, since it divides by the whole range.
    // For 0.9, 0.6, 0.3 and a plain 0.5 on a dark page, the room of 0.25 narrows the range to
    // 0.25, which gives 0.25, 0.375, 0.5.
    const double whole = former.front() - former.back();
    // The range is never stretched, and without room it shrinks to nothing, so that all steps get
    // the plain lightness.
    const double narrower = std::clamp(roomBelow(plain, isOnDark) / whole, 0.0, 1.0);
    std::vector<double> turned;
    for (const double lightness : former)
        turned.push_back(isOnDark ? plain - narrower * (lightness - former.back())
                                  : plain + narrower * (former.front() - lightness));
    return turned;
}

// Things outside the ramp with the same picked colour as this step, which should change with it.
// Members of the ramp are told by their address, so things must be the very list that the ramp
// points into.
std::vector<std::pair<int, int>> othersInColorOf(const Thing& step, const colored::Line& ramp,
                                                 const std::vector<Thing>& things)
{
    std::vector<std::pair<int, int>> others;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked && thing.fill->color == step.fill->color &&
            std::ranges::find(ramp, &thing) == ramp.end())
            others.push_back(thing.place);
    return others;
}

// The one at an end that has another hue than its neighbour.
const Thing* takeOdd(colored::Line& line)
{
    // Takes one thing at most and looks at the last before the first. It is removed from the line,
    // so that its hue can't spoil the test for a ramp.
    const auto isOdd = [](const Thing* one, const Thing* next) {
        return hueDistance(one->fill->color, next->fill->color) >= colored::otherHue;
    };
    const Thing* odd = nullptr;
    if (line.size() > 1 && isOdd(line.back(), *(line.end() - 2))) {
        odd = line.back();
        line.pop_back();
    } else if (line.size() > 1 && isOdd(line.front(), line[1])) {
        odd = line.front();
        line.erase(line.begin());
    }
    return odd;
}

} // namespace

drawing::Color colored::shadeAsLight(const drawing::Color& color, double lightness, float brightest,
                                     const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.02;
    drawing::Color shade = color;
    shade.setBrightness(0);
    // Kept off 0 and 1, since black or white would otherwise lead to a division by zero below.
    const double plain = std::clamp(lightnessOf(shade.toRgb(theme)), 0.01, 0.99);
    // Brightness is a share of the way to black or to white. From a plain 0.4, a lightness of 0.2
    // needs -0.5 and one of 0.7 needs 0.5.
    shade.setBrightness(lightness < plain ? lightness / plain - 1 : (lightness - plain) / (1 - plain));
    // Darkens in small steps until the shade is no more luminous than allowed. A bound of 1
    // changes nothing, as relative luminance ends there, and the second condition stops before
    // brightness passes -1.
    while (drawing::relativeLuminance(shade.toRgb(theme)) > brightest && shade.brightness() > step - 1)
        shade.setBrightness(shade.brightness() - step);
    return shade;
}

// How far a ramp can be raised for its darkest step to be as light as the given colour, without
// the lightest passing 0.9. With 0.45 and a ramp from 0.8 to 0.3 that is 0.1 and not 0.15. It
// never lowers a ramp.
double colored::liftOnDark(QRgb darkest, const std::vector<double>& former)
{
    constexpr double lightest = 0.9;
    return std::max(0.0, std::min(lightnessOf(darkest) - former.back(), lightest - former.front()));
}

ShadeRamps::ShadeRamps(const std::vector<Thing>& things, bool wasOnDark)
    : m_wasOnDark(wasOnDark)
{
    for (colored::Line& line : colored::linesOf(things)) {
        const Thing* odd = takeOdd(line);
        // A line may run either way on the slide. From here on the lightest comes first, which
        // isRamp, turnedRound and liftOnDark rely on.
        if (lightnessOf(line.front()->fill->color) < lightnessOf(line.back()->fill->color))
            std::ranges::reverse(line);
        std::vector<QRgb> colors;
        std::ranges::transform(line, std::back_inserter(colors), [](const Thing* one) { return one->fill->color; });
        if (!isRamp(colors))
            continue;
        // The first one is checked for a line before the others are compared with it, so its
        // colour is read only if it has one.
        const bool shareOutline = std::ranges::all_of(
            line, [&](const Thing* one) { return one->line && one->line->color == line.front()->line->color; });
        Ramp& ramp = m_ramps.emplace_back();
        if (odd)
            ramp.odd.emplace(odd->place, *odd->fill);
        for (const Thing* one : line)
            ramp.steps.push_back({one->place, lightnessOf(one->fill->color),
                                  drawing::relativeLuminance(one->fill->color), shareOutline,
                                  othersInColorOf(*one, line, things)});
    }
}

void ShadeRamps::keep(_Slide& slide) const
{
    if (m_ramps.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const bool isOnDark = isPageDark(slide);
    // The present colours stay untouched while changed fills up, because ramps and their followers
    // are compared by what they have now.
    std::map<std::pair<int, int>, drawing::Color> present, changed;
    std::map<std::pair<int, int>, drawing::Fill> outlines, changedOutlines;
    colored::forEachThing(slide, [&](const auto& place, Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<drawing::Fill> fill = agent.getForeFill();
            fill && fill->kind() == drawing::FillType::Solid)
            present.emplace(place, fill->color());
        if (const std::optional<drawing::Fill> line = agent.getLineFill())
            outlines.emplace(place, *line);
    });
    for (const auto& [ramp, odd] : m_ramps) {
        // A ramp is left alone as a whole if one of its steps is gone or no longer has a solid
        // fill.
        if (!std::ranges::all_of(ramp, [&](const Step& step) { return present.contains(step.place); }))
            continue;
        std::vector<QRgb> colors;
        std::ranges::transform(ramp, std::back_inserter(colors),
                               [&](const Step& step) { return present.at(step.place).toRgb(theme); });
        std::vector<double> former;
        std::ranges::transform(ramp, std::back_inserter(former), &Step::lightness);
        // The darkest step goes first, but in shades of a theme's dark colour all would sink into a dark page.
        const auto votesFor = [&](const Step& step) {
            // Votes count in this order: room for shades on a page that has turned, then how many
            // steps have a hue near this one, itself included, and last the darker colour. With
            // two blues and an orange, a blue leads if all have room.
            const drawing::Color own = present.at(step.place);
            const QRgb color = own.toRgb(theme);
            const auto isNear = [&](QRgb other) { return hueDistance(color, other) < colored::otherHue; };
            const bool hasRoom =
                isOnDark == m_wasOnDark || roomBelow(lightnessOf(own.base().toRgb(theme)), isOnDark) > 0;
            return std::tuple(hasRoom, std::ranges::count_if(colors, isNear), -lightnessOf(color));
        };
        const std::pair<int, int> lead = std::ranges::max_element(ramp, {}, votesFor)->place;
        const QRgb main = present.at(lead).toRgb(theme);
        // The odd one gets its former colour back only if the new look has brought it to the hue
        // of the lead. If it still differs, it keeps what it has.
        if (const auto now = odd ? present.find(odd->first) : present.end();
            now != present.end() && hueDistance(now->second.toRgb(theme), main) < colored::otherHue)
            changed.insert_or_assign(odd->first, odd->second.fill.color());
        const bool turns = isOnDark != m_wasOnDark && present.at(lead).isScheme();
        // A ramp that is still clear enough is not touched, unless it has to be turned round for
        // the new page.
        if (!turns && isRamp(colors) && areAsClearlyApart(colors, former))
            continue;
        const double lift = isOnDark ? colored::liftOnDark(main, former) : 0;
        const std::vector<double> turned =
            turnedRound(former, lightnessOf(present.at(lead).base().toRgb(theme)), isOnDark);
        // A turned ramp takes its new lightness without a bound. Otherwise each step returns to
        // its former lightness, and its former luminance is the limit unless it was lifted, since
        // a yellow looks much brighter than a blue of equal lightness.
        for (size_t i = 0; i < ramp.size(); ++i) {
            const Step& step = ramp[i];
            const drawing::Color shade = turns ? colored::shadeAsLight(present.at(lead), turned[i], 1, theme)
                                               : colored::shadeAsLight(present.at(lead), step.lightness + lift,
                                                                       lift > 0 ? 1 : step.luminance, theme);
            // Others follow only while they still have exactly the colour of their step; those
            // that the look has parted from it go their own way.
            for (const auto& other : step.others)
                if (const auto color = present.find(other);
                    color != present.end() && color->second == present.at(step.place))
                    changed.insert_or_assign(other, shade);
            changed.insert_or_assign(step.place, shade);
            // Steps that had one outline colour before all take the present outline of the lead.
            if (const auto outline = outlines.find(lead); step.sharesOutline && outline != outlines.end())
                changedOutlines.insert_or_assign(step.place, outline->second);
        }
    }
    // Writes only now, when no ramp needs the present colours any more.
    colored::forEachThing(slide, [&](const auto& place, Shape*, theme_color::IShapeFillAgent& agent) {
        if (const auto shade = changed.find(place); shade != changed.end())
            agent.setForeFill(drawing::Fill::solid(shade->second));
        if (const auto outline = changedOutlines.find(place); outline != changedOutlines.end())
            agent.setOutline(outline->second);
    });
}
