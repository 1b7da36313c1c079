// What panels leave free, by the height of the lines on them: they look designed where it is the same on all of a
// slide.
#pragma once

struct PanelAir {
    double padding = 0; // above and below the words
    double between = 0; // two panels, or one and what else the slide shows
    double belowTitle = 0;
};

constexpr double usualLine = 1.2; // height, by the size of the letters
constexpr double enoughAir = 0.6; // of a line; with less a panel looks crammed

constexpr PanelAir airAround(double line, double share)
{
    constexpr double ofGap = 0.6, ofGapBelowTitle = 0.8; // of the padding
    return {share * line, ofGap * share * line, ofGapBelowTitle * share * line};
}
