// Numbers on discs at the corners of boxes, and discs on rings. Where a look has brought both into one colour, the mark
// takes another one, together with all that was in its colour; or else the ring does, if the disc has kept its own.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <vector>

class _Slide;

class RaisedMarks
{
public:
    explicit RaisedMarks(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                               // when all else has its colours but the words

private:
    struct Thing {
        int shape;
        QRgb color;
    };
    struct Pair {
        Thing mark;
        Thing below;
    };
    std::vector<Pair> m_pairs;
    std::vector<Thing> m_all; // but large areas
};
