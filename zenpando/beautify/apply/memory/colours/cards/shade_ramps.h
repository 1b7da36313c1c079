// Equal shapes that grow darker or lighter from one to the next: the steps of a price, a risk or a process, or the key
// of a map. In another look they are shades of one new colour, in the same order and as clearly apart, and so is what
// has its colour from them. Where the page turns from light to dark, so do they: the first to be seen goes on being it.
// One at an end may stand out by a hue of its own, and goes on doing so.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <optional>
#include <utility>
#include <vector>

class _Slide;

namespace colored
{

// As light as that, and shining no more than the former one: light words go on standing out from it.
drawing::Color shadeAsLight(const drawing::Color& color, double lightness, float brightest,
                            const drawing::SchemeColorInterpreter& theme);

// By how much steps have to be lighter on a dark page, where the darkest one takes this colour: it can be seen there,
// and the lightest one is no white. `former`: how light they were, from the lightest.
double liftOnDark(QRgb darkest, const std::vector<double>& former);

} // namespace colored

class ShadeRamps
{
public:
    ShadeRamps() = default;
    // Those with colours that were picked by hand.
    ShadeRamps(const std::vector<colored::Thing>& things, bool wasOnDark);

    void keep(_Slide& slide) const;

private:
    struct Step {
        std::pair<int, int> place; // by shape and cell
        double lightness;
        float luminance;
        bool sharesOutline;                      // with all the others
        std::vector<std::pair<int, int>> others; // in the same colour, as the areas of the map
    };
    struct Ramp {
        std::vector<Step> steps; // from the lightest
        std::optional<std::pair<std::pair<int, int>, colored::Paint>> odd;
    };
    std::vector<Ramp> m_ramps;
    bool m_wasOnDark = false;
};
