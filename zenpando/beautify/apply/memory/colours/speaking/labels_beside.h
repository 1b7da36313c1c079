// A short label, or the heading of a note, in the colour of the bar or line beside it, or in a shade of what a line
// leads to from it, says what that is. It goes on having its colour, whether that has changed or not.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <map>
#include <utility>
#include <vector>

class _Slide;

class LabelsBeside
{
public:
    LabelsBeside() = default;
    explicit LabelsBeside(const std::vector<colored::Thing>& things); // before a change
    void keep(_Slide& slide) const;                                   // when all has its colours but the words
    // When words can be read and are told apart: bare lines go with those that have had to take another hue.
    HRESULT drawLines(_Slide& slide) const;

private:
    struct Label {
        std::pair<int, int> about; // by shape and cell
        QRgb color;                // which that had
        bool isShade;              // of it, and no more
        BEAUTIFYDOCUMENT::TextRuns words;
        int length; // of the whole text
    };
    std::map<std::pair<int, int>, Label> m_labels;
    std::map<std::pair<int, int>, QRgb> m_lines; // bare ones
};
