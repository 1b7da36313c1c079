// Equal bare shapes, each in a colour of its own that was picked by hand: paints, bins, boards for meat and fish, the
// key of a drawing. Each colour stands for something, and whatever else has it belongs to that.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include "host/base/result.h"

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

// Exactly in these colours, when all else has its own. One that can't be seen on the page any more gets a thin edge.
HRESULT keepSamples(const colored::KeptLooks& samples, _Slide& slide);

// Covers and ends have places for words and pictures only. What stands alike on other slides belongs to their look.
bool losesSamples(_Slide& former, _Slide& now);
