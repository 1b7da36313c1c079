// Other arrangements for a slide, made of its own shapes: they move, texts take other widths, pictures may grow.
// Letters, looks, effects and what stands on each slide of the deck stay as they are.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QVector>

#include <vector>

class Shape;
class _Slide;

// In points.
struct ShapeFrame : QRectF {
    ShapeFrame() = default;
    ShapeFrame(const QRectF& place, int columns = 0)
        : QRectF(place)
        , columns(columns)
    {
    }
    HRESULT setColumns(Shape& text) const;

    int columns = 0; // that a text stands in there; 0: as many as it has
};

// For the outermost shapes from the back. Null for those that stay.
using ShapeFrames = QVector<ShapeFrame>;

// Those that lose nothing and differ from each other, the best first. Looks at copies; the slide stays as it is.
std::vector<ShapeFrames> rearrangementsOf(_Slide& slide);

// Stands inside the caller's step. E_ABORT: the slide has other shapes by now.
HRESULT rearrange(_Slide& slide, const ShapeFrames& frames);
