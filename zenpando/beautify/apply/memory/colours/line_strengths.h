// Arrows and paths go on standing out from what is behind them, each in its own hue: on a dark page thin ones in red or
// blue would be dim, and a pale one would be lost on what has become light.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <map>

class _Slide;

class LineStrengths
{
public:
    LineStrengths() = default;
    explicit LineStrengths(_Slide& slide); // before a change, in the look that it has
    HRESULT keep(_Slide& slide) const;     // when all has its colours but the words

private:
    struct Former {
        float contrast;
        QRgb color;
    };
    std::map<int, Former> m_lines; // by the ids of their shapes
};
