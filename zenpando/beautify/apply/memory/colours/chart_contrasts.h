// What the colours of a chart are for: its bars, slices and lines are told apart by them, a red one warns, one may
// stand out from the others, and axes and grid stay behind them. A theme may have accents that look alike, and a ground
// on which a pale grey shines.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <QHash>
#include <QRgb>

#include <utility>
#include <vector>

class _Slide;
namespace chart
{
class Element;
}
namespace drawing
{
class Color;
}

void recolorSeries(chart::Element& series, const drawing::Color& color); // or a point, with its markers

class ChartContrasts
{
public:
    struct Rule {
        float contrast;
        int chroma;
    };

    ChartContrasts(_Slide& slide, const std::vector<colored::Thing>& things); // before a change, as it is seen
    // `kept`: what says something by its colour, on the whole slide. Series that share it say the same.
    void keep(_Slide& slide, const colored::KeptLooks& kept) const;
    // A box, a note or a figure in the colour of the series that it speaks of goes on having it.
    void keepFellows(_Slide& slide) const;

private:
    struct Fellow {
        std::pair<int, int> place; // by shape and cell
        size_t series;
        BEAUTIFYDOCUMENT::TextRuns words; // none where it is the ground
    };
    struct Former {
        std::vector<QRgb> series;     // and points with a colour of their own
        std::vector<size_t> speaking; // those of them that say something by it
        QRgb ground = 0;
        std::vector<Rule> rules;   // axes and grids
        std::vector<float> labels; // contrasts to the bars and slices on which they lie
        std::vector<Fellow> fellows;
    };
    static std::vector<Fellow> fellowsOf(const std::vector<QRgb>& series, const std::vector<colored::Thing>& things);

    QHash<int, Former> m_charts; // by their shapes
};
