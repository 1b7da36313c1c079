// What the colours of a chart are for: its bars, slices and lines are told apart by them, a red one warns, one may
// stand out from the others, and axes and grid stay behind them. A theme may have accents that look alike, and a ground
// on which a pale grey shines.
#pragma once

#include <QHash>
#include <QRgb>

#include <map>
#include <utility>
#include <vector>

class _Slide;

class ChartContrasts
{
public:
    struct Rule {
        float contrast;
        int chroma;
    };

    explicit ChartContrasts(_Slide& slide); // before a change
    void keep(_Slide& slide) const;
    // A box in the colour of the series that it speaks of goes on having it.
    void keepFellows(_Slide& slide) const;

private:
    struct Former {
        std::vector<QRgb> series;     // and points with a colour of their own
        std::vector<size_t> speaking; // those of them that say something by it
        QRgb ground = 0;
        std::vector<Rule> rules; // axes and grids
        std::map<std::pair<int, int>, size_t> fellows;
    };
    QHash<int, Former> m_charts; // by their shapes
};
