// Equal bare shapes, each in a colour of its own that was picked by hand: paints, bins, boards for meat and fish, the
// key of a drawing. Each colour stands for something, and whatever else has it belongs to that.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class NamedColors;
class _Slide;

class ColorSamples
{
public:
    ColorSamples(const std::vector<colored::Thing>& things, const NamedColors& named, _Slide& slide);

    bool isOne(const colored::Thing& thing) const;

private:
    std::vector<const colored::Thing*> m_found;
};

// Covers and ends have places for words and pictures only. What stands alike on other slides belongs to their look.
bool losesSamples(_Slide& former, _Slide& now);
