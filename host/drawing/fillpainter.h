// Paints areas. The same arguments always give the same pixels.
#pragma once

#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/patterns.h"

#include <QPainter>

namespace drawing
{

struct FillArea {
    QPainterPath path; // painter units are twips
    QRectF bounds;     // what gradients and pictures are fitted to; the path's own box when empty
    PathFill mode = PathFill::Normal;
    double rotation = 0; // of the shape in degrees, for fills that don't turn with it
};

// Inherited and mixed fills must have been resolved; they paint nothing.
void paintFill(QPainter& painter, const FillArea& area, const Fill& fill, const Color::InterpretingDelegation& theme);

// A picture with its changes of colour applied, in the size that serves best to be painted over so many pixels.
// Null when it can't be read.
QImage recoloredPicture(const Blip& blip, const QSizeF& shownPixels, const Color::InterpretingDelegation& theme);

} // namespace drawing
