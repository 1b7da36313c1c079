// Colours that the words of a slide name: "orange = open", "Green: exit", "on red it looks blue". Changed, they would
// make these words wrong.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <set>
#include <vector>

class NamedColors
{
public:
    explicit NamedColors(const std::vector<colored::Thing>& things);

    bool has(const colored::Thing& thing) const; // by its area or edge
    bool has(QRgb ofWords) const;
    bool mayName(const colored::Thing& thing) const; // or a fruit
    bool isWritten(QRgb color) const;                // in itself, as "Orange:" at the head of a line

private:
    std::set<size_t> m_names; // by their numbers
    std::set<size_t> m_words; // also what else they may mean
    std::set<QRgb> m_written;
};

namespace colored
{

// Water and woods drawn in their colours beside their names, with these. All else on the slide may change.
Things drawnLandmarks(const std::vector<Thing>& things);

} // namespace colored
