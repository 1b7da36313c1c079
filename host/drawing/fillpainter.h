// Paints areas. The same arguments always give the same pixels.
#pragma once

#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"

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

// A picture with the fill's changes of colour applied. Null when it can't be decoded.
// The size is a hint: drawings are rendered in it, pictures stay as they are.
QImage recoloredPicture(const Blip& blip, const QSize& size, const Color::InterpretingDelegation& theme);

// One tile of a pattern: 8 × 8 pixels.
QImage patternTile(int pattern, QRgb fore, QRgb back);

// Names of the patterns ("pct5", "dkHorz" ...) by number from 1, and back; 0 when unknown.
int patternOfName(const char* name);
const char* nameOfPattern(int pattern);
int patternCount();

} // namespace drawing
