// An arrow in the colour of the box at which it begins, or of the edge of a pale one. One onto a picture keeps its
// colour, as the picture does: where the box has another one now, the arrow goes with it if it is seen as well. Else
// the box keeps its colour, too, unless others share that.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <vector>

class Shape;
class SlideGrounds;
class _Slide;

class ArrowsFromBoxes
{
public:
    ArrowsFromBoxes() = default;
    explicit ArrowsFromBoxes(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                                   // when all has its colours but the words

private:
    struct Pair {
        int arrow, box;
        QRgb color;
        bool isOfEdge;
        bool isBoxAlone; // in its colour
    };
    static HRESULT join(Shape& arrow, Shape& box, const Pair& pair, const SlideGrounds& grounds);

    std::vector<Pair> m_pairs;
};
