// What goes from one shade of a colour to another beside plain things in that colour, such as the key below a drawing.
// Where these keep their hue, it does, too.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>
#include <vector>

class _Slide;

class GradientHues
{
public:
    GradientHues() = default;
    // `theme`: of the look in which the slide is seen.
    GradientHues(const std::vector<colored::Thing>& things, _Slide& slide,
                 const drawing::SchemeColorInterpreter& theme); // before a change
    void keep(_Slide& slide) const;                             // when all has its colours but the words

private:
    struct Gradient {
        drawing::Fill fill;
        std::optional<drawing::Fill> line;
        QRgb hue;
        std::vector<int> likes;
    };
    std::map<int, Gradient> m_gradients; // by shape
};
