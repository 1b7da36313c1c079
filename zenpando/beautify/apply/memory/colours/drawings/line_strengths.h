// Arrows and paths go on standing out from what is behind them, each in its own hue: on a dark page thin ones in red or
// blue would be dim, and a pale one would be lost on what has become light. What lies on a drawing that keeps its
// colours stays as it was.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <map>
#include <optional>
#include <vector>

class Shape;
class _Slide;

namespace drawing
{
class Color;
class SchemeColorInterpreter;
} // namespace drawing

class LineStrengths
{
public:
    LineStrengths() = default;
    explicit LineStrengths(_Slide& slide); // before a change, in the look that it has
    HRESULT keep(_Slide& slide) const;     // when all has its colours but the words

private:
    struct Former {
        float contrast; // almost everywhere
        float best;
        double hiddenPart;
        double dimPart; // with it
        float apart;    // from its ground, also by its hue
        QRgb color;
        std::optional<QRgb> things; // behind it, on the page
    };
    static drawing::Color shadeNeeded(const Shape& line, const Former& former, const std::vector<QRgb>& ground,
                                      std::optional<QRgb> things, const drawing::SchemeColorInterpreter& theme);

    std::map<int, Former> m_lines; // by the ids of their shapes
};
