// People and things that somebody has drawn in light and dark, part by part: a white face below black hair. Part by
// part, another page would turn some of them and leave others. Where it has torn such a drawing, this one has its own
// light and dark again, and what the page would hide of it gets a shade in which it is seen.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <map>
#include <vector>

class _Slide;

class InkedFigures
{
public:
    InkedFigures() = default;
    // Before a change, from the back. `seen` is the slide in the look that it has.
    InkedFigures(const std::vector<colored::Thing>& things, _Slide& seen);
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    struct Part {
        std::optional<colored::Paint> fill;
        std::optional<colored::Paint> line;
        bool isFilled = false; // in any colours
        float contrast = 0;    // to the page
    };
    using Figure = std::map<int, Part>; // by the ids of their shapes

    static bool isTorn(const Figure& figure, const std::map<int, Part>& present);
    static HRESULT bringBack(const Figure& figure, _Slide& slide);

    std::vector<Figure> m_figures;
};
